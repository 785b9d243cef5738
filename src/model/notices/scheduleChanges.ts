import { formatDateRu } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { agreedRequestTime } from '@/model/schedule/booking/requestStatus';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isSameTime, sessionOrder } from '@/model/sessions/sessionOrder';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';

const DIGEST_ADDED_MAX_LISTED = 3;

/** A session as the client last knew of it. */
export type SeenSlot = Pick<Session, 'id' | 'date' | 'time'>;

type ScheduleChange =
  | { readonly kind: 'cancelled'; readonly id: string; readonly was: SeenSlot }
  | { readonly kind: 'moved'; readonly id: string; readonly from: SeenSlot; readonly to: SeenSlot }
  | { readonly kind: 'added'; readonly id: string; readonly at: SeenSlot };

interface ScheduleComparison {
  readonly seen: readonly SeenSlot[];
  readonly sessions: readonly Session[];
  readonly bookingRequests: readonly BookingRequest[];
  readonly todayISO: LocalDate;
  readonly clientId: string;
}

/** The client's planned sessions from that date on, in the order of time. */
export function clientUpcomingSlots(sessions: readonly Session[], clientId: string, from: LocalDate): SeenSlot[] {
  return sessionsOfClient(sessions, clientId)
    .filter((session) => session.status === 'planned' && session.date >= from)
    .map(slotOf)
    .sort(sessionOrder);
}

const requestsByClient = sliceIndex((request: BookingRequest) => request.clientId);

export function requestsOfClient(requests: readonly BookingRequest[], clientId: string): readonly BookingRequest[] {
  return requestsByClient(requests).get(clientId) ?? NONE;
}

/** What the coach changed in the client's future. What the client asked for himself is no news to him. */
export function diffSeenSchedule(comparison: ScheduleComparison): ScheduleChange[] {
  const { seen, sessions, todayISO, clientId } = comparison;
  // Among his own only: a session that was handed to another client is gone for this one.
  const his = byId(sessionsOfClient(sessions, clientId));
  const granted = requestsOfClient(comparison.bookingRequests, clientId).filter(({ status }) => status === 'confirmed');

  const changes: ScheduleChange[] = [];
  for (const was of seen.filter(({ date }) => date >= todayISO).sort(sessionOrder)) {
    const session = his.get(was.id);
    const change = changeOf(was, session);
    if (change && !(session && granted.some((request) => explains(request, session)))) changes.push(change);
  }

  const known = new Set<string | null>(seen.map(({ id }) => id));
  for (const request of granted) if (request.kind === 'book') known.add(request.sessionId);
  for (const at of clientUpcomingSlots(sessions, clientId, todayISO)) {
    if (!known.has(at.id)) changes.push({ kind: 'added', id: at.id, at });
  }
  return changes;
}

function changeOf(was: SeenSlot, session: Session | undefined): ScheduleChange | null {
  if (!session || session.status === 'cancelled') return { kind: 'cancelled', id: was.id, was };
  if (session.status !== 'planned' || isSameTime(was, session)) return null;
  return { kind: 'moved', id: was.id, from: was, to: slotOf(session) };
}

function explains(request: BookingRequest, session: Session): boolean {
  if (request.targetSessionId !== session.id) return false;
  if (request.kind === 'cancel') return session.status === 'cancelled';
  const agreed = agreedRequestTime(request);
  return (
    request.kind === 'reschedule' && session.status === 'planned' && agreed !== null && isSameTime(agreed, session)
  );
}

function slotOf({ id, date, time }: Session): SeenSlot {
  return { id, date, time };
}

function scheduleChangeLine(change: ScheduleChange): string {
  switch (change.kind) {
    case 'cancelled':
      return `Тренировка отменена: ${formatSessionWhen(change.was)}`;
    case 'added':
      return `Тренировка назначена: ${formatSessionWhen(change.at)}`;
    case 'moved':
      return `Тренировка перенесена: ${formatSessionWhen(change.from)} → ${formatSessionWhen(change.to)}`;
  }
}

/** A line for each change, but one for a whole series of new sessions. */
export function collapseDigestLines(changes: readonly ScheduleChange[]): string[] {
  const dates = changes.flatMap((change) => (change.kind === 'added' ? change.at.date : [])).sort();
  const first = dates[0];
  const last = dates.at(-1);
  if (dates.length <= DIGEST_ADDED_MAX_LISTED || !first || !last) return changes.map(scheduleChangeLine);
  const others = changes.filter((change) => change.kind !== 'added').map(scheduleChangeLine);
  return [...others, `Тренировки назначены: ${dates.length} — ${dateSpanText(first, last)}`];
}

function dateSpanText(first: LocalDate, last: LocalDate): string {
  const end = formatDateRu(last, 'day');
  if (first === last) return end;
  const sameMonth = first.slice(0, 7) === last.slice(0, 7);
  return `с ${sameMonth ? splitLocalDate(first).day : formatDateRu(first, 'day')} по ${end}`;
}
