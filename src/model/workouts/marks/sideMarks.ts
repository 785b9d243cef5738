import { defined, sameValue } from '@/core/fields';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { appended, withoutRecords } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { type MarkSide, sideOf } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';

/** The server keeps none of these, so a row that comes back without them has not changed. */
const WITHOUT_LOCAL_FIELDS = {
  approximateTiming: undefined,
  durationActual: undefined,
  exerciseName: undefined,
  completedManually: undefined,
};

/**
 * Takes over one side's rows of a session as the server has them; the other side's stay.
 * A live workout asks every three seconds: only this session's rows are read, and no news gives the same state.
 */
export function replaceSessionSideMarks<State extends WorkoutRows>(
  state: State,
  sessionId: string,
  fresh: WorkoutRows,
  side: MarkSide,
): State {
  const isOfSide = (row: ExerciseExecution | WorkoutSet) => row.sessionId === sessionId && sideOf(row) === side;

  const exerciseExecutions = replaceSide(
    state.exerciseExecutions,
    executionsOfSession(state.exerciseExecutions, sessionId),
    fresh.exerciseExecutions.filter(isOfSide),
    side,
  );
  const exerciseIds = new Set(executionsOfSession(exerciseExecutions, sessionId).map((row) => row.exerciseId));
  const workoutSets = replaceSide(
    state.workoutSets,
    setRowsOfSession(state.workoutSets, sessionId),
    fresh.workoutSets.filter((set) => isOfSide(set) && exerciseIds.has(set.exerciseId)),
    side,
  );

  const same = exerciseExecutions === state.exerciseExecutions && workoutSets === state.workoutSets;
  return same ? state : { ...state, exerciseExecutions, workoutSets };
}

/** Rows that stay keep their places, so the index of the slice has only the news to take in. */
function replaceSide<Row extends ExerciseExecution | WorkoutSet>(
  slice: readonly Row[],
  stored: readonly Row[],
  fresh: readonly Row[],
  side: MarkSide,
): readonly Row[] {
  const freshById = byId(fresh);
  const gone: Row[] = [];
  let rows = slice;
  for (const row of stored) {
    const next = freshById.get(row.id);
    if (!next) {
      if (sideOf(row) === side) gone.push(row);
      continue;
    }
    // The coach may take over a row of the client; never the other way round.
    const mayReplace = side === 'coach' || sideOf(row) === 'client';
    if (mayReplace && !sameRow(row, next)) rows = rows.with(rows.lastIndexOf(row), next);
  }
  const storedById = byId(stored);
  const added = [...freshById.values()].filter(({ id }) => !storedById.has(id));
  return appended(withoutRecords(rows, gone), added);
}

export function sameRow(a: object, b: object): boolean {
  return sameValue({ ...a, ...WITHOUT_LOCAL_FIELDS }, { ...b, ...WITHOUT_LOCAL_FIELDS });
}

/** The row from the server, with what only this device knows of it. */
export function withLocalFields<Row extends object>(fresh: Row, own: Row): Row {
  const local = Object.keys(WITHOUT_LOCAL_FIELDS).map((name) => [name, Reflect.get(own, name)]);
  return defined({ ...fresh, ...Object.fromEntries(local) }) as Row;
}
