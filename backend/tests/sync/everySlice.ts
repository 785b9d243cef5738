/** A document with something in every slice that a save writes, and an edit of it that needs every step. */
import { randomUUID } from 'node:crypto';
import { createId } from '@/core/ids/createId';
import type { LocalIdPrefix } from '@/core/ids/dbIds';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aClient,
  aCoachWorkout,
  aContract,
  aGrant,
  aMeasurement,
  anAnalysis,
  anEntry,
  anEvent,
  anExecution,
  anExercise,
  aPayment,
  aProgram,
  aRewardRule,
  aService,
  aSession,
  aSet,
  aState,
  aVariant,
  aWorkingRule,
} from '@/model/testing/samples';
import { COLLECTION_NAMES, COLLECTIONS } from '@/persistence/changes/collections';

/** In the form in which the server gives instants back. */
export const AT = '2026-03-01T09:00:00+00:00';
/**
 * Entries refer to this id although the household has no exercise record for it; `joined` adds the
 * built-in exercises to the document.
 */
export const BUILTIN_EXERCISE = 'bi-bench-press';

/** In `after` one client's records have all changed, another's are all gone, and a third's are all new. */
export function everySlice(): { readonly before: AppState; readonly after: AppState } {
  // Each household draws its own ids, so no record of one can be taken for another's. The months
  // differ too, because a month goal has no id, only its month.
  const [changed, gone, added] = [household('2026-01'), household('2026-02'), household('2026-03')];
  // Events, machine setups and snoozes are never deleted by a save, and an event holds its contract.
  const deletable = { ...gone(1), contractEvents: [], attentionSnooze: {} };
  // The order of the parts matters for the regulation, which comes from the last one. `before`
  // takes it from the household that goes, with a window of 10 + 1 = 11 hours, and `after` from
  // `changed(2)`, with 12, so the regulation is edited as well.
  return { before: joined(changed(1), deletable), after: joined(added(1), changed(2)) };
}

/** One client with one record of every kind. Each `n` gives the same records with other values. */
export function household(month = '2026-01'): (n: number) => AppState {
  // Lives outside the returned function, so that `household()(1)` and a later call with 2 on the
  // same household speak of the same records.
  const ids = new Map<string, string>();
  // The first call for a prefix and name draws the id, later calls return it. The two are joined
  // without a separator, so a name must not turn one prefix into another: 'c' with the name 'e'
  // would share its id with 'ce'.
  const id = (prefix: LocalIdPrefix, name = '') => {
    ids.set(prefix + name, ids.get(prefix + name) ?? `${prefix}-${randomUUID()}`);
    return ids.get(prefix + name) ?? '';
  };
  const [clientId, sessionId, exerciseId, programId, contractId] = [id('c'), id('se'), id('e'), id('p'), id('ac')];
  const rule = { id: id('rr'), createdAt: AT };

  return (n) => {
    // `n` becomes the last digit of the day: 1 gives 2026-01-11 and 2 gives 2026-01-12. It has to
    // stay a single digit for this to be a date.
    const date = `${month}-1${n}`;
    // The first entry keeps its id and changes its sets; the second has an id of its own for each
    // `n`. Going from 1 to 2 therefore changes one entry, deletes one and adds one. The days below
    // are built the same way.
    const entries = [
      anEntry({ id: id('pe'), exerciseId, sets: n, weight: 20.5, note: 'медленно' }),
      anEntry({ id: id('pe', `of ${n}`), exerciseId: BUILTIN_EXERCISE }),
    ];
    const days = [
      { id: id('d'), name: `День ${n}`, exercises: entries },
      { id: id('d', `of ${n}`), name: 'Ноги', exercises: [] },
    ];
    // A set of the coach's own workout names that workout as its session. Its id is drawn under
    // the name 'own', so it differs from the set in the client's session.
    const ownSet = aSet({ id: id('ws', 'own'), sessionId: id('cw'), exerciseId, reps: n });
    // The references inside must hold together: session, payment and events name the contract, the
    // contract names the variant, and the variant its service. Values that depend on `n` make the
    // edit, while the others stay equal. The contract events only grow: 1 gives the charge for the
    // session, and 2 gives that same charge and one manual adjustment.
    return aState({
      regulation: { ...defaultRegulation(), cancellationWindowHours: 10 + n, configuredAt: AT, sharedSlots: true },
      clients: [aClient({ id: clientId, phone: `+7916000000${n}`, programId, gender: 'female', tags: ['утро'] })],
      exercises: [anExercise({ id: exerciseId, name: `Тяга ${n}`, videoUrl: 'https://example.com/v' })],
      programs: [
        aProgram({ id: programId, clientId, durationWeeks: n, days, sale: { onSale: true, price: 900, text: 'Курс' } }),
      ],
      programAssignments: [{ id: id('cpa'), clientId, programId, assignedAt: `${date}T09:00:00+00:00` }],
      clientPolicyOverrides: [{ clientId, overriddenAt: AT, cancellationWindowHours: n, reason: 'по просьбе' }],
      notes: [{ id: id('n'), kind: 'task', text: `Звонок ${n}`, done: false, clientId, dueDate: date, createdAt: AT }],
      sessions: [
        aSession({
          id: sessionId,
          clientId,
          programId,
          dayId: id('d'),
          date,
          status: 'done',
          completedExerciseIds: [],
          contractId,
        }),
      ],
      exerciseExecutions: [anExecution({ id: id('ee'), sessionId, exerciseId, note: `хват ${n}` })],
      workoutSets: [aSet({ id: id('ws'), sessionId, exerciseId, reps: n, weight: 42.5, completedAt: AT })],
      sessionExerciseOrders: { [sessionId]: [`entry:${id('pe')}`, `entry:${id('pe', `of ${n}`)}`] },
      sessionExerciseOverrides: [{ sessionId, programExerciseId: id('pe'), sets: n, reps: '8' }],
      trainingReminders: [
        { id: id('tr'), sessionId, scope: 'session', type: 'once', text: `Вода ${n}`, createdAt: AT },
      ],
      exerciseSetups: [{ clientId, exerciseId, setup: `сиденье ${n}`, updatedAt: `${date}T09:00:00+00:00` }],
      coachWorkouts: [aCoachWorkout({ id: id('cw'), date, durationHours: 1.5, sets: [ownSet] })],
      coachWorkoutMemory: { setups: [{ exerciseId, setup: `упор ${n}`, updatedAt: AT }], reminders: [], goals: [] },
      coachLeavePeriods: [{ id: id('cl'), startDate: date, endDate: date, reason: 'отпуск', createdAt: AT }],
      coachMonthGoals: [{ month, amount: n * 1000, updatedAt: AT }],
      coachEvents: [{ id: id('cev'), title: 'Семинар', date, time: '12:00', durationMin: 90, createdAt: AT }],
      availabilityRules: [aWorkingRule({ id: id('av'), weekday: n, createdAt: AT })],
      rewardRules: [aRewardRule({ ...rule, threshold: n })],
      rewardGrants: [aGrant({ id: id('rg'), clientId, ruleId: rule.id, pointsSpent: n, grantedAt: AT })],
      services: [aService({ id: id('svc'), name: `Услуга ${n}`, createdAt: AT })],
      serviceVariants: [aVariant({ id: id('sv'), serviceId: id('svc'), price: n * 1000 })],
      activeContracts: [
        aContract({
          id: contractId,
          clientId,
          serviceVariantId: id('sv'),
          sessionsLeft: n,
          createdAt: AT,
          activatedAt: AT,
        }),
      ],
      contractEvents: Array.from({ length: n }, (_, i) =>
        anEvent({
          id: id('ce', `${i}`),
          contractId,
          delta: 1,
          createdAt: AT,
          // A session is charged once.
          ...(i === 0 ? { sessionId } : { type: 'manual_adjustment' }),
        }),
      ),
      payments: [aPayment({ id: id('pay'), clientId, contractId, amount: n * 500, createdAt: AT })],
      bodyCompositionAnalyses: [anAnalysis({ id: id('bca'), clientId, createdAt: AT, weightKg: 60 + n })],
      bodyMeasurements: [aMeasurement({ id: id('bm'), clientId, createdAt: AT, waistCm: 70 + n })],
      attentionSnooze: { [`debt:${clientId}`]: { snoozedUntil: AT, updatedAt: `${date}T09:00:00+00:00` } },
    });
  };
}

