/*
 * Checks the progress summary and the lists on small training logs written as text lines, with
 * today passed in as a fixed date. Most dates sit right at a limit, so moving one by a day can
 * change the expected result.
 */
import { expect, it } from 'vitest';
import { trainingLog } from '@/model/testing/progress';
import { groupRecordsByMonth, recordsNewestFirst, searchLifts, topLifts } from './progressLists';
import { computeProgressSummary, previousMonthTexts, stalledExercises, strengthTrend } from './progressSummary';

/** Each a date, and its set where that matters. */
function squats(...days: string[]) {
  return trainingLog(...days.map((day) => day.split(' ')).map(([date, set = '50x10']) => `${date} bi-squat ${set}`));
}

// The 25th of January is a Sunday and still belongs to the week of the 19th, which makes a run of
// three. On 4 March the current week is empty but does not break the streak yet; by 9 March a
// whole week has been missed.
it.each([
  ['2026-03-04', 2, 3],
  ['2026-03-09', 0, 3],
  ['2026-01-13', 2, 2],
  ['2025-12-01', 0, 0],
])('on %s the streak is %d weeks, the best %d', (today, weekStreak, bestWeekStreak) => {
  const { log, list } = squats('2026-01-05', '2026-01-12', '2026-01-25', '2026-02-16', '2026-02-23');
  expect(computeProgressSummary(log, list, today)).toMatchObject({ weekStreak, bestWeekStreak });
});

it('a month is compared with the same days of the month before, across the new year too', () => {
  const { log, list } = squats('2025-12-30', '2025-12-31', '2026-01-05 60x10', '2026-01-31 70x10');
  const { month, weeks } = computeProgressSummary(log, list, '2026-01-30');
  // 31 January lies after today and 31 December after the same day a month before, so each month
  // counts one workout: 60 × 10 against 50 × 10.
  expect(month).toEqual({ workouts: 1, previousWorkouts: 1, records: 1, tonnage: 600, previousTonnage: 500 });
  expect(weeks.map(({ count }) => count)).toEqual([0, 0, 0, 2, 1, 0, 0, 0]);
  expect(previousMonthTexts('2026-01-30')).toEqual({ in: 'в декабре', to: 'к декабрю' });
});

it('strength is the recent best against the first two times, once four weeks have passed', () => {
  const start = ['2026-01-01 90x1', '2026-01-03 100x1', '2026-01-05 150x1'];
  // The 150 is neither among the first two nor within the last 28 days, so 120 is compared with
  // 100.
  expect(strengthTrend(squats(...start, '2026-02-20 120x1').list, '2026-03-01')).toEqual({ percent: 20, exercises: 1 });
  // From 1 to 28 January is 27 days, one too few.
  expect(strengthTrend(squats(...start, '2026-01-28 120x1').list, '2026-03-01')).toBeNull();
});

// The record is 27 days old on the first date, and on the last the exercise was last done 15 days
// ago.
it.each([
  ['2026-02-01', []],
  ['2026-02-09', [{ days: 35, after: 3 }]],
  ['2026-02-14', []],
])('a lift without a record since 5 January, on %s', (today, stalled) => {
  const { list } = squats('2026-01-05', '2026-01-12', '2026-01-19', '2026-01-30');
  expect(stalledExercises(list, today)).toMatchObject(stalled);
});

it('lists put the three lifts first, search past «ё», and name a month’s year only when it is another', () => {
  const { list } = trainingLog(
    '2025-12-01 подъём 10x10',
    '2025-12-08 подъём 12x10',
    '2026-01-05 подъём 14x10',
    '2026-01-05 bi-bench-press 50x5',
    '2026-01-06 bi-deadlift 90x5',
    '2026-01-06 bi-pullup 5',
    '2026-01-07 тяга 40x5',
  );
  expect(topLifts(list).map(({ name }) => name)).toEqual(['bi-deadlift', 'bi-bench-press', 'подъём']);
  expect(searchLifts(list, ' Подъем ').map(({ name }) => name)).toEqual(['подъём']);
  expect(groupRecordsByMonth(recordsNewestFirst(list), '2026-03-01').map(({ title }) => title)).toEqual([
    'Январь',
    'Декабрь 2025',
  ]);
});
