/** The JPEGs of exercises, gym equipment and announcements; the measurement photos name their own bucket. */
import { EXERCISE_PHOTOS_BUCKET } from './buckets';
import type { StorageAuth } from './storageRequest';
import { downloadFile, uploadFile } from './storedFiles';

export const EXERCISE_PHOTO_MAX_SIDE = 1200;

/** Never overwrites. */
export function uploadPhotoObject(
  auth: StorageAuth,
  path: string,
  jpeg: Blob,
  bucket = EXERCISE_PHOTOS_BUCKET,
): Promise<void> {
  const failureText = 'Не удалось загрузить фото';
  return uploadFile(auth.current, jpeg, { bucket, path, failureText, contentType: 'image/jpeg' });
}

/** Null when there is no such photo. */
export function downloadPhotoObject(
  auth: StorageAuth,
  path: string,
  bucket = EXERCISE_PHOTOS_BUCKET,
): Promise<Blob | null> {
  return downloadFile(auth.current, { bucket, path, failureText: 'Не удалось открыть фото' });
}
