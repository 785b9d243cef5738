import { daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import { isContractExhausted, runningContracts } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { policyOfClient } from '@/model/regulation/effectivePolicy';

export interface ExpiryExtension {
  readonly contractId: string;
  readonly clientId: string;
  readonly days: number;
}

type Rules = Pick<AppState, 'regulation' | 'clientPolicyOverrides'>;

/**
 * Under rules without the deferral a package runs past its date for months. When the coach switches the deferral on, or
 * changes its days, such a package would burn at once: its date moves to today, so that it has all the days ahead.
 */
export function deferralExtensions(
  contracts: readonly Contract[],
  before: Rules,
  after: Rules,
  today: LocalDate,
): readonly ExpiryExtension[] {
  return runningContracts(contracts).flatMap((contract) => {
    const { id, clientId, expiryDate, pausedAt } = contract;
    // The term stands still during a pause, and goes on from there.
    const asOf = contract.status === 'paused' && pausedAt ? toLocalDateFromIso(pausedAt) : today;
    if (!expiryDate || expiryDate >= asOf || isContractExhausted(contract)) return [];
    const days = deferralOf(after, clientId);
    if (days === null || days === deferralOf(before, clientId)) return [];
    return { contractId: id, clientId, days: daysBetween(expiryDate, asOf) };
  });
}

/** For so many days after its end a package can still be used; null where packages never burn. */
export function deferralOf({ regulation, clientPolicyOverrides }: Rules, clientId: string): number | null {
  const policy = policyOfClient(regulation, clientPolicyOverrides, clientId);
  return isClauseEnabled(policy, 'package_expiry_grace') ? (policy.packageExpiryGraceDays ?? 0) : null;
}
