/*
 * Pins down how a session's length is stored and printed when it is the usual hour, a longer one
 * or an unusable value.
 */
import { expect, test } from 'vitest';
import { aSession } from '@/model/testing/samples';
import { durationHoursPatch, formatSessionTimeRange } from './sessionUnits';

test('only 1.5 and 2 hours are stored as a length', () => {
  const stored = [1, 1.5, 2, 3, '2', null].map(durationHoursPatch);
  // Strict equality also rejects a durationHours key that is present but undefined.
  expect(stored).toStrictEqual([{}, { durationHours: 1.5 }, { durationHours: 2 }, {}, {}, {}]);
});

test('a longer session shows its end, over midnight too', () => {
  expect(formatSessionTimeRange(aSession())).toBe('10:00');
  expect(formatSessionTimeRange(aSession({ time: '22:30', durationHours: 1.5 }))).toBe('22:30–00:00');
});
