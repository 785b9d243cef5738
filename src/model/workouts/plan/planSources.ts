import { patched } from '@/core/fields';
import { compareNames } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import type { Program } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { previousHeldSessions } from '@/model/sessions/heldSessions';
import { sessionsNewestFirst } from '@/model/sessions/historyOrder';
import { sessionsByClient, sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { conductedExecutions } from '@/model/workouts/console/coachExecutions';
import { loadOf, planAsOffered } from '@/model/workouts/console/consoleRows';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import {
  dedupeSetsByIndex,
  isSetNotSkipped,
  performedSets,
  setPlaces,
  setsOfSession,
} from '@/model/workouts/session/sessionSets';
import { planOfSets } from '@/model/workouts/sets/normalizePlan';
import { cardioOf } from '@/model/workouts/sets/setTexts';
import type { WorkoutRecords, WorkoutRows } from '@/model/workouts/workoutRecords';

// What the plan of a session can be made from.

type PlanRows = WorkoutRows & Pick<AppState, 'sessionExerciseOrders'>;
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

/** What was done in the session, as a plan to do again. */
export function plansFromLoggedSets(rows: PlanRows, sessionId: string): PlannedExercise[] {
  return plansOf(rows, sessionId, ({ exerciseId }) => doneSets(rows, sessionId, exerciseId).map(loadOf));
}

/** What was done, and what is still to come while the session runs. Of one in which nothing was done, the plan. */
export function plansOfSession(records: PlanRecords, sessionId: string): PlannedExercise[] {
  const isOver = byId(records.sessions).get(sessionId)?.status !== 'planned';
  const logged = isOver ? plansFromLoggedSets(records, sessionId) : [];
  if (logged.length > 0) return logged;
  return plansOf(records, sessionId, (execution) => {
    const done = doneSets(records, sessionId, execution.exerciseId);
    const offered = planAsOffered(execution, done).sets;
    return setPlaces(done, offered.length).map((set, place) => (set ? loadOf(set) : offered[place]));
  });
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

function copiedExerciseCount(records: PlanRecords, source: Session, into: Session): number {
  return source.id === into.id || source.status === 'cancelled' ? 0 : plansOfSession(records, source.id).length;
}

/** Cardio that was ticked off without a number is cardio, too. */
function doneSets(rows: PlanRows, sessionId: string, exerciseId: string): readonly WorkoutSet[] {
  const done = dedupeSetsByIndex(performedSets(rows.workoutSets, sessionId, exerciseId));
  return done.map((set) => patched(set, { cardio: cardioOf(set) }));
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
