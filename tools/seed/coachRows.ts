/*
 * Turns a generated coach into lists of database rows, table by table, in the order in which they
 * can be inserted. `coachRows` joins five groups; each binds the coach's id once through `rowsOf`
 * and then pairs a table with its records and the function that converts one of them. Nothing is
 * written here: the caller gets plain data. The text of this module is part of the name of the
 * cached seed image, so a change here leads to a newly filled image.
 */
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { exercisesStoredInCloud } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import { toBodyCompositionAnalysisRow, toBodyMeasurementRow } from '@/persistence/rows/bodyRows';
import { toClientRow } from '@/persistence/rows/clientRows';
import { clientWorkoutToRow } from '@/persistence/rows/clientWorkoutRows';
import { toCoachWorkoutRow } from '@/persistence/rows/coachWorkoutRows';
import { toContractEventRow, toContractRow } from '@/persistence/rows/contractRows';
import { toExerciseRow, toExerciseSetupRow } from '@/persistence/rows/exerciseRows';
import { toBodyCompositionGoalRow, toCoachMonthGoalRow, toExerciseGoalRow } from '@/persistence/rows/goalRows';
import { toWholeWorkoutMessageRow } from '@/persistence/rows/messageRows';
import { toNoteRow, toTrainingReminderRow } from '@/persistence/rows/noteRows';
import {
  toPaymentRow,
  toWholePackagePurchaseRow,
  toWholePaymentClaimRow,
  toWholeProgramPurchaseRow,
} from '@/persistence/rows/paymentRows';
import { toProgramAssignmentRow, toProgramFamilyRows } from '@/persistence/rows/programRows';
import { toRegulationRow } from '@/persistence/rows/regulationRows';
import { toRewardGrantRow, toRewardRuleRow } from '@/persistence/rows/rewardRows';
import {
  toAvailabilityRuleRow,
  toBookingRequestRow,
  toCoachEventRow,
  toCoachLeavePeriodRow,
} from '@/persistence/rows/scheduleRows';
import { toServiceRow, toServiceVariantRow } from '@/persistence/rows/serviceRows';
import { toSessionExerciseOrderRow, toSessionRow } from '@/persistence/rows/sessionRows';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import type { ClientSide } from './document/clientSide';
import type { GeneratedCoach } from './generateCoach';

/**
 * A list of pairs and not an object by table name, because the order of the tables carries
 * meaning.
 */
export type TableRows = readonly [table: string, rows: readonly Row[]];

/**
 * The rows of a generated coach, each table after those that it refers to. They are the application's own rows, and
 * beside them the columns that in life another call or the other side writes later.
 */
export function coachRows({ state, clientSide }: GeneratedCoach, coachId: string): readonly TableRows[] {
  // The order of the groups matters as much as the order within them. Clients, exercises and
  // programs come first, because later groups name them; trainings come before money, because a
  // contract event can name the session it was deducted for.
  return [
    ...libraryRows(state, coachId),
    ...trainingRows(state, coachId),
    ...moneyRows(state, coachId),
    ...deskRows(state, coachId),
    ...clientSideRows(clientSide, coachId),
  ];
}

/**
 * Fixes the coach's id for a whole group. The type of the record is chosen anew at each call, so
 * one `rows` serves every table and the compiler still checks that the converter fits its records.
 */
function rowsOf(coachId: string) {
  // An empty list of records still gives a pair, with no rows in it, so the tables returned do not
  // depend on the data. A converter that needs no coach's id may simply leave out the second
  // parameter.
  return <T>(table: string, records: readonly T[], toRow: (record: T, coachId: string) => Row): TableRows => [
    table,
    records.map((record) => toRow(record, coachId)),
  ];
}

/**
 * Clients and exercises stand before the programs and assignments that use them.
 */
function libraryRows(state: AppState, coachId: string): TableRows[] {
  const rows = rowsOf(coachId);
  // One call makes the rows of three tables from the nested programs, with the coach's id already
  // in them. They are therefore placed below as ready pairs, parents first: programs, their days,
  // the exercises of the days.
  const { programRows, dayRows, exerciseRows } = toProgramFamilyRows(state.programs, coachId);
  // The regulation is a single record and is wrapped in a list to go the same way as the others.
  // Of the exercises, only those that `exercisesStoredInCloud` picks become rows, not the whole
  // list in the state.
  return [
    rows('trainer_regulation', [state.regulation], toRegulationRow),
    rows('reward_rules', state.rewardRules, toRewardRuleRow),
    rows('clients', state.clients, wholeClientRow),
    rows('exercises', exercisesStoredInCloud(state), toExerciseRow),
    ['programs', programRows],
    ['program_days', dayRows],
    ['program_day_exercises', exerciseRows],
    rows('client_program_assignments', state.programAssignments, toProgramAssignmentRow),
  ];
}

/**
 * Sessions lead, then the executions and the sets. A new table belongs below whatever its rows
 * point to.
 */
