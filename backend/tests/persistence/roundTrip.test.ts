/** Every record, bare and with all its fields, through its mapper into the real table and back through its loader. */

import { beforeAll, describe, expect, test } from 'vitest';
import { sameValue } from '@/core/fields';
import { createId as id } from '@/core/ids/createId';
import { insertRows } from '@/core/rest/writeRows';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import type { AttentionSnoozeEntry } from '@/model/records/note';
import type { Session } from '@/model/records/session';
import { REGULATION_CLAUSES } from '@/model/regulation/clauses';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aClient,
  aCoachWorkout,
  aContract,
  aGrant,
  aMeasurement,
  aMessage,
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
  aVariant,
  aWorkingRule,
} from '@/model/testing/samples';
import { listBodyCompositionAnalyses, listBodyMeasurements } from '@/persistence/coach/bodyCalls';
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
  createClientsRepository,
  createExercisesRepository,
  createNotesRepository,
  createProgramsRepository,
  createSessionsRepository,
} from '@/persistence/coach/tableRepositories';
import { toBodyCompositionAnalysisRow, toBodyMeasurementRow } from '@/persistence/rows/bodyRows';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toCoachWorkoutRow, toCoachWorkoutSettingsRow } from '@/persistence/rows/coachWorkoutRows';
import { toContractEventRow, toContractRow } from '@/persistence/rows/contractRows';
import { toExerciseRow, toExerciseSetupRow } from '@/persistence/rows/exerciseRows';
import { toBodyCompositionGoalRow, toCoachMonthGoalRow, toExerciseGoalRow } from '@/persistence/rows/goalRows';
import { toWorkoutMessageRow } from '@/persistence/rows/messageRows';
import { toAttentionSnoozeRow, toNoteRow, toTrainingReminderRow } from '@/persistence/rows/noteRows';
import { toPaymentRow } from '@/persistence/rows/paymentRows';
import { toProgramAssignmentRow } from '@/persistence/rows/programRows';
import { toClientPolicyOverrideRow, toRegulationRow } from '@/persistence/rows/regulationRows';
import { toRewardGrantRow, toRewardRuleRow } from '@/persistence/rows/rewardRows';
import { toAvailabilityRuleRow, toCoachEventRow, toCoachLeavePeriodRow } from '@/persistence/rows/scheduleRows';
import { toServiceRow, toServiceVariantRow } from '@/persistence/rows/serviceRows';
import { toSessionExerciseOrderRow, toSessionExerciseOverrideRow, toSessionRow } from '@/persistence/rows/sessionRows';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import type { TestUser } from '../../local/testBackend';
import { newCoach } from '../support/people';
import { AT, authOf, setUpApplication } from './application';

const application = setUpApplication();
let coach: TestUser;
beforeAll(async () => {
  coach = await newCoach(application.backend());
});

const [clientId, payerId, sessionId, programId, contractId, serviceId] = [
  id('c'),
  id('c'),
  id('se'),
  id('p'),
  id('ac'),
  id('svc'),
];
const [variantId, dayId, entryId] = [id('sv'), id('d'), id('pe')];
const exerciseId = 'bi-stair-climber';
const plan = { sets: [{ reps: 8, weight: 62.5, drops: [{ reps: 6 }] }] };
const session = (fields: Partial<Session>) => aSession({ id: id('se'), clientId, completedExerciseIds: [], ...fields });
const contract = { clientId, createdAt: AT, activatedAt: null };
const owned = { clientId, createdAt: AT };
const done = { sessionId, exerciseId };

function roundTrip<T>(
  table: string,
  toRow: (record: T, coachId: string) => object,
  load: (coachId: string, session: TestUser) => Promise<readonly T[]>,
  records: NoInfer<T>[],
) {
  test(table, async () => {
    await insertRows(
      table,
      records.map((record) => toRow(record, coach.id)),
      coach,
    );
    const loaded = await load(coach.id, coach);
    expect(loaded).toHaveLength(records.length);
    // Strictly: a field that holds undefined is not an absent one.
    for (const record of records)
      expect(loaded.find((found) => sameValue(found, record)) ?? loaded).toStrictEqual(record);
  });
}

