import { clamp, sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import {
  confirmedPaymentsOfClient,
  newestPaymentsFirst,
  sumForgiven,
  sumSignedAmounts,
} from '@/model/money/payments/paymentSums';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { type MoneyBooks, moneyOnAccount } from './balanceSummary';
import { chargedContractsOfClient, contractCost, packageCost } from './contractCost';
import { computeContractFinance } from './contractFinance';
import { activeProgramsOfClient, creditedPayments, owedSince } from './creditedPayments';
import { pool } from './moneyByPackage';

/** The part of the client's debt that lies on the price of this package. Sessions beyond a package are told apart. */
export function unpaidPriceOf(contract: Contract, books: MoneyBooks): Money {
  const debt = -moneyOnAccount(contract.clientId, books);
  if (debt <= 0) return 0;
  const payments = creditedPayments(contract.clientId, books);
  const newestFirst = chargedContractsOfClient(contract.clientId, books)
    .toReversed()
    .map((it) => {
      const { earnedBalance, amountEarned } = computeContractFinance(it, payments);
      const cost = packageCost(it, books);
      return {
        id: it.id,
        createdAt: it.createdAt,
        cost,
        unpaidHere: cost - earnedBalance - amountEarned,
        overage: contractCost(it, books) - cost,
      };
    });
  const takeDebt = pool(debt);
  const paid = newestPaymentsFirst(confirmedPaymentsOfClient(books.payments, contract.clientId));
  // What he bought on credit is owed first: sessions beyond an older package may have been paid by then.
  const onCredit = newestFirst.map(({ createdAt, cost, unpaidHere }) => {
    // With years of paid packages, what was owed at the time of each would take long to find.
    if (unpaidHere <= 0) return 0;
    const isSince = (payment: Payment) => Date.parse(payment.createdAt) > Date.parse(createdAt);
    const owedThen = owedSince(createdAt, contract.clientId, paid, books) - sumForgiven(payments);
    const lastPaid = paid.find((it) => it.kind === 'payment' && !isSince(it));
    // Its price was entered before it was sold.
    if (lastPaid && lastPaid.amount >= cost && owedThen < unpaidHere) return 0;
    return takeDebt(Math.min(unpaidHere, owedThen - sumSignedAmounts(paid.filter(isSince))));
  });
  takeDebt(sumOf(newestFirst, ({ overage }) => overage));
  const unpaid = newestFirst.map(({ unpaidHere }, at) => {
    const already = onCredit[at] ?? 0;
    return already + takeDebt(unpaidHere - already);
  });
  // A program is bought with money that is there, and owed only where that was taken back since.
  for (const { price, createdAt } of activeProgramsOfClient(books.programPurchases, contract.clientId)) {
    takeDebt(clamp(owedSince(createdAt, contract.clientId, paid, books), 0, price));
  }
  // What was paid on a package may have bought something else.
  const spentElsewhere = newestFirst.map(({ cost }, at) => takeDebt(cost - (unpaid[at] ?? 0)));
  const at = newestFirst.findIndex(({ id }) => id === contract.id);
  return roundMoney((unpaid[at] ?? 0) + (spentElsewhere[at] ?? 0));
}
