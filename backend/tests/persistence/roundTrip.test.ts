/** Every record, bare and with all its fields, through its mapper into the real table and back through its loader. */

import { beforeAll, describe, expect, test } from 'vitest';
import { defined, sameValue } from '@/core/fields';
import { createId as id } from '@/core/ids/createId';
import { insertRows } from '@/core/rest/writeRows';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import type { ClientWorkoutSet } from '@/model/records/clientWorkout';
import type { Program, ProgramExercise, ProgramSale } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { CardioMetrics, PlannedSet } from '@/model/records/setPlan';
import { CLAUSE_CODES } from '@/model/regulation/clauseCodes';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aCoachWorkout,
  aContract,
  aFriendRequest,
  aGrant,
  aMeasurement,
  aMessage,
  anAnalysis,
  anEntry,
  anEvent,
  anExecution,
  anExercise,
  aPackagePurchase,
  aPayment,
  aProgram,
  aProgramPurchase,
  aRewardRule,
  aService,
  aSession,
  aSet,
  aVariant,
  aWorkingRule,
} from '@/model/testing/samples';
import { orderEntries, snoozeEntries } from '@/persistence/changes/collections';
import { listBodyCompositionAnalyses, listBodyMeasurements } from '@/persistence/coach/bodyCalls';
import { listCoachBookingRequests } from '@/persistence/coach/bookingCalls';
import { listAllClientWorkouts } from '@/persistence/coach/clientWorkoutCalls';
import {
  listActiveContracts,
  listAttentionSnooze,
  listAvailabilityRules,
  listClientPolicyOverrides,
  listCoachEvents,
  listCoachLeavePeriods,
  listCoachMonthGoals,
  listCoachWorkouts,
  listContractEvents,
  listExerciseExecutions,
  listExerciseSetups,
  listPayments,
  listProgramAssignments,
  listRewardGrants,
  listRewardRules,
  listServices,
  listServiceVariants,
  listSessionExerciseOrders,
  listSessionExerciseOverrides,
  listTrainingReminders,
  listWorkoutSets,
  loadCoachWorkoutMemory,
  loadRegulation,
} from '@/persistence/coach/documentLoaders';
import { listBodyCompositionGoals, listExerciseGoals } from '@/persistence/coach/goalCalls';
import { listWorkoutMessages } from '@/persistence/coach/messageCalls';
import {
  listCoachPackagePurchases,
  listCoachPaymentClaims,
  listCoachProgramPurchases,
} from '@/persistence/coach/moneyCalls';
import {
  createClientsRepository,
  createExercisesRepository,
  createNotesRepository,
  createProgramsRepository,
  createSessionsRepository,
} from '@/persistence/coach/tableRepositories';
import { listFriendRequests } from '@/persistence/friends/friendRequestCalls';
import { toAvailabilityRuleRow } from '@/persistence/rows/scheduleRows';
import { CLIENT_TABLES } from '@/persistence/save/clientTables';
import type { CloudTable } from '@/persistence/save/cloudTable';
import { TABLES } from '@/persistence/save/cloudTables';
import type { TestUser } from '../../local/testBackend';
import { storeRow } from '../support/everyTable';
import { aFullCard, type Full, newRow } from '../support/fullRecords';
import { newCoach } from '../support/people';
import { AT, authOf, setUpApplication } from './application';

const application = setUpApplication();
/**
 * Filled in by `beforeAll`, so it is still undefined while the `describe` body registers its
 * tests. Code there may use it only inside functions that run later, which is why the repositories
 * are created within arrow functions.
 */
let coach: TestUser;
beforeAll(async () => {
  coach = await newCoach(application.backend());
});

/**
 * Made up front because records of one table name those of another: the session stored under
 * `sessionId`, for example, is later named by executions, sets and messages.
 */
const [clientId, payerId, sessionId, programId, contractId, serviceId] = [
  id('c'),
  id('c'),
  id('se'),
  id('p'),
  id('ac'),
  id('svc'),
];
const [variantId, dayId, entryId] = [id('sv'), id('d'), id('pe')];
/**
 * Not a generated id, since it belongs to an exercise stored below with the source `builtin`.
 */
const exerciseId = 'bi-stair-climber';
/**
 * `Full` wants the optional fields named too, so a field added to the type has to be considered
 * here before this compiles. Writing `undefined` says that the field is left out on purpose, and
 * `defined` then removes it.
 */
