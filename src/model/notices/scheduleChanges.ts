import { formatDateRu } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionOfRequest } from '@/model/schedule/booking/requestLists';
import { agreedRequestTime } from '@/model/schedule/booking/requestStatus';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isSameTime, sessionOrder } from '@/model/sessions/sessionOrder';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';

const DIGEST_ADDED_MAX_LISTED = 3;

/** A session as the client last knew of it. */
export interface SeenSlot extends Pick<Session, 'id' | 'date' | 'time'> {
  /** It was marked as held or missed, perhaps by a slip: planned again, it is no new one. */
  readonly closed?: true;
}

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

/** The client's sessions from that date on, without the cancelled ones, in the order of time. */
export function clientSlots(sessions: readonly Session[], clientId: string, from: LocalDate): SeenSlot[] {
  return sessionsOfClient(sessions, clientId)
    .filter((session) => session.status !== 'cancelled' && session.date >= from)
    .map(slotOf)
    .sort(sessionOrder);
}

const requestsByClient = sliceIndex((request: BookingRequest) => request.clientId);

export function requestsOfClient(requests: readonly BookingRequest[], clientId: string): readonly BookingRequest[] {
  return requestsByClient(requests).get(clientId) ?? NONE;
}

/** The sessions that he has seen, and those that he has booked: these he knows at the agreed time. */
export function knownSlots({ seen, sessions, bookingRequests, todayISO, clientId }: ScheduleComparison): SeenSlot[] {
  const booked = requestsOfClient(bookingRequests, clientId).flatMap((request): SeenSlot[] => {
    const isGranted = request.kind === 'book' && request.status === 'confirmed';
    const session = isGranted ? sessionOfRequest(request, sessions) : undefined;
    const agreed = agreedRequestTime(request);
    return session?.status === 'planned' && session.date >= todayISO && agreed ? [{ id: session.id, ...agreed }] : [];
  });
  return [...new Map([...booked, ...seen].map((slot) => [slot.id, slot])).values()].sort(sessionOrder);
}

/** What the coach changed in the client's future. What the client asked for himself is no news to him. */
export function diffSeenSchedule(comparison: ScheduleComparison): ScheduleChange[] {
  const { sessions, todayISO, clientId } = comparison;
  const known = knownSlots(comparison);
  // Among his own only: a session that was handed to another client is gone for this one.
  const his = byId(sessionsOfClient(sessions, clientId));
  const granted = requestsOfClient(comparison.bookingRequests, clientId).filter(({ status }) => status === 'confirmed');

  const changes: ScheduleChange[] = [];
  for (const was of known.filter(({ date }) => date >= todayISO)) {
    const session = his.get(was.id);
    const change = changeOf(was, session);
    const isHisWish = session && granted.some((wish) => wish.targetSessionId === was.id && isAsAsked(wish, session));
    if (change && !isHisWish) changes.push(change);
  }

  // One that was missed and is planned for another day is news again.
  const knownIds = new Set(known.filter(({ closed, date }) => !closed || date >= todayISO).map(({ id }) => id));
  for (const at of clientSlots(sessions, clientId, todayISO)) {
    if (!at.closed && !knownIds.has(at.id)) changes.push({ kind: 'added', id: at.id, at });
  }
  return changes;
}

function changeOf(was: SeenSlot, session: Session | undefined): ScheduleChange | null {
  if (!session || session.status === 'cancelled') return was.closed ? null : { kind: 'cancelled', id: was.id, was };
  if (session.status !== 'planned' || isSameTime(was, session)) return null;
  return { kind: 'moved', id: was.id, from: was, to: slotOf(session) };
}

/** Whether the session of a granted wish is still as the client wanted it. */
export function isAsAsked(wish: BookingRequest, session: Session | undefined): boolean {
  if (wish.kind === 'cancel') return session?.status !== 'planned';
  const agreed = agreedRequestTime(wish);
  return session !== undefined && session.status !== 'cancelled' && agreed !== null && isSameTime(agreed, session);
}

function slotOf({ id, date, time, status }: Session): SeenSlot {
  return { id, date, time, ...(status !== 'planned' && { closed: true }) };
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
