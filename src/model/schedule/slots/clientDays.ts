/*
 * Gathers what one client's calendar shows: sets of marked dates for the month, and the list of
 * entries for a single day. Both combine sessions with the coach and workouts done alone, and both
 * keep to the given client. The marks also take in booking requests, which the day's list leaves
 * out.
 */
import { compareText } from '@/core/text/compareText';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session, SessionStatus } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { NONE } from '@/model/slices/sliceIndex';
import { clientOwnBusy } from './busyIntervals';

/** Of a day that has passed: a session that is still planned was never marked. */
const CLIENT_SESSION_STATUS_LABELS: Readonly<Record<SessionStatus, string>> = {
  done: 'проведена',
  solo: 'проведена',
  cancelled: 'отменена',
  no_show: 'пропуск',
  planned: 'не отмечена',
};

/** What the month view reads of a workout that the client does on his own. */
interface OwnWorkout {
  readonly clientId: string;
  readonly date: LocalDate;
  readonly exercises: readonly { readonly sets: readonly { readonly done: boolean }[] }[];
}

export interface ScheduleMarks {
  /** Upcoming, held or own. */
  readonly mine: ReadonlySet<LocalDate>;
  readonly upcoming: ReadonlySet<LocalDate>;
  readonly held: ReadonlySet<LocalDate>;
  readonly requested: ReadonlySet<LocalDate>;
  /** Own workouts without a done set. */
  readonly own: ReadonlySet<LocalDate>;
}

export function clientDayMarks(
  sessions: readonly Session[],
  clientWorkouts: readonly OwnWorkout[],
  requests: readonly BookingRequest[],
  clientId: string | null,
): ScheduleMarks {
  const his = clientId ? sessionsOfClient(sessions, clientId) : NONE;
  // Holds planned sessions and accepted offers without comparing them with today, so a past
  // session that is still planned marks its day here too.
  const upcoming = new Set(clientOwnBusy(sessions, requests, clientId).map(({ date }) => date));
  const held = new Set(his.filter(({ status }) => isHeldStatus(status)).map(({ date }) => date));
  const own = new Set<LocalDate>();
  for (const workout of clientWorkouts) {
    if (workout.clientId !== clientId) continue;
    const begun = workout.exercises.some(({ sets }) => sets.some((set) => set.done));
    // One done set is enough to count the workout as held; with none, or with no exercises, its
    // date goes to `own`. A date can be in both sets when it has two workouts.
    (begun ? held : own).add(workout.date);
  }
  const requested = new Set<LocalDate>();
  for (const request of requests) {
    // A pending wish to cancel asks for no new session, so it doesn't mark its day as requested.
    if (request.clientId === clientId && request.status === 'pending' && request.kind !== 'cancel') {
      requested.add(request.date);
    }
  }
  // Requested days stay out of `mine`, since nothing is agreed for them yet.
  return { mine: new Set([...upcoming, ...held, ...own]), upcoming, held, requested, own };
}

interface ClientDayItem {
  readonly time: TimeOfDay | null;
  readonly label: string;
}

export function clientDayItems(
  date: LocalDate,
  sessions: readonly Session[],
  clientWorkouts: readonly OwnWorkout[],
  clientId: string | null,
): ClientDayItem[] {
  // `filter` makes a new array, so sorting it leaves the order of the shared day index alone.
  const withCoach = sessionsOnDate(sessions, date)
    .filter((session) => session.clientId === clientId)
    .sort((a, b) => compareText(a.time, b.time))
    .map(({ time, status }) => ({ time, label: `Тренировка с тренером · ${CLIENT_SESSION_STATUS_LABELS[status]}` }));
  const alone = clientWorkouts
    .filter((workout) => workout.clientId === clientId && workout.date === date)
    .map(() => ({ time: null, label: 'Своя тренировка' }));
  // Own workouts have no time to sort by and follow the timed sessions in the order given.
  return [...withCoach, ...alone];
}
