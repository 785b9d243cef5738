/*
 * Records what is done in a workout: exercises, sets, their order, overrides, reminders, setups
 * and the coach's own workouts. Exercise rows and the order of a session are separate slices tied
 * together by order keys, so adding or deleting an exercise has to edit both, which addExecutions
 * and deleteExecution do. Sets are tied to their exercise by session and exercise id. Voice
 * commands are checked against the present state before they write anything, while merges hand
 * incoming rows to the shared mark and row helpers.
 */
import { patched } from '@/core/fields';
import type { ById, EndedRest } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { ExerciseSetup } from '@/model/records/exercise';
import type { Instant } from '@/model/records/values';
import type {
  ExerciseExecution,
  OrderKey,
  RecommendationEvent,
  SessionExerciseOverride,
  TrainingReminder,
  WorkoutSet,
} from '@/model/records/workout';
import {
  amendById,
  appended,
  findById,
  removeById,
  removeRecord,
  replacedAndAppended,
  replaceRecord,
  upsertById,
  upsertWhere,
  withEntry,
  without,
  withoutRecords,
} from '@/model/slices/listEdits';
import { normalizeCoachWorkouts } from '@/model/workouts/coach/normalizeCoachWorkouts';
import { normalizeSetupText } from '@/model/workouts/exerciseSetups';
import { applyRowChanges, type CoachRowChanges } from '@/model/workouts/marks/rowChanges';
import { replaceSessionSideMarks } from '@/model/workouts/marks/sideMarks';
import { renameInOrder } from '@/model/workouts/order/orderEdits';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { pickWorkoutExercise } from '@/model/workouts/session/pickWorkoutExercise';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, findExecution, findSet, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { type Changes, type Effects, UNCHANGED } from './effect';

interface InSession {
  readonly sessionId: string;
}

interface VoiceSet {
  readonly execution: ExerciseExecution | null;
  readonly set: WorkoutSet;
}

