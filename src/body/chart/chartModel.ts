/*
 * Turns the chart's input into plain data ready to draw: positions, path strings, grid labels,
 * norm bands, and the goal and floor lines. Two scales are settled first, dates to x and values to
 * y, and points, bands and lines all go through them, so they line up. Norms of single points take
 * precedence over one norm for all. The labels are placed afterwards, from the finished model.
 */
import { clamp } from '@/core/arithmetic';
import { compareText } from '@/core/text/compareText';
import { formatBodyMetricValue } from '@/model/body/metric';
import { type NormBand, type NormTone, type NormZone, normZone, normZoneTone } from '@/model/body/norms';
import { formatBodyGoalValue } from '@/model/goals/bodyGoalProgress';
import { type ChartPlot, METRIC_CHART_PLOT, timeAxisPositions } from '@/ui/charts/chartFrame';
import type { ChartPoint as Spot } from '@/ui/charts/chartMath';
import { type ChartGoal, type ChartInput, type ChartPoint, normsOfPoints } from './chartInput';
import { flatNormBands, type NormDrawing, pointNormBands } from './normBands';
import { roundToTenth, smoothChartPath } from './smoothCurve';
import { chartValueRange } from './valueRange';

interface PlacedPoint extends Spot {
  readonly id: string;
  /**
   * Null, like the tone, when no norm applies to the point.
   */
  readonly zone: NormZone | null;
  readonly tone: NormTone | null;
}

/** What can be selected on the axis. */
export interface AxisEntry extends ChartPoint {
  readonly x: number;
}

interface GoalLine {
  readonly y: number;
  readonly text: string;
  readonly direction: ChartGoal['direction'];
  /** The target side of the line. */
  readonly region: { readonly y1: number; readonly y2: number } | null;
}

export interface MetricChartModel extends NormDrawing {
  readonly plot: ChartPlot;
  readonly entries: readonly AxisEntry[];
  readonly points: readonly PlacedPoint[];
  readonly linePath: string;
  readonly areaPath: string;
  readonly second: { readonly points: readonly (Spot & { readonly id: string })[]; readonly path: string };
  readonly grid: readonly { readonly y: number; readonly label: string }[];
  /** The norm that the bands are named after. */
  readonly norm: NormBand | null;
  readonly normPerPoint: boolean;
  readonly goalLine: GoalLine | null;
  readonly floor: { readonly y: number; readonly label: string } | null;
}

const PLOT_WITHOUT_TIP: ChartPlot = { ...METRIC_CHART_PLOT, top: 20 };

