/** Executions and sets: nine tenths of a coach's rows. */
import { toDbId } from '@/core/ids/dbIds';
import { inGroupsOf } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { compareText } from '@/core/text/compareText';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import { selectCoachRows } from '@/persistence/coach/tableReads';
import { fromExerciseExecutionRow, fromWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { setsWithExecution } from '@/persistence/save/cloudState';
import type { SessionFacts } from '@/state/dataStore';

/** Some 10 000 sets: the server answers far within the time limit, and one that cuts its answers skips few rows. */
const SESSIONS_PER_READ = 500;
/** One answer is being made while another travels and a third is read. */
const READS_AT_A_TIME = 6;

/** Asks range by range of session ids, which an index finds at once, where page after page would take ever longer. */
export async function readWorkouts(
  sessions: readonly Session[],
  coachId: string,
  auth: { readonly current: RestSession },
  signal: AbortSignal,
): Promise<SessionFacts> {
  const groups = inGroupsOf(SESSIONS_PER_READ, sessions.map(({ id }) => toDbId(id)).sort());
  const ranges = groups.map((ids) =>
    groups.length > 1 ? `&session_id=gte.${ids[0]}&session_id=lte.${ids.at(-1)}` : '',
  );
  const executions: ExerciseExecution[][] = [];
  const sets: WorkoutSet[][] = [];
  const read = async <T>(table: string, query: string, fromRow: (row: Row) => T) =>
    (await selectCoachRows(table, coachId, query, auth.current)).map(fromRow);
  // Session by session: the records then lie in memory as they will in their lists, and every pass over them is quicker.
  const reads = ranges.flatMap((range) => [
    async () =>
      executions.push(
        await read('exercise_executions', `order=session_id.asc,exercise_index.asc${range}`, fromExerciseExecutionRow),
      ),
    async () => sets.push(await read('workout_sets', `order=session_id.asc,set_index.asc${range}`, fromWorkoutSetRow)),
  ]);

  async function work(): Promise<void> {
    for (let next = reads.shift(); next; next = reads.shift()) {
      signal.throwIfAborted();
      await next();
    }
  }
  await Promise.all(Array.from({ length: READS_AT_A_TIME }, work));
  return ofSessions(sessions, { exerciseExecutions: executions.flat(), workoutSets: sets.flat() });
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
    workoutSets.push(...setsWithExecution(setsOf.get(id) ?? NONE, executions));
  }
  return { exerciseExecutions, workoutSets };
}
