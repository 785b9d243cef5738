import type { AvailabilityRule } from './schedule';
import type { Instant, LocalDate, TimeOfDay } from './values';

/** Two coaches who see when the other is busy. */
export interface PartnerLink {
  readonly id: string;
  readonly status: 'pending' | 'active';
  /** Incoming: the other coach sent the invitation. */
  readonly direction: 'incoming' | 'outgoing';
  readonly partnerId: string;
  readonly partnerName: string;
  readonly since: Instant;
  /** Until when a pending invitation can be answered. */
  readonly expiresAt: Instant | null;
  readonly myShowsNames: boolean;
  readonly partnerShowsNames: boolean;
}

export const PARTNER_ITEM_KINDS = ['session', 'event', 'leave'] as const;

export interface PartnerScheduleItem {
  readonly kind: (typeof PARTNER_ITEM_KINDS)[number];
  readonly date: LocalDate;
  /** Null: the whole day. */
  readonly time: TimeOfDay | null;
  /** Null counts as an hour. */
  readonly durationMin: number | null;
  /** Only when the partner shows his clients' names. */
  readonly clientName: string | null;
  readonly title: string | null;
  /** It stands in both coaches' calendars. */
  readonly shared: boolean;
}

export interface PartnerSchedule {
  readonly items: readonly PartnerScheduleItem[];
  /** When the items were fetched. */
  readonly savedAt: Instant;
  readonly fromCache: boolean;
}

export type PartnerHours = Pick<AvailabilityRule, 'weekday' | 'startTime' | 'endTime'>;

/** The calendar of the coach alone, or with his partner's beside it. */
export type PartnerViewMode = 'me' | 'we';
