import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId, NONE } from '@/model/slices/sliceIndex';
import {
  dedupeSetsByIndex,
  exerciseSetsInSession,
  isSetNotSkipped,
  performedSets,
} from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { ClientSession, ExerciseInSession, WorkoutRecords, WorkoutRows } from '@/model/workouts/workoutRecords';

type SetRecords = Pick<WorkoutRecords, 'sessions' | 'workoutSets'>;

/** The sets of the last time that the client did the exercise before this session, however long ago. */
export function previousSetsForExercise(records: SetRecords, exercise: ExerciseInSession): readonly WorkoutSet[] {
  const isEarlier = (other: Session, current: Session) => compareByDateTime(other, current) < 0;
  for (const { id } of otherHeldSessions(records.sessions, exercise, isEarlier)) {
    const sets = performedSets(records.workoutSets, id, exercise.exerciseId);
    if (sets.length > 0) return dedupeSetsByIndex(sets);
  }
  return NONE;
}

/** Looks at the client's latest session only: empty when the exercise wasn't in it. */
export function latestSetsOfExercise(records: SetRecords, exercise: ExerciseInSession): readonly WorkoutSet[] {
  const [latest] = otherHeldSessions(records.sessions, exercise, isNotOnLaterDate);
  return latest ? performedSets(records.workoutSets, latest.id, exercise.exerciseId) : NONE;
}

/** The exercise's set at the same place last time; of one with a program entry, the last time that it stood for that entry. */
export function previousSetAtIndex(
  records: WorkoutRecords,
  exercise: ExerciseInSession,
  place: number,
): WorkoutSet | undefined {
  for (const { id } of otherHeldSessions(records.sessions, exercise, isNotOnLaterDate)) {
    if (!stoodForEntry(records, id, exercise)) continue;
    const found = exerciseSetsInSession(records.workoutSets, id, exercise.exerciseId)[place];
    if (found && isSetNotSkipped(found)) return found;
  }
  return undefined;
}

/** What was done in its place that time says nothing about it. */
function stoodForEntry(rows: WorkoutRows, sessionId: string, { exerciseId, programExerciseId }: ExerciseInSession) {
  if (!programExerciseId) return true;
  return executionsOfSession(rows.exerciseExecutions, sessionId).some(
    (execution) => execution.programExerciseId === programExerciseId && execution.exerciseId === exerciseId,
  );
}

/** Newest first; none when the session is unknown. One by one: most readers need only the first few. */
export function* otherHeldSessions(
  sessions: readonly Session[],
  { sessionId, clientId }: ClientSession,
  counts: (other: Session, current: Session) => boolean,
): Generator<Session, void> {
  const current = byId(sessions).get(sessionId);
  if (!current) return;
  for (const other of heldSessionsNewestFirst(sessions, clientId)) {
    if (other.id !== sessionId && counts(other, current)) yield other;
  }
}

function isNotOnLaterDate(other: Session, current: Session): boolean {
  return other.date <= current.date;
}
