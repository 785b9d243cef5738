/*
 * Gathers what a client did into two lists, workouts and performances, from which progress is
 * computed. Held sessions and own workouts are first brought to done sets by exercise, each in
 * their own way, and then pass through one shared function that drops what doesn't count, picks a
 * name and marks pairs of dumbbells. The results are merged by date and time before they are split
 * into the two lists.
 */
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { memoized } from '@/model/slices/memoized';
import { byId, groupBy, NONE } from '@/model/slices/sliceIndex';
import { performedSetsByExercise, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { UNNAMED_EXERCISE, type WorkoutRecords } from '@/model/workouts/workoutRecords';
import { type CompactSet, compactSet, isCountableSet, type LoggedSet } from './compactSets';

/** An own workout has no time; this one puts it after every session of its day. */
export const OWN_WORKOUT_TIME = '24:00';

export interface WorkoutRef {
  readonly id: string;
  readonly source: 'coach' | 'own';
  readonly date: LocalDate;
  readonly time: TimeOfDay;
}

/** What the client did in one exercise in one workout. */
export interface ExercisePerformance extends Omit<WorkoutRef, 'id'> {
  readonly workoutId: string;
  readonly exerciseId: string;
  readonly exerciseName: string;
  readonly sets: readonly CompactSet[];
  /** Done with two dumbbells: the weights are of one, the tonnage of both. */
  readonly paired?: true;
}

/** Both lists oldest first. */
export interface ProgressLog {
  readonly workouts: readonly WorkoutRef[];
  readonly performances: readonly ExercisePerformance[];
}

export interface ProgressLogInput extends WorkoutRecords {
  readonly clientId: string;
  /**
   * The last day from which own workouts are taken; sessions are chosen by their status, not by
   * this date.
   */
  readonly today: LocalDate;
  readonly clientWorkouts?: readonly ClientWorkout[] | undefined;
  /**
   * The library: its names win over those stored with a workout, and pairs of dumbbells are looked
   * up with it.
   */
  readonly exercises?: readonly Exercise[] | undefined;
}

/**
 * One workout before the merge. A held session stays even with no performances, while an own
 * workout without them is dropped.
 */
interface LoggedWorkout {
  readonly ref: WorkoutRef;
  readonly performances: readonly ExercisePerformance[];
}

/** A client's training history: his held sessions, and the own workouts in which he did something. */
export function collectExercisePerformances(input: ProgressLogInput): ProgressLog {
  const { clientId, today, exercises = NONE, clientWorkouts = NONE } = input;
  const sessions = sessionsOfClient(input.sessions, clientId).filter(({ status }) => isHeldStatus(status));
  const held = sessions.map((session) =>
    loggedSession(
      session,
      setsOfSession(input.workoutSets, session.id),
      executionsOfSession(input.exerciseExecutions, session.id),
      exercises,
    ),
  );
  const own = clientWorkouts
    .filter((workout) => workout.clientId === clientId && workout.date <= today)
    .map((workout) => loggedOwnWorkout(workout, exercises))
    .filter(({ performances }) => performances.length > 0);
  // Records are judged by replaying performances in this order, so the sort has to come before the
  // split. It sorts a fresh array in place.
  const logged = [...held, ...own].sort((a, b) => compareByDateTime(a.ref, b.ref));
  // This thins the list of workouts only: the performances of a session left out here are still
  // returned below. Own workouts can all go into the set, because the ones that failed the filters
  // above are no longer in the merged list.
  const counted = new Set([...withoutCopiedHours(sessions), ...clientWorkouts].map(({ id }) => id));
  const workouts = logged.map(({ ref }) => ref).filter(({ id }) => counted.has(id));
  return { workouts, performances: logged.flatMap(({ performances }) => performances) };
}

// Remembered workout by workout: a set added today leaves the years before it as they were.

const loggedSession = memoized(
  (
    { id, date, time }: Session,
    sets: readonly WorkoutSet[],
    executions: readonly ExerciseExecution[],
    library: readonly Exercise[],
  ) =>
    loggedWorkout(
      { id, source: 'coach', date, time },
      performedSetsByExercise(sets),
      library,
      (exerciseId) => executions.find((row) => row.exerciseId === exerciseId && row.exerciseName)?.exerciseName,
    ),
);

/**
 * One exercise may stand in several rows of an own workout; they become a single performance. A
 * row without a set that is both done and countable is left out first, so it can't lend its name
 * either: the name is that of the first row begun.
 */
const loggedOwnWorkout = memoized(({ id, date, exercises }: ClientWorkout, library: readonly Exercise[]) => {
  const begun = exercises.filter((row) => row.sets.some((set) => set.done && isCountableSet(set)));
  const rows = groupBy(begun, (row) => row.exerciseId);
  // A row that was begun may still hold sets not done, so they are filtered once more.
  const doneSets = [...rows].map(
    ([exerciseId, same]) => [exerciseId, same.flatMap((row) => row.sets).filter((set) => set.done)] as const,
  );
  const ref: WorkoutRef = { id, source: 'own', date, time: OWN_WORKOUT_TIME };
  return loggedWorkout(ref, doneSets, library, (exerciseId) => rows.get(exerciseId)?.[0]?.name);
});

function loggedWorkout(
  ref: WorkoutRef,
  setsByExercise: Iterable<readonly [string, readonly LoggedSet[]]>,
  library: readonly Exercise[],
  storedNameOf: (exerciseId: string) => string | undefined,
): LoggedWorkout {
  const { id: workoutId, source, date, time } = ref;
  const known = byId(library);
  const paired = dumbbellExerciseIds(library);
  const performances: ExercisePerformance[] = [];
  for (const [exerciseId, logged] of setsByExercise) {
    // Filtered before compacting, because the compact form no longer has the completion status and
    // the cardio part that the filter reads.
    const sets = logged.filter(isCountableSet).map(compactSet);
    // Thanks to this a performance has at least one set.
    if (sets.length === 0) continue;
    // An empty name falls through to the next source just like a missing one.
    const exerciseName = known.get(exerciseId)?.name || storedNameOf(exerciseId) || UNNAMED_EXERCISE;
    const performance = { workoutId, source, date, time, exerciseId, exerciseName, sets };
    // The mark is left out rather than set to false, as its type allows only true.
    performances.push(paired.has(exerciseId) ? { ...performance, paired: true } : performance);
  }
  return { ref, performances };
}
