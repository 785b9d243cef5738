import type { BodyMeasurement } from '@/model/records/body';

export const MEASUREMENT_PHOTO_ANGLES = [
  { angle: 'front', field: 'photoFrontPath', label: 'Спереди' },
  { angle: 'side', field: 'photoSidePath', label: 'Сбоку' },
  { angle: 'back', field: 'photoBackPath', label: 'Сзади' },
] as const;

export type PhotoAngle = (typeof MEASUREMENT_PHOTO_ANGLES)[number]['angle'];
type PhotoField = (typeof MEASUREMENT_PHOTO_ANGLES)[number]['field'];

/** A field given as `undefined` removes the photo; a field not given keeps it. */
export type PhotoFields = { [Field in PhotoField]?: string | undefined };

type MeasurementPhotoChange<Picture = Blob> =
  { readonly kind: 'new'; readonly picture: Picture } | { readonly kind: 'removed' };

/** An angle that was not touched has no entry. */
export type MeasurementPhotoChanges<Picture = Blob> = {
  readonly [Angle in PhotoAngle]?: MeasurementPhotoChange<Picture>;
};

interface MeasurementPhotoOperations<Picture = Blob> {
  /** Gives the path of the stored file. */
  upload(angle: PhotoAngle, picture: Picture): Promise<string>;
  saveRow(photos: PhotoFields): Promise<void> | void;
  remove(paths: readonly string[]): Promise<void> | void;
}

/**
 * Saves a measurement with its photos so that no file is lost or orphaned: the old files go only after the row is
 * saved, and a failed attempt takes its own uploads back.
 */
export async function uploadMeasurementPhotos<Picture>(
  stored: Pick<BodyMeasurement, PhotoField> | null | undefined,
  changes: MeasurementPhotoChanges<Picture>,
  operations: MeasurementPhotoOperations<Picture>,
): Promise<void> {
  const photos: PhotoFields = {};
  const uploaded: string[] = [];
  const replaced: string[] = [];
  try {
    for (const { angle, field } of MEASUREMENT_PHOTO_ANGLES) {
      const change = changes[angle];
      const storedPath = stored?.[field];
      if (change && storedPath) replaced.push(storedPath);
      if (change?.kind === 'new') {
        const path = await operations.upload(angle, change.picture);
        uploaded.push(path);
        photos[field] = path;
      } else {
        photos[field] = change ? undefined : storedPath;
      }
    }
    await operations.saveRow(photos);
  } catch (failure) {
    // The person must learn why the save failed, also when the tidying up fails after it.
    if (uploaded.length > 0) await Promise.allSettled([(async () => operations.remove(uploaded))()]);
    throw failure;
  }
  if (replaced.length > 0) await operations.remove(replaced);
}

export function listMeasurementPhotoPaths(measurement: Pick<BodyMeasurement, PhotoField>): string[] {
  return MEASUREMENT_PHOTO_ANGLES.flatMap(({ field }) => measurement[field] || []);
}

export function hasMeasurementPhotos(measurement: Pick<BodyMeasurement, PhotoField>): boolean {
  return listMeasurementPhotoPaths(measurement).length > 0;
}
