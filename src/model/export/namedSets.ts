import type { WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { sessionExecutions } from '@/model/workouts/session/executions';
import { exerciseSetsInSession, isSetNotSkipped, setsOfSession } from '@/model/workouts/session/sessionSets';
import type { TrainingSource } from './exportSource';

interface NamedSet {
  readonly set: WorkoutSet;
  readonly exerciseName: string | undefined;
  /** Among the exercise's sets, from 0: a deleted one leaves no gap. */
  readonly place: number;
}

/** What was done in a session, exercise by exercise, with the exercise's name beside each set. */
export function namedSets(source: TrainingSource, sessionId: string): NamedSet[] {
  const executions = sessionExecutions(source.exerciseExecutions, sessionId);
  const placeOf = ({ exerciseId }: WorkoutSet) => executions.findIndex((row) => row.exerciseId === exerciseId);
  return setsOfSession(source.workoutSets, sessionId)
    .filter(isSetNotSkipped)
    .map((set) => {
      const execution = executions[placeOf(set)];
      const exerciseName = byId(source.exercises).get(set.exerciseId)?.name ?? execution?.exerciseName;
      const place = exerciseSetsInSession(source.workoutSets, sessionId, set.exerciseId).indexOf(set);
      return { set, exerciseName, place };
    })
    .sort((a, b) => placeOf(a.set) - placeOf(b.set) || a.place - b.place);
}
