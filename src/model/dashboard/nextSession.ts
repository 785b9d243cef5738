/** What the card of the next session tells beside its time. */
import { sumOf } from '@/core/arithmetic';
import { contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import { familyPayerSummary } from '@/model/money/sharing/usableContracts';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client, Gender } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { byId } from '@/model/slices/sliceIndex';
import { countPlanHints } from '@/model/workouts/prefill/planAdjustment';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';

export type NextSessionSplash = 'pair' | `${Gender}-${1 | 2}`;

/** The card's decoration. A client always gets the same one. */
export function nextSessionSplash(
  session: Session,
  client: Client | undefined,
  sessions: readonly Session[],
): NextSessionSplash | null {
  const inPair = sessionsOnDate(sessions, session.date).some(
    ({ clientId, time, status }) => clientId !== session.clientId && time === session.time && status !== 'cancelled',
  );
  if (inPair) return 'pair';
  if (!client?.gender) return null;
  return `${client.gender}-${sumOf([...client.id], (char) => char.charCodeAt(0)) % 2 === 0 ? 1 : 2}`;
}

export function nextSessionWarning(
  session: Session,
  { clients, activeContracts, programs }: Pick<AppState, 'clients' | 'activeContracts' | 'programs'>,
): string | null {
  const client = byId(clients).get(session.clientId);
  const shared = familyPayerSummary(clients, activeContracts, session.clientId);
  const left = shared?.left ?? (client ? contractSessionsLeft(client, activeContracts) : 0);
  const paidBy = shared && ` — платит ${firstNameOf(shared.payer.name)}`;
  if (left <= 0) return `⚠ Занятия закончились${paidBy ?? ''}`;
  if (left <= 1) return `⚠ Последнее занятие${paidBy ?? ' по пакету'}`;
  return sessionProgramDay(session, programs)?.exercises.length === 0 ? '⚠ В этом дне нет упражнений' : null;
}

export function nextSessionHint(session: Session, books: WorkoutRecords & Pick<AppState, 'programs'>): string | null {
  const executions = executionsOfSession(books.exerciseExecutions, session.id);
  const exercises = executions.length > 0 ? executions : (sessionProgramDay(session, books.programs)?.exercises ?? []);
  const exerciseIds = exercises.map(({ exerciseId }) => exerciseId);
  const count = countPlanHints(books, { sessionId: session.id, clientId: session.clientId }, exerciseIds);
  if (count === 0) return null;
  return count === 1 ? 'Есть рекомендация в тренировке' : `Рекомендации в тренировке: ${count}`;
}
