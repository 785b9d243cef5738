import { addDays, weekdayOf } from '@/core/dates/localDate';
import { minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { BookingGapRule } from '@/model/records/regulation';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { rulesOfWeekday } from '@/model/schedule/hours/workingDay';
import { NONE } from '@/model/slices/sliceIndex';
import { type BusyInterval, busySpansOn, isWholeDayBusy, type Span, spansOverlap } from './busyIntervals';
import { type AdjacencyRule, adjacencyViolated, type MovingSession, withoutMoving } from './gapRule';
import { hasStartPassed, isBeforeCutoff, type LeadCutoff } from './leadTime';

export interface DaySlot {
  readonly startTime: TimeOfDay;
  /** Not wrapped at midnight. */
  readonly endTime: TimeOfDay;
  readonly status: 'past' | 'busy' | 'free';
  /** Free, but too soon. */
  readonly leadClosed?: true;
  /** Free, but against the gap rule. */
  readonly gapHint?: BookingGapRule;
  /** Busy with an event of the coach. */
  readonly event?: true;
  /** Busy with the client's own session, which starts at this time. */
  readonly mine?: TimeOfDay;
}

/** The slots of a day, by start, then end. Without a booked length each lasts one slot of its working hours. */
export function daySlots(
  date: LocalDate,
  rules: readonly AvailabilityRule[],
  busy: readonly BusyInterval[],
  today: LocalDate,
  nowTime: TimeOfDay,
  adjacency: AdjacencyRule | null = null,
  own: readonly BusyInterval[] = NONE,
  durationMin?: number,
  cutoff: LeadCutoff | null = null,
  moving: MovingSession | null = null,
): DaySlot[] {
  const wholeDayBusy = isWholeDayBusy(busy, date);
  // Rules may overlap, and several candidates may meet one own session: the first slot of a key stays.
  const slots = new Map<string, DaySlot>();
  const list = (slot: DaySlot) => {
    const key = slot.mine ?? `${slot.startTime}–${slot.endTime}`;
    if (!slots.has(key)) slots.set(key, slot);
  };

  for (const rule of rulesOfWeekday(rules, weekdayOf(date))) {
    const taken = busySpansOn(busy, date, rule.slotDurationMinutes);
    const ownSpans = busySpansOn(own, date, rule.slotDurationMinutes);
    const neighbours = withoutMoving(taken, date, moving);

    const judge = (span: Span): DaySlot => {
      const { startTime, endTime } = timesOf(span);
      if (hasStartPassed(date, startTime, today, nowTime)) return { startTime, endTime, status: 'past' };
      const overlapping = taken.filter((other) => spansOverlap(span, other));
      if (overlapping.some((other) => other.event)) return { startTime, endTime, status: 'busy', event: true };
      if (wholeDayBusy || overlapping.length > 0) return { startTime, endTime, status: 'busy' };
      return defined({
        startTime,
        endTime,
        status: 'free',
        leadClosed: isBeforeCutoff(date, startTime, cutoff) || undefined,
        gapHint: adjacency && adjacencyViolated(adjacency, span, neighbours) ? adjacency.rule : undefined,
      });
    };

    const { grid, offGrid } = candidatesOf(rule, taken, durationMin);
    for (const span of grid) {
      const slot = judge(span);
      const mine = slot.status === 'busy' ? ownSpans.filter((other) => spansOverlap(span, other)) : NONE;
      if (mine.length === 0) list(slot);
      for (const times of mine.map(timesOf)) list({ ...times, status: 'busy', mine: times.startTime });
    }
    for (const slot of offGrid.map(judge)) {
      if (slot.status === 'free' && slot.gapHint !== 'block') list(slot);
    }
  }
  return [...slots.values()].sort((a, b) => compareText(a.startTime, b.startTime) || compareText(a.endTime, b.endTime));
}

/** The rule's grid, and the starts right after what ends off the grid, so that a client can follow it. */
function candidatesOf(rule: AvailabilityRule, taken: readonly Span[], durationMin: number | undefined) {
  const step = rule.slotDurationMinutes;
  const length = durationMin ?? step;
  const first = timeToMinutes(rule.startTime);
  const latest = timeToMinutes(rule.endTime) - Math.max(step, length);
  const spanFrom = (start: number): Span => ({ start, end: start + length });
  const count = step > 0 ? Math.floor((latest - first) / step) + 1 : 0;
  return {
    grid: Array.from({ length: count }, (_, index) => spanFrom(first + index * step)),
    offGrid: taken
      .filter(({ end }) => end > first && end <= latest && (end - first) % step > 0)
      .map(({ end }) => spanFrom(end)),
  };
}

function timesOf({ start, end }: Span) {
  return { startTime: minutesToTime(start), endTime: minutesToTime(end) };
}

export function isSlotBookable(slot: DaySlot, cutoff: LeadCutoff | null): boolean {
  return slot.status === 'free' && slot.gapHint !== 'block' && (!slot.leadClosed || cutoff?.lateRequests === true);
}

/** For the coach's own proposal, so neither the lead time nor the gap rule binds it. Today is looked at too. */
export function firstFreeSlot(
  rules: readonly AvailabilityRule[],
  busy: readonly BusyInterval[],
  today: LocalDate,
  nowTime: TimeOfDay,
  daysAhead = 28,
  durationMin?: number,
): { dateISO: LocalDate; startTime: TimeOfDay } | null {
  for (let offset = 0; offset <= daysAhead; offset++) {
    const dateISO = addDays(today, offset);
    const slots = daySlots(dateISO, rules, busy, today, nowTime, null, NONE, durationMin);
    const free = slots.find((slot) => slot.status === 'free');
    if (free) return { dateISO, startTime: free.startTime };
  }
  return null;
}
