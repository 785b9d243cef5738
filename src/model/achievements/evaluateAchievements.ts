/*
 * Works out which achievements a client holds on a given day, since when, and how far the next
 * target is. Everything is derived anew from the training log, the progress by exercise and the
 * body context, and nothing is stored between calls. Each achievement is first reduced to a count
 * or to dated results, then passed to one of two builders: leveled ones climb a ladder of levels,
 * one-time ones are either earned or short of a single target.
 */
import { roundTo } from '@/core/arithmetic';
import { sameDayMonthsLater, wholeMonthsBetween } from '@/core/dates/weeksAndMonths';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { ExercisePerformance, ProgressLog } from '@/model/progress/performances';
import { POWERLIFT_EXERCISE_IDS } from '@/model/progress/progressLists';
import { bestWeightOf, performanceTonnage } from '@/model/progress/recordState';
import { weekRuns, workoutsUpTo } from '@/model/progress/weekRuns';
import type { LocalDate } from '@/model/records/values';
import {
  ACHIEVEMENT_LEVELS,
  ACHIEVEMENT_RULES,
  type Achievement,
  type AchievementId,
  type LeveledAchievementId,
} from './achievementRules';
import type { BodyProgressContext } from './bodyProgressContext';

/**
 * Assisted variants have ids of their own and so do not earn the first pull-up.
 */
const PULLUP_EXERCISE_IDS = ['bi-pullup', 'bi-chinup'];
const KG_IN_TONNE = 1000;

/**
 * The target is body weight times factor, rounded to one decimal: at 72.4 kg the deadlift needs
 * 108.6 kg.
 */
const BODY_WEIGHT_LIFTS = [
  { id: 'squat-bodyweight', exerciseId: 'bi-squat', factor: 1 },
  { id: 'deadlift-1-5', exerciseId: 'bi-deadlift', factor: 1.5 },
  { id: 'bench-bodyweight', exerciseId: 'bi-bench-press', factor: 1 },
] as const;

/** In the order of the rules. The lifts against body weight are listed only when that weight is known. */
export function evaluateAchievements(
  log: ProgressLog,
  progressList: readonly ExerciseProgress[],
  { bodyWeightKg, goalReachedOn, goalText }: BodyProgressContext,
  today: LocalDate,
): Achievement[] {
  const workouts = workoutsUpTo(log, today);
  const runs = weekRuns(workouts, today);
  // Sorted across all exercises, so that the entry at index n - 1 is the day of the n-th record.
  const recordDates = progressList.flatMap(({ records }) => records.map(({ date }) => date)).sort();
  const performancesOf = (ids: readonly string[]) =>
    progressList.filter(({ exerciseId }) => ids.includes(exerciseId)).flatMap(({ performances }) => performances);
  // An unknown weight must yield no entries at all: a target of 0 kg would be met by any lift.
  const againstBodyWeight = bodyWeightKg
    ? BODY_WEIGHT_LIFTS.map(({ id, exerciseId, factor }) =>
        liftAchievement(id, performancesOf([exerciseId]), roundTo(bodyWeightKg * factor, 1)),
      )
    : [];
  // For weeks the level and the next target come from the longest run, but value is overwritten
  // with the run in progress, so after a break the client sees the new count while keeping the
  // level. The note is added to the goal only when there is a text.
  return [
    leveledAchievement('workouts', workouts.length, (level) => workouts[level - 1]?.date),
    {
      ...leveledAchievement('weeks', runs.reachedOn.length, (level) => runs.reachedOn[level - 1]),
      value: runs.current,
    },
    monthsAchievement(workouts[0]?.date, today),
    leveledAchievement('records', recordDates.length, (level) => recordDates[level - 1]),
    tonnageAchievement(log.performances.filter(({ date }) => date <= today)),
    singleAchievement('first-pullup', earliestDate(performancesOf(PULLUP_EXERCISE_IDS))),
    liftAchievement('club-100', performancesOf(POWERLIFT_EXERCISE_IDS), 100),
    ...againstBodyWeight,
    doubleAchievement(progressList),
    singleAchievement('own-workout', workouts.find(({ source }) => source === 'own')?.date),
    { ...singleAchievement('goal', goalReachedOn), ...(goalText && { note: goalText }) },
  ];
}

