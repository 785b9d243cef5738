/** A workout that a client does on his own. The ids inside its exercises keep their local form. */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { isFiniteNumber, isRecord, isText } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import type { ClientWorkout, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { EFFORTS } from '@/model/records/workout';
import { normalizeCardioMetrics } from '@/model/workouts/sets/cardio';
import { asId, asRows, choiceIfAny, dateIfValid, idIfAny, textIfAny } from './columns';

export function clientWorkoutToRow(workout: ClientWorkout, coachId: string) {
  return {
    id: toDbId(workout.id),
    coach_id: coachId,
    client_id: toDbId(workout.clientId),
    ...clientWorkoutContent(workout),
    program_id: toDbIdOrNull(workout.programId),
    day_id: toDbIdOrNull(workout.dayId),
    // Left out when unknown, so that an edit keeps the times that are stored.
    ...defined({ started_at: workout.startedAt, completed_at: workout.completedAt }),
  };
}

/** With the times that are the server's to write, for a workout that a backup brings back. */
export function toWholeClientWorkoutRow(workout: ClientWorkout, coachId: string) {
  const { createdAt, updatedAt } = workout;
  return { ...clientWorkoutToRow(workout, coachId), ...defined({ created_at: createdAt, updated_at: updatedAt }) };
}

/** The columns that the coach may correct. */
export function clientWorkoutContent(workout: ClientWorkout) {
  return { date: workout.date, exercises: cleanExercises(workout.exercises) };
}

/** Null for a row without an id, a client or a proper date. Broken exercises and sets are dropped one by one. */
export function parseClientWorkoutRow(row: Row): ClientWorkout | null {
  const date = dateIfValid(row['date']);
  if (!isText(row['id']) || !isText(row['client_id']) || !date) return null;
  return defined({
    id: asId('cw', row['id']),
    clientId: asId('c', row['client_id']),
    date,
    exercises: cleanExercises(row['exercises']),
    programId: idIfAny('p', row['program_id']),
    dayId: idIfAny('d', row['day_id']),
    createdAt: textIfAny(row['created_at']),
    updatedAt: textIfAny(row['updated_at']),
    startedAt: textIfAny(row['started_at']),
    completedAt: textIfAny(row['completed_at']),
  });
}

function cleanExercises(value: unknown): ClientWorkout['exercises'] {
  return asRows(value).flatMap(({ id, exerciseId, name, sets }) =>
    isText(id) && isText(exerciseId) && isText(name) ? [{ id, exerciseId, name, sets: cleanSets(sets) }] : [],
  );
}

function cleanSets(value: unknown): ClientWorkoutSet[] {
  return asRows(value).flatMap(({ reps, weight, done, effort, cardio }) => {
    if (!isFiniteNumber(reps) || typeof done !== 'boolean') return [];
    return defined({
      reps,
      weight: isFiniteNumber(weight) ? weight : undefined,
      done,
      effort: choiceIfAny(EFFORTS, effort),
      cardio: isRecord(cardio) ? (normalizeCardioMetrics(cardio) ?? {}) : undefined,
    });
  });
}
