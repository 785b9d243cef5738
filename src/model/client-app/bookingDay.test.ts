/*
 * Checks what bookingDay tells a client about one day: which dates of a weekly series are not
 * free, when open requests hold up a new one, and whether his paid sessions cover what he asks
 * for. Each case builds a bundle, derives the terms from the fixed NOW and passes both on with a
 * choice. The choice starts from FIRST_BOOKING_CHOICE, so a case states only what differs.
 */
import { expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { BusyInterval } from '@/model/schedule/slots/busyIntervals';
import { aBundle } from '@/model/testing/clientBundle';
import { aBookingRequest, aClient, aContract, aSession, aWorkingRule } from '@/model/testing/samples';
import { type BookingChoice, bookingDay, bookingTerms, FIRST_BOOKING_CHOICE } from './bookingDay';

/**
 * Wednesday 4 March 2026, 20:00 local time, as the month counts from zero.
 */
const NOW = new Date(2026, 2, 4, 20);

/** Thursdays in March and April, of which the fourth is a leave. */
const BUSY: BusyInterval[] = [
  { date: '2026-03-12', startTime: '10:00' },
  { date: '2026-03-26', startTime: null },
  { date: '2026-04-02', startTime: '11:00', durationMin: 90 },
];

// 12 March is busy at 10:00 only, so the series at 12:00 does not name it, while 26 March has no
// start time and is taken at any hour. On 2 April a session of two units from 10:00 runs into the
// busy time at 11:00.
it.each<[string, string, Partial<BookingChoice>, string | null]>([
  ['two dates are taken', '10:00', {}, 'занято 12, 26\u00a0марта'],
  [
    'a longer session meets the next one',
    '10:00',
    { weeks: 8, duration: 2 },
    'занято 12, 26\u00a0марта, 2\u00a0апреля',
  ],
  [
    'the coach does not work on Fridays',
    '12:00',
    { extraWeekdays: [5], weeks: 4 },
    'вне рабочих часов 6, 13, 20, 27\u00a0марта · занято 26\u00a0марта',
  ],
  ['one session alone', '10:00', { repeat: false }, null],
])('a weekly series names the dates that are not free: %s', (_, time, choice, obstacles) => {
  const data = aBundle({ availabilityRules: [aWorkingRule()] });
  const terms = bookingTerms(data, NOW, null);
  // repeat stands before the spread, so a case can still switch it off. BUSY goes in for the
  // series only; the opened day has no busy times.
  const day = bookingDay(data, '2026-03-05', [], terms, { ...FIRST_BOOKING_CHOICE, repeat: true, ...choice }, BUSY);
  expect(day.seriesObstacles(time)).toBe(obstacles);
});

// The January requests have their time behind NOW and count for nothing. The three of 12 March
// reach the request limit and also use up the three sessions left.
it.each([
  ['2026-01-15', false],
  ['2026-03-12', true],
])('three open requests of %s hold up the next booking: %s', (date, holdsUp) => {
  const data = aBundle({
    availabilityRules: [aWorkingRule()],
    regulation: { ...aBundle().regulation, enabledClauses: ['prepaid_booking'] },
    client: aClient({ sessionsLeft: 3 }),
    bookingRequests: ['08:00', '09:00', '10:00'].map((time) => aBookingRequest({ id: time, date, time })),
  });
  const day = bookingDay(data, '2026-03-05', [], bookingTerms(data, NOW, null), FIRST_BOOKING_CHOICE);
  expect([day.atRequestLimit, day.paidBlocked]).toEqual([holdsUp, holdsUp]);
});

const ending = aContract({ sessionsLeft: 4, expiryDate: '2026-03-08' });
const next = aContract({ id: 'ac2', sessionsLeft: 4 });

// On 9 March only the second package is valid: its 4 sessions cover one more, but not 4 promised
// ones and one more. A series of 4 on top of the 4 sessions planned from 5 March needs 8, so 8
// left is enough and 7 is not.
it.each<[string, string, Partial<BookingChoice>, string[], Contract[], boolean]>([
  ['the next package pays after the first has ended', '2026-03-09', {}, [], [ending, next], false],
  ['the next package is promised as well', '2026-03-09', {}, ['09', '10', '11', '12'], [ending, next], true],
  ['all is promised, though for later days', '2026-03-05', {}, ['09', '10', '11', '12'], [ending, next], true],
  [
    'one that is left before the end pays only until then',
    '2026-03-09',
    {},
    [],
    [{ ...ending, sessionsLeft: 5 }],
    true,
  ],
  ['a series may reach past the end', '2026-03-05', { repeat: true }, [], [{ ...ending, sessionsLeft: 8 }], false],
  ['a series is longer than what is paid', '2026-03-05', { repeat: true }, [], [{ ...ending, sessionsLeft: 7 }], true],
  ['a series goes on with the next package', '2026-03-05', { repeat: true }, [], [ending, next], false],
])('where sessions are paid ahead: %s', (_, date, choice, later, contracts, blocked) => {
  const days = ['05', '06', '07', '08', ...later].map((day) => `2026-03-${day}`);
  const data = aBundle({
    regulation: { ...aBundle().regulation, enabledClauses: ['prepaid_booking', 'package_expiry_grace'] },
    contracts,
    sessions: days.map((day) => aSession({ id: day, date: day })),
  });
  const day = bookingDay(data, date, [], bookingTerms(data, NOW, null), { ...FIRST_BOOKING_CHOICE, ...choice });
  expect(day.paidBlocked).toBe(blocked);
});
