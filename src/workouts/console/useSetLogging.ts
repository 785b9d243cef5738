/*
 * Turns the numbers typed in the console into a stored set and handles the rest timer around it.
 * Logging closes the running rest and saves its length on the set it followed, stores the new set,
 * lets the panel move on to whatever is due, checks the set for a technique warning, and may start
 * the next rest. The decisions after saving work on lists built here with the new set added,
 * because `live` and `row` still date from before it.
 */
import { useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import {
  isWarningCard,
  recommendForSets,
  type SetRecommendationCard,
} from '@/model/workouts/advice/recommendationCard';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { momentOfForgottenSet, type SetPanelValues, setFieldsOf } from '@/model/workouts/console/consoleEdits';
import { type ConsoleExerciseRow, nextPosition } from '@/model/workouts/console/consoleRows';
import { shouldStartRest } from '@/model/workouts/console/consoleTarget';
import { nextSetIndex } from '@/model/workouts/session/sessionSets';
import { applyEntryOverride, findEntryOverride } from '@/model/workouts/sets/entryOverride';
import { findSet } from '@/model/workouts/workoutIndex';
import { useGetWorkoutState, useWorkoutActions } from '@/state/CoachWorkoutScope';
import { hapticStrong, hapticTap } from '@/ui/notices/haptics';
import { secondsSince } from '@/workouts/marking/restLength';
import { type RunningRest, useRestTimer } from '@/workouts/marking/useRestTimer';
import type { ExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import { isRestTimerEnabled } from '@/workouts/settings/consoleSwitches';
import type { ConsoleState } from './useConsoleTarget';

export type SetLogging = ReturnType<typeof useSetLogging>;

/** Logs a set, with all that follows from it: the end of one rest, the start of the next, a warning about technique. */
export function useSetLogging(session: Session, live: ConsoleState, edits: ExecutionEdits, editing: boolean) {
  const { addWorkoutSet, updateWorkoutSet } = useWorkoutActions();
  const getState = useGetWorkoutState();
  // The setting is read once, when the hook mounts; switching it later has no effect until the
  // next mount.
  const [restShown] = useState(isRestTimerEnabled);
  const [warning, setWarning] = useState<{ card: SetRecommendationCard; exerciseName: string } | null>(null);
  const [dismissed, setDismissed] = useState<readonly string[]>([]);

  const rest = useRestTimer({
    shown: restShown,
    onEnd(ended, seconds) {
      const rested = setAfterRest(ended, seconds);
      if (rested) updateWorkoutSet(rested);
    },
  });

  // Reads the set from the current state, so that edits made to it during the rest survive.
  // Undefined when the set is gone by then, and no rest length is written.
  function setAfterRest({ forSetId = '' }: RunningRest, restActual: number): WorkoutSet | undefined {
    const set = findSet(getState().workoutSets, forSetId);
    return set && { ...set, restActual };
  }

  function log(row: ConsoleExerciseRow, values: SetPanelValues) {
    const { execution } = row;
    // With a last set at index 2 a correction gets 3, and with no sets -1 + 1 = 0.
    const set: WorkoutSet = {
      id: createId('ws'),
      sessionId: session.id,
      exerciseId: execution.exerciseId,
      // A correction goes last, where the coach enters it.
      setIndex: editing ? (row.sets.at(-1)?.setIndex ?? -1) + 1 : nextSetIndex(row.sets),
      ...setFieldsOf(values),
      completedAt: editing ? momentOfForgottenSet(live.sets, nowInstant()) : nowInstant(),
    };
    // Measured before `drop`, and handed to the same `addWorkoutSet` call as the new set.
    const rested = rest.running ? setAfterRest(rest.running, secondsSince(rest.running.startedAt)) : undefined;
    rest.drop();
    // Another set reopens an exercise that was marked as completed by hand.
    if (execution.completedManually) edits.change(execution.id, { completedManually: false });
    addWorkoutSet(set, rested);
    live.ask(null);

    const card = set.cardio ? null : techniqueCard(session, row, set);
    if (isWarningCard(card) && !dismissed.includes(card.recommendationId)) {
      setWarning({ card, exerciseName: executionName(execution, getState().exercises) });
    }
    // `row.sets` lacks the new set: with 3 planned and 2 done, 2 + 1 = 3 gives the strong haptic,
    // and a fourth set only a tap.
    if (row.sets.length + 1 === row.planned) hapticStrong();
    else hapticTap();

    const sets = [...live.sets, set];
    const rows = live.rowsWith(sets);
    // A correction starts no rest. The position comes from the row as it was before the set, while
    // `rows` and `sets` already contain it.
    if (editing || !shouldStartRest(rows, sets, live.groups, execution.id, nextPosition(row))) return;
    const targetSec = plannedRestSec(getState(), session, execution);
    rest.start({ startedAt: Date.parse(set.completedAt), forSetId: set.id, targetSec });
  }

  function dismissWarning() {
    // A dismissed recommendation isn't shown again until the hook is mounted anew.
    if (warning) setDismissed([...dismissed, warning.card.recommendationId]);
    setWarning(null);
  }

  return { log, rest, warning, dismissWarning };
}

/** The console shows only the warning, and that goes by the set alone: no plan and no history can outweigh it. */
function techniqueCard(session: Session, { execution, sets }: ConsoleExerciseRow, set: WorkoutSet) {
  return recommendForSets({ session, exercise: { id: execution.exerciseId }, currentSets: [...sets, set] });
}

/**
 * The session's own override is applied to the program entry before its rest is read. A rest of 0
 * becomes undefined, just like a missing program day or entry, so the timer then starts without a
 * target.
 */
function plannedRestSec(state: AppState, session: Session, execution: ExerciseExecution): number | undefined {
  const entry = sessionProgramDay(session, state.programs)?.exercises.find(
    ({ id }) => id === execution.programExerciseId,
  );
  const override = entry && findEntryOverride(state.sessionExerciseOverrides, session.id, entry.id);
  return (entry && applyEntryOverride(entry, override).restSec) || undefined;
}
