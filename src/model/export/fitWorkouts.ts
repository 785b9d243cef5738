/** A client's strength workouts with a time for every set, as a sports watch wants them. */
import { compareText } from '@/core/text/compareText';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import type { TrainingSource } from './exportSource';
import { namedSets } from './namedSets';

/**
 * In seconds; stands in wherever no actual duration is at hand.
 */
const USUAL_SET_SECONDS = 40;
/**
 * Measured from the end of one set to the end of the next, so a set of usual length leaves 80
 * seconds of rest.
 */
const SET_SPACING_MS = 120_000;
const USUAL_START = '10:00';
const LONGEST_WORKOUT_MS = 12 * 3_600_000;

export interface FitSet {
  readonly exercise: string;
  readonly reps: number | undefined;
  readonly weight: number | undefined;
  /** In ms since the epoch. */
  readonly end: number;
  /** In seconds. */
  readonly duration: number;
}

export interface FitWorkout {
  readonly date: LocalDate;
  /** Never empty. */
  readonly sets: readonly FitSet[];
}

/**
 * Nothing is filtered by client, period or status here; a workout drops out only when it has no
 * strength set left. The sort is stable, so on one day sessions stay ahead of own workouts.
 */
export function collectFitWorkouts(source: TrainingSource): FitWorkout[] {
  return [...source.sessions.map((session) => ofSession(session, source)), ...source.clientWorkouts.map(ofOwnWorkout)]
    .filter(({ sets }) => sets.length > 0)
    .sort((a, b) => compareText(a.date, b.date));
}

/**
 * Recorded times are used only if they are plausible for the whole workout; otherwise all sets get
 * invented ones. A missing or approximate time becomes NaN, which fails each comparison below, so
 * one such set is enough to discard the rest. Sorting by completion comes first because the check
 * compares neighbours.
 */
function ofSession({ id, date, time, fromNotebook }: Session, source: TrainingSource): FitWorkout {
  const sets = namedSets(source, id)
    .filter(({ set }) => !set.cardio)
    .sort((a, b) => compareText(a.set.completedAt ?? '', b.set.completedAt ?? ''))
    .map(({ set, exerciseName = '' }) => ({
      exercise: exerciseName,
      reps: set.reps,
      weight: set.weight,
      end: set.approximateTiming ? Number.NaN : Date.parse(set.completedAt ?? ''),
      duration: set.durationActual ?? USUAL_SET_SECONDS,
    }));
  // A notebook tells only the day.
  if (fromNotebook) return { date, sets: evenlySpaced(sets, date, USUAL_START) };
  // Sets marked afterwards, one second apart or on the next evening, tell nothing of the workout's course.
  const start = startOf(date, time);
  // Each set must end within 12 hours of the start, and after the previous one by at least its own
  // duration: a 60-second set ending at 18:10:00 needs the one before to end by 18:09:00. The
  // first set has no neighbour and is measured against minus infinity.
  const isTimed = sets.every(
    ({ end, duration }, at) =>
      Math.abs(end - start) <= LONGEST_WORKOUT_MS &&
      end - (sets[at - 1]?.end ?? Number.NEGATIVE_INFINITY) >= duration * 1000,
  );
  return { date, sets: isTimed ? sets : evenlySpaced(sets, date, time) };
}

/**
 * No times are read from an own workout: its sets are spaced from the usual start, in the order of
 * the exercises.
 */
function ofOwnWorkout({ date, exercises }: ClientWorkout): FitWorkout {
  const sets = exercises.flatMap(({ name, sets: all }) =>
    all
      .filter(({ done, cardio }) => done && !cardio)
      .map(({ reps, weight }) => ({ exercise: name, reps, weight, duration: USUAL_SET_SECONDS })),
  );
  return { date, sets: evenlySpaced(sets, date, USUAL_START) };
}

/**
 * From a 10:00 start the sets end at 10:00:40, 10:02:40 and 10:04:40. Adding the usual duration
 * keeps the first set from beginning before the workout does.
 */
function evenlySpaced(sets: readonly Omit<FitSet, 'end'>[], date: LocalDate, time: string): FitSet[] {
  const start = startOf(date, time);
  return sets.map((set, at) => ({ ...set, end: start + USUAL_SET_SECONDS * 1000 + at * SET_SPACING_MS }));
}

/**
 * An unreadable time parses to NaN, which is falsy, so the usual start takes over. Without an
 * offset the text is read as local time of the device.
 */
function startOf(date: LocalDate, time: string): number {
  return Date.parse(`${date}T${time}`) || Date.parse(`${date}T${USUAL_START}`);
}
