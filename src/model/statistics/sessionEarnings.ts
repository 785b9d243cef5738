/*
 * Turns the charges of each package into money earned per session. For one contract it works out a
 * unit price, collects the charged units by session, puts the sessions in time order and lets the
 * carried units cover the earliest. The contracts are handled separately, and the joined result is
 * cached by the three slices it is made from.
 */
import { chargesByDeletedPartner } from '@/model/money/charges/deletedPartner';
import { sessionChargesOfContract } from '@/model/money/contracts/deductedUnits';
import { contractEventUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';

export type EarningBooks = Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents'>;

export interface SessionEarning {
  readonly sessionId: string;
  readonly date: LocalDate;
  readonly contractId: string;
  /**
   * May be fractional: a charge of 1.5 units is priced at one and a half times the unit price.
   */
  readonly units: number;
  /** Roubles, not rounded. */
  readonly amount: number;
  /** All its units were carried over from before the package. */
  readonly free: boolean;
}

/** What each charged session earned from its package. */
export function sessionEarnings(books: EarningBooks): readonly SessionEarning[] {
  return allEarnings(books.sessions, books.activeContracts, books.contractEvents);
}

const allEarnings = memoized(
  (sessions: readonly Session[], contracts: readonly Contract[], events: readonly ContractEvent[]) =>
    contracts.flatMap((contract) => earningsOfContract(contract, sessions, events)),
);

/** The sessions carried over into a package are its first ones in time, and were paid for elsewhere. */
function earningsOfContract(
  contract: Contract,
  sessions: readonly Session[],
  events: readonly ContractEvent[],
): SessionEarning[] {
  let carried = Math.max(0, contract.carriedSessions ?? 0);
  const paidSessions = contract.sessionsTotal - carried;
  // Carried sessions bring no money here, so the price is spread over the rest: 8000 for 10
  // sessions with 2 carried is 1000 a unit. When nothing is left to pay for, the price is 0 and no
  // division takes place.
  const unitPrice = paidSessions > 0 ? contract.priceSnapshot / paidSessions : 0;
  // Copied into a new map, because the charges left by a deleted partner are added to it below.
  const charges = new Map(sessionChargesOfContract(events, contract.id));
  for (const [id, charge] of chargesByDeletedPartner(contract, sessions, events)) {
    charges.set(id, contractEventUnits(charge));
  }
  // A charge whose session no longer exists is dropped here, before it can use up carried units.
  return Array.from(charges.keys(), (id) => byId(sessions).get(id))
    .filter((session) => session !== undefined)
    .sort(compareByDateTime)
    .map(({ id, date }) => {
      const units = charges.get(id) ?? 0;
      const freeUnits = Math.min(units, carried);
      // The remainder passes from one session to the next, so the sort must come before this step.
      carried -= freeUnits;
      const amount = (units - freeUnits) * unitPrice;
      return { sessionId: id, date, contractId: contract.id, units, amount, free: freeUnits === units };
    });
}
