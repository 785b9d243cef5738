import { sumOf } from '@/core/arithmetic';
import { monthStartOf } from '@/core/dates/weeksAndMonths';
import type { AppState } from '@/model/records/appState';
import type { Payment } from '@/model/records/payment';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money } from '@/model/records/values';
import { rememberedByDay } from '@/model/slices/rememberedByDay';
import { sumPaymentsBetween } from '@/model/statistics/income';
import { type EarningBooks, type SessionEarning, sessionEarnings } from '@/model/statistics/sessionEarnings';
import { groupSessionsBySlot } from '@/model/statistics/sessionSlots';

export type TilePeriod = 'day' | 'month';

export interface PeriodFigures {
  readonly done: number;
  /** From today on: what was planned for an earlier day and never held is not ahead. */
  readonly planned: number;
  /** Whole roubles. */
  readonly earned: Money;
  /** Negative when more was refunded than received. */
  readonly income: Money;
}

export function periodTiles(
  books: EarningBooks & Pick<AppState, 'payments'>,
  today: LocalDate,
): Readonly<Record<TilePeriod, PeriodFigures>> {
  return tilesOf(today, books.sessions, books.payments, sessionEarnings(books));
}

const tilesOf = rememberedByDay(
  (today, sessions: readonly Session[], payments: readonly Payment[], earnings: readonly SessionEarning[]) => {
    const figures = (first: LocalDate, last: LocalDate): PeriodFigures => ({
      done: groupSessionsBySlot(sessions, first, last, 'done').length,
      planned: groupSessionsBySlot(sessions, today, last, 'planned').length,
      earned: Math.round(sumOf(earnings, ({ date, amount }) => (date >= first && date <= today ? amount : 0))),
      income: sumPaymentsBetween(payments, first, today),
    });
    // Dates are compared as texts, so the 31st closes a shorter month too.
    return { day: figures(today, today), month: figures(monthStartOf(today), `${today.slice(0, 7)}-31`) };
  },
);
