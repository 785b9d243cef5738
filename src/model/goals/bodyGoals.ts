/*
 * Keeps the list of body goals, at most one for each client and metric. What is particular to
 * these goals, the check of raw data and the key, is given to goalList, and the exported functions
 * pass through to it. Edits return a list and leave the one they were given untouched.
 */
import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber, isOneOf, isRecord, isText } from '@/core/narrow';
import { getBodyCompositionMetric } from '@/model/body/compositionMetrics';
import { isBodyMetricInRange } from '@/model/body/metric';
import { BODY_METRIC_KEYS, type BodyMetricKey } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';
import { goalList } from './goalList';

type Goals = readonly BodyCompositionGoal[];

const keyOf = (clientId: string, metric: BodyMetricKey) => `${clientId}:${metric}`;
/**
 * This runs while the module loads and may name normalizeBodyGoal before its definition, because
 * function declarations are hoisted; a const arrow function would fail here.
 */
const list = goalList(normalizeBodyGoal, (goal) => keyOf(goal.clientId, goal.metric));

export function normalizeBodyGoal(raw: unknown): BodyCompositionGoal | null {
  if (!isRecord(raw)) return null;
  const { clientId, metric, value, updatedAt } = raw;
  if (!isOneOf(BODY_METRIC_KEYS, metric) || !isText(clientId) || !clientId || !isFiniteNumber(value)) return null;
  const definition = getBodyCompositionMetric(metric);
  // Rounding precedes the range check, so the value tested is the very one stored.
  const rounded = roundTo(value, definition.digits);
  if (!isBodyMetricInRange(definition, rounded)) return null;
  return { clientId, metric, value: rounded, updatedAt: isText(updatedAt) ? updatedAt : '' };
}

export function normalizeBodyGoals(raw: unknown): BodyCompositionGoal[] {
  return list.read(raw);
}

/**
 * The goal is normalized again: an invalid one leaves the list as it was, a valid one replaces its
 * predecessor and goes to the end.
 */
export function withBodyGoal(goals: Goals, goal: BodyCompositionGoal): Goals {
  return list.put(goals, goal);
}

export function withoutBodyGoal(goals: Goals, clientId: string, metric: BodyMetricKey): Goals {
  return list.drop(goals, keyOf(clientId, metric));
}

export function mergeBodyGoalsFromServer(current: Goals, server: unknown): Goals {
  return list.merge(current, server);
}
