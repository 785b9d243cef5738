import { defined } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { ClientWorkout, ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import type { Instant } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { valuesAfter } from '@/model/workouts/console/consoleRows';
import type { MarkedValues } from '@/model/workouts/marks/clientRows';
import { positiveWeight } from '@/model/workouts/sets/normalizePlan';
import { updateRowSets } from './composeClientWorkout';

export interface ClientSetPosition {
  readonly rowId: string;
  readonly index: number;
}

export function startClientWorkout(workout: ClientWorkout, now: Instant): ClientWorkout {
  return workout.startedAt || workout.completedAt ? workout : { ...workout, startedAt: now };
}

/** Never ends before its start, whatever the device's clock did in between. */
export function completeClientWorkout(workout: ClientWorkout, now: Instant): ClientWorkout {
  if (workout.completedAt) return workout;
  const startedAt = workout.startedAt ?? now;
  return { ...workout, startedAt, completedAt: startedAt > now ? startedAt : now };
}

/**
 * The open sets after a changed one move as it was moved, up to the next one that is done. Where it is corrected, or goes
 * back from time to repetitions, they move from what they were in `before`, the workout before that slip.
 */
export function markClientWorkoutSet(
  workout: ClientWorkout,
  { rowId, index }: ClientSetPosition,
  { reps, weight, cardio, effort }: Omit<MarkedValues, 'drops'>,
  before = workout,
): ClientWorkout {
  const marked: ClientWorkoutSet = defined({
    reps: cardio ? 0 : Math.max(1, Math.round(reps)),
    weight: positiveWeight(weight),
    cardio,
    done: true,
    effort,
  });
  return updateRowSets(workout, rowId, (sets) => {
    const setsBefore = findById(before.exercises, rowId)?.sets;
    const isBackFromTime = sets[index]?.cardio && !cardio;
    const isCorrected = sets[index]?.done && setsBefore?.length === sets.length;
    const planned = ((isBackFromTime || isCorrected) && setsBefore) || sets;
    const nextDone = sets.findIndex((set, position) => position > index && set.done);
    return sets.map((set, position) => {
      if (position === index) return marked;
      const follows = position > index && (nextDone < 0 || position < nextDone);
      return follows ? { ...valuesAfter(marked, planned, index, position), done: false } : set;
    });
  });
}

/** The exercise that is under way comes first, wherever it stands. */
export function firstUndoneSet({ exercises }: ClientWorkout, underWay?: string): ClientSetPosition | null {
  for (const row of [...exercises.filter(({ id }) => id === underWay), ...exercises]) {
    const index = row.sets.findIndex((set) => !set.done);
    if (index >= 0) return { rowId: row.id, index };
  }
  return null;
}

/** No rest after a correction, and none after the last set. */
export function restAfterMark(wasDone: boolean, after: ClientWorkout): boolean {
  return !wasDone && firstUndoneSet(after) !== null;
}

export function findClientWorkoutSet(
  workout: ClientWorkout,
  { rowId, index }: ClientSetPosition,
): { exercise: ClientWorkoutExercise; set: ClientWorkoutSet } | null {
  const exercise = findById(workout.exercises, rowId);
  const set = exercise?.sets[index];
  return exercise && set ? { exercise, set } : null;
}

export function rowProgress({ sets }: Pick<ClientWorkoutExercise, 'sets'>): { done: number; total: number } {
  return { done: sets.filter((set) => set.done).length, total: sets.length };
}

/** What the client did in this exercise last time, on the workout's date or before. */
export function lastDoneSetsInClientWorkouts(
  workouts: readonly ClientWorkout[],
  exerciseId: string,
  workout: ClientWorkout,
): ClientWorkoutSet[] {
  const earlier = workouts.filter(({ id, date }) => id !== workout.id && date <= workout.date);
  for (const { exercises } of earlier.sort((a, b) => compareText(b.date, a.date))) {
    const done = exercises.flatMap((row) => (row.exerciseId === exerciseId ? row.sets.filter((set) => set.done) : []));
    if (done.length > 0) return done;
  }
  return [];
}
