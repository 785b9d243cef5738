/*
 * Draws one exercise read from a notebook page so that the coach can correct it: which known
 * exercise it is, its sets, and the weight and reps of each set and its drops. Nothing is kept
 * here. An edit in LoadFields goes up through SetReview to ExerciseReview, each level wrapping the
 * changed part in a copy of its own object, until the owner receives a whole new ReviewExercise
 * and passes it back down. Weight and reps stay as typed text, and parsing serves only to mark the
 * fields that cannot be accepted.
 */
import { compareNames } from '@/core/text/compareText';
import { ExerciseThumbnail } from '@/exercises/media/ExercisePicture';
import type { TechniqueSubject } from '@/exercises/media/ExerciseTechniqueSheet';
import { groupExercisesByMuscleGroup } from '@/model/exercises/exerciseSearch';
import { notebookCandidates } from '@/model/notebook/notebookMatching';
import {
  isExerciseConfirmed,
  NEW_EXERCISE_OPTION,
  newExerciseName,
  parseLoad,
  parseNotebookSet,
  type ReviewExercise,
  type ReviewLoad,
  type ReviewSet,
  tickExercise,
  withOneMoreSet,
} from '@/model/notebook/notebookReview';
import type { Exercise } from '@/model/records/exercise';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';
import { Button } from '@/ui/controls/Button';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import './ExerciseReview.css';

interface ExerciseReviewProps {
  readonly exercise: ReviewExercise;
  /**
   * Should keep its identity between renders while the content is the same, because the memoized
   * option list is looked up by this array.
   */
  readonly exercises: readonly Exercise[];
  /**
   * Takes the complete exercise, never a part of it, so each handler spreads the current one
   * first.
   */
  readonly onChange: (exercise: ReviewExercise) => void;
  readonly onTechnique: (subject: TechniqueSubject) => void;
}

/**
 * The tick is not stored by this component: it is derived from the exercise by isExerciseConfirmed
 * and written back by tickExercise. `optionGroups` is a const declared further down, which works
 * because it is called during rendering, after the module has finished loading.
 */
export function ExerciseReview({ exercise, exercises, onChange, onTechnique }: ExerciseReviewProps) {
  // `notation` has to be a string: when empty it vanishes from the line about the notebook,
  // whereas undefined would be printed as a word.
  const { name, notation, choice, sets, unparsed } = exercise;
  // The picture button exists only for a known exercise, as a new one has no id to open; if the
  // chosen id is not in the list, the name from the notebook is shown instead. Sets are keyed by
  // position, which stays put because an edit replaces an entry with `with` and leaves the array's
  // length alone. `with` returns a copy, so the previous array is not touched.
  return (
    <div className="notebook-exercise" data-testid="notebook-exercise">
      <div className="notebook-exercise__head">
        <Checkbox
          label={`Упражнение ${name} понято верно`}
          testId="notebook-exercise-ok"
          checked={isExerciseConfirmed(exercise)}
          onChange={(ok) => onChange(tickExercise(exercise, ok))}
        />
        {choice !== NEW_EXERCISE_OPTION && (
          <button
            type="button"
            aria-label="Открыть картинку упражнения"
            data-testid="notebook-exercise-picture"
            onClick={() => onTechnique({ exerciseId: choice, name: byId(exercises).get(choice)?.name ?? name })}
          >
            <ExerciseThumbnail exerciseId={choice} exercises={exercises} size={40} />
          </button>
        )}
        <Select
          fullWidth
          size="sm"
          aria-label={`Упражнение: ${name}`}
          data-testid="notebook-exercise-choice"
          value={choice}
          onChange={({ target }) => onChange({ ...exercise, choice: target.value })}
        >
          <option value={NEW_EXERCISE_OPTION}>Новое: {newExerciseName(exercise)}</option>
          {optionGroups(exercises)}
        </Select>
      </div>
      <p className="small muted" data-testid="notebook-exercise-notation">
        {`В тетради: ${name}${notation && ` — ${notation}`}`}
      </p>
      {sets.length === 0 && <p className="small muted">без подходов</p>}
      {sets.map((set, at) => (
        <SetReview
          key={at}
          set={set}
          number={at + 1}
          onChange={(changed) => onChange({ ...exercise, sets: sets.with(at, changed) })}
        />
      ))}
      {unparsed.length > 0 && (
        <p className="notebook-exercise__unparsed" data-testid="notebook-exercise-unparsed">
          Не понял: {unparsed.join(' ')} — останется заметкой
        </p>
      )}
      <Button variant="link" data-testid="notebook-set-add" onClick={() => onChange(withOneMoreSet(exercise))}>
        + подход
      </Button>
    </div>
  );
}

