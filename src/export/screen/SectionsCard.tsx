/*
 * Lists the export sections as rows to switch on and off, with one row on top for all of them.
 * What is shown as on is the overlap of `available` and `chosen`, while a tap edits `chosen`
 * itself. The card holds no state: each tap sends the parent a whole new list, which comes back
 * through the props.
 */
import type { ExportData } from '@/model/export/exportData';
import {
  EXPORT_SECTION_IDS,
  EXPORT_SECTIONS,
  type ExportSectionId,
  exportSectionSummary,
} from '@/model/export/exportSections';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './SectionsCard.css';

interface RowLook {
  readonly icon: IconName;
  readonly tone: RowIconTone;
}

/**
 * Keyed by section id, so a new section does not compile until it has a look and an empty text.
 * `whenEmpty` replaces the summary when the period has no data for the section.
 */
const SECTION_ROWS: Readonly<Record<ExportSectionId, RowLook & { readonly whenEmpty: string }>> = {
  finance: { icon: 'wallet', tone: 'success', whenEmpty: 'Платежей пока нет' },
  workouts: { icon: 'exercises', tone: 'info', whenEmpty: 'Тренировок пока нет' },
  visits: { icon: 'calendar', tone: 'warning', whenEmpty: 'Занятий пока нет' },
  health: { icon: 'heart', tone: 'primary', whenEmpty: 'Анализов и замеров пока нет' },
  progress: { icon: 'trophy', tone: 'warning', whenEmpty: 'Появится после второй тренировки' },
};

interface SectionsCardProps {
  readonly data: ExportData;
  /**
   * Sections with data in this period; the rows of the others are still shown, but disabled.
   */
  readonly available: readonly ExportSectionId[];
  /** May name sections that have no data in this period. */
  readonly chosen: readonly ExportSectionId[];
  /**
   * Receives the full replacement for `chosen`, not the one id that changed. A section switched
   * back on goes to the end, which does no harm: the page takes the order from `available`.
   */
  readonly onChange: (chosen: readonly ExportSectionId[]) => void;
}

export function SectionsCard({ data, available, chosen, onChange }: SectionsCardProps) {
  const selected = available.filter((id) => chosen.includes(id));
  // The length check matters for an empty period, where 0 of 0 would otherwise count as
  // everything.
  const everything = available.length > 0 && selected.length === available.length;
  // Counts against the available sections, not all of them: with four available and two of them on
  // it reads `2 из 4`.
  const count = (
    <Badge variant={everything ? 'success' : 'info'} testId="client-data-export-count">
      {everything ? 'всё' : `${selected.length} из ${available.length}`}
    </Badge>
  );
  // Taps edit `chosen` and not `selected`, so choices hidden by the period survive. If all five
  // are chosen and only three have data, switching one off leaves four, and the two hidden ones
  // show as on once a wider period has data for them. The top row likewise chooses all ids, even
  // those without data.
  return (
    <>
      <SectionTitle action={count}>Что выгрузить</SectionTitle>
      <Card variant="flat-list">
        <ChoiceRow
          icon="package"
          tone="primary"
          title="Всё сразу"
          note="Все разделы в одном файле"
          on={everything}
          disabled={available.length === 0}
          testId="client-data-export-all"
          onClick={() => onChange(everything ? [] : EXPORT_SECTION_IDS)}
        />
        {EXPORT_SECTION_IDS.map((id) => (
          <ChoiceRow
            key={id}
            {...SECTION_ROWS[id]}
            title={EXPORT_SECTIONS[id].title}
            note={available.includes(id) ? exportSectionSummary(id, data) : SECTION_ROWS[id].whenEmpty}
            on={selected.includes(id)}
            disabled={!available.includes(id)}
            testId={`client-data-export-section-${id}`}
            onClick={() => onChange(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id])}
          />
        ))}
      </Card>
    </>
  );
}

/**
 * The section rows spread their whole `SECTION_ROWS` entry into this component, which ignores
 * `whenEmpty`.
 */
interface ChoiceRowProps extends RowLook {
  readonly title: string;
  readonly note: string;
  readonly on: boolean;
  readonly disabled: boolean;
  readonly testId: string;
  readonly onClick: () => void;
}

/**
 * The tick is only drawn, so `aria-pressed` is what tells a screen reader whether the row is on.
 */
function ChoiceRow({ icon, tone, title, note, on, disabled, testId, onClick }: ChoiceRowProps) {
  return (
    <ListRow
      leading={<ProfileRowIcon name={icon} tone={tone} />}
      trailing={
        <span className="export-check" data-on={on}>
          {on && <Icon name="check" size={16} />}
        </span>
      }
      aria-pressed={on}
      disabled={disabled}
      data-testid={testId}
      onClick={onClick}
    >
      <RowText title={title} note={note} />
    </ListRow>
  );
}
