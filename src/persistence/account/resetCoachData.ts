import type { AuthSessionRef } from '@/core/auth/authSession';
import { callRpc } from '@/core/rest/restRequest';
import { PAYMENT_RECEIPTS_BUCKET } from '@/model/money/payments/receiptFiles';
import {
  BODY_COMPOSITION_PDF_BUCKET,
  EXERCISE_PHOTOS_BUCKET,
  MEASUREMENT_PHOTOS_BUCKET,
} from '@/persistence/files/buckets';
import { deleteStorageFolder, logFailure } from '@/persistence/files/storageFolders';

const FAILURE_BY_BUCKET = {
  [BODY_COMPOSITION_PDF_BUCKET]: 'reset: PDF анализов не удалены',
  [MEASUREMENT_PHOTOS_BUCKET]: 'reset: снимки замеров не удалены',
  [EXERCISE_PHOTOS_BUCKET]: 'reset: фото упражнений не удалены',
  [PAYMENT_RECEIPTS_BUCKET]: 'reset: чеки не удалены',
};

/**
 * Erases the coach's rows, then his files. A file that stays behind is named by nothing, and fails nothing. `onErased` gets
 * the mark of the empty document.
 */
export async function resetCoachData(
  auth: AuthSessionRef,
  coachId: string,
  onErased: (mark: unknown) => void,
): Promise<void> {
  onErased(await callRpc('reset_coach_data', {}, auth.current));
  for (const [bucket, failure] of Object.entries(FAILURE_BY_BUCKET)) {
    await deleteStorageFolder(auth, bucket, `${coachId}/`).catch(logFailure(failure));
  }
}
