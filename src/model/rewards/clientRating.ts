/** The active clients, ranked by their hours or their points. */
import { daysInMonth, splitLocalDate } from '@/core/dates/localDate';
import { compareNames } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { LocalDate } from '@/model/records/values';
import { clientPointsBalance, heldHoursByClient, rewardPlaceOf } from './rewardHours';
import {
  nextRewardRule,
  placeRuleKind,
  type RewardPeriodKind,
  reachedRewardRule,
  rewardRulesOfKind,
} from './rewardRules';
import { formatHoursShort, rewardLabel } from './rewardTexts';

export type RatingMode = RewardPeriodKind | 'points';

export interface RatingRow {
  readonly client: Client;
  /** Equal values share one. */
  readonly place: number;
  readonly value: number;
  readonly badge: string | null;
  readonly note: string;
  /** From 0 to 1. */
  readonly progress: number;
}

type RatingBooks = Pick<AppState, 'clients' | 'sessions' | 'rewardRules' | 'rewardGrants'>;
type Standing = Omit<RatingRow, 'client' | 'place'>;

export function clientRating(mode: RatingMode, books: RatingBooks, today: LocalDate): RatingRow[] {
  const standingOf = mode === 'points' ? byPoints(books) : byHours(mode, books, today);
  const rows = books.clients
    .filter(({ status }) => status === 'active')
    .map((client) => ({ client, ...standingOf(client.id) }));
  return rows
    .map((row) => ({ ...row, place: 1 + rows.filter(({ value }) => value > row.value).length }))
    .sort((a, b) => b.value - a.value || compareNames(a.client.name, b.client.name));
}

export function ratingPeriod(mode: RewardPeriodKind, today: LocalDate): string {
  return today.slice(0, mode === 'month' ? 7 : 4);
}

/** The day itself included. */
export function daysLeftInMonth(date: LocalDate): number {
  const { year, month, day } = splitLocalDate(date);
  return daysInMonth(year, month) - day + 1;
}

function byPoints({ sessions, rewardGrants, rewardRules }: RatingBooks) {
  return (clientId: string): Standing => {
    const value = clientPointsBalance(sessions, rewardGrants, clientId);
    const next = nextRewardRule(rewardRules, 'points', value);
    const progress = next ? Math.min(1, value / next.threshold) : 1;
    if (reachedRewardRule(rewardRules, 'points', value)) {
      return { value, progress, badge: 'награда', note: `${formatHoursShort(value)} · можно выдать награду` };
    }
    const note = next ? `ещё ${formatHoursShort(next.threshold - value)} до награды` : formatHoursShort(value);
    return { value, progress, badge: null, note };
  };
}

function byHours(mode: RewardPeriodKind, books: RatingBooks, today: LocalDate) {
  const hours = heldHoursByClient(books, ratingPeriod(mode, today));
  const top = Math.max(1, ...hours.values());
  const rules = rewardRulesOfKind(books.rewardRules, placeRuleKind(mode));
  return (clientId: string): Standing => {
    const value = hours.get(clientId) ?? 0;
    const place = rewardPlaceOf(hours, clientId);
    const rule = rules.find(({ threshold }) => threshold === place);
    const note = rule ? `${formatHoursShort(value)} · ${rewardLabel(rule)}` : formatHoursShort(value);
    return { value, progress: value / top, badge: rule ? `${place} место` : null, note };
  };
}
