/*
 * Shows three charts with sample figures for a month of 31 days, seen on day 21. The income chart
 * and the daily bars share one picked day, so a pick in either moves the selection in both.
 */
import { useState } from 'react';
import { BarChart } from '@/ui/charts/BarChart';
import { DayBars } from '@/ui/charts/DayBars';
import { MonthIncomeChart } from '@/ui/charts/MonthIncomeChart';
import { SectionCard } from '@/ui/layout/SectionCard';

const TODAY = 21;
/**
 * Index 0 is day 1. The first three days give 0, 7000 and 4200, because 0, 5 and 10 leave 0, 5 and
 * 3 when divided by 7.
 */
const DAILY = Array.from({ length: 31 }, (_, i) => ((i * 5) % 7) * 1400);
/**
 * The running total of DAILY: 0, 7000, 11200 and so on. reduce needs no start value, since each
 * slice holds at least one amount.
 */
const PLAN = DAILY.map((_, i) => DAILY.slice(0, i + 1).reduce((sum, amount) => sum + amount));
/**
 * The received money climbs in steps: 24 000 on days 1 to 9, 48 000 on days 10 to 18 and 72 000 on
 * days 19 to 21.
 */
const MONTH = {
  day: TODAY,
  daysInMonth: DAILY.length,
  earned: PLAN.slice(0, TODAY),
  received: Array.from({ length: TODAY }, (_, i) => 24_000 * (1 + Math.floor(i / 9))),
  plan: PLAN,
};
const WEEKS = [
  { label: '5 фев', value: 2 },
  { label: '12 фев', value: 4 },
  { label: '19 фев', value: 0 },
  { label: '26 фев', value: 3 },
  { label: '4 мар', value: 1, ahead: 2, highlight: true },
];

export function ChartSamples() {
  const [day, setDay] = useState(16);
  return (
    <div className="page-columns">
      <SectionCard icon="wallet" title="Заработано и получено">
        <MonthIncomeChart data={MONTH} selected={day} onPick={setDay} ariaLabel="Доход за март" />
      </SectionCard>
      <SectionCard icon="chart" title="По дням">
        <DayBars
          values={DAILY.map((amount, i) => (i < TODAY ? amount : 0))}
          lastDay={TODAY}
          selected={day}
          onPick={setDay}
          dayLabel={(one) => `${one} марта`}
        />
      </SectionCard>
      <SectionCard icon="target" title="Тренировки по неделям">
        <BarChart bars={WEEKS} ariaLabel="Тренировки по неделям" />
      </SectionCard>
    </div>
  );
}
