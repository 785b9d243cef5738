/*
 * Chooses where text goes on the chart: month names along the axis, and names for the goal line,
 * the floor and the norm bands. Widths are estimated from the character count, so places follow
 * from the chart model without measuring rendered text. placeChartLabels builds one test for free
 * space from the drawn lines and dots, then places goal, floor and zones in that order. Accepted
 * boxes join a shared list, so an earlier label takes room from the later ones. Heights grow
 * downwards, so a smaller y is higher.
 */
import { formatDateRu } from '@/core/dates/dateTexts';
import { type NormTone, normZoneLabel } from '@/model/body/norms';
import type { ChartBox } from '@/ui/charts/chartFrame';
import type { ChartPoint as Spot } from '@/ui/charts/chartMath';
import type { AxisEntry, MetricChartModel } from './chartModel';
import type { ChartBand } from './normBands';
import { roundToTenth, sampleCurve } from './smoothCurve';

type Anchor = 'start' | 'middle' | 'end';

export interface ChartLabel {
  readonly text: string;
  readonly x: number;
  /** The baseline. */
  readonly y: number;
  readonly anchor: Anchor;
}

export interface PlacedLabels {
  readonly goal: ChartLabel | null;
  readonly floor: ChartLabel | null;
  readonly zones: readonly (ChartLabel & { readonly zone: ChartBand['zone']; readonly tone: NormTone })[];
}

/**
 * An estimate used for every letter alike: a month of three letters counts as 21.6 wide.
 */
const CHARACTER_WIDTH = 7.2;
const SMALLEST_LABELLED_BAND = 18;
/**
 * Room kept around a label, by what it could touch; tick is the gap between two month names.
 */
const CLEARANCE = { point: 8.5, curve: 3.5, label: 3, tick: 10 };
const START_FIRST = ['start', 'end'] as const;
const END_FIRST = ['end', 'start'] as const;

/**
 * The anchor says which part of the text sits at x: five characters are 36 wide, so with 'end' at
 * 300 they cover 264 to 300. The box reaches from 9 above the baseline to 3 below it.
 */
export function chartLabelBox({ text, x, y, anchor }: ChartLabel): ChartBox {
  const width = text.length * CHARACTER_WIDTH;
  return { x: x - width * { start: 0, middle: 0.5, end: 1 }[anchor], y: y - 9, width, height: 12 };
}

/** A name under the first entry of each month, as long as it has room. */
export function monthTickLabels(entries: readonly AxisEntry[], y: number): (ChartLabel & { readonly index: number })[] {
  const months = entries.map(({ analysis }) => formatDateRu(analysis.measuredOn, 'month'));
  // An entry gives a tick only when its month text differs from that of the entry before, so the
  // entries must be in date order.
  const ticks = entries.flatMap(({ x }, index) => {
    const text = months[index] ?? '';
    // The outermost entries turn their text inwards, so that it does not stick out past the ends
    // of the axis.
    const anchor: Anchor = index === 0 ? 'start' : index === entries.length - 1 ? 'end' : 'middle';
    return text === months[index - 1] ? [] : { text, x, y, anchor, index };
  });
  const last = ticks.at(-1);
  const kept: typeof ticks = [];
  for (const tick of ticks) {
    const before = kept.at(-1);
    // The last tick is reserved: a tick in the middle must clear both the kept one before it and
    // the last, so the middle gives way when it is crowded. The first tick has no neighbours yet
    // and is kept; if the last one collides with it, the last is dropped.
    const neighbours = before ? [before, ...(last && tick !== last ? [last] : [])] : [];
    if (!neighbours.some((other) => overlap(chartLabelBox(tick), chartLabelBox(other), CLEARANCE.tick)))
      kept.push(tick);
  }
  return kept;
}

/** Each label takes the first free place among those that it prefers; one that fits nowhere is left out. */
export function placeChartLabels(model: MetricChartModel): PlacedLabels {
  const { plot, goalLine, floor, norm } = model;
  if (!goalLine && !floor && model.bands.length === 0) return { goal: null, floor: null, zones: [] };
  const isFree = freeSpace(model);
  const taken: ChartBox[] = [];

  function place(
    text: string,
    heights: readonly number[],
    anchorsAt: (y: number) => readonly Anchor[],
    accepts: (box: ChartBox) => boolean = () => true,
  ): ChartLabel | null {
    // Both sides of a preferred height are tried before the next height. A box is added to the
    // taken ones only on success, so a failed label blocks nothing.
    for (const y of heights) {
      for (const anchor of anchorsAt(y)) {
        const label = { text, x: anchor === 'start' ? plot.left + 7 : plot.right - 10, y: roundToTenth(y), anchor };
        const box = chartLabelBox(label);
        if (!accepts(box) || !isFree(box) || taken.some((other) => overlap(box, other, CLEARANCE.label))) continue;
        taken.push(box);
        return label;
      }
    }
    return null;
  }

  // Offsets of the baseline from the line: -7 puts the text above it, 15 below. The first choice
  // is the side opposite the target, so a 'down' goal tries above first.
  const goalOffsets = goalLine?.direction === 'down' ? [-7, 15] : [15, -7];
  const goal =
    goalLine &&
    place(
      goalLine.text,
      goalOffsets.map((offset) => goalLine.y + offset),
      () => START_FIRST,
    );
  // Under 18 units between the floor line and the bottom of the plot the label is not tried at
  // all.
  const floorHasRoom = floor && plot.bottom - floor.y >= SMALLEST_LABELLED_BAND;
  const floorLabel = floorHasRoom ? place(floor.label, [plot.bottom - 8, floor.y + 15], () => END_FIRST) : null;

  const distanceTo = (point: Spot | undefined, y: number) => Math.abs((point?.y ?? 0) - y);
  // Prefers the side where the line is farther from this height. At y 100, with the first point at
  // 90 and the last at 200, the distances are 10 and 100, so the right side comes first. Without
  // points both are equal and the left side wins.
  const awayFromLine = (y: number) =>
    distanceTo(model.points[0], y) < distanceTo(model.points.at(-1), y) ? END_FIRST : START_FIRST;
  const zones = (['normal', 'above', 'below'] as const).flatMap((zone) => {
    const band = model.bands.find((candidate) => candidate.zone === zone);
    // For a winding band y2 - y1 is its whole extent, not its thickness, so this only rules out
    // hopeless bands; liesIn then tests the real outline under the text.
    if (!norm || !band || band.y2 - band.y1 < SMALLEST_LABELLED_BAND) return [];
    const text = zone === 'normal' && model.normPerPoint ? 'норма по весу замера' : normZoneLabel(norm, zone);
    const label = place(text, heightsIn(band, model.normPerPoint), awayFromLine, (box) => liesIn(band, box));
    return label ? { ...label, zone, tone: band.tone } : [];
  });
  return { goal, floor: floorLabel, zones };
}

