/** The running total of accounts, bar by bar. */
import { sumOf } from '@/core/arithmetic';
import { formatDateRu } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import { formatNumberRu, pad2 } from '@/core/text/numbers';
import type { LocalDate } from '@/model/records/values';
import { type CalendarKind, type CalendarPeriod, periodRangeOf, shiftPeriod } from '@/model/statistics/periods';
import type { UserGrowthRow } from './userAnswers';

/**
 * The number of bars in maxBars must agree with the words in span. Years have no limit, so their
 * chart reaches the first account and the empty span is never shown.
 */
export const ADMIN_GROWTH_PERIODS = {
  week: { label: 'Неделя', span: 'за 12 недель', maxBars: 12 },
  month: { label: 'Месяц', span: 'за 12 месяцев', maxBars: 12 },
  year: { label: 'Год', span: '', maxBars: Number.POSITIVE_INFINITY },
} as const;

export type GrowthSeries = 'coaches' | 'clients';

interface UserGrowth {
  /** The last one is the current period. */
  readonly bars: readonly { readonly label: string; readonly value: number }[];
  readonly summary: string;
}

/** `rows` are sorted by day. */
export function userGrowth(
  rows: readonly UserGrowthRow[],
  step: CalendarKind,
  series: GrowthSeries,
  today: LocalDate,
): UserGrowth {
  const { span, maxBars } = ADMIN_GROWTH_PERIODS[step];
  // The first row is taken as the earliest day, hence the need for sorted rows. Without rows the
  // chart is one bar of zero for the current period.
  const firstDay = rows[0]?.day ?? today;
  // Sums the chosen series over the days that pass the test; each bar and both figures of the
  // summary come from it.
  const total = (counts: (day: LocalDate) => boolean) => sumOf(rows, (row) => (counts(row.day) ? row[series] : 0));

  let earliest = periodRangeOf(step, today);
  const periods = [earliest];
  // Steps back one period at a time until one covers the first day or the limit is reached.
  // Periods without new accounts are kept, so the bars have no gaps in time.
  while (periods.length < maxBars && earliest.start > firstDay) {
    earliest = shiftPeriod(earliest, -1);
    periods.unshift(earliest);
  }

  const now = total((day) => day <= today);
  // What was there before the first bar is not growth: 20 accounts now and 10 before the window
  // give +10.
  const gained = now - total((day) => day < earliest.start);
  const who = series === 'coaches' ? 'Тренеров' : 'Клиентов';
  return {
    bars: periods.map((period) => ({
      label: barLabel(period),
      value: total((day) => day <= period.end && day <= today),
    })),
    summary: `${who} ${formatNumberRu(now)} · +${formatNumberRu(gained)} ${earliest.start <= firstDay ? 'за всё время' : span}`,
  };
}

function barLabel({ kind, start }: CalendarPeriod): string {
  const { year, month, day } = splitLocalDate(start);
  // A week is named by its first day, such as 23.02, even when most of it lies in the next month.
  return { year: String(year), month: formatDateRu(start, 'month'), week: `${day}.${pad2(month)}` }[kind];
}
