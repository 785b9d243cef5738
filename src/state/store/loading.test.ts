/*
 * Runs a whole store against loads that fail, stall or trickle in, and checks which document the
 * coach ends up with. Time is faked, so each test moves the clock by hand and reads the load
 * state, the save status or the document between the steps. The waits add up within a test, and
 * the expected moments follow from the 8 s wait before the copy, the 20 s of allowed silence and
 * the 30 s between retries. The last tests cover what the store does by itself with a loaded
 * document, and a refresh that goes wrong.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aBookingRequest, aClient, aContract, anExecution, aSession, aSet, aState } from '@/model/testing/samples';
import type { DataStore } from '@/state/dataStore';
import {
  after,
  group,
  noConnection,
  pass,
  refusal,
  runningStore,
  settledStore,
  withFakeClock,
} from '@/state/testing/runningStore';

withFakeClock();

const SAVED_AT = '2026-02-23T10:00:00.000Z';
/**
 * The server's document and the device's differ only in the client's name, so the name tells which
 * of them is shown.
 */
const onServer = aState({ clients: [aClient({ name: 'С сервера' })], sessions: [aSession()] });
const onDevice = aState({ clients: [aClient({ name: 'Из копии' })], sessions: [aSession()] });
const withCopy = (state = onDevice) => ({
  hasOfflineCopy: () => true,
  loadOffline: async () => ({ state, savedAt: SAVED_AT }),
});
/**
 * Reports no progress while it waits, so to the store the whole time is silence.
 */
const slowLoad = (ms: number) => vi.fn((_?: AbortSignal) => after(ms).then(() => onServer));
/** A piece arrives every five seconds. */
const movingLoad = (ms: number) =>
  vi.fn(async (_?: AbortSignal, onProgress?: (bytes: number) => void) => {
    // For 100 000 ms this makes 20 pieces of 1000 bytes, and no gap comes near the 20 s of silence
    // that end a load.
    for (let passed = 0; passed < ms; passed += 5000) await after(5000).then(() => onProgress?.(1000));
    return onServer;
  });

describe('a load that fails', () => {
  // The copy is offered only for failures that may pass. A 400 therefore stays an error even
  // though a copy exists, while a 503 or a lost connection becomes ready with it.
  it.each([
    ['503 without a copy', refusal(503), {}, { status: 'error', message: 'HTTP 503' }],
    ['400 with a copy', refusal(400), withCopy(), { status: 'error', message: 'HTTP 400' }],
    ['no connection without a copy', noConnection(), {}, { status: 'error', isNetworkError: true }],
    ['503 with a copy', refusal(503), withCopy(), { status: 'ready' }],
    ['no connection with a copy', noConnection(), withCopy(), { status: 'ready' }],
  ])('%s', async (_, failure, copy, expected) => {
    const { store } = await runningStore(onServer, { ...copy, load: () => Promise.reject(failure) });
    expect(store.loadState.get()).toMatchObject(expected);
  });

  it('gets one new token after a 401, and ends the session after a second', async () => {
    const load = vi.fn(() => Promise.reject(refusal(401)));
    const { auth } = await runningStore(onServer, { load });
    // Two loads, one token refresh, one sign-out: the second 401 must not ask for yet another
    // token, or the store would go round in circles.
    expect([load, auth.refreshAfterUnauthorized, auth.signOut].map(({ mock }) => mock.calls.length)).toEqual([2, 1, 1]);
  });

  it('is tried again every 30 s and when the network is back, until it works', async () => {
    const load = vi.fn<DataStore['load']>(() => Promise.reject(noConnection()));
    const { store, page, stashUnsaved } = await runningStore(onServer, { ...withCopy(), load });
    await pass(30_000);
    load.mockResolvedValue(onServer);
    page('online');
    await pass(90_000);
    // The first load, the one at 30 s and the one that the online event asks for. The third
    // succeeds and stops the timer, so the 90 s that follow add none.
    expect(load).toHaveBeenCalledTimes(3);
    expect(store.saveStatus.get()).toMatchObject({ offlineAt: null, revision: 1 });
    expect(stashUnsaved).not.toHaveBeenCalled();
  });
});