/**
 * Gives the highest level within reach and the next one above it. A run of 10 weeks with levels 8
 * and 12 yields level 8 and target 12; above the top level the target is null.
 */
function leveledAchievement(
  id: LeveledAchievementId,
  reach: number,
  dateOfLevel: (level: number) => LocalDate | undefined,
): Achievement {
  const levels: readonly number[] = ACHIEVEMENT_LEVELS[id];
  // Both this search from the end and the one for the target rely on the levels being listed in
  // ascending order.
  const level = levels.findLast((candidate) => candidate <= reach) ?? null;
  return {
    id,
    group: ACHIEVEMENT_RULES[id].group,
    level,
    earnedOn: (level !== null && dateOfLevel(level)) || null,
    target: levels.find((candidate) => candidate > reach) ?? null,
    value: reach,
  };
}

function singleAchievement(
  id: AchievementId,
  earnedOn: LocalDate | null | undefined,
  current = 0,
  target = 1,
): Achievement {
  // Once earned, value is set to the target rather than to the actual best, and the target becomes
  // null, which the texts read as nothing left to reach.
  const state = earnedOn ? { earnedOn, target: null, value: target } : { earnedOn: null, target, value: current };
  return { id, group: ACHIEVEMENT_RULES[id].group, level: null, ...state };
}

function monthsAchievement(firstDate: LocalDate | undefined, today: LocalDate): Achievement {
  const months = firstDate ? wholeMonthsBetween(firstDate, today) : 0;
  // Asks for the date only of a level already held, so it is not called without a first workout: 0
  // months reach no level.
  return leveledAchievement('months', months, (level) => firstDate && sameDayMonthsLater(firstDate, level));
}

function tonnageAchievement(performances: readonly ExercisePerformance[]): Achievement {
  let kg = 0;
  // Keeps the running total after each performance, so that the first total at or above a level
  // gives its day. With 400 kg a time the totals are 0.4, 0.8 and 1.2 t, and level 1 is dated by
  // the third. This needs the performances in date order.
  const totals = performances.map((performance) => {
    kg += performanceTonnage(performance);
    return { date: performance.date, tonnes: kg / KG_IN_TONNE };
  });
  return leveledAchievement('tonnage', kg / KG_IN_TONNE, (level) => totals.find(({ tonnes }) => tonnes >= level)?.date);
}

function liftAchievement(id: AchievementId, performances: readonly ExercisePerformance[], kg: number): Achievement {
  const results = performances.map((performance) => ({ date: performance.date, value: bestWeightOf(performance) }));
  return thresholdAchievement(id, results, kg);
}

function doubleAchievement(progressList: readonly ExerciseProgress[]): Achievement {
  const ratios = progressList.flatMap(({ kind, performances }) => {
    // The first performance is the starting weight. Exercises of another kind, without
    // performances or starting at 0 are skipped, which also keeps the division below from dividing
    // by zero.
    const start = kind === 'weight' && performances[0] ? bestWeightOf(performances[0]) : 0;
    if (start <= 0) return [];
    return performances.map((performance) => ({ date: performance.date, value: bestWeightOf(performance) / start }));
  });
  // The ratios of all exercises compete together, so one exercise that doubled is enough: 100 kg
  // after a first 50 kg gives exactly 2.
  return thresholdAchievement('double', ratios, 2);
}

/** Earned on the first day on which a result reached the target; until then the best result is shown against it. */
function thresholdAchievement(
  id: AchievementId,
  results: readonly { readonly date: LocalDate; readonly value: number }[],
  target: number,
): Achievement {
  // Starts from 0, so a client without results is shown 0 against the target.
  const best = results.reduce((highest, { value }) => Math.max(highest, value), 0);
  return singleAchievement(id, earliestDate(results.filter(({ value }) => value >= target)), best, target);
}

function earliestDate(events: readonly { readonly date: LocalDate }[]): LocalDate | undefined {
  // The results come exercise by exercise, not by day, so they have to be sorted before the first
  // is taken; an empty list gives undefined, which means not earned.
  return events.map(({ date }) => date).sort()[0];
}
