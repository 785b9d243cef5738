import { formatTimeOrMoment } from '@/core/dates/dateTexts';
import { addDays } from '@/core/dates/localDate';
import { weekStart } from '@/core/dates/weeksAndMonths';
import type { AppState } from '@/model/records/appState';
import type { PartnerScheduleItem } from '@/model/records/partner';
import type { Instant, LocalDate } from '@/model/records/values';

type NamedItem = Pick<PartnerScheduleItem, 'kind' | 'clientName' | 'title'>;

/** Four whole weeks, the date's week being the second: every day of one week asks for the same window. */
export function partnerScheduleWindow(date: LocalDate): { from: LocalDate; to: LocalDate } {
  const from = addDays(weekStart(date), -7);
  return { from, to: addDays(from, 27) };
}

export function partnerItemLabel(item: NamedItem): string {
  switch (item.kind) {
    case 'session':
      return item.clientName || 'Занято';
    case 'event':
      return item.title || 'Недоступно';
    case 'leave':
      return 'Не работает';
  }
}

/** The coach's books with what his work partner has put into both calendars: it takes up the time of both. */
export function withSharedEvents<Books extends Pick<AppState, 'coachEvents'>>(
  books: Books,
  items: readonly PartnerScheduleItem[],
): Books {
  const events = items.flatMap((item, place) => {
    const { date, time, durationMin } = item;
    const event = { id: `partner-${place}`, title: partnerItemLabel(item), date, durationMin: durationMin ?? 60 };
    return item.shared && time ? { ...event, time, createdAt: '' } : [];
  });
  return events.length > 0 ? { ...books, coachEvents: [...books.coachEvents, ...events] } : books;
}

/** The answer to a tap on an item, which opens nothing. */
export function partnerItemToast(item: NamedItem, partnerName: string, timeLabel: string): string {
  const what = item.kind === 'session' ? 'тренировка' : item.title || 'недоступно';
  return `${partnerName}: ${item.kind === 'leave' ? 'не работает' : `${what} ${timeLabel}`} · только просмотр`;
}

/** Stands beside a schedule that comes from the device's copy. */
export function partnerCacheStamp(savedAt: Instant, now: Date): string {
  return `нет сети · на ${formatTimeOrMoment(savedAt, now)}`;
}
