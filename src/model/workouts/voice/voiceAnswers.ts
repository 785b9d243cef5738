/*
 * Words the Russian answers to questions about one client or about today. Everything is worked out
 * from the state and the `now` passed in, whose local date settles which day is meant. The three
 * questions about today share one list, ordered by time, from sessionsOfToday.
 */
import { sumOf } from '@/core/arithmetic';
import { toLocalDateString } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { formatBadgeRubles } from '@/model/money/amounts';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { openContractsOfClient } from '@/model/money/packages/packageLists';
import { formatSessionsLeft, packagesToCount } from '@/model/money/packages/sessionsLeft';
import { usableBalanceLabel } from '@/model/money/sharing/usableSessionsLeft';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { daysSinceLastHeldSession } from '@/model/sessions/nextSessions';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import type { CLIENT_QUERY_LABELS, TODAY_QUERY_LABELS } from './voiceCommand';

// The answers to the coach's spoken questions.

export function clientQueryAnswer(
  field: keyof typeof CLIENT_QUERY_LABELS,
  client: Client,
  state: AppState,
  now: Date,
): string {
  if (field === 'last_session') {
    // Answered before any days are counted, since without a held session there is no day to count
    // from.
    if (heldSessionsNewestFirst(state.sessions, client.id).length === 0) return 'Тренировок ещё не было';
    return `${daysSinceLastHeldSession(state.sessions, client, toLocalDateString(now))} дн. назад`;
  }
  if (field === 'sessions_left') {
    const { label, value } = usableBalanceLabel(client, state, toLocalDateString(now));
    // Two formatted texts are compared here: a value that reads like a null count means there is
    // no single figure to tell. This works only while both sides word null the same way.
    if (value !== formatSessionsLeft(null)) return `${label}: ${value}`;
    // On his card the packages stand one by one; here only their sum can be told.
    const packages = packagesToCount(openContractsOfClient(client.id, state.activeContracts));
    return `${label}: ${formatDecimalComma(sumOf(packages, ({ sessionsLeft }) => sessionsLeft))}`;
  }
  const { activeContracts, payments, contractEvents, programPurchases } = state;
  const finance = computeClientFinance(client.id, activeContracts, payments, contractEvents, programPurchases);
  // Debt comes first, so a prepayment is told only when nothing is owed.
  if (finance.debtAmount > 0) return `Долг: ${formatBadgeRubles(finance.debtAmount)}`;
  return finance.prepaidAmount > 0 ? `Предоплата: ${formatBadgeRubles(finance.prepaidAmount)}` : 'Баланс: 0 ₽';
}

export function todayQueryAnswer(field: keyof typeof TODAY_QUERY_LABELS, state: AppState, now: Date): string {
  const sessions = sessionsOfToday(state.sessions, now);
  const nameOf = ({ clientId }: Session) => byId(state.clients).get(clientId)?.name ?? 'Неизвестный клиент';
  if (field === 'next') {
    // Times are compared as text, which follows the clock only when hours are zero-padded: '09:30'
    // sorts before '10:00', '9:30' after it. The list is sorted, so the first hit is the earliest,
    // and a session starting this very minute still counts.
    const next = sessions.find(({ status, time }) => status === 'planned' && time >= toLocalTimeString(now));
    return next ? `Следующий: ${nameOf(next)} в ${next.time}` : 'Тренировок больше нет';
  }
  // Stands after the 'next' branch, which has its own words for an empty day.
  if (sessions.length === 0) return 'Нет тренировок сегодня';
  if (field === 'count') return `${formatTrainingCount(sessions.length)} сегодня`;
  return sessions.map((session) => `${session.time} ${nameOf(session)}`).join(' · ');
}

/** Whatever their status, in the order of time. */
export function sessionsOfToday(sessions: readonly Session[], now: Date): Session[] {
  // toSorted returns a new array, so the list handed out by sessionsOnDate keeps its order.
  return sessionsOnDate(sessions, toLocalDateString(now)).toSorted(compareByDateTime);
}
