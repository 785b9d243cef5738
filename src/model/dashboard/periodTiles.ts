import { sumOf } from '@/core/arithmetic';
import { monthStartOf } from '@/core/dates/weeksAndMonths';
import { wholeRubles } from '@/model/money/amounts';
import { contractsChargedFor } from '@/model/money/contracts/deductedUnits';
import type { AppState } from '@/model/records/appState';
import type { LocalDate, Money } from '@/model/records/values';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { sumPaymentsBetween } from '@/model/statistics/income';
import { sessionEarnings } from '@/model/statistics/sessionEarnings';
import { groupSessionsBySlot, outsideHeldHours } from '@/model/statistics/sessionSlots';
import { type StatsInput, statsInputOf } from '@/model/statistics/statsInput';

export type TilePeriod = 'day' | 'month';

interface PeriodFigures {
  readonly done: number;
  /** From today on: what was planned for an earlier day and never held is not ahead. */
  readonly planned: number;
  /** Whole roubles. */
  readonly earned: Money;
  /** Negative when more was refunded than received. */
  readonly income: Money;
}

export function periodTiles(state: StatsInput, today: LocalDate): Readonly<Record<TilePeriod, PeriodFigures>> {
  const { sessions, activeContracts, contractEvents, payments } = statsInputOf(state);
  return tilesOf(today, sessions, activeContracts, contractEvents, payments);
}

const tilesOf = memoizedByKey(
  (
    today,
    sessions: AppState['sessions'],
    contracts: AppState['activeContracts'],
    contractEvents: AppState['contractEvents'],
    payments: AppState['payments'],
  ) => {
    const monthStart = monthStartOf(today);
    // Dates are compared as texts, so the 31st closes a shorter month too.
    const monthEnd = `${today.slice(0, 7)}-31`;
    const ofMonth = sessions.filter(({ date }) => date >= monthStart && date <= monthEnd);
    // Years of closed packages earn nothing this month, and walking them would hold up every tap.
    const charged = new Set(ofMonth.flatMap(({ id }) => contractsChargedFor(contractEvents, id)));
    const activeContracts = contracts.filter(({ id }) => charged.has(id));
    const ahead = outsideHeldHours(ofMonth);
    const earnings = sessionEarnings({ sessions, activeContracts, contractEvents });

    const figures = (first: LocalDate, last: LocalDate): PeriodFigures => ({
      done: groupSessionsBySlot(ofMonth, first, last, 'done').length,
      planned: groupSessionsBySlot(ahead, today, last, 'planned').length,
      earned: wholeRubles(sumOf(earnings, ({ date, amount }) => (date >= first && date <= today ? amount : 0))),
      income: sumPaymentsBetween(payments, first, today),
    });
    return { day: figures(today, today), month: figures(monthStart, monthEnd) };
  },
);
