/*
 * Searches a state for stored file paths: the PDF and source file of body composition analyses,
 * the photos of measurements and the photo of an exercise.
 */
import { listMeasurementPhotoPaths } from '@/model/body/measurementPhotos';
import type { AppState } from '@/model/records/appState';

type RecordsWithFiles = Pick<AppState, 'bodyCompositionAnalyses' | 'bodyMeasurements' | 'exercises'>;

/** The test that a saved state must pass before these stored files may go. */
export function noRecordReferences(paths: readonly string[]): (state: RecordsWithFiles) => boolean {
  // One referenced path fails the whole list, so the files go together or not at all. An empty
  // list passes.
  return (state) => !paths.some((path) => isFileReferenced(state, path));
}

function isFileReferenced(state: RecordsWithFiles, path: string): boolean {
  return (
    state.bodyCompositionAnalyses.some(({ pdfPath, sourceFilePath }) => pdfPath === path || sourceFilePath === path) ||
    state.bodyMeasurements.some((measurement) => listMeasurementPhotoPaths(measurement).includes(path)) ||
    state.exercises.some(({ photoPath }) => photoPath === path)
  );
}
