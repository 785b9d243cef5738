/*
 * Checks the money screens against one small practice whose figures can be added up by hand: the
 * overview of debts and prepayments, the running totals of the month and the breakdown of a day.
 * Tests of pairs and of booked sessions build a practice of their own, where the expected sum
 * depends on a single rule.
 */
import { expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aPractice, held, plain } from '@/model/testing/practice';
import { aClient, aContract, anEvent, aPayment } from '@/model/testing/samples';
import { dayBreakdown, monthIncomeSeries } from './dailyIncome';
import { computeFinanceOverview } from './financeOverview';

/**
 * The third day of the month, so the series up to today have three entries and the fixtures can
 * lie before, on and after it.
 */
const TODAY = '2026-03-03';

/**
 * Each client stands for one case. The first owes: 10,000 for 3 sessions, with 5000 paid and 1000
 * returned. Others have paid ahead, share a payer, had their package cancelled or are archived.
 */
const STATE = aPractice({
  clients: [
    aClient(),
    aClient({ id: 'ahead' }),
    aClient({ id: 'even' }),
    aClient({ id: 'calledOff', status: 'paused' }),
    aClient({ id: 'gone', status: 'archived' }),
    aClient({ id: 'son', payerClientId: 'even' }),
  ],
  activeContracts: [
    aContract({ sessionsTotal: 3, sessionsLeft: 1, priceSnapshot: 10_000 }),
    aContract({ id: 'ac2', clientId: 'even', status: 'paused' }),
    aContract({ id: 'ac3', clientId: 'calledOff', status: 'cancelled' }),
    aContract({ id: 'ac4', clientId: 'gone' }),
  ],
  sessions: [
    held('2026-03-01', { contractId: 'ac1' }),
    held('2026-03-02', { contractId: 'ac1', status: 'cancelled' }),
    held('2026-03-02', { clientId: 'ahead' }),
    held('2026-03-02 12:00', { contractId: 'ac2', clientId: 'even', status: 'planned' }),
    held(TODAY, { contractId: 'ac1', status: 'planned' }),
  ],
  payments: [
    aPayment({ amount: 5000 }),
    aPayment({ amount: 1000, kind: 'refund', paidAt: '2026-03-02' }),
    aPayment({ clientId: 'ahead', amount: 300, paidAt: '2026-02-01' }),
    aPayment({ clientId: 'even', kind: 'forgiven', paidAt: '2026-03-02' }),
    aPayment({ clientId: 'gone', amount: 700 }),
    aPayment({ amount: 50, status: 'pending', paidAt: '2026-01-01' }),
  ],
});

it('sorts the present clients by their money, and counts what anyone paid', () => {
  const overview = computeFinanceOverview(STATE, TODAY);
  // Received is 5000 - 1000 + 700 = 4700: the archived client's money counts, February's 300 does
  // not. The refund lowers the sum but is not one of the 2 payments. The debt is 10,000 - 4000 =
  // 6000, and the prepaid 300 leaves out the archived client.
  expect(overview).toMatchObject({
    monthReceived: 4700,
    monthPaymentsCount: 2,
    pendingSum: 50,
    totalDebt: 6000,
    totalPrepaid: 300,
  });
  const groups = [overview.debtors, overview.prepaid, overview.settled, overview.noPackage];
  // The son has no package of his own and is shown with the 10 sessions of his payer. A cancelled
  // package counts as none, and the archived client is in no group.
  expect(groups.map((rows) => rows.map((row) => [row.client.id, row.packageLabel, plain(row.paidLabel)]))).toEqual([
    [['c1', '10 занятий · проведено 2 из 3', 'Оплачено 4 000 из 10 000 ₽']],
    [['ahead', 'Пакета нет', undefined]],
    [
      ['even', 'На паузе · 10 занятий · проведено 0 из 10', undefined],
      ['son', 'Осталось занятий: 10 · платит Анна', undefined],
    ],
    [['calledOff', 'На паузе · пакета нет', undefined]],
  ]);
});

