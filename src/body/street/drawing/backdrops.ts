import { FROZEN } from './sharedPieces';
import { each, opacity, paint, svgEllipse, svgPath, svgPolygon, svgRect, svgStroke } from './svgText';

/** A backdrop is cut off at its plot's edges. */
type Backdrop = (frozen: boolean) => string;

export function streetGround(near: string, far: string): Backdrop {
  return (frozen) => hill(120, 386, 230, 72, near, frozen) + hill(500, 390, 220, 62, far, frozen);
}

export const mountainRangeBackdrop: Backdrop = (frozen) =>
  mountain(-40, 90, 200, 150, frozen ? '#c9d2db' : '#8fa7bf') +
  mountain(260, 470, 680, 120, frozen ? '#c3ccd6' : '#7f98b3') +
  hill(300, 388, 300, 44, '#9cc686', frozen) +
  each([-20, 30, 560, 610], (x) =>
    svgPolygon(
      [
        [x - 16, 380],
        [x, 320],
        [x + 16, 380],
      ],
      frozen ? FROZEN.leaves : '#3f6b55',
    ),
  );

export const seaBackdrop: Backdrop = (frozen) =>
  svgRect(-200, 318, 1000, 62, frozen ? '#b9c6d3' : paint('gSea')) +
  each(
    [
      [66, 330],
      [96, 339],
      [506, 328],
      [520, 341],
    ],
    ([x, y]) => svgStroke(`M${x} ${y}q6 -3 12.5 0t12.5 0t12.5 0t12.5 0`, '#fff', 1.5, opacity(0.7)),
  ) +
  hill(80, 384, 200, 40, '#c9d99a', frozen) +
  hill(560, 386, 160, 34, '#bcd18a', frozen);

export const streetMountains: Backdrop = (frozen) =>
  mountain(160, 330, 500, 120, frozen ? '#c9cdd8' : '#a3a9cc') +
  hill(120, 386, 230, 60, '#b9d69a', frozen) +
  hill(520, 388, 200, 56, '#aacd8a', frozen);

export function hill(cx: number, cy: number, rx: number, ry: number, colour: string, frozen: boolean): string {
  return svgEllipse(cx, cy, rx, ry, frozen ? FROZEN.ground : colour);
}

/** With a cap of snow over its upper quarter and one slope in the shade. */
function mountain(left: number, peak: number, right: number, top: number, colour: string): string {
  const snowLine = top + (380 - top) / 4;
  const from = peak + (left - peak) / 4;
  const to = peak + (right - peak) / 4;
  const tooth = (to - from) / 6;
  return (
    svgPolygon(
      [
        [left, 380],
        [peak, top],
        [right, 380],
      ],
      colour,
    ) +
    svgPath(`M${to} ${snowLine}L${peak} ${top}L${from} ${snowLine}${`l${tooth} -11l${tooth} 11`.repeat(3)}Z`, '#fff') +
    svgPolygon(
      [
        [peak, top],
        [right, 380],
        [peak + (right - peak) / 4, 380],
      ],
      '#31425c',
      opacity(0.1),
    )
  );
}
