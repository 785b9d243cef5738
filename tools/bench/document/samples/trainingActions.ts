/*
 * Prepares one example of each training action it lists, with payloads made from records that are
 * already in the stage's state. The records are looked up first, then combined into a table of
 * payloads, and last come the two session actions that carry a charge beside their payload.
 * Nothing is dispatched here and the state is only read, so all the examples start from the same
 * document. They are alternatives and not a sequence: several add or delete the same record.
 */
import { addDays } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { computeSessionDeduction, reverseAndRededuct } from '@/model/money/charges/sessionDeduction';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { anEntry, anExecution, anExercise, aProgram } from '@/model/testing/samples';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { stampNow } from '@/state/actions/actionContext';
import { found, nextSetOf } from '../benchStore';
import { samplesOf } from './samplesOf';
import { polled, type Stage } from './stage';

/** The library, sessions and workouts. What is edited or deleted is old, because that is the slow case. */
export function trainingActions({ state, now, clientId, idleClient, live, planned, held, override }: Stage) {
  // The edit and the removal both use this record, so the state must hold at least one exercise
  // whose source is 'custom'.
  const ownExercise = found(state.exercises.find(({ source }) => source === 'custom'));
  const program = found(state.programs[0]);
  // Day and entry are taken from inside the same program, so that the ids in `inDay` and
  // `entry.id` form one path that exists in the state. Picking them separately could pair a day
  // with a foreign program.
  const day = found(program.days[0]);
  const entry = found(day.exercises[0]);
  const inDay = { programId: program.id, dayId: day.id };
  const assignment = found(state.programAssignments[0]);
  const sessionId = live.id;
  // The records to edit or delete belong to the held session, while the new ones below go to the
  // live one.
  const oldExecution = found(executionsOfSession(state.exerciseExecutions, held.id)[0]);
  const oldSet = found(setRowsOfSession(state.workoutSets, held.id)[0]);
  // Four of the samples share this record and its id: selecting, adding one, adding a list, and
  // the voice command. Applying two of them in a row to one state would bring the same id twice.
  const newExecution = anExecution({ id: createId('ee'), sessionId, exerciseId: 'bi-plank', exerciseIndex: 9 });
  const newSet = nextSetOf(state, sessionId);
  const order = found(state.sessionExerciseOrders[sessionId]);
  const reminder = found(state.trainingReminders[0]);
  const goal = found(state.exerciseGoals[0]);
  const ownWorkout = found(state.coachWorkouts.find(({ status }) => status === 'planned'));
  // The client here is the one of the planned session, which need not be `clientId`. Only sessions
  // still planned are kept, and the recurring deletion puts the held session's id in front of
  // theirs.
  const series = sessionsOfClient(state.sessions, planned.clientId).filter(({ status }) => status === 'planned');
  // Works on a copy of the live session marked as done, so the session in the state stays as it
  // is. The destructuring parts the enriched session, which becomes the payload, from the
  // remaining fields, which later stand beside the payload.
  const { enrichedSession: finished, ...charge } = computeSessionDeduction(
    { ...live, status: 'done' },
    state,
    stampNow(),
  );

  // Each key is an action type and each value its payload. Edits spread the existing record and
  // change a field, which keeps the id, while most additions take a fresh id so that they do not
  // collide with the record they copy. The planned series has 24 sessions: week 0 falls on the
  // planned date itself and week 23 is 161 days later. The reversed and the shortened order are
  // new arrays, so the order in the state is not touched.
  const plain = samplesOf({
    ADD_EXERCISE: anExercise(),
    UPDATE_EXERCISE: { ...ownExercise, name: 'Тяга резинки' },
    REMOVE_EXERCISE: ownExercise,
    ADD_PROGRAM: aProgram(),
    UPDATE_PROGRAM: { ...program, name: 'Новая' },
    DELETE_PROGRAM: program,
    ADD_DAY: { programId: program.id, day: { ...day, id: createId('d') } },
    RENAME_DAY: { ...inDay, name: 'Ноги' },
    DELETE_DAY: inDay,
    MOVE_DAY: { ...inDay, direction: 'down' },
    ADD_DAY_EXERCISE: { ...inDay, entry: anEntry() },
    UPDATE_DAY_EXERCISE: { ...inDay, entry: { ...entry, sets: 9 } },
    REMOVE_DAY_EXERCISE: { ...inDay, entryId: entry.id },
    MOVE_DAY_EXERCISE: { ...inDay, entryId: entry.id, direction: 'down' },
    ASSIGN_CLIENT_PROGRAM: { ...assignment, id: createId('cpa'), clientId: idleClient.id },
    REPLACE_CLIENT_PROGRAM: { id: assignment.id, assignment: { ...assignment, programId: program.id } },
    UNASSIGN_CLIENT_PROGRAM: assignment,

    ADD_SESSION: { ...planned, id: createId('se') },
    ADD_SESSIONS: Array.from({ length: 24 }, (_, week) => ({
      ...planned,
      id: createId('se'),
      date: addDays(planned.date, week * 7),
    })),
    DELETE_RECURRING_SESSIONS: { ids: [held.id, ...series.map(({ id }) => id)] },
    SET_ACTIVE_WORKOUT_SESSION: { sessionId: planned.id },
    CLEAR_ACTIVE_WORKOUT_SESSION: undefined,

    SELECT_SESSION_EXERCISE: newExecution,
    ADD_EXERCISE_EXECUTION: newExecution,
    ADD_EXERCISE_EXECUTIONS: { sessionId, executions: [newExecution] },
    UPDATE_EXERCISE_EXECUTION: { ...oldExecution, note: 'Легко' },
    DELETE_EXERCISE_EXECUTION: oldExecution,
    ADD_WORKOUT_SET: newSet,
    UPDATE_WORKOUT_SET: { ...oldSet, reps: 31 },
    DELETE_WORKOUT_SET: oldSet,
    EXECUTE_VOICE_ADD_SET: { execution: newExecution, set: { ...newSet, exerciseId: newExecution.exerciseId } },
    MERGE_COACH_ROWS: { exerciseExecutions: [], workoutSets: [{ before: null, after: newSet }] },
    MERGE_CLIENT_FACTS: { sessionId, exerciseExecutions: [], workoutSets: [{ ...newSet, recordedBy: 'client' }] },
    REORDER_SESSION_EXERCISES: { sessionId, orderedKeys: order.toReversed() },
    SESSION_REMOVE_PLANNED_EXERCISE: { sessionId, newOrder: order.slice(1) },
    SET_SESSION_EXERCISE_OVERRIDE: { ...override, sets: 2 },
    CLEAR_SESSION_EXERCISE_OVERRIDE: override,
    ADD_TRAINING_REMINDER: { ...reminder, id: createId('tr') },
    UPDATE_TRAINING_REMINDER: { ...reminder, text: 'Дышать' },
    ACKNOWLEDGE_TRAINING_REMINDER: { id: reminder.id, acknowledgedAt: now },
    DELETE_TRAINING_REMINDER: reminder,
    ADD_RECOMMENDATION_EVENT: { sessionId, firedSignals: [], decisionMode: 'history' },
    SET_EXERCISE_SETUP: { clientId, exerciseId: 'bi-squat', setup: 'Стойки 7', updatedAt: now },
    SET_EXERCISE_GOAL: { ...goal, value: 200, updatedAt: now },
    REMOVE_EXERCISE_GOAL: goal,
    REPLACE_EXERCISE_GOALS: polled(state.exerciseGoals, { ...goal, clientId: idleClient.id }),

    UPSERT_COACH_WORKOUT: { ...ownWorkout, time: '07:00' },
    DELETE_COACH_WORKOUT: ownWorkout,
    COACH_WORKOUT_ENGINE: {
      id: ownWorkout.id,
      action: { type: 'ADD_WORKOUT_SET', payload: { ...newSet, sessionId: ownWorkout.id } },
    },
  });
  // These two are written out by hand because they need more than a type and a payload: the
  // results of the deduction or of its reversal are spread beside it. Those results are computed
  // from the state given here and fit only a document equal to it. The `as const` keeps the two
  // type names as literals.
  return {
    ...plain,
    UPDATE_SESSION: { type: 'UPDATE_SESSION', payload: finished, ...charge },
    DELETE_SESSION: { type: 'DELETE_SESSION', payload: held, ...reverseAndRededuct(held.id, state, stampNow()) },
  } as const;
}