/** The regulation is that of the last. */
export function joined(...parts: readonly AppState[]): AppState {
  // Goes through the collections one by one, reads the records of each part into one list and
  // writes that list into the whole. Nothing removes duplicates, so the parts must not share
  // records, as two households never do.
  const state = COLLECTION_NAMES.reduce((whole, name) => {
    const { read, write } = COLLECTIONS[name];
    return write(whole, (name === 'regulation' ? parts.slice(-1) : parts).flatMap(read));
  }, aState());
  // Comes after the fold, because the merge needs the exercises of all the parts.
  return { ...state, exercises: mergeBuiltinExercises(state.exercises) };
}

/** More sets beside the first. */
export function withSets(state: AppState, count: number): AppState {
  // Takes `recordedBy` out, so the copies go without it. The rest is shared with the first set,
  // including its session and exercise.
  const { recordedBy, ...first } = aSet(state.workoutSets[0]);
  // Each copy needs an id of its own, and the index counts from 1: a count of 3 gives the indexes
  // 1, 2 and 3. The sets already in the document are kept in front.
  const sets = Array.from({ length: count }, (_, i) => ({ ...first, id: createId('ws'), setIndex: i + 1 }));
  return { ...state, workoutSets: [...state.workoutSets, ...sets] };
}

/** For comparing: the server keeps no order within a slice. */
export function contentOf(state: AppState): Record<string, unknown> {
  // A shallow copy: the slices are replaced below, and the state that was passed in is not
  // changed.
  const content: Record<string, unknown> = { ...state };
  for (const name of COLLECTION_NAMES) {
    const { read, keyOf } = COLLECTIONS[name];
    // Sorted by the key of the record, so two documents with the same records become equal
    // whatever order they arrived in. `toSorted` leaves the list it reads as it was.
    content[name] = read(state).toSorted((a, b) => keyOf(a).localeCompare(keyOf(b)));
  }
  // Their order says nothing, and each is switched by itself.
  content['regulation'] = { ...state.regulation, enabledClauses: state.regulation.enabledClauses.toSorted() };
  // These two slices are left out of the comparison. Equal contents therefore say nothing about
  // the coach's workout memory or the working hours, and a test that is about them must look at
  // them itself.
  delete content['coachWorkoutMemory'];
  delete content['availabilityRules'];
  return content;
}
