/*
 * Runs spoken commands against a store filled with one sample day and checks the answer and the
 * state left behind. Two tables cover orders that are answered and orders that are refused; later
 * tests look at what gets written: sets, a charge and booked sessions. The run helper starts a
 * store from DAY and the case's overrides for each order, and hands back the result with the state
 * before and after.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aClient,
  aContract,
  anEntry,
  anExecution,
  anExercise,
  aProgram,
  aSession,
  aSet,
  aState,
} from '@/model/testing/samples';
import type { VoiceOrder } from '@/model/workouts/voice/voiceCommand';
import { runningStore, withFakeClock } from '@/state/testing/runningStore';
import { executeVoiceCommand, spokenSessionOverlap } from './executeVoiceCommand';

withFakeClock();

/**
 * Built for name matching: c1's whole name is the start of c2's, c3 is deleted, and both exercises
 * answer to 'жим'. In the programme's day e2 stands second.
 */
const DAY = aState({
  clients: [
    aClient({ name: 'Алёна' }),
    aClient({ id: 'c2', name: 'Алёна Орлова' }),
    aClient({ id: 'c3', name: 'Олег', status: 'deleted' }),
  ],
  exercises: [anExercise(), anExercise({ id: 'e2', name: 'Жим стоя' })],
  programs: [
    aProgram({ days: [{ id: 'd1', name: 'A', exercises: [anEntry(), anEntry({ id: 'pe2', exerciseId: 'e2' })] }] }),
  ],
  sessions: [
    aSession({ time: '18:00', programId: 'p1', dayId: 'd1' }),
    aSession({ id: 'se2', clientId: 'c2', time: '18:30' }),
  ],
});
const RUNNING = { activeWorkoutSessionId: 'se1' };

async function run(order: VoiceOrder, more: Partial<AppState> = {}) {
  const { actions, state, stop } = await runningStore({ ...DAY, ...more });
  // Set before the snapshot is taken, so that a refused order can be compared with it by identity.
  if (more.activeWorkoutSessionId) actions.setActiveWorkoutSession(more.activeWorkoutSessionId);
  const before = state();
  // Months count from 0, so this is 5 March 2026, 18:30. At that minute se2, which starts then,
  // still counts as next, while se1 at 18:00 doesn't.
  const result = executeVoiceCommand(order, { appState: before, actions, now: new Date(2026, 2, 5, 18, 30) });
  stop();
  return { result, before, after: state() };
}

const addSet = (exerciseName: string, reps: number | null = 8): VoiceOrder => ({
  type: 'ADD_WORKOUT_SET',
  exerciseName,
  weightKg: null,
  reps,
});

const HOW_MANY_LEFT: VoiceOrder = { type: 'QUERY_CLIENT', clientName: 'Алёна', queryField: 'sessions_left' };
/**
 * c1's own package is completed, so its 5 sessions don't count; the 8 come from the payer c2.
 */
const BURNT_AND_PAYERS = {
  clients: [aClient({ name: 'Алёна', payerClientId: 'c2' }), aClient({ id: 'c2', name: 'Мария' })],
  activeContracts: [
    aContract({ status: 'completed', sessionsLeft: 5 }),
    aContract({ id: 'ac2', clientId: 'c2', sessionsLeft: 8 }),
  ],
};
/**
 * His own package and the shared one add up: 7 + 4 = 11.
 */
const ALONE_AND_IN_PAIR = {
  activeContracts: [aContract({ sessionsLeft: 7 }), aContract({ id: 'ac2', pairClientId: 'c2', sessionsLeft: 4 })],
};

// ' алена ' finds c1: case, outer spaces and the dots of ё don't matter, and a whole name beats
// the longer one that contains it. 'Орлов' is enough for c2. START_SESSION without a name takes
// se2, the next one at 18:30.
it.each<[VoiceOrder, object, Partial<AppState>?]>([
  [{ type: 'NAVIGATE_CLIENT', clientName: ' алена ' }, { clientId: 'c1' }],
  [{ type: 'NAVIGATE_CLIENT', clientName: 'Орлов' }, { clientId: 'c2' }],
  [{ type: 'QUERY_CLIENT', clientName: 'Алёна', queryField: 'last_session' }, { message: 'Тренировок ещё не было' }],
  [HOW_MANY_LEFT, { message: 'Осталось занятий: 8' }, BURNT_AND_PAYERS],
  [HOW_MANY_LEFT, { message: 'Осталось занятий: 11' }, ALONE_AND_IN_PAIR],
  [HOW_MANY_LEFT, { message: 'Не оплачено: 1 тренировка' }, { sessions: [aSession({ status: 'done' })] }],
  [{ type: 'QUERY_TODAY', queryField: 'next' }, { message: 'Следующий: Алёна Орлова в 18:30' }],
  [{ type: 'QUERY_TODAY', queryField: 'schedule' }, { message: '18:00 Алёна · 18:30 Алёна Орлова' }],
  [{ type: 'START_SESSION', clientName: '' }, { sessionId: 'se2' }],
  [{ type: 'START_SESSION', clientName: 'Алёна' }, { sessionId: 'se1' }],
  [{ type: 'CONTINUE_WORKOUT' }, { sessionId: 'se1' }, RUNNING],
])('answers %j', async (order, answer, more) => {
  expect((await run(order, more)).result).toMatchObject({ ok: true, ...answer });
});

