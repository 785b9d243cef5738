import { roundMoney } from '@/model/money/amounts';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { countedContractsOfClient, newestContract } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Money } from '@/model/records/values';

export interface PaymentPart {
  /** Null: the client's account. */
  readonly contractId: string | null;
  readonly amount: Money;
}

/** The largest debt is closed first; what is left over goes to the newest package. */
export function allocatePayment(
  clientId: string,
  amount: Money,
  contracts: readonly Contract[],
  payments: readonly Payment[],
): readonly PaymentPart[] {
  const counted = countedContractsOfClient(contracts, clientId);
  const byDebt = counted
    .map((contract) => computeContractFinance(contract, payments))
    .sort((a, b) => b.debtAmount - a.debtAmount);

  const parts = new Map<string | null, Money>();
  let rest = roundMoney(amount);
  for (const { contractId, debtAmount } of byDebt) {
    const part = Math.min(rest, debtAmount);
    if (part <= 0) break;
    parts.set(contractId, part);
    rest = roundMoney(rest - part);
  }
  if (rest > 0) {
    const target = newestContract(counted)?.id ?? null;
    parts.set(target, roundMoney((parts.get(target) ?? 0) + rest));
  }
  return Array.from(parts, ([contractId, part]) => ({ contractId, amount: part }));
}
