/*
 * Checks the pure functions that turn weekday rules into an editable day and back, measure and
 * describe such a day, and edit it. Days are written as short texts, which two helpers turn into
 * objects, so each table row reads as input and expected result. Breaks exist only as gaps between
 * rules, so the tests follow them through sorting, clipping and merging, and compare whole days.
 */
import { describe, expect, it } from 'vitest';
import { aWorkingRule } from '@/model/testing/samples';
import {
  freeIntervalsOfDay,
  rulesFromWorkingDay,
  slotCountOfDay,
  type TimeRange,
  type WorkingDay,
  workedMinutesInHour,
  workingDayFromRules,
  workingDaySummary,
  workingMinutesOfDay,
} from './workingDay';
import {
  addSuggestedBreak,
  clampWorkingDayBreaks,
  extendDayFromMidnight,
  workingDayFromHourCells,
} from './workingDayEdits';

const range = (text: string): TimeRange => ({ start: text.slice(0, 5), end: text.slice(6) });

/** The span, then the breaks: "09:00-21:00 13:00-14:00". */
function day(text: string): WorkingDay {
  // The first 11 characters are the span, and each part after a space is a break, kept in the
  // order written. The slot is fixed at 60, so whole-day comparisons check the slot length too.
  return { ...range(text.slice(0, 11)), breaks: text.split(' ').slice(1).map(range), slotDurationMinutes: 60 };
}

describe('a working day and its rules', () => {
  it.each([
    [['13:00-18:00', '09:00-12:00'], '09:00-18:00 12:00-13:00'],
    [['09:00-13:00', '12:00-18:00'], '09:00-18:00'],
    [['09:00-24:00', '10:00-11:00', '12:00-13:00'], '09:00-24:00'],
  ])('reads %j as %s, with the earliest rule’s slot', (spans, expected) => {
    // Only the rule that starts at 09:00 gets 60-minute slots. The first row lists it second, so
    // taking the slot from the first rule in the list would give 30 and fail.
    const rules = spans
      .map(range)
      .map(({ start, end }) =>
        aWorkingRule({ startTime: start, endTime: end, slotDurationMinutes: start === '09:00' ? 60 : 30 }),
      );
    expect(workingDayFromRules(rules, 4)).toEqual(day(expected));
    expect(workingDayFromRules(rules, 5)).toBeNull();
  });

  it('survives being written as rules, which keep their ids', () => {
    const edited = day('09:00-24:00 12:00-12:15 17:00-18:00');
    // The later rule comes first in the list, to show that ids are handed out by start time. The
    // edited day has three free intervals, 09:00-12:00, 12:15-17:00 and 18:00-24:00, so the third
    // needs a new id.
    const old = [aWorkingRule({ id: 'late', startTime: '15:00' }), aWorkingRule({ id: 'early' })];
    const rules = rulesFromWorkingDay(old, 4, edited, () => 'new', '2026-03-01T09:00:00.000Z');
    expect(rules.map(({ id }) => id)).toEqual(['early', 'late', 'new']);
    expect(workingDayFromRules(rules, 4)).toEqual(edited);
  });

  it('counts what overlapping and outlying breaks leave', () => {
    // Sorted, the breaks leave 09:30-12:00 and 14:00-18:00: 150 + 240 = 390 minutes, and 2 + 4 = 6
    // slots, since the odd half hour before noon holds none.
    const cut = day('09:00-18:00 19:00-20:00 12:30-14:00 08:00-09:30 12:00-13:00 21:00-22:00');
    expect(freeIntervalsOfDay(cut)).toEqual(['09:30-12:00', '14:00-18:00'].map(range));
    expect([workingMinutesOfDay(cut), slotCountOfDay(cut), slotCountOfDay(null)]).toEqual([390, 6, 0]);
    expect([8, 9, 10, 12].map((hour) => workedMinutesInHour(cut, hour))).toEqual([0, 30, 60, 0]);
  });

  it.each([
    [null, null, 'Выходной'],
    ['00:00-24:00', null, 'Круглосуточно'],
    ['00:00-24:00 13:00-14:00', null, '00:00–24:00 · перерыв 13:00–14:00'],
    ['09:00-21:00 12:00-13:00 16:00-16:30', null, '09:00–21:00 · перерывы 12:00–13:00, 16:00–16:30'],
    ['20:00-24:00', '00:00-21:00 02:00-09:00', '20:00–24:00 → до 02:00 (Вт)'],
    ['20:00-24:00', '00:00-24:00', '20:00–24:00'],
  ])('sums up %s before %s', (today, next, text) => {
    // The arrow shows where the next day's first free interval ends, here 02:00. A next day that
    // itself lasts until midnight adds none.
    expect(workingDaySummary(today ? day(today) : null, next ? day(next) : null, 'Вт')).toBe(text);
  });
});

