import { useMemo } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { toDbId } from '@/core/ids/dbIds';
import { useLoaded } from '@/core/loading/useLoaded';
import { EXERCISE_PHOTOS_BUCKET } from './buckets';
import { downloadPhotoObject, uploadPhotoObject } from './photoObjects';
import { deleteStorageObjects, logFailure } from './storageFolders';
import type { StorageAuth } from './storageRequest';
import { fileStamp } from './storedFiles';

interface ExercisePhotoStorage {
  /** Gives the path of the new file. */
  upload(exerciseId: string, jpeg: Blob): Promise<string>;
  /** Never fails. */
  remove(paths: readonly string[]): Promise<void>;
}

// A file is never overwritten, so its address is good for as long as the page lives.
const photoUrlCache = new Map<string, Promise<string | null>>();
/** The addresses that have arrived: a row that scrolls back into view draws its photo in its first frame. */
const readyUrls = new Map<string, string>();

export function useExercisePhotoStorage(userId: string): ExercisePhotoStorage {
  const auth = useAuthSessionRef();
  return useMemo(() => createExercisePhotoStorage(auth, userId), [auth, userId]);
}

/** Null while the photo is loading, when it doesn't exist and when it could not be loaded. */
export function useExercisePhotoUrl(path: string | null | undefined): string | null {
  const auth = useAuthSessionRef();
  const { value } = useLoaded(useMemo(() => (path ? () => loadPhotoUrl(auth, path) : null), [auth, path]));
  return value ?? readyUrls.get(path ?? '') ?? null;
}

function createExercisePhotoStorage(auth: StorageAuth, userId: string): ExercisePhotoStorage {
  return {
    async upload(exerciseId, jpeg) {
      const path = exercisePhotoPath(userId, exerciseId);
      await uploadPhotoObject(auth, path, jpeg);
      cacheUploadedPhoto(path, jpeg);
      return path;
    },
    remove: (paths) =>
      deleteStorageObjects(auth, EXERCISE_PHOTOS_BUCKET, paths).catch(logFailure('exercise photo: файлы не удалены')),
  };
}

function exercisePhotoPath(userId: string, exerciseId: string): string {
  return `${userId}/${toDbId(exerciseId)}-${fileStamp()}.jpg`;
}

/** Never fails; a failure is not remembered, so the next screen tries again. */
export function loadPhotoUrl(auth: StorageAuth, path: string): Promise<string | null> {
  const known = photoUrlCache.get(path);
  if (known) return known;
  const loading = downloadPhotoObject(auth, path).then(
    (jpeg) => jpeg && addressOf(path, jpeg),
    (error: unknown) => {
      photoUrlCache.delete(path);
      console.error('exercise photo: не загрузилось', error);
      return null;
    },
  );
  photoUrlCache.set(path, loading);
  return loading;
}

/** What has just gone up need not come down again. */
export function cacheUploadedPhoto(path: string, jpeg: Blob): void {
  photoUrlCache.set(path, Promise.resolve(addressOf(path, jpeg)));
}

function addressOf(path: string, jpeg: Blob): string {
  const url = URL.createObjectURL(jpeg);
  readyUrls.set(path, url);
  return url;
}
