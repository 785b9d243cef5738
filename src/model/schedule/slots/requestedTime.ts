/*
 * Checks a typed start time against the same conditions that shape the offered slots, and words
 * the refusal. The checks run from the clock to the hours, then to the busy time and the gap, and
 * the first failure decides the answer. A gap doesn't refuse the time here: it travels as a hint
 * in an accepted result, and `slotCheckMessage` turns the hint `block` into a refusal text.
 */
import { weekdayOf } from '@/core/dates/localDate';
import { MINUTES_PER_DAY, minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import type { BookingGapRule } from '@/model/records/regulation';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { rulesOfWeekday } from '@/model/schedule/hours/workingDay';
import { type BusyInterval, busySpansOn, isWholeDayBusy, spansOverlap } from './busyIntervals';
import { type AdjacencyRule, adjacencyViolated, type MovingSession, withoutMoving } from './gapRule';
import { hasStartPassed, isBeforeCutoff, type LeadCutoff, leadClosedText } from './leadTime';

/** An accepted time with the gap hint `block` is still no time to ask for. */
export type TimeCheck =
  | { readonly ok: true; readonly gapHint?: BookingGapRule; readonly endsAfterHours?: TimeOfDay; readonly late?: true }
  | { readonly ok: false; readonly reason: 'past' | 'outside' | 'busy' }
  | { readonly ok: false; readonly reason: 'lead'; readonly hours: number };

/** Judges a time that the client typed. It must start within the working hours, but may end after them. */
export function checkRequestedTime(
  date: LocalDate,
  time: TimeOfDay,
  rules: readonly AvailabilityRule[],
  busy: readonly BusyInterval[],
  today: LocalDate,
  nowTime: TimeOfDay,
  adjacency: AdjacencyRule | null = null,
  cutoff: LeadCutoff | null = null,
  moving: MovingSession | null = null,
  durationMin?: number,
): TimeCheck {
  if (hasStartPassed(date, time, today, nowTime)) return { ok: false, reason: 'past' };
  const late = isBeforeCutoff(date, time, cutoff);
  // With `lateRequests` the check goes on, and the result carries `late` instead.
  if (late && cutoff && !cutoff.lateRequests) return { ok: false, reason: 'lead', hours: cutoff.hours };

  const start = timeToMinutes(time);
  const endUnder = (rule: AvailabilityRule) => start + (durationMin ?? rule.slotDurationMinutes);
  // Times are compared as text, so a rule that ends at 24:00 still holds 23:30.
  const holding = rulesOfWeekday(rules, weekdayOf(date)).filter(
    (rule) => rule.startTime <= time && time < rule.endTime,
  );
  // Where rules overlap, one that also holds the end wins: 11:30 for an hour under 09:00-12:00 and
  // 11:00-14:00 takes the second, so no late end is reported.
  const rule = holding.find((one) => endUnder(one) <= timeToMinutes(one.endTime)) ?? holding[0];
  if (!rule) return { ok: false, reason: 'outside' };

  const span = { start, end: endUnder(rule) };
  const taken = busySpansOn(busy, date, rule.slotDurationMinutes);
  // The session being moved still counts as busy here; it is left out only of the gap check below.
  if (isWholeDayBusy(busy, date) || taken.some((other) => spansOverlap(span, other))) {
    return { ok: false, reason: 'busy' };
  }

  const hours = { start: timeToMinutes(rule.startTime), end: timeToMinutes(rule.endTime) };
  const leavesGap = adjacency && adjacencyViolated(adjacency, span, withoutMoving(taken, date, moving), hours);
  // An end over midnight wraps: 23:30 plus an hour is 1470 minutes, 1470 % 1440 = 30, so 00:30.
  return defined({
    ok: true,
    gapHint: leavesGap ? adjacency.rule : undefined,
    endsAfterHours: span.end > hours.end ? minutesToTime(span.end % MINUTES_PER_DAY) : undefined,
    late: late || undefined,
  });
}

/** Why the time can't be asked for; null when it can. */
export function slotCheckMessage(check: TimeCheck): string | null {
  if (check.ok) return check.gapHint === 'block' ? 'недоступно' : null;
  switch (check.reason) {
    case 'lead':
      return leadClosedText(check.hours);
    case 'outside':
      return 'вне рабочих часов';
    case 'busy':
      return 'занято';
    case 'past':
      return 'уже прошло';
  }
}
