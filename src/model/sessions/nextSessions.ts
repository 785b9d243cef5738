/*
 * Finds planned sessions from a given day on, for everyone or for one client, and counts the days
 * since a client last trained. The searches share `plannedFrom`, whose soonest-first order lets
 * them take the first match.
 */
import { daysBetween } from '@/core/dates/localDate';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { heldSessionsNewestFirst } from './heldSessions';
import { sessionsOfClient } from './sessionIndex';
import { compareByDateTime } from './sessionOrder';

/** The coach's next session, of whichever client. */
export function nextPlannedSessionAfter(
  sessions: readonly Session[],
  sessionId: string,
  date: LocalDate,
): Session | undefined {
  // Without the id test, a session that is itself still planned would be found as its own
  // successor.
  return plannedFrom(sessions, date).find(({ id }) => id !== sessionId);
}

export function upcomingClientSessions(sessions: readonly Session[], clientId: string, date: LocalDate): Session[] {
  // The client index narrows the list first, so only his sessions are filtered and sorted.
  return plannedFrom(sessionsOfClient(sessions, clientId), date);
}

export function nextClientSession(
  sessions: readonly Session[],
  clientId: string,
  date: LocalDate,
): Session | undefined {
  return upcomingClientSessions(sessions, clientId, date)[0];
}

/** A client who has not trained yet counts from the day he joined. */
export function daysSinceLastHeldSession(
  sessions: readonly Session[],
  client: Pick<Client, 'id' | 'joinedAt'>,
  today: LocalDate,
): number {
  // The list is newest first, so its first entry is the last workout; when it is empty, `joinedAt`
  // steps in.
  return daysBetween(heldSessionsNewestFirst(sessions, client.id)[0]?.date ?? client.joinedAt, today);
}

function plannedFrom(sessions: readonly Session[], date: LocalDate): Session[] {
  // Only the day is compared, so a session planned for an earlier hour of `date` is still
  // included. `filter` has made a new list, which `sort` may reorder without touching the slice.
  return sessions.filter((session) => session.status === 'planned' && session.date >= date).sort(compareByDateTime);
}
