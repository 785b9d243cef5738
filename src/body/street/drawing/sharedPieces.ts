import { GROUND_Y, type StreetPlanBuilder } from './streetPlan';
import {
  type Box,
  box,
  boxPath,
  each,
  grown,
  opacity,
  outline,
  type Point,
  paint,
  shade,
  svgArchPath,
  svgBox,
  svgCircle,
  svgLine,
  svgPath,
  svgPolygon,
  svgRect,
  svgStroke,
} from './svgText';

/** What frost makes of things. */
export const FROZEN = { glass: '#c9d6e2', leaves: '#c9d4c9', lamp: '#c6ccd2', room: '#5a5f66', ground: '#e3e9ee' };
export const LAMP_LIGHT = '#ffe08a';
export const IRON = '#2b2f36';

interface WindowOptions {
  readonly frame?: string;
  readonly sill?: string | null;
  readonly arch?: boolean;
  readonly shutters?: string;
  /** Drawn under the frame. */
  readonly surround?: string;
}

export function addStreetWindow({ add }: StreetPlanBuilder, area: Box, options: WindowOptions = {}): void {
  const { frame = '#f7f3ec', sill = '#efe9df', arch = false, shutters, surround = '' } = options;
  const { x, y, w, h } = area;
  const shape = arch ? svgArchPath(x, y, w, h) : boxPath(area);
  const bars = `M${x + w / 2} ${y}v${h}M${x} ${y + 0.45 * h}h${w}`;

  add('Стекло', 2, area, ({ frozen }) => svgPath(shape, frozen ? FROZEN.glass : paint('gGlass')) + glint(area));
  add('Оконная рама', 3, grown(area, 4), surround + svgStroke(shape, frame, 5) + svgStroke(bars, frame, 3));
  if (shutters) {
    const top = arch ? y + w / 4 : y;
    const height = y + h - top;
    const board = (left: number) =>
      svgRect(left, top, w / 2, height, shutters, 'rx="1"') +
      each([0.25, 0.45, 0.65, 0.85], (share) => shade(left + 3, top + share * height - 1, w / 2 - 6, 1.4, 0.3));
    add('Ставни', 3, box(x - 0.55 * w, y, 2.1 * w, h), board(x - 3 - w / 2) + board(x + w + 3));
  }
  if (sill) {
    const ledge = svgRect(x - 6, y + h + 1, w + 12, 5, sill, 'rx="1"') + shade(x - 4, y + h + 6, w + 8, 2, 0.2);
    add('Подоконник', 3, box(x - 6, y + h, w + 12, 8), ledge);
  }
}

/** The slanted reflection on a pane. */
export function glint({ x, y, w, h }: Box): string {
  const at = (across: number, down: number): Point => [x + across * w, y + down * h];
  return svgPolygon([at(0.1, 1), at(0.5, 0.04), at(0.7, 0.06), at(0.3, 1)], '#fff', opacity(0.3));
}

const CROWNS = {
  round: (x: number, s: number, colour: string) =>
    each(
      [
        [-14, 56, 16],
        [14, 56, 16],
        [0, 84, 20],
        [0, 62, 22],
      ],
      ([dx = 0, up = 0, r = 0]) => svgCircle(x + dx * s, GROUND_Y - up * s, r * s, colour),
    ) + svgCircle(x - 6 * s, GROUND_Y - 88 * s, 10 * s, '#fff', opacity(0.14)),
  fir: (x: number, s: number, colour: string) =>
    each(
      [
        [38, 30],
        [56, 24],
        [72, 17],
      ],
      ([up = 0, half = 0]) => {
        const foot = GROUND_Y - up * s;
        const tip: Point = [x, foot - 32 * s];
        return (
          svgPolygon([[x - half * s, foot], tip, [x + half * s, foot]], colour) +
          svgPolygon([[x - half * s, foot], tip, [x - 4 * s, foot]], '#fff', opacity(0.12))
        );
      },
    ),
};

