/*
 * Lets the client turn the time that he is about to pick into a weekly series, by choosing further
 * weekdays and a number of weeks. The choice itself lives in the booking object, and each click
 * sends back just the part that changes. The dates that follow from it arrive ready-made with the
 * day and are used here only for the hint. Nothing is sent from here: that happens when a time is
 * picked elsewhere in the sheet.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { weekdayOf } from '@/core/dates/localDate';
import { countWithPlural } from '@/core/text/plural';
import type { BookingDay } from '@/model/client-app/bookingDay';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { BOOKING_SERIES_WEEKS, WEEKDAY_CHOICES } from '@/model/schedule/recurrence';
import { Chip } from '@/ui/controls/Chip';
import { Icon } from '@/ui/icons/Icon';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import type { ScheduleTools } from './scheduleTools';
import './WeeklyRepeat.css';

interface WeeklyRepeatProps extends Pick<ScheduleTools, 'booking' | 'seriesBusy'> {
  readonly day: BookingDay;
}

/** Turns the time that he picks into a series, which the coach gets as one request. */
export function WeeklyRepeat({ day, booking, seriesBusy }: WeeklyRepeatProps) {
  const { repeat, extraWeekdays, weeks } = booking.choice;
  const ownWeekday = weekdayOf(day.date);
  // Undefined when there are no dates, and the hint then leaves out its "до" part.
  const lastDate = day.seriesDates.at(-1);

  function toggleWeekday(weekday: number) {
    // The weekday of the open day belongs to the series anyway. It is drawn as active without
    // being in extraWeekdays, so a click on it must not add it there.
    if (weekday === ownWeekday) return;
    // The last argument is the wanted state: with 3 chosen, a click on 5 passes true to add it,
    // and a click on 3 passes false to take it out.
    booking.choose({ extraWeekdays: toggleInList(extraWeekdays, weekday, !extraWeekdays.includes(weekday)) });
  }

  // Switching the repeat off hides the rest but keeps the weekdays and weeks in the choice, so
  // they are back when it is switched on again. If the busy times fail to load, the choices stay
  // usable and a retry shows below them.
  return (
    <div className="stack stack--tight" data-testid="cs-repeat">
      <Chip
        active={repeat}
        icon={<Icon name="repeat" size={16} />}
        data-testid="cs-repeat-toggle"
        onClick={() => booking.choose({ repeat: !repeat })}
      >
        Повторять каждую неделю
      </Chip>
      {repeat && (
        <>
          <fieldset className="cs-repeat-days" aria-label="Дни недели">
            {WEEKDAY_CHOICES.map(({ label, value }) => (
              <Chip
                key={value}
                className="cs-repeat-days__day"
                active={value === ownWeekday || extraWeekdays.includes(value)}
                data-testid={`cs-repeat-day-${value}`}
                onClick={() => toggleWeekday(value)}
              >
                {label}
              </Chip>
            ))}
          </fieldset>
          <fieldset className="form-row" aria-label="На сколько недель">
            {BOOKING_SERIES_WEEKS.map((count) => (
              <Chip
                key={count}
                active={count === weeks}
                data-testid={`cs-repeat-weeks-${count}`}
                onClick={() => booking.choose({ weeks: count })}
              >
                {count} нед.
              </Chip>
            ))}
          </fieldset>
          <p className="small muted" data-testid="cs-repeat-hint">
            Выберите время — тренер получит одну заявку на{' '}
            {countWithPlural(day.seriesDates.length, 'тренировку', 'тренировки', 'тренировок')}
            {lastDate && ` до ${formatDayMonth(lastDate)}`}
          </p>
          {seriesBusy.failed && (
            <LoadFailure onRetry={seriesBusy.reload}>
              Не удалось узнать, какие даты заняты. Проверьте связь.
            </LoadFailure>
          )}
        </>
      )}
    </div>
  );
}
