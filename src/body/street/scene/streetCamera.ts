import { PLOT_WIDTH, type ViewBox } from '@/body/street/drawing/streetPlan';
import { type Point, pointsBounds } from '@/body/street/drawing/svgText';
import { STREET_PIECES, streetPlotOfPiece, streetPlotView } from '@/body/street/streetPlots';
import { clamp } from '@/core/arithmetic';

const HEIGHT_TO_WIDTH = 440 / 600;

/** The narrowest view; effects are sized for it and grow with the view. */
export const CLOSEST_VIEW_WIDTH = 170;

/** A close look at a run of pieces. */
export function streetPiecesView(first: number, last = first): ViewBox {
  const corners = STREET_PIECES.slice(first, last + 1).flatMap(({ box: { x, y, w, h } }): Point[] => [
    [x, y],
    [x + w, y + h],
  ]);
  const { x, y, w, h } = pointsBounds(corners);
  const wanted = Math.max(w * (last > first ? 1.8 : 2.6), (h * 2.6) / HEIGHT_TO_WIDTH);
  const width = clamp(wanted, CLOSEST_VIEW_WIDTH, PLOT_WIDTH);
  const height = width * HEIGHT_TO_WIDTH;
  return [x + w / 2 - width / 2, y + h / 2 - 0.42 * height, width, height];
}

/** The house to which the last of so many pieces belongs. */
export function streetViewForPiece(count: number): ViewBox {
  return streetPlotView(streetPlotOfPiece(count - 1));
}

/** All plots up to this one. */
export function streetOverviewBox(lastPlot: number): ViewBox {
  const width = (lastPlot + 1) * PLOT_WIDTH + 60;
  const height = width * HEIGHT_TO_WIDTH;
  return [-30, 452 - height, width, height];
}

export function lerpViewBox(a: ViewBox, b: ViewBox, t: number): ViewBox {
  const mix = (index: 0 | 1 | 2 | 3) => a[index] + (b[index] - a[index]) * t;
  return [mix(0), mix(1), mix(2), mix(3)];
}

export function easeInOutCubic(t: number): number {
  return t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2;
}
