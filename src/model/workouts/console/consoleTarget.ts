import type { WorkoutSet } from '@/model/records/workout';
import { latestSet } from '@/model/workouts/session/sessionSets';
import { type ConsoleExerciseRow, nextPosition } from './consoleRows';

/** The tile that the panel shows. */
interface ConsoleTarget {
  readonly executionId: string;
  readonly index: number;
}

/** What the coach asked for: a done set, a planned one, the place that he is typing into, or just the next set. */
export interface ConsoleRequest {
  readonly executionId: string;
  readonly setId?: string;
  readonly planIndex?: number;
  /** Whatever comes to stand there: the client may mark the very set that the coach is entering. */
  readonly place?: number;
  /** He types or speaks ahead: the set stays a plan until he saves it, also when those before it are done meanwhile. */
  readonly ahead?: boolean;
}

type Rows = readonly ConsoleExerciseRow[];

/** Supersets, each as the positions of its rows. */
type RowGroups = readonly (readonly number[])[];

/** The workout goes on where the last set was done; the members of a superset take turns, to its very last set. */
export function nextConsoleTarget(rows: Rows, sets: readonly WorkoutSet[], groups: RowGroups): ConsoleTarget | null {
  const latest = latestSet(sets);
  const open = rows.filter((row) => !row.finished);
  const isLatest = (row: ConsoleExerciseRow) => row.execution.exerciseId === latest?.exerciseId;
  const latestRow = rows.find(isLatest);
  const candidate =
    open.find(isLatest) ??
    (latestRow && membersWith(rows, latestRow, groups).find((member) => !member.finished)) ??
    open[0];
  if (!candidate) return null;
  const row = membersWith(rows, candidate, groups)
    .filter((member) => !member.finished)
    .reduce((behind, member) => (member.sets.length < behind.sets.length ? member : behind));
  return { executionId: row.execution.id, index: nextPosition(row) };
}

/** Null when what was asked for is gone, or all of its exercise is done. */
export function resolveConsoleRequest(rows: Rows, request: ConsoleRequest): ConsoleTarget | null {
  const { executionId, setId, planIndex, place } = request;
  const row = rowOfExecution(rows, executionId);
  if (!row) return null;
  if (setId !== undefined) {
    const index = row.tiles.findIndex((tile) => tile.set?.id === setId);
    return index < 0 ? null : { executionId, index };
  }
  if (place !== undefined && place <= row.tiles.length) return { executionId, index: place };
  const isAhead = planIndex !== undefined && row.tiles[planIndex]?.status === 'next';
  const index = isAhead ? planIndex : nextPosition(row);
  // One more than planned is asked for by its place.
  return row.finished && !row.tiles[index] && planIndex !== index ? null : { executionId, index };
}

export function isPlannedAhead(request: ConsoleRequest | null, row: ConsoleExerciseRow, index: number): boolean {
  const isThere = request?.executionId === row.execution.id && request.planIndex === index;
  return isThere && request.ahead === true && row.tiles[index]?.status !== 'done';
}

export function requestOfTile(row: ConsoleExerciseRow, index: number): ConsoleRequest {
  const executionId = row.execution.id;
  const set = row.tiles[index]?.set;
  return set ? { executionId, setId: set.id } : { executionId, planIndex: index };
}

/** The panel stays with the exercise: on the tile before the deleted one, or after it when that was the first. */
export function requestAfterDelete(row: ConsoleExerciseRow, position: number): ConsoleRequest {
  const neighbour = position > 0 ? position - 1 : position + 1;
  const tile = row.tiles[neighbour];
  if (!tile) return { executionId: row.execution.id };
  // What is planned after the first set stands first once that is gone.
  return tile.status === 'next' && neighbour > position
    ? { executionId: row.execution.id, planIndex: position }
    : requestOfTile(row, neighbour);
}

/** Added while another exercise is under way: the coach most likely wants to plan it, not to begin it. */
export function isAddedExerciseAhead(rows: Rows, executionId: string, groups: RowGroups): boolean {
  const row = rowOfExecution(rows, executionId);
  if (!row?.execution.addedDuringWorkout || row.sets.length > 0) return false;
  const members = membersWith(rows, row, groups);
  return rows.some((other) => !members.includes(other) && !other.finished && other.sets.length > 0);
}

/** Rows and sets already hold the new set, which was done at `position`. Inside a superset the rest comes only after a whole round. */
export function shouldStartRest(
  rows: Rows,
  sets: readonly WorkoutSet[],
  groups: RowGroups,
  executionId: string,
  position: number,
): boolean {
  const target = nextConsoleTarget(rows, sets, groups);
  const row = rowOfExecution(rows, executionId);
  if (!target || !row || target.index !== position) return true;
  return !membersWith(rows, row, groups).some((member) => member.execution.id === target.executionId);
}

export function rowOfExecution(rows: Rows, executionId: string): ConsoleExerciseRow | undefined {
  return rows.find((row) => row.execution.id === executionId);
}

/** The row's superset; outside one, the row alone. */
function membersWith(rows: Rows, row: ConsoleExerciseRow, groups: RowGroups): ConsoleExerciseRow[] {
  const position = rows.indexOf(row);
  return groups.find((group) => group.includes(position))?.flatMap((member) => rows[member] ?? []) ?? [row];
}
