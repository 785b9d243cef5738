/*
 * Shows one month of earnings as day bars, the details of a picked day and the month's total. The
 * store input, the shown month and today give the rows; the rows then bound the picked day, and
 * that day's date feeds the client and payment lists. Only the month and the raw pick are state,
 * the rest is derived on render. Stepping to another month resets the pick, so a month opens on
 * the last day it has reached.
 */
import { useMemo, useState } from 'react';
import { sumOf } from '@/core/arithmetic';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { formatTrainingCount } from '@/core/text/plural';
import { formatRubles, formatSignedRubles } from '@/model/money/amounts';
import { dayBreakdown, type MonthDayRow, monthDailyEarnings } from '@/model/money/finance/dailyIncome';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { periodRangeOf } from '@/model/statistics/periods';
import { formatPeriodTitle } from '@/model/statistics/periodTexts';
import { type StatsInput, statsInputOf } from '@/model/statistics/statsInput';
import { AmountLine } from '@/money/figures/Figures';
import { useAppSelector } from '@/state/store/storeHooks';
import { DayBars } from '@/ui/charts/DayBars';
import { PeriodStepper } from '@/ui/controls/PeriodStepper';
import { SectionCard } from '@/ui/layout/SectionCard';

/**
 * Covers the charge values other than 'own'. DayDetails shows these words in place of an amount,
 * so a new charge kind needs an entry here.
 */
const UNCHARGED_LABELS = { partner: 'в паре', none: 'без списания' } as const;

/** Stands for the last day that a month has reached. */
const LAST_DAY = 31;

/** What each day of a month earned, and from whom. */
export function FinanceDailyBreakdown({ today }: { readonly today: LocalDate }) {
  const input = useAppSelector(statsInputOf);
  const thisMonth = today.slice(0, 7);
  const [month, setMonth] = useState(thisMonth);
  const [picked, setPicked] = useState(LAST_DAY);
  const rows = useMemo(() => monthDailyEarnings(input, month, today), [input, month, today]);
  // The code counts on one row per day, in order from the 1st, so the number of rows not after
  // today is also a day number: 12 on the 12th of the current month, 30 for a past month of 30
  // days.
  const lastDay = rows.filter(({ date }) => date <= today).length;
  // The pick is clamped here and not in state: the initial 31 becomes 12 on the 12th and moves on
  // to 13 when today does.
  const day = Math.min(picked, lastDay);
  // Days count from 1 and the array from 0. With lastDay 0 this reads index -1, which is
  // undefined, and the readout is left out.
  const row = rows[day - 1];
  const total = { workouts: sumOf(rows, (it) => it.workouts), earned: sumOf(rows, (it) => it.earned) };

  function dayLabel(ofDay: number): string {
    const it = rows[ofDay - 1];
    return it ? `${formatDayMonth(it.date)}: ${workText(it)}` : '';
  }

  return (
    <SectionCard title="Отработано по дням" testId="finance-daily">
      <div className="stack">
        <PeriodStepper
          period="month"
          back={{ testId: 'finance-daily-prev', usage: 'tap:finance.day-prev' }}
          forward={{
            testId: 'finance-daily-next',
            usage: 'tap:finance.day-next',
            disabled: month >= thisMonth,
          }}
          onStep={(step) => {
            setMonth(shiftMonth(month, step));
            // Without this, a pick of the 5th would carry over into the month stepped to.
            setPicked(LAST_DAY);
          }}
        >
          <b data-testid="finance-daily-month">{formatPeriodTitle(periodRangeOf('month', month), today)}</b>
        </PeriodStepper>
        <DayBars
          values={rows.map(({ earned }) => earned)}
          lastDay={lastDay}
          selected={day}
          dayLabel={dayLabel}
          testId="finance-daily-chart"
          onPick={setPicked}
        />
        {row && (
          <>
            <p aria-live="polite" data-testid="finance-daily-readout">
              <b>{`${formatDayMonth(row.date)} — ${workText(row)}`}</b>
            </p>
            <DayDetails input={input} date={row.date} />
          </>
        )}
        <hr />
        <p data-testid="finance-daily-total">
          За месяц: <b>{workText(total)}</b>
        </p>
      </div>
    </SectionCard>
  );
}

function DayDetails({ input, date }: { readonly input: StatsInput; readonly date: LocalDate }) {
  // Each payment entry is one signed sum per client: the client id is its React key, and a sum of
  // 0 is worded as a payment and a refund that cancel out.
  const { clients, payments } = dayBreakdown(input, date);
  const nameOf = (clientId: string) => byId(input.clients).get(clientId)?.name ?? 'Клиент';
  return (
    <>
      <div className="stack stack--tight" data-testid="finance-daily-clients">
        {clients.length === 0 && <p className="small muted">Тренировок не было</p>}
        {clients.map(({ clientId, workouts, earned, charge }) => (
          <AmountLine
            key={clientId}
            label={`${nameOf(clientId)}${workouts > 1 ? ` · ${formatTrainingCount(workouts)}` : ''}`}
          >
            {charge === 'own' ? formatRubles(earned) : <span className="small muted">{UNCHARGED_LABELS[charge]}</span>}
          </AmountLine>
        ))}
      </div>
      <div className="stack stack--tight" data-testid="finance-daily-payments">
        <b>Получено в этот день</b>
        {payments.length === 0 && <p className="small muted">Оплат не было</p>}
        {payments.map(({ clientId, amount }) => (
          <AmountLine key={clientId} label={nameOf(clientId)} tone={amount > 0 ? 'good' : 'neutral'}>
            {amount === 0 ? 'оплата и возврат' : formatSignedRubles(amount)}
          </AmountLine>
        ))}
      </div>
    </>
  );
}

function workText({ workouts, earned }: Omit<MonthDayRow, 'date'>): string {
  return `${formatTrainingCount(workouts)}, ${formatRubles(earned)}`;
}
