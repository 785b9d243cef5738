import { computeExerciseProgress, type ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { ExercisePerformance, ProgressLog } from '@/model/progress/performances';

/** A history with one workout for each date, from lines such as «2026-03-02 bi-squat 80x5 80x5»; a bare number is a set without weight. */
export function trainingLog(...lines: readonly string[]): { log: ProgressLog; list: ExerciseProgress[] } {
  const performances = lines.map((line): ExercisePerformance => {
    const [date = '', exerciseId = 'bi-squat', ...written] = line.split(' ');
    const sets = written.map((set) => {
      const [first = 0, reps] = set.split('x').map(Number);
      return reps === undefined ? { reps: first } : { weight: first, reps };
    });
    return { workoutId: date, source: 'coach', date, time: '10:00', exerciseId, exerciseName: exerciseId, sets };
  });
  const workouts = [...new Set(performances.map(({ date }) => date))].map(
    (date) => ({ id: date, source: 'coach', date, time: '10:00' }) as const,
  );
  const log = { workouts, performances };
  return { log, list: computeExerciseProgress(log) };
}
