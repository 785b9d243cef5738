import { defined } from '@/core/fields';
import type { CardioMetrics, DropSet } from '@/model/records/setPlan';
import type { Instant } from '@/model/records/values';
import type { Effort, ExerciseExecution, WorkoutSet } from '@/model/records/workout';

/** What the client enters for a set. */
export interface MarkedValues {
  readonly reps: number;
  readonly weight?: number | null | undefined;
  readonly effort?: Effort | undefined;
  readonly drops?: readonly DropSet[] | undefined;
  readonly cardio?: CardioMetrics | undefined;
}

/** The id is derived from the tile, so that marking it again never makes a second row. */
type MarkedTile = Pick<WorkoutSet, 'id' | 'sessionId' | 'exerciseId' | 'setIndex'>;

export function buildClientMarkedSet(
  { id, sessionId, exerciseId, setIndex }: MarkedTile,
  values: MarkedValues,
  planned: Pick<MarkedValues, 'reps' | 'weight'> | undefined,
  now: Instant,
): WorkoutSet {
  return defined({
    id,
    sessionId,
    exerciseId,
    setIndex,
    ...markedFields(values, 2),
    techniqueStatus: 'good',
    completedAt: now,
    // The moment of the tap, which need not be the moment of the set.
    approximateTiming: true,
    completionStatus: 'completed',
    recordedBy: 'client',
    plannedReps: planned?.reps,
    plannedWeight: planned?.weight ?? undefined,
  });
}

export function buildClientExecution(
  place: Pick<ExerciseExecution, 'id' | 'sessionId' | 'exerciseId' | 'exerciseIndex' | 'programExerciseId'>,
): ExerciseExecution {
  const { id, sessionId, exerciseId, exerciseIndex, programExerciseId } = place;
  return defined({ id, sessionId, exerciseId, exerciseIndex, programExerciseId, recordedBy: 'client' });
}

/** The entered values as fields of a set; what was not given is `undefined`. */
export function markedFields({ reps, weight, effort, drops, cardio }: MarkedValues, usualEffort: Effort) {
  return {
    reps,
    weight: weight ?? undefined,
    effort: effort ?? usualEffort,
    drops: drops?.length ? drops : undefined,
    cardio,
  };
}
