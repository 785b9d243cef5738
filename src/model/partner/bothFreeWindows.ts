/*
 * Finds the time that two coaches have free together over seven days. For each day it takes the
 * hours in which both work, subtracts what keeps either of them busy and what has already passed,
 * and drops the stretches that are too short. All of this is reckoned in minutes from midnight, as
 * spans whose end is not included; only the result is turned back into times of day. The interval
 * helpers return new arrays and leave their input as it is.
 */
import { addDays, weekdayOf } from '@/core/dates/localDate';
import { MINUTES_PER_DAY, minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { isImportedSession } from '@/model/money/charges/contractChoice';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { PartnerHours, PartnerScheduleItem } from '@/model/records/partner';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { coachWorkoutsAsSessions, coachWorkoutsOnDate } from '@/model/schedule/calendar/calendarDays';
import type { TimeRange } from '@/model/schedule/hours/workingDay';
import type { Span } from '@/model/schedule/slots/busyIntervals';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import type { Moment } from '@/model/sessions/sessionOrder';

const BOTH_FREE_DAYS = 7;
/**
 * Measured after the subtraction: a gap of 50 minutes between two sessions is dropped, one of
 * exactly 60 is kept.
 */
const SHORTEST_WINDOW_MINUTES = 60;
/**
 * Stands in for working hours only when neither coach has set them.
 */
const OPEN_DAY: Span = { start: 6 * 60, end: MINUTES_PER_DAY };

type OwnWeek = Pick<AppState, 'availabilityRules' | 'sessions' | 'coachWorkouts' | 'coachEvents' | 'coachLeavePeriods'>;

interface PartnerWeek {
  readonly hours: readonly PartnerHours[];
  readonly items: readonly PartnerScheduleItem[];
}

interface BothFreeDay {
  readonly date: LocalDate;
  readonly windows: readonly TimeRange[];
}

/** For a week from the date: the stretches of an hour and more, still to come, in which both work and neither is busy. */
export function bothFreeWindows(from: LocalDate, own: OwnWeek, partner: PartnerWeek, now: Moment): BothFreeDay[] {
  return Array.from({ length: BOTH_FREE_DAYS }, (_, offset) => {
    const date = addDays(from, offset);
    const windows = subtractIntervals(commonHours(date, own, partner), [
      ...busyIntervals(date, own, partner),
      passedInterval(date, now),
    ])
      .filter(({ start, end }) => end - start >= SHORTEST_WINDOW_MINUTES)
      .map(({ start, end }) => ({ start: minutesToTime(start), end: minutesToTime(Math.min(end, MINUTES_PER_DAY)) }));
    // A day without windows stays in the list with an empty array, so the result has seven
    // entries, one for each offset from `from`.
    return { date, windows };
  });
}

/** Up to the next full or half hour, as the calendar offers them. */
function passedInterval(date: LocalDate, now: Moment): Span {
  // Local dates in year-month-day form compare correctly as strings. A past day is taken whole; a
  // later one gets the empty span 0–0, which removes nothing.
  if (date !== now.date) return { start: 0, end: date < now.date ? MINUTES_PER_DAY : 0 };
  // 14:37 is minute 877, which rounds up to 900, so the day is free from 15:00. Exactly 14:30
  // stays 14:30.
  return { start: 0, end: 30 * Math.ceil(timeToMinutes(now.time) / 30) };
}

function commonHours(date: LocalDate, own: OwnWeek, partner: PartnerWeek): readonly Span[] {
  // The coach's own leave is a range with both ends included, while the partner's comes as items
  // that each name one date.
  const onLeave =
    own.coachLeavePeriods.some(({ startDate, endDate }) => startDate <= date && date <= endDate) ||
    partner.items.some((item) => item.kind === 'leave' && item.date === date);
  if (onLeave) return [];
  const mine = workingIntervalsOf(own.availabilityRules, weekdayOf(date));
  const theirs = workingIntervalsOf(partner.hours, weekdayOf(date));
  // An empty array is truthy, so a day off still reaches the intersection and leaves nothing. Only
  // null, for no hours set, hands the day over to the other coach's hours. Testing the length here
  // instead would turn a day off into an open one.
  return mine && theirs ? intersectIntervals(mine, theirs) : (mine ?? theirs ?? [OPEN_DAY]);
}

function busyIntervals(date: LocalDate, own: OwnWeek, partner: PartnerWeek): Span[] {
  const from = (time: TimeOfDay, minutes: number) => ({
    start: timeToMinutes(time),
    end: timeToMinutes(time) + minutes,
  });
  // Cancelled sessions take no time, and neither do imported ones. The coach's own workouts are
  // turned into sessions first, so that one filter and one measure of length serve both.
  const trainings = [
    ...sessionsOnDate(own.sessions, date),
    ...coachWorkoutsAsSessions(coachWorkoutsOnDate(own.coachWorkouts, date)),
  ].filter((session) => (session.status === 'planned' || session.status === 'done') && !isImportedSession(session));
  // A unit of a session counts as 60 minutes, and so does a partner's item without a duration.
  // Items without a time are skipped; a leave has been dealt with in `commonHours`.
  return [
    ...trainings.map((session) => from(session.time, sessionUnits(session) * 60)),
    ...own.coachEvents.filter((event) => event.date === date).map((event) => from(event.time, event.durationMin)),
    ...partner.items.flatMap((item) =>
      item.date === date && item.time ? from(item.time, item.durationMin ?? 60) : [],
    ),
  ];
}

/** Null for a coach who has set no hours at all; empty on his day off. */
function workingIntervalsOf(hours: readonly PartnerHours[], weekday: number): Span[] | null {
  // This must look at the whole list, before the filter by weekday: afterwards a day off and
  // missing hours would look the same.
  if (hours.length === 0) return null;
  const ofDay = hours.filter((rule) => rule.weekday === weekday);
  return mergeIntervals(
    ofDay.map((rule) => ({ start: timeToMinutes(rule.startTime), end: timeToMinutes(rule.endTime) })),
  );
}

/** Earliest first; those that overlap or touch become one. */
function mergeIntervals(intervals: readonly Span[]): Span[] {
  const merged: Span[] = [];
  for (const interval of intervals.toSorted((a, b) => a.start - b.start)) {
    const last = merged.at(-1);
    // The strict comparison joins spans that touch: 540–570 and 570–600 become 540–600. The later
    // end is kept because a span may lie wholly inside the one before it.
    if (!last || last.end < interval.start) merged.push(interval);
    else merged[merged.length - 1] = { start: last.start, end: Math.max(last.end, interval.end) };
  }
  return merged;
}

function intersectIntervals(mine: readonly Span[], theirs: readonly Span[]): Span[] {
  // Each pair gives its overlap: 540–1080 and 720–1200 give 720–1080. A pair that doesn't meet
  // comes out with its start at or after its end and is filtered out below.
  const shared = mine.flatMap((a) =>
    theirs.map((b) => ({ start: Math.max(a.start, b.start), end: Math.min(a.end, b.end) })),
  );
  return mergeIntervals(shared.filter(isNotEmpty));
}

function subtractIntervals(base: readonly Span[], busy: readonly Span[]): readonly Span[] {
  let free = base;
  for (const taken of mergeIntervals(busy)) {
    // Every free stretch is cut into what lies before the busy span and what lies after it:
    // 360–1440 without 600–660 leaves 360–600 and 660–1440. If the two don't meet, one part is the
    // whole stretch and the other is empty, so the filter is what prevents duplicates.
    free = free
      .flatMap(({ start, end }) => [
        { start, end: Math.min(end, taken.start) },
        { start: Math.max(start, taken.end), end },
      ])
      .filter(isNotEmpty);
  }
  return free;
}

function isNotEmpty({ start, end }: Span): boolean {
  return start < end;
}
