import {
  type Box,
  box,
  boxPath,
  each,
  grown,
  type Point,
  pointsBounds,
  shade,
  svgBox,
  svgPath,
  svgPolygon,
} from './svgText';

// A plot is 600 wide, with the ground at y 380. A house is a plan: pieces in the order in which they are set up.

export const PLOT_WIDTH = 600;
export const GROUND_Y = 380;

type DrawPiece = (options: { readonly frozen: boolean }) => string;

export interface StreetPiece {
  /** The client reads it when the piece cracks. */
  readonly name: string;
  /** Lower layers are drawn first. */
  readonly layer: number;
  readonly box: Box;
  readonly draw: DrawPiece;
  readonly wallPiece?: true;
  /** The id of the clip path that it stands in. */
  readonly clip?: string;
  /** Where smoke rises from. */
  readonly chimney?: Point;
}

interface StreetWall {
  readonly openings: readonly Box[];
  /** From the bottom up: the last piece of each row, and how high the wall is then. */
  readonly rows: readonly { readonly lastPiece: number; readonly top: number }[];
}

export type ViewBox = readonly [x: number, y: number, width: number, height: number];

export interface StreetHouse {
  readonly id: string;
  readonly title: string;
  readonly backdrop: (frozen: boolean) => string;
  readonly view: ViewBox;
  readonly plan: readonly StreetPiece[];
  readonly walls: readonly StreetWall[];
  readonly clips: readonly string[];
}

export interface Opening extends Box {
  /** Adds the window or the door, once the wall has risen to its top. */
  readonly parts: () => void;
}

interface Surface {
  readonly rows: number;
  /** No piece is wider. */
  readonly maxW: number;
  readonly fill: string;
  readonly name: string;
  readonly layer?: number;
}

interface WallPlan extends Surface {
  readonly x0: number;
  readonly x1: number;
  readonly y0: number;
  readonly y1: number;
  readonly openings?: readonly Opening[];
}

interface RoofPlan extends Surface {
  readonly pts: readonly Point[];
  readonly id: string;
}

/** Neighbouring pieces overlap by this much, so that no seam shows. */
const OVERLAP = 0.3;
const NARROWEST_SECTION = 3;

export function createStreetPlan() {
  const plan: StreetPiece[] = [];
  const walls: StreetWall[] = [];
  const clips: string[] = [];

  /** A drawing that frost does not change may be given as its text. */
  function add(
    name: string,
    layer: number,
    area: Box,
    drawing: DrawPiece | string,
    extra: Pick<StreetPiece, 'wallPiece' | 'clip' | 'chimney'> = {},
  ): number {
    const draw = typeof drawing === 'string' ? () => drawing : drawing;
    return plan.push({ name, layer, box: area, draw, ...extra }) - 1;
  }

  function clip(id: string, points: readonly Point[]): void {
    clips.push(`<clipPath id="${id}">${svgPolygon(points, '#000')}</clipPath>`);
  }

  function wall({ x0, x1, y0, y1, rows, maxW, fill, name, openings = [], layer = 1 }: WallPlan): void {
    const waiting = new Set(openings);
    const ends = rowsFromBottom(box(x0, y0, x1 - x0, y1 - y0), rows).map((row) => {
      const cutting = openings.filter(({ y, h }) => y < row.y + row.h - 0.5 && y + h > row.y + 0.5);
      const sections = segmentsBetween(row, cutting).flatMap((segment) => equalParts(segment, maxW));
      sections.forEach((section, index) => {
        const gap = box(section.x + section.w, row.y, (sections[index + 1]?.x ?? x1) - section.x - section.w, row.h);
        add(name, layer, section, svgBox(grown(section, OVERLAP), fill) + infill(gap, cutting, fill), {
          wallPiece: true,
        });
      });
      const lastPiece = plan.length - 1;
      for (const opening of waiting) {
        if (opening.y < row.y - 0.5) continue;
        waiting.delete(opening);
        opening.parts();
      }
      return { lastPiece, top: row.y };
    });
    walls.push({ openings, rows: ends });
  }

  function roof({ pts, rows, maxW, fill, name, id, layer = 5 }: RoofPlan): void {
    clip(id, pts);
    for (const row of rowsFromBottom(pointsBounds(pts), rows)) {
      const xs = [row.y + 0.01, row.y + row.h - 0.01].flatMap((y) => crossings(pts, y));
      const left = Math.min(...xs);
      for (const tile of equalParts(box(left, row.y, Math.max(...xs) - left, row.h), maxW)) {
        const drawing = svgBox(grown(tile, OVERLAP), fill) + shade(tile.x, tile.y + tile.h - 2, tile.w, 2, 0.12);
        add(name, layer, tile, drawing, { clip: id });
      }
    }
  }

  return { plan, walls, clips, add, clip, wall, roof };
}

export type StreetPlanBuilder = ReturnType<typeof createStreetPlan>;

export function finishHouse(
  { plan, walls, clips }: StreetPlanBuilder,
  house: Pick<StreetHouse, 'id' | 'title' | 'backdrop' | 'view'>,
): StreetHouse {
  return { ...house, plan, walls, clips };
}

function rowsFromBottom({ x, y, w, h }: Box, count: number): Box[] {
  return Array.from({ length: count }, (_, index) => box(x, y + h - ((index + 1) * h) / count, w, h / count));
}

function equalParts({ x, y, w, h }: Box, widest: number): Box[] {
  const count = Math.max(1, Math.ceil(w / widest - 0.01));
  return Array.from({ length: count }, (_, index) => box(x + (index * w) / count, y, w / count, h));
}

function segmentsBetween(row: Box, openings: readonly Box[]): Box[] {
  const segments: Box[] = [];
  let left = row.x;
  for (const { x, w } of [...openings.toSorted((a, b) => a.x - b.x), box(row.x + row.w, 0, 0, 0)]) {
    if (x - left > NARROWEST_SECTION) segments.push(box(left, row.y, x - left, row.h));
    left = Math.max(left, x + w);
  }
  return segments;
}

/**
 * An opening cuts through the whole height of a row: the wall over and under it comes with the section at its left.
 * It does not reach beyond the opening, or its edge would stand there as a thin post until the next section is built.
 */
function infill(gap: Box, openings: readonly Box[], fill: string): string {
  if (gap.w < 1) return '';
  const area = box(gap.x, gap.y - OVERLAP, gap.w, gap.h + 2 * OVERLAP);
  const holes = openings.filter(({ x, w }) => x < gap.x + gap.w && x + w > gap.x);
  const cutOut = each(holes, ({ x, y, w, h }) => {
    const top = Math.max(y, area.y);
    return boxPath(box(x, top, w, Math.min(y + h, area.y + area.h) - top));
  });
  return svgPath(boxPath(area) + cutOut, fill, 'fill-rule="evenodd"');
}

/** Where a level line meets the edges of a polygon. */
function crossings(polygon: readonly Point[], y: number): number[] {
  return polygon.flatMap(([ax, ay], index) => {
    const [bx, by] = polygon[(index + 1) % polygon.length] ?? [ax, ay];
    return (ay - y) * (by - y) < 0 ? ax + ((y - ay) / (by - ay)) * (bx - ax) : [];
  });
}
