/*
 * Wraps the shared workout editor in a full-screen dialog and sets it up for correcting an
 * existing report. The workout, the earlier workouts and the save handler pass straight through,
 * while the exercise library is built here from the store.
 */
import { useMemo } from 'react';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { workoutSaveFailureMessage } from '@/state/store/saveFailureTexts';
import { useAppSelector } from '@/state/store/storeHooks';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import { ClientOwnWorkoutEditor } from '@/workouts/own/ClientOwnWorkoutEditor';

interface ClientReportEditorProps {
  readonly open: boolean;
  readonly title?: string;
  readonly backTo?: string;
  /**
   * Its own date is also given to the editor as `today`, so a report from last week is edited as
   * on the day of the workout.
   */
  readonly workout: ClientWorkout;
  readonly previousWorkouts: readonly ClientWorkout[];
  readonly onSave: (workout: ClientWorkout) => Promise<void>;
  readonly onClose: () => void;
}

/** The coach corrects the report of a workout that a client did on his own. */
export function ClientReportEditor({
  open,
  title = 'Изменить отчёт',
  backTo = 'Календарь',
  onClose,
  ...editor
}: ClientReportEditorProps) {
  const exercises = useAppSelector((state) => state.exercises);
  // Merged again only when the stored exercises change, not at every render.
  const library = useMemo(() => mergeBuiltinExercises(exercises), [exercises]);
  // Stands below the hooks, because React needs the same hooks called in the same order whether
  // the dialog is open or not.
  if (!open) return null;
  return (
    <FullScreenDialog label={title} testId="coach-own-editor" onClose={onClose}>
      <ClientOwnWorkoutEditor
        {...editor}
        isNew={false}
        isReport
        today={editor.workout.date}
        title={title}
        backTo={backTo}
        library={library}
        failure={workoutSaveFailureMessage}
        onBack={onClose}
      />
    </FullScreenDialog>
  );
}
