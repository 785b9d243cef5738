/*
 * Stores the photos taken with body measurements in a bucket of their own and shows them by path.
 * Uploads build a new path under the coach's and the client's folder and give it back for the
 * caller to keep. Reading goes the other way: a hook downloads the file for a path and turns it
 * into an object URL for the screen. Failed downloads and removals are logged and not thrown, but
 * a failed upload reaches the caller.
 */
import { useMemo } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { toDbId } from '@/core/ids/dbIds';
import { useLoaded } from '@/core/loading/useLoaded';
import { useObjectUrl } from '@/core/loading/useObjectUrl';
import type { PhotoAngle } from '@/model/body/measurementPhotos';
import { MEASUREMENT_PHOTOS_BUCKET } from './buckets';
import { downloadPhotoObject, uploadPhotoObject } from './photoObjects';
import { deleteStorageFolder, deleteStorageObjects, logFailure } from './storageFolders';
import type { StorageAuth } from './storageRequest';
import { fileStamp } from './storedFiles';

export const MEASUREMENT_PHOTO_MAX_SIDE = 1600;

interface MeasurementPhotoStorage {
  /** Gives the path of the new file. */
  upload(clientId: string, measurementId: string, angle: PhotoAngle, jpeg: Blob, byClient?: boolean): Promise<string>;
  /** Never fails. */
  remove(paths: readonly string[]): Promise<void>;
  /** Never fails. The client's own uploads go too. */
  removeClientFiles(clientId: string): Promise<void>;
}

/** The files lie in the coach's folder, whoever is signed in. */
export function useMeasurementPhotoStorage(coachUserId: string): MeasurementPhotoStorage {
  const auth = useAuthSessionRef();
  return useMemo(() => createMeasurementPhotoStorage(auth, coachUserId), [auth, coachUserId]);
}

/** Null while loading and when there is nothing to show. These photos are private: none outlives its screen. */
export function useMeasurementPhotoUrl(path: string | null | undefined): string | null {
  const auth = useAuthSessionRef();
  // Without a path there is no loader, so nothing is requested. The memo keeps the same loader
  // function between renders until the path or the session ref changes.
  const { value } = useLoaded(useMemo(() => (path ? () => loadPhoto(auth, path) : null), [auth, path]));
  return useObjectUrl(value);
}

export function createMeasurementPhotoStorage(auth: StorageAuth, coachUserId: string): MeasurementPhotoStorage {
  return {
    async upload(clientId, measurementId, angle, jpeg, byClient = false) {
      const path = measurementPhotoPath(coachUserId, clientId, measurementId, angle, byClient);
      // The bucket has to be named, since uploadPhotoObject falls back to the one for exercise
      // photos.
      await uploadPhotoObject(auth, path, jpeg, MEASUREMENT_PHOTOS_BUCKET);
      return path;
    },
    remove: (paths) =>
      deleteStorageObjects(auth, MEASUREMENT_PHOTOS_BUCKET, paths).catch(
        logFailure('measurement photos: файлы не удалены'),
      ),
    removeClientFiles: (clientId) =>
      deleteStorageFolder(auth, MEASUREMENT_PHOTOS_BUCKET, measurementPhotoFolder(coachUserId, clientId)).catch(
        logFailure('measurement photos: снимки клиента не удалены'),
      ),
  };
}

/**
 * Both the upload paths and removeClientFiles start from this prefix; if they differed, deleting a
 * client would leave photos behind.
 */
export function measurementPhotoFolder(coachUserId: string, clientId: string): string {
  return `${coachUserId}/${toDbId(clientId)}/`;
}

function measurementPhotoPath(
  coachUserId: string,
  clientId: string,
  measurementId: string,
  angle: PhotoAngle,
  byClient: boolean,
): string {
  // The client's photos get a "client/" level before the measurement's folder, so they stay apart
  // from the coach's but under the same client prefix. The stamp gives a retaken photo of the same
  // angle a new name, which it needs because uploads don't overwrite.
  const folder = measurementPhotoFolder(coachUserId, clientId) + (byClient ? 'client/' : '');
  return `${folder}${toDbId(measurementId)}/${angle}-${fileStamp()}.jpg`;
}

function loadPhoto(auth: StorageAuth, path: string): Promise<Blob | null> {
  // A failed download gives the same null as a missing photo, so the screen can't tell them apart;
  // only the console shows the cause.
  return downloadPhotoObject(auth, path, MEASUREMENT_PHOTOS_BUCKET).catch((error: unknown) => {
    console.error('measurement photo: не загрузился', error);
    return null;
  });
}