describe('editing a working day', () => {
  it('cuts breaks to the day and drops the short ones', () => {
    // 20:30-22:00 is cut to 21:00, 07:00-08:00 shrinks to nothing at 09:00, and ten minutes are
    // too few, while exactly 15 stay.
    const edited = day('09:00-21:00 20:30-22:00 12:00-12:10 07:00-08:00 10:00-10:15');
    expect(clampWorkingDayBreaks(edited)).toEqual(day('09:00-21:00 10:00-10:15 20:30-21:00'));
  });

  it.each([
    ['.........############...', null, '09:00-21:00'],
    ['.........############...', '09:30-20:45', '09:30-20:45'],
    ['........############....', '09:30-20:45', '08:00-20:00'],
    ['.........####.#######...', null, '09:00-21:00 13:00-14:00'],
    ['.........####..######...', '09:00-21:00 12:30-13:00 17:00-17:15', '09:00-21:00 12:30-15:00 17:00-17:15'],
    ['.........############...', '09:00-21:00 13:00-14:00', '09:00-21:00'],
    ['.........#############..', '09:00-21:00 14:30-15:30', '09:00-22:00 14:30-15:30'],
    ['.........######...###...', '09:00-14:30', '09:00-21:00 14:30-18:00'],
    ['.......................#', null, '23:00-24:00'],
    ['........................', '09:00-21:00', null],
  ])('paints %s over %s', (cells, current, painted) => {
    // A character's position is its hour. Breaks that meet are joined: 12:30-13:00 and the
    // unpainted hours 13 and 14 become 12:30-15:00.
    const on = [...cells].map((cell) => cell === '#');
    expect(workingDayFromHourCells(on, current ? day(current) : null, 60)).toEqual(painted && day(painted));
  });

  it.each([
    ['09:00-21:00', '09:00-21:00 14:30-15:30'],
    ['09:00-10:00', '09:00-10:00 09:15-10:00'],
    ['09:00-09:30', '09:00-09:30 09:15-09:30'],
    ['09:00-09:29', '09:00-09:29'],
    ['09:00-16:00 12:00-13:00', '09:00-16:00 10:00-11:00 12:00-13:00'],
  ])('suggests a break in %s', (before, after) => {
    // For 09:00-10:00 the break gets 45 minutes, as a quarter must stay for work; its middle
    // position, 09:07:30, rounds up to 09:15. Of two equally long stretches the earlier one gets
    // the break.
    expect(addSuggestedBreak(day(before))).toEqual(day(after));
  });

  it.each([
    [null, '00:00-02:00'],
    ['00:00-01:00', '00:00-01:00'],
    ['02:00-12:00', '00:00-12:00'],
    ['09:00-21:00 13:00-14:00', '00:00-21:00 02:00-09:00 13:00-14:00'],
  ])('lets the night run into %s', (next, extended) => {
    // A day that starts at 02:00 or earlier needs no break to join the night to it; a later start
    // leaves one from 02:00.
    expect(extendDayFromMidnight(next ? day(next) : null, 60)).toEqual(day(extended));
  });
});
