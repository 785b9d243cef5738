/*
 * Draws two foldable lists, upcoming and past, from lists that were already split and ordered
 * elsewhere. Fold state and the last opened row come in through state, and changes go out through
 * onChange, so the component remembers nothing itself. Both lists share renderRow, which picks the
 * row by the kind of the item.
 */
import { unreadCoachMessages } from '@/model/chat/chatMessages';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import {
  missingFactNote,
  sessionViewKind,
  type WorkoutListItem,
  type WorkoutLists,
} from '@/model/client-app/workoutLists';
import type { LocalDate } from '@/model/records/values';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { Card } from '@/ui/controls/Card';
import { CollapsibleSectionTitle } from './CollapsibleSectionTitle';
import { WorkoutList } from './WorkoutList';
import { ClientOwnWorkoutRow, ClientSessionRow } from './workoutRows';

/**
 * The heading with this id exists just while there are past workouts, so a lookup by it can come
 * back empty.
 */
export const PAST_TITLE_ID = 'client-workouts-past-title';

/** Outlives the screens that are opened from the lists. */
export interface SectionsState {
  readonly upcomingOpen: boolean;
  readonly pastOpen: boolean;
  /**
   * Lifts the limit on the upcoming list. Nothing in this component sets it back to false, so
   * folding and reopening the section keeps the list long.
   */
  readonly allUpcoming: boolean;
  readonly openedId?: string;
}

interface WorkoutSectionsProps {
  readonly data: LinkedBundle;
  readonly lists: WorkoutLists;
  readonly today: LocalDate;
  readonly state: SectionsState;
  /**
   * Carries just the changed fields. The owner must merge them into its state, or the other flags
   * are lost.
   */
  readonly onChange: (news: Partial<SectionsState>) => void;
  readonly onOpen: (item: WorkoutListItem) => void;
}

/** What is ahead and what is behind: the coach's sessions and the client's own workouts together. */
export function WorkoutSections({
  data,
  lists: { upcoming, past },
  today,
  state,
  onChange,
  onOpen,
}: WorkoutSectionsProps) {
  const { upcomingOpen, pastOpen, allUpcoming, openedId } = state;

  function renderRow(item: WorkoutListItem, isPast: boolean) {
    // An own workout can be opened in either list. A coach's session gets this handler just when
    // sessionViewKind finds a view for it; otherwise its row can't be pressed and shows no unread
    // count.
    const open = () => onOpen(item);
    return item.kind === 'own' ? (
      <ClientOwnWorkoutRow
        workout={item.workout}
        today={today}
        showTitle={isPast}
        programLabel={programDayLabel(item.workout, data.programs)}
        onOpen={open}
      />
    ) : (
      <ClientSessionRow
        row={item.row}
        note={missingFactNote(item.row)}
        unread={unreadCoachMessages(data.workoutMessages, { id: item.id, clientId: data.client.id }).length}
        testId="client-workout-row"
        onOpen={sessionViewKind(item.row) ? open : undefined}
      />
    );
  }

  // The sections treat an empty list differently: the upcoming heading stays and a card says that
  // nothing is planned, while the past heading disappears with its list.
  return (
    <div className="stack">
      <CollapsibleSectionTitle
        title="Ближайшие"
        count={upcoming.length}
        open={upcomingOpen}
        testId="client-workouts-upcoming-toggle"
        onToggle={() => onChange({ upcomingOpen: !upcomingOpen })}
      />
      {upcomingOpen && upcoming.length > 0 && (
        <WorkoutList
          items={upcoming}
          openedId={openedId}
          testId="client-workouts-upcoming"
          onUnfold={allUpcoming ? undefined : () => onChange({ allUpcoming: true })}
        >
          {(item) => renderRow(item, false)}
        </WorkoutList>
      )}
      {upcomingOpen && upcoming.length === 0 && (
        <Card data-testid="client-workouts-no-upcoming">
          <b>Следующая тренировка ещё не назначена.</b>
          <p className="small muted">
            Её назначает {data.coachName || 'тренер'}
            {data.selfWorkoutsEnabled ? ' — или составьте свою.' : '.'}
          </p>
        </Card>
      )}
      {past.length > 0 && (
        <CollapsibleSectionTitle
          id={PAST_TITLE_ID}
          title="Прошедшие"
          count={past.length}
          open={pastOpen}
          testId="client-workouts-past-toggle"
          onToggle={() => onChange({ pastOpen: !pastOpen })}
        />
      )}
      {pastOpen && past.length > 0 && (
        <WorkoutList items={past} openedId={openedId} testId="client-workouts-past">
          {(item) => renderRow(item, true)}
        </WorkoutList>
      )}
    </div>
  );
}
