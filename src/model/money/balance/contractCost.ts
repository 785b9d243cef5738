/** What a package costs its owner. The server keeps the same rules in `app.contract_cost` and `app.client_money`. */
import { sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import {
  contractsOfClient,
  isContractExhausted,
  isCountedContract,
  isRunningContract,
} from '@/model/money/contracts/contractIndex';
import {
  contractOverageUnits,
  contractUnitsDeducted,
  contractUnitsHeld,
  eventsOfContract,
} from '@/model/money/contracts/deductedUnits';
import { confirmedPaymentsOfContract, sumForgiven, sumSignedAmounts } from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Instant, Money } from '@/model/records/values';
import { overageOf, valueOfUsedSessions } from './contractFinance';

type Books = Pick<AppState, 'payments' | 'contractEvents'>;

/** The package itself, and the sessions charged beyond it at the price of one. */
export function contractCost(contract: Contract, { payments, contractEvents }: Books): Money {
  if (!isChargedContract(contract, payments)) return 0;
  const overage = overageOf(contract, contractOverageUnits(contract, contractEvents));
  return roundMoney(packageCost(contract, { payments, contractEvents }) + (overage.money ?? 0));
}

/** What the client is charged for sessions beyond his packages. */
export function overageCostOfClient(clientId: string, books: Books & Pick<AppState, 'activeContracts'>): Money {
  const charged = chargedContractsOfClient(clientId, books);
  return roundMoney(sumOf(charged, (contract) => contractCost(contract, books) - packageCost(contract, books)));
}

/**
 * The price; after a refund what the package has kept of the money, and the sessions held on it since. So nobody owes
 * what he was given back, and a session that is held later is owed in full.
 */
export function packageCost(contract: Contract, { payments, contractEvents }: Books): Money {
  const price = contract.priceSnapshot;
  if (!isRefunded(contract, payments)) return price;
  const own = confirmedPaymentsOfContract(payments, contract.id);
  const refundedAt = Math.max(...own.filter(isRefund).map(({ createdAt }) => Date.parse(createdAt)));
  const isBefore = ({ createdAt }: { readonly createdAt: Instant }) => Date.parse(createdAt) <= refundedAt;

  const log = eventsOfContract(contractEvents, contract.id);
  const logThen = log.filter(isBefore);
  const usedThen = contractUnitsDeducted(contract, logThen);
  const heldSince = Math.max(0, contractUnitsHeld(contract, log) - contractUnitsHeld(contract, logThen));
  const keptBeyond = keptAtRefund(price, own.filter(isBefore)) - valueOfUsedSessions(contract, usedThen);
  const value = valueOfUsedSessions(contract, usedThen + heldSince);
  return roundMoney(Math.min(price, value + Math.max(0, keptBeyond)));
}

/** What was paid or forgiven beyond the price was never the package's own. */
function keptAtRefund(price: Money, payments: readonly Payment[]): Money {
  const refunded = sumOf(payments.filter(isRefund), ({ amount }) => amount);
  return Math.min(price, sumSignedAmounts(payments) + refunded + sumForgiven(payments)) - refunded;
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
  return confirmedPaymentsOfContract(payments, contract.id).some(isRefund);
}

/** Its sessions are still there, but nobody has paid for them any more. */
export function hasRefundedPackage(
  clientId: string,
  contracts: readonly Contract[],
  payments: readonly Payment[],
): boolean {
  return contractsOfClient(contracts, clientId).some((it) => isRunningContract(it) && isRefunded(it, payments));
}

/** He has sessions left, but nobody has paid for any of them. */
export function isAllRefunded(clientId: string, contracts: readonly Contract[], payments: readonly Payment[]): boolean {
  const running = contractsOfClient(contracts, clientId).filter(isRunningContract);
  const withSessions = running.filter((it) => !isContractExhausted(it));
  const counted = withSessions.length > 0 ? withSessions : running;
  return counted.length > 0 && counted.every((it) => isRefunded(it, payments));
}

/** The package on which new money is booked; null is the client's account. One that was refunded would keep it. */
export function paymentTarget(contract: Contract | undefined, payments: readonly Payment[]): string | null {
  return contract && !isRefunded(contract, payments) ? contract.id : null;
}

function isRefund({ kind }: Payment): boolean {
  return kind === 'refund';
}
