import { useMemo } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import { buildWorkbookModel } from '@/export/sheets/workbookModel';
import { WORKBOOK_MIME, writeWorkbook } from '@/export/xlsx/writeWorkbook';
import type { ExportData } from '@/model/export/exportData';
import type { ExportSectionId } from '@/model/export/exportSections';

export const EXPORT_LOGO_PATH = '/brand/logo-mark.png';
/** Lets the tap that changed the choice be drawn, and the next one be made, before the work begins. */
const SETTLE_MS = 150;

/**
 * The file is made ahead of the tap: a phone opens its share sheet only in direct answer to one.
 * `selection` must keep its identity while it is the same.
 */
export function useWorkbookFile(
  data: ExportData,
  selection: readonly ExportSectionId[],
  fileName: string,
): Loaded<File> {
  const logoPng = useLoaded(loadLogo).value;
  const assemble = useMemo(() => {
    if (logoPng === undefined || selection.length === 0) return null;
    return async () => {
      await new Promise((resolve) => setTimeout(resolve, SETTLE_MS));
      const bytes = await writeWorkbook(buildWorkbookModel(data, selection), { logoPng, createdAt: nowInstant() });
      return new File([bytes], fileName, { type: WORKBOOK_MIME });
    };
  }, [data, selection, fileName, logoPng]);
  return useLoaded(assemble);
}

/** Without the logo the workbook is still whole. */
async function loadLogo(): Promise<Uint8Array<ArrayBuffer> | null> {
  try {
    const answer = await fetch(EXPORT_LOGO_PATH);
    // A host that lacks the file may answer with the start page.
    return answer.ok && answer.headers.get('content-type') === 'image/png'
      ? new Uint8Array(await answer.arrayBuffer())
      : null;
  } catch {
    return null;
  }
}
