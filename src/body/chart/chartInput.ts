import type { MetricPoint } from '@/model/body/metric';
import type { NormBand, PointNorm } from '@/model/body/norms';
import type { GoalDirection } from '@/model/goals/bodyGoalProgress';
import type { LocalDate } from '@/model/records/values';

/** A value of any dated record: an analysis, a measurement, a workout. */
export type ChartPoint = MetricPoint<{ readonly id: string; readonly measuredOn: LocalDate }>;

interface ChartMetric {
  readonly key: string;
  readonly title: string;
  readonly unit: string;
  readonly digits: number;
}

export interface ChartGoal {
  readonly value: number;
  /** On which side of the line the target lies. */
  readonly direction: GoalDirection;
  /** False leaves that side unpainted. */
  readonly zone?: boolean | undefined;
}

/** A value under which things go wrong. */
export interface ChartFloor {
  readonly value: number;
  readonly label: string;
}

/** All that decides a chart's geometry. Every series is sorted by date. */
export interface ChartInput {
  readonly points: readonly ChartPoint[];
  readonly metric: ChartMetric;
  readonly norm?: NormBand | null | undefined;
  /** By record id; used only when every point has one. */
  readonly pointNorms?: ReadonlyMap<string, PointNorm> | null | undefined;
  readonly goal?: ChartGoal | null | undefined;
  /** The same metric on the left side of the body. */
  readonly second?: readonly ChartPoint[] | null | undefined;
  readonly floor?: ChartFloor | null | undefined;
  /** The axis and what can be selected on it, with or without a value; the line breaks where one is missing. */
  readonly timeline?: readonly ChartPoint[] | null | undefined;
  readonly roundGrid?: boolean | undefined;
  readonly showTip?: boolean | undefined;
}

/** The norm of each point in their order, or null when the chart has to do with one norm for all. */
export function normsOfPoints({ points, pointNorms }: ChartInput): PointNorm[] | null {
  const norms = points.flatMap(({ analysis }) => pointNorms?.get(analysis.id) ?? []);
  return norms.length > 0 && norms.length === points.length ? norms : null;
}
