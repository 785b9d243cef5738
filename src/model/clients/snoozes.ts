import type { AppState } from '@/model/records/appState';
import { withoutKeys } from '@/model/slices/listEdits';

type Snoozes = AppState['attentionSnooze'];

export function isSnoozed(snoozes: Snoozes, key: string, now: Date): boolean {
  const until = snoozes[key]?.snoozedUntil;
  return until !== undefined && Date.parse(until) > now.getTime();
}

/** The key of an item about a client ends with his id. */
export function withoutClientSnoozes(snoozes: Snoozes, clientId: string): Snoozes {
  return withoutKeys(
    snoozes,
    Object.keys(snoozes).filter((key) => key.endsWith(`:${clientId}`)),
  );
}
