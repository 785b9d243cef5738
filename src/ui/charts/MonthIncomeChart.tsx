/*
 * Draws two running totals over a month as an SVG and lets the user move a day cursor across them.
 * The shapes come from `monthLines`; a pointer position goes through `dayAtShare` and an arrow key
 * through `step`, and both end in `onPick`. The chosen day is held by the caller, so the cursor
 * moves only when a new `selected` comes back.
 */
import { type KeyboardEvent, type PointerEvent, useMemo, useRef } from 'react';
import { tickDays } from './chartMath';
import {
  dayAtShare,
  LINE_CHART_HEIGHT,
  LINE_CHART_WIDTH,
  MONTH_PLOT,
  type MonthSeries,
  monthLines,
} from './monthLines';
import './MonthIncomeChart.css';

/**
 * A key that is not listed counts as a step of 0, which `step` ignores.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

interface MonthIncomeChartProps {
  readonly data: MonthSeries;
  readonly selected: number;
  readonly onPick: (day: number) => void;
  readonly ariaLabel: string;
  readonly testId?: string | undefined;
}

/** Money earned against money received, with a day cursor that follows a finger or the arrow keys. */
export function MonthIncomeChart({ data, selected, onPick, ariaLabel, testId }: MonthIncomeChartProps) {
  // Recomputed when `data` is a new object, so a caller that rebuilds it on each render gains
  // nothing from the memo.
  const lines = useMemo(() => monthLines(data), [data]);
  // `selected` may lie after the last day with data; the cursor then rests on that day.
  const cursor = Math.min(selected, data.day);
  // True from a press until the pointer is lifted, leaves or is cancelled. It is a ref because
  // nothing drawn depends on it.
  const scrubbing = useRef(false);

  // Serves both press and move: a press starts the drag, and a move without one is ignored.
  function scrub(event: PointerEvent) {
    if (event.type === 'pointerdown') scrubbing.current = true;
    if (!scrubbing.current) return;
    const { left, width } = event.currentTarget.getBoundingClientRect();
    // Halfway across a 30-day month gives 15.5, which rounds to day 16 and is then held to
    // `data.day`.
    onPick(dayAtShare((event.clientX - left) / width, data));
  }
  function stop() {
    scrubbing.current = false;
  }
  // Steps from the clamped cursor, not from `selected`: with 20 selected and data up to day 10,
  // the left arrow picks 9. At either end nothing is picked.
  function step(event: KeyboardEvent) {
    const day = cursor + (KEY_STEPS[event.key] ?? 0);
    if (day !== cursor && day >= 1 && day <= data.day) onPick(day);
  }

  return (
    <div
      className="month-chart"
      role="slider"
      tabIndex={0}
      aria-label={ariaLabel}
      aria-valuemin={1}
      aria-valuemax={data.day}
      aria-valuenow={cursor}
      data-testid={testId}
      onPointerDown={scrub}
      onPointerMove={scrub}
      onPointerUp={stop}
      onPointerLeave={stop}
      onPointerCancel={stop}
      onKeyDown={step}
    >
      <svg viewBox={`0 0 ${LINE_CHART_WIDTH} ${LINE_CHART_HEIGHT}`} aria-hidden="true">
        {lines.grid.map((y) => (
          <line key={y} className="month-chart__grid" x2={LINE_CHART_WIDTH} y1={y} y2={y} />
        ))}
        {lines.bands.map(({ from, path, state }) => (
          <path key={from} className={`month-chart__band month-chart__band--${state}`} d={path} />
        ))}
        {lines.plan && <path className="month-chart__plan" d={lines.plan} />}
        <path className="month-chart__line month-chart__line--earned" d={lines.earned} />
        <path className="month-chart__line month-chart__line--received" d={lines.received} />
        <path className="month-chart__cursor" d={`M${lines.x(cursor)} ${MONTH_PLOT.top}V${MONTH_PLOT.bottom}`} />
        {(['earned', 'received'] as const).map((line) => {
          const { x, y } = lines.on(data[line], cursor);
          return <circle key={line} className={`month-chart__dot month-chart__dot--${line}`} cx={x} cy={y} r="5" />;
        })}
        {tickDays(data.daysInMonth).map((day) => (
          <text
            key={day}
            className="month-chart__tick"
            x={lines.x(day)}
            y={LINE_CHART_HEIGHT - 4}
            textAnchor={tickAnchor(day, data.daysInMonth)}
          >
            {day}
          </text>
        ))}
      </svg>
    </div>
  );
}

/**
 * The first and last days stand near the drawing's edges, so their numbers grow inwards; a centred
 * one could be cut off.
 */
function tickAnchor(day: number, daysInMonth: number) {
  if (day === 1) return 'start';
  return day === daysInMonth ? 'end' : 'middle';
}
