import { addDays } from '@/core/dates/localDate';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';

export interface Attendance {
  /** The share of held sessions, in whole per cent. */
  readonly rate: number;
  readonly done: number;
  readonly cancelled: number;
  readonly noShow: number;
  /** Without the planned ones. */
  readonly total: number;
}

export function attendanceStats(sessions: readonly Pick<Session, 'status'>[]): Attendance {
  const done = sessions.filter(({ status }) => isHeldStatus(status)).length;
  const cancelled = sessions.filter(({ status }) => status === 'cancelled').length;
  const noShow = sessions.filter(({ status }) => status === 'no_show').length;
  const total = done + cancelled + noShow;
  return { rate: total > 0 ? Math.round((done / total) * 100) : 0, done, cancelled, noShow, total };
}

export function clientAttendance(
  clientId: string,
  sessions: readonly Session[],
  today: LocalDate,
  days = 60,
): Attendance {
  const before = addDays(today, -days);
  // A cancelled series reaches months ahead, and is no absence yet. From a former coach only held sessions come along.
  const counts = ({ date, fromPastCoach }: Session) => date > before && date <= today && !fromPastCoach;
  return attendanceStats(withoutCopiedHours(sessionsOfClient(sessions, clientId).filter(counts)));
}
