/** Executions and sets: nine tenths of a coach's rows. */
import { toDbId } from '@/core/ids/dbIds';
import { inFilter, inGroupsOf, joinQuery } from '@/core/rest/filters';
import type { Row } from '@/core/rest/selectAll';
import { createTaskPool } from '@/core/taskQueue';
import { compareText } from '@/core/text/compareText';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { without } from '@/model/slices/listEdits';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import { lostExercises } from '@/model/workouts/marks/lostExercises';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { setsBySession } from '@/model/workouts/workoutIndex';
import { type ReadSession, selectCoachRows } from '@/persistence/coach/tableReads';
import { fromExerciseExecutionRow, fromWorkoutSetRow } from '@/persistence/rows/workoutRows';
import type { SessionFacts } from '@/state/dataStore';

/** Some 10 000 sets: the server answers far within the time limit, and one that cuts its answers skips few rows. */
const SESSIONS_PER_READ = 500;
/** One answer is being made while another travels and a third is read. */
const READS_AT_A_TIME = 6;

/** Without the row cache it asks range by range of session ids, which an index finds at once, where page after page would take ever longer. */
export async function readWorkouts(
  sessions: readonly Session[],
  coachId: string,
  auth: { readonly current: ReadSession },
  signal: AbortSignal,
): Promise<SessionFacts> {
  const groups = inGroupsOf(SESSIONS_PER_READ, sessions.map(({ id }) => toDbId(id)).sort());
  const ranges = groups.map((ids) =>
    groups.length > 1 ? `&session_id=gte.${ids[0]}&session_id=lte.${ids.at(-1)}` : '',
  );
  const inTurn = createTaskPool(READS_AT_A_TIME);

  async function read<T>(table: string, order: string, fromRow: (row: Row) => T): Promise<T[]> {
    const readRange = (range: string) =>
      inTurn(async () => {
        signal.throwIfAborted();
        return (await selectCoachRows(table, coachId, order + range, auth.current)).map(fromRow);
      });
    return (await auth.current.rowSource?.(table, order, fromRow)) ?? (await Promise.all(ranges.map(readRange))).flat();
  }

  // Session by session: the records then lie in memory as they will in their lists, and every pass over them is quicker.
  const [exerciseExecutions, workoutSets] = await Promise.all([
    read('exercise_executions', 'order=session_id.asc,exercise_index.asc', fromExerciseExecutionRow),
    read('workout_sets', 'order=session_id.asc,set_index.asc', fromWorkoutSetRow),
  ]);
  const facts = ofSessions(sessions, { exerciseExecutions, workoutSets });
  const bare = new Set(
    [...setsBySession(facts.workoutSets).keys()].filter((id) => lostExercises(facts, id).length > 0),
  );
  if (bare.size === 0) return facts;
  // Another device was saving: the exercises were read before that, and their marks after it.
  const query = joinQuery(inFilter('session_id', [...bare].map(toDbId)), 'order=exercise_index.asc');
  const again = (await selectCoachRows('exercise_executions', coachId, query, auth.current)).map(
    fromExerciseExecutionRow,
  );
  const others = without(exerciseExecutions, ({ sessionId }) => bare.has(sessionId));
  return ofSessions(sessions, { exerciseExecutions: [...others, ...again], workoutSets });
}

/**
 * Only what belongs to these sessions, the oldest session first. Today's rows are then the last of their lists, where
 * an edit disturbs the least, and the pieces of the offline copy stay the same from one load to the next.
 */
export function ofSessions(sessions: readonly Session[], facts: SessionFacts): SessionFacts {
  const executionsOf = groupBy(facts.exerciseExecutions, (execution) => execution.sessionId);
  const setsOf = groupBy(facts.workoutSets, (set) => set.sessionId);
  const exerciseExecutions: ExerciseExecution[] = [];
  const workoutSets: WorkoutSet[] = [];
  for (const { id } of sessions.toSorted((a, b) => compareText(a.date, b.date))) {
    const executions = executionsOf.get(id) ?? NONE;
    exerciseExecutions.push(...executions);
    workoutSets.push(...(setsOf.get(id) ?? NONE).filter((set) => isShown(set, executions)));
  }
  return { exerciseExecutions, workoutSets };
}

/** The coach may have taken out an exercise that his client had marked. No save deletes these marks. */
function isShown(set: WorkoutSet, executions: readonly ExerciseExecution[]): boolean {
  return !isRecordedByClient(set) || executions.some(({ exerciseId }) => exerciseId === set.exerciseId);
}
