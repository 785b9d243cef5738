/** A session's plan as it stands on the client's screen: with his edits, in its order, with everyone's marks. */
import type { ExerciseExecution, OrderKey, WorkoutSet } from '@/model/records/workout';
import { type Groups, NONE } from '@/model/slices/sliceIndex';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { loadOf } from '@/model/workouts/console/consoleRows';
import { type SetTileState, setTileStates } from '@/model/workouts/marks/setTiles';
import { reconcileExerciseOrder } from '@/model/workouts/order/orderEdits';
import { executionOrderKey, flattenOrderKeys, splitSupersetKey } from '@/model/workouts/order/orderKeys';
import { orderedSessionExecutions } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { performedSetsByExercise, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { ClientBundle } from './clientBundle';
import { applyClientPlanEdits, plannedExerciseId } from './clientPlanEdits';
import { type ClientPlanExercise, planRowFromExecution } from './sessionPlan';

type Records = Pick<ClientBundle, 'exercises' | 'exerciseExecutions' | 'workoutSets' | 'sessionExerciseOrders'>;

export interface ShownRow extends ClientPlanExercise {
  readonly key: OrderKey;
  /** Its place among all rows, from 0. */
  readonly index: number;
  readonly tiles: readonly SetTileState[];
}

export interface ShownPlan {
  readonly rows: readonly ShownRow[];
  /** The same rows: a superset, or a row alone. */
  readonly groups: readonly (readonly ShownRow[])[];
  readonly removed: readonly ClientPlanExercise[];
  readonly order: readonly OrderKey[];
}

export function shownPlan(planned: readonly ClientPlanExercise[], sessionId: string, records: Records): ShownPlan {
  const executions = executionsOfSession(records.exerciseExecutions, sessionId);
  const nameOf = (execution: ExerciseExecution) => executionName(execution, records.exercises);
  const done = performedSetsByExercise(setsOfSession(records.workoutSets, sessionId));
  // An exercise in which the coach has recorded a set since is in the workout, whoever removed it.
  const inForce = executions.filter(({ exerciseId, skippedReason }) => !(skippedReason && done.has(exerciseId)));
  const { exercises, removed } = applyClientPlanEdits(planned, sessionId, inForce, nameOf);
  const beyond = exercisesBeyondPlan(exercises, inForce, done, nameOf);
  const stored = records.sessionExerciseOrders[sessionId] ?? NONE;
  const byKey = planRowsByOrderKey([...exercises, ...beyond], sessionId, executions, stored);
  const order = reconcileExerciseOrder(stored, [...byKey.keys()]);
  const keys = flattenOrderKeys(order);

  const groups = order.map((group) =>
    splitSupersetKey(group).flatMap((key) => {
      const row = byKey.get(key);
      if (!row) return [];
      const tiles = setTileStates(records.workoutSets, sessionId, row.exerciseId, row.sets);
      return { ...row, key, index: keys.indexOf(key), tiles };
    }),
  );
  return { rows: groups.flat(), groups, removed, order };
}

/** The coach may change the plan after the first sets: what was done outside it is shown as it was done. */
function exercisesBeyondPlan(
  planned: readonly ClientPlanExercise[],
  executions: readonly ExerciseExecution[],
  done: Groups<WorkoutSet, string>,
  nameOf: (execution: ExerciseExecution) => string,
): ClientPlanExercise[] {
  const shown = new Set(planned.map(({ exerciseId }) => exerciseId));
  return executions.flatMap((execution) => {
    const sets = done.get(execution.exerciseId);
    if (!sets || shown.has(execution.exerciseId)) return [];
    shown.add(execution.exerciseId);
    const row = planRowFromExecution({ ...execution, plan: { sets: sets.map(loadOf) } }, nameOf(execution));
    return { ...row, entryId: execution.id };
  });
}

/** A row is known by its execution. One that was put in its place before it had any keeps its entry's key. */
function planRowsByOrderKey(
  rows: readonly ClientPlanExercise[],
  sessionId: string,
  executions: readonly ExerciseExecution[],
  stored: readonly OrderKey[],
): Map<OrderKey, ClientPlanExercise> {
  const ofCoach = orderedSessionExecutions(
    executions.filter((row) => !isRecordedByClient(row)),
    sessionId,
  );
  const placed = new Set(flattenOrderKeys(stored));
  const byKey = new Map<OrderKey, ClientPlanExercise>();
  for (const row of rows) {
    const planned = row.addedByClient ? undefined : ofCoach.find((one) => one.exerciseId === plannedExerciseId(row));
    const execution = planned ?? row.clientRow;
    const key = execution && executionOrderKey(execution.id);
    const entryKey = `entry:${row.entryId}`;
    const usesEntry = !key || byKey.has(key) || (placed.has(entryKey) && !placed.has(key));
    byKey.set(usesEntry ? entryKey : key, row);
  }
  return byKey;
}