export const workoutEffects = {
  SELECT_SESSION_EXERCISE: (state, execution: ExerciseExecution, extras: { readonly replaceExecutionId?: string }) =>
    pickWorkoutExercise(state, execution, extras.replaceExecutionId),

  ADD_EXERCISE_EXECUTION: (state, execution: ExerciseExecution) =>
    addExecutions(state, execution.sessionId, [execution]),

  ADD_EXERCISE_EXECUTIONS: (
    state,
    { sessionId, executions }: InSession & { executions: readonly ExerciseExecution[] },
  ) => addExecutions(state, sessionId, executions),

  // The stored row is looked up by id first, because replaceRecord works on the record itself and
  // not on its id.
  UPDATE_EXERCISE_EXECUTION: ({ exerciseExecutions }, execution: ExerciseExecution) => ({
    exerciseExecutions: replaceRecord(exerciseExecutions, findExecution(exerciseExecutions, execution.id), execution),
  }),

  DELETE_EXERCISE_EXECUTION: (state, { id }: ById) => deleteExecution(state, id),

  // The action may also carry an earlier set whose rest has ended. That set is replaced in the
  // same step as the new one is appended; if it is missing or no longer stored, the new set is
  // simply appended.
  ADD_WORKOUT_SET: ({ workoutSets }, set: WorkoutSet, { rested }: EndedRest) => {
    const stored = rested && findSet(workoutSets, rested.id);
    return { workoutSets: replacedAndAppended(workoutSets, stored ? [[stored, rested]] : [], [set]) };
  },

  UPDATE_WORKOUT_SET: ({ workoutSets }, set: WorkoutSet) => ({
    workoutSets: replaceRecord(workoutSets, findSet(workoutSets, set.id), set),
  }),

  DELETE_WORKOUT_SET: ({ workoutSets }, { id }: ById) => ({
    workoutSets: removeRecord(workoutSets, findSet(workoutSets, id)),
  }),

  // A null execution means that the exercise is already in the session: the spread then adds
  // nothing, and only the set is written.
  EXECUTE_VOICE_ADD_SET: (state, { execution, set }: VoiceSet) =>
    acceptsVoiceSet(state, { execution, set })
      ? {
          ...(execution && addExecutions(state, execution.sessionId, [execution])),
          workoutSets: appended(state.workoutSets, [set]),
        }
      : UNCHANGED,

  MERGE_CLIENT_FACTS: (state, facts: InSession & Pick<AppState, 'exerciseExecutions' | 'workoutSets'>) =>
    replaceSessionSideMarks(state, facts.sessionId, facts, 'client'),

  MERGE_COACH_ROWS: (state, changes: CoachRowChanges) => ({
    exerciseExecutions: applyRowChanges(state.exerciseExecutions, changes.exerciseExecutions),
    workoutSets: applyRowChanges(state.workoutSets, changes.workoutSets),
  }),

  REORDER_SESSION_EXERCISES: (state, { sessionId, orderedKeys }: InSession & { orderedKeys: readonly OrderKey[] }) =>
    setOrder(state, sessionId, orderedKeys),

  // The sender has already worked out the order without the exercise, so storing that order is all
  // that happens here; exercise rows and sets stay.
  SESSION_REMOVE_PLANNED_EXERCISE: (state, { sessionId, newOrder }: InSession & { newOrder: readonly OrderKey[] }) =>
    setOrder(state, sessionId, newOrder),

  // Setting and clearing use the same match on session and program exercise, so there is one entry
  // to replace or remove for that pair.
  SET_SESSION_EXERCISE_OVERRIDE: ({ sessionExerciseOverrides }, override: SessionExerciseOverride) => ({
    sessionExerciseOverrides: upsertWhere(sessionExerciseOverrides, overridesEntry(override), override),
  }),

  CLEAR_SESSION_EXERCISE_OVERRIDE: (
    { sessionExerciseOverrides },
    entry: InSession & { programExerciseId: string },
  ) => ({
    sessionExerciseOverrides: without(sessionExerciseOverrides, overridesEntry(entry)),
  }),

  ADD_TRAINING_REMINDER: ({ trainingReminders }, reminder: TrainingReminder) => ({
    trainingReminders: appended(trainingReminders, [reminder]),
  }),

  UPDATE_TRAINING_REMINDER: (
    { trainingReminders },
    { id, text, type }: Pick<TrainingReminder, 'id' | 'text' | 'type'>,
  ) => ({
    trainingReminders: amendById(trainingReminders, id, { text, type }),
  }),

  ACKNOWLEDGE_TRAINING_REMINDER: (
    { trainingReminders },
    { id, acknowledgedAt }: ById & { acknowledgedAt: Instant },
  ) => ({
    trainingReminders: amendById(trainingReminders, id, { acknowledgedAt }),
  }),

  DELETE_TRAINING_REMINDER: ({ trainingReminders }, { id }: ById) => ({
    trainingReminders: removeById(trainingReminders, id),
  }),

  ADD_RECOMMENDATION_EVENT: ({ recommendationEvents }, event: RecommendationEvent) => ({
    recommendationEvents: appended(recommendationEvents, [event]),
  }),

  // The pair of client and exercise is the key. The old entry is dropped and the new one goes to
  // the end with its text normalized.
  SET_EXERCISE_SETUP: ({ exerciseSetups }, { clientId, exerciseId, setup, updatedAt }: ExerciseSetup) => ({
    exerciseSetups: [
      ...without(exerciseSetups, (other) => other.clientId === clientId && other.exerciseId === exerciseId),
      { clientId, exerciseId, setup: normalizeSetupText(setup), updatedAt },
    ],
  }),

  // Normalization works on lists, so the workout goes in as a list of one and whatever comes out
  // is upserted, even if that is nothing.
  UPSERT_COACH_WORKOUT: ({ coachWorkouts }, workout: CoachWorkout) => ({
    coachWorkouts: normalizeCoachWorkouts([workout]).reduce(upsertById, coachWorkouts),
  }),

  // Reminders in the coach's memory name their workout by sessionId, and go with it.
  DELETE_COACH_WORKOUT: ({ coachWorkouts, coachWorkoutMemory }, { id }: ById) => ({
    coachWorkouts: removeById(coachWorkouts, id),
    coachWorkoutMemory: patched(coachWorkoutMemory, {
      reminders: without(coachWorkoutMemory.reminders, (reminder) => reminder.sessionId === id),
    }),
  }),
} satisfies Effects;

