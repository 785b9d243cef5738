/*
 * Turns the library's single dialog record into what is on screen: the creation form, the card,
 * the editing form, or one of two confirmations. The record carries an id, not the exercise, so
 * each render looks the exercise up afresh and an edit shows in the card at once. Confirmed
 * changes go through `useLibraryEdits`, after which the dialog closes or returns to the card.
 * Usage is counted from stored records and, where these would allow deletion, completed by a
 * question to the server.
 */
import { useMemo } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import { ExerciseForm } from '@/exercises/form/ExerciseForm';
import type { ExerciseExtra } from '@/exercises/form/ExerciseFormExtras';
import { type ExerciseUsage, exerciseDeletionMode, exerciseUsageInState } from '@/model/exercises/exerciseDeletion';
import { exerciseDeletionText } from '@/model/exercises/exerciseDeletionText';
import { visibleExercises, visibleMuscleGroups } from '@/model/exercises/exerciseSearch';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import type { RecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ExerciseCard } from './ExerciseCard';
import { useLibraryEdits } from './useLibraryEdits';

/** The one dialog that is open over the library. */
export type LibraryDialog =
  | { readonly kind: 'create'; readonly id?: undefined }
  | { readonly kind: 'card' | 'remove' | 'reset'; readonly id: string }
  | { readonly kind: 'edit'; readonly id: string; readonly extras: readonly ExerciseExtra[] };

interface ExerciseDialogsProps {
  readonly exercises: readonly Exercise[];
  readonly dialog: RecordSheet<LibraryDialog>;
}

/**
 * Handles creation itself and leaves the dialogs about an existing exercise to
 * `DialogsOfExercise`. That part is keyed by the exercise's id, so moving to another exercise
 * starts it with fresh state.
 */
export function ExerciseDialogs({ exercises, dialog }: ExerciseDialogsProps) {
  const edits = useLibraryEdits();
  // Undefined while creating, and also when the exercise has just been deleted. In the second case
  // `open` is forced to false below, even if the dialog record still names the id.
  const found = byId(exercises).get(dialog.record?.id ?? '');
  const exercise = useKeptWhileClosing(found !== undefined, found);
  const showCard = ({ id }: Exercise) => dialog.show({ kind: 'card', id });
  const creating = dialog.open && dialog.record?.kind === 'create';
  // The key belongs to one opening, and a new key makes React mount a new form, so values typed in
  // an earlier opening don't come back.
  const formKey = useKeptWhileClosing(creating, dialog.key);
  return (
    <>
      <Modal open={creating} title="Новое упражнение" closeOnBackdrop={false} onClose={dialog.close}>
        <ExerciseForm
          key={formKey}
          muscleGroups={visibleMuscleGroups(exercises)}
          library={visibleExercises(exercises)}
          onUseExisting={showCard}
          onSubmit={(created) => {
            // The new exercise has to enter the store, because `showCard` passes only its id and
            // the card can appear only once `exercises` holds that id.
            edits.create(created);
            showCard(created);
          }}
        />
      </Modal>
      {exercise && (
        <DialogsOfExercise
          key={exercise.id}
          exercise={exercise}
          exercises={exercises}
          dialog={{ ...dialog, open: dialog.open && found !== undefined }}
        />
      )}
    </>
  );
}

/**
 * Kept outside the component so that the same array is handed over on each render. A slice that
 * `exerciseUsageInState` reads has to be named here.
 */
const USAGE_SLICES = ['programs', 'exerciseExecutions', 'workoutSets', 'coachWorkouts', 'clientOwnWorkouts'] as const;

/**
 * Shows at most one of its four dialogs, chosen by the record's kind. They stay mounted with
 * `open` false, and moving between them means calling `show` with another kind for the same id.
 */
