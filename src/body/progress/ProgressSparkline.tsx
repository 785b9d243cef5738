/*
 * Draws a row of numbers as a small line with a dot on the last spot. Long rows are first thinned
 * by averaging neighbours, then scaled to their own lowest and highest value, so the line shows
 * shape and not size.
 */
import { sumOf } from '@/core/arithmetic';
import { svgPathOf } from '@/ui/charts/chartMath';
import './ProgressSparkline.css';

interface ProgressSparklineProps {
  readonly values: readonly number[];
  /** Draws lower values higher, where less is better. */
  readonly invert?: boolean | undefined;
}

/** One for every two pixels: more would melt into a band. */
const MOST_SPOTS = 30;

export function ProgressSparkline({ values: all, invert = false }: ProgressSparklineProps) {
  if (all.length < 2) return <span className="xp-spark xp-spark--empty" />;
  // With 70 values, each group takes 3, which makes 24 spots. Thinning never leaves fewer than
  // two, so the division by length - 1 below can't be by zero.
  const values = meansOfNeighbours(all, Math.ceil(all.length / MOST_SPOTS));
  const min = Math.min(...values);
  // Equal values give a range of 0; the 1 avoids dividing by it.
  const range = Math.max(...values) - min || 1;
  const spots = values.map((value, index) => {
    const share = (value - min) / range;
    // SVG's y grows downwards, hence 1 - share: 40, 50, 60 land at 23, 13 and 3, or at 3, 13 and
    // 23 when inverted.
    return { x: 2 + (index / (values.length - 1)) * 60, y: 3 + (invert ? share : 1 - share) * 20 };
  });
  const last = spots.at(-1);
  return (
    <svg className="xp-spark" viewBox="0 0 64 26" aria-hidden="true">
      <path d={svgPathOf(spots)} />
      <circle cx={last?.x} cy={last?.y} r={2.6} />
    </svg>
  );
}

function meansOfNeighbours(values: readonly number[], count: number): number[] {
  return Array.from({ length: Math.ceil(values.length / count) }, (_, index) => {
    const neighbours = values.slice(index * count, (index + 1) * count);
    // The last group may be short, so the sum is divided by its real length and not by count.
    return sumOf(neighbours, (value) => value) / neighbours.length;
  });
}
