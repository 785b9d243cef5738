/*
 * Gives the first client a finished session whose hour a second client shares, then stores that
 * agreement. withSharedHour leaves the given state untouched and returns a copy with the guest's
 * session moved and a confirmed booking request linking the two; without a fitting pair it returns
 * the state as it came. storeAgreements finds its rows by sharedWithSessionId alone, so it must
 * get the state that the first step returned.
 */
import { addDays } from '@/core/dates/localDate';
import { toDbId } from '@/core/ids/dbIds';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import type { Queries } from '../../../backend/local/database';
import { instantAt, type Scene } from '../document/scene';
import { insert } from '../storeCoach';

/** So many at the head of the list of clients use the application, and can agree on an hour in it. */
const APP_USERS = 6;

/** Not long ago another client joined the first one's hour instead of coming later, and both have a bonus for it. */
export function withSharedHour({ chance }: Scene, state: AppState): AppState {
  const [host, ...others] = state.clients.slice(0, APP_USERS);
  // The host is left out, so he cannot be found as his own guest.
  const guestIds = new Set(others.map(({ id }) => id));
  // A session counts only when it is done and its contract is the client's own and not a pair's. A
  // contract that is not found fails the test too.
  const paysForHimself = ({ status, clientId, contractId }: Session) => {
    const contract = findContract(state.activeContracts, contractId);
    return status === 'done' && contract?.clientId === clientId && !contract.pairClientId;
  };
  const shared = sessionsOfClient(state.sessions, host?.id ?? '')
    .filter(paysForHimself)
    .flatMap((hour) => {
      // Only the guest's time will change, so he must already have a session on that date, with as
      // many units as the host's.
      const joining = sessionsOnDate(state.sessions, hour.date).find(
        (it) => guestIds.has(it.clientId) && paysForHimself(it) && sessionUnits(it) === sessionUnits(hour),
      );
      return joining ? { hour, joining } : [];
    })
    .at(-1);
  if (!shared) return state;

  const { hour, joining } = shared;
  const { date, time } = hour;
  // For an hour on the 10th, the request is made on the 8th at 19:10 and confirmed at 20:00 the
  // same evening.
  const asked = addDays(date, -2);
  const request: BookingRequest = {
    id: chance.id('br'),
    clientId: joining.clientId,
    kind: 'book',
    date,
    time,
    targetSessionId: null,
    status: 'confirmed',
    createdAt: instantAt(asked, '19:10'),
    resolvedAt: instantAt(asked, '20:00'),
    sessionId: joining.id,
    counterDate: null,
    counterTime: null,
    sharedWithSessionId: hour.id,
  };
  // The guest's session is recognised by identity, so sessionsOnDate has to hand out the very
  // objects of state.sessions. The new time can change its place, hence the sorting, and an older
  // request for that session gives way to this one.
  return {
    ...state,
    sessions: state.sessions.map((it) => (it === joining ? { ...joining, time } : it)).sort(compareByDateTime),
    bookingRequests: [...state.bookingRequests.filter(({ sessionId }) => sessionId !== joining.id), request],
  };
}

/** Their agreement, which the coach's document knows only by the booking that came of it. */
export async function storeAgreements(tx: Queries, coachId: string, { bookingRequests }: AppState): Promise<void> {
  // The row takes the booking request's id as its own, and its window begins and ends at the
  // agreed time.
  const rows = bookingRequests.flatMap(({ id, clientId, date, time, createdAt, sharedWithSessionId }) =>
    sharedWithSessionId
      ? {
          id: toDbId(id),
          coach_id: coachId,
          client_id: toDbId(clientId),
          slot_date: date,
          window_start: time,
          window_end: time,
          status: 'agreed',
          agreed_time: time,
          booking_request_id: toDbId(id),
          partner_session_id: toDbId(sharedWithSessionId),
          created_at: createdAt,
        }
      : [],
  );
  // Without shared requests the list is empty and insert sends no query.
  await insert(tx, 'public.join_requests', rows);
}
