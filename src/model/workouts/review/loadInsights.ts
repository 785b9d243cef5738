/*
 * Picks the few exercises of one session whose load has been due for a change. Executions are
 * narrowed to usable ones, then to one row per exercise, and each is turned into a load streak
 * where there is one. Stable streaks drop out, the preferred direction moves to the front, and the
 * list is cut last.
 */
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { type LoadStreak, loadStreakForSession } from '@/model/workouts/advice/loadStreak';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { isUsableExecution } from '@/model/workouts/session/executions';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';

const MOST_INSIGHTS = 2;

/** The exercises of a held session whose load should change, those of the direction `first` before the others. */
export function loadInsights(
  records: WorkoutRecords & Pick<AppState, 'exercises'>,
  { id: sessionId, clientId }: Session,
  first: 'progressionReady' | 'persistentDifficulty',
): LoadStreak[] {
  // Unusable rows must go before the duplicates do. Otherwise an unusable first row would hide a
  // usable later row of the same exercise.
  return executionsOfSession(records.exerciseExecutions, sessionId)
    .filter(isUsableExecution)
    .filter((execution, index, all) => all.findIndex((other) => other.exerciseId === execution.exerciseId) === index)
    .flatMap((execution) => {
      const { exerciseId, programExerciseId } = execution;
      const name = executionName(execution, records.exercises);
      // The empty array lets flatMap drop an exercise without a streak. Sorting before the cut
      // means that two streaks of the preferred direction take both places; the sort is stable, so
      // equals keep their order in the session.
      return loadStreakForSession(records, { sessionId, clientId, exerciseId, programExerciseId }, name) ?? [];
    })
    .filter(({ direction }) => direction !== 'stablePerformance')
    .sort((a, b) => Number(b.direction === first) - Number(a.direction === first))
    .slice(0, MOST_INSIGHTS);
}
