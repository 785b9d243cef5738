/*
 * Turns confirmed workouts into records that are ready to store: a session for each workout, an
 * execution for each written exercise, a record for each set, and the exercises still to be
 * created. Nothing is stored or validated here; dates and numbers are used as they come, and ids
 * come from the caller's `makeId`. New exercises are shared across all workouts of the call, while
 * the numbering of sets starts again in each workout.
 */
import { defined } from '@/core/fields';
import type { MakeId } from '@/model/programs/newProgram';
import type { Exercise } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { normalizeNotebookExerciseName } from './notebookMatching';
import { type KeptExercise, type KeptWorkout, NEW_EXERCISE_OPTION, newExerciseName } from './notebookReview';

interface NotebookRecords {
  /** Those that the library lacks, one for each name. */
  readonly exercises: readonly Exercise[];
  readonly sessions: readonly Session[];
  readonly executions: readonly ExerciseExecution[];
  readonly sets: readonly WorkoutSet[];
}

/** The confirmed workouts as held sessions that no package pays for. */
export function buildNotebookRecords(kept: readonly KeptWorkout[], clientId: string, makeId: MakeId): NotebookRecords {
  const made = new Map<string, Exercise>();
  const sessions: Session[] = [];
  const executions: ExerciseExecution[] = [];
  const sets: WorkoutSet[] = [];

  // A choice from the library is already an id. For a new exercise the normalised name is the key,
  // so a second spelling gets the id made for the first, and `makeId` runs only when the key is
  // missing.
  function exerciseIdOf(exercise: KeptExercise): string {
    if (exercise.choice !== NEW_EXERCISE_OPTION) return exercise.choice;
    const name = newExerciseName(exercise);
    const key = normalizeNotebookExerciseName(name);
    const own = made.get(key) ?? newExercise(makeId('e'), name);
    made.set(key, own);
    return own.id;
  }

  for (const workout of kept) {
    const sessionId = makeId('se');
    sessions.push(heldSession(sessionId, clientId, workout));
    // An exercise may be written twice on a page. Its sets are numbered on: readers keep one set for each index.
    const setCounts = new Map<string, number>();
    for (const [exerciseIndex, exercise] of workout.exercises.entries()) {
      const exerciseId = exerciseIdOf(exercise);
      // With 3 sets and later 2 of the same exercise, the first round sees 0 and the second sees
      // 3, which gives the indexes 0 to 2 and 3 to 4.
      const before = setCounts.get(exerciseId) ?? 0;
      setCounts.set(exerciseId, before + exercise.sets.length);
      // Pushed even without sets, so that a line with nothing but a note is kept.
      executions.push({ id: makeId('ee'), sessionId, exerciseId, exerciseIndex, ...asWritten(exercise) });
      for (const [at, set] of exercise.sets.entries()) {
        // The set's weight, repetitions and drops are spread first, so the fields after them win.
        sets.push({
          ...set,
          id: makeId('ws'),
          sessionId,
          exerciseId,
          setIndex: before + at,
          effort: 2,
          techniqueStatus: 'good',
          completedAt: `${workout.date}T00:00:00.000Z`,
          approximateTiming: true,
        });
      }
    }
  }
  return { exercises: [...made.values()], sessions, executions, sets };
}

/**
 * An empty name leaves `notebookName` out, and learnedNotebookMatches then learns nothing from it.
 * Spreading `false` adds no keys, so an exercise without sets has neither a plan nor the manual
 * mark.
 */
function asWritten({ name, unparsed, sets }: KeptExercise) {
  return {
    ...defined({ exerciseName: name, notebookName: name || undefined, note: unparsed.join(' ') || undefined }),
    ...(sets.length > 0 && { plan: { sets }, completedManually: true }),
  };
}

function heldSession(id: string, clientId: string, { date, title, solo }: KeptWorkout): Session {
  return {
    id,
    clientId,
    programId: null,
    dayId: null,
    date,
    time: '00:00',
    status: solo ? 'solo' : 'done',
    comment: title,
    sessionType: null,
    contractId: null,
    fromNotebook: true,
  };
}

/**
 * `source` matters for later imports: matchNotebookExercise takes a custom exercise whose name is
 * the written one only after better fits have failed.
 */
function newExercise(id: string, name: string): Exercise {
  return {
    id,
    name,
    muscleGroup: 'Другое',
    equipment: 'Без оборудования',
    difficulty: 'beginner',
    description: '',
    source: 'custom',
    isBodyweight: false,
  };
}
