/** A client's money lies on one account. His packages show their parts of it, so that no rouble stands on two of them. */
import { clamp, sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import { contractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import { clientPaidTotal, confirmedPaymentsOfContract, sumForgiven } from '@/model/money/payments/paymentSums';
import type { Contract } from '@/model/records/contract';
import type { Money } from '@/model/records/values';
import { type MoneyBooks, moneyOnAccount } from './balanceSummary';
import { packageCost } from './contractCost';
import { computeContractFinance } from './contractFinance';
import { activeProgramsOfClient, creditedPayments } from './creditedPayments';

interface UnusedMoney {
  /** Paid or forgiven for sessions of the package that have not been held. */
  readonly forSessions: Money;
  /** Paid beyond the price and still free; with the newest package also what lies on no running one. */
  readonly ahead: Money;
  /** The part of both that came in as money. */
  readonly received: Money;
}

/** What the package can give back. All packages of a client together hold no more than he has paid and not used. */
export function unusedMoneyOf(contract: Contract, books: MoneyBooks): UnusedMoney {
  const { clientId } = contract;
  const payments = creditedPayments(clientId, books);
  const packages = contractsOfClient(books.activeContracts, clientId)
    .filter(isRunningContract)
    .map((it) => {
      const { amountEarned, prepaidAmount, totalPaid } = computeContractFinance(it, payments);
      const forgiven = sumForgiven(confirmedPaymentsOfContract(payments, it.id));
      // Sessions that were taken off after a refund are used, and cost nothing.
      const unused = Math.max(0, packageCost(it, books) - amountEarned);
      return { id: it.id, unused, prepaidAmount, totalPaid, forgivenUnused: Math.max(0, forgiven - amountEarned) };
    });

  // What was paid on a package is its own; the others are paid from the account, the oldest first.
  const takeUnused = pool(moneyOnAccount(clientId, books) + sumOf(packages, ({ unused }) => unused));
  const own = packages.map(({ unused, prepaidAmount }) => takeUnused(Math.min(unused, prepaidAmount)));
  const fromAccount = packages.map(({ unused }, at) => takeUnused(unused - (own[at] ?? 0)));
  const newest = packages.at(-1);
  const ahead = packages.map((it) =>
    takeUnused(it === newest ? Number.POSITIVE_INFINITY : it.prepaidAmount - it.unused),
  );
  const all = packages.map((_, at) => (own[at] ?? 0) + (fromAccount[at] ?? 0) + (ahead[at] ?? 0));

  const programs = sumOf(activeProgramsOfClient(books.programPurchases, clientId), ({ price }) => price);
  const takeReceived = pool(clientPaidTotal(clientId, books.payments) - programs);
  const money = packages.map(({ forgivenUnused }, at) => (all[at] ?? 0) - forgivenUnused);
  const ownReceived = packages.map(({ totalPaid }, at) => takeReceived(Math.min(totalPaid, money[at] ?? 0)));
  const received = packages.map(
    (_, at) => (ownReceived[at] ?? 0) + takeReceived((money[at] ?? 0) - (ownReceived[at] ?? 0)),
  );

  const at = packages.findIndex(({ id }) => id === contract.id);
  return {
    forSessions: roundMoney((own[at] ?? 0) + (fromAccount[at] ?? 0)),
    ahead: roundMoney(ahead[at] ?? 0),
    received: roundMoney(received[at] ?? 0),
  };
}

/** Gives out as much as it is asked for, while it lasts. */
export function pool(money: Money): (most: Money) => Money {
  let rest = Math.max(0, money);
  return (most) => {
    const part = clamp(most, 0, rest);
    rest -= part;
    return part;
  };
}
