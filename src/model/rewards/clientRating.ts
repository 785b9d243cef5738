/** The active clients, ranked by their hours or their points. */
import { daysInMonth, splitLocalDate } from '@/core/dates/localDate';
import { compareNames } from '@/core/text/compareText';
import { daysWord } from '@/core/text/plural';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { RewardRule } from '@/model/records/reward';
import type { LocalDate } from '@/model/records/values';
import { clientPointsBalance, heldHoursByClient, rewardPlaceOf } from './rewardHours';
import { REWARD_PLACES } from './rewardRecords';
import {
  nextRewardRule,
  placeRuleKind,
  type RewardPeriodKind,
  reachedRewardRule,
  rewardRulesOfKind,
} from './rewardRules';
import { formatHoursShort, rewardLabel } from './rewardTexts';

/**
 * Month and year rank by the hours held in that period; points rank by the balance, which falls
 * when a reward is paid for with points.
 */
export type RatingMode = RewardPeriodKind | 'points';

interface RatingRow {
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
/**
 * What can be told of one client alone. The place is added later, since it takes the values of all
 * the rows.
 */
type Standing = Omit<RatingRow, 'client' | 'place'>;

/**
 * The mode picks a function that is prepared once and then called for each active client, so the
 * hours and the rules are not gathered anew for each row.
 */
export function clientRating(mode: RatingMode, books: RatingBooks, today: LocalDate): RatingRow[] {
  const standingOf = mode === 'points' ? byPoints(books) : byHours(mode, books, today);
  const rows = books.clients
    .filter(({ status }) => status === 'active')
    .map((client) => ({ client, ...standingOf(client.id) }));
  // The place is one more than the number of rows with a strictly greater value: 3, 1, 1, 0 hours
  // give places 1, 2, 2, 4. It doesn't depend on the order of the rows, so sorting can come last;
  // names only settle the order within a shared place.
  return rows
    .map((row) => ({ ...row, place: 1 + rows.filter(({ value }) => value > row.value).length }))
    .sort((a, b) => b.value - a.value || compareNames(a.client.name, b.client.name));
}

/** What is counted, and for which places there is a reward. */
export function ratingNote(mode: RatingMode, rules: readonly RewardRule[], today: LocalDate): string {
  const offered = rewardRulesOfKind(rules, mode === 'points' ? 'points' : placeRuleKind(mode));
  if (mode === 'points') {
    return offered.length > 0 ? 'Баллы — часы, которые можно потратить на награду' : 'Баллы — часы за всё время';
  }
  const places = offered.map(({ threshold }) => threshold);
  // Only the number of places is compared, which counts on no place being listed twice;
  // `checkRewardRule` refuses such a rule.
  const winners = places.length === REWARD_PLACES.length ? 'лучшим трём' : `за ${places.join(' и ')} место`;
  const reward = places.length > 0 ? `, награда — ${winners}` : '';
  const daysLeft = daysLeftInMonth(today);
  return mode === 'month'
    ? `Часы за месяц${reward} · до итогов ${daysLeft} ${daysWord(daysLeft)}`
    : `Часы за год${reward} · итоги 1 января`;
}

/**
 * Cuts 2026-03-31 to 2026-03 or 2026, the form of the keys under which the held hours are
 * totalled.
 */
export function ratingPeriod(mode: RewardPeriodKind, today: LocalDate): string {
  return today.slice(0, mode === 'month' ? 7 : 4);
}

/** The day itself included. */
function daysLeftInMonth(date: LocalDate): number {
  const { year, month, day } = splitLocalDate(date);
  return daysInMonth(year, month) - day + 1;
}

function byPoints({ sessions, rewardGrants, rewardRules }: RatingBooks) {
  return (clientId: string): Standing => {
    const value = clientPointsBalance(sessions, rewardGrants, clientId);
    const next = nextRewardRule(rewardRules, 'points', value);
    // Measured from zero to the next threshold, not from the one already reached: 3 points with
    // the next rule at 6 give 0.5. With no further rule the bar is full.
    const progress = next ? Math.min(1, value / next.threshold) : 1;
    // A reached reward takes the note over, while the progress still shows the way to the next
    // rule.
    if (reachedRewardRule(rewardRules, 'points', value)) {
      return { value, progress, badge: 'награда', note: `${formatHoursShort(value)} · можно выдать награду` };
    }
    const note = next ? `ещё ${formatHoursShort(next.threshold - value)} до награды` : formatHoursShort(value);
    return { value, progress, badge: null, note };
  };
}

function byHours(mode: RewardPeriodKind, books: RatingBooks, today: LocalDate) {
  const hours = heldHoursByClient(books, ratingPeriod(mode, today));
  // The 1 keeps the division below from being by zero when nobody has hours, and `Math.max` from
  // giving -Infinity when there are no active clients.
  const top = Math.max(1, ...hours.values());
  const rules = rewardRulesOfKind(books.rewardRules, placeRuleKind(mode));
  return (clientId: string): Standing => {
    const value = hours.get(clientId) ?? 0;
    // Null for a client without hours, which equals no threshold, so he gets no badge even where
    // his rank has a rule. The map holds the active clients only, the same ones that are ranked.
    const place = rewardPlaceOf(hours, clientId);
    const rule = rules.find(({ threshold }) => threshold === place);
    const note = rule ? `${formatHoursShort(value)} · ${rewardLabel(rule)}` : formatHoursShort(value);
    return { value, progress: value / top, badge: rule ? `${place} место` : null, note };
  };
}
