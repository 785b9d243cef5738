/*
 * Lays out a month as a table of weeks and leaves the content of each day to the caller's
 * `renderDay`. The table keeps no state and knows nothing of selection.
 */
import type { ReactNode } from 'react';
import { WEEKDAY_SHORT_NAMES_MON_FIRST } from '@/core/dates/calendarNames';
import { splitLocalDate } from '@/core/dates/localDate';
import { monthGridMondayFirst } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import { monthTitle } from '@/model/schedule/calendar/calendarDays';
import './MonthTable.css';

interface MonthTableProps {
  /** Any day of the month. */
  readonly month: LocalDate;
  /**
   * Called for the filled cells only. If the month begins on a Wednesday, the first two cells of
   * its first week stay empty, and that row takes its key from the 1st, the first filled day.
   */
  readonly renderDay: (date: LocalDate) => ReactNode;
}

/** A month in whole weeks, Monday first. */
export function MonthTable({ month, renderDay }: MonthTableProps) {
  // Only the year and the month are used, so the 1st and the 17th give the same table.
  const { year, month: number } = splitLocalDate(month);
  return (
    // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a table whose cells are picked is a grid.
    <table className="month-table" role="grid" aria-label={monthTitle(month)}>
      <thead aria-hidden="true">
        <tr>
          {WEEKDAY_SHORT_NAMES_MON_FIRST.map((name) => (
            <th key={name}>{name}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {monthGridMondayFirst(year, number).map((week) => (
          <tr key={week.find(Boolean)}>
            {WEEKDAY_SHORT_NAMES_MON_FIRST.map((name, column) => (
              <td key={name}>{week[column] && renderDay(week[column])}</td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