const plannedSet = { reps: 8, weight: 62.5, drops: [{ reps: 6 }], cardio: undefined } satisfies Full<PlannedSet>;
const plan = { sets: [defined(plannedSet)] };
const cardio = {
  durationSec: 90,
  level: 3,
  speedKmh: 5.5,
  inclinePct: 2,
  distanceKm: 0.12,
  calories: 9,
} satisfies Full<CardioMetrics>;
const session = (fields: Partial<Session>) => aSession({ id: id('se'), clientId, completedExerciseIds: [], ...fields });
/**
 * The full contract below spreads this first and sets its own `activatedAt` afterwards; the other
 * way round, the null would win.
 */
const contract = { clientId, createdAt: AT, activatedAt: null };
const owned = { clientId, createdAt: AT };
const done = { sessionId, exerciseId };

/**
 * Typed as plain objects so that `includes` accepts a table of any record type. The comparison is
 * by identity, so a copy of a table object would not be recognised.
 */
const WRITTEN_BY_CLIENTS: readonly object[] = Object.values(CLIENT_TABLES);

/**
 * Registers one test per table, which writes the samples, loads them and compares. The last sample
 * must be a `Full` one, while those before it may be bare. `NoInfer` keeps the samples from
 * deciding `T`, so they are checked against the type that the table and its loader give.
 */
function roundTrip<T extends object>(
  table: CloudTable<T>,
  load: (coachId: string, session: TestUser) => Promise<readonly T[]>,
  samples: readonly [...NoInfer<T>[], Full<NoInfer<T>>],
) {
  test(table.name, async () => {
    const records = samples.map((sample) => defined(sample) as T);
    // One at a time and in the given order, because a sample may refer to the one before it, as
    // the full client card does to its payer.
    for (const record of records) {
      const row = newRow(table, record, coach.id);
      // Rows of tables that clients write are stored through the backend helper; the others go in
      // with the coach's own session, as in the application.
      if (WRITTEN_BY_CLIENTS.includes(table)) await storeRow(application.backend(), table.name, row);
      else await insertRows(table.name, [row], coach);
    }
    const loaded = await load(coach.id, coach);
    // The coach is shared by all these tests, so this count holds only while no other test has
    // left rows of this coach in the same table.
    expect(loaded).toHaveLength(records.length);
    // Strictly: a field that holds undefined is not an absent one.
    for (const record of records)
      expect(loaded.find((found) => sameValue(found, record)) ?? loaded).toStrictEqual(record);
  });
}

