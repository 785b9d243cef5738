/*
 * Checks the free windows that two coaches share, mostly on a single day. Each case of the table
 * replaces parts of an empty week on either side and compares the first returned day as text,
 * where an empty string means no window at all. The clock stands at midnight there, so passed time
 * takes nothing away; the last test covers that part.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { PartnerScheduleItem } from '@/model/records/partner';
import { aCoachWorkout, aSession, aState, aWorkingRule } from '@/model/testing/samples';
import { bothFreeWindows } from './bothFreeWindows';

/**
 * A Thursday, which is why the rules default to weekday 4 and why a rule for weekday 5 makes this
 * a day off.
 */
const date = '2026-03-05';
const hours = (startTime: string, endTime: string, weekday = 4) => aWorkingRule({ startTime, endTime, weekday });
/**
 * Without a duration the item takes 60 minutes, hence the gap from 10:00 to 11:00 in the expected
 * text.
 */
const busy: PartnerScheduleItem = {
  kind: 'session',
  date,
  time: '10:00',
  durationMin: null,
  clientName: null,
  title: null,
  shared: false,
};
/**
 * It runs past midnight, from minute 1320 to 1560, so nothing may be left of the day after 22:00.
 * `allowBooking` doesn't make the time free here.
 */
const event = {
  id: 'cev1',
  title: 'Дежурство',
  date,
  time: '22:00',
  durationMin: 240,
  createdAt: '',
  allowBooking: true,
} as const;
/**
 * It ends on the tested date itself, as the end of a leave is included.
 */
const leave = { id: 'cl1', startDate: '2026-03-01', endDate: date, reason: '', createdAt: '' };

it.each<[string, Partial<AppState>, Partial<Parameters<typeof bothFreeWindows>[2]>, string]>([
  [
    'the hours of both',
    { availabilityRules: [hours('09:00', '18:00')] },
    { hours: [hours('12:00', '20:00')] },
    '12:00–18:00',
  ],
  ['hours that touch', { availabilityRules: [hours('09:00', '09:30'), hours('09:30', '10:00')] }, {}, '09:00–10:00'],
  ["the partner's day off", {}, { hours: [hours('09:00', '18:00', 5)] }, ''],
  ["no hours at all, and the partner's session", {}, { items: [busy] }, '06:00–10:00 11:00–24:00'],
  [
    'an hour between sessions, but not 50 minutes',
    {
      sessions: [
        aSession({ time: '06:50', status: 'done' }),
        aSession({ time: '08:50' }),
        aSession({ time: '15:00', status: 'cancelled' }),
      ],
    },
    {},
    '07:50–08:50 09:50–24:00',
  ],
  [
    'an own workout and an event open for booking',
    { coachWorkouts: [aCoachWorkout({ durationHours: 2 })], coachEvents: [event] },
    {},
    '06:00–07:00 09:00–22:00',
  ],
  ["the last day of the coach's leave", { coachLeavePeriods: [leave] }, {}, ''],
  ["the partner's leave", {}, { items: [{ ...busy, kind: 'leave', time: null }] }, ''],
])('%s', (_, own, partner, expected) => {
  const [day] = bothFreeWindows(date, aState(own), { hours: [], items: [], ...partner }, { date, time: '00:00' });
  expect(day?.windows.map(({ start, end }) => `${start}–${end}`).join(' ')).toBe(expected);
});

it('hours that have passed are free no more', () => {
  const days = bothFreeWindows('2026-03-04', aState(), { hours: [], items: [] }, { date, time: '14:37' });
  // The day before is wholly past, 14:37 rounds up to 15:00, and the day after opens at 06:00.
  expect(days.slice(0, 3).map(({ windows }) => windows[0]?.start)).toEqual([undefined, '15:00', '06:00']);
});
