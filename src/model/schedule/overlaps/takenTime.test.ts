/*
 * Checks who or what already takes the coach's time when a session is placed, and the warning
 * texts built from that. A large table feeds one session and a few slices of state to the lookup
 * and expects the names it finds. The tests after it cover the wording for a series, the clients
 * booked during a leave, and the reverse question of which sessions an event would take up. The
 * shared records below are laid around 5 March 2026 at 10:00, where the sample session stands, and
 * rows override single fields to move them in or out of its way.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import {
  aBookingRequest,
  aClient,
  aCoachWorkout,
  aContract,
  aSession,
  aState,
  aWorkingRule,
} from '@/model/testing/samples';
import { bookedDuring, eventOverlapWarning, overlapWarning } from './overlapWarning';
import { timeTakenBy } from './takenTime';

const clients = [aClient(), aClient({ id: 'c2', name: 'Борис' })];
/**
 * Has an id of its own, so it is a second session and not the tested one in an earlier state. With
 * no fields given it stands at the same hour as the sample session.
 */
const his = (fields: Partial<Session> = {}) => aSession({ id: 'se2', clientId: 'c2', ...fields });
/**
 * Partners who train on this package don't clash. Nor do they when one is already on ac2, provided
 * ac2 names the other as partner; without that, Борис is reported again.
 */
const pair = aContract({ id: 'ac1', clientId: 'c1', pairClientId: 'c2' });
/**
 * Consent to share se2 is narrow: the same session id under client c3, or moved half an hour
 * later, clashes with Борис again.
 */
const joining = aBookingRequest({ id: 'br-1', sharedWithSessionId: 'se2' });
/**
 * The requested time, 18:00, is far from the countered one, 10:00, so a match can come only from
 * the counter-offer.
 */
const offer = aBookingRequest({
  id: 'br2',
  clientId: 'c2',
  time: '18:00',
  status: 'countered',
  counterDate: '2026-03-05',
  counterTime: '10:00',
});
/**
 * The reason is a blank, so the row about it expects the general word «Отпуск». The last day still
 * counts: 5 March is taken, 6 March is free.
 */
const leave = { id: 'cl1', startDate: '2026-03-04', endDate: '2026-03-05', reason: ' ', createdAt: '' };
/**
 * Lasts from 09:30 to 10:30, so it covers the first half of the sample session, and a session at
 * 10:30 is free of it.
 */
const event = { id: 'ev1', title: 'Собрание', date: '2026-03-05', time: '09:30', durationMin: 60, createdAt: '' };
/**
 * Among 45-minute slots a session without a duration of its own takes 45 minutes, so 10:45 is free
 * after 10:00 and 10:30 is not. Slots of 90 minutes still count as an hour, which leaves 11:00
 * free.
 */
const slots = (slotDurationMinutes: number) => [aWorkingRule({ slotDurationMinutes })];