// In the order of their references.
describe('there and back', () => {
  roundTrip(TABLES.clients, () => createClientsRepository(authOf(coach), coach.id).list(), [
    aClient({ id: payerId }),
    { ...aFullCard(payerId), id: clientId },
  ]);
  roundTrip(TABLES.exercises, () => createExercisesRepository(authOf(coach), coach.id).list(), [
    anExercise({ id: id('e') }),
    {
      ...anExercise(),
      id: exerciseId,
      source: 'builtin',
      videoUrl: 'v',
      photoPath: 'p',
      hidden: true,
      kind: 'cardio',
      customized: true,
      isBodyweight: true,
      difficulty: 'advanced',
    },
  ]);
  // The last test of the file counts these two notes.
  roundTrip(TABLES.notes, () => createNotesRepository(authOf(coach), coach.id).list(), [
    { id: id('n'), kind: 'note', text: '', done: false, clientId: null, dueDate: null, createdAt: AT },
    { id: id('n'), kind: 'task', text: 'Позвонить', done: true, dueDate: '2026-03-02', ...owned },
  ]);

  test('programs, also after their days were reordered and an entry moved', async () => {
    const programs = createProgramsRepository(authOf(coach), coach.id);
    // The entry keeps `entryId`, which sessions, executions and overrides refer to later. Its
    // weight of 0 must come back as 0, not as a missing weight.
    const full = { ...anEntry(), id: entryId, exerciseId, weight: 0, plan } satisfies Full<ProgramExercise>;
    const bare = anEntry({ id: id('pe'), exerciseId });
    const days = [
      { id: dayId, name: 'А', exercises: [full, bare] },
      { id: id('d'), name: 'Б', exercises: [] },
    ];
    const sale = { onSale: false, price: 1500, text: '' } satisfies Full<ProgramSale>;
    const whole = { ...aProgram(), id: programId, clientId, days, sale, goalType: undefined } satisfies Full<Program>;
    const program = defined(whole);
    const other = aProgram({ id: id('p'), days: [{ id: id('d'), name: 'В', exercises: [] }] });
    // The second program is there to show that an update of the first leaves it alone.
    await programs.add(program);
    await programs.add(other);
    expect(await programs.getById(programId)).toStrictEqual(program);

    // One update has to do several things: insert a new day ahead of the old one, move an entry to
    // it under its old id, empty the old day, and drop the second entry and the day that had no
    // exercises.
    const edited = {
      ...program,
      days: [
        { id: id('d'), name: 'Г', exercises: [full] },
        { id: dayId, name: 'А', exercises: [] },
      ],
    };
    await programs.update(edited);
    expect([await programs.getById(programId), await programs.getById(other.id)]).toStrictEqual([edited, other]);
    // Restores the first version over the edited one and removes the other program. The later
    // tests rely on this, since they refer to `programId`, `dayId` and `entryId`.
    await programs.replaceAll([program]);
    expect(await programs.list()).toStrictEqual([program]);
  });

  roundTrip(TABLES.assignments, listProgramAssignments, [{ id: id('cpa'), clientId, programId, assignedAt: AT }]);
  roundTrip(TABLES.services, listServices, [
    aService({ id: serviceId, createdAt: AT }),
    {
      ...aService(),
      id: id('svc'),
      createdAt: AT,
      archivedAt: AT,
      status: 'archived',
      sessionType: 'pair',
      visibleToClients: true,
    },
  ]);
  // This loader goes by a list of services, not by the coach, so both variants belong to the
  // service passed here.
  roundTrip(TABLES.serviceVariants, () => listServiceVariants([aService({ id: serviceId })], coach), [
    aVariant({ id: variantId, serviceId }),
    { ...aVariant(), id: id('sv'), serviceId, clientId, hasExpiry: true, expiryDays: 30, price: 999.99 },
  ]);
  // The full contract is no state that a real one would be in, being paused, completed and
  // cancelled at once; it is meant to fill the columns. Note the balance of -0.5, which is
  // negative and a half, and the 0 carried sessions, which must not turn into an absent field.
  roundTrip(TABLES.contracts, listActiveContracts, [
    aContract({ ...contract, id: contractId }),
    {
      ...aContract(),
      ...contract,
      id: id('ac'),
      serviceVariantId: variantId,
      expiryDays: 30,
      sessionsLeft: -0.5,
      activatedAt: AT,
      expiryDate: '2026-04-01',
      pausedAt: AT,
      completedAt: AT,
      cancelledAt: AT,
      completionReason: 'expired',
      lastEventId: id('ce'),
      pairClientId: payerId,
      carriedSessions: 0,
    },
  ]);
  // The first session is the one that later records name through `sessionId`. The second has an
  // explicit null for its contract, which must return as null.
  roundTrip(TABLES.sessions, () => createSessionsRepository(authOf(coach), coach.id).list(), [
    session({ id: sessionId }),
    session({ contractId: null }),
    {
      ...session({}),
      contractId,
      programId,
      dayId,
      status: 'no_show',
      completedExerciseIds: [entryId],
      recurrenceGroupId: 'rec-1',
      durationHours: 1.5,
      absenceCharged: true,
      fromPastCoach: true,
      fromNotebook: true,
      planName: 'Ноги',
    },
  ]);
  // `deletedSessionId` is named but left out, as this event still has its `sessionId`. The empty
  // `reason` must come back as an empty string.
  roundTrip(TABLES.contractEvents, listContractEvents, [
    anEvent({ id: id('ce'), contractId, createdAt: AT }),
    {
      ...anEvent(),
      id: id('ce'),
      contractId,
      createdAt: AT,
      sessionId,
      deletedSessionId: undefined,
      delta: 1.5,
      reason: '',
      completionReason: 'manual',
      pairClientId: payerId,
    },
  ]);
  roundTrip(TABLES.payments, listPayments, [
    aPayment({ id: id('pay'), ...owned }),
    { ...aPayment(), id: id('pay'), ...owned, contractId, kind: 'forgiven', amount: 0.01, note: 'долг' },
  ]);
  // The second sample holds values that a careless truth test would lose: false, an empty list of
  // sets and an empty note. The three share one session and exercise, so that pair doesn't
  // identify an execution.
  roundTrip(TABLES.executions, listExerciseExecutions, [
    anExecution({ id: id('ee'), ...done }),
    anExecution({ id: id('ee'), ...done, activeInWorkout: false, plan: { sets: [] }, note: '' }),
    {
      ...anExecution(),
      id: id('ee'),
      ...done,
      activeInWorkout: true,
      plan,
      programExerciseId: entryId,
      substitutedForExerciseId: id('e'),
      skippedReason: 'client',
      recordedBy: 'client',
      addedDuringWorkout: true,
      notebookName: 'присед',
      note: 'хват',
      exerciseName: undefined,
      completedManually: undefined,
    },
  ]);
  // A weight of 0 and 0 planned reps are real values and differ from fields that are absent; the
  // rest of 61.5 seconds needs a column that keeps fractions.
  roundTrip(TABLES.sets, listWorkoutSets, [
    aSet({ id: id('ws'), ...done, completedAt: AT }),
    {
      ...aSet(),
      id: id('ws'),
      ...done,
      completedAt: AT,
      effort: 3,
      techniqueStatus: 'issue',
      weight: 0,
      restActual: 61.5,
      note: '',
      completionStatus: 'skipped',
      recordedBy: 'client',
      drops: [{ reps: 5, weight: 20 }],
      cardio,
      plannedReps: 0,
      plannedWeight: 22.5,
      approximateTiming: undefined,
      durationActual: undefined,
    },
  ]);
  roundTrip(TABLES.overrides, listSessionExerciseOverrides, [
    { sessionId, programExerciseId: entryId },
    { sessionId, programExerciseId: id('pe'), sets: 4, reps: '6-8', restSec: 0, note: '', weight: undefined },
  ]);
  // The loader's result is no list of records, so `orderEntries` turns it into entries of an id
  // and a value, the shape in which this table is saved.
  roundTrip(TABLES.orders, async () => orderEntries(await listSessionExerciseOrders(coach.id, coach)), [
    { id: sessionId, value: [`entry:${entryId}+execution:x`] },
  ]);
  roundTrip(TABLES.setups, listExerciseSetups, [{ clientId, exerciseId, setup: 'сиденье 4', updatedAt: AT }]);
  roundTrip(TABLES.reminders, listTrainingReminders, [
    { id: id('tr'), sessionId, scope: 'session', type: 'once', text: 'а', createdAt: AT },
    { id: id('tr'), ...done, scope: 'exercise', type: 'permanent', text: 'б', createdAt: AT, acknowledgedAt: AT },
  ]);

  // Has to stand before the next call, which stores the coach's regulation; tests in a file run in
  // the order they are written.
  test('no regulation before the first save', async () => expect(await loadRegulation(coach.id, coach)).toBeNull());
  // There is one regulation per coach, so it is wrapped in a list to fit `roundTrip`. If no row
  // were found, the default would take its place and fail the comparison, as it lacks the values
  // set here.
  roundTrip(TABLES.regulation, async () => [(await loadRegulation(coach.id, coach)) ?? defaultRegulation()], [
    {
      ...defaultRegulation(),
      lateCancellationRule: 'deduct',
      configuredAt: AT,
      scopeDecision: 'all',
      enabledClauses: [CLAUSE_CODES[0]],
      clientPauseMaxDays: 14,
      clientPauseMaxTimesPerPackage: 1,
      packageExpiryGraceDays: 0,
      bookingGapRule: 'warn',
      bookingMaxGapHours: 2,
      bookingLeadHours: 0,
      rewardsEnabled: true,
      sharedSlots: true,
      bookingLateRequests: true,
      refundAtPackagePrice: true,
      pairBonusPercent: 10,
      pairBonusCapPercent: 30,
      pairBonusDays: 0,
      pairBonusExcludedVariantIds: [variantId],
    },
  ]);
  // `enabledClauses` is an empty list in the full override and absent in the bare one, and the two
  // must stay distinct. The same goes for the window of 0 hours.
  roundTrip(TABLES.policyOverrides, listClientPolicyOverrides, [
    { clientId: payerId, overriddenAt: AT },
    {
      clientId,
      overriddenAt: AT,
      cancellationWindowHours: 0,
      lateCancellationRule: 'deduct',
      reason: 'друг',
      enabledClauses: [],
      clientPauseMaxDays: 7,
      clientPauseMaxTimesPerPackage: 2,
      packageExpiryGraceDays: 3,
    },
  ]);
  roundTrip(TABLES.rewardRules, listRewardRules, [
    aRewardRule({ id: id('rr'), createdAt: AT }),
    { ...aRewardRule(), id: id('rr'), createdAt: AT, kind: 'year_place', reward: 'discount', percent: 10 },
  ]);
  // What `period` holds depends on the kind: a month such as 2026-02 for `month`, a client's id
  // for `friend`.
  roundTrip(TABLES.rewardGrants, listRewardGrants, [
    aGrant({ id: id('rg'), clientId, grantedAt: AT, kind: 'month', period: '2026-02' }),
    {
      ...aGrant(),
      id: id('rg'),
      clientId,
      grantedAt: AT,
      kind: 'friend',
      period: payerId,
      ruleId: id('rr'),
      amount: 500,
      contractId,
      appliedAt: AT,
    },
  ]);
  // Built here with the name, collection and row mapper, instead of being taken from `TABLES` like
  // the others.
  const working = { name: 'coach_availability', collection: 'workingHours', toRow: toAvailabilityRuleRow } as const;
  // The end of the day is written 24:00 and must not come back as 00:00, which would put the end
  // before the start.
  roundTrip(working, listAvailabilityRules, [
    { ...aWorkingRule(), id: id('av'), createdAt: AT, endTime: '24:00', slotDurationMinutes: 30 },
  ]);
  roundTrip(TABLES.leavePeriods, listCoachLeavePeriods, [
    { id: id('cl'), startDate: '2026-07-01', endDate: '2026-07-14', reason: 'Отпуск', createdAt: AT },
  ]);
  roundTrip(TABLES.monthGoals, listCoachMonthGoals, [{ month: '2026-03', amount: 200000, updatedAt: AT }]);

  const event = { title: 'Врач', date: '2026-03-05', time: '10:00', durationMin: 45, createdAt: AT };
  roundTrip(TABLES.coachEvents, listCoachEvents, [
    { ...event, id: id('cev') },
    {
      ...event,
      id: id('cev'),
      allowBooking: true,
      remindCoach: true,
      remindTime: '08:00',
      recurrenceGroupId: 'rec-2',
      sharedId: id('cev'),
    },
  ]);
  roundTrip(TABLES.coachWorkouts, listCoachWorkouts, [
    aCoachWorkout({ id: id('cw') }),
    {
      ...aCoachWorkout(),
      id: id('cw'),
      durationHours: 1.5,
      status: 'done',
      completedExerciseIds: [entryId],
      absenceCharged: undefined,
      recurrenceGroupId: 'rec-3',
      planName: 'Спина',
      startedAt: AT,
      completedAt: AT,
    },
  ]);
  // The whole memory is one object per coach, so its lists are compared inside a single record,
  // the empty ones included.
  roundTrip(TABLES.coachWorkoutMemory, async () => [await loadCoachWorkoutMemory(coach.id, coach)], [
    { setups: [{ exerciseId, setup: '4', updatedAt: AT }], reminders: [], goals: [] },
  ]);
  // The date is so far ahead that the snooze is still running whenever the test is.
  roundTrip(TABLES.attentionSnooze, async () => snoozeEntries(await listAttentionSnooze(coach.id, coach)), [
    { id: `debt:${clientId}`, value: { snoozedUntil: '2999-01-01T00:00:00.000Z', updatedAt: AT } },
  ]);

  // Gives each key a value of its own, 0.5, 1.5, 2.5 and so on, so that two columns swapped in a
  // mapper are noticed. For the analysis, metrics and segments go through one call, because two
  // calls would start again at 0.5 and repeat values.
  const numbered = <Key extends string>(keys: readonly Key[]) =>
    Object.fromEntries(keys.map((key, index) => [key, index + 0.5])) as Record<Key, number>;
  const byClient = { addedBy: 'client', coachSeenAt: AT } as const;
  roundTrip(TABLES.analyses, listBodyCompositionAnalyses, [
    anAnalysis({ id: id('bca'), ...owned }),
    {
      ...anAnalysis(),
      id: id('bca'),
      ...owned,
      ...numbered([...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS]),
      ...byClient,
      device: 'весы',
      pdfPath: 'a.pdf',
      sourceFilePath: undefined,
      sourceFilePending: undefined,
    },
  ]);
  roundTrip(TABLES.measurements, listBodyMeasurements, [
    aMeasurement({ id: id('bm'), ...owned }),
    {
      ...aMeasurement(),
      id: id('bm'),
      ...owned,
      ...numbered(MEASUREMENT_KEYS),
      ...byClient,
      photoFrontPath: 'f',
      photoSidePath: 's',
      photoBackPath: 'b',
    },
  ]);
  // One goal is stored for each metric. The first is split off because `roundTrip` wants a
  // definite last sample, which a mapped array of unknown length can't provide.
  const [firstMetric, ...otherMetrics] = BODY_METRIC_KEYS;
  const bodyGoal = { clientId, value: 18, updatedAt: AT };
  roundTrip(TABLES.bodyGoals, listBodyCompositionGoals, [
    ...otherMetrics.map((metric) => ({ ...bodyGoal, metric })),
    { ...bodyGoal, metric: firstMetric },
  ]);
  roundTrip(TABLES.exerciseGoals, listExerciseGoals, [
    { clientId, exerciseId, metric: 'assist', value: 10, updatedAt: AT },
  ]);
  // The null weight sits inside the nested `exercise` and must stay null there, not vanish as an
  // absent field would.
  roundTrip(TABLES.messages, listWorkoutMessages, [
    aMessage({ id: id('wm'), ...owned, sessionId }),
    {
      ...aMessage(),
      id: id('wm'),
      ...owned,
      ...done,
      kind: 'exercise',
      body: '',
      exercise: { name: 'Жим', sets: 3, reps: '8', weight: null, restSec: 90 },
      readAt: AT,
    },
  ]);
  roundTrip(TABLES.bookingRequests, listCoachBookingRequests, [
    aBookingRequest({ id: id('br'), ...owned }),
    {
      ...aBookingRequest(),
      id: id('br'),
      ...owned,
      kind: 'reschedule',
      status: 'confirmed',
      targetSessionId: sessionId,
      sessionId,
      resolvedAt: AT,
      counterDate: '2026-03-06',
      counterTime: '11:00',
      durationHours: 1.5,
      priorDate: '2026-03-04',
      priorTime: '09:00',
      // Stands with the request to join that session.
      sharedWithSessionId: undefined,
    },
  ]);
  roundTrip(TABLES.paymentClaims, listCoachPaymentClaims, [
    { ...aClaim(), id: id('pcl'), ...owned, receiptPath: 'r', status: 'confirmed', resolvedAt: AT },
  ]);
  // The expiry days belong to packages alone, so the program purchase below spreads `owned`
  // instead.
  const bought = { ...owned, resolvedAt: AT, expiryDays: 30 };
  roundTrip(TABLES.packagePurchases, listCoachPackagePurchases, [
    { ...aPackagePurchase(), id: id('pp'), ...bought, variantId, contractId, status: 'confirmed' },
  ]);
  roundTrip(TABLES.programPurchases, listCoachProgramPurchases, [
    { ...aProgramPurchase(), id: id('prp'), ...owned, programId, status: 'refunded', refundedAt: AT },
  ]);
  roundTrip(TABLES.friendRequests, listFriendRequests, [
    { ...aFriendRequest(), id: id('fr'), ...owned, referrerClientId: payerId, wasClient: true, resolvedAt: AT },
  ]);
  const ownSet = { reps: 8, weight: 20, done: true, effort: 3, cardio } satisfies Full<ClientWorkoutSet>;
  roundTrip(TABLES.clientOwnWorkouts, listAllClientWorkouts, [
    {
      id: id('cw'),
      ...owned,
      date: '2026-03-05',
      exercises: [{ id: 'a', exerciseId, name: 'Степпер', sets: [ownSet] }],
      programId,
      dayId,
      updatedAt: AT,
      startedAt: AT,
      completedAt: AT,
    },
  ]);
});

