/*
 * Works out what a client has earned by sharing slots with others, what he has spent of it and
 * what has expired. Nothing is stored as a balance: the ledger is computed anew from sessions,
 * packages, confirmed joint bookings and reward grants. `coachPairBonus` derives the slots from
 * the coach's state and `clientPairBonus` takes them ready; both then go through
 * `pairBonusLedger`. There the earned items are listed oldest first, the spends are taken from
 * them in order of date, and the rest is split by today's date into available and expired.
 */
import { sumOf } from '@/core/arithmetic';
import { addDays, toLocalDateFromIso } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { paidSessionPrice } from '@/model/money/balance/contractFinance';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Regulation } from '@/model/records/regulation';
import type { RewardGrant } from '@/model/records/reward';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';
import { getPairBonusSettings, type PairBonusSettings, pairBonusOnContract } from './pairBonusTerms';

/** One client's side of a slot that two agreed to share. */
export interface SharedPairSlot {
  readonly sessionId: string;
  readonly partnerName: string;
  /**
   * Says nothing of the client's own session, whose status is checked where the bonus is earned.
   */
  readonly partnerDone: boolean;
}

/** What one session earned. */
export interface PairBonusItem {
  readonly sessionId: string;
  readonly date: LocalDate;
  readonly partnerName: string;
  /**
   * Rounded for itself. The amount is taken from the price before rounding, so it can differ
   * slightly from the percentage of this number.
   */
  readonly price: Money;
  readonly amount: Money;
  /** The last day on which it can be spent. */
  readonly expiresOn: LocalDate | null;
  /** Roubles not spent yet. */
  readonly left: Money;
}

/**
 * Items that are spent or expired stay in the list. What is left on all of them is `available` and
 * `expired` together.
 */
export interface PairBonusLedger {
  /** The oldest first. */
  readonly items: readonly PairBonusItem[];
  readonly available: Money;
  /**
   * Null when nothing can be spent, and also when the bonus has no time limit.
   */
  readonly nextExpiry: LocalDate | null;
  readonly expired: Money;
}

interface PairBonusBooks {
  readonly slots: readonly SharedPairSlot[];
  readonly sessions: readonly Session[];
  readonly contracts: readonly Contract[];
  readonly grants: readonly RewardGrant[];
}

/** Null while the bonus is off. */
export function coachPairBonus(
  state: Pick<AppState, 'regulation' | 'bookingRequests' | 'sessions' | 'clients' | 'activeContracts' | 'rewardGrants'>,
  clientId: string,
  today: LocalDate,
): (PairBonusLedger & { readonly capPercent: number }) | null {
  const settings = getPairBonusSettings(state.regulation);
  if (!settings) return null;
  const { sessions, activeContracts: contracts, rewardGrants: grants } = state;
  // These are the slots of all clients. The ledger finds one client's by the ids of his sessions.
  const slots = sharedPairSlots(state.bookingRequests, sessions, state.clients);
  const ledger = pairBonusLedger(clientId, { slots, sessions, contracts, grants }, settings, today);
  return { ...ledger, capPercent: settings.capPercent };
}

interface ClientBonusData extends Pick<PairBonusBooks, 'sessions' | 'contracts'> {
  readonly client: Pick<Client, 'id'> | null;
  readonly regulation: Regulation;
  readonly rewards: { readonly grants: readonly RewardGrant[]; readonly shared: readonly SharedPairSlot[] };
}

/** The same from the client's own data, whose slots come ready from the server. */
export function clientPairBonus(
  { client, regulation, rewards, sessions, contracts }: ClientBonusData,
  today: LocalDate,
): (PairBonusLedger & { readonly settings: PairBonusSettings }) | null {
  const settings = getPairBonusSettings(regulation);
  if (!settings || !client) return null;
  const books = { slots: rewards.shared, grants: rewards.grants, sessions, contracts };
  return { ...pairBonusLedger(client.id, books, settings, today), settings };
}

function pairBonusLedger(
  clientId: string,
  books: PairBonusBooks,
  settings: PairBonusSettings | null,
  today: LocalDate,
): PairBonusLedger {
  // Each spend works on what the one before it has left, so the earliest must come first. With
  // items of 5 January and 1 March and equal spends on 1 February and 1 April, the reverse order
  // would let the April spend take the January item; the February one would then find nothing, and
  // the March item would look unspent.
  const items = spendsOf(clientId, books.grants).reduce(
    afterSpend,
    settings ? earnedItems(clientId, books, settings) : [],
  );
  const unspent = items.filter((item) => item.left > 0);
  const usable = usablePairBonusItems({ items }, today);
  const available = sumOf(usable, (item) => item.left);
  return {
    items,
    available,
    // All items live equally long, so the oldest expires first.
    nextExpiry: usable[0]?.expiresOn ?? null,
    expired: sumOf(unspent, (item) => item.left) - available,
  };
}

/** Neither spent nor expired. */
export function usablePairBonusItems(
  { items }: Pick<PairBonusLedger, 'items'>,
  today: LocalDate,
): readonly PairBonusItem[] {
  return items.filter((item) => item.left > 0 && !isPairBonusExpired(item, today));
}

