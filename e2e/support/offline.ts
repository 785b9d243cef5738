import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** The build for journeys leaves the service worker out. Afterwards it holds all that this screen needs to start. */
export async function startWorker(page: Page, screenTestId: string): Promise<void> {
  await page.evaluate(() => navigator.serviceWorker.register('/sw.js').then(() => {}));
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.reload();
  // A screen's own files are asked for after the page's `load`.
  await page.getByTestId(screenTestId).waitFor();
}

/** Starts the service worker and waits until it holds every screen. */
export async function keepForOffline(page: Page): Promise<void> {
  await page.evaluate(() => navigator.serviceWorker.register('/sw.js').then(() => {}));
  const isKept = async () => {
    const html = await (await caches.match('/'))?.text();
    const list = await caches.match(/\/assets\/[^"]+\.json/.exec(html ?? '')?.[0] ?? 'none');
    const ahead: string[] | undefined = (await list?.json())?.ahead;
    return ahead && (await Promise.all(ahead.map((path) => caches.match(path)))).every(Boolean);
  };
  await expect.poll(() => page.evaluate(isKept), { timeout: 90_000, interval: 1000 }).toBe(true);
}
