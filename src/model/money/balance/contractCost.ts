/** What a package costs its owner. The server keeps the same rules in `app.contract_cost` and `app.client_money`. */
import { clamp, sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import { contractsOfClient, findContract, isCountedContract } from '@/model/money/contracts/contractIndex';
import { contractOverageUnits } from '@/model/money/contracts/deductedUnits';
import {
  confirmedPaymentsOfClient,
  confirmedPaymentsOfContract,
  isForgivenPayment,
} from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { computeContractFinance, overageOf } from './contractFinance';

type Books = Pick<AppState, 'payments' | 'contractEvents'>;

/** The package itself, and the sessions charged beyond it at the price of one. */
export function contractCost(contract: Contract, { payments, contractEvents }: Books): Money {
  if (!isChargedContract(contract, payments)) return 0;
  const overage = overageOf(contract, contractOverageUnits(contract, contractEvents));
  return roundMoney(packageCost(contract, payments) + (overage.money ?? 0));
}

/**
 * The price; after a refund what the package has kept of the money, though never less than its used sessions are worth.
 * So nobody owes what he was given back, and a session that is held on it later is owed.
 */
export function packageCost(contract: Contract, payments: readonly Payment[]): Money {
  const price = contract.priceSnapshot;
  const refunded = refundedOn(contract, payments);
  if (refunded === 0) return price;
  const { totalPaid, earnedBalance, amountEarned } = computeContractFinance(contract, payments);
  const paidBeyondPrice = Math.max(0, totalPaid + refunded - price);
  return roundMoney(clamp(earnedBalance + amountEarned - paidBeyondPrice, amountEarned, price));
}

/** Those that enter their owner's sums. A cancelled one does only after a refund: without it, it was never sold. */
export function chargedContractsOfClient(
  clientId: string,
  { activeContracts, payments }: Pick<AppState, 'activeContracts' | 'payments'>,
): readonly Contract[] {
  return contractsOfClient(activeContracts, clientId).filter((contract) => isChargedContract(contract, payments));
}

export function isChargedContract(contract: Contract, payments: readonly Payment[]): boolean {
  return isCountedContract(contract) || isRefunded(contract, payments);
}

export function isRefunded(contract: Contract, payments: readonly Payment[]): boolean {
  return refundedOn(contract, payments) > 0;
}

/** The package on which new money is booked; null is the client's account. One that was refunded would keep it. */
export function paymentTarget(contract: Contract | undefined, payments: readonly Payment[]): string | null {
  return contract && !isRefunded(contract, payments) ? contract.id : null;
}

/** The client's payments as his account counts them: a debt forgiven on a package that was never sold was none. */
export function creditedPayments(
  clientId: string,
  { activeContracts, payments }: Pick<AppState, 'activeContracts' | 'payments'>,
): readonly Payment[] {
  return confirmedPaymentsOfClient(payments, clientId).filter((payment) => {
    const contract = isForgivenPayment(payment) ? findContract(activeContracts, payment.contractId) : undefined;
    return contract?.status !== 'cancelled' || isChargedContract(contract, payments);
  });
}

function refundedOn({ id }: Contract, payments: readonly Payment[]): Money {
  return sumOf(confirmedPaymentsOfContract(payments, id), ({ kind, amount }) => (kind === 'refund' ? amount : 0));
}
