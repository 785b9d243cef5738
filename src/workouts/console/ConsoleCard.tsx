/*
 * Draws one exercise of the coach's console: it works out the state of every set tile, the earlier
 * record and the folding, and hands them to `WorkoutExerciseCard`. Most taps change nothing here
 * but go up through `onCommand` together with the row, and the parent decides what follows. Saving
 * the setup text and dismissing a reminder are the exceptions, which call the workout actions
 * directly. Which tile is the target also comes from the parent; the card itself remembers only
 * whether it was unfolded.
 */
import { memo, useMemo, useState } from 'react';
import { formatDateRu } from '@/core/dates/dateTexts';
import { isDumbbellExercise } from '@/model/exercises/dumbbellExercises';
import { isCountableSet } from '@/model/progress/compactSets';
import { type ExerciseProgress, recordBaselineAt } from '@/model/progress/exerciseProgress';
import { recordSetIndex } from '@/model/progress/recordState';
import { formatRecordSet } from '@/model/progress/recordTexts';
import type { Session } from '@/model/records/session';
import type { TrainingReminder, WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { type ConsoleExerciseRow, exerciseCountText, isExerciseComplete } from '@/model/workouts/console/consoleRows';
import { findExerciseSetupText } from '@/model/workouts/exerciseSetups';
import { planDifferenceLabel } from '@/model/workouts/marks/markTexts';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { remindersFor, type ShownReminders } from '@/model/workouts/session/reminders';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { formatPairWeight } from '@/model/workouts/sets/setTexts';
import { useCoachWorkoutContext, useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { ExerciseSetupLine } from '@/workouts/marking/ExerciseSetupLine';
import type { SetTileView } from '@/workouts/marking/SetTile';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';
import { TrainingReminderList } from '@/workouts/reminders/TrainingReminderList';
import './ConsoleCard.css';

type ButtonCommand = 'note' | 'finish' | 'replace' | 'remove';

/**
 * What a tap asks for. The exercise is not part of it, because `onCommand` passes the row beside
 * it; `index` is a position in `row.tiles`.
 */
export type CardCommand =
  | { readonly kind: ButtonCommand | 'addSet' | 'progress' }
  | { readonly kind: 'tile'; readonly index: number }
  | { readonly kind: 'reminder'; readonly reminder: TrainingReminder }
  | { readonly kind: 'setup'; readonly open: boolean };

interface ConsoleCardProps {
  readonly session: Session;
  readonly row: ConsoleExerciseRow;
  /** The target's position; null while the target is in another exercise. */
  readonly targetIndex: number | null;
  /**
   * While true, the card cannot be folded.
   */
  readonly editing: boolean;
  /**
   * Without it there is neither an earlier record to show nor a star on a tile.
   */
  readonly progress: ExerciseProgress | undefined;
  /** Of the whole session. */
  readonly reminders: ShownReminders;
  readonly onCommand: (row: ConsoleExerciseRow, command: CardCommand) => void;
}

/**
 * `memo` compares props by identity, so a card skips a render only if the parent hands over the
 * same `row`, `session`, `reminders` and `onCommand` objects as before.
 */
export const ConsoleCard = memo(function ConsoleCard(props: ConsoleCardProps) {
  const { session, row, targetIndex, editing, progress, onCommand } = props;
  const { execution, finished } = row;
  const { exerciseId, completedManually = false } = execution;
  const { setExerciseSetup, acknowledgeTrainingReminder } = useWorkoutActions();
  const isOwn = useCoachWorkoutContext() !== null;
  const library = useWorkoutSelector((state) => state.exercises);
  const setups = useWorkoutSelector((state) => state.exerciseSetups);
  const [unfolded, setUnfolded] = useState(false);
  // A tile without a recorded set is judged by its own values, so a planned weight already counts.
  // One countable tile with a weight is enough.
  const withWeight = row.tiles.some((tile) => tile.weight && isCountableSet(tile.set ?? tile));
  // The baseline is taken at the session's own date and time, not at the present moment, so an old
  // workout is measured against that point in time.
  const prior = useMemo(
    () => (progress ? recordBaselineAt(progress, session.date, session.time, withWeight) : null),
    [progress, session.date, session.time, withWeight],
  );

  const exercise = byId(library).get(exerciseId);
  const name = executionName(execution, library);
  const paired = isDumbbellExercise(exercise);
  const reminders = remindersFor(props.reminders, exerciseId);
  const isTarget = targetIndex !== null;
  // One entry per tile, with null for a set that is missing or skipped. Filtering them out would
  // shift the positions: with a skipped second set, the third must stay at index 2 for
  // `recordIndex` to mark the right tile.
  const done = row.tiles.map(({ set }) => (set && isSetNotSkipped(set) ? set : null));
  const recordIndex = prior ? recordSetIndex(done, prior, prior.kind, paired) : -1;

  // The target looks different depending on its set: an empty tile becomes 'current', a recorded
  // one keeps its status and is `selected` instead. `set` is taken out of the spread, so the view
  // gets only what is derived from it. A `recordIndex` of -1 matches no tile.
  const tiles = row.tiles.map(
    ({ set, ...tile }, index): SetTileView => ({
      ...tile,
      status: !set && index === targetIndex ? 'current' : tile.status,
      selected: set !== undefined && index === targetIndex,
      limit: set?.effort === 3,
      skipped: set && !isSetNotSkipped(set),
      note: set && tileNote(set, index === recordIndex),
    }),
  );

  // `kind` serves as both the command and the end of the test id. Without `pressed` React leaves
  // `aria-pressed` out, so only the finish button is announced as a toggle.
  const button = (kind: ButtonCommand, icon: IconName, label: string, pressed?: boolean) => (
    <IconButton
      className="wt-card-action"
      aria-label={`${label}: ${name}`}
      aria-pressed={pressed}
      data-testid={`wt-exercise-${kind}`}
      onClick={() => onCommand(row, { kind })}
    >
      <Icon name={icon} size={18} />
    </IconButton>
  );
  // The finish button is shown while the exercise is unfinished or was finished by hand, and in
  // the second case it takes that back. An exercise finished in any other way has no such button.
  const finishLabel = completedManually ? 'Продолжить упражнение' : 'Закончить упражнение';

  // The target is kept open and its toggle disabled, so the sets being worked on cannot be hidden.
  // `hasNote` tells the folded card that it hides a note or reminders. The object is used only for
  // a complete exercise outside editing; otherwise the card gets null and does not fold.
  const collapse = {
    collapsed: !isTarget && !unfolded,
    count: `${row.sets.length}/${row.planned}`,
    hasNote: Boolean(execution.note) || reminders.incoming.length + reminders.writtenNow.length > 0,
    disabled: isTarget,
    onToggle: () => setUnfolded(!unfolded),
  };

  // An exercise removed by the client is not shown as done even when finished; it falls through to
  // 'current' or 'next'. Removing is offered only while the row has no sets, and the earlier
  // record needs both its set and the performance that supplies the date.
  return (
    <WorkoutExerciseCard
      name={name}
      paired={paired}
      cardio={isCardioExercise(exercise)}
      state={finished && !row.removedByClient ? 'done' : isTarget ? 'current' : 'next'}
      count={exerciseCountText(row)}
      tiles={tiles}
      collapse={!editing && isExerciseComplete(row) ? collapse : null}
      onTileClick={(index) => onCommand(row, { kind: 'tile', index })}
      onAddSet={() => onCommand(row, { kind: 'addSet' })}
      actions={
        <>
          {button('note', 'pin', 'Заметка к упражнению')}
          {(completedManually || !finished) && button('finish', 'check', finishLabel, completedManually)}
          {button('replace', 'swap', 'Заменить упражнение')}
          {row.sets.length === 0 && button('remove', 'close', 'Убрать упражнение')}
        </>
      }
      aboveTiles={
        <>
          {progress && prior?.set && prior.performance && (
            <button
              type="button"
              className="xp-prior"
              data-testid="wt-prior-record"
              onClick={() => onCommand(row, { kind: 'progress' })}
            >
              <Icon name="chart" size={16} />
              <span className="truncate">
                Прошлый рекорд{' '}
                <b>{formatPairWeight(formatRecordSet(prior.set, progress.kind), paired && 'weight' in prior.set)}</b> ·{' '}
                {formatDateRu(prior.performance.date, 'short', session.date)}
                <span className="visually-hidden"> · график</span>
              </span>
              <Icon name="chevron" size={14} />
            </button>
          )}
          <ExerciseSetupLine
            name={name}
            own={isOwn}
            value={findExerciseSetupText(setups, session.clientId, exerciseId)}
            onSave={(text) => setExerciseSetup(session.clientId, exerciseId, text)}
            onOpenChange={(open) => onCommand(row, { kind: 'setup', open })}
          />
          {execution.note && (
            <p className="wt-card-note" data-testid="wt-exercise-note-text">
              {execution.note}
            </p>
          )}
          <TrainingReminderList
            {...reminders}
            onDismiss={acknowledgeTrainingReminder}
            onEdit={(reminder) => onCommand(row, { kind: 'reminder', reminder })}
          />
        </>
      }
    />
  );
});

/**
 * Joins the marks that apply, in a fixed order: a record set by the client with no plan difference
 * reads «клиент · ★ рекорд». With no marks the result is an empty string.
 */
function tileNote(set: WorkoutSet, isRecord: boolean): string {
  const parts = [isRecordedByClient(set) && 'клиент', planDifferenceLabel(set), isRecord && '★ рекорд'];
  // A tile is narrow: «★ рекорд» and «67,5 кг» may not break inside.
  return parts
    .filter(Boolean)
    .join(' · ')
    .replace(/([★\d]) /g, '$1\u00a0');
}
