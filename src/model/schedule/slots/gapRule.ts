import { timeToMinutes } from '@/core/dates/timeOfDay';
import type { BookingGapRule, Regulation } from '@/model/records/regulation';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { type BusyInterval, busySpansOn, type Span } from './busyIntervals';

export const MAX_GAP_HOURS_OPTIONS = [1, 2, 3] as const;

export interface AdjacencyRule {
  readonly rule: BookingGapRule;
  readonly maxGapMin?: number;
}

/** Where the session stands that is being moved. */
export type MovingSession = Pick<Session, 'date' | 'time'>;

export function adjacencyRule(
  policy: Pick<Regulation, 'enabledClauses' | 'bookingGapRule' | 'bookingMaxGapHours'>,
): AdjacencyRule | null {
  if (!isClauseEnabled(policy, 'booking_adjacency')) return null;
  const rule = policy.bookingGapRule ?? 'warn';
  return policy.bookingMaxGapHours === undefined ? { rule } : { rule, maxGapMin: policy.bookingMaxGapHours * 60 };
}

/**
 * Whether the candidate leaves a hole too short for another session of its length, or stands too far from the rest
 * of the day. The edges of the working hours, when given, make holes too.
 */
export function adjacencyViolated(
  adjacency: AdjacencyRule,
  candidate: Span,
  neighbours: readonly Span[],
  workingHours: Span = { start: -Infinity, end: Infinity },
): boolean {
  const { start, end } = candidate;
  const before = Math.max(workingHours.start, ...neighbours.map((span) => span.end).filter((edge) => edge <= start));
  const after = Math.min(workingHours.end, ...neighbours.map((span) => span.start).filter((edge) => edge >= end));
  const isUseless = (gap: number) => gap > 0 && gap < end - start;
  return isUseless(start - before) || isUseless(after - end) || excessiveGap(adjacency, candidate, neighbours) !== null;
}

/** The window in hours, to one decimal, that a booking would leave, when the coach's rule finds it too wide. */
export function gapHoursTooFar(
  date: LocalDate,
  time: TimeOfDay,
  durationMin: number,
  busy: readonly BusyInterval[],
  adjacency: AdjacencyRule | null,
  moving: MovingSession | null = null,
): number | null {
  if (!adjacency) return null;
  const start = timeToMinutes(time);
  const neighbours = withoutMoving(busySpansOn(busy, date, 60), date, moving);
  const minutes = excessiveGap(adjacency, { start, end: start + durationMin }, neighbours);
  return minutes === null ? null : Math.round(minutes / 6) / 10;
}

/** A session is no neighbour of its own new time. On another date, what stands at its hour is somebody else's. */
export function withoutMoving(spans: readonly Span[], date: LocalDate, moving: MovingSession | null): readonly Span[] {
  const index = moving?.date === date ? spans.findIndex((span) => span.start === timeToMinutes(moving.time)) : -1;
  return index < 0 ? spans : spans.toSpliced(index, 1);
}

function excessiveGap({ maxGapMin }: AdjacencyRule, candidate: Span, neighbours: readonly Span[]): number | null {
  if (maxGapMin === undefined || neighbours.length === 0) return null;
  const distances = neighbours.map((span) => Math.max(0, candidate.start - span.end, span.start - candidate.end));
  const nearest = Math.min(...distances);
  return nearest > maxGapMin ? nearest : null;
}
