/** Who comes today, who did not come, and who is slipping away. */
import { formatDayMonth, formatDaysAgo } from '@/core/dates/dateTexts';
import { daysBetween } from '@/core/dates/localDate';
import { localDateTime, MINUTE_MS } from '@/core/dates/timeOfDay';
import { daySessions } from '@/model/dashboard/dayAgenda';
import { familyWards } from '@/model/money/sharing/familyLinks';
import type { Session } from '@/model/records/session';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { daysSinceLastHeldSession } from '@/model/sessions/nextSessions';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { clientAttendance } from '@/model/statistics/attendance';
import type { Detector } from './signal';

const STARTS_SOON_MS = 120 * MINUTE_MS;
const INACTIVE_DAYS = { medium: 21, high: 30, critical: 60 };
const ATTENDANCE = { minSessions: 5, medium: 60, high: 40 };

/**
 * At 12:00 a session at 14:00 is critical and one at 14:01 is high. A start that has passed gives
 * a negative difference, so it stays critical while the session is still planned.
 */
export const sessionToday: Detector = ({ id, name }, { sessions }, today, now) => {
  const session = daySessions(sessions, today).find(({ clientId, status }) => clientId === id && status === 'planned');
  if (!session) return null;
  return {
    priority: localDateTime(today, session.time).getTime() - now.getTime() <= STARTS_SOON_MS ? 'critical' : 'high',
    title: 'Тренировка сегодня',
    whyNow: `Запланировано на ${session.time} сегодня`,
    reason: `Запланированная сессия с ${name}`,
    nextAction: 'Открыть тренировку',
    deadline: `${today}T${session.time}:00`,
  };
};

/**
 * No session is reported twice: sessionToday takes those of today, this one those of earlier days.
 */
export const clientNoShow: Detector = ({ id, name }, { sessions }, today) => {
  let latest: Session | undefined;
  for (const session of sessionsOfClient(sessions, id)) {
    // The dates are compared as text, which works because they are written year first. Of two
    // sessions on the latest day, the one met first stays.
    if (session.status === 'planned' && session.date < today && (!latest || session.date > latest.date))
      latest = session;
  }
  if (!latest) return null;
  return {
    priority: 'critical',
    title: 'Клиент не пришёл',
    whyNow: `Тренировка ${formatDayMonth(latest.date)} в ${latest.time} — статус не изменён`,
    reason: `${name} не отметил посещение`,
    nextAction: 'Написать клиенту',
    daysSince: daysBetween(latest.date, today),
    sessionId: latest.id,
  };
};

export const clientInactive: Detector = (client, { clients, sessions }, today) => {
  if (client.status !== 'active') return null;
  // For a client with no held session the days run from the day he joined.
  const days = daysSinceLastHeldSession(sessions, client, today);
  // Written as a negation, so that a NaN ends here too; a plain "at most 21" would let it through.
  if (!(days > INACTIVE_DAYS.medium)) return null;
  const hasTrained = heldSessionsNewestFirst(sessions, client.id).length > 0;
  // A mother who pays for her son need not train herself.
  const onlyPays = !hasTrained && familyWards(clients, client.id).length > 0;
  // Any planned session keeps this quiet, even one from a past day, which clientNoShow reports.
  const isYetToBegin = !hasTrained && sessionsOfClient(sessions, client.id).some(({ status }) => status === 'planned');
  if (onlyPays || isYetToBegin) return null;
  // The bounds are strict: 22 days is medium, 30 is still medium, 31 is high and 61 critical.
  return {
    priority: days > INACTIVE_DAYS.critical ? 'critical' : days > INACTIVE_DAYS.high ? 'high' : 'medium',
    title: 'Клиент неактивен',
    whyNow: hasTrained
      ? `Последняя завершённая тренировка была ${formatDaysAgo(days)}`
      : `Карточка создана ${formatDaysAgo(days)}, тренировок ещё не было`,
    reason: `${client.name} давно не тренировался`,
    nextAction: 'Написать клиенту',
    daysSince: days,
  };
};

export const lowAttendance: Detector = ({ id, status }, { sessions }, today) => {
  if (status !== 'active') return null;
  const { rate, done, total } = clientAttendance(id, sessions, today);
  // Fewer than five sessions say too little, so four missed out of four raise nothing. From five
  // on, 60 % gives no signal, 40 % a medium one and 20 % a high one.
  if (total < ATTENDANCE.minSessions || rate >= ATTENDANCE.medium) return null;
  return {
    priority: rate < ATTENDANCE.high ? 'high' : 'medium',
    title: 'Низкая посещаемость',
    whyNow: `${rate}% посещаемость за последние 60 дней`,
    reason: `${done} из ${total} занятий`,
    nextAction: 'Обсудить причины пропусков',
  };
};
