/*
 * Words the friend reward for the client and the invitation that he sends on. Both reward texts
 * take the sum from the constant that `friendRewardsDue` compares with, so the promise and the
 * check change together.
 */
import { formatRubleAmount } from '@/model/money/amounts';
import type { RewardRule } from '@/model/records/reward';
import { FRIEND_REWARD_MIN_PAID } from './friendRewards';

type Reward = Pick<RewardRule, 'reward' | 'percent'>;

export function friendRewardTerms({ reward, percent }: Reward): string {
  const present = reward === 'gift' ? 'подарочную тренировку' : `скидку ${percent ?? 0}% на следующий блок`;
  return `Друг оплатит первый блок больше чем на ${formatRubleAmount(FRIEND_REWARD_MIN_PAID)} — тренер подарит вам ${present}.`;
}

export function friendRewardShort({ reward, percent }: Reward): string {
  // In the nominative here, unlike the longer text, so the two can't share the phrase.
  const present = reward === 'gift' ? 'подарочная тренировка' : `скидка ${percent ?? 0}%`;
  return `Друг оплатит блок больше ${formatRubleAmount(FRIEND_REWARD_MIN_PAID)} — вам ${present}`;
}

/**
 * An empty name is treated like a missing one.
 */
export function friendInviteShareText(link: string, coachName?: string | null): string {
  return coachName
    ? `Занимаюсь в Kestrova, мой тренер — ${coachName}. Присоединяйся: ${link}`
    : `Занимаюсь с тренером в Kestrova — присоединяйся: ${link}`;
}
