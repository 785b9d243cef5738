import { todayLocalDate } from '@/core/dates/localDate';
import { buildClientDigests, type ClientDigest } from '@/model/notices/clientDigests';
import { type FreedSlot, findFreedSlots } from '@/model/notices/freedSlots';
import type { AppState } from '@/model/records/appState';
import { groupBy } from '@/model/slices/sliceIndex';
import type { AppAction } from '@/state/appReducer';
import type { DataStore } from '@/state/dataStore';
import { advanceBaseline } from './notificationBaseline';

export const CLIENT_NOTIFY_DELAY_MS = 60_000;

export interface ClientNotices {
  /** Is shown every action that the reducer has applied. */
  follow(before: AppState, after: AppState, action: AppAction): void;
  /** A load is about to replace the document, and the baseline with it: what the coach has changed is still to be told. */
  carryOver(): void;
  restartTimer(): void;
  /** Waits for the timer instead while anything is unsaved. */
  sendNow(): void;
  stop(): void;
}

/** Tells the clients what changed for them once the coach has paused, and never of a change that is not saved. */
export function createClientNotices(
  { notifyClients, notifyFreedSlots }: DataStore,
  getState: () => AppState,
  isSettled: () => boolean,
): ClientNotices {
  let baseline: AppState | null = null;
  let digests: ClientDigest[] = [];
  let slots: FreedSlot[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  const stop = () => clearTimeout(timer);

  function restartTimer(): void {
    stop();
    if (baseline) timer = setTimeout(sendNow, CLIENT_NOTIFY_DELAY_MS);
  }

  function sendNow(): void {
    if (!isSettled()) {
      restartTimer();
      return;
    }
    stop();
    collect();
    const merged = [...groupBy(digests, ({ clientId }) => clientId)].map(([clientId, own]) => ({
      clientId,
      lines: own.flatMap(({ lines }) => lines),
    }));
    // A notice that may have arrived is not sent again: none is better than two.
    if (merged.length > 0) notifyClients?.(merged).catch(() => {});
    if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
    digests = [];
    slots = [];
  }

  /** Puts the changes since the baseline into words, and moves the baseline up. */
  function collect(): void {
    if (!baseline) return;
    const told = baseline;
    baseline = getState();
    const today = todayLocalDate();
    digests.push(...buildClientDigests(told, baseline, today));
    slots.push(...findFreedSlots(told, baseline, today));
  }

  return {
    follow(before, after, action) {
      if (notifyClients) baseline = advanceBaseline(baseline ?? before, before, after, action);
    },
    carryOver: collect,
    restartTimer,
    sendNow,
    stop,
  };
}
