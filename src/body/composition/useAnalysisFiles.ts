/*
 * Gives a list of analyses its open and download handlers, which share one helper that asks the
 * storage for the file and reports a failure.
 */
import { ownMessageOf } from '@/body/parts/failureTexts';
import { analysisOpenPath, analysisSourcePath } from '@/model/body/analysisFiles';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import type { BodyCompositionPdfStorage } from '@/persistence/files/analysisStorage';
import { useToast } from '@/ui/notices/ToastProvider';

/** Opens and downloads the file of an analysis; a failure is told in a toast. */
export function useAnalysisFiles(storage: BodyCompositionPdfStorage) {
  const { showToast } = useToast();
  function open(path: string | null, download: boolean) {
    // An analysis without a file ends here silently, with no toast.
    if (!path) return;
    const failed = `Не удалось ${download ? 'скачать' : 'открыть'} файл. Попробуйте ещё раз.`;
    // The error's own message wins over the general text. Nobody awaits this promise, so the
    // rejection has to be handled here.
    storage.open(path, download).catch((error: unknown) => showToast(ownMessageOf(error) ?? failed, 'error'));
  }
  return {
    onOpenPdf: (analysis: BodyCompositionAnalysis) => open(analysisOpenPath(analysis), false),
    onDownloadFile: (analysis: BodyCompositionAnalysis) => open(analysisSourcePath(analysis), true),
  };
}
