import type { AppState } from '@/model/records/appState';
import type { ProgramDay } from '@/model/records/program';
import { hasPlannedSets } from '@/model/workouts/sets/setPlans';
import { executionsOfSession } from '@/model/workouts/workoutIndex';

/** Booked sessions that take their exercises from one of these days alone, and would be left without any. */
export function lostSessionPlansText(
  days: readonly ProgramDay[],
  { sessions, exerciseExecutions }: Pick<AppState, 'sessions' | 'exerciseExecutions'>,
): string {
  const dayIds = new Set<string | null>(days.flatMap(({ id, exercises }) => (exercises.length > 0 ? id : [])));
  const count = sessions.filter(
    ({ id, status, dayId }) =>
      status === 'planned' &&
      dayIds.has(dayId) &&
      !executionsOfSession(exerciseExecutions, id).some((execution) => hasPlannedSets(execution)),
  ).length;
  return count > 0 ? `Без упражнений останутся запланированные тренировки: ${count}.` : '';
}
