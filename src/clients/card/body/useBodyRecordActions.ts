/*
 * Supplies the save and remove handlers for a client's analyses and measurements and keeps their
 * files in step with the records. Both hooks go the same way: settle the id, upload under it,
 * write the record, then hand outdated files to removeFilesWhenSaved. A failed upload therefore
 * leaves the record as it was. Failed removals end in a toast here, while failed saves are passed
 * on to the caller.
 */
import type { CompositionActions } from '@/body/composition/useCompositionDialogs';
import { removalFailureText } from '@/body/parts/failureTexts';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createId } from '@/core/ids/createId';
import { analysisFilePaths, replacedAnalysisPdfPath } from '@/model/body/analysisFiles';
import {
  listMeasurementPhotoPaths,
  type MeasurementPhotoChanges,
  uploadMeasurementPhotos,
} from '@/model/body/measurementPhotos';
import type { MeasurementInput } from '@/model/body/measurements';
import { noRecordReferences } from '@/model/document/fileReferences';
import { goalSaveErrorText } from '@/model/goals/goalSaveErrorText';
import type { BodyMeasurement } from '@/model/records/body';
import type { BodyCompositionPdfStorage } from '@/persistence/files/analysisStorage';
import { useMeasurementPhotoStorage } from '@/persistence/files/measurementPhotoStorage';
import { useAppActions } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

// A new file is uploaded before its record is written; an old one goes only once no saved record names it.

export function useAnalysisActions(clientId: string, storage: BodyCompositionPdfStorage): CompositionActions {
  const actions = useAppActions();
  const { showToast } = useToast();
  // The deletion is not run here but handed over as a callback, together with a check that the
  // records no longer refer to the path.
  const removeLater = (path: string) =>
    actions.removeFilesWhenSaved(noRecordReferences([path]), () => storage.remove(path));
  return {
    async onSave(values, editing, file) {
      // The id has to exist before the upload, since the file is stored under it; the same id then
      // goes into the new record.
      const id = editing?.id ?? createId('bca');
      // Without a new file an edited analysis keeps its present path, and a new one has none. In
      // that last case the key is left out of the input instead of being set to undefined.
      const pdfPath = file ? await storage.upload(clientId, id, file) : editing?.pdfPath;
      const input = pdfPath ? { ...values, pdfPath } : values;
      if (editing) await actions.updateBodyCompositionAnalysis(editing, input);
      else actions.addBodyCompositionAnalysis(clientId, input, id);
      // Reached only after the update has gone through. If that rejects, the old PDF is not queued
      // for removal and the record can still point to it.
      const replaced = replacedAnalysisPdfPath(editing, pdfPath);
      if (replaced) removeLater(replaced);
    },
    // The error handler is the second argument of then, so it answers for the failed removal
    // alone. Files are queued only on success, and after a failure the returned promise still
    // resolves.
    onRemove: (analysis) =>
      actions.removeBodyCompositionAnalysis(analysis.id).then(
        () => analysisFilePaths(analysis).forEach(removeLater),
        (error: unknown) => showToast(removalFailureText(error, 'Анализ'), 'error'),
      ),
    // The promise is returned without a catch, so the form that saves the goal learns of a
    // failure; removing a goal reports by toast instead.
    onSaveGoal: (metric, value) => actions.setBodyCompositionGoal(clientId, metric, value),
    onRemoveGoal: (metric) =>
      actions
        .removeBodyCompositionGoal(clientId, metric)
        .catch((error: unknown) => showToast(goalSaveErrorText(error, 'убрана'), 'error')),
  };
}

export function useMeasurementActions(clientId: string) {
  const actions = useAppActions();
  const { showToast } = useToast();
  const storage = useMeasurementPhotoStorage(useAuthSessionRef().current.userId);
  const removeLater = (paths: readonly string[]) =>
    actions.removeFilesWhenSaved(noRecordReferences(paths), () => storage.remove(paths));
  return {
    onSave(values: MeasurementInput, editing: BodyMeasurement | null, changes: MeasurementPhotoChanges) {
      const id = editing?.id ?? createId('bm');
      // The order of upload, row and removal is left to uploadMeasurementPhotos; this hook
      // supplies the three steps. The photo fields are spread after the values, so they win where
      // both name the same field.
      return uploadMeasurementPhotos(editing, changes, {
        upload: (angle, picture) => storage.upload(clientId, id, angle, picture),
        async saveRow(photos) {
          if (editing) await actions.updateBodyMeasurement(editing, { ...values, ...photos });
          else actions.addBodyMeasurement(clientId, { ...values, ...photos }, id);
        },
        remove: removeLater,
      });
    },
    onRemove: (measurement: BodyMeasurement) =>
      actions.removeBodyMeasurement(measurement.id).then(
        () => removeLater(listMeasurementPhotoPaths(measurement)),
        (error: unknown) => showToast(removalFailureText(error, 'Замер'), 'error'),
      ),
  };
}
