import { compareText } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import type { AttentionSnoozeEntry } from '@/model/records/note';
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

/** Of two entries for one item the later edit wins, and of two made at once the longer one. */
export function mergeAttentionSnooze(local: Snoozes, cloud: Snoozes): Snoozes {
  const newer = Object.entries(cloud).filter(([key, entry]) => {
    const own = local[key];
    return (
      !own || (compareText(editedAt(entry), editedAt(own)) || compareText(entry.snoozedUntil, own.snoozedUntil)) > 0
    );
  });
  return newer.length > 0 ? { ...local, ...Object.fromEntries(newer) } : local;
}

function editedAt({ updatedAt }: AttentionSnoozeEntry): string {
  return Number.isNaN(Date.parse(updatedAt)) ? '1970-01-01T00:00:00.000Z' : updatedAt;
}
