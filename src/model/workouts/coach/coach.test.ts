/*
 * Covers the coach's own workouts from three sides: actions run on them, the merged view that
 * shows them beside client sessions, and the reading of stored data. The engine tests start from
 * one shared state holding a client's training and two own workouts, cw1 and cw2, and pass a
 * simple reducer in place of the real one. Many checks compare by identity, because an untouched
 * part must stay the same object. Nothing may therefore change the shared state in place.
 */
import { describe, expect, test } from 'vitest';
import type { WorkoutAction } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import { upsertById } from '@/model/slices/listEdits';
import { aCoachWorkout, anExecution, aSession, aSet, aState } from '@/model/testing/samples';
import { applyCoachWorkoutAction } from './coachWorkoutEngine';
import { mergeCoachWorkoutsIntoState } from './coachWorkoutView';
import { normalizeCoachWorkoutMemory, normalizeCoachWorkouts } from './normalizeCoachWorkouts';

const own = { sessionId: 'cw1' };
const self = { clientId: 'coach:self' };
const setup = { exerciseId: 'e1', setup: 'Седло 5', updatedAt: '' };
/**
 * Belongs to cw2 although the actions run on cw1 by default, which lets the memory test show that
 * a reminder can be reached from another own workout.
 */
const reminder = { id: 'tr1', sessionId: 'cw2', scope: 'session', type: 'once', text: '', createdAt: '' } as const;
/**
 * Client records and own ones lie side by side, so that an action can name an id that exists but
 * belongs elsewhere: `tr-client` to a client's session, `other` to cw2.
 */
const state = aState({
  sessions: [aSession()],
  exerciseExecutions: [anExecution()],
  workoutSets: [aSet()],
  trainingReminders: [{ ...reminder, id: 'tr-client', sessionId: 'se1' }],
  coachWorkouts: [
    aCoachWorkout({
      startedAt: 'then',
      planName: 'Ноги',
      executions: [anExecution({ id: 'own', ...own })],
      exerciseOrder: ['execution:own'],
    }),
    aCoachWorkout({ id: 'cw2', sets: [aSet({ id: 'other', sessionId: 'cw2' })] }),
  ],
  coachWorkoutMemory: { setups: [setup], reminders: [reminder], goals: [] },
});

/** Changes the document on every action, so that only the engine can refuse one. */
function reducer(document: AppState, { type, payload }: WorkoutAction): AppState {
  switch (type) {
    case 'UPDATE_SESSION':
      return { ...document, sessions: upsertById(document.sessions, payload) };
    case 'ADD_WORKOUT_SET':
      return { ...document, workoutSets: [...document.workoutSets, payload] };
    case 'SET_EXERCISE_SETUP':
      return { ...document, exerciseSetups: [payload] };
    // Deleting a reminder lands here too. The working document holds only the reminders of the
    // coach's memory, a single one, so emptying the list equals deleting it.
    default:
      return { ...document, trainingReminders: [] };
  }
}
/**
 * Each call starts from the same state, so the result of one action is not seen by the next.
 */
const run = (action: WorkoutAction, id = 'cw1') => applyCoachWorkoutAction(state, id, action, reducer);

