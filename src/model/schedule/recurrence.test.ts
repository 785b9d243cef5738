/*
 * Pins the dates that a repeat rule yields, the limits that end a series, and the plural form on
 * the button. The rule table writes dates without their year: 2026 is put in front on the way in
 * and cut off again before comparing.
 */
import { expect, it } from 'vitest';
import { bookingSeriesDates, createSeriesButtonLabel, type RecurrenceFrequency, recurrenceDates } from './recurrence';

// The biweekly row from 10-18 shows that a week starts on Monday: that Sunday closes its week, the
// next one is skipped, and 10-26 and 11-01 share the week after.
it.each<[RecurrenceFrequency, number[], string, number, string]>([
  ['daily', [], '03-05', 0, ''],
  ['weekly', [], '03-05', 5, ''],
  ['weekly', [1, 0], '03-05', 3, '03-08 03-09 03-15'],
  ['biweekly', [1, 3], '03-18', 5, '03-18 03-30 04-01 04-13 04-15'],
  ['biweekly', [0, 1], '10-18', 3, '10-18 10-26 11-01'],
  ['every-other-day', [], '03-27', 3, '03-27 03-29 03-31'],
  ['every-other-day', [], '10-24', 3, '10-24 10-26 10-28'],
  ['monthly', [], '01-31', 5, '01-31 02-28 03-31 04-30 05-31'],
])('repeats %s on %j from %s, %d times', (freq, weekdays, start, count, dates) => {
  const series = recurrenceDates(`2026-${start}`, { freq, weekdays, endMode: 'count', count });
  expect(series.map((date) => date.slice(5)).join(' ')).toBe(dates);
});

it('ends with the last allowed date, the maximum or the horizon', () => {
  const until = (last: string, maximum?: number, start = '2026-03-05') =>
    recurrenceDates(start, { freq: 'daily', weekdays: [], endMode: 'until', until: last }, maximum);
  expect(until('2026-03-04')).toEqual([]);
  expect(until('2026-03-05')).toEqual(['2026-03-05']);
  // The maximum of 2000 is there to let the three-year horizon end the series; the default of 500
  // daily dates would end it sooner.
  expect(until('2030-03-05', 2000).at(-1)).toBe('2029-03-05');
  expect(until('2030-03-05', 10, '')).toEqual([]);
  expect(recurrenceDates('2026-03-05', { freq: 'daily', weekdays: [], endMode: 'count', count: 1000 })).toHaveLength(
    500,
  );
});

it('gives a client whole weeks', () => {
  const dates = bookingSeriesDates('2026-03-03', [2, 4], 4);
  expect([dates.length, dates[0], dates.at(-1)]).toEqual([8, '2026-03-03', '2026-03-26']);
});

it('puts the count of the button into the accusative', () => {
  expect([21, 3, 111].map(createSeriesButtonLabel)).toEqual([
    'Создать 21 тренировку',
    'Создать 3 тренировки',
    'Создать 111 тренировок',
  ]);
});
