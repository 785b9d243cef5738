/*
 * Runs the review of booking requests against small sample states that differ from the defaults in
 * just the slice under test. Each call gets the same fixed moment, so the results don't depend on
 * the real clock. The cases go from the request through the review functions to the fields or
 * texts they return, with the Russian wording and the amounts compared as the coach would read
 * them.
 */
import { expect, it } from 'vitest';
import { durationHoursPatch } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aBookingRequest,
  aCancelRequest,
  aClient,
  aCoachWorkout,
  aContract,
  aSession,
  aState,
  aWorkingRule,
} from '@/model/testing/samples';
import { pairBonusLine, reviewRequest, suggestCounterOffer } from './requestReview';

/**
 * Months count from zero, so this is 4 March 2026 at 20:00 local time, the evening before the day
 * on which the offers are expected.
 */
const EVE = new Date(2026, 2, 4, 20);

// The third column is the start of the first free slot. An accepted offer of two hours from 09:00
// pushes it to 11:00, while a cancelled workout takes no time.
it.each<[string, Partial<AppState>, string | undefined]>([
  ['a free day', {}, '09:00'],
  ["the coach's own workout", { coachWorkouts: [aCoachWorkout({ time: '09:00' })] }, '10:00'],
  ['a cancelled own workout', { coachWorkouts: [aCoachWorkout({ time: '09:00', status: 'cancelled' })] }, '09:00'],
  [
    'an offer that another client has accepted',
    {
      bookingRequests: [
        aBookingRequest({
          id: 'br2',
          status: 'accepted',
          counterDate: '2026-03-05',
          counterTime: '09:00',
          durationHours: 2,
        }),
      ],
    },
    '11:00',
  ],
  ['no working hours', { availabilityRules: [] }, undefined],
])('the other time that is offered: %s', (_, slices, time) => {
  // The slices are spread last, so that the row without working hours can replace the default
  // rule.
  const books = aState({ availabilityRules: [aWorkingRule()], ...slices });
  expect(suggestCounterOffer(aBookingRequest(), books, EVE)?.time).toBe(time);
});

it('a request about a session that is no longer planned, or no longer his, is stale', () => {
  const isStale = (sessions: AppState['sessions']) =>
    reviewRequest([aCancelRequest()], aState({ sessions }), EVE).stale;
  const others = [aSession({ status: 'done' }), aSession({ clientId: 'c2' })];
  // In order: a planned session, none at all, one that is done, and one that belongs to another
  // client.
  expect([[aSession()], [], ...others.map((session) => [session])].map(isStale)).toEqual([false, true, true, true]);
});

it('tells of the gap that a single booking would leave', () => {
  const books = aState({
    regulation: {
      ...defaultRegulation(),
      enabledClauses: ['booking_adjacency'],
      bookingGapRule: 'warn',
      bookingMaxGapHours: 1,
    },
    sessions: [aSession({ time: '09:00' })],
  });
  const request = aBookingRequest({ time: '12:30' });
  // The hour from 09:00 ends at 10:00, which leaves 2.5 hours until 12:30, above the 1 allowed.
  // Two requests count as a series, for which no gap is measured.
  expect(
    [reviewRequest([request], books, EVE), reviewRequest([request, request], books, EVE)].map(
      ({ gapHours }) => gapHours,
    ),
  ).toEqual([2.5, null]);
});

it.each([
  ['move', aBookingRequest({ kind: 'reschedule', targetSessionId: 'se1', time: '12:00' }), 'перенесётся'],
  ['cancel', aCancelRequest(), 'отменится'],
])('a request to %s an hour of a pair names whose session follows', (_, request, follows) => {
  // Both sessions carry the contract that names c2 as the partner.
  const books = aState({
    clients: [aClient(), aClient({ id: 'c2', name: 'Олег Белов' })],
    activeContracts: [aContract({ pairClientId: 'c2' })],
    sessions: [aSession({ contractId: 'ac1' }), aSession({ id: 'se2', clientId: 'c2', contractId: 'ac1' })],
  });
  expect(reviewRequest([request], books, EVE).pairNote).toBe(`Вдвоём · ${follows} и вторая тренировка: Олег Белов`);
});

it('names what each of a pair earns', () => {
  const line = pairBonusLine(
    aBookingRequest({ sharedWithSessionId: 'se1' }),
    [aSession({ clientId: 'c2' })],
    [aClient(), aClient({ id: 'c2', name: 'Олег Белов' })],
    [aContract({ serviceVariantId: 'sv1' }), aContract({ id: 'ac2', clientId: 'c2', priceSnapshot: 15000 })],
    { percent: 25, capPercent: 50, days: 90, excludedVariantIds: ['sv1'] },
  );
  // Олег's 375 is 25 percent of 1500, a tenth of his 15000. Анна's variant is on the excluded
  // list. The \s matches a non-breaking space too.
  expect(line).toMatch(/^бонус после тренировки: Анна — нет, блок «10 занятий» без бонуса · Олег 375\s₽$/);
});

it.each<[string, Partial<Session>, Partial<Session>, object]>([
  ['on another day', {}, { date: '2026-03-06' }, { canConfirm: true, ownSessions: null }],
  ['that he asks for', {}, {}, { canConfirm: true, ownSessions: '10:00' }],
  ['that begins earlier', {}, { time: '09:30' }, { canConfirm: false, ownSessions: '09:30' }],
  ['that is shorter', { durationHours: 1.5 }, {}, { canConfirm: false, ownSessions: '10:00' }],
])('a client is not booked beside his own session %s', (_, asked, own, review) => {
  const books = aState({ sessions: [aSession(own)] });
  expect(
    reviewRequest([aBookingRequest({ id: 'br-2', ...durationHoursPatch(asked.durationHours) })], books, EVE),
  ).toMatchObject(review);
});
