/*
 * Pins down how working hours, busy time, the clock, the lead time and the gap rule together
 * decide what can be booked. Most tables describe a day as a small `Day` object, which `basics`
 * unfolds into the leading arguments shared by `daySlots`, `dayState` and `checkRequestedTime`.
 * The remaining groups cover the regulation clauses, the month and client views of a day, and the
 * lists of busy time that feed the slots. Dates are fixed, and the current day and time are passed
 * in as arguments, so the results don't depend on when the tests run.
 */
import { describe, expect, it } from 'vitest';
import type { AvailabilityRule } from '@/model/records/schedule';
import { aBookingRequest, aSession, aWorkingRule } from '@/model/testing/samples';
import { type BusyInterval, clientOwnBusy, coachBusyIntervals } from './busyIntervals';
import { clientDayItems, clientDayMarks } from './clientDays';
import { daySlots, firstFreeSlot } from './daySlots';
import { dayState, dayStateForClient, monthDayStates } from './dayStates';
import { type AdjacencyRule, adjacencyRule, gapHoursTooFar, type MovingSession } from './gapRule';
import { type LeadCutoff, leadTimeCutoff } from './leadTime';
import { checkRequestedTime, slotCheckMessage, type TimeCheck } from './requestedTime';

const THURSDAY = '2026-03-05';
const MONDAY = '2026-03-02';
const WARN: AdjacencyRule = { rule: 'warn' };
const BLOCK: AdjacencyRule = { rule: 'block' };
const NEAR: AdjacencyRule = { rule: 'warn', maxGapMin: 60 };
/**
 * Two hours before this cutoff would be 08:00, but the functions under test compare only with the
 * date and time; `hours` merely travels into the refusal.
 */
const TEN: LeadCutoff = { dateISO: THURSDAY, time: '10:00', hours: 2 };

/**
 * A null start makes the whole day busy. `more` is spread last, so it can also replace the date.
 */
const at = (startTime: string | null, more?: Partial<BusyInterval>): BusyInterval => ({
  date: THURSDAY,
  startTime,
  ...more,
});
const hours = (startTime: string, endTime: string, slotDurationMinutes = 60) =>
  aWorkingRule({ startTime, endTime, slotDurationMinutes });

interface Day {
  rules?: AvailabilityRule[];
  busy?: BusyInterval[];
  own?: BusyInterval[];
  /** The time on that Thursday; without it the day lies ahead. */
  now?: string;
  gap?: AdjacencyRule;
  cutoff?: LeadCutoff;
  moving?: MovingSession;
  length?: number;
}

/**
 * Without `now` the current day is Monday, so no start on Thursday has passed. With it, Thursday
 * is today.
 */
const basics = ({ rules = [hours('09:00', '13:00')], busy = [], now }: Day) =>
  [rules, busy, now ? THURSDAY : MONDAY, now ?? '12:00'] as const;