/**
 * The comparison is strict, so the last day itself still counts. Dates are compared as text, which
 * works because year, month and day stand in this order.
 */
function isPairBonusExpired({ expiresOn }: PairBonusItem, date: LocalDate): boolean {
  return expiresOn !== null && expiresOn < date;
}

/** Two for each confirmed joint booking, one for either client, unless a session was moved away or given away since. */
export const sharedPairSlots = memoized(
  (requests: readonly BookingRequest[], sessions: readonly Session[], clients: readonly Client[]) =>
    requests.flatMap(({ clientId, status, sessionId, sharedWithSessionId }): SharedPairSlot[] => {
      if (status !== 'confirmed' || !sessionId || !sharedWithSessionId) return [];
      const guest = byId(sessions).get(sessionId);
      const host = byId(sessions).get(sharedWithSessionId);
      // The first check fails both when the guest's session is gone and when it now belongs to
      // another client. A host session of the same client is no pair, and a session moved to
      // another time breaks the slot for both sides.
      if (guest?.clientId !== clientId || !host || host.clientId === clientId || !isSameTime(guest, host)) return [];
      return [slotOf(guest, host, clients), slotOf(host, guest, clients)];
    }),
);

/** Where the client's device keeps the session of the last bonus that he has been shown. */
export function pairBonusSeenKey(clientId: string): string {
  return `kestrova:pair-bonus-seen:${clientId}`;
}

function partnerFirstName(name: string | undefined): string {
  // Stands in when the partner is not among the clients or no first name can be had from his name.
  return firstNameOf(name) || 'клиент';
}

function slotOf(own: Session, partner: Session, clients: readonly Client[]): SharedPairSlot {
  const partnerName = partnerFirstName(byId(clients).get(partner.clientId)?.name);
  return { sessionId: own.id, partnerName, partnerDone: partner.status === 'done' };
}

/** By session: one that was shared through two requests still earns once. */
const slotsWithPartnerDone = memoized(
  (slots: readonly SharedPairSlot[]) =>
    new Map(slots.filter((slot) => slot.partnerDone).map((slot) => [slot.sessionId, slot])),
);

/**
 * Both sides must have been held: the map has only slots whose partner came, and the loop checks
 * the client's own session.
 */
function earnedItems(clientId: string, books: PairBonusBooks, settings: PairBonusSettings): PairBonusItem[] {
  const slots = slotsWithPartnerDone(books.slots);
  const items: PairBonusItem[] = [];
  for (const session of sessionsOfClient(books.sessions, clientId)) {
    const slot = slots.get(session.id);
    const contract = slot && findContract(books.contracts, session.contractId);
    // This also drops a session without a known package, and one charged to a payer's package,
    // since that belongs to another client.
    if (!slot || session.status !== 'done' || contract?.clientId !== clientId) continue;
    const units = sessionUnits(session);
    const amount = pairBonusOnContract(contract, units, settings);
    // Pair packages, excluded ones and free ones come out at 0 and get no item.
    if (amount <= 0) continue;
    items.push({
      sessionId: session.id,
      date: session.date,
      partnerName: slot.partnerName,
      price: Math.round(paidSessionPrice(contract) * units),
      amount,
      expiresOn: settings.days > 0 ? addDays(session.date, settings.days) : null,
      left: amount,
    });
  }
  // `afterSpend` takes from the front, so this order decides which item is used up first. The
  // session id settles equal dates, to make the result the same whatever order the sessions come
  // in.
  return items.sort((a, b) => compareText(a.date, b.date) || compareText(a.sessionId, b.sessionId));
}

interface Spend {
  readonly date: LocalDate;
  readonly amount: Money;
}

/**
 * The day on which the bonus was applied to a package decides which items it could use; the day of
 * the grant serves only when there is none.
 */
function spendsOf(clientId: string, grants: readonly RewardGrant[]): readonly Spend[] {
  return grants
    .filter((grant) => grant.clientId === clientId && grant.kind === 'pair')
    .map(({ appliedAt, grantedAt, amount = 0 }) => ({ date: toLocalDateFromIso(appliedAt ?? grantedAt), amount }))
    .sort((a, b) => compareText(a.date, b.date));
}

/** A spend takes from the oldest items that could be used on its day. */
function afterSpend(items: readonly PairBonusItem[], spend: Spend): PairBonusItem[] {
  // What still has to be taken. If the usable items run out, the remainder is dropped and no item
  // goes below 0: a spend of 700 on items of 625 and 625 leaves 0 and 550.
  let rest = spend.amount;
  return items.map((item) => {
    const taken = Math.min(rest, item.left);
    // An item earned after the spend or expired before it is passed over whole, and `rest` goes on
    // to the next one.
    if (taken <= 0 || item.date > spend.date || isPairBonusExpired(item, spend.date)) return item;
    rest -= taken;
    return { ...item, left: item.left - taken };
  });
}
