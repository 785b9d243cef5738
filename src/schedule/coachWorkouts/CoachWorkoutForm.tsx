/*
 * Plans or edits an own workout by lending it the form of a client's session. A submit turns the
 * sessions into workouts, checks them for conflicts and writes them to the store at once, then
 * waits for the server with the fields disabled. The ids written are kept in state: a second
 * submit reuses them, and closing takes them back, by deleting new workouts or by restoring the
 * edited one. Only when the store has settled does the parent hear of the first id.
 */
import { useState } from 'react';
import { defined } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import type { ExerciseExecution } from '@/model/records/workout';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { isOtherProgramDay } from '@/model/sessions/programStart';
import { findById } from '@/model/slices/listEdits';
import { coachWorkoutConflictText, coachWorkoutFromSession } from '@/model/workouts/coach/coachWorkoutPlanning';
import {
  COACH_SELF_CLIENT_ID,
  coachWorkoutAsSession,
  mergeCoachWorkoutsIntoState,
} from '@/model/workouts/coach/coachWorkoutView';
import { plansOfSession } from '@/model/workouts/plan/planSources';
import { SessionForm } from '@/schedule/session/SessionForm';
import { useAppActions, useGetAppState, useSaveError } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { bringIntoView } from '@/ui/forms/bringIntoView';
import { Callout } from '@/ui/notices/Callout';
import { useSaveProgress } from './useSaveProgress';

/** The database's refusal of two things at one time. */
const TIME_TAKEN_CODE = '23P01';

/**
 * With no field set, the form starts a blank new workout.
 */
export interface CoachWorkoutDraft {
  /** The workout to edit. */
  readonly id?: string | undefined;
  /** The workout that a new one is modelled on. */
  readonly repeatFrom?: string | undefined;
  readonly date?: LocalDate | undefined;
  readonly time?: TimeOfDay | undefined;
}

interface CoachWorkoutFormProps {
  readonly open: boolean;
  readonly draft: CoachWorkoutDraft;
  readonly onClose: () => void;
  readonly onSaved: (firstId: string) => void;
}

