import { useCallback, useMemo, useState } from 'react';
import type { WorkoutSet } from '@/model/records/workout';
import { NONE } from '@/model/slices/sliceIndex';
import { buildConsoleRows } from '@/model/workouts/console/consoleRows';
import {
  type ConsoleRequest,
  nextConsoleTarget,
  resolveConsoleRequest,
  rowOfExecution,
} from '@/model/workouts/console/consoleTarget';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { supersetIndexGroups } from '@/model/workouts/order/supersetGroups';
import { finalPlaces, setsOfSession } from '@/model/workouts/session/sessionSets';
import { useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { useSessionExercises } from '@/workouts/screen/useSessionExercises';

export type ConsoleState = ReturnType<typeof useConsoleTarget>;

/** The rows of a running workout, and the tile that the panel shows: the one asked for, else the one that is due. */
export function useConsoleTarget(sessionId: string, isHeld: boolean) {
  const { executions, order = NONE, removedByClient } = useSessionExercises(sessionId);
  const sets = useWorkoutSelector((state) => setsOfSession(state.workoutSets, sessionId));
  const rowsWith = useCallback(
    (all: readonly WorkoutSet[]) =>
      buildConsoleRows(executions, all, isHeld ? finalPlaces : undefined, removedByClient),
    [executions, isHeld, removedByClient],
  );
  const rows = useMemo(() => rowsWith(sets), [rowsWith, sets]);
  const groups = useMemo(
    () =>
      supersetIndexGroups(
        order,
        executions.map(({ id }) => executionOrderKey(id)),
      ),
    [order, executions],
  );

  // Wrapped, so that every request is another object, also one for the automatic target.
  const [asked, setAsked] = useState<{ readonly request: ConsoleRequest | null }>({ request: null });
  const ask = useCallback((request: ConsoleRequest | null) => setAsked({ request }), []);
  const { request } = asked;
  const due = nextConsoleTarget(rows, sets, groups);
  const target = (request && resolveConsoleRequest(rows, request)) ?? due;
  const row = target && rowOfExecution(rows, target.executionId);

  return {
    executions,
    sets,
    rows,
    /** As they will be with these sets. */
    rowsWith,
    groups,
    request,
    current: target && row ? { row, index: target.index } : null,
    ask,
    /** The typed numbers are saved: once the client has done the set with them, the panel goes on by itself. */
    releasePlace() {
      if (request?.place === undefined) return;
      const { executionId } = request;
      ask(due?.executionId === executionId ? null : { executionId });
    },
    /** For the end of something slow: asks only when the coach has asked for nothing else meanwhile. */
    askUnlessOvertaken: (request: ConsoleRequest) => setAsked((now) => (now === asked ? { request } : now)),
  };
}
