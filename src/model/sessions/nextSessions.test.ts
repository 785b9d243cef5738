/*
 * Checks the search for coming planned sessions, and the count of days since a client last
 * trained.
 */
import { expect, test } from 'vitest';
import { aClient, aSession } from '@/model/testing/samples';
import { daysSinceLastHeldSession, nextPlannedSessionAfter, upcomingClientSessions } from './nextSessions';

test("the next planned session is anybody's; the upcoming ones are one client's", () => {
  // The list is out of order on purpose of the test: the later 'tomorrow' comes first, yet 'se1'
  // must lead the result. The cancelled and the past session must both drop out.
  const sessions = [
    aSession({ id: 'tomorrow', date: '2026-03-06', time: '08:00' }),
    aSession({ id: 'other', clientId: 'c2', time: '12:00' }),
    aSession({ id: 'cancelled', time: '11:00', status: 'cancelled' }),
    aSession({ id: 'yesterday', date: '2026-03-04' }),
    aSession(),
  ];
  expect(nextPlannedSessionAfter(sessions, 'se1', '2026-03-05')?.id).toBe('other');
  expect(upcomingClientSessions(sessions, 'c1', '2026-03-05').map(({ id }) => id)).toEqual(['se1', 'tomorrow']);
});

// A no-show is not held, so its count runs from the joining day: 20 to 30 March is 10. From 29 to
// 30 March must be a whole day, even where the clock change shortens it.
test.each([
  ['done', '2026-03-30', 0],
  ['solo', '2026-03-29', 1],
  ['no_show', '2026-03-29', 10],
] as const)('days since a session %s on %s, across the clock change', (status, date, days) => {
  const client = aClient({ joinedAt: '2026-03-20' });
  expect(daysSinceLastHeldSession([aSession({ status, date })], client, '2026-03-30')).toBe(days);
});
