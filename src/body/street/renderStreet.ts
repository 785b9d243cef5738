/*
 * Turns the number of placed pieces into SVG text for the whole street. streetParts splits that
 * number over the plots, draws each house up to its share, or a sign where nothing stands yet, and
 * returns the picture as a list from back to front. renderStreet joins the list, and streetSvg
 * wraps it as a document that svgDataUrl can turn into an image address. Houses are drawn in their
 * own coordinates and moved into place by onPlot, whereas sky, ground and frost use those of the
 * street.
 */
import { clamp } from '@/core/arithmetic';
import { hill } from './drawing/backdrops';
import { GROUND_Y, PLOT_WIDTH, type StreetHouse, type ViewBox } from './drawing/streetPlan';
import { STREET_SVG_DEFS } from './drawing/svgDefs';
import {
  type Box,
  each,
  opacity,
  outline,
  type Point,
  paint,
  svgCircle,
  svgGroup,
  svgLabel,
  svgRect,
  svgStroke,
  times,
} from './drawing/svgText';
import { STREET_PLOTS, streetPlotStart, streetPlotView } from './streetPlots';

/**
 * cracked counts pieces from the start of the street, as placed does, and not from the start of a
 * house.
 */
interface StreetLook {
  readonly frozen?: boolean;
  /** Indices of pieces. */
  readonly cracked?: readonly number[];
}

/** Sky and road reach two plots beyond each end of the street. */
const WORLD = { x: -2 * PLOT_WIDTH, y: -4000, width: (STREET_PLOTS.length + 4) * PLOT_WIDTH };
/**
 * Built once at load. Clips from all houses share this block and are found by id alone, so ids
 * must differ between houses.
 */
const DEFS = `<defs>${STREET_SVG_DEFS}${STREET_PLOTS.flatMap(({ clips }) => clips).join('')}</defs>`;

/** The whole street with its first so many pieces standing, as the content of an SVG element. */
export function renderStreet(placed: number, look: StreetLook = {}): string {
  return streetParts(placed, look).join('');
}

/** The same from back to front, always in as many parts, so that a scene can redraw one house alone. */
export function streetParts(placed: number, { frozen = false, cracked = [] }: StreetLook): string[] {
  const plots = STREET_PLOTS.map((house, plot) => {
    const start = streetPlotStart(plot);
    // A house that starts at piece 40 and has 60 pieces shows 15 of them when placed is 55. The
    // limits give 0 to plots not yet reached and the full plan to finished ones.
    const count = clamp(placed - start, 0, house.plan.length);
    // Indices belonging to other houses turn negative or run past the plan and then match no
    // piece.
    const cracks = cracked.map((index) => index - start);
    const chimneys = house.plan.slice(0, count).flatMap(({ chimney }) => (chimney && !frozen ? [chimney] : []));
    return {
      building: onPlot(plot, count === 0 ? streetSign(plot) : building(house, count, frozen, cracks)),
      smoke: onPlot(plot, each(chimneys, smoke)),
    };
  });
  // The building of plot n is at index 4 + n. Frost gives an empty string rather than being left
  // out, which keeps the length the same in both looks. Smoke comes after all the buildings so
  // that a neighbour cannot cover it.
  return [
    DEFS,
    sky(frozen),
    each(STREET_PLOTS, ({ backdrop }, plot) => onPlot(plot, svgGroup('clip-path="url(#plotClip)"', backdrop(frozen)))),
    ground(frozen),
    ...plots.map((plot) => plot.building),
    each(plots, (plot) => plot.smoke),
    frozen ? frost() : '',
  ];
}

/** A document of its own, for an image. */
export function streetSvg(
  placed: number,
  options: StreetLook & { readonly w?: number; readonly view?: ViewBox } = {},
): string {
  const { w = 230, view = streetPlotView(0) } = options;
  // The namespace is required for SVG loaded as an image. Only the width is set; the height
  // follows from the proportions of the view.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${view.join(' ')}" width="${w}" style="border-radius:10px;overflow:hidden">${renderStreet(placed, options)}</svg>`;
}

export function svgDataUrl(svg: string): string {
  // Encoding is needed because the colours contain #, which would otherwise end the data and begin
  // a fragment.
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}

export function onPlot(plot: number, content: string): string {
  return svgGroup(`transform="translate(${plot * PLOT_WIDTH} 0)"`, content);
}

/**
 * The filter works on the group as a whole, so it sees the silhouette of the joined pieces and not
 * each one.
 */
export function outlined(content: string): string {
  return svgGroup('filter="url(#fOutline)"', content);
}

export function crackLine({ x, y, w, h }: Box): string {
  const bends: Point[] = [
    [x + 0.2 * w, y + 2],
    [x + 0.45 * w, y + 0.5 * h],
    [x + 0.35 * w, y + 0.65 * h],
    [x + 0.65 * w, y + h - 2],
  ];
  // Joining turns each point into "x,y", and further pairs after M count as lines. A box of 100 by
  // 50 at the origin gives M20,2 45,25 35,32.5 65,48.
  const line = `M${bends.join(' ')}`;
  // The pale edge keeps the crack in sight on a dark roof.
  return svgStroke(line, '#fff', 3.6, opacity(0.55)) + svgStroke(line, '#4a2418', 1.8, 'data-crack=""');
}

