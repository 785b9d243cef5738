/*
 * Draws a bar chart as SVG, with grid lines, an optional average, labels and a tooltip. The scale
 * comes from `barScale`; `xOf` and `yOf` turn indexes and values into places in the drawing, and
 * `column` builds each bar from them. The active bar is the one picked here or else the one marked
 * in the data. With `onPick` the chart keeps no pick of its own: it reports the index, and the
 * caller answers with new data. Without it, a pick lasts until the chart is mounted anew.
 */
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { averageLabelPlace, barScale, type StatsBar } from '@/model/statistics/barScale';
import { chartTooltipBox, METRIC_CHART_PLOT as PLOT } from '@/ui/charts/chartFrame';
import { classNames } from '@/ui/classNames';
import './StatsBarChart.css';

const WIDEST_BAR = 18;
/**
 * Keeps a bar for a zero or a tiny value visible as a thin stub.
 */
const LOWEST_BAR = 2;
const GHOST_MARGIN = 3;
const CORNER = 4;
/**
 * An estimate for the width of the average's label, as the text isn't measured.
 */
const AVERAGE_LETTER_WIDTH = 6;
/** So many labels fit under the bars of the narrowest phone. */
const FEW_BARS = 6;

interface StatsBarChartProps {
  readonly data: readonly StatsBar[];
  readonly avg?: number | null | undefined;
  readonly avgLabel?: string | undefined;
  /** Of the selected bar. */
  readonly tip: string;
  readonly axis: (value: number) => string;
  readonly tickEvery?: number | undefined;
  /** Of any other bar, once it is tapped. */
  readonly pickTip: (bar: StatsBar) => string;
  readonly testId: string;
  readonly allowNegative?: boolean | undefined;
  /**
   * Hides only the drawn box; the same text still names the chart for screen readers.
   */
  readonly hideTooltip?: boolean | undefined;
  /** Makes the bars buttons, and leaves the selection to the caller. */
  readonly onPick?: ((index: number) => void) | undefined;
  /**
   * Names the bar buttons, so it matters only together with `onPick`. Without it they are named by
   * `pickTip`.
   */
  readonly barLabel?: ((index: number) => string) | undefined;
}