/** The very same elements for every select, so that a redraw passes over its two hundred options. */
const optionGroups = memoized((exercises: readonly Exercise[]) =>
  groupExercisesByMuscleGroup(notebookCandidates(exercises)).map(({ group, items }) => (
    <optgroup key={group} label={group}>
      {items
        .sort((a, b) => compareNames(a.name, b.name))
        .map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
    </optgroup>
  )),
);

interface SetReviewProps {
  readonly set: ReviewSet;
  /**
   * Counted from one, for the coach and the labels; the index in the array is one less.
   */
  readonly number: number;
  readonly onChange: (set: ReviewSet) => void;
}

function SetReview({ set, number, onChange }: SetReviewProps) {
  // Only a ticked set can be refused, so unreadable numbers stay unmarked until the coach claims
  // they are right.
  const refused = set.ok && !parseNotebookSet(set);
  // The main load lives on the set itself, so its change is spread over the set and keeps `ok` and
  // `drops`; a drop is replaced whole at its own index. When a set is refused the main fields are
  // marked, and a drop is marked only if its own numbers do not parse.
  return (
    <div className="notebook-set" data-testid="notebook-set">
      <Checkbox
        label={`Подход ${number} понят верно`}
        testId="notebook-set-ok"
        checked={set.ok}
        onChange={(ok) => onChange({ ...set, ok })}
      >
        {number}
      </Checkbox>
      <LoadFields load={set} number={number} invalid={refused} onChange={(load) => onChange({ ...set, ...load })} />
      {set.drops.map((drop, at) => (
        <LoadFields
          key={at}
          drop
          load={drop}
          number={number}
          invalid={refused && !parseLoad(drop)}
          onChange={(load) => onChange({ ...set, drops: set.drops.with(at, load) })}
        />
      ))}
    </div>
  );
}

interface LoadFieldsProps {
  readonly load: ReviewLoad;
  readonly number: number;
  /**
   * Switches to the look of a drop: an arrow in front, its own wording in the labels and no test
   * ids, so those ids find main loads alone.
   */
  readonly drop?: boolean;
  readonly invalid: boolean;
  /**
   * Always carries both weight and reps, the edited one new and the other as it was rendered.
   */
  readonly onChange: (load: ReviewLoad) => void;
}

function LoadFields({ load: { weight, reps }, number, drop = false, invalid, onChange }: LoadFieldsProps) {
  // Completes both labels: for set 2 the weight reads "Вес, подход 2", and in a drop "Вес сброса,
  // подход 2".
  const ofWhat = `${drop ? ' сброса' : ''}, подход ${number}`;
  // Undefined makes React leave the attribute out, while false would be written as
  // aria-invalid="false".
  const shared = { size: 'sm', autoComplete: 'off', 'aria-invalid': invalid || undefined } as const;
  // Focus selects the whole value, so typing replaces a misread number without deleting it first.
  return (
    <>
      {drop && <span className="notebook-set__arrow">→</span>}
      <TextInput
        {...shared}
        inputMode="decimal"
        placeholder="—"
        aria-label={`Вес${ofWhat}`}
        data-testid={drop ? undefined : 'notebook-set-weight'}
        value={weight}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => onChange({ weight: target.value, reps })}
      />
      <span>{drop ? '×' : 'кг ×'}</span>
      <TextInput
        {...shared}
        inputMode="numeric"
        aria-label={`Повторы${ofWhat}`}
        data-testid={drop ? undefined : 'notebook-set-reps'}
        value={reps}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => onChange({ weight, reps: target.value })}
      />
    </>
  );
}
