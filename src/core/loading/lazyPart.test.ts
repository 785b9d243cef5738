import { expect, test, vi } from 'vitest';
import { lazyPart, preloadWhenIdle } from './lazyPart';

vi.mock('./missedStylesheets', () => ({ loadMissedStylesheets: () => Promise.resolve() }));

test('what is asked for ahead comes one by one, and no failure ends it', async () => {
  vi.useFakeTimers();
  const asked: string[] = [];
  const part = (name: string) =>
    lazyPart(async () => {
      asked.push(name);
      await new Promise((resolve) => setTimeout(resolve, 10_000));
      if (name === 'calendar') throw new Error('no connection');
    });

  preloadWhenIdle(part('calendar'), part('finance'));
  const callOff = preloadWhenIdle(part('notes'));
  preloadWhenIdle(part('sheet'));
  await vi.advanceTimersByTimeAsync(9_000);
  expect(asked).toEqual(['calendar']);
  callOff();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual(['calendar', 'finance']);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual(['calendar', 'finance', 'sheet']);
});
