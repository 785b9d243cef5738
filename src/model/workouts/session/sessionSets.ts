import { sameValue } from '@/core/fields';
import type { WorkoutSet } from '@/model/records/workout';
import { memoized } from '@/model/slices/memoized';
import { type Groups, groupBy, NONE } from '@/model/slices/sliceIndex';
import { setRowsOfSession } from '@/model/workouts/workoutIndex';
import { isRecordedByClient } from './recordedBy';

export function isSetNotSkipped(set: Pick<WorkoutSet, 'completionStatus'>): boolean {
  return set.completionStatus !== 'skipped';
}

/** Each set of a workout once, skipped ones too. Every count of work starts here, so no set counts twice. */
export function setsOfSession(sets: readonly WorkoutSet[], sessionId: string): readonly WorkoutSet[] {
  return withoutDoubledMarks(setRowsOfSession(sets, sessionId));
}

/** Those of one exercise, by index. */
export function exerciseSetsInSession(
  sets: readonly WorkoutSet[],
  sessionId: string,
  exerciseId: string,
): WorkoutSet[] {
  return setsOfSession(sets, sessionId)
    .filter((set) => set.exerciseId === exerciseId)
    .sort(bySetIndex);
}

/** What was done of one exercise, by index. */
export function performedSets(
  sets: readonly WorkoutSet[],
  sessionId: string,
  exerciseId: string,
): readonly WorkoutSet[] {
  return performedSetsByExercise(setsOfSession(sets, sessionId)).get(exerciseId) ?? NONE;
}

/** What was done in one session, given its sets. */
export const performedSetsByExercise = memoized((sessionSets: readonly WorkoutSet[]): Groups<WorkoutSet, string> => {
  const groups = groupBy(sessionSets.filter(isSetNotSkipped), (set) => set.exerciseId);
  for (const group of groups.values()) group.sort(bySetIndex);
  return groups;
});

const withoutDoubledMarks = memoized((sessionSets: readonly WorkoutSet[]): readonly WorkoutSet[] => {
  if (!sessionSets.some((set, at) => sessionSets.findIndex((other) => isSamePlace(other, set)) < at))
    return sessionSets;
  return sessionSets.filter(
    (row, at) => !sessionSets.some((set, other) => standsForMark(set, row) || (other < at && isSameSet(set, row))),
  );
});

/** The workout goes on where it was done. */
export function latestSet(sets: readonly WorkoutSet[]): WorkoutSet | undefined {
  return sets.reduce<WorkoutSet | undefined>(
    (found, set) => (found && found.completedAt >= set.completedAt ? found : set),
    undefined,
  );
}

/** The stored rows of one set of a session: its own, and those that it hides. */
export function rowsOfSet(sets: readonly WorkoutSet[], set: WorkoutSet): WorkoutSet[] {
  return setRowsOfSession(sets, set.sessionId).filter(
    (row) => row.id === set.id || standsForMark(set, row) || isSameSet(set, row),
  );
}

/** How many exercises something was done in, and how many sets. */
export function workDone(sets: readonly WorkoutSet[], sessionId: string): { exercises: number; sets: number } {
  const done = [...performedSetsByExercise(setsOfSession(sets, sessionId)).values()];
  return { exercises: done.length, sets: done.flat().length };
}

/** Where the client marked a set that the coach recorded too, it was done once: the coach's. */
function standsForMark(set: WorkoutSet, mark: WorkoutSet): boolean {
  return isSamePlace(set, mark) && isRecordedByClient(mark) && !isRecordedByClient(set) && isSetNotSkipped(set);
}

/** Two devices of the coach that could not see each other have recorded it. With other numbers it was another set. */
function isSameSet(a: WorkoutSet, b: WorkoutSet): boolean {
  return (
    isSamePlace(a, b) &&
    !isRecordedByClient(a) &&
    !isRecordedByClient(b) &&
    isSetNotSkipped(a) === isSetNotSkipped(b) &&
    a.reps === b.reps &&
    a.weight === b.weight &&
    sameValue([a.drops, a.cardio], [b.drops, b.cardio])
  );
}

function isSamePlace(a: WorkoutSet, b: WorkoutSet): boolean {
  return a.setIndex === b.setIndex && a.exerciseId === b.exerciseId;
}

/** Of one exercise's sets, one for each index: the coach's before the client's, else the first. */
export function dedupeSetsByIndex(sets: readonly WorkoutSet[]): WorkoutSet[] {
  const byIndex = new Map<number, WorkoutSet>();
  for (const set of sets) {
    const kept = byIndex.get(set.setIndex);
    if (!kept || (isRecordedByClient(kept) && !isRecordedByClient(set))) byIndex.set(set.setIndex, set);
  }
  return [...byIndex.values()].sort(bySetIndex);
}

/**
 * One exercise's sets, given by index, as a strip of tiles shows them: null is a planned set that is still to be done.
 * A number that a deleted set has left free asks for nothing once as many sets are done as were planned.
 */
export function setPlaces<Set extends Pick<WorkoutSet, 'setIndex'>>(
  sets: readonly Set[],
  planned: number,
): readonly (Set | null)[] {
  if (sets.length >= planned) return sets;
  const places: (Set | null)[] = [];
  const leaveOpenUpTo = (place: number) => {
    while (places.length < Math.min(place, planned)) places.push(null);
  };
  for (const set of sets) {
    leaveOpenUpTo(set.setIndex);
    places.push(set);
  }
  leaveOpenUpTo(planned);
  return places;
}

/** As `setPlaces`, once the workout is over: what was not done leaves no gap in what was. */
export function finalPlaces<Set>(sets: readonly Set[], planned: number): readonly (Set | null)[] {
  return [...sets, ...Array.from({ length: Math.max(0, planned - sets.length) }, () => null)];
}

/** The lowest free one, so that a set that is deleted and logged again stands in its old place. */
export function nextSetIndex(sets: readonly Pick<WorkoutSet, 'setIndex'>[]): number {
  const taken = new Set(sets.map(({ setIndex }) => setIndex));
  let free = 0;
  while (taken.has(free)) free++;
  return free;
}

function bySetIndex(a: WorkoutSet, b: WorkoutSet): number {
  return a.setIndex - b.setIndex;
}
