/*
 * Runs the storage functions for receipts, PDFs, photos and avatars against the test application's
 * backend, checking where a file ends up, who may read or replace it and what a removal leaves. A
 * test gets its people from `application.people()`, acts as them through `authOf`, and reads back
 * with `filesOf(coach)` what is really stored. Failures are staged by `disturb`, which has to be
 * called before the request it is to catch. Where the number of requests or log lines matters, a
 * spy on `fetch` or `console.error` is set up first.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { readCachedAvatar } from '@/core/auth/avatarCache';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { createBodyCompositionPdfStorage, signedAnalysisUrl } from '@/persistence/files/analysisStorage';
import { replaceAvatar, watchAvatar } from '@/persistence/files/avatarSource';
import { downloadAvatar, removeAvatar, uploadAvatar } from '@/persistence/files/avatarStorage';
import { loadEquipmentPhotos, removeEquipmentPhoto, uploadEquipmentPhoto } from '@/persistence/files/equipmentPhotos';
import { loadPhotoUrl } from '@/persistence/files/exercisePhotos';
import { createMeasurementPhotoStorage } from '@/persistence/files/measurementPhotoStorage';
import { downloadPhotoObject, uploadPhotoObject } from '@/persistence/files/photoObjects';
import { createPaymentReceiptStorage, signedReceiptUrl } from '@/persistence/files/receiptStorage';
import { deleteStorageFolder, listStorageFolder } from '@/persistence/files/storageFolders';
import { newClient } from '../support/people';
import { authOf, disturb, neverSent, setUpApplication } from './application';

const application = setUpApplication();
const { filesOf } = application;
// Puts back the real `fetch` and `console.error`, so calls counted in one test do not reach the
// next.
afterEach(() => void vi.restoreAllMocks());

const jpeg = (text = 'photo') => new Blob([text], { type: 'image/jpeg' });
/**
 * A null URL is handed back as it is, so a missing file shows up as a failed comparison and not as
 * an error thrown by `fetch`.
 */
const textAt = async (url: string | null) => url && (await fetch(url, { method: 'GET' })).text();
/**
 * Keeps expected errors out of the test output and returns the spy, so a test can also count them.
 */
const watchLog = () => vi.spyOn(console, 'error').mockImplementation(() => {});

test('a folder is listed and deleted past the size of a page, sub-folders included, and nothing beside it', async () => {
  const { coach } = await application.people();
  // Rows are inserted directly, which spares 2002 uploads. Under `a/` lie 2000 files and one two
  // levels deeper; `ab/x` begins with the same letter, so deleting by a prefix without its closing
  // slash would take it too.
  await application.backend().sql(
    `insert into storage.objects (bucket_id, name)
     select 'exercise-photos', $1 || name from (
       select '/a/' || n from generate_series(1, 2000) n union all values ('/a/deep/er/x'), ('/ab/x')) as files (name)`,
    [coach.id],
  );
  // Refused are the empty path, the coach's whole folder, a leading slash and a doubled one. The
  // count of 2001 below also shows that these refusals deleted nothing.
  for (const folder of ['', coach.id, `/${coach.id}/`, `${coach.id}//`]) {
    await expect(deleteStorageFolder(authOf(coach), 'exercise-photos', folder)).rejects.toThrow('недопустимая папка');
  }
  // The set counts distinct paths: a page returned twice cannot make up for one that was skipped.
  expect(new Set(await listStorageFolder(authOf(coach), 'exercise-photos', `${coach.id}/a/`)).size).toBe(2001);
  await deleteStorageFolder(authOf(coach), 'exercise-photos', `${coach.id}/a/`);
  expect(await filesOf(coach)).toEqual([`${coach.id}/ab/x`]);
});

test('a path written by somebody else never steers a request out of its bucket', async () => {
  const { coach } = await application.people();
  const log = watchLog();
  const requests = vi.spyOn(globalThis, 'fetch');
  // A URL parser resolves the `..` segments. Appended to
  // `/storage/v1/object/sign/payment-receipts/`, the five of them climb over five segments to the
  // root, and the request would go to `/auth/v1/logout`.
  const hostile = '../../../../../auth/v1/logout';

  await expect(signedReceiptUrl(coach, hostile)).rejects.toThrow('Не удалось открыть чек');
  await expect(signedAnalysisUrl(coach, hostile, false)).rejects.toThrow('Не удалось открыть файл');
  await expect(downloadPhotoObject(authOf(coach), hostile)).rejects.toThrow('Не удалось открыть фото');
  // Unlike the three reads above, a removal has to resolve even for such a path. The four calls
  // together log one error and send no request.
  await createBodyCompositionPdfStorage(authOf(coach), coach.id).remove(hostile);
  expect(log).toHaveBeenCalledOnce();
  expect(requests).not.toHaveBeenCalled();

  // URL parsing treats `%2e%2e` like `..`, so the encoded form is tried as well. This one does
  // send a request, and `new URL` shows the path after dots are resolved, which must still lie in
  // the receipts bucket.
  await expect(signedReceiptUrl(coach, hostile.replaceAll('..', '%2e%2e'))).rejects.toThrow('Не удалось открыть чек');
  expect(new URL(String(requests.mock.lastCall?.[0])).pathname).toMatch(
    /^\/storage\/v1\/object\/sign\/payment-receipts\//,
  );
});

