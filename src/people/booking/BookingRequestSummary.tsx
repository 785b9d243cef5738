/*
 * Draws a booking request as a single line of a badge and a time. `bookingRequestWhen` works out
 * the old and the new time from the request, the sessions and today's date; the badge looks up its
 * label and colour by the request's kind.
 */
import { useToday } from '@/core/dates/useClock';
import type { BookingKind, BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { BOOKING_KIND_LABELS, BOOKING_KIND_VARIANTS } from '@/model/schedule/booking/requestLabels';
import { bookingRequestWhen } from '@/model/schedule/booking/requestSummary';
import { Badge } from '@/ui/controls/Badge';
import { phrase } from '@/ui/controls/Phrase';
import './BookingRequestSummary.css';

interface BookingRequestSummaryProps {
  readonly request: BookingRequest;
  readonly sessions: readonly Session[];
}

/** What a client asks for, in one line: the kind, and the time that changes. */
export function BookingRequestSummary({ request, sessions }: BookingRequestSummaryProps) {
  // `from` may be empty: then the struck-out time and the arrow are left out, and `to` stands
  // alone.
  const { from, to } = bookingRequestWhen(request, sessions, useToday());
  return (
    <span className="booking-summary">
      <BookingKindBadge kind={request.kind} />{' '}
      {from && (
        <span className="muted">
          <s>{phrase(from)}</s> →{' '}
        </span>
      )}
      <b>{phrase(to)}</b>
    </span>
  );
}

export function BookingKindBadge({ kind }: { readonly kind: BookingKind }) {
  return (
    <Badge size="sm" variant={BOOKING_KIND_VARIANTS[kind]} testId={`booking-kind-${kind}`}>
      {BOOKING_KIND_LABELS[kind]}
    </Badge>
  );
}
