/*
 * Lists the sets of one session that were not skipped, each with its exercise's name and position.
 * Executions supply the position and a spare name, while the order rests on the stored
 * exerciseIndex and setIndex, unlike namedSets, which counts places afresh.
 */
import type { WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { executionsOfSession, setsOfSession } from '@/model/workouts/workoutIndex';
import type { TrainingSource } from './exportSource';

export interface PerformedSet {
  readonly set: WorkoutSet;
  readonly exerciseName: string | undefined;
  readonly exerciseIndex: number;
}

/** The sets of a session that were not skipped, exercise by exercise. */
export function performedSets(source: TrainingSource, sessionId: string): PerformedSet[] {
  const executions = executionsOfSession(source.exerciseExecutions, sessionId);
  return setsOfSession(source.workoutSets, sessionId)
    .filter(({ completionStatus }) => completionStatus !== 'skipped')
    .map((set) => {
      const execution = executions.find(({ exerciseId }) => exerciseId === set.exerciseId);
      // The current name in the exercise list wins; the one kept with the execution serves when
      // the exercise is no longer there.
      const exerciseName = byId(source.exercises).get(set.exerciseId)?.name ?? execution?.exerciseName;
      // A set without an execution gets index 0 and so sorts among the first exercise's sets.
      return { set, exerciseName, exerciseIndex: execution?.exerciseIndex ?? 0 };
    })
    .sort((a, b) => a.exerciseIndex - b.exerciseIndex || a.set.setIndex - b.set.setIndex);
}
