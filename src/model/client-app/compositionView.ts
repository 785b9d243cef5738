/** What the client's body-composition screen shows of one metric over one period. */
import { filterBodySeriesByPeriod } from '@/model/body/bodyPeriods';
import {
  analysisMetricDelta,
  bodyMetricDefinition,
  bodyMetricPoints,
  type ShownBodyMetricKey,
} from '@/model/body/compositionMetrics';
import type { MetricDelta, MetricPoint } from '@/model/body/metric';
import { segmentTissueOfMetric } from '@/model/body/segments';
import type { BodyCompositionAnalysis } from '@/model/records/body';

type Analysis = BodyCompositionAnalysis;

export interface CompositionChoice {
  readonly key: ShownBodyMetricKey;
  /** Null is all the time. */
  readonly months: number | null;
  /** Without one in view, the latest is shown. */
  readonly selectedId: string | undefined;
}

export interface CompositionView {
  readonly points: readonly MetricPoint<Analysis>[];
  /** Those that can be selected. A metric with segments offers every analysis of the period, also without its value. */
  readonly choices: readonly Analysis[];
  readonly selected: Analysis;
  readonly sinceStart: { readonly from: Analysis; readonly delta: MetricDelta } | null;
}

/** The analyses are sorted, oldest first. Null without any. */
export function compositionView(analyses: readonly Analysis[], choice: CompositionChoice): CompositionView | null {
  const { key, months, selectedId } = choice;
  const latest = analyses.at(-1);
  if (!latest) return null;

  const inPeriod = (list: readonly Analysis[]) =>
    filterBodySeriesByPeriod(
      list.map((analysis) => ({ analysis })),
      months,
    ).map(({ analysis }) => analysis);
  const choices = inPeriod(
    segmentTissueOfMetric(key) ? analyses : bodyMetricPoints(analyses, key).map(({ analysis }) => analysis),
  );
  const points = bodyMetricPoints(choices, key);
  const selected = choices.find(({ id }) => id === selectedId) ?? choices.at(-1) ?? latest;
  const from = points[0]?.analysis;
  const isLater = from && choices.indexOf(selected) > choices.indexOf(from);
  const delta = isLater ? analysisMetricDelta(bodyMetricDefinition(key), from, selected) : null;
  return { points, choices, selected, sinceStart: from && delta ? { from, delta } : null };
}