function DialogsOfExercise({ exercise, exercises, dialog }: ExerciseDialogsProps & { readonly exercise: Exercise }) {
  const { id, name, source } = exercise;
  const { record, show, close } = dialog;
  const edits = useLibraryEdits();
  const usage = useExerciseUsage(exercise, dialog.key);
  // The title, message, warning, button label and the action on confirming all follow from this
  // one mode, so the coach confirms what is then carried out.
  const mode = exerciseDeletionMode(source === 'builtin', usage);
  const deletes = mode === 'delete';
  // A closed dialog may still have a record. Dropping its kind here makes all four comparisons
  // below false.
  const shown = dialog.open ? record?.kind : undefined;
  const formKey = useKeptWhileClosing(shown === 'edit', dialog.key);
  const showCard = () => show({ kind: 'card', id });

  return (
    <>
      <BottomSheet open={shown === 'card'} title={name || 'Упражнение'} onClose={close}>
        <ExerciseCard
          exercise={exercise}
          exercises={exercises}
          usage={usage}
          onEdit={() => show({ kind: 'edit', id, extras: [] })}
          onAddMedia={() => show({ kind: 'edit', id, extras: ['photo', 'video'] })}
          onRemove={() => show({ kind: 'remove', id })}
          onReset={() => show({ kind: 'reset', id })}
          onRestore={() => {
            // Restoring closes the sheet, while a confirmed reset returns to the card, where the
            // library's values can be seen.
            edits.restore(exercise);
            close();
          }}
        />
      </BottomSheet>
      <Modal open={shown === 'edit'} title="Изменить упражнение" closeOnBackdrop={false} onClose={close}>
        <div className="stack">
          {source === 'builtin' && (
            <p className="small muted" data-testid="exercise-builtin-hint">
              Встроенное: правку видите вы и клиенты. Вернуть как было — в карточке.
            </p>
          )}
          <ExerciseForm
            key={formKey}
            initial={exercise}
            initialExtras={record?.kind === 'edit' ? record.extras : undefined}
            muscleGroups={visibleMuscleGroups(exercises)}
            onSubmit={(edited) => {
              // Both versions are needed: the stored one supplies the hidden flag and the old
              // photo path to compare with the edited one.
              edits.edit(exercise, edited);
              close();
            }}
          />
        </div>
      </Modal>
      <ConfirmModal
        open={shown === 'remove'}
        variant="danger"
        title={deletes ? 'Удалить упражнение' : 'Скрыть упражнение'}
        message={deletes ? `«${name}» будет удалено из базы.` : `«${name}» будет скрыто.`}
        warning={exerciseDeletionText(mode, usage)}
        confirmLabel={deletes ? 'Удалить' : 'Скрыть'}
        onCancel={showCard}
        onConfirm={() => {
          // Deleting takes the record out of the store, while hiding keeps it with a flag, so it
          // can be restored from its card later.
          if (deletes) edits.remove(exercise);
          else edits.hide(exercise);
          close();
        }}
      />
      <ConfirmModal
        open={shown === 'reset'}
        variant="danger"
        title="Вернуть как было"
        message={`Ваши правки «${name}» пропадут — упражнение станет как в библиотеке.`}
        confirmLabel="Вернуть"
        onCancel={showCard}
        onConfirm={() => {
          edits.reset(exercise);
          showCard();
        }}
      />
    </>
  );
}

/** What clients do alone only the server knows. It is asked at each opening, where the exercise would be deleted. */
function useExerciseUsage({ id, source }: Exercise, opening: string): ExerciseUsage {
  const { clientsTrainWith } = useAppActions();
  const records = useAppSlices(USAGE_SLICES);
  const usage = useMemo(() => exerciseUsageInState(records, id), [records, id]);
  // Judged from the stored records alone, before the server is asked. If these already rule out
  // deletion, its answer isn't needed.
  const deletes = exerciseDeletionMode(source === 'builtin', usage) === 'delete';
  // Null means there is nothing to ask. The memo keeps the same function between renders until the
  // exercise, the local verdict or the action changes.
  const ask = useMemo(
    () => (deletes && clientsTrainWith ? () => clientsTrainWith(id) : null),
    [deletes, clientsTrainWith, id],
  );
  const { value = null } = useLoaded(ask, opening);
  // With a question pending, `byClients` is null, which tells an unanswered question from one
  // never asked, where the field isn't added at all.
  return ask ? { ...usage, byClients: value } : usage;
}
