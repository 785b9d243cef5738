import type { ExecutionStatus } from './executions';
import type { ReportExercise } from './sessionReport';
import { isSetNotSkipped } from './sessionSets';

/** Fewer sets than were planned. */
export interface PartOfPlan {
  readonly done: number;
  readonly planned: number;
}

/**
 * What became of an exercise in a workout that is over. It goes by the stored sets alone: that the coach ended an
 * exercise by hand is known only on his device, and only until the next load.
 */
export function exerciseOutcome(
  exercise: Pick<ReportExercise, 'status' | 'sets' | 'execution' | 'plannedEntry'>,
): ExecutionStatus | PartOfPlan {
  const { status, sets, execution, plannedEntry } = exercise;
  if (status === 'skipped' || status === 'substituted') return status;
  const done = sets.filter(isSetNotSkipped).length;
  if (done === 0) return 'not_started';
  // As the console counts: the session's own plan may have more or fewer sets than the program's.
  const planned = execution.plan?.sets.length || plannedEntry?.sets || 0;
  return done < planned ? { done, planned } : 'completed';
}
