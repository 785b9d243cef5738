/** A reward rule as it is typed. */
import type { RewardRule, RewardRuleKind } from '@/model/records/reward';
import { MAX_REWARD_THRESHOLD, REWARD_PLACES } from './rewardRecords';
import { rewardLabel } from './rewardTexts';

interface RewardRuleForm {
  readonly kind: RewardRuleKind;
  /**
   * Kept as text, like the percent, so that a field can be empty or half typed; `checkRewardRule`
   * makes the numbers.
   */
  readonly threshold: string;
  readonly reward: RewardRule['reward'];
  readonly percent: string;
}

/**
 * A failure names the one field to correct, the threshold before the percent if both are wrong.
 */
type RewardRuleCheck =
  | { readonly ok: true; readonly value: Omit<RewardRule, 'id' | 'createdAt'> }
  | { readonly ok: false; readonly field: 'threshold' | 'percent'; readonly error: string };

export function isPlaceKind(kind: RewardRule['kind']): boolean {
  return kind === 'month_place' || kind === 'year_place';
}

export function rewardRuleText(rule: RewardRule): string {
  if (rule.kind === 'friend') return `Друг оплатил первый блок → ${rewardLabel(rule)}`;
  return `${rule.threshold} ${isPlaceKind(rule.kind) ? 'место' : 'ч'} → ${rewardLabel(rule)}`;
}

/** `others` are the other rules of the same kind. */
export function rewardRuleForm(
  kind: RewardRuleKind,
  rule: RewardRule | null,
  others: readonly RewardRule[],
): RewardRuleForm {
  if (rule)
    return { kind, threshold: String(rule.threshold), reward: rule.reward, percent: String(rule.percent ?? '') };
  if (!isPlaceKind(kind)) return { kind, threshold: '', reward: 'gift', percent: '' };
  // With places 1 and 3 taken this gives 2. When none is free it falls back to 1, which the check
  // then refuses as taken.
  const freePlace = REWARD_PLACES.find((place) => !others.some(({ threshold }) => threshold === place)) ?? 1;
  return { kind, threshold: String(freePlace), reward: 'discount', percent: '' };
}

export function checkRewardRule(form: RewardRuleForm, others: readonly RewardRule[]): RewardRuleCheck {
  const { kind, reward } = form;
  // An empty field gives 0 and other text NaN, and both fail the check below. A friend rule skips
  // its field altogether.
  const threshold = kind === 'friend' ? 1 : Number(form.threshold);
  // A percent left over from a discount is discarded when the reward is a gift; `readReward` would
  // drop a stored gift that has one.
  const percent = reward === 'discount' ? Number(form.percent) : null;
  if (!isWholeUpTo(threshold, MAX_REWARD_THRESHOLD)) {
    return { ok: false, field: 'threshold', error: 'Сколько часов — целое число от 1' };
  }
  // Only places are exclusive; two rules may ask for the same hours. `others` must leave out the
  // rule being edited, or it would clash with itself.
  if (isPlaceKind(kind) && others.some((rule) => rule.threshold === threshold)) {
    return { ok: false, field: 'threshold', error: 'Награда за это место уже есть' };
  }
  if (percent !== null && !isWholeUpTo(percent, 100)) {
    return { ok: false, field: 'percent', error: 'Скидка — целое число процентов от 1 до 100' };
  }
  return { ok: true, value: { kind, threshold, reward, percent } };
}

function isWholeUpTo(value: number, limit: number): boolean {
  // `Number.isInteger` turns down NaN as well as fractions.
  return Number.isInteger(value) && value >= 1 && value <= limit;
}
