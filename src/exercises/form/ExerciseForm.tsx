/*
 * Creates or edits an exercise through a draft held in local state. The step components and the
 * optional parts receive that draft with one change function, and submitting turns it into an
 * Exercise together with the fixed identity and the photo's path. A new exercise is also compared
 * with the library while its name is typed, so that an existing one can be used instead. The photo
 * has its own state, which can delay the submit.
 */
import { useState } from 'react';
import { sameValue } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import { isBlank } from '@/core/text/isBlank';
import { ExercisePicture } from '@/exercises/media/ExercisePicture';
import { equipmentDisplayName } from '@/model/exercises/equipment';
import {
  EXERCISE_FORM_DEFAULTS,
  type ExerciseDraft,
  exerciseFormValues,
  exerciseOfDraft,
  startExerciseDraft,
} from '@/model/exercises/exerciseDraft';
import { exerciseNameMatches } from '@/model/exercises/exerciseSearch';
import type { Exercise } from '@/model/records/exercise';
import { NONE } from '@/model/slices/sliceIndex';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { type ExerciseExtra, ExerciseFormExtras } from './ExerciseFormExtras';
import { EquipmentStep, GroupStep, TypeStep } from './ExerciseFormSteps';
import { useFormPhoto } from './useFormPhoto';
import './ExerciseForm.css';

interface ExerciseFormProps {
  /** The exercise to edit; without it a new one is made. */
  readonly initial?: Exercise | undefined;
  /**
   * Used only without initial; an edited exercise brings its own name.
   */
  readonly initialName?: string | undefined;
  readonly initialExtras?: readonly ExerciseExtra[] | undefined;
  readonly muscleGroups: readonly string[];
  /** Searched for what a new exercise would repeat. */
  readonly library?: readonly Exercise[] | undefined;
  /**
   * Without it the similar exercises are still listed, but with no button.
   */
  readonly onUseExisting?: ((exercise: Exercise) => void) | undefined;
  readonly useExistingLabel?: string | undefined;
  readonly onSubmit: (exercise: Exercise) => void;
}

/**
 * Counted after trimming: " жи " has 2 characters and shows no duplicates, "жим" has 3 and does.
 */
const SHORTEST_SEARCHED_NAME = 3;
const DUPLICATES_SHOWN = 2;

