/*
 * Turns an evaluated achievement into the Russian words and figures that a medal shows. The card
 * takes title, icon and rule from the rules table and everything else from the level, target,
 * value and date of the achievement itself. Captions, labels and progress texts pass their figures
 * through one rounding helper, so the same amount reads alike wherever it appears. Nothing here
 * decides whether something is earned: a non-null earnedOn is taken as the answer.
 */
import { clamp } from '@/core/arithmetic';
import { formatDateRu, formatPastDate } from '@/core/dates/dateTexts';
import { daysBetween } from '@/core/dates/localDate';
import { formatNumberRu } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';
import {
  ACHIEVEMENT_RULES,
  type Achievement,
  type AchievementIcon,
  type AchievementId,
  isLeveled,
} from './achievementRules';

/** What a medal and the words under it show. */
interface AchievementCard {
  readonly id: AchievementId;
  readonly title: string;
  readonly earned: boolean;
  readonly badge: string;
  readonly icon: AchievementIcon | null;
  /** From 0 to 1. */
  readonly progress: number;
  readonly caption: string;
  readonly label: string;
  readonly earnedOn: LocalDate | null;
  readonly rule: string;
}

/**
 * One-time achievements whose value and target are weights. Other one-time ids, apart from double,
 * get no progress text, since counting 0 / 1 would tell the client nothing.
 */
const COUNTED_IN_KG: readonly AchievementId[] = ['club-100', 'squat-bodyweight', 'deadlift-1-5', 'bench-bodyweight'];

export function achievementCard(achievement: Achievement, today: LocalDate): AchievementCard {
  const { id, level, target, earnedOn } = achievement;
  const { title, icon, rule } = ACHIEVEMENT_RULES[id];
  // The badge of a leveled medal shows the level held or, before the first one, the target: with 9
  // workouts it reads 10. Progress is forced to 1 once anything is earned, even when a higher
  // level is still ahead.
  return {
    id,
    title,
    earned: earnedOn !== null,
    badge: isLeveled(id) ? String(level ?? target) : '',
    icon,
    progress: earnedOn ? 1 : achievementProgress(achievement),
    caption: captionOf(achievement, today),
    label: achievementLabel(id, level),
    earnedOn,
    rule,
  };
}

function captionOf(achievement: Achievement, today: LocalDate): string {
  const { id, level, earnedOn, note } = achievement;
  // The fallbacks run from the most telling to the least. An unearned goal has a target but no
  // progress text, so its note naming the goals is used, and without a note the client has set
  // none.
  if (!earnedOn)
    return achievementProgressText(achievement) ?? note ?? (id === 'goal' ? 'цель не поставлена' : 'впереди');
  // One-time achievements have no level, so their note, if there is one, stands before the date. A
  // missing note is filtered out together with its separator.
  const what = level === null ? note : achievementCountText(id, level);
  return [what, formatDateRu(earnedOn, 'short', today)].filter(Boolean).join(' · ');
}

/** «25 тренировок», «6 мес», «10 т» */
export function achievementCountText(id: AchievementId, n: number): string {
  return `${achievementNumber(n)} ${countWord(id, n)}`;
}

function countWord(id: AchievementId, n: number): string {
  if (id === 'workouts') return pickPluralRu(n, 'тренировка', 'тренировки', 'тренировок');
  if (id === 'weeks') return pickPluralRu(n, 'неделя', 'недели', 'недель');
  if (id === 'records') return pickPluralRu(n, 'рекорд', 'рекорда', 'рекордов');
  // Every id other than the four named in this function ends up as tonnes, so a new leveled
  // achievement needs its own branch here.
  return id === 'months' ? 'мес' : 'т';
}

/** «Тренировки: 25», «С тренером: 6 мес» */
export function achievementLabel(id: AchievementId, level: number | null): string {
  const { title } = ACHIEVEMENT_RULES[id];
  if (!isLeveled(id) || level === null) return title;
  return `${title}: ${id === 'months' || id === 'tonnage' ? achievementCountText(id, level) : level}`;
}

/** «9 / 10», «×1,4 / ×2», «85 / 100 кг» */
export function achievementProgressText({ id, value, target }: Achievement): string | null {
  // The target is null once the top level or a one-time achievement is reached, and then there is
  // nothing left to count towards.
  if (target === null) return null;
  const now = achievementNumber(value);
  const goal = achievementNumber(target);
  if (isLeveled(id)) return `${now} / ${goal}`;
  if (id === 'double') return `×${now} / ×${goal}`;
  return COUNTED_IN_KG.includes(id) ? `${now} / ${goal} кг` : null;
}

export function achievementProgress({ value, target }: Achievement): number {
  // No target means nothing is left to do, hence a full bar. Otherwise 9 of 10 gives 0.9, and the
  // clamp keeps the share within the bar.
  return target === null ? 1 : clamp(value / target, 0, 1);
}

export function achievementNextText(id: AchievementId, target: number): string {
  if (!isLeveled(id)) return ACHIEVEMENT_RULES[id].title;
  // The table must have an ending for each leveled id, because the lookup follows the check above.
  // It turns 12 weeks into «12 недель подряд».
  const ending = { workouts: '', records: '', weeks: ' подряд', months: ' с тренером', tonnage: ' поднято' }[id];
  return achievementCountText(id, target) + ending;
}

export function earnedDateLabel(date: LocalDate, today: LocalDate): string {
  const days = daysBetween(date, today);
  // Only a difference of exactly 0 or 1 gets a word of its own; any other goes to the general date
  // text.
  if (days === 0) return 'сегодня';
  if (days === 1) return 'вчера';
  return formatPastDate(date, today);
}

/** Rounded down: what is not reached yet must not read as reached. */
export function achievementNumber(n: number): string {
  // Cuts to tenths before formatting, so the formatter has nothing left to round up: 79 / 40 =
  // 1.975 becomes 1.9, not 2.
  return formatNumberRu(Math.floor(n * 10) / 10, 1);
}
