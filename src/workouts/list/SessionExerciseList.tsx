/*
 * Shows a session's exercises in their saved order and turns each drag into a new order. The saved
 * order is reconciled with the executions at hand, then split into runs: a run of several
 * exercises becomes a superset block with a handle, a run of one becomes a plain row. Rows and
 * blocks have separate drag hooks, but both end in reorderSessionExercises. The list changes when
 * the new order comes back through the state.
 */
import type { ReactNode } from 'react';
import type { ExerciseExecution } from '@/model/records/workout';
import { NONE } from '@/model/slices/sliceIndex';
import { executionName } from '@/model/workouts/console/coachExecutions';
import {
  joinIntoSuperset,
  moveExerciseInOrder,
  moveInList,
  reconcileExerciseOrder,
} from '@/model/workouts/order/orderEdits';
import { executionOrderKey, joinSupersetKey } from '@/model/workouts/order/orderKeys';
import { supersetRuns } from '@/model/workouts/order/supersetGroups';
import { useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { classNames } from '@/ui/classNames';
import { useDragReorder } from '@/workouts/marking/useDragReorder';
import { DraggedRow, dropMarker } from './DraggedRow';
import { useBlockReorder } from './useBlockReorder';

interface SessionExerciseListProps {
  readonly sessionId: string;
  /** In the order shown. */
  readonly executions: readonly ExerciseExecution[];
  /** Called with every move of a drag: give a memoized card. */
  readonly renderCard: (execution: ExerciseExecution) => ReactNode;
  /**
   * Runs just before a superset's new order is stored, for a drop as well as an arrow key. A press
   * that is called off or ends in the old place does not reach it.
   */
  readonly onBeforeGroupMove?: (() => void) | undefined;
}

/** A session's exercises. One is held and dragged to move it, or dropped onto another to make a superset. */
export function SessionExerciseList({
  sessionId,
  executions,
  renderCard,
  onBeforeGroupMove,
}: SessionExerciseListProps) {
  const { reorderSessionExercises } = useWorkoutActions();
  // The fallback is a shared constant. A literal [] would be a new value on each run of the
  // selector.
  const saved = useWorkoutSelector((state) => state.sessionExerciseOrders[sessionId] ?? NONE);
  const library = useWorkoutSelector((state) => state.exercises);
  // A Map keeps insertion order, so the keys taken from it follow the executions as they were
  // passed in.
  const byKey = new Map(executions.map((execution) => [executionOrderKey(execution.id), execution]));
  const keys = [...byKey.keys()];
  const order = reconcileExerciseOrder(saved, keys);
  const runs = supersetRuns(order, keys);
  // One key for each run, so the indexes of a block drag count blocks and not exercises. With the
  // runs a, b+c and d there are three blocks, and d dragged to the front lands at index 0.
  const blockKeys = runs.map(joinSupersetKey);

  const rows = useDragReorder({
    keys,
    onMove: (key, index) => reorderSessionExercises(sessionId, moveExerciseInOrder(order, key, index)),
    onGroup: (key, target) => reorderSessionExercises(sessionId, joinIntoSuperset(order, key, target)),
  });
  const { list, drag, getHandleProps } = useBlockReorder(blockKeys, (key, index) => {
    onBeforeGroupMove?.();
    reorderSessionExercises(sessionId, moveInList(order, key, index));
  });

  const blockMarker = (key: string) => (drag ? dropMarker(key, blockKeys, drag.key, drag.index) : undefined);

  // It is handed straight to map, which also passes an index: a second parameter added here would
  // receive that.
  function renderRow(key: string) {
    const execution = byKey.get(key);
    return (
      <DraggedRow key={key} rowKey={key} keys={keys} drag={rows} marker={blockMarker(key)}>
        {execution && renderCard(execution)}
      </DraggedRow>
    );
  }

  function renderSuperset(members: readonly string[]) {
    const key = joinSupersetKey(members);
    const names = members.flatMap((member) => byKey.get(member) ?? []).map((one) => executionName(one, library));
    // The offset already includes the scrolling since the press: a finger 40 px lower in a list
    // scrolled by 100 px gives 140 px.
    const dragging = drag?.key === key;
    return (
      <div
        key={key}
        className={classNames('wt-superset', dragging && 'wt-superset--dragging', blockMarker(key))}
        style={dragging ? { translate: `0 ${drag.offset}px` } : undefined}
        data-testid="wt-superset"
      >
        <button
          type="button"
          className="wt-superset__handle"
          aria-label={`Переместить суперсет: ${names.join(', ')}. Стрелки вверх и вниз меняют порядок.`}
          data-testid="wt-superset-handle"
          onContextMenu={(event) => event.preventDefault()}
          {...getHandleProps(key)}
        >
          <b className="grow">Суперсет</b>
          Удержать и перенести
          <span aria-hidden="true">⠿</span>
        </button>
        {members.map(renderRow)}
      </div>
    );
  }

  // This return has to stay below the hooks, which must run in the same order on each render.
  if (runs.length === 0) return null;
  // The block drag measures the direct children of this element to find where a block lands. An
  // extra child or a wrapper here would shift the index.
  return (
    <div ref={list} className="wt-list">
      {runs.flatMap((run) => (run.length > 1 ? renderSuperset(run) : run.map(renderRow)))}
    </div>
  );
}
