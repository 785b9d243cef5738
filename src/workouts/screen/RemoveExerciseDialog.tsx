/*
 * Asks for confirmation before an exercise leaves the workout. The execution prop both opens the
 * modal, by not being null, and supplies the name in its message.
 */
import type { ExerciseExecution } from '@/model/records/workout';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { useAppSelector } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';

interface RemoveExerciseDialogProps {
  /** Null while closed. */
  readonly execution: ExerciseExecution | null;
  readonly onRemove: (execution: ExerciseExecution) => void;
  readonly onClose: () => void;
}

export function RemoveExerciseDialog({ execution, onRemove, onClose }: RemoveExerciseDialogProps) {
  // Gives null without calling executionName while the dialog is closed.
  const name = useAppSelector((state) => execution && executionName(execution, state.exercises));
  return (
    <ConfirmModal
      open={execution !== null}
      variant="danger"
      title="Убрать упражнение?"
      message={`«${name}» уйдёт из тренировки вместе с планом подходов.`}
      confirmLabel="Убрать"
      onCancel={onClose}
      onConfirm={() => {
        // Closing may set the caller's execution to null, but this handler still holds the one
        // from its own render, so onRemove gets the right exercise.
        onClose();
        if (execution) onRemove(execution);
      }}
    />
  );
}
