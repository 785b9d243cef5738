/*
 * Lays out the plan of a session: the muscle summary, the exercise cards, and the menu, picker and
 * removal dialog that the cards share. Three states hold what the picker, the menu and the dialog
 * are working on, and null keeps them closed. A card opens the menu, the menu leads to the picker
 * or the dialog, and these write through the edit functions; the changed exercises come back
 * through the props.
 */
import { useState } from 'react';
import type { Exercise } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution } from '@/model/records/workout';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { useAppSelector } from '@/state/store/storeHooks';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { Icon } from '@/ui/icons/Icon';
import { SessionExerciseList } from '@/workouts/list/SessionExerciseList';
import { AddExerciseButton } from '@/workouts/screen/AddExerciseButton';
import { RemoveExerciseDialog } from '@/workouts/screen/RemoveExerciseDialog';
import { type PickerRequest, SessionExercisePicker } from '@/workouts/screen/SessionExercisePicker';
import { useExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import { useHistoryRecords } from '@/workouts/screen/useSessionExercises';
import { PlanCard } from './PlanCard';
import { PlanMuscles } from './PlanMuscles';
import './PlanExercises.css';

interface PlanExercisesProps {
  readonly session: Session;
  readonly executions: readonly ExerciseExecution[];
  /**
   * Holds exercise ids, not execution ids; the cards are matched by `exerciseId`.
   */
  readonly removedByClient: ReadonlySet<string>;
}

/** The exercises of the plan, and the ways to add, replace and remove one. */
export function PlanExercises({ session, executions, removedByClient }: PlanExercisesProps) {
  const library = useAppSelector((state) => state.exercises);
  const history = useHistoryRecords(session.id);
  const edits = useExecutionEdits(session.id, session.clientId);
  // An empty request adds any exercise, one with `muscleGroup` comes from a tap in the muscle
  // summary and adds too, and one with `replace` swaps the given execution.
  const [picker, setPicker] = useState<PickerRequest | null>(null);
  const [menuOf, setMenuOf] = useState<ExerciseExecution | null>(null);
  // Separate from `menuOf`, because the menu closes at the moment when the dialog has to learn its
  // exercise.
  const [removing, setRemoving] = useState<ExerciseExecution | null>(null);

  // The picked exercise is first turned into planned data, the same way for both uses. A
  // replacement writes that data onto the existing execution's id, while an addition appends a new
  // one. The picker is not closed here; that is left to its `onClose`.
  function take(exercise: Exercise) {
    const planned = edits.planPicked(exercise);
    if (picker?.replace) edits.change(picker.replace.id, planned);
    else edits.append(planned);
  }

  // Runs the action on the menu's exercise and then closes the menu. React batches both updates in
  // a click handler, so the menu gives way to the picker or the dialog in one render.
  const fromMenu = (act: (execution: ExerciseExecution) => void) => () => {
    if (menuOf) act(menuOf);
    setMenuOf(null);
  };

  // The muscle summary needs at least one exercise; an empty plan shows a prompt in its place. The
  // cards get `setMenuOf` directly, since a state setter keeps its identity between renders, where
  // an inline function would defeat the memo of `PlanCard`.
  return (
    <>
      {executions.length > 0 ? (
        <PlanMuscles
          session={session}
          executions={executions}
          history={history}
          onPick={(muscleGroup) => setPicker({ muscleGroup })}
        />
      ) : (
        <p className="wt-plan-empty" data-testid="wt-empty">
          <Icon name="exercises" size={28} />
          Добавьте упражнения — подходы подставятся из прошлого раза.
        </p>
      )}
      <SessionExerciseList
        sessionId={session.id}
        executions={executions}
        renderCard={(execution) => (
          <PlanCard
            execution={execution}
            removedByClient={removedByClient.has(execution.exerciseId)}
            clientId={session.clientId}
            history={history}
            onMenu={setMenuOf}
          />
        )}
      />
      <AddExerciseButton usage="tap:workout.plan-add-exercise" onClick={() => setPicker({})} />

      <BottomSheet
        open={menuOf !== null}
        title={menuOf ? executionName(menuOf, library) : ''}
        onClose={() => setMenuOf(null)}
      >
        <ListRow
          leading={<Icon name="swap" size={20} />}
          data-testid="wt-menu-replace"
          onClick={fromMenu((replace) => setPicker({ replace }))}
        >
          <RowText title="Заменить упражнение" />
        </ListRow>
        <ListRow
          className="wt-plan-remove"
          leading={<Icon name="trash" size={20} />}
          data-testid="wt-menu-remove"
          onClick={fromMenu(setRemoving)}
        >
          <RowText title="Убрать упражнение" />
        </ListRow>
      </BottomSheet>
      <RemoveExerciseDialog execution={removing} onRemove={edits.remove} onClose={() => setRemoving(null)} />
      {picker && (
        <SessionExercisePicker
          request={picker}
          executions={executions}
          onSelect={take}
          onClose={() => setPicker(null)}
        />
      )}
    </>
  );
}
