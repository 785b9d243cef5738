import type { downscaleImage } from '@/core/images/downscaleImage';
import { type AttachmentMerge, mergeFeedbackAttachments } from './attachmentLimits';

const ATTACHMENT_COMPRESSION_STEPS = [
  { longestSide: 2048, quality: 0.85 },
  { longestSide: 1600, quality: 0.8 },
  { longestSide: 1280, quality: 0.72 },
] as const;

type CompressionStep = (typeof ATTACHMENT_COMPRESSION_STEPS)[number];
type Downscale = typeof downscaleImage;

/** Adds the picked files to the attached ones, shrinking the photos only as far as it takes to fit them all. */
export async function prepareFeedbackAttachments(
  attached: readonly File[],
  picked: readonly File[],
  downscale: Downscale,
): Promise<AttachmentMerge> {
  const [firstStep, ...harderSteps] = ATTACHMENT_COMPRESSION_STEPS;
  let merge = mergeFeedbackAttachments(attached, await compressAll(picked, downscale, firstStep));
  for (const step of harderSteps) {
    if (!merge.overflow) break;
    merge = mergeFeedbackAttachments([], await compressAll([...attached, ...picked], downscale, step));
  }
  return merge;
}

/** The file itself, unless it is a photo that comes out smaller as a JPEG. */
export async function compressAttachmentImage(
  file: File,
  downscale: Downscale,
  step: CompressionStep = ATTACHMENT_COMPRESSION_STEPS[0],
): Promise<File> {
  if (!isPhoto(file)) return file;
  // A picture that this browser can't decode may still be one that the developer can open.
  const jpeg = await downscale(file, { ...step, background: '#ffffff' }).catch(() => null);
  if (!jpeg || jpeg.size === 0 || jpeg.size >= file.size) return file;
  const stem = file.name.replace(/\.[^.]*$/, '').trim() || 'снимок';
  return new File([jpeg], `${stem}.jpg`, { type: 'image/jpeg', lastModified: file.lastModified });
}

/** One after another: ten decoded photos at once would not fit into a phone's memory. */
async function compressAll(files: readonly File[], downscale: Downscale, step: CompressionStep): Promise<File[]> {
  const compressed: File[] = [];
  for (const file of files) compressed.push(await compressAttachmentImage(file, downscale, step));
  return compressed;
}

function isPhoto({ name, type }: File): boolean {
  if (type === '') return /\.(jpe?g|png|webp|hei[cf]|bmp)$/i.test(name);
  return type.startsWith('image/') && type !== 'image/gif' && type !== 'image/svg+xml';
}
