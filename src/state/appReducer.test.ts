/*
 * Feeds actions to the reducer over small sample documents and pins down what changes as well as
 * what must stay the very same object. The tables near the top share one crowded document, so each
 * row differs only in its action. The later groups fold several actions in a row, because
 * balances, package events and replaced exercises depend on what came before. Object identity
 * matters throughout: `isSaveRelevantChange` compares documents by reference, so an equal copy
 * would count as an edit to be saved.
 */
import { describe, expect, it } from 'vitest';
import { MANUAL_CORRECTION_PREFIX } from '@/model/money/contracts/contractEvents';
import { contractOverageUnits } from '@/model/money/contracts/deductedUnits';
import type { AppState } from '@/model/records/appState';
import type { ContractEvent } from '@/model/records/contract';
import type { ExerciseExecution } from '@/model/records/workout';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aCoachWorkout,
  aContract,
  aGrant,
  anEntry,
  anEvent,
  anExecution,
  anExercise,
  aPayment,
  aProgram,
  aProgramPurchase,
  aService,
  aSession,
  aSet,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { mergeCoachWorkoutsIntoState } from '@/model/workouts/coach/coachWorkoutView';
import { orderedSessionExecutions } from '@/model/workouts/session/executions';
import { type AppAction, appReducer, isSaveRelevantChange } from './appReducer';

const AT = '2026-03-06T10:00:00.000Z';
/**
 * Folds the actions from left to right, each one seeing the document that the one before it gave.
 * With no actions it returns `state` itself.
 */
const run = (state: AppState, ...actions: AppAction[]) => actions.reduce(appReducer, state);
const ids = (list: readonly { id: string }[]) => list.map(({ id }) => id);

const days = [
  { id: 'd1', name: 'А', exercises: [anEntry()] },
  { id: 'd2', name: 'Б', exercises: [] },
];
/**
 * Shared by many tests and compared by identity, so nothing may mutate it; a test that needs more
 * spreads it into a new object. The details are chosen to make actions collide: `se1` is under way
 * while `se2` is already held, `ac2` waits behind the active `ac1` of the same variant, `e2`
 * occurs in the coach's own workout, and `c1` pays for `c2`.
 */
const busy = aState({
  clients: [aClient({ sessionsLeft: 5, healthNotes: 'грыжа' }), aClient({ id: 'c2', payerClientId: 'c1' })],
  exercises: [anExercise(), anExercise({ id: 'e2' }), anExercise({ id: 'bi-x', source: 'builtin' })],
  programs: [aProgram({ days })],
  sessions: [aSession({ programId: 'p1', dayId: 'd1' }), aSession({ id: 'se2', clientId: 'c2', status: 'done' })],
  exerciseExecutions: [anExecution(), anExecution({ id: 'ee2', sessionId: 'se2' })],
  workoutSets: [aSet(), aSet({ id: 'ws2', sessionId: 'se2' })],
  sessionExerciseOrders: { se1: ['execution:ee1'] },
  coachWorkouts: [aCoachWorkout({ executions: [anExecution({ id: 'ee9', sessionId: 'cw1', exerciseId: 'e2' })] })],
  services: [aService()],
  serviceVariants: [aVariant()],
  activeContracts: [
    aContract({ serviceVariantId: 'sv1' }),
    aContract({ id: 'ac2', serviceVariantId: 'sv1', status: 'pending' }),
  ],
  paymentClaims: [aClaim({ status: 'rejected' })],
  bookingRequests: [aBookingRequest({ status: 'countered' })],
  activeWorkoutSessionId: 'se1',
});

