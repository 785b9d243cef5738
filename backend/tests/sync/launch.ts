/** The whole store with its actions, running on one of the coach's devices. */
import { afterEach, vi } from 'vitest';
import { FetchTimeoutError } from '@/core/rest/transport';
import type { Session } from '@/model/records/session';
import { aSession } from '@/model/testing/samples';
import { createAppActions } from '@/state/actions/appActions';
import { createAppStore } from '@/state/store/appStore';
import type { Device } from './devices';

/**
 * Filled by every `launch`. `splice(0)` empties the list while handing it over, so a page is not
 * stopped again after the next test.
 */
const stops: (() => void)[] = [];
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
});

export type Running = Awaited<ReturnType<typeof launch>>;

/** The application on this device. Offline it stays on the device's copy, or on what it shows, until `saved` is asked for. */
export async function launch(device: Device, { offline = false } = {}) {
  const page = device.open();
  // Reads `offline` at each call, not once, so `saved` and `loseLine` can switch the line under a
  // running store. `save` does the same.
  const load = () => (offline ? Promise.reject(new FetchTimeoutError()) : page.load());
  const auth = { signOut: vi.fn(), refreshAfterUnauthorized: async () => true };
  const save: typeof page.save = (state) => (offline ? Promise.reject(new FetchTimeoutError()) : page.save(state));
  const store = createAppStore({ ...page, load, save }, auth, () => () => {});
  const close = store.start();
  // Registered before the wait, so that a page that never becomes ready is stopped too.
  stops.push(close);
  await vi.waitUntil(() => store.loadState.get().status === 'ready', { timeout: 10_000 });
  // Puts the page back on the line for good; a test that wants it offline again must call
  // `loseLine`.
  async function saved() {
    offline = false;
    store.saveStatus.get().retry();
    await store.whenSettled();
  }
  // Leaves the line as it is, so the page has to be offline already, or the wait for an error runs
  // out.
  async function failedSave() {
    store.saveStatus.get().retry();
    await vi.waitUntil(store.saveError.get, { timeout: 10_000 });
  }
  if (!offline) await saved();
  const actions = createAppActions(store);
  // Lays the stored session over the sample, so only the status changes.
  const mark = (id: string, status: Session['status']) =>
    actions.updateSession(aSession({ ...store.getState().sessions.find((it) => it.id === id), status }));
  return {
    ...actions,
    dispatch: store.dispatch,
    state: store.getState,
    overtaken: () => store.saveStatus.get().overtaken,
    saved,
    failedSave,
    close,
    mark,
    saveNow: store.saveStatus.get().retry,
    loseLine() {
      offline = true;
    },
  };
}
