import { formatDayMonth, formatPastDate } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';

type Timed = Pick<Session, 'date' | 'time' | 'fromNotebook'>;

/** «5 марта · 10:00»; in a history, which gives today, a day of another year has its year. */
export function formatSessionWhen(session: Timed, today?: LocalDate): string {
  const day = today ? formatPastDate(session.date, today) : formatDayMonth(session.date);
  return `${day} · ${sessionTimeText(session)}`;
}

/** A workout from a notebook has no time. */
export function sessionTimeText({ time, fromNotebook }: Pick<Timed, 'time' | 'fromNotebook'>): string {
  return fromNotebook ? 'из тетради' : time;
}
