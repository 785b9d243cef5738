import { clamp } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import { isCountedContract } from '@/model/money/contracts/contractIndex';
import { contractOverageUnits } from '@/model/money/contracts/deductedUnits';
import { confirmedPaymentsOfContract, sumForgiven, sumSignedAmounts } from '@/model/money/payments/paymentSums';
import { variantsForClient } from '@/model/money/shop/clientShop';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { ServiceVariant } from '@/model/records/service';
import type { Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';

/** A package's debt follows what its used sessions earned: unpaid and unused, it owes nothing yet. */
export interface ContractFinance {
  readonly contractId: string;
  readonly sessionsTotal: number;
  readonly sessionsUsed: number;
  readonly sessionsLeft: number;
  readonly sessionPrice: Money;
  readonly amountEarned: Money;
  readonly totalPaid: Money;
  /** The part of the price that is neither paid nor forgiven. */
  readonly contractOutstanding: Money;
  /** Paid and forgiven less earned; negative is debt. */
  readonly earnedBalance: Money;
  readonly debtAmount: Money;
  readonly prepaidAmount: Money;
  readonly hasPrice: boolean;
  readonly hasValidSessionCount: boolean;
}

export function computeContractFinance(contract: Contract, payments: readonly Payment[]): ContractFinance {
  const { sessionsTotal, sessionsLeft, priceSnapshot } = contract;
  const sessionsUsed = sessionsTotal > 0 ? clamp(sessionsTotal - sessionsLeft, 0, sessionsTotal) : 0;
  const amountEarned = earnedBy(contract, sessionsUsed);
  const own = confirmedPaymentsOfContract(payments, contract.id);
  const totalPaid = roundMoney(sumSignedAmounts(own));
  const covered = totalPaid + sumForgiven(own);
  const earnedBalance = roundMoney(covered - amountEarned);
  return {
    contractId: contract.id,
    sessionsTotal,
    sessionsUsed,
    sessionsLeft,
    sessionPrice: roundedSessionPrice(contract),
    amountEarned,
    totalPaid,
    contractOutstanding: roundMoney(Math.max(0, priceSnapshot - covered)),
    earnedBalance,
    debtAmount: Math.max(0, -earnedBalance),
    prepaidAmount: Math.max(0, earnedBalance),
    hasPrice: priceSnapshot > 0,
    hasValidSessionCount: sessionsTotal > 0,
  };
}

/** The price spread over the sessions that did not come free; not rounded. */
export function paidSessionPrice(contract: Contract): number {
  const paidSessions = contract.sessionsTotal - carriedSessions(contract);
  return paidSessions > 0 && contract.priceSnapshot > 0 ? contract.priceSnapshot / paidSessions : 0;
}

/** The price that is shown, and charged for each session beyond the package. */
export function roundedSessionPrice(contract: Contract): Money {
  return roundMoney(paidSessionPrice(contract));
}

interface ContractOverage {
  readonly units: number;
  /** Null: a free package cannot put a price on them. */
  readonly money: Money | null;
}

export function contractOverage(contract: Contract, events: readonly ContractEvent[]): ContractOverage {
  return overageOf(contract, isCountedContract(contract) ? contractOverageUnits(contract, events) : 0);
}

export function overageOf(contract: Contract, units: number): ContractOverage {
  const price = roundedSessionPrice(contract);
  return { units, money: price > 0 ? roundMoney(units * price) : null };
}

export interface RefundQuote {
  readonly amount: Money;
  /** Forgiven money included. */
  readonly paid: Money;
  readonly singlePrice: Money | null;
  readonly paidUsed: number;
}

/** Who ends a package early loses its discount: what he used is valued as single sessions, unless the coach waives it. */
export function contractRefundAmount(
  contract: Contract,
  finance: ContractFinance,
  variants: readonly ServiceVariant[],
  atPackagePrice = false,
): RefundQuote {
  const paidUsed = paidSessionsUsed(contract, finance.sessionsUsed);
  const paid = roundMoney(finance.earnedBalance + finance.amountEarned);
  const singlePrice = atPackagePrice ? null : singleSessionPrice(contract, variants);
  const limit = singlePrice === null ? finance.prepaidAmount : Math.max(0, roundMoney(paid - paidUsed * singlePrice));
  return { amount: Math.min(finance.prepaidAmount, limit), paid, singlePrice, paidUsed };
}

/** What the package's service asks this client for one session bought alone: the least, when there are several prices. */
function singleSessionPrice(contract: Contract, variants: readonly ServiceVariant[]): Money | null {
  const serviceId = serviceIdOfContract(contract, variants);
  const singles = variantsForClient(variants, contract.clientId)
    .filter((it) => it.serviceId === serviceId && it.sessionsCount === 1 && it.price > 0)
    .sort((a, b) => a.price - b.price);
  return (singles.find(({ status }) => status === 'active') ?? singles[0])?.price ?? null;
}

export function serviceIdOfContract(contract: Contract, variants: readonly ServiceVariant[]): string | undefined {
  return contract.serviceVariantId ? byId(variants).get(contract.serviceVariantId)?.serviceId : undefined;
}

function earnedBy(contract: Contract, sessionsUsed: number): Money {
  if (contract.sessionsTotal <= 0) return 0;
  if (contract.sessionsLeft <= 0) return contract.priceSnapshot;
  return valueOfUsedSessions(contract, sessionsUsed);
}

export function valueOfUsedSessions(contract: Contract, sessionsUsed: number): Money {
  return roundMoney(paidSessionPrice(contract) * paidSessionsUsed(contract, sessionsUsed));
}

/** Carried sessions are used first. */
function paidSessionsUsed(contract: Contract, sessionsUsed: number): number {
  return Math.max(0, sessionsUsed - carriedSessions(contract));
}

function carriedSessions(contract: Contract): number {
  return clamp(contract.carriedSessions ?? 0, 0, contract.sessionsTotal);
}