/** One bar for each week or month. */
export function StatsBarChart(props: StatsBarChartProps) {
  const { data, avg = null, avgLabel, axis, tickEvery = 1, pickTip, testId, allowNegative = false, onPick } = props;
  const [picked, setPicked] = useState<number | null>(null);
  const { top, bottom, grid } = barScale(data, avg, allowNegative);
  // The plot is shared out equally among the bars. The lower limit of 1 avoids a division by zero
  // when there is no data.
  const slot = (PLOT.right - PLOT.left) / Math.max(1, data.length);
  // A slot of 20 gives a bar of 11.6; a slot of 40 would give 23.2 and is held at 18, so a few
  // bars don't turn into blocks.
  const width = Math.min(WIDEST_BAR, 0.58 * slot);
  const xOf = (index: number) => PLOT.left + slot * (index + 0.5);
  // SVG counts downward, so a higher value gets a smaller y. Values under the scale are held at
  // its bottom. With a scale from -50 to 150, the value 50 is 100 of 200 up, halfway. The top has
  // to be above the bottom, or this divides by zero.
  const yOf = (value: number) =>
    PLOT.bottom - ((Math.max(value, bottom) - bottom) / (top - bottom)) * (PLOT.bottom - PLOT.top);

  // The last argument is how many slots the label takes up, rounded up: 10 letters of 6 make 60,
  // and with slots of 25 that is 2.4, so 3. No place is looked for without a positive average and
  // a label.
  const averageAt =
    avg && avg > 0 && avgLabel
      ? averageLabelPlace(data, avg, Math.ceil((avgLabel.length * AVERAGE_LETTER_WIDTH) / slot))
      : null;

  // This is -1 when nothing is picked or marked. `activeBar` is then undefined, no bar is
  // highlighted, and the tooltip stands in the middle with the text of `tip`.
  const active = picked ?? data.findIndex((bar) => bar.selected);
  const activeBar = data[active];
  const tip = activeBar && !activeBar.selected ? pickTip(activeBar) : props.tip;
  // True when no bar has anything to draw: each is empty or zero with nothing ahead, and none has
  // a ghost. It also holds for no bars at all. The axis texts and the tooltip then give way to a
  // message.
  const isBlank = data.every(({ empty, value, ahead, ghost }) => (empty || (!value && !ahead)) && !ghost);

  function pickUnder({ currentTarget, clientX }: PointerEvent<SVGSVGElement>) {
    const box = currentTarget.getBoundingClientRect();
    // Turns screen pixels into units of the drawing, then into a slot. If 300 units are shown 600
    // pixels wide, a press at 200 pixels is at unit 100; with the plot starting at 10 and slots of
    // 30 that is index 3.
    const index = Math.floor((((clientX - box.left) / box.width) * PLOT.width - PLOT.left) / slot);
    // A press beside the plot finds no bar and is ignored, as is one on an empty bar. A press on a
    // `BarButton` arrives here and then again as its click, so `onPick` has to bear the same index
    // twice; a handler that toggles would undo itself.
    if (data[index]?.empty === false) (onPick ?? setPicked)(index);
  }

  /** From one value to another, whichever of them is higher. */
  function column(index: number, from: number, to: number, margin = 0) {
    const height = Math.max(LOWEST_BAR, Math.abs(yOf(from) - yOf(to)));
    // With negatives allowed, a bar to a lower value hangs down from its start. Otherwise it
    // stands on the start and grows upward by its height, so a zero gives a stub of 2 above the
    // line.
    const y = to < from && allowNegative ? yOf(from) : yOf(from) - height;
    // Half the width is the most a corner can round, so a bar 6 wide gets 3 instead of 4. The
    // margin widens a ghost on both sides: 10 with a margin of 3 becomes 16.
    const rx = Math.min(CORNER, width / 2);
    return { x: xOf(index) - width / 2 - margin, y, width: width + 2 * margin, height, rx };
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: no other element can hold a drawing.
    <svg
      className="stats-chart"
      viewBox={`0 0 ${PLOT.width} ${PLOT.height}`}
      role="group"
      aria-label={tip || 'График'}
      data-testid={testId}
      onPointerDown={pickUnder}
    >
      {grid.map((value) => (
        <g key={value}>
          <line className="stats-chart__grid" x1={PLOT.left} x2={PLOT.right} y1={yOf(value)} y2={yOf(value)} />
          {!isBlank && (
            <text x={PLOT.width} y={yOf(value) + 4} textAnchor="end">
              {axis(value)}
            </text>
          )}
        </g>
      ))}
      {data.map((bar, index) => {
        // SVG paints in order, so the ghost lies at the back, then what is ahead, then the bar.
        // The column for `ahead` starts at zero and reaches the sum, and only the part that the
        // bar doesn't cover shows.
        const { value, ahead, ghost, empty, note, label } = bar;
        // Counted from the end, so that the last bar is always labelled: 12 bars with every third
        // one give 2, 5, 8 and 11.
        const isLabelled = index % tickEvery === (data.length - 1) % tickEvery;
        // Among more than six bars with a label each, every second one is marked as minor, again
        // counted from the end: of 7 bars these are 1, 3 and 5, and the last stays a main one.
        const isMinor = tickEvery === 1 && data.length > FEW_BARS && (data.length - index) % 2 === 0;
        return (
          <g key={index} className={classNames(index === active && 'stats-chart__active')}>
            {ghost ? <rect className="stats-chart__ghost" {...column(index, 0, ghost, GHOST_MARGIN)} /> : null}
            {!empty && ahead ? <rect className="stats-chart__ahead" {...column(index, 0, value + ahead)} /> : null}
            {!empty && (
              <rect className="stats-chart__bar" data-testid={`${testId}-bar-${index}`} {...column(index, 0, value)} />
            )}
            {empty && note && (
              <text className="stats-chart__note" x={xOf(index)} y={PLOT.bottom - 6} textAnchor="middle">
                {note}
              </text>
            )}
            {isLabelled && (
              <text
                className={classNames('stats-chart__tick', isMinor && 'stats-chart__tick--minor')}
                x={xOf(index)}
                y={PLOT.bottom + 18}
                textAnchor="middle"
              >
                {label}
              </text>
            )}
            {onPick && !empty && (
              <BarButton
                x={xOf(index) - slot / 2}
                width={slot}
                label={props.barLabel?.(index) ?? pickTip(bar)}
                pressed={index === active}
                onPress={() => onPick(index)}
              />
            )}
          </g>
        );
      })}
      {avg !== null && avg > 0 && (
        <line className="stats-chart__average" x1={PLOT.left} x2={PLOT.right} y1={yOf(avg)} y2={yOf(avg)} />
      )}
      {averageAt && (
        <text className="stats-chart__average-label" x={PLOT.left + slot * averageAt.from} y={yOf(averageAt.above) - 5}>
          {avgLabel}
        </text>
      )}
      {isBlank ? (
        <text x={(PLOT.left + PLOT.right) / 2} y={PLOT.top + 36} textAnchor="middle">
          Пока нет данных
        </text>
      ) : (
        !props.hideTooltip && (
          <Tooltip
            text={tip}
            x={activeBar ? xOf(active) : (PLOT.left + PLOT.right) / 2}
            downTo={activeBar && !activeBar.empty ? yOf(activeBar.value + (activeBar.ahead ?? 0)) - 3 : null}
          />
        )
      )}
    </svg>
  );
}

interface BarButtonProps {
  readonly x: number;
  readonly width: number;
  readonly label: string;
  readonly pressed: boolean;
  readonly onPress: () => void;
}

/** Covers a bar's whole slot, so that a low bar is as easy to hit as a high one. */
function BarButton({ x, width, label, pressed, onPress }: BarButtonProps) {
  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // Keeps the space key from scrolling the page. A drawn shape has no keyboard behaviour of a
    // button, so both keys are handled by hand.
    event.preventDefault();
    onPress();
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing can't hold a button element.
    <rect
      className="stats-chart__button"
      x={x}
      y={PLOT.top}
      width={width}
      height={PLOT.height - PLOT.top}
      role="button"
      tabIndex={0}
      aria-label={label}
      aria-pressed={pressed}
      onClick={onPress}
      onKeyDown={onKeyDown}
    />
  );
}

function Tooltip({ text, x, downTo }: { readonly text: string; readonly x: number; readonly downTo: number | null }) {
  // The text is centred on the box, not on `x`, so it stays inside wherever the box is placed; the
  // line down to the bar keeps to `x`. Null for `downTo` leaves the line out, as for an empty bar.
  const box = chartTooltipBox(text, x);
  return (
    <g className="stats-chart__tooltip">
      {downTo !== null && <line x1={x} x2={x} y1={box.y + box.height} y2={downTo} />}
      <rect {...box} rx={box.height / 2} />
      <text x={box.x + box.width / 2} y={box.y + 16} textAnchor="middle">
        {text}
      </text>
    </g>
  );
}
