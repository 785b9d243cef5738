/*
 * Puts a client's booking requests into short Russian lines. `bookingRequestWhen` works out the
 * old and the new time of one request, `fromToText` joins them with an arrow, and the summaries
 * set a label or a question before the result. When several requests come together, their grouping
 * into series decides which wording is used. The last two functions deal with a request to train
 * beside another client and look up that client's session by its id. Nothing here changes a
 * request or a session; the lists are passed in and read.
 */
import { WEEKDAY_SHORT_LOWER } from '@/core/dates/calendarNames';
import { formatDayMonth, formatPastDate } from '@/core/dates/dateTexts';
import { weekdayOf } from '@/core/dates/localDate';
import { formatTrainingCount } from '@/core/text/plural';
import { durationHoursPatch, formatSessionTimeRange } from '@/model/money/sessionUnits';
import type { Client } from '@/model/records/client';
import type { BookingKind, BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { WEEKDAY_CHOICES } from '@/model/schedule/recurrence';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { BOOKING_KIND_ASK_TEXTS, BOOKING_KIND_LABELS } from './requestLabels';
import { groupBookingSeries, sessionOfRequest, sortRequestsByDate } from './requestLists';
import { agreedRequestTime } from './requestStatus';

const SESSION_GONE = 'тренировка удалена';

interface RequestWhen {
  /** Only a move has an old time. */
  readonly from: string | null;
  readonly to: string;
}

/** Given today, a past day of an earlier year has its year. */
export function bookingRequestWhen(
  request: BookingRequest,
  sessions: readonly Session[],
  today?: LocalDate,
): RequestWhen {
  // After the client accepts the coach's offer, this is the offered time, so the texts below
  // follow it rather than the first wish.
  const agreed = agreedRequestTime(request);
  const next = agreed && { ...agreed, ...durationHoursPatch(request.durationHours) };
  const to = next ? timeText(next, today) : '';
  if (request.kind === 'book') return { from: null, to };

  // The session may be missing from the list. A cancellation then says so, and a move can still
  // fall back on its recorded prior time.
  const target = sessionOfRequest(request, sessions);
  if (request.kind === 'cancel') return { from: null, to: target ? timeText(target, today) : SESSION_GONE };

  const { priorDate, priorTime } = request;
  // The spread of `target` comes first, so the prior date and time win while the session's other
  // fields, its length among them, stay for the time range. Spreading a missing target adds
  // nothing.
  const prior = priorDate && priorTime ? { ...target, date: priorDate, time: priorTime } : undefined;
  const old = prior ?? target;
  if (!old) return { from: SESSION_GONE, to };
  // A move without a new time also leaves here, because undefined differs from the old date. Below
  // this line `next` is known to exist and to fall on the same day.
  if (next?.date !== old.date) return { from: timeText(old, today), to };
  // The session has been moved already, and nothing tells where it stood.
  if (!prior && old.time === next.time) return { from: null, to };
  // The day is the same, so it is written once, on the left: «чт 5 марта · 10:00 → 12:00».
  return { from: timeText(old, today), to: formatSessionTimeRange(next) };
}

function timeText(when: Pick<Session, 'date' | 'time' | 'durationHours'>, today?: LocalDate): string {
  return `${WEEKDAY_SHORT_LOWER[weekdayOf(when.date)]} ${dayText(when.date, today)} · ${formatSessionTimeRange(when)}`;
}

/** The coming January is no riddle, and its year would only lengthen the line. */
function dayText(date: LocalDate, today = date): string {
  // Without `today` the date is compared with itself and is not past, so the short form without
  // the past-date rules is used.
  return date < today ? formatPastDate(date, today) : formatDayMonth(date);
}

function fromToText(request: BookingRequest, sessions: readonly Session[], today?: LocalDate): string {
  const { from, to } = bookingRequestWhen(request, sessions, today);
  return from ? `${from} → ${to}` : to;
}

/** «Перенос: чт 5 марта · 10:00 → 12:00» */
export function bookingRequestSummary(request: BookingRequest, sessions: readonly Session[]): string {
  return `${BOOKING_KIND_LABELS[request.kind]}: ${fromToText(request, sessions)}`;
}

/** «пн, чт · 10:00 · 8 тренировок, 2 марта – 26 марта» */
export function bookingSeriesSummary(series: readonly BookingRequest[], today?: LocalDate): string {
  // Cancellations drop out before the count and the date span are taken, so the number of
  // trainings covers the remaining requests.
  const dated = sortRequestsByDate(series).filter((request) => request.kind !== 'cancel');
  const first = dated[0];
  const last = dated.at(-1);
  if (!first || !last) return '';
  // Filtering the fixed list of choices names a weekday once and in that list's order, however
  // many dates fall on it.
  const weekdays = WEEKDAY_CHOICES.filter(({ value }) => dated.some(({ date }) => weekdayOf(date) === value));
  return [
    weekdays.map(({ value }) => WEEKDAY_SHORT_LOWER[value]).join(', '),
    formatSessionTimeRange(first),
    `${formatTrainingCount(dated.length)}, ${dayText(first.date, today)} – ${dayText(last.date, today)}`,
  ].join(' · ');
}

interface SummaryPart {
  readonly text: string;
  /** The piece is drawn in the colour of this kind. */
  readonly kind?: BookingKind;
}

/** The coach's one line about all that a client asks for. */
export function bookingRequestSummaryParts(
  requests: readonly BookingRequest[],
  sessions: readonly Session[],
  today?: LocalDate,
  gender?: Client['gender'],
): SummaryPart[] {
  const [first] = requests;
  if (!first) return [];
  const seriesCount = groupBookingSeries(requests).length;
  if (seriesCount > 1) {
    // Two series of the same kind name it once, while the number in the first piece still counts
    // both.
    const kinds = [...new Set(requests.map(({ kind }) => kind))];
    return kinds.flatMap((kind, index) => [
      { text: index === 0 ? `Заявок: ${seriesCount} — ` : ', ' },
      { text: BOOKING_KIND_LABELS[kind].toLowerCase(), kind },
    ]);
  }
  // There is one series at most by now, so several requests here are the members of a single one.
  if (requests.length > 1) {
    return [{ text: 'Просит записаться серией', kind: 'book' }, { text: `: ${bookingSeriesSummary(requests, today)}` }];
  }
  const when = fromToText(first, sessions, today);
  // An accepted request answers the coach's offer, so it reads as consent instead of a new
  // question. An unknown gender takes the masculine form.
  if (first.status === 'accepted') {
    return [{ text: `${gender === 'female' ? 'Согласилась' : 'Согласился'} на ваше время: ${when}` }];
  }
  return [{ text: BOOKING_KIND_ASK_TEXTS[first.kind], kind: first.kind }, { text: `: ${when}` }];
}

/** The other client's session that the request joins, as long as the two would train at one time. */
export function joinedSession(request: BookingRequest, sessions: readonly Session[]): Session | undefined {
  const when = agreedRequestTime(request);
  // Both the planned status and the equal time are needed: once either session is moved away, the
  // two no longer form a pair.
  const other = request.sharedWithSessionId ? byId(sessions).get(request.sharedWithSessionId) : undefined;
  return other?.status === 'planned' && when && isSameTime(other, when) ? other : undefined;
}

/** The note on a request to join another client's session. */
export function pairJoinConsentText(
  request: BookingRequest,
  sessions: readonly Session[],
  clients: readonly Client[],
): string | null {
  if (request.sharedWithSessionId === undefined) return null;
  const shared = byId(sessions).get(request.sharedWithSessionId);
  if (shared?.status !== 'planned') return 'Вдвоём · тренировку второго клиента сняли';
  // The other session is known to be planned here, so what failed in `joinedSession` is the time.
  // The text gives the hour where that session stands now.
  if (!joinedSession(request, sessions)) return `Вдвоём · тренировку второго клиента перенесли: ${timeText(shared)}`;
  const partner = byId(clients).get(shared.clientId);
  // A partner missing from the list counts as of unknown gender and gets the neutral wording.
  const consent = { female: 'согласна', male: 'согласен', unknown: '— согласие есть' }[partner?.gender ?? 'unknown'];
  return `Вдвоём · ${partner?.name ?? 'Клиент'} ${consent}`;
}
