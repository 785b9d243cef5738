/*
 * Turns a client's own workout into the texts and plain numbers shown for it: a title with set
 * counts, a line for a set, its times, and a row in the shape of a coach's planned exercise. Each
 * result is worked out afresh from the workout passed in. A missing value becomes null or a fixed
 * phrase, and validation answers with the message to show.
 */
import { formatMomentRu } from '@/core/dates/dateTexts';
import { HOUR_MS, MINUTE_MS } from '@/core/dates/timeOfDay';
import type { ClientWorkout, ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import type { Effort } from '@/model/records/workout';
import { repsSpanText } from '@/model/workouts/sets/setPlans';
import { formatSetText, formatSetWeight } from '@/model/workouts/sets/setTexts';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { rowProgress } from './conductClientWorkout';

const NAMES_IN_TITLE = 2;
/** Nobody trains longer: the workout was left open, and finished when he came back to it. */
const LONGEST_WORKOUT_MINUTES = (12 * HOUR_MS) / MINUTE_MS;

export const CLIENT_EFFORT_LABELS: Readonly<Record<Effort, string>> = { 1: 'легко', 2: 'рабочее', 3: 'предел' };

export interface ClientWorkoutSummary {
  readonly title: string;
  readonly plannedSets: number;
  readonly doneSets: number;
}

export interface ClientWorkoutTimes {
  readonly start: string | null;
  readonly end: string | null;
  readonly duration: string | null;
}

/** A row of an own workout in the shape in which the client sees the exercises that his coach has planned. */
export interface OwnPlanExercise {
  readonly entryId: string;
  readonly exerciseId: string;
  readonly name: string;
  readonly sets: number;
  readonly reps: string;
  readonly note: string;
  readonly weight: number | null;
  readonly weightSource: null;
  readonly targetReps: number;
}

export function summarizeClientWorkout({ exercises }: ClientWorkout): ClientWorkoutSummary {
  // The sets of all exercises are joined into one list, so the count for a row serves for the
  // whole workout.
  const { done, total } = rowProgress({ sets: exercises.flatMap((row) => row.sets) });
  const names = exercises.slice(0, NAMES_IN_TITLE).map(({ name }) => name.trim() || UNNAMED_EXERCISE);
  const more = exercises.length > NAMES_IN_TITLE ? ` +${exercises.length - NAMES_IN_TITLE}` : '';
  // The sum is made before `||`, so the fallback shows only when there are no exercises: a blank
  // name has already been replaced above.
  return { title: names.join(', ') + more || 'Без упражнений', plannedSets: total, doneSets: done };
}

export function formatClientWorkoutSet(set: ClientWorkoutSet): string {
  // A cardio set has 0 repetitions, so it must not reach the «× reps» form.
  return set.cardio ? formatSetText(set) : `${formatSetWeight(set.weight)} × ${set.reps}`;
}

export function clientWorkoutTimes({ startedAt = '', completedAt = '' }: ClientWorkout): ClientWorkoutTimes {
  // Seen from the moment itself, its year is never another one, and so is not written.
  const momentText = (instant: string) => formatMomentRu(instant, new Date(instant)) || null;
  // Without an end this is NaN, which fails the comparison with 720 minutes below and so gives no
  // duration.
  const minutes = Math.round((Date.parse(completedAt) - Date.parse(startedAt)) / MINUTE_MS);
  return {
    start: momentText(startedAt),
    end: momentText(completedAt),
    duration: minutes <= LONGEST_WORKOUT_MINUTES ? `${Math.max(0, minutes)} мин` : null,
  };
}

export function clientWorkoutRowAsPlanExercise({ id, exerciseId, name, sets }: ClientWorkoutExercise): OwnPlanExercise {
  // Sets without a weight drop out here; otherwise `Math.max` would give NaN, and for an empty
  // list it would give -Infinity, hence the length check below.
  const weights = sets.flatMap((set) => set.weight ?? []);
  return {
    entryId: id,
    exerciseId,
    name,
    sets: sets.length,
    reps: repsSpanText(sets, '–'),
    note: '',
    weight: weights.length > 0 ? Math.max(...weights) : null,
    weightSource: null,
    targetReps: Math.max(0, ...sets.map((set) => set.reps)),
  };
}

/** Why the workout can't be saved yet, or null. */
export function validateClientWorkout({ exercises }: ClientWorkout): string | null {
  // Must come first: `some` is false for an empty list, so a workout without exercises would pass
  // the next check.
  if (exercises.length === 0) return 'Добавьте хотя бы одно упражнение.';
  return exercises.some((row) => row.sets.length === 0) ? 'У каждого упражнения нужен хотя бы один подход.' : null;
}
