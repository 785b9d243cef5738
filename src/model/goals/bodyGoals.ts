import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber, isOneOf, isRecord, isText } from '@/core/narrow';
import {
  bodyMetricDefinition,
  getBodyCompositionMetric,
  type ShownBodyMetricKey,
} from '@/model/body/compositionMetrics';
import { type BodyMetric, formatBodyMetricValue, isBodyMetricInRange, type MetricPoint } from '@/model/body/metric';
import { BODY_METRIC_KEYS, type BodyMetricKey, type BodyRecord } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';
import { goalList } from './goalList';

type Goals = readonly BodyCompositionGoal[];

export type GoalDirection = 'up' | 'down';

const keyOf = (clientId: string, metric: BodyMetricKey) => `${clientId}:${metric}`;
const list = goalList(normalizeBodyGoal, (goal) => keyOf(goal.clientId, goal.metric));

export function normalizeBodyGoal(raw: unknown): BodyCompositionGoal | null {
  if (!isRecord(raw)) return null;
  const { clientId, metric, value, updatedAt } = raw;
  if (!isOneOf(BODY_METRIC_KEYS, metric) || !isText(clientId) || !clientId || !isFiniteNumber(value)) return null;
  const definition = getBodyCompositionMetric(metric);
  const rounded = roundTo(value, definition.digits);
  if (!isBodyMetricInRange(definition, rounded)) return null;
  return { clientId, metric, value: rounded, updatedAt: isText(updatedAt) ? updatedAt : '' };
}

export function normalizeBodyGoals(raw: unknown): BodyCompositionGoal[] {
  return list.read(raw);
}

export function withBodyGoal(goals: Goals, goal: BodyCompositionGoal): Goals {
  return list.put(goals, goal);
}

export function withoutBodyGoal(goals: Goals, clientId: string, metric: BodyMetricKey): Goals {
  return list.drop(goals, keyOf(clientId, metric));
}

export function mergeBodyGoalsFromServer(current: Goals, server: unknown): Goals {
  return list.merge(current, server);
}

/** Weight has no better direction of its own: the target shows which way the client wants to go. */
export function bodyGoalDirection(key: BodyMetricKey, target: number, current: number | null): GoalDirection {
  const { better } = getBodyCompositionMetric(key);
  if (better !== 'neutral') return better;
  return current !== null && target > current ? 'up' : 'down';
}

/** Where the client stood when he set the goal, or first after it. The points are sorted, oldest first. */
export function valueBeforeBodyGoal(
  { updatedAt }: BodyCompositionGoal,
  points: readonly MetricPoint<Pick<BodyRecord, 'measuredOn' | 'createdAt'>>[],
): number | null {
  const setOn = updatedAt.slice(0, 10);
  const isEarlier = ({ measuredOn, createdAt }: Pick<BodyRecord, 'measuredOn' | 'createdAt'>) =>
    measuredOn < setOn || (measuredOn === setOn && createdAt <= updatedAt);
  return (points.findLast(({ analysis }) => isEarlier(analysis)) ?? points[0])?.value ?? null;
}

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
  const amount = Number.isInteger(value) ? String(value) : formatBodyMetricValue(definition, value);
  return definition.unit ? `${amount} ${definition.unit}` : amount;
}
