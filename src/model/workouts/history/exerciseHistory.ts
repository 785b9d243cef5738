import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { sessionOrder } from '@/model/sessions/sessionOrder';
import { performedSets } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { ExerciseInSession, WorkoutRecords, WorkoutRows } from '@/model/workouts/workoutRecords';
import { otherHeldSessions } from './previousSets';

export const HISTORY_DEPTH = 5;

export interface ExerciseHistoryEntry {
  readonly session: Session;
  readonly lastSet: WorkoutSet;
  readonly allSets: readonly WorkoutSet[];
  /** Asked for by a program entry, but found only as the same exercise somewhere else. */
  readonly crossProgram: boolean;
}

/** The last workouts with this exercise before the session, newest first. */
export function collectExerciseHistory(
  records: WorkoutRecords,
  exercise: ExerciseInSession,
  limit = HISTORY_DEPTH,
): ExerciseHistoryEntry[] {
  const history: ExerciseHistoryEntry[] = [];
  for (const session of otherHeldSessions(records.sessions, exercise, (a, b) => sessionOrder(a, b) < 0)) {
    if (history.length >= limit) break;
    const entry = historyEntryOf(records, session, exercise);
    if (entry) history.push(entry);
  }
  return history;
}

/** Whatever it stood in for that time counts, and what stood in for it doesn't: that carries its program entry, too. */
export function historyEntryOf(
  rows: WorkoutRows,
  session: Session,
  { exerciseId, programExerciseId }: ExerciseInSession,
): ExerciseHistoryEntry | null {
  const executions = executionsOfSession(rows.exerciseExecutions, session.id).filter(
    (row) => row.exerciseId === exerciseId && !row.skippedReason,
  );
  if (executions.length === 0) return null;
  const allSets = performedSets(rows.workoutSets, session.id, exerciseId);
  const lastSet = allSets.at(-1);
  const ofEntry = executions.some((row) => row.programExerciseId === programExerciseId);
  return lastSet ? { session, lastSet, allSets, crossProgram: Boolean(programExerciseId) && !ofEntry } : null;
}