test('a repository edits and removes one row, and replaces only the rows of its own coach', async () => {
  // A second coach, so that replacing all of this one's notes can be seen to spare those of the
  // first.
  const stranger = await newCoach(application.backend());
  const notes = createNotesRepository(authOf(stranger), stranger.id);
  const note = {
    id: id('n'),
    kind: 'note',
    text: 'а',
    done: false,
    clientId: null,
    dueDate: null,
    createdAt: AT,
  } as const;
  await notes.add(note);
  // Half an emoji and a null character can't be stored, and must not cost the rest.
  await notes.update({ ...note, text: 'б\ud83d 💪\0 \\u0000' });
  // The lone half of an emoji and the null character are gone, while the whole emoji stays. So
  // does the typed text of a backslash followed by u0000: it is six ordinary characters, which a
  // filter on the encoded JSON could mistake for a null.
  expect(await notes.getById(note.id)).toMatchObject({ text: 'б 💪 \\u0000' });
  await notes.remove(note.id);
  expect(await notes.getById(note.id)).toBeNull();
  await notes.add(note);
  await notes.replaceAll([]);
  expect(await notes.list()).toEqual([]);
  // These are the two notes from the round trip above, so this test fails when it is run by
  // itself.
  expect(await createNotesRepository(authOf(coach), coach.id).list()).toHaveLength(2);
});
