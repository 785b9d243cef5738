/*
 * Holds the state of the list calendar and switches between its week, day and month views. The
 * view, the status filter, the day, the week and the month are separate pieces of state, so
 * stepping one period leaves the others where they were. Sessions are taken from the timetable
 * through one filtered lookup, which feeds the day view, the week columns and the day buttons. The
 * actions passed to the views open dialogs that are rendered once, at the end of the page.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { monthStartOf, shiftMonthStart, weekStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import {
  formatWeekRange,
  hasListedSessions,
  listedSessions,
  monthTitle,
  type StatusFilter,
} from '@/model/schedule/calendar/calendarDays';
import { MonthTable } from '@/schedule/calendar/MonthTable';
import { useTimetable } from '@/schedule/calendar/useTimetable';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { PeriodStepper } from '@/ui/controls/PeriodStepper';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { CalendarDayView } from './CalendarDayView';
import { CalendarWeekView } from './CalendarWeekView';
import { ListDayButton } from './ListDayButton';
import { useListActions } from './useListActions';

/**
 * The literal types kept by "as const" match the three words of the view state, which is what lets
 * setView serve directly as the change handler.
 */
const CALENDAR_VIEW_TABS = [
  { value: 'week', label: 'Неделя' },
  { value: 'day', label: 'День' },
  { value: 'month', label: 'Месяц' },
] as const;

/**
 * The chips appear in this order. Typing each value as StatusFilter makes a misspelt filter a
 * compile error rather than an empty list.
 */
const SESSION_STATUS_FILTERS: readonly { readonly value: StatusFilter; readonly label: string }[] = [
  { value: 'all', label: 'Все' },
  { value: 'planned', label: 'Запланированные' },
  { value: 'done', label: 'Проведённые' },
  { value: 'cancelled', label: 'Отменённые' },
];

/** The calendar as lists. Each of its three views keeps a place of its own. */
export function CalendarPage({ initialDate }: { readonly initialDate?: LocalDate | undefined }) {
  const today = useToday();
  const timetable = useTimetable();
  // A given date opens the page on that day, otherwise it starts with the week. Like the other
  // initial values it counts on the first render only, so a later change of initialDate does not
  // move a mounted page.
  const [view, setView] = useState<'week' | 'day' | 'month'>(initialDate ? 'day' : 'week');
  const [filter, setFilter] = useState<StatusFilter>('all');
  // Serves three purposes: the day shown in the day view, the one marked as selected on the day
  // buttons, and the fallback date for a new own workout.
  const [day, setDay] = useState(initialDate ?? today);
  // The week and the month both start from the initial day and go their own way afterwards.
  // Neither is derived from the day again, so stepping days past the end of a week does not move
  // the week view.
  const [week, setWeek] = useState(() => weekStart(day));
  const [month, setMonth] = useState(() => monthStartOf(day));
  const { actions, dialogs } = useListActions(day);
  // Reads the current filter on each call, so the dots on a day button and the list behind it
  // agree about what is shown.
  const sessionsOn = (date: LocalDate) => listedSessions(timetable, date, filter);

  // Given to the week and month views as a render function, so that selecting a day stays the
  // business of this page. The button learns from the current view whether it sits in the month
  // table.
  const dayButton = (date: LocalDate) => (
    <ListDayButton
      date={date}
      today={today}
      selected={date === day}
      inMonth={view === 'month'}
      sessions={sessionsOn(date)}
      onClick={() => {
        // Only the day and the view change here. The week and the month keep their places for when
        // the coach switches back.
        setDay(date);
        setView('day');
      }}
    />
  );

  // Keyed by the same words as the view state, so steppers[view] gives the matching title and
  // handler without a switch. A week step counts in sevens: -1 moves the start by -7 days, which
  // keeps it on the same weekday.
  const steppers = {
    week: { title: formatWeekRange(week), onStep: (step: number) => setWeek(addDays(week, step * 7)) },
    day: {
      title: day === today ? 'Сегодня' : formatDayMonth(day),
      // Also handed to the day view for its own two links, so both steppers on the screen move the
      // same day.
      onStep: (step: number) => setDay(addDays(day, step)),
    },
    month: { title: monthTitle(month), onStep: (step: number) => setMonth(shiftMonthStart(month, step)) },
  };

  return (
    <Page data-testid="calendar-list-page">
      <PageHeader title="Календарь" />
      <div className="page-columns">
        <SegmentedControl label="Вид календаря" options={CALENDAR_VIEW_TABS} value={view} onChange={setView} />
        <PeriodStepper period={view} onStep={steppers[view].onStep}>
          <h2>{steppers[view].title}</h2>
        </PeriodStepper>
      </div>
      {view !== 'week' && (
        <fieldset className="chip-row" aria-label="Какие тренировки показывать">
          {SESSION_STATUS_FILTERS.map(({ value, label }) => (
            <Chip key={value} active={value === filter} onClick={() => setFilter(value)}>
              {label}
            </Chip>
          ))}
        </fieldset>
      )}
      {view === 'week' &&
        (hasListedSessions(timetable, filter) ? (
          <CalendarWeekView {...{ week, today, sessionsOn, dayButton, actions }} />
        ) : (
          <EmptyState
            icon="calendar"
            title="Тренировок нет"
            description="Запланируйте тренировку для клиента."
            actionLabel="Добавить тренировку"
            onAction={actions.add}
          />
        ))}
      {view === 'day' && (
        <CalendarDayView {...{ day, today, actions }} sessions={sessionsOn(day)} onStep={steppers.day.onStep} />
      )}
      {view === 'month' && (
        <Card padding="sm">
          <MonthTable month={month} renderDay={dayButton} />
        </Card>
      )}
      <AddFab aria-label="Добавить тренировку" onClick={() => actions.add()} />
      {dialogs}
    </Page>
  );
}