// Each row gives a title, the slices of state, the changes to the tested session and the names
// expected; an empty list means the hour is free. Ranges that only touch don't clash: two hours
// from 08:00 end at 10:00 and are free, from 08:30 they end at 10:30 and are not. A session saved
// at the same hour under the same id raises no warning again, unless it grows longer or comes back
// from being cancelled. The coach's own workout keeps its full hour even among 45-minute slots:
// from 09:15 it reaches 10:15.
it.each<[string, Partial<AppState>, Partial<Session>, string[]]>([
  ['another client', { sessions: [his()] }, {}, ['Борис']],
  ['who begins as this one ends', { sessions: [his({ time: '11:00' })] }, {}, []],
  ['who begins before a longer one ends', { sessions: [his({ time: '11:00' })] }, { durationHours: 1.5 }, ['Борис']],
  ['whose longer one has not ended', { sessions: [his({ time: '08:30', durationHours: 2 })] }, {}, ['Борис']],
  ['whose longer one has just ended', { sessions: [his({ time: '08:00', durationHours: 2 })] }, {}, []],
  ['after midnight', { sessions: [his({ date: '2026-03-06', time: '00:00' })] }, { time: '23:30' }, ['Борис']],
  ['who has cancelled', { sessions: [his({ status: 'cancelled' })] }, {}, []],
  ['who did not come', { sessions: [his({ status: 'no_show' })] }, {}, []],
  ['beside a session that is cancelled itself', { sessions: [his()] }, { status: 'cancelled' }, []],
  ['who has trained at that hour', { sessions: [his({ status: 'done' })] }, { status: 'done' }, ['Борис']],
  ['from a paper notebook', { sessions: [his({ fromNotebook: true })] }, {}, []],
  [
    'the client himself, half an hour earlier',
    { sessions: [aSession({ id: 'se2', time: '09:30' })] },
    {},
    ['Анна Смирнова'],
  ],
  ['both on one pair package', { sessions: [his({ contractId: 'ac1' })], activeContracts: [pair] }, {}, []],
  [
    'the partner, one of them on the package that he has bought next',
    {
      sessions: [his({ contractId: 'ac1' })],
      activeContracts: [pair, aContract({ id: 'ac2', clientId: 'c2', pairClientId: 'c1' })],
    },
    { contractId: 'ac2' },
    [],
  ],
  [
    'the partner on a package of his own',
    {
      sessions: [his({ contractId: 'ac2' })],
      activeContracts: [pair, aContract({ id: 'ac2', clientId: 'c2' })],
    },
    {},
    ['Борис'],
  ],
  ['whom he joins by consent', { sessions: [his()], bookingRequests: [joining] }, { id: 'se-1' }, []],
  [
    'whom the client before him has joined',
    { sessions: [his()], bookingRequests: [joining] },
    { id: 'se-1', clientId: 'c3' },
    ['Борис'],
  ],
  [
    'whom he joined, from half an hour later on',
    { sessions: [aSession({ id: 'se-1' }), his()], bookingRequests: [joining] },
    { id: 'se-1', time: '10:30' },
    ['Борис'],
  ],
  [
    'who has joined him by consent',
    { sessions: [aSession()], bookingRequests: [{ ...joining, status: 'confirmed', sessionId: 'se1' }] },
    { id: 'se2', clientId: 'c2' },
    [],
  ],
  ['an hour offered to another client', { bookingRequests: [offer] }, {}, ['Борис (предложено)']],
  ['an offer that was refused', { bookingRequests: [{ ...offer, status: 'withdrawn' }] }, {}, []],
  ["the client's own offer", { bookingRequests: [{ ...offer, clientId: 'c1' }] }, {}, []],
  ['an event', { coachEvents: [event] }, {}, ['Собрание']],
  ['an event that has ended', { coachEvents: [event] }, { time: '10:30' }, []],
  ['an event that allows bookings', { coachEvents: [{ ...event, allowBooking: true }] }, {}, []],
  ["the coach's own workout", { coachWorkouts: [aCoachWorkout({ time: '10:30' })] }, {}, ['Моя тренировка']],
  ['a leave without a reason', { coachLeavePeriods: [leave] }, {}, ['Отпуск']],
  ['a leave that is over', { coachLeavePeriods: [leave] }, { date: '2026-03-06' }, []],
  ['where it stands already', { sessions: [aSession(), his()] }, { comment: 'Спина' }, []],
  ['where it stands, but longer now', { sessions: [aSession(), his()] }, { durationHours: 2 }, ['Борис']],
  ['when it comes back', { sessions: [aSession({ status: 'cancelled' }), his()] }, {}, ['Борис']],
  [
    'in slots of 45 minutes, by the next client',
    { availabilityRules: slots(45), sessions: [his({ time: '10:45' })] },
    {},
    [],
  ],
  [
    'in slots of 45 minutes, by who begins before',
    { availabilityRules: slots(45), sessions: [his({ time: '10:30' })] },
    {},
    ['Борис'],
  ],
  [
    'in slots of 45 minutes, by the client himself, right after',
    { availabilityRules: slots(45), sessions: [aSession({ id: 'se2', time: '10:45' })] },
    {},
    [],
  ],
  [
    'in slots of 45 minutes, by an offer and an event that follow',
    {
      availabilityRules: slots(45),
      bookingRequests: [{ ...offer, counterTime: '09:15' }],
      coachEvents: [{ ...event, time: '10:45' }],
    },
    {},
    [],
  ],
  [
    "in slots of 45 minutes, by the coach's own workout",
    { availabilityRules: slots(45), coachWorkouts: [aCoachWorkout({ time: '09:15' })] },
    {},
    ['Моя тренировка'],
  ],
  ['in slots of 90 minutes', { availabilityRules: slots(90), sessions: [his({ time: '11:00' })] }, {}, []],
  ['with two at once', { sessions: [his()], coachEvents: [event] }, {}, ['Борис', 'Собрание']],
])('the hour is taken: %s', (_, slices, session, names) => {
  // The clients are in the state for every row, so ids can turn into names. The comparison is
  // ordered: in the last row the session comes before the event.
  expect(timeTakenBy(aSession(session), aState({ clients, ...slices }))).toEqual(names);
});

