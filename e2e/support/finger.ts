/** A real finger: the browser gets touches, and makes of them what a phone would (scrolls, pointer events, taps). */
import type { Locator, Page } from 'playwright-core';

export interface Point {
  readonly x: number;
  readonly y: number;
}

const MOVE_STEPS = 8;

/** A point of the element, as fractions of its width and height, once it stands still and takes taps. */
export async function pointOf(target: Locator, across = 0.5, down = 0.5): Promise<Point> {
  await target.hover({ trial: true });
  const box = await target.boundingBox();
  if (!box) throw new Error(`${target} is not on the screen`);
  return { x: box.x + box.width * across, y: box.y + box.height * down };
}

/** Two fingers touch the screen one after the other, and are lifted at once. */
export async function touchBoth(page: Page, first: Point, second: Point): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [first] });
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [first, second] });
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await session.detach();
}

/** Presses, waits for `held` if a long press is meant, moves in steps, and lets go. */
export async function drag(page: Page, from: Point, to: Point, held?: () => Promise<unknown>): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [from] });
  await held?.();
  for (let step = 1; step <= MOVE_STEPS; step++) {
    const along = (start: number, end: number) => start + ((end - start) * step) / MOVE_STEPS;
    const touchPoints = [{ x: along(from.x, to.x), y: along(from.y, to.y) }];
    await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints });
  }
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await session.detach();
}
