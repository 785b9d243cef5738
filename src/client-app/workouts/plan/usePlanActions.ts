/*
 * Turns what a client does to his plan into changes of the bundle and writes to the server. Edits
 * of sets and exercises are built from the current bundle and the shown row, then go through
 * `send` under an exercise id, which is also what `isBusy` asks about. The order and the setup
 * text take their own way through `track`. The order is shown first and put back on failure, while
 * the setup enters the bundle only after its write has succeeded.
 */
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { clientExecutionId, clientWorkoutSetId } from '@/core/ids/derivedIds';
import {
  addExerciseEdit,
  addSetEdit,
  type EditedSession,
  removeExerciseEdit,
  replaceExerciseEdit,
  restoreExerciseEdit,
} from '@/model/client-app/clientPlanEdits';
import { type ClientPlanExercise, plannedSetAt } from '@/model/client-app/sessionPlan';
import type { ShownPlan, ShownRow } from '@/model/client-app/shownPlan';
import type { OrderKey } from '@/model/records/workout';
import { upsertWhere, withEntry, withoutKeys } from '@/model/slices/listEdits';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { buildClientExecution, buildClientMarkedSet, type MarkedValues } from '@/model/workouts/marks/clientRows';
import { editChange, type MarkChange, markChange, unmarkChange } from '@/model/workouts/marks/markChanges';
import type { SetTileState } from '@/model/workouts/marks/setTiles';
import { moveExerciseInOrder } from '@/model/workouts/order/orderEdits';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { saveMyExerciseOrder } from '@/persistence/client/myMarks';
import { rpcSetMyExerciseSetup } from '@/persistence/client/myTraining';
import { usePlanWrites } from './usePlanWrites';

const TAKEN_OVER = 'Тренер уже ведёт это упражнение — оно осталось как было.';
const ORDER_FAILED = 'Порядок не сохранился — проверьте связь и перенесите ещё раз.';

/**
 * Follows the hook's return, so an action added there reaches the components' props without a
 * second declaration.
 */
export type PlanActions = ReturnType<typeof usePlanActions>;

/** All that a client can do to a session's plan. A change is shown at once and taken back when its write fails. */
export function usePlanActions({ data, updateData }: BundleProps, sessionId: string, plan: ShownPlan) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  // `send` and `showFailure` stay inside and `isBusy` is wrapped below to take a row; the rest,
  // such as `error`, is passed on as it is.
  const { send, showFailure, isBusy, ...writes } = usePlanWrites({ data, updateData }, sessionId);

  // Both ids are derived from the session and the exercise, the set's also from its index, so
  // marking the same set again names the same rows instead of new ones.
  function newMark(row: ShownRow, setIndex: number, values: MarkedValues): MarkChange {
    const place = { sessionId, exerciseId: row.exerciseId };
    const tile = { ...place, setIndex, id: clientWorkoutSetId(sessionId, row.exerciseId, setIndex) };
    const execution = buildClientExecution({
      ...place,
      id: clientExecutionId(sessionId, row.exerciseId),
      exerciseIndex: row.index,
      programExerciseId: row.entryId,
    });
    return markChange(data, buildClientMarkedSet(tile, values, plannedSetAt(row, setIndex), nowInstant()), execution);
  }

  // Undefined means that the session has no order of its own, and its entry is then removed. The
  // change starts from the newest bundle, so other updates made in the meantime are kept.
  function showOrder(order: readonly OrderKey[] | undefined) {
    updateData(({ sessionExerciseOrders: orders, ...now }) => ({
      ...now,
      sessionExerciseOrders: order ? withEntry(orders, sessionId, order) : withoutKeys(orders, [sessionId]),
    }));
  }

  const at: EditedSession = {
    sessionId,
    executions: executionsOfSession(data.exerciseExecutions, sessionId),
    idsFor: (exerciseId) => [clientExecutionId(sessionId, exerciseId), createId('ee')],
    library: data.exercises,
    // A function, so that the history is searched when an edit asks for it and not on each render.
    lastSetsOf: (exerciseId) => previousSetsForExercise(data, { sessionId, clientId: data.client.id, exerciseId }),
  };

  return {
    ...writes,
    /** Its marks can't be corrected or taken off yet. */
    isBusy: (row: ClientPlanExercise) => isBusy(row.exerciseId),
    // Serves both a first tick and a correction: a tile without a set gets a new mark, one with a
    // set has its values edited.
    submit: (row: ShownRow, { setId, setIndex }: SetTileState, values: MarkedValues) =>
      send(row.exerciseId, setId === null ? newMark(row, setIndex, values) : editChange(data, setId, values)),
    // A tile without a set has nothing to take off, so `send` gets null in place of a change.
    unmark: (row: ShownRow, { setId }: SetTileState) =>
      send(row.exerciseId, setId === null ? null : unmarkChange(data, setId)),
    // A row with three tiles passes 3, which is the index of the fourth set as they count from 0.
    addSet: (row: ShownRow) => send(row.exerciseId, addSetEdit(row, row.index, row.tiles.length, at)),
    // Goes out under the id of the exercise being replaced, not of the new one.
    replace: (row: ShownRow, exerciseId: string) =>
      send(row.exerciseId, replaceExerciseEdit(row, row.index, exerciseId, at)),
    // Writes nothing; it only shows why the change was not made.
    refuseChange: () => showFailure(TAKEN_OVER),
    remove: (row: ShownRow) => send(row.exerciseId, removeExerciseEdit(row, row.index, at)),
    restore: (row: ClientPlanExercise) => send(row.exerciseId, restoreExerciseEdit(row, at)),
    /** The removed ones keep their places in the coach's plan. */
    add: (exerciseId: string) =>
      send(exerciseId, addExerciseEdit(exerciseId, plan.rows.length + plan.removed.length, at)),

    async move(key: OrderKey, index: number) {
      // Has to be read before the new order is shown, as it is what a failed write puts back. It
      // may be undefined.
      const previous = data.sessionExerciseOrders[sessionId];
      // Starts from the order on the screen, which exists even when none has been stored for the
      // session.
      const order = moveExerciseInOrder(plan.order, key, index);
      // Clears an earlier message, so that one seen after this move is about this move.
      showFailure(null);
      showOrder(order);
      try {
        await track(() => saveMyExerciseOrder(sessionId, order, auth.current));
      } catch {
        showOrder(previous);
        showFailure(ORDER_FAILED);
      }
    },

    /** A failure goes back to the setup line, which has its own words for it. */
    async saveSetup(exerciseId: string, setup: string) {
      // Nothing is caught here: when the write fails, the lines below don't run and the bundle
      // keeps the old text.
      await track(() => rpcSetMyExerciseSetup(exerciseId, setup, auth.current));
      const saved = { clientId: data.client.id, exerciseId, setup, updatedAt: nowInstant() };
      updateData((now) => ({
        ...now,
        exerciseSetups: upsertWhere(now.exerciseSetups, (one) => one.exerciseId === exerciseId, saved),
      }));
    },
  };
}
