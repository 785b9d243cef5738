/** The loaders of the tables that only the coach's save writes. */

import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout, CoachWorkoutMemory } from '@/model/records/coachWorkout';
import type { Regulation } from '@/model/records/regulation';
import type { Service, ServiceVariant } from '@/model/records/service';
import { normalizeCoachWorkoutMemory } from '@/model/workouts/coach/normalizeCoachWorkouts';
import { fromCoachWorkoutRows } from '@/persistence/rows/coachWorkoutRows';
import { asId } from '@/persistence/rows/columns';
import { fromContractEventRow, fromContractRow } from '@/persistence/rows/contractRows';
import { fromExerciseSetupRow } from '@/persistence/rows/exerciseRows';
import { fromCoachMonthGoalRow } from '@/persistence/rows/goalRows';
import { fromAttentionSnoozeRows, fromTrainingReminderRow } from '@/persistence/rows/noteRows';
import { fromPaymentRow } from '@/persistence/rows/paymentRows';
import { fromProgramAssignmentRow } from '@/persistence/rows/programRows';
import { fromClientPolicyOverrideRow, fromRegulationRow } from '@/persistence/rows/regulationRows';
import { fromRewardGrantRow, fromRewardRuleRow } from '@/persistence/rows/rewardRows';
import { fromAvailabilityRuleRow, fromCoachEventRow, fromCoachLeavePeriodRow } from '@/persistence/rows/scheduleRows';
import { fromServiceRow, fromServiceVariantRow } from '@/persistence/rows/serviceRows';
import { fromSessionExerciseOrderRows, fromSessionExerciseOverrideRow } from '@/persistence/rows/sessionRows';
import { fromExerciseExecutionRow, fromWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { clientLoader, coachLoader, selectCoachRows, selectRowsBelow } from './tableReads';

/**
 * Shared by the lists in which the newest record comes last.
 */
const OLDEST_FIRST = 'order=created_at.asc';

export const listServices = coachLoader('services', 'order=id.asc', fromServiceRow);

/**
 * Variants are found through their services, not through the coach, so the services must be loaded
 * before this is called.
 */
export async function listServiceVariants(
  services: readonly Service[],
  session: RestSession,
): Promise<ServiceVariant[]> {
  // The foreign key column holds ids in their database form, so the ids of the model are converted
  // before they can match.
  const serviceIds = services.map((service) => toDbId(service.id));
  const rows = await selectRowsBelow(serviceIds, 'service_variants', 'service_id', 'order=id.asc', session);
  return rows.map(fromServiceVariantRow);
}

/**
 * Like its neighbours, this is a function made once when the module loads. It takes the coach and
 * the session at each call and holds no data between calls.
 */
export const listActiveContracts = coachLoader('active_contracts', OLDEST_FIRST, fromContractRow);
export const listContractEvents = coachLoader('contract_events', OLDEST_FIRST, fromContractEventRow);
export const listPayments = coachLoader('payments', OLDEST_FIRST, fromPaymentRow);
/**
 * Sorted by the month that a goal is for, not by when it was entered, so a goal added late for an
 * earlier month still takes its place in the sequence.
 */
export const listCoachMonthGoals = coachLoader('coach_month_goals', 'order=month.asc', fromCoachMonthGoalRow);
export const listRewardRules = coachLoader('reward_rules', OLDEST_FIRST, fromRewardRuleRow);
/**
 * The moment of the grant sets the order here, where most neighbouring lists go by creation.
 */
export const listRewardGrants = coachLoader('reward_grants', 'order=granted_at.asc', fromRewardGrantRow);

/**
 * A coach without a stored row gets null rather than a default, so the caller can tell "none yet"
 * from a regulation that was saved.
 */
export async function loadRegulation(coachId: string, session: RestSession): Promise<Regulation | null> {
  const [row] = await selectCoachRows('trainer_regulation', coachId, '', session);
  return row ? fromRegulationRow(row) : null;
}

export const listClientPolicyOverrides = coachLoader(
  'client_policy_overrides',
  'order=client_id.asc',
  fromClientPolicyOverrideRow,
);

/**
 * The index sorts across all sessions at once: every execution with index 0 comes before any with
 * index 1, whichever session it belongs to. Picking out one session's rows keeps them in their
 * right order.
 */
export const listExerciseExecutions = coachLoader(
  'exercise_executions',
  'order=exercise_index.asc',
  fromExerciseExecutionRow,
);
/**
 * As with the executions, the order holds within an exercise once its sets are picked out; sets of
 * different sessions are mixed in the full list.
 */
export const listWorkoutSets = coachLoader('workout_sets', 'order=set_index.asc', fromWorkoutSetRow);
/**
 * No order is asked for, so nothing may depend on the sequence in which these rows arrive.
 */
export const listSessionExerciseOverrides = coachLoader(
  'session_exercise_overrides',
  '',
  fromSessionExerciseOverrideRow,
);
export const listTrainingReminders = coachLoader('training_reminders', OLDEST_FIRST, fromTrainingReminderRow);
/**
 * The converter needs the client's id beside the row, which the loader does not pass on its own;
 * the wrapper reads it from the row and turns it into the model's form.
 */
export const listExerciseSetups = coachLoader('client_exercise_setups', '', (row) =>
  fromExerciseSetupRow(row, asId('c', row['client_id'])),
);

export async function listSessionExerciseOrders(
  coachId: string,
  session: RestSession,
): Promise<AppState['sessionExerciseOrders']> {
  // The rows go to the converter together, because the state keeps the orders as one value and not
  // as a list of records.
  return fromSessionExerciseOrderRows(await selectCoachRows('session_exercise_orders', coachId, '', session));
}

/**
 * Shared by the coach's list and the client's, so the two can't drift apart in order or
 * conversion.
 */
const ASSIGNMENTS = ['client_program_assignments', 'order=assigned_at.asc', fromProgramAssignmentRow] as const;
export const listProgramAssignments = coachLoader(...ASSIGNMENTS);
export const listClientProgramAssignments = clientLoader(...ASSIGNMENTS);

/**
 * By weekday, then by start within the day: a rule for 09:00 comes before one for 14:00 of the
 * same weekday.
 */
export const listAvailabilityRules = coachLoader(
  'coach_availability',
  'order=weekday.asc,start_time.asc',
  fromAvailabilityRuleRow,
);
export const listCoachLeavePeriods = coachLoader(
  'coach_leave_periods',
  'order=start_date.asc',
  fromCoachLeavePeriodRow,
);
export const listCoachEvents = coachLoader('coach_events', 'order=date.asc', fromCoachEventRow);

/**
 * Latest day first, and within a day the latest time first. All rows are converted in one call, so
 * the converter sees the whole list and not one workout at a time.
 */
export async function listCoachWorkouts(coachId: string, session: RestSession): Promise<CoachWorkout[]> {
  return fromCoachWorkoutRows(await selectCoachRows('coach_workouts', coachId, 'order=date.desc,time.desc', session));
}

export async function loadCoachWorkoutMemory(coachId: string, session: RestSession): Promise<CoachWorkoutMemory> {
  const [row] = await selectCoachRows('coach_workout_settings', coachId, '', session);
  // Without a stored row the normalizer receives undefined, so a coach who has saved nothing takes
  // the same path as one with stored content, and the result is never null.
  return normalizeCoachWorkoutMemory(row?.['content']);
}

/**
 * The rows become one value of the state, as with the exercise orders; the fixed order by item
 * makes two loads of unchanged data arrive alike.
 */
export async function listAttentionSnooze(coachId: string, session: RestSession): Promise<AppState['attentionSnooze']> {
  return fromAttentionSnoozeRows(await selectCoachRows('attention_snooze', coachId, 'order=item_id.asc', session));
}
