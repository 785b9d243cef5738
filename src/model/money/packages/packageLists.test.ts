/*
 * Pins how a client's packages are ordered, which one speaks for him, and what the balance and
 * finance labels say about them. The fixtures run through the list functions first and then
 * through the labels and the shared views, which must name the same used-up package as the lists
 * do. Expected labels are compared as whole Russian strings, so a change of wording or of the
 * decimal comma breaks them too. Where a case depends on the day, it gets a fixed one, so results
 * don't move with the clock.
 */
import { expect, test } from 'vitest';
import { clientSessionsLeft, sharedPackagesView } from '@/model/money/sharing/sharedPackages';
import type { Contract } from '@/model/records/contract';
import { aClient, aContract, aSession } from '@/model/testing/samples';
import { clientFinishedPackages, clientOpenPackages, currentPackage } from './packageLists';
import { financePackageLabel } from './packageTexts';
import { clientBalanceLabel } from './sessionsLeft';

const TODAY = '2026-03-10';
const at = (hour: number) => `2026-03-01T${hour}:00:00.000Z`;

test('open packages stand by status and then newest first, finished ones by their end', () => {
  // The array is deliberately out of order, so a missing sort shows.
  const contracts = [
    aContract({ id: 'pending', status: 'pending', createdAt: at(15) }),
    aContract({ id: 'paused', status: 'paused', createdAt: at(14) }),
    aContract({ id: 'older', createdAt: at(10) }),
    aContract({ id: 'newer', createdAt: at(11) }),
    aContract({ id: 'completed', status: 'completed', createdAt: at(12), completedAt: at(13) }),
    aContract({ id: 'cancelled', status: 'cancelled', cancelledAt: at(16) }),
  ];
  // Status outranks age: `pending` was created last, at 15, and still closes the list. Creation
  // time decides only between the two active ones, 11 before 10.
  expect(clientOpenPackages('c1', contracts, TODAY).map((view) => view.contract.id)).toEqual([
    'newer',
    'older',
    'paused',
    'pending',
  ]);
  // The end date counts here: the cancellation at 16 precedes the completion at 13.
  expect(clientFinishedPackages('c1', contracts).map((view) => view.contract.id)).toEqual(['cancelled', 'completed']);
});

test('the current package is active before paused, and with sessions before used up', () => {
  const contracts = [aContract({ id: 'paused', status: 'paused' }), aContract({ id: 'spent', sessionsLeft: 0 })];
  // `usedUpLast` puts `paused` ahead of `spent`, but the sort by status that follows turns them
  // round. With no active package that has sessions, the first in line is taken.
  expect(currentPackage('c1', contracts, TODAY)).toMatchObject({ contract: { id: 'spent' }, isExhausted: true });
  // Two active packages with sessions tie in both sorts, which are stable, so the one that stood
  // first wins.
  expect(currentPackage('c1', [...contracts, aContract(), aContract({ id: 'ac2' })], TODAY)?.contract.id).toBe('ac1');
});

test('of the used-up packages the newest speaks, and no single session sold beside it', () => {
  // `trial` is the newest by `createdAt`, yet a total of one session sets it back 90 days, behind
  // both others. The spread of `it` comes last so that its own `sessionsTotal` overrides the
  // sample's.
  const used = [
    { id: 'first', createdAt: at(10) },
    { id: 'trial', createdAt: at(13), sessionsTotal: 1 },
    { id: 'last', createdAt: at(12) },
  ].map((it) => aContract({ sessionsLeft: 0, activatedAt: it.createdAt, variantName: it.id, ...it }));
  const shared = used.map((it) => ({ ...it, contractId: it.id }));
  expect(clientOpenPackages('c1', used, TODAY).map(({ variantName }) => variantName)).toEqual([
    'last',
    'first',
    'trial',
  ]);
  expect(clientSessionsLeft(aClient(), used, []).packages).toMatchObject([{ id: 'last' }]);
  expect(clientSessionsLeft(aClient(), [], shared).packages).toMatchObject([{ id: 'last' }]);
  expect(sharedPackagesView(shared)[0]).toMatchObject({ variantName: 'last' });
  // Nothing has sessions left, so `packagesToCount` keeps just the first of the sorted list: 10 -
  // 0 = 10 used.
  expect(financePackageLabel(aClient(), used)).toBe('last · проведено 10 из 10');
  // One session left beats every used-up package, whatever its age: 10 - 1 = 9 used.
  const another = aContract({ id: 'now', variantName: 'now', sessionsLeft: 1, createdAt: at(9) });
  expect(financePackageLabel(aClient(), [...used, another])).toBe('now · проведено 9 из 10');
  // The 90 days are a handicap and no ban: 1 September less 90 days is 3 June, still after the
  // packages of March.
  const later = { ...another, sessionsLeft: 0, sessionsTotal: 1, createdAt: '2026-09-01T10:00:00.000Z' };
  expect(financePackageLabel(aClient(), [...used, later])).toBe('now · проведено 1 из 1');
  // Two sessions escape the handicap, but a price of 0 is compared before the dates and puts the
  // gift behind what was sold.
  const gift = { ...later, sessionsTotal: 2, priceSnapshot: 0 };
  expect(financePackageLabel(aClient(), [...used, gift])).toBe('last · проведено 10 из 10');
});