describe('a slow load', () => {
  it('is not waited for on a device that knows it has no network', async () => {
    vi.stubGlobal('navigator', { onLine: false });
    // The stub is global, so it is taken back even when the test fails; otherwise later tests
    // would find themselves without a network.
    onTestFinished(() => void vi.unstubAllGlobals());
    const { store } = await runningStore(onServer, { ...withCopy(), load: slowLoad(4000) });
    // Being offline makes the time limit 0, so the copy comes at once instead of after 8 s. The
    // load itself goes on, and its answer at 4 s still replaces the copy.
    await pass(10);
    expect(store.saveStatus.get().offlineAt).toBe(SAVED_AT);
    await pass(4000);
    expect(store.getState().clients[0]?.name).toBe('С сервера');
  });

  it('shows the copy after 8 s, is not started twice, and arrives in the end', async () => {
    const load = movingLoad(100_000);
    const { store, state, page } = await runningStore(onServer, { ...withCopy(), load });
    // With a copy at hand the wait ends at 8 s sharp, even though pieces keep arriving.
    await pass(7999);
    expect(store.loadState.get().status).toBe('loading');
    await pass(1);
    expect([state().clients[0]?.name, store.saveStatus.get().offlineAt]).toEqual(['Из копии', SAVED_AT]);
    await pass(60_000);
    // The timer, the page event and the button all ask for a retry, but the first load is still
    // receiving, so none of them starts a second.
    page('visible');
    store.saveStatus.get().retry();
    // 8 + 60 + 32 s make up the 100 s that the load takes.
    await pass(32_000);
    expect([state().clients[0]?.name, store.saveStatus.get().offlineAt]).toEqual(['С сервера', null]);
    expect(load).toHaveBeenCalledOnce();
  });

  it('is no failure while it receives, and is joined by a restarted store', async () => {
    const load = movingLoad(60_000);
    const { store, stop } = await runningStore(onServer, { load });
    // Stopping drops the attempt but not the request under way: the new start picks up the same
    // load, with the bytes already counted.
    stop();
    store.start();
    await pass(50_000);
    expect(store.loadState.get()).toMatchObject({ status: 'loading', progress: { bytes: 10_000 } });
    await pass(10_000);
    expect(store.loadState.get().status).toBe('ready');
    expect(load).toHaveBeenCalledOnce();
  });

  it('fails after 20 s of silence, and the retry button replaces it', async () => {
    // The first call never settles and only the next one answers after 1 s, so the store has to
    // give up by itself.
    const load = slowLoad(1000).mockImplementationOnce(() => new Promise(() => {}));
    const { store } = await runningStore(onServer, { load });
    await pass(20_000);
    expect(store.loadState.get()).toMatchObject({ status: 'error', isNetworkError: true });
    store.retryLoad();
    await pass(1000);
    expect(store.loadState.get().status).toBe('ready');
    // The silent request is aborted when it is replaced, and the one that succeeded is not.
    expect(load.mock.calls.map(([signal]) => signal?.aborted)).toEqual([true, false]);
  });

  it('wins over a copy that was still being read', async () => {
    // Reading starts when the 8 s are over and ends at 10 s, but the server answers at 9 s. The
    // copy then belongs to an outdated attempt and must not cover the newer document.
    const loadOffline = () => after(2000).then(withCopy().loadOffline);
    const { store, state } = await runningStore(onServer, { ...withCopy(), loadOffline, load: slowLoad(9000) });
    await pass(11_000);
    expect([state().clients[0]?.name, store.saveStatus.get().offlineAt]).toEqual(['С сервера', null]);
  });

  it('keeps the live workout, and a set marked in the last moment before its answer', async () => {
    let stashed = onDevice;
    const { actions, state, save } = await runningStore(onServer, {
      ...withCopy(),
      stashUnsaved(state) {
        stashed = state;
      },
      async load() {
        await after(12_000);
        // Added in the same turn in which the answer is built: the set gets into it only if the
        // stash has been written by the time the next line reads it.
        actions.addWorkoutSet(aSet());
        return { ...onServer, exerciseExecutions: stashed.exerciseExecutions, workoutSets: stashed.workoutSets };
      },
    });
    // The copy is on screen since 8 s, so the workout is begun on it, 3 s before the server
    // answers.
    await pass(9000);
    actions.setActiveWorkoutSession('se1');
    actions.addExerciseExecution(anExecution());
    await pass(3900);
    expect(state().activeWorkoutSessionId).toBe('se1');
    expect(save.mock.calls.map(([saved]) => saved.workoutSets.length)).toEqual([1]);
  });
});

