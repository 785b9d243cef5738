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
  /** Holds the best set. */
  readonly best: ExercisePerformance | null;
}

interface RecordBaseline extends RecordState {
  readonly kind: ProgressKind;
  /** Holds the best set; null while there is none. */
  readonly performance: ExercisePerformance | null;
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
    const { kind, best, recordTypes } = replay(exerciseId, performances);
    const name = performances.at(-1)?.exerciseName ?? '';
    return { exerciseId, name, kind, performances, records: [...recordTypes.keys()], recordTypes, best };
  });
}

export function recordStateBefore(progress: ExerciseProgress, performance: ExercisePerformance): RecordState {
  const earlier = performancesUntil(progress, (other) => other === performance);
  return replay(progress.exerciseId, earlier).state;
}

/** What a workout that starts at this moment has to beat; null for an exercise not done before. */
export function recordBaselineAt(progress: ExerciseProgress, date: LocalDate, time: TimeOfDay): RecordBaseline | null {
  const earlier = performancesUntil(progress, (other) => compareByDateTime(other, { date, time }) >= 0);
  if (earlier.length === 0) return null;
  const { kind, state, best } = replay(progress.exerciseId, earlier);
  return { ...state, kind, performance: best };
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
  let kind: ProgressKind = ASSISTED_EXERCISE_IDS.has(exerciseId) ? 'assist' : 'reps';
  let state = EMPTY_RECORD_STATE;
  let best: ExercisePerformance | null = null;
  for (const performance of performances) {
    if (kind === 'reps' && bestWeightOf(performance) > 0) {
      // Up to the first weight repetitions decide, and they can't be held against kilograms.
      kind = 'weight';
      state = { ...state, volume: 0 };
    }
    const next = advanceRecordState(state, performance, kind);
    const type = recordTypeBetween(state, next);
    if (type) recordTypes.set(performance, type);
    if (next.set !== state.set) best = performance;
    state = next;
  }
  return { kind, state, best, recordTypes };
});
