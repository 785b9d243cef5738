/*
 * Builds the figures and client groups of a money summary for one day. computeFinanceOverview
 * turns the clients that presentClients returns into rows through clientRow, then sorts the rows
 * into groups by debt, prepayment and package. The month's and the pending sums come straight from
 * the payments instead, so they also count clients who have no row. recentPayments stands apart
 * and picks payments for a list. Nothing is stored between calls: all results follow from the
 * books and the date passed in.
 */
import { sumOf } from '@/core/arithmetic';
import { monthNamePrepositional } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { presentClients } from '@/model/clients/presentClients';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { countedContractsOfClient } from '@/model/money/contracts/contractIndex';
import { financePackageLabel } from '@/model/money/packages/packageTexts';
import { isForgivenPayment, newestPaymentsFirst, sumSignedAmounts } from '@/model/money/payments/paymentSums';
import { familyPayerSummary } from '@/model/money/sharing/usableContracts';
import { leftAndPayerText } from '@/model/money/sharing/usableSessionsLeft';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Payment } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';

export interface FinanceClientRow {
  readonly client: Client;
  /**
   * Also true when the client has no counted contract but familyPayerSummary finds one to use.
   */
  readonly hasPackage: boolean;
  readonly packageLabel: string;
  /** Only of a debtor. */
  readonly paidLabel: string | null;
  readonly debtAmount: Money;
  readonly prepaidAmount: Money;
}

export interface FinanceOverview {
  /** «марте» */
  readonly monthLabel: string;
  readonly monthReceived: Money;
  /** Without refunds. */
  readonly monthPaymentsCount: number;
  /**
   * Over all months and clients, unlike the two month figures above.
   */
  readonly pendingSum: Money;
  readonly totalDebt: Money;
  readonly totalPrepaid: Money;
  /** The largest amount first, like `prepaid`. */
  readonly debtors: readonly FinanceClientRow[];
  readonly prepaid: readonly FinanceClientRow[];
  readonly settled: readonly FinanceClientRow[];
  readonly noPackage: readonly FinanceClientRow[];
  /**
   * A single payment of any status or client makes this false, and so does one row with a package.
   */
  readonly isEmpty: boolean;
}

type Books = MoneyBooks & Pick<AppState, 'clients'>;

/** Clients who have left are in no group, but what they paid was received. */
export function computeFinanceOverview(books: Books, today: LocalDate): FinanceOverview {
  const { payments } = books;
  const rows = presentClients(books.clients).map((client) => clientRow(client, books));
  // filter has made a new array, so sorting it in place leaves the order of rows alone.
  const debtors = rows.filter((row) => row.debtAmount > 0).sort((a, b) => b.debtAmount - a.debtAmount);
  const prepaid = rows.filter((row) => row.prepaidAmount > 0).sort((a, b) => b.prepaidAmount - a.prepaidAmount);
  // Both amounts must be exactly zero. These rows are later split by hasPackage into settled and
  // noPackage, so each lands in one of the two.
  const even = rows.filter((row) => row.debtAmount === 0 && row.prepaidAmount === 0);
  // The first seven characters of the date are its year and month: 2026-05-06 gives 2026-05.
  // Refunds stay in this list because they lower the sum received; the count below leaves them out
  // by kind.
  const ofMonth = payments.filter(
    ({ status, paidAt }) => status === 'confirmed' && paidAt.startsWith(today.slice(0, 7)),
  );
  return {
    monthLabel: monthNamePrepositional(today),
    monthReceived: roundMoney(sumSignedAmounts(ofMonth)),
    monthPaymentsCount: ofMonth.filter(({ kind }) => kind === 'payment').length,
    pendingSum: roundMoney(sumOf(payments, ({ status, amount }) => (status === 'pending' ? amount : 0))),
    totalDebt: roundMoney(sumOf(debtors, (row) => row.debtAmount)),
    totalPrepaid: roundMoney(sumOf(prepaid, (row) => row.prepaidAmount)),
    debtors,
    prepaid,
    settled: even.filter((row) => row.hasPackage),
    noPackage: even.filter((row) => !row.hasPackage),
    isEmpty: payments.length === 0 && !rows.some((row) => row.hasPackage),
  };
}

/** Money that really moved, the newest first. */
export function recentPayments(payments: readonly Payment[], count: number): readonly Payment[] {
  // Forgiven payments go before the cut; filtering after it could return fewer than count although
  // older payments would fill the list.
  return newestPaymentsFirst(payments.filter((payment) => !isForgivenPayment(payment))).slice(0, count);
}

function clientRow(
  client: Client,
  { clients, activeContracts, payments, contractEvents, programPurchases }: Books,
): FinanceClientRow {
  const counted = countedContractsOfClient(activeContracts, client.id);
  const shared = familyPayerSummary(clients, activeContracts, client.id);
  const finance = computeClientFinance(client.id, activeContracts, payments, contractEvents, programPurchases);
  const { debtAmount, prepaidAmount, totalPaid, totalCharged } = finance;
  // A shared package takes precedence in the label, even when the client has counted contracts
  // too.
  return {
    client,
    hasPackage: counted.length > 0 || shared !== undefined,
    packageLabel: shared ? `Осталось занятий: ${leftAndPayerText(shared)}` : financePackageLabel(client, counted),
    paidLabel: debtAmount > 0 ? `Оплачено ${formatNumberRu(totalPaid, 2)} из ${formatRubleAmount(totalCharged)}` : null,
    debtAmount,
    prepaidAmount,
  };
}
