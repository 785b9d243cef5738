/** A client's sessions with his coach as his lists show them. */
import { compareText } from '@/core/text/compareText';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionTimeText } from '@/model/schedule/sessionWhen';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { isSetNotSkipped, setsOfSession } from '@/model/workouts/session/sessionSets';
import type { ClientBundle } from './clientBundle';

type Records = Pick<ClientBundle, 'sessions' | 'programs' | 'workoutSets' | 'exercises'>;

export interface ClientSessionRow extends Pick<Session, 'date' | 'time' | 'status'> {
  readonly sessionId: string;
  readonly programName: string | null;
  readonly dayName: string | null;
  /** Of what was done, in the order in which it was done. */
  readonly muscleGroups: readonly string[];
  /** Any set is recorded, even a skipped one. */
  readonly hasFact: boolean;
}

/** The upcoming ones earliest first, the past ones latest first. */
export function clientSessionRows(
  records: Records,
  clientId: string,
  today: LocalDate,
): { readonly upcoming: ClientSessionRow[]; readonly past: ClientSessionRow[] } {
  const rows = sessionsOfClient(records.sessions, clientId)
    .toSorted(compareByDateTime)
    .map((session) => sessionRow(session, records));
  return {
    upcoming: rows.filter((row) => isUpcomingSession(row, today)),
    past: rows.filter((row) => !isUpcomingSession(row, today)).reverse(),
  };
}

/** A cancelled session stays among the upcoming ones until its day has passed. */
function isUpcomingSession({ status, date }: Pick<Session, 'status' | 'date'>, today: LocalDate): boolean {
  return !isHeldStatus(status) && status !== 'no_show' && date >= today;
}

/** «Сила · День А», or the muscle groups where there is no day. May be empty. */
export function workoutSubtitle({ programName, dayName, muscleGroups }: ClientSessionRow): string {
  return [programName, ...(dayName ? [dayName] : muscleGroups)].filter(Boolean).join(' · ');
}

function sessionRow(session: Session, { programs, workoutSets, exercises }: Records): ClientSessionRow {
  const { id: sessionId, date, status } = session;
  const { program, day } = programDayOfSession(programs, session);
  const sets = setsOfSession(workoutSets, sessionId);
  const groups = sets
    .filter(isSetNotSkipped)
    .sort((a, b) => compareText(a.completedAt, b.completedAt))
    .flatMap(({ exerciseId }) => byId(exercises).get(exerciseId)?.muscleGroup || []);
  return {
    sessionId,
    date,
    time: sessionTimeText(session),
    status,
    programName: program?.name ?? null,
    dayName: day?.name ?? null,
    muscleGroups: [...new Set(groups)],
    hasFact: sets.length > 0,
  };
}
