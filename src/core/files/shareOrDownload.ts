import { isInsideTelegram } from '@/core/telegram/launch';

/** A slow phone starts to read a large file long after the click. */
const LINK_LIFE_MS = 60_000;
/** Two hundred at a stretch would freeze the page for seconds. */
const DOWNLOADS_AT_ONCE = 10;

/** The message is meant for the person. */
export class NoDownloadsError extends Error {
  override readonly name = 'NoDownloadsError';
}

/** Hands files to the person: by the share sheet where there is one. False when he closed the sheet. */
export async function shareOrDownloadFiles(
  files: readonly File[],
  fallback?: () => boolean | Promise<boolean>,
): Promise<boolean> {
  try {
    if (canShare(files)) {
      const [only] = files;
      await navigator.share({ files: [...files], ...(only && files.length === 1 && { title: only.name }) });
      return true;
    }
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return false;
  }
  if (fallback) return fallback();
  // Its pages may begin a download, and no file ever comes.
  if (isInsideTelegram()) throw new NoDownloadsError('В Telegram файл не сохранить. Откройте Kestrova в браузере');
  for (const [index, file] of files.entries()) {
    if (index > 0 && index % DOWNLOADS_AT_ONCE === 0) await new Promise((resolve) => setTimeout(resolve));
    downloadToDevice(file);
  }
  return true;
}

/**
 * From a frame of its own. Of many downloads that one frame starts, browsers drop some without a word: Safari each that
 * is overtaken by the next before it has begun, Chromium all but ten a second.
 */
function downloadToDevice(file: File): void {
  const frame = document.createElement('iframe');
  // In the body, every frame would have the whole screen styled anew.
  document.head.append(frame);
  const page = frame.contentDocument ?? document;
  const link = page.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  page.body.append(link);
  link.click();
  setTimeout(() => {
    URL.revokeObjectURL(link.href);
    frame.remove();
  }, LINK_LIFE_MS);
}

function canShare(files: readonly File[]): boolean {
  if (typeof navigator.share !== 'function' || typeof navigator.canShare !== 'function') return false;
  return [...files.map((file) => [file]), [...files]].every((list) => navigator.canShare({ files: list }));
}
