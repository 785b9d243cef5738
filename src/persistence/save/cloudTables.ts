/** Every table that a save writes. */
import { defined } from '@/core/fields';
import { isCloudId, toDbIds } from '@/core/ids/dbIds';
import { isAddedByClient } from '@/model/body/bodyRecords';
import { heldUnitsOnCard } from '@/model/money/packages/cardBalance';
import type { AppState, ListSlice, RecordOf } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Program } from '@/model/records/program';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';
import { cleanCoachWorkout } from '@/model/workouts/coach/normalizeCoachWorkouts';
import type { CollectionName } from '@/persistence/changes/collections';
import { hoursOfWeek, orderEntries, recordAddress, snoozeEntries } from '@/persistence/changes/collections';
import { toBodyCompositionAnalysisRow, toBodyMeasurementRow } from '@/persistence/rows/bodyRows';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toSwitchColumns } from '@/persistence/rows/clientSwitches';
import { toCoachWorkoutRow, toCoachWorkoutSettingsRow } from '@/persistence/rows/coachWorkoutRows';
import { toContractEventRow, toContractRow } from '@/persistence/rows/contractRows';
import { toExerciseRow, toExerciseSetupRow } from '@/persistence/rows/exerciseRows';
import { toBodyCompositionGoalRow, toCoachMonthGoalRow, toExerciseGoalRow } from '@/persistence/rows/goalRows';
import { toWholeWorkoutMessageRow } from '@/persistence/rows/messageRows';
import { toAttentionSnoozeRow, toNoteRow, toTrainingReminderRow } from '@/persistence/rows/noteRows';
import { toPaymentRow } from '@/persistence/rows/paymentRows';
import { toProgramAssignmentRow, toProgramRows } from '@/persistence/rows/programRows';
import {
  clauseList,
  toClientPolicyOverrideRow,
  toRegulationRow,
  withClauseColumns,
} from '@/persistence/rows/regulationRows';
import { toRewardGrantRow, toRewardRuleRow } from '@/persistence/rows/rewardRows';
import { toAvailabilityRuleRow, toCoachEventRow, toCoachLeavePeriodRow } from '@/persistence/rows/scheduleRows';
import { toServiceRow, toServiceVariantRow } from '@/persistence/rows/serviceRows';
import { toSessionExerciseOrderRow, toSessionExerciseOverrideRow, toSessionRow } from '@/persistence/rows/sessionRows';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { CLIENT_TABLES } from './clientTables';
import type { CloudTable } from './cloudTable';

/**
 * The usual way to delete: by the row's own id and among the coach's rows. ofSlice gives it to a
 * table that names no other deletion.
 */
const BY_ID = { column: 'id', ofCoach: true };
/** These tables have no column for the coach: the row rules find him through the parent. */
const BY_ID_ALONE = { column: 'id', ofCoach: false };
/**
 * Narrows a deletion to rows that the coach has recorded. This matches coachRowsOfSession, which
 * leaves what a client has recorded out of the rows to be stored.
 */
const RECORDED_BY_COACH = { ...BY_ID, filter: 'recorded_by=eq.coach' };
const ADDED_BY_COACH = { ...BY_ID, filter: 'added_by=eq.coach' };
/**
 * One settings row is made of these three parts, so they are unsaved together. With the prefix
 * added below, 'setups' becomes 'coachWorkoutMemory.setups'.
 */
const MEMORY_PARTS = ['setups', 'reminders', 'goals'] as const;

/**
 * Splits a program into the rows of two tables. The program's id goes along beside the row,
 * because keyOf works with the day's or entry's id while sourcesOf has to lead back to the
 * program.
 */
const programParts = memoized((program: Program) => {
  const { dayRows, exerciseRows } = toProgramRows(program, '');
  const withSource = <R extends { readonly id: string }>(row: R) => ({ row, programId: program.id });
  return { days: dayRows.map(withSource), entries: exerciseRows.map(withSource) };
});

/**
 * The `satisfies` below checks the entries without widening them, so TABLES.sessions keeps its own
 * record type. The steps that drop deletions of parts walk through the values of this object, so a
 * table added here takes part in them.
 */