// Columns after the fields: end date, days left, expiring. The limit of 7 days is inclusive, so
// the 17th expires soon and the 18th, 8 days off, doesn't. A date already past still counts while
// the package runs, but a pending one isn't running. With `expiryDays` alone the end is worked out
// for an active package only, and `daysLeft` stays null because it reads nothing but `expiryDate`.
test.each<[Partial<Contract>, string | null, number | null, boolean]>([
  [{ expiryDate: '2026-03-18' }, '2026-03-18', 8, false],
  [{ expiryDate: '2026-03-17' }, '2026-03-17', 7, true],
  [{ expiryDate: '2026-03-10', status: 'paused' }, '2026-03-10', 0, true],
  [{ expiryDate: '2026-03-09' }, '2026-03-09', -1, true],
  [{ expiryDate: '2026-03-10', status: 'pending' }, '2026-03-10', 0, false],
  [{ expiryDays: 30 }, '2026-03-31', null, false],
  [{ expiryDays: 30, status: 'paused' }, null, null, false],
])('the end of %j', (fields, endDate, daysLeft, expiring) => {
  expect(currentPackage('c1', [aContract(fields)], TODAY)).toMatchObject({ endDate, daysLeft, expiring });
});

const online = { sessionTypeSnapshot: 'online' } as const;
/**
 * Counts as a remainder only because the sample has no `serviceVariantId` either.
 */
const remainder = { sessionTypeSnapshot: 'other' } as const;
// The card balance matters only in the first row; one package, even used up, replaces it. An empty
// online package is dropped before kinds are compared, so it doesn't spoil the 4. In the row with
// three packages the remainder stands first, yet the kinds are measured against the first typed
// one; measured against the remainder, which goes with every type, the online package would slip
// through.
test.each<[(Partial<Contract> | number)[], number, string]>([
  [[], 3, '3'],
  [[8.5], -2, '8,5'],
  [[0], 3, '0'],
  [[0, 0], 3, '0'],
  [[0, 4], 0, '4'],
  [[4, { ...online, sessionsLeft: 0 }], 0, '4'],
  [[4, 9], 0, '13'],
  [[{ ...remainder, sessionsLeft: 1 }, 4], 0, '5'],
  [[4, online], 0, 'Несколько пакетов'],
  [[remainder, 4, online], 0, 'Несколько пакетов'],
  [[4, { pairClientId: 'c2' }], 0, 'Несколько пакетов'],
])('packages with %j left and a card balance of %d read «%s»', (packages, sessionsLeft, value) => {
  const contracts = packages.map((it) => aContract(typeof it === 'number' ? { sessionsLeft: it } : it));
  expect(clientBalanceLabel(aClient({ sessionsLeft }), contracts, [])).toEqual({
    label: 'Осталось занятий',
    value,
    unpaid: false,
  });
});

test('a negative card balance is a debt only for one who never trained on a package', () => {
  const client = aClient({ sessionsLeft: -2 });
  expect(clientBalanceLabel(client, [], [])).toEqual({ label: 'Не оплачено', value: '2 тренировки', unpaid: true });
  // The contract list is empty: a `contractId` on a session is enough to show that a package pays.
  // The value is 0 since the negative balance is cut off.
  expect(clientBalanceLabel(client, [], [aSession({ contractId: 'payers' })]).value).toBe('0');
  // Being the partner in somebody else's package clears the debt as well, though its sessions
  // aren't added to this label.
  expect(clientBalanceLabel(client, [aContract({ clientId: 'c2', pairClientId: 'c1' })], []).value).toBe('0');
});

test("the client's own package comes before a shared one, an active shared one before a paused", () => {
  // The paused one stands first, so taking the first shared package would fail the check for 4.
  const shared = [aContract({ status: 'paused' }), aContract({ sessionsLeft: 4 })].map((it) => ({
    ...it,
    contractId: it.id,
  }));
  expect(clientSessionsLeft(aClient(), [], shared)).toMatchObject({ value: 4, fromPairPackage: true });
  expect(clientSessionsLeft(aClient(), [aContract({ sessionsLeft: 3 })], shared)).toMatchObject({
    value: 3,
    fromPairPackage: false,
  });
});
