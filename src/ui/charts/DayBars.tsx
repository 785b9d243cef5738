/*
 * Draws one button per day of a month, with a bar as high as the day's share of the largest value.
 * A press hands the day number to `onPick`; the choice itself is held by the caller and comes back
 * as `selected`.
 */
import { barHeights, tickDays } from './chartMath';
import './DayBars.css';

const MIN_BAR_PERCENT = 4;

interface DayBarsProps {
  /** One for each day of the month. */
  readonly values: readonly number[];
  /** Later days are in the future and can't be picked. */
  readonly lastDay: number;
  /**
   * Null leaves every day unpressed.
   */
  readonly selected: number | null;
  readonly onPick: (day: number) => void;
  readonly dayLabel: (day: number) => string;
  readonly testId?: string | undefined;
}

export function DayBars({ values, lastDay, selected, onPick, dayLabel, testId }: DayBarsProps) {
  // The added 1 is the least that the scale reaches to.
  const percents = barHeights([...values, 1], 100, MIN_BAR_PERCENT);
  // Index 0 is day 1. `percents` has one entry more than `values`, for the added 1, and it is not
  // read here. With that 1 in the scale, a month whose largest value is 0.5 fills half the height,
  // not all of it.
  const days = values.map((value, i) => ({ day: i + 1, value, height: `${percents[i]}%` }));
  const ticks = tickDays(values.length);
  return (
    <div className="day-bars" data-testid={testId}>
      {days.map(({ day, value, height }) => (
        <button
          key={day}
          type="button"
          className="day-bars__day"
          aria-label={dayLabel(day)}
          aria-pressed={day === selected}
          disabled={day > lastDay}
          data-testid={testId && `${testId}-day-${day}`}
          onClick={() => onPick(day)}
        >
          {value > 0 && <span className="day-bars__bar" style={{ height }} />}
          {day > lastDay && <span className="day-bars__future" />}
          {ticks.includes(day) && <span className="day-bars__tick">{day}</span>}
        </button>
      ))}
    </div>
  );
}
