/*
 * Splits one sum over a client's packages and returns a part for each place that gets some of it.
 * Three passes draw on one shared remainder through `give`: debts, then unpaid prices, then
 * whatever is left. Their order decides who gets the money when it does not reach everywhere.
 */
import { roundMoney } from '@/model/money/amounts';
import { contractCost, isRefunded } from '@/model/money/balance/contractCost';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { countedContractsOfClient, newestContract } from '@/model/money/contracts/contractIndex';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';

interface PaymentPart {
  /** Null: the client's account. */
  readonly contractId: string | null;
  readonly amount: Money;
}

/** The largest debt is closed first, then what is still to be paid for; the rest goes to the newest package. */
export function allocatePayment(
  clientId: string,
  amount: Money,
  contracts: readonly Contract[],
  payments: readonly Payment[],
  contractEvents: readonly ContractEvent[] = NONE,
): readonly PaymentPart[] {
  const counted = countedContractsOfClient(contracts, clientId);
  const books = { payments, contractEvents };
  const shares = counted.map((contract) => {
    const { contractId, debtAmount, earnedBalance, amountEarned } = computeContractFinance(contract, payments);
    return { contractId, debtAmount, unpaid: contractCost(contract, books) - earnedBalance - amountEarned };
  });

  // One entry for each target, so a package served in several passes yields one part: a debt of
  // 3000 and 2000 left over become 5000.
  const parts = new Map<string | null, Money>();
  let rest = roundMoney(amount);
  const give = (contractId: string | null, most: Money) => {
    const part = Math.min(rest, roundMoney(most));
    // A remainder of zero, or a package with nothing left to pay, adds no part.
    if (part <= 0) return;
    parts.set(contractId, roundMoney((parts.get(contractId) ?? 0) + part));
    rest = roundMoney(rest - part);
  };
  for (const it of shares.toSorted((a, b) => b.debtAmount - a.debtAmount)) give(it.contractId, it.debtAmount);
  // What the first pass gave is taken off, or it would be counted twice.
  for (const it of shares.toReversed()) give(it.contractId, it.unpaid - (parts.get(it.contractId) ?? 0));
  // A package that was refunded would keep it.
  const kept = counted.filter((contract) => !isRefunded(contract, payments));
  // Without a package that can keep it, the remainder goes to null, the account.
  give(newestContract(kept)?.id ?? null, rest);
  return Array.from(parts, ([contractId, part]) => ({ contractId, amount: part }));
}
