import type { NormBand, PointNorm } from '@/model/body/norms';
import { type ChartFloor, type ChartGoal, type ChartInput, normsOfPoints } from './chartInput';

interface ValueRange {
  readonly lo: number;
  readonly hi: number;
}

const ROUND_STEPS = [0.5, 1, 2, 2.5, 5, 10, 20, 25, 50, 100, 200, 250, 500, 1000, 2000, 2500, 5000, 10000];
const MOST_STEPS = 4;

/** The values from the bottom of the plot to its top. */
export function chartValueRange(input: ChartInput): ValueRange {
  const { norm, goal, floor } = input;
  const primary = input.points.map(({ value }) => value);
  const values = [...primary, ...(input.second ?? []).map(({ value }) => value)];
  if (values.length === 0) return { lo: 0, hi: 1 };
  if (input.roundGrid && primary.length > 0) {
    return niceChartRange(goal ? [...primary, goal.value] : primary, input.metric.digits);
  }
  const pointNorms = normsOfPoints(input);
  return paddedValueRange([
    ...(pointNorms ? pointNorms.flatMap(roomForPointNorm) : values),
    ...(norm && !pointNorms ? roomForNorm(norm, values) : []),
    ...(goal ? roomForGoal(goal, values) : []),
    ...(floor ? roomForFloor(floor, values) : []),
  ]);
}

function paddedValueRange(values: readonly number[]): ValueRange {
  const lo = Math.min(...values);
  const hi = Math.max(...values);
  const pad = (hi - lo) * 0.15 || 1;
  return { lo: lo - pad, hi: hi + pad };
}

/** The tightest range of two or four round steps, so that the middle line of the grid is round too. */
function niceChartRange(values: readonly number[], digits: number): ValueRange {
  const pad = Math.min(...values) === Math.max(...values) ? 1 : 0;
  const least = Math.min(...values) - pad;
  const most = Math.max(...values) + pad;
  let best: ValueRange | null = null;
  for (const step of ROUND_STEPS) {
    // A line at 3,5 would be labelled 4.
    if (digits === 0 && !Number.isInteger(step)) continue;
    const first = Math.floor(least / step);
    const needed = Math.max(1, Math.ceil(most / step) - first);
    const steps = needed + (needed % 2);
    if (steps <= MOST_STEPS && (!best || steps * step < best.hi - best.lo)) {
      best = { lo: first * step, hi: (first + steps) * step };
    }
  }
  return best ?? { lo: least, hi: most };
}

/** Both edges, and a strip beyond each that no value fills. A lower edge that is no concern is left out. */
function roomForNorm({ lo, hi, belowTone }: NormBand, values: readonly number[]): number[] {
  const lowerCounts = belowTone !== 'good';
  const strip = 0.1 * (Math.max(hi, ...values) - Math.min(lowerCounts ? lo : hi, ...values));
  const upper = Math.max(...values) <= hi ? hi + strip : hi;
  const lower = Math.min(...values) >= lo ? lo - strip : lo;
  return lowerCounts ? [lower, lo, hi, upper] : [hi, upper];
}

function roomForPointNorm({ norm: { lo, hi }, value }: PointNorm): number[] {
  const strip = 0.1 * Math.max(hi - lo, Math.abs(value - lo), Math.abs(value - hi));
  return [value, lo - strip, hi + strip];
}

/** Beyond the goal, a fifth of the way still to go. */
function roomForGoal({ value: goal, direction }: ChartGoal, values: readonly number[]): number[] {
  const farthest = direction === 'down' ? Math.max(goal, ...values) : Math.min(goal, ...values);
  return [goal, goal + 0.2 * (goal - farthest)];
}

function roomForFloor({ value: floor }: ChartFloor, values: readonly number[]): number[] {
  return Math.min(...values) >= floor ? [floor, floor - 0.1 * (Math.max(...values) - floor)] : [floor];
}
