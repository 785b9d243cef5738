/*
 * Edits one exercise entry of a program day: its sets, the rest between them and the trainer's
 * note. The sets are handled as a plan built from the entry; tapping a tile opens a sheet for that
 * set, and saving or deleting there puts a new plan into local state. Only submitting turns the
 * drafts into an entry, through editedProgramEntry, so cancelling leaves the program as it was.
 */
import { useState } from 'react';
import { ExercisePicture } from '@/exercises/media/ExercisePicture';
import { isDumbbellExercise } from '@/model/exercises/dumbbellExercises';
import { editedProgramEntry } from '@/model/programs/programEntry';
import type { Exercise } from '@/model/records/exercise';
import type { ProgramExercise } from '@/model/records/program';
import type { SetPlan } from '@/model/records/setPlan';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { appendPlanSet, removePlanSet, updatePlanSet } from '@/model/workouts/sets/planEdits';
import { defaultExercisePlan, planFromProgramEntry } from '@/model/workouts/sets/setPlans';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { NumberField } from '@/ui/forms/NumberField';
import { Textarea } from '@/ui/forms/Textarea';
import { SetEditSheet } from '@/workouts/marking/SetEditSheet';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';

interface ProgramEntryFormProps {
  /** Undefined when the library no longer has it. */
  readonly exercise: Exercise | undefined;
  /**
   * Rest and note are copied from it once, on mount. To edit another entry the parent has to give
   * the form a new key, as ProgramDays does.
   */
  readonly initial: ProgramExercise;
  readonly onSubmit: (entry: ProgramExercise) => void;
  readonly onCancel: () => void;
}

export function ProgramEntryForm({ exercise, initial, onSubmit, onCancel }: ProgramEntryFormProps) {
  // Stays null until a set is added, edited or deleted. That tells the form whether the plan was
  // changed, and on submit it lets editedProgramEntry tell an untouched plan from an edited one.
  const [changedPlan, setPlan] = useState<SetPlan | null>(null);
  // Kept as text so that the field can be empty while typing. The check below tests for empty text
  // separately, because Number('') is 0 and would pass as a valid rest; writing it as !(x >= 0)
  // also catches NaN.
  const [rest, setRest] = useState(String(initial.restSec));
  const [note, setNote] = useState(initial.note);
  // A position in plan.sets, where 0 is the first set, so it is compared with null and not tested
  // for truth.
  const [setIndex, chooseSet] = useState<number | null>(null);
  // The first edit builds on the entry's own plan, and later ones build on the changed plan.
  const plan = changedPlan ?? planFromProgramEntry(initial);
  // Also undefined if the position is past the end, so the sheet is drawn only for a set that
  // exists.
  const chosenSet = setIndex === null ? undefined : plan.sets[setIndex];
  // Gives the picture, the card and the sheet a name to show when the exercise is gone. The cardio
  // and dumbbell checks still get the original value, undefined included.
  const shown = exercise ?? { id: '', name: 'Упражнение', muscleGroup: '' };
  const cardio = isCardioExercise(exercise);
  const empty = plan.sets.length === 0;

  // Saving and deleting both end here, and the chosen position has to be cleared along with the
  // plan. After deleting index 1 of three sets, the former third set stands at 1, and the sheet
  // would stay open on it.
  function endSetEdit(next: SetPlan) {
    setPlan(next);
    chooseSet(null);
  }

  // The set sheet stands beside the form and not inside it. React passes events up its component
  // tree even through a portal, so a submit raised in a nested sheet would reach this form too.
  return (
    <>
      <Form
        submitLabel="Сохранить"
        changed={changedPlan !== null}
        onCancel={onCancel}
        onSubmit={() => onSubmit(editedProgramEntry(initial, { changedPlan, restSec: Number(rest), note }))}
      >
        <fieldset aria-label="Упражнение">
          <ListRow leading={<ExercisePicture exercise={shown} />} data-testid="program-exercise-choice">
            <RowText title={shown.name} note={shown.muscleGroup} />
          </ListRow>
          <FormProblem problem={!initial.exerciseId && 'Выберите упражнение'} />
        </fieldset>
        <fieldset className="form-field">
          <legend className="form-field__label">Подходы</legend>
          <WorkoutExerciseCard
            name={shown.name}
            tiles={plan.sets}
            paired={isDumbbellExercise(exercise)}
            // A cardio card has no add button, and one whose only set was deleted needs it.
            cardio={cardio && !empty}
            onTileClick={chooseSet}
            onAddSet={() => setPlan(cardio ? defaultExercisePlan(true) : appendPlanSet(plan))}
          />
          <p className="form-field__helper">
            {cardio
              ? 'Нажмите на подход, чтобы задать время, скорость, наклон, дистанцию и калории'
              : 'Нажмите на подход, чтобы задать вес и повторы'}
          </p>
          <FormProblem problem={empty && 'Добавьте хотя бы один подход'} />
        </fieldset>
        <NumberField
          kind="count"
          decimals={2}
          label="Отдых, сек"
          problem={(rest === '' || !(Number(rest) >= 0)) && 'Введите отдых в секундах'}
          value={rest}
          onChange={setRest}
        />
        <FormField label="Заметка тренера" helperText="Подходы и заметку увидят все клиенты с этой программой">
          <Textarea
            fullWidth
            size="sm"
            rows={2}
            placeholder="Например, следить за техникой"
            value={note}
            onChange={({ target }) => setNote(target.value)}
          />
        </FormField>
      </Form>
      {setIndex !== null && chosenSet && (
        <SetEditSheet
          key={setIndex}
          exerciseName={shown.name}
          setIndex={setIndex}
          setCount={plan.sets.length}
          initial={chosenSet}
          cardio={cardio}
          allowDrops
          timedSwitch
          onSave={(values, applyToFollowing) => endSetEdit(updatePlanSet(plan, setIndex, values, applyToFollowing))}
          onDelete={() => endSetEdit(removePlanSet(plan, setIndex))}
          onClose={() => chooseSet(null)}
        />
      )}
    </>
  );
}
