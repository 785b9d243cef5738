/*
 * Holds the calendar's view state: the selected day, how far the week strip is leafed from it,
 * whether the month covers the day, and which other month is leafed to. Choosing a day goes
 * through `goToDate`, which brings the other three back in line with it. The selected day feeds
 * the partner view, the grid's items and the clients' own workouts, while a leafed month loads its
 * workouts separately. Taps and drops go to the handlers of `useCalendarSheets`, whose `sheets`
 * are rendered last, over whichever view is open.
 */
import { useState } from 'react';
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { addDays, splitLocalDate } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { useToday } from '@/core/dates/useClock';
import { monthStartOf, shiftMonthStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { MARGIN_MINUTES } from '@/model/schedule/calendar/calendarItems';
import { DEFAULT_SESSION_TIME } from '@/model/schedule/session/sessionEntry';
import { PartnerBar } from '@/schedule/partner/PartnerBar';
import { usePartnerView } from '@/schedule/partner/usePartnerView';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { StepButton } from '@/ui/controls/PeriodStepper';
import { Icon } from '@/ui/icons/Icon';
import { Page } from '@/ui/layout/Page';
import { useMediaQuery } from '@/ui/layout/useWideLayout';
import { CalendarMonthView } from './CalendarMonthView';
import { ClientOwnWorkoutsSection } from './ClientOwnWorkoutsSection';
import { DayGrid } from './DayGrid';
import { useCalendarClientWorkouts } from './useCalendarClientWorkouts';
import { useCalendarSheets } from './useCalendarSheets';
import { useDayItems } from './useDayItems';
import type { ScrolledDays } from './useHoursInSight';
import { WeekStrip } from './WeekStrip';
import './CalendarPageV2.css';

/** From this width on, the month stands beside the day. */
const ROOM_FOR_MONTH = '(min-width: 1100px)';

interface CalendarPageProps {
  /**
   * Both initial props only feed state initialisers, so a new value on a mounted page changes
   * nothing. Without a date the page opens on today, and a time given alone is ignored.
   */
  readonly initialDate?: LocalDate | undefined;
  /** Of the session for which the coach has come. */
  readonly initialTime?: TimeOfDay | undefined;
}

export function CalendarPageV2({ initialDate, initialTime }: CalendarPageProps) {
  const today = useToday();
  // One Map for the life of the page, handed to the grid as the scroll position of each day in
  // minutes. It has no setter, so a change in it draws nothing anew. A session at 10:00 seeds its
  // day with 600 less `MARGIN_MINUTES`, which leaves some room above the session; without both
  // props the Map starts empty.
  const [scrolledDays] = useState<ScrolledDays>(
    () => new Map(initialDate && initialTime ? [[initialDate, timeToMinutes(initialTime) - MARGIN_MINUTES]] : []),
  );
  const [date, setDate] = useState(initialDate ?? today);
  /** By so many weeks the strip is leafed away from the selected day. */
  const [weekOffset, setWeekOffset] = useState(0);
  /** The month stands in place of the day. */
  const [monthOpen, setMonthOpen] = useState(false);
  /** The first day of the month to which he has leafed; none while it is the selected day's. */
  const [leafedMonth, setLeafedMonth] = useState<LocalDate | null>(null);
  /** Whoever leaves the calendar open on today finds it on the new day. */
  const [seenToday, setSeenToday] = useState(today);
  // Setting state during render makes React render again at once, before the children see the old
  // day. `seenToday` has to be updated in the same pass, or the condition would stay true and the
  // render would loop. The selection moves only if it stood on the day that has ended: a coach who
  // is looking at next Friday at midnight stays there.
  if (today !== seenToday) {
    setSeenToday(today);
    if (date === seenToday) {
      setDate(today);
      setWeekOffset(0);
    }
  }
  const roomForMonth = useMediaQuery(ROOM_FOR_MONTH);

  const partner = usePartnerView(date);
  // Only the 'we' mode gives the partner a column. In another mode, or without a partner,
  // `useDayItems` gets undefined and the grid keeps one column.
  const twoColumns = partner?.mode === 'we';
  const items = useDayItems(date, twoColumns ? partner.schedule?.items : undefined);
  const dayMonth = monthStartOf(date);
  const month = leafedMonth ?? dayMonth;
  // The selected day's month stays loaded while another is leafed to, because the week strip and
  // the day's section still need it. The second call gets null until the coach leafs away.
  const clientWorkouts = useCalendarClientWorkouts(dayMonth, today);
  const leafedWorkouts = useCalendarClientWorkouts(leafedMonth, today);
  const { pickedTime, addAt, tapItem, dropItem, sheets } = useCalendarSheets(partner?.name);

  function goToDate(day: LocalDate) {
    setDate(day);
    // The strip is given the date plus seven days for each leafed week. With 17 May selected and
    // an offset of 2 it gets 31 May, so without this reset a newly chosen day would appear two
    // weeks off.
    setWeekOffset(0);
    setMonthOpen(false);
    setLeafedMonth(null);
  }
  // Counts from the month on show, not from the selected day's. With 17 May selected, one step
  // forward stores 1 June; a step back gives 1 May, which equals `dayMonth` and is stored as null,
  // so that the same month is not asked for by both workout hooks.
  function leafMonth(months: number) {
    const leafed = shiftMonthStart(month, months);
    setLeafedMonth(leafed === dayMonth ? null : leafed);
  }
  const shiftDay = (days: number) => goToDate(addDays(date, days));
  // Months are counted from 1 and the array from 0, so May, the 5th, is read at index 4. The name
  // follows the selected day even while another month is leafed to.
  const monthName = MONTH_NAMES[splitLocalDate(date).month - 1];
  const marks = { selected: date, today };
  // Either load may fail, and one retry reloads both. The line is placed above the open month or
  // inside the day, never in both at once.
  const ownWorkoutsFailure = (clientWorkouts.failed || leafedWorkouts.failed) && (
    <OwnWorkoutsFailure
      onRetry={() => {
        clientWorkouts.reload();
        leafedWorkouts.reload();
      }}
    />
  );

  // One element serves two places: it replaces the day when the month is open, and otherwise
  // stands beside it if the screen is wide enough. Its workout dates must come from the same month
  // as `month`, hence the choice by `leafedMonth`.
  const monthView = (
    <CalendarMonthView
      {...marks}
      fitted={!monthOpen}
      month={month}
      clientWorkoutDates={(leafedMonth ? leafedWorkouts : clientWorkouts).dates}
      onSelectDay={goToDate}
      onShiftMonth={leafMonth}
    />
  );

  return (
    <Page className={classNames('cal2', !monthOpen && 'cal2--day')} data-testid="calendar-page">
      <header className="cal2__head">
        <h1 className="visually-hidden">Календарь</h1>
        <button
          type="button"
          className="cal2__month"
          aria-label={monthOpen ? `${monthName}: вернуться к выбранному дню` : `Открыть месяц ${monthName}`}
          aria-expanded={monthOpen}
          data-testid="cal2-month-btn"
          data-usage="tap:calendar.month"
          onClick={() => {
            // Opening and closing both drop the leafed month, so the month opens on the selected
            // day's even if the side month had been leafed elsewhere.
            setMonthOpen(!monthOpen);
            setLeafedMonth(null);
          }}
        >
          <Icon name="back" size={22} />
          {monthName}
        </button>
        {!monthOpen && (
          <>
            <Button variant="secondary" size="sm" aria-label="Перейти на сегодня" onClick={() => goToDate(today)}>
              Сегодня
            </Button>
            <StepButton period="day" step={-1} onStep={shiftDay} />
            <StepButton period="day" step={1} onStep={shiftDay} />
            <IconButton
              className="cal2__add"
              aria-label="Добавить тренировку"
              onClick={() => addAt({ date, time: DEFAULT_SESSION_TIME })}
            >
              <Icon name="plus" size={22} />
            </IconButton>
          </>
        )}
      </header>

      {monthOpen && ownWorkoutsFailure}
      {monthOpen ? (
        monthView
      ) : (
        <div className="cal2__body">
          <div className="cal2__day">
            <WeekStrip
              {...marks}
              clientWorkoutDates={clientWorkouts.dates}
              week={addDays(date, weekOffset * 7)}
              onSelect={goToDate}
              onShiftWeek={(weeks) => setWeekOffset((offset) => offset + weeks)}
            />
            {partner && (
              <PartnerBar
                partner={partner}
                date={date}
                today={today}
                onPickWindow={(start) => {
                  // The window may lie on another day than the selected one. The grid receives a
                  // picked time without a date, so the page has to move to that day for the mark
                  // to stand in the right place.
                  goToDate(start.date);
                  addAt(start);
                }}
              />
            )}
            {ownWorkoutsFailure}
            <ClientOwnWorkoutsSection
              workouts={clientWorkouts.workouts.filter((workout) => workout.date === date)}
              onSaved={clientWorkouts.reload}
            />
            <div className="cal2__grid">
              <DayGrid
                {...{ date, today, twoColumns, items, scrolledDays, pickedTime }}
                onTapSlot={(time) => addAt({ date, time })}
                onTapItem={tapItem}
                onDropItem={dropItem}
                onSwipe={shiftDay}
              />
            </div>
          </div>
          {roomForMonth && <div className="cal2__side">{monthView}</div>}
        </div>
      )}
      {(clientWorkouts.loading || leafedWorkouts.loading) && (
        <p className="cal2__loading" role="status">
          Загружаем самостоятельные тренировки…
        </p>
      )}
      {sheets}
    </Page>
  );
}

/** A quiet line: without a network it stands here all day, and the hours need the room. */
function OwnWorkoutsFailure({ onRetry }: { readonly onRetry: () => void }) {
  return (
    <p className="row cal2__failure" role="alert" data-testid="cal2-own-error">
      <span className="grow">Не удалось загрузить самостоятельные тренировки — проверьте связь. </span>
      <Button variant="link" onClick={onRetry}>
        Повторить
      </Button>
    </p>
  );
}
