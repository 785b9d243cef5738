import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { withoutCopiedHours } from './heldSessions';
import { sessionsNewestFirst } from './historyOrder';
import { sessionsOfClient } from './sessionIndex';
import { isHeldStatus } from './sessionStatus';

/** How many sessions in a row the client has come to, and when he last did. One left planned breaks nothing. */
export function clientRecentRecord(sessions: readonly Session[], clientId: string, today: LocalDate) {
  const settled = sessionsNewestFirst(
    withoutCopiedHours(sessionsOfClient(sessions, clientId)).filter(
      ({ date, status }) => date <= today && status !== 'planned',
    ),
  );
  const missed = settled.findIndex(({ status }) => !isHeldStatus(status));
  return {
    streak: missed < 0 ? settled.length : missed,
    lastHeldDate: settled.find(({ status }) => isHeldStatus(status))?.date ?? null,
  };
}
