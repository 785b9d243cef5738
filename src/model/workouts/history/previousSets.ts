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

/** The set at the same place last time: of the same program entry when the exercise has one, else of the same exercise. */
export function previousSetAtIndex(
  records: WorkoutRecords,
  exercise: ExerciseInSession,
  place: number,
): WorkoutSet | undefined {
  for (const { id } of otherHeldSessions(records.sessions, exercise, isNotOnLaterDate)) {
    const exerciseId = exercise.programExerciseId
      ? exerciseOfEntry(records, id, exercise.programExerciseId)
      : exercise.exerciseId;
    const found = exerciseId && exerciseSetsInSession(records.workoutSets, id, exerciseId)[place];
    if (found && isSetNotSkipped(found)) return found;
  }
  return undefined;
}

/** Whichever exercise stood for the entry in that session. */
function exerciseOfEntry(rows: WorkoutRows, sessionId: string, entryId: string): string | undefined {
  const executions = executionsOfSession(rows.exerciseExecutions, sessionId);
  return executions.find(({ programExerciseId }) => programExerciseId === entryId)?.exerciseId;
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
