/*
 * Checks the refresh loop and the merge that keeps identities. The clock starts at zero and moves
 * only when a test advances it, and a small event target plays the `document`, so a test can hide
 * the page and bring it back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startLiveRefresh } from './liveRefresh';
import { mergeKeepingIdentity } from './mergeKeepingIdentity';

class Page extends EventTarget {
  visibilityState: DocumentVisibilityState = 'visible';

  become(state: DocumentVisibilityState) {
    this.visibilityState = state;
    this.dispatchEvent(new Event('visibilitychange'));
  }
}

/**
 * The async variant lets promises settle between timers, which the loop needs to set its next one.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

test('only the first failure in a row is retried sooner', async () => {
  // One entry per run: 30 fails and is retried after 5 s, 35 throws and waits the full 30, 65
  // succeeds and resets the count, so the failure at 95 is retried early again.
  const results = [false, 'throws', true, false, true];
  const runs: number[] = [];
  startLiveRefresh(async () => {
    const result = results[runs.push(Date.now() / 1000) - 1];
    if (result === 'throws') throw new Error('offline');
    return result === true;
  }, new Page());
  await wait(130);
  expect(runs).toEqual([30, 35, 65, 95, 100, 130]);
});

test('a hidden page rests, a returning one asks at once, and a stopped loop stays stopped', async () => {
  const page = new Page();
  const refresh = vi.fn(() => new Promise<boolean>((resolve) => setTimeout(resolve, 1000, true)));
  const stop = startLiveRefresh(refresh, page);
  page.become('hidden');
  await wait(60);
  expect(refresh).not.toHaveBeenCalled();
  page.become('visible');
  // Finds the first request still running, so it asks nothing.
  page.become('visible');
  stop();
  await wait(120);
  page.become('visible');
  expect(refresh).toHaveBeenCalledOnce();
});

test('unchanged parts keep their identity', () => {
  const shown = { sessions: [{ id: 1 }], notes: ['a'] };
  expect(mergeKeepingIdentity(shown, structuredClone(shown))).toBe(shown);
  const merged = mergeKeepingIdentity(shown, { sessions: [{ id: 1 }], notes: ['b'] });
  expect(merged.sessions).toBe(shown.sessions);
  expect(merged.notes).toEqual(['b']);
});
