/*
 * Runs the real store over a fake data store and a fake clock, and checks when the document is
 * saved, what follows a failed save, and what stays on the device when the coach leaves. Each test
 * takes a store from `settledStore`, whose first save is over and wiped from the mock, so the
 * counts begin with the test's own edits. It then edits through `actions`, moves time with `pass`,
 * and reads the mocks and the status cells. Time stands still between the calls of `pass`, which
 * makes the millisecond limits exact.
 */
import { describe, expect, it, vi } from 'vitest';
import { noRecordReferences } from '@/model/document/fileReferences';
import type { AppState } from '@/model/records/appState';
import { aBookingRequest, aClient, anExercise, aState } from '@/model/testing/samples';
import { after, group, noConnection, pass, refusal, settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

const start = aState({ clients: [aClient()], exercises: [anExercise({ photoPath: 'old.jpg' })] });
const withPhone = (phone: string) => aClient({ phone });
/**
 * The phone marks which edit a state holds, so the list shows which versions were handed to `save`
 * or `stashUnsaved`, and in what order.
 */
const phones = (calls: readonly (readonly [AppState])[]) => calls.map(([state]) => state.clients[0]?.phone);

describe('saving', () => {
  it('turns a burst of changes into one save, and those made during it into one more', async () => {
    const { store, actions, save } = await settledStore(start);
    save.mockImplementation(() => after(2000));
    // The edits fall at 300, 600 and 900 ms, and each starts the wait of 900 ms afresh: the save
    // begins at 1800 ms, not at 1200.
    for (const phone of ['1', '2', '3']) {
      await pass(300);
      actions.updateClient(withPhone(phone));
    }
    await pass(899);
    expect(save).not.toHaveBeenCalled();
    await pass(1);
    // The save of '3' is now under way for 2 seconds. Both edits wait for its end, and only the
    // newer one is sent.
    actions.updateClient(withPhone('4'));
    actions.updateClient(withPhone('5'));
    await pass(2000);
    expect(phones(save.mock.calls)).toEqual(['3', '5']);
    expect(store.saveStatus.get()).toMatchObject({ status: 'saving', revision: 1 });
    await pass(2000);
    expect(store.saveStatus.get()).toMatchObject({ status: 'saved', revision: 2 });
  });

  // The first field is among the urgent ones in `saving.ts`, the second is not. No time passes
  // before the check, so a count of 1 means that the save did not wait for the usual delay.
  it.each([
    [{ cancellationWindowHours: 12 }, 1],
    [{ defaultPackageSize: 12 }, 0],
  ])('of the regulation change %o starts at once: %i', async (fields, saves) => {
    const { actions, save } = await settledStore(start);
    actions.updateRegulation(fields);
    expect(save).toHaveBeenCalledTimes(saves);
  });

  it('leaves out merges, and tells nobody of a poll without news nor readers of the document of a save', async () => {
    const listAll = async () => [aBookingRequest()];
    const { store, actions, save } = await settledStore(start, group('bookings', { listAll }));
    const redraw = vi.fn();
    store.document.subscribe(redraw);
    await actions.refreshBookingRequests();
    // The second poll brings a new object with equal contents, which must not count as a change.
    await actions.refreshBookingRequests();
    // Far longer than the 900 ms delay, so a save caused by the merge would have shown itself.
    await pass(5000);
    expect(save).not.toHaveBeenCalled();
    // Forces a save without any edit. The one redraw comes from the first poll, and the save must
    // add none.
    store.saveStatus.get().retry();
    await pass();
    expect([save.mock.calls.length, redraw.mock.calls.length]).toEqual([1, 1]);
  });

  // The number is that of all attempts, the first included. Only failures that may pass by
  // themselves are tried again; a refused row or a bad id would fail the same way.
  it.each([
    ['no connection', noConnection(), 3],
    ['503', refusal(503), 3],
    ['a refused row', refusal(409, '23505'), 1],
    ['a bad id', Object.assign(new Error('id'), { kind: 'invalid-id' }), 1],
  ])('after %s', async (_, failure, attempts) => {
    const { store, actions, save } = await settledStore(start);
    save.mockRejectedValue(failure);
    actions.updateClient(withPhone('1'));
    await pass(61_000);
    expect(save).toHaveBeenCalledTimes(attempts);
    expect(store.saveError.get()).toMatchObject({ step: 'unknown', message: failure.message });
  });

  it('goes on with a new token after a 401; two in a row end the session with the edit kept', async () => {
    const { store, actions, save, auth, stashUnsaved } = await settledStore(start);
    // Only the first attempt is refused. The refresh succeeds and the retry follows without a
    // wait, so 900 ms are enough to reach 'saved', which also clears the guard.
    save.mockRejectedValueOnce(refusal(401));
    actions.updateClient(withPhone('1'));
    await pass(900);
    expect(store.saveStatus.get().status).toBe('saved');
    // From here each save is refused: the first 401 spends the second refresh of the test, and the
    // 401 after it signs the coach out.
    save.mockRejectedValue(refusal(401));
    actions.updateClient(withPhone('2'));
    await pass(900);
    expect([auth.refreshAfterUnauthorized.mock.calls.length, auth.signOut.mock.calls.length]).toEqual([2, 1]);
    expect(phones(stashUnsaved.mock.calls)).toEqual(['2']);
  });

  it('keeps trying when the token could not be renewed for lack of a connection', async () => {
    const { store, actions, save, auth } = await settledStore(start);
    // A refresh that yields no token leaves the guard unspent. The timed retry meets the second
    // 401, which may therefore refresh again instead of ending the session, and the save after
    // that succeeds.
    auth.refreshAfterUnauthorized.mockResolvedValueOnce(false);
    save.mockRejectedValueOnce(refusal(401)).mockRejectedValueOnce(refusal(401));
    actions.updateClient(withPhone('1'));
    await pass(31_000);
    expect([store.saveStatus.get().status, auth.signOut.mock.calls.length]).toEqual(['saved', 0]);
  });

  it('loads anew only once for a row whose parent stays missing', async () => {
    const load = vi.fn(async () => start);
    const { store, actions, save } = await settledStore(start, { load });
    save.mockRejectedValue(refusal(409, '23503'));
    actions.updateClient(withPhone('1'));
    await pass(120_000);
    // One of the two loads is the one at the start; the refusals that go on for two minutes may
    // cause just one more.
    expect([store.saveStatus.get().status, load.mock.calls.length]).toEqual(['error', 2]);
  });

  it('removes a file only after a save that no longer names it', async () => {
    const { actions, save } = await settledStore(start);
    const remove = vi.fn();
    actions.removeFilesWhenSaved(noRecordReferences(['old.jpg']), remove);
    // The server still holds the record that names the old photo until a save succeeds, so the
    // failed first attempt must not release the file.
    save.mockRejectedValueOnce(noConnection());
    actions.updateExercise(anExercise({ photoPath: 'new.jpg' }));
    await pass(900);
    expect(remove).not.toHaveBeenCalled();
    await pass(30_000);
    expect(remove).toHaveBeenCalledOnce();
  });

  it('merges two cards on the server only when every earlier edit is there', async () => {
    const merge = vi.fn(async () => {});
    const { actions, save } = await settledStore(
      start,
      group('clientMerge', { merge, accountClientIds: async () => new Set() }),
    );
    save.mockImplementation(() => after(1000));
    actions.updateClient(withPhone('1'));
    await pass(900);
    actions.addClient(aClient({ id: 'c2' }));
    // Not awaited: the merge waits for saves that end only when the clock is moved below.
    void actions.mergeClients('c1', 'c2');
    // The first save ends after 1000 ms and the one with the new card after 2000. At 1500 the
    // merge must still wait, though one save is done.
    await pass(1500);
    expect(merge).not.toHaveBeenCalled();
    await pass(500);
    expect(merge).toHaveBeenCalledOnce();
  });
});

describe('leaving', () => {
  type Running = Awaited<ReturnType<typeof settledStore>>;

  // Each case gets the whole running store and picks its own way out of it.
  it.each<[string, (running: Running) => void]>([
    ['the sign-out button', ({ actions }) => actions.signOut()],
    ['removal from the screen', ({ stop }) => stop()],
    ['a hidden page', ({ page }) => page('hidden')],
    ['a closing page', ({ page }) => page('closing')],
  ])('by %s keeps the newest edit on the device', async (_, leave) => {
    const running = await settledStore(start);
    running.actions.updateClient(withPhone('1'));
    // No time has passed since the edit, so it is still waiting for its save and would be lost
    // without the copy on the device.
    leave(running);
    expect(phones(running.stashUnsaved.mock.calls)).toEqual(['1']);
    expect(running.forgetLocal).not.toHaveBeenCalled();
  });

  it('with everything saved leaves nothing on the device', async () => {
    const { actions, stop, stashUnsaved, forgetLocal } = await settledStore(start);
    actions.signOut();
    // Stopping after the sign-out must not clear the device a second time, and the edit that comes
    // later must not be stashed.
    stop();
    actions.updateClient(withPhone('1'));
    expect([forgetLocal.mock.calls.length, stashUnsaved.mock.calls.length]).toEqual([1, 0]);
  });

  it('writes nothing after the account was deleted', async () => {
    const { actions, stop, save, stashUnsaved } = await settledStore(start, { deleteAccount: async () => {} });
    actions.updateClient(withPhone('1'));
    await actions.deleteAccount();
    // Outlasts the 900 ms delay, so the edit made before the deletion would have been saved by now
    // if it were still waiting.
    await pass(1000);
    actions.signOut();
    stop();
    expect([save.mock.calls.length, stashUnsaved.mock.calls.length]).toEqual([0, 0]);
  });
});
