/** A client's own analyses and measurements with their files: a row never names a missing file, nor leaves one behind. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { applyAnalysisForm, type BodyAnalysisInput } from '@/model/body/analyses';
import { analysisFilePaths } from '@/model/body/analysisFiles';
import { isAddedByClient } from '@/model/body/bodyRecords';
import {
  listMeasurementPhotoPaths,
  type MeasurementPhotoChanges,
  uploadMeasurementPhotos,
} from '@/model/body/measurementPhotos';
import { type MeasurementInput, mergeMeasurementValues } from '@/model/body/measurements';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import { createBodyCompositionPdfStorage } from '@/persistence/files/analysisStorage';
import { createMeasurementPhotoStorage } from '@/persistence/files/measurementPhotoStorage';
import {
  deleteBodyCompositionAnalysisRow,
  deleteBodyMeasurementRow,
  insertClientBodyCompositionAnalysis,
  insertClientBodyMeasurement,
} from './myBodyData';

interface Owner {
  readonly auth: AuthSessionRef;
  readonly clientId: string;
  readonly coachId: string;
}

/**
 * The file is uploaded before the row is inserted, because the row carries its path. If the upload
 * fails, no row is written.
 */
export async function addOwnAnalysis(
  { auth, clientId, coachId }: Owner,
  input: BodyAnalysisInput,
  file: Blob | null,
): Promise<BodyCompositionAnalysis> {
  const files = createBodyCompositionPdfStorage(auth, coachId);
  const blank = { ...newRecord('bca', clientId, input.measuredOn), device: '' };
  // The path is built with the id that the row will get, so the id has to exist before the upload.
  // Without a file, pdfPath is null and the input is applied as it came.
  const pdfPath = file && (await files.uploadOwn(clientId, blank.id, file));
  const analysis = applyAnalysisForm(blank, pdfPath ? { ...input, pdfPath } : input);
  try {
    // The session is read from auth only now, after the upload, so a token renewed in the meantime
    // is used.
    await insertClientBodyCompositionAnalysis(analysis, coachId, auth.current);
  } catch (error) {
    // The insert has failed, so the uploaded file is removed before the error goes on to the
    // caller.
    if (pdfPath) await files.remove(pdfPath);
    throw error;
  }
  return analysis;
}

export async function deleteOwnAnalysis({ auth, coachId }: Owner, analysis: BodyCompositionAnalysis): Promise<void> {
  // Checked before any request: a record that the coach added is refused with its row and files
  // untouched.
  if (!isAddedByClient(analysis)) throw new Error('Анализ тренера клиент не удаляет');
  // The row goes first. If its deletion fails, the error leaves the files in place, and the row
  // still finds them.
  await deleteBodyCompositionAnalysisRow(analysis.id, auth.current);
  const files = createBodyCompositionPdfStorage(auth, coachId);
  await Promise.all(analysisFilePaths(analysis).map((path) => files.remove(path)));
}

export async function addOwnMeasurement(
  { auth, clientId, coachId }: Owner,
  input: MeasurementInput,
  photos: MeasurementPhotoChanges,
): Promise<BodyMeasurement> {
  const files = createMeasurementPhotoStorage(auth, coachId);
  // Reassigned in saveRow, once the paths of the photos are known. Until then it supplies the id
  // under which they are uploaded.
  let measurement: BodyMeasurement = newRecord('bm', clientId, input.measuredOn);
  await uploadMeasurementPhotos(null, photos, {
    upload: (angle, picture) => files.upload(clientId, measurement.id, angle, picture, true),
    saveRow(paths) {
      // The paths are spread after the input, so they win over fields of the same name. The merged
      // record is both inserted and returned to the caller.
      measurement = mergeMeasurementValues(measurement, { ...input, ...paths });
      return insertClientBodyMeasurement(measurement, coachId, auth.current);
    },
    remove: (paths) => files.remove(paths),
  });
  return measurement;
}

/**
 * Same order as for an analysis: the check, the row, then the files.
 */
export async function deleteOwnMeasurement({ auth, coachId }: Owner, measurement: BodyMeasurement): Promise<void> {
  if (!isAddedByClient(measurement)) throw new Error('Замер тренера клиент не удаляет');
  await deleteBodyMeasurementRow(measurement.id, auth.current);
  const paths = listMeasurementPhotoPaths(measurement);
  // A measurement without photos needs no storage request.
  if (paths.length > 0) await createMeasurementPhotoStorage(auth, coachId).remove(paths);
}

/** A new id for each attempt: the file of a failed one may still hold its path. */
function newRecord(prefix: string, clientId: string, measuredOn: LocalDate) {
  return { id: createId(prefix), clientId, measuredOn, createdAt: nowInstant(), addedBy: 'client' } as const;
}
