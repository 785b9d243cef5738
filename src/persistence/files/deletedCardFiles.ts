/** The stored files of deleted cards. No screen leads to them any more, so none may stay behind. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { toDbIds } from '@/core/ids/dbIds';
import { callRpc } from '@/core/rest/restRequest';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';
import type { Client } from '@/model/records/client';
import { asTexts } from '@/persistence/rows/columns';
import { createBodyCompositionPdfStorage } from './analysisStorage';
import { createMeasurementPhotoStorage } from './measurementPhotoStorage';
import { createPaymentReceiptStorage } from './receiptStorage';
import { logFailure } from './storageFolders';

const KEY = 'kestrova:deleted-cards:v1';

interface DeletedCardFiles {
  /** Call it before the card is deleted: the page may be closed before the server hears of it. */
  expect(client: Client): void;
  areExpected(): boolean;
  /** Call it once the deletion is saved. Never fails: what stays is found the next time. */
  remove(): Promise<void>;
}

export function createDeletedCardFiles(auth: AuthSessionRef, storage = createBrowserStorage()): DeletedCardFiles {
  const coachId = auth.current.userId;
  const key = userScopedKey(KEY, coachId);
  const stores = [createBodyCompositionPdfStorage, createMeasurementPhotoStorage, createPaymentReceiptStorage].map(
    (create) => create(auth, coachId),
  );
  const expected = () => asTexts(readJson(storage, key, Array.isArray));

  async function remove(): Promise<void> {
    const gone = expected();
    // Only the server knows whether the card has stayed after all, with what another device has recorded in it.
    const left = asTexts(await callRpc('list_deleted_cards_with_files', { p_gone: gone }, auth.current));
    await Promise.all(left.flatMap((id) => stores.map((store) => store.removeClientFiles(id))));
    const done = gone.filter((id) => !left.includes(id));
    storeJson(
      storage,
      key,
      expected().filter((id) => !done.includes(id)),
    );
  }

  return {
    expect: ({ id, mergedIds = [] }) => void storeJson(storage, key, [...expected(), ...toDbIds([id, ...mergedIds])]),
    areExpected: () => expected().length > 0,
    remove: () => remove().catch(logFailure('deleted cards: файлы не удалены')),
  };
}
