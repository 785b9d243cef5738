/*
 * Lets the coach correct and tick the workouts read from a page, then hands over those that are to
 * be kept. NotebookReview owns the working copy of all workouts, and each WorkoutReview sends back
 * a whole changed workout with its position. The tick boxes, the save button's count and the
 * warning about wrong numbers are all derived from that copy on each render, so there is no second
 * state to keep in step. The technique sheet is shared: any exercise may open it, and it is drawn
 * once, outside the form.
 */
import { memo, useCallback, useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { ExerciseTechniqueSheet, type TechniqueSubject } from '@/exercises/media/ExerciseTechniqueSheet';
import {
  isWorkoutConfirmed,
  type KeptWorkout,
  notebookDateProblem,
  type ReviewExercise,
  type ReviewWorkout,
  summarizeNotebookReview,
  tickWorkout,
} from '@/model/notebook/notebookReview';
import type { Exercise } from '@/model/records/exercise';
import { useAppSelector } from '@/state/store/storeHooks';
import { LEAVE_QUESTION } from '@/ui/dialogs/leaveGuard';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { Callout } from '@/ui/notices/Callout';
import { ExerciseReview } from './ExerciseReview';
import './NotebookReview.css';

interface NotebookReviewProps {
  /**
   * Copied into state on mount and kept as the mark of an untouched review, so the owner must pass
   * the same array for as long as this review is shown.
   */
  readonly initial: readonly ReviewWorkout[];
  readonly onOtherPhoto: () => void;
  /**
   * Gets the result of the summary, not the edited workouts themselves.
   */
  readonly onSave: (kept: readonly KeptWorkout[]) => void;
}

/** Everything that was read, to be corrected and ticked. */
export function NotebookReview({ initial, onOtherPhoto, onSave }: NotebookReviewProps) {
  const exercises = useAppSelector((state) => state.exercises);
  const [workouts, setWorkouts] = useState(initial);
  const { ask, dialog } = useConfirm();
  // The exercise whose technique sheet is open, or null while it is closed.
  const [technique, setTechnique] = useState<TechniqueSubject | null>(null);
  // Must keep its identity, or the memo around WorkoutReview would never save a redraw. That is
  // why the position comes as an argument instead of a closure for each row, and why the update
  // starts from the latest array rather than the rendered one.
  const replace = useCallback((at: number, workout: ReviewWorkout) => setWorkouts((all) => all.with(at, workout)), []);
  // One pass over the workouts supplies the records to save, the number on the button, the warning
  // and whether saving is allowed, so these cannot disagree.
  const { kept, confirmedSets, invalidSets, canSave } = summarizeNotebookReview(workouts, useToday());
  // A day without exercises has nothing to tick, and must not keep the box for all from being ticked.
  const tickable = workouts.filter((workout) => workout.exercises.length > 0);

  function takeOtherPhoto() {
    // Compares identity, not content. Each edit or tick produces a new array, so even a change
    // that was undone by hand counts as work that could be lost and leads to the question.
    if (workouts === initial) return onOtherPhoto();
    ask({
      ...LEAVE_QUESTION,
      title: 'Взять другое фото?',
      confirmLabel: 'Другое фото',
      onConfirm: onOtherPhoto,
    });
  }

  // The box for all also asks for at least one tickable day, since `every` is true for an empty
  // list and would show a tick with nothing to confirm. Ticking it runs tickWorkout over every
  // workout, empty days included. Cancel here means another photo, and goes through the question
  // first. Rows are keyed by position, which is stable because workouts are replaced in place and
  // not moved.
  return (
    <>
      <Form
        submitLabel={`Сохранить: подходов ${confirmedSets}`}
        submitDisabled={!canSave}
        submitTestId="notebook-import-save"
        cancelLabel="Другое фото"
        changed
        className="notebook-review"
        onCancel={takeOtherPhoto}
        onSubmit={() => onSave(kept)}
      >
        <p className="small muted">
          Найдено тренировок: {workouts.length}. Отметьте галочкой, что понято верно, — у подхода, упражнения или всего
          дня. Неверные цифры исправьте. Сохранится только отмеченное.
        </p>
        <Checkbox
          testId="notebook-confirm-all"
          checked={tickable.length > 0 && tickable.every(isWorkoutConfirmed)}
          onChange={(ok) => setWorkouts(workouts.map((workout) => tickWorkout(workout, ok)))}
        >
          <b className="notebook-review__title">Всё понято верно</b>
        </Checkbox>
        {workouts.map((workout, at) => (
          <WorkoutReview
            key={at}
            at={at}
            workout={workout}
            exercises={exercises}
            onChange={replace}
            onTechnique={setTechnique}
          />
        ))}
        {invalidSets > 0 && (
          <Callout tone="danger" testId="notebook-import-invalid">
            В отмеченных подходах есть неверные цифры — они подсвечены
          </Callout>
        )}
      </Form>
      <ExerciseTechniqueSheet
        exercise={technique}
        exercises={exercises}
        viewer="coach"
        onClose={() => setTechnique(null)}
      />
      {dialog}
    </>
  );
}

interface WorkoutReviewProps {
  /**
   * Index in the array of all workouts, sent back with each change so that one shared callback can
   * serve all rows.
   */
  readonly at: number;
  readonly workout: ReviewWorkout;
  readonly exercises: readonly Exercise[];
  /**
   * Expected to be the same function from render to render, as are `exercises` and `onTechnique`;
   * a new one for any of them redraws all rows.
   */
  readonly onChange: (at: number, workout: ReviewWorkout) => void;
  readonly onTechnique: (subject: TechniqueSubject) => void;
}

/** A page may hold forty of them: a key redraws only its own. */
const WorkoutReview = memo(function WorkoutReview({
  at,
  workout,
  exercises,
  onChange,
  onTechnique,
}: WorkoutReviewProps) {
  // `rawDate` is only shown, as the heading and in the label, while `date` is the value that the
  // date field edits. Correcting the date therefore leaves the heading as it was read.
  const { date, rawDate, title, solo, duplicate } = workout;
  const today = useToday();
  // Builds on the workout of the current render, so one event should make one call: a second call
  // before the redraw would discard the first.
  const change = (changed: Partial<ReviewWorkout>) => onChange(at, { ...workout, ...changed });
  // An exercise travels up as a change of the whole list, copied with one entry replaced; with
  // index 1 of three, the first and third stay the same objects.
  const replace = (index: number, exercise: ReviewExercise) =>
    change({ exercises: workout.exercises.with(index, exercise) });
  // The tick for the day is derived from the workout and written through tickWorkout. A duplicate
  // day only brings up a warning; this component does not stop it from being ticked.
  return (
    <div className="notebook-workout stack stack--tight" data-testid="notebook-workout">
      <Checkbox
        label={`День ${rawDate || 'без даты'} понят верно`}
        testId="notebook-workout-include"
        checked={isWorkoutConfirmed(workout)}
        onChange={(ok) => change(tickWorkout(workout, ok))}
      >
        <b className="notebook-review__title">{`${rawDate || 'Без даты'}${title && ` · ${title}`}`}</b>
      </Checkbox>
      {duplicate && (
        <Callout tone="warning" testId="notebook-workout-duplicate">
          В этот день у клиента уже есть тренировка
        </Callout>
      )}
      <div className="notebook-workout__facts">
        <FormField label="Дата тренировки" hideLabel error={notebookDateProblem(date, today)}>
          <TextInput
            type="date"
            size="sm"
            data-testid="notebook-workout-date"
            value={date}
            onChange={({ target }) => change({ date: target.value })}
          />
        </FormField>
        <Checkbox checked={solo} onChange={(checked) => change({ solo: checked })}>
          Сам, без тренера
        </Checkbox>
      </div>
      {workout.exercises.map((exercise, index) => (
        <ExerciseReview
          key={index}
          exercise={exercise}
          exercises={exercises}
          onChange={(changed) => replace(index, changed)}
          onTechnique={onTechnique}
        />
      ))}
    </div>
  );
});
