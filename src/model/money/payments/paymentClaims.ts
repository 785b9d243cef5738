/*
 * Follows a client's report of a payment from the waiting list to the payment that confirming it
 * makes. Pending claims are picked out and totalled, a target package or the account is chosen,
 * and `paymentFromClaim` builds the confirmed row. The id of that row depends on the claim alone,
 * which lets other code find the payment again.
 */
import { sumOf } from '@/core/arithmetic';
import { compareText } from '@/core/text/compareText';
import { countWithPlural } from '@/core/text/plural';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import { paymentTarget } from '@/model/money/balance/contractCost';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import { currentContract } from '@/model/money/packages/packageLists';
import type { Contract } from '@/model/records/contract';
import type { DecisionStatus, Payment, PaymentClaim } from '@/model/records/payment';
import type { Instant, Money } from '@/model/records/values';

export const CLAIM_STATUS_LABELS: Readonly<Record<DecisionStatus, string>> = {
  pending: 'На проверке',
  confirmed: 'Подтверждено',
  rejected: 'Отклонено',
};

export function isPendingClaim(claim: Pick<PaymentClaim, 'status'>): boolean {
  return claim.status === 'pending';
}

/** The oldest first. */
export function openClaims(claims: readonly PaymentClaim[]): readonly PaymentClaim[] {
  // `filter` has already made a new array, so sorting in place leaves the caller's list as it was.
  return claims.filter(isPendingClaim).sort((a, b) => compareText(a.createdAt, b.createdAt));
}

/** «2 заявки на 7 000 ₽» */
export function claimsTotalText(claims: readonly PaymentClaim[]): string {
  const total = roundMoney(sumOf(claims, (claim) => claim.amount));
  return `${countWithPlural(claims.length, 'заявка', 'заявки', 'заявок')} на ${formatRubleAmount(total)}`;
}

export function pendingClaimsTotal(claims: readonly PaymentClaim[], clientId: string): Money {
  const pending = claims.filter((claim) => claim.clientId === clientId && isPendingClaim(claim));
  return roundMoney(sumOf(pending, (claim) => claim.amount));
}

/** Null puts the money on the client's account: a package that is used up and paid, or was refunded, has no use for it. */
export function claimTargetContract(
  clientId: string,
  contracts: readonly Contract[],
  payments: readonly Payment[],
): string | null {
  const contract = currentContract(clientId, contracts);
  if (!contract) return null;
  // Both must hold: a used-up package that still lacks 0.01 of its price takes the money, and so
  // does a paid one with sessions left.
  const settled = isContractExhausted(contract) && computeContractFinance(contract, payments).contractOutstanding <= 0;
  return settled ? null : paymentTarget(contract, payments);
}

/** Derived from the claim's, so that confirming twice makes the same payment. */
export function paymentIdForClaim(claimId: string): string {
  // Only the prefix up to the first hyphen is replaced, so hyphens inside the rest survive:
  // `pcl-0a-1b` gives `pay-0a-1b`. An id without a hyphen is kept whole behind `pay-`.
  return `pay-${claimId.slice(claimId.indexOf('-') + 1)}`;
}

/**
 * The date of payment is the one the client reported, while `createdAt` is the moment passed in.
 * `claimedPaymentAmount` later finds the parts of a divided payment by that moment, so it must
 * stay unchanged.
 */
export function paymentFromClaim(claim: PaymentClaim, contractId: string | null, now: Instant): Payment {
  return {
    id: paymentIdForClaim(claim.id),
    clientId: claim.clientId,
    contractId,
    amount: claim.amount,
    paidAt: claim.paidOn,
    method: 'transfer',
    status: 'confirmed',
    kind: 'payment',
    note: claim.receiptPath ? 'По чеку клиента' : 'По сообщению клиента',
    createdAt: now,
  };
}
