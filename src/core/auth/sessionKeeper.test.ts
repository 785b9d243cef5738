/*
 * Runs real session keepers on a fake clock, against a simulated server. Keepers opened on one
 * device share a store, as the tabs of a browser do, and each starts its own refresh timer. The
 * refresh function hands out numbered tokens, and the stubbed fetch echoes the token it received,
 * so a test can tell which generation a tab or a request ended up with. Times in the tests follow
 * from three numbers: renewal 300 seconds before expiry, a gap of 60 seconds between refreshes,
 * and one second for an answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requestJson } from '@/core/rest/restRequest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { AuthRefreshRejectedError } from './authErrors';
import { type AuthSession, createAuthSessionStore, nowInSeconds } from './authSession';
import { currentAuthSession, SessionKeeper } from './sessionKeeper';

const stops: (() => void)[] = [];
/**
 * The async variant lets promise callbacks run between timers, so a refresh and what follows from
 * it settle within the wait.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const tokenOf = (tab: SessionKeeper) => currentAuthSession(tab.getState())?.accessToken;

/**
 * The lifetime counts from the fake clock's present; a negative one gives a session that has
 * already expired.
 */
function session(generation: number, lifetime: number, userId = 'anna'): AuthSession {
  const expiresAt = nowInSeconds() + lifetime;
  return { accessToken: `access-${generation}`, refreshToken: `refresh-${generation}`, expiresAt, userId, email: '' };
}

/** A browser with a stored session, and a server whose refresh tokens work once and whose answers take a second. */
function device(storedLifetime: number, issuedLifetime = 3600) {
  const store = createAuthSessionStore(createMemoryStorage());
  store.save(session(0, storedLifetime));
  let generation = 0;
  const refresh = vi.fn(async (token: string) => {
    // Validity is settled on arrival, before the one-second delay. Of two calls that send
    // `refresh-0` together, the first moves the generation to 1 and the second is refused.
    const valid = token === `refresh-${generation}`;
    if (valid) generation += 1;
    await new Promise((resolve) => setTimeout(resolve, 1000));
    if (!valid) throw new AuthRefreshRejectedError('used');
    return session(generation, issuedLifetime);
  });
  vi.stubGlobal('fetch', async (_: string, init: RequestInit) => {
    const token = new Headers(init.headers).get('Authorization');
    // Only the first access token is refused, so a request succeeds once it carries a renewed one.
    return Response.json(token, { status: token === 'Bearer access-0' ? 401 : 200 });
  });
  function openTab() {
    const tab = new SessionKeeper(store, refresh);
    stops.push(tab.start());
    return tab;
  }
  return { store, refresh, openTab };
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));

afterEach(() => {
  // The splice empties the list for the next test. Stopping comes before the real timers return,
  // so that the keepers clear their timers on the fake clock that holds them.
  for (const stop of stops.splice(0)) stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The stored token is due at 1000 - 300 = 700 seconds and replaced at 701. Its successor lives
// until 4301, is due at 4001 and is replaced at 4002, which is 701 + 3301.
test('a token is renewed five minutes before its end, again and again', async () => {
  const { store, refresh, openTab } = device(1000);
  const tab = openTab();
  await wait(699);
  expect(refresh).not.toHaveBeenCalled();
  await wait(2);
  expect([tokenOf(tab), store.load()?.accessToken]).toEqual(['access-1', 'access-1']);
  await wait(3301);
  expect(tokenOf(tab)).toBe('access-2');
});

test('an expired session opens without a network, and is renewed when that is back', async () => {
  const { refresh, openTab } = device(-10);
  // A plain network error is no refusal, so the session is kept and the next attempt waits 60
  // seconds: sent at 60, answered at 61.
  refresh.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const tab = openTab();
  expect(tab.getState().status).toBe('refreshing');
  await wait(1);
  expect([tab.getState().status, tokenOf(tab)]).toEqual(['authenticated', 'access-0']);
  await wait(61);
  expect(tokenOf(tab)).toBe('access-1');
});

test('an expired session opens although its refresh hangs, and takes what that brings in the end', async () => {
  const { refresh, openTab } = device(-10);
  // The answer comes after 14 seconds, well past the keeper's patience of 4 but before any retry
  // at 60, so a single call is expected.
  refresh.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 14_000, session(1, 3600))));
  const tab = openTab();
  await wait(3.9);
  expect(tab.getState().status).toBe('refreshing');
  await wait(0.1);
  expect([tab.getState().status, tokenOf(tab)]).toEqual(['authenticated', 'access-0']);
  await wait(10);
  expect([tokenOf(tab), refresh.mock.calls.length]).toEqual(['access-1', 1]);
});

