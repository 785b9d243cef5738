import { defined, sameValue } from '@/core/fields';
import type { ClientWorkout, ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { findById } from '@/model/slices/listEdits';

type Rows = readonly ClientWorkoutExercise[];
type Sets = readonly ClientWorkoutSet[];

/**
 * What one device did since `base`, laid over the newer version that the server has from another one. A set done on
 * either of them stays, even where the other removed it unmarked; what was deleted stays away.
 */
export function mergeClientWorkouts(base: ClientWorkout, mine: ClientWorkout, theirs: ClientWorkout): ClientWorkout {
  return defined({
    ...theirs,
    date: mine.date === base.date ? theirs.date : mine.date,
    startedAt: theirs.startedAt ?? mine.startedAt,
    completedAt: theirs.completedAt ?? mine.completedAt,
    exercises: mergeRows(base.exercises, mine.exercises, theirs.exercises),
  });
}

/** Whether both say the same of the training; their versions may differ. */
export function isSameClientWorkout(a: ClientWorkout, b: ClientWorkout): boolean {
  const version = { createdAt: undefined, updatedAt: undefined };
  return sameValue({ ...a, ...version }, { ...b, ...version });
}

function mergeRows(base: Rows, mine: Rows, theirs: Rows): Rows {
  const before = byIdentity(base, base);
  const own = byIdentity(mine, base);
  const other = byIdentity(theirs, base);
  const merged = [...new Set([...other.keys(), ...own.keys()])].flatMap((key) => {
    const [was, ours, others] = [before.get(key), own.get(key), other.get(key)];
    if (ours && others) {
      const { exerciseId, name } = ours.exerciseId === was?.exerciseId ? others : ours;
      return { id: others.id, exerciseId, name, sets: mergeSets(was?.sets ?? [], ours.sets, others.sets) };
    }
    const left = ours ?? others;
    return left && (!was || doneCount(left) > doneCount(was)) ? left : [];
  });

  const order = (isReordered(base, mine) ? [...mine, ...theirs] : [...theirs, ...mine]).map(({ id }) => id);
  merged.sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id));
  // A replaced exercise stands beside its successor when a set of it was done meanwhile; both had one id.
  return merged.map((row, place) =>
    findById(merged.slice(0, place), row.id) ? { ...row, id: `${row.id}:${row.exerciseId}` } : row,
  );
}

/** A row that came since is known by its exercise: added on both devices, it is one. So is another in a row's place. */
function byIdentity(rows: Rows, base: Rows): ReadonlyMap<string, ClientWorkoutExercise> {
  const result = new Map<string, ClientWorkoutExercise>();
  for (const row of rows) {
    const was = findById(base, row.id);
    // A begun exercise can't be replaced; that it was another one is a correction.
    const isKnown = was && (was.exerciseId === row.exerciseId || doneCount(was) > 0);
    let key = isKnown ? row.id : `new:${row.exerciseId}`;
    while (result.has(key)) key += '+';
    result.set(key, row);
  }
  return result;
}

function isReordered(before: Rows, after: Rows): boolean {
  const places = before.map(({ id }) => after.findIndex((row) => row.id === id)).filter((place) => place >= 0);
  return places.some((place, index) => place < (places[index - 1] ?? 0));
}

function doneCount({ sets }: ClientWorkoutExercise): number {
  return sets.filter((set) => set.done).length;
}

function mergeSets(base: Sets, mine: Sets, theirs: Sets): Sets {
  const [own, other] = [followSets(base, mine), followSets(base, theirs)];
  const merged: ClientWorkoutSet[] = [];
  const doneApart: ClientWorkoutSet[] = [];
  for (let place = 0; place < Math.max(own.length, other.length); place++) {
    const [was, ours, others] = [base[place], own[place], other[place]];
    if (ours && others) {
      const apart = ours.done && others.done && !was?.done && !isSameLoad(ours, others);
      if (apart) doneApart.push(ours);
      merged.push(apart ? others : newerSet(was, ours, others));
    } else {
      const left = ours ?? others;
      if (left && (!was || (left.done && !was.done))) merged.push(left);
    }
  }
  // Two different sets were done, each thought to be this one.
  for (const set of doneApart) {
    const open = merged.findIndex(({ done }) => !done);
    merged.splice(open < 0 ? merged.length : open, open < 0 ? 0 : 1, set);
  }
  return merged;
}

function newerSet(was: ClientWorkoutSet | undefined, ours: ClientWorkoutSet, others: ClientWorkoutSet) {
  if (was && sameValue(ours, was)) return others;
  if (was && sameValue(others, was)) return ours;
  return others.done && !ours.done ? others : ours;
}

function isSameLoad(a: ClientWorkoutSet, b: ClientWorkoutSet): boolean {
  return a.reps === b.reps && a.weight === b.weight && sameValue(a.cardio, b.cardio);
}

const REMOVED = 2;
const ADDED = 2;

interface Way {
  readonly cost: number;
  readonly sets: readonly (ClientWorkoutSet | undefined)[];
}

/**
 * What became of each set, undefined for a removed one; then the added ones. Sets have no ids, so of all ways from
 * one list to the other the shortest counts.
 */
function followSets(before: Sets, after: Sets): Way['sets'] {
  // From the last set to the first: the best way for the sets so far and the rest of `after` from each place.
  let ways: Way[] = [...after, undefined].map((_, place) => ({
    cost: ADDED * (after.length - place),
    sets: after.slice(place),
  }));
  for (const set of before.toReversed()) {
    ways = ways.map(({ cost, sets }, place) => {
      const removed = { cost: cost + REMOVED, sets: [undefined, ...sets] };
      const [next, rest] = [after[place], ways[place + 1]];
      if (!next || !rest) return removed;
      const kept = { cost: rest.cost + changeCost(set, next), sets: [next, ...rest.sets] };
      return kept.cost <= removed.cost ? kept : removed;
    });
  }
  return ways[0]?.sets ?? [];
}

function changeCost(before: ClientWorkoutSet, after: ClientWorkoutSet): number {
  if (sameValue(before, after)) return 0;
  // A mark is never taken off a set: the set goes with it.
  if (before.done) return after.done ? 1 : Number.POSITIVE_INFINITY;
  return 0.05;
}
