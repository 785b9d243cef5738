import type { ViewBox } from '@/body/street/drawing/streetPlan';
import {
  each,
  grown,
  opacity,
  outline,
  svgBox,
  svgCircle,
  svgGroup,
  svgLabel,
  times,
} from '@/body/street/drawing/svgText';
import { crackLine, onPlot, outlined } from '@/body/street/renderStreet';
import { streetPiece } from '@/body/street/streetPlots';
import { clamp } from '@/core/arithmetic';
import { CLOSEST_VIEW_WIDTH } from './streetCamera';

const DUST = [
  { dx: 14, dy: -6, r: 3 },
  { dx: 24, dy: -2, r: 2.4 },
  { dx: 8, dy: -11, r: 2 },
];

/** A piece in the air: whole and unfrozen. A reward has a golden edge. */
export function drawStreetPiece(index: number, highlight: boolean): string {
  const { plot, draw, box } = streetPiece(index);
  const edge = highlight ? svgBox(grown(box, 2), 'none', `rx="3" ${outline('#ffd34d', 3)}`) : '';
  return onPlot(plot, outlined(draw({ frozen: false }))) + edge;
}

/** It falls ever faster while `fall` goes from 0 to 1, then is squashed once while `settle` does. */
export function streetPieceDropTransform(index: number, view: ViewBox, fall: number, settle: number): string {
  const { box, wallPiece } = streetPiece(index);
  const middle = box.x + box.w / 2;
  const foot = box.y + box.h;
  const squash = Math.sin(Math.PI * clamp(settle, 0, 1));
  return [
    `translate(0 ${-0.62 * view[3] * (1 - fall ** 2)})`,
    `rotate(${(wallPiece ? 10 : 5) * (1 - fall)} ${middle} ${box.y + box.h / 2})`,
    `translate(${middle} ${foot}) scale(${1 + 0.07 * squash} ${1 - 0.16 * squash}) translate(${-middle} ${-foot})`,
  ].join(' ');
}

/** Dust at both feet of a piece that has landed, and a rising «+1». */
export function streetPieceLandingPuff(index: number, view: ViewBox, progress: number): string {
  if (progress <= 0 || progress >= 1) return '';
  const { x, y, w, h } = streetPiece(index).box;
  const k = view[2] / CLOSEST_VIEW_WIDTH;
  const dust = each([-1, 1], (side) =>
    each(DUST, ({ dx, dy, r }) =>
      svgCircle(
        x + w / 2 + side * (w / 2 + dx * k * progress),
        y + h + dy * k * progress,
        r * k * (1 + progress),
        '#efe4d4',
      ),
    ),
  );
  const count = svgLabel('+1', x + w / 2, y - (6 + 20 * progress) * k, 12 * k, '#a24f30', 800);
  // The white edge lifts the figure off a brick wall.
  const readable = `${opacity(1 - progress ** 2)} ${outline('#fff', 2 * k)} paint-order="stroke" stroke-linejoin="round"`;
  return svgGroup(opacity(1 - progress), dust) + svgGroup(readable, count);
}

export function repairSparkles(index: number, progress: number): string {
  if (progress <= 0 || progress >= 1) return '';
  const { x, y, w, h } = streetPiece(index).box;
  return times(4, (j) =>
    svgCircle(x + w * 0.2 * (j + 1), y + h / 2 - 6 * Math.sin(3 * progress + j), 2.5 * (1 - progress), '#fff'),
  );
}

export function streetPieceCrack(index: number): string {
  return crackLine(streetPiece(index).box);
}
