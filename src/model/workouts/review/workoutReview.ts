/*
 * Turns one session into a review: totals, progress since last time, difficult exercises, hints
 * for the next workout, load streaks and the sets that the client marked himself. The session
 * report supplies the exercises with their sets; judgeExercise then reads each eligible exercise
 * against the history and returns all its verdicts together. The builder spreads these verdicts
 * over separate lists and leaves out the empty ones. The next-set decision is made once per
 * exercise and feeds both the difficulty reasons and the hint, so the two agree.
 */
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import { ASSISTED_EXERCISE_IDS } from '@/model/progress/assistedExercises';
import type { Session } from '@/model/records/session';
import type { DropSet } from '@/model/records/setPlan';
import type { WorkoutSet } from '@/model/records/workout';
import { takesLoadAdvice } from '@/model/workouts/advice/exerciseAdvice';
import { type LoadStreak, loadStreakForSession } from '@/model/workouts/advice/loadStreak';
import { type NextSetDecisionType, recommendNextSetDecision } from '@/model/workouts/advice/nextSet';
import { suggestNextSetByEffort } from '@/model/workouts/advice/suggestNextSet';
import { previousSetAtIndex } from '@/model/workouts/history/previousSets';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { buildSessionReport, type ReportExercise, type ReportRecords } from '@/model/workouts/session/sessionReport';
import { isSetNotSkipped, workDone } from '@/model/workouts/session/sessionSets';
import { roundWeight } from '@/model/workouts/sets/planEdits';
import { parseRepRange } from '@/model/workouts/sets/repRange';

interface ProgressEntry {
  readonly exerciseName: string;
  /**
   * Null where the weights cannot be compared: one of them is missing, or the exercise is done on
   * an assisted machine.
   */
  readonly weightDelta: number | null;
  readonly repsDelta: number;
  readonly hasProgress: boolean;
}

type DifficultyReason = 'techniqueIssue' | 'highEffort' | 'reduceRecommended';

interface DifficultExercise {
  readonly exerciseName: string;
  readonly reasons: readonly DifficultyReason[];
}

interface NextWorkoutHint {
  readonly exerciseName: string;
  readonly action: 'increaseWeight' | 'reduceWeight';
  /**
   * Null when the action is advised but no different weight can be named.
   */
  readonly suggestedWeight: number | null;
  readonly plannedReps: number | null;
}

interface WorkoutReviewModel {
  readonly exerciseCount: number;
  readonly totalSets: number;
  readonly totalVolume: number;
  readonly durationMinutes: number | null;
  readonly progress: readonly ProgressEntry[];
  readonly difficultExercises: readonly DifficultExercise[];
  readonly nextWorkoutHints: readonly NextWorkoutHint[];
  readonly loadStreaks: readonly LoadStreak[];
  readonly clientMarked: readonly { readonly exerciseName: string; readonly count: number; readonly total: number }[];
  /**
   * Follows the number of sets alone, so a review can be empty while the session exists; a missing
   * session gives null instead of a model.
   */
  readonly isEmpty: boolean;
}

/** One workout read against the client's history. Null when there is no such session. */
export function buildWorkoutReview(records: ReportRecords, sessionId: string): WorkoutReviewModel | null {
  const report = buildSessionReport(records, sessionId, { paired: dumbbellExerciseIds(records.exercises) });
  if (!report) return null;
  const { totalSets, totalVolume, durationMinutes } = report;
  // Sets belong to the exercise: a second row of it, such as the client's edit of the plan, would repeat them.
  const once = (list: readonly ReportExercise[]) =>
    list.filter((item, index) => list.findIndex((other) => other.exerciseId === item.exerciseId) === index);
  // The status filter runs before the duplicates are removed, so a skipped or substituted row
  // cannot hide a valid row of the same exercise.
  const eligible = once(report.exercises.filter(({ status }) => status !== 'skipped' && status !== 'substituted'));
  // An exercise without a single done set yields null and vanishes here, so the lists below need
  // not check for it.
  const judged = eligible.flatMap((exercise) => judgeExercise(records, report.session, exercise) ?? []);
  return {
    exerciseCount: workDone(records.workoutSets, sessionId).exercises,
    totalSets,
    totalVolume,
    durationMinutes,
    progress: judged.flatMap(({ progress }) => (progress?.hasProgress ? progress : [])),
    difficultExercises: judged.flatMap(({ difficulty }) => difficulty ?? []),
    nextWorkoutHints: judged.flatMap(({ hint }) => hint ?? []),
    loadStreaks: judged.flatMap(({ streak }) => streak ?? []),
    clientMarked: once(report.exercises)
      .map(({ exerciseName, sets }) => ({
        exerciseName,
        count: sets.filter(isRecordedByClient).length,
        total: sets.length,
      }))
      .filter(({ count }) => count > 0),
    isEmpty: totalSets === 0,
  };
}

