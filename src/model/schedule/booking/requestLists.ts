import { toLocalDateFromIso } from '@/core/dates/localDate';
import { hoursUntilSessionStart } from '@/core/dates/timeOfDay';
import { compareText } from '@/core/text/compareText';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, Month, TimeOfDay } from '@/model/records/values';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import {
  agreedRequestTime,
  isBookingRequestAwaiting,
  isBookingRequestOpen,
  lastNamedTime,
  promisedTime,
} from './requestStatus';

export const BOOKING_REQUEST_FILTERS = [
  { value: 'all', label: 'Все статусы' },
  { value: 'open', label: 'В работе' },
  { value: 'confirmed', label: 'Подтверждены' },
  { value: 'declined', label: 'Отклонены' },
  { value: 'withdrawn', label: 'Отозваны' },
] as const;
export type BookingRequestFilter = (typeof BOOKING_REQUEST_FILTERS)[number]['value'];

/** The moment is taken as a number, because the application and the server write it differently. */
function bookingSeriesKey(request: BookingRequest): string {
  if (request.kind !== 'book') return request.id;
  return [request.clientId, Date.parse(request.createdAt), request.time, request.durationHours ?? 1].join('|');
}

/** The series in the order of their first requests, each by date. A single request is a series of one. */
export function groupBookingSeries(requests: readonly BookingRequest[]): BookingRequest[][] {
  return [...groupBy(requests, bookingSeriesKey).values()].map(sortRequestsByDate);
}

export function sortRequestsByDate(requests: readonly BookingRequest[]): BookingRequest[] {
  return requests.toSorted((a, b) => compareText(a.date ?? '', b.date ?? ''));
}

export function sortRequestsNewestFirst(requests: readonly BookingRequest[]): BookingRequest[] {
  return requests.toSorted((a, b) => compareText(b.createdAt, a.createdAt) || compareText(a.id, b.id));
}

/** Oldest first. */
export function awaitingRequestsOfClient(requests: readonly BookingRequest[], clientId: string): BookingRequest[] {
  return requests
    .filter((request) => request.clientId === clientId && isBookingRequestAwaiting(request))
    .sort((a, b) => compareText(a.createdAt, b.createdAt));
}

/** Once he has agreed to the coach's offer, he no longer asks for the hour that he wanted first. */
export function findOpenRequestAt(
  requests: readonly BookingRequest[],
  date: LocalDate,
  time: TimeOfDay,
): BookingRequest | undefined {
  return requests.find((request) => {
    const when = agreedRequestTime(request);
    return when !== null && isSameTime(when, { date, time }) && isBookingRequestOpen(request);
  });
}

export function findOpenChangeRequest(
  requests: readonly BookingRequest[],
  sessionId: string,
): BookingRequest | undefined {
  return changeRequestsOf(requests, sessionId).find(isBookingRequestOpen);
}

/** Only while the refusal is the last word about the session. */
export function lastDeclinedChangeRequest(
  requests: readonly BookingRequest[],
  sessionId: string,
): BookingRequest | undefined {
  const [latest] = changeRequestsOf(requests, sessionId)
    .filter((request) => !isBookingRequestOpen(request))
    .sort((a, b) => compareText(b.resolvedAt ?? b.createdAt, a.resolvedAt ?? a.createdAt));
  return latest?.status === 'declined' ? latest : undefined;
}

function changeRequestsOf(requests: readonly BookingRequest[], sessionId: string): BookingRequest[] {
  return requests.filter((request) => request.kind !== 'book' && request.targetSessionId === sessionId);
}

/**
 * The session to move or cancel, or the one that a booking made. The coach may have given it to somebody else since, who
 * has asked for nothing.
 */
export function sessionOfRequest(request: BookingRequest, sessions: readonly Session[]): Session | undefined {
  const session = byId(sessions).get((request.kind === 'book' ? request.sessionId : request.targetSessionId) ?? '');
  return session?.clientId === request.clientId ? session : undefined;
}

/** The session to move or cancel is no longer there, his, or planned: no answer can grant the request any more. */
export function lacksPlannedSession(request: BookingRequest, sessions: readonly Session[]): boolean {
  return request.kind !== 'book' && sessionOfRequest(request, sessions)?.status !== 'planned';
}

/** Without the open ones that no answer can grant. They keep no hour and no place among those that he may send. */
export function requestsInForce(requests: readonly BookingRequest[], sessions: readonly Session[]): BookingRequest[] {
  return requests.filter((request) => !(isBookingRequestOpen(request) && lacksPlannedSession(request, sessions)));
}

/** Whose hour, the last one that was named, is still ahead. A wish to cancel has that of its session. */
export function requestsAhead(
  requests: readonly BookingRequest[],
  sessions: readonly Session[],
  now: Date,
): BookingRequest[] {
  return requests.filter((request) => {
    const when = lastNamedTime(request) ?? sessionOfRequest(request, sessions);
    return when !== undefined && hoursUntilSessionStart(when.date, when.time, now) > 0;
  });
}

/** For which the coach has offered an hour that is still ahead, and no session stands yet. */
export function requestsWithOffer(
  requests: readonly BookingRequest[],
  sessions: readonly Session[],
  today: LocalDate,
): BookingRequest[] {
  return requestsInForce(requests, sessions).filter((request) => (promisedTime(request)?.date ?? '') >= today);
}

/** The hours ahead that he has asked for, of a series the first, while the coach has not answered. */
export function awaitingBookings(requests: readonly BookingRequest[], today: LocalDate): BookingRequest[] {
  const ahead = ({ kind, status, date }: BookingRequest) =>
    kind === 'book' && status === 'pending' && (date ?? '') >= today;
  return groupBookingSeries(requests.filter(ahead)).flatMap(([first]) => first ?? []);
}

/** A closed request whose session has gone since would only confuse the client. */
export function isRequestOutdated(request: BookingRequest, sessions: readonly Session[]): boolean {
  const confirmed = request.status === 'confirmed';
  if (isBookingRequestOpen(request) || (request.kind === 'book' && !confirmed)) return false;
  const session = sessionOfRequest(request, sessions);
  return !session || (session.status === 'cancelled' && !(request.kind === 'cancel' && confirmed));
}

function requestMonthKey(request: BookingRequest, sessions: readonly Session[]): Month {
  const when = agreedRequestTime(request) ?? sessionOfRequest(request, sessions);
  return (when?.date ?? toLocalDateFromIso(request.createdAt)).slice(0, 7);
}

export function requestMonthsNewestFirst(requests: readonly BookingRequest[], sessions: readonly Session[]): Month[] {
  return [...new Set(requests.map((request) => requestMonthKey(request, sessions)))].sort().reverse();
}

export function filterBookingRequests(
  requests: readonly BookingRequest[],
  sessions: readonly Session[],
  { status, month }: { readonly status: BookingRequestFilter; readonly month: Month | null },
): BookingRequest[] {
  return requests
    .filter((request) => status === 'all' || status === (isBookingRequestOpen(request) ? 'open' : request.status))
    .filter((request) => month === null || requestMonthKey(request, sessions) === month);
}
