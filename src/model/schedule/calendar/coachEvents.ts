/*
 * Checks a coach's event, spreads it over the dates of a series, and words the questions asked
 * before it is moved or deleted. The repeat settings go through `eventSeriesError` first; the
 * dates from `eventSeriesDates` then go to `eventsOnDates`, which makes the values for each event.
 * That function creates no ids for the events themselves, just for their group and sharing. A move
 * is tested against the planned sessions separately.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { isValidLocalDate } from '@/core/dates/localDate';
import { isBlank } from '@/core/text/isBlank';
import { isImportedSession } from '@/model/money/charges/contractChoice';
import type { CoachEvent } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { recurrenceDates } from '@/model/schedule/recurrence';
import { endsBeforeStart, lacksWeekdays, type RepeatSettings } from '@/model/schedule/repeatSettings';
import type { Moment } from '@/model/sessions/sessionOrder';
import { sessionsOverlap } from '@/model/sessions/sessionsOverlap';

export type CoachEventValues = Omit<CoachEvent, 'id' | 'createdAt'>;

const EVENT_SERIES_LIMIT = 200;

const EVENT_DURATION_CHOICES: readonly { readonly minutes: number; readonly label: string }[] = [
  { minutes: 30, label: '30 минут' },
  { minutes: 60, label: '1 час' },
  { minutes: 90, label: '1 час 30 минут' },
  { minutes: 120, label: '2 часа' },
  { minutes: 180, label: '3 часа' },
  { minutes: 240, label: '4 часа' },
  { minutes: 480, label: '8 часов' },
];

/** Opening an event of an unusual length must not change it. */
export function eventDurationChoices(minutes: number): typeof EVENT_DURATION_CHOICES {
  // An unusual length is added at the end of the list: 45 gives the extra choice «45 минут».
  if (EVENT_DURATION_CHOICES.some((choice) => choice.minutes === minutes)) return EVENT_DURATION_CHOICES;
  return [...EVENT_DURATION_CHOICES, { minutes, label: `${minutes} минут` }];
}

export function coachEventErrors(values: CoachEventValues): Partial<Record<'title' | 'date' | 'time', string>> {
  // Spreading `false` adds no key, so a valid event yields an object without entries.
  return {
    ...(isBlank(values.title) && { title: 'Введите название' }),
    ...(!isValidLocalDate(values.date) && { date: 'Выберите дату' }),
    ...(!values.time && { time: 'Выберите время' }),
  };
}

export function eventSeriesDates(start: LocalDate, repeat: RepeatSettings): LocalDate[] {
  // One date beyond the limit is asked for, so that a series that is too long can be told from one
  // of exactly 200 without listing it whole.
  return recurrenceDates(start, repeat, EVENT_SERIES_LIMIT + 1);
}

export function eventSeriesError(start: LocalDate, repeat: RepeatSettings): string | null {
  // The settings are judged before the dates are counted, so the message names the setting to
  // change.
  if (lacksWeekdays(repeat)) return 'Выберите дни недели';
  if (endsBeforeStart(repeat, start)) return 'Дата окончания — не раньше даты мероприятия';
  const { length } = eventSeriesDates(start, repeat);
  if (length === 0) return 'Ни одной даты — проверьте дни недели';
  return length > EVENT_SERIES_LIMIT ? `Больше ${EVENT_SERIES_LIMIT} мероприятий — сократите срок` : null;
}

/** One event for each date. Every member of a shared series is shared by an id of its own. */
export function eventsOnDates(
  values: CoachEventValues,
  dates: readonly LocalDate[],
  newId: (prefix: string) => string,
): CoachEventValues[] {
  // A single date makes no series, so no new ids are created and a given `sharedId` stays as it
  // is. With no dates the event keeps its own.
  if (dates.length <= 1) return [{ ...values, date: dates[0] ?? values.date }];
  // Made once, outside the loop, because the members are tied together by having the same group
  // id.
  const recurrenceGroupId = newId('evs');
  return dates.map((date) => ({
    ...values,
    date,
    recurrenceGroupId,
    ...(values.sharedId && { sharedId: newId('cev') }),
  }));
}

export function eventOverlapsPlannedSession(
  event: CoachEventValues,
  to: Moment,
  sessions: readonly Session[],
): boolean {
  // An event that leaves its time open for booking may stand beside sessions, so it cannot
  // collide.
  if (event.allowBooking) return false;
  // The event's own date and time play no part here, just the place it goes to. Lengths are stored
  // in minutes but compared in hours: 90 becomes 1.5.
  const moved = { ...to, durationHours: event.durationMin / 60 };
  return sessions.some(
    (session) => session.status === 'planned' && !isImportedSession(session) && sessionsOverlap(moved, session),
  );
}

export function eventMoveMessage(event: CoachEvent, to: Moment): string {
  const when = ({ date, time }: Moment) => `${formatDayMonth(date)}, ${time}`;
  // The notes on the series and the partner are undefined when they do not apply, and the filter
  // removes them before joining.
  return [
    `«${event.title}»: ${when(event)} → ${when(to)}. Длительность — ${event.durationMin} мин.`,
    event.recurrenceGroupId && 'Перенесётся только это мероприятие серии.',
    event.sharedId && 'Время изменится и в календаре партнёра.',
  ]
    .filter(Boolean)
    .join(' ');
}

/** `seriesSize` is given when the later events of the series go too. */
export function eventDeleteMessage({ sharedId }: CoachEventValues, seriesSize?: number): string {
  // The size is compared with undefined, so the count is shown even when a single event is left in
  // the series.
  const series = seriesSize === undefined ? '' : `Мероприятий в серии с этого дня: ${seriesSize}. `;
  return `${series}Время снова станет свободным для записи клиентов.${sharedId ? ' Удалится и в календаре партнёра.' : ''}`;
}
