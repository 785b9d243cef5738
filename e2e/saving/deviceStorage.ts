/** What a device holds, looked at and damaged from outside the application. */
import type { Page } from 'playwright-core';
import { COPY_DATABASE } from '@/persistence/cloudDataStore';
import { PIECEWISE_COPY_KEY } from '@/persistence/offline/documentCopy';
import { UNSAVED_EDITS_KEY } from '@/persistence/offline/outboxStorage';
import { UNSAVED_SNAPSHOT_KEY } from '@/persistence/offline/unsavedSnapshot';

/** The offline copy is one text in local storage, or pieces in the browser's database. */
export const FORMS = ['snapshot', 'pieces'] as const;
export type Form = (typeof FORMS)[number];

export type Store = 'localStorage' | 'indexedDB';

const DATABASE_QUOTA = 5_000_000;

export async function copyForm(page: Page): Promise<Form | null> {
  if (await storedKey(page, UNSAVED_SNAPSHOT_KEY)) return 'snapshot';
  return (await storedKey(page, PIECEWISE_COPY_KEY)) ? 'pieces' : null;
}

/** An edit is kept until both the server and the device's copy hold it. */
export async function keepsEdits(page: Page): Promise<boolean> {
  return (await storedKey(page, UNSAVED_EDITS_KEY)) !== undefined;
}

/** With the user's id that the application adds to it. */
function storedKey(page: Page, key: string): Promise<string | undefined> {
  return page.evaluate((start) => Object.keys(localStorage).find((name) => name.startsWith(start)), key);
}

/** Cuts short the snapshot, or the piece that holds the clients. From a page in which the application does not run. */
export async function breakCopy(page: Page, clientName: string): Promise<void> {
  const key = await storedKey(page, UNSAVED_SNAPSHOT_KEY);
  if (key) return page.evaluate((key) => localStorage.setItem(key, localStorage[key].slice(0, 999)), key);
  await page.evaluate(
    async ({ database, clientName }) => {
      const done = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      const { name = '' } = (await indexedDB.databases()).find(({ name }) => name?.startsWith(database)) ?? {};
      const transaction = (await done(indexedDB.open(name))).transaction('texts', 'readwrite');
      const store = transaction.objectStore('texts');
      const [keys, texts] = await Promise.all([done(store.getAllKeys()), done<string[]>(store.getAll())]);
      const at = texts.findIndex((text) => text.includes(clientName));
      if (at < 0) throw new Error('No piece holds the client');
      store.put(texts[at]?.slice(0, 40), keys[at]);
      await new Promise((resolve) => transaction.addEventListener('complete', resolve));
    },
    { database: COPY_DATABASE, clientName },
  );
}

/** To the browser's own limit, so that not one more character fits. */
export function fillLocalStorage(page: Page): Promise<void> {
  return page.evaluate(() => {
    let filler = '';
    for (let length = 2 ** 23; length >= 1; length /= 2) {
      try {
        localStorage.setItem('filler', filler + 'x'.repeat(length));
        filler += 'x'.repeat(length);
      } catch (error) {
        if (!(error instanceof DOMException && error.name === 'QuotaExceededError')) throw error;
      }
    }
  });
}

/** In bytes. The browser remembers how much room is left, so a small quota has to be set before the first write. */
export async function setDatabaseQuota(page: Page, origin: string, quotaSize = DATABASE_QUOTA): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize });
}

/** The browser itself refuses every write from now on. */
export async function fillDatabase(page: Page): Promise<void> {
  await setDatabaseQuota(page, new URL(page.url()).origin, 1);
  // The large write makes it look at the quota again.
  for (const length of [DATABASE_QUOTA, 1]) {
    const isRefused = await page.evaluate(
      (length) =>
        new Promise((resolve) => {
          const noise = Uint8Array.from({ length }, () => Math.random() * 256);
          const request = indexedDB.open(`filler ${length}`);
          request.onupgradeneeded = () => request.result.createObjectStore('noise').put(noise, 0);
          request.onsuccess = () => resolve(false);
          request.onerror = () => resolve(true);
        }),
      length,
    );
    if (!isRefused) throw new Error(`The database has taken ${length} bytes more`);
  }
}

/** From the next start on, as a browser does that lets no site keep data. */
export async function forbid(page: Page, ...stores: readonly Store[]): Promise<void> {
  await page.context().addInitScript((names) => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    if (names.includes('localStorage')) Object.defineProperty(window, 'localStorage', { get: refuse });
    if (names.includes('indexedDB')) IDBFactory.prototype.open = refuse;
  }, stores);
}
