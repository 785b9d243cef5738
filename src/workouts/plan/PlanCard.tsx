/*
 * Shows one planned exercise as a card of set tiles and writes an edit at once, with no draft in
 * between. Adding, changing and deleting a set each build a whole new plan from the one on display
 * and hand it to one save function, which also closes the sheet. Earlier sets supply the hint, the
 * marks for a raised weight and the comparison inside the sheet. The component is memoized, so it
 * relies on the parent for props that stay the same between renders.
 */
import { memo, useState } from 'react';
import { isDumbbellExercise } from '@/model/exercises/dumbbellExercises';
import { musclesInLibrary } from '@/model/exercises/muscleLoad';
import type { SetPlan } from '@/model/records/setPlan';
import type { ExerciseExecution } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { previousSetAt } from '@/model/workouts/console/consoleRows';
import { REMOVED_BY_CLIENT } from '@/model/workouts/marks/markTexts';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { appendPlanSet, removePlanSet, updatePlanSet } from '@/model/workouts/sets/planEdits';
import { defaultExercisePlan } from '@/model/workouts/sets/setPlans';
import { formatSetText } from '@/model/workouts/sets/setTexts';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { useAppSelector } from '@/state/store/storeHooks';
import { SetEditSheet } from '@/workouts/marking/SetEditSheet';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';
import { MuscleLoadTags } from '@/workouts/muscles/MuscleLoadCard';
import { useExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import { useExerciseHistory } from '@/workouts/screen/useExerciseHistory';

interface PlanCardProps {
  readonly execution: ExerciseExecution;
  /**
   * Changes the label in the place of the count; the sets can still be edited.
   */
  readonly removedByClient: boolean;
  readonly clientId: string;
  readonly history: WorkoutRecords;
  readonly onMenu: (execution: ExerciseExecution) => void;
}

/** An exercise with its planned sets, and the sheet in which one of them is changed. */
export const PlanCard = memo(function PlanCard(props: PlanCardProps) {
  const { execution, removedByClient, clientId, history, onMenu } = props;
  const { id, sessionId, exerciseId } = execution;
  const library = useAppSelector((state) => state.exercises);
  const edits = useExecutionEdits(sessionId, clientId);
  const { previousSets, hint } = useExerciseHistory(history, { sessionId, clientId, exerciseId });
  // The position of the set open in the sheet; -1 means that none is.
  const [openIndex, setOpenIndex] = useState(-1);

  const exercise = byId(library).get(exerciseId);
  const name = executionName(execution, library);
  const cardio = isCardioExercise(exercise);
  // A cardio card has no button that adds a set, so it always shows one to fill in.
  const plan = cardio && !execution.plan?.sets.length ? defaultExercisePlan(true) : (execution.plan ?? { sets: [] });
  // At -1, or past the end of the list, this is undefined and the sheet is not rendered. The sheet
  // is keyed by the index, so opening another set starts it afresh with that set's values.
  const openSet = plan.sets[openIndex];
  // Looked up by position: the third planned set is compared with the third earlier one.
  const previous = previousSetAt(previousSets, openIndex);

  // Takes the complete plan, not a single set. The default set displayed on an empty cardio card
  // exists just on screen until an edit comes through here and stores it along with the change.
  function save(next: SetPlan) {
    edits.change(id, { plan: next });
    setOpenIndex(-1);
  }

  // A tile counts as raised when its weight is above that of the earlier set at the same position:
  // 50 against 45 is raised, 45 against 45 is not. With no earlier weight the comparison is with
  // infinity, so a first-time exercise is not marked as progress; a planned set without a weight
  // counts as 0.
  return (
    <>
      <WorkoutExerciseCard
        name={name}
        paired={isDumbbellExercise(exercise)}
        cardio={cardio}
        count={removedByClient ? REMOVED_BY_CLIENT : undefined}
        hint={hint}
        tiles={plan.sets.map((set, index) => ({
          ...set,
          raised: (set.weight ?? 0) > (previousSetAt(previousSets, index)?.weight ?? Number.POSITIVE_INFINITY),
        }))}
        aboveTiles={<MuscleLoadTags muscles={musclesInLibrary(library)(exerciseId)} />}
        onTileClick={setOpenIndex}
        onAddSet={() => save(appendPlanSet(plan))}
        onMenu={() => onMenu(execution)}
      />
      {openSet && (
        <SetEditSheet
          key={openIndex}
          exerciseName={name}
          setIndex={openIndex}
          setCount={plan.sets.length}
          initial={openSet}
          previousLabel={previous && formatSetText(previous)}
          allowDrops
          timedSwitch
          cardio={cardio}
          onSave={(values, following) => save(updatePlanSet(plan, openIndex, values, following))}
          onDelete={() => save(removePlanSet(plan, openIndex))}
          onClose={() => setOpenIndex(-1)}
        />
      )}
    </>
  );
});
