import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { groupBy } from '@/model/slices/sliceIndex';
import { ASSISTED_EXERCISE_IDS } from './assistedExercises';
import type { CompactSet, ProgressKind } from './compactSets';
import type { ExercisePerformance, ProgressLog } from './performances';
import {
  advanceRecordState,
  bestWeightOf,
  EMPTY_RECORD_STATE,
  type RecordState,
  type RecordType,
  recordSetOf,
  recordTypeBetween,
} from './recordState';

/** The history of one exercise; its lists are oldest first. */
export interface ExerciseProgress {
  readonly exerciseId: string;
  readonly name: string;
  readonly kind: ProgressKind;
  readonly performances: readonly ExercisePerformance[];
  readonly records: readonly ExercisePerformance[];
  readonly recordTypes: ReadonlyMap<ExercisePerformance, RecordType>;
  /** Holds the best set: a single weight is it until more repetitions are done than ever. */
  readonly best: ExercisePerformance | null;
}

interface RecordBaseline extends RecordState {
  readonly kind: ProgressKind;
  /** Holds the best set; null while there is none. */
  readonly performance: ExercisePerformance | null;
}

interface RecordBaselines {
  readonly overall: RecordBaseline;
  /** For repetitions, while a single workout has broken a row of workouts without weight. */
  readonly reps: RecordBaseline | null;
}

export interface WorkoutRecord {
  readonly progress: ExerciseProgress;
  readonly performance: ExercisePerformance;
  readonly type: RecordType;
  readonly set: CompactSet;
}

/** In the order in which the exercises were first done. */
export function computeExerciseProgress(log: ProgressLog): ExerciseProgress[] {
  return [...groupBy(log.performances, ({ exerciseId }) => exerciseId)].map(([exerciseId, performances]) => {
    const { overall, reps, recordTypes } = replay(exerciseId, performances);
    const bests = [overall.performance, reps?.performance];
    const best = performances.findLast((performance) => bests.includes(performance)) ?? null;
    const name = performances.at(-1)?.exerciseName ?? '';
    return { exerciseId, name, kind: overall.kind, performances, records: [...recordTypes.keys()], recordTypes, best };
  });
}

/** What the performance had to beat. */
export function recordStateBefore(progress: ExerciseProgress, performance: ExercisePerformance): RecordState {
  const earlier = performancesUntil(progress, (other) => other === performance);
  const { set, max, volume } = baselineFor(replay(progress.exerciseId, earlier), bestWeightOf(performance) > 0);
  return { set, max, volume };
}

/** What a workout that starts at this moment has to beat; null for an exercise not done before. */
export function recordBaselineAt(
  progress: ExerciseProgress,
  date: LocalDate,
  time: TimeOfDay,
  withWeight = false,
): RecordBaseline | null {
  const earlier = performancesUntil(progress, (other) => compareByDateTime(other, { date, time }) >= 0);
  return earlier.length === 0 ? null : baselineFor(replay(progress.exerciseId, earlier), withWeight);
}

export function recordsSetInWorkout(progressList: readonly ExerciseProgress[], workoutId: string): WorkoutRecord[] {
  return progressList.flatMap((progress) => {
    const performance = progress.records.find((record) => record.workoutId === workoutId);
    const type = performance && progress.recordTypes.get(performance);
    const set = type && recordSetOf(performance.sets, type, progress.kind);
    return set ? { progress, performance, type, set } : [];
  });
}

function performancesUntil({ performances }: ExerciseProgress, stops: (performance: ExercisePerformance) => boolean) {
  const end = performances.findIndex(stops);
  return end < 0 ? performances : performances.slice(0, end);
}

/** A workout that begins now has to beat the whole history, which has just been replayed for the list of records. */
const replay = memoizedByKey((exerciseId: string, performances: readonly ExercisePerformance[]) => {
  const recordTypes = new Map<ExercisePerformance, RecordType>();
  const kind = ASSISTED_EXERCISE_IDS.has(exerciseId) ? 'assist' : 'reps';
  let overall: RecordBaseline = { ...EMPTY_RECORD_STATE, kind, performance: null };
  let reps: RecordBaseline | null = null;
  for (const performance of performances) {
    const withWeight = bestWeightOf(performance) > 0;
    if (withWeight) {
      const isFirst = overall.kind === 'reps';
      reps = isFirst && overall.performance ? overall : null;
      // Up to the first weight repetitions decide, and they can't be held against kilograms.
      if (isFirst) overall = { ...overall, kind: 'weight', volume: 0 };
    }
    const before = baselineFor({ overall, reps }, withWeight);
    const after = advanceBaseline(before, performance);
    const type = recordTypeBetween(before, after);
    if (type) recordTypes.set(performance, type);
    if (before === overall) overall = after;
    reps &&= advanceBaseline(reps, performance);
  }
  return { overall, reps, recordTypes };
});

function baselineFor({ overall, reps }: RecordBaselines, withWeight: boolean): RecordBaseline {
  return (!withWeight && reps) || overall;
}

function advanceBaseline(baseline: RecordBaseline, performance: ExercisePerformance): RecordBaseline {
  const { kind, set } = baseline;
  // Among repetitions, those with a weight count like any others.
  const sets = kind === 'reps' ? performance.sets.map(({ reps }) => ({ reps })) : performance.sets;
  const next = advanceRecordState(baseline, { ...performance, sets }, kind);
  return { ...next, kind, performance: next.set === set ? baseline.performance : performance };
}
