/*
 * Checks which workouts and days the calendar picks and how it names a week, with dates around the
 * turn of a month or year.
 */
import { expect, it } from 'vitest';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { aClient, aCoachWorkout, aSession } from '@/model/testing/samples';
import { clientWorkoutsRange, formatWeekRange, shownClientWorkouts, upcomingSessions } from './calendarDays';

const TODAY = '2026-03-05';

it("lists the five nearest planned workouts from this minute on, the coach's own among them", () => {
  // The days go in backwards, so the expected order proves the sorting. Six entries lie ahead, and
  // the limit of five cuts off the 9th.
  const later = ['09', '08', '07', '06'].map((day) => aSession({ id: day, date: `2026-03-${day}` }));
  const sessions = [
    ...later,
    aSession({ id: 'now' }),
    aSession({ time: '09:59' }),
    aSession({ time: '11:00', status: 'cancelled' }),
  ];
  // Month 2 is March, since `Date` counts months from zero.
  const upcoming = upcomingSessions(
    { sessions, coachWorkouts: [aCoachWorkout({ time: '18:00' })] },
    new Date(2026, 2, 5, 10),
  );
  expect(upcoming.map(({ id }) => id)).toEqual(['now', 'cw1', '06', '07', '08']);
});

it("shows of the clients' own workouts what was begun or done, unless the client is deleted", () => {
  const startedAt = '2026-03-05T07:00:00Z';
  const workout = (id: string, fields: Partial<ClientWorkout>) => ({
    id,
    clientId: 'c1',
    date: TODAY,
    exercises: [],
    ...fields,
  });
  // An archived client's workouts stay visible; those of a deleted one do not, even when begun.
  const clients = [aClient({ status: 'archived' }), aClient({ id: 'c2', status: 'deleted' })];
  const workouts = [
    workout('begun', { startedAt }),
    workout('done', { completedAt: startedAt }),
    workout('planned', {}),
    workout('tomorrow', { startedAt, date: '2026-03-06' }),
    workout('deleted', { startedAt, clientId: 'c2' }),
  ];
  expect(shownClientWorkouts(workouts, clients, TODAY).map(({ id }) => id)).toEqual(['begun', 'done']);
  // The range reaches six days before 1 March and five days past 1 April.
  expect(clientWorkoutsRange('2025-03-01')).toEqual({ from: '2025-02-23', to: '2025-04-06' });
});

it('names a week inside a month and across the new year', () => {
  // The second week lies in two years and takes the year of its Sunday.
  expect(['2025-03-03', '2025-12-29'].map(formatWeekRange)).toEqual(['3–9 марта 2025', '29 декабря – 4 января 2026']);
});
