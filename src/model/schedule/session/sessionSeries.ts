import { splitLocalDate, toLocalDateString } from '@/core/dates/localDate';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { recurrenceDates } from '@/model/schedule/recurrence';
import { endsBeforeStart, lacksWeekdays, type RepeatSettings, seriesFromHere } from '@/model/schedule/repeatSettings';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';

export const MOST_SESSIONS_BY_COUNT = 200;

/** Three calendar months on. A day that the month lacks rolls into the next one. */
export function defaultSeriesEnd(start: LocalDate): LocalDate {
  const { year, month, day } = splitLocalDate(start);
  return toLocalDateString(new Date(year, month + 2, day));
}

export function sessionRepeatError(repeat: RepeatSettings, start: LocalDate): string | null {
  if (lacksWeekdays(repeat)) return 'Выберите хотя бы один день недели';
  if (repeat.endMode === 'count' && repeat.count < 1) return 'Количество тренировок должно быть не менее 1';
  return endsBeforeStart(repeat, start) ? 'Дата завершения должна быть не раньше начала' : null;
}

export interface SeriesDates {
  readonly dates: readonly LocalDate[];
  /** Left out, because the client has a session at that time already. */
  readonly skipped: readonly LocalDate[];
}

export function freeSeriesDates(
  { clientId, date, time }: Pick<Session, 'clientId' | 'date' | 'time'>,
  repeat: RepeatSettings,
  sessions: readonly Session[],
): SeriesDates {
  const atThatTime = sessionsOfClient(sessions, clientId).filter((session) => session.time === time);
  const taken = new Set(atThatTime.map((session) => session.date));
  const all = recurrenceDates(date, repeat);
  return { dates: all.filter((day) => !taken.has(day)), skipped: all.filter((day) => taken.has(day)) };
}

/** What the client already has at this very time; a cancelled session counts too. An edit may leave the time as it was. */
export function sessionInTheWay(
  session: Session,
  edited: Session | undefined,
  sessions: readonly Session[],
): Session | undefined {
  const { clientId, date, time } = session;
  const isThere = (other: Session) => other.clientId === clientId && other.date === date && other.time === time;
  return edited && isThere(edited) ? undefined : sessionsOfClient(sessions, clientId).find(isThere);
}

export function seriesSessions(
  first: Session,
  dates: readonly LocalDate[],
  recurrenceGroupId: string,
  newId: () => string,
): Session[] {
  return dates.map((date) => ({ ...first, id: newId(), date, status: 'planned', recurrenceGroupId }));
}

/** `seriesFromHere` of its client and his pair partners. An hour that went to somebody else may still name the series. */
export function sessionsFromHere(
  session: Session,
  { sessions, activeContracts }: Pick<AppState, 'sessions' | 'activeContracts'>,
): string[] {
  const packages = activeContracts.filter((contract) => contractIncludesClient(contract, session.clientId));
  const isOfSeries = ({ clientId }: Session) =>
    clientId === session.clientId || packages.some((contract) => contractIncludesClient(contract, clientId));
  return seriesFromHere(session, sessions.filter(isOfSeries));
}
