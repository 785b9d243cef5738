/*
 * Describes what the coach offers: a service with one session type, and the variants that point
 * back to it through `serviceId` with a number of sessions, an expiry and a price. Both use the
 * same two statuses, and each list of values is a runtime array from which its type is derived.
 */
import type { Instant, Money } from './values';

export const SERVICE_SESSION_TYPES = ['personal', 'pair', 'group', 'online', 'consultation', 'other'] as const;
export type ServiceSessionType = (typeof SERVICE_SESSION_TYPES)[number];

export const SERVICE_STATUSES = ['active', 'archived'] as const;
type ServiceStatus = (typeof SERVICE_STATUSES)[number];

export interface Service {
  readonly id: string;
  readonly name: string;
  readonly sessionType: ServiceSessionType;
  readonly status: ServiceStatus;
  readonly createdAt: Instant;
  readonly archivedAt: Instant | null;
  /**
   * Either true or left out: a service that clients don't see has no such field, since false
   * doesn't fit the type.
   */
  readonly visibleToClients?: true;
}

/** A package of a service, as the coach offers it. */
export interface ServiceVariant {
  readonly id: string;
  readonly serviceId: string;
  readonly name: string;
  readonly sessionsCount: number;
  readonly hasExpiry: boolean;
  readonly expiryDays: number | null;
  readonly price: Money;
  readonly status: ServiceStatus;
  /** A personal package, made for this one client. */
  readonly clientId?: string;
}
