import { todayLocalDate } from '@/core/dates/localDate';
import { buildClientDigests } from '@/model/notices/clientDigests';
import { findFreedSlots } from '@/model/notices/freedSlots';
import type { AppState } from '@/model/records/appState';
import type { AppAction } from '@/state/appReducer';
import type { DataStore } from '@/state/dataStore';
import { advanceBaseline } from './notificationBaseline';

export const CLIENT_NOTIFY_DELAY_MS = 60_000;

export interface ClientNotices {
  /** Is shown every action that the reducer has applied. */
  follow(before: AppState, after: AppState, action: AppAction): void;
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
    if (!baseline) return;
    const told = baseline;
    baseline = getState();
    const today = todayLocalDate();
    // A notice that may have arrived is not sent again: none is better than two.
    const digests = buildClientDigests(told, baseline, today);
    if (digests.length > 0) notifyClients?.(digests).catch(() => {});
    const slots = findFreedSlots(told, baseline, today);
    if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
  }

  return {
    follow(before, after, action) {
      if (notifyClients) baseline = advanceBaseline(baseline ?? before, before, after, action);
    },
    restartTimer,
    sendNow,
    stop,
  };
}
