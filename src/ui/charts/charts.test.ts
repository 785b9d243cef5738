/*
 * Checks the arithmetic behind the charts without rendering: bar heights, the month's paths and
 * bands, and the day under a pointer.
 */
import { expect, test } from 'vitest';
import { barHeights } from './chartMath';
import { dayAtShare, monthLines } from './monthLines';

test.each([
  [
    [0, 3, 12],
    [0, 24, 96],
  ],
  [
    [0.1, 12],
    [6, 96],
  ],
  [
    [0, -2],
    [0, 0],
  ],
])('bars of %j are %j high', (values, heights) => {
  expect(barHeights(values, 96, 6)).toEqual(heights);
});

/**
 * The largest value, 120, equals the plot's height, so y is 130 minus the value: 60 earned on day
 * 3 lands at 70.
 */
const month = { day: 3, daysInMonth: 5, earned: [10, 20, 60], received: [30, 30, 30], plan: [10, 20, 50, 80, 120] };

test('the plan goes on from today’s earnings, and each day says who is ahead', () => {
  const lines = monthLines(month);
  expect(lines.plan).toBe('M163 70 L241.5 50 L320 10');
  expect(lines.bands.map((band) => band.state)).toEqual(['ahead', 'owed']);
  expect(monthLines({ ...month, daysInMonth: 3 }).plan).toBeNull();
});

test('the cursor stays between the first day and today', () => {
  expect([-0.2, 0.26, 0.9].map((share) => dayAtShare(share, month))).toEqual([1, 2, 3]);
});
