/*
 * Turns computed achievements into the lines that tell a client what comes next. `achievementStep`
 * builds one step and leaves its last line to `subLine`, which for workouts adds a time estimate
 * from the recent pace in the log. `closestAchievements` does this for a whole list and keeps the
 * few nearest to completion.
 */
import { clamp } from '@/core/arithmetic';
import { addDays, daysBetween } from '@/core/dates/localDate';
import { countWithPlural } from '@/core/text/plural';
import type { ProgressLog } from '@/model/progress/performances';
import type { LocalDate } from '@/model/records/values';
import {
  ACHIEVEMENT_RULES,
  type Achievement,
  type AchievementIcon,
  type AchievementId,
  isLeveled,
} from './achievementRules';
import {
  achievementCountText,
  achievementLabel,
  achievementNextText,
  achievementNumber,
  achievementProgress,
  achievementProgressText,
} from './achievementTexts';

/** The way to the next level, or to a one-time achievement. */
export interface AchievementStep {
  readonly id: AchievementId;
  readonly title: string;
  readonly next: string;
  /**
   * The level to reach, as text; empty for a one-time achievement, which has an icon instead.
   */
  readonly badge: string;
  readonly icon: AchievementIcon | null;
  /** From 0 to 1. */
  readonly progress: number;
  readonly sub: string;
}

const PACE_WEEKS = 8;
/**
 * A year of about 52.2 weeks divided by 12.
 */
const WEEKS_IN_MONTH = 4.35;

export function achievementStep(achievement: Achievement, log: ProgressLog, today: LocalDate): AchievementStep | null {
  const { id, target } = achievement;
  // Nothing is left to reach, so there is no step to show.
  if (target === null) return null;
  return {
    id,
    title: achievementLabel(id, target),
    next: achievementNextText(id, target),
    badge: isLeveled(id) ? String(target) : '',
    icon: ACHIEVEMENT_RULES[id].icon,
    progress: achievementProgress(achievement),
    sub: subLine(achievement, target, log, today),
  };
}

function subLine(achievement: Achievement, target: number, log: ProgressLog, today: LocalDate): string {
  const { id, value } = achievement;
  const remaining = target - value;
  // Has to come before the `isLeveled` branch, which would also accept 'workouts' and drop the
  // estimate.
  if (id === 'workouts') {
    const pace = paceEstimate(remaining, log, today);
    return `${value} из ${target} · осталось ${remaining}${pace ? ` — ${pace} в вашем темпе` : ''}`;
  }
  if (isLeveled(id)) {
    const share = `${achievementNumber(value)} из ${goalText(id, target)}`;
    return id === 'weeks' ? `${share} подряд · ещё ${achievementCountText(id, remaining)} без пропуска` : share;
  }
  const text = achievementProgressText(achievement);
  return text ? `${text} · ${Math.round(achievementProgress(achievement) * 100)}\u00a0% пути` : 'впереди';
}

/** «4 недель», «1 рекорда», «10 т» */
function goalText(id: AchievementId, target: number): string {
  // The number follows «из», which takes the genitive: hence «из 4 недель», not «4 недели», and
  // the last two forms are the same.
  if (id === 'weeks') return countWithPlural(target, 'недели', 'недель', 'недель');
  return id === 'records'
    ? countWithPlural(target, 'рекорда', 'рекордов', 'рекордов')
    : achievementCountText(id, target);
}

/** Those that are begun, the nearest first. */
export function closestAchievements(
  list: readonly Achievement[],
  log: ProgressLog,
  today: LocalDate,
  limit = 3,
): AchievementStep[] {
  // Nulls become empty arrays and vanish in `flatMap`. Sorting works on the new array, so the
  // caller's list keeps its order.
  return list
    .flatMap((achievement) => achievementStep(achievement, log, today) ?? [])
    .filter(({ progress }) => progress > 0)
    .sort((a, b) => b.progress - a.progress)
    .slice(0, limit);
}

/** How long so many workouts take at the pace of the last eight weeks, or of those since the first workout. */
function paceEstimate(remaining: number, log: ProgressLog, today: LocalDate): string | null {
  // The bound itself is excluded, so the window is 56 days including today.
  const before = addDays(today, -7 * PACE_WEEKS);
  const count = log.workouts.filter(({ date }) => date > before && date <= today).length;
  // Taken as the earliest workout, so the log must run from oldest to newest.
  const [first] = log.workouts;
  // A zero count would divide by zero below.
  if (!first || count === 0 || remaining <= 0) return null;
  // A newcomer's pace is measured over the time trained, but over at least one week, so a first
  // workout today does not look like an endless pace. With 6 workouts since a start 21 days ago,
  // the pace is 2 a week; 10 remaining take 5 weeks, about 1.15 months, so the answer is «около
  // месяца».
  const weeksTrained = clamp(daysBetween(first.date, today) / 7, 1, PACE_WEEKS);
  const weeks = remaining / (count / weeksTrained);
  if (weeks < 1.5) return 'около недели';
  if (weeks < 2.5) return 'около двух недель';
  if (weeks < 3.5) return 'около трёх недель';
  const months = weeks / WEEKS_IN_MONTH;
  if (months < 1.5) return 'около месяца';
  if (months < 2.5) return 'около двух месяцев';
  if (months < 3.5) return 'около трёх месяцев';
  // Rounding here gives 4 to 12, and all of these take the form «месяцев».
  return months < 12 ? `около ${Math.round(months)} месяцев` : 'больше года';
}
