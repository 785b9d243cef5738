/*
 * Takes one own workout through planning, conducting, saving and its result. The workout is read
 * from the store and shown to the shared screens in the form of a session, while the current step
 * is local state, set once from the stored workout and then moved by the buttons. Starting and
 * finishing write to the store first and change the step after. Meanwhile a poll looks for changes
 * from other devices, and leaving asks for confirmation as long as something is unsaved.
 */
import { useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { usePoll } from '@/core/polling/usePoll';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { findById } from '@/model/slices/listEdits';
import { isCoachWorkoutStarted } from '@/model/workouts/coach/coachWorkoutPlanning';
import { coachWorkoutAsSession } from '@/model/workouts/coach/coachWorkoutView';
import { CoachWorkoutScope, useWorkoutActions } from '@/state/CoachWorkoutScope';
import { useAppSelector, useGetAppState, useWatchedSaveStatus } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { FormFooter } from '@/ui/forms/FormFooter';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { WorkoutConsole } from '@/workouts/console/WorkoutConsole';
import { WorkoutPlanScreen } from '@/workouts/plan/WorkoutPlanScreen';
import { SessionAnalysisReport } from '@/workouts/report/SessionAnalysisReport';
import { useSaveProgress } from './useSaveProgress';

const OTHER_DEVICES_POLL_MS = 3000;

/**
 * The usual way is from left to right. Correcting a result goes back to 'conduct', and finishing
 * again passes through 'saving' once more.
 */
type Step = 'plan' | 'conduct' | 'saving' | 'result';

interface CoachWorkoutScreenProps {
  readonly workoutId: string;
  readonly onClose: () => void;
  readonly onRepeat: (id: string) => void;
}

/** Plans, runs and closes one workout of the coach's own, on the screens that serve a client's session. */
export function CoachWorkoutScreen({ workoutId, ...exits }: CoachWorkoutScreenProps) {
  const workout = useAppSelector(({ coachWorkouts }) => findById(coachWorkouts, workoutId));
  // The workout can vanish from the store while the screen is up, and then nothing is drawn.
  if (!workout) return null;
  return (
    <CoachWorkoutScope workoutId={workoutId}>
      <Steps workout={workout} {...exits} />
    </CoachWorkoutScope>
  );
}

/**
 * Separate from its parent so that its hooks run inside the scope and with a workout that is known
 * to exist.
 */
function Steps({
  workout,
  onClose,
  onRepeat,
}: Omit<CoachWorkoutScreenProps, 'workoutId'> & { readonly workout: CoachWorkout }) {
  const { saveCoachWorkout, finalizeSessionExercises, refreshCards, followOtherDevices } = useWorkoutActions();
  const getState = useGetAppState();
  const saveStatus = useWatchedSaveStatus();
  const { ask, dialog } = useConfirm();
  // Read only on mount: a later change of the stored status doesn't move the coach to another
  // step.
  const [step, setStep] = useState(() => firstStep(workout));
  const session = coachWorkoutAsSession(workout);
  // Handlers and saves must build on the store's present copy. The rendered one may be older and
  // would overwrite newer fields; it serves only if the workout is gone from the store.
  const newest = () => findById(getState().coachWorkouts, workout.id) ?? workout;

  // It is stored as one value: the next mark here would undo those of another device. But what waits to be saved goes
  // first, as no load may take a bad line from it.
  usePoll(async () => {
    // Asked twice, as a mark may be made while the refresh is awaited. The answer from before the
    // wait can't stand for the moment after it.
    const isSaved = () => saveStatus.get().isSettled();
    // Any list that is asked for tells whether another device has saved since.
    if (isSaved()) await refreshCards();
    if (isSaved()) followOtherDevices(() => false);
  }, OTHER_DEVICES_POLL_MS);

  function start() {
    // The spread comes last, so a start time already stored wins. If another device started at
    // 10:00, a start here at 10:05 keeps 10:00.
    saveCoachWorkout({ startedAt: nowInstant(), ...newest() });
    setStep('conduct');
  }

  function finish() {
    // Goes before the save, as newest() then picks up what this call left in the store.
    finalizeSessionExercises(workout.id);
    // The first completion time outlives later corrections, because the spread overrides the new
    // one. The status stands after the spread and therefore replaces whatever was stored.
    saveCoachWorkout({ completedAt: nowInstant(), ...newest(), status: 'done' });
    setStep('saving');
  }

  function close() {
    // The status is read at the moment of the tap. With everything saved the screen closes without
    // a question.
    if (saveStatus.get().isSettled()) return onClose();
    ask({
      variant: 'danger',
      title: 'Выйти из тренировки?',
      message:
        'Изменения ещё не подтверждены хранилищем. Они останутся на устройстве; перед выходом можно дождаться сохранения.',
      confirmLabel: 'Выйти',
      cancelLabel: 'Остаться',
      onConfirm: onClose,
    });
  }

  return (
    <>
      {step === 'plan' && <WorkoutPlanScreen session={session} onStart={start} onClose={close} />}
      {step === 'conduct' && (
        <WorkoutConsole session={session} editing={workout.status === 'done'} onFinish={finish} onClose={close} />
      )}
      {step === 'saving' && <Finishing onSaved={() => setStep('result')} onClose={close} />}
      {step === 'result' && (
        <Modal open size="wide" title={COACH_WORKOUT_NAME} onClose={close}>
          <div className="stack" data-testid="coach-workout-result">
            <SessionAnalysisReport sessionId={workout.id} />
            <Button variant="secondary" onClick={() => setStep('conduct')}>
              Изменить результат
            </Button>
            <Button variant="secondary" onClick={() => onRepeat(workout.id)}>
              Повторить тренировку
            </Button>
            <FormFooter>
              <Button onClick={close}>Готово</Button>
            </FormFooter>
          </div>
        </Modal>
      )}
      {dialog}
    </>
  );
}

/**
 * 'done' is tested first, so a finished workout opens at its result whether or not it counts as
 * started.
 */
function firstStep(workout: CoachWorkout): Step {
  if (workout.status === 'done') return 'result';
  return isCoachWorkoutStarted(workout) ? 'conduct' : 'plan';
}

/**
 * Holds the coach between the last exercise and the result. If the store is settled already, the
 * effect behind useSaveProgress moves on right after mounting; after a failure it stays here and
 * offers a retry.
 */
function Finishing({ onSaved, onClose }: { readonly onSaved: () => void; readonly onClose: () => void }) {
  const { failed, retry } = useSaveProgress(onSaved);
  return (
    <Modal open title="Сохраняем личную тренировку" closeOnBackdrop={false} onClose={onClose}>
      <div data-testid="coach-workout-finishing">
        {failed ? (
          <LoadFailure onRetry={retry}>
            Не удалось подтвердить сохранение. Проверьте связь и повторите. Результат остаётся на устройстве.
          </LoadFailure>
        ) : (
          <p className="muted" role="status">
            Дождитесь сохранения результата.
          </p>
        )}
      </div>
    </Modal>
  );
}
