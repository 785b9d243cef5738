/*
 * Converts exercises, and the setup noted for one client on one exercise, between the app's
 * records and database rows. The writers turn app ids into database ids and take the coach's id
 * from the caller. The readers put the id prefix back and replace an unknown choice with a default
 * instead of failing. The coach's id goes into the rows but is not read back out.
 */
import { defined } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { EXERCISE_DIFFICULTIES, EXERCISE_SOURCES, type Exercise, type ExerciseSetup } from '@/model/records/exercise';
import { asId, asText, choiceIfAny, flagIfOn, textIfFilled } from './columns';

export function toExerciseRow(exercise: Exercise, coachId: string) {
  return {
    id: toDbId(exercise.id),
    coach_id: coachId,
    name: exercise.name,
    muscle_group: exercise.muscleGroup,
    equipment: exercise.equipment,
    difficulty: exercise.difficulty,
    description: exercise.description,
    source: exercise.source,
    is_bodyweight: exercise.isBodyweight,
    video_url: exercise.videoUrl ?? null,
    photo_path: exercise.photoPath ?? null,
    hidden: exercise.hidden === true,
    kind: exercise.kind ?? null,
    customized: exercise.customized === true,
  };
}

/**
 * An unknown source such as 'imported' reads as 'custom', and writing that record again stores
 * 'custom'. Only 'cardio' is known as a kind; for anything else the field is left out by defined.
 */
export function fromExerciseRow(row: Row): Exercise {
  return defined({
    id: asId('e', row['id']),
    name: asText(row['name']),
    muscleGroup: asText(row['muscle_group']),
    equipment: asText(row['equipment']),
    difficulty: choiceIfAny(EXERCISE_DIFFICULTIES, row['difficulty']) ?? 'beginner',
    description: asText(row['description']),
    source: choiceIfAny(EXERCISE_SOURCES, row['source']) ?? 'custom',
    isBodyweight: row['is_bodyweight'] === true,
    videoUrl: textIfFilled(row['video_url']),
    photoPath: textIfFilled(row['photo_path']),
    hidden: flagIfOn(row['hidden']),
    kind: choiceIfAny(['cardio'], row['kind']),
    customized: flagIfOn(row['customized']),
  });
}

/**
 * An empty updatedAt counts as missing too, hence || and not ??: the row then gets the current
 * time.
 */
export function toExerciseSetupRow(setup: ExerciseSetup, coachId: string) {
  return {
    coach_id: coachId,
    client_id: toDbId(setup.clientId),
    exercise_id: toDbId(setup.exerciseId),
    setup: setup.setup,
    updated_at: setup.updatedAt || new Date().toISOString(),
    updated_by: 'coach',
  };
}

/** The rows that a client gets don't name him, so the caller does. */
export function fromExerciseSetupRow(row: Row, clientId: string): ExerciseSetup {
  return {
    clientId,
    exerciseId: asId('e', row['exercise_id']),
    setup: asText(row['setup']),
    updatedAt: asText(row['updated_at']),
  };
}
