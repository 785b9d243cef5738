import { type ChartPoint, chartX, chartY, svgPathOf } from './chartMath';

export const LINE_CHART_WIDTH = 326;
export const LINE_CHART_HEIGHT = 150;
export const MONTH_PLOT = { left: 6, right: 320, top: 10, bottom: 130 } as const;

/** Running totals: `earned` and `received` up to `day`, `plan` for the whole month. */
export interface MonthSeries {
  readonly day: number;
  readonly daysInMonth: number;
  readonly earned: readonly number[];
  readonly received: readonly number[];
  readonly plan: readonly number[];
}

/** The shapes of the month chart, in drawing units. */
export function monthLines({ day, daysInMonth, earned, received, plan }: MonthSeries) {
  const max = Math.max(1, ...earned, ...received, ...plan);
  const x = (ofDay: number) => chartX(ofDay, daysInMonth, MONTH_PLOT.left, MONTH_PLOT.right);
  const y = (value: number) => chartY(value, max, MONTH_PLOT.top, MONTH_PLOT.bottom);
  const on = (values: readonly number[], ofDay: number): ChartPoint => ({ x: x(ofDay), y: y(values[ofDay - 1] ?? 0) });
  const pointsOf = (values: readonly number[]) => values.map((_, i) => on(values, i + 1));
  const twoDays = (values: readonly number[], first: number) => (values[first - 1] ?? 0) + (values[first] ?? 0);

  const bands = earned.slice(1).map((_, i) => {
    const from = i + 1;
    const corners = [on(earned, from), on(earned, from + 1), on(received, from + 1), on(received, from)];
    return {
      from,
      path: `${svgPathOf(corners)} Z`,
      state: twoDays(received, from) >= twoDays(earned, from) ? 'ahead' : 'owed',
    };
  });
  return {
    x,
    on,
    bands,
    grid: [0.25, 0.5, 0.75, 1].map((share) => y(max * share)),
    earned: svgPathOf(pointsOf(earned)),
    received: svgPathOf(pointsOf(received)),
    plan: day < daysInMonth ? svgPathOf([on(earned, day), ...pointsOf(plan).slice(day)]) : null,
  };
}

/** The day under a pointer that is at this share of the chart's width; never one in the future. */
export function dayAtShare(share: number, { day, daysInMonth }: Pick<MonthSeries, 'day' | 'daysInMonth'>): number {
  const along = (share * LINE_CHART_WIDTH - MONTH_PLOT.left) / (MONTH_PLOT.right - MONTH_PLOT.left);
  return Math.max(1, Math.min(day, Math.round(along * (daysInMonth - 1) + 1)));
}