function trainingRows(state: AppState, coachId: string): TableRows[] {
  const rows = rowsOf(coachId);
  // The exercise orders are kept as an object by session id, not as a list. `Object.entries` makes
  // a pair of each, so `{ s1: order }` gives one row for session `s1`; the converter takes the id
  // apart from the order and so needs the small wrapper.
  return [
    rows('sessions', state.sessions, toSessionRow),
    rows('exercise_executions', state.exerciseExecutions, toExerciseExecutionRow),
    rows('workout_sets', state.workoutSets, toWorkoutSetRow),
    rows('session_exercise_orders', Object.entries(state.sessionExerciseOrders), ([sessionId, order]) =>
      toSessionExerciseOrderRow(sessionId, order, coachId),
    ),
    rows('training_reminders', state.trainingReminders, toTrainingReminderRow),
    rows('client_exercise_setups', state.exerciseSetups, toExerciseSetupRow),
    rows('booking_requests', state.bookingRequests, toBookingRequestRow),
    rows('workout_messages', state.workoutMessages, toWholeWorkoutMessageRow),
    rows('coach_workouts', state.coachWorkouts, toCoachWorkoutRow),
  ];
}

/**
 * Services come before their variants, and contracts before the events and payments that carry a
 * contract's id. The reward grants can stand here because the reward rules were already listed
 * with the library.
 */
function moneyRows(state: AppState, coachId: string): TableRows[] {
  const rows = rowsOf(coachId);
  return [
    rows('services', state.services, toServiceRow),
    rows('service_variants', state.serviceVariants, toServiceVariantRow),
    rows('active_contracts', state.activeContracts, toContractRow),
    rows('contract_events', state.contractEvents, toContractEventRow),
    rows('payments', state.payments, toPaymentRow),
    rows('payment_claims', state.paymentClaims, toWholePaymentClaimRow),
    rows('package_purchases', state.packagePurchases, toWholePackagePurchaseRow),
    rows('program_purchases', state.programPurchases, toWholeProgramPurchaseRow),
    rows('reward_grants', state.rewardGrants, toRewardGrantRow),
  ];
}

/**
 * The tables here do not build on one another, but the measurements and goals of the body name a
 * client, so the group has to stay behind the library.
 */
function deskRows(state: AppState, coachId: string): TableRows[] {
  const rows = rowsOf(coachId);
  return [
    rows('notes', state.notes, toNoteRow),
    rows('coach_availability', state.availabilityRules, toAvailabilityRuleRow),
    rows('coach_events', state.coachEvents, toCoachEventRow),
    rows('coach_leave_periods', state.coachLeavePeriods, toCoachLeavePeriodRow),
    rows('coach_month_goals', state.coachMonthGoals, toCoachMonthGoalRow),
    rows('body_composition_analyses', state.bodyCompositionAnalyses, toBodyCompositionAnalysisRow),
    rows('body_measurements', state.bodyMeasurements, toBodyMeasurementRow),
    rows('body_composition_goals', state.bodyCompositionGoals, toBodyCompositionGoalRow),
    rows('exercise_goals', state.exerciseGoals, toExerciseGoalRow),
  ];
}

/**
 * Takes what the clients' side of the document holds apart from the coach's state, which is why it
 * receives `ClientSide` and not `AppState`.
 */
function clientSideRows({ ownWorkouts, announcements, polls }: ClientSide, coachId: string): TableRows[] {
  const rows = rowsOf(coachId);
  // The columns that announcements and polls have in common. The client's id goes through
  // `toDbId`, while the record's own id is used as it is.
  const sent = ({ id, clientId, createdAt }: { id: string; clientId: string; createdAt: string }) => ({
    id,
    coach_id: coachId,
    client_id: toDbId(clientId),
    created_at: createdAt,
  });
  // The times are set after the spread, so they win over any that the converter gives. A workout
  // without `completedAt` counts as last changed when it started.
  return [
    rows('client_workouts', ownWorkouts, (workout) => ({
      ...clientWorkoutToRow(workout, coachId),
      created_at: workout.startedAt,
      updated_at: workout.completedAt ?? workout.startedAt,
    })),
    rows('client_announcements', announcements, (news) => ({ ...sent(news), body: news.body })),
    rows('client_polls', polls, (poll) => ({
      ...sent(poll),
      poll_id: poll.pollId,
      question: poll.question,
      options: poll.options,
      allow_own: poll.allowOwn,
      choice: poll.choice,
      answered_at: poll.answeredAt,
    })),
  ];
}

/**
 * Adds to the ordinary client row the columns that it does not fill from here. They come after the
 * spread and so take precedence. A missing text or time becomes null and a missing permission
 * becomes false, so each client's row carries a definite value in all of them.
 */
function wholeClientRow(client: Client, coachId: string): Row {
  return {
    ...toClientRow(client, coachId),
    health_notes: client.healthNotes ?? null,
    health_notes_client_changed_at: client.healthNotesClientChangedAt ?? null,
    client_joined_at: client.clientJoinedAt ?? null,
    self_workouts: client.selfWorkouts === true,
    client_edit_sets: client.clientEditSets === true,
    client_edit_exercises: client.clientEditExercises === true,
    shop_enabled: client.shopEnabled === true,
  };
}
