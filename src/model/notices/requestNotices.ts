/*
 * Words the coach's notices about a client's requests: a new one, a series, a withdrawal and an
 * accepted offer. New and withdrawn requests share `requestNoticeHead`, which needs the sessions
 * for its summary. The functions only build text, so the caller decides when each applies.
 */
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { BOOKING_KIND_EMOJI } from '@/model/schedule/booking/requestLabels';
import { offeredRequestTime } from '@/model/schedule/booking/requestStatus';
import { bookingRequestSummary, bookingSeriesSummary } from '@/model/schedule/booking/requestSummary';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';

// The lines by which the coach hears of what a client did with his requests.

export function bookingRequestNoticeLine(
  request: BookingRequest,
  sessions: readonly Session[],
  lateHours: number | null = null,
): string {
  // Only null leaves the late remark out; a 0 would still be printed.
  const late = lateHours === null ? '' : `, поздняя — до начала меньше ${lateHours} ч`;
  return `${requestNoticeHead(request, sessions)} — новая заявка${late}`;
}

export function seriesRequestNoticeLine(series: readonly BookingRequest[]): string {
  // The whole series gets the booking emoji, whatever kind its requests have.
  return `${BOOKING_KIND_EMOJI.book} Серия: ${bookingSeriesSummary(series)} — новая заявка`;
}

export function withdrawnRequestNoticeLine(request: BookingRequest, sessions: readonly Session[]): string {
  return `${requestNoticeHead(request, sessions)} — заявка отозвана`;
}

export function counterAcceptedNoticeLine(request: BookingRequest): string {
  const offer = offeredRequestTime(request);
  // Without an offered time the sentence ends after «принято», with no colon.
  return `Предложенное время принято${offer ? `: ${formatSessionWhen(offer)}` : ''}`;
}

/** «🟢 Запись: чт 5 марта · 10:00» */
export function requestNoticeHead(request: BookingRequest, sessions: readonly Session[]): string {
  return `${BOOKING_KIND_EMOJI[request.kind]} ${bookingRequestSummary(request, sessions)}`;
}