test('a receipt goes from the client to his coach, to nobody else, and is never replaced', async () => {
  const { coach, client, clientId } = await application.people();
  const neighbour = await newClient(application.backend(), coach);
  const receipts = createPaymentReceiptStorage(authOf(client), coach.id);
  // Both uploads below use this id and therefore the same path, which is why the second is
  // answered with 409. Reading `1000` afterwards proves that the refused upload left the first
  // file untouched.
  const claimId = createId('pcl');

  const path = await receipts.upload(clientId, claimId, jpeg('1000'));
  expect(path).toBe(`${coach.id}/${toDbId(clientId)}/${toDbId(claimId)}.jpg`);
  await expect(receipts.upload(clientId, claimId, jpeg('9000'))).rejects.toThrow('Не удалось загрузить чек (409)');
  expect(await textAt(await signedReceiptUrl(coach, path))).toBe('1000');
  // Another client of the same coach gets 404, the answer for a file that does not exist.
  await expect(signedReceiptUrl(neighbour, path)).rejects.toThrow('Не удалось открыть чек (404)');

  const second = await receipts.upload(clientId, createId('pcl'), jpeg());
  await receipts.remove(path);
  expect(await filesOf(coach)).toEqual([second]);
  await createPaymentReceiptStorage(authOf(coach), coach.id).removeClientFiles(clientId);
  expect(await filesOf(coach)).toEqual([]);
});

test("the coach's PDF is replaced, the client's is not, and a removal may be repeated", async () => {
  const { coach, client, clientId } = await application.people();
  const coachs = createBodyCompositionPdfStorage(authOf(coach), coach.id);
  const clients = createBodyCompositionPdfStorage(authOf(client), coach.id);
  const id = createId('bca');
  const log = watchLog();

  // The coach writes twice under one id, and the second content wins. The client's `uploadOwn`
  // with the same id gets a path of its own, so it neither meets nor replaces the coach's file.
  await coachs.upload(clientId, id, new Blob(['old']));
  const path = await coachs.upload(clientId, id, new Blob(['new']));
  const own = await clients.uploadOwn(clientId, id, new Blob(['own']));
  await expect(clients.uploadOwn(clientId, id, new Blob(['again']))).rejects.toThrow('Не удалось загрузить PDF (409)');
  const download = await fetch(await signedAnalysisUrl(client, path, true));
  expect(download.headers.get('content-disposition')).toContain(`${toDbId(id)}.pdf`);
  expect(await download.text()).toBe('new');

  await coachs.remove(path);
  // Removing a file that is already gone must resolve without a log line, as the check on `log`
  // further down confirms.
  await coachs.remove(path);
  expect(await filesOf(coach)).toEqual([own]);
  await expect(signedAnalysisUrl(coach, path, false)).rejects.toThrow('(404). Обновите данные');
  // A missing file and a request that never got through have different messages: the first advises
  // refreshing the data, the second checking the connection.
  disturb(/sign/, neverSent);
  await expect(signedAnalysisUrl(coach, own, false)).rejects.toThrow('Не удалось открыть файл. Проверьте интернет');
  expect(log).not.toHaveBeenCalled();

  // A blank client id must not widen the removal to other files: the call resolves and the
  // client's PDF stays. Only the real id empties the folder.
  await coachs.removeClientFiles(' ');
  expect(await filesOf(coach)).toEqual([own]);
  await coachs.removeClientFiles(clientId);
  expect(await filesOf(coach)).toEqual([]);
});

test("a client adds measurement photos only to his own sub-folder, and they go with the card's files", async () => {
  const { coach, client, clientId } = await application.people();
  const coachs = createMeasurementPhotoStorage(authOf(coach), coach.id);
  const clients = createMeasurementPhotoStorage(authOf(client), coach.id);
  const id = createId('bm');

  // Without the last argument the client's upload is refused with 403; with `true` it goes to the
  // place where he may write.
  await expect(clients.upload(clientId, id, 'front', jpeg())).rejects.toThrow('Не удалось загрузить фото (403)');
  const own = await clients.upload(clientId, id, 'front', jpeg(), true);
  await coachs.remove([await coachs.upload(clientId, id, 'side', jpeg())]);
  expect(await filesOf(coach)).toEqual([own]);
  // The coach's removal for the whole client also takes the photo which the client added himself.
  await coachs.removeClientFiles(clientId);
  expect(await filesOf(coach)).toEqual([]);
});

