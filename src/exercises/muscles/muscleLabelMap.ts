/*
 * Turns a body picture and its label picture into a muscle number for each pixel, with a box and
 * an anchor for each muscle found, and then answers which muscle lies at a point and which part of
 * the figure to show for it. Building scans the labels once to collect extents, and then searches
 * each extent for an anchor. Labels count from 1 and leave 0 for the background, so a label less 1
 * is the index into the muscle order.
 */
import { clamp } from '@/core/arithmetic';
import { MUSCLES, type MuscleId } from '@/model/exercises/tables/muscleTable';

export type FigureView = 'front' | 'back';

export const FIGURE_WIDTH = 382;
export const FIGURE_HEIGHT = 1010;

/** A pixel of a label picture has this much red, times the number of its muscle. */
export const LABEL_STEP = 16;

/** The muscles by their number, from 1. */
export const MUSCLE_LABEL_ORDER: readonly MuscleId[] = MUSCLES.map(({ id }) => id);

export interface Pixels {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue and alpha of each pixel, row by row. */
  readonly data: ArrayLike<number>;
}

export interface Box {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

/** The anchor lies well inside the muscle; its centroid would often fall between the left and the right one. */
interface MuscleBox extends Box {
  readonly cx: number;
  readonly cy: number;
}

interface Labels {
  readonly width: number;
  readonly height: number;
  /** The number of each pixel's muscle, or 0. */
  readonly labels: Uint8Array;
}

export interface MuscleLabelMap extends Labels {
  readonly pixels: ArrayLike<number>;
  readonly boxes: ReadonlyMap<MuscleId, MuscleBox>;
}

/**
 * Grows during the scan. The edges are inclusive, and the sums divided by the count give the
 * centroid.
 */
interface Extent {
  left: number;
  top: number;
  right: number;
  bottom: number;
  sumX: number;
  sumY: number;
  count: number;
}

/**
 * Both pictures must have the same size: the labels are indexed by the body's width and height,
 * and the label picture's own are not looked at.
 */
export function buildMuscleLabelMap({ width, height, data }: Pixels, labelPicture: Pixels): MuscleLabelMap {
  const labels = new Uint8Array(width * height);
  const extents: (Extent | undefined)[] = [];
  for (let at = 0; at < labels.length; at++) {
    // Rounding absorbs small colour shifts: any red from 24 to 39 reads as label 2.
    const label = Math.round((labelPicture.data[at * 4] ?? 0) / LABEL_STEP);
    if (label === 0) continue;
    labels[at] = label;
    const x = at % width;
    const y = (at - x) / width;
    // The scan goes row by row from the top, so the first pixel met fixes the top edge, and the
    // latest one is always the bottom.
    extents[label] ??= { left: x, top: y, right: x, bottom: y, sumX: 0, sumY: 0, count: 0 };
    const extent = extents[label];
    extent.left = Math.min(extent.left, x);
    extent.right = Math.max(extent.right, x);
    extent.bottom = y;
    extent.sumX += x;
    extent.sumY += y;
    extent.count++;
  }

  const boxes = new Map<MuscleId, MuscleBox>();
  for (const [index, muscle] of MUSCLE_LABEL_ORDER.entries()) {
    const extent = extents[index + 1];
    // A muscle that is not drawn in this view gets no box, and its crop is then the whole figure.
    if (!extent) continue;
    const { left, top, right, bottom } = extent;
    const anchor = findAnchor({ width, height, labels }, index + 1, extent);
    boxes.set(muscle, { x: left, y: top, w: right - left + 1, h: bottom - top + 1, ...anchor });
  }
  return { width, height, pixels: data, labels, boxes };
}

export function muscleAt(map: Labels, x: number, y: number): MuscleId | undefined {
  return MUSCLE_LABEL_ORDER[labelAt(map, x, y) - 1];
}

/** A square around the muscle; of a muscle drawn on both sides of the body, around the left one. */
export function muscleFigureCrop(map: MuscleLabelMap, focus: MuscleId | null | undefined): Box {
  const box = focus && map.boxes.get(focus);
  if (!box) return { x: 0, y: 0, w: map.width, h: map.height };
  // A box wider than 45% of the picture is taken for a pair, and its left half is framed. In a
  // picture 100 wide, a box of 80 counts as 40, and the square gets a side of 1.25 * 40 = 50.
  const width = box.w > 0.45 * map.width ? Math.round(box.w / 2) : box.w;
  const side = Math.round(Math.min(map.width, map.height, 1.25 * Math.max(width, box.h)));
  return {
    x: clamp(Math.round(box.x + width / 2 - side / 2), 0, map.width - side),
    y: clamp(Math.round(box.y + box.h / 2 - side / 2), 0, map.height - side),
    w: side,
    h: side,
  };
}

/**
 * Tries every third pixel of the extent and takes the one with the most of its own label around
 * it; the distance to the centroid only breaks ties. A hit counts itself and so beats the initial
 * 0. If no sample hits the label, the rounded centroid remains.
 */
function findAnchor(map: Labels, label: number, extent: Extent): { cx: number; cy: number } {
  const centreX = extent.sumX / extent.count;
  const centreY = extent.sumY / extent.count;
  let best = { cx: Math.round(centreX), cy: Math.round(centreY), around: 0, distance: Infinity };
  for (let y = extent.top; y <= extent.bottom; y += 3) {
    for (let x = extent.left; x <= extent.right; x += 3) {
      if (labelAt(map, x, y) !== label) continue;
      const around = countAround(map, label, x, y);
      const distance = (x - centreX) ** 2 + (y - centreY) ** 2;
      if (around > best.around || (around === best.around && distance < best.distance)) {
        best = { cx: x, cy: y, around, distance };
      }
    }
  }
  return { cx: best.cx, cy: best.cy };
}

/**
 * Samples a grid of 7 by 7 points, 2 pixels apart, so the highest score is 49. Points beyond the
 * picture count as background.
 */
function countAround(map: Labels, label: number, x: number, y: number): number {
  let count = 0;
  for (let dy = -6; dy <= 6; dy += 2) {
    for (let dx = -6; dx <= 6; dx += 2) if (labelAt(map, x + dx, y + dy) === label) count++;
  }
  return count;
}

function labelAt({ width, height, labels }: Labels, x: number, y: number): number {
  return x < 0 || y < 0 || x >= width || y >= height ? 0 : (labels[y * width + x] ?? 0);
}