// Actions that must be refused or have nothing to do, each for a reason found in `busy`. For
// example, `ac2` can't be activated while `ac1` is active, and a polled claim in its default state
// must not undo the rejection already recorded.
it.each<[string, AppAction]>([
  ['an update with equal values', { type: 'UPDATE_WORKOUT_SET', payload: aSet() }],
  [
    'a payer for one who pays himself',
    { type: 'UPDATE_CLIENT', payload: { id: 'c1', payerClientId: 'c2', guardianView: true } },
  ],
  ['removing an exercise with sets', { type: 'REMOVE_EXERCISE', payload: { id: 'e1' } }],
  ["removing an exercise of the coach's own workout", { type: 'REMOVE_EXERCISE', payload: { id: 'e2' } }],
  ['removing a built-in exercise', { type: 'REMOVE_EXERCISE', payload: { id: 'bi-x' } }],
  ['moving the first day up', { type: 'MOVE_DAY', payload: { programId: 'p1', dayId: 'd1', direction: 'up' } }],
  ['moving an unknown day down', { type: 'MOVE_DAY', payload: { programId: 'p1', dayId: 'd9', direction: 'down' } }],
  [
    'charging a deleted session',
    { type: 'UPDATE_SESSION', payload: aSession({ id: 'gone', status: 'done' }), contractDeduction: anEvent() },
  ],
  [
    'a reversal of what was never deducted',
    {
      type: 'DELETE_SESSION',
      payload: { id: 'gone' },
      contractReversal: anEvent({ type: 'session_deduction_reversed', sessionId: 'gone' }),
    },
  ],
  ['starting a held session', { type: 'SET_ACTIVE_WORKOUT_SESSION', payload: { sessionId: 'se2' } }],
  [
    'picking an exercise that is in the workout',
    { type: 'SELECT_SESSION_EXERCISE', payload: anExecution({ id: 'new' }) },
  ],
  [
    'a spoken set with a broken index',
    { type: 'EXECUTE_VOICE_ADD_SET', payload: { execution: null, set: aSet({ id: 'new', setIndex: 1.5 }) } },
  ],
  ['a spoken set that is there', { type: 'EXECUTE_VOICE_ADD_SET', payload: { execution: null, set: aSet() } }],
  [
    'a second active package of a service',
    {
      type: 'ACTIVATE_CONTRACT',
      payload: { contractId: 'ac2', event: anEvent({ contractId: 'ac2', type: 'contract_activated' }) },
    },
  ],
  [
    'resuming an active package',
    { type: 'RESUME_CONTRACT', payload: { contractId: 'ac1', event: anEvent({ type: 'contract_resumed' }) } },
  ],
  [
    'a price for a catalogue package',
    { type: 'SET_CONTRACT_PRICE', payload: { contractId: 'ac1', payment: aPayment() } },
  ],
  ['removing a sold service', { type: 'REMOVE_SERVICE', payload: { id: 'svc1' } }],
  [
    'confirming a rejected claim',
    { type: 'CONFIRM_PAYMENT_CLAIM', payload: { claimId: 'pcl1', payment: aPayment(), resolvedAt: AT } },
  ],
  ['a poll that is behind a decision', { type: 'MERGE_PAYMENT_CLAIMS', payload: [aClaim()] }],
  [
    'confirming a countered request',
    {
      type: 'CONFIRM_BOOKING_REQUEST',
      payload: { requestId: 'br1', session: aSession({ id: 'new' }), resolvedAt: AT },
    },
  ],
  [
    'an engine action for another session',
    {
      type: 'COACH_WORKOUT_ENGINE',
      payload: { id: 'cw1', action: { type: 'ADD_WORKOUT_SET', payload: aSet({ id: 'new' }) } },
    },
  ],
])('gives the same document for %s', (_, action) => {
  // `toBe` and not `toEqual`: a rebuilt document with equal contents would still pass for a
  // change.
  expect(appReducer(busy, action)).toBe(busy);
});

// Each row names the slices that may get a new reference, in the key order of the document, since
// the comparison below is sensitive to order. The two `UPDATE_SESSION` rows show that a no-show
// leaves the active workout alone, while `solo` ends it.
it.each<[AppAction, (keyof AppState)[]]>([
  [{ type: 'ADD_WORKOUT_SET', payload: aSet({ id: 'new' }) }, ['workoutSets']],
  [{ type: 'UPDATE_SESSION', payload: aSession({ status: 'no_show' }) }, ['sessions']],
  [{ type: 'UPDATE_SESSION', payload: aSession({ status: 'solo' }) }, ['sessions', 'activeWorkoutSessionId']],
  [
    { type: 'DELETE_SESSION', payload: { id: 'se1' } },
    ['sessions', 'exerciseExecutions', 'workoutSets', 'sessionExerciseOrders', 'activeWorkoutSessionId'],
  ],
  [{ type: 'DELETE_PROGRAM', payload: { id: 'p1' } }, ['programs', 'sessions']],
  [
    {
      type: 'COACH_WORKOUT_ENGINE',
      payload: { id: 'cw1', action: { type: 'ADD_WORKOUT_SET', payload: aSet({ id: 'new', sessionId: 'cw1' }) } },
    },
    ['coachWorkouts'],
  ],
])('shares all but what the action changes (%#)', (action, changed) => {
  const next = appReducer(busy, action);
  // Compares slices by reference, so one that was copied without need is reported even when its
  // contents are equal.
  expect(Object.keys(busy).filter((slice) => Reflect.get(busy, slice) !== Reflect.get(next, slice))).toEqual(changed);
  // Sharing goes down to the records: even where the list of sessions is rebuilt, `se2` must be
  // the same object.
  expect(next.sessions.at(-1)).toBe(busy.sessions.at(-1));
  // `toContain` compares by identity, so an equal copy of `ws2` would fail.
  expect(next.workoutSets).toContain(busy.workoutSets[1]);
});

