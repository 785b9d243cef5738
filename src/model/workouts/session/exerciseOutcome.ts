import type { ExecutionStatus } from './executions';
import { isRecordedByClient } from './recordedBy';
import type { ReportExercise } from './sessionReport';
import { isSetNotSkipped } from './sessionSets';

/** An exercise as a report shows it. */
export interface ShownExercise {
  readonly exercise: ReportExercise;
  /** The client's edit of what the coach planned: stored as a second row of the exercise, it has the same sets. */
  readonly clientEdit?: ReportExercise | undefined;
}

/** Fewer sets than were planned. */
interface PartOfPlan {
  readonly done: number;
  readonly planned: number;
}

/** Each exercise once, and with it each set. */
export function withClientEdits(rows: readonly ReportExercise[]): ShownExercise[] {
  const isOfClient = ({ execution }: ReportExercise) => isRecordedByClient(execution);
  const ofCoach = new Set(rows.filter((row) => !isOfClient(row)).map(({ exerciseId }) => exerciseId));
  const isEdit = (row: ReportExercise) => isOfClient(row) && ofCoach.has(row.exerciseId);
  return rows
    .filter((row) => !isEdit(row))
    .map((exercise) => ({
      exercise,
      clientEdit: rows.find((row) => row.exerciseId === exercise.exerciseId && isEdit(row)),
    }));
}

/**
 * What became of an exercise. Once the workout is over nothing is in progress, and the stored sets alone count: that
 * the coach ended an exercise by hand is known only on his device, and only until the next load.
 */
export function exerciseOutcome(
  { exercise, clientEdit }: ShownExercise,
  isOver: boolean,
): ExecutionStatus | PartOfPlan {
  const { status, sets, execution, plannedEntry } = exercise;
  const done = sets.filter(isSetNotSkipped).length;
  if (done === 0 && clientEdit?.status === 'skipped') return 'skipped';
  if (!isOver || status === 'skipped' || status === 'substituted') return status;
  if (done === 0) return 'not_started';
  // As the live workout counts: its own plan may have more or fewer sets than the program's.
  const plan = clientEdit?.execution.plan ?? execution.plan;
  const planned = plan?.sets.length || plannedEntry?.sets || 0;
  return done < planned ? { done, planned } : 'completed';
}
