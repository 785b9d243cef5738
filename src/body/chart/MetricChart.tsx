/*
 * Turns dated values into an interactive SVG chart. On each render the props become a model, the
 * model gives the label places, and both go to the backdrop, the lines and the dots. The selected
 * index picks an entry, which decides the guide, the tooltip, and the highlighted dot and tick.
 * Pointer and keyboard input only report a new index through onSelect; the picture changes when
 * the caller passes that index back.
 */
import type { KeyboardEvent, PointerEvent } from 'react';
import { clamp } from '@/core/arithmetic';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { countWithPlural } from '@/core/text/plural';
import { formatBodyMetricValue, withBodyUnit } from '@/model/body/metric';
import { chartTooltipBox } from '@/ui/charts/chartFrame';
import { classNames } from '@/ui/classNames';
import { ChartBackdrop, LabelText, type PartId } from './ChartBackdrop';
import { ChartDots } from './ChartDots';
import type { ChartInput, ChartPoint } from './chartInput';
import { type ChartLabel, chartLabelBox, monthTickLabels, placeChartLabels } from './chartLabels';
import { type MetricChartModel, metricChartModel } from './chartModel';
import './MetricChart.css';

export interface MetricChartProps extends ChartInput {
  /** Into the timeline when there is one, else into the points. */
  readonly selectedIndex?: number | undefined;
  /** Without it the chart is a picture. */
  readonly onSelect?: ((index: number) => void) | undefined;
  /** The ids of the points that are drawn as stars. */
  readonly records?: ReadonlySet<string> | null | undefined;
  /**
   * Replaces the default tooltip text. It is called only while the selected index matches an
   * entry.
   */
  readonly tipLabel?: ((index: number) => string) | undefined;
  readonly zoneLabels?: boolean | undefined;
  readonly onGoalClick?: (() => void) | undefined;
  /** Also begins the test id of each part. */
  readonly testId?: string | undefined;
}

/** The history of one number over dated records. The selection belongs to the caller. */
export function MetricChart(props: MetricChartProps) {
  const today = useToday();
  const { metric, selectedIndex = -1, onSelect, onGoalClick, testId, showTip = true, zoneLabels = true } = props;
  const model = metricChartModel(props);
  const labels = placeChartLabels(model);
  const { plot, entries } = model;
  // Without a test id the parts get none either, instead of names that begin with "undefined".
  const partId: PartId = (suffix) => testId && `${testId}-${suffix}`;
  // The default of -1, like an index past the end, finds no entry and so means that nothing is
  // selected.
  const selected = entries[selectedIndex];
  const tip = selected ? (props.tipLabel?.(selectedIndex) ?? defaultTip(selected, props, today)) : '';
  // Computed even with nothing selected, from an empty text at x 0; the guide and the tooltip read
  // it only when there is a selection.
  const tipBox = chartTooltipBox(tip, selected?.x ?? 0, plot);
  const count = props.timeline
    ? countWithPlural(entries.length, 'дата', 'даты', 'дат')
    : countWithPlural(entries.length, 'точка', 'точки', 'точек');

  // Converts the pressed pixel into the units of the viewBox, since the entries' x are in those.
  // On a chart shown 300 pixels wide with a plot width of 600, a press 75 pixels from the left
  // becomes 150. Of two equally near entries the earlier one wins. A width of zero would make the
  // division meaningless, so it ends the call.
  function selectNearest({ clientX, currentTarget }: PointerEvent<SVGSVGElement>) {
    const { left, width } = currentTarget.getBoundingClientRect();
    if (width === 0 || entries.length === 0) return;
    const distances = entries.map(({ x }) => Math.abs(x - ((clientX - left) / width) * plot.width));
    onSelect?.(distances.indexOf(Math.min(...distances)));
  }

  // With nothing selected it counts from -1, so the right arrow picks entry 0, and the left arrow
  // gives -2, which is clamped to 0 as well. At either end the index stays within the entries.
  function step(event: KeyboardEvent) {
    const from = selected ? selectedIndex : -1;
    const index = { ArrowLeft: from - 1, ArrowRight: from + 1, Home: 0, End: entries.length - 1 }[event.key];
    if (index === undefined || entries.length === 0) return;
    // Reached only for the four handled keys, so these no longer scroll the page while others,
    // such as Tab, keep their usual effect.
    event.preventDefault();
    onSelect?.(clamp(index, 0, entries.length - 1));
  }

  // Spread after the svg's own attributes, so the group role replaces img: an image hides its
  // children from assistive technology, and a chart with controls must not. Without onSelect
  // nothing is spread, and the chart takes no focus.
  const controls = onSelect && {
    role: 'group',
    tabIndex: 0,
    onKeyDown: step,
    onPointerDown: selectNearest,
    // Only a press that began on the chart slides along it.
    onPointerMove: (event: PointerEvent<SVGSVGElement>) =>
      event.pointerType === 'touch' && !onGoal(event) && selectNearest(event),
  };

  // The goal's target comes before the dots, so the dots are painted over it. The guide starts 2
  // units below the tooltip's box, or at the top of the plot when the tooltip is turned off.
  return (
    <div className="bc-chart-frame">
      <svg
        className="bc-chart"
        viewBox={`0 0 ${plot.width} ${plot.height}`}
        role="img"
        aria-label={`${metric.title}: ${count}`}
        data-testid={testId}
        {...controls}
      >
        <ChartBackdrop model={model} labels={labels} zoneLabels={zoneLabels} partId={partId} />
        {selected && (
          <line
            className="bc-chart__guide"
            x1={selected.x}
            x2={selected.x}
            y1={showTip ? tipBox.y + tipBox.height + 2 : plot.top}
            y2={plot.bottom}
          />
        )}
        {model.second.path && (
          <path
            className="bc-chart__line bc-chart__line--second"
            d={model.second.path}
            data-testid={partId('line-second')}
          />
        )}
        {model.linePath && (
          <path
            key={metric.key}
            className="bc-chart__line"
            d={model.linePath}
            pathLength={1}
            data-testid={partId('line')}
          />
        )}
        {onGoalClick && (
          <GoalButton model={model} label={labels.goal} onClick={onGoalClick} testId={partId('goal-edit')} />
        )}
        <ChartDots model={model} selectedId={selected?.analysis.id} records={props.records} partId={partId} />
        {selected && showTip && (
          <g data-testid={partId('tooltip')}>
            <rect className="bc-chart__tip" {...tipBox} rx={8} />
            <text className="bc-chart__tip-text" x={tipBox.x + tipBox.width / 2} y={tipBox.y + 16} textAnchor="middle">
              {tip}
            </text>
          </g>
        )}
        {monthTickLabels(entries, plot.height - 8).map((tick) => (
          <LabelText
            key={tick.index}
            label={tick}
            className={classNames('bc-chart__tick', tick.index === selectedIndex && 'bc-chart__tick--active')}
          />
        ))}
      </svg>
    </div>
  );
}

