import { HOUR_MS, localDateTime } from '@/core/dates/timeOfDay';

interface TimeRange {
  readonly date: string;
  readonly time: string;
  readonly durationHours?: number | undefined;
}

/** One that starts as the other ends does not overlap it. */
export function sessionsOverlap(a: TimeRange, b: TimeRange): boolean {
  return startOf(a) < endOf(b) && startOf(b) < endOf(a);
}

function startOf({ date, time }: TimeRange): number {
  return localDateTime(date, time).getTime();
}

function endOf(range: TimeRange): number {
  return startOf(range) + (range.durationHours ?? 1) * HOUR_MS;
}
