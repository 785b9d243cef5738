/*
 * Turns the trend of the chosen view into a headline with a title, a date, a value and up to two
 * pills of change, and puts the chart passed as children beneath it. For a view with two sides the
 * second trend comes in as well, and the values and changes of both are written together. It holds
 * no state: the screen computes the trends and owns the ref.
 */
import type { ReactNode, Ref } from 'react';
import { MetricHero, TonePill } from '@/body/parts/MetricHero';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { MeasurementView } from '@/model/body/measurementMetrics';
import { formatPairDeltas, type MetricTrend } from '@/model/body/measurementTrends';
import { formatBodyMetricDelta, formatBodyMetricValue, formatMetricDelta } from '@/model/body/metric';
import { MeasurementSideLegend } from './MeasurementTiles';

interface MeasurementHeroProps {
  readonly ref: Ref<HTMLElement>;
  readonly view: MeasurementView;
  readonly trend: MetricTrend;
  /** Of the left side, when the view is a limb. */
  readonly left: MetricTrend | undefined;
  readonly children: ReactNode;
}

/** The newest value of the chosen girth and its changes, above its chart. */
export function MeasurementHero({ ref, view, trend, left, children }: MeasurementHeroProps) {
  const today = useToday();
  // Both sides are formatted with the first metric, and its unit serves the whole headline.
  const [metric] = view.metrics;
  const newest = (left ? [trend, left] : [trend]).map(({ latest }) => latest);
  // A side without a point adds no date. Of two dates the later one wins, which relies on the
  // dates sorting as text in time order. With no points at all the date is undefined, and the
  // headline then gets null for its value.
  const date = newest
    .flatMap((point) => point?.analysis.measuredOn ?? [])
    .sort()
    .at(-1);
  // The left side comes second. If only the first side has a value, say 38, the text reads "38 /
  // —".
  const value = newest.map((point) => (point ? formatBodyMetricValue(metric, point.value) : '—')).join(' / ');
  // An absent change leaves this falsy, and its pill is not drawn. For a pair, one pill carries
  // two changes that may differ in tone, so it is given the neutral tone.
  const sincePrevious = left
    ? formatPairDeltas(metric, trend.sincePrevious, left.sincePrevious, true)
    : trend.sincePrevious && `${formatMetricDelta(metric, trend.sincePrevious)} ${metric.unit}`;
  const sinceFirst = left
    ? formatPairDeltas(metric, trend.sinceFirst, left.sinceFirst, false)
    : trend.sinceFirst && `${formatBodyMetricDelta(metric, trend.sinceFirst.value)} ${metric.unit}`;
  return (
    <MetricHero
      ref={ref}
      label={date ? `${view.title} · ${formatDateRu(date, 'short', today)}` : view.title}
      value={date ? value : null}
      unit={metric.unit}
      testId="measure-hero"
      pills={
        <>
          {sincePrevious && (
            <TonePill tone={left ? 'neutral' : trend.sincePrevious?.tone} testId="measure-hero-delta">
              {sincePrevious} с прошлого
            </TonePill>
          )}
          {sinceFirst && <TonePill testId="measure-hero-first">{sinceFirst} с первого</TonePill>}
        </>
      }
    >
      {left && <MeasurementSideLegend />}
      {children}
    </MetricHero>
  );
}
