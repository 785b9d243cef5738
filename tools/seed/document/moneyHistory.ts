/*
 * Replays the past of each household against its own package books and merges the results into one
 * history. Persons and sessions are grouped by package owner; live then walks the slots, finds or
 * buys a package for each, and marks the sessions, which charges them. The step to today closes
 * the story by the owner's kind. The order of calls matters throughout: the books' clock moves
 * forward only, and random draws follow the path taken.
 */
import { addDays, daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { contractOverage } from '@/model/money/balance/contractFinance';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { inTurn } from './chance';
import { PackageBooks } from './packageBooks';
import type { Person } from './people';
import type { Scene } from './scene';

type MoneyHistory = Pick<AppState, 'clients' | 'sessions' | 'activeContracts' | 'contractEvents' | 'payments'>;

/** A package's owner with those who train on his packages. */
interface Household {
  readonly scene: Scene;
  readonly owner: Person;
  readonly partnerId: string | undefined;
  readonly books: PackageBooks;
}

/** A longer gap between two sessions is a holiday, for which the package is paused. */
const HOLIDAY_DAYS = 15;

/** Lives through the sessions in the order of time: issues packages, takes payments, charges and corrects. */
export function moneyHistory(
  scene: Scene,
  persons: readonly Person[],
  sessions: readonly Session[],
  offer: AppState,
): MoneyHistory {
  const ownerIds = new Map(persons.map(({ card, ownerId }) => [card.id, ownerId]));
  const sessionsByOwner = groupBy(sessions, ({ clientId }) => ownerIds.get(clientId));
  const settled: Session[] = [];

  const states = Array.from(
    groupBy(persons, ({ ownerId }) => ownerId),
    ([ownerId, members]) => {
      // The books of a household start from the common offer with its own members as the only
      // clients. Households share nothing but the random source, so their order still affects the
      // draws.
      const books = new PackageBooks({ ...offer, clients: members.map(({ card }) => card) }, ownerId, scene.chance);
      const partnerId = members.find(({ kind }) => kind === 'partner')?.card.id;
      // The first member of a group is taken as the owner, so persons must list an owner before
      // his partner.
      settled.push(...live({ scene, owner: inTurn(members, 0), partnerId, books }, sessionsByOwner.get(ownerId) ?? []));
      return books.state;
    },
  );

  // Each household's log is in order already, but households lived one after another, so the
  // joined list is sorted again. Equal times keep the order of the households.
  const inOrderOfTime = <T extends { readonly createdAt: string }>(slice: (state: AppState) => readonly T[]) =>
    states.flatMap(slice).sort((a, b) => compareText(a.createdAt, b.createdAt));
  // The input order of the sessions is kept. One that no household settled, such as a solo
  // session, passes through unchanged.
  return {
    clients: states.flatMap((state) => state.clients),
    sessions: sessions.map((session) => byId(settled).get(session.id) ?? session),
    activeContracts: inOrderOfTime((state) => state.activeContracts),
    contractEvents: inOrderOfTime((state) => state.contractEvents),
    payments: inOrderOfTime((state) => state.payments),
  };
}

function live(household: Household, sessions: readonly Session[]): Session[] {
  const { books } = household;
  const past = sessions.filter(({ status }) => status !== 'planned' && status !== 'solo');
  const settled: Session[] = [];
  let lastDate: string | undefined;

  // Sessions with the same date and time form one slot, so the two sessions of a pair are handled
  // together. The slots are walked as they come, which needs the input in order of time.
  for (const slot of groupBy(past, ({ date, time }) => date + time).values()) {
    const { date, time } = inTurn(slot, 0);
    // With a last session on 1 March and the next on the 16th the gap is 15 days: the package is
    // paused on 2 March at 10:00 and resumed on the 16th. Before the first session, or with no
    // running package, nothing is paused.
    const away = lastDate && daysBetween(lastDate, date) >= HOLIDAY_DAYS ? books.current : undefined;
    if (away && lastDate) {
      books.goTo(addDays(lastDate, 1), '10:00');
      books.step('pause', away);
    }
    books.goTo(date, time);
    // Resumes before usablePackage runs, so that its checks of expiry and sessions left see the
    // package after the break.
    if (away) books.step('resume', away);
    // The package is found or bought before hold opens the slot, so a purchase stands in the log
    // ahead of the charge it covers.
    hold(household, slot, usablePackage(household, date));
    // Collected at once, since the next openSlot replaces the sessions in the books.
    settled.push(...books.state.sessions);
    lastDate = date;
  }
  if (lastDate) arriveAtToday(household, lastDate);

  // The coach's form writes the package into what it books.
  const contract = books.current;
  // With a paused package, or none, the planned sessions stay as they came, without this
  // contractId.
  if (contract?.status !== 'active') return settled;
  const planned = sessions.filter(({ status }) => status === 'planned');
  return [...settled, ...planned.map((session) => ({ ...session, contractId: contract.id }))];
}

function hold({ scene: { chance }, books, partnerId }: Household, slot: readonly Session[], contract: Contract): void {
  // For a pair the package is written in beforehand. A single client's session goes in without it,
  // and the charge finds the package.
  const linked = slot.map((session) => (partnerId ? { ...session, contractId: contract.id } : session));
  books.openSlot(linked.map((session) => ({ ...session, status: 'planned' })));
  // Drawn once for the slot, so that both partners of a pair cancel late or in time together.
  const isLate = chance.happens(0.25);
  for (const session of linked) {
    // Now and then the coach marks a session wrongly and puts it right, which leaves a reversal in the log.
    if (session.status === 'cancelled' && !isLate && chance.happens(0.2)) books.mark({ ...session, status: 'done' });
    if (session.status === 'done' && !partnerId && chance.happens(0.01)) books.mark({ ...session, durationHours: 2 });
    // Read again after a possible wrong mark, because that mark may have linked a package. The
    // true session then overwrites the wrong status or length, and the link is put back last.
    const stored = byId(books.state.sessions).get(session.id);
    books.mark(
      { ...stored, ...session, ...(stored?.contractId && { contractId: stored.contractId }) },
      session.status === 'cancelled' ? isLate : undefined,
    );
  }
}

function usablePackage(household: Household, date: string): Contract {
  const { books, scene } = household;
  const contract = books.current;
  if (!contract) return buyPackage(household);
  // Can be below zero when a long session took more than was left. The overage is settled while
  // this package is still the current one, then it is closed and the next is bought.
  if (contract.sessionsLeft <= 0) {
    settleOverage(household, contract);
    books.complete(contract);
    return buyPackage(household);
  }
  // The expiry day itself still counts as valid.
  if (contract.expiryDate && contract.expiryDate < date) {
    if (scene.chance.happens(0.4)) {
      books.burn(contract, `Срок пакета истёк ${contract.expiryDate}. Занятий сгорело: ${contract.sessionsLeft}.`);
      return buyPackage(household);
    }
    // Reaches 21 days past this session: a package that ran out 6 days ago is extended by 27.
    books.extend(contract, daysBetween(contract.expiryDate, date) + 21);
  }
  // At least two sessions must be used, so a gift can't lift the rest above the total: of 10, at
  // most 8 are left, and 9 after the gift.
  if (contract.sessionsLeft < contract.sessionsTotal - 1 && scene.chance.happens(0.004)) {
    books.correct(contract, 1, 'Подарок');
  }
  return contract;
}

function buyPackage({ books, scene: { chance }, owner, partnerId }: Household): Contract {
  const { services, serviceVariants, activeContracts } = books.state;
  const service = chance.pick(services.filter(({ sessionType }) => sessionType === (partnerId ? 'pair' : 'personal')));
  const variant = chance.pick(serviceVariants.filter((it) => it.serviceId === service.id && it.sessionsCount > 1));

  // A debtor pays half at once, and the rest only when he takes the next package.
  const previous = activeContracts.at(-1);
  // Must come before the issue below, or the last package would be the new one. The second half
  // for his latest package is thus still open, which is the debt.
  if (owner.kind === 'debtor' && previous) books.pay(previous.id, previous.priceSnapshot / 2, 'Вторая половина');
  const contract = books.issue(service, variant, partnerId);
  if (owner.kind === 'debtor') books.pay(contract.id, variant.price / 2, 'Половина, остальное позже');
  else books.pay(contract.id, variant.price);
  return contract;
}

/** A long session can take more than the package had left. */
function settleOverage({ books, scene }: Household, contract: Contract): void {
  // Forgiving is booked as a payment of its own kind, so the overage is settled in the log either
  // way.
  const { money } = contractOverage(contract, books.state.contractEvents);
  if (!money) return;
  if (scene.chance.happens(0.3)) books.pay(contract.id, money, '', 'forgiven');
  else books.pay(contract.id, money, 'Сверх пакета');
}

function arriveAtToday(household: Household, lastDate: string): void {
  const { books, owner, scene } = household;
  const contract = books.current;
  if (!contract) return;
  // The application would close an expired package at the first load, and save.
  if (contract.expiryDate && contract.expiryDate <= scene.today) {
    // Leaves five days from today: a package that ended 3 days ago is extended by 8.
    books.extend(contract, daysBetween(contract.expiryDate, scene.today) + 5);
  }
  if (owner.kind === 'paysAhead') books.pay(null, 10_000, 'Аванс за следующий пакет');
  // usablePackage may buy a new package first, when the old one has no sessions left, so the pause
  // falls on one that can still be used.
  if (owner.kind === 'paused') books.step('pause', usablePackage(household, lastDate));
  if (owner.kind === 'gone') {
    // He took one more package, never began it, and got his money back.
    settleOverage(household, contract);
    books.complete(contract);
    const unused = buyPackage(household);
    books.goTo(addDays(lastDate, 1), '12:00');
    books.step('cancel', unused);
    books.pay(unused.id, unused.priceSnapshot, 'Переезд в другой город', 'refund');
  }
}
