import type { WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { exerciseSetsInSession, isSetNotSkipped, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { TrainingSource } from './exportSource';

interface NamedSet {
  readonly set: WorkoutSet;
  readonly exerciseName: string | undefined;
  readonly exerciseIndex: number;
  /** Among the exercise's sets, from 0: a deleted one leaves no gap. */
  readonly place: number;
}

/** What was done in a session, exercise by exercise, with the exercise's name beside each set. */
export function namedSets(source: TrainingSource, sessionId: string): NamedSet[] {
  const executions = executionsOfSession(source.exerciseExecutions, sessionId);
  return setsOfSession(source.workoutSets, sessionId)
    .filter(isSetNotSkipped)
    .map((set) => {
      const execution = executions.find(({ exerciseId }) => exerciseId === set.exerciseId);
      const exerciseName = byId(source.exercises).get(set.exerciseId)?.name ?? execution?.exerciseName;
      const place = exerciseSetsInSession(source.workoutSets, sessionId, set.exerciseId).indexOf(set);
      return { set, exerciseName, exerciseIndex: execution?.exerciseIndex ?? 0, place };
    })
    .sort((a, b) => a.exerciseIndex - b.exerciseIndex || a.place - b.place);
}
