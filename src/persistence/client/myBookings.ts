/** When the coach is busy, and the client's requests for a time. */

import { defined } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpcVoid } from '@/core/rest/restRequest';
import { patchById } from '@/core/rest/writeRows';
import type { BookingRequest } from '@/model/records/schedule';
import type { Instant, LocalDate } from '@/model/records/values';
import type { BusyInterval } from '@/model/schedule/slots/busyIntervals';
import { insertOrFind } from '@/persistence/coach/insertOrFind';
import { asNumber, asText, flagIfOn } from '@/persistence/rows/columns';
import { toBookingRequestRow } from '@/persistence/rows/scheduleRows';
import { procedureRows } from './procedureRows';

/** Both dates are included. Without the list of events the times are still busy, only not marked. */
export async function listBusySlots(from: LocalDate, to: LocalDate, session: RestSession): Promise<BusyInterval[]> {
  const range = { p_from: from, p_to: to };
  const [busy, events] = await Promise.all([
    procedureRows('list_busy_slots', session, range),
    procedureRows('list_event_slots', session, range).catch(() => []),
  ]);
  const eventTimes = new Set(events.map((row) => `${row['event_date']} ${row['start_time']}`));
  return busy.map((row) => {
    const date = asText(row['busy_date']);
    const startTime = textOrNull(row['start_time']);
    // One hour stands for one slot of the working hours, whatever its length.
    const hours = asNumber(row['duration_hours']);
    const durationMin = hours > 0 && hours !== 1 ? Math.round(hours * 60) : undefined;
    return defined({
      date,
      startTime,
      durationMin,
      event: flagIfOn(!!startTime && eventTimes.has(`${date} ${startTime}`)),
    });
  });
}

/** A series is stored whole or not at all. */
export async function insertBookingRequests(
  requests: readonly BookingRequest[],
  coachId: string,
  session: RestSession,
): Promise<void> {
  await insertOrFind(
    'booking_requests',
    requests.map((request) => toBookingRequestRow(request, coachId)),
    session,
  );
}

/** Fails when the coach has decided meanwhile. */
export function markBookingRequestWithdrawn(
  requestId: string,
  resolvedAt: Instant,
  session: RestSession,
): Promise<void> {
  return patchById('booking_requests', toDbId(requestId), { status: 'withdrawn', resolved_at: resolvedAt }, session);
}

export function rpcAcceptCounterOffer(requestId: string, session: RestSession): Promise<void> {
  return callRpcVoid('accept_counter_offer', { p_request: toDbId(requestId) }, session);
}
