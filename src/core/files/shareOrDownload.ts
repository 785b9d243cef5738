/** A slow phone starts to read a large file long after the click. */
const LINK_LIFE_MS = 60_000;
/** Of the downloads that a page starts within one second, Chromium drops all but the first ten without a word. */
const DOWNLOADS_AT_ONCE = 10;
const PAUSE_MS = 1100;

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
  for (const [index, file] of files.entries()) {
    if (index > 0 && index % DOWNLOADS_AT_ONCE === 0) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    downloadToDevice(file);
  }
  return true;
}

function downloadToDevice(file: File): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(link.href), LINK_LIFE_MS);
}

function canShare(files: readonly File[]): boolean {
  if (typeof navigator.share !== 'function' || typeof navigator.canShare !== 'function') return false;
  return [...files.map((file) => [file]), [...files]].every((list) => navigator.canShare({ files: list }));
}