it('leaves a program that was bought its last day', () => {
  const sold = { ...busy, programPurchases: [aProgramPurchase()] };
  const withoutDay = (state: AppState, dayId: string) =>
    appReducer(state, { type: 'DELETE_DAY', payload: { programId: 'p1', dayId } });
  // Of two days one may go, although the program has been bought. The second call then meets a
  // program with a single day and has to return its input.
  const last = withoutDay(sold, 'd1');
  expect(last.programs[0]?.days).toEqual([days[1]]);
  expect(withoutDay(last, 'd2')).toBe(last);
});

it('does not save what a poll brought', () => {
  const action: AppAction = { type: 'MERGE_PAYMENT_CLAIMS', payload: [] };
  const next = appReducer(busy, action);
  expect(next.paymentClaims).toEqual([]);
  // The document did change, as the rejected claim is gone, so the answer rests on the action type
  // alone. Saving here would send the server its own news.
  expect(isSaveRelevantChange(busy, next, action)).toBe(false);
});

// The balance on the client's card, which is charged when a session comes without a package event.
// Here `c1` starts with 5 and `c2` with 0.
describe('the old balance', () => {
  // Charged by length: two hours take 2, so 5 becomes 3.
  const long = aSession({ status: 'done', durationHours: 2 });

  // The expected pairs are the balances of `c1` and `c2`. A change first gives back what the
  // earlier version of the session took: moving it to `c2` brings `c1` from 3 back to 5 and `c2`
  // from 0 to -2, even with `duplicateDeduction` set. In the deleted series only `se2` was held,
  // so only `c2` gets 1 back.
  it.each<[string, AppAction[], number[]]>([
    ['a held session of two hours', [{ type: 'UPDATE_SESSION', payload: long }], [3, 0]],
    ['a slot that is charged already', [{ type: 'UPDATE_SESSION', payload: long, duplicateDeduction: true }], [5, 0]],
    [
      'a session from a notebook',
      [{ type: 'ADD_SESSION', payload: { ...long, id: 'new', fromNotebook: true } }],
      [5, 0],
    ],
    [
      'a held session that is not to be charged after all',
      [
        { type: 'UPDATE_SESSION', payload: long },
        { type: 'UPDATE_SESSION', payload: { ...long, contractId: null } },
      ],
      [5, 0],
    ],
    [
      'a held session given to another client',
      [
        { type: 'UPDATE_SESSION', payload: long },
        { type: 'UPDATE_SESSION', payload: { ...long, clientId: 'c2' }, duplicateDeduction: true },
      ],
      [5, -2],
    ],
    ['a deleted series', [{ type: 'DELETE_RECURRING_SESSIONS', payload: { ids: ['se1', 'se2'] } }], [5, 1]],
  ])('after %s', (_, actions, balances) => {
    expect(run(busy, ...actions).clients.map((client) => client.sessionsLeft)).toEqual(balances);
  });

  it('goes into the first package only, and the payments on account with it', () => {
    // Both packages ask for the carry-over and the payments alike, so any difference between them
    // comes from the document and not from the action.
    const issue = (id: string): AppAction => ({
      type: 'CREATE_CONTRACT',
      payload: {
        contract: aContract({ id, status: 'pending' }),
        event: anEvent({ id, contractId: id, type: 'contract_activated' }),
        carryOverSessionsLeft: true,
        applyClientBalance: true,
      },
    });
    // The client's balance is set to 1 between the two packages so that the second has something
    // it could take, and its total can show that it did not.
    const next = run(
      aState({ clients: [aClient({ sessionsLeft: 3 })], payments: [aPayment()] }),
      issue('first'),
      { type: 'UPDATE_CLIENT', payload: aClient({ sessionsLeft: 1 }) },
      issue('second'),
    );
    // The first grows from 10 to 13 by the 3 carried sessions; the second stays at 10.
    expect(next.activeContracts).toMatchObject([
      { status: 'active', sessionsTotal: 13, sessionsLeft: 13, carriedSessions: 3 },
      { sessionsTotal: 10 },
    ]);
    expect(next.payments[0]?.contractId).toBe('first');
  });
});

