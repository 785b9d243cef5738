/*
 * Turns the planned sets of a session into a load per muscle and shows it as a card that opens a
 * fuller screen. One memo computes the load, the set total and the hint about untrained groups
 * from the same entries, so the card and the screen can't disagree. A muscle group picked on the
 * screen goes up to the parent through onPick.
 */
import { useMemo, useState } from 'react';
import { sumOf } from '@/core/arithmetic';
import {
  computeMuscleLoad,
  musclesInLibrary,
  untrainedGroupsMessage,
  untrainedMuscleGroups,
} from '@/model/exercises/muscleLoad';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution } from '@/model/records/workout';
import { executionName } from '@/model/workouts/console/coachExecutions';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { useAppSelector } from '@/state/store/storeHooks';
import { MuscleLoadCard } from '@/workouts/muscles/MuscleLoadCard';
import { MuscleLoadScreen } from '@/workouts/muscles/MuscleLoadScreen';

interface PlanMusclesProps {
  readonly session: Session;
  readonly executions: readonly ExerciseExecution[];
  readonly history: WorkoutRecords;
  readonly onPick: (muscleGroup: string) => void;
}

/** Which muscles the plan loads: the card, and the screen behind it. */
export function PlanMuscles({ session, executions, history, onPick }: PlanMusclesProps) {
  const library = useAppSelector((state) => state.exercises);
  const [open, setOpen] = useState(false);
  const { load, hint, totalSets } = useMemo(() => {
    const musclesOf = musclesInLibrary(library);
    // An execution without a plan is still an entry, with zero sets: plans of 3 and 4 sets beside
    // one without a plan give a total of 7, while the exercise count is 3.
    const entries = executions.map(({ exerciseId, plan }) => ({ exerciseId, sets: plan?.sets.length ?? 0 }));
    const load = computeMuscleLoad(entries, musclesOf);
    const untrained = untrainedMuscleGroups(load, session, history.sessions, history.workoutSets, musclesOf);
    return { load, hint: untrainedGroupsMessage(untrained), totalSets: sumOf(entries, ({ sets }) => sets) };
  }, [library, executions, session, history]);
  // When no execution matches, a bare exercise id is passed, so the name has only the library to
  // come from.
  const nameOf = (exerciseId: string) =>
    executionName(executions.find((one) => one.exerciseId === exerciseId) ?? { exerciseId }, library);

  return (
    <>
      <MuscleLoadCard load={load} hint={hint} onMore={() => setOpen(true)} />
      {open && (
        <MuscleLoadScreen
          load={load}
          exerciseCount={executions.length}
          totalSets={totalSets}
          exerciseName={nameOf}
          onClose={() => setOpen(false)}
          onPick={(muscleGroup) => {
            // The open flag lives here and the parent can't lower it, so a pick has to close the
            // screen itself.
            setOpen(false);
            onPick(muscleGroup);
          }}
        />
      )}
    </>
  );
}
