import { patched } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { ExerciseExecution, OrderKey } from '@/model/records/workout';
import { appended, findById, replaceRecord, withEntry } from '@/model/slices/listEdits';
import { removeFromSuperset, renameInOrder } from '@/model/workouts/order/orderEdits';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { dedupeExecutions, isExecutionReplaced } from './executions';
import { isRecordedByClient } from './recordedBy';
import { setsOfSession } from './sessionSets';

type Workouts = Pick<AppState, 'exerciseExecutions' | 'workoutSets' | 'sessionExerciseOrders'>;

/**
 * Adds an exercise to a live workout, puts it in the place of another, or brings back one that was replaced.
 * A pick that changes nothing gives the same state, and what the client recorded is never touched.
 */
export function pickWorkoutExercise<State extends Workouts>(
  state: State,
  picked: ExerciseExecution,
  replaceExecutionId?: string | null,
): State {
  const { sessionId } = picked;
  const executions = executionsOfSession(state.exerciseExecutions, sessionId);
  const distinct = dedupeExecutions(executions);
  const earlier = distinct.find(({ exerciseId }) => exerciseId === picked.exerciseId);
  const old = replaceExecutionId ? findById(executions, replaceExecutionId) : undefined;
  const isIn = (execution: ExerciseExecution) => !isExecutionReplaced(executions, execution);

  if ([picked, earlier, old].some((execution) => execution && isRecordedByClient(execution))) return state;
  if (replaceExecutionId && !(old && isIn(old))) return state;
  if (earlier && (isIn(earlier) || substitutesOf(earlier, executions).some(isRecordedByClient))) return state;

  const exerciseIndex =
    old?.exerciseIndex ?? Math.max(-1, ...executions.map((execution) => execution.exerciseIndex)) + 1;
  let result: ExerciseExecution;
  if (earlier) {
    result = { ...earlier, activeInWorkout: true, completedManually: false, exerciseIndex };
  } else if (old && hasLeftNoTrace(old, executions, state)) {
    const { exerciseId, exerciseName, plan } = picked;
    result = patched(old, { exerciseId, exerciseName, plan, activeInWorkout: true, completedManually: undefined });
  } else {
    const origin = old ? { substitutedForExerciseId: old.exerciseId } : { addedDuringWorkout: true as const };
    result = { ...picked, ...origin, activeInWorkout: true, exerciseIndex };
  }

  // From here on every execution of the coach says itself whether it is in the workout. One that only the client has
  // replaced stays in: his substitute is laid over it, and would vanish with it.
  const ofCoach = executions.filter((execution) => !isRecordedByClient(execution));
  let exerciseExecutions = state.exerciseExecutions;
  for (const execution of ofCoach) {
    const isPlanned = distinct.includes(execution) && !isExecutionReplaced(ofCoach, execution);
    const activeInWorkout = execution !== old && isPlanned;
    const next = execution.id === result.id ? result : patched(execution, { activeInWorkout });
    if (next !== execution) exerciseExecutions = replaceRecord(exerciseExecutions, execution, next);
  }
  if (!findById(executions, result.id)) exerciseExecutions = appended(exerciseExecutions, [result]);

  const order = state.sessionExerciseOrders[sessionId];
  const sessionExerciseOrders =
    order && result.id !== old?.id
      ? withEntry(state.sessionExerciseOrders, sessionId, placeInOrder(order, result, old))
      : state.sessionExerciseOrders;
  return { ...state, exerciseExecutions, sessionExerciseOrders };
}

function substitutesOf({ exerciseId }: ExerciseExecution, executions: readonly ExerciseExecution[]) {
  return executions.filter((other) => other.substitutedForExerciseId === exerciseId);
}

/** Such an execution can simply become the other exercise: nothing needs to remember that it was there. */
function hasLeftNoTrace(
  execution: ExerciseExecution,
  executions: readonly ExerciseExecution[],
  state: Workouts,
): boolean {
  return (
    !execution.note &&
    substitutesOf(execution, executions).length === 0 &&
    !setsOfSession(state.workoutSets, execution.sessionId).some((set) => set.exerciseId === execution.exerciseId)
  );
}

function placeInOrder(
  order: readonly OrderKey[],
  picked: ExerciseExecution,
  old: ExerciseExecution | undefined,
): OrderKey[] {
  const key = executionOrderKey(picked.id);
  const rest = removeFromSuperset(order, key);
  return old ? renameInOrder(rest, executionOrderKey(old.id), key) : [...rest, key];
}