describe('the slots of a day', () => {
  const long = at('10:00', { durationMin: 90 });

  // Candidates start on the grid of the rule even when the booking is longer: 90 minutes from
  // 12:00 would end at 13:30, after the hours, so that start drops out. A busy session that ends
  // at 11:30 adds a start there, but under `block` that start disappears when 12:30-13:00 would
  // remain as a useless hole. With a limit of 60 minutes after a session ending at 10:00, 11:00 is
  // exactly at the limit and fine, while 12:00 is 120 minutes away and gets the warning.
  it.each<[string, Day, string]>([
    ['nothing busy', {}, '09:00-10:00, 10:00-11:00, 11:00-12:00, 12:00-13:00'],
    ['a long booking must end in time', { length: 90 }, '09:00-10:30, 10:00-11:30, 11:00-12:30'],
    ['up to midnight', { rules: [hours('22:00', '24:00')] }, '22:00-23:00, 23:00-24:00'],
    [
      'overlapping rules',
      { rules: [hours('10:00', '12:00'), hours('09:00', '11:00')] },
      '09:00-10:00, 10:00-11:00, 11:00-12:00',
    ],
    [
      'the current minute is past',
      { now: '10:00', busy: [at(null)] },
      '09:00-10:00 past, 10:00-11:00 past, 11:00-12:00 busy, 12:00-13:00 busy',
    ],
    ['the minute of the cutoff is open', { cutoff: TEN }, '09:00-10:00 lead, 10:00-11:00, 11:00-12:00, 12:00-13:00'],
    [
      'a start right after a long session',
      { busy: [long], gap: WARN },
      '09:00-10:00, 10:00-11:00 busy, 11:00-12:00 busy, 11:30-12:30, 12:00-13:00 warn',
    ],
    [
      'but not a blocked one',
      { busy: [long, at('13:00')], gap: BLOCK },
      '09:00-10:00, 10:00-11:00 busy, 11:00-12:00 busy, 12:00-13:00 block',
    ],
    [
      'his own long session shows once',
      { busy: [long], own: [long] },
      '09:00-10:00, 10:00-11:30 busy mine, 11:30-12:30, 12:00-13:00',
    ],
    [
      'two own sessions under one candidate',
      { busy: [at('11:00'), at('12:00')], own: [at('11:00'), at('12:00')], length: 120 },
      '09:00-11:00, 11:00-12:00 busy mine, 12:00-13:00 busy mine',
    ],
    [
      'a session takes one short slot',
      { rules: [hours('10:00', '11:00', 30)], busy: [at('10:00')] },
      '10:00-10:30 busy, 10:30-11:00',
    ],
    [
      'an event takes its whole hour',
      { rules: [hours('10:00', '11:30', 30)], busy: [at('10:00', { event: true })] },
      '10:00-10:30 busy event, 10:30-11:00 busy event, 11:00-11:30',
    ],
    [
      'too far from the other session',
      { busy: [at('09:00')], gap: NEAR },
      '09:00-10:00 busy, 10:00-11:00, 11:00-12:00, 12:00-13:00 warn',
    ],
    [
      'the moved session is busy but no neighbour',
      { busy: [at('09:00')], gap: NEAR, moving: { date: THURSDAY, time: '09:00' } },
      '09:00-10:00 busy, 10:00-11:00, 11:00-12:00, 12:00-13:00',
    ],
    [
      'its hour on another date is a neighbour',
      { busy: [at('09:00')], gap: NEAR, moving: { date: MONDAY, time: '09:00' } },
      '09:00-10:00 busy, 10:00-11:00, 11:00-12:00, 12:00-13:00 warn',
    ],
  ])('%s', (_, day, expected) => {
    const slots = daySlots(THURSDAY, ...basics(day), day.gap, day.own, day.length, day.cutoff, day.moving);
    // A free slot adds no status word, so `lead` standing alone shows that a slot closed by the
    // cutoff is still `free` by status.
    const texts = slots.map(({ startTime, endTime, status, leadClosed, gapHint, event, mine }) =>
      [
        `${startTime}-${endTime}`,
        status !== 'free' && status,
        leadClosed && 'lead',
        gapHint,
        event && 'event',
        mine && 'mine',
      ]
        .filter(Boolean)
        .join(' '),
    );
    expect(texts.join(', ')).toBe(expected);
  });

  it('finds the first free slot within 29 days', () => {
    const rules = [aWorkingRule()];
    // These are the first four Thursdays in reach; the sample rule works on Thursdays only, so
    // with them gone the next chance is 2 April.
    const leave = ['05', '12', '19', '26'].map((day) => at(null, { date: `2026-03-${day}` }));
    // 10:00 is the current minute and counts as past, and 11:00 is busy.
    expect(firstFreeSlot(rules, [at('11:00')], THURSDAY, '10:00')).toEqual({ dateISO: THURSDAY, startTime: '12:00' });
    expect(firstFreeSlot(rules, leave, THURSDAY, '08:00')).toEqual({ dateISO: '2026-04-02', startTime: '09:00' });
    // The starting day counts as the first of the 29. From 5 March, 2 April is day 29 and is
    // found; from 4 March it would be day 30.
    expect(firstFreeSlot(rules, leave, '2026-03-04', '08:00')).toBeNull();
  });
});

