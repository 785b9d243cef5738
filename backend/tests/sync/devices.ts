/** The coach's devices, and the line between them and the backend. */
import { vi } from 'vitest';
import { isRecord, listOf } from '@/core/narrow';
import { FetchTimeoutError } from '@/core/rest/transport';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { createMemoryDatabase, type TextDatabase } from '@/core/storage/textDatabase';
import type { AppState } from '@/model/records/appState';
import { createCloudDataStore } from '@/persistence/cloudDataStore';
import type { TestBackend, TestUser } from '../../local/testBackend';
import { authOf } from '../persistence/application';

export type Device = ReturnType<typeof newDevice>;

export function newDevice(coach: TestUser) {
  const items = new Map<string, string>();
  const databases = new Map<string, Map<string, string>>();
  const limits = { storageLength: Infinity };

  /** A page of the application on this device. One that is closed, at once or after so many writes, writes no more. */
  function open(writesLeft = Infinity) {
    const alive = () => writesLeft-- > 0;
    const storage: KeyValueStorage = {
      getItem: (key) => items.get(key) ?? null,
      setItem(key, text) {
        const others = [...items].reduce((sum, [name, value]) => sum + (name === key ? 0 : value.length), 0);
        if (others + text.length > limits.storageLength) refuse();
        if (alive()) items.set(key, text);
      },
      removeItem: (key) => void (items.has(key) && alive() && items.delete(key)),
    };
    function openDatabase(name: string): TextDatabase {
      const texts = databases.get(name) ?? new Map<string, string>();
      databases.set(name, texts);
      const real = createMemoryDatabase(texts);
      const later = async <R>(work: () => Promise<R> | false): Promise<R> => {
        await new Promise(setImmediate);
        return work() || new Promise<never>(() => {});
      };
      return {
        keys: () => later(real.keys),
        readAll: (convert) => later(() => real.readAll(convert)),
        put: (put) => later(() => alive() && real.put(put)),
        change: (plan) => later(() => alive() && real.change(plan)),
        changeIf: (...args) => later(() => alive() && real.changeIf(...args)),
      };
    }
    const store = createCloudDataStore(authOf(coach), coach.id, storage, openDatabase);
    return {
      ...store,
      closeAfter(writes: number) {
        writesLeft = writes;
      },
      isClosed: () => writesLeft < 0,
    };
  }

  return { open, items, databases, limits };
}

/** A new coach who has saved this document from a page that is still open. */
export async function coachWith(backend: TestBackend, state: AppState) {
  const coach = await backend.signUp('coach');
  const device = newDevice(coach);
  const page = device.open();
  await page.save(state);
  return { coach, device, page };
}

/** What a device that has never been used finds. */
export function onServer(coach: TestUser): Promise<AppState> {
  return newDevice(coach).open().load();
}

/** Lets the device's database finish what it does in the background. */
export async function aMomentLater(): Promise<void> {
  for (let turn = 0; turn < 200; turn++) await new Promise(setImmediate);
}

export type Cut = 'before the request' | 'before the answer';

/** Notes every request from now on as "POST workout_sets", with the number of its rows. */
export function watchLine() {
  const send = fetch;
  const line = {
    requests: [] as { readonly call: string; readonly rows: number }[],
    /** The request of this number, counted from 0, meets the cut, and none gets through after it. */
    cut: null as { readonly at: number; readonly how: Cut } | null,
    writes: () => line.requests.filter(({ call }) => !call.startsWith('GET')),
    restore() {
      line.cut = null;
      line.requests = [];
    },
  };
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const body: unknown = typeof init.body === 'string' ? JSON.parse(init.body) : null;
    const call = `${init.method ?? 'GET'} ${new URL(url).pathname.split('/').at(-1)}`;
    const rows = listOf(isRecord(body) ? body['p_rows'] : body).length;
    const number = line.requests.push({ call, rows }) - 1;
    const { cut } = line;
    if (!cut || number < cut.at) return send(url, init);
    if (number === cut.at && cut.how === 'before the answer') await send(url, init);
    // A time-out, which the REST client does not try again by itself.
    throw new FetchTimeoutError();
  });
  return line;
}

function refuse(): never {
  throw new DOMException('The storage refused', 'QuotaExceededError');
}
