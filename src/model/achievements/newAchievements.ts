import { daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { LocalDate } from '@/model/records/values';
import type { Achievement } from './achievementRules';

/** By achievement, the level that the client was last shown; 1 for a one-time achievement. */
export type SeenAchievements = Readonly<Record<string, number>>;

type EarnedAchievement = Achievement & { readonly earnedOn: LocalDate };

const NEWS_DAYS = 30;

function earnedNewestFirst(list: readonly Achievement[]): EarnedAchievement[] {
  return list
    .filter((achievement): achievement is EarnedAchievement => achievement.earnedOn !== null)
    .sort((a, b) => compareText(b.earnedOn, a.earnedOn));
}

/**
 * One achievement is announced at a time; other recent ones wait for the next opening. What is old news, and
 * everything on a device's first use, is marked as seen in silence.
 */
export function pickNewAchievement(
  list: readonly Achievement[],
  seen: SeenAchievements | null,
  today: LocalDate,
): { readonly show: EarnedAchievement | null; readonly seen: SeenAchievements } {
  const unseen = earnedNewestFirst(list).filter(({ id, level }) => (level ?? 1) > (seen?.[id] ?? 0));
  const [show = null, ...waiting] = seen
    ? unseen.filter(({ earnedOn }) => daysBetween(earnedOn, today) <= NEWS_DAYS)
    : [];
  const marked = unseen.filter((achievement) => !waiting.includes(achievement));
  return { show, seen: { ...seen, ...Object.fromEntries(marked.map(({ id, level }) => [id, level ?? 1])) } };
}
