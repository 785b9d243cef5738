/*
 * Pins down day arithmetic, month grids, times of day and the Russian date texts by fixed
 * examples. Where a result depends on the present day, the case passes that day in, so the date of
 * the run doesn't matter. The time zone does: 08:40 UTC on 5 March is expected as 09:40, so the
 * run needs a zone one hour ahead of UTC on that date. The table of texts calls the formatters
 * while the file loads, so one that throws there stops the whole file, not a single row.
 */
import { expect, test } from 'vitest';
import {
  formatDateRange,
  formatDateRu,
  formatDayMonth,
  formatDaysAgo,
  formatMomentRu,
  formatTimeOrMoment,
  formatTimeUntil,
  relativeDayLabel,
} from './dateTexts';
import { addDays, daysBetween, isPastDate, isValidLocalDate, toLocalDateString } from './localDate';
import { addHoursToTime, minutesToTime, minutesUntil, timeToMinutes } from './timeOfDay';
import { monthGridMondayFirst, shiftMonth, shiftMonthStart, weekStart } from './weeksAndMonths';

test.each([
  ['2026-01-31', 1, '2026-02-01'],
  ['2028-03-01', -1, '2028-02-29'],
  ['2026-03-28', 2, '2026-03-30'], // the clocks go forward
  ['2026-10-26', -2, '2026-10-24'], // and back
])('%s and %i days is %s', (from, days, to) => {
  expect(addDays(from, days)).toBe(to);
  // Across the clock changes the midnights lie 47 and 49 hours apart, 1.96 and 2.04 days; only
  // rounding makes both 2.
  expect(daysBetween(from, to)).toBe(days);
});

test('a day is the local one, from midnight to midnight', () => {
  // Months count from 0 here, so 2 is March. In a zone ahead of UTC this moment is still 4 March
  // by UTC, which would expose a day cut from the ISO text.
  const justAfterMidnight = new Date(2026, 2, 5, 0, 10);
  expect(toLocalDateString(justAfterMidnight)).toBe('2026-03-05');
  expect(['2026-03-04', '2026-03-05', ''].map((date) => isPastDate(date, justAfterMidnight))).toEqual([
    true,
    false,
    false,
  ]);
  expect(minutesUntil('2026-03-04', '23:40', justAfterMidnight)).toBe(-30);
});

test('only real days are valid', () => {
  // The last two fail the pattern; the three before them fit it and fail on the month's length,
  // the month and day 0.
  const texts = ['2028-02-29', '2026-02-29', '2026-13-01', '2026-04-00', '2026-4-01', ''];
  expect(texts.filter(isValidLocalDate)).toEqual(['2028-02-29']);
});

test('weeks begin on Monday, and months roll over the year', () => {
  expect(['2026-03-02', '2026-03-08'].map(weekStart)).toEqual(['2026-03-02', '2026-03-02']);
  expect(shiftMonthStart('2026-01-31', 1)).toBe('2026-02-01');
  expect(shiftMonth('2026-01', -2)).toBe('2025-11');
  // This February begins on a Monday and has 28 days: four full weeks without an empty cell.
  expect(monthGridMondayFirst(2027, 2).map((week) => week[0])).toEqual([
    '2027-02-01',
    '2027-02-08',
    '2027-02-15',
    '2027-02-22',
  ]);
  // 1 March 2026 is a Sunday, so six empty cells lead; 6 + 31 = 37 cells need six weeks, and the
  // last holds only the 30th and 31st.
  const march = monthGridMondayFirst(2026, 3);
  expect([march.length, march[0]?.indexOf('2026-03-01'), march[5]?.indexOf(null)]).toEqual([6, 6, 2]);
});

test('the end of a day is 24:00, but a later start wraps', () => {
  expect(minutesToTime(timeToMinutes('24:00'))).toBe('24:00');
  // 1350 + 90 = 1440 wraps to 0, and 30 - 60 = -30 becomes 1410.
  expect([addHoursToTime('22:30', 1.5), addHoursToTime('00:30', -1)]).toEqual(['00:00', '23:30']);
});

test.each([
  [formatDateRu('2026-05-09', 'month'), 'май'],
  [formatDateRu('2026-03-09', 'month'), 'мар'],
  [formatDateRu('2026-05-09', 'short'), '9\u00a0мая'],
  [formatDateRu('2026-05-09', 'short', '2026-12-31'), '9\u00a0мая'],
  [formatDateRu('2025-05-09', 'short', '2026-01-01'), '9\u00a0мая 2025'],
  [formatDateRu('2026-03-05'), '5\u00a0марта 2026'],
  [formatDateRu('2026-13-01'), '2026-13-01'],
  [formatDateRange('2026-03-03', '2026-03-09', '2026-04-01'), '3–9 марта'],
  [formatDateRange('2025-02-28', '2025-03-06', '2026-04-01', 'short'), '28 фев – 6 мар 2025'],
  [formatDateRange('2025-12-29', '2026-01-04', '2026-04-01'), '29 декабря 2025 – 4 января 2026'],
  [formatDayMonth('2026-03-05'), '5 марта'],
  [relativeDayLabel('2026-04-01', '2026-03-31'), 'Завтра'],
  [relativeDayLabel('2026-03-30', '2026-03-31'), '30 марта'],
  [formatDaysAgo(0), 'сегодня'],
  [formatDaysAgo(1), 'вчера'],
  [formatDaysAgo(21), '21 день назад'],
  [formatMomentRu('2026-03-05T08:40:00.123456+00:00', new Date(2026, 5)), '5 марта, 09:40'],
  [formatMomentRu('2026-03-05T08:40:00Z', new Date(2027, 5)), '5 марта 2026, 09:40'],
  [formatTimeOrMoment('2026-03-05T08:40:00Z', new Date(2026, 2, 5, 23, 59)), '09:40'],
  [formatTimeOrMoment('2026-03-05T08:40:00Z', new Date(2026, 2, 6)), '5 марта, 09:40'],
])('%s is written "%s"', (text, expected) => expect(text).toBe(expected));

// Minutes round up, so 30 seconds read as 1 and 59.5 minutes as 60, which moves on to hours. Hours
// round to the nearest: 23 h 44.5 min gives 24, and stays in hours because the date is still the
// same.
test.each([
  ['2026-03-05', '00:10', ''],
  ['2026-03-05', '00:11', 'через 1 мин'],
  ['2026-03-05', '01:10', 'через 1 ч'],
  ['2026-03-05', '23:39', 'через 23 ч'],
  ['2026-03-05', '23:55', 'через 24 ч'],
  ['2026-03-07', '09:00', 'через 2 дня'],
])('the countdown from 00:10:30 to %s %s is "%s"', (date, time, expected) => {
  expect(formatTimeUntil(date, time, new Date(2026, 2, 5, 0, 10, 30))).toBe(expected);
});
