import { daysBetween } from '@/core/dates/localDate';

/** A chart's drawing and the plot inside it. Above the plot stands the tooltip, right of it the values, below it the ticks. */
export interface ChartPlot {
  readonly width: number;
  readonly height: number;
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
}

export interface ChartBox {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export const METRIC_CHART_PLOT: ChartPlot = { width: 342, height: 196, left: 10, right: 300, top: 44, bottom: 166 };

/** Centred on x and pushed inside the plot. */
export function chartTooltipBox(text: string, x: number, { left, right } = METRIC_CHART_PLOT): ChartBox {
  const width = Math.round(6.6 * text.length + 20);
  return { x: Math.max(left, Math.min(x - width / 2, right - width)), y: 4, width, height: 24 };
}

/** Sorted dates in proportion to the time between them; dates that are all one day are spread evenly. */
export function timeAxisPositions(dates: readonly string[], { left, right } = METRIC_CHART_PLOT): number[] {
  const [first] = dates;
  if (!first) return [];
  if (dates.length === 1) return [(left + right) / 2];
  const span = daysBetween(first, dates.at(-1) ?? first);
  return dates.map((date, index) => {
    const share = span === 0 ? index / (dates.length - 1) : daysBetween(first, date) / span;
    return left + share * (right - left);
  });
}
