/*
 * Carries out the coach's changes to the library: each updates the store, lets go of a photo no
 * longer used, and shows a toast. Edits, hiding, restoring and resetting all pass through
 * `replace`, which compares the stored exercise with the next one.
 */
import { useAuthSessionRef } from '@/core/auth/authContext';
import { patched } from '@/core/fields';
import { noRecordReferences } from '@/model/document/fileReferences';
import { markBuiltinCustomized, resetBuiltinExercise } from '@/model/exercises/builtinOverlay';
import type { Exercise } from '@/model/records/exercise';
import { useExercisePhotoStorage } from '@/persistence/files/exercisePhotos';
import { useAppActions } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/** What the coach does to his library, each with its toast. */
export function useLibraryEdits() {
  const { addExercise, updateExercise, removeExercise, removeFilesWhenSaved } = useAppActions();
  const photos = useExercisePhotoStorage(useAuthSessionRef().current.userId);
  const { showToast } = useToast();

  /** The file stays until the server holds an exercise that no longer names it. */
  function releasePhoto({ photoPath }: Exercise) {
    // The cleanup is handed over with a check on references to the path, not run here, so the
    // photo isn't removed ahead of the save.
    if (photoPath) removeFilesWhenSaved(noRecordReferences([photoPath]), () => photos.remove([photoPath]));
  }

  function replace(stored: Exercise, next: Exercise, toast: string) {
    updateExercise(next);
    // Changing a.jpg to b.jpg releases a.jpg. Hiding copies the path unchanged, so the photo
    // stays.
    if (next.photoPath !== stored.photoPath) releasePhoto(stored);
    showToast(toast);
  }

  return {
    create(exercise: Exercise) {
      addExercise(exercise);
      showToast('Упражнение создано');
    },
    // The hidden flag comes from the stored exercise, so saving the form can't reveal a hidden
    // one.
    edit: (stored: Exercise, edited: Exercise) =>
      replace(stored, markBuiltinCustomized(patched(edited, { hidden: stored.hidden })), 'Упражнение обновлено'),
    hide: (stored: Exercise) => replace(stored, { ...stored, hidden: true }, 'Упражнение скрыто'),
    restore: (stored: Exercise) => replace(stored, patched(stored, { hidden: undefined }), 'Упражнение возвращено'),
    reset(stored: Exercise) {
      // Without an original to return to, nothing is changed and no toast appears.
      const original = resetBuiltinExercise(stored);
      if (original) replace(stored, original, 'Упражнение как в библиотеке');
    },
    remove(stored: Exercise) {
      // The record is removed before its photo is released, the same order as in `replace`.
      removeExercise(stored.id);
      releasePhoto(stored);
      showToast('Упражнение удалено');
    },
  };
}
