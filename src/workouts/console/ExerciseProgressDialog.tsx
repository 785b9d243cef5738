/*
 * Shows the progress of one exercise in a wide dialog whose page is loaded as a separate part. The
 * dialog is open exactly while a progress is passed in, and the last one passed is also kept in
 * state. Closing therefore only takes the prop away, and the page still has its data.
 */
import { useEffect, useState } from 'react';
import { preloadWhenIdle } from '@/core/loading/lazyPart';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { useCoachWorkoutContext } from '@/state/CoachWorkoutScope';
import { useAppSelector } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { useExerciseGoal } from '@/workouts/progress/useExerciseGoal';

const ExerciseProgressPage = lazyBlock(
  async () => (await import('@/body/progress/ExerciseProgressPage')).ExerciseProgressPage,
  480,
);

interface ExerciseProgressDialogProps {
  readonly clientId: string;
  /** Absent while closed. */
  readonly progress: ExerciseProgress | undefined;
  readonly onClose: () => void;
}

export function ExerciseProgressDialog({ clientId, progress, onClose }: ExerciseProgressDialogProps) {
  // It stays in sight while the dialog fades.
  const [shown, setShown] = useState(progress);
  // Setting state while rendering makes React start this component over at once. The second pass
  // finds both values equal, so it does not loop. An undefined progress is skipped, which is what
  // keeps the old content.
  if (progress && progress !== shown) setShown(progress);
  const exercises = useAppSelector((state) => state.exercises);
  const role = useCoachWorkoutContext() ? 'self' : 'coach';
  // A hook may not be skipped, so it also runs before an exercise has been shown, with a fallback
  // id.
  const goal = useExerciseGoal(clientId, shown?.exerciseId ?? '');
  useEffect(() => preloadWhenIdle(ExerciseProgressPage.part), []);
  return (
    <Modal
      open={Boolean(progress)}
      size="wide"
      title={shown?.name || UNNAMED_EXERCISE}
      showTitle={false}
      onClose={onClose}
    >
      {shown && <ExerciseProgressPage progress={shown} role={role} library={exercises} {...goal} />}
    </Modal>
  );
}
