import type { Session } from '@/model/records/session';
import type { TrainingReminder } from '@/model/records/workout';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';

export type ReminderStatus = 'active' | 'acknowledged' | 'deactivated';

export function reminderStatus({ acknowledgedAt, type }: TrainingReminder): ReminderStatus {
  if (!acknowledgedAt) return 'active';
  return type === 'once' ? 'acknowledged' : 'deactivated';
}

/** What the coach left for himself in the client's earlier sessions and has not acknowledged yet. */
export function pendingTrainingReminders(
  reminders: readonly TrainingReminder[],
  sessions: readonly Session[],
  session: Session,
): TrainingReminder[] {
  const ofClient = byId(sessionsOfClient(sessions, session.clientId));
  return reminders.filter(({ sessionId, acknowledgedAt }) => {
    const source = acknowledgedAt || sessionId === session.id ? undefined : ofClient.get(sessionId);
    return source !== undefined && source.status !== 'cancelled' && compareByDateTime(source, session) <= 0;
  });
}