it('carries the kopecks of a session from day to day, and plans only what is still ahead', () => {
  const { earned, received, plan } = monthIncomeSeries(STATE, TODAY);
  // A session is worth 3333.33, so two make 6667 and the third, booked for today, completes
  // 10,000. The session booked for the 2nd is already past and adds nothing to the plan. Received
  // falls from 5700 to 4700 with the refund.
  expect([earned, received, plan.at(-1)]).toEqual([[3333, 6667, 6667], [5700, 4700, 4700], 10_000]);
});

// A session costs 10,000 / 10 = 1000. An absent contractId lets the package be found for the
// client, while an explicit null means that the session is not to be charged.
it.each<[string, Partial<Session>[], Partial<Contract>, number]>([
  ['that names no package', [{}], {}, 1000],
  ['of a pair, once', [{ contractId: 'ac1' }, { clientId: 'c2', contractId: 'ac1' }], { pairClientId: 'c2' }, 1000],
  ['of a pair that names no package', [{}, { clientId: 'c2' }], { pairClientId: 'c2' }, 1000],
  ['of a pair whose hour is charged', [{ status: 'done' }, { clientId: 'c2' }], { pairClientId: 'c2' }, 0],
  ['that is never charged', [{ contractId: null }], {}, 0],
])('plans the money of a session %s', (_, sessions, fields, expected) => {
  const state = aPractice({
    clients: [aClient(), aClient({ id: 'c2' })],
    activeContracts: [aContract({ priceSnapshot: 10_000, ...fields })],
    sessions: sessions.map((it) => held(TODAY, { status: 'planned', ...(it.status && { contractId: 'ac1' }), ...it })),
  });
  const { earned, plan } = monthIncomeSeries(state, TODAY);
  // Taking away what is earned leaves the booked money. In the row with a charged hour the 1000 is
  // in both sums, so the difference is 0.
  expect((plan.at(-1) ?? 0) - (earned.at(-1) ?? 0)).toBe(expected);
});

it("lists a charged cancellation and a refund among a day's money, but no forgiven debt", () => {
  // The cancelled session was charged, hence 0 workouts with 3333 earned; the other client trained
  // without a package. The client whose session is still planned is missing from both lists,
  // though his debt was forgiven that day.
  expect(dayBreakdown(STATE, '2026-03-02')).toEqual({
    clients: [
      { clientId: 'c1', workouts: 0, earned: 3333, charge: 'own' },
      { clientId: 'ahead', workouts: 1, earned: 0, charge: 'none' },
    ],
    payments: [{ clientId: 'c1', amount: -1000 }],
  });
});

it('names a client whose payment of the day went back, and none whose debt was forgiven', () => {
  const payments = [
    aPayment({ paidAt: TODAY }),
    aPayment({ id: 'back', kind: 'refund', paidAt: TODAY }),
    aPayment({ clientId: 'ahead', kind: 'forgiven', paidAt: TODAY }),
  ];
  // Payment and refund are equal and come to 0, yet the client must stay in the list, because
  // money did move.
  expect(dayBreakdown({ ...STATE, payments }, TODAY).payments).toEqual([{ clientId: 'c1', amount: 0 }]);
});

it('knows that an hour of a pair is charged once for both', () => {
  // Both halves were held on the same package, but the log has a charge for the first client's
  // session alone.
  const state = aPractice({
    activeContracts: [aContract({ pairClientId: 'c2', sessionTypeSnapshot: 'pair' })],
    sessions: ['c1', 'c2'].map((clientId) => held(TODAY, { clientId, contractId: 'ac1' })),
    contractEvents: [anEvent({ sessionId: `${TODAY} c1` })],
  });
  expect(dayBreakdown(state, TODAY).clients.map(({ charge }) => charge)).toEqual(['own', 'partner']);
});
