import type { AuthSessionRef } from '@/core/auth/authSession';
import { callRpcVoid } from '@/core/rest/restRequest';
import { PAYMENT_RECEIPTS_BUCKET } from '@/model/money/payments/receiptFiles';
import { avatarObjectPath } from '@/persistence/files/avatarStorage';
import {
  AVATARS_BUCKET,
  BODY_COMPOSITION_PDF_BUCKET,
  EXERCISE_PHOTOS_BUCKET,
  MEASUREMENT_PHOTOS_BUCKET,
} from '@/persistence/files/buckets';
import { deleteStorageFolder, deleteStorageObjects } from '@/persistence/files/storageFolders';

const FOLDER_BUCKETS = [
  BODY_COMPOSITION_PDF_BUCKET,
  MEASUREMENT_PHOTOS_BUCKET,
  EXERCISE_PHOTOS_BUCKET,
  PAYMENT_RECEIPTS_BUCKET,
];

/** The files go first: once the account is gone nobody may delete them. After a failure it stays, to try again. */
export async function deleteMyAccount(auth: AuthSessionRef, userId: string): Promise<void> {
  await deleteStorageObjects(auth, AVATARS_BUCKET, [avatarObjectPath(userId)]);
  for (const bucket of FOLDER_BUCKETS) await deleteStorageFolder(auth, bucket, `${userId}/`);
  await callRpcVoid('delete_my_account', {}, auth.current);
}
