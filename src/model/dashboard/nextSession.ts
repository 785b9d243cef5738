/** What the card of the next session tells beside its time. */
import { sumOf } from '@/core/arithmetic';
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
import { ownSessionsLeft } from './ownSessionsLeft';

type NextSessionSplash = 'pair' | `${Gender}-${1 | 2}`;

/** The card's decoration. A client always gets the same one. */
export function nextSessionSplash(
  session: Session,
  client: Client | undefined,
  sessions: readonly Session[],
): NextSessionSplash | null {
  // Compares clients and not session ids, so neither the session itself nor a second record of the
  // same client at that hour makes a pair.
  const inPair = sessionsOnDate(sessions, session.date).some(
    ({ clientId, time, status }) => clientId !== session.clientId && time === session.time && status !== 'cancelled',
  );
  if (inPair) return 'pair';
  if (!client?.gender) return null;
  // The parity of the summed character codes picks the picture: 'c1' gives 99 + 49 = 148, which is
  // even, so 1; 'c2' gives 149, so 2.
  return `${client.gender}-${sumOf([...client.id], (char) => char.charCodeAt(0)) % 2 === 0 ? 1 : 2}`;
}

export function nextSessionWarning(
  session: Session,
  state: Pick<AppState, 'clients' | 'activeContracts' | 'services' | 'serviceVariants' | 'programs'>,
): string | null {
  // True only for a day that exists and has no exercises; a session without a program day gives
  // undefined here and no warning.
  const emptyDay = sessionProgramDay(session, state.programs)?.exercises.length === 0;
  // One warning at most is shown, and the one about the package goes first.
  return packageWarning(session, state) ?? (emptyDay ? '⚠ В этом дне нет упражнений' : null);
}

function packageWarning(
  { clientId, contractId }: Session,
  state: Pick<AppState, 'clients' | 'activeContracts' | 'services' | 'serviceVariants'>,
): string | null {
  // Null marks a session that is charged to no package, so running out does not concern it.
  if (contractId === null) return null;
  const client = byId(state.clients).get(clientId);
  const shared = familyPayerSummary(state.clients, state.activeContracts, clientId);
  // A count shared with a payer goes before the client's own. A client who is not found counts as
  // having 0 left, which leads to the warning that the sessions are over.
  const left = shared?.left ?? (client ? ownSessionsLeft(client, state) : 0);
  // Stays empty when nobody else pays, and the texts below then use their own endings.
  const paidBy = shared?.payer && ` — платит ${firstNameOf(shared.payer.name)}`;
  if (left <= 0) return `⚠ Занятия закончились${paidBy ?? ''}`;
  // A remainder such as 0.5 still reads as the last session, while 1.5 gives no warning.
  return left <= 1 ? `⚠ Последнее занятие${paidBy ?? ' по пакету'}` : null;
}

export function nextSessionHint(session: Session, books: WorkoutRecords & Pick<AppState, 'programs'>): string | null {
  const executions = executionsOfSession(books.exerciseExecutions, session.id);
  // Once the workout has exercises of its own, they replace the plan, since they may differ from
  // it. Before that the program day is used, and without a day the list is empty.
  const exercises = executions.length > 0 ? executions : (sessionProgramDay(session, books.programs)?.exercises ?? []);
  const exerciseIds = exercises.map(({ exerciseId }) => exerciseId);
  const count = countPlanHints(books, { sessionId: session.id, clientId: session.clientId }, exerciseIds);
  if (count === 0) return null;
  return count === 1 ? 'Есть рекомендация в тренировке' : `Рекомендации в тренировке: ${count}`;
}