describe('package events', () => {
  const reversal = (id: string) => anEvent({ id, type: 'session_deduction_reversed' });

  it('reverses before it deducts, and logs no deduction from a package that is not active', () => {
    const held = aSession({ status: 'done' });
    const next = run(
      busy,
      { type: 'UPDATE_SESSION', payload: held, contractDeduction: anEvent({ sessionId: 'se1' }) },
      {
        type: 'UPDATE_SESSION',
        payload: { ...held, durationHours: 1.5 },
        contractReversal: { ...reversal('back'), sessionId: 'se1' },
        contractDeduction: anEvent({ id: 'again', sessionId: 'se1', delta: 1.5 }),
      },
      {
        type: 'ADD_SESSION',
        payload: { ...held, id: 'se3' },
        contractDeduction: anEvent({ id: 'no', contractId: 'ac2' }),
      },
    );
    // The order of the log shows that the reversal came first; the balance alone could not, as 10
    // - 1 + 1 - 1.5 is 8.5 in either order. The event for the pending `ac2` is absent and its 10
    // sessions are untouched.
    expect(ids(next.contractEvents)).toEqual(['ce1', 'back', 'again']);
    expect(next.activeContracts.map((contract) => contract.sessionsLeft)).toEqual([8.5, 10]);
  });

  it('logs only those corrections that moved the balance', () => {
    const state = aState({ activeContracts: [aContract({ sessionsLeft: 9 })], contractEvents: [anEvent()] });
    const next = run(state, {
      type: 'ADJUST_CONTRACT_SESSIONS',
      payload: { contractId: 'ac1', events: ['r1', 'r2', 'r3'].map(reversal) },
    });
    // With 9 of 10 left, `r1` fills the package. `r2` and `r3` would lift it above its total, so
    // they move nothing and leave no event.
    expect(ids(next.contractEvents)).toEqual(['ce1', 'r1']);
    expect(next.activeContracts[0]?.sessionsLeft).toBe(10);
  });

  // On a package of 2: "h" holds a session and "H" one of an hour and a half, "u" undoes the last, "r" holds that one
  // again, "L" and "l" change the length of the last to an hour and a half and to an hour; by hand.
  it.each([
    ['-hh', 0, 1],
    ['h-h', 0, 1],
    ['hh-', 0, 0],
    ['h+hh', 0, 0],
    ['hh+h+h', 0, 0],
    ['H-', 0, 0],
    ['H-h', 0, 1],
    ['h+uhhh', 0, 1],
    ['h--+u', 2, 0],
    ['h+L', 1.5, 0],
    ['h+Ll', 2, 0],
    ['h+ur', 2, 0],
    ['hh++uurr', 2, 0],
    ['h+uhr', 1, 0],
    ['h+uhL', 0.5, 0],
    ['hu--r', 0, 1],
    ['h+u--r', 0, 0],
  ])('corrections make room for sessions, and no debt: %s', (steps, left, beyond) => {
    // Stacks of the charges that stand and of those undone. They are filled while the actions are
    // being built, before the reducer runs, so they follow the steps and not the reducer's result.
    const held: ContractEvent[] = [];
    const undone: ContractEvent[] = [];
    // `minute` is the position of the step and gives the events distinct ids and rising times. It
    // has to be a single digit, so a row can have ten steps at most.
    const actionOf = (step: string, minute: number): AppAction => {
      const event = anEvent({ id: `ce${minute}`, createdAt: `2026-03-02T09:0${minute}:00Z` });
      if (/[urLl]/.test(step)) {
        // "r" takes up the charge undone last, the others the one that stands last. A row must
        // therefore have a matching step earlier, or the session id becomes the text "undefined".
        const last = (step === 'r' ? undone : held).pop();
        const payload = aSession({ id: `${last?.sessionId}`, status: step === 'u' ? 'planned' : 'done' });
        const contractReversal = { ...event, ...last, ...reversal(event.id), createdAt: event.createdAt };
        // The added "+" keeps the new charge apart from the reversal made in the same step, which
        // has the plain id.
        const charge = { ...event, id: `${event.id}+`, sessionId: payload.id, delta: step === 'L' ? 1.5 : 1 };
        (step === 'u' ? undone : held).push(charge);
        // Undoing only reverses and holding again only deducts; a change of length does both in
        // one action.
        const events = {
          ...(step !== 'r' && { contractReversal }),
          ...(step !== 'u' && { contractDeduction: charge }),
        };
        return { type: 'UPDATE_SESSION', payload, ...events };
      }
      // Corrections belong to no session and stay off the stacks, so a later "u" passes over them
      // to the last held session.
      if (step === '+' || step === '-') {
        const type = step === '+' ? 'session_deduction_reversed' : 'session_deducted';
        const correction = { ...event, type, reason: MANUAL_CORRECTION_PREFIX } as const;
        return { type: 'ADJUST_CONTRACT_SESSIONS', payload: { contractId: 'ac1', events: [correction] } };
      }
      const session = aSession({ id: `se${minute}`, status: 'done' });
      const contractDeduction = { ...event, sessionId: session.id, ...(step === 'H' && { delta: 1.5 }) };
      held.push(contractDeduction);
      return { type: 'ADD_SESSION', payload: session, contractDeduction };
    };
    const package2 = aContract({ sessionsTotal: 2, sessionsLeft: 2 });
    const next = run(aState({ activeContracts: [package2] }), ...[...steps].map(actionOf));
    // In "h+hh" the balance goes 2, 1, 2, 1, 0: the correction made room for a third session. In
    // "h+uhhh" the undone session takes that room with it, so of the three that follow two fit and
    // one is beyond. In "H-" only half a session is left to take, and the correction stops at 0
    // without a debt.
    expect([next.activeContracts[0]?.sessionsLeft, contractOverageUnits(package2, next.contractEvents)]).toEqual([
      left,
      beyond,
    ]);
  });
});

