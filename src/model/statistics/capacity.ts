import { sumOf } from '@/core/arithmetic';
import { weekdayOf } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import type { CoachLeavePeriod } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { datesOfRange } from './periods';
import type { StatsInput } from './statsInput';

type WorkingTime = Pick<StatsInput, 'availabilityRules' | 'coachLeavePeriods'>;

/** The coach's working hours from one day to another, without his leave. */
export function workingCapacityHours(input: WorkingTime, from: LocalDate, to: LocalDate): number {
  if (input.availabilityRules.length === 0) return 0;
  const datesByWeekday = groupBy(datesAtWork(input.coachLeavePeriods, from, to), weekdayOf);
  const minutes = sumOf(
    input.availabilityRules,
    ({ weekday, startTime, endTime }) =>
      (datesByWeekday.get(weekday)?.length ?? 0) * (timeToMinutes(endTime) - timeToMinutes(startTime)),
  );
  return minutes / 60;
}

export function datesAtWork(leaves: readonly CoachLeavePeriod[], from: LocalDate, to: LocalDate): readonly LocalDate[] {
  return datesOfRange(from, to).filter((date) => !isOnLeave(leaves, date));
}

/** With two dates: one leave covers both and all between them. */
export function isOnLeave(leaves: readonly CoachLeavePeriod[], from: LocalDate, to = from): boolean {
  return leaves.some(({ startDate, endDate }) => startDate <= from && to <= endDate);
}
