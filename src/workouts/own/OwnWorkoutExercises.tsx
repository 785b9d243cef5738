/*
 * Shows the exercises of a workout as cards and turns the user's taps into changed workouts for
 * `onChange`. It keeps no copy of the workout: its state says which sheet is open and for which
 * row or set, and edits start from the `workout` prop, so the parent has to pass the changed one
 * back. Additions and set corrections pass through one function that marks them as done in a
 * report; removals and replacements go to the parent directly. The row menu leads on to the picker
 * or to a question.
 */
import { useState } from 'react';
import { createId } from '@/core/ids/createId';
import { ExerciseTechniqueSheet } from '@/exercises/media/ExerciseTechniqueSheet';
import { ExercisePicker } from '@/exercises/picker/ExercisePicker';
import type { ClientWorkout, ClientWorkoutExercise } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import { findById } from '@/model/slices/listEdits';
import {
  addClientWorkoutExercise,
  addClientWorkoutSet,
  CLIENT_WORKOUT_LIMITS,
  editClientWorkoutSets,
  removeClientWorkoutExercise,
  removeClientWorkoutSet,
  renameRowExercise,
  updateRowSets,
} from '@/model/workouts/client/composeClientWorkout';
import { type ClientSetPosition, lastDoneSetsInClientWorkouts } from '@/model/workouts/client/conductClientWorkout';
import { exerciseTraits } from '@/model/workouts/console/exerciseTraits';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { SetEditSheet } from '@/workouts/marking/SetEditSheet';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';

interface OwnWorkoutExercisesProps {
  readonly workout: ClientWorkout;
  /** The workout is over: whatever is added to it or corrected in it was done. */
  readonly isReport: boolean;
  readonly library: readonly Exercise[];
  readonly previousWorkouts: readonly ClientWorkout[];
  readonly onChange: (workout: ClientWorkout) => void;
}

