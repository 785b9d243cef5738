import { addDays } from '@/core/dates/localDate';
import { weekStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import type { ProgressLog, WorkoutRef } from './performances';

/** Runs of weeks with at least one workout each. */
interface WeekRuns {
  /** This week breaks no run until it is over. */
  readonly current: number;
  /** For each length from 1 to the longest, the day on which a run first became that long. */
  readonly reachedOn: readonly LocalDate[];
  /** By the Monday of the week. */
  readonly workoutsByWeek: ReadonlyMap<LocalDate, readonly WorkoutRef[]>;
}

export function workoutsUpTo({ workouts }: ProgressLog, today: LocalDate): WorkoutRef[] {
  return workouts.filter(({ date }) => date <= today);
}

/** The workouts are those up to today, oldest first. */
export function weekRuns(workouts: readonly WorkoutRef[], today: LocalDate): WeekRuns {
  const workoutsByWeek = groupBy(workouts, ({ date }) => weekStart(date));
  const reachedOn: LocalDate[] = [];
  let run = 0;
  let weekAfterRun = '';
  for (const [week, [first]] of workoutsByWeek) {
    run = week === weekAfterRun ? run + 1 : 1;
    if (first && run > reachedOn.length) reachedOn.push(first.date);
    weekAfterRun = addDays(week, 7);
  }
  return { current: weekAfterRun >= weekStart(today) ? run : 0, reachedOn, workoutsByWeek };
}
