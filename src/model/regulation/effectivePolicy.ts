/*
 * Works out the rules for one client by laying his override, if he has one, over the coach's
 * regulation field by field. `policyOfClient` finds the override by client id and hands it to
 * `effectiveClientPolicy`; `isNoShowClauseOn` asks the result about a single clause. The result is
 * computed and not stored, so it has to be made again after the regulation or an override changes.
 */
import { defined } from '@/core/fields';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import { isClauseEnabled } from './clauseCodes';

/** The regulation as it applies to one client. Rewards, shared slots, refunds and the pair bonus are the same for all. */
export interface EffectivePolicy
  extends Pick<
    Regulation,
    | 'workModel'
    | 'defaultPackageSize'
    | 'cancellationWindowHours'
    | 'lateCancellationRule'
    | 'enabledClauses'
    | 'clientPauseMaxDays'
    | 'clientPauseMaxTimesPerPackage'
    | 'packageExpiryGraceDays'
    | 'bookingGapRule'
    | 'bookingMaxGapHours'
    | 'bookingLeadHours'
  > {
  /**
   * True for any override that was found, even one whose fields are all absent or null and so
   * change nothing.
   */
  readonly hasOverride: boolean;
  readonly bookingLateRequests?: true;
}

/** An override's 0 and its empty list of clauses count; its null does not. */
export function effectiveClientPolicy(regulation: Regulation, override?: ClientPolicyOverride | null): EffectivePolicy {
  // `??` lets 0 and an empty list through where `||` would not: over a window of 24 hours an
  // override's 0 gives 0, its null gives 24. An override's clause list replaces the coach's whole
  // list; the two aren't merged. `defined` leaves out undefined fields, so a `bookingLateRequests`
  // of false ends up absent.
  return defined({
    workModel: regulation.workModel,
    defaultPackageSize: regulation.defaultPackageSize,
    cancellationWindowHours: override?.cancellationWindowHours ?? regulation.cancellationWindowHours,
    lateCancellationRule: override?.lateCancellationRule ?? regulation.lateCancellationRule,
    hasOverride: Boolean(override),
    enabledClauses: override?.enabledClauses ?? regulation.enabledClauses,
    clientPauseMaxDays: override?.clientPauseMaxDays ?? regulation.clientPauseMaxDays,
    clientPauseMaxTimesPerPackage: override?.clientPauseMaxTimesPerPackage ?? regulation.clientPauseMaxTimesPerPackage,
    packageExpiryGraceDays: override?.packageExpiryGraceDays ?? regulation.packageExpiryGraceDays,
    bookingGapRule: regulation.bookingGapRule,
    bookingMaxGapHours: regulation.bookingMaxGapHours,
    bookingLeadHours: regulation.bookingLeadHours,
    bookingLateRequests: regulation.bookingLateRequests === true || undefined,
  });
}

export function findClientPolicyOverride(
  overrides: readonly ClientPolicyOverride[],
  clientId: string,
): ClientPolicyOverride | undefined {
  // Should a client have two overrides, the first in the list wins.
  return overrides.find((override) => override.clientId === clientId);
}

export function policyOfClient(
  regulation: Regulation,
  overrides: readonly ClientPolicyOverride[],
  clientId: string,
): EffectivePolicy {
  // The payer isn't looked up here: for a ward, `policySnapshots` passes the id that
  // `policyClientOf` has chosen.
  return effectiveClientPolicy(regulation, findClientPolicyOverride(overrides, clientId));
}

/** A missed session is written off only under this clause. */
export function isNoShowClauseOn(
  regulation: Regulation,
  overrides: readonly ClientPolicyOverride[],
  clientId: string,
): boolean {
  return isClauseEnabled(policyOfClient(regulation, overrides, clientId), 'no_show');
}

export function isRegulationConfigured(regulation: Pick<Regulation, 'configuredAt'>): boolean {
  return regulation.configuredAt !== null;
}
