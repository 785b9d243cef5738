/*
 * Works out which sets a client is to do today, for a whole program day, for one exercise added by
 * hand, or for a session begun without a plan. Each program entry goes through planForEntry, which
 * weighs the session's override, the client's history and the program's own plan, and lets advice
 * move the result last. The repair reuses the same prefill and then matches its items to the
 * executions that already exist. Nothing is written here: the callers get plans and lists of
 * additions and updates.
 */
import { defined } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { ProgramDay, ProgramExercise } from '@/model/records/program';
import type { SetPlan } from '@/model/records/setPlan';
import { byId } from '@/model/slices/sliceIndex';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { dedupeSetsByIndex, performedSets, setsOfSession } from '@/model/workouts/session/sessionSets';
import { isCardioExercise, parseDurationReps } from '@/model/workouts/sets/cardio';
import { applyEntryOverride, findEntryOverride } from '@/model/workouts/sets/entryOverride';
import { appendPlanSet } from '@/model/workouts/sets/planEdits';
import { hasPlannedSets, planFromWorkoutSets, planOfEqualSets } from '@/model/workouts/sets/setPlans';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { ClientSession, ExerciseInSession, WorkoutRecords } from '@/model/workouts/workoutRecords';
import { adjustPlanByHistory } from './planAdjustment';
import { hasHistorySet, plannedRepsFor, plannedWeightValue, recordsBesides } from './plannedValues';

type PrefillRecords = WorkoutRecords & Pick<AppState, 'exercises' | 'sessionExerciseOverrides'>;

interface PlanPrefillItem {
  readonly exerciseId: string;
  readonly programExerciseId: string;
  readonly plan: SetPlan;
}

interface PlanRepair {
  /** To become new executions. */
  readonly add: readonly PlanPrefillItem[];
  readonly update: readonly { readonly executionId: string; readonly plan: SetPlan }[];
}

/** The sets to do today for each entry of the day: from the program at first, later from the client's history. */
export function prefillFromProgramDay(
  records: PrefillRecords,
  session: ClientSession,
  day: ProgramDay,
): PlanPrefillItem[] {
  // Taken once for the whole day. A held session must not serve as its own history, or sets just
  // marked would come back as today's plan.
  const past = recordsBesides(records, session.sessionId);
  return day.exercises.map((entry) => ({
    exerciseId: entry.exerciseId,
    programExerciseId: entry.id,
    plan: planForEntry(records, past, session, entry),
  }));
}

/** For an exercise added to the session by hand. */
export function addedExercisePlan(records: WorkoutRecords, exercise: ExerciseInSession, isCardio: boolean): SetPlan {
  // An exercise with no earlier sets still gets a plan: in the tests it is three sets of 10
  // without weight.
  const plan = planFromWorkoutSets(previousSetsForExercise(records, exercise), isCardio);
  // Cardio is repeated as it was; the advice moves only weight or repetitions.
  return isCardio ? plan : adjustPlanByHistory(records, exercise, plan);
}

