/*
 * Gathers the rewards that are due by points, by period and for friends into one result with a
 * total count. The slices listed here also shape the type of the books that it takes, so the list
 * and the readers must stay in step.
 */
import { toLocalDateString } from '@/core/dates/localDate';
import type { AppState } from '@/model/records/appState';
import { memoized } from '@/model/slices/memoized';
import { friendRewardsDue } from './friendRewards';
import { periodRewardsDue, pointsRewardsDue } from './rewardsDue';

/**
 * A slice that one of the readers needs has to be named here, or its call below no longer
 * compiles.
 */
export const REWARD_SLICES = [
  'regulation',
  'clients',
  'sessions',
  'friendRequests',
  'rewardRules',
  'rewardGrants',
  'activeContracts',
  'payments',
  'attentionSnooze',
] as const;

/** What clients have earned and the coach has not given yet. */
export const allRewardsDue = memoized((books: Pick<AppState, (typeof REWARD_SLICES)[number]>, now: Date) => {
  const snoozes = books.attentionSnooze;
  const points = pointsRewardsDue(books, snoozes, now);
  const periods = periodRewardsDue(books, toLocalDateString(now), snoozes, now);
  const friends = friendRewardsDue(books, snoozes, now);
  return { points, periods, friends, count: points.length + periods.length + friends.length };
});
