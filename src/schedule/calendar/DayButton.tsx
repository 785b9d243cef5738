import type { ComponentProps } from 'react';
import { WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { splitLocalDate, weekdayOf } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { classNames } from '@/ui/classNames';
import { DayDots } from './DayDots';
import './DayButton.css';

interface DayButtonProps extends Omit<ComponentProps<'button'>, 'className'> {
  readonly date: LocalDate;
  readonly today: LocalDate;
  readonly selected: boolean;
  /** In a month the weekday stands at the head of the column instead. */
  readonly withWeekday?: boolean | undefined;
  /** The coach trains himself on that day. */
  readonly personal?: boolean | undefined;
}

/** A day of a week or of a month. Its children are its dots. */
export function DayButton({ date, today, selected, withWeekday, personal, children, ...rest }: DayButtonProps) {
  const state = selected ? 'selected' : date === today ? 'today' : date < today ? 'past' : null;
  return (
    <button
      type="button"
      className={classNames('day-btn', state && `day-btn--${state}`, personal && 'day-btn--personal')}
      data-date={date}
      {...rest}
    >
      {withWeekday && <span className="day-btn__weekday">{WEEKDAY_SHORT_NAMES[weekdayOf(date)]} </span>}
      <span className="day-btn__number">{splitLocalDate(date).day}</span>
      <DayDots>{children}</DayDots>
    </button>
  );
}
