/*
 * Shows the client's past trainings in one list, mixing sessions with the coach and workouts the
 * client did alone. Sessions come from the store and own workouts from the card's context;
 * mergedHistoryOrder joins them, and the kind of each item picks its row. Reports are opened
 * through the same context, so the section must stand inside the card's workouts provider. The
 * section also holds the button and sheet for importing trainings from a photographed notebook.
 */
import { useMemo, useState } from 'react';
import { CardSection } from '@/clients/card/CardSection';
import { useCardFold } from '@/clients/card/cardFolds';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useMinute, useToday } from '@/core/dates/useClock';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { mergedHistoryOrder } from '@/model/sessions/historyOrder';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { ListRow } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { Icon } from '@/ui/icons/Icon';
import { useCardWorkouts } from './CardWorkouts';
import { FirstRows } from './FirstRows';
import { OwnWorkoutRow } from './OwnWorkoutRow';
import './ClientHistorySection.css';

const NotebookImportSheet = lazySheet(
  async () => (await import('@/programs/notebook/NotebookImportSheet')).NotebookImportSheet,
);

export function ClientHistorySection({ client }: { readonly client: Client }) {
  // The list is narrowed to this client inside the selector, so what the component receives is
  // already his sessions alone.
  const sessions = useAppSelector((state) => sessionsOfClient(state.sessions, client.id));
  // Undefined until the own workouts have loaded. The sessions are shown meanwhile, and the own
  // rows join them later.
  const own = useCardWorkouts().own.value;
  const now = useMinute();
  // The fallback [] is created inside the memo, and the dependency is own itself, so the new array
  // does not cause extra work. The current time is an input too, so the order is worked out again
  // when useMinute gives a new value, even if no record has changed.
  const items = useMemo(() => mergedHistoryOrder(sessions, own ?? [], now), [sessions, own, now]);
  // Both folds live in the card's shared context and not in this component, so they outlast it.
  // Pressing "show all" for one client leaves the list whole for the next one as well; nothing
  // here sets it back to short.
  const [open, setOpen] = useCardFold('historyOpen');
  const [whole, setWhole] = useCardFold('historyWhole');
  // Local, unlike the folds: an import belongs to this client and should not carry over to another
  // card.
  const [importing, setImporting] = useState(false);
  return (
    <>
      <CardSection
        icon="calendar"
        title="Последние тренировки"
        testId="client-history"
        fold={{ open, onToggle: () => setOpen(!open), testId: 'client-history-toggle', usage: 'tap:client.history' }}
        action={
          <Button
            variant="secondary"
            size="sm"
            aria-label="Из тетради по фото"
            data-testid="client-notebook-import-btn"
            onClick={() => setImporting(true)}
          >
            <Icon name="camera" size={16} />
            Из тетради
          </Button>
        }
      >
        {items.length === 0 && <ListRow className="muted">Тренировок пока не было</ListRow>}
        <FirstRows
          items={items}
          whole={whole}
          testId="client-history-list"
          showAllTestId="show-all-history-btn"
          onShowAll={() => setWhole(true)}
        >
          {(item) =>
            item.kind === 'own' ? (
              <OwnWorkoutRow
                key={item.workout.id}
                workout={item.workout}
                notePrefix={client.gender === 'female' ? 'Провела сама · ' : 'Провёл сам · '}
                testId="client-history-own"
              />
            ) : (
              <SessionRow key={item.session.id} session={item.session} />
            )
          }
        </FirstRows>
      </CardSection>
      <NotebookImportSheet
        open={importing}
        clientId={client.id}
        clientName={client.name}
        onClose={() => setImporting(false)}
      />
    </>
  );
}

/**
 * One training with the coach. The marks for a past coach and for the notebook are tested
 * separately, so a row can carry both, and program and comment take up a line only when there is
 * one. The report button appears only for statuses that isHeldStatus accepts.
 */
function SessionRow({ session }: { readonly session: Session }) {
  const { id, date, time, status, comment, fromNotebook, fromPastCoach } = session;
  const { openReport } = useCardWorkouts();
  // A session from the notebook shows this day alone; any other adds its time after a dot.
  const day = formatPastDate(date, useToday());
  // The label is worked out inside the selector from the session and the programs, so a change to
  // the programs reaches the row without a change to the session. An empty result draws no note.
  const program = useAppSelector((state) => programDayLabel(session, state.programs));
  // Indexed directly with no fallback: a status without an entry in the labels would break the row
  // at this destructuring.
  const { label, variant } = SESSION_STATUS_LABELS[status];
  return (
    <ListRow
      className="client-history__row"
      data-testid="client-history-session"
      trailing={
        <>
          <Badge size="sm" variant={variant}>
            {label}
          </Badge>
          {isHeldStatus(status) && (
            <Button
              variant="secondary"
              size="sm"
              data-testid="client-history-report-btn"
              onClick={() => openReport(id)}
            >
              Отчёт
            </Button>
          )}
        </>
      }
    >
      <b>{phrase(fromNotebook ? day : `${day} · ${time}`)}</b>
      {fromPastCoach && (
        <span className="small" data-testid="client-history-past-coach">
          У прежнего тренера
        </span>
      )}
      {fromNotebook && (
        <span className="small" data-testid="client-history-notebook">
          Из тетради
        </span>
      )}
      {program && <span className="list-row__note">{phrase(program)}</span>}
      {comment && <i className="list-row__note">{comment}</i>}
    </ListRow>
  );
}
