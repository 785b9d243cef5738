import type { PDFPageProxy } from 'pdfjs-dist';
import type { TextContent } from 'pdfjs-dist/types/src/display/api';
import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import {
  linesFromPdfPages,
  type PdfPage,
  type PdfTextItem,
  segmentLinesFromPdfPages,
} from '@/model/body/reading/pdfLines';

interface PdfText {
  readonly lines: readonly string[];
  readonly segmentLines: readonly string[];
}

const MOST_PAGES = 5;
const TIME_LIMIT_MS = 20_000;

/** The text layer of the first pages, read on the device. */
export async function readPdfText(file: Blob): Promise<PdfText> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('Разбор PDF не уложился во время')), TIME_LIMIT_MS);
  });
  const pages = await Promise.race([extractPages(file), tooLate]).finally(() => clearTimeout(timer));
  return { lines: linesFromPdfPages(pages), segmentLines: segmentLinesFromPdfPages(pages) };
}

async function extractPages(file: Blob): Promise<PdfPage[]> {
  // The build for older phones. A failed download must not reload the page: the form holds typed values.
  const [pdfjs, worker] = await withoutReloadGuard(() =>
    Promise.all([import('pdfjs-dist/legacy/build/pdf.mjs'), import('pdfjs-dist/legacy/build/pdf.worker.min.mjs?url')]),
  );
  pdfjs.GlobalWorkerOptions.workerSrc = worker.default;
  const task = pdfjs.getDocument({
    data: await file.arrayBuffer(),
    verbosity: pdfjs.VerbosityLevel.ERRORS,
    // The file is a stranger's: nothing in it is run, and its fonts stay out of the page.
    isEvalSupported: false,
    disableFontFace: true,
  });
  try {
    const document = await task.promise;
    const pages: PdfPage[] = [];
    for (let number = 1; number <= Math.min(document.numPages, MOST_PAGES); number++) {
      pages.push(...(await textOf(await document.getPage(number))));
    }
    return pages;
  } finally {
    await task.destroy();
  }
}

/**
 * Text that is printed turned counts as a page of its own, which is turned until the text stands upright. The stream is
 * read by hand: `getTextContent` iterates over it, which Safari can't.
 */
async function textOf(page: PDFPageProxy): Promise<PdfPage[]> {
  const sides = new Map<number, PdfTextItem[]>();
  const reader: ReadableStreamDefaultReader<TextContent> = page.streamTextContent().getReader();
  for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
    for (const item of chunk.value.items) {
      if (!('str' in item)) continue;
      const [across, up, , , left, bottom] = item.transform;
      const quarterTurns = Math.round(Math.atan2(up, across) / (Math.PI / 2));
      const rotation = ((quarterTurns + 4) % 4) * 90;
      const [x, y] = page.getViewport({ scale: 1, rotation }).convertToViewportPoint(left, bottom);
      const side = sides.get(rotation) ?? [];
      sides.set(rotation, side);
      side.push({ str: item.str, x, y, width: item.width });
    }
  }
  return [...sides.values()];
}
