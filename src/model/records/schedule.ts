import type { LongDuration } from './session';
import type { Instant, LocalDate, TimeOfDay } from './values';

/** Both dates belong to the leave. */
export interface CoachLeavePeriod {
  readonly id: string;
  readonly startDate: LocalDate;
  readonly endDate: LocalDate;
  readonly reason: string;
  readonly createdAt: Instant;
}

export interface CoachEvent {
  readonly id: string;
  readonly title: string;
  readonly date: LocalDate;
  readonly time: TimeOfDay;
  readonly durationMin: number;
  readonly createdAt: Instant;
  readonly allowBooking?: true;
  readonly remindCoach?: true;
  readonly remindTime?: TimeOfDay;
  readonly recurrenceGroupId?: string;
  /** The same event as the work partner has it. */
  readonly sharedId?: string;
}

/** Several rules of one weekday are that day's hours, with breaks between them. */
export interface AvailabilityRule {
  readonly id: string;
  /** 0 is Sunday. */
  readonly weekday: number;
  readonly startTime: TimeOfDay;
  readonly endTime: TimeOfDay;
  readonly slotDurationMinutes: number;
  readonly createdAt: Instant;
}

export const BOOKING_KINDS = ['book', 'reschedule', 'cancel'] as const;
export type BookingKind = (typeof BOOKING_KINDS)[number];

export const BOOKING_STATUSES = ['pending', 'countered', 'accepted', 'confirmed', 'declined', 'withdrawn'] as const;
export type BookingStatus = (typeof BOOKING_STATUSES)[number];

export type BookingRequest = TimedBookingRequest | CancelBookingRequest;

export interface TimedBookingRequest extends BookingRequestFields {
  readonly kind: 'book' | 'reschedule';
  readonly date: LocalDate;
  readonly time: TimeOfDay;
}

export interface CancelBookingRequest extends BookingRequestFields {
  readonly kind: 'cancel';
  readonly date: null;
  readonly time: null;
}

export interface BookingRequestFields {
  readonly id: string;
  readonly clientId: string;
  /** The session to move or cancel. */
  readonly targetSessionId: string | null;
  readonly status: BookingStatus;
  readonly createdAt: Instant;
  readonly resolvedAt: Instant | null;
  /** The session that the request made or changed. */
  readonly sessionId: string | null;
  readonly counterDate: LocalDate | null;
  readonly counterTime: TimeOfDay | null;
  readonly durationHours?: LongDuration;
  /** Where the session stood before it was moved. */
  readonly priorDate?: LocalDate;
  readonly priorTime?: TimeOfDay;
  /** Another client's session, which this one joins by consent; empty once that one is deleted or somebody else's. */
  readonly sharedWithSessionId?: string;
}
