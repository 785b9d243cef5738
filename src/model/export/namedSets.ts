import type { WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { isSetNotSkipped, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { TrainingSource } from './exportSource';

export interface NamedSet {
  readonly set: WorkoutSet;
  readonly exerciseName: string | undefined;
  readonly exerciseIndex: number;
}

/** What was done in a session, exercise by exercise, with the exercise's name beside each set. */
export function namedSets(source: TrainingSource, sessionId: string): NamedSet[] {
  const executions = executionsOfSession(source.exerciseExecutions, sessionId);
  return setsOfSession(source.workoutSets, sessionId)
    .filter(isSetNotSkipped)
    .map((set) => {
      const execution = executions.find(({ exerciseId }) => exerciseId === set.exerciseId);
      const exerciseName = byId(source.exercises).get(set.exerciseId)?.name ?? execution?.exerciseName;
      return { set, exerciseName, exerciseIndex: execution?.exerciseIndex ?? 0 };
    })
    .sort((a, b) => a.exerciseIndex - b.exerciseIndex || a.set.setIndex - b.set.setIndex);
}
