import { downscaleImage } from '@/core/images/downscaleImage';
import { RECEIPT_MAX_BYTES } from '@/model/money/payments/receiptFiles';

/**
 * Few computers show an iPhone's own format, and the newest cameras take photos that are too large to send. Where the
 * phone itself can draw such a photo, it is sent as a smaller JPEG.
 */
export async function receiptForCoach(file: File): Promise<File> {
  const isTooLarge = file.size > RECEIPT_MAX_BYTES && /^image\/(jpeg|png|webp)$/.test(file.type);
  if (!isTooLarge && !/^image\/hei[cf]$/.test(file.type)) return file;
  // Large enough for small print.
  const options = { longestSide: 3000, quality: 0.85, background: '#ffffff' };
  const jpeg = await downscaleImage(file, options).catch(() => null);
  return jpeg ? new File([jpeg], file.name, { type: jpeg.type }) : file;
}
