/*
 * Declares the money records of a client: payments, his claims to have paid, and his purchases of
 * packages and programs. A claim and a package purchase share one set of decision statuses, while
 * a payment and a program purchase each have their own. The status types are derived from the
 * lists, so a status added to a list widens its type as well.
 */
import type { ServiceSessionType } from './service';
import type { Instant, LocalDate, Money } from './values';

export const PAYMENT_METHODS = ['cash', 'transfer', 'card', 'other'] as const;
export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

export const PAYMENT_STATUSES = ['confirmed', 'pending', 'refunded'] as const;
export type PaymentStatus = (typeof PAYMENT_STATUSES)[number];

export const PAYMENT_KINDS = ['payment', 'refund', 'forgiven'] as const;
export type PaymentKind = (typeof PAYMENT_KINDS)[number];

/**
 * `status` and `kind` are separate fields: `refunded` is a status, `refund` a kind, and a reader
 * that needs both must check both.
 */
export interface Payment {
  readonly id: string;
  readonly clientId: string;
  /** Null: on the client's general account. */
  readonly contractId: string | null;
  readonly amount: Money;
  /**
   * A calendar day without a time, unlike `createdAt`, which is an instant.
   */
  readonly paidAt: LocalDate;
  readonly method: PaymentMethod;
  readonly status: PaymentStatus;
  /** `forgiven` is a debt written off. */
  readonly kind: PaymentKind;
  readonly note: string;
  readonly createdAt: Instant;
}

/** Of what a client sends and the coach decides: a claim, a purchase. */
export const DECISION_STATUSES = ['pending', 'confirmed', 'rejected'] as const;
export type DecisionStatus = (typeof DECISION_STATUSES)[number];

/** The client's word that he has paid. */
export interface PaymentClaim {
  readonly id: string;
  readonly clientId: string;
  readonly amount: Money;
  readonly paidOn: LocalDate;
  readonly receiptPath: string | null;
  readonly status: DecisionStatus;
  readonly createdAt: Instant;
  readonly resolvedAt: Instant | null;
}

/**
 * The name, count, price, expiry and session type are held here, so the purchase can be read
 * without its variant, also when `variantId` is null.
 */
export interface PackagePurchase {
  readonly id: string;
  readonly clientId: string;
  readonly variantId: string | null;
  readonly variantName: string;
  readonly sessionsCount: number;
  readonly price: Money;
  readonly expiryDays: number | null;
  readonly sessionType: ServiceSessionType;
  readonly status: DecisionStatus;
  /** The package issued for it. */
  readonly contractId: string | null;
  readonly createdAt: Instant;
  readonly resolvedAt: Instant | null;
}

export const PROGRAM_PURCHASE_STATUSES = ['active', 'refunded'] as const;
type ProgramPurchaseStatus = (typeof PROGRAM_PURCHASE_STATUSES)[number];

/**
 * It has no pending state: its status is either `active` or `refunded`.
 */
export interface ProgramPurchase {
  readonly id: string;
  readonly clientId: string;
  readonly programId: string | null;
  readonly programName: string;
  readonly price: Money;
  readonly status: ProgramPurchaseStatus;
  readonly createdAt: Instant;
  readonly refundedAt: Instant | null;
}
