import { defined } from '@/core/fields';
import { textHead } from '@/core/text/cutText';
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

export const MAX_REMINDER_LENGTH = 500;

/** What the coach typed, as it is stored; null for a blank text. */
export function reminderEdit(typed: string, permanent: boolean): Pick<TrainingReminder, 'text' | 'type'> | null {
  const text = textHead(typed.trim(), MAX_REMINDER_LENGTH);
  return text ? { text, type: permanent ? 'permanent' : 'once' } : null;
}

/** For one exercise when it names one, else for the whole workout. */
export function buildReminder(
  place: Pick<TrainingReminder, 'id' | 'sessionId' | 'createdAt'> & { readonly exerciseId?: string | undefined },
  typed: string,
  permanent: boolean,
): TrainingReminder | null {
  const edit = reminderEdit(typed, permanent);
  return edit && defined({ ...place, ...edit, scope: place.exerciseId ? 'exercise' : 'session' });
}

export interface ShownReminders {
  /** Left in earlier sessions. */
  readonly incoming: readonly TrainingReminder[];
  readonly writtenNow: readonly TrainingReminder[];
}

export function remindersOfSession(
  reminders: readonly TrainingReminder[],
  sessions: readonly Session[],
  session: Session,
): ShownReminders {
  return {
    incoming: pendingTrainingReminders(reminders, sessions, session),
    writtenNow: reminders.filter(({ sessionId }) => sessionId === session.id),
  };
}

/** Those of one exercise; without one, those of the whole workout. */
export function remindersFor({ incoming, writtenNow }: ShownReminders, exerciseId?: string): ShownReminders {
  const fits = (reminder: TrainingReminder) =>
    exerciseId ? reminder.scope === 'exercise' && reminder.exerciseId === exerciseId : reminder.scope === 'session';
  return { incoming: incoming.filter(fits), writtenNow: writtenNow.filter(fits) };
}
