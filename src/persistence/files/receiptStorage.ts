/*
 * Uploads, opens and deletes payment receipts in their bucket, under the coach's folder. An upload
 * gives the path that open and remove take later; opening first exchanges it for a signed link.
 * Failures of upload and open reach the caller, while those of the two removals are logged.
 */
import { useMemo } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { buildReceiptPath, PAYMENT_RECEIPTS_BUCKET } from '@/model/money/payments/receiptFiles';
import { openSignedLink } from './openSignedLink';
import { deleteStorageFolder, deleteStorageObjects, logFailure } from './storageFolders';
import { DOCUMENT_TIMEOUT_MS, type StorageAuth } from './storageRequest';
import { signFileLink, uploadFile } from './storedFiles';

export interface PaymentReceiptStorage {
  /** Gives the stored path. A receipt is never overwritten. */
  upload(clientId: string, claimId: string, file: Blob): Promise<string>;
  /** Call it straight from the tap. */
  open(path: string): Promise<void>;
  /** Never fails. */
  remove(path: string): Promise<void>;
  /** Never fails. */
  removeClientFiles(clientId: string): Promise<void>;
}

/** The files lie in the coach's folder, whoever is signed in. */
export function usePaymentReceiptStorage(coachUserId: string): PaymentReceiptStorage {
  const auth = useAuthSessionRef();
  return useMemo(() => createPaymentReceiptStorage(auth, coachUserId), [auth, coachUserId]);
}

export function createPaymentReceiptStorage(auth: StorageAuth, coachUserId: string): PaymentReceiptStorage {
  return {
    async upload(clientId, claimId, file) {
      // The file's own type goes both into the path builder and into the upload's content type, so
      // the two have to come from the same file.
      const path = buildReceiptPath(coachUserId, toDbId(clientId), toDbId(claimId), file.type);
      await uploadFile(auth.current, file, {
        bucket: PAYMENT_RECEIPTS_BUCKET,
        path,
        contentType: file.type,
        failureText: 'Не удалось загрузить чек',
        timeoutMs: DOCUMENT_TIMEOUT_MS,
      });
      return path;
    },
    // The session is read when the link is requested, not when the storage object was created.
    open: (path) => openSignedLink(() => signedReceiptUrl(auth.current, path)),
    remove: (path) =>
      deleteStorageObjects(auth, PAYMENT_RECEIPTS_BUCKET, [path]).catch(logFailure('payment receipt: файл не удалён')),
    // This prefix has to match the folder that buildReceiptPath puts receipts in; a change there
    // needs the same change here.
    removeClientFiles: (clientId) =>
      deleteStorageFolder(auth, PAYMENT_RECEIPTS_BUCKET, `${coachUserId}/${toDbId(clientId)}/`).catch(
        logFailure('payment receipt: чеки клиента не удалены'),
      ),
  };
}

/**
 * One text serves both failures: a refused or failed request, and an answer without a link, which
 * would otherwise send the tab to an empty address.
 */
export async function signedReceiptUrl(session: RestSession, path: string): Promise<string> {
  const failureText = 'Не удалось открыть чек';
  const link = await signFileLink(session, { bucket: PAYMENT_RECEIPTS_BUCKET, path, failureText });
  if (!link) throw new Error(`${failureText}: сервер не вернул ссылку`);
  return link;
}
