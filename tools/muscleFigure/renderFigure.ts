/** Turns the outlines into a lit relief and into its labels. Both are read off one grid, so they can't drift apart. */
import { clamp } from '@/core/arithmetic';
import {
  FIGURE_HEIGHT,
  FIGURE_WIDTH,
  type FigureView,
  LABEL_STEP,
  MUSCLE_LABEL_ORDER,
} from '@/exercises/muscles/muscleLabelMap';
import { SHAPES, type Shape, SILHOUETTE } from './outlines';
import { encodePng } from './png';
import { blur, fillPolygon, Grid, inflate, readPoint, traceOutline } from './raster';

/** Cells of the working grid along the side of a pixel. */
const FINE = 2;
const MIDDLE = (FIGURE_WIDTH / 2) * FINE;
const LIGHT = { x: -0.3, y: -0.55, z: 0.78 };
/** The eye misses the shades between these, and the file is half the size without them. */
const GREY_STEP = 4;

export function renderBodyPicture(view: FigureView): Buffer {
  const { body, regions } = layOut(view);
  const shaded = shade(body, regions, SHAPES[view]);
  const samples = eachPixel((x, y) => {
    const covered = sumOfCells(body, x, y);
    const grey = covered && (255 * sumOfCells(shaded, x, y)) / covered;
    return [Math.round(grey / GREY_STEP) * GREY_STEP, Math.round((255 * covered) / FINE ** 2)];
  });
  return encodePng('greyAlpha', FIGURE_WIDTH, samples);
}

/** A pixel takes the label of one cell: a blend of two labels would name a third muscle. */
export function renderLabelPicture(view: FigureView): Buffer {
  const { regions } = layOut(view);
  const samples = eachPixel((x, y) => {
    const muscle = SHAPES[view][regions.at(x * FINE, y * FINE) - 1]?.muscle;
    return [muscle ? LABEL_STEP * (MUSCLE_LABEL_ORDER.indexOf(muscle) + 1) : 0, 0, 0];
  });
  return encodePng('rgb', FIGURE_WIDTH, samples);
}

/** `body` is 1 inside the silhouette; `regions` has the number of the topmost shape, from 1. */
function layOut(view: FigureView): { body: Grid; regions: Grid } {
  const body = new Grid(FIGURE_WIDTH * FINE, FIGURE_HEIGHT * FINE);
  const shapes = new Grid(body.width, body.height);
  fillMirrored(body, SILHOUETTE, 1);
  for (const [index, { outline }] of SHAPES[view].entries()) fillMirrored(shapes, outline, index + 1);
  return { body, regions: shapes.map((region, x, y) => region * body.at(x, y)) };
}

function fillMirrored(grid: Grid, outline: string, value: number): void {
  for (const side of [-1, 1]) {
    const polygon = traceOutline(outline).map(({ x, y }) => ({ x: MIDDLE + side * x * FINE, y: y * FINE }));
    fillPolygon(grid, polygon, value);
  }
}

function shade(body: Grid, regions: Grid, shapes: readonly Shape[]): Grid {
  const shapeAt = (x: number, y: number) => shapes[regions.at(x, y) - 1];
  const trunk = inflate(body);
  const bulges = inflate(regions).map((height, x, y) => height * (shapeAt(x, y)?.bulge ?? 1));
  const relief = blur(
    bulges.map((height, x, y) => 0.42 * height + 0.5 * trunk.at(x, y)),
    3,
  );
  const surroundings = blur(bulges, 12);
  const seams = blur(
    regions.map((region, x, y) => Number(region !== regions.at(x + 1, y) || region !== regions.at(x, y + 1))),
    2,
  );

  return body.map((inside, x, y) => {
    if (!inside) return 0;
    const slopeX = (relief.at(x + 1, y) - relief.at(x - 1, y)) / 2;
    const slopeY = (relief.at(x, y + 1) - relief.at(x, y - 1)) / 2;
    const lit = Math.max(0, (LIGHT.z - slopeX * LIGHT.x - slopeY * LIGHT.y) / Math.hypot(slopeX, slopeY, 1));
    const hollow = clamp((surroundings.at(x, y) - bulges.at(x, y)) / 14, 0, 1);
    const tone = 0.27 + 0.46 * lit + 0.09 * lit ** 12 + 0.022 * fibreAt(shapeAt(x, y), x, y);
    return tone * (1 - 0.3 * hollow) * (1 - 0.5 * seams.at(x, y));
  });
}

/** From -1 to 1: stripes that fan out from the point towards which the shape's fibres run. */
function fibreAt(shape: Shape | undefined, x: number, y: number): number {
  if (!shape?.fibres) return 0;
  const end = readPoint(shape.fibres);
  const start = readPoint(shape.outline.slice(0, shape.outline.indexOf(' ')));
  const angle = Math.atan2(y / FINE - end.y, Math.abs(x - MIDDLE) / FINE - end.x);
  const across = angle * Math.hypot(start.x - end.x, start.y - end.y);
  return 0.6 * Math.sin(across * 0.9) + 0.4 * Math.sin(across * 0.53 + 1);
}

function sumOfCells(grid: Grid, x: number, y: number): number {
  let sum = 0;
  for (let dy = 0; dy < FINE; dy++) for (let dx = 0; dx < FINE; dx++) sum += grid.at(x * FINE + dx, y * FINE + dy);
  return sum;
}

function eachPixel(samplesOf: (x: number, y: number) => number[]): Uint8Array {
  const samples: number[] = [];
  for (let y = 0; y < FIGURE_HEIGHT; y++) for (let x = 0; x < FIGURE_WIDTH; x++) samples.push(...samplesOf(x, y));
  return Uint8Array.from(samples);
}
