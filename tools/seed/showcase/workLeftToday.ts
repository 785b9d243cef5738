/*
 * Keeps a planned session on the scene's day: if none is left, the first suitable one from another
 * date is moved to the next half hour. If none is suitable, the state comes back unchanged.
 */
import { MINUTES_PER_DAY, minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { findContract } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import type { Scene } from '../document/scene';

const HALF_HOUR = 30;

/** When the day's last session is over, somebody comes in late instead of on his next day. */
export function withWorkLeftToday({ today, time }: Scene, state: AppState): AppState {
  const todays = sessionsOnDate(state.sessions, today);
  if (todays.some(({ status }) => status === 'planned')) return state;

  const moved = state.sessions.find(
    ({ id, clientId, status, contractId, durationHours }) =>
      status === 'planned' &&
      // A pair's sessions move only together.
      !findContract(state.activeContracts, contractId)?.pairClientId &&
      !durationHours &&
      !todays.some((other) => other.clientId === clientId) &&
      !state.bookingRequests.some(({ targetSessionId }) => targetSessionId === id),
  );
  if (!moved) return state;

  // Strictly later than now: 20:40 is minute 1240, which gives 42 half hours, or 21:00, and 14:00
  // gives 14:30.
  const nextHalfHour = (Math.floor(timeToMinutes(time) / HALF_HOUR) + 1) * HALF_HOUR;
  // At 23:59 the next half hour is minute 1440, outside the day, so the limit of 1380 makes it
  // 23:00.
  const late = { ...moved, date: today, time: minutesToTime(Math.min(nextHalfHour, MINUTES_PER_DAY - 2 * HALF_HOUR)) };
  return { ...state, sessions: state.sessions.map((it) => (it === moved ? late : it)).sort(compareByDateTime) };
}
