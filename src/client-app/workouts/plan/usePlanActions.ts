import { useLayoutEffect, useRef, useState } from 'react';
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
import {
  applyClientMarkChange,
  editChange,
  invertMarkChange,
  isMarkChangeHeld,
  type MarkChange,
  markChange,
  unmarkChange,
} from '@/model/workouts/marks/markChanges';
import { markFailureText } from '@/model/workouts/marks/markTexts';
import type { SetTileState } from '@/model/workouts/marks/setTiles';
import { moveExerciseInOrder } from '@/model/workouts/order/orderEdits';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { saveMyExerciseOrder, writeClientMarkChange } from '@/persistence/client/myMarks';
import { rpcSetMyExerciseSetup } from '@/persistence/client/myTraining';

/** So long after a late answer a tap may still follow the message that it has taken away. */
const REACTION_MS = 2000;

const TAKEN_OVER = 'Тренер уже ведёт это упражнение — оно осталось как было.';
const ORDER_FAILED = 'Порядок не сохранился — проверьте связь и перенесите ещё раз.';

interface Failure {
  readonly text: string;
  readonly key?: string;
  readonly change?: MarkChange;
}

export type PlanActions = ReturnType<typeof usePlanActions>;

/** All that a client can do to a session's plan. A change is shown at once and taken back when its write fails. */
export function usePlanActions({ data, updateData }: BundleProps, sessionId: string, plan: ShownPlan) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const [failure, setFailure] = useState<Failure | null>(null);
  // What failed for want of an answer may be there all the same, and shows with the next refresh.
  const hasArrived = failure?.change !== undefined && isMarkChangeHeld(data, failure.change);
  const arrivedAt = useRef(0);
  useLayoutEffect(() => {
    arrivedAt.current = hasArrived ? Date.now() : 0;
  }, [hasArrived]);
  // A second tap can come before the row is redrawn as busy.
  const inFlight = useRef(new Set<string>());
  const [busyKeys, setBusyKeys] = useState<readonly string[]>([]);

  /** One change of an exercise at a time: the next one may rest on a row that this one is still writing. */
  async function apply(key: string, change: MarkChange | null) {
    // «Нажмите ещё раз» must not take off the mark that has just come, nor make the next one.
    const asksAgain = failure?.key === key && Date.now() - arrivedAt.current < REACTION_MS;
    if (!change || asksAgain || inFlight.current.has(key)) return;
    setBusyKeys([...inFlight.current.add(key)]);
    setFailure(null);
    updateData((now) => applyClientMarkChange(now, change));
    try {
      await track(() => writeClientMarkChange(change, data.coachUserId, auth.current));
    } catch (reason) {
      updateData((now) => applyClientMarkChange(now, invertMarkChange(change)));
      setFailure({ text: markFailureText(reason), key, change });
    }
    inFlight.current.delete(key);
    setBusyKeys([...inFlight.current]);
  }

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
    lastSetsOf: (exerciseId) => previousSetsForExercise(data, { sessionId, clientId: data.client.id, exerciseId }),
  };

  return {
    error: hasArrived ? null : (failure?.text ?? null),
    isWriting: busyKeys.length > 0,
    isBusy: (row: ClientPlanExercise) => busyKeys.includes(row.exerciseId),
    submit: (row: ShownRow, { setId, setIndex }: SetTileState, values: MarkedValues) =>
      apply(row.exerciseId, setId === null ? newMark(row, setIndex, values) : editChange(data, setId, values)),
    unmark: (row: ShownRow, { setId }: SetTileState) =>
      apply(row.exerciseId, setId === null ? null : unmarkChange(data, setId)),
    addSet: (row: ShownRow) => apply(row.exerciseId, addSetEdit(row, row.index, row.tiles.length, at)),
    replace: (row: ShownRow, exerciseId: string) =>
      apply(row.exerciseId, replaceExerciseEdit(row, row.index, exerciseId, at)),
    refuseChange: () => setFailure({ text: TAKEN_OVER }),
    remove: (row: ShownRow) => apply(row.exerciseId, removeExerciseEdit(row, row.index, at)),
    restore: (row: ClientPlanExercise) => apply(row.exerciseId, restoreExerciseEdit(row, at)),
    /** The removed ones keep their places in the coach's plan. */
    add: (exerciseId: string) =>
      apply(exerciseId, addExerciseEdit(exerciseId, plan.rows.length + plan.removed.length, at)),

    async move(key: OrderKey, index: number) {
      const previous = data.sessionExerciseOrders[sessionId];
      const order = moveExerciseInOrder(plan.order, key, index);
      setFailure(null);
      showOrder(order);
      try {
        await track(() => saveMyExerciseOrder(sessionId, order, auth.current));
      } catch {
        showOrder(previous);
        setFailure({ text: ORDER_FAILED });
      }
    },

    /** A failure goes back to the setup line, which has its own words for it. */
    async saveSetup(exerciseId: string, setup: string) {
      await track(() => rpcSetMyExerciseSetup(exerciseId, setup, auth.current));
      const saved = { clientId: data.client.id, exerciseId, setup, updatedAt: nowInstant() };
      updateData((now) => ({
        ...now,
        exerciseSetups: upsertWhere(now.exerciseSetups, (one) => one.exerciseId === exerciseId, saved),
      }));
    },
  };
}
