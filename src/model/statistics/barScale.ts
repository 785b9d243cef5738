export interface StatsBar {
  readonly label: string;
  readonly value: number;
  /** Booked or expected, drawn on top of the value. */
  readonly ahead?: number | undefined;
  /** Last year's value, drawn behind the bar. */
  readonly ghost?: number | undefined;
  readonly selected: boolean;
  /** A future period, a leave, or one before the coach's history: no bar, and nothing to pick. */
  readonly empty: boolean;
  /** Stands at the foot of an empty bar. */
  readonly note?: string | undefined;
}

interface BarScale {
  readonly top: number;
  readonly bottom: number;
  /** The values that get a line, from the top down. */
  readonly grid: readonly number[];
}

const NICE_STEPS = [1, 1.2, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10];

export function barScale(bars: readonly StatsBar[], average: number | null, allowNegative: boolean): BarScale {
  const highest = Math.max(
    0,
    average ?? 0,
    ...bars.flatMap(({ value, ahead = 0, ghost = 0 }) => [value + ahead, ghost]),
  );
  const lowest = allowNegative ? Math.min(0, ...bars.map(({ value, empty }) => (empty ? 0 : value))) : 0;
  const top = lowest < 0 && highest === 0 ? 0 : niceCeiling(Math.max(1, highest));
  if (lowest === 0) return { top, bottom: 0, grid: allowNegative && top === 1 ? [1, 0] : [top, top / 2, 0] };
  const bottom = -niceCeiling(-lowest);
  return { top, bottom, grid: top > 0 ? [top, 0, bottom] : [0, bottom / 2, bottom] };
}

/** Beside the bars that rise above the line: its words begin at bar `from`, over the value `above`. */
export function averageLabelPlace(
  bars: readonly StatsBar[],
  average: number,
  widthInBars: number,
): { readonly from: number; readonly above: number } {
  const places = bars.slice(0, Math.max(1, bars.length - widthInBars + 1)).map((_, from) => {
    const covered = bars.slice(from, from + widthInBars);
    const heights = covered.map(({ value, ahead = 0, ghost = 0 }) => Math.max(value + ahead, ghost));
    return { from, above: Math.max(average, ...heights), isFree: !covered.some(({ selected }) => selected) };
  });
  // Over the selected bar stands its own text, with a line down to the bar.
  const free = places.some(({ isFree }) => isFree) ? places.filter(({ isFree }) => isFree) : places;
  return free.reduce(
    (best, place) => (place.above < best.above ? place : best),
    free[0] ?? { from: 0, above: average },
  );
}

/** The nearest round number that is not smaller. */
export function niceCeiling(value: number): number {
  if (value <= 0) return 1;
  const magnitude = 10 ** Math.floor(Math.log10(value));
  return NICE_STEPS.map((step) => step * magnitude).find((nice) => nice >= value) ?? 10 * magnitude;
}
