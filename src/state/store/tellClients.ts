import { buildClientDigests } from '@/model/notices/clientDigests';
import { findFreedSlots } from '@/model/notices/freedSlots';
import type { AppState } from '@/model/records/appState';
import type { LocalDate } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import type { DataStore } from '@/state/dataStore';

/** What the coach has changed between two versions of the document. */
export interface UntoldChanges {
  readonly before: AppState;
  readonly after: AppState;
  readonly today: LocalDate;
}

/** Puts the changes into words and sends them. */
export function tellClients(changes: readonly UntoldChanges[], { notifyClients, notifyFreedSlots }: DataStore): void {
  const digests = changes.flatMap(({ before, after, today }) => buildClientDigests(before, after, today));
  const merged = [...groupBy(digests, ({ clientId }) => clientId)].map(([clientId, own]) => ({
    clientId,
    lines: own.flatMap(({ lines }) => lines),
  }));
  const slots = changes.flatMap(({ before, after, today }) => findFreedSlots(before, after, today));
  // A notice that may have arrived is not sent again: none is better than two.
  if (merged.length > 0) notifyClients?.(merged).catch(() => {});
  if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
}

/** The server has cancelled their sessions, so no change of the coach's tells of the hours. */
export function offerHoursOfLeavers(state: AppState, today: LocalDate, { notifyFreedSlots }: Partial<DataStore>): void {
  const leavers = new Set(state.clients.flatMap(({ id, clientLeftAt }) => (clientLeftAt ? id : [])));
  const sessions = state.sessions.map((session) =>
    session.status === 'cancelled' && leavers.has(session.clientId)
      ? { ...session, status: 'planned' as const }
      : session,
  );
  const slots = findFreedSlots({ sessions }, state, today);
  if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
}
