import { useState } from 'react';
import { ExerciseMenu, type MenuEntry } from '@/client-app/workouts/conduct/ExerciseMenu';
import { useExerciseSheets } from '@/client-app/workouts/conduct/useExerciseSheets';
import { useStableCallback } from '@/core/useStableCallback';
import { plannedExerciseId } from '@/model/client-app/clientPlanEdits';
import type { ShownRow } from '@/model/client-app/shownPlan';
import type { OrderKey } from '@/model/records/workout';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { type PlanProps, techniqueOf } from './planParts';

/** The menu of an exercise in the coach's plan, and all that it opens. */
export function usePlanDialogs({ data, plan, actions, onAsk }: PlanProps) {
  const [menuKey, setMenuKey] = useState<OrderKey | null>(null);
  const { ask, dialog } = useConfirm();
  const taken = [...plan.rows, ...plan.removed].flatMap((row) => [row.exerciseId, plannedExerciseId(row)]);
  const { pick, explain, sheets } = useExerciseSheets(data.exercises, taken);

  const rowOf = (key: OrderKey | null) => plan.rows.find((row) => row.key === key);
  const canChange = (row: ShownRow) =>
    data.clientEditExercisesEnabled && row.tiles.every(({ state }) => state === 'none');
  // The coach may mark a set of the row while the picker or the question is open.
  const change = useStableCallback((key: OrderKey, substituteId?: string) => {
    const row = rowOf(key);
    if (!row || !canChange(row)) actions.refuseChange();
    else void (substituteId ? actions.replace(row, substituteId) : actions.remove(row));
  });
  const add = useStableCallback(actions.add);

  function askToRemove({ key, name }: ShownRow) {
    ask({
      variant: 'danger',
      title: 'Убрать упражнение?',
      message: `«${name}» уйдёт из этой тренировки. Тренер увидит, что вы его убрали; вернуть можно внизу экрана.`,
      confirmLabel: 'Убрать',
      onConfirm: () => change(key),
    });
  }

  const entriesOf = (row: ShownRow): (MenuEntry | false | undefined)[] => [
    {
      icon: 'play',
      title: 'Как выполнять',
      testId: 'client-coach-conduct-technique',
      onClick: () => explain(techniqueOf(row)),
    },
    canChange(row) && {
      icon: 'swap',
      title: 'Заменить упражнение',
      testId: 'client-coach-conduct-replace',
      // What she has replaced may come back into its place.
      onClick: () =>
        pick('Заменить упражнение', ({ id }) => change(row.key, id), row.clientRow?.substitutedForExerciseId),
    },
    canChange(row) && {
      icon: 'trash',
      title: 'Убрать из тренировки',
      testId: 'client-coach-conduct-remove',
      danger: true,
      onClick: () => askToRemove(row),
    },
    onAsk && {
      icon: 'message',
      title: 'Спросить тренера',
      testId: 'client-coach-conduct-ask',
      onClick: () => onAsk(row),
    },
  ];

  const menuRow = rowOf(menuKey);
  return {
    openMenu: (row: ShownRow) => setMenuKey(row.key),
    openPicker: () => pick('Добавить упражнение', ({ id }) => add(id)),
    dialogs: (
      <>
        <ExerciseMenu
          menu={menuRow && { name: menuRow.name, entries: entriesOf(menuRow).flatMap((entry) => entry || []) }}
          onClose={() => setMenuKey(null)}
        />
        {sheets}
        {dialog}
      </>
    ),
  };
}