export function ExerciseForm(props: ExerciseFormProps) {
  const { initial, initialName = '', muscleGroups, onSubmit } = props;
  // Made once per mount, because a new id on each render would part the photo, which is tied to
  // identity.id, from the record that is submitted.
  const [identity] = useState(() => initial ?? { id: createId('e'), source: 'custom' as const, isBodyweight: false });
  // Kept unchanged as the baseline that the draft is compared with to tell whether the form was
  // changed.
  const [start] = useState(() =>
    startExerciseDraft(
      initial ? exerciseFormValues(initial) : { ...EXERCISE_FORM_DEFAULTS, name: initialName },
      muscleGroups,
    ),
  );
  const [draft, setDraft] = useState(start);
  const [extras, setExtras] = useState(props.initialExtras ?? NONE);
  const [waitsForPhoto, setWaitsForPhoto] = useState(false);
  // The extra is removed before it is added, so it never appears twice and the one just opened
  // stands last, which ExerciseFormExtras relies on for scrolling. With photo and video open,
  // showing photo gives video, photo; hiding it gives video.
  const showExtra = (extra: ExerciseExtra, shown: boolean) =>
    setExtras((open) => [...open.filter((other) => other !== extra), ...(shown ? [extra] : [])]);
  // The callback opens the photo section, so the hook can bring it into view itself.
  const photo = useFormPhoto(identity.id, initial?.photoPath, () => showExtra('photo', true));

  // Merges into the latest draft and not the rendered one, so two changes made before the next
  // render are both kept.
  const step = { draft, onChange: (change: Partial<ExerciseDraft>) => setDraft((now) => ({ ...now, ...change })) };
  // The checks use the trimmed name, so adding a space at the end of an existing name does not
  // bring up the rename hint.
  const name = draft.name.trim();
  const named = !isBlank(name);

  function submit() {
    // The callback builds the record from the draft as it was when submit was pressed, with the
    // path the photo hook supplies. A falsy result means there is nothing to wait for.
    const waiting = photo.submit((path) => onSubmit(exerciseOfDraft(draft, identity, path)));
    if (!waiting) return;
    setWaitsForPhoto(true);
    // The promise is returned for Form to follow, and finally unlocks the fields after a failed
    // upload as well as a successful one.
    return waiting.finally(() => setWaitsForPhoto(false));
  }

  // An upload in progress, another photo path or a draft that differs from start counts as a
  // change; opening or closing an optional section does not. The submit label looks pending until
  // both the name and the section are filled in.
  return (
    <Form
      className="ex-form"
      submitLabel={
        <span className={classNames('row', (!named || isBlank(draft.muscleGroup)) && 'ex-form-submit--wait')}>
          <Icon name="check" size={20} />
          {initial ? 'Сохранить' : 'Создать'}
        </span>
      }
      busyLabel="Загружаем фото…"
      submitTestId="ex-submit"
      changed={photo.uploading || photo.path !== initial?.photoPath || !sameValue(draft, start)}
      onSubmit={submit}
    >
      {/* What would be typed while the submit waits would not be in the record. */}
      <fieldset className="stack stack--loose" disabled={waitsForPhoto}>
        <div className="stack stack--tight">
          <FormField label="Название упражнения" hideLabel problem={!named && 'Укажите название упражнения'}>
            <div className={classNames('ex-form-name', named ? 'is-done' : 'is-need')}>
              <TextInput
                size="lg"
                placeholder="Название"
                autoComplete="off"
                data-testid="ex-name"
                value={draft.name}
                onChange={({ target }) => step.onChange({ name: target.value })}
              />
              {named && <Icon name="check" size={20} />}
            </div>
          </FormField>
          {initial && name !== initial.name && (
            <p className="small muted" data-testid="ex-rename-hint">
              Новое название будет везде: в программах, в будущих и в прошедших тренировках.
            </p>
          )}
          {!initial && name.length >= SHORTEST_SEARCHED_NAME && <Duplicates name={name} {...props} />}
        </div>
        <TypeStep {...step} />
        <GroupStep {...step} muscleGroups={muscleGroups} />
        <EquipmentStep {...step} />
        <ExerciseFormExtras {...step} photo={photo} open={extras} onShow={showExtra} />
      </fieldset>
    </Form>
  );
}

/**
 * Takes the form's own props, and renders nothing when no library is given or no name matches.
 */
function Duplicates(props: ExerciseFormProps & { readonly name: string }) {
  const { name, library = NONE, onUseExisting, useExistingLabel = 'Открыть' } = props;
  // The matches keep the library's order, so the two shown are the first found and not the
  // closest.
  const alike = library.filter((exercise) => exerciseNameMatches(exercise.name, name)).slice(0, DUPLICATES_SHOWN);
  if (alike.length === 0) return null;
  return (
    <div className="ex-form-duplicates" data-testid="ex-dup">
      <p className="ex-form-duplicates__title">
        <Icon name="warning" size={16} /> Уже есть
      </p>
      {alike.map((exercise) => (
        <ListRow
          key={exercise.id}
          leading={<ExercisePicture exercise={exercise} size={44} />}
          trailing={
            onUseExisting && (
              <Button variant="link" data-testid="ex-dup-use" onClick={() => onUseExisting(exercise)}>
                {`${useExistingLabel} ›`}
              </Button>
            )
          }
        >
          <RowText title={exercise.name} note={equipmentDisplayName(exercise.equipment)} />
        </ListRow>
      ))}
    </div>
  );
}
