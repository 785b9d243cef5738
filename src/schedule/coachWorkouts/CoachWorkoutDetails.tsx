/*
 * Shows one of the coach's own workouts with the actions its status allows, and asks before
 * cancelling or deleting it. Pressing one of those two stores a copy of the workout in the removal
 * record, which opens the question. That copy serves twice: it keeps the details on screen once
 * the store has dropped the workout, and it is what gets saved again if the coach takes the change
 * back. When the change is saved, the question and the details close together.
 */
import { useState } from 'react';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { TrainingReminder } from '@/model/records/workout';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { findById } from '@/model/slices/listEdits';
import { isCoachWorkoutStarted } from '@/model/workouts/coach/coachWorkoutPlanning';
import { SessionSummary } from '@/schedule/session/SessionSummary';
import { useAppActions, useAppSelector, useGetAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useSaveProgress } from './useSaveProgress';

/**
 * The texts are spread into the confirm dialog as props, so each key here must be one of its
 * props.
 */
const REMOVALS = {
  delete: {
    title: 'Удалить мою тренировку?',
    message: 'План и записанные результаты будут удалены. Занятое время освободится.',
    confirmLabel: 'Удалить',
  },
  cancel: {
    title: 'Отменить мою тренировку?',
    message: 'Время тренировки снова станет доступно для записи клиентов.',
    confirmLabel: 'Отменить тренировку',
    cancelLabel: 'Не отменять',
  },
} as const;

interface Removal {
  /**
   * Chooses both the texts of the question and what confirm does.
   */
  readonly kind: keyof typeof REMOVALS;
  /** As it was before. */
  readonly workout: CoachWorkout;
}

interface CoachWorkoutDetailsProps {
  readonly id: string;
  readonly open: boolean;
  readonly onConduct: (id: string) => void;
  readonly onEdit: (id: string) => void;
  readonly onRepeat: (id: string) => void;
  readonly onClose: () => void;
}

export function CoachWorkoutDetails({ id, open, onConduct, onEdit, onRepeat, onClose }: CoachWorkoutDetailsProps) {
  const removal = useRecordSheet<Removal>();
  // A deleted workout stays in sight until the server has taken the deletion.
  const workout = useAppSelector(({ coachWorkouts }) => findById(coachWorkouts, id)) ?? removal.record?.workout;
  // Neither the store nor an open removal knows the id, so there is nothing to draw.
  if (!workout) return null;
  const { status } = workout;

  return (
    <>
      <Modal open={open} title={COACH_WORKOUT_NAME} onClose={onClose}>
        <div className="stack" data-testid="coach-workout-details">
          <SessionSummary session={workout}>
            <p className="small muted">
              {status === 'cancelled' ? 'Время доступно для записи клиентов.' : 'Время закрыто для записи клиентов.'}
            </p>
          </SessionSummary>
          <div className="stack stack--tight">
            {status !== 'cancelled' && (
              <Button size="lg" onClick={() => onConduct(id)}>
                {conductLabel(workout)}
              </Button>
            )}
            <Button variant="secondary" onClick={() => onEdit(id)}>
              Изменить время и план
            </Button>
            {status === 'done' && (
              <Button variant="secondary" onClick={() => onRepeat(id)}>
                Повторить тренировку
              </Button>
            )}
            {status === 'planned' && (
              <Button variant="secondary" onClick={() => removal.show({ kind: 'cancel', workout })}>
                Отменить тренировку
              </Button>
            )}
            <Button variant="danger" onClick={() => removal.show({ kind: 'delete', workout })}>
              Удалить тренировку
            </Button>
          </div>
        </div>
      </Modal>
      {removal.record && (
        <RemovalQuestion
          key={removal.key}
          {...removal.record}
          open={removal.open}
          onClose={removal.close}
          onDone={() => {
            // The question goes first and the details with it, as the workout they describe has
            // just been cancelled or deleted.
            removal.close();
            onClose();
          }}
        />
      )}
    </>
  );
}

function conductLabel(workout: CoachWorkout): string {
  // Done wins over started: a finished workout offers its result, a started one is continued, and
  // one not yet started is opened.
  if (workout.status === 'done') return 'Результат тренировки';
  return isCoachWorkoutStarted(workout) ? 'Продолжить тренировку' : 'Открыть тренировку';
}

interface RemovalQuestionProps extends Removal {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly onDone: () => void;
}

/** Stays until the server has the change; after a failure it can be sent again or taken back. */
function RemovalQuestion({ kind, workout, open, onClose, onDone }: RemovalQuestionProps) {
  const { saveCoachWorkout, deleteCoachWorkout, dispatchCoachWorkoutAction } = useAppActions();
  const getState = useGetAppState();
  // Null until the coach confirms. Afterwards it marks that the change has been made locally, and
  // holds the reminders needed to take it back.
  const [pending, setPending] = useState<{ droppedReminders: readonly TrainingReminder[] } | null>(null);
  // The callback is handed over only while the question is open and a change has been sent; before
  // that the hook gets false, so an earlier save cannot close the question.
  const { failed, running, retry } = useSaveProgress(open && pending !== null && onDone);

  function confirm() {
    // The same button serves as the retry. While the save is still under way and has not failed, a
    // second press does nothing, so the change is not made twice.
    if (pending) return failed ? retry() : undefined;
    // Collected before the deletion, so that takeBack has them to add again.
    const reminders = getState().coachWorkoutMemory.reminders.filter(({ sessionId }) => sessionId === workout.id);
    if (kind === 'delete') deleteCoachWorkout(workout.id);
    else saveCoachWorkout({ ...workout, status: 'cancelled' });
    setPending({ droppedReminders: kind === 'delete' ? reminders : [] });
  }

  function takeBack() {
    // During a write the question can't be dismissed, as its outcome is not known yet.
    if (pending && running) return;
    // Saves the copy taken before the change, which brings back a deleted workout or the former
    // status. Without a pending change nothing was altered, and the question simply closes.
    if (pending) saveCoachWorkout(workout);
    // The workout is saved first because these actions address it by id. After a cancellation the
    // list is empty and the loop does nothing.
    for (const payload of pending?.droppedReminders ?? []) {
      dispatchCoachWorkoutAction(workout.id, { type: 'ADD_TRAINING_REMINDER', payload });
    }
    onClose();
  }

  // The dialog has three states: the question itself, a saving message that replaces its text and
  // button label, and after a failure the question again with a warning.
  return (
    <ConfirmModal
      {...REMOVALS[kind]}
      {...(pending &&
        !failed && { message: 'Сохраняем изменение. Дождитесь окончания записи.', confirmLabel: 'Сохраняем…' })}
      open={open}
      variant="danger"
      warning={pending && failed ? 'Не удалось сохранить изменение. Проверьте связь и повторите.' : null}
      onConfirm={confirm}
      onCancel={takeBack}
    />
  );
}
