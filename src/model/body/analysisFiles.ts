import type { BodyCompositionAnalysis } from '@/model/records/body';

const ANALYSIS_PDF_MAX_BYTES = 10 * 1024 * 1024;

type AnalysisFiles = Pick<BodyCompositionAnalysis, 'pdfPath' | 'sourceFilePath' | 'sourceFilePending'>;

/** Why the file is refused, or null. Photos of a sheet take another road and are not asked about here. */
export function validateAnalysisFile(file: Pick<File, 'name' | 'type' | 'size'>): string | null {
  if (file.type !== 'application/pdf' && !isPdfName(file.name)) return 'Нужен PDF или фото листа';
  if (file.size === 0) return 'Файл пустой';
  return file.size > ANALYSIS_PDF_MAX_BYTES ? 'Файл больше 10 МБ' : null;
}

/** The file to open from a list. */
export function analysisOpenPath(analysis: AnalysisFiles): string | null {
  return analysis.pdfPath || readySource(analysis);
}

/** The file to download: the original, when there is one. */
export function analysisSourcePath(analysis: AnalysisFiles): string | null {
  return readySource(analysis) || analysis.pdfPath || null;
}

export function analysisFileKindLabel(path: string): string {
  return isPdfName(path) ? 'PDF' : 'ФОТО';
}

/** What to remove once the analysis is deleted. */
export function analysisFilePaths({ pdfPath, sourceFilePath }: AnalysisFiles): string[] {
  return [...new Set([pdfPath, sourceFilePath].flatMap((path) => path || []))];
}

/** What to remove once an edit is saved: the old PDF, unless the analysis still uses it. */
export function replacedAnalysisPdfPath(
  before: AnalysisFiles | null | undefined,
  savedPath: string | null | undefined,
): string | null {
  const old = before?.pdfPath;
  return old && old !== savedPath && old !== before.sourceFilePath ? old : null;
}

function readySource({ sourceFilePath, sourceFilePending }: AnalysisFiles): string | null {
  return (!sourceFilePending && sourceFilePath) || null;
}

function isPdfName(name: string): boolean {
  return /\.pdf$/i.test(name);
}

export function isAnalysisPhoto(file: Pick<File, 'name' | 'type'>): boolean {
  return file.type.startsWith('image/') || /\.(jpe?g|png|hei[cf]|webp)$/i.test(file.name);
}
