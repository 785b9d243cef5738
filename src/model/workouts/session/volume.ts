/*
 * Measures the work done in one session and compares two sessions. The path starts from the stored
 * rows: doubled and skipped sets are taken out first, the rest is summed for each exercise and for
 * the session, and two such results are then subtracted to give changes with a direction. Tonnage
 * is repetitions times weight, drops included, and counts twice for paired exercises. Throughout,
 * null says that there is nothing to measure or compare, which is kept apart from a result of 0.
 */
import { sumOf } from '@/core/arithmetic';
import type { DropSet, PlannedSet } from '@/model/records/setPlan';
import type { WorkoutSet } from '@/model/records/workout';
import { NONE } from '@/model/slices/sliceIndex';
import { roundWeight } from '@/model/workouts/sets/planEdits';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { isSetNotSkipped, performedSetsByExercise, setsOfSession } from './sessionSets';

/** The exercises done with two dumbbells: their weight is entered for one hand and counts twice. */
export type PairedExerciseIds = ReadonlySet<string>;

interface ExerciseVolumeMetrics {
  readonly exerciseId: string;
  readonly completedSets: number;
  readonly totalReps: number;
  /** Null unless every done set has a weight. */
  readonly loadVolume: number | null;
  /**
   * False also when nothing was done, so it can't be read as the opposite of having a weight.
   */
  readonly isBodyweight: boolean;
  readonly avgEffort: number | null;
}

export interface SessionVolumeMetrics {
  readonly sessionId: string;
  readonly totalCompletedSets: number;
  readonly totalReps: number;
  /** Of every done set that has a weight; null when none has. */
  readonly totalLoadVolume: number | null;
  /**
   * Can be below the length of `exercises`, which also lists those without a done set.
   */
  readonly exercisesWithSets: number;
  readonly exercises: readonly ExerciseVolumeMetrics[];
}

type VolumeDirection = 'increase' | 'decrease' | 'equal' | 'no_data';

export interface VolumeDelta {
  readonly prevSessionId: string | null;
  readonly loadVolumeDelta: number | null;
  readonly totalSetsDelta: number | null;
  readonly totalRepsDelta: number | null;
  readonly loadVolumeDirection: VolumeDirection;
  readonly totalSetsDirection: VolumeDirection;
  readonly totalRepsDirection: VolumeDirection;
}

/**
 * 10 × 20 kg with a drop of 8 × 15 kg gives 200 + 120 = 320, and 640 when paired: the drops are
 * doubled too.
 */
export function setTonnage(set: PlannedSet, paired = false): number {
  return (lifted(set) + sumOf(set.drops ?? NONE, lifted)) * (paired ? 2 : 1);
}

/** Rounded, so that equal work is equal in whatever order it was summed. */
export function tonnageOfSets(sets: readonly PlannedSet[], paired = false): number {
  return roundWeight(sumOf(sets, (set) => setTonnage(set, paired)));
}

/**
 * Leaves out skipped sets itself but doesn't look for doubled ones, so the sets should have gone
 * through `setsOfSession` before.
 */
export function totalSessionTonnage(sets: readonly WorkoutSet[], paired?: PairedExerciseIds): number {
  return roundWeight(sumOf(sets.filter(isSetNotSkipped), (set) => setTonnage(set, paired?.has(set.exerciseId))));
}

function exerciseVolumeMetrics(exerciseId: string, sets: readonly WorkoutSet[], paired = false): ExerciseVolumeMetrics {
  const done = sets.filter((set) => set.exerciseId === exerciseId && isSetNotSkipped(set));
  const any = done.length > 0;
  // `any` guards each figure that an empty list would falsify: `every` is true for no sets, and
  // the average would divide by 0.
  return {
    exerciseId,
    completedSets: done.length,
    totalReps: sumOf(done, (set) => set.reps),
    loadVolume: any && done.every(hasWeight) ? tonnageOfSets(done, paired) : null,
    isBodyweight: any && !done.some(hasWeight),
    avgEffort: any ? sumOf(done, (set) => set.effort) / done.length : null,
  };
}

export function sessionVolumeMetrics(
  rows: WorkoutRows,
  sessionId: string,
  paired?: PairedExerciseIds,
): SessionVolumeMetrics {
  const performed = performedSetsByExercise(setsOfSession(rows.workoutSets, sessionId));
  // The list follows the executions, so an exercise with nothing done still appears, with zeros
  // and nulls. The Set keeps an exercise with two executions from being counted twice.
  const ids = new Set(executionsOfSession(rows.exerciseExecutions, sessionId).map(({ exerciseId }) => exerciseId));
  const exercises = [...ids].map((id) => exerciseVolumeMetrics(id, performed.get(id) ?? NONE, paired?.has(id)));
  // Looser than the figure of one exercise: with sets of 10 × 50 kg and 10 without weight, the
  // exercise has a null volume while the session still counts 500.
  const weighted = [...performed.values()].flat().filter(hasWeight);
  return {
    sessionId,
    totalCompletedSets: sumOf(exercises, (exercise) => exercise.completedSets),
    totalReps: sumOf(exercises, (exercise) => exercise.totalReps),
    totalLoadVolume: weighted.length > 0 ? totalSessionTonnage(weighted, paired) : null,
    exercisesWithSets: exercises.filter((exercise) => exercise.completedSets > 0).length,
    exercises,
  };
}

export function volumeDelta(current: SessionVolumeMetrics, previous: SessionVolumeMetrics | null): VolumeDelta {
  const change = (key: 'totalLoadVolume' | 'totalCompletedSets' | 'totalReps') => {
    const now = current[key];
    const before = previous?.[key] ?? null;
    // Without the rounding, a tiny floating-point remainder could turn equal volumes into an
    // increase or a decrease, since the direction tests for exactly 0.
    return now === null || before === null ? null : roundWeight(now - before);
  };
  const loadVolumeDelta = change('totalLoadVolume');
  const totalSetsDelta = change('totalCompletedSets');
  const totalRepsDelta = change('totalReps');
  return {
    prevSessionId: previous?.sessionId ?? null,
    loadVolumeDelta,
    totalSetsDelta,
    totalRepsDelta,
    loadVolumeDirection: volumeDirection(loadVolumeDelta),
    totalSetsDirection: volumeDirection(totalSetsDelta),
    totalRepsDirection: volumeDirection(totalRepsDelta),
  };
}

function volumeDirection(delta: number | null): VolumeDirection {
  if (delta === null) return 'no_data';
  if (delta === 0) return 'equal';
  return delta > 0 ? 'increase' : 'decrease';
}

function lifted({ reps, weight = 0 }: DropSet): number {
  return reps * weight;
}

/**
 * Asks whether a weight is present, not how large it is: a stored 0 would count as a weight.
 */
function hasWeight(set: WorkoutSet): boolean {
  return set.weight !== undefined;
}
