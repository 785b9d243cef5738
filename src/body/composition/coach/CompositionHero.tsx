/*
 * Shows one metric of the selected analysis as a hero block: the value with its change pills, its
 * standing against the norm, the chart and the period chips. It holds no state of its own: data,
 * chart, selection and period come in as props, and taps on a chart point or a period chip go back
 * out through the callbacks. The value and the changes are taken from the analyses, while the
 * chart or its empty note depends on the chart's points, so a value can stand above an empty
 * chart.
 */
import type { Ref } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { PeriodChips } from '@/body/chart/PeriodChips';
import { BodyCompositionScale, BodyCompositionScaleGap } from '@/body/composition/BodyCompositionScale';
import { MetricHero, TonePill } from '@/body/parts/MetricHero';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { previousAnalysis } from '@/model/body/analyses';
import { analysisMetricDelta, bodyMetricValue } from '@/model/body/compositionMetrics';
import { formatBodyMetricDelta, formatBodyMetricValue, formatMetricDelta, withBodyUnit } from '@/model/body/metric';
import { type BodyCompositionData, type CompositionChart, compositionStanding } from '@/model/body/metricOverview';
import { isGenderedNormMetric, metricNormBand } from '@/model/body/norms';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Chip } from '@/ui/controls/Chip';
import { ClauseDot } from '@/ui/controls/Phrase';
import './CompositionHero.css';

interface CompositionHeroProps {
  readonly ref: Ref<HTMLElement>;
  readonly data: BodyCompositionData;
  readonly chart: CompositionChart;
  readonly selected: BodyCompositionAnalysis;
  readonly months: number | null;
  /**
   * Gets undefined when the tapped index matches no point of the chart.
   */
  readonly onSelect: (analysisId: string | undefined) => void;
  readonly onPeriod: (months: number | null) => void;
  /**
   * When undefined, the chip for adding a goal is not drawn and the chart gets no goal handler.
   */
  readonly onGoal: (() => void) | undefined;
}

/** One metric of one analysis: its changes, its place in the norm, and its history. */
export function CompositionHero({
  ref,
  data,
  chart,
  selected,
  months,
  onSelect,
  onPeriod,
  onGoal,
}: CompositionHeroProps) {
  const today = useToday();
  const { analyses, gender } = data;
  const { metric, points } = chart;
  // Undefined when this analysis lacks the metric; the hero then gets null instead of a formatted
  // text.
  const value = bodyMetricValue(selected, metric.key);
  const sincePrevious = analysisMetricDelta(metric, previousAnalysis(analyses, selected), selected);
  // Index 0 is the first analysis itself, and at index 1 the first is also the one just before it,
  // so a second pill would only repeat the other. With the third analysis selected the index is 2,
  // and it is compared with `analyses[0]`. `indexOf` compares by reference: a copy of an analysis
  // gives -1 and no pill.
  const sinceFirst = analyses.indexOf(selected) >= 2 ? analysisMetricDelta(metric, analyses[0], selected) : null;
  // The two are used apart: without a scale the gap is drawn in its place, without a status only
  // its pill is left out.
  const { scale, status } = compositionStanding(data, metric.key, selected);
  // Fat mass in kilograms is singled out twice below: for the hint that the norm needs a gender,
  // and for the footnote, which quotes the band of `fatPercent`.
  const isFatMass = metric.key === 'fatMassKg';
  const hasPoints = points.length > 0;
  return (
    <MetricHero
      ref={ref}
      label={`${metric.title} · ${formatDateRu(selected.measuredOn, 'short', today)}`}
      value={value === undefined ? null : formatBodyMetricValue(metric, value)}
      unit={metric.unit}
      testId="bodycomp-hero"
      pills={
        <>
          {sincePrevious && (
            <TonePill tone={sincePrevious.tone} testId="bodycomp-hero-delta">
              {formatMetricDelta(metric, sincePrevious)} с прошлого
            </TonePill>
          )}
          {sinceFirst && (
            <TonePill testId="bodycomp-hero-first">
              {withBodyUnit(metric, formatBodyMetricDelta(metric, sinceFirst.value))} с первого
            </TonePill>
          )}
        </>
      }
    >
      <div className="bc-hero__status">
        {status && (
          <TonePill tone={status.tone} testId="bodycomp-scale-status">
            {status.text}
          </TonePill>
        )}
        {!chart.goal && onGoal && (
          <Chip size="sm" data-testid="bodycomp-goal-add" onClick={() => onGoal()}>
            + Цель
          </Chip>
        )}
      </div>
      {!gender && hasPoints && (isFatMass || isGenderedNormMetric(metric.key)) && (
        <p className="small muted" data-testid="bodycomp-norm-hint">
          Норма зависит от пола — укажите его в карточке клиента.
        </p>
      )}
      {scale ? <BodyCompositionScale scale={scale} testId="bodycomp-scale" /> : <BodyCompositionScaleGap />}
      {hasPoints ? (
        <MetricChart
          {...chart}
          selectedIndex={points.findIndex(({ analysis }) => analysis === selected)}
          showTip={false}
          testId="bodycomp-chart"
          onSelect={(index) => onSelect(points[index]?.analysis.id)}
          onGoalClick={onGoal}
        />
      ) : (
        <ChartNote testId="bodycomp-chart-empty">За этот период показатель не измерялся.</ChartNote>
      )}
      <PeriodChips months={months} testId="bodycomp-period" onChange={onPeriod} />
      {isFatMass && status && hasPoints && (
        <p className="small muted" data-testid="bodycomp-mass-norm-hint">
          Границы рассчитаны по весу каждого замера
          <ClauseDot />
          {metricNormBand('fatPercent', gender)?.text}
        </p>
      )}
    </MetricHero>
  );
}
