/*
 * Lets the coach pick an exercise for a session, to add it or to put it in the place of another.
 * The technique sheet hangs on its own state beside the picker, so reading about an exercise
 * neither selects it nor closes the picker. Nothing is saved here: the choice goes to the caller
 * through onSelect.
 */
import { useMemo, useState } from 'react';
import { useStableCallback } from '@/core/useStableCallback';
import { ExerciseTechniqueSheet } from '@/exercises/media/ExerciseTechniqueSheet';
import { ExercisePicker } from '@/exercises/picker/ExercisePicker';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';

export interface PickerRequest {
  /** The exercise to put another in the place of; without it, one is added. */
  readonly replace?: ExerciseExecution;
  /** Offered first. */
  readonly muscleGroup?: string;
}

interface SessionExercisePickerProps {
  readonly request: PickerRequest;
  readonly executions: readonly ExerciseExecution[];
  readonly onSelect: (exercise: Exercise) => void;
  readonly onClose: () => void;
}

export function SessionExercisePicker({ request, executions, onSelect, onClose }: SessionExercisePickerProps) {
  const exercises = useAppSelector((state) => state.exercises);
  const [explained, setExplained] = useState<Exercise | null>(null);
  // Passed on as the disabled ids, the replaced exercise among them if it is in executions.
  const inSession = useMemo(() => new Set(executions.map(({ exerciseId }) => exerciseId)), [executions]);
  // In a replacement the group of the old exercise is preferred and muscleGroup is ignored. The
  // search gets the focus only when the request names neither.
  const { replace, muscleGroup } = request;
  // Closes first, so that an onClose which resets the caller's state cannot undo what onSelect has
  // just set.
  const select = useStableCallback((exercise: Exercise) => {
    onClose();
    onSelect(exercise);
  });
  return (
    <>
      <ExercisePicker
        exercises={exercises}
        disabledIds={inSession}
        title={replace && 'Заменить упражнение'}
        focusSearch={!replace && !muscleGroup}
        preferredGroup={replace ? byId(exercises).get(replace.exerciseId)?.muscleGroup : muscleGroup}
        onSelect={select}
        onTechnique={setExplained}
        onClose={onClose}
      />
      <ExerciseTechniqueSheet
        exercise={explained && { exerciseId: explained.id, name: explained.name }}
        exercises={exercises}
        viewer="coach"
        onClose={() => setExplained(null)}
      />
    </>
  );
}
