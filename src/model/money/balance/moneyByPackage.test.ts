/*
 * Checks how one client's money is shared out among his packages, from two sides: what each still
 * holds as received money, and what is still unpaid of its price. Both are read from the same
 * books in each case, so a change to the sharing must keep the two in step. The cases vary where a
 * payment was booked, when a package was sold, and whether programs or sessions beyond a package
 * also draw on the money.
 */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aContract, anEvent, aPayment, aProgramPurchase, aState } from '@/model/testing/samples';
import { unusedMoneyOf } from './moneyByPackage';
import { unpaidPriceOf } from './unpaidPrice';

/**
 * Seven of ten sessions are used, so 14000 of the 20000 is earned and 6000 is the most it can hold
 * for the rest.
 */
const first = aContract({ id: 'A', sessionsLeft: 3 });
const second = aContract({ id: 'B', priceSnapshot: 22_000 });
const soldLater = { ...second, createdAt: '2026-03-02T09:00:00.000Z' };
const paid = (amount: number, contractId: string | null = null) => aPayment({ contractId, amount });
const usedUp = { ...first, sessionsLeft: 0 };
/**
 * Twelve sessions on a package of ten: two beyond it at 2000, so 4000 is charged on top of the
 * price.
 */
const beyond = Array.from({ length: 12 }, (_, at) => anEvent({ contractId: 'A', sessionId: `se${at}` }));

// The first list is the unused money, the second the unpaid price. With 42000 paid against 20000,
// 22000 and 4000 for sessions beyond, the account stands at -4000, so the second package holds
// 18000 although its price counts as paid. With 24000 paid before it was sold, the older charges
// take it all and its 22000 is owed in full.
test.each<[string, Partial<AppState>, number[], number[]]>([
  [
    'money paid ahead on the first has bought the second',
    { activeContracts: [first, second], payments: [paid(42_000, 'A')] },
    [6000, 22_000],
    [0, 0],
  ],
  [
    'a new block that is not paid takes nothing from the first',
    { activeContracts: [first, second], payments: [paid(20_000, 'A')] },
    [6000, 0],
    [0, 22_000],
  ],
  [
    'what bought a program is not there for a block, even if it was booked on it',
    { activeContracts: [soldLater], payments: [paid(3000, 'B')], programPurchases: [aProgramPurchase()] },
    [0],
    [22_000],
  ],
  [
    'a program whose money is gone is owed itself, and no block that was paid',
    { activeContracts: [first], payments: [paid(20_000, 'A')], programPurchases: [aProgramPurchase()] },
    [3000],
    [0],
  ],
  [
    'the same of a block that was sold and paid after it',
    {
      activeContracts: [soldLater],
      payments: [{ ...paid(22_000, 'B'), createdAt: soldLater.createdAt }],
      programPurchases: [aProgramPurchase()],
    },
    [19_000],
    [0],
  ],
  [
    'sessions beyond a package are told there, and on no price',
    { activeContracts: [usedUp, second], payments: [paid(42_000)], contractEvents: beyond },
    [0, 18_000],
    [0, 0],
  ],
  [
    'once these are paid, a block that was sold later is owed in full',
    { activeContracts: [usedUp, soldLater], payments: [paid(24_000)], contractEvents: beyond },
    [0, 0],
    [0, 22_000],
  ],
  [
    'and what is paid since is paid on it',
    {
      activeContracts: [usedUp, soldLater],
      payments: [paid(24_000), { ...paid(5000), createdAt: '2026-03-03T09:00:00.000Z' }],
      contractEvents: beyond,
    },
    [0, 5000],
    [0, 17_000],
  ],
  [
    'one whose price was entered before it was sold is paid, and the sessions beyond another are owed',
    {
      activeContracts: [usedUp, soldLater],
      payments: [paid(20_000), { ...paid(22_000), createdAt: soldLater.createdAt }],
      contractEvents: beyond,
    },
    [0, 18_000],
    [0, 0],
  ],
  [
    'one that was bought with money paid ahead stays paid when sessions beyond another follow',
    {
      activeContracts: [usedUp, soldLater],
      payments: [paid(42_000)],
      contractEvents: beyond.map((it) => ({ ...it, createdAt: '2026-03-03T09:00:00.000Z' })),
    },
    [0, 18_000],
    [0, 0],
  ],
])('%s', (_, fields, unused, unpaid) => {
  const books = aState(fields);
  // Results come in the order of `activeContracts`, which is also the order of the expected lists.
  expect(books.activeContracts.map((it) => unusedMoneyOf(it, books).received)).toEqual(unused);
  expect(books.activeContracts.map((it) => unpaidPriceOf(it, books))).toEqual(unpaid);
});
