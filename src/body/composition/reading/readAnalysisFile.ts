/*
 * Turns the file of an analysis into recognised fields by one of two routes: a photo is read
 * through the server and a PDF through its text layer, and both end in the same line parser.
 */
import type { AnalysisReading } from '@/model/body/reading/analysisReading';
import { mergeServerReading } from '@/model/body/reading/mergeServerReading';
import { parseAnalysisLines } from '@/model/body/reading/parseAnalysisLines';
import { readAnalysisPhoto } from './readAnalysisPhoto';
import { readPdfText } from './readPdfText';

/** The fields of an analysis from the PDF or the photo of an analyser's sheet. */
export async function readAnalysisFile(file: Blob, isPhoto: boolean, accessToken: string): Promise<AnalysisReading> {
  try {
    if (isPhoto) {
      const { lines, values } = await readAnalysisPhoto(file, accessToken);
      return mergeServerReading(parseAnalysisLines(lines), values);
    }
    const { lines, segmentLines } = await readPdfText(file);
    return parseAnalysisLines(lines, segmentLines);
  } catch (error) {
    // Logged and thrown on, because the caller needs the error itself.
    console.warn('body composition: цифры не прочитаны', error);
    throw error;
  }
}