/**
 * Compares two sets, the first done today and the opening set of last time. Null means that there
 * is nothing to compare with, which is not the same as no progress.
 */
function workoutProgressEntry(
  { exerciseId, exerciseName }: ReportExercise,
  current: DropSet,
  previous?: DropSet,
): ProgressEntry | null {
  if (!previous) return null;
  const repsDelta = current.reps - previous.reps;
  // The machine's weight is help and not load, so a difference would read the wrong way round.
  // Elsewhere rounding removes the remainder: 52.6 − 50.3 becomes 2.3.
  const weightDelta =
    current.weight === undefined || previous.weight === undefined || ASSISTED_EXERCISE_IDS.has(exerciseId)
      ? null
      : roundWeight(current.weight - previous.weight);
  // More repetitions or more weight is enough by itself. A null weight difference counts as 0,
  // which leaves the verdict to the repetitions.
  return { exerciseName, weightDelta, repsDelta, hasProgress: repsDelta > 0 || (weightDelta ?? 0) > 0 };
}

/**
 * Gathers reasons independently of one another, so an exercise may carry all three. The order of
 * the checks is the order in which they are listed.
 */
function difficultExerciseEntry(
  exerciseName: string,
  done: readonly WorkoutSet[],
  decision: NextSetDecisionType | null,
): DifficultExercise | null {
  const reasons: DifficultyReason[] = [];
  if (done.some((set) => set.techniqueStatus === 'issue')) reasons.push('techniqueIssue');
  // At least half of the sets at effort 3: with four sets two are enough, with three it takes two.
  // An empty list would pass as 0 >= 0, so the caller has to return before that.
  if (done.filter((set) => set.effort === 3).length * 2 >= done.length) reasons.push('highEffort');
  if (decision === 'reduceWeight') reasons.push('reduceRecommended');
  return reasons.length > 0 ? { exerciseName, reasons } : null;
}

/**
 * Three parts of the workout are judged separately: the first done set for progress, all done sets
 * for difficulty, and the last one for the decision about the load.
 */
function judgeExercise(records: ReportRecords, session: Session, exercise: ReportExercise) {
  const { exerciseId, exerciseName, plannedEntry, execution } = exercise;
  const done = exercise.sets.filter(isSetNotSkipped);
  const [first] = done;
  const last = done.at(-1);
  // Skipped sets alone give no basis for a verdict. The check also narrows both values to defined
  // ones for the code below.
  if (!first || !last) return null;

  const { programExerciseId } = execution;
  const place = { sessionId: session.id, clientId: session.clientId, exerciseId, programExerciseId };
  // Stays undefined for an exercise outside the program. The optional chaining below then passes
  // on undefined limits, and isFreeWorkout tells the decision why.
  const range = plannedEntry && parseRepRange(plannedEntry.reps);
  const planned = { plannedReps: range?.min, plannedSets: plannedEntry?.sets };
  // The position is looked up in the full list, skipped sets included, so the third set is
  // compared with the third of last time even if the second was skipped. Exercises that take no
  // load advice get null, and with it neither a hint nor the reason for a reduction.
  const decision = takesLoadAdvice(exerciseId)
    ? recommendNextSetDecision({
        ...planned,
        currentSet: last,
        previousComparableSet: previousSetAtIndex(records, place, exercise.sets.indexOf(last)),
        plannedRepsMax: range?.max,
        completedSetsCount: done.length,
        isFreeWorkout: !plannedEntry,
      }).type
    : null;
  // The suggestion never goes against the decision, but may stand still.
  const suggested = suggestNextSetByEffort(last, decision, range?.min).weight;
  // An unchanged weight would make an empty suggestion, so it becomes null while the hint keeps
  // its action.
  const suggestedWeight = suggested === undefined || suggested === last.weight ? null : suggested;
  // Only the two decisions that change the weight become hints; other decisions leave null, which
  // the builder drops.
  const hint: NextWorkoutHint | null =
    decision === 'increaseWeight' || decision === 'reduceWeight'
      ? { exerciseName, action: decision, suggestedWeight, plannedReps: range?.min ?? null }
      : null;

  return {
    progress: workoutProgressEntry(exercise, first, previousSetAtIndex(records, place, 0)),
    difficulty: difficultExerciseEntry(exerciseName, done, decision),
    hint,
    streak: loadStreakForSession(records, place, exerciseName, planned),
  };
}
