import { bodyGoalDirection, type GoalDirection, valueBeforeBodyGoal } from '@/model/goals/bodyGoalProgress';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';
import { type BodyScaleModel, bodyScaleModel } from './bodyScale';
import {
  bodyMetricDefinition,
  bodyMetricPoints,
  type ShownBodyMetricKey,
  storedBodyMetricKey,
} from './compositionMetrics';
import type { BodyMetric, MetricPoint } from './metric';
import {
  fatMassNormKg,
  metricNormBand,
  muscleLossFloor,
  type NormBand,
  type NormStatus,
  normStatus,
  type PointNorm,
  pointFatMassNorms,
} from './norms';

/** A client's body-composition data; the analyses are sorted, oldest first. */
export interface BodyCompositionData {
  readonly analyses: readonly BodyCompositionAnalysis[];
  readonly goals: readonly BodyCompositionGoal[];
  readonly gender: string | null | undefined;
}

/** What a chart of one metric draws. */
export interface CompositionChart {
  readonly metric: BodyMetric<ShownBodyMetricKey>;
  readonly points: readonly MetricPoint<BodyCompositionAnalysis>[];
  readonly norm: NormBand | null;
  readonly pointNorms: ReadonlyMap<string, PointNorm> | null;
  readonly goal: { readonly value: number; readonly direction: GoalDirection } | null;
  readonly floor: ReturnType<typeof muscleLossFloor>;
}

/** The points may be those of a period; the way to the goal is that of the whole history. */
export function compositionChart(
  data: BodyCompositionData,
  key: ShownBodyMetricKey,
  points = bodyMetricPoints(data.analyses, key),
): CompositionChart {
  const goal = goalOfMetric(data, key);
  return {
    metric: bodyMetricDefinition(key),
    points,
    norm: metricNormBand(key, data.gender),
    pointNorms: key === 'fatMassKg' ? pointFatMassNorms(points, data.gender) : null,
    goal: goal ? { value: goal.value, direction: wayToGoal(data, goal).direction } : null,
    floor: muscleLossFloor(key, points),
  };
}

/** Where one analysis stands in a metric. The fat mass has a status but no scale. */
export function compositionStanding(
  data: BodyCompositionData,
  key: ShownBodyMetricKey,
  analysis: BodyCompositionAnalysis,
): { readonly scale: BodyScaleModel | null; readonly status: NormStatus | null } {
  const stored = storedBodyMetricKey(key);
  if (!stored) {
    const norm = fatMassNormKg(analysis, data.gender);
    return { scale: null, status: norm && normStatus(norm) };
  }
  const value = analysis[stored];
  if (value === undefined) return { scale: null, status: null };
  const goal = goalOfMetric(data, key);
  const scale = bodyScaleModel(stored, {
    value,
    norm: metricNormBand(key, data.gender),
    bmi: analysis.bmi,
    goal: goal?.value,
    start: goal && wayToGoal(data, goal).start,
  });
  return { scale, status: scale?.status ?? null };
}

export function goalOfMetric({ goals }: BodyCompositionData, key: ShownBodyMetricKey): BodyCompositionGoal | undefined {
  return goals.find(({ metric }) => metric === key);
}

/** It starts at the first value ever, unless the client has turned round since. */
function wayToGoal({ analyses }: BodyCompositionData, goal: BodyCompositionGoal) {
  const points = bodyMetricPoints(analyses, goal.metric);
  const first = points[0]?.value ?? null;
  const last = valueBeforeBodyGoal(goal, points);
  const directionFrom = (value: number | null) => bodyGoalDirection(goal.metric, goal.value, value);
  const direction = directionFrom(last);
  return { direction, start: directionFrom(first) === direction ? first : last };
}
