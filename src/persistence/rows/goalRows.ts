/*
 * Converts three sorts of goal between records and rows: a client's body goal, a client's goal for
 * an exercise and the coach's goal for a month. The two client goals carry a text key built from
 * database ids, which callers can also compute from a part of a goal. Their readers answer null
 * for a row they can't use, so callers must filter; the reader for the month has no such case.
 */
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { BODY_METRIC_KEYS } from '@/model/records/body';
import {
  type BodyCompositionGoal,
  type CoachMonthGoal,
  EXERCISE_GOAL_METRICS,
  type ExerciseGoal,
} from '@/model/records/goal';
import { asId, asNumber, asText, choiceIfAny, columnName, numberIfAny } from './columns';

/**
 * The key and the metric column both go through columnName, so they agree on the spelling.
 */
export function bodyCompositionGoalKey(goal: Pick<BodyCompositionGoal, 'clientId' | 'metric'>): string {
  return `${toDbId(goal.clientId)}:${columnName(goal.metric)}`;
}

export function toBodyCompositionGoalRow(goal: BodyCompositionGoal, coachId: string) {
  return {
    key: bodyCompositionGoalKey(goal),
    coach_id: coachId,
    client_id: toDbId(goal.clientId),
    metric: columnName(goal.metric),
    value: goal.value,
    updated_at: goal.updatedAt,
  };
}

/** Null for an unknown metric or a value that is no number. */
export function fromBodyCompositionGoalRow(row: Row): BodyCompositionGoal | null {
  // The stored metric is a column name, so the record's key is found by converting each known key
  // and comparing, not by converting back.
  const metric = BODY_METRIC_KEYS.find((key) => columnName(key) === row['metric']);
  const value = numberIfAny(row['value']);
  // Compared with undefined, not tested for truth, so a goal of 0 is kept.
  if (metric === undefined || value === undefined) return null;
  return { clientId: asId('c', row['client_id']), metric, value, updatedAt: asText(row['updated_at']) };
}

/** The metric is no part of the key: a client has one goal for an exercise. */
export function exerciseGoalKey(goal: Pick<ExerciseGoal, 'clientId' | 'exerciseId'>): string {
  return `${toDbId(goal.clientId)}:${toDbId(goal.exerciseId)}`;
}

/**
 * The metric is stored as the record spells it, without columnName, and so the reader can look it
 * up directly in EXERCISE_GOAL_METRICS.
 */
export function toExerciseGoalRow(goal: ExerciseGoal, coachId: string) {
  return {
    key: exerciseGoalKey(goal),
    coach_id: coachId,
    client_id: toDbId(goal.clientId),
    exercise_id: toDbId(goal.exerciseId),
    metric: goal.metric,
    value: goal.value,
    updated_at: goal.updatedAt,
  };
}

/** Null for an unknown metric or a value that is no number. */
export function fromExerciseGoalRow(row: Row): ExerciseGoal | null {
  const metric = choiceIfAny(EXERCISE_GOAL_METRICS, row['metric']);
  const value = numberIfAny(row['value']);
  if (metric === undefined || value === undefined) return null;
  return {
    clientId: asId('c', row['client_id']),
    exerciseId: asId('e', row['exercise_id']),
    metric,
    value,
    updatedAt: asText(row['updated_at']),
  };
}

/**
 * This row has no key column and no client: the coach and the month are what tell it apart.
 */
export function toCoachMonthGoalRow(goal: CoachMonthGoal, coachId: string) {
  return {
    coach_id: coachId,
    month: goal.month,
    amount: goal.amount,
    updated_at: goal.updatedAt || new Date().toISOString(),
  };
}

export function fromCoachMonthGoalRow(row: Row): CoachMonthGoal {
  return { month: asText(row['month']), amount: asNumber(row['amount']), updatedAt: asText(row['updated_at']) };
}
