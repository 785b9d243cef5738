/*
 * Tells what a client has left, what he owes, and why. Money comes from `computeClientFinance` by
 * way of `moneyOnAccount`; sessions that have no price cannot be put into roubles and are counted
 * beside it. `balanceExplanation` takes a finished summary but works out the sums it quotes from
 * the books again, so both must come from the same state, or the text will contradict the figures.
 */
import { sumOf } from '@/core/arithmetic';
import { formatRubleAmount, roundMoney, withoutPettyDebt } from '@/model/money/amounts';
import {
  clientUncoveredSessions,
  type UncoveredBooks,
  unsettledSessions,
} from '@/model/money/charges/uncoveredSessions';
import { countedContractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import { contractOverageUnits } from '@/model/money/contracts/deductedUnits';
import { clientPaidTotal, sumForgiven } from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { LocalDate, Money } from '@/model/records/values';
import { computeClientFinance } from './clientFinance';
import { chargedContractsOfClient, hasRefundedPackage, overageCostOfClient, packageCost } from './contractCost';
import { roundedSessionPrice } from './contractFinance';
import { activeProgramsOfClient, creditedPayments } from './creditedPayments';

/**
 * Money is reckoned without the sessions themselves: charges reach it through the contract events.
 */
export type MoneyBooks = Pick<AppState, 'activeContracts' | 'payments' | 'contractEvents' | 'programPurchases'>;

type SessionBooks = Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents'>;

interface ClientBalanceSummary {
  /** Left in his active and paused packages. */
  readonly sessions: number;
  /** Negative is debt. */
  readonly money: Money;
  /** Held lately without a package, or beyond a free one: owed, but without a price. */
  readonly unpaidSessions: number;
}

export function clientBalanceSummary(
  clientId: string,
  today: LocalDate,
  books: MoneyBooks & UncoveredBooks,
  payerId?: string,
): ClientBalanceSummary {
  const counted = countedContractsOfClient(books.activeContracts, clientId);
  // A package in the red counts as 0, so it does not eat up the sessions left in another.
  // `unpaidSessions` may be a fraction, since the units beyond a free package can be 1.5.
  return {
    sessions: sumOf(counted.filter(isRunningContract), (contract) => Math.max(0, contract.sessionsLeft)),
    money: withoutPettyDebt(moneyOnAccount(clientId, books)),
    unpaidSessions: clientUncoveredSessions(clientId, today, books, payerId).length + unitsBeyondFree(clientId, books),
  };
}

/** Held without a package or beyond a free one. Older ones are not counted, but nothing is settled while they wait. */
export function hasUnpaidSessions(clientId: string, books: SessionBooks): boolean {
  return unsettledSessions(clientId, books).length > 0 || unitsBeyondFree(clientId, books) > 0;
}

function unitsBeyondFree(clientId: string, { activeContracts, contractEvents }: SessionBooks): number {
  // Only packages whose session costs nothing. Units beyond a priced package are already in the
  // money, and counting them here would ask for them twice.
  const free = countedContractsOfClient(activeContracts, clientId).filter((it) => roundedSessionPrice(it) <= 0);
  return sumOf(free, (contract) => contractOverageUnits(contract, contractEvents));
}

/** To the kopeck; negative is debt. */
export function moneyOnAccount(clientId: string, books: MoneyBooks): Money {
  const { activeContracts, payments, contractEvents, programPurchases } = books;
  return computeClientFinance(clientId, activeContracts, payments, contractEvents, programPurchases).balance;
}

export function debtOfClient(clientId: string, books: MoneyBooks): Money {
  // A credit gives 0, and so does a debt of less than a rouble: -0.33 is none, -1 is 1.
  return Math.max(0, -withoutPettyDebt(moneyOnAccount(clientId, books)));
}

export function balanceExplanation(
  summary: ClientBalanceSummary,
  clientId: string,
  books: MoneyBooks & Pick<AppState, 'sessions'>,
): string {
  const forgiven = roundMoney(sumForgiven(creditedPayments(clientId, books)));
  const sentences: string[] = [];
  // Judged by the summary's money, from which petty debt is already gone, so a balance of -0.33 is
  // not explained as debt.
  if (summary.money < 0) sentences.push(debtExplanation(clientId, books));
  if (summary.money > 0) sentences.push('Деньги внесены вперёд и уйдут в оплату следующего пакета.');
  // Asks about sessions of any age, while the summary counts the recent ones. The sentence may
  // thus appear beside a count of 0.
  const isUnpaid = hasUnpaidSessions(clientId, books);
  if (isUnpaid) sentences.push('Занятия без оплаты — прошли без пакета или сверх бесплатного.');
  // Reached with a zero balance and nothing unpaid. That packages are paid is said only if
  // sessions are left and nothing was forgiven or refunded: 850 paid and 50 forgiven for a package
  // of 900 gives just «Долга нет.».
  if (sentences.length === 0) {
    const isPaid =
      summary.sessions > 0 && forgiven === 0 && !hasRefundedPackage(clientId, books.activeContracts, books.payments);
    sentences.push(isPaid ? 'Пакеты оплачены, долга нет.' : 'Долга нет.');
  }
  if (forgiven > 0) sentences.push(`Прощено ${formatRubleAmount(forgiven)}.`);
  return sentences.join(' ');
}

/** Its sums come to the debt, with what was forgiven. */
function debtExplanation(clientId: string, books: MoneyBooks): string {
  const charged = chargedContractsOfClient(clientId, books);
  // Free packages are left out, so a single priced one can still be called by its name.
  const priced = charged.filter((contract) => packageCost(contract, books) > 0);
  const price = roundMoney(sumOf(priced, (contract) => packageCost(contract, books)));
  const beyond = overageCostOfClient(clientId, books);
  const programs = activeProgramsOfClient(books.programPurchases, clientId);
  const programsPrice = roundMoney(sumOf(programs, (program) => program.price));
  const paid = roundMoney(clientPaidTotal(clientId, books.payments));
  // What was paid equals the price of all packages and programs, so the debt can only come from
  // sessions beyond them. Listing the prices would then explain nothing. Both sides are rounded to
  // the kopeck, or the exact comparison could fail on a binary fraction.
  if (paid === roundMoney(price + programsPrice)) {
    return `Пакеты оплачены (${formatRubleAmount(paid)}), не оплачены занятия сверх пакета.`;
  }
  // The second element only tells whether there is more than one: a single package or program is
  // named, several are given as one sum.
  const [only, another] = priced;
  const subject = only && !another ? `Пакет «${only.variantName}» стоит` : 'Пакеты —';
  const [program, anotherProgram] = programs;
  const programsName = program && !anotherProgram ? `программа «${program.programName}»` : 'программы';
  // For example, 900 for the package and 1350 beyond it, less 1000 paid, leaves 1250; with 50
  // forgiven, which the caller adds as its own sentence, the debt is 1200.
  return [
    `${subject} ${formatRubleAmount(price)}`,
    ...(beyond > 0 ? [`занятия сверх пакета — ${formatRubleAmount(beyond)}`] : []),
    ...(program ? [`${programsName} — ${formatRubleAmount(programsPrice)}`] : []),
    `оплачено ${formatRubleAmount(paid)}.`,
  ].join(', ');
}
