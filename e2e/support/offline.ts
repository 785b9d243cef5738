import type { Page } from 'playwright-core';
import { expect } from 'vitest';

/** Starts the service worker, which the build for journeys leaves out, and waits until it holds every screen. */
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
