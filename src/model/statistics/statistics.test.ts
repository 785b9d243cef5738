/*
 * Checks attendance counts and the income sums with fixed dates and amounts. The attendance cases
 * fix which sessions count and how far back they reach; the income cases share one list of
 * payments that mixes ordinary ones with a refund, a forgiven debt and a pending payment.
 */
import { expect, it } from 'vitest';
import { aPayment, aSession } from '@/model/testing/samples';
import { attendanceStats, clientAttendance } from './attendance';
import { monthToDateIncome, sumPaymentsBetween } from './income';

// The solo session counts as done, which makes 4 of 6, or 67 %. The two planned ones are in no
// figure.
it('counts attendance without the planned sessions', () => {
  const statuses = ['done', 'done', 'done', 'solo', 'cancelled', 'no_show', 'planned', 'planned'] as const;
  expect(attendanceStats(statuses.map((status) => ({ status })))).toEqual({
    rate: 67,
    done: 4,
    cancelled: 1,
    noShow: 1,
    total: 6,
  });
  expect(attendanceStats([]).rate).toBe(0);
});

// Counted back from 1 April, 1 February is day 59 and still in, while 31 January is day 60 and
// out.
it('looks back 59 days, not 60, not ahead, and not to a former coach', () => {
  const sessions = [
    aSession({ date: '2026-03-02', status: 'done', fromPastCoach: true }),
    aSession({ date: '2026-01-31', status: 'no_show' }),
    aSession({ date: '2026-02-01', status: 'done' }),
    aSession({ date: '2026-04-02', status: 'cancelled' }),
    aSession({ clientId: 'c2', status: 'cancelled' }),
  ];
  expect(clientAttendance('c1', sessions, '2026-04-01')).toMatchObject({ done: 1, total: 1 });
});

/**
 * The refund is subtracted, and the forgiven and pending entries add nothing: 1 to 30 March gives
 * 6000 - 1000 = 5000.
 */
const payments = [
  aPayment({ paidAt: '2025-12-20', amount: 500 }),
  aPayment({ paidAt: '2026-02-01', amount: 1000.1 }),
  aPayment({ paidAt: '2026-02-28T21:00:00Z', amount: 2999.9, clientId: 'c2' }),
  aPayment({ paidAt: '2026-03-01', amount: 6000 }),
  aPayment({ paidAt: '2026-03-02', amount: 1000, kind: 'refund' }),
  aPayment({ paidAt: '2026-03-02', kind: 'forgiven' }),
  aPayment({ paidAt: '2026-03-02', status: 'pending' }),
  aPayment({ paidAt: '2026-03-31' }),
];

it.each([
  ['2026-02-01', '2026-02-28', undefined, 4000],
  ['2026-02-01', '2026-02-28', 'c1', 1000.1],
  ['2026-03-01', '2026-03-30', undefined, 5000],
])('sums what came in from %s to %s of %s', (first, last, clientId, sum) => {
  expect(sumPaymentsBetween(payments, first, last, clientId)).toBe(sum);
});

// The daily figures are running totals, so the refund brings 6000 down to 5000. The days up to 30
// March are held against the whole of February, 4000, which gives 25 %. With no income in the
// earlier span the change is null.
it.each([
  ['2026-03-02', { currentByDay: [6000, 5000], previousSamePeriod: 1000.1, changePct: 400 }],
  ['2026-03-30', { current: 5000, previousSamePeriod: 4000, changePct: 25 }],
  ['2026-02-10', { current: 1000.1, changePct: null }],
  ['2026-01-20', { current: 0, previousSamePeriod: 500, changePct: -100 }],
])('compares the month up to %s with the one before', (date, income) => {
  expect(monthToDateIncome(payments, date)).toMatchObject(income);
});
