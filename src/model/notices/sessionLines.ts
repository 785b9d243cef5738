import { sameValue } from '@/core/fields';
import { countWithPlural } from '@/core/text/plural';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import type { SessionExerciseOverride } from '@/model/records/workout';
import { bookingDeclinedText, counterOfferText } from '@/model/schedule/booking/clientRequestTexts';
import { BOOKING_KIND_EMOJI, BOOKING_KIND_LABELS } from '@/model/schedule/booking/requestLabels';
import { sessionOfRequest } from '@/model/schedule/booking/requestLists';
import { agreedRequestTime } from '@/model/schedule/booking/requestStatus';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime, isSameTime } from '@/model/sessions/sessionOrder';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';
import { requestNoticeHead } from './requestNotices';
import { clientSlots, collapseDigestLines, diffSeenSchedule, isAsAsked, requestsOfClient } from './scheduleChanges';

// The lines of a digest about the client's sessions, requests and plans.

const DIGEST_PLAN_MAX_LISTED = 3;

export function scheduleChangeLines(
  baseline: AppState,
  current: AppState,
  clientId: string,
  today: LocalDate,
): string[] {
  const { sessions } = current;
  if (sessionsOfClient(baseline.sessions, clientId) === sessionsOfClient(sessions, clientId)) return [];
  const bookingRequests = grantedSince(baseline, current, clientId);
  const seen = clientSlots(baseline.sessions, clientId, today);
  return collapseDigestLines(diffSeenSchedule({ seen, sessions, bookingRequests, todayISO: today, clientId }));
}

/** A wish that was granted before explains nothing that the coach has done since. */
function grantedSince(baseline: AppState, current: AppState, clientId: string): BookingRequest[] {
  const before = byId(baseline.bookingRequests);
  return requestsOfClient(current.bookingRequests, clientId).filter(
    ({ id, status }) => status === 'confirmed' && before.get(id)?.status !== 'confirmed',
  );
}

export function pairDropLines(baseline: AppState, current: AppState, clientId: string, today: LocalDate): string[] {
  if (baseline.sessions === current.sessions) return [];
  const othersAt = ({ sessions }: AppState, when: Session) =>
    sessionsOnDate(sessions, when.date).filter((other) => other.clientId !== clientId && other.time === when.time);
  return standingSessions(baseline, current, clientId, today)
    .filter(({ now }) => othersAt(baseline, now).some(({ status }) => status === 'planned'))
    .filter(({ now }) => othersAt(current, now).every(({ status }) => status === 'cancelled'))
    .map(
      ({ now }) =>
        `${formatSessionWhen(now)} — вдвоём не получится: второго клиента не будет, ваша тренировка остаётся`,
    );
}

export function planChangeLines(baseline: AppState, current: AppState, clientId: string, today: LocalDate): string[] {
  const read = ['sessions', 'programs', 'sessionExerciseOverrides', 'sessionExerciseOrders'] as const;
  if (read.every((slice) => baseline[slice] === current[slice])) return [];
  // In a live workout the client stands beside the coach and sees every change himself.
  const isLive = ({ id }: Session) => id === baseline.activeWorkoutSessionId || id === current.activeWorkoutSessionId;
  const changed = standingSessions(baseline, current, clientId, today)
    .filter(({ was, now }) => !sameValue(sessionPlanSignature(baseline, was), sessionPlanSignature(current, now)))
    .map(({ now }) => now)
    .filter((session) => !isLive(session));
  if (changed.length > DIGEST_PLAN_MAX_LISTED)
    return [`План обновлён у ${countWithPlural(changed.length, 'тренировки', 'тренировок', 'тренировок')}`];
  return changed.sort(compareByDateTime).map((session) => `План тренировки обновлён: ${formatSessionWhen(session)}`);
}

const overridesBySession = sliceIndex((override: SessionExerciseOverride) => override.sessionId);

/** What the client's plan is made of, to be compared with `sameValue`, which does not look into what is shared. */
function sessionPlanSignature(state: AppState, { id, programId, dayId }: Session): readonly unknown[] {
  const program = programId === null ? undefined : byId(state.programs).get(programId);
  return [
    programId,
    dayId,
    program?.days.find((day) => day.id === dayId)?.exercises ?? null,
    overridesBySession(state.sessionExerciseOverrides).get(id) ?? NONE,
    state.sessionExerciseOrders[id] ?? null,
  ];
}

/** The client's sessions ahead that are planned in both versions, at one and the same time. */
function standingSessions(baseline: AppState, current: AppState, clientId: string, today: LocalDate) {
  const before = byId(sessionsOfClient(baseline.sessions, clientId));
  return sessionsOfClient(current.sessions, clientId)
    .filter((now) => now.status === 'planned' && now.date >= today)
    .flatMap((now) => {
      const was = before.get(now.id);
      return was?.status === 'planned' && isSameTime(was, now) ? { was, now } : [];
    });
}

export function bookingOutcomeLines(baseline: AppState, current: AppState, clientId: string): string[] {
  if (baseline.bookingRequests === current.bookingRequests) return [];
  const before = byId(baseline.bookingRequests);
  return requestsOfClient(current.bookingRequests, clientId)
    .filter((request) => {
      const was = before.get(request.id)?.status;
      // That his accepted offer is confirmed is what the client expects; only its refusal is news.
      return (
        was === 'pending' ||
        (was === 'accepted' && (request.status === 'declined' || !isKept(request, baseline, current)))
      );
    })
    .map((request) => outcomeLine(request, baseline, current))
    .filter((line) => line !== '');
}

/** The head is told from the baseline, where a moved session still stands at its old time. */
function outcomeLine(request: BookingRequest, baseline: AppState, current: AppState): string {
  const { kind, status } = request;
  if (status === 'countered') return counterOfferText(request);
  if (status !== 'confirmed' && status !== 'declined') return '';
  const head = requestNoticeHead(request, baseline.sessions);
  if (status === 'confirmed' && isKept(request, baseline, current)) return `${head} — тренер подтвердил`;
  if (kind === 'book') return hasHour(request, current.sessions) ? '' : `${head} — тренер отклонил`;
  const target = sessionOfRequest(request, current.sessions);
  // Only of a session that still stands may he read that it does.
  if (target?.status !== 'planned') return `${head} — тренер отклонил`;
  return `${BOOKING_KIND_EMOJI[kind]} ${BOOKING_KIND_LABELS[kind]} ${bookingDeclinedText(request, target)}`;
}

/** The coach may take back his yes before it is told. What the client has been granted since doesn't take it back. */
function isKept(request: BookingRequest, baseline: AppState, current: AppState): boolean {
  const session = sessionOfRequest(request, current.sessions);
  const later = grantedSince(baseline, current, request.clientId).filter(
    ({ targetSessionId, createdAt }) => session?.id === targetSessionId && createdAt > request.createdAt,
  );
  return [request, ...later].some((wish) => isAsAsked(wish, session));
}

/** The coach has moved the booked hour or entered one himself, of which the changes of the schedule tell. */
function hasHour(request: BookingRequest, sessions: readonly Session[]): boolean {
  const when = agreedRequestTime(request);
  return sessionsOfClient(sessions, request.clientId).some(
    (session) =>
      session.status !== 'cancelled' && (session.id === request.sessionId || (when && isSameTime(session, when))),
  );
}
