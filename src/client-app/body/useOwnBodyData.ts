/*
 * Builds the callbacks with which a client changes his own analyses, measurements and goals. They
 * call the server first and edit the bundle through `updateData` only after it has accepted, so a
 * failure leaves the lists as they were. Saving lets the error through to the caller, while
 * removing turns it into a toast and resolves.
 */
import type { ComponentProps } from 'react';
import type { CompositionActions } from '@/body/composition/useCompositionDialogs';
import type { MeasurementScreen } from '@/body/measurements/MeasurementScreen';
import { removalFailureText } from '@/body/parts/failureTexts';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import { sortBodyRecords } from '@/model/body/bodyRecords';
import { normalizeBodyGoal, withBodyGoal, withoutBodyGoal } from '@/model/goals/bodyGoals';
import { goalSaveErrorText } from '@/model/goals/goalSaveErrorText';
import { removeById, upsertById } from '@/model/slices/listEdits';
import {
  addOwnAnalysis,
  addOwnMeasurement,
  deleteOwnAnalysis,
  deleteOwnMeasurement,
} from '@/persistence/client/ownBodyRecords';
import { deleteBodyCompositionGoalRow, upsertBodyCompositionGoalRow } from '@/persistence/coach/goalCalls';
import { useToast } from '@/ui/notices/ToastProvider';

type MeasurementActions = Pick<ComponentProps<typeof MeasurementScreen>, 'onSave' | 'onRemove'>;

/** What a client may do with his body data: add, remove what he has added, and set goals. An archived one, nothing. */
export function useOwnBodyData({ data, updateData }: BundleProps): {
  readonly composition: CompositionActions;
  readonly measurements: MeasurementActions;
} {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const { showToast } = useToast();
  const clientId = data.client.id;
  const owner = { auth, clientId, coachId: data.coachUserId };
  // Stands after the hooks, because React needs the same hooks in the same order on every render,
  // and the status may change between two of them.
  if (data.client.status === 'archived') return { composition: {}, measurements: {} };

  const composition: CompositionActions = {
    // The second argument is ignored: here every save is an addition, even if the screen passes a
    // record to edit.
    async onSave(input, _editing, file) {
      const analysis = await track(() => addOwnAnalysis(owner, input, file));
      // Edits `now`, the bundle at the moment of the answer. Using `data` from the render would
      // undo whatever changed during the upload.
      updateData((now) => ({
        ...now,
        bodyCompositionAnalyses: sortBodyRecords(upsertById(now.bodyCompositionAnalyses, analysis)),
      }));
    },
    // The error handler is the second argument of `then`, so it covers the server call alone and
    // not an exception from the bundle edit.
    onRemove: (analysis) =>
      deleteOwnAnalysis(owner, analysis).then(
        () =>
          updateData((now) => ({
            ...now,
            bodyCompositionAnalyses: removeById(now.bodyCompositionAnalyses, analysis.id),
          })),
        (error: unknown) => showToast(removalFailureText(error, 'Анализ'), 'error'),
      ),
    async onSaveGoal(metric, value) {
      const goal = normalizeBodyGoal({ clientId, metric, value, updatedAt: nowInstant() });
      // Input that gives no goal ends here quietly: nothing is sent, and the promise resolves.
      if (!goal) return;
      // The session is read from the ref when the call is made, so one renewed since the last
      // render is used.
      await track(() => upsertBodyCompositionGoalRow(goal, owner.coachId, auth.current));
      updateData((now) => ({ ...now, bodyCompositionGoals: withBodyGoal(now.bodyCompositionGoals, goal) }));
    },
    // Resolves after a failure too, so the caller cannot tell the outcome from the promise.
    onRemoveGoal: (metric) =>
      track(() => deleteBodyCompositionGoalRow({ clientId, metric }, auth.current)).then(
        () =>
          updateData((now) => ({
            ...now,
            bodyCompositionGoals: withoutBodyGoal(now.bodyCompositionGoals, clientId, metric),
          })),
        (error: unknown) => showToast(goalSaveErrorText(error, 'убрана'), 'error'),
      ),
  };

  const measurements: MeasurementActions = {
    async onSave(input, _editing, photos) {
      // The list takes the measurement that the call returns, not the input of the form.
      const measurement = await track(() => addOwnMeasurement(owner, input, photos));
      updateData((now) => ({
        ...now,
        bodyMeasurements: sortBodyRecords(upsertById(now.bodyMeasurements, measurement)),
      }));
    },
    onRemove: (measurement) =>
      deleteOwnMeasurement(owner, measurement).then(
        () => updateData((now) => ({ ...now, bodyMeasurements: removeById(now.bodyMeasurements, measurement.id) })),
        (error: unknown) => showToast(removalFailureText(error, 'Замер'), 'error'),
      ),
  };

  return { composition, measurements };
}
