/*
 * Draws one month as a grid of day buttons, with a header to step between months and a legend
 * below. Each cell joins two sources: the day's state, which sets its look and helps decide
 * whether it opens, and the marks, sets of dates that become dots and a pair icon. One table of
 * dots feeds the cells, their spoken text and the legend, which keeps the three in step. Nothing
 * is stored here: the parent owns the month and the selected day and hears of changes through
 * callbacks.
 */
import { WEEKDAY_SHORT_NAMES_MON_FIRST } from '@/core/dates/calendarNames';
import { splitLocalDate } from '@/core/dates/localDate';
import { monthGridMondayFirst, shiftMonthStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';
import { monthTitle } from '@/model/schedule/calendar/calendarDays';
import type { ScheduleMarks } from '@/model/schedule/slots/clientDays';
import type { DayState } from '@/model/schedule/slots/dayStates';
import { classNames } from '@/ui/classNames';
import { PeriodStepper } from '@/ui/controls/PeriodStepper';
import { Icon } from '@/ui/icons/Icon';
import './MonthGrid.css';

/**
 * The pair dates are added apart from the other marks because they show as an icon and not as a
 * dot.
 */
type Marks = ScheduleMarks & { readonly pair: ReadonlySet<LocalDate> };

interface MonthGridProps {
  /** The first day of the month. */
  readonly first: LocalDate;
  readonly today: LocalDate;
  readonly selected: LocalDate | undefined;
  /** Undefined while the coach's busy time is on its way. */
  readonly states: ReadonlyMap<LocalDate, DayState> | undefined;
  readonly marks: Marks;
  readonly onOpen: (date: LocalDate) => void;
}

/**
 * The order here is the order of the dots in a cell, of the spoken words and of the legend. Each
 * mark must be a key of Marks and also ends up in a CSS class, so a new entry needs a matching
 * style. The const assertion keeps the literal names that the lookup by mark relies on.
 */
const DOTS = [
  { mark: 'upcoming', testId: 'cs-day-mine', legend: 'ваша тренировка', spoken: 'ваша тренировка' },
  { mark: 'own', testId: 'cs-day-own', legend: 'своя тренировка', spoken: 'своя тренировка' },
  { mark: 'held', testId: 'cs-day-held', legend: 'проведена', spoken: 'тренировка проведена' },
  {
    mark: 'requested',
    testId: 'cs-day-requested',
    legend: 'заявка ждёт подтверждения',
    spoken: 'заявка ждёт подтверждения',
  },
] as const;

/**
 * The new month is counted from the one on show and passed up; the heading changes only when the
 * parent sends back another first day.
 */
export function MonthHead({
  first,
  onChange,
}: Pick<MonthGridProps, 'first'> & { onChange: (first: LocalDate) => void }) {
  return (
    <PeriodStepper
      period="month"
      back={{ testId: 'cs-prev-month' }}
      forward={{ testId: 'cs-next-month' }}
      onStep={(months) => onChange(shiftMonthStart(first, months))}
    >
      <h2 data-testid="cs-month-label">{monthTitle(first)}</h2>
    </PeriodStepper>
  );
}

/**
 * What is left in the rest object, that is today, the selection, the marks and the open callback,
 * goes to the day cells unchanged.
 */
export function MonthGrid({ first, states, ...cell }: MonthGridProps) {
  const { year, month } = splitLocalDate(first);
  // The weeks are laid end to end, with null for places outside the month. The index of the first
  // day then gives its column: a month that starts on a Wednesday has two nulls before it, so the
  // index is 2 and the column 3.
  const cells = monthGridMondayFirst(year, month).flat();
  // Only real dates get an element, as the column of the first one shifts the rest. While the
  // states load, the same dates get placeholders, so the grid keeps its size. Once loaded, a date
  // missing from the map counts as 'off'.
  const dates = cells.filter((date) => date !== null);
  return (
    <>
      <div className="cs-grid" aria-busy={!states} style={{ '--first-column': cells.indexOf(first) + 1 }}>
        {WEEKDAY_SHORT_NAMES_MON_FIRST.map((name) => (
          <span key={name} className="cs-grid__weekday" aria-hidden="true">
            {name}
          </span>
        ))}
        {dates.map((date) =>
          states ? (
            <ScheduleDayCell key={date} date={date} state={states.get(date) ?? 'off'} {...cell} />
          ) : (
            <span key={date} className="cs-day cs-day--loading" />
          ),
        )}
      </div>
      <Legend dates={dates} marks={cell.marks} />
    </>
  );
}

interface DayCellProps extends Omit<MonthGridProps, 'first' | 'states'> {
  readonly date: LocalDate;
  readonly state: DayState;
}

function ScheduleDayCell({ date, state, today, selected, marks, onOpen }: DayCellProps) {
  const dots = DOTS.filter(({ mark }) => marks[mark].has(date));
  const isPair = marks.pair.has(date);
  // From today on, the state alone decides: free and full days open. A past day opens by its state
  // too, or when the client has something of his own on it, so that the sheet can list it.
  const opens = state === 'free' || state === 'full' || (date < today && marks.mine.has(date));
  // Dots and the icon mean nothing to a screen reader, so their meaning follows the day number as
  // hidden text: an upcoming shared session on the 12th reads "12, ваша тренировка, вдвоём".
  const spoken = [...dots.map((dot) => dot.spoken), ...(isPair ? ['вдвоём'] : [])];
  return (
    <button
      type="button"
      className={classNames(
        'cs-day',
        `cs-day--${state}`,
        marks.upcoming.has(date) && date >= today && 'cs-day--mine',
        date === today && 'cs-day--today',
        date === selected && 'cs-day--selected',
      )}
      disabled={!opens}
      aria-current={date === today ? 'date' : undefined}
      data-testid={`cs-day-${date}`}
      onClick={() => onOpen(date)}
    >
      {isPair && (
        <span className="cs-day__pair" data-testid="cs-day-pair">
          <Icon name="clients" size={12} />
        </span>
      )}
      {splitLocalDate(date).day}
      <span className="cs-day__dots">
        {dots.map(({ mark, testId }) => (
          <span key={mark} className={`cs-dot cs-dot--${mark}`} data-testid={testId} />
        ))}
      </span>
      {spoken.length > 0 && <span className="visually-hidden">, {spoken.join(', ')}</span>}
    </button>
  );
}

/** Names only what this month shows. */
function Legend({ dates, marks }: { readonly dates: readonly LocalDate[]; readonly marks: Marks }) {
  // The sets may hold dates of other months, so a mark counts only if one of the dates on show has
  // it.
  const isShown = (mark: keyof Marks) => dates.some((date) => marks[mark].has(date));
  const dots = DOTS.filter(({ mark }) => isShown(mark));
  // This looks at the dots alone, so the pair entry appears only together with at least one dot
  // entry.
  if (dots.length === 0) return null;
  return (
    <ul className="cs-legend" data-testid="cs-legend">
      {dots.map(({ mark, legend }) => (
        <li key={mark}>
          <span className={`cs-dot cs-dot--${mark}`} />
          {legend}
        </li>
      ))}
      {isShown('pair') && (
        <li>
          <Icon name="clients" size={14} />
          вдвоём
        </li>
      )}
    </ul>
  );
}
