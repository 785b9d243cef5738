/** The two ways to the coach's screen, each beside the least that its data takes. Times are in ms. */
import type { BrowserContext, Page, Request } from 'playwright-core';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { COPY_DATABASE } from '@/persistence/cloudDataStore';
import { WORKBENCH_PATH } from '../support/workbench/buildWorkbench';
import { emptySlowTab, slowTab } from './slowPhone';

export interface Start {
  /** Left open, on the dashboard. */
  readonly page: Page;
  readonly ms: number;
  /** In the document that the screen shows. */
  readonly sets: number;
}

interface Read {
  readonly url: string;
  readonly headers: Record<string, string>;
}

/** From the first request until the dashboard is painted. `reads` are the requests for rows made until then. */
export async function startFromServer(device: BrowserContext): Promise<Start & { readonly reads: readonly Read[] }> {
  const page = await slowTab(device);
  const reads: Read[] = [];
  const note = (request: Request) => {
    const url = request.url();
    if (request.method() === 'GET' && url.includes('/rest/v1/')) reads.push({ url, headers: request.headers() });
  };
  page.on('request', note);
  const start = await openDashboard(page, 'firstRequestAt');
  page.off('request', note);
  return { ...start, reads };
}

/** The same requests, sent all at once from an empty page, and their rows parsed and held. */
export async function plainTransfer(device: BrowserContext, reads: readonly Read[]): Promise<number> {
  const page = await emptySlowTab(device);
  const ms = await page.evaluate(async (all) => {
    const start = performance.now();
    await Promise.all(
      all.map(async ({ url, headers }) => {
        const answer = await fetch(url, { headers });
        if (!answer.ok) throw new Error(`${url} gave ${answer.status}`);
        return answer.json();
      }),
    );
    return performance.now() - start;
  }, reads);
  await page.close();
  return ms;
}

/** With no network: from the first touch of the copy until the dashboard is painted. */
export async function startFromCopy(device: BrowserContext): Promise<Start> {
  const page = await slowTab(device);
  // The page's own files still arrive, as they would from the service worker.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'onLine', { value: false });
    window.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  });
  const start = await openDashboard(page, 'firstCopyReadAt');
  await page.getByTestId('offline-plaque').first().waitFor({ state: 'attached' });
  return start;
}

/** Every text of the copy, read by an empty page in one request and parsed. */
export async function plainRead(device: BrowserContext, coachId: string): Promise<number> {
  const page = await emptySlowTab(device);
  const ms = await page.evaluate(
    async (name) => {
      const resultOf = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      const start = performance.now();
      const database = await resultOf(indexedDB.open(name));
      const texts = await resultOf(database.transaction('texts').objectStore('texts').getAll());
      if (texts.map((text) => JSON.parse(text)).length === 0) throw new Error('The copy is empty');
      return performance.now() - start;
    },
    userScopedKey(COPY_DATABASE, coachId),
  );
  await page.close();
  return ms;
}

async function openDashboard(page: Page, from: 'firstRequestAt' | 'firstCopyReadAt'): Promise<Start> {
  await page.goto(WORKBENCH_PATH);
  await page.waitForFunction(() => probe.dashboardPaintedAt, null, { polling: 250 });
  const figures = await page.evaluate(
    (since) => ({
      ms: Number(probe.dashboardPaintedAt) - Number(probe[since]),
      sets: workbench.store.getState().workoutSets.length,
    }),
    from,
  );
  return { page, ...figures };
}
