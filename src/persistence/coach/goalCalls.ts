/** A client's goals, which he and his coach both set. */

import type { RestSession } from '@/core/rest/restRequest';
import { deleteByColumn, upsertRows } from '@/core/rest/writeRows';
import type { BodyCompositionGoal, ExerciseGoal } from '@/model/records/goal';
import {
  bodyCompositionGoalKey,
  exerciseGoalKey,
  fromBodyCompositionGoalRow,
  fromExerciseGoalRow,
  toBodyCompositionGoalRow,
  toExerciseGoalRow,
} from '@/persistence/rows/goalRows';
import { coachLoader } from './tableReads';

/**
 * Lists a coach's goals of two kinds and upserts or deletes them one at a time, straight in their
 * tables. Writing and deleting meet in the `key` column: the upsert names it as the conflict
 * target, and the delete computes the key from the goal's identifying fields.
 */
export const listBodyCompositionGoals = coachLoader('body_composition_goals', '', fromBodyCompositionGoalRow);
export const listExerciseGoals = coachLoader('exercise_goals', '', fromExerciseGoalRow);

export function upsertBodyCompositionGoalRow(
  goal: BodyCompositionGoal,
  coachId: string,
  session: RestSession,
): Promise<void> {
  // The conflict target is `key` and not the row's primary key, so setting a goal again under the
  // same key replaces the row instead of adding a second one.
  return upsertRows('body_composition_goals?on_conflict=key', [toBodyCompositionGoalRow(goal, coachId)], session);
}

export function deleteBodyCompositionGoalRow(
  goal: Pick<BodyCompositionGoal, 'clientId' | 'metric'>,
  session: RestSession,
): Promise<void> {
  return deleteByColumn('body_composition_goals', 'key', bodyCompositionGoalKey(goal), session);
}

export function upsertExerciseGoalRow(goal: ExerciseGoal, coachId: string, session: RestSession): Promise<void> {
  return upsertRows('exercise_goals?on_conflict=key', [toExerciseGoalRow(goal, coachId)], session);
}

export function deleteExerciseGoalRow(
  goal: Pick<ExerciseGoal, 'clientId' | 'exerciseId'>,
  session: RestSession,
): Promise<void> {
  // Client and exercise are enough to build the key, so a caller needs neither the goal's value
  // nor a row id.
  return deleteByColumn('exercise_goals', 'key', exerciseGoalKey(goal), session);
}
