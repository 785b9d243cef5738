/*
 * Adds up one client's whole account from lists that may hold other clients' rows too. His counted
 * packages are worked out one by one for their own figures and the session totals. The account
 * balance takes another way: credited payments and forgiven sums less active programs and what the
 * packages cost. So a package of 20000 that is neither used nor paid shows no debt of its own, yet
 * adds 20000 to what the client owes.
 */
import { sumOf } from '@/core/arithmetic';
import { roundMoney, withoutPettyDebt } from '@/model/money/amounts';
import { contractsOfClient, countedContractsOfClient } from '@/model/money/contracts/contractIndex';
import { isForgivenPayment, sumForgiven, sumSignedAmounts } from '@/model/money/payments/paymentSums';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import { contractCost } from './contractCost';
import { type ContractFinance, computeContractFinance } from './contractFinance';
import { activeProgramsOfClient, creditedPayments } from './creditedPayments';

/** A client's debt follows the full price of his packages: a new, unpaid one is debt at once. */
export interface ClientFinance {
  readonly clientId: string;
  readonly contracts: readonly ContractFinance[];
  readonly totalPaid: Money;
  readonly forgiven: Money;
  /** Packages, the sessions beyond them, and programs. */
  readonly totalCharged: Money;
  readonly programsCharged: Money;
  /** To the kopeck; negative is debt. */
  readonly balance: Money;
  /**
   * Goes through `withoutPettyDebt` first, which `balance` does not, so the two need not mirror
   * each other.
   */
  readonly debtAmount: Money;
  readonly prepaidAmount: Money;
  /**
   * Stops at each package's total: sessions held beyond it are charged in `totalCharged` but not
   * counted here.
   */
  readonly sessionsUsedTotal: number;
  readonly sessionsLeftTotal: number;
  readonly lastPaymentDate: LocalDate | null;
  /** Money that lies on his account, on no package. */
  readonly unassignedBalance: Money;
}

export function computeClientFinance(
  clientId: string,
  contracts: readonly Contract[],
  payments: readonly Payment[],
  events: readonly ContractEvent[],
  programPurchases: readonly ProgramPurchase[] = NONE,
): ClientFinance {
  const counted = countedContractsOfClient(contracts, clientId);
  const finances = counted.map((contract) => computeContractFinance(contract, payments));
  // Needs the contracts, events and programs as well, because a forgiven payment counts for no
  // more than was owed when it was made: 3000 forgiven against a debt of 1000 enters as 1000.
  const own = creditedPayments(clientId, {
    activeContracts: contracts,
    payments,
    contractEvents: events,
    programPurchases,
  });
  const programs = activeProgramsOfClient(programPurchases, clientId);

  const totalPaid = roundMoney(sumSignedAmounts(own));
  const forgiven = roundMoney(sumForgiven(own));
  const programsCharged = roundMoney(sumOf(programs, (purchase) => purchase.price));
  const books = { payments, contractEvents: events };
  // Goes over all his contracts, not just `counted`: a cancelled one that was refunded still costs
  // what it kept, and `contractCost` returns 0 for those that are not charged.
  const packagesCharged = sumOf(contractsOfClient(contracts, clientId), (contract) => contractCost(contract, books));
  const totalCharged = roundMoney(programsCharged + packagesCharged);
  const balance = roundMoney(totalPaid + forgiven - totalCharged);
  return {
    clientId,
    contracts: finances,
    totalPaid,
    forgiven,
    totalCharged,
    programsCharged,
    balance,
    debtAmount: Math.max(0, -withoutPettyDebt(balance)),
    prepaidAmount: Math.max(0, balance),
    sessionsUsedTotal: sumOf(finances, (finance) => finance.sessionsUsed),
    sessionsLeftTotal: sumOf(finances, (finance) => finance.sessionsLeft),
    lastPaymentDate: lastPaymentDate(own),
    unassignedBalance: roundMoney(sumSignedAmounts(own.filter((payment) => payment.contractId === null))),
  };
}

function lastPaymentDate(payments: readonly Payment[]): LocalDate | null {
  let last: LocalDate | null = null;
  for (const payment of payments) {
    // Forgiven rows are passed over, as no money came in with them; with nothing else the result
    // stays null. The list need not be sorted.
    if (!isForgivenPayment(payment) && (last === null || payment.paidAt > last)) last = payment.paidAt;
  }
  return last;
}