/** For a session that has sets but was never planned, as when the client began marking before the coach came. */
export function repairSessionPlans(records: PrefillRecords, session: ClientSession, day: ProgramDay): PlanRepair {
  const { sessionId } = session;
  const executions = executionsOfSession(records.exerciseExecutions, sessionId);
  // One execution with planned sets that the client did not record himself is enough to call the
  // session planned. Plans on the client's own rows do not count, as they are his edits.
  const isPlanned = executions.some((execution) => !isRecordedByClient(execution) && hasPlannedSets(execution));
  // Both conditions guard against writing over something: a planned session keeps its plan, and
  // one without any sets has nothing to repair.
  if (isPlanned || setsOfSession(records.workoutSets, sessionId).length === 0) return { add: [], update: [] };

  // What the client has replaced or taken out is planned all the same, and his edit lies over it.
  const begun = executions.filter(
    (row) => !isRecordedByClient(row) || !(row.skippedReason || row.substitutedForExerciseId),
  );
  const add: PlanPrefillItem[] = [];
  const update: PlanRepair['update'][number][] = [];
  for (const item of prefillFromProgramDay(records, session, day)) {
    // The program entry is matched first, because the same exercise may stand in the day twice.
    // The exercise id is the fallback for rows that carry no link to this entry.
    const execution =
      begun.find(({ programExerciseId }) => programExerciseId === item.programExerciseId) ??
      begun.find(({ exerciseId }) => exerciseId === item.exerciseId);
    if (!execution) add.push(item);
    else {
      // Several rows may share one set index, for example one from the client and one from the
      // coach. They count as a single set, so three rows over two indexes give 2.
      const done = dedupeSetsByIndex(performedSets(records.workoutSets, sessionId, execution.exerciseId));
      // The plan must not be shorter than what was done or than what the row already plans: no
      // sets done and a row plan of four give 4.
      const sets = Math.max(done.length, execution.plan?.sets.length ?? 0);
      update.push({ executionId: execution.id, plan: padded(item.plan, sets) });
    }
  }
  return { add, update };
}

function planForEntry(
  records: PrefillRecords,
  past: WorkoutRecords,
  session: ClientSession,
  entry: ProgramExercise,
): SetPlan {
  const { sessionId, clientId } = session;
  const override = findEntryOverride(records.sessionExerciseOverrides, sessionId, entry.id);
  // Only repetitions or weight count as a load set by the coach. A changed number of sets drops
  // the entry's own plan below but still leaves room for advice.
  const setsLoad = override?.reps !== undefined || override?.weight !== undefined;
  const isChanged = setsLoad || override?.sets !== undefined;
  const exercise = { sessionId, clientId, exerciseId: entry.exerciseId };
  // Overridden repetitions outrank the cardio of last time: «40 с» wins over 50 seconds done, and
  // «12» turns a timed entry into plain repetitions.
  const lastCardio =
    override?.reps === undefined ? previousSetsForExercise(records, exercise).at(-1)?.cardio : undefined;
  const isCardio = isCardioExercise(byId(records.exercises).get(entry.exerciseId));
  // Cardio that was ticked off without any values has left nothing to plan by.
  const hasHistory = isCardio ? lastCardio !== undefined : hasHistorySet(past, entry, clientId);
  // The entry's detailed plan is returned whole, drop sets included, only while nothing overrides
  // it and no history exists. Its own number of sets holds here, not the entry's count.
  if (hasPlannedSets(entry) && !isChanged && !hasHistory) return entry.plan;

  const effective = applyEntryOverride(entry, override);
  // The order of precedence is override, then history, then program. The trailing ?? turns the
  // null of an unknown weight into undefined.
  const weight = override?.weight ?? plannedWeightValue(past, effective, clientId) ?? undefined;
  // Last time's values come first, then a duration read from the repetitions text. The empty
  // object marks a cardio exercise of which nothing is known, so that it still gets cardio sets;
  // other exercises go on to repetitions.
  const cardio = lastCardio ?? parseDurationReps(effective.reps) ?? (isCardio ? {} : undefined);
  if (cardio) return planOfEqualSets(effective.sets, defined({ reps: 0, weight, cardio }));

  // plannedRepsFor may give 0 for a timed entry, and a set planned by repetitions needs at least
  // one.
  const reps = plannedRepsFor(past, effective, clientId) || 1;
  const plan = planOfEqualSets(effective.sets, defined({ reps, weight }));
  // What the coach has set for this session himself, no advice moves.
  return setsLoad ? plan : adjustPlanByHistory(records, exercise, plan);
}

function padded(plan: SetPlan, count: number): SetPlan {
  // Appends one set per call until the count is reached. An empty plan is returned as it is, and a
  // longer one is not cut.
  return plan.sets.length === 0 || plan.sets.length >= count ? plan : padded(appendPlanSet(plan), count);
}