export function metricChartModel(input: ChartInput): MetricChartModel {
  const { metric, timeline, goal, floor } = input;
  // Only an explicit false moves the top of the plot; leaving showTip out keeps the room for the
  // tip.
  const plot = input.showTip === false ? PLOT_WITHOUT_TIP : METRIC_CHART_PLOT;
  const xOf = timeScale(input, plot);
  const { lo, hi } = chartValueRange(input);
  // Larger values get smaller heights: in a plot from 20 to 120 with a range of 20 to 30, the
  // value 25 lands at 70. Values outside the range are held at the border. chartValueRange widens
  // a range of equal values, so the divisor is not zero.
  const yOf = (value: number) =>
    roundToTenth(clamp(plot.bottom - ((value - lo) / (hi - lo)) * (plot.bottom - plot.top), plot.top, plot.bottom));

  const pointNorms = normsOfPoints(input);
  const points = input.points.map((point, index): PlacedPoint => {
    const { id } = point.analysis;
    // norms and points run in the same order, so the index pairs them. A norm's own zone and value
    // win over those worked out from the point.
    const own = pointNorms?.[index];
    const norm = own?.norm ?? input.norm;
    const zone = own?.zone ?? (norm ? normZone(norm, point.value) : null);
    const tone = norm && zone ? normZoneTone(norm, zone) : null;
    return { id, x: xOf(point), y: yOf(own?.value ?? point.value), zone, tone };
  });
  const second = (input.second ?? []).map((point) => ({ id: point.analysis.id, x: xOf(point), y: yOf(point.value) }));
  const hasPoints = points.length > 0;

  // Without points nothing is drawn for a norm: normsOfPoints returns null for an empty series,
  // and the flat bands ask for hasPoints.
  let drawnNorm: NormDrawing = { bands: [], edges: [] };
  if (pointNorms) drawnNorm = pointNormBands(pointNorms, points, yOf, plot);
  else if (input.norm && hasPoints) drawnNorm = flatNormBands(input.norm, yOf, plot);

  const linePath = pathOfRuns(points, timeline);
  // The area closes the line by dropping to the bottom and running back to the first x. With a
  // timeline the line may have several runs, and that outline would not follow the gaps.
  const hasArea = linePath && !timeline && !floor && drawnNorm.bands.length === 0;
  return {
    ...drawnNorm,
    plot,
    entries: (timeline ?? input.points).map((entry) => ({ ...entry, x: xOf(entry) })),
    points,
    linePath,
    areaPath: hasArea ? `${linePath} V${plot.bottom} H${points[0]?.x} Z` : '',
    second: { points: second, path: pathOfRuns(second, timeline) },
    grid: [hi, (hi + lo) / 2, lo].map((value) => ({
      y: yOf(value),
      label: input.roundGrid && Number.isInteger(value) ? String(value) : formatBodyMetricValue(metric, value),
    })),
    norm: input.norm ?? pointNorms?.[0]?.norm ?? null,
    normPerPoint: pointNorms !== null,
    goalLine: goal && hasPoints ? goalLineAt(yOf(goal.value), goal, input, plot) : null,
    floor: floor && hasPoints ? { y: yOf(floor.value), label: floor.label } : null,
  };
}

function timeScale({ points, second, timeline }: ChartInput, plot: ChartPlot): (point: ChartPoint) => number {
  // Keyed by id, so a record with a value in both series gets one place on the axis.
  const records = new Map((timeline ?? [...points, ...(second ?? [])]).map(({ analysis }) => [analysis.id, analysis]));
  // Two series joined end to end are not in date order, so the records are sorted before they get
  // positions.
  const axis = [...records.values()].sort((a, b) => compareText(a.measuredOn, b.measuredOn));
  const positions = timeAxisPositions(
    axis.map(({ measuredOn }) => measuredOn),
    plot,
  );
  const places = new Map(axis.map(({ id }, index) => [id, positions[index]]));
  // A record that is not on the axis falls back to the left edge.
  return ({ analysis }) => roundToTenth(places.get(analysis.id) ?? plot.left);
}

/** On a timeline only neighbours are joined: a record without a value leaves a gap. */
function pathOfRuns(spots: readonly (Spot & { readonly id: string })[], timeline: ChartInput['timeline']): string {
  if (!timeline) return smoothChartPath(spots);
  const places = new Map(timeline.map(({ analysis }, index) => [analysis.id, index]));
  const runs: Spot[][] = [];
  let lastPlace: number | undefined;
  for (const spot of spots) {
    const place = places.get(spot.id);
    // With the third of five records missing, the places are 0, 1, 3, 4; 3 does not follow 1, so a
    // new run starts there. Spots must come in the order of the timeline.
    if (lastPlace === undefined || place !== lastPlace + 1) runs.push([]);
    runs.at(-1)?.push(spot);
    lastPlace = place;
  }
  // A run of one spot has an empty path and is filtered out; its point still stands in the model
  // without a line.
  return runs.map(smoothChartPath).filter(Boolean).join(' ');
}

function goalLineAt(y: number, goal: ChartGoal, { metric, norm }: ChartInput, plot: ChartPlot): GoalLine {
  const { direction } = goal;
  // Heights grow downwards, so a 'down' target fills the space from the line to the bottom of the
  // plot.
  const side = direction === 'down' ? { y1: y, y2: plot.bottom } : { y1: plot.top, y2: y };
  return {
    y,
    direction,
    text: `цель ${formatBodyGoalValue(metric, goal.value)}`,
    region: norm || goal.zone === false ? null : side,
  };
}
