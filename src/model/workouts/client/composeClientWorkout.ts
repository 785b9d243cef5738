/*
 * Builds a client's own workout and edits its exercises and sets, without changing the object it
 * is given. Edits of one exercise go through updateRow, which finds it by row id, and edits of its
 * sets through updateRowSets on top of that. New sets pass through setToDo, so they start undone
 * and without effort. The limits are applied where rows and sets are added or copied in.
 */
import { defined, patched } from '@/core/fields';
import type { ClientWorkout, ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramDay } from '@/model/records/program';
import type { PlannedSet } from '@/model/records/setPlan';
import type { LocalDate } from '@/model/records/values';
import { findById, removeById, updateById } from '@/model/slices/listEdits';
import { moveInList } from '@/model/workouts/order/orderEdits';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { updatePlanSet } from '@/model/workouts/sets/planEdits';
import { DEFAULT_REPS, defaultExercisePlan, planFromProgramEntry } from '@/model/workouts/sets/setPlans';
import { type ExerciseNames, UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';

// An edit that does not apply gives the same workout back.

export const CLIENT_WORKOUT_LIMITS = { exercises: 40, setsPerExercise: 30 } as const;

type PickedExercise = Pick<Exercise, 'id' | 'name' | 'kind'>;

export function emptyClientWorkout(id: string, clientId: string, date: LocalDate): ClientWorkout {
  return { id, clientId, date, exercises: [] };
}

export function clientWorkoutFromProgramDay(
  ids: { readonly workoutId: string; readonly newRowId: () => string },
  clientId: string,
  date: LocalDate,
  program: Pick<Program, 'id'>,
  day: ProgramDay,
  names: ExerciseNames,
): ClientWorkout {
  // Rows beyond 40 are dropped without a message, and setsToDo does the same with sets beyond 30.
  // The name is copied into the row, so the workout can be shown without the list of exercises.
  const exercises = day.exercises.slice(0, CLIENT_WORKOUT_LIMITS.exercises).map((entry) => ({
    id: ids.newRowId(),
    exerciseId: entry.exerciseId,
    name: names.get(entry.exerciseId) ?? UNNAMED_EXERCISE,
    sets: setsToDo(planFromProgramEntry(entry).sets),
  }));
  return { id: ids.workoutId, clientId, date, programId: program.id, dayId: day.id, exercises };
}

export function addClientWorkoutExercise(
  workout: ClientWorkout,
  exercise: PickedExercise,
  rowId: string,
  sets?: readonly PlannedSet[],
): ClientWorkout {
  // Checked before a row is built, so a full workout comes back as the same object.
  if (workout.exercises.length >= CLIENT_WORKOUT_LIMITS.exercises) return workout;
  return { ...workout, exercises: [...workout.exercises, newRow(rowId, exercise, sets)] };
}

/** Another exercise with fresh sets; too late once a set is done. */
export function replaceRowExercise(workout: ClientWorkout, rowId: string, exercise: PickedExercise): ClientWorkout {
  // A row with a done set is returned as it is; otherwise the new exercise keeps the row's id, so
  // whatever refers to the row still finds it.
  return updateRow(workout, rowId, (row) => (row.sets.some((set) => set.done) ? row : newRow(rowId, exercise)));
}

/** Corrects which exercise it was; the sets stay. */
export function renameRowExercise(workout: ClientWorkout, rowId: string, exercise: PickedExercise): ClientWorkout {
  // Done marks, efforts and numbers are kept even if the new exercise is of another kind.
  return updateRow(workout, rowId, (row) => ({ ...row, exerciseId: exercise.id, name: exercise.name }));
}

export function removeClientWorkoutExercise(workout: ClientWorkout, rowId: string): ClientWorkout {
  return patched(workout, { exercises: removeById(workout.exercises, rowId) });
}

export function moveClientWorkoutExercise(workout: ClientWorkout, rowId: string, index: number): ClientWorkout {
  const row = findById(workout.exercises, rowId);
  // An index outside the list finds no row here, so this lookup also serves as the range check for
  // the move.
  const displaced = workout.exercises[index];
  if (!row || !displaced || row === displaced) return workout;
  return { ...workout, exercises: moveInList(workout.exercises, row, index) };
}

export function addClientWorkoutSet(workout: ClientWorkout, rowId: string): ClientWorkout {
  // The new set repeats the numbers of the last one, done or not: after 22.5 kg × 8 comes another
  // 22.5 kg × 8, still to do. Only a row without sets uses the default repetitions.
  return updateRowSets(workout, rowId, (sets) =>
    sets.length >= CLIENT_WORKOUT_LIMITS.setsPerExercise
      ? sets
      : [...sets, setToDo(sets.at(-1) ?? { reps: DEFAULT_REPS })],
  );
}

export function removeClientWorkoutSet(workout: ClientWorkout, rowId: string, index: number): ClientWorkout {
  // An index that matches no set removes nothing. The last set can go too; validateClientWorkout
  // is what then refuses the empty row.
  return updateRowSets(workout, rowId, (sets) => sets.filter((_, position) => position !== index));
}

/** New numbers; what was done stays done, with its effort. */
export function editClientWorkoutSets(
  workout: ClientWorkout,
  rowId: string,
  index: number,
  values: PlannedSet,
  applyToFollowing = false,
): ClientWorkout {
  // The plan edit deals only in numbers, so `done` and `effort` are read back from the old sets by
  // position; this relies on updatePlanSet keeping their order. Drops are not carried over, as
  // only three fields are taken.
  return updateRowSets(workout, rowId, (sets) =>
    updatePlanSet({ sets }, index, values, applyToFollowing).sets.map(({ reps, weight, cardio }, position) =>
      defined({ reps, weight, cardio, done: sets[position]?.done ?? false, effort: sets[position]?.effort }),
    ),
  );
}

/**
 * Also used by markClientWorkoutSet, so marking and editing treat an unknown row alike.
 */
export function updateRowSets(
  workout: ClientWorkout,
  rowId: string,
  update: (sets: readonly ClientWorkoutSet[]) => readonly ClientWorkoutSet[],
): ClientWorkout {
  return updateRow(workout, rowId, (row) => ({ ...row, sets: update(row.sets) }));
}

function updateRow(
  workout: ClientWorkout,
  rowId: string,
  update: (row: ClientWorkoutExercise) => ClientWorkoutExercise,
): ClientWorkout {
  // Set edits build a new row even when its numbers stay the same, so giving back the same workout
  // is left to these two helpers.
  return patched(workout, { exercises: updateById(workout.exercises, rowId, update) });
}

/**
 * Left out, `sets` comes from the default plan for cardio or for repetitions, depending on the
 * exercise.
 */
function newRow(
  id: string,
  exercise: PickedExercise,
  sets = defaultExercisePlan(isCardioExercise(exercise)).sets,
): ClientWorkoutExercise {
  return { id, exerciseId: exercise.id, name: exercise.name, sets: setsToDo(sets) };
}

function setsToDo(sets: readonly PlannedSet[]): ClientWorkoutSet[] {
  return sets.slice(0, CLIENT_WORKOUT_LIMITS.setsPerExercise).map(setToDo);
}

function setToDo({ reps, weight, cardio }: PlannedSet): ClientWorkoutSet {
  // A set with `cardio` is stored with 0 repetitions, whatever the plan said. Naming the fields
  // one by one leaves out drops and the effort of a copied set, and `defined` keeps absent values
  // from becoming undefined keys.
  return defined({ reps: cardio ? 0 : reps, weight, cardio, done: false });
}
