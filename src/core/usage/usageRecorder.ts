/** Where uses of screens, dialogs and buttons are counted. At most one recorder is active on a page. */
interface ActiveRecorder {
  count(key: string): void;
  clear(): void;
}

let active: ActiveRecorder | null = null;

export function registerUsageRecorder(recorder: ActiveRecorder | null): void {
  active = recorder;
}

/** Does nothing while no recorder is registered, as for a client or before sign-in. */
export function countUsageEvent(key: string): void {
  active?.count(key);
}

export function clearUsageCounts(): void {
  active?.clear();
}
