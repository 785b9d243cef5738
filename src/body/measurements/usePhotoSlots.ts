/*
 * Keeps the edits to a measurement's photos as a set of changes by angle, laid over the stored
 * paths. An angle missing from the changes is untouched, so photoOf falls back to the stored photo
 * for it. The caller reads changes when it is time to save.
 */
import { useState } from 'react';
import { downscaleImage } from '@/core/images/downscaleImage';
import {
  MEASUREMENT_PHOTO_ANGLES,
  type MeasurementPhotoChanges,
  type PhotoAngle,
} from '@/model/body/measurementPhotos';
import type { BodyMeasurement } from '@/model/records/body';
import { MEASUREMENT_PHOTO_MAX_SIDE } from '@/persistence/files/measurementPhotoStorage';

/** The photos of a measurement while it is being edited. Nothing is uploaded or deleted here. */
export function usePhotoSlots(editing: BodyMeasurement | null | undefined) {
  const [changes, setChanges] = useState<MeasurementPhotoChanges>({});
  const [compressing, setCompressing] = useState<PhotoAngle | null>(null);
  const [error, setError] = useState<string | null>(null);

  /** A newly picked picture, or the path of the stored one. */
  function photoOf(angle: PhotoAngle): Blob | string | undefined {
    const change = changes[angle];
    // A removed photo must return here; falling through would bring the stored one back.
    if (change) return change.kind === 'new' ? change.picture : undefined;
    const slot = MEASUREMENT_PHOTO_ANGLES.find((candidate) => candidate.angle === angle);
    return (slot && editing?.[slot.field]) || undefined;
  }

  async function pick(angle: PhotoAngle, file: File) {
    setCompressing(angle);
    setError(null);
    try {
      const picture = await downscaleImage(file, { longestSide: MEASUREMENT_PHOTO_MAX_SIDE });
      // Built from the current state, not from changes as it was before the await, so that an edit
      // made to another angle during the downscaling survives.
      setChanges((now) => ({ ...now, [angle]: { kind: 'new', picture } }));
    } catch (failure) {
      setError((failure instanceof Error && failure.message) || 'Не удалось прочитать фото');
    } finally {
      setCompressing(null);
    }
  }

  return {
    changes,
    compressing,
    error,
    hasPhotos: MEASUREMENT_PHOTO_ANGLES.some(({ angle }) => photoOf(angle)),
    photoOf,
    pick,
    // Replaces a fresh pick too, and is recorded even if nothing was stored for the angle.
    remove: (angle: PhotoAngle) => setChanges((now) => ({ ...now, [angle]: { kind: 'removed' } })),
  };
}

export type PhotoSlots = ReturnType<typeof usePhotoSlots>;
