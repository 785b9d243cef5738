export const UNREADABLE_IMAGE = 'Не удалось прочитать это изображение. Попробуйте другой файл.';
const UNSUPPORTED = 'Не удалось обработать изображение в этом браузере.';

/** In pixels of the decoded picture. */
export interface SquareCrop {
  readonly x: number;
  readonly y: number;
  readonly size: number;
}

interface DownscaleOptions {
  readonly longestSide?: number | undefined;
  /** From 0 to 1. */
  readonly quality?: number | undefined;
  /** Painted under the picture; without it, transparent parts come out black. */
  readonly background?: string | undefined;
  readonly crop?: SquareCrop | undefined;
}

/** A photo as a JPEG small enough to upload. A failure's message is meant for the person. */
export async function downscaleImage(
  file: Blob,
  { longestSide = 512, quality = 0.82, background, crop }: DownscaleOptions = {},
): Promise<File> {
  const bitmap = await decode(file);
  try {
    const source = crop
      ? { x: crop.x, y: crop.y, width: crop.size, height: crop.size }
      : { x: 0, y: 0, width: bitmap.width, height: bitmap.height };
    const { width, height } = fitLongestSide(source.width, source.height, longestSide);
    if (width === 0 || height === 0) throw new Error(UNREADABLE_IMAGE);

    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d');
    if (!context) throw new Error(UNSUPPORTED);
    if (background) {
      context.fillStyle = background;
      context.fillRect(0, 0, width, height);
    }
    context.imageSmoothingQuality = 'high';
    context.drawImage(bitmap, source.x, source.y, source.width, source.height, 0, 0, width, height);

    const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
    if (!jpeg) throw new Error(UNSUPPORTED);
    return new File([jpeg], 'photo.jpg', { type: 'image/jpeg' });
  } finally {
    bitmap.close();
  }
}

/** The same as a data URL, for a picture that is kept in local storage or sent inside JSON. */
export async function photoToJpegDataUrl(file: Blob, longestSide = 2000, quality = 0.85): Promise<string> {
  const jpeg = await downscaleImage(file, { longestSide, quality, background: '#ffffff' });
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new Error(UNSUPPORTED, { cause: reader.error }));
    reader.readAsDataURL(jpeg);
  });
}

/** Never enlarges, and never lets a side of a real picture shrink to nothing. */
export function fitLongestSide(width: number, height: number, limit: number): { width: number; height: number } {
  if (width <= 0 || height <= 0) return { width: 0, height: 0 };
  const scale = limit / Math.max(width, height);
  if (scale >= 1) return { width: Math.round(width), height: Math.round(height) };
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}

async function decode(file: Blob): Promise<ImageBitmap> {
  try {
    return await createImageBitmap(file);
  } catch (cause) {
    throw new Error(UNREADABLE_IMAGE, { cause });
  }
}
