/**
 * Turns outline texts into polygons, fills them into grids of numbers, and makes heights and soft
 * transitions from those grids. Points come from readPoint and traceOutline, and fillPolygon
 * writes a region's number into the grid it is given. Inflate and blur leave their input alone and
 * return new grids.
 */
export interface Point {
  readonly x: number;
  readonly y: number;
}

/** Values on a grid, row by row. Outside of it everything is 0. */
export class Grid {
  readonly values: Float32Array;
  readonly width: number;
  readonly height: number;

  constructor(width: number, height: number) {
    this.width = width;
    this.height = height;
    this.values = new Float32Array(width * height);
  }

  at(x: number, y: number): number {
    return x < 0 || y < 0 || x >= this.width || y >= this.height ? 0 : (this.values[y * this.width + x] ?? 0);
  }

  set(x: number, y: number, value: number): void {
    this.values[y * this.width + x] = value;
  }

  map(change: (value: number, x: number, y: number) => number): Grid {
    const changed = new Grid(this.width, this.height);
    for (let y = 0; y < this.height; y++) {
      for (let x = 0; x < this.width; x++) changed.set(x, y, change(this.at(x, y), x, y));
    }
    return changed;
  }
}

export function readPoint(text: string): Point {
  const [x = Number.NaN, y = Number.NaN] = text.replace('!', '').split(',').map(Number);
  if (Number.isNaN(x + y)) throw new Error(`"${text}" is not a point.`);
  return { x, y };
}

const STEPS_PER_CURVE = 12;

/** A closed Catmull-Rom curve through the points, as a polygon. */
export function traceOutline(outline: string): Point[] {
  const texts = outline.trim().split(/\s+/);
  // Wraps round at both ends: index -1 is the last point, and the index after the last is the
  // first.
  const textAt = (index: number) => texts.at(index % texts.length) ?? '';
  const isCorner = (index: number) => textAt(index).endsWith('!');
  return texts.flatMap((_, index) => {
    const from = readPoint(textAt(index));
    const to = readPoint(textAt(index + 1));
    const before = isCorner(index) ? from : readPoint(textAt(index - 1));
    const after = isCorner(index + 1) ? to : readPoint(textAt(index + 2));
    // Leaves out the end point, which the next stretch brings as its start.
    return Array.from({ length: STEPS_PER_CURVE }, (_, step) => ({
      x: spline(before.x, from.x, to.x, after.x, step / STEPS_PER_CURVE),
      y: spline(before.y, from.y, to.y, after.y, step / STEPS_PER_CURVE),
    }));
  });
}

function spline(a: number, b: number, c: number, d: number, t: number): number {
  return b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

/** A cell belongs to the polygon wholly or not at all, by its centre. */
export function fillPolygon(grid: Grid, polygon: readonly Point[], value: number): void {
  for (let y = 0; y < grid.height; y++) {
    const line = y + 0.5;
    const crossings = polygon
      .flatMap((to, index) => {
        const from = polygon.at(index - 1) ?? to;
        // Counting only one end of an edge as above the line keeps the crossings even when a point
        // lies on it. Level edges drop out, so nothing is divided by 0.
        return from.y > line === to.y > line ? [] : from.x + ((line - from.y) / (to.y - from.y)) * (to.x - from.x);
      })
      .sort((a, b) => a - b);
    for (let pair = 0; pair < crossings.length; pair += 2) {
      // Crossings at 2.4 and 5.6 round to 2 and 6 and fill cells 2 to 5, whose centres lie between
      // them.
      const end = Math.min(grid.width, Math.round(crossings[pair + 1] ?? 0));
      for (let x = Math.max(0, Math.round(crossings[pair] ?? 0)); x < end; x++) grid.set(x, y, value);
    }
  }
}

const RELAXATION_ROUNDS = 500;
const OVER_RELAXATION = 1.96;

/**
 * Blows every region up like a balloon that is held at its edge, and gives the heights: the root of the solution of
 * Poisson's equation, which over a disc is a half sphere. Region 0 stays flat.
 */
export function inflate(regions: Grid): Grid {
  const { width, values: region } = regions;
  const pressure = new Grid(width, regions.height);
  const { values } = pressure;
  const inside = Int32Array.from(region.keys()).filter((at) => region[at] !== 0);
  // A neighbour in another region counts as 0, which holds each region down at its edge.
  const within = (at: number, own: number | undefined) => (region[at] === own ? (values[at] ?? 0) : 0);
  for (let round = 0; round < RELAXATION_ROUNDS; round++) {
    for (const at of inside) {
      const own = region[at];
      const around = within(at - 1, own) + within(at + 1, own) + within(at - width, own) + within(at + width, own);
      const value = values[at] ?? 0;
      // Works in place, so later cells already use the new values of this round. The factor must
      // stay below 2 or the values would not settle. A lone cell settles at 0 / 4 + 1 = 1.
      values[at] = value + OVER_RELAXATION * (around / 4 + 1 - value);
    }
  }
  return pressure.map((value) => Math.sqrt(Math.max(0, value)));
}

/**
 * Weights fall off evenly from the middle, first along the rows, then along the columns. Cells
 * beyond the grid count as 0.
 */
export function blur(grid: Grid, radius: number): Grid {
  const along = (source: Grid, dx: number, dy: number) =>
    source.map((_, x, y) => {
      let sum = 0;
      for (let step = -radius; step <= radius; step++) {
        sum += source.at(x + step * dx, y + step * dy) * (radius + 1 - Math.abs(step));
      }
      // The sum of the weights: for radius 2 they are 1, 2, 3, 2, 1, which makes 9.
      return sum / (radius + 1) ** 2;
    });
  return along(along(grid, 1, 0), 0, 1);
}