test('a photo is downloaded once; a failure is logged and tried again, a missing file is neither', async () => {
  const { coach, client } = await application.people();
  const path = `${coach.id}/squat.jpg`;
  await uploadPhotoObject(authOf(coach), path, jpeg('squat'));
  const log = watchLog();

  // The handlers apply to matching requests in turn: the first fails, the second passes, a third
  // would fail. The repeated load must therefore return the same URL without a request. `none.jpg`
  // does not match the pattern, so its null comes from the backend and adds no log line.
  disturb(/squat/, neverSent, (send) => send(), neverSent);
  expect(await loadPhotoUrl(authOf(client), path)).toBeNull();
  const url = await loadPhotoUrl(authOf(client), path);
  expect(await loadPhotoUrl(authOf(client), path)).toBe(url);
  expect(await loadPhotoUrl(authOf(client), `${coach.id}/none.jpg`)).toBeNull();
  expect(log).toHaveBeenCalledOnce();
  expect(await textAt(url)).toBe('squat');
});

test('an upload after a failed listing replaces one photo of the gym and hides no other', async () => {
  const { coach } = await application.people();
  const auth = authOf(coach);
  const inGym = (name: string) => `${coach.id}/equipment/${name}.jpg`;
  // `leg-press-a1` is stored after `leg-press-a2`, yet `a2` must be the one shown, so the latest
  // upload does not decide between two files of one machine.
  for (const name of ['leg-press-a2', 'leg-press-a1', 'rack-a1']) await uploadPhotoObject(auth, inGym(name), jpeg());
  watchLog();
  disturb(/object\/list/, neverSent);
  // A failed listing gives an empty map instead of an error. The uploads that follow must not take
  // it for an empty gym, or `leg-press` would vanish from the photos.
  expect((await loadEquipmentPhotos(auth, coach.id)).size).toBe(0);

  await Promise.all(['rack', 'bench'].map((id) => uploadEquipmentPhoto(auth, coach.id, id, jpeg(id))));
  const photos = await loadEquipmentPhotos(auth, coach.id);
  expect(photos.get('leg-press')).toBe(inGym('leg-press-a2'));
  for (const id of ['rack', 'bench']) expect(await textAt(await loadPhotoUrl(auth, photos.get(id) ?? ''))).toBe(id);
  // Polled, because the replaced file may still be there when the upload has resolved.
  await expect.poll(() => filesOf(coach)).not.toContain(inGym('rack-a1'));

  // A failed removal rejects and leaves the photos as they were; repeating it then succeeds.
  disturb(/^DELETE/, neverSent);
  await expect(removeEquipmentPhoto(auth, coach.id, 'rack')).rejects.toThrow();
  expect(await loadEquipmentPhotos(auth, coach.id)).toEqual(photos);
  expect((await removeEquipmentPhoto(auth, coach.id, 'rack')).has('rack')).toBe(false);
  expect(await filesOf(coach)).not.toContain(photos.get('rack'));
});

test('an avatar is shown from the device first, and goes when it was removed elsewhere', async () => {
  const { coach, client } = await application.people();
  for (const text of ['first', 'second']) await uploadAvatar(coach, coach.id, jpeg(text));
  const stored = await downloadAvatar(client, coach.id);
  expect(await stored?.text()).toBe('second');
  await expect(uploadAvatar(client, coach.id, jpeg())).rejects.toThrow('Не удалось сохранить фотографию (403)');

  // Puts the picture on the device. The removals below reach only storage, so the watcher first
  // shows this copy, then null, and clears the copy.
  replaceAvatar(coach.id, stored);
  await removeAvatar(coach, coach.id);
  await removeAvatar(coach, coach.id);
  const shown: (Blob | null)[] = [];
  watchAvatar(authOf(client), coach.id, (picture) => shown.push(picture));
  await expect.poll(() => shown).toEqual([stored, null]);
  expect(await readCachedAvatar(coach.id)).toBeNull();
});

test("a screen's avatars cost one listing, and a download only for those who have one", async () => {
  const { coach, client } = await application.people();
  const { coach: stranger } = await application.people();
  for (const user of [client, stranger]) await uploadAvatar(user, user.id, jpeg());
  // Set after the uploads, so that only the requests of the downloads are counted.
  const requests = vi.spyOn(globalThis, 'fetch');

  // Started together, the three calls share one listing. Only the client's avatar is then fetched,
  // making 1 + 1 = 2 requests; the stranger has one too, but this coach gets null for it.
  const photos = await Promise.all([coach, client, stranger].map(({ id }) => downloadAvatar(coach, id)));
  expect(photos.map(Boolean)).toEqual([false, true, false]);
  expect(requests).toHaveBeenCalledTimes(2);
});

test('a slow download does not bring back an avatar that was replaced meanwhile', async () => {
  const { coach } = await application.people();
  const fresh = jpeg('fresh');
  const shown: (Blob | null)[] = [];
  await new Promise((answered) => {
    disturb(/avatar/, async (send) => {
      // The real answer, that there is no photo, is held back until the new avatar is in place.
      const noPhoto = await send();
      replaceAvatar(coach.id, fresh);
      // The timer fires after the watcher has had its turn with the late answer, so a wrongly
      // shown null would already be in `shown`.
      setTimeout(answered);
      return noPhoto;
    });
    watchAvatar(authOf(coach), coach.id, (picture) => shown.push(picture));
  });
  expect(shown).toEqual([fresh]);
  expect(await readCachedAvatar(coach.id)).toBe(fresh);
});