export const TABLES = {
  attentionSnooze: table({
    name: 'attention_snooze',
    collection: 'attentionSnooze',
    select: ({ state }) => snoozeEntries(state.attentionSnooze),
    toRow: ({ id, value }, coachId) => toAttentionSnoozeRow(id, value, coachId),
    sharedKey: true,
  }),
  regulation: table<AppState['regulation']>({
    name: 'trainer_regulation',
    collection: 'regulation',
    // A single object is wrapped as a list of one record. With hasRegulation false the list is
    // empty, which tells a missing row from one that has the same contents as the document.
    select: ({ state, hasRegulation }) => (hasRegulation ? [state.regulation] : []),
    toRow: (regulation, coachId) => withClauseColumns(toRegulationRow(regulation, coachId)),
    firstColumns: clauseList,
    sharedKey: true,
  }),
  exercises: ofSlice('exercises', 'exercises', toExerciseRow, { select: (cloud) => cloud.exercises }),
  clients: ofSlice('clients', 'clients', toClientRow, {
    // Takes the place of the plain toClientRow passed above. The count of held units is worked out
    // from the sessions and not read from the card, which is why the writer needs the state.
    toRow: (client, coachId, { sessions }) => ({
      ...toClientRow(client, coachId),
      sessions_held: heldUnitsOnCard(client.id, sessions),
    }),
    firstColumns: cardSettingsColumns,
    isStub: ({ status }) => status === 'deleted',
  }),
  policyOverrides: ofSlice('clientPolicyOverrides', 'client_policy_overrides', toClientPolicyOverrideRow, {
    toRow: (override, coachId) => withClauseColumns(toClientPolicyOverrideRow(override, coachId)),
    firstColumns: clauseList,
    deletion: { column: 'client_id', ofCoach: true },
    sharedKey: true,
  }),
  leavePeriods: ofSlice('coachLeavePeriods', 'coach_leave_periods', toCoachLeavePeriodRow),
  monthGoals: ofSlice('coachMonthGoals', 'coach_month_goals', toCoachMonthGoalRow, {
    deletion: { column: 'month', ofCoach: true },
    sharedKey: true,
  }),
  coachEvents: ofSlice('coachEvents', 'coach_events', toCoachEventRow),
  coachWorkouts: ofSlice('coachWorkouts', 'coach_workouts', (workout, coachId) =>
    toCoachWorkoutRow(cleanCoachWorkout(workout), coachId),
  ),
  coachWorkoutMemory: table({
    name: 'coach_workout_settings',
    collection: 'coachWorkoutMemory.setups',
    // The whole memory is one record, although the collection above names just its setups.
    select: ({ state }) => [state.coachWorkoutMemory],
    // There is a single row, so a constant key is enough to find it again.
    keyOf: () => '',
    // Without this only the setups would count as unsaved while the row is pending, and changes to
    // reminders or goals would look stored.
    sourcesOf: () => MEMORY_PARTS.map((part) => `coachWorkoutMemory.${part}`),
    toRow: toCoachWorkoutSettingsRow,
  }),
  rewardRules: ofSlice('rewardRules', 'reward_rules', toRewardRuleRow),
  workingHours: table({
    name: 'coach_availability',
    collection: 'workingHours',
    // A record here is a weekday with its rules, not a single rule: three rules on one day make
    // one row whose `rules` column holds three items.
    select: ({ state }) => hoursOfWeek(state.availabilityRules),
    toRow: ({ weekday, rules }, coachId) => ({
      weekday,
      rules: rules.map((rule) => toAvailabilityRuleRow(rule, coachId)),
    }),
    idsOf: ({ rules }) => rules.map(({ id }) => id),
  }),
  analyses: ofBodySlice('bodyCompositionAnalyses', 'body_composition_analyses', toBodyCompositionAnalysisRow),
  measurements: ofBodySlice('bodyMeasurements', 'body_measurements', toBodyMeasurementRow),
  programs: ofSlice('programs', 'programs', (program, coachId) => toProgramRows(program, coachId).programRow, {
    // The tables of days and entries list no ids of their own, so the program answers for its
    // parts. A program with one day of two entries gives six ids: its own, the day's, and two for
    // each entry.
    idsOf: ({ id, days }) => [
      id,
      ...days.flatMap((day) => [day.id, ...day.exercises.flatMap((entry) => [entry.id, entry.exerciseId])]),
    ],
  }),
  programDays: ofPrograms('program_days', 'days', 'program_id'),
  programEntries: ofPrograms('program_day_exercises', 'entries', 'day_id'),
  assignments: ofSlice('programAssignments', 'client_program_assignments', toProgramAssignmentRow, {
    // In the document two assignments are told apart by id, but on the server they meet in one row
    // if client and program are the same.
    keyOf: (assignment) => assignment.id,
    conflict: 'client_id,program_id',
  }),
  services: ofSlice('services', 'services', toServiceRow),
  serviceVariants: ofSlice('serviceVariants', 'service_variants', toServiceVariantRow, {
    deletion: BY_ID_ALONE,
  }),
  contracts: ofSlice('activeContracts', 'active_contracts', toContractRow),
  sessions: ofSlice('sessions', 'sessions', toSessionRow, {
    firstColumns: (session) => defined({ from_past_coach: session.fromPastCoach }),
  }),
  notes: ofSlice('notes', 'notes', toNoteRow),
  contractEvents: table({
    name: 'contract_events',
    collection: 'contractEvents',
    select: ({ state }) => state.contractEvents,
    toRow(event, coachId) {
      const row = toContractEventRow(event, coachId);
      // A reversal names the session that is about to be deleted. One that is gone already, the server sets aside.
      return isCloudId(row.session_id) ? row : { ...row, session_id: null };
    },
    // The session's id is left out on purpose: toRow puts null in place of one that does not fit
    // the column, so it needs no mention here.
    idsOf: (event) => [event.id],
    parents: ['session_id'],
    insertOnly: true,
  }),
  payments: ofSlice('payments', 'payments', toPaymentRow),
  rewardGrants: ofSlice('rewardGrants', 'reward_grants', toRewardGrantRow),
  executions: ofSlice('exerciseExecutions', 'exercise_executions', toExerciseExecutionRow, {
    // Not the whole slice: toCloudState has already narrowed these to touched sessions and to what
    // a client has not recorded. Reading state.exerciseExecutions here would bring the clients'
    // own rows back into the comparison.
    select: (cloud) => cloud.executions,
    // An execution without its session in the document has nothing to belong to, so a backup does
    // not bring it back.
    takesRestored: (execution, state) => hasSession(state, execution.sessionId),
    // The replaced exercise is listed only where there is one: a plain execution gives two ids, a
    // substituted one three.
    idsOf: ({ id, exerciseId, substitutedForExerciseId: replaced }) => [
      id,
      exerciseId,
      ...(replaced ? [replaced] : []),
    ],
    deletion: RECORDED_BY_COACH,
  }),
  sets: ofSlice('workoutSets', 'workout_sets', toWorkoutSetRow, {
    select: (cloud) => cloud.sets,
    takesRestored: (set, state) => hasSession(state, set.sessionId),
    idsOf: ({ id, exerciseId }) => [id, exerciseId],
    deletion: RECORDED_BY_COACH,
    isMark: true,
  }),
  orders: table({
    name: 'session_exercise_orders',
    collection: 'sessionExerciseOrders',
    // Orders can outlive their session in the document. Those are filtered out, so they do not
    // count as rows to be stored.
    select: ({ state }) => liveOrders(state.sessionExerciseOrders, state.sessions),
    toRow: ({ id, value }, coachId) => toSessionExerciseOrderRow(id, value, coachId),
    // The entry's id is the id of its session, so this also covers the reference to the session.
    idsOf: (entry) => [entry.id],
    deletion: BY_ID,
    sharedKey: true,
  }),
  overrides: ofSlice('sessionExerciseOverrides', 'session_exercise_overrides', toSessionExerciseOverrideRow, {
    select: ({ state }) => ofLiveSessions(state.sessionExerciseOverrides, state.sessions),
    // Lists the two records that an override refers to, in place of the default that looks for an
    // id of its own.
    idsOf: ({ sessionId, programExerciseId }) => [sessionId, programExerciseId],
  }),
  reminders: ofSlice('trainingReminders', 'training_reminders', toTrainingReminderRow, {
    select: ({ state }) => ofLiveSessions(state.trainingReminders, state.sessions),
    idsOf: ({ id, exerciseId }) => [id, ...(exerciseId ? [exerciseId] : [])],
  }),
  setups: table({
    name: 'client_exercise_setups',
    collection: 'exerciseSetups',
    select: ({ state }) => state.exerciseSetups,
    toRow: toExerciseSetupRow,
  }),
  bodyGoals: ofGoals('bodyCompositionGoals', 'body_composition_goals', toBodyCompositionGoalRow),
  exerciseGoals: ofGoals('exerciseGoals', 'exercise_goals', toExerciseGoalRow),
  messages: table<AppState['workoutMessages'][number]>({
    name: 'workout_messages',
    collection: 'workoutMessages',
    // With no select, ordinary saves pass this table by. From a backup it takes the coach's
    // messages whose session is there; what a client wrote is left out.
    takesRestored: (message, state) => message.author === 'coach' && hasSession(state, message.sessionId),
    toRow: toWholeWorkoutMessageRow,
    insertOnly: true,
  }),
  ...CLIENT_TABLES,
} satisfies Record<string, CloudTable>;

