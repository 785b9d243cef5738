/*
 * Checks which files are accepted as an analysis PDF, which stored path is opened or downloaded,
 * and when an edit may remove the old PDF.
 */
import { expect, test } from 'vitest';
import { analysisOpenPath, analysisSourcePath, replacedAnalysisPdfPath, validateAnalysisFile } from './analysisFiles';

// Either the type or the name is enough to pass as a PDF. 10 × 1024 × 1024 = 10,485,760 bytes are
// still allowed, one more is not. The last file is also empty, which shows that the kind is
// checked before the size.
test.each([
  ['scan.PDF', '', 10_485_760, null],
  ['scan', 'application/pdf', 10_485_761, 'Файл больше 10 МБ'],
  ['scan.pdf', '', 0, 'Файл пустой'],
  ['scan.docx', '', 0, 'Нужен PDF или фото листа'],
])('the file %s of type «%s» and %i bytes: %s', (name, type, size, refusal) => {
  expect(validateAnalysisFile({ name, type, size })).toBe(refusal);
});

// A pending source is treated as absent, so the PDF stands in for it, or null without one.
test.each([
  [{ pdfPath: 'pdf', sourceFilePath: 'source' }, 'pdf', 'source'],
  [{ pdfPath: 'pdf', sourceFilePath: 'source', sourceFilePending: true }, 'pdf', 'pdf'],
  [{ sourceFilePath: 'source', sourceFilePending: true }, null, null],
  [{ sourceFilePath: 'source' }, 'source', 'source'],
] as const)('%j opens %s and downloads %s', (analysis, opened, downloaded) => {
  expect([analysisOpenPath(analysis), analysisSourcePath(analysis)]).toEqual([opened, downloaded]);
});

test('an edit removes the old PDF only when nothing uses it any more', () => {
  expect(replacedAnalysisPdfPath({ pdfPath: 'old' }, 'new')).toBe('old');
  expect(replacedAnalysisPdfPath({ pdfPath: 'old' }, 'old')).toBeNull();
  expect(replacedAnalysisPdfPath({ pdfPath: 'old', sourceFilePath: 'old' }, 'new')).toBeNull();
});
