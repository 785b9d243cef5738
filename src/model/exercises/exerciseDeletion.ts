import type { AppState } from '@/model/records/appState';
import type { Program } from '@/model/records/program';

/** Only an own exercise that nothing uses is deleted; a `blocked` and a `builtin` one are hidden. */
export type ExerciseDeletionMode = 'delete' | 'blocked' | 'builtin';

export interface ExerciseUsage {
  readonly executions: number;
  readonly sets: number;
  readonly programDays: number;
  /** In what clients do alone; null while the device doesn't know. */
  readonly byClients: boolean | null;
}

type References = readonly { readonly exerciseId: string }[];

/** Everywhere in the coach's document, his own workouts included: this is the count that decides a deletion. */
export function exerciseUsageInState(
  state: Pick<AppState, 'programs' | 'exerciseExecutions' | 'workoutSets' | 'coachWorkouts' | 'clientOwnWorkouts'>,
  exerciseId: string,
): ExerciseUsage {
  let { executions, sets, programDays } = exerciseUsage(
    exerciseId,
    state.programs,
    state.exerciseExecutions,
    state.workoutSets,
  );
  for (const workout of state.coachWorkouts) {
    executions += countReferences(workout.executions, exerciseId);
    sets += countReferences(workout.sets, exerciseId);
  }
  const byClients = state.clientOwnWorkouts.some(({ exercises }) => countReferences(exercises, exerciseId) > 0);
  return { executions, sets, programDays, byClients };
}

function exerciseUsage(
  exerciseId: string,
  programs: readonly Program[],
  executions: References,
  sets: References,
): Omit<ExerciseUsage, 'byClients'> {
  const days = programs.flatMap((program) => program.days);
  return {
    executions: countReferences(executions, exerciseId),
    sets: countReferences(sets, exerciseId),
    programDays: days.filter((day) => countReferences(day.exercises, exerciseId) > 0).length,
  };
}

// Asked once before a deletion: one pass costs less than an index of all sets would.
function countReferences(records: References, exerciseId: string): number {
  return records.reduce((count, record) => (record.exerciseId === exerciseId ? count + 1 : count), 0);
}

function isExerciseUsed(usage: ExerciseUsage): boolean {
  return usage.executions > 0 || usage.sets > 0 || usage.programDays > 0 || usage.byClients === true;
}

export function exerciseDeletionMode(isBuiltin: boolean, usage: ExerciseUsage): ExerciseDeletionMode {
  if (isBuiltin) return 'builtin';
  return isExerciseUsed(usage) ? 'blocked' : 'delete';
}
