/** What takes up an hour that the coach is about to give away. */
import { addDays } from '@/core/dates/localDate';
import { isImportedSession } from '@/model/money/charges/contractChoice';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import { pairContractOfSession } from '@/model/money/sharing/pairSessions';
import { contractIncludesClient, isForSamePeople } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { BookingRequest, CoachEvent } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { requestsInForce } from '@/model/schedule/booking/requestLists';
import { sessionIdFromRequestId } from '@/model/schedule/booking/requestSession';
import { promisedTime } from '@/model/schedule/booking/requestStatus';
import { coachWorkoutsAsSessions, coachWorkoutsOnDate } from '@/model/schedule/calendar/calendarDays';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { hoursTaken } from '@/model/schedule/hours/workingDay';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { sessionsOverlap } from '@/model/sessions/sessionsOverlap';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';

export const DIARY_SLICES = [
  'sessions',
  'clients',
  'activeContracts',
  'services',
  'serviceVariants',
  'bookingRequests',
  'coachEvents',
  'coachWorkouts',
  'coachLeavePeriods',
  'availabilityRules',
] as const;

/** All that can stand in the way of a session. */
export type Diary = Pick<AppState, (typeof DIARY_SLICES)[number]>;
type WorkingHours = Pick<Diary, 'availabilityRules'>;

const eventsByDate = sliceIndex((event: CoachEvent) => event.date);

/**
 * The names of what the session would stand beside. Silent about clients who mean to train together, and about a
 * session that stays where it is. An accepted offer is booked without the coach only where there are none.
 */
export function timeTakenBy(session: Session, diary: Diary): readonly string[] {
  if (!takesTime(session) || staysInPlace(session, diary)) return NONE;
  const clients = byId(diary.clients);
  const leaves = diary.coachLeavePeriods.filter(
    ({ startDate, endDate }) => startDate <= session.date && session.date <= endDate,
  );
  return [
    ...new Set([
      ...nearDates(session.date)
        .flatMap((date) => trainingsOn(date, diary))
        .filter((other) => isInTheWay(other, session, diary) && !trainTogether(session, other, diary))
        .map((other) => sessionTitle(other, clients)),
      ...requestsInForce(diary.bookingRequests, diary.sessions)
        .filter((request) => isPromised(request, session, diary))
        .map((request) => `${sessionTitle(request, clients)} (предложено)`),
      ...nearDates(session.date)
        .flatMap((date) => eventsByDate(diary.coachEvents).get(date) ?? NONE)
        .filter((event) => !event.allowBooking && sessionsOverlap(withHours(session, diary), lengthOfEvent(event)))
        .map(({ title }) => title),
      ...leaves.map(({ reason }) => reason.trim() || 'Отпуск'),
    ]),
  ];
}

/** The client's own session at that time: he can't come to two. */
export function ownSessionThen(
  session: Session,
  diary: Pick<Diary, 'sessions' | 'availabilityRules'>,
): Session | undefined {
  if (!takesTime(session)) return undefined;
  return nearDates(session.date)
    .flatMap((date) => sessionsOnDate(diary.sessions, date))
    .find((other) => other.clientId === session.clientId && isInTheWay(other, session, diary));
}

/** What begins late in the evening may run past midnight. */
export function nearDates(date: LocalDate): LocalDate[] {
  return [-1, 0, 1].map((days) => addDays(date, days));
}

function trainingsOn(date: LocalDate, { sessions, coachWorkouts }: Diary): Session[] {
  return [...sessionsOnDate(sessions, date), ...coachWorkoutsAsSessions(coachWorkoutsOnDate(coachWorkouts, date))];
}

/** A client who trains alone or did not come leaves the coach his hour. */
export function takesTime(session: Session): boolean {
  return (session.status === 'planned' || session.status === 'done') && !isImportedSession(session);
}

function isInTheWay(other: Session, session: Session, hours: WorkingHours): boolean {
  return (
    other.id !== session.id && takesTime(other) && sessionsOverlap(withHours(other, hours), withHours(session, hours))
  );
}

function staysInPlace(session: Session, { sessions, coachWorkouts }: Diary): boolean {
  const stored = byId(sessions).get(session.id) ?? byId(coachWorkoutsAsSessions(coachWorkouts)).get(session.id);
  return (
    stored !== undefined &&
    takesTime(stored) &&
    stored.clientId === session.clientId &&
    isSameTime(stored, session) &&
    sessionUnits(stored) === sessionUnits(session)
  );
}

function isPromised(request: BookingRequest, session: Session, hours: WorkingHours): boolean {
  const offer = promisedTime(request);
  return (
    offer !== null &&
    request.clientId !== session.clientId &&
    sessionsOverlap(withHours(session, hours), withHours({ ...request, ...offer }, hours))
  );
}

/** They are a couple, on whichever of its packages, or one has asked the other for this very time and he agreed. */
function trainTogether(session: Session, other: Session, diary: Diary): boolean {
  const [ofPair, ofOther] = [pairPackageOf(session, diary), pairPackageOf(other, diary)];
  if (ofPair && ofOther && isForSamePeople(ofPair, ofOther)) return true;
  const both = [session, other];
  const isTheirs = ({ id, clientId, sessionId, sharedWithSessionId }: BookingRequest) =>
    both.some((host) => host.id === sharedWithSessionId) &&
    both.some((guest) => guest.id === (sessionId ?? sessionIdFromRequestId(id)) && guest.clientId === clientId);
  return isSameTime(session, other) && diary.bookingRequests.some(isTheirs);
}

function pairPackageOf(session: Session, diary: Diary): Contract | undefined {
  const contract = findContract(diary.activeContracts, session.contractId) ?? pairContractOfSession(session, diary);
  return contract?.pairClientId && contractIncludesClient(contract, session.clientId) ? contract : undefined;
}

/** The coach's own training is no slot: it lasts an hour, and whoever books into its end is named. */
function withHours(
  session: Pick<Session, 'clientId' | 'date' | 'time' | 'durationHours'>,
  { availabilityRules }: WorkingHours,
) {
  const { clientId, date, time } = session;
  const isOwn = clientId === COACH_SELF_CLIENT_ID;
  return { date, time, durationHours: isOwn ? session.durationHours : hoursTaken(session, availabilityRules) };
}

function lengthOfEvent(event: CoachEvent) {
  return { date: event.date, time: event.time, durationHours: event.durationMin / 60 };
}
