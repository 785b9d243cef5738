import { patched } from '@/core/fields';
import { compareNames } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import type { Program } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution } from '@/model/records/workout';
import { previousHeldSessions } from '@/model/sessions/heldSessions';
import { sessionsNewestFirst } from '@/model/sessions/historyOrder';
import { sessionsByClient, sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { conductedExecutions } from '@/model/workouts/console/coachExecutions';
import { loadOf } from '@/model/workouts/console/consoleRows';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { dedupeSetsByIndex, isSetNotSkipped, performedSets, setsOfSession } from '@/model/workouts/session/sessionSets';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { planOfSets } from '@/model/workouts/sets/normalizePlan';
import type { WorkoutRecords, WorkoutRows } from '@/model/workouts/workoutRecords';

// What the plan of a session can be made from.

type PlanRows = WorkoutRows & Pick<AppState, 'sessionExerciseOrders' | 'exercises'>;
type PlanRecords = PlanRows & WorkoutRecords;

export interface PlannedExercise extends Pick<ExerciseExecution, 'exerciseId' | 'exerciseName' | 'programExerciseId'> {
  readonly plan: SetPlan;
}

interface CopyCandidate {
  readonly session: Session;
  readonly exerciseCount: number;
}

/** The client's last workout in which something was done. */
export function previousWorkoutSession(records: WorkoutRecords, session: Session): Session | undefined {
  return previousHeldSessions(records.sessions, session).find(({ id }) =>
    setsOfSession(records.workoutSets, id).some(isSetNotSkipped),
  );
}

/** What was done in the session, as a plan to do again. Cardio gives nothing; a plank keeps its time. */
export function plansFromLoggedSets(rows: PlanRows, sessionId: string): PlannedExercise[] {
  return plansOf(rows, sessionId, ({ exerciseId }) => {
    const isCardio = isCardioExercise(byId(rows.exercises).get(exerciseId));
    const done = dedupeSetsByIndex(performedSets(rows.workoutSets, sessionId, exerciseId));
    return done.map((set) => loadOf(isCardio ? patched(set, { cardio: undefined }) : set));
  });
}

/** What was done; of a session in which nothing was, what is planned. */
export function plansOfSession(rows: PlanRows, sessionId: string): PlannedExercise[] {
  const logged = plansFromLoggedSets(rows, sessionId);
  return logged.length > 0 ? logged : plansOf(rows, sessionId, ({ plan }) => plan?.sets ?? []);
}

/** One person's sessions that can be copied into this one, newest first. */
export function copyCandidateSessions(records: PlanRecords, into: Session, clientId: string): CopyCandidate[] {
  return sessionsNewestFirst(sessionsOfClient(records.sessions, clientId))
    .map((session) => ({ session, exerciseCount: copiedExerciseCount(records, session, into) }))
    .filter(({ exerciseCount }) => exerciseCount > 0);
}

/** The newest candidate of each person: the session's own client, then those who train in this hour, then the rest. */
export function newestCopyCandidates(records: PlanRecords, into: Session): Session[] {
  const inSlot = new Set(sessionsAtSameTime(records.sessions, into).map(({ clientId }) => clientId));
  const rank = ({ clientId }: Session) => (clientId === into.clientId ? 0 : inSlot.has(clientId) ? 1 : 2);
  return [...sessionsByClient(records.sessions).values()]
    .flatMap((own) => sessionsNewestFirst(own).find((one) => copiedExerciseCount(records, one, into) > 0) ?? [])
    .sort((a, b) => rank(a) - rank(b) || compareByDateTime(b, a));
}

/** The session and those of other clients in the same hour that have not begun, by name. */
export function slotSessions(records: WorkoutRecords & Pick<AppState, 'clients'>, session: Session): Session[] {
  const nameOf = ({ clientId }: Session) => byId(records.clients).get(clientId)?.name ?? '';
  const others = sessionsAtSameTime(records.sessions, session).filter(
    ({ id, clientId, status }) =>
      clientId !== session.clientId && status === 'planned' && setsOfSession(records.workoutSets, id).length === 0,
  );
  return [session, ...others].sort((a, b) => compareNames(nameOf(a), nameOf(b)));
}

export function sessionPlanLabel(session: Session, programs: readonly Program[]): string | null {
  const { program, day } = programDayOfSession(programs, session);
  return session.planName?.trim() || [program?.name, day?.name].filter(Boolean).join(' · ') || null;
}

function sessionsAtSameTime(sessions: readonly Session[], { date, time }: Session): Session[] {
  return sessionsOnDate(sessions, date).filter((other) => other.time === time && other.status !== 'cancelled');
}

function copiedExerciseCount(rows: PlanRows, source: Session, into: Session): number {
  return source.id === into.id || source.status === 'cancelled' ? 0 : plansOfSession(rows, source.id).length;
}

function plansOf(
  rows: PlanRows,
  sessionId: string,
  setsOf: (execution: ExerciseExecution) => readonly unknown[],
): PlannedExercise[] {
  return conductedExecutions(rows.exerciseExecutions, sessionId, rows.sessionExerciseOrders[sessionId]).flatMap(
    (execution) => {
      const { exerciseId, exerciseName } = execution;
      const plan = planOfSets(setsOf(execution));
      return plan.sets.length > 0 ? { exerciseId, ...(exerciseName && { exerciseName }), plan } : [];
    },
  );
}
