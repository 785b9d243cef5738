/*
 * Provides the menu of an exercise in a running own workout, the sheets for picking and explaining
 * exercises, the list for reordering and the question before a removal. The caller gets `openMenu`
 * and `openPicker` and has to render `dialogs`. Changes of the exercise list go through `change`
 * as functions of the latest workout, so they do not depend on the version that was rendered.
 * Adding and selecting a set is left to the caller.
 */
import { useState } from 'react';
import { ExerciseMenu, type MenuEntry } from '@/client-app/workouts/conduct/ExerciseMenu';
import { useExerciseSheets } from '@/client-app/workouts/conduct/useExerciseSheets';
import { createId } from '@/core/ids/createId';
import { plannedSetsText } from '@/model/client-app/planTexts';
import type { ClientWorkout, ClientWorkoutExercise } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import { findById } from '@/model/slices/listEdits';
import { clientWorkoutRowAsPlanExercise } from '@/model/workouts/client/clientWorkoutTexts';
import {
  addClientWorkoutExercise,
  CLIENT_WORKOUT_LIMITS,
  moveClientWorkoutExercise,
  removeClientWorkoutExercise,
  replaceRowExercise,
} from '@/model/workouts/client/composeClientWorkout';
import { type ClientSetPosition, rowProgress } from '@/model/workouts/client/conductClientWorkout';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Icon } from '@/ui/icons/Icon';
import type { DraftKeeper } from './draftKeeper';

/**
 * Shown as the note of the menu once a set is done, to explain why two of its entries are
 * disabled.
 */
const KEPT_FOR_ITS_RESULT =
  'Есть выполненные подходы — упражнение нельзя заменить или убрать, чтобы сохранить результат.';

/** The menu of an exercise in a running own workout, and all that it opens. */
export function useOwnWorkoutDialogs(
  { exercises: rows }: ClientWorkout,
  library: readonly Exercise[],
  change: DraftKeeper['change'],
  select: (position: ClientSetPosition) => void,
  addSet: (row: ClientWorkoutExercise) => void,
) {
  // Only the id is kept; the row is looked up again on each render, so the open menu follows new
  // marks, and it has nothing to show once the row is gone.
  const [menuRowId, setMenuRowId] = useState('');
  const [ordering, setOrdering] = useState(false);
  const { ask, dialog } = useConfirm();
  const { pick, explain, sheets } = useExerciseSheets(
    library,
    rows.map(({ exerciseId }) => exerciseId),
  );

  function entriesOf(row: ClientWorkoutExercise): MenuEntry[] {
    const { id: rowId, exerciseId, name, sets } = row;
    // The row's own sets are put in as the planned ones, so the explanation describes the sets of
    // this workout.
    const plannedText = plannedSetsText({ ...clientWorkoutRowAsPlanExercise(row), plannedSets: sets });
    // -1 when all sets are done. `Math.max` then selects the first set; with two done and the
    // third open it selects index 2.
    const firstOpen = sets.findIndex(({ done }) => !done);
    return [
      {
        icon: 'play',
        title: 'Как выполнять',
        testId: 'own-conduct-technique',
        onClick: () => explain({ exerciseId, name, plannedText }),
      },
      {
        icon: 'edit',
        title: 'Изменить вес и повторы',
        testId: 'own-conduct-edit-set',
        onClick: () => select({ rowId, index: Math.max(0, firstOpen) }),
      },
      {
        icon: 'plus',
        title: 'Добавить подход',
        testId: 'own-conduct-add-set',
        disabled: sets.length >= CLIENT_WORKOUT_LIMITS.setsPerExercise,
        onClick: () => addSet(row),
      },
      {
        icon: 'swap',
        title: 'Заменить упражнение',
        testId: 'own-conduct-replace',
        disabled: isBegun(row),
        // The picked exercise is put into the same row, found by `rowId`, in whatever the workout
        // has become while the picker was open.
        onClick: () =>
          pick('Заменить упражнение', (picked) => change((workout) => replaceRowExercise(workout, rowId, picked))),
      },
      { icon: 'arrowDown', title: 'Изменить порядок', testId: 'own-conduct-order', onClick: () => setOrdering(true) },
      {
        icon: 'trash',
        title: 'Убрать из тренировки',
        testId: 'own-conduct-remove',
        danger: true,
        disabled: isBegun(row) || rows.length === 1,
        // The entry is disabled for a begun exercise and for the last remaining one, so from this
        // menu the workout cannot be left without exercises.
        onClick: () =>
          ask({
            variant: 'danger',
            title: 'Убрать упражнение?',
            message: `«${name}» уйдёт только из этой тренировки. Программа тренера сохранится.`,
            confirmLabel: 'Убрать',
            onConfirm: () =>
              change((workout) => {
                // Another phone of hers may have marked a set since the question was asked.
                const newest = findById(workout.exercises, rowId);
                // The disabled entry reflects the last render only, so the rule is checked once
                // more on the latest version. Returning the workout unchanged leaves the exercise
                // with its result in place.
                return newest && isBegun(newest) ? workout : removeClientWorkoutExercise(workout, rowId);
              }),
          }),
      },
    ];
  }

  // `to` is the index where the row would go. The first row's upward button gets -1 and, with
  // three rows, the last one's downward button gets 3; no row stands there, so the button is
  // disabled.
  const moveButton = ({ id, name }: ClientWorkoutExercise, to: number, up: boolean) => (
    <IconButton
      aria-label={`${up ? 'Выше' : 'Ниже'}: ${name}`}
      disabled={rows[to] === undefined}
      onClick={() => change((workout) => moveClientWorkoutExercise(workout, id, to))}
    >
      <Icon name={up ? 'arrowUp' : 'arrowDown'} size={20} />
    </IconButton>
  );

  const menuRow = findById(rows, menuRowId);
  return {
    openMenu: (rowId: string) => setMenuRowId(rowId),
    // A new row gets its own id, separate from the id of the exercise, because menus, marks and
    // moves address rows by it.
    openPicker: () =>
      pick('Добавить упражнение', (picked) =>
        change((workout) => addClientWorkoutExercise(workout, picked, createId('cwe'))),
      ),
    dialogs: (
      <>
        <ExerciseMenu
          menu={
            menuRow && {
              name: menuRow.name,
              entries: entriesOf(menuRow),
              note: isBegun(menuRow) && KEPT_FOR_ITS_RESULT,
            }
          }
          onClose={() => setMenuRowId('')}
        />
        <BottomSheet open={ordering} title="Порядок упражнений" onClose={() => setOrdering(false)}>
          {rows.map((row, index) => (
            <ListRow
              key={row.id}
              trailing={
                <>
                  {moveButton(row, index - 1, true)}
                  {moveButton(row, index + 1, false)}
                </>
              }
            >
              <RowText title={row.name} />
            </ListRow>
          ))}
        </BottomSheet>
        {sheets}
        {dialog}
      </>
    ),
  };
}

/**
 * One done set is enough: 1 of 3 already locks replacing and removing.
 */
function isBegun(row: ClientWorkoutExercise): boolean {
  return rowProgress(row).done > 0;
}