describe('a typed time', () => {
  const rules = [aWorkingRule()];
  const busy = [at('10:00')];

  // The order of the checks shows in the first rows: at 10:00 sharp the time has passed, whatever
  // the cutoff says. A late request is accepted and marked. After the session that ends at 11:00,
  // a start at 11:30 leaves a useless half hour, 12:00 is 60 minutes away and still within the
  // limit, and 13:00 is 120 away and too far. 09:30 and 19:30 have no neighbours at all: there the
  // edges of the working hours make the short hole.
  it.each<[string, Day, TimeCheck, string | null]>([
    ['10:00', { now: '10:00', cutoff: TEN }, { ok: false, reason: 'past' }, 'уже прошло'],
    ['09:59', { cutoff: TEN }, { ok: false, reason: 'lead', hours: 2 }, 'закрыто — до начала меньше 2 ч'],
    ['09:59', { cutoff: { ...TEN, lateRequests: true } }, { ok: true, late: true }, null],
    ['13:00', {}, { ok: false, reason: 'outside' }, 'вне рабочих часов'],
    ['09:30', { busy, moving: { date: THURSDAY, time: '10:00' } }, { ok: false, reason: 'busy' }, 'занято'],
    ['12:00', { busy: [at(null)] }, { ok: false, reason: 'busy' }, 'занято'],
    ['11:00', { rules, busy, gap: WARN }, { ok: true }, null],
    ['11:30', { rules, busy, gap: BLOCK }, { ok: true, gapHint: 'block' }, 'недоступно'],
    ['12:00', { rules, busy, gap: NEAR }, { ok: true }, null],
    ['13:00', { rules, busy, gap: NEAR }, { ok: true, gapHint: 'warn' }, null],
    ['09:30', { rules, gap: WARN }, { ok: true, gapHint: 'warn' }, null],
    ['19:30', { rules, gap: WARN }, { ok: true, gapHint: 'warn' }, null],
    ['22:00', { rules: [hours('09:00', '23:00')], length: 90 }, { ok: true, endsAfterHours: '23:30' }, null],
    ['23:30', { rules: [hours('09:00', '24:00')] }, { ok: true, endsAfterHours: '00:30' }, null],
    ['11:30', { rules: [hours('09:00', '12:00'), hours('11:00', '14:00')] }, { ok: true }, null],
  ])('%s, case %#', (time, day, expected, message) => {
    const check = checkRequestedTime(THURSDAY, time, ...basics(day), day.gap, day.cutoff, day.moving, day.length);
    // The strict comparison also fails on keys that are present but undefined, so it holds the
    // result to leaving out hints that don't apply.
    expect(check).toStrictEqual(expected);
    expect(slotCheckMessage(check)).toBe(message);
  });

  it('tells the coach how wide a window it leaves', () => {
    const gap = (time: string, rule = NEAR) => gapHoursTooFar(THURSDAY, time, 60, busy, rule);
    // The session takes 10:00-11:00. A start at 12:00 is 60 minutes away, not over the limit.
    // 13:20 is 140 away: 140 / 6 rounds to 23, so 2.3 hours. An hour from 07:00 ends 120 minutes
    // before the session. `WARN` has no limit, so 18:00 gives null.
    expect([gap('12:00'), gap('13:20'), gap('07:00'), gap('18:00', WARN)]).toEqual([null, 2.3, 2, null]);
  });
});

describe('the clauses', () => {
  // The nulls stand for settings left unset: the code falls back to 2 lead hours and to `warn`.
  const off = { enabledClauses: [], bookingLeadHours: null, bookingGapRule: null };
  const on = { ...off, enabledClauses: ['booking_lead_time', 'booking_adjacency'] };

  it('counts the lead time in real hours, over midnight and the clock change', () => {
    // Months count from 0 here, so this is 28 March at 23:30:45 local time. Three real hours later
    // the clock shows 03:30 and not 02:30, which needs a time zone that moves forward an hour that
    // night. The seconds are dropped from the cutoff.
    const night = new Date(2026, 2, 28, 23, 30, 45);
    expect(leadTimeCutoff(on, night)).toStrictEqual({ dateISO: '2026-03-29', time: '01:30', hours: 2 });
    expect(leadTimeCutoff({ ...on, bookingLeadHours: 3, bookingLateRequests: true }, night)).toMatchObject({
      time: '03:30',
      lateRequests: true,
    });
    // Zero hours switch the lead time off even while its clause is enabled.
    expect(leadTimeCutoff({ ...on, bookingLeadHours: 0 }, night)).toBeNull();
    expect(leadTimeCutoff(off, night)).toBeNull();
  });

  it('warns unless told to block', () => {
    // One hour in the policy becomes 60 minutes in the rule, which is what `NEAR` holds.
    expect([off, on, { ...on, bookingMaxGapHours: 1 }].map(adjacencyRule)).toEqual([null, WARN, NEAR]);
  });
});