export function addStreetTree(
  { add }: StreetPlanBuilder,
  x: number,
  s: number,
  colour = '#5e9e48',
  name = 'Дерево',
  crown: keyof typeof CROWNS = 'round',
): void {
  const trunk = box(x - 5 * s, GROUND_Y - 46 * s, 10 * s, 46 * s);
  add(`${name}: ствол`, 8, trunk, svgBox(trunk, '#7a5638', 'rx="2"') + shade(x + s, trunk.y, 4 * s, trunk.h));
  add(`${name}: крона`, 9, box(x - 30 * s, GROUND_Y - 104 * s, 60 * s, 66 * s), ({ frozen }) =>
    CROWNS[crown](x, s, frozen ? FROZEN.leaves : colour),
  );
}

export function addStreetLamp({ add }: StreetPlanBuilder, x: number, y: number, name = 'Фонарь'): void {
  add(
    name,
    6,
    box(x - 7, y - 2, 14, 24),
    ({ frozen }) =>
      (frozen ? '' : svgCircle(x, y + 11, 16, LAMP_LIGHT, opacity(0.22))) +
      svgPath(`M${x - 5} ${y + 4}h10l-1.5 14h-7Z`, frozen ? FROZEN.lamp : LAMP_LIGHT, outline(IRON, 1.4)) +
      svgPath(`M${x - 7} ${y + 4}l7 -6l7 6Z`, IRON) +
      svgLine(x, y + 18, x, y + 21, IRON, 2),
  );
}

export function addFlowerPot(
  { add }: StreetPlanBuilder,
  x: number,
  y: number,
  leaves = '#4f9a45',
  flowers = '#f07aa0',
  name = 'Горшок с цветами',
): void {
  const plant =
    dots(
      [
        [x - 6, y - 15],
        [x + 6, y - 15],
        [x, y - 20],
      ],
      6,
      leaves,
    ) +
    dots(
      [
        [x - 4, y - 20],
        [x + 5, y - 16],
      ],
      2.2,
      flowers,
    );
  const pot =
    svgPath(`M${x - 8} ${y - 10}h16l-2.5 11h-11Z`, '#c2673f') + svgRect(x - 9, y - 12, 18, 3.5, '#d97e52', 'rx="1"');
  add(name, 7, box(x - 12, y - 26, 24, 28), plant + pot);
}

/** A row of equal blocks, each a piece. */
export function addBlocks(
  { add }: StreetPlanBuilder,
  name: string,
  layer: number,
  first: Box,
  count: number,
  fill: string,
): void {
  for (let index = 0; index < count; index++) {
    const block = { ...first, x: first.x + index * first.w };
    add(name, layer, block, svgBox({ ...block, w: block.w + 0.3 }, fill));
  }
}

/** Two steps from the ground up to a door. */
export function addDoorSteps(
  { add }: StreetPlanBuilder,
  name: string,
  centre: number,
  width: number,
  colour: string,
): void {
  const step = (y: number, w: number) =>
    svgRect(centre - w / 2, y, w, 9, colour, 'rx="1"') + shade(centre - w / 2, y + 3, w, 6, 0.12);
  add(name, 3, box(centre - width / 2, 362, width, 18), step(362, width - 16) + step(371, width));
}

export function dots(points: readonly Point[], radius: number, colour: string): string {
  return each(points, ([x, y]) => svgCircle(x, y, radius, colour));
}

/** Five petals around a heart. */
export function blossom([x, y]: Point, radius: number, colour: string, heart = '#fff3c4'): string {
  const petals = Array.from(
    { length: 5 },
    (_, k): Point => [
      x + 0.55 * radius * Math.sin((k * 2 * Math.PI) / 5),
      y - 0.55 * radius * Math.cos((k * 2 * Math.PI) / 5),
    ],
  );
  return dots(petals, radius / 2, colour) + svgCircle(x, y, radius / 4.5, heart);
}
