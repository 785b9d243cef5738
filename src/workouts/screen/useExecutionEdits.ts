import { useMemo } from 'react';
import { defined, type Patch } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { changedByCoach, decidedToBeIn } from '@/model/workouts/console/coachExecutions';
import type { PlannedExercise } from '@/model/workouts/plan/planSources';
import { addedExercisePlan } from '@/model/workouts/prefill/planPrefill';
import { nextExerciseIndex, rowsOfExecution } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { executionsOfSession, findExecution } from '@/model/workouts/workoutIndex';
import { useGetWorkoutState, useWorkoutActions } from '@/state/CoachWorkoutScope';

/** What the plan screen and the console both do to a session's exercises. The answer keeps its identity. */
export function useExecutionEdits(sessionId: string, clientId: string) {
  const actions = useWorkoutActions();
  const getState = useGetWorkoutState();
  return useMemo(() => {
    const ofSession = () => executionsOfSession(getState().exerciseExecutions, sessionId);

    function change(executionId: string, patch: Patch<ExerciseExecution>) {
      const execution = findExecution(getState().exerciseExecutions, executionId);
      const before = ofSession();
      for (const row of rowsOf(execution)) {
        for (const changed of changedByCoach(before, row, patch)) actions.updateExerciseExecution(changed);
      }
    }

    function rowsOf(execution: ExerciseExecution | undefined) {
      return execution ? rowsOfExecution(ofSession(), execution) : [];
    }

    function newExecution(item: PlannedExercise, exerciseIndex = nextExerciseIndex(ofSession())): ExerciseExecution {
      return defined({
        ...item,
        id: createId('ee'),
        sessionId,
        exerciseIndex,
        activeInWorkout: decidedToBeIn(ofSession()),
        exerciseName: byId(getState().exercises).get(item.exerciseId)?.name ?? item.exerciseName,
      });
    }

    return {
      change,
      newExecution,
      append: (item: PlannedExercise) => actions.addExerciseExecutions(sessionId, [newExecution(item)]),
      /** What the client has added or replaced at home has numbers too, and must not come before the coach's plan. */
      appendPlan(items: readonly PlannedExercise[]) {
        const ofCoach = ofSession().filter((row) => !isRecordedByClient(row) && row.activeInWorkout !== false);
        const first = nextExerciseIndex(ofCoach);
        const executions = items.map((item, place) => newExecution(item, first + place));
        if (executions.length > 0) actions.addExerciseExecutions(sessionId, executions);
      },
      /** No save deletes a row of the client, so his is only taken out of the workout. */
      remove(execution: ExerciseExecution) {
        if (isRecordedByClient(execution)) change(execution.id, { activeInWorkout: false });
        else for (const { id } of rowsOf(execution)) actions.deleteExerciseExecution(id);
      },
      /** Plans an exercise that was chosen in the picker, and puts it into the library when it is new. */
      planPicked(exercise: Exercise) {
        const { id: exerciseId, name: exerciseName } = exercise;
        if (!byId(getState().exercises).has(exerciseId)) actions.addExercise(exercise);
        const plan = addedExercisePlan(getState(), { sessionId, clientId, exerciseId }, isCardioExercise(exercise));
        return { exerciseId, exerciseName, plan };
      },
    };
  }, [actions, getState, sessionId, clientId]);
}

export type ExecutionEdits = ReturnType<typeof useExecutionEdits>;
