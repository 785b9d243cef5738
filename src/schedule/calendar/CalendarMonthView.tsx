/*
 * Shows a month as a table of day buttons with dots and a legend, and below it the list of
 * upcoming sessions. The month, the selected day and today come from the owner, which is told of
 * taps and steps, so no selection is kept here. Both halves read the same timetable: dayMarks
 * gives the marks of a day, and upcomingSessions gives the list for the current minute. Tapping a
 * session in the list selects its date through the same callback as a day button.
 */
import { useMemo } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import { useMinute } from '@/core/dates/useClock';
import { monthGridMondayFirst } from '@/core/dates/weeksAndMonths';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import type { LocalDate } from '@/model/records/values';
import { dayMarks, monthTitle, type Timetable, upcomingSessions } from '@/model/schedule/calendar/calendarDays';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { PeriodStepper } from '@/ui/controls/PeriodStepper';
import { SectionCard } from '@/ui/layout/SectionCard';
import { DayButton } from './DayButton';
import { DayDot } from './DayDots';
import { MonthTable } from './MonthTable';
import { useTimetable } from './useTimetable';
import './CalendarMonthView.css';

interface CalendarMonthViewProps {
  /**
   * This component takes only the year and month number from it for its own list of days.
   */
  readonly month: LocalDate;
  readonly selected: LocalDate;
  readonly today: LocalDate;
  /**
   * Dates looked up for the client dot, its part of the label and its line in the legend.
   */
  readonly clientWorkoutDates: ReadonlySet<LocalDate>;
  readonly onSelectDay: (date: LocalDate) => void;
  readonly onShiftMonth: (months: number) => void;
  /** It stands in a column as high as the screen, which shows only as many sessions as fit. */
  readonly fitted?: boolean | undefined;
}

export function CalendarMonthView(props: CalendarMonthViewProps) {
  const { month, selected, today, clientWorkoutDates, onSelectDay } = props;
  const timetable = useTimetable();
  const { year, month: number } = splitLocalDate(month);
  // The grid is laid out in weeks with null in the cells outside the month. Flattened and without
  // the nulls, it serves only to decide which optional lines the legend needs.
  const monthDays = monthGridMondayFirst(year, number)
    .flat()
    .filter((date) => date !== null);

  // Called by MonthTable for the days it draws; the table sets the layout, and this function the
  // content.
  function renderDay(date: LocalDate) {
    const { hasSessions, unclosed, personal } = dayMarks(timetable, date, today);
    const clientTrained = clientWorkoutDates.has(date);
    // Conditions that do not hold leave false in the list, which is filtered out before joining. A
    // selected today without other marks thus reads as the date, "сегодня" and "выбран", separated
    // by commas.
    const label = [
      `${formatDayMonth(date)} ${splitLocalDate(date).year}`,
      date === today && 'сегодня',
      unclosed && 'есть незакрытая тренировка',
      clientTrained && 'самостоятельная тренировка',
      personal && 'моя тренировка',
      date === selected && 'выбран',
    ];
    // Several dots can stand side by side, since each has its own condition. The session dot is
    // "past" only for dates before today, so today itself counts as ahead; this comparison relies
    // on LocalDate values sorting in time order. A personal workout is passed to the button
    // instead of getting a dot.
    return (
      <DayButton
        date={date}
        today={today}
        selected={date === selected}
        personal={personal}
        aria-label={label.filter(Boolean).join(', ')}
        aria-pressed={date === selected}
        data-testid={date === selected ? 'cal2-month-selected-day' : undefined}
        onClick={() => onSelectDay(date)}
      >
        {hasSessions && <DayDot tone={date < today ? 'past' : 'ahead'} />}
        {clientTrained && <DayDot tone="client" />}
        {unclosed && <DayDot tone="unclosed" testId="cal2-month-day-unclosed" />}
      </DayButton>
    );
  }

  // The first three lines of the legend are always there. Those for a client's own workout and the
  // coach's training appear only if some day of this month has such a mark, and `some` stops at
  // the first one found.
  return (
    <div className={classNames('month-view', props.fitted && 'month-view--fitted')}>
      <Card padding="sm">
        <PeriodStepper period="month" onStep={props.onShiftMonth}>
          <h2 data-testid="cal2-month-title">{monthTitle(month)}</h2>
        </PeriodStepper>
        <MonthTable month={month} renderDay={renderDay} />
        <ul className="month-view__legend" data-testid="cal2-month-legend">
          <li>
            <DayDot tone="past" /> Прошла
          </li>
          <li>
            <DayDot tone="ahead" /> Впереди
          </li>
          <li>
            <DayDot tone="unclosed" /> Не закрыта
          </li>
          {monthDays.some((date) => clientWorkoutDates.has(date)) && (
            <li>
              <DayDot tone="client" /> Клиент сам
            </li>
          )}
          {monthDays.some((date) => dayMarks(timetable, date, today).personal) && (
            <li>
              <span className="month-view__personal" /> Вы тренируетесь
            </li>
          )}
        </ul>
      </Card>
      <div className="month-view__upcoming">
        <Upcoming timetable={timetable} today={today} onSelectDay={onSelectDay} />
      </div>
    </div>
  );
}

/**
 * The two props are picked from the parent's, so their types cannot drift apart.
 */
interface UpcomingProps extends Pick<CalendarMonthViewProps, 'today' | 'onSelectDay'> {
  readonly timetable: Timetable;
}

function Upcoming({ timetable, today, onSelectDay }: UpcomingProps) {
  const clients = byId(useAppSelector((state) => state.clients));
  // A new minute makes the list be worked out again even if the timetable has not changed.
  const now = useMinute();
  // Recomputed only for a new timetable or a new minute, so selecting a day in the table above
  // does not repeat the search.
  const upcoming = useMemo(() => upcomingSessions(timetable, now), [timetable, now]);
  // An empty list is replaced by a line of text. The row shows "Сегодня" in place of the date for
  // a session held today.
  return (
    <SectionCard title="Ближайшие тренировки" testId="cal2-upcoming">
      {upcoming.length === 0 && <p className="muted">Запланированных тренировок нет</p>}
      <div>
        {upcoming.map((session) => (
          <ListRow
            key={session.id}
            trailing={<span className="month-view__time">{formatSessionTimeRange(session)}</span>}
            data-testid="cal2-upcoming-row"
            onClick={() => onSelectDay(session.date)}
          >
            <RowText
              title={sessionTitle(session, clients)}
              note={session.date === today ? 'Сегодня' : formatDayMonth(session.date)}
            />
          </ListRow>
        ))}
      </div>
    </SectionCard>
  );
}
