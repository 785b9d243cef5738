/*
 * Lets a coach choose what to give a client: a new program, blank or from a template, or one that
 * already exists. It keeps no state and changes nothing itself; a tap reports a program id or a
 * kind of start to the parent, which also controls whether the sheet is open.
 */
import { formatDayCount } from '@/model/programs/programSettings';
import type { Program } from '@/model/records/program';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { LinkRow } from '@/ui/layout/LinkRow';
import { SectionTitle } from '@/ui/layout/Page';

interface GiveProgramSheetProps {
  readonly open: boolean;
  /**
   * Changes only the title. The same callbacks fire either way, so the caller has to remember
   * which assignment is being replaced.
   */
  readonly replacing: boolean;
  /** The coach's programs that the client doesn't have. */
  readonly choices: readonly Program[];
  /**
   * Doesn't close the sheet by itself: that happens when the caller turns `open` to false.
   */
  readonly onChoose: (programId: string) => void;
  /**
   * Carries no id, because the tap only says how the program is to be started.
   */
  readonly onCreate: (kind: 'blank' | 'template') => void;
  readonly onClose: () => void;
}

export function GiveProgramSheet({ open, replacing, choices, onChoose, onCreate, onClose }: GiveProgramSheetProps) {
  // With no choices the section goes together with its title, while the two creating rows remain,
  // so there is something to tap in either case.
  return (
    <Modal open={open} title={replacing ? 'Сменить программу' : 'Выдать программу'} onClose={onClose}>
      <div className="stack">
        <Card variant="flat-list" data-testid="client-programs-create">
          <LinkRow
            title="Новая программа"
            note="Составить и сразу выдать"
            icon="plus"
            tone="primary"
            testId="client-programs-new"
            onClick={() => onCreate('blank')}
          />
          <LinkRow
            title="Из шаблона"
            note="Готовая основа — поправите под клиента"
            icon="programs"
            tone="success"
            testId="client-programs-template"
            onClick={() => onCreate('template')}
          />
        </Card>
        {choices.length > 0 && (
          <>
            <SectionTitle>Ваши программы</SectionTitle>
            <Card variant="flat-list" data-testid="client-programs-picker">
              {choices.map(({ id, name, days }) => (
                <ListRow
                  key={id}
                  trailing={<RowChevron />}
                  data-testid="client-programs-choice"
                  onClick={() => onChoose(id)}
                >
                  <RowText title={name} note={formatDayCount(days.length)} />
                </ListRow>
              ))}
            </Card>
          </>
        )}
      </div>
    </Modal>
  );
}