it('removes a client without history whole, and leaves a tombstone of one with history', () => {
  // `c3` has nothing but a reward grant, which does not count as history: client and grant both
  // go.
  const state = {
    ...busy,
    rewardGrants: [aGrant(), aGrant({ id: 'rg3', clientId: 'c3' })],
    clients: [...busy.clients, aClient({ id: 'c3' })],
  };
  const next = run(
    state,
    { type: 'REMOVE_CLIENT', payload: { id: 'c1' } },
    { type: 'REMOVE_CLIENT', payload: { id: 'c3' } },
  );
  // The tombstone of `c1` keeps the balance but loses the health notes, and `c2` no longer names
  // `c1` as payer.
  expect(next.clients).toEqual([aClient({ status: 'deleted', sessionsLeft: 5 }), aClient({ id: 'c2' })]);
  // The open session of `c1` goes with its set, while packages and the grant of `c1` stay.
  expect([next.sessions, next.workoutSets, next.rewardGrants, next.activeContracts].map(ids)).toEqual([
    ['se2'],
    ['ws2'],
    ['rg1'],
    ['ac1', 'ac2'],
  ]);
  expect(next.activeWorkoutSessionId).toBeNull();
});

it('what the coach adds to a repeated workout of his own goes last', () => {
  const action = {
    type: 'ADD_EXERCISE_EXECUTION',
    payload: anExecution({ id: 'new', sessionId: 'cw1', exerciseIndex: 1 }),
  } as const;
  const next = run(busy, { type: 'COACH_WORKOUT_ENGINE', payload: { id: 'cw1', action } });
  // The coach's workouts live in a slice of their own; merging puts their executions and order
  // where the ordinary ordering function can read them.
  const { exerciseExecutions, sessionExerciseOrders } = mergeCoachWorkoutsIntoState(next);
  const shown = orderedSessionExecutions(exerciseExecutions, 'cw1', sessionExerciseOrders['cw1']);
  expect(ids(shown)).toEqual(['ee9', 'new']);
});

