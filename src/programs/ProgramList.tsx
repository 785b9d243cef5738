/*
 * Shows the coach's programs as cards sorted by name, or an invitation to create the first one.
 * Opening, creating and going to the templates are handed to the parent through callbacks; only
 * deletion is handled here. A card's delete button puts its program into `deletion`, which brings
 * up `DeleteProgramDialog`, and that dialog changes the store itself.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { sortedByName } from '@/core/text/sortedByName';
import { formatRubleAmount } from '@/model/money/amounts';
import type { Program } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { RowChevron, RowText } from '@/ui/controls/ListRow';
import { PairTag } from '@/ui/controls/PairTag';
import { BackButton } from '@/ui/dialogs/BackButton';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { PageHeader } from '@/ui/layout/Page';
import { DeleteProgramDialog } from './DeleteProgramDialog';
import './ProgramList.css';

interface ProgramListProps {
  readonly programs: readonly Program[];
  readonly onBack: () => void;
  readonly onOpen: (program: Program) => void;
  /**
   * Called from two places: the button of the empty state and the floating one, which is there
   * whether or not the list is empty.
   */
  readonly onCreate: () => void;
  readonly onTemplates: () => void;
}

export function ProgramList({ programs, onBack, onOpen, onCreate, onTemplates }: ProgramListProps) {
  // Clients indexed by id, so each card finds its client's name by a lookup and not by a search
  // through the list.
  const clients = useAppSelector((state) => byId(state.clients));
  // Holds the program whose deletion was asked for. The dialog stays mounted while there is a
  // record, and whether it is visible is told separately by `open`.
  const deletion = useRecordSheet<Program>();
  // The dialog gets the current program, looked up by id, so a change made since the tap, such as
  // taking it off sale, is seen. The remembered record steps in once the program has left the
  // list, as it does right after deletion.
  return (
    <>
      <BackButton onClick={() => onBack()} />
      <PageHeader title="Тренировочные программы" />
      <div className="row">
        <Button
          variant="secondary"
          size="sm"
          data-testid="program-templates-open"
          data-usage="tap:programs.templates"
          onClick={onTemplates}
        >
          📚 Из шаблона
        </Button>
      </div>
      {programs.length === 0 ? (
        <EmptyState
          icon="programs"
          title="Пока нет программ"
          description="Создайте первую программу тренировок для клиента."
          actionLabel="Добавить программу"
          onAction={onCreate}
        />
      ) : (
        <ul className="page-columns">
          {sortedByName(programs).map((program) => (
            <li key={program.id}>
              <ProgramCard
                program={program}
                clientName={clients.get(program.clientId ?? '')?.name}
                onOpen={() => onOpen(program)}
                onDelete={() => deletion.show(program)}
              />
            </li>
          ))}
        </ul>
      )}
      <AddFab aria-label="Добавить программу" onClick={onCreate} />
      {deletion.record && (
        <DeleteProgramDialog
          open={deletion.open}
          program={byId(programs).get(deletion.record.id) ?? deletion.record}
          onClose={deletion.close}
        />
      )}
    </>
  );
}

interface ProgramCardProps {
  readonly program: Program;
  /**
   * Undefined when the program belongs to no client, or when its client is not among those loaded;
   * the card then shows a grey tag in place of the violet one.
   */
  readonly clientName: string | undefined;
  readonly onOpen: () => void;
  readonly onDelete: () => void;
}

/**
 * The sale decides two things at once, the highlighted card and the row with the price. A program
 * that was on sale earlier but has `onSale` false shows neither.
 */
function ProgramCard({ program, clientName, onOpen, onDelete }: ProgramCardProps) {
  const { name, goal, durationWeeks, days, sale } = program;
  // The delete button stands beside the opening one, not inside it: buttons may not be nested, and
  // this way a tap on delete does not open the program as well.
  return (
    <Card variant="flat-list" className={classNames('program-card', sale?.onSale && 'program-card--on-sale')}>
      <button type="button" className="program-card__open" data-testid="program-card-open" onClick={onOpen}>
        <span className="program-card__name">
          <span className="grow">
            <RowText title={name} note={goal} />
          </span>
          <RowChevron />
        </span>
        <span className="program-card__tags">
          <Badge>{formatDecimalComma(durationWeeks)} нед.</Badge>
          <Badge>{days.length} дн.</Badge>
          <PairTag tone={clientName ? 'violet' : 'grey'}>{clientName ?? 'Без привязки к клиенту'}</PairTag>
        </span>
        {sale?.onSale && (
          <span className="program-card__tags">
            <PairTag tone="green" icon="package" testId="program-sale-tag">
              В магазине
            </PairTag>
            <b data-testid="program-sale-price">{formatRubleAmount(sale.price)}</b>
          </span>
        )}
      </button>
      <IconButton tone="danger" className="program-card__delete" aria-label="Удалить программу" onClick={onDelete}>
        <Icon name="trash" size={18} />
      </IconButton>
    </Card>
  );
}
