/*
 * Draws a row of labelled columns, with each total printed as a number over a bar that is scaled
 * against the largest total given. The total is the value plus what is ahead, and this one sum
 * sets the printed figure, the bar's height and the share of the bar drawn as ahead. A total of
 * zero or less leaves the track empty.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { classNames } from '@/ui/classNames';
import { barHeights } from './chartMath';
import './BarChart.css';

const BAR_TRACK_PX = 96;
const BAR_MIN_PX = 6;

interface Bar {
  /** Differs from bar to bar. */
  readonly label: string;
  readonly value: number;
  /** What is still to come, drawn on top of the value. */
  readonly ahead?: number | undefined;
  readonly highlight?: boolean | undefined;
}

interface BarChartProps {
  readonly bars: readonly Bar[];
  readonly ariaLabel: string;
  readonly testId?: string | undefined;
}

const totalOf = (bar: Bar) => bar.value + (bar.ahead ?? 0);

export function BarChart({ bars, ariaLabel, testId }: BarChartProps) {
  // Matches `bars` by index. Totals of 3 and 12 give 24 and 96 pixels; 0.1 beside 12 would come to
  // 0.8 and is raised to 6.
  const heights = barHeights(bars.map(totalOf), BAR_TRACK_PX, BAR_MIN_PX);
  return (
    <div className="bar-chart" role="img" aria-label={ariaLabel} data-testid={testId}>
      {bars.map((bar, i) => (
        <div key={bar.label} className={classNames('bar-chart__column', bar.highlight && 'bar-chart__column--current')}>
          <span className="bar-chart__value">{formatDecimalComma(totalOf(bar))}</span>
          <span className="bar-chart__track" style={{ height: BAR_TRACK_PX }}>
            {totalOf(bar) > 0 && (
              <span className="bar-chart__bar" style={{ height: heights[i] }}>
                {bar.ahead ? (
                  <span className="bar-chart__ahead" style={{ height: `${(bar.ahead / totalOf(bar)) * 100}%` }} />
                ) : null}
              </span>
            )}
          </span>
          <span className="bar-chart__label">{bar.label}</span>
        </div>
      ))}
    </div>
  );
}
