import { formatDayList } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { type CoachEventValues, eventOverlapsPlannedSession } from '@/model/schedule/calendar/coachEvents';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { type Diary, nearDates, timeTakenBy } from './takenTime';

interface NamedDay {
  readonly name: string;
  readonly date: LocalDate;
}

/**
 * «В это время: Дмитрий Волков», and of a series «В это время: Дмитрий Волков — 5, 12 марта; Отпуск — 19 марта».
 * Null when the coach is free. He may always go on.
 */
export function overlapWarning(
  sessions: readonly Session[],
  diary: Diary,
  isSeries = sessions.length > 1,
): string | null {
  const taken = sessions.flatMap((session) =>
    timeTakenBy(session, diary).map((name) => ({ name, date: session.date })),
  );
  return takenText(taken, isSeries);
}

/** Whose sessions an event would take up on these dates, in the same words. Null also where clients may train then. */
export function eventOverlapWarning(
  event: CoachEventValues,
  dates: readonly LocalDate[],
  { sessions, clients }: Pick<Diary, 'sessions' | 'clients'>,
): string | null {
  const cards = byId(clients);
  const booked = dates.flatMap((date) =>
    nearDates(date)
      .flatMap((near) => sessionsOnDate(sessions, near))
      .filter((session) => eventOverlapsPlannedSession(event, { date, time: event.time }, [session]))
      .map((session) => ({ name: sessionTitle(session, cards), date })),
  );
  return takenText(booked, dates.length > 1);
}

function takenText(taken: readonly NamedDay[], isSeries: boolean): string | null {
  if (taken.length === 0) return null;
  return `В это время: ${isSeries ? daysByName(taken).join('; ') : taken.map(({ name }) => name).join(', ')}`;
}

/** «Дмитрий Волков — 5, 12 марта» for each client who is booked on these days, the earliest first. */
export function bookedDuring(
  start: LocalDate,
  end: LocalDate,
  { sessions, clients }: Pick<Diary, 'sessions' | 'clients'>,
): readonly string[] {
  const cards = byId(clients);
  return daysByName(
    sessions
      .filter(({ status, date }) => status === 'planned' && date >= start && date <= end)
      .sort(compareByDateTime)
      .map((session) => ({ name: sessionTitle(session, cards), date: session.date })),
  );
}

function daysByName(named: readonly NamedDay[]): readonly string[] {
  return Array.from(
    groupBy(named, ({ name }) => name),
    ([name, days]) => `${name} — ${formatDayList([...new Set(days.map(({ date }) => date))])}`,
  );
}
