import { hoursUntilSessionStart } from '@/core/dates/timeOfDay';
import { durationHoursPatch, sessionUnits } from '@/model/money/sessionUnits';
import type {
  BookingRequest,
  BookingRequestFields,
  CancelBookingRequest,
  TimedBookingRequest,
} from '@/model/records/schedule';
import type { LongDuration, Session } from '@/model/records/session';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import type { LeadCutoff } from '@/model/schedule/slots/leadTime';
import { groupBookingSeries } from './requestLists';
import { isBookingRequestOpen } from './requestStatus';

export const MAX_OPEN_REQUESTS = 3;

type Asked = Pick<BookingRequestFields, 'targetSessionId' | 'durationHours'>;

export type NewRequestFields =
  | (Asked & Pick<TimedBookingRequest, 'kind' | 'date' | 'time'>)
  | (Asked & Pick<CancelBookingRequest, 'kind' | 'date' | 'time'>);

export function newBookingRequest(
  clientId: string,
  fields: NewRequestFields,
  id: string,
  createdAt: Instant,
): BookingRequest {
  const unanswered = { resolvedAt: null, sessionId: null, counterDate: null, counterTime: null };
  return { id, clientId, status: 'pending', createdAt, ...unanswered, ...fields };
}

/** The common moment of creation is what makes them one series. */
export function bookingSeriesRequests(
  clientId: string,
  { time, durationHours }: { readonly time: TimeOfDay; readonly durationHours?: LongDuration | undefined },
  dates: readonly LocalDate[],
  newId: () => string,
  createdAt: Instant,
): BookingRequest[] {
  const common = { kind: 'book', time, targetSessionId: null, ...durationHoursPatch(durationHours) } as const;
  // Requests of one moment are listed by their ids, which therefore follow the dates.
  const ids = dates.map(newId).sort();
  return dates.map((date, index) => newBookingRequest(clientId, { ...common, date }, ids[index] ?? newId(), createdAt));
}

/** A series counts once. */
function openRequestGroupCount(requests: readonly BookingRequest[]): number {
  return groupBookingSeries(requests.filter(isBookingRequestOpen)).length;
}

export function canRequestMoreBookings(requests: readonly BookingRequest[]): boolean {
  return openRequestGroupCount(requests) < MAX_OPEN_REQUESTS;
}

/** What is planned and what is asked for is promised already. */
export function prepaidUnitsCover(
  availableUnits: number,
  plannedAhead: readonly Pick<Session, 'durationHours'>[],
  requests: readonly BookingRequest[],
  neededUnits: number,
): boolean {
  const asked = requests.filter((request) => request.kind === 'book' && isBookingRequestOpen(request));
  const promised = [...plannedAhead, ...asked].reduce((units, booking) => units + sessionUnits(booking), 0);
  return availableUnits - promised >= neededUnits;
}

/** Whether the client may still ask to move or cancel a session. A window of 0 is no window. */
export function canChangeBeforeStart(windowHours: number, date: LocalDate, time: TimeOfDay, now: Date): boolean {
  const hours = hoursUntilSessionStart(date, time, now);
  return hours > 0 && hours >= windowHours;
}

/** The lead time in hours, for a request that was made inside it. */
export function lateRequestHours(request: BookingRequest, cutoff: LeadCutoff | null): number | null {
  if (!cutoff?.lateRequests || request.kind === 'cancel') return null;
  const hoursAhead = hoursUntilSessionStart(request.date, request.time, new Date(request.createdAt));
  return hoursAhead < cutoff.hours ? cutoff.hours : null;
}