describe('the state of a day', () => {
  // The last slot of the default hours starts at 12:00, so this cutoff closes the whole day.
  const closed = { ...TEN, time: '13:00' };

  // Forty-five minutes hold no hour-long slot, so the day is off. At 12:00 the last start has
  // passed, and past outweighs the leave. In the last two rows 13:00-13:30 is too short for
  // another hour: `block` makes the day full, while `warn` leaves it free.
  it.each<[Day, string]>([
    [{ rules: [hours('09:00', '09:45')] }, 'off'],
    [{ busy: [at(null)] }, 'full'],
    [{ busy: [at(null)], now: '12:00' }, 'past'],
    [{ cutoff: closed }, 'full'],
    [{ cutoff: { ...closed, lateRequests: true } }, 'free'],
    [{ rules: [hours('12:00', '13:00')], busy: [at('13:30')], gap: BLOCK }, 'full'],
    [{ rules: [hours('12:00', '13:00')], busy: [at('13:30')], gap: WARN }, 'free'],
  ])('case %#', (day, state) => {
    expect(dayState(THURSDAY, ...basics(day), day.gap, day.cutoff)).toBe(state);
  });

  it('is given for every day of a month', () => {
    // The month counts from 1 here, unlike in `Date`. The 5th lies before the current day, and the
    // 19th is on leave.
    const month = monthDayStates(2026, 3, [aWorkingRule()], [at(null, { date: '2026-03-19' })], '2026-03-06', '12:00');
    const working = month.filter(({ state }) => state !== 'off').map(({ day, state }) => `${day} ${state}`);
    expect([month.length, working]).toEqual([31, ['5 past', '12 free', '19 full', '26 free']]);
  });

  it('opens a day off for the client whose session is ahead on it', () => {
    const state = (clientId: string, now: string) =>
      dayStateForClient('off', THURSDAY, [aSession()], clientId, THURSDAY, now);
    // The sample session belongs to `c1` and starts at 10:00, so at that very minute it is no
    // longer ahead.
    expect([state('c1', '09:59'), state('c1', '10:00'), state('c2', '09:59')]).toEqual(['full', 'off', 'off']);
  });
});

describe('who is busy when', () => {
  const createdAt = '2026-03-01T09:00:00.000Z';
  const sessions = [
    aSession({ durationHours: 1.5 }),
    aSession({ id: 'se2', time: '08:00', status: 'cancelled' }),
    aSession({ id: 'se3', date: MONDAY, status: 'solo' }),
    aSession({ id: 'se4', date: '2026-03-07', clientId: 'c2' }),
  ];
  const offer = { counterDate: '2026-03-09', counterTime: '18:00' };
  // Two requests carry the same counter-offer under different statuses, yet the client's busy time
  // below lists that hour once.
  const requests = [
    aBookingRequest({ ...offer, status: 'accepted' }),
    aBookingRequest({ ...offer, status: 'countered' }),
    aBookingRequest({ date: '2026-03-11' }),
  ];
  const workout = (date: string, done: boolean) => ({ clientId: 'c1', date, exercises: [{ sets: [{ done }] }] });
  const workouts = [workout(THURSDAY, true), workout('2026-03-20', false)];

  it('lists the coach’s events, sessions and leave inside the range', () => {
    const event = { id: 'cev1', title: 'Врач', date: THURSDAY, time: '15:00', durationMin: 45, createdAt };
    const leave = { id: 'cl1', startDate: '2026-03-06', endDate: '2026-04-01', reason: '', createdAt };
    // Left out are the cancelled and solo sessions, the one on 7 March beyond the range, and the
    // event that allows booking. The leave runs until April but is cut to the one day inside the
    // range.
    expect(
      coachBusyIntervals(sessions, [leave], MONDAY, '2026-03-06', [event, { ...event, allowBooking: true }]),
    ).toEqual([at('15:00', { durationMin: 45 }), at('10:00', { durationMin: 90 }), at(null, { date: '2026-03-06' })]);
  });

  it('marks the client’s own days', () => {
    expect(clientOwnBusy(sessions, requests, 'c1')).toEqual([
      at('10:00', { durationMin: 90 }),
      at('18:00', { date: '2026-03-09' }),
    ]);
    // Thursday is both upcoming and held: it has a planned session and a workout with a done set.
    expect(clientDayMarks(sessions, workouts, requests, 'c1')).toEqual({
      upcoming: new Set([THURSDAY, '2026-03-09']),
      held: new Set([MONDAY, THURSDAY]),
      own: new Set(['2026-03-20']),
      requested: new Set(['2026-03-11']),
      mine: new Set([MONDAY, THURSDAY, '2026-03-09', '2026-03-20']),
    });
    // The cancelled session is listed too, although it takes no time in the busy lists; the
    // workout without a time comes last.
    expect(clientDayItems(THURSDAY, sessions, workouts, 'c1')).toEqual([
      { time: '08:00', label: 'Тренировка с тренером · отменена' },
      { time: '10:00', label: 'Тренировка с тренером · не отмечена' },
      { time: null, label: 'Своя тренировка' },
    ]);
  });
});