/**
 * Leaves out the state that CloudTable.toRow is also given. A table whose row depends on other
 * slices passes its own toRow among the differences, as clients does.
 */
type RowWriter<T> = (record: T, coachId: string) => ReturnType<CloudTable['toRow']>;

/**
 * Returns its argument unchanged. It is there for the types: T is settled once, so select, keyOf
 * and toRow of one description must agree on the record.
 */
function table<T extends object>(description: CloudTable<T>): CloudTable<T> {
  return description;
}

/** The usual table: one row for each record of a slice, under the record's id. */
function ofSlice<Name extends ListSlice & CollectionName>(
  collection: Name,
  name: string,
  toRow: RowWriter<RecordOf<Name>>,
  differences: Partial<CloudTable<RecordOf<Name>>> = {},
): CloudTable<RecordOf<Name>> {
  // The differences are spread last and so win over the defaults. The table of sets, for example,
  // replaces select, idsOf and deletion but keeps the toRow it was given.
  return {
    name,
    collection,
    select: ({ state }) => state[collection],
    toRow,
    // Some slices hold records without an id, such as those keyed by client or month. They give an
    // empty list here.
    idsOf: (record) => ('id' in record ? [record.id] : []),
    deletion: BY_ID,
    ...differences,
  };
}

/**
 * Both body slices mix records of the coach and of clients, and a save handles the coach's alone.
 */