/**
 * Two packages, one with its session type set to online. END_SESSION is expected to ask for a
 * choice rather than charge one of them.
 */
const TWO_PACKAGES = [aContract(), aContract({ id: 'ac2', sessionTypeSnapshot: 'online' })];

// 'Ал' is refused because it fits c1 and c2 and is nobody's whole name; 8.5 reps, because they
// aren't a whole number; 30 February, because there is no such day.
it.each<[VoiceOrder, Partial<AppState>, string]>([
  [{ type: 'NAVIGATE_CLIENT', clientName: 'Олег' }, {}, 'Клиент «Олег» не найден'],
  [{ type: 'NAVIGATE_CLIENT', clientName: 'Ал' }, {}, 'Несколько клиентов совпадают с «Ал»'],
  [addSet('жим лежа'), {}, 'Нет активной тренировки'],
  [{ type: 'CONTINUE_WORKOUT' }, {}, 'Нет активной тренировки'],
  [addSet('жим'), RUNNING, 'Упражнение «жим» неоднозначно — уточните название'],
  [addSet('жим лежа', 8.5), RUNNING, 'Некорректное количество повторений'],
  [
    addSet('жим стоя'),
    { ...RUNNING, exercises: [anExercise({ id: 'e2', name: 'Жим стоя', kind: 'cardio' })] },
    '«Жим стоя» — кардио: внесите время и дистанцию в карточке упражнения',
  ],
  [{ type: 'START_SESSION', clientName: '' }, RUNNING, 'Тренировка уже идёт'],
  [
    { type: 'END_SESSION' },
    { ...RUNNING, activeContracts: TWO_PACKAGES },
    'Выберите блок для списания в редактировании тренировки',
  ],
  [{ type: 'CREATE_SESSION', clientName: 'Алёна', date: '2026-02-30', time: null }, {}, 'Не понял дату или время'],
])('refuses %j and changes nothing', async (order, more, message) => {
  const { result, before, after } = await run(order, more);
  expect(result).toEqual({ ok: false, message });
  // toBe asks for the very same object, so even a write that left equal values in a new state
  // would fail.
  expect(after).toBe(before);
});

it("the first spoken set makes the exercise's row at its place in the day", async () => {
  // 'стоя' fits e2 alone, the second entry of the day, hence exerciseIndex 1.
  const { after } = await run(addSet('стоя'), RUNNING);
  expect(after.exerciseExecutions).toMatchObject([{ exerciseId: 'e2', exerciseIndex: 1 }]);
  expect(after.workoutSets).toMatchObject([{ exerciseId: 'e2', setIndex: 0, reps: 8 }]);
});

it('a spoken set takes the lowest free index, and the last planned one finishes the exercise', async () => {
  // Indexes 0 and 2 are taken, so the new set gets 1. It is appended, which is why 1 comes last
  // below.
  const workoutSets = [aSet(), aSet({ id: 'ws2', setIndex: 2 })];
  const { after } = await run(addSet('жим лежа'), { ...RUNNING, exerciseExecutions: [anExecution()], workoutSets });
  expect(after.workoutSets.map((set) => set.setIndex)).toEqual([0, 2, 1]);
  expect(after.exerciseExecutions).toMatchObject([{ completedManually: true }]);
});

it('ends the running workout with its charge, and books a session at the usual hour', async () => {
  const ended = await run({ type: 'END_SESSION' }, { ...RUNNING, activeContracts: [aContract()] });
  expect(ended.after.activeContracts).toMatchObject([{ sessionsLeft: 9 }]);
  // Without a time the session is expected at 10:00, and at the head of the list.
  const booked = await run({ type: 'CREATE_SESSION', clientName: 'Орлова', date: '2026-03-09', time: null });
  expect(booked.after.sessions[0]).toMatchObject({
    clientId: 'c2',
    date: '2026-03-09',
    time: '10:00',
    status: 'planned',
  });
});

it("a pair's session names their package, by which a later move finds the partner's", async () => {
  const order = { type: 'CREATE_SESSION', clientName: 'Орлова', date: '2026-03-09', time: null } as const;
  // The order names c2, but the package belongs to c1, so both sessions must carry ac1. Sorting
  // makes the check independent of the order in which they are stored.
  const { after } = await run(order, { sessions: [], activeContracts: [aContract({ pairClientId: 'c2' })] });
  expect(after.sessions.map(({ clientId, contractId }) => [clientId, contractId]).sort()).toEqual([
    ['c1', 'ac1'],
    ['c2', 'ac1'],
  ]);
});

it('says before it books a session who else comes then', () => {
  const order = { type: 'CREATE_SESSION', clientName: 'Орлова', date: '2026-03-05' } as const;
  // At 17:00 the new session is over when c1's begins at 18:00, and touching doesn't count. At
  // 17:30 it still runs then, so c1 is named.
  expect(spokenSessionOverlap({ ...order, time: '17:00' }, DAY)).toBeNull();
  expect(spokenSessionOverlap({ ...order, time: '17:30' }, DAY)).toBe('В это время: Алёна');
});
