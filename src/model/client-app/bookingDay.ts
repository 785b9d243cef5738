/** What a client may ask for on one day of his coach's schedule. */
import { formatDayList } from '@/core/dates/dateTexts';
import { toLocalDateString, weekdayOf } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { sessionUnits, type Units } from '@/model/money/sessionUnits';
import { paidSessionsLeft } from '@/model/money/sharing/sharedPackages';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import type { EffectivePolicy } from '@/model/regulation/effectivePolicy';
import { canRequestMoreBookings, prepaidUnitsCover } from '@/model/schedule/booking/newRequests';
import { requestsAhead } from '@/model/schedule/booking/requestLists';
import { lastNamedTime } from '@/model/schedule/booking/requestStatus';
import { bookingSeriesDates } from '@/model/schedule/recurrence';
import { type BusyInterval, clientOwnBusy, durationMinutesPatch } from '@/model/schedule/slots/busyIntervals';
import { type DaySlot, daySlots } from '@/model/schedule/slots/daySlots';
import { type DayState, dayStateForClient, monthDayStates } from '@/model/schedule/slots/dayStates';
import { type AdjacencyRule, adjacencyRule } from '@/model/schedule/slots/gapRule';
import { type LeadCutoff, leadTimeCutoff } from '@/model/schedule/slots/leadTime';
import { checkRequestedTime, slotCheckMessage, type TimeCheck } from '@/model/schedule/slots/requestedTime';
import { upcomingClientSessions } from '@/model/sessions/nextSessions';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import type { LinkedBundle } from './clientBundle';
import { clientPolicy } from './clientPolicy';

/** The conditions under which he books at this moment. */
export interface BookingTerms {
  readonly now: Date;
  readonly today: LocalDate;
  readonly nowTime: TimeOfDay;
  readonly policy: EffectivePolicy;
  readonly adjacency: AdjacencyRule | null;
  readonly cutoff: LeadCutoff | null;
  /** The session for which he is choosing a new time. */
  readonly moving: Session | null;
}

/** What he has chosen above the slots. It stays when he opens another day. */
export interface BookingChoice {
  readonly duration: Units;
  readonly repeat: boolean;
  /** Besides the weekday of the open day; 0 is Sunday. */
  readonly extraWeekdays: readonly number[];
  readonly weeks: number;
}

export interface BookingDay {
  readonly date: LocalDate;
  readonly units: Units;
  /** Without those that have passed. */
  readonly slots: readonly DaySlot[];
  /** Empty without the weekly repeat. */
  readonly seriesDates: readonly LocalDate[];
  readonly paidBlocked: boolean;
  readonly atRequestLimit: boolean;
  readonly checkTime: (time: TimeOfDay) => TimeCheck;
  /** «занято 6, 13 января»: the later dates of the series on which the coach has no such time. Null without any. */
  readonly seriesObstacles: (time: TimeOfDay) => string | null;
}

export const FIRST_BOOKING_CHOICE: BookingChoice = { duration: 1, repeat: false, extraWeekdays: [], weeks: 4 };

/** A row of the day's sheet has room for so many beside its button. */
const SERIES_DATES_NAMED = 4;

export function bookingTerms(data: LinkedBundle, now: Date, moving: Session | null): BookingTerms {
  const policy = clientPolicy(data);
  return {
    now,
    today: toLocalDateString(now),
    nowTime: toLocalTimeString(now),
    policy,
    adjacency: adjacencyRule(policy),
    cutoff: leadTimeCutoff(policy, now),
    moving,
  };
}

export function clientMonthStates(
  { availabilityRules, sessions, client }: LinkedBundle,
  { year, month }: { readonly year: number; readonly month: number },
  busy: readonly BusyInterval[],
  { today, nowTime, adjacency, cutoff, moving }: BookingTerms,
): ReadonlyMap<LocalDate, DayState> {
  const days = monthDayStates(year, month, availabilityRules, busy, today, nowTime, adjacency, cutoff, moving);
  return new Map(
    days.map(({ dateISO, state }) => [dateISO, dayStateForClient(state, dateISO, sessions, client.id, today, nowTime)]),
  );
}

export function bookingDay(
  data: LinkedBundle,
  date: LocalDate,
  busy: readonly BusyInterval[],
  terms: BookingTerms,
  choice: BookingChoice,
  seriesBusy: readonly BusyInterval[] = NONE,
): BookingDay {
  const { today, nowTime, adjacency, cutoff, moving } = terms;
  const rules = data.availabilityRules;
  const units = moving ? sessionUnits(moving) : choice.duration;
  const { durationMin } = durationMinutesPatch(units);
  const own = clientOwnBusy(data.sessions, data.bookingRequests, data.client.id);
  const slots = daySlots(date, rules, busy, today, nowTime, adjacency, own, durationMin, cutoff, moving);
  // The coach may still answer one whose hour has passed, but it holds up nothing new.
  const asked = requestsAhead(data.bookingRequests, data.sessions, terms.now);
  const weekdays = [...new Set([weekdayOf(date), ...choice.extraWeekdays])];
  const seriesDates = choice.repeat && !moving ? bookingSeriesDates(date, weekdays, choice.weeks) : [];
  return {
    date,
    units,
    slots: slots.filter(({ status }) => status !== 'past'),
    seriesDates,
    paidBlocked: !moving && lacksPaidSessions(data, date, asked, terms, units * Math.max(1, seriesDates.length)),
    atRequestLimit: !canRequestMoreBookings(asked),
    checkTime: (time) =>
      checkRequestedTime(date, time, rules, busy, today, nowTime, adjacency, cutoff, moving, durationMin),
    seriesObstacles(time) {
      const messageOn = (day: LocalDate) =>
        slotCheckMessage(
          checkRequestedTime(day, time, rules, seriesBusy, today, nowTime, null, null, null, durationMin),
        );
      const closed = [...groupBy(seriesDates.slice(1), messageOn)].flatMap(([message, dates]) =>
        message ? `${message} ${formatDayList(dates, SERIES_DATES_NAMED)}` : [],
      );
      return closed.join(' · ') || null;
    },
  };
}

/**
 * A package pays for nothing after its end. So what is promised from a day on has to fit what is valid then, on every
 * promised day up to the wanted one. A series may go on beyond the end, with the next package.
 */
function lacksPaidSessions(
  data: LinkedBundle,
  date: LocalDate,
  asked: readonly BookingRequest[],
  { policy, today }: BookingTerms,
  neededUnits: number,
): boolean {
  if (!isClauseEnabled(policy, 'prepaid_booking')) return false;
  const planned = upcomingClientSessions(data.sessions, data.client.id, today);
  const dayOf = (request: BookingRequest) => lastNamedTime(request)?.date ?? '';
  const promisedDays = [date, ...planned.map((session) => session.date), ...asked.map(dayOf)];
  return promisedDays.some(
    (day) =>
      day <= date &&
      !prepaidUnitsCover(
        paidSessionsLeft(data, day),
        planned.filter((session) => session.date >= day),
        asked.filter((request) => dayOf(request) >= day),
        neededUnits,
      ),
  );
}
