import { sumOf } from '@/core/arithmetic';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { type AccountBooks, type AccountMove, clientAccountMoves } from '@/model/money/balance/accountMoves';
import { debtOfClient, type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { contractCost, packageCost } from '@/model/money/balance/contractCost';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { activeProgramsOfClient, creditedPayments } from '@/model/money/balance/creditedPayments';
import { pool } from '@/model/money/balance/moneyByPackage';
import { deductionEvent, isManualCorrection, reversalEvent } from '@/model/money/contracts/contractEvents';
import { findContract } from '@/model/money/contracts/contractIndex';
import {
  contractOverageUnits,
  eventsOfContract,
  sessionChargesOfContract,
  sessionUnitsOnContract,
  withoutLaterSessions,
} from '@/model/money/contracts/deductedUnits';
import { packagesInLine } from '@/model/money/packages/renewal';
import { confirmedPaymentsOfClient, isForgivenPayment } from '@/model/money/payments/paymentSums';
import { sessionUnits } from '@/model/money/sessionUnits';
import { mayFollowFor } from '@/model/money/sharing/usableContracts';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Session } from '@/model/records/session';
import type { Instant, Money } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId, NONE } from '@/model/slices/sliceIndex';

// An overage session was charged to a package that had nothing left. The next package takes it over.

type OverageBooks = Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents' | 'services' | 'serviceVariants'>;

interface SessionToMove {
  readonly session: Session;
  readonly fromContractId?: string;
}

/** The oldest first, as far as the new package has room; the first that does not fit ends the list. */
export function overageSessionsToMove(
  contract: Contract,
  books: OverageBooks & AccountBooks,
): readonly SessionToMove[] {
  if (contract.status !== 'active') return NONE;
  // What he owes for the new package itself tells nothing of the sessions before it.
  const activeContracts = books.activeContracts.filter(({ id }) => id !== contract.id);
  const waiting = packagesInLine(contract, activeContracts, books)
    .flatMap((old) =>
      overageSessions(old, { ...books, activeContracts })
        .filter(({ clientId }) => mayFollowFor(clientId, old, contract))
        .map((session) => ({ session, fromContractId: old.id })),
    )
    .sort((a, b) => compareByDateTime(a.session, b.session));
  return takeWhileFitting(waiting, contract.sessionsLeft, ({ session }) => sessionUnits(session));
}

/** The newest first. Those that are settled, or that the client has already paid for, stay on the package. */
function overageSessions(contract: Contract, books: OverageBooks & AccountBooks): readonly Session[] {
  const { sessions, contractEvents: events } = books;
  const overage = contractOverageUnits(contract, events);
  if (overage === 0 || hasPaidForAll(contract, books)) return NONE;
  const charges = sessionChargesOfContract(events, contract.id);
  const unitsOf = (session: Session) => charges.get(session.id) ?? 0;
  const payments = creditedPayments(contract.clientId, books);
  const settledLog = logOfSettledDebt(contract, books, payments);
  const settled = sessionChargesOfContract(settledLog, contract.id);
  const charged = [...charges.keys()]
    .flatMap((id) => byId(sessions).get(id) ?? NONE)
    .sort((a, b) => Number(settled.has(a.id)) - Number(settled.has(b.id)) || compareByDateTime(b, a));
  const stays = Math.max(prepaidSessionsCount(contract, books, payments), contractOverageUnits(contract, settledLog));
  return takeWhileFitting(charged, overage - stays, unitsOf);
}

/** His account is even to the rouble. Sessions beyond a free package have no price, so it says nothing of them. */
function hasPaidForAll(contract: Contract, books: MoneyBooks): boolean {
  const isPriced = contractCost(contract, books) > packageCost(contract, books);
  return isPriced && Math.trunc(moneyOnAccount(contract.clientId, books)) === 0;
}

/** The whole sessions that the package's prepaid money covers. */
function prepaidSessionsCount(contract: Contract, books: AccountBooks, payments: readonly Payment[]): number {
  const { prepaidAmount, sessionPrice } = computeContractFinance(contract, payments);
  const prepaid = Math.min(prepaidAmount, paidBeyondPackage(contract, books));
  // Without the nudge an exact multiple may divide to 2.9999….
  return sessionPrice > 0 ? Math.floor(prepaid / sessionPrice + 1e-9) : 0;
}

/**
 * One payment for several packages stands on one of them, so what looks paid ahead there is asked of the whole account:
 * money pays its oldest line first, and the debt lies on the newest.
 */
function paidBeyondPackage({ id, clientId }: Contract, books: AccountBooks): Money {
  const programPurchases = activeProgramsOfClient(books.programPurchases, clientId);
  const chargedOn = ({ kind, contractId, date }: AccountMove) => {
    const sold = kind === 'package' && findContract(books.activeContracts, contractId);
    return sold ? toLocalDateFromIso(sold.createdAt) : date;
  };
  const newestFirst = clientAccountMoves(clientId, { ...books, programPurchases })
    .filter(({ kind }) => kind !== 'refund')
    .sort((a, b) => compareText(chargedOn(b), chargedOn(a)));
  const takeDebt = pool(debtOfClient(clientId, books));
  return sumOf(newestFirst, ({ kind, contractId, money = 0 }) => {
    const isPaid = takeDebt(-money) < 1;
    return isPaid && kind === 'session' && contractId === id ? -money : 0;
  });
}

/**
 * Forgiving closes all that a client owes, so it settles what had been charged beyond the package by then. So does the
 * coach who takes sessions off another of his packages by hand.
 */
function logOfSettledDebt(
  contract: Contract,
  books: OverageBooks,
  payments: readonly Payment[],
): readonly ContractEvent[] {
  const { contractEvents } = books;
  const takenByHand = packagesInLine(contract, books.activeContracts, books)
    .flatMap(({ id }) => eventsOfContract(contractEvents, id))
    .filter((event) => isManualCorrection(event) && event.type === 'session_deducted');
  const forgiven = confirmedPaymentsOfClient(payments, contract.clientId).filter(isForgivenPayment);
  const last = lastMoment([...takenByHand, ...forgiven]);
  return last ? withoutLaterSessions(eventsOfContract(contractEvents, contract.id), last) : NONE;
}

/** Empty where there are none. */
function lastMoment(entries: readonly { readonly createdAt: Instant }[]): Instant {
  return entries.reduce((last, { createdAt }) => (Date.parse(last) > Date.parse(createdAt) ? last : createdAt), '');
}

export function moveSessionToContract(
  { session, fromContractId }: SessionToMove,
  contractId: string,
  events: readonly ContractEvent[],
  stamp: Stamp,
): { readonly contractReversal?: ContractEvent; readonly contractDeduction: ContractEvent } {
  const contractDeduction = deductionEvent(contractId, session.id, sessionUnits(session), stamp);
  if (!fromContractId) return { contractDeduction };
  const units = sessionUnitsOnContract(events, fromContractId, session.id);
  return { contractReversal: reversalEvent(fromContractId, session.id, units, stamp), contractDeduction };
}

function takeWhileFitting<T>(items: readonly T[], room: number, unitsOf: (item: T) => number): readonly T[] {
  const taken: T[] = [];
  let left = room;
  for (const item of items) {
    left -= unitsOf(item);
    if (left < 0) break;
    taken.push(item);
  }
  return taken;
}
