/** The two ways to the coach's screen, each beside the least that its data takes. Times are in ms. */
import type { BrowserContext, Page, Request } from 'playwright-core';
import { WORKBENCH_PATH } from '../support/workbench/buildWorkbench';
import { emptySlowTab, fullSpeed, slowTab } from './slowPhone';

export interface Start {
  /** Left open, on the dashboard. */
  readonly page: Page;
  /** From opening the address until the dashboard is painted. */
  readonly ms: number;
  /** In the document that the screen shows. */
  readonly sets: number;
}

interface Read {
  readonly url: string;
  readonly headers: Record<string, string>;
}

const PLAIN_COPY = 'plain-copy';
/** Longer texts are read no faster. */
const PLAIN_PIECE_RECORDS = 256;

/** `reads` are the requests for rows made until the dashboard was painted. */
export async function startFromServer(device: BrowserContext): Promise<Start & { readonly reads: readonly Read[] }> {
  const page = await slowTab(device);
  const reads: Read[] = [];
  const note = (request: Request) => {
    const url = request.url();
    if (request.method() === 'GET' && url.includes('/rest/v1/')) reads.push({ url, headers: request.headers() });
  };
  page.on('request', note);
  const start = await openDashboard(page);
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

/** With no network. */
export async function startFromCopy(device: BrowserContext): Promise<Start> {
  const page = await slowTab(device);
  // The page's own files still arrive, as they would from the service worker.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'onLine', { value: false });
    window.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  });
  const start = await openDashboard(page);
  await page.getByTestId('offline-plaque').first().waitFor({ state: 'attached' });
  return start;
}

/** Stores the page's document beside its copy, as plain JSON, and names the database. The page is left unslowed. */
export async function storePlainCopy(page: Page): Promise<string> {
  await fullSpeed(page);
  await page.evaluate(
    async ([name, size]) => {
      const opening = indexedDB.open(name);
      opening.onupgradeneeded = () => opening.result.createObjectStore('texts', { autoIncrement: true });
      await new Promise((resolve) => opening.addEventListener('success', resolve));
      const texts = opening.result.transaction('texts', 'readwrite').objectStore('texts');
      texts.clear();
      for (const slice of Object.values(workbench.store.getState())) {
        const list = Array.isArray(slice) ? slice : [slice];
        for (let at = 0; at < list.length; at += size) texts.put(JSON.stringify(list.slice(at, at + size)));
      }
      await new Promise((resolve, reject) => {
        texts.transaction.oncomplete = resolve;
        texts.transaction.onabort = () => reject(texts.transaction.error);
      });
    },
    [PLAIN_COPY, PLAIN_PIECE_RECORDS] as const,
  );
  return PLAIN_COPY;
}

/** Every text of that database, read by an empty page in one request and parsed. */
export async function plainRead(device: BrowserContext, database: string): Promise<number> {
  const page = await emptySlowTab(device);
  const ms = await page.evaluate(async (name) => {
    const resultOf = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const start = performance.now();
    const opened = await resultOf(indexedDB.open(name));
    const texts = await resultOf(opened.transaction('texts').objectStore('texts').getAll());
    if (texts.map((text) => JSON.parse(text)).length === 0) throw new Error('The copy is empty');
    return performance.now() - start;
  }, database);
  await page.close();
  return ms;
}

async function openDashboard(page: Page): Promise<Start> {
  await page.goto(WORKBENCH_PATH);
  await page.waitForFunction(() => probe.dashboardPaintedAt, null, { polling: 250 });
  const figures = await page.evaluate(() => ({
    ms: Number(probe.dashboardPaintedAt),
    sets: workbench.store.getState().workoutSets.length,
  }));
  return { page, ...figures };
}
