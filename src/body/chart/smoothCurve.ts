/*
 * Draws a smooth line through spots as cubic Bézier pieces, either as an SVG path or as samples
 * along it. Both forms use the same control points, so a test against the samples matches the
 * drawn curve up to rounding. Spots are expected in order of x.
 */
import { roundTo } from '@/core/arithmetic';
import type { ChartPoint as Spot } from '@/ui/charts/chartMath';

interface CurveSegment {
  readonly from: Spot;
  readonly controls: readonly [Spot, Spot];
  readonly to: Spot;
}

export function roundToTenth(value: number): number {
  return roundTo(value, 1);
}

/** Empty for fewer than two spots. */
export function smoothChartPath(spots: readonly Spot[]): string {
  const write = ({ x, y }: Spot) => `${roundToTenth(x)} ${roundToTenth(y)}`;
  return monotoneCurveControls(spots)
    .map(
      ({ from, controls, to }, index) =>
        `${index === 0 ? `M${write(from)} ` : ''}C${[...controls, to].map(write).join(' ')}`,
    )
    .join(' ');
}

/** Steffen's interpolation: the curve never overshoots, so it shows no value that was not measured. */
function monotoneCurveControls(spots: readonly Spot[]): CurveSegment[] {
  const gaps = spots.flatMap((from, index) => {
    const to = spots[index + 1];
    if (!to) return [];
    const dx = to.x - from.x;
    // Two spots at the same x would divide by zero; their slope counts as 0 instead.
    return { from, to, dx, slope: dx > 0 ? (to.y - from.y) / dx : 0 };
  });
  return gaps.map((gap, index) => {
    const { from, to, dx, slope } = gap;
    const before = gaps[index - 1];
    const after = gaps[index + 1];
    const leaving = before ? tangentBetween(before, gap) : slope;
    const arriving = after ? tangentBetween(gap, after) : slope;
    // A Bézier curve leaves its end towards the nearest control point, so stepping a third of the
    // width along the tangent gives the curve exactly that slope there.
    const third = dx / 3;
    return {
      from,
      to,
      controls: [
        { x: from.x + third, y: from.y + leaving * third },
        { x: to.x - third, y: to.y - arriving * third },
      ],
    };
  });
}

function tangentBetween(a: { dx: number; slope: number }, b: typeof a): number {
  // A peak, a dip or a level piece gets a flat tangent, which prevents overshoot. It also keeps 0
  // / 0 out of the next line, since gaps without width have slope 0.
  if (a.slope * b.slope <= 0) return 0;
  // Each slope is weighted by the other gap's width, so the shorter gap counts more.
  const mean = (a.slope * b.dx + b.slope * a.dx) / (a.dx + b.dx);
  // At most twice the gentler slope: for equal widths, slopes 1 and 3 give 2, and slopes 1 and 9
  // also give 2 although their mean is 5.
  return 2 * Math.sign(a.slope) * Math.min(Math.abs(a.slope), Math.abs(b.slope), Math.abs(mean) / 2);
}

/** Spots along the curve, about three units apart. */
export function sampleCurve(spots: readonly Spot[]): Spot[] {
  return monotoneCurveControls(spots).flatMap(({ from, controls: [first, second], to }) => {
    // Counted from the straight distance: 30 units make 10 steps and 11 spots. Both ends are
    // included, so a spot shared by two pieces appears twice.
    const steps = Math.max(4, Math.ceil(Math.hypot(to.x - from.x, to.y - from.y) / 3));
    return Array.from({ length: steps + 1 }, (_, step) => {
      const t = step / steps;
      const u = 1 - t;
      const along = (axis: 'x' | 'y') =>
        u ** 3 * from[axis] + 3 * u * u * t * first[axis] + 3 * u * t * t * second[axis] + t ** 3 * to[axis];
      return { x: along('x'), y: along('y') };
    });
  });
}