it('burns expired packages and confirms accepted requests only on what the server has answered, by its date', async () => {
  const due = aState({
    clients: [aClient()],
    regulation: { ...defaultRegulation(), enabledClauses: ['package_expiry_grace'] },
    activeContracts: [aContract({ expiryDate: '2026-02-20' })],
    bookingRequests: [aBookingRequest({ status: 'accepted' })],
  });
  // The server has answered here, but the device's clock is wrong, so no package may be expired by
  // it.
  const wrongClock = await runningStore(due, { isClockRight: () => false });
  expect(wrongClock.state().activeContracts[0]?.status).toBe('active');

  const confirm = vi.fn(async () => {});
  const load = vi.fn<DataStore['load']>().mockRejectedValueOnce(noConnection()).mockResolvedValue(due);
  const { state } = await runningStore(due, { ...withCopy(due), ...group('bookings', { confirm }), load });
  const statuses = () => [state().activeContracts[0]?.status, state().bookingRequests[0]?.status];
  // The same document, opened as a copy, changes nothing: the server may know better. Only the
  // load at 30 s lets both steps run, and the confirmation goes out once.
  expect(statuses()).toEqual(['active', 'accepted']);
  await pass(30_000);
  expect(statuses()).toEqual(['completed', 'confirmed']);
  expect(confirm).toHaveBeenCalledOnce();
});

it('burns no package before the sessions from its term are closed', async () => {
  const { state } = await runningStore(
    aState({
      clients: [aClient()],
      regulation: { ...defaultRegulation(), enabledClauses: ['package_expiry_grace'] },
      activeContracts: [aContract({ activatedAt: '2026-01-20T09:00:00.000Z', expiryDate: '2026-02-20' })],
      sessions: [aSession({ date: '2026-02-20' })],
    }),
  );
  expect(state().activeContracts[0]?.status).toBe('active');
});

it('an accepted offer waits for the coach when its hour has been taken since', async () => {
  const { state } = await runningStore(
    aState({
      clients: [aClient(), aClient({ id: 'c2' })],
      sessions: [aSession({ clientId: 'c2' })],
      bookingRequests: [
        aBookingRequest({ status: 'accepted' }),
        aBookingRequest({ id: 'br2', status: 'accepted', time: '12:00' }),
      ],
    }),
  );
  expect(state().bookingRequests.map(({ status }) => status)).toEqual(['accepted', 'confirmed']);
});

it.each([
  ['fails', () => Promise.reject(noConnection())],
  ['hangs, and answers late', () => after(30_000).then(() => onServer)],
])('a refresh that %s leaves the document as it is, and what was done meanwhile is saved', async (_, answer) => {
  const load = vi.fn<DataStore['load']>(async () => onDevice);
  const { store, actions, state, save } = await settledStore(onDevice, { load });
  load.mockImplementation(answer);
  const refreshed = store.refresh();
  actions.addClient(aClient({ id: 'c2' }));
  await pass(60_000);
  expect(await refreshed).toBe(false);
  // The initial load and the refresh: within 60 s a failed refresh is not repeated in the
  // background.
  expect(load).toHaveBeenCalledTimes(2);
  expect(save).toHaveBeenLastCalledWith(state());
  // The loaded client and the one added during the refresh; the server's document alone would give
  // one.
  expect(state().clients).toHaveLength(2);
  expect(store.isSettled()).toBe(true);
});