it('names the dates of a series, and the few that are left in words', () => {
  const days = ['05', '12', '19', '26'].map((day) => `2026-03-${day}`);
  // One session a week with its own id, four in all, so the warning takes its series form, which
  // groups dates by name. The leave of 4 and 5 March meets only the first of them.
  const series = days.map((date, index) => aSession({ id: `s${index}`, date }));
  const sessions = [his(), his({ id: 'se3', date: '2026-03-19' })];
  const diary = aState({ clients, sessions, coachLeavePeriods: [{ ...leave, reason: 'Море' }] });
  expect(overlapWarning(series, diary)).toBe('В это время: Борис — 5, 19\u00a0марта; Море — 5\u00a0марта');
  // Only 26 March is left, where nothing is booked, so the result is null and not an empty text.
  expect(overlapWarning(series.slice(3), diary)).toBeNull();
});

it('names the clients who are booked on the days of a leave', () => {
  // The client id is part of the session id because two sessions share 5 March.
  const onDay = (date: string, fields: Partial<Session> = {}) =>
    aSession({ id: `${date}${fields.clientId}`, date, ...fields });
  // 7 March is listed first, yet the dates must come out as 5, 7: sessions are sorted before they
  // are grouped by client. The cancelled one and the one on 8 March must not appear.
  const sessions = [
    onDay('2026-03-07'),
    onDay('2026-03-05', { clientId: 'c2' }),
    onDay('2026-03-05'),
    onDay('2026-03-06', { status: 'cancelled' }),
    onDay('2026-03-08'),
  ];
  const diary = aState({ clients, sessions });
  // Both ends of the period count, so 5 and 7 March are in.
  expect(bookedDuring('2026-03-05', '2026-03-07', diary)).toEqual([
    'Борис — 5\u00a0марта',
    'Анна Смирнова — 5, 7\u00a0марта',
  ]);
  // The only session that day is cancelled, and the result is an empty list, not null as with the
  // warnings.
  expect(bookedDuring('2026-03-06', '2026-03-06', diary)).toEqual([]);
});

it('names the clients whose sessions an event would take up', () => {
  // The cancelled session stands on 5 March as well, so it would show up in both texts if status
  // were ignored.
  const sessions = [aSession(), his({ date: '2026-03-12' }), his({ id: 'se3', status: 'cancelled' })];
  const books = aState({ clients, sessions });
  const dates = ['2026-03-05', '2026-03-12'];
  expect(eventOverlapWarning(event, dates.slice(0, 1), books)).toBe('В это время: Анна Смирнова');
  // The event's own date is 5 March, but each date in the list is tried with the event's time,
  // which is how the session on 12 March is found. With more than one date the text adds the days
  // to the names.
  expect(eventOverlapWarning(event, dates, books)).toBe(
    'В это время: Анна Смирнова — 5\u00a0марта; Борис — 12\u00a0марта',
  );
  // An event that allows bookings takes nobody's time, even on the same dates.
  expect(eventOverlapWarning({ ...event, allowBooking: true }, dates, books)).toBeNull();
});
