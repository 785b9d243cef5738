/*
 * Lets the user pick the session whose plan is to be copied, in two steps: first a client, then
 * one of that client's sessions. The chosen client id is the sheet's one piece of state and
 * decides which list is shown, as well as the title. Both lists are computed from a state getter
 * inside a memo, so they are rebuilt when the getter, the planned session or the client changes,
 * and not by a store update as such.
 */
import { useMemo, useState } from 'react';
import { formatShortPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatExerciseCount } from '@/core/text/plural';
import type { Session } from '@/model/records/session';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { copyCandidateSessions, newestCopyCandidates, sessionPlanLabel } from '@/model/workouts/plan/planSources';
import { useGetWorkoutState } from '@/state/CoachWorkoutScope';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { GrowingList } from '@/ui/layout/GrowingList';
import { usePersonName } from '@/workouts/screen/usePersonName';

interface CopySessionSheetProps {
  readonly open: boolean;
  /** The session that is being planned. */
  readonly session: Session;
  /**
   * Receives the source session and nothing more: the copying, and closing the sheet after the
   * choice, are up to the parent.
   */
  readonly onChoose: (source: Session) => void;
  readonly onClose: () => void;
}

export function CopySessionSheet({ open, session, onChoose, onClose }: CopySessionSheetProps) {
  // Null shows the list of clients. Closing does not reset it, so a sheet that stays mounted opens
  // again at the same client.
  const [clientId, setClientId] = useState<string | null>(null);
  const nameOf = usePersonName();
  return (
    <BottomSheet open={open} title={clientId ? nameOf(clientId) : 'Скопировать тренировку'} onClose={onClose}>
      <div data-testid="wt-copy-sheet">
        {clientId ? (
          <>
            <Button variant="link" data-testid="wt-copy-back" onClick={() => setClientId(null)}>
              ‹ Все клиенты
            </Button>
            <SessionsOfPerson session={session} clientId={clientId} onChoose={onChoose} />
          </>
        ) : (
          <People session={session} onChoose={setClientId} />
        )}
      </div>
    </BottomSheet>
  );
}

/**
 * One row for a client, taken from the newest session that can be copied. The row of the client
 * being planned for is highlighted.
 */
function People({ session, onChoose }: { readonly session: Session; readonly onChoose: (clientId: string) => void }) {
  const getState = useGetWorkoutState();
  const nameOf = usePersonName();
  const today = useToday();
  // The row key is the client id, so the result must hold no client twice.
  const newest = useMemo(() => newestCopyCandidates(getState(), session), [getState, session]);
  if (newest.length === 0) return <p className="muted">Пока не из чего копировать: нет тренировок с упражнениями.</p>;
  // A source whose date and time compare equal to the planned session's, as in a group hour, is
  // noted as being at this hour; another one shows the date of its last session.
  return newest.map((source) => (
    <ListRow
      key={source.clientId}
      selected={source.clientId === session.clientId}
      data-testid="wt-copy-client"
      trailing={<RowChevron />}
      onClick={() => onChoose(source.clientId)}
    >
      <RowText
        title={nameOf(source.clientId)}
        note={
          compareByDateTime(source, session) === 0
            ? 'в этот час'
            : `последняя ${formatShortPastDate(source.date, today)}`
        }
      />
    </ListRow>
  ));
}

/**
 * The second step: the sessions of one client, with their exercise counts. Choosing one passes the
 * session itself, not the id.
 */
function SessionsOfPerson(props: Pick<CopySessionSheetProps, 'session' | 'onChoose'> & { readonly clientId: string }) {
  const { session, clientId, onChoose } = props;
  const getState = useGetWorkoutState();
  const today = useToday();
  // The candidates bring their exercise count along, so the rows below do not have to work it out.
  const candidates = useMemo(() => copyCandidateSessions(getState(), session, clientId), [getState, session, clientId]);
  return (
    <GrowingList items={candidates}>
      {({ session: source, exerciseCount }) => {
        // Read during rendering and outside the memo, so a re-render picks up current programs. An
        // empty label leaves the row without a note.
        const label = sessionPlanLabel(source, getState().programs);
        return (
          <ListRow
            key={source.id}
            data-testid="wt-copy-session"
            trailing={<span className="small muted">{formatExerciseCount(exerciseCount)}</span>}
            onClick={() => onChoose(source)}
          >
            <RowText
              title={formatSessionWhen(source, today)}
              note={label && <span data-testid="wt-copy-plan">{label}</span>}
            />
          </ListRow>
        );
      }}
    </GrowingList>
  );
}
