/*
 * Builds the areas and border lines of a norm, either from one norm for the whole chart or from
 * one per point. Both ways reduce the norm to a high and a low line running from left to right
 * across the plot, and drawNorm makes the bands above, between and below them. Only the flat way
 * then drops bands without height and edges on the plot's border.
 */
import { type NormBand, type NormTone, type NormZone, normZoneTone, type PointNorm } from '@/model/body/norms';
import type { ChartPlot } from '@/ui/charts/chartFrame';
import { type ChartPoint as Spot, svgPathOf } from '@/ui/charts/chartMath';

/** A zone of the norm between two lines that cross the whole plot; they are level when one norm serves all points. */
export interface ChartBand {
  readonly zone: NormZone;
  readonly tone: NormTone;
  /**
   * The highest and the lowest height of the band, which for a winding band is more than its
   * thickness at one place.
   */
  readonly y1: number;
  readonly y2: number;
  readonly upper: readonly Spot[];
  readonly lower: readonly Spot[];
  readonly path: string;
}

interface NormEdge {
  readonly side: 'above' | 'below';
  readonly tone: NormTone;
  readonly points: readonly Spot[];
}

export interface NormDrawing {
  readonly bands: readonly ChartBand[];
  readonly edges: readonly NormEdge[];
}

/** The height of a value, kept inside the plot. */
type HeightOf = (value: number) => number;

export function flatNormBands(norm: NormBand, yOf: HeightOf, plot: ChartPlot): NormDrawing {
  const { bands, edges } = drawNorm(norm, level(yOf(norm.edgeHi), plot), level(yOf(norm.edgeLo), plot), plot);
  // An edge outside the value range is held at the border of the plot. Its outer band then has no
  // height and its line would run along the border, so both are dropped.
  return {
    bands: bands.filter(({ y1, y2 }) => y2 - y1 > 0.5),
    edges: edges.filter(({ points }) => points.every(({ y }) => y > plot.top && y < plot.bottom)),
  };
}

export function pointNormBands(
  norms: readonly PointNorm[],
  spots: readonly Spot[],
  yOf: HeightOf,
  plot: ChartPlot,
): NormDrawing {
  const [first] = norms;
  const last = norms.at(-1);
  if (!first || !last) return { bands: [], edges: [] };
  // The first and last norms are carried on level to the sides of the plot, because the outer
  // points may lie inside it. spots must match norms index by index.
  const edge = (key: 'edgeLo' | 'edgeHi') => [
    { x: plot.left, y: yOf(first.norm[key]) },
    ...norms.map(({ norm }, index) => ({ x: spots[index]?.x ?? plot.left, y: yOf(norm[key]) })),
    { x: plot.right, y: yOf(last.norm[key]) },
  ];
  // The tones come from the first norm and hold for the full width of each band.
  return drawNorm(first.norm, edge('edgeHi'), edge('edgeLo'), plot);
}

function drawNorm(norm: NormBand, high: readonly Spot[], low: readonly Spot[], plot: ChartPlot): NormDrawing {
  // The outline runs along the upper line and back along the reversed lower one; without the
  // reversal it would cross itself.
  const band = (zone: NormZone, upper: readonly Spot[], lower: readonly Spot[]): ChartBand => ({
    zone,
    tone: normZoneTone(norm, zone),
    y1: Math.min(...upper.map(({ y }) => y)),
    y2: Math.max(...lower.map(({ y }) => y)),
    upper,
    lower,
    path: `${svgPathOf([...upper, ...lower.toReversed()])} Z`,
  });
  return {
    bands: [
      band('above', level(plot.top, plot), high),
      band('normal', high, low),
      band('below', low, level(plot.bottom, plot)),
    ],
    edges: [
      { side: 'above', tone: norm.aboveTone, points: high },
      { side: 'below', tone: norm.belowTone, points: low },
    ],
  };
}

function level(y: number, { left, right }: ChartPlot): Spot[] {
  return [
    { x: left, y },
    { x: right, y },
  ];
}