export function CoachWorkoutForm({ open, draft, onClose, onSaved }: CoachWorkoutFormProps) {
  const { saveCoachWorkout, deleteCoachWorkout } = useAppActions();
  const getState = useGetAppState();
  const find = (id: string | undefined) => (id ? findById(getState().coachWorkouts, id) : undefined);
  // Both lookups run once, on mount, so another draft needs a new key. This copy must stay as it
  // was before the first submit, because closing writes it back to undo an edit.
  const [edited] = useState(() => find(draft.id));
  const [model] = useState(() => find(draft.repeatFrom));
  /** What the last submit put into the document; it is taken back unless the server accepts it. */
  const [savedIds, setSavedIds] = useState<readonly string[]>([]);
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState<{ text: string; at: number } | null>(null);
  const [firstId] = savedIds;
  // The callback is passed only during a wait that a submit began. Without these conditions a
  // store that is already settled when the form opens would end a wait that never started, and
  // going back to change the time would not stop the form from closing by itself.
  const progress = useSaveProgress(open && saving && firstId !== undefined && (() => onSaved(firstId)));
  const timeTaken = useSaveError()?.pgCode === TIME_TAKEN_CODE;
  // The time serves as the notice's key: the same text refused twice mounts a new notice, which is
  // scrolled into view again.
  const refuse = (text: string) => setError({ text, at: performance.now() });

  // Copies the plans of the workout being repeated. Own workouts are first merged into the state
  // so that the session-based lookup can find the model by its id. Each exercise gets a fresh id,
  // the new session's id and its position as index, and of the model's data only the exercise and
  // its plan come along. If the chosen day no longer matches the model's, nothing is copied.
  function copiedExecutions(session: Session, sessionId: string): ExerciseExecution[] {
    // Without any, the plan is filled from the day.
    if (!model || isOtherProgramDay(session, model, getState().programs)) return [];
    return plansOfSession(mergeCoachWorkoutsIntoState(getState()), model.id).map(
      ({ exerciseId, exerciseName, plan }, exerciseIndex) =>
        defined({ id: createId('ee'), sessionId, exerciseId, exerciseName, exerciseIndex, plan }),
    );
  }

  function submit(sessions: readonly Session[]) {
    const workouts = sessions.map((session, position): CoachWorkout => {
      // An edit keeps its id, and a resubmit takes the ids of the last one by position, so trying
      // again with another time overwrites the earlier attempt instead of adding to it.
      const id = edited?.id ?? savedIds[position] ?? session.id;
      return coachWorkoutFromSession(session, id, edited, copiedExecutions(session, id));
    });
    // This comes before the first write, so a conflict leaves both the store and the saved ids as
    // they were.
    const conflict = coachWorkoutConflictText(workouts, savedIds, getState());
    if (conflict) return refuse(conflict);
    // Drops what a shorter resubmit no longer covers: after a, b and c were saved, a submit of two
    // workouts reuses a and b and deletes c.
    for (const id of savedIds.slice(workouts.length)) deleteCoachWorkout(id);
    for (const workout of workouts) saveCoachWorkout(workout);
    setSavedIds(workouts.map(({ id }) => id));
    setError(null);
    setSaving(true);
  }

  // Serves both the dialog's own closing and the cancel buttons. It is refused while a save is
  // running, but not after a failed one, so the coach can still give up when there is no network.
  function close() {
    if (savedIds.length > 0 && progress.running) return refuse('Дождитесь окончания сохранения, затем закройте форму.');
    // Nothing was written if there was no submit, and then this loop does nothing.
    for (const id of savedIds) {
      if (edited) saveCoachWorkout(edited);
      else deleteCoachWorkout(id);
    }
    setSavedIds([]);
    onClose();
  }

  // For an edited workout these are laid over its stored date and time. In a repeat a missing time
  // is taken from the model, but a missing date is not.
  const { date, time } = draft;
  return (
    <Modal open={open} title={edited ? COACH_WORKOUT_NAME : 'Новая тренировка'} closeOnBackdrop={false} onClose={close}>
      <div className="stack" data-testid="coach-workout-form">
        {error && (
          <div key={error.at} ref={bringIntoView}>
            <Callout tone="danger">{error.text}</Callout>
          </div>
        )}
        {saving && (
          <div ref={bringIntoView} className="stack" data-testid="coach-workout-form-save">
            {progress.failed ? (
              <>
                <Callout tone="danger">
                  {timeTaken
                    ? 'Время уже занято. Измените время тренировки и сохраните снова.'
                    : 'Не удалось сохранить личную тренировку. Проверьте связь, повторите или измените время.'}
                </Callout>
                <div className="row row--wrap">
                  <Button size="sm" onClick={progress.retry}>
                    Повторить
                  </Button>
                  <Button size="sm" variant="secondary" onClick={() => setSaving(false)}>
                    Изменить
                  </Button>
                  <Button size="sm" variant="ghost" onClick={close}>
                    Отмена
                  </Button>
                </div>
              </>
            ) : (
              <div role="status">
                <Callout icon="clock">Сохраняем личную тренировку…</Callout>
              </div>
            )}
          </div>
        )}
        <fieldset disabled={saving}>
          <SessionForm
            personal
            initial={edited && { ...coachWorkoutAsSession(edited), ...defined({ date, time }) }}
            prefill={{
              clientId: COACH_SELF_CLIENT_ID,
              date,
              time: time ?? model?.time,
              programId: model?.programId,
              dayId: model?.dayId,
              durationHours: model?.durationHours,
            }}
            onSubmit={submit}
            onCancel={close}
          />
        </fieldset>
      </div>
    </Modal>
  );
}