/** Stands on a plot until its first piece does. */
function streetSign(plot: number): string {
  return (
    svgRect(37, 346, 6, 34, '#7a5638') +
    svgRect(2, 318, 76, 30, '#fbeed5', `rx="4" ${outline('#7a5638', 2)}`) +
    svgLabel('УЧАСТОК', 40, 330, 10, '#7a5638') +
    svgLabel(`№${plot + 1}`, 40, 344, 13, '#a24f30')
  );
}

function building(house: StreetHouse, count: number, frozen: boolean, cracks: readonly number[]): string {
  // The index is compared before sorting, while it still matches the plan. The crack is added
  // outside the clip group, so a piece's clip does not cut it.
  const standing = house.plan.slice(0, count).map((piece, index) => {
    const drawing = piece.draw({ frozen });
    const clipped = piece.clip ? svgGroup(`clip-path="url(#${piece.clip})"`, drawing) : drawing;
    return { layer: piece.layer, drawing: clipped + (cracks.includes(index) ? crackLine(piece.box) : '') };
  });
  // Holes come first and so lie behind every piece. The sort works on the new array and leaves the
  // plan untouched; it is stable, so pieces on one layer keep their plan order.
  return outlined(
    holes(house, count) +
      each(
        standing.sort((a, b) => a.layer - b.layer),
        ({ drawing }) => drawing,
      ),
  );
}

/** An opening is a dark hole that grows with its wall, and stays behind its window or door. */
function holes({ walls }: StreetHouse, count: number): string {
  return each(walls, ({ openings, rows }) => {
    // Takes the last listed row whose final piece stands, so a half-laid row does not count. With
    // no full row the top is the ground.
    const wallTop = rows.findLast(({ lastPiece }) => lastPiece < count)?.top ?? GROUND_Y;
    return each(openings, ({ x, y, w, h }) => {
      // For an opening from y 287 to 333, a wall top at 327 gives a hole 6 high, and one at 257
      // gives the full 46. At 332 or lower there is none, which avoids slivers.
      const top = Math.max(wallTop, y);
      return wallTop < y + h - 1 ? svgRect(x, top, w, y + h - top, '#3b3330') : '';
    });
  });
}

function sky(frozen: boolean): string {
  const air = svgRect(WORLD.x, WORLD.y, WORLD.width, GROUND_Y - WORLD.y, paint(frozen ? 'gSkyCold' : 'gSky'));
  if (frozen) return air;
  const sun = svgCircle(520, 70, 40, '#ffe08a', opacity(0.22)) + svgCircle(520, 70, 26, '#ffe08a', opacity(0.95));
  // A cloud reaches 14 left of and 20 above its origin, so limits of 24 and 30 leave a margin of
  // 10, all times the scale. In a view starting at (60, 50) on an even plot, the first cloud moves
  // from (70, 70) to (84, 80).
  const clouds = each(STREET_PLOTS, ({ view: [left, top] }, plot) => {
    const lower = 14 * (plot % 2);
    // The picture of one house must not cut them at its edge.
    const inView = (x: number, y: number, scale: number) =>
      cloud(Math.max(x, left + 24 * scale), Math.max(y, top + 30 * scale), scale);
    return onPlot(plot, inView(70, 70 + lower, 1) + inView(360, 48 + lower, 0.8));
  });
  return air + sun + clouds;
}

function cloud(x: number, y: number, scale: number): string {
  // All four shapes end at y = 20, which gives the cloud a flat base.
  const puffs =
    svgCircle(0, 6, 14, '#fff') +
    svgCircle(22, 0, 20, '#fff') +
    svgCircle(45, 7, 13, '#fff') +
    svgRect(0, 8, 45, 12, '#fff');
  return svgGroup(`transform="translate(${x} ${y}) scale(${scale})"`, puffs);
}

function ground(frozen: boolean): string {
  const strip = (y: number, height: number, fill: string) => svgRect(WORLD.x, y, WORLD.width, height, fill);
  // Later strips cover earlier ones, and those from y 400 down overlap by 1 so that no line shows
  // between them. The hills run one plot past either end of the street.
  return [
    times(STREET_PLOTS.length + 2, (k) => hill((k - 1) * PLOT_WIDTH, 388, 130, 64, '#a9d487', frozen)),
    strip(GROUND_Y, 21, frozen ? '#f4f7fa' : paint('gGrass')),
    strip(400, 9, '#ddd7cc'),
    strip(408, 3, '#b9b2a5'),
    strip(410, 600, '#5b6068'),
    times(WORLD.width / 60, (k) => svgRect(WORLD.x + 60 * k, 428, 30, 3, '#e9e4d8')),
  ].join('');
}

function smoke([x, y]: Point): string {
  return (
    svgCircle(x, y, 7, '#fff', opacity(0.8)) +
    svgCircle(x + 7, y - 14, 10, '#fff', opacity(0.6)) +
    svgCircle(x + 16, y - 32, 13, '#fff', opacity(0.4))
  );
}

/** The flakes look scattered and are the same every time. */
function frost(): string {
  // Remainders stand in for random numbers: k = 1 gives (-12, 86) and k = 2 gives (141, 165). The
  // squared terms keep the flakes from lining up.
  const flakes = times(160, (k) =>
    svgCircle(((157 * k + ((31 * k * k) % 97)) % 3400) - 200, ((89 * k + ((17 * k * k) % 61)) % 420) - 20, 2.4, '#fff'),
  );
  return svgRect(WORLD.x, WORLD.y, WORLD.width, 5000, '#dfe8f0', opacity(0.25)) + flakes;
}
