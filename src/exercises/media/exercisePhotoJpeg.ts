import { downscaleImage } from '@/core/images/downscaleImage';
import { EXERCISE_PHOTO_MAX_SIDE } from '@/persistence/files/photoObjects';

/** A picked photo of an exercise or of equipment, made small enough to upload. */
export function exercisePhotoJpeg(file: Blob): Promise<Blob> {
  return downscaleImage(file, { longestSide: EXERCISE_PHOTO_MAX_SIDE, quality: 0.82, background: '#ffffff' });
}
