/*
 * Computes the figures of a progress overview for a given day: totals, week streaks, this month
 * against the last, the strength trend and the stalled exercises. Nothing reads the clock; today
 * is always passed in, and the results follow from it and the log. computeProgressSummary takes
 * workouts and weeks from the shared week helpers, filters the month figures by date, and leaves
 * strength to strengthTrend. Stalled exercises and month names are separate entry points. The code
 * relies on performances and records being ordered oldest first, since it reads the first and last
 * entries as the earliest and latest.
 */
import { roundTo, sumOf } from '@/core/arithmetic';
import { MONTH_NAMES_DATIVE } from '@/core/dates/calendarNames';
import { monthNamePrepositional } from '@/core/dates/dateTexts';
import { addDays, daysBetween, splitLocalDate } from '@/core/dates/localDate';
import { monthStartOf, sameDayMonthsLater, shiftMonthStart, weekStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import { estimateOneRepMax } from './compactSets';
import type { ExerciseProgress } from './exerciseProgress';
import type { ExercisePerformance, ProgressLog } from './performances';
import { performanceTonnage } from './recordState';
import { weekRuns, workoutsUpTo } from './weekRuns';

export interface ProgressSummary {
  readonly workouts: number;
  readonly firstDate: LocalDate | null;
  readonly lastDate: LocalDate | null;
  readonly weekStreak: number;
  readonly bestWeekStreak: number;
  /** The last eight weeks by their Mondays, this one last. */
  readonly weeks: readonly { readonly start: LocalDate; readonly count: number }[];
  /** This month so far, and the same days of the month before. */
  readonly month: {
    readonly workouts: number;
    readonly previousWorkouts: number;
    /**
     * Counted per exercise, so one workout can add several.
     */
    readonly records: number;
    readonly tonnage: number;
    readonly previousTonnage: number;
  };
  readonly strength: StrengthTrend | null;
}

/** The mean gain of the estimated maximum, and over how many exercises. */
interface StrengthTrend {
  readonly percent: number;
  readonly exercises: number;
}

interface StalledExercise {
  readonly exerciseId: string;
  readonly name: string;
  /** The last record, or the best performance. */
  readonly best: ExercisePerformance;
  /**
   * Days since the best, not since the last performance.
   */
  readonly days: number;
  /** Performances since. */
  readonly after: number;
}

interface MonthTexts {
  /** «в марте» */
  readonly in: string;
  /** «к марту» */
  readonly to: string;
}

const WEEKS_SHOWN = 8;
/**
 * The 28 days serve twice: as the least span between the first and last performance, and as the
 * window that counts as recent.
 */
const TREND = { performances: 4, days: 28 };
/**
 * A stall needs 28 days and three performances since the best, and a last performance no more than
 * 14 days ago; otherwise the exercise has been dropped rather than stalled.
 */
const STALL = { days: 28, performances: 3, stillTrainedDays: 14 };

export function computeProgressSummary(
  log: ProgressLog,
  progressList: readonly ExerciseProgress[],
  today: LocalDate,
): ProgressSummary {
  const workouts = workoutsUpTo(log, today);
  const { current, reachedOn, workoutsByWeek } = weekRuns(workouts, today);
  const inThisMonth = inMonthUpTo(today);
  // On 30 January this covers 1 to 30 December, so a month in progress is not measured against a
  // full one.
  const inLastMonth = inMonthUpTo(sameDayMonthsLater(today, -1));
  return {
    workouts: workouts.length,
    firstDate: workouts[0]?.date ?? null,
    lastDate: workouts.at(-1)?.date ?? null,
    weekStreak: current,
    bestWeekStreak: reachedOn.length,
    weeks: Array.from({ length: WEEKS_SHOWN }, (_, index) => {
      // Index 0 goes back 49 days and index 7 none. For 30 January 2026 the current Monday is the
      // 26th, and index 3 gives 29 December.
      const start = addDays(weekStart(today), -7 * (WEEKS_SHOWN - 1 - index));
      return { start, count: workoutsByWeek.get(start)?.length ?? 0 };
    }),
    month: {
      workouts: workouts.filter(inThisMonth).length,
      previousWorkouts: workouts.filter(inLastMonth).length,
      records: sumOf(progressList, ({ records }) => records.filter(inThisMonth).length),
      tonnage: sumOf(log.performances.filter(inThisMonth), performanceTonnage),
      previousTonnage: sumOf(log.performances.filter(inLastMonth), performanceTonnage),
    },
    strength: strengthTrend(progressList, today),
  };
}

function inMonthUpTo(lastDay: LocalDate) {
  const firstDay = monthStartOf(lastDay);
  // Dates are compared as text, which works because year, month and day come in that order with
  // fixed widths. Both ends are included.
  return ({ date }: { readonly date: LocalDate }) => date >= firstDay && date <= lastDay;
}

export function strengthTrend(progressList: readonly ExerciseProgress[], today: LocalDate): StrengthTrend | null {
  // Only null is dropped here. A gain of 0 stays and pulls the mean down: 0.2 and 0 give 10
  // percent over two exercises.
  const gains = progressList.flatMap((progress) => strengthGain(progress, today) ?? []);
  if (gains.length === 0) return null;
  return { percent: roundTo((100 * sumOf(gains, (gain) => gain)) / gains.length, 0), exercises: gains.length };
}

/** The last four weeks against the first two performances, as a share. */
function strengthGain({ kind, performances }: ExerciseProgress, today: LocalDate): number | null {
  const [first] = performances;
  const last = performances.at(-1);
  if (kind !== 'weight' || !first || !last || performances.length < TREND.performances) return null;
  if (daysBetween(first.date, last.date) < TREND.days) return null;
  const since = addDays(today, -TREND.days);
  const recent = performances.filter(({ date }) => date >= since);
  const start = highestEstimate(performances.slice(0, 2));
  // With no performance in the window the last one stands in, so a pause keeps the trend instead
  // of erasing it.
  const current = highestEstimate(recent.length > 0 ? recent : [last]);
  // A start of null or 0 gives no gain, which also rules out dividing by zero.
  return start && current ? (current - start) / start : null;
}

function highestEstimate(performances: readonly ExercisePerformance[]): number | null {
  return estimateOneRepMax(performances.flatMap(({ sets }) => sets));
}

/** Exercises that the client keeps doing without getting better at them, the longest stall first. */
export function stalledExercises(progressList: readonly ExerciseProgress[], today: LocalDate): StalledExercise[] {
  return progressList
    .flatMap(({ exerciseId, name, records, performances, best: bestEver }) => {
      // Without any record, as when nothing has beaten the first result, the stall is counted from
      // the best performance.
      const best = records.at(-1) ?? bestEver;
      const last = performances.at(-1);
      if (!best || !last || daysBetween(last.date, today) > STALL.stillTrainedDays) return [];
      const days = daysBetween(best.date, today);
      // The search is by identity, so the best has to be the same object as in the performances.
      // With four of them and the best at index 0, three come after.
      const after = performances.length - 1 - performances.indexOf(best);
      return days >= STALL.days && after >= STALL.performances ? { exerciseId, name, best, days, after } : [];
    })
    .sort((a, b) => b.days - a.days);
}

/** «в марте» */
export function formatInMonth(date: LocalDate): string {
  return `в ${monthNamePrepositional(date)}`;
}

export function previousMonthTexts(date: LocalDate): MonthTexts {
  const previous = shiftMonthStart(date, -1);
  // January leads back to December of the year before. Months count from 1 and the names from 0,
  // hence the subtraction.
  return { in: formatInMonth(previous), to: `к ${MONTH_NAMES_DATIVE[splitLocalDate(previous).month - 1]}` };
}
