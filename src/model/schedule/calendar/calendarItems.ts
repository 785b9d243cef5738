import { addHoursToTime, MINUTES_PER_DAY, minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { isImportedSession } from '@/model/money/charges/contractChoice';
import { formatSessionTimeRange, sessionUnits } from '@/model/money/sessionUnits';
import { partnerItemLabel } from '@/model/partner/partnerSchedule';
import type { Client } from '@/model/records/client';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { PartnerScheduleItem } from '@/model/records/partner';
import type { CoachEvent } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { COACH_SELF_CLIENT_ID, coachWorkoutAsSession } from '@/model/workouts/coach/coachWorkoutView';

export const COACH_WORKOUT_NAME = 'Моя тренировка';
const GRID_START_MINUTES = 6 * 60;
/** What stays in sight above the hour to which the grid scrolls. */
export const MARGIN_MINUTES = 30;

/** One block of the day grid. */
export type CalendarItem = {
  readonly id: string;
  readonly title: string;
  readonly timeLabel: string;
  /** Minutes of the wall clock, so a change of the clock moves nothing. The end is midnight at the latest. */
  readonly start: number;
  readonly end: number;
  readonly draggable: boolean;
} & (
  | {
      readonly kind: 'session' | 'own';
      readonly session: Session;
      readonly gender: Client['gender'] | undefined;
      /** Another client trains at the same time. */
      readonly shared: boolean;
    }
  | { readonly kind: 'event' }
  | { readonly kind: 'partner'; readonly partnerItem: PartnerScheduleItem }
);

export function sessionTitle(
  { clientId }: Pick<Session, 'clientId'>,
  clients: ReadonlyMap<string, Client>,
  unknown = 'Клиент',
): string {
  return clientId === COACH_SELF_CLIENT_ID ? COACH_WORKOUT_NAME : (clients.get(clientId)?.name ?? unknown);
}

export function sessionCalendarItems(
  sessions: readonly Session[],
  clients: ReadonlyMap<string, Client>,
): CalendarItem[] {
  const shown = sessions.filter((session) => !isImportedSession(session));
  const standing = shown.filter(({ status }) => status !== 'cancelled');
  const isShared = ({ status, date, time, clientId }: Session) =>
    status !== 'cancelled' &&
    standing.some((other) => other.date === date && other.time === time && other.clientId !== clientId);

  return shown.map((session) => ({
    kind: session.clientId === COACH_SELF_CLIENT_ID ? 'own' : 'session',
    id: session.id,
    title: sessionTitle(session, clients),
    timeLabel: formatSessionTimeRange(session),
    ...span(session.time, sessionUnits(session) * 60),
    draggable: session.status === 'planned',
    session,
    gender: clients.get(session.clientId)?.gender,
    shared: isShared(session),
  }));
}

export function coachWorkoutCalendarItems(workouts: readonly CoachWorkout[]): CalendarItem[] {
  return sessionCalendarItems(
    workouts.map((workout) => coachWorkoutAsSession(workout)),
    new Map(),
  );
}

export function coachEventCalendarItems(events: readonly CoachEvent[]): CalendarItem[] {
  return events.map(({ id, title, time, durationMin }) => ({
    kind: 'event',
    id,
    title,
    timeLabel: rangeLabel(time, durationMin),
    ...span(time, durationMin),
    draggable: true,
  }));
}

export function partnerColumnItems(items: readonly PartnerScheduleItem[], date: LocalDate): CalendarItem[] {
  return items
    .filter((item) => item.date === date)
    .map((item, index) => {
      const time = item.time ?? minutesToTime(GRID_START_MINUTES);
      const minutes = item.time ? (item.durationMin ?? 60) : MINUTES_PER_DAY - GRID_START_MINUTES;
      return {
        kind: 'partner',
        id: `partner-${date}-${index}`,
        title: partnerItemLabel(item),
        timeLabel: partnerTimeLabel(item, rangeLabel(time, minutes)),
        ...span(time, minutes),
        draggable: false,
        partnerItem: item,
      };
    });
}

/** The hour at which the grid begins: six in the morning, or earlier on a day that would hide something above it. */
export function gridStartMinutes(items: readonly CalendarItem[]): number {
  return Math.min(GRID_START_MINUTES, ...items.map(({ start }) => start - (start % 60)));
}

/** An hour before now, so that the session which is running is in sight. */
export function firstScrollMinutes(now: Date, gridStart: number): number {
  const hour = Math.max(gridStart, (now.getHours() - 1) * 60);
  // In the grid's first hour that would be now itself, and the edge would cut off its mark.
  return now.getHours() * 60 === hour ? hour : hour + now.getMinutes();
}

/** Another day than today opens at its first entry. Nothing on an empty day. */
export function firstEntryMinutes(items: readonly CalendarItem[], gridStart: number): number | null {
  const own = items.filter(
    (item) => item.kind !== 'partner' && !('session' in item && item.session.status === 'cancelled'),
  );
  const starts = (own.length > 0 ? own : items).map(({ start }) => start);
  return starts.length > 0 ? Math.max(gridStart, Math.min(...starts) - MARGIN_MINUTES) : null;
}

/** What a screen reader says. */
export function calendarItemLabel(item: CalendarItem): string {
  const lead = `${item.title}, ${item.timeLabel}`;
  switch (item.kind) {
    case 'partner':
      return `${lead}, расписание партнёра`;
    case 'event':
      return `${lead}, мероприятие`;
    case 'session':
    case 'own':
      return `${lead}, ${SESSION_STATUS_LABELS[item.session.status].label}${item.shared ? ', вдвоём' : ''}`;
  }
}

function partnerTimeLabel({ kind, time, durationMin }: PartnerScheduleItem, range: string): string {
  if (kind === 'leave') return 'весь день';
  return kind === 'session' && (durationMin ?? 60) === 60 ? (time ?? '') : range;
}

function rangeLabel(time: string, minutes: number): string {
  return `${time}–${addHoursToTime(time, minutes / 60)}`;
}

function span(time: string, minutes: number): { start: number; end: number } {
  const start = timeToMinutes(time);
  return { start, end: Math.min(start + minutes, MINUTES_PER_DAY) };
}
