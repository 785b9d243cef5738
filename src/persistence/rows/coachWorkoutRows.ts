/** The coach's own workout is stored whole; its date, time and length stand in columns too, for the busy times. */

import { defined } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isRecord } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import type { CoachWorkout, CoachWorkoutMemory } from '@/model/records/coachWorkout';
import { normalizeCoachWorkouts } from '@/model/workouts/coach/normalizeCoachWorkouts';
import { asText, numberIfAny } from './columns';

export function toCoachWorkoutRow(workout: CoachWorkout, coachId: string) {
  return {
    id: toDbId(workout.id),
    coach_id: coachId,
    date: workout.date,
    time: workout.time,
    duration_min: (workout.durationHours ?? 1) * 60,
    status: workout.status,
    content: workout,
  };
}

/** One damaged row fails them all: left out silently, the workout would be deleted by the next save. */
export function fromCoachWorkoutRows(rows: readonly Row[]): CoachWorkout[] {
  return normalizeCoachWorkouts(rows.map(storedWorkout));
}

export function toCoachWorkoutSettingsRow(memory: CoachWorkoutMemory, coachId: string) {
  return { coach_id: coachId, content: memory };
}

function storedWorkout(row: Row): unknown {
  const { id, content, date, time, status } = row;
  if (!isRecord(content) || toDbId(asText(content['id'])) !== id) {
    throw new Error('Не удалось проверить личную тренировку. Обновите данные.');
  }
  const minutes = numberIfAny(row['duration_min']) ?? 60;
  const durationHours = minutes === 60 ? undefined : minutes / 60;
  return defined({ ...content, date, time: asText(time).slice(0, 5), status, durationHours });
}
