/*
 * Checks overlap against a session without a duration, which counts as one hour. The first ends at
 * 11:30, where touching is no overlap, or past midnight at 00:30.
 */
import { expect, test } from 'vitest';
import { sessionsOverlap } from './sessionsOverlap';

test.each([
  ['10:00', '2026-03-05', '11:00', true],
  ['10:00', '2026-03-05', '11:30', false],
  ['10:00', '2026-03-05', '09:00', false],
  ['23:00', '2026-03-06', '00:15', true],
])('an hour and a half from %s on 5 March and an hour from %s %s', (start, date, time, expected) => {
  expect(sessionsOverlap({ date: '2026-03-05', time: start, durationHours: 1.5 }, { date, time })).toBe(expected);
});
