import { formatDayList } from '@/core/dates/dateTexts';
import { formatSessionTimeRange, sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { ownSessionThen } from '@/model/schedule/overlaps/takenTime';
import { compareByDateTime, isSameTime } from '@/model/sessions/sessionOrder';
import { type SessionBooks, sessionFromBookingRequest } from './requestSession';

interface Granted {
  readonly request: BookingRequest;
  readonly session: Session;
}

/** What the coach's yes comes to. Nobody is booked twice for one hour. */
interface RequestAnswer {
  /** With the sessions as they are to be written. */
  readonly booked: readonly Granted[];
  /** The client has this very session already, so his request is granted by that one. */
  readonly standing: readonly Granted[];
  /** At the time that he asks for he is in the middle of another session, which is given here. */
  readonly impossible: readonly Granted[];
}

/** Leaves out requests whose session is gone or no longer planned. Several are a series, and stay one in the calendar. */
export function answerToRequests(
  requests: readonly BookingRequest[],
  books: SessionBooks & Pick<AppState, 'availabilityRules'>,
): RequestAnswer {
  const answer = { booked: [] as Granted[], standing: [] as Granted[], impossible: [] as Granted[] };
  const [first, second] = requests;
  // A repeated answer has to make the same series.
  const series = first?.kind === 'book' && second ? { recurrenceGroupId: first.id.replace(/^br-/, 'rg-') } : undefined;
  for (const request of requests) {
    const session = sessionFromBookingRequest(request, books);
    if (!session) continue;
    const own = ownSessionThen(session, books);
    if (!own) answer.booked.push({ request, session: { ...session, ...series } });
    else (isAskedFor(request, session, own) ? answer.standing : answer.impossible).push({ request, session: own });
  }
  return answer;
}

/** When he is not booked again: «5, 12 марта», of a single request «15:30–17:00»; null when all are booked. */
export function ownSessionsText({ booked, standing, impossible }: RequestAnswer): string | null {
  const own = [...standing, ...impossible].map(({ session }) => session).sort(compareByDateTime);
  const [first] = own;
  if (!first) return null;
  const isSingle = booked.length + own.length === 1;
  return isSingle ? formatSessionTimeRange(first) : formatDayList(own.map(({ date }) => date));
}

function isAskedFor({ kind }: BookingRequest, session: Session, own: Session): boolean {
  return kind === 'book' && isSameTime(session, own) && sessionUnits(session) === sessionUnits(own);
}
