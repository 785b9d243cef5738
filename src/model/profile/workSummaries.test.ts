/*
 * Checks the line about working hours and the three figures of the coach's profile.
 */
import { expect, it } from 'vitest';
import { aClient, aPayment, aSession, aState, aWorkingRule } from '@/model/testing/samples';
import { coachProfileStats, workingHoursSummary } from './workSummaries';

// Sunday is 0 in the rules but comes last in the text. In the fourth case Monday has two rules, so
// the three of 12 hours are added up to 36.
it.each([
  [[1, 2, 3, 4, 5], 'Пн–Пт · 09:00–21:00'],
  [[4, 2, 1], 'Пн, Вт, Чт · 09:00–21:00'],
  [[0, 1, 5, 6], 'Пн, Пт–Вс · 09:00–21:00'],
  [[1, 1, 2], 'Пн, Вт · 36 ч в неделю'],
  [[], null],
])('working days %j', (weekdays, text) => {
  expect(workingHoursSummary(weekdays.map((weekday) => aWorkingRule({ weekday })))).toBe(text);
});

// The finished client is left out, while the paused one counts.
it('a pair is one workout, a refund lowers the sum, and tomorrow is not counted', () => {
  const state = aState({
    clients: [aClient(), aClient({ status: 'paused' }), aClient({ status: 'finished' })],
    sessions: [aSession({ status: 'done' }), aSession({ status: 'done', clientId: 'c2' }), aSession({ time: '12:00' })],
    payments: [aPayment(), aPayment({ kind: 'refund', amount: 500 }), aPayment({ paidAt: '2026-03-06' })],
  });
  expect(coachProfileStats(state, '2026-03-05')).toEqual({ done: 1, clients: 2, received: 19500 });
});
