import { downscaleImage } from '@/core/images/downscaleImage';

/** Few computers show an iPhone's own format. Where the phone itself can draw it, it is sent as a JPEG. */
export async function receiptForCoach(file: File): Promise<File> {
  if (!/^image\/hei[cf]$/.test(file.type)) return file;
  // Large enough for small print.
  const jpeg = await downscaleImage(file, { longestSide: 3000, quality: 0.85 }).catch(() => null);
  return jpeg ? new File([jpeg], file.name, { type: jpeg.type }) : file;
}
