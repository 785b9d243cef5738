/*
 * Checks how periods are compared with earlier ones, and how the scale of a bar chart and the
 * place of its average are chosen. The dates sit on the edges where calendar arithmetic goes
 * astray: short months, leap days and the turn of a year.
 */
import { expect, it } from 'vitest';
import { averageLabelPlace, barScale, niceCeiling } from './barScale';
import { comparisonRange, customComparisonRanges, customRangePresets, periodRangeOf, shiftPeriod } from './periods';

// 31 March has no equal in February, so the end stops at the 28th. The week goes back 52 weeks,
// from Wednesday to Wednesday.
it.each([
  ['week', '2026-03-04', 'prev', '2026-02-23', '2026-02-25'],
  ['week', '2026-03-04', 'year', '2025-03-03', '2025-03-05'],
  ['month', '2026-03-31', 'prev', '2026-02-01', '2026-02-28'],
  ['month', '2026-01-15', 'prev', '2025-12-01', '2025-12-15'],
  ['month', '2028-02-29', 'year', '2027-02-01', '2027-02-28'],
  ['year', '2026-03-31', 'prev', '2025-01-01', '2025-03-31'],
] as const)('a running %s on %s is compared (%s) with %s to %s', (kind, today, mode, start, end) => {
  expect(comparisonRange(periodRangeOf(kind, today), today, mode)).toEqual({ start, end });
});

it('compares a past period with the whole one before it', () => {
  const february = shiftPeriod(periodRangeOf('month', '2026-03-31'), -1);
  expect(comparisonRange(february, '2026-03-31', 'prev')).toEqual({ start: '2026-01-01', end: '2026-01-31' });
});

it('finds the ranges to hold a free range against, and its presets', () => {
  // Ten days are held against the ten just before them. 29 February becomes the 28th in 2027.
  expect(customComparisonRanges('2028-02-20', '2028-02-29')).toEqual({
    prev: { start: '2028-02-10', end: '2028-02-19' },
    year: { start: '2027-02-20', end: '2027-02-28' },
  });
  // Three months before 31 May is 28 February, and the preset starts the day after. Without
  // activity «Всё время» is today alone.
  expect(customRangePresets('2026-05-31', null).map(({ from }) => from)).toEqual([
    '2026-05-01',
    '2026-05-02',
    '2026-03-01',
    '2026-01-01',
    '2026-05-31',
  ]);
});

it('rounds an axis up to a round number', () => {
  expect([0, 1, 7, 12, 13, 26, 95, 101, 130_000].map(niceCeiling)).toEqual([1, 1, 8, 12, 15, 30, 100, 120, 150_000]);
});

// 2300 below zero rounds to 2500. Where negatives are not allowed, they do not stretch the axis.
it.each([
  [[0, 0], false, [1, 0.5, 0]],
  [[0, 0], true, [1, 0]],
  [[-2300, 4000], true, [4000, 0, -2500]],
  [[-2300, 4000], false, [4000, 2000, 0]],
  [[-2300], true, [0, -1250, -2500]],
])('draws the grid of %j (negatives allowed: %s) at %j', (values, allowNegative, grid) => {
  const bars = values.map((value) => ({ label: '', value, selected: false, empty: false }));
  expect(barScale(bars, null, allowNegative).grid).toEqual(grid);
});

// In the second row the bars 1 and 2 stay under the average of 3. In the third no such pair is
// free, and 5 and 4 have the lowest top.
it.each([
  ['the left end, where it is free', [1, 2, 2, 9, 1], { from: 0, above: 3 }],
  ['the first gap between high bars', [9, 9, 1, 2, 9], { from: 2, above: 3 }],
  ['over the lowest bars, where there is no gap', [9, 5, 4, 9, 1], { from: 1, above: 5 }],
])('the words of the average stand at %s', (_, values, place) => {
  const bars = values.map((value, i) => ({ label: '', value, selected: i === 4, empty: false }));
  expect(averageLabelPlace(bars, 3, 2)).toMatchObject(place);
});
