import type { Instant } from './values';

export const LATE_CANCELLATION_RULES = ['deduct', 'trainer_decides'] as const;
export type LateCancellationRule = (typeof LATE_CANCELLATION_RULES)[number];

export const BOOKING_GAP_RULES = ['warn', 'block'] as const;
export type BookingGapRule = (typeof BOOKING_GAP_RULES)[number];

/** The coach's rules of work. Its switches are stored as true or false; only exactly true is on. */
export interface Regulation {
  readonly workModel: string;
  readonly defaultPackageSize: number;
  /** 0: no window. */
  readonly cancellationWindowHours: number;
  readonly lateCancellationRule: LateCancellationRule;
  readonly configuredAt: Instant | null;
  readonly wizardDismissed: boolean;
  readonly scopeDecision: string | null;
  readonly enabledClauses: readonly string[];
  readonly clientPauseMaxDays: number | null;
  readonly clientPauseMaxTimesPerPackage: number | null;
  readonly packageExpiryGraceDays: number | null;
  readonly bookingGapRule: BookingGapRule | null;
  readonly bookingMaxGapHours?: number;
  /** Null counts as 2. */
  readonly bookingLeadHours: number | null;
  readonly rewardsEnabled?: boolean;
  /** Two clients may share a slot by consent. */
  readonly sharedSlots?: boolean;
  /** Inside the lead time a client may still ask; without it booking is closed there. */
  readonly bookingLateRequests?: boolean;
  readonly refundAtPackagePrice?: boolean;
  readonly pairBonusPercent?: number;
  readonly pairBonusCapPercent?: number;
  /** 0: without limit. */
  readonly pairBonusDays?: number;
  readonly pairBonusExcludedVariantIds?: readonly string[];
}

/** Each field that is present replaces the regulation's for this client. */
export interface ClientPolicyOverride {
  readonly clientId: string;
  readonly overriddenAt: Instant;
  readonly cancellationWindowHours?: number;
  readonly lateCancellationRule?: LateCancellationRule;
  readonly reason?: string;
  readonly enabledClauses?: readonly string[];
  readonly clientPauseMaxDays?: number | null;
  readonly clientPauseMaxTimesPerPackage?: number | null;
  readonly packageExpiryGraceDays?: number | null;
}
