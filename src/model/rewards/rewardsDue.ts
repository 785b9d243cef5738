/*
 * Finds the clients who are due a reward, for their points or for their place in a finished month
 * or year, and changes nothing. Both entry points stop when rewards are off and leave out what is
 * snoozed. Existing grants are taken into account as well: for points they go into the balance,
 * for places they remove the client from the winners.
 */
import { compareNames } from '@/core/text/compareText';
import { isSnoozed } from '@/model/clients/snoozes';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { RewardRule } from '@/model/records/reward';
import type { LocalDate, Month } from '@/model/records/values';
import { previousMonth } from '@/model/statistics/income';
import { clientPointsBalance, heldHoursByClient, rewardPlaceOf } from './rewardHours';
import { placeRuleKind, type RewardPeriodKind, reachedRewardRule, rewardRulesOfKind } from './rewardRules';

type RewardState = Pick<AppState, 'regulation' | 'clients' | 'sessions' | 'rewardRules' | 'rewardGrants'>;
type Snoozes = AppState['attentionSnooze'];

export interface PointsRewardDue {
  readonly client: Client;
  readonly rule: RewardRule;
  readonly balance: number;
}

interface PlaceWinner {
  readonly client: Client;
  readonly rule: RewardRule;
  readonly hours: number;
  readonly place: number;
}

export interface PeriodRewardsDue {
  readonly kind: RewardPeriodKind;
  readonly period: string;
  readonly winners: readonly PlaceWinner[];
}

export function pointsRewardsDue(state: RewardState, snoozes: Snoozes, now: Date): PointsRewardDue[] {
  // A setting that was never stored counts as off.
  if (state.regulation.rewardsEnabled !== true) return [];
  return state.clients.flatMap((client) => {
    if (client.status !== 'active' || isSnoozed(snoozes, pointsRewardSnoozeKey(client.id), now)) return [];
    const balance = clientPointsBalance(state.sessions, state.rewardGrants, client.id);
    // One client gets at most one offer, for the highest threshold his balance reaches. With a
    // balance below them all he is left out.
    const rule = reachedRewardRule(state.rewardRules, 'points', balance);
    return rule ? { client, rule, balance } : [];
  });
}

/** The results of a month or a year are offered from the first day after it. */
export function periodRewardsDue(
  state: RewardState,
  today: LocalDate,
  snoozes: Snoozes,
  now: Date,
): PeriodRewardsDue[] {
  if (state.regulation.rewardsEnabled !== true) return [];
  // The periods depend on the date alone: on 2026-04-01 they are «2026-03» and «2025». They stay
  // the same until the month or the year changes, so an offer does not vanish after the first day.
  const finished = [
    { kind: 'month', period: previousMonthKey(today) },
    { kind: 'year', period: previousYearKey(today) },
  ] as const;
  // Snoozed periods go first, which spares the count of their hours.
  return finished
    .filter(({ kind, period }) => !isSnoozed(snoozes, periodRewardSnoozeKey(kind, period), now))
    .map(({ kind, period }) => ({ kind, period, winners: placeRewardWinners(state, kind, period) }))
    .filter(({ winners }) => winners.length > 0);
}

/** Those who are still to be rewarded; one who has his reward keeps his place, so nobody moves up. */
export function placeRewardWinners(
  state: Omit<RewardState, 'regulation'>,
  kind: RewardPeriodKind,
  period: string,
): PlaceWinner[] {
  // Rules say 'month_place' where grants say 'month', hence the translation here and the plain
  // kind below.
  const rules = rewardRulesOfKind(state.rewardRules, placeRuleKind(kind));
  if (rules.length === 0) return [];
  const hoursByClient = heldHoursByClient(state, period);
  const granted = state.rewardGrants.filter((grant) => grant.kind === kind && grant.period === period);
  return state.clients
    .filter(({ id }) => !granted.some((grant) => grant.clientId === id))
    .flatMap((client) => {
      // The place is looked up among the hours of everybody, including those already rewarded.
      const place = rewardPlaceOf(hoursByClient, client.id);
      // The threshold must equal the place, unlike points, where a lower one is enough. With rules
      // for 1 and 3, a second place earns nothing.
      const rule = rules.find(({ threshold }) => threshold === place);
      return rule ? { client, rule, hours: hoursByClient.get(client.id) ?? 0, place: rule.threshold } : [];
    })
    .sort((a, b) => a.place - b.place || compareNames(a.client.name, b.client.name));
}

function previousMonthKey(date: LocalDate): Month {
  return previousMonth(date.slice(0, 7));
}

function previousYearKey(date: LocalDate): string {
  return String(Number(date.slice(0, 4)) - 1);
}

export function pointsRewardSnoozeKey(clientId: string): string {
  // Saved snoozes are found by this exact text, so changing its form would bring snoozed items
  // back.
  return `rewards-points:${clientId}`;
}

export function periodRewardSnoozeKey(kind: RewardPeriodKind, period: string): string {
  // The key names no client: one snooze puts off the whole period, as in `rewards-month-2026-03`.
  return `rewards-${kind}-${period}`;
}
