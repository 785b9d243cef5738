/*
 * Draws the layers of a metric chart that go under its line, from a model and label positions that
 * were worked out beforehand. SVG paints in document order, so the order of the elements is the
 * order of the layers: zone bands first, then the goal region and the floor, the grid, the filled
 * area, the edges, and last the goal line with its label. Nothing is measured here; two small
 * helpers turn heights from the model into attributes that span the plot from left to right.
 * LabelText is also used by the chart itself for its month ticks.
 */
import { useId } from 'react';
import { svgPathOf } from '@/ui/charts/chartMath';
import type { ChartLabel, PlacedLabels } from './chartLabels';
import type { MetricChartModel } from './chartModel';
import './MetricChart.css';

/** The test id of a part of the chart, from its suffix. */
export type PartId = (suffix: string) => string | undefined;

interface ChartBackdropProps {
  readonly model: MetricChartModel;
  readonly labels: PlacedLabels;
  /**
   * Switches only the names of the zones. The bands stay, and the floor and goal labels are drawn
   * whenever they have been placed.
   */
  readonly zoneLabels: boolean;
  readonly partId: PartId;
}

/** All that lies behind the line: norm, floor, grid and goal. */
export function ChartBackdrop({ model, labels, zoneLabels, partId }: ChartBackdropProps) {
  const { plot, goalLine, floor } = model;
  // The area refers to its gradient by id, and ids are shared by the whole page, so two charts
  // with a fixed id would take their fill from the same gradient.
  const fillId = useId();
  // Expects the upper edge first. SVG counts y downwards, so edges 40 and 100 give y 40 and height
  // 60, while the reverse order would give a negative height, which is not drawn.
  const strip = (y1: number, y2: number) => ({ x: plot.left, width: plot.right - plot.left, y: y1, height: y2 - y1 });
  const level = (y: number) => ({ x1: plot.left, x2: plot.right, y1: y, y2: y });
  return (
    <>
      {model.bands.map(({ zone, tone, path }) => (
        <path
          key={zone}
          className={`bc-chart__band bc-chart__band--${tone}`}
          d={path}
          data-testid={partId(`band-${zone}`)}
        />
      ))}
      {goalLine?.region && (
        <rect
          className="bc-chart__goal-zone"
          {...strip(goalLine.region.y1, goalLine.region.y2)}
          data-testid={partId('goal-zone')}
        />
      )}
      {floor && (
        <rect
          className="bc-chart__band bc-chart__band--bad"
          {...strip(floor.y, plot.bottom)}
          data-testid={partId('floor')}
        />
      )}
      {model.grid.map(({ y, label }) => (
        <g key={y}>
          <line className="bc-chart__grid" {...level(y)} />
          <text className="bc-chart__ylabel" x={plot.width - 2} y={y + 3.5} textAnchor="end">
            {label}
          </text>
        </g>
      ))}
      {model.areaPath && (
        <>
          <linearGradient id={fillId} className="bc-chart__fill" x1="0" y1="0" x2="0" y2="1">
            <stop offset="0" stopOpacity="0.35" />
            <stop offset="1" stopOpacity="0" />
          </linearGradient>
          <path className="bc-chart__area" d={model.areaPath} fill={`url(#${fillId})`} />
        </>
      )}
      {model.edges.map(({ side, tone, points }) => (
        <path key={side} className={`bc-chart__edge bc-chart__edge--${tone}`} d={svgPathOf(points)} />
      ))}
      {floor && <line className="bc-chart__edge bc-chart__edge--bad" {...level(floor.y)} />}
      <LabelText
        label={labels.floor}
        className="bc-chart__band-label bc-chart__band-label--bad"
        testId={partId('floor-label')}
      />
      {zoneLabels &&
        labels.zones.map((label) => (
          <LabelText
            key={label.zone}
            label={label}
            className={`bc-chart__band-label bc-chart__band-label--${label.tone}`}
            testId={partId(`zone-label-${label.zone}`)}
          />
        ))}
      {goalLine && (
        <>
          <line className="bc-chart__goal-glow" {...level(goalLine.y)} />
          <line className="bc-chart__goal" {...level(goalLine.y)} data-testid={partId('goal')} />
        </>
      )}
      <LabelText label={labels.goal} className="bc-chart__goal-label" testId={partId('goal-label')} />
    </>
  );
}

interface LabelTextProps {
  readonly label: ChartLabel | null;
  readonly className: string;
  readonly testId?: string | undefined;
}

/**
 * Accepts null so that callers can hand over a label that found no place without checking it
 * first.
 */
export function LabelText({ label, className, testId }: LabelTextProps) {
  if (!label) return null;
  return (
    <text className={className} x={label.x} y={label.y} textAnchor={label.anchor} data-testid={testId}>
      {label.text}
    </text>
  );
}
