import { toLocalDateFromIso } from '@/core/dates/localDate';
import { roundMoney } from '@/model/money/amounts';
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
import { sessionUnits } from '@/model/money/sessionUnits';
import { mayFollowFor } from '@/model/money/sharing/usableContracts';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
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
  const waiting = [...groupBy(open, ({ old }) => old.clientId).values()]
    .flatMap((ofPayer) => unpaidOverage(ofPayer, contract.priceSnapshot, before))
    .filter(({ session, old }) => mayFollowFor(session.clientId, old, contract))
    .map(({ session, old }) => ({ session, fromContractId: old.id }))
    .sort((a, b) => compareByDateTime(a.session, b.session));
  return takeWhileFitting(waiting, contract.sessionsLeft, ({ session }) => sessionUnits(session));
}

/** What stayed on the package when a later one was sold is settled. Of the rest, the newest lie beyond it. */
function openOverage(old: Contract, books: OverageBooks): readonly OverageSession[] {
  const overage = contractOverageUnits(old, books.contractEvents);
  if (overage === 0) return NONE;
  const settling = packagesInLine(old, books.activeContracts, books).filter(
    (later) =>
      Date.parse(later.createdAt) > Date.parse(old.createdAt) &&
      later.status !== 'cancelled' &&
      !wasFilledAtOnce(later, books.contractEvents),
  );
  const isSettled = ({ clientId, date }: Session) =>
    settling.some((later) => date <= toLocalDateFromIso(later.createdAt) && mayFollowFor(clientId, old, later));
  const newestFirst = Array.from(sessionChargesOfContract(books.contractEvents, old.id), ([id, units]) => {
    const session = byId(books.sessions).get(id);
    return session && !isSettled(session) ? [{ session, old, units }] : NONE;
  })
    .flat()
    .sort((a, b) => compareByDateTime(b.session, a.session));
  return takeWhileFitting(newestFirst, overage, ({ units }) => units);
}

/** The sessions that it took over left no room for others. */
function wasFilledAtOnce(contract: Contract, events: readonly ContractEvent[]): boolean {
  const soldAt = Date.parse(contract.createdAt);
  const log = eventsOfContract(events, contract.id).filter(({ createdAt }) => Date.parse(createdAt) <= soldAt);
  return contractUnitsHeld(contract, log) >= contract.sessionsTotal;
}

/** One client's account before the sale tells how many of these he has not paid: the newest. */
function unpaidOverage(
  sessions: readonly OverageSession[],
  nextPrice: Money,
  books: MoneyBooks,
): readonly OverageSession[] {
  const account = moneyOnAccount(sessions[0]?.old.clientId ?? '', books);
  let moved = 0;
  return sessions
    .toSorted((a, b) => compareByDateTime(b.session, a.session))
    .filter(({ old, units }) => {
      const price = isChargedContract(old, books.payments) ? roundedSessionPrice(old) : 0;
      // Nothing was paid for what has no price.
      if (price === 0) return true;
      // So much was paid in for the next package, and what that still lacks is owed. Less is a deposit.
      const isForNext = account >= price && account > nextPrice / 2;
      const owed = roundMoney((isForNext ? nextPrice : 0) - account - moved);
      // Half an hour's price either way is change.
      if (owed <= roundMoney((units - 0.5) * price)) return false;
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
