/*
 * Checks the changes of one metric over time, the text for a pair of sides and the short summary
 * of a measurement.
 */
import { expect, it } from 'vitest';
import { aMeasurement } from '@/model/testing/samples';
import { measurementMetric } from './measurementMetrics';
import { formatPairDeltas, measurementSummaryText, metricTrend } from './measurementTrends';

const waist = measurementMetric('waistCm');

it.each([
  [[80], null, null],
  [[80, 78], -2, null],
  [[80, 77, 78], 1, -2],
])('a waist of %j has changed by %s since the last time and %s since the first', (values, previous, first) => {
  // For 80, 77, 78 the last step is 78 − 77 = 1 and the whole way 78 − 80 = −2.
  const trend = metricTrend(
    values.map((waistCm) => aMeasurement({ waistCm })),
    waist,
  );
  expect([trend.sincePrevious?.value ?? null, trend.sinceFirst?.value ?? null]).toEqual([previous, first]);
});

it('a pair of changes takes the arrow of the right side', () => {
  const more = { value: 0.5, tone: 'neutral' } as const;
  expect(formatPairDeltas(waist, more, null, true)).toBe('▲ +0,5 / —');
  // Without a right side there is no arrow, even though the left one grew.
  expect(formatPairDeltas(waist, null, more, true)).toBe('— / +0,5');
});

it('a summary names the two most telling values', () => {
  // The weight precedes the limbs in the summary's order, and the calf, third, is cut off.
  const measured = aMeasurement({ armRightCm: 32, armLeftCm: 31.5, calfLeftCm: 36, weightKg: 70 });
  expect(measurementSummaryText(measured)).toBe('вес 70,0 · рука 32,0 / 31,5');
});
