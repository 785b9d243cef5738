/*
 * Judges a body goal: which way the value should move, where the client began, whether the target
 * is reached and how much is left. The functions share no state; the direction is worked out
 * separately and handed to bodyGoalProgress.
 */
import { roundTo } from '@/core/arithmetic';
import {
  bodyMetricDefinition,
  getBodyCompositionMetric,
  type ShownBodyMetricKey,
} from '@/model/body/compositionMetrics';
import { type BodyMetric, formatBodyMetricValue, type MetricPoint } from '@/model/body/metric';
import type { BodyMetricKey, BodyRecord } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';

export type GoalDirection = 'up' | 'down';

/** Weight has no better direction of its own: the target shows which way the client wants to go. */
export function bodyGoalDirection(key: BodyMetricKey, target: number, current: number | null): GoalDirection {
  const { better } = getBodyCompositionMetric(key);
  if (better !== 'neutral') return better;
  // With no current value, or one equal to the target, a neutral metric counts as going down.
  return current !== null && target > current ? 'up' : 'down';
}

/** Where the client stood when he set the goal, or first after it. The points are sorted, oldest first. */
export function valueBeforeBodyGoal(
  { updatedAt }: BodyCompositionGoal,
  points: readonly MetricPoint<Pick<BodyRecord, 'measuredOn' | 'createdAt'>>[],
): number | null {
  const setOn = updatedAt.slice(0, 10);
  // On the day the goal was set the time of entry decides: for a goal of 12:00, a record entered
  // at 15:00 that day is not earlier.
  const isEarlier = ({ measuredOn, createdAt }: Pick<BodyRecord, 'measuredOn' | 'createdAt'>) =>
    measuredOn < setOn || (measuredOn === setOn && createdAt <= updatedAt);
  return (points.findLast(({ analysis }) => isEarlier(analysis)) ?? points[0])?.value ?? null;
}

/**
 * The direction is passed in, since deriving it from the current weight would flip it on success:
 * 69 kg against a target of 70 would turn from reached on the way down to unreached on the way up.
 * Going down from 72.5, 2.5 remain; past the target it is 0, never negative.
 */
export function bodyGoalProgress(
  key: BodyMetricKey,
  target: number,
  current: number,
  direction: GoalDirection,
): { readonly reached: boolean; readonly remaining: number } {
  const reached = direction === 'down' ? current <= target : current >= target;
  const { digits } = getBodyCompositionMetric(key);
  return { reached, remaining: reached ? 0 : roundTo(Math.abs(target - current), digits) };
}

/** «70 кг», «12,5 %». */
export function formatBodyGoalValue(
  metric: ShownBodyMetricKey | Pick<BodyMetric, 'digits' | 'unit'>,
  value: number,
): string {
  const definition = typeof metric === 'string' ? bodyMetricDefinition(metric) : metric;
  // Whole values bypass the metric's formatter, so its number of digits does not touch them.
  const amount = Number.isInteger(value) ? String(value) : formatBodyMetricValue(definition, value);
  return definition.unit ? `${amount} ${definition.unit}` : amount;
}
