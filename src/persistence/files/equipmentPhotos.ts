/** Photos of the coach's own gym. No record names them: the listing of their folder is their only index. */
import { EXERCISE_PHOTOS_BUCKET } from './buckets';
import { cacheUploadedPhoto } from './exercisePhotos';
import { uploadPhotoObject } from './photoObjects';
import { deleteStorageObjects, listStorageFolder, logFailure } from './storageFolders';
import type { StorageAuth } from './storageRequest';
import { fileStamp } from './storedFiles';

/** From the equipment's id to the path of its photo. */
export type EquipmentPhotoPaths = ReadonlyMap<string, string>;

const equipmentPhotoListCache = new Map<string, Promise<EquipmentPhotoPaths>>();

function equipmentPhotoFolder(ownerId: string): string {
  return `${ownerId}/equipment/`;
}

function equipmentPhotoPath(ownerId: string, equipmentId: string): string {
  return `${equipmentPhotoFolder(ownerId)}${equipmentId}-${fileStamp()}.jpg`;
}

function latestEquipmentPhotos(paths: readonly string[]): EquipmentPhotoPaths {
  const latest = new Map<string, string>();
  // The paths of one id differ only in their stamp, so the newest sorts last.
  for (const path of [...paths].sort()) {
    const equipmentId = path.match(/\/equipment\/([a-z0-9-]+)-[a-z0-9]+\.jpg$/)?.[1];
    if (equipmentId) latest.set(equipmentId, path);
  }
  return latest;
}

/** Never fails: a gym whose list can't be read has no photos, until the next screen asks again. */
export function loadEquipmentPhotos(auth: StorageAuth, ownerId: string): Promise<EquipmentPhotoPaths> {
  return listOnce(auth, ownerId).catch((error: unknown) => {
    console.error('equipment photos: список не загрузился', error);
    return new Map();
  });
}

/** Gives all photos of the gym, the new one among them. */
export async function uploadEquipmentPhoto(
  auth: StorageAuth,
  ownerId: string,
  equipmentId: string,
  jpeg: Blob,
): Promise<EquipmentPhotoPaths> {
  // Listed before the upload: in a later listing the new file would hide the one that it replaces.
  const previous = (await loadEquipmentPhotos(auth, ownerId)).get(equipmentId);
  const path = equipmentPhotoPath(ownerId, equipmentId);
  await uploadPhotoObject(auth, path, jpeg);
  cacheUploadedPhoto(path, jpeg);
  if (previous) {
    deleteStorageObjects(auth, EXERCISE_PHOTOS_BUCKET, [previous]).catch(
      logFailure('equipment photo: прежний файл не удалён'),
    );
  }
  // The photo is stored even when the list still can't be read.
  return editList(auth, ownerId, (paths) => paths.set(equipmentId, path)).catch(() => new Map([[equipmentId, path]]));
}

/** Gives the photos that remain. */
export async function removeEquipmentPhoto(
  auth: StorageAuth,
  ownerId: string,
  equipmentId: string,
): Promise<EquipmentPhotoPaths> {
  const path = (await listOnce(auth, ownerId)).get(equipmentId);
  if (path) await deleteStorageObjects(auth, EXERCISE_PHOTOS_BUCKET, [path]);
  return editList(auth, ownerId, (paths) => paths.delete(equipmentId));
}

function listOnce(auth: StorageAuth, ownerId: string): Promise<EquipmentPhotoPaths> {
  const list = () => listStorageFolder(auth, EXERCISE_PHOTOS_BUCKET, equipmentPhotoFolder(ownerId));
  return equipmentPhotoListCache.get(ownerId) ?? keep(ownerId, list().then(latestEquipmentPhotos));
}

/** Each edit starts from the result of the one before, so two cards may upload at the same time. */
function editList(auth: StorageAuth, ownerId: string, edit: (paths: Map<string, string>) => void) {
  const edited = listOnce(auth, ownerId).then((paths) => {
    const copy = new Map(paths);
    edit(copy);
    return copy;
  });
  return keep(ownerId, edited);
}

function keep(ownerId: string, list: Promise<EquipmentPhotoPaths>): Promise<EquipmentPhotoPaths> {
  equipmentPhotoListCache.set(ownerId, list);
  list.catch(() => equipmentPhotoListCache.delete(ownerId));
  return list;
}
