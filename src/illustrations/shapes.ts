/*
 * Builds the reusable floor, implements and supports of the drawings. Each function turns a few
 * numbers into point text, which `strokes` or `support` parses, so computed coordinates must also
 * come out as unsigned whole numbers. Implements take a `ghost` flag that only changes their
 * layer.
 */
import { both, CENTER_X, circle, type Drawing, type Layer, strokes, support } from './strokes';

interface Ghostly {
  /** Faint: the same implement at the other end of its path. */
  readonly ghost?: boolean;
}

const layerOf = (ghost = false): Layer => (ghost ? 'illu-ghost' : 'illu-equipment');

export function IlluGround(y: number, x1 = 30, x2 = 226): Drawing {
  return strokes('illu-ground', `${x1},${y} ${x2},${y}`);
}

/** A barbell from the front. */
export function IlluBarbell(y: number, { half = 76, ghost }: Ghostly & { half?: number } = {}): Drawing {
  const end = CENTER_X - half;
  // `both` mirrors each plate to the other end. At y 94 with the default half, the bar runs from
  // 52 to 204 and the plates stand at x 62 (y 78 to 110) and 72 (y 84 to 104).
  const plates = (x: number, reach: number) => both(`${x},${y - reach} ${x},${y + reach}`);
  return strokes(
    layerOf(ghost),
    `${end},${y} ${CENTER_X + half},${y} / ${plates(end + 10, 16)} / ${plates(end + 20, 10)}`,
  );
}

export function IlluDumbbell(
  cx: number,
  cy: number,
  { axis = 'vertical', ghost }: Ghostly & { axis?: 'vertical' | 'horizontal' } = {},
): Drawing {
  // Works in the dumbbell's own axes, so one set of offsets serves both directions; swapping x and
  // y turns it.
  const at = (along: number, across: number) =>
    axis === 'vertical' ? `${cx + across},${cy + along}` : `${cx + along},${cy + across}`;
  return strokes(layerOf(ghost), `${at(-8, 0)} ${at(8, 0)} / ${at(-8, -8)} ${at(-8, 8)} / ${at(8, -8)} ${at(8, 8)}`);
}

export const HORIZONTAL = { axis: 'horizontal' } as const;

/** A barbell from the side. */
export function IlluPlate(
  cx: number,
  cy: number,
  { r = 22, stub = 32, ghost }: Ghostly & { r?: number; stub?: number } = {},
): Drawing {
  const layer = layerOf(ghost);
  return [...strokes(layer, `${cx - stub},${cy} ${cx + stub},${cy}`), ...circle(layer, cx, cy, r)];
}

export const SMALL_PLATE = { r: 15, stub: 24 } as const;

export function IlluKettlebell(cx: number, cy: number, { ghost }: Ghostly = {}): Drawing {
  const layer = layerOf(ghost);
  // The handle's feet lie about 13.5 from the ball's centre, just inside its radius of 14, so the
  // two join without a gap.
  const handle = `${cx - 9},${cy - 6} ${cx - 7},${cy - 18} ${cx + 7},${cy - 18} ${cx + 9},${cy - 6}`;
  return [...circle(layer, cx, cy + 4, 14), ...strokes(layer, handle)];
}

type CableStack = Record<'pulleyX' | 'postX' | 'topY' | 'groundY' | 'stackTop' | 'stackBottom', number>;

export function IlluCableStack({ pulleyX, postX, topY, groundY, stackTop, stackBottom }: CableStack): Drawing {
  return [
    ...support(`${pulleyX},${topY} ${postX},${topY} ${postX},${groundY - 2}`),
    ...weightStack(postX, stackTop, stackBottom),
  ];
}

export function weightStack(x: number, top: number, bottom: number): Drawing {
  // The first corner is repeated because paths are never closed for the caller.
  return support(`${x - 14},${top} ${x + 14},${top} ${x + 14},${bottom} ${x - 14},${bottom} ${x - 14},${top}`);
}

export function IlluBench(y: number, x1: number, x2: number, groundY: number): Drawing {
  // Legs stand 20 in from each end, so a bench must be longer than 40 to keep them apart.
  const leg = (x: number) => `${x},${y} ${x},${groundY - 2}`;
  return support(`${x1},${y} ${x2},${y} / ${leg(x1 + 20)} / ${leg(x2 - 20)}`);
}
