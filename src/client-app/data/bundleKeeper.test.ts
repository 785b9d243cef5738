/*
 * Checks how background refreshes and local changes share one bundle, using a fake server and a
 * real save tracker. The tests change what the server holds, keep writes open or overtake a
 * refresh, and then look at what the keeper shows.
 */
import { expect, test } from 'vitest';
import type { ClientBundle } from '@/model/client-app/clientBundle';
import { aBundle } from '@/model/testing/clientBundle';
import { createBundleKeeper } from './bundleKeeper';
import { createSaveTracker } from './saveTracker';

async function running(first: ClientBundle = aBundle()) {
  const server = { bundle: first, reads: 0 };
  const tracker = createSaveTracker();
  const keeper = createBundleKeeper(async () => {
    server.reads += 1;
    // A fresh copy for each read, as a parsed answer would be. An object that stays identical in
    // the bundle was therefore kept by the merge.
    return structuredClone(server.bundle);
  }, tracker.isWriting);
  // This first load already counts as one read, but it does not move `liveTick`.
  await keeper.load();
  /** Gives the function that lets the write succeed. */
  function startWrite() {
    // Replaced at once: `track` calls the write synchronously, so `finish` is the real resolver
    // before `startWrite` returns.
    let finish = () => {};
    const written = tracker.track(
      () =>
        new Promise<void>((resolve) => {
          finish = resolve;
        }),
    );
    return () => {
      finish();
      return written;
    };
  }
  return { server, tracker, keeper, startWrite, name: () => keeper.bundle.get()?.selfName };
}

test('a refresh replaces only what has changed', async () => {
  const { server, keeper } = await running();
  const before = keeper.bundle.get();
  await keeper.refresh();
  expect(keeper.bundle.get()).toBe(before);

  server.bundle = aBundle({ selfName: 'Аня' });
  await keeper.refresh();
  expect(keeper.bundle.get()?.selfName).toBe('Аня');
  expect(keeper.bundle.get()?.sessions).toBe(before?.sessions);
});

test('a refresh that a local change overtakes is dropped, and still counted', async () => {
  const { keeper, name } = await running();
  // Not awaited, so the edit on the next line lands while the read is still under way.
  const refreshed = keeper.refresh();
  keeper.updateData((data) => ({ ...data, selfName: 'только что' }));
  await refreshed;
  expect([name(), keeper.liveTick.get()]).toEqual(['только что', 1]);
});

test('nothing is read or replaced until the last write has ended, however it ends', async () => {
  const { server, tracker, keeper, startWrite, name } = await running();
  server.bundle = aBundle({ selfName: 'Аня' });
  // Starts its read before any write, so it is the answer that must be dropped, not the request.
  const overtaken = keeper.refresh();
  const finish = startWrite();
  // This write fails while the first is still open. Pending writes are counted, so its end must
  // not let refreshes through.
  await expect(tracker.track(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  await overtaken;
  await keeper.refresh();
  // Two reads: the load and the overtaken refresh. The refresh just above returned without asking
  // the server.
  expect([name(), server.reads]).toEqual(['Анна', 2]);

  await finish();
  await keeper.refresh();
  expect(name()).toBe('Аня');
});

test('a card that vanishes is reported; one that was gone from the start is waited for', async () => {
  const withoutCard = { ...aBundle(), client: null };
  const linked = await running();
  linked.server.bundle = withoutCard;
  expect(await linked.keeper.refresh()).toBe('card-gone');

  const lost = await running(withoutCard);
  // There was no card before either, so nothing has vanished and the refresh is an ordinary one.
  expect(await lost.keeper.refresh()).toBe('done');
  lost.server.bundle = aBundle();
  await lost.keeper.refresh();
  expect(lost.keeper.bundle.get()?.client).not.toBeNull();
});
