/*
 * Keeps one goal per client and exercise, and measures results against it. Raw data, whether
 * stored or from the server, becomes a goal only through normalizeExerciseGoal, which takes digits
 * and limits from the metric table. The list handling is goalList's; progress and formatting read
 * the same table, so a metric's rules are changed in one place.
 */
import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber, isOneOf, isRecord, isText } from '@/core/narrow';
import { formatNumberRu } from '@/core/text/numbers';
import { formatBodyMetricValue, isBodyMetricInRange } from '@/model/body/metric';
import { EXERCISE_GOAL_METRICS, type ExerciseGoal, type ExerciseGoalMetric } from '@/model/records/goal';
import { goalList } from './goalList';

type Goals = readonly ExerciseGoal[];

interface ExerciseGoalMetricDefinition {
  readonly title: string;
  readonly unit: string;
  readonly digits: number;
  readonly min: number;
  readonly max: number;
  readonly better: 'higher' | 'lower';
}

/**
 * With assist less is better, and its minimum of 0 allows the goal of doing without help. The
 * other two grow towards their targets.
 */
export const EXERCISE_GOAL_METRIC_TABLE: Readonly<Record<ExerciseGoalMetric, ExerciseGoalMetricDefinition>> = {
  weight: { title: 'Лучший вес', unit: 'кг', digits: 1, min: 0.5, max: 500, better: 'higher' },
  reps: { title: 'Повторы', unit: 'повт.', digits: 0, min: 1, max: 1000, better: 'higher' },
  assist: { title: 'Помощь тренажёра', unit: 'кг', digits: 1, min: 0, max: 200, better: 'lower' },
};

// The metric is no part of the key: a goal in repetitions replaces one in kilograms.
const keyOf = (clientId: string, exerciseId: string) => `${clientId}:${exerciseId}`;
const list = goalList(normalizeExerciseGoal, (goal) => keyOf(goal.clientId, goal.exerciseId));

/**
 * Gives null for anything unusable, and goalList then skips it. The value is rounded before the
 * limits apply: 12.4 repetitions become 12, while 0.4 becomes 0 and is refused for being under 1.
 * A missing updatedAt does not cost the goal its place.
 */
export function normalizeExerciseGoal(raw: unknown): ExerciseGoal | null {
  if (!isRecord(raw)) return null;
  const { clientId, exerciseId, metric, value, updatedAt } = raw;
  if (!isText(clientId) || !clientId || !isText(exerciseId) || !exerciseId) return null;
  if (!isOneOf(EXERCISE_GOAL_METRICS, metric) || !isFiniteNumber(value)) return null;
  const definition = EXERCISE_GOAL_METRIC_TABLE[metric];
  const rounded = roundTo(value, definition.digits);
  if (!isBodyMetricInRange(definition, rounded)) return null;
  return { clientId, exerciseId, metric, value: rounded, updatedAt: isText(updatedAt) ? updatedAt : '' };
}

export function normalizeExerciseGoals(raw: unknown): ExerciseGoal[] {
  return list.read(raw);
}

export function withExerciseGoal(goals: Goals, goal: ExerciseGoal): Goals {
  return list.put(goals, goal);
}

export function withoutExerciseGoal(goals: Goals, clientId: string, exerciseId: string): Goals {
  return list.drop(goals, keyOf(clientId, exerciseId));
}

/**
 * When the server sends the same goals, in whatever order, the current array itself comes back, so
 * a comparison by identity sees no change.
 */
export function mergeExerciseGoalsFromServer(current: Goals, server: unknown): Goals {
  return list.merge(current, server);
}

/**
 * The achieved numbers must be in the goal's own metric. For a weight goal of 100, results of 80
 * and 92.5 give a best of 92.5 with 7.5 remaining; for an assist goal of 10, results of 25 and 15
 * give a best of 15 with 5 remaining.
 */
export function exerciseGoalProgress(
  goal: Pick<ExerciseGoal, 'metric' | 'value'>,
  achieved: readonly number[],
): { readonly best: number; readonly reached: boolean; readonly remaining: number } | null {
  // Without results Math.max would give minus infinity and Math.min infinity, so there is no
  // progress to report.
  if (achieved.length === 0) return null;
  const { better, digits } = EXERCISE_GOAL_METRIC_TABLE[goal.metric];
  const best = better === 'lower' ? Math.min(...achieved) : Math.max(...achieved);
  const reached = better === 'lower' ? best <= goal.value : best >= goal.value;
  return { best, reached, remaining: reached ? 0 : roundTo(Math.abs(goal.value - best), digits) };
}

export function formatExerciseGoalValue(metric: ExerciseGoalMetric, value: number): string {
  const definition = EXERCISE_GOAL_METRIC_TABLE[metric];
  // Whole values skip the metric's digits, as in formatBodyGoalValue, but go through
  // formatNumberRu instead of String.
  const amount = Number.isInteger(value) ? formatNumberRu(value) : formatBodyMetricValue(definition, value);
  return `${amount} ${definition.unit}`;
}
