import { afterEach, beforeEach, vi } from 'vitest';
import type { PageEvent } from '@/core/polling/pageEvents';
import { RestRequestError } from '@/core/rest/restErrors';
import type { AppState } from '@/model/records/appState';
import { createAppActions } from '@/state/actions/appActions';
import type { DataStore, ServerGroups } from '@/state/dataStore';
import { createAppStore } from '@/state/store/appStore';
// What the store loads on demand is there without waiting, as after the first minute.
import '@/state/actions/bookingAnswers';
import '@/state/store/tellClients';

/** Every test of the file starts on 2 March 2026, and time passes only when it says so. */
export function withFakeClock(): void {
  beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-02T09:00:00Z') }));
  afterEach(() => void vi.useRealTimers());
}

export const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

export const after = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

export const refusal = (status: number, pgCode?: string) => new RestRequestError(`HTTP ${status}`, status, pgCode);

export const noConnection = () => new TypeError('Failed to fetch');

const unexpected = () => Promise.reject(new Error('The test did not expect this call'));

/** A group of the data store of which the test gives only the calls that it expects. */
export function group<Name extends keyof ServerGroups>(name: Name, calls: Partial<ServerGroups[Name]>) {
  return { [name]: new Proxy(calls, { get: (given, call) => Reflect.get(given, call) ?? unexpected }) };
}

/** A started store over a data store that holds `state`, as far as `overrides` don't say otherwise. */
export async function runningStore(state: AppState, overrides: Partial<DataStore> = {}) {
  const repository = {
    list: unexpected,
    getById: unexpected,
    add: unexpected,
    update: unexpected,
    remove: unexpected,
    replaceAll: unexpected,
  };
  const save = vi.fn<DataStore['save']>(async () => {});
  const stashUnsaved = vi.fn<(state: AppState) => void>();
  const forgetLocal = vi.fn();
  const dataStore: DataStore = {
    load: async () => state,
    save,
    stashUnsaved,
    forgetLocal,
    clients: repository,
    exercises: repository,
    programs: repository,
    sessions: repository,
    notes: repository,
    ...overrides,
  };
  const auth = { signOut: vi.fn(), refreshAfterUnauthorized: vi.fn(async () => true) };
  const listeners = new Set<(event: PageEvent) => void>();
  const store = createAppStore(dataStore, auth, (listener) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  });
  const page = (event: PageEvent) => {
    for (const listener of [...listeners]) listener(event);
  };
  const stop = store.start();
  await pass();
  return {
    store,
    actions: createAppActions(store),
    state: store.getState,
    save,
    stashUnsaved,
    forgetLocal,
    auth,
    page,
    stop,
  };
}

/** The same, after the save that follows every load. */
export async function settledStore(state: AppState, overrides: Partial<DataStore> = {}) {
  const running = await runningStore(state, overrides);
  await pass(900);
  running.save.mockClear();
  return running;
}