function ofBodySlice<Name extends 'bodyCompositionAnalyses' | 'bodyMeasurements'>(
  collection: Name,
  name: string,
  toRow: RowWriter<RecordOf<Name>>,
) {
  return ofSlice(collection, name, toRow, {
    select: ({ state }) => addedByCoach<RecordOf<Name>>(state[collection]),
    // Wider than select: a backup brings back records that a client added as well.
    takesRestored: () => true,
    firstColumns: (record) => defined({ coach_seen_at: record.coachSeenAt }),
    deletion: ADDED_BY_COACH,
  });
}

/**
 * The document keeps days and entries inside their program, while the server has them as rows of
 * their own. Both tables are therefore compared from the `programs` collection.
 */
function ofPrograms(name: string, part: 'days' | 'entries', parent: string) {
  type Part = ReturnType<typeof programParts>[typeof part][number];
  const all = memoized((programs: readonly Program[]) => programs.flatMap<Part>((one) => programParts(one)[part]));
  return table({
    name,
    collection: 'programs',
    select: ({ state }) => all(state.programs),
    keyOf: ({ row }) => row.id,
    // The key is that of a day or entry, which is no address in `programs`. Naming the program
    // instead marks it as unsaved until its parts are stored.
    sourcesOf: ({ programId }) => [recordAddress('programs', programId)],
    // The row is ready from programParts, so the coach's id passed to this writer plays no part.
    toRow: ({ row }) => row,
    parents: [parent],
    deletion: BY_ID_ALONE,
  });
}

/**
 * Goals have no select and are insert-only, so a save writes them just when a backup brings them
 * back, and leaves an existing row as it is.
 */
function ofGoals<Name extends 'bodyCompositionGoals' | 'exerciseGoals'>(
  collection: Name,
  name: string,
  toRow: RowWriter<RecordOf<Name>>,
) {
  return table<RecordOf<Name>>({
    name,
    collection,
    // A goal whose client is not in the document is passed over.
    takesRestored: (goal, state) => byId(state.clients).has(goal.clientId),
    toRow,
    insertOnly: true,
  });
}

/**
 * Used as firstColumns of clients: these values travel with a newly created card, and later
 * changes to them go by other calls. Leaving them in toRow would let an ordinary save overwrite
 * what those calls have written.
 */
function cardSettingsColumns(client: Client) {
  return {
    ...toSwitchColumns(client),
    ...defined({
      client_phone: client.ownEntries?.phone,
      client_gender: client.ownEntries?.gender,
      client_birth_date: client.ownEntries?.birthDate,
      health_notes: client.healthNotes,
      health_notes_client_changed_at: client.healthNotesClientChangedAt,
      client_joined_at: client.clientJoinedAt,
      client_left_at: client.clientLeftAt,
      has_left: client.hasLeft,
      merged_ids: client.mergedIds && toDbIds(client.mergedIds),
    }),
  };
}

function hasSession(state: AppState, id: string): boolean {
  return byId(state.sessions).has(id);
}

const addedByCoach: <T extends { readonly addedBy?: 'client' }>(records: readonly T[]) => readonly T[] = memoized(
  (records) => records.filter((record) => !isAddedByClient(record)),
);

/**
 * The sessions are an argument and not read from outside, so the result follows a change of either
 * list. With overrides for sessions a and b, and only a still in the document, the override for a
 * remains.
 */
const ofLiveSessions: <T extends { readonly sessionId: string }>(
  records: readonly T[],
  sessions: AppState['sessions'],
) => readonly T[] = memoized((records, sessions) => {
  const live = byId(sessions);
  return records.filter((record) => live.has(record.sessionId));
});

/**
 * The counterpart of ofLiveSessions for orders, whose entries carry the session's id as their own
 * `id` and have no sessionId to look at.
 */
const liveOrders = memoized((orders: AppState['sessionExerciseOrders'], sessions: AppState['sessions']) => {
  const live = byId(sessions);
  return orderEntries(orders).filter((entry) => live.has(entry.id));
});
