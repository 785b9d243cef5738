/** What the coach should know before he answers a request, and the time that he could offer in its place. */
import { addDays, toLocalDateString } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { formatRubles } from '@/model/money/amounts';
import {
  getPairBonusSettings,
  isPairBonusExcluded,
  type PairBonusSettings,
  pairBonusOnContract,
  personalContractToPay,
} from '@/model/money/bonus/pairBonusTerms';
import { sessionUnits } from '@/model/money/sessionUnits';
import { syncPairPartnerSession } from '@/model/money/sharing/pairSessions';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { overlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { DIARY_SLICES } from '@/model/schedule/overlaps/takenTime';
import { type BusyInterval, coachBusyIntervals, durationMinutesPatch } from '@/model/schedule/slots/busyIntervals';
import { firstFreeSlot } from '@/model/schedule/slots/daySlots';
import { adjacencyRule, gapHoursTooFar } from '@/model/schedule/slots/gapRule';
import { leadTimeCutoff } from '@/model/schedule/slots/leadTime';
import type { Moment } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { coachWorkoutAsSession } from '@/model/workouts/coach/coachWorkoutView';
import { lateRequestHours } from './newRequests';
import { answerToRequests, ownSessionsText } from './requestAnswer';
import { HOUR_PASSED_TEXT } from './requestLabels';
import { lacksPlannedSession, requestsAhead, requestsInForce, sessionOfRequest } from './requestLists';
import { sessionFromBookingRequest } from './requestSession';
import { promisedTime } from './requestStatus';
import { joinedSession, pairJoinConsentText } from './requestSummary';

/**
 * Bounds both the busy times that are gathered and the days that are searched. A day searched
 * beyond the gathered ones would look free.
 */
const COUNTER_DAYS_AHEAD = 28;

/**
 * The type below is derived from this list, so a slice that the review starts to read has to be
 * added here.
 */
export const REVIEW_SLICES = [...DIARY_SLICES, 'regulation', 'clientPolicyOverrides'] as const;

type ReviewBooks = Pick<AppState, (typeof REVIEW_SLICES)[number]>;

/**
 * Null in a text or number field means that there is nothing to tell. The flags are worked out
 * apart from one another: `canConfirm` doesn't look at `now`, so it can be true together with
 * `passed`.
 */
interface RequestReview {
  /** See `lacksPlannedSession`. */
  readonly stale: boolean;
  /** He may have held the session all the same. */
  readonly passed: boolean;
  /** False also when the client is in the middle of another session then. */
  readonly canConfirm: boolean;
  /** Who or what else takes the time. */
  readonly overlap: string | null;
  /** When his own sessions are that stand there already: he is not booked again. */
  readonly ownSessions: string | null;
  readonly pairNote: string | null;
  readonly pairBonus: string | null;
  /**
   * The lead time that the rule demands, not how early he asked: with a rule of 24 hours, a
   * request made 5 hours ahead gives 24.
   */
  readonly lateHours: number | null;
  /**
   * The length of the gap itself, such as 2.5, and null for a series.
   */
  readonly gapHours: number | null;
}

/** Of a single request, or of a series, which is mostly judged by its first one. */
export function reviewRequest(
  [request, ...rest]: readonly [BookingRequest, ...BookingRequest[]],
  books: ReviewBooks,
  now: Date,
): RequestReview {
  const { sessions, clients, regulation } = books;
  const policy = policyOfClient(regulation, books.clientPolicyOverrides, request.clientId);
  // Stays undefined for a booking, and for a change whose session is gone or now belongs to
  // another client. There is then no partner note either.
  const target = request.kind === 'book' ? undefined : sessionOfRequest(request, sessions);
  const gapRule = rest.length > 0 ? null : adjacencyRule(policy);
  // The whole series is answered at once. One date that can be booked or stands already is enough
  // for `canConfirm`, even if another date collides with his own session.
  const answer = answerToRequests([request, ...rest], books);
  // The text about joining somebody comes first. The partner note needs a session that exists
  // before and after the change, so it can speak just of a move or a cancellation.
  const pairNote =
    pairJoinConsentText(request, sessions, clients) ?? partnerNote(target, answer.booked[0]?.session, books);
  // Both can be null, as in a wish to cancel, and then no gap is measured.
  const { date, time } = request;
  // A series has passed when none of its hours is ahead: with two of three dates gone, `passed` is
  // still false. The bonus is worked out only beside a pair note. The gap takes minutes, so 1.5
  // units become 90.
  return {
    stale: lacksPlannedSession(request, sessions),
    passed: requestsAhead([request, ...rest], sessions, now).length === 0,
    canConfirm: answer.booked.length + answer.standing.length > 0,
    overlap: overlapWarning(
      answer.booked.map(({ session }) => session),
      books,
      rest.length > 0,
    ),
    ownSessions: ownSessionsText(answer),
    pairNote,
    pairBonus:
      pairNote && pairBonusLine(request, sessions, clients, books.activeContracts, getPairBonusSettings(regulation)),
    lateHours: lateRequestHours(request, leadTimeCutoff(policy, now)),
    gapHours:
      gapRule && date && time
        ? gapHoursTooFar(date, time, sessionUnits(request) * 60, busyTimes(request, books, date, date), gapRule, target)
        : null,
  };
}

/** Whose session moves or goes together with the one that the request is about. */
function partnerNote(target: Session | undefined, changed: Session | undefined, books: ReviewBooks): string | null {
  // The partner's session is derived from the target before and after the change, and its
  // resulting status tells a cancellation from a move. A change that can't be booked has no
  // `changed`, hence no note.
  const partner = target && changed && syncPairPartnerSession(target, changed, books);
  if (!partner) return null;
  const name = byId(books.clients).get(partner.clientId)?.name ?? 'Клиент';
  return `Вдвоём · ${partner.status === 'cancelled' ? 'отменится' : 'перенесётся'} и вторая тренировка: ${name}`;
}

/**
 * Gives the first slot that is free for the length he asked for, or null when the search finds
 * none. His own earlier offer doesn't block it, because `busyTimes` skips the reviewed request.
 */
export function suggestCounterOffer(request: BookingRequest, books: ReviewBooks, now: Date): Moment | null {
  const today = toLocalDateString(now);
  const busy = busyTimes(request, books, today, addDays(today, COUNTER_DAYS_AHEAD));
  const { durationMin } = durationMinutesPatch(request.durationHours);
  const slot = firstFreeSlot(
    books.availabilityRules,
    busy,
    today,
    toLocalTimeString(now),
    COUNTER_DAYS_AHEAD,
    durationMin,
  );
  return slot && { date: slot.dateISO, time: slot.startTime };
}

export function counterOfferWarning(
  request: BookingRequest,
  offer: Moment,
  books: ReviewBooks,
  now: Date,
): string | null {
  // A copy that reads as if he had agreed already, so that the checks below judge the offered time
  // and not the one he wanted first. The request itself stays as it is.
  const agreed = { ...request, status: 'accepted', counterDate: offer.date, counterTime: offer.time } as const;
  // Comes first, so an offer in the past is reported as such, whatever else stands at that hour.
  if (requestsAhead([agreed], books.sessions, now).length === 0) return HOUR_PASSED_TEXT;
  // Null when the session to change is gone or no longer planned; the warning is then null too.
  const session = sessionFromBookingRequest(agreed, books);
  return session && overlapWarning([session], books);
}

/** Beside what clients see as taken: the coach's own workouts, and the times that he has offered to others. */
function busyTimes(reviewed: BookingRequest, books: ReviewBooks, from: LocalDate, to: LocalDate): BusyInterval[] {
  // Turned into sessions, so that the same function can compute their intervals. One that isn't
  // planned leaves its hour free.
  const coachWorkouts = books.coachWorkouts
    .filter(({ status }) => status === 'planned')
    .map((workout) => coachWorkoutAsSession(workout));
  // An open request that lost its session holds no hour, even if a time was offered for it. The
  // reviewed request is left out by its id, or its own offer would count against it.
  const promised = requestsInForce(books.bookingRequests, books.sessions).flatMap((request): BusyInterval | [] => {
    const when = request.id === reviewed.id ? null : promisedTime(request);
    return when ? { date: when.date, startTime: when.time, ...durationMinutesPatch(request.durationHours) } : [];
  });
  // Leave periods go into the first call alone, as the second would merely repeat them. The
  // promised times keep their own dates and aren't cut to `from` and `to`.
  return [
    ...coachBusyIntervals(books.sessions, books.coachLeavePeriods, from, to, books.coachEvents),
    ...coachBusyIntervals(coachWorkouts, [], from, to),
    ...promised,
  ];
}

/** What each of the two would earn by training together. */
export function pairBonusLine(
  request: BookingRequest,
  sessions: readonly Session[],
  clients: readonly Client[],
  contracts: readonly Contract[],
  settings: PairBonusSettings | null,
): string | null {
  const other = joinedSession(request, sessions);
  if (!settings || !other) return null;
  // The one who asks is named first. A member without a client record or a contract to pay from is
  // dropped, and the other is still shown.
  const pieces = [request, other].flatMap((member) => {
    const client = byId(clients).get(member.clientId);
    const name = firstNameOf(client?.name) || 'клиенту';
    const contract = client && personalContractToPay(client, contracts);
    if (!contract) return [];
    // Stands before the amount, so that an excluded package is named with its reason, while an
    // amount of zero is passed over in silence.
    if (isPairBonusExcluded(contract, settings)) return `${name} — нет, блок «${contract.variantName}» без бонуса`;
    // Each amount follows the length of that member's own booking, which may differ from the
    // other's.
    const amount = pairBonusOnContract(contract, sessionUnits(member), settings);
    return amount > 0 ? `${name} ${formatRubles(amount)}` : [];
  });
  return pieces.length > 0 ? `бонус после тренировки: ${pieces.join(' · ')}` : null;
}