describe('the engine', () => {
  // The rows break different rules: an id already used by a client's record or by cw2, a session
  // other than cw1, a record that cw1 doesn't hold, a client other than the coach. The `no_show`
  // row passes those checks and is refused only after the reducer ran, since an own workout can't
  // have that status.
  test.each<WorkoutAction>([
    { type: 'ADD_WORKOUT_SET', payload: aSet(own) },
    { type: 'ADD_WORKOUT_SET', payload: aSet({ id: 'other', ...own }) },
    { type: 'ADD_WORKOUT_SET', payload: aSet({ id: 'new', sessionId: 'cw2' }) },
    { type: 'SELECT_SESSION_EXERCISE', payload: anExecution(own) },
    { type: 'UPDATE_EXERCISE_EXECUTION', payload: anExecution({ id: 'own' }) },
    { type: 'DELETE_WORKOUT_SET', payload: { id: 'other' } },
    { type: 'DELETE_TRAINING_REMINDER', payload: { id: 'tr-client' } },
    { type: 'REORDER_SESSION_EXERCISES', payload: { sessionId: 'se1', orderedKeys: [] } },
    { type: 'UPDATE_SESSION', payload: aSession({ id: 'cw1', ...self, status: 'no_show' }) },
    { type: 'UPDATE_SESSION', payload: aSession({ id: 'cw1' }) },
    { type: 'SET_EXERCISE_SETUP', payload: { ...setup, setup: 'Валик', clientId: 'c1' } },
  ])('refuses $type (%#)', (action) => {
    // Identity, not equality: a refused action must return the very state it was given.
    expect(run(action)).toBe(state);
  });

  test('a new set lands in the workout, and nothing else is touched', () => {
    const set = aSet({ id: 'new', ...own });
    const next = run({ type: 'ADD_WORKOUT_SET', payload: set });
    expect(next.coachWorkouts[0]).toStrictEqual({ ...state.coachWorkouts[0], sets: [set] });
    expect(next.coachWorkouts[1]).toBe(state.coachWorkouts[1]);
    expect(next.workoutSets).toBe(state.workoutSets);
    expect(next.coachWorkoutMemory).toBe(state.coachWorkoutMemory);
    expect(mergeCoachWorkoutsIntoState(next).workoutSets).toContain(set);
    // The changed workout gives a new session object with equal content, as sets are no part of
    // it. The merge compares by value and returns the earlier list.
    expect(mergeCoachWorkoutsIntoState(next).sessions).toBe(mergeCoachWorkoutsIntoState(state).sessions);
    expect(run({ type: 'ADD_WORKOUT_SET', payload: set }, 'unknown')).toBe(state);
  });

  test('a changed session keeps the run times, and a field taken away stays away', () => {
    // The payload has no planName and, being a session, no startedAt. The first must vanish from
    // the workout, the second must survive from the old one.
    const payload = aSession({ id: 'cw1', ...self, time: '07:00', status: 'done', contractId: null });
    const { planName, ...unnamed } = aCoachWorkout(state.coachWorkouts[0]);
    // A planName left behind as undefined would fail here, because toStrictEqual counts such keys.
    expect(run({ type: 'UPDATE_SESSION', payload }).coachWorkouts[0]).toStrictEqual({ ...unnamed, status: 'done' });
  });

  test('the memory is shared by all own workouts', () => {
    const changed = { ...setup, setup: 'Валик' };
    // The setup goes in under the coach's client id and must be stored without it.
    expect(run({ type: 'SET_EXERCISE_SETUP', payload: { ...changed, ...self } }).coachWorkoutMemory.setups).toEqual([
      changed,
    ]);
    expect(run({ type: 'DELETE_TRAINING_REMINDER', payload: { id: 'tr1' } }).coachWorkoutMemory.reminders).toEqual([]);
  });
});

test('in the merged view the coach is one more client', () => {
  const view = mergeCoachWorkoutsIntoState(state);
  expect(view.sessions[1]).toStrictEqual(
    aSession({ id: 'cw1', ...self, time: '07:00', contractId: null, planName: 'Ноги' }),
  );
  // cw2 appears with an empty order in the view, unlike in the engine's document, where an empty
  // order is left out.
  expect(view).toMatchObject({
    exerciseExecutions: [{ id: 'ee1' }, { id: 'own' }],
    sessionExerciseOrders: { cw1: ['execution:own'], cw2: [] },
    exerciseSetups: [self],
    trainingReminders: [{ id: 'tr-client' }, reminder],
  });
});

describe('reading', () => {
  test.each([
    { id: 'cw2' },
    { id: '' },
    { time: '24:00' },
    { date: '2026-3-5' },
    { status: 'no_show' },
    { durationHours: 1 },
    { sets: [aSet({ sessionId: 'cw2' })] },
    { overrides: [own] },
    { exerciseOrder: [1] },
  ])('a workout with %j fails the whole list', (fault) => {
    // The fault is spread last, over a valid cw1 that follows a valid cw2. So `{ id: 'cw2' }`
    // makes a duplicate id, and the set of cw2 sits in the wrong workout.
    const stored = [aCoachWorkout({ id: 'cw2' }), { ...aCoachWorkout(), ...fault }];
    expect(() => normalizeCoachWorkouts(stored)).toThrow(
      'Повреждена личная тренировка. Восстановите корректную копию.',
    );
  });

  test('a workout loses its client and gets its defaults', () => {
    const { programId, dayId, sessionType, ...bare } = aCoachWorkout();
    // The three fields taken out come back as defaults, the comment that is no text is replaced,
    // and the client's fields are dropped.
    expect(normalizeCoachWorkouts([{ ...bare, comment: 5, clientId: 'c1', fromNotebook: true }])).toStrictEqual([
      aCoachWorkout(),
    ]);
    expect(normalizeCoachWorkouts(undefined)).toEqual([]);
    expect(() => normalizeCoachWorkouts({})).toThrow('Повреждены данные личных тренировок.');
  });

  test('the memory', () => {
    const lists = { reminders: [], goals: [] };
    expect(normalizeCoachWorkoutMemory({ ...lists, setups: [{ ...setup, ...self }] }).setups).toEqual([setup]);
    // A missing list and a broken entry fail with different messages, told apart here by their
    // endings.
    expect(() => normalizeCoachWorkoutMemory(lists)).toThrow(/Восстановите корректную копию\.$/);
    expect(() => normalizeCoachWorkoutMemory({ ...lists, setups: [[]] })).toThrow(/личных тренировок\.$/);
  });
});
