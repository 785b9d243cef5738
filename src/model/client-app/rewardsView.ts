/** The rewards as a client reads them: what he has earned, and what he is working towards. */
import { progressPercent } from '@/core/arithmetic';
import { countWithPlural } from '@/core/text/plural';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { bestDiscountGrant, pendingGiftGrants } from '@/model/rewards/contractRewards';
import { clientHoursInPeriod, clientPointsBalance } from '@/model/rewards/rewardHours';
import {
  findFriendRewardRule,
  nextRewardRule,
  placeRuleKind,
  reachedRewardRule,
  rewardRulesOfKind,
} from '@/model/rewards/rewardRules';
import { formatHoursShort, rewardLabel, rewardPeriodName, rewardPeriodResultsTitle } from '@/model/rewards/rewardTexts';
import type { ClientRewards } from './clientBundle';

interface RewardText {
  readonly title: string;
  readonly note: string;
}

export interface RewardGoal extends RewardText {
  readonly kind: 'points' | 'month' | 'year';
  /** How far he is on the way to the next reward for points. */
  readonly percent?: number;
}

interface RewardsView {
  readonly earned: RewardText | null;
  /** Null without rules for points. */
  readonly points: number | null;
  readonly goals: readonly RewardGoal[];
}

const GIFT_TITLE = 'Подарочная тренировка';
const RESULTS_DAY = { month: 'Итоги 1-го числа', year: 'Итоги 1 января' };

export function rewardsView(
  { enabled, rules, grants }: ClientRewards,
  sessions: readonly Session[],
  clientId: string,
  today: LocalDate,
): RewardsView {
  // With rewards switched off, even grants already given are not shown.
  if (!enabled) return { earned: null, points: null, goals: [] };
  // Keeps «no rules for points» (null) apart from a balance of 0, which still gets a goal to work
  // towards.
  const hasPoints = rewardRulesOfKind(rules, 'points').length > 0;
  const points = hasPoints ? clientPointsBalance(sessions, grants, clientId) : null;

  // The period is the start of the date: 2026-03-14 gives 2026-03 for the month and 2026 for the
  // year. Without place rules of that kind there is no goal.
  function placeGoal(kind: 'month' | 'year', period: string): RewardGoal | null {
    const places = rewardRulesOfKind(rules, placeRuleKind(kind));
    if (places.length === 0) return null;
    // For these rules the threshold is the place in the ranking, not a number of hours.
    const prizes = places.map((rule) => `${rule.threshold} место — ${rewardLabel(rule)}`).join(', ');
    // The opening word follows the number of prize places: one gives «Лучшему», two «Лучшим двум»,
    // three «Лучшим трём», and more than three fall back to plain «Лучшим».
    return {
      kind,
      title: `${rewardPeriodName(period)}: ${formatHoursShort(clientHoursInPeriod(sessions, clientId, period))}`,
      note: `${['Лучшему', 'Лучшим двум', 'Лучшим трём'][places.length - 1] ?? 'Лучшим'} по часам: ${prizes}. ${RESULTS_DAY[kind]}`,
    };
  }

  // Points come first, then month, then year; those that do not apply are null here and filtered
  // out below.
  const goals = [
    points === null ? null : pointsGoal(rules, points),
    placeGoal('month', today.slice(0, 7)),
    placeGoal('year', today.slice(0, 4)),
  ];
  return { earned: earnedReward(grants, clientId), points, goals: goals.filter((goal) => goal !== null) };
}

/** The reward for bringing a friend, while the coach offers one. */
export function offeredFriendRule({ enabled, rules }: ClientRewards): RewardRule | null {
  return enabled ? findFriendRewardRule(rules) : null;
}

/**
 * Aims at the next rule not reached yet: with 30 points and a threshold of 40 the note says that
 * 10 more are needed.
 */
function pointsGoal(rules: readonly RewardRule[], points: number): RewardGoal | null {
  const next = nextRewardRule(rules, 'points', points);
  if (next) {
    return {
      kind: 'points',
      title: next.reward === 'discount' ? `Скидка ${next.percent}% на блок` : GIFT_TITLE,
      note: `ещё ${formatHoursShort(next.threshold - points)}`,
      percent: Math.round(progressPercent(points, next.threshold)),
    };
  }
  // No further rule to aim at, so the goal names the one he has reached, without a percentage. If
  // there is none either, the result is null.
  const reached = reachedRewardRule(rules, 'points', points);
  return reached && { kind: 'points', title: `Набрано: ${rewardLabel(reached)}`, note: 'Тренер выдаст награду' };
}

/**
 * A discount takes the title and gifts move into the note: 10 percent and two gifts give «Скидка
 * 10% на следующий блок», with «И +2 занятия в подарок…» as the last sentence. Gifts alone get
 * their own title, and with neither the result is null.
 */
function earnedReward(grants: readonly RewardGrant[], clientId: string): RewardText | null {
  const discount = bestDiscountGrant(grants, [clientId]);
  const gifts = pendingGiftGrants(grants, [clientId]).length;
  const giftsText = `+${countWithPlural(gifts, 'занятие', 'занятия', 'занятий')} в подарок в следующем блоке.`;
  if (!discount) return gifts > 0 ? { title: GIFT_TITLE, note: giftsText } : null;
  const sentences = [
    discountReason(discount),
    'Скидка применится, когда тренер оформит следующий блок.',
    gifts > 0 && `И ${giftsText}`,
  ];
  return { title: `Скидка ${discount.percent}% на следующий блок`, note: sentences.filter(Boolean).join(' ') };
}

/**
 * A grant without a period that is not for a friend has no reason to name; the null drops out when
 * the sentences are joined.
 */
function discountReason({ kind, period }: RewardGrant): string | null {
  if (kind === 'friend') return 'За друга.';
  return period && `За ${rewardPeriodResultsTitle(period).toLowerCase()}.`;
}
