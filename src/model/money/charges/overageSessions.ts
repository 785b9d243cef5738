import { toLocalDateFromIso } from '@/core/dates/localDate';
import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isChargedContract } from '@/model/money/balance/contractCost';
import { roundedSessionPrice } from '@/model/money/balance/contractFinance';
import { deductionEvent, reversalEvent } from '@/model/money/contracts/contractEvents';
import {
  contractOverageUnits,
  contractUnitsHeld,
  eventsOfContract,
  sessionChargesOfContract,
  sessionUnitsOnContract,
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
import type { Money } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId, groupBy, NONE } from '@/model/slices/sliceIndex';

// An overage session was charged to a package that had nothing left. The next package takes it over if it is unpaid.

type OverageBooks = MoneyBooks & Pick<AppState, 'sessions' | 'services' | 'serviceVariants'>;

interface SessionToMove {
  readonly session: Session;
  readonly fromContractId?: string;
}

interface OverageSession {
  readonly session: Session;
  readonly old: Contract;
  readonly units: number;
}

/** The oldest first, as far as the new package has room; the first that does not fit ends the list. */
export function overageSessionsToMove(contract: Contract, books: OverageBooks): readonly SessionToMove[] {
  if (contract.status !== 'active') return NONE;
  const before = { ...books, activeContracts: books.activeContracts.filter(({ id }) => id !== contract.id) };
  const open = packagesInLine(contract, before.activeContracts, books).flatMap((old) => openOverage(old, before));
  const waiting = [...groupBy(open, ({ old }) => old.clientId)]
    .flatMap(([payerId, ofPayer]) => {
      // A couple takes turns in buying: the other one has paid nothing in for this package.
      const price = payerId === contract.clientId ? contract.priceSnapshot : 0;
      return unpaidOverage(ofPayer, moneyOnAccount(payerId, before), price, books.payments);
    })
    .filter(({ session, old }) => mayFollowFor(session.clientId, old, contract))
    .map(({ session, old }) => ({ session, fromContractId: old.id }))
    .sort((a, b) => compareByDateTime(a.session, b.session));
  return takeWhileFitting(waiting, contract.sessionsLeft, ({ session }) => sessionUnits(session));
}

/** Without what is settled: it was forgiven, or stayed where it was when a later package was sold. */
function openOverage(old: Contract, books: OverageBooks): readonly OverageSession[] {
  const { sessions, activeContracts, contractEvents, payments } = books;
  const overage = contractOverageUnits(old, contractEvents);
  if (overage === 0) return NONE;
  const forgiven = confirmedPaymentsOfClient(payments, old.clientId).filter(isForgivenPayment);
  const later = packagesInLine(old, activeContracts, books).filter(
    (it) =>
      Date.parse(it.createdAt) > Date.parse(old.createdAt) &&
      it.status !== 'cancelled' &&
      !wasFilledAtOnce(it, contractEvents),
  );
  const isSettled = ({ clientId, date }: Session) =>
    [...forgiven, ...later.filter((it) => mayFollowFor(clientId, old, it))].some(
      ({ createdAt }) => date <= toLocalDateFromIso(createdAt),
    );
  const newestFirst = [...sessionChargesOfContract(contractEvents, old.id)]
    .flatMap(([id, units]) => {
      const session = byId(sessions).get(id);
      return session && !isSettled(session) ? { session, old, units } : NONE;
    })
    .sort((a, b) => compareByDateTime(b.session, a.session));
  return takeWhileFitting(newestFirst, overage, ({ units }) => units);
}

/** The sessions that it took over left no room for others. */
function wasFilledAtOnce(contract: Contract, events: readonly ContractEvent[]): boolean {
  const soldAt = Date.parse(contract.createdAt);
  const log = eventsOfContract(events, contract.id).filter(({ createdAt }) => Date.parse(createdAt) <= soldAt);
  return contractUnitsHeld(contract, log) >= contract.sessionsTotal;
}

/** The payer's account before the sale tells how many of his sessions are unpaid: the newest. */
function unpaidOverage(
  sessions: readonly OverageSession[],
  account: Money,
  nextPrice: Money,
  payments: readonly Payment[],
): readonly OverageSession[] {
  let moved = 0;
  return sessions
    .toSorted((a, b) => compareByDateTime(b.session, a.session))
    .filter(({ old, units }) => {
      const price = isChargedContract(old, payments) ? roundedSessionPrice(old) : 0;
      // Nothing was paid for what has no price.
      if (price === 0) return true;
      // So much was paid in for the next package, and what that still lacks is owed. Less is a deposit.
      const isForNext = account >= price && account > nextPrice / 2;
      const owed = (isForNext ? nextPrice : 0) - account - moved;
      // Half an hour's price either way is change, give or take a rouble.
      if (owed < (units - 0.5) * price + 1) return false;
      moved += units * price;
      return true;
    });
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
