import { useDeferredValue, useMemo } from 'react';
import { computeExerciseProgress, type ExerciseProgress } from '@/model/progress/exerciseProgress';
import { collectExercisePerformances } from '@/model/progress/performances';
import type { LocalDate } from '@/model/records/values';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { useAppSelector } from '@/state/store/storeHooks';
import { useClientOwnWorkouts } from './useClientOwnWorkouts';

/** The client's history by exercise id, with his own workouts up to this day. */
export function useClientProgress(
  records: WorkoutRecords,
  clientId: string,
  today: LocalDate,
): ReadonlyMap<string, ExerciseProgress> {
  const exercises = useAppSelector((state) => state.exercises);
  // The screen does not wait for them, nor stand still when they come.
  const clientWorkouts = useDeferredValue(useClientOwnWorkouts(clientId).workouts);
  return useMemo(() => {
    const log = collectExercisePerformances({ ...records, clientId, today, clientWorkouts, exercises });
    return new Map(computeExerciseProgress(log).map((progress) => [progress.exerciseId, progress]));
  }, [records, clientId, today, clientWorkouts, exercises]);
}
