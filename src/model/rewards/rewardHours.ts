import { sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { RewardGrant } from '@/model/records/reward';
import type { Session } from '@/model/records/session';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { memoized } from '@/model/slices/memoized';

/** The period is a month, YYYY-MM, or a year, YYYY. */
export function clientHoursInPeriod(sessions: readonly Session[], clientId: string, period: string): number {
  return hoursByPeriod(sessionsOfClient(sessions, clientId)).get(period) ?? 0;
}

function clientRewardHours(sessions: readonly Session[], clientId: string): number {
  return clientHoursInPeriod(sessions, clientId, ALL_TIME);
}

const ALL_TIME = '';

/**
 * Of one client: an hour held with this coach is one point. The dashboard asks for every client at each change, and only
 * one client's sessions have changed.
 */
const hoursByPeriod = memoized((sessions: readonly Session[]) => {
  const totals = new Map<string, number>();
  const held = sessions.filter(({ status, fromPastCoach }) => isHeldStatus(status) && !fromPastCoach);
  for (const session of withoutCopiedHours(held)) {
    const hours = sessionUnits(session);
    for (const period of [ALL_TIME, session.date.slice(0, 4), session.date.slice(0, 7)]) {
      totals.set(period, (totals.get(period) ?? 0) + hours);
    }
  }
  return totals;
});

function clientPointsSpent(grants: readonly RewardGrant[], clientId: string): number {
  return grants.reduce((spent, grant) => (grant.clientId === clientId ? spent + grant.pointsSpent : spent), 0);
}

export function clientPointsBalance(
  sessions: readonly Session[],
  grants: readonly RewardGrant[],
  clientId: string,
): number {
  return Math.max(0, clientRewardHours(sessions, clientId) - clientPointsSpent(grants, clientId));
}

/** Only active clients compete. */
export function heldHoursByClient(state: Pick<AppState, 'clients' | 'sessions'>, period: string): Map<string, number> {
  const active = state.clients.filter(({ status }) => status === 'active');
  return new Map(active.map(({ id }) => [id, clientHoursInPeriod(state.sessions, id, period)]));
}

/** Equal hours share a place, and the next place is skipped. */
export function rewardPlaceOf(hoursByClient: ReadonlyMap<string, number>, clientId: string): number | null {
  const own = hoursByClient.get(clientId) ?? 0;
  return own > 0 ? 1 + [...hoursByClient.values()].filter((hours) => hours > own).length : null;
}
