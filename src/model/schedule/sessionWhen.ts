import { formatDayMonth, formatPastDate } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';

/** «5 марта · 10:00»; in a history, which gives today, a day of another year has its year. */
export function formatSessionWhen({ date, time }: Pick<Session, 'date' | 'time'>, today?: LocalDate): string {
  return `${today ? formatPastDate(date, today) : formatDayMonth(date)} · ${time}`;
}
