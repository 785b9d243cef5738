import type { ServiceSessionType } from './service';
import type { Instant, LocalDate, Money } from './values';

export const CONTRACT_STATUSES = ['pending', 'active', 'paused', 'completed', 'cancelled'] as const;
export type ContractStatus = (typeof CONTRACT_STATUSES)[number];

export const COMPLETION_REASONS = ['expired', 'manual', 'sessions_exhausted'] as const;
type CompletionReason = (typeof COMPLETION_REASONS)[number];

/** A package of sessions that a client holds. */
export interface Contract {
  readonly id: string;
  readonly clientId: string;
  /** Null for a package on free terms. */
  readonly serviceVariantId: string | null;
  readonly variantName: string;
  readonly sessionsTotal: number;
  readonly expiryDays: number | null;
  readonly sessionsLeft: number;
  readonly priceSnapshot: Money;
  readonly sessionTypeSnapshot: ServiceSessionType;
  readonly status: ContractStatus;
  readonly createdAt: Instant;
  readonly activatedAt: Instant | null;
  /** The last day on which it is valid. */
  readonly expiryDate: LocalDate | null;
  readonly pausedAt: Instant | null;
  readonly completedAt: Instant | null;
  readonly cancelledAt: Instant | null;
  readonly completionReason: CompletionReason | null;
  readonly lastEventId?: string;
  readonly pairClientId?: string;
  /** Units taken over from the client's old balance when it was issued. */
  readonly carriedSessions?: number;
}

export const CONTRACT_EVENT_TYPES = [
  'contract_created',
  'contract_activated',
  'contract_reactivated',
  'contract_paused',
  'contract_resumed',
  'contract_cancelled',
  'contract_completed',
  'contract_expiry_extended',
  'contract_pair_member_changed',
  'session_deducted',
  'session_deduction_reversed',
  'manual_adjustment',
] as const;
export type ContractEventType = (typeof CONTRACT_EVENT_TYPES)[number];

/** Events are only ever appended. */
export interface ContractEvent {
  readonly id: string;
  readonly contractId: string;
  readonly type: ContractEventType;
  readonly createdAt: Instant;
  readonly sessionId?: string;
  /** The server puts it in the place of `sessionId` when that session is deleted, unless with its client. */
  readonly deletedSessionId?: string;
  /**
   * Units of a deduction or reversal (absent: 1); days of an extension, or of a pause (absent in older logs); the held
   * sessions that a cancellation has released (absent: it left them charged); by how many days the coach's calendar was
   * ahead of London's at an activation (absent: 0).
   */
  readonly delta?: number;
  readonly reason?: string;
  readonly completionReason?: CompletionReason;
  readonly pairClientId?: string;
}
