import { formatDayList } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { type Diary, timeTakenBy } from './takenTime';

/**
 * «В это время: Дмитрий Волков», and of a series «В это время: Дмитрий Волков — 5, 12 марта; Отпуск — 19 марта».
 * Null when the coach is free. He may always go on.
 */
export function overlapWarning(
  sessions: readonly Session[],
  diary: Diary,
  isSeries = sessions.length > 1,
): string | null {
  const dates = new Map<string, LocalDate[]>();
  for (const session of sessions) {
    for (const name of timeTakenBy(session, diary)) dates.set(name, [...(dates.get(name) ?? []), session.date]);
  }
  if (dates.size === 0) return null;
  return isSeries
    ? `В это время: ${[...dates].map(([name, days]) => `${name} — ${formatDayList(days)}`).join('; ')}`
    : `В это время: ${[...dates.keys()].join(', ')}`;
}
