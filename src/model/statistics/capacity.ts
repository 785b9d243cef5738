import { sumOf } from '@/core/arithmetic';
import { weekdayOf } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import type { CoachLeavePeriod } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { datesOfRange, daysOfRange } from './periods';
import type { StatsInput } from './statsInput';

type WorkingTime = Pick<StatsInput, 'availabilityRules' | 'coachLeavePeriods'>;

/** The coach's working hours from one day to another, without his leave. */
export function workingCapacityHours(input: WorkingTime, from: LocalDate, to: LocalDate): number {
  const daysOn = workdayCounter(input.coachLeavePeriods, from, to);
  const minutes = sumOf(
    input.availabilityRules,
    ({ weekday, startTime, endTime }) => daysOn(weekday) * (timeToMinutes(endTime) - timeToMinutes(startTime)),
  );
  return minutes / 60;
}

/** How often a weekday comes in the range outside of a leave. Counted, not walked: a view asks it for several years. */
export function workdayCounter(
  leaves: readonly CoachLeavePeriod[],
  from: LocalDate,
  to: LocalDate,
): (weekday: number) => number {
  const days = Math.max(0, daysOfRange(from, to));
  const firstWeekday = weekdayOf(from);
  const daysOff = leaves
    .filter(({ startDate, endDate }) => startDate <= to && endDate >= from)
    .flatMap(({ startDate, endDate }) =>
      datesOfRange(startDate < from ? from : startDate, endDate > to ? to : endDate),
    );
  const offByWeekday = groupBy([...new Set(daysOff)], weekdayOf);
  return (weekday) => {
    const daysUntilFirst = (weekday - firstWeekday + 7) % 7;
    return Math.ceil((days - daysUntilFirst) / 7) - (offByWeekday.get(weekday)?.length ?? 0);
  };
}

/** With two dates: one leave covers both and all between them. */
export function isOnLeave(leaves: readonly CoachLeavePeriod[], from: LocalDate, to = from): boolean {
  return leaves.some(({ startDate, endDate }) => startDate <= from && to <= endDate);
}