/** A band that winds may have room only somewhere in its middle. */
function heightsIn({ zone, y1, y2 }: ChartBand, winds: boolean): number[] {
  const top = y1 + 15;
  const bottom = y2 - 8;
  const heights = zone === 'above' ? [top, bottom] : [bottom, top];
  // Extra heights come after the two preferred ones: a band from 20 to 80 gives 35 and 72, then
  // 35, 41 and so on up to 71.
  if (winds) for (let y = top; y <= bottom; y += 6) heights.push(y);
  return heights;
}

function freeSpace(model: MetricChartModel): (box: ChartBox) => boolean {
  const { plot, points, second, edges, normPerPoint } = model;
  const dots = [...points, ...second.points];
  // Sampled once here and reused by the returned test, which runs for many candidate boxes.
  const curves = [...sampleCurve(points), ...sampleCurve(second.points)];
  const levels = [model.goalLine, model.floor].flatMap((line) => line?.y ?? []);
  const edgeClearance = normPerPoint ? CLEARANCE.curve : 0;
  return (box) => {
    const bottom = box.y + box.height;
    // True when the line's span of heights meets the box grown by the clearance; merely touching
    // does not count.
    const crosses = (heights: readonly number[], clearance: number) =>
      Math.max(...heights) > box.y - clearance && Math.min(...heights) < bottom + clearance;
    return (
      box.x >= plot.left &&
      box.x + box.width <= plot.right &&
      box.y >= plot.top &&
      bottom <= plot.bottom &&
      !levels.some((y) => crosses([y], 0)) &&
      !edges.some((edge) => crosses(heightsAcross(edge.points, box), edgeClearance)) &&
      !dots.some((dot) => isNear(dot, box, CLEARANCE.point)) &&
      !curves.some((spot) => isNear(spot, box, CLEARANCE.curve))
    );
  };
}

function liesIn({ upper, lower }: ChartBand, box: ChartBox): boolean {
  // The lowest part of the upper line must stay above the text, and the highest part of the lower
  // line below it.
  return (
    Math.max(...heightsAcross(upper, box)) <= box.y && Math.min(...heightsAcross(lower, box)) >= box.y + box.height
  );
}

/** The heights of a broken line at both ends of the box and at each bend between them. */
function heightsAcross(line: readonly Spot[], { x, width }: ChartBox): number[] {
  const bends = line.filter((spot) => spot.x >= x && spot.x <= x + width).map(({ y }) => y);
  // A straight piece has its extremes at its ends, so these heights bound the line across the
  // whole box.
  return [heightAt(line, x), ...bends, heightAt(line, x + width)];
}

function heightAt(line: readonly Spot[], x: number): number {
  const before = line.findLast((spot) => spot.x <= x);
  const after = line.find((spot) => spot.x > x);
  // Beyond either end the line continues level at its outermost spot; an empty line gives 0.
  if (!before || !after) return (before ?? after)?.y ?? 0;
  // Between (10, 100) and (20, 50), x 14 gives 100 - 50 * 4 / 10 = 80. The divisor is positive,
  // since one spot is at or before x and the other after it.
  return before.y + ((after.y - before.y) * (x - before.x)) / (after.x - before.x);
}

function isNear({ x, y }: Spot, box: ChartBox, distance: number): boolean {
  // Zero while x is within the box, otherwise the distance to the nearer side: a box from 50 to 70
  // and a dot at 75 give 5.
  const dx = Math.max(box.x - x, 0, x - box.x - box.width);
  const dy = Math.max(box.y - y, 0, y - box.y - box.height);
  return dx * dx + dy * dy < distance * distance;
}

/**
 * Boxes collide only when they are closer than the gap on both axes; exactly the gap apart is
 * allowed.
 */
function overlap(a: ChartBox, b: ChartBox, gap: number): boolean {
  return (
    a.x < b.x + b.width + gap && b.x < a.x + a.width + gap && a.y < b.y + b.height + gap && b.y < a.y + a.height + gap
  );
}
