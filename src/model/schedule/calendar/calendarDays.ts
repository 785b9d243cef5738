/*
 * Picks and words what a calendar shows for a day, a week or a month. The coach's own workouts are
 * turned into sessions first, so that they can be filtered, sorted and cut together with the
 * clients' sessions by the same code. Marks, lists and the upcoming few are computed from the
 * timetable passed in, with the current day or moment given by the caller where it matters.
 * Clients' own workouts take a separate path, with a date range and a filter of their own.
 */
import { MONTH_NAMES, WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, splitLocalDate, toLocalDateString, weekdayOf } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { shiftMonthStart } from '@/core/dates/weeksAndMonths';
import { compareText } from '@/core/text/compareText';
import { isImportedSession } from '@/model/money/charges/contractChoice';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session, SessionStatus } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { memoized } from '@/model/slices/memoized';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';
import { clientWorkoutStatus } from '@/model/workouts/client/clientWorkoutStatus';
import { coachWorkoutAsSession } from '@/model/workouts/coach/coachWorkoutView';

export type Timetable = Pick<AppState, 'sessions' | 'coachWorkouts'>;

const UPCOMING_LIMIT = 5;

const ownWorkoutsByDate = sliceIndex((workout: CoachWorkout) => workout.date);

export function coachWorkoutsOnDate(workouts: readonly CoachWorkout[], date: LocalDate): readonly CoachWorkout[] {
  return ownWorkoutsByDate(workouts).get(date) ?? NONE;
}

/**
 * The inner arrow hands over the workout alone; `map` given the function directly would also pass
 * the index as a second argument.
 */
export const coachWorkoutsAsSessions = memoized((workouts: readonly CoachWorkout[]): readonly Session[] =>
  workouts.map((workout) => coachWorkoutAsSession(workout)),
);

interface DayMarks {
  readonly hasSessions: boolean;
  /** The day is over, and a session of it is still planned. */
  readonly unclosed: boolean;
  /** The coach trains himself. */
  readonly personal: boolean;
}

export function dayMarks({ sessions, coachWorkouts }: Timetable, date: LocalDate, today: LocalDate): DayMarks {
  // `hasSessions` counts cancelled sessions too, while a cancelled workout of the coach leaves no
  // personal mark. A session still planned today does not make the day unclosed, because the date
  // must be earlier than today.
  const ofDay = sessionsOnDate(sessions, date);
  return {
    hasSessions: ofDay.length > 0,
    unclosed: date < today && ofDay.some(({ status }) => status === 'planned'),
    personal: coachWorkoutsOnDate(coachWorkouts, date).some(({ status }) => status !== 'cancelled'),
  };
}

/** One that starts this very minute is still ahead. */
export function upcomingSessions({ sessions, coachWorkouts }: Timetable, now: Date): Session[] {
  const moment = { date: toLocalDateString(now), time: toLocalTimeString(now) };
  const isAhead = (session: Session) => session.status === 'planned' && compareByDateTime(session, moment) >= 0;
  // The two lists are joined before the cut, so the limit holds for both together. The spread
  // makes a new array, and sorting it leaves the state's own list in its order.
  return [...sessions.filter(isAhead), ...coachWorkoutsAsSessions(coachWorkouts).filter(isAhead)]
    .sort(compareByDateTime)
    .slice(0, UPCOMING_LIMIT);
}

/**
 * Sessions with another status, such as a no-show, appear under 'all' alone.
 */
export type StatusFilter = 'all' | Extract<SessionStatus, 'planned' | 'done' | 'cancelled'>;

/** The clients' sessions and the coach's own workouts of a day, by time. */
export function listedSessions({ sessions, coachWorkouts }: Timetable, date: LocalDate, filter: StatusFilter) {
  // Both lists are of one date, so the time is enough to order them.
  return [...sessionsOnDate(sessions, date), ...coachWorkoutsAsSessions(coachWorkoutsOnDate(coachWorkouts, date))]
    .filter((session) => isListed(session, filter))
    .sort((a, b) => compareText(a.time, b.time));
}

export function hasListedSessions({ sessions, coachWorkouts }: Timetable, filter: StatusFilter): boolean {
  return [sessions, coachWorkoutsAsSessions(coachWorkouts)].some((list) => list.some((one) => isListed(one, filter)));
}

function isListed(session: Session, filter: StatusFilter): boolean {
  // Imported history stays hidden under 'all' as well, so a day that holds nothing else lists as
  // empty.
  return !isImportedSession(session) && (filter === 'all' || session.status === filter);
}

/** A month with the days of its neighbours that share a week with it. */
export function clientWorkoutsRange(monthStart: LocalDate): { from: LocalDate; to: LocalDate } {
  // Six days back suffice when the month begins on a Sunday. Five days past the next month's first
  // suffice when it ends on a Monday: 31 March 2025 is one, and its week ends on 6 April.
  return { from: addDays(monthStart, -6), to: addDays(shiftMonthStart(monthStart, 1), 5) };
}

/** What the clients have really done or begun; their plans are their own business. */
export function shownClientWorkouts(
  workouts: readonly ClientWorkout[],
  clients: readonly Client[],
  today: LocalDate,
): ClientWorkout[] {
  return workouts.filter((workout) => {
    const client = byId(clients).get(workout.clientId);
    // A workout whose client is not in the list is left out like that of a deleted client. Dates
    // are compared as text, which works because the year comes first.
    if (!client || client.status === 'deleted' || workout.date > today) return false;
    // A start is enough, whatever the status says; without one the workout must count as done.
    return Boolean(workout.startedAt) || clientWorkoutStatus(workout, today) === 'done';
  });
}

/** «Пн 3» */
export function shortDayLabel(date: LocalDate): string {
  return `${WEEKDAY_SHORT_NAMES[weekdayOf(date)]} ${splitLocalDate(date).day}`;
}

/** «Март 2025» */
export function monthTitle(date: LocalDate): string {
  const { year, month } = splitLocalDate(date);
  // Months are numbered from 1 and the array from 0.
  return `${MONTH_NAMES[month - 1]} ${year}`;
}

/** «3–9 марта 2025», «29 декабря – 4 января 2026» */
export function formatWeekRange(monday: LocalDate): string {
  const sunday = addDays(monday, 6);
  const [first, last] = [splitLocalDate(monday), splitLocalDate(sunday)];
  // Comparing months without years is enough, as seven days cannot reach the same month of another
  // year. The year printed is that of the Sunday.
  const from = first.month === last.month ? `${first.day}–` : `${formatDayMonth(monday)} – `;
  return `${from}${formatDayMonth(sunday)} ${last.year}`;
}