/**
 * The goal stops pointerdown but not pointermove. A touch keeps its starting element as target
 * while it moves, so this check keeps a drag that began on the goal from changing the selection.
 */
function onGoal({ target }: PointerEvent): boolean {
  return target instanceof Element && target.closest('.bc-chart__goal-hit') !== null;
}

/**
 * Pairs the two series by record id, not by index, as the second may lack this record. Then a
 * single value is shown; otherwise both are joined by a slash, with the unit added once after the
 * pair.
 */
function defaultTip({ analysis, value }: ChartPoint, { metric, second }: ChartInput, today: string): string {
  const other = second?.find((point) => point.analysis.id === analysis.id);
  const amounts = (other ? [value, other.value] : [value]).map((amount) => formatBodyMetricValue(metric, amount));
  return `${formatDateRu(analysis.measuredOn, 'short', today)} · ${withBodyUnit(metric, amounts.join(' / '))}`;
}

interface GoalButtonProps {
  readonly model: MetricChartModel;
  readonly label: ChartLabel | null;
  readonly onClick: () => void;
  readonly testId: string | undefined;
}

/** An invisible target over the goal's line and its label. */
function GoalButton({ model: { goalLine, plot }, label, onClick, testId }: GoalButtonProps) {
  if (!goalLine) return null;
  // A goal line may have no placed label; the target is then just the strip, which reaches 12
  // units above and below the line.
  const box = label && chartLabelBox(label);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing has no button element.
    <g
      className="bc-chart__goal-hit"
      role="button"
      tabIndex={0}
      aria-label={`${goalLine.text}. Изменить цель`}
      data-testid={testId}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={() => onClick()}
      onKeyDown={(event) => {
        // Other keys bubble on to the svg, so the arrows still move the selection while the goal
        // has focus.
        if (event.key !== 'Enter' && event.key !== ' ') return;
        // A g element has no built-in key activation, so Enter and Space are handled here, and
        // Space is kept from scrolling the page.
        event.preventDefault();
        onClick();
      }}
    >
      <rect x={plot.left} y={goalLine.y - 12} width={plot.right - plot.left} height={24} />
      {box && <rect x={box.x - 4} y={box.y - 4} width={box.width + 8} height={box.height + 8} />}
    </g>
  );
}
