/*
 * Keeps the photo paths of one gym for a component and lets it upload or remove a photo. The
 * loaded list is the base, and the list that the last upload or removal returned takes its place
 * without a new load.
 */
import { createContext, useCallback, useContext, useMemo, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import {
  type EquipmentPhotoPaths,
  loadEquipmentPhotos,
  removeEquipmentPhoto,
  uploadEquipmentPhoto,
} from './equipmentPhotos';

/** Whose gym is shown. Null: that of the signed-in user. The client's application sets his coach's id. */
export const EquipmentPhotosOwnerContext = createContext<string | null>(null);

export interface EquipmentPhotos {
  /** Null while the list loads. */
  readonly paths: EquipmentPhotoPaths | null;
  upload(equipmentId: string, jpeg: Blob): Promise<void>;
  remove(equipmentId: string): Promise<void>;
}

export function useEquipmentPhotos(): EquipmentPhotos {
  const auth = useAuthSessionRef();
  const ownerId = useContext(EquipmentPhotosOwnerContext) ?? auth.current.userId;
  const listed = useLoaded(useCallback(() => loadEquipmentPhotos(auth, ownerId), [auth, ownerId])).value ?? null;
  const [edited, setEdited] = useState<{ ownerId: string; paths: EquipmentPhotoPaths } | null>(null);
  // An edited list counts only for the owner it was made for. An upload that ends after a change
  // of owner is stored under the old id and so does not show in the new gym.
  const paths = edited?.ownerId === ownerId ? edited.paths : listed;

  return useMemo(
    () => ({
      paths,
      // The state is set only after the call succeeds: a failure reaches the caller and leaves the
      // paths as they were.
      upload: async (id, jpeg) => setEdited({ ownerId, paths: await uploadEquipmentPhoto(auth, ownerId, id, jpeg) }),
      remove: async (id) => setEdited({ ownerId, paths: await removeEquipmentPhoto(auth, ownerId, id) }),
    }),
    [auth, ownerId, paths],
  );
}