function addExecutions(state: AppState, sessionId: string, executions: readonly ExerciseExecution[]): Changes {
  // The keys are appended in the order of the executions: an order of a and b with c and d added
  // becomes a, b, c, d.
  const keys = executions.map(({ id }) => executionOrderKey(id));
  return {
    exerciseExecutions: appended(state.exerciseExecutions, executions),
    ...editOrder(state, sessionId, (order) => [...order, ...keys]),
  };
}

/**
 * Removes an exercise row, its sets and its order key. If the row was an active substitute, the
 * row it stood in for is made active again and takes over its place in the order. A row that the
 * client recorded is not brought back, nor is one whose activeInWorkout is anything but false. An
 * unknown id changes nothing.
 */
function deleteExecution(state: AppState, id: string): Changes {
  const execution = findExecution(state.exerciseExecutions, id);
  if (!execution) return UNCHANGED;
  const { sessionId, exerciseId, activeInWorkout, substitutedForExerciseId } = execution;

  // A substitute that goes gives its place back to the exercise that it replaced.
  const replaced = activeInWorkout
    ? executionsOfSession(state.exerciseExecutions, sessionId).find(
        (other) =>
          other.exerciseId === substitutedForExerciseId &&
          other.activeInWorkout === false &&
          !isRecordedByClient(other),
      )
    : undefined;
  const rest = removeRecord(state.exerciseExecutions, execution);
  // Sets are found by session and exercise, not by the id of the execution, so those of the same
  // exercise in other sessions stay.
  const itsSets = setRowsOfSession(state.workoutSets, sessionId).filter((set) => set.exerciseId === exerciseId);

  // With a substitute x for b, the order a, x, c becomes a, b, c. Without a replaced row, the key
  // of x is dropped and a, c remains.
  return {
    exerciseExecutions: replaced ? replaceRecord(rest, replaced, { ...replaced, activeInWorkout: true }) : rest,
    workoutSets: withoutRecords(state.workoutSets, itsSets),
    ...editOrder(state, sessionId, (order) =>
      replaced
        ? renameInOrder(order, executionOrderKey(id), executionOrderKey(replaced.id))
        : without(order, (key) => key === executionOrderKey(id)),
    ),
  };
}

/** A spoken command is understood late: by then the workout may be over, or the set may be there already. */
function acceptsVoiceSet(state: AppState, { execution, set }: VoiceSet): boolean {
  const { sessionId, exerciseId, setIndex } = set;
  // The set must belong to the live session, and its index must be a whole number from 0 up; 0 is
  // allowed, -1 and 1.5 are not.
  if (sessionId !== state.activeWorkoutSessionId || !Number.isInteger(setIndex) || setIndex < 0) return false;
  // The same command arriving twice stops here, because its set id is already stored.
  if (findSet(state.workoutSets, set.id)) return false;
  // Without an execution of its own the set needs a row for its exercise in this session, or it
  // would belong to nothing.
  if (!execution)
    return executionsOfSession(state.exerciseExecutions, sessionId).some((other) => other.exerciseId === exerciseId);
  // A new execution must agree with its set on session and exercise, must not be stored yet, and
  // must name an exercise that exists. Otherwise the set would be written apart from its row, or
  // the row added twice.
  return (
    execution.sessionId === sessionId &&
    execution.exerciseId === exerciseId &&
    !findExecution(state.exerciseExecutions, execution.id) &&
    findById(state.exercises, exerciseId) !== undefined
  );
}

function setOrder(state: AppState, sessionId: string, order: readonly OrderKey[]): Changes {
  return { sessionExerciseOrders: withEntry(state.sessionExerciseOrders, sessionId, order) };
}

/** A session without an order of its own follows the indexes of its exercises, and gets none here. */
function editOrder(
  state: AppState,
  sessionId: string,
  edit: (order: readonly OrderKey[]) => readonly OrderKey[],
): Changes {
  // An empty order is still an order and gets edited; only a missing one is left alone. Creating
  // one here from the new keys would leave out the exercises that the session already has.
  const order = state.sessionExerciseOrders[sessionId];
  return order ? setOrder(state, sessionId, edit(order)) : UNCHANGED;
}

/**
 * Builds the test for one pair of session and program exercise; both must match, since a program
 * exercise can come back in other sessions.
 */
function overridesEntry({ sessionId, programExerciseId }: SessionExerciseOverride) {
  return (other: SessionExerciseOverride) =>
    other.sessionId === sessionId && other.programExerciseId === programExerciseId;
}