/** The cards of the own-workout editor, with the sheets that change them. */
export function OwnWorkoutExercises({
  workout,
  isReport,
  library,
  previousWorkouts,
  onChange,
}: OwnWorkoutExercisesProps) {
  // Null keeps the picker closed, an empty object adds an exercise, and `replacedRowId` puts the
  // picked exercise in place of that row's one.
  const [picking, setPicking] = useState<{ replacedRowId?: string } | null>(null);
  // Holds a position and not the set itself, so the sheet reads the set from the current workout.
  const [selected, setSelected] = useState<ClientSetPosition | null>(null);
  const menu = useRecordSheet<ClientWorkoutExercise>();
  const [technique, setTechnique] = useState<Exercise | null>(null);
  const { ask, dialog } = useConfirm();
  // If the row or the set at that position is gone, one of these lookups comes back empty and the
  // sheet is not rendered.
  const selectedRow = selected && findById(workout.exercises, selected.rowId);
  const selectedSet = selected && selectedRow?.sets[selected.index];

  /** `index` is the set that was touched; without it, all sets of the row are. */
  function changeSets(changed: ClientWorkout, rowId: string, index?: number) {
    // While planning, the done marks pass through as they are, and the tiles show sets as upcoming
    // whatever their mark.
    if (!isReport) return onChange(changed);
    // A new exercise comes without an index, so its three sets, say, are all marked. Adding to a
    // row of three sets passes index 3, the place of the appended set. Saving the second set
    // passes 1 and marks that one alone, even when its values were also applied to the sets after
    // it.
    const isTouched = (position: number) => index === undefined || position === index;
    onChange(
      updateRowSets(changed, rowId, (sets) => sets.map((set, at) => (isTouched(at) ? { ...set, done: true } : set))),
    );
  }

  // Serves both uses of the picker; `replacedRowId` tells them apart.
  function pick(exercise: Exercise) {
    const replacedRowId = picking?.replacedRowId;
    setPicking(null);
    // Replacing asks first, because the recorded sets stay and are then counted for another
    // exercise, whose weights and repetitions may not fit.
    if (replacedRowId) {
      ask({
        variant: 'danger',
        title: 'Заменить упражнение в отчёте?',
        message: `Записанные подходы будут отнесены к «${exercise.name}». Проверьте их вес и повторы. Исходная программа и время тренировки сохранятся.`,
        confirmLabel: 'Заменить',
        // Goes past `changeSets`: renaming a row is no reason to mark its open sets as done.
        onConfirm: () => onChange(renameRowExercise(workout, replacedRowId, exercise)),
      });
      // Without this return the picked exercise would also be added as a new row.
      return;
    }
    // The id is made here because `changeSets` needs it afterwards to find the new row.
    const rowId = createId('cwe');
    // Sets come from the client's last time with this exercise. An empty result is passed on as
    // undefined, so that `addClientWorkoutExercise` is not handed a list of zero sets.
    const lastTime = lastDoneSetsInClientWorkouts(previousWorkouts, exercise.id, workout);
    changeSets(addClientWorkoutExercise(workout, exercise, rowId, lastTime.length > 0 ? lastTime : undefined), rowId);
  }

  // Takes the whole row, since the question names the exercise while the removal goes by the row's
  // id. Nothing changes until the user confirms.
  function askToRemove({ id, name }: ClientWorkoutExercise) {
    ask({
      variant: 'danger',
      title: 'Убрать упражнение?',
      message: `«${name}» и его подходы уйдут из этой тренировки.`,
      confirmLabel: 'Убрать',
      onConfirm: () => onChange(removeClientWorkoutExercise(workout, id)),
    });
  }

  // Wraps a menu action so that the menu closes first; the picker or the question that follows
  // then does not compete with an open menu.
  const fromMenu = (act: (row: ClientWorkoutExercise) => void) => () => {
    menu.close();
    if (menu.record) act(menu.record);
  };

  return (
    <>
      {workout.exercises.length === 0 && (
        <p className="muted" data-testid="own-editor-empty">
          Добавьте упражнения — подходы встанут как в прошлый раз или 3 × 10. Вес и повторы поправите нажатием на
          подход.
        </p>
      )}
      {workout.exercises.map((row) => (
        <WorkoutExerciseCard
          key={row.id}
          name={row.name}
          {...exerciseTraits(library, row.exerciseId)}
          tiles={row.sets.map(({ done, ...set }) => ({ ...set, status: isReport && done ? 'done' : 'next' }))}
          onTileClick={(index) => setSelected({ rowId: row.id, index })}
          onAddSet={
            row.sets.length < CLIENT_WORKOUT_LIMITS.setsPerExercise
              ? () => changeSets(addClientWorkoutSet(workout, row.id), row.id, row.sets.length)
              : undefined
          }
          onMenu={() => menu.show(row)}
        />
      ))}
      {workout.exercises.length < CLIENT_WORKOUT_LIMITS.exercises && (
        <Button variant="secondary" data-testid="own-editor-add-exercise" onClick={() => setPicking({})}>
          + Упражнение
        </Button>
      )}

      {picking && (
        <ExercisePicker
          exercises={library}
          disabledIds={new Set(workout.exercises.map(({ exerciseId }) => exerciseId))}
          allowCreate={false}
          onSelect={pick}
          onTechnique={setTechnique}
          onClose={() => setPicking(null)}
        />
      )}
      <ExerciseTechniqueSheet
        exercise={technique && { exerciseId: technique.id, name: technique.name }}
        exercises={library}
        onClose={() => setTechnique(null)}
      />
      {selected && selectedRow && selectedSet && (
        <SetEditSheet
          exerciseName={selectedRow.name}
          setIndex={selected.index}
          setCount={selectedRow.sets.length}
          initial={selectedSet}
          cardio={exerciseTraits(library, selectedRow.exerciseId).cardio}
          correction={isReport}
          timedSwitch
          onSave={(values, applyToFollowing) => {
            const { rowId, index } = selected;
            // `rowId` and `index` are given twice on purpose: first to say where the values go,
            // then to say which set counts as done in a report.
            changeSets(editClientWorkoutSets(workout, rowId, index, values, applyToFollowing), rowId, index);
            setSelected(null);
          }}
          onDelete={() => {
            // Goes past `changeSets`, because the index now belongs to another set: after removing
            // the first of three, the former second stands at 0 and would be marked as done.
            onChange(removeClientWorkoutSet(workout, selected.rowId, selected.index));
            // Needed for the same shift: a position left in place would keep the sheet open on the
            // set that moved up.
            setSelected(null);
          }}
          onClose={() => setSelected(null)}
        />
      )}
      <BottomSheet open={menu.open} title={menu.record?.name ?? ''} onClose={menu.close}>
        <div className="stack stack--tight">
          {isReport && (
            <Button
              variant="secondary"
              data-testid="own-editor-replace-exercise"
              onClick={fromMenu(({ id }) => setPicking({ replacedRowId: id }))}
            >
              Заменить упражнение
            </Button>
          )}
          <Button variant="danger" data-testid="own-editor-remove-exercise" onClick={fromMenu(askToRemove)}>
            Убрать из тренировки
          </Button>
        </div>
      </BottomSheet>
      {dialog}
    </>
  );
}