test('a refused refresh signs out', async () => {
  const { store, refresh, openTab } = device(200);
  refresh.mockRejectedValue(new AuthRefreshRejectedError('revoked'));
  const tab = openTab();
  await wait(1);
  expect([tab.getState().status, store.load()]).toEqual(['unauthenticated', null]);
});

// With 200 seconds left the refresh starts at once and is still under way at the sign-out. Its
// answer reaches a disposed refresher, which drops it.
test('a refresh that ends after the sign-out signs nobody in', async () => {
  const { store, openTab } = device(200);
  const tab = openTab();
  tab.signOut();
  await wait(120);
  expect([tab.getState().status, store.load()]).toEqual(['unauthenticated', null]);
});

test('requests that meet a 401 share one refresh', async () => {
  const { refresh, openTab } = device(3000);
  openTab();
  const read = () => requestJson('notes', session(0, 3000));
  const together = Promise.all([read(), read()]);
  await wait(1);
  expect([...(await together), await read()]).toEqual(Array(3).fill('Bearer access-1'));
  expect(refresh).toHaveBeenCalledOnce();
});

test('a clock an hour ahead costs one refresh a minute, however many requests are made', async () => {
  const { refresh, openTab } = device(0, 0);
  const tab = openTab();
  for (let second = 0; second < 150; second++) {
    await wait(1);
    void requestJson('notes', session(1, 0));
  }
  // Each new token has already expired on arrival, yet counts as not due for 60 seconds. Refreshes
  // therefore leave at 0, 61 and 122 seconds, and the next would come at 183.
  expect(refresh).toHaveBeenCalledTimes(3);
  expect(tab.getState().status).toBe('authenticated');
});

test('a tab takes over what another has refreshed, without a request', async () => {
  const { refresh, openTab } = device(3000);
  const [first, second] = [openTab(), openTab()];
  void first.refreshAfterUnauthorized();
  // The second tab's own token falls due at 2700. It then finds the first tab's session in the
  // store, which is not due until about 3301, and takes it without calling the server.
  await wait(2800);
  expect([tokenOf(second), refresh.mock.calls.length]).toEqual(['access-1', 1]);
});

// Both send `refresh-0` at once. The refused tab looks in the store again, finds the session the
// winner has saved there, and adopts it.
test('of two tabs that refresh at the same moment the loser stays signed in', async () => {
  const { store, openTab } = device(200);
  const tabs = [openTab(), openTab()];
  await wait(2);
  expect([...tabs.map(tokenOf), store.load()?.accessToken]).toEqual(Array(3).fill('access-1'));
});

test('an older session that a full storage still holds is not taken over', async () => {
  const { store, openTab } = device(200);
  // From here on the store keeps `access-0`, which expires at 200. When `access-1` falls due at
  // 3301, the stored session has another refresh token but an earlier expiry, so it is no
  // successor and `refresh-1` is sent.
  store.save = () => {};
  const tab = openTab();
  await wait(3400);
  expect(tokenOf(tab)).toBe('access-2');
});

test("another user's session in the storage is neither used nor touched", async () => {
  const { store, openTab } = device(1000);
  const tab = openTab();
  const boris = session(77, 3600, 'boris');
  store.save(boris);
  await expect(requestJson('notes', session(0, 1000))).rejects.toMatchObject({ status: 401 });
  // Anna's token is renewed at 700 seconds and answered at 701. Neither that renewal nor the
  // sign-out may write over or clear what Boris has stored.
  await wait(701);
  tab.signOut();
  expect(store.load()).toEqual(boris);
});
