/*
 * Checks the queue of parts loaded ahead, on fake timers. A part takes ten seconds to arrive, and
 * `asked` records the moment its import starts, so the list shows what was on the line and when.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { lazyPart, preloadWhenIdle } from './lazyPart';

vi.mock('./missedStylesheets', () => ({ loadMissedStylesheets: () => Promise.resolve() }));

const asked: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  asked.length = 0;
});

// The queue is one for the whole page.
afterEach(() => vi.runAllTimersAsync());

function part(name: string) {
  return lazyPart(async () => {
    asked.push(name);
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    if (name === 'calendar') throw new Error('no connection');
  });
}

test('what is asked for ahead comes one by one, and no failure ends it', async () => {
  preloadWhenIdle(part('calendar'), part('finance'));
  const callOff = preloadWhenIdle(part('notes'));
  preloadWhenIdle(part('sheet'));
  await vi.advanceTimersByTimeAsync(9_000);
  expect(asked).toEqual(['calendar']);
  // By now the idle wait is over and `notes` stands in the queue, so only the flag read at its
  // turn can skip it.
  callOff();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual(['calendar', 'finance']);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual(['calendar', 'finance', 'sheet']);
});

test('a part that somebody waits for has the line to itself, also when it fails', async () => {
  preloadWhenIdle(part('finance'), part('notes'));
  await vi.advanceTimersByTimeAsync(9_000);
  part('calendar')
    .load()
    .catch(() => {});
  // This reaches 18 seconds: `finance` has arrived, but `calendar` runs from 9 to 19, so `notes`
  // still waits.
  await vi.advanceTimersByTimeAsync(9_000);
  expect(asked).toEqual(['finance', 'calendar']);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(asked).toEqual(['finance', 'calendar', 'notes']);
});
