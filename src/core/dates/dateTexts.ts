import { daysWord } from '@/core/text/plural';
import {
  MONTH_NAMES,
  MONTH_NAMES_GENITIVE,
  MONTH_NAMES_PREPOSITIONAL,
  MONTH_NAMES_SHORT,
  WEEKDAY_NAMES,
} from './calendarNames';
import { addDays, daysBetween, splitLocalDate, toLocalDateString, weekdayOf } from './localDate';
import { HOUR_MS, localDateTime, MINUTE_MS, toLocalTimeString } from './timeOfDay';

const NBSP = '\u00a0';

type DateStyle = 'month' | 'short' | 'day' | 'full';

/**
 * «мар», «5 мар», «5 марта», «5 марта 2026»; day and month never part at a line end. What is no date stays as it is.
 * Given today, a short date tells its year when that is another one: «5 мар 2025».
 */
export function formatDateRu(date: string, style: DateStyle = 'full', today?: string): string {
  const { year, month, day } = splitLocalDate(date);
  const short = MONTH_NAMES_SHORT[month - 1];
  const genitive = MONTH_NAMES_GENITIVE[month - 1];
  if (!year || !day || !short || !genitive) return date;
  switch (style) {
    case 'month':
      return short === 'мая' ? 'май' : short;
    case 'short':
      return `${day}${NBSP}${short}${today && splitLocalDate(today).year !== year ? ` ${year}` : ''}`;
    case 'day':
      return `${day}${NBSP}${genitive}`;
    case 'full':
      return `${day}${NBSP}${genitive} ${year}`;
  }
}

/** «5 марта», with an ordinary space. */
export function formatDayMonth(date: string): string {
  return formatDateRu(date, 'day').replace(NBSP, ' ');
}

/** «5 марта», and outside this year «5 марта 2025»: years of work must not read as a few months. */
export function formatPastDate(date: string, today: string): string {
  return formatDateRu(date, date.slice(0, 4) === today.slice(0, 4) ? 'day' : 'full');
}

/** «5 февр», and outside this year «5 февр 2025». */
export function formatShortPastDate(date: string, today: string): string {
  const year = date.slice(0, 4);
  return year === today.slice(0, 4) ? formatShortDayMonth(date) : `${formatShortDayMonth(date)} ${year}`;
}

/** «5 марта», «3–9 марта», «28 февраля – 6 марта», and outside this year «3–9 марта 2025»; short also «3–9 мар». */
export function formatDateRange(from: string, to: string, today: string, style: 'day' | 'short' = 'day'): string {
  const [fromYear, toYear, thisYear] = [from, to, today].map((date) => date.slice(0, 4));
  const day = (date: string) => formatDateRu(date, style).replace(NBSP, ' ');
  if (fromYear !== toYear) return `${day(from)} ${fromYear} – ${day(to)} ${toYear}`;
  const year = toYear === thisYear ? '' : ` ${toYear}`;
  if (from === to) return `${day(to)}${year}`;
  const isOneMonth = from.slice(0, 7) === to.slice(0, 7);
  return `${isOneMonth ? `${splitLocalDate(from).day}–` : `${day(from)} – `}${day(to)}${year}`;
}

/** «5, 12, 19 марта, 2 апреля и ещё 3» */
export function formatDayList(dates: readonly string[], most = 6): string {
  const shown = dates.slice(0, most);
  const days = shown.map((date, index) => {
    const monthGoesOn = shown[index + 1]?.slice(0, 7) === date.slice(0, 7);
    return monthGoesOn ? splitLocalDate(date).day : formatDateRu(date, 'day');
  });
  return `${days.join(', ')}${dates.length > most ? ` и ещё ${dates.length - most}` : ''}`;
}

/** «Вторник, 5 марта» */
export function formatDayTitle(date: string): string {
  return `${WEEKDAY_NAMES[weekdayOf(date)]}, ${formatDayMonth(date)}`;
}

/** «март», of a date or of a month written YYYY-MM. */
export function formatMonthName(date: string): string {
  return MONTH_NAMES[splitLocalDate(date).month - 1]?.toLowerCase() ?? date;
}

/** «марте», of a date or of a month written YYYY-MM. */
export function monthNamePrepositional(date: string): string {
  return MONTH_NAMES_PREPOSITIONAL[splitLocalDate(date).month - 1] ?? date;
}

export function relativeDayLabel(date: string, today: string): string {
  if (date === today) return 'Сегодня';
  return date === addDays(today, 1) ? 'Завтра' : formatDayMonth(date);
}

export function formatDaysAgo(days: number): string {
  return ['сегодня', 'вчера'][days] ?? `${days} ${daysWord(days)} назад`;
}

/** «5 марта, 09:40», with the year when it isn't this one. */
export function formatMomentRu(instant: string | number, now: Date = new Date()): string {
  const moment = new Date(instant);
  if (Number.isNaN(moment.getTime())) return '';
  const year = moment.getFullYear() === now.getFullYear() ? '' : ` ${moment.getFullYear()}`;
  return `${formatDayMonth(toLocalDateString(moment))}${year}, ${toLocalTimeString(moment)}`;
}

/** «09:40», and of another day «5 марта, 09:40»: what waits on a device may be weeks old. */
export function formatTimeOrMoment(instant: string, now: Date): string {
  const moment = new Date(instant);
  const isToday = toLocalDateString(moment) === toLocalDateString(now);
  return isToday ? toLocalTimeString(moment) : formatMomentRu(instant, now);
}

/** The countdown to a start; empty once it has come. */
export function formatTimeUntil(date: string, time: string, now: Date): string {
  const gap = localDateTime(date, time).getTime() - now.getTime();
  if (!(gap > 0)) return '';
  const minutes = Math.ceil(gap / MINUTE_MS);
  if (minutes < 60) return `через ${minutes} мин`;
  const hours = Math.round(gap / HOUR_MS);
  const days = daysBetween(toLocalDateString(now), date);
  return hours < 24 || days === 0 ? `через ${hours} ч` : `через ${days} ${daysWord(days)}`;
}

const MONTHS_AFTER_DAY = 'янв февр мар апр мая июн июл авг сент окт нояб дек'.split(' ');

/** «5 февр», «5 мая». */
export function formatShortDayMonth(date: string): string {
  const { month, day } = splitLocalDate(date);
  return `${day} ${MONTHS_AFTER_DAY[month - 1]}`;
}
