/*
 * Checks the limits of an event series, the ids that its members get, and when a moved event
 * collides with a planned session.
 */
import { expect, it } from 'vitest';
import type { CoachEvent } from '@/model/records/schedule';
import { type RepeatSettings, weeklyRepeat } from '@/model/schedule/repeatSettings';
import { aSession, aStamp } from '@/model/testing/samples';
import { eventOverlapsPlannedSession, eventSeriesError, eventsOnDates } from './coachEvents';

const MONDAY = '2026-03-02';
const values = { title: 'Собрание', date: MONDAY, time: '08:00', durationMin: 90 };

// From Monday the 2nd to Tuesday the 3rd there is no day numbered 5, so no date is left. Daily
// from 2 March to 17 September makes exactly 200 dates, which still pass; one day more does not.
it.each<[Partial<RepeatSettings>, string | null]>([
  [{ weekdays: [] }, 'Выберите дни недели'],
  [{ endMode: 'until', until: '' }, 'Дата окончания — не раньше даты мероприятия'],
  [{ endMode: 'until', until: '2026-03-03', weekdays: [5] }, 'Ни одной даты — проверьте дни недели'],
  [{ endMode: 'until', until: '2026-09-17', freq: 'daily' }, null],
  [{ endMode: 'until', until: '2026-09-18', freq: 'daily' }, 'Больше 200 мероприятий — сократите срок'],
])('judges the series %o', (change, error) => {
  expect(eventSeriesError(MONDAY, { ...weeklyRepeat(MONDAY, ''), ...change })).toBe(error);
});

it('gives a shared series one group and a shared id to each; a series of one is a plain event on its date', () => {
  const series = eventsOnDates({ ...values, sharedId: 'cev' }, [MONDAY, '2026-03-09'], aStamp().newId);
  // The group id is made once and the shared ids after it, one per date, which the running numbers
  // show.
  expect(series.map((event) => [event.recurrenceGroupId, event.sharedId])).toEqual([
    ['evs-1', 'cev-2'],
    ['evs-1', 'cev-3'],
  ]);
  expect(eventsOnDates(values, ['2026-03-04'], aStamp().newId)).toEqual([{ ...values, date: '2026-03-04' }]);
});

// The event lasts 90 minutes. From 09:00 it runs until 10:30 and overlaps; from 08:30 it ends at
// ten sharp and merely touches. At 11:00 it meets a cancelled session, which does not count.
it.each<[string, Partial<CoachEvent>, boolean]>([
  ['09:00', {}, true],
  ['09:00', { allowBooking: true }, false],
  ['08:30', {}, false],
  ['11:00', {}, false],
])('an event moved to %s, %o, meets the session at ten: %s', (time, fields, overlaps) => {
  const event = { ...values, id: 'cev1', createdAt: '', ...fields };
  const sessions = [aSession(), aSession({ time: '11:00', status: 'cancelled' })];
  expect(eventOverlapsPlannedSession(event, { date: '2026-03-05', time }, sessions)).toBe(overlaps);
});
