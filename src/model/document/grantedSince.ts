import { findContract } from '@/model/money/contracts/contractIndex';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { nearDates, takesTime } from '@/model/schedule/overlaps/takenTime';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { sessionsOverlap } from '@/model/sessions/sessionsOverlap';
import { byId } from '@/model/slices/sliceIndex';
import type { StoredDocument } from './storedDocument';

/**
 * The ids of the requests that clients were granted after the backup, and of what was written for them. The server
 * keeps the coach's yes, and nobody is asked again: so what it has brought must stay too. The same holds for the cards
 * of those who have joined since by the coach's link, and for the hours of those who have left him: they stay free.
 */
export function grantedSince(
  backup: StoredDocument,
  current: AppState,
  accountClientIds: ReadonlySet<string>,
): ReadonlySet<string> {
  const bookings = since(backup.bookingRequests, current.bookingRequests, 'confirmed');
  const claims = since(backup.paymentClaims, current.paymentClaims, 'confirmed');
  const packages = since(backup.packagePurchases, current.packagePurchases, 'confirmed');
  const programs = [
    ...since(backup.programPurchases, current.programPurchases, 'active'),
    ...since(backup.programPurchases, current.programPurchases, 'refunded'),
  ];
  const friends = since(backup.friendRequests, current.friendRequests, 'accepted');

  const known = byId(backup.clients);
  const joined = current.clients.filter(({ id }) => accountClientIds.has(id) && !known.has(id));
  const booked = bookings.flatMap(({ sessionId }) => byId(current.sessions).get(sessionId ?? '') ?? []);
  const ofPartners = booked.flatMap((session) => partnerSessions(session, current));
  const sessions = [...booked, ...ofPartners, ...givenUpByLeavers(backup, current)];
  return new Set([
    ...[...bookings, ...claims, ...packages, ...programs, ...friends, ...joined, ...sessions].map(({ id }) => id),
    ...friends.flatMap(({ clientId }) => clientId ?? []),
  ]);
}

/**
 * The ids of the sessions that the restored document has from the backup at an hour which has since passed to one that it
 * has kept. Two who had the hour together, then or now, have it together again.
 */
export function hoursGivenAway(
  restored: readonly Session[],
  backup: readonly Session[],
  current: readonly Session[],
): readonly string[] {
  const [then, now] = [byId(backup), byId(current)];
  const kept = restored.filter((session) => now.get(session.id) === session && takesTime(session));
  const hasLost = (session: Session) =>
    nearDates(session.date)
      .flatMap((date) => sessionsOnDate(kept, date))
      .some(
        (other) =>
          sessionsOverlap(session, other) &&
          !takesHourOf(other, now.get(session.id)) &&
          !takesHourOf(session, then.get(other.id)),
      );
  return restored.flatMap((session) =>
    session.status === 'planned' && now.get(session.id) !== session && hasLost(session) ? [session.id] : [],
  );
}

function takesHourOf(other: Session, session: Session | undefined): boolean {
  return session !== undefined && takesTime(session) && sessionsOverlap(session, other);
}

function since<T extends { readonly id: string; readonly status: string }>(
  backup: readonly T[] = [],
  current: readonly T[],
  granted: T['status'],
): readonly T[] {
  const earlier = byId(backup);
  return current.filter(({ id, status }) => status === granted && earlier.get(id)?.status !== granted);
}

function partnerSessions(session: Session, { activeContracts, sessions }: AppState): readonly Session[] {
  const contract = findContract(activeContracts, session.contractId);
  return contract ? pairSlotPartnerSessions(session, contract, sessions) : [];
}

function givenUpByLeavers(backup: StoredDocument, { clients, sessions }: AppState): readonly Session[] {
  const leavers = byId(clients.filter(({ hasLeft }) => hasLeft));
  return backup.sessions.filter(
    ({ id, clientId }) => leavers.has(clientId) && byId(sessions).get(id)?.status === 'cancelled',
  );
}