// In the order of their references.
describe('there and back', () => {
  roundTrip('clients', toClientRow, () => createClientsRepository(authOf(coach), coach.id).list(), [
    aClient({ id: payerId }),
    aClient({
      id: clientId,
      gender: 'female',
      phone: '+7',
      birthDate: '1990-02-03',
      sessionsLeft: 1.5,
      programId,
      payerClientId: payerId,
      guardianView: true,
      tags: ['утро'],
      status: 'paused',
    }),
  ]);
  roundTrip('exercises', toExerciseRow, () => createExercisesRepository(authOf(coach), coach.id).list(), [
    anExercise({ id: id('e') }),
    anExercise({
      id: exerciseId,
      source: 'builtin',
      videoUrl: 'v',
      photoPath: 'p',
      hidden: true,
      kind: 'cardio',
      customized: true,
      isBodyweight: true,
      difficulty: 'advanced',
    }),
  ]);
  roundTrip('notes', toNoteRow, () => createNotesRepository(authOf(coach), coach.id).list(), [
    { id: id('n'), kind: 'note', text: '', done: false, clientId: null, dueDate: null, createdAt: AT },
    { id: id('n'), kind: 'task', text: 'Позвонить', done: true, dueDate: '2026-03-02', ...owned },
  ]);

  test('programs, also after their days were reordered and an entry moved', async () => {
    const programs = createProgramsRepository(authOf(coach), coach.id);
    const [full, bare] = [anEntry({ id: entryId, exerciseId, weight: 0, plan }), anEntry({ id: id('pe'), exerciseId })];
    const days = [
      { id: dayId, name: 'А', exercises: [full, bare] },
      { id: id('d'), name: 'Б', exercises: [] },
    ];
    const program = aProgram({ id: programId, clientId, days, sale: { onSale: false, price: 1500, text: '' } });
    const other = aProgram({ id: id('p'), days: [{ id: id('d'), name: 'В', exercises: [] }] });
    await programs.add(program);
    await programs.add(other);
    expect(await programs.getById(programId)).toStrictEqual(program);

    const edited = {
      ...program,
      days: [
        { id: id('d'), name: 'Г', exercises: [full] },
        { id: dayId, name: 'А', exercises: [] },
      ],
    };
    await programs.update(edited);
    expect([await programs.getById(programId), await programs.getById(other.id)]).toStrictEqual([edited, other]);
    await programs.replaceAll([program]);
    expect(await programs.list()).toStrictEqual([program]);
  });

  roundTrip('client_program_assignments', toProgramAssignmentRow, listProgramAssignments, [
    { id: id('cpa'), clientId, programId, assignedAt: AT },
  ]);
  roundTrip('services', toServiceRow, listServices, [
    aService({ id: serviceId, createdAt: AT }),
    aService({
      id: id('svc'),
      createdAt: AT,
      archivedAt: AT,
      status: 'archived',
      sessionType: 'pair',
      visibleToClients: true,
    }),
  ]);
  roundTrip('service_variants', toServiceVariantRow, () => listServiceVariants([aService({ id: serviceId })], coach), [
    aVariant({ id: variantId, serviceId }),
    aVariant({ id: id('sv'), serviceId, clientId, hasExpiry: true, expiryDays: 30, price: 999.99 }),
  ]);
  roundTrip('active_contracts', toContractRow, listActiveContracts, [
    aContract({ ...contract, id: contractId }),
    aContract({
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
    }),
  ]);
  roundTrip('sessions', toSessionRow, () => createSessionsRepository(authOf(coach), coach.id).list(), [
    session({ id: sessionId }),
    session({ contractId: null }),
    session({
      contractId,
      programId,
      dayId,
      status: 'no_show',
      completedExerciseIds: [entryId],
      recurrenceGroupId: 'rec-1',
      durationHours: 1.5,
      fromNotebook: true,
      planName: 'Ноги',
    }),
  ]);
  roundTrip('contract_events', toContractEventRow, listContractEvents, [
    anEvent({ id: id('ce'), contractId, createdAt: AT }),
    anEvent({
      id: id('ce'),
      contractId,
      createdAt: AT,
      sessionId,
      delta: 1.5,
      reason: '',
      completionReason: 'manual',
      pairClientId: payerId,
    }),
  ]);
  roundTrip('payments', toPaymentRow, listPayments, [
    aPayment({ id: id('pay'), ...owned }),
    aPayment({ id: id('pay'), ...owned, contractId, kind: 'forgiven', amount: 0.01, note: 'долг' }),
  ]);
  roundTrip('exercise_executions', toExerciseExecutionRow, listExerciseExecutions, [
    anExecution({ id: id('ee'), ...done }),
    anExecution({ id: id('ee'), ...done, activeInWorkout: false, plan: { sets: [] }, note: '' }),
    anExecution({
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
    }),
  ]);
  roundTrip('workout_sets', toWorkoutSetRow, listWorkoutSets, [
    aSet({ id: id('ws'), ...done, completedAt: AT }),
    aSet({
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
      cardio: { level: 3 },
      plannedReps: 0,
      plannedWeight: 22.5,
    }),
  ]);
  roundTrip('session_exercise_overrides', toSessionExerciseOverrideRow, listSessionExerciseOverrides, [
    { sessionId, programExerciseId: entryId },
    { sessionId, programExerciseId: id('pe'), sets: 4, reps: '6-8', restSec: 0, note: '' },
  ]);
  roundTrip<[string, readonly string[]]>(
    'session_exercise_orders',
    ([key, order], coachId) => toSessionExerciseOrderRow(key, order, coachId),
    async () => Object.entries(await listSessionExerciseOrders(coach.id, coach)),
    [[sessionId, [`entry:${entryId}+execution:x`]]],
  );
  roundTrip('client_exercise_setups', toExerciseSetupRow, listExerciseSetups, [
    { clientId, exerciseId, setup: 'сиденье 4', updatedAt: AT },
  ]);
  roundTrip('training_reminders', toTrainingReminderRow, listTrainingReminders, [
    { id: id('tr'), sessionId, scope: 'session', type: 'once', text: 'а', createdAt: AT },
    { id: id('tr'), ...done, scope: 'exercise', type: 'permanent', text: 'б', createdAt: AT, acknowledgedAt: AT },
  ]);

  test('no regulation before the first save', async () => expect(await loadRegulation(coach.id, coach)).toBeNull());
  roundTrip(
    'trainer_regulation',
    toRegulationRow,
    async () => [(await loadRegulation(coach.id, coach)) ?? defaultRegulation()],
    [
      {
        ...defaultRegulation(),
        lateCancellationRule: 'deduct',
        configuredAt: AT,
        scopeDecision: 'all',
        enabledClauses: [REGULATION_CLAUSES[0].code],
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
    ],
  );
  roundTrip('client_policy_overrides', toClientPolicyOverrideRow, listClientPolicyOverrides, [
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
  roundTrip('reward_rules', toRewardRuleRow, listRewardRules, [
    aRewardRule({ id: id('rr'), createdAt: AT }),
    aRewardRule({ id: id('rr'), createdAt: AT, kind: 'year_place', reward: 'discount', percent: 10 }),
  ]);
  roundTrip('reward_grants', toRewardGrantRow, listRewardGrants, [
    aGrant({ id: id('rg'), clientId, grantedAt: AT, kind: 'month', period: '2026-02' }),
    aGrant({
      id: id('rg'),
      clientId,
      grantedAt: AT,
      kind: 'friend',
      period: payerId,
      ruleId: id('rr'),
      amount: 500,
      contractId,
      appliedAt: AT,
    }),
  ]);
  roundTrip('coach_availability', toAvailabilityRuleRow, listAvailabilityRules, [
    aWorkingRule({ id: id('av'), createdAt: AT, endTime: '24:00', slotDurationMinutes: 30 }),
  ]);
  roundTrip('coach_leave_periods', toCoachLeavePeriodRow, listCoachLeavePeriods, [
    { id: id('cl'), startDate: '2026-07-01', endDate: '2026-07-14', reason: 'Отпуск', createdAt: AT },
  ]);
  roundTrip('coach_month_goals', toCoachMonthGoalRow, listCoachMonthGoals, [
    { month: '2026-03', amount: 200000, updatedAt: AT },
  ]);

  const event = { title: 'Врач', date: '2026-03-05', time: '10:00', durationMin: 45, createdAt: AT };
  roundTrip('coach_events', toCoachEventRow, listCoachEvents, [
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
  roundTrip('coach_workouts', toCoachWorkoutRow, listCoachWorkouts, [
    aCoachWorkout({ id: id('cw') }),
    aCoachWorkout({ id: id('cw'), durationHours: 1.5, status: 'done' }),
  ]);
  roundTrip(
    'coach_workout_settings',
    toCoachWorkoutSettingsRow,
    async () => [await loadCoachWorkoutMemory(coach.id, coach)],
    [{ setups: [{ exerciseId, setup: '4', updatedAt: AT }], reminders: [], goals: [] }],
  );
  roundTrip<[string, AttentionSnoozeEntry]>(
    'attention_snooze',
    ([key, entry], coachId) => toAttentionSnoozeRow(key, entry, coachId),
    async () => Object.entries(await listAttentionSnooze(coach.id, coach)),
    [[`debt:${clientId}`, { snoozedUntil: '2999-01-01T00:00:00.000Z', updatedAt: AT }]],
  );

  const numbered = (keys: readonly string[]) => Object.fromEntries(keys.map((key, index) => [key, index + 0.5]));
  roundTrip('body_composition_analyses', toBodyCompositionAnalysisRow, listBodyCompositionAnalyses, [
    anAnalysis({ id: id('bca'), ...owned }),
    anAnalysis({
      id: id('bca'),
      ...owned,
      ...numbered([...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS]),
      device: 'весы',
      pdfPath: 'a.pdf',
    }),
  ]);
  roundTrip('body_measurements', toBodyMeasurementRow, listBodyMeasurements, [
    aMeasurement({ id: id('bm'), ...owned }),
    aMeasurement({
      id: id('bm'),
      ...owned,
      ...numbered(MEASUREMENT_KEYS),
      photoFrontPath: 'f',
      photoSidePath: 's',
      photoBackPath: 'b',
    }),
  ]);
  roundTrip(
    'body_composition_goals',
    toBodyCompositionGoalRow,
    listBodyCompositionGoals,
    BODY_METRIC_KEYS.map((metric) => ({ clientId, metric, value: 18, updatedAt: AT })),
  );
  roundTrip('exercise_goals', toExerciseGoalRow, listExerciseGoals, [
    { clientId, exerciseId, metric: 'assist', value: 10, updatedAt: AT },
  ]);
  roundTrip('workout_messages', toWorkoutMessageRow, listWorkoutMessages, [
    aMessage({ id: id('wm'), ...owned, sessionId }),
    aMessage({
      id: id('wm'),
      ...owned,
      ...done,
      kind: 'exercise',
      body: '',
      exercise: { name: 'Жим', sets: 3, reps: '8', weight: null, restSec: 90 },
    }),
  ]);
});

test('a repository edits and removes one row, and replaces only the rows of its own coach', async () => {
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
  expect(await notes.getById(note.id)).toMatchObject({ text: 'б 💪 \\u0000' });
  await notes.remove(note.id);
  expect(await notes.getById(note.id)).toBeNull();
  await notes.add(note);
  await notes.replaceAll([]);
  expect(await notes.list()).toEqual([]);
  expect(await createNotesRepository(authOf(coach), coach.id).list()).toHaveLength(2);
});
