import { formatDayMonth } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';

/** «5 марта · 10:00» */
export function formatSessionWhen({ date, time }: Pick<Session, 'date' | 'time'>): string {
  return `${formatDayMonth(date)} · ${time}`;
}