describe('replacing an exercise in a live workout', () => {
  const replace = (replaceExecutionId: string, id: string, exerciseId: string): AppAction => ({
    type: 'SELECT_SESSION_EXERCISE',
    payload: anExecution({ id, exerciseId }),
    replaceExecutionId,
  });
  // The "+" within one order entry joins both executions into a superset. Only `ee1` has a set,
  // and this decides below whether a replaced execution is kept or re-pointed.
  const live = aState({
    exerciseExecutions: [anExecution(), anExecution({ id: 'ee2', exerciseId: 'e2', exerciseIndex: 1 })],
    workoutSets: [aSet()],
    sessionExerciseOrders: { se1: ['execution:ee1+execution:ee2'] },
  });
  const shown = (state: AppState) =>
    state.exerciseExecutions.map((it) => `${it.id} ${it.exerciseId} #${it.exerciseIndex} ${it.activeInWorkout}`);

  it('re-points one without sets', () => {
    const next = run(live, replace('ee2', 'new', 'e3'));
    // The row keeps its id and takes the new exercise, so "new" is not used and the order entry,
    // which refers to `ee2`, stays valid.
    expect(shown(next)).toEqual(['ee1 e1 #0 true', 'ee2 e3 #1 true']);
    expect(next.sessionExerciseOrders).toBe(live.sessionExerciseOrders);
  });

  it.each<[string, Partial<ExerciseExecution>, string[]]>([
    ['is not done because the other was', { completedManually: true }, ['ee1 e1', 'ee2 e3']],
    ['has none of its notes', { note: 'Болит плечо' }, ['ee1 e1', 'ee2 e2 Болит плечо', 'new e3']],
  ])('what comes instead %s', (_, fields, expected) => {
    const exerciseExecutions = live.exerciseExecutions.map((it) => (it.id === 'ee2' ? { ...it, ...fields } : it));
    const next = run({ ...live, exerciseExecutions }, replace('ee2', 'new', 'e3'));
    // A flag that is still set would add a word to the row, so the bare "ee2 e3" proves that the
    // mark of completion was dropped. A note, in contrast, keeps the old row just as a set does.
    const told = next.exerciseExecutions.map((it) => [it.id, it.exerciseId, it.note, it.completedManually && 'готово']);
    expect(told.map((parts) => parts.filter(Boolean).join(' '))).toEqual(expected);
  });

  it('keeps one with sets behind its substitute, which takes its place in the superset', () => {
    const next = run(live, replace('ee1', 'new', 'e3'));
    // `ee1` stays for its set but is inactive, and the substitute gets its index 0.
    expect(shown(next)).toEqual(['ee1 e1 #0 false', 'ee2 e2 #1 true', 'new e3 #0 true']);
    expect(next.sessionExerciseOrders['se1']).toEqual(['execution:new+execution:ee2']);

    // `e1` already has a row with a set, so that row is woken and moved to index 1 in place of
    // adding "newer".
    expect(shown(run(next, replace('ee2', 'newer', 'e1')))).toEqual([
      'ee1 e1 #1 true',
      'ee2 e2 #1 false',
      'new e3 #0 true',
    ]);
    const takenBack = run(next, { type: 'DELETE_EXERCISE_EXECUTION', payload: { id: 'new' } });
    // Deleting the substitute wakes the row it stood for, and the superset names `ee1` again.
    expect(shown(takenBack)).toEqual(['ee1 e1 #0 true', 'ee2 e2 #1 true']);
    expect(takenBack.sessionExerciseOrders).toEqual(live.sessionExerciseOrders);
  });

  it('forgets a wrong pick that is replaced at once', () => {
    const next = run(live, replace('ee1', 'slip', 'e3'), replace('slip', 'new', 'e4'));
    // "slip" has no sets, so the second pick re-points it and its id remains.
    expect(shown(next)).toEqual(['ee1 e1 #0 false', 'ee2 e2 #1 true', 'slip e4 #0 true']);
    // It still stands for `e1`, which was really trained, and not for the mistaken `e3`.
    expect(next.exerciseExecutions[2]).toMatchObject({ substitutedForExerciseId: 'e1' });
  });
});
