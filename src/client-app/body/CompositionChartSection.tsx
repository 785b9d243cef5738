/*
 * Draws the chosen body metric as a chart over time or, when it belongs to a tissue, as a map of
 * body parts. The metric, the period and the selected analysis are held by the caller: they come
 * in through `choice` and `view`, and taps go back through `onChoose`. Only the switch between the
 * two views is state of its own, moved by the segmented control or by a sideways swipe.
 */
import { type TouchEvent, useRef, useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { PeriodChips } from '@/body/chart/PeriodChips';
import { BodyCompositionScale, BodyCompositionScaleGap } from '@/body/composition/BodyCompositionScale';
import { SegmentBodyMap } from '@/body/composition/SegmentBodyMap';
import type { useCompositionDialogs } from '@/body/composition/useCompositionDialogs';
import { TonePill } from '@/body/parts/MetricHero';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { previousAnalysis } from '@/model/body/analyses';
import { bodyMetricDefinition, bodyMetricValue } from '@/model/body/compositionMetrics';
import { formatBodyMetricDelta, formatBodyMetricValue, withBodyUnit } from '@/model/body/metric';
import { type BodyCompositionData, compositionChart, compositionStanding } from '@/model/body/metricOverview';
import { metricNormBand } from '@/model/body/norms';
import { type SegmentTissue, segmentTissueOfMetric } from '@/model/body/segments';
import type { CompositionChoice, CompositionView } from '@/model/client-app/compositionView';
import { Chip } from '@/ui/controls/Chip';
import { ClauseDot } from '@/ui/controls/Phrase';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { BODY_METRIC_LABELS } from './bodyMetricLabels';
import './CompositionChartSection.css';

interface SectionProps {
  readonly data: BodyCompositionData;
  readonly choice: CompositionChoice;
  readonly view: CompositionView;
  readonly sheets: ReturnType<typeof useCompositionDialogs>;
  /**
   * Takes just the fields that change: the period chips send `months`, the chart and the date list
   * send `selectedId`.
   */
  readonly onChoose: (change: Partial<CompositionChoice>) => void;
}

/**
 * The least sideways travel of a finger, in CSS pixels; exactly 60 is enough.
 */
const SWIPE_PX = 60;
const VIEWS = [
  { value: 'dynamics', label: 'Динамика', testId: 'bodycomp-view-dynamics' },
  { value: 'body', label: 'По телу', testId: 'bodycomp-view-body' },
] as const;

/** One metric over time; fat and muscle also part by part of the body. */
export function CompositionChartSection(props: SectionProps) {
  // Kept when the metric changes. With 'body' chosen, a metric without a tissue falls back to the
  // chart, and the next one with a tissue shows the map again.
  const [shown, setShown] = useState<'dynamics' | 'body'>('dynamics');
  // The directions follow the order of the two buttons: a finger moving left brings the right-hand
  // view.
  const swipe = useSidewaysSwipe((toLeft) => setShown(toLeft ? 'body' : 'dynamics'));
  // Without a tissue there is nothing to switch to, so neither the control nor the touch handlers
  // are put in place.
  const tissue = segmentTissueOfMetric(props.choice.key);
  return (
    <section className="stack" data-testid="bodycomp-hero" {...(tissue && swipe)}>
      {tissue && <SegmentedControl label="Вид показателя" options={VIEWS} value={shown} onChange={setShown} />}
      {tissue && shown === 'body' ? <ByBodyPart {...props} tissue={tissue} /> : <OverTime {...props} />}
    </section>
  );
}

function OverTime({ data, choice: { key, months }, view, sheets, onChoose }: SectionProps) {
  const today = useToday();
  // The chart speaks in indexes, and this component reads them as positions in `choices`. What the
  // chart draws must therefore keep the order of `choices`, or a tap would select another
  // analysis.
  const { points, choices, selected, sinceStart } = view;
  const metric = bodyMetricDefinition(key);
  // Hands over a copy, so the call cannot reorder the points that `view` holds.
  const chart = compositionChart(data, key, [...points]);
  // Judges the selected analysis, not the newest one, so the scale and its pill follow a tap on
  // the chart.
  const { scale, status } = compositionStanding(data, key, selected);
  // The title is built from this name, so a metric that can be chosen needs its entry in the
  // labels.
  const name = BODY_METRIC_LABELS.find((label) => label.key === key)?.name;
  const showsFatMass = key === 'fatMassKg' && points.length > 0;

  // An index outside `choices` gives a bare dash. An analysis that lacks the metric still gives
  // its date, with the dash in place of the value.
  function tipLabel(index: number): string {
    const analysis = choices[index];
    if (!analysis) return '—';
    const value = bodyMetricValue(analysis, key);
    const shown = value === undefined ? '—' : withBodyUnit(metric, formatBodyMetricValue(metric, value));
    return `${formatDateRu(analysis.measuredOn, 'short', today)} · ${shown}`;
  }

  // For a metric with a tissue the chart also gets a timeline of all `choices`, with NaN where the
  // metric was not measured. Leaving those entries out would shift the positions. A measured 0
  // stays 0, because `??` replaces only null and undefined.
  return (
    <>
      <div className="row row--wrap client-chart__line">
        <h3 className="client-chart__title" data-testid="bodycomp-chart-title">
          {metric.unit ? `${name}, ${metric.unit}` : name}
        </h3>
        {sinceStart && (
          <TonePill tone={sinceStart.delta.tone} testId="bodycomp-since">
            с {formatDateRu(sinceStart.from.measuredOn, 'short', today)}:{' '}
            {formatBodyMetricDelta(metric, sinceStart.delta.value)}
          </TonePill>
        )}
        {!chart.goal && sheets.openGoal && (
          <Chip size="sm" data-testid="bodycomp-goal-add" onClick={sheets.openGoal}>
            + Цель
          </Chip>
        )}
      </div>
      {points.length > 0 ? (
        <div data-own-touches>
          <MetricChart
            {...chart}
            timeline={
              segmentTissueOfMetric(key)
                ? choices.map((analysis) => ({ analysis, value: bodyMetricValue(analysis, key) ?? Number.NaN }))
                : undefined
            }
            selectedIndex={choices.indexOf(selected)}
            tipLabel={tipLabel}
            zoneLabels={key === 'fatMassKg'}
            testId="bodycomp-chart"
            onSelect={(index) => onChoose({ selectedId: choices[index]?.id })}
            onGoalClick={sheets.openGoal}
          />
        </div>
      ) : (
        <ChartNote testId="bodycomp-chart-empty">За этот период показатель не измерялся.</ChartNote>
      )}
      {scale ? <BodyCompositionScale scale={scale} testId="bodycomp-scale" /> : <BodyCompositionScaleGap />}
      <div className="row client-chart__line">
        {status && (
          <TonePill tone={status.tone} testId="bodycomp-scale-status">
            {status.text}
          </TonePill>
        )}
      </div>
      <PeriodChips months={months} testId="bodycomp-period" onChange={(next) => onChoose({ months: next })} />
      {showsFatMass && status && (
        <p className="small muted" data-testid="bodycomp-mass-norm-hint">
          Границы рассчитаны по весу каждого замера
          <ClauseDot />
          {metricNormBand('fatPercent', data.gender)?.text}
        </p>
      )}
      {showsFatMass && !data.gender && (
        <p className="small muted" data-testid="bodycomp-norm-hint">
          Норма зависит от пола — попросите тренера указать его в карточке.
        </p>
      )}
    </>
  );
}

/**
 * Works on the same selection as the chart: the date list changes `selectedId` through `onChoose`,
 * so the chosen analysis is still selected after a switch back to the dynamics.
 */
function ByBodyPart({
  data,
  choice,
  view,
  sheets,
  tissue,
  onChoose,
}: SectionProps & { readonly tissue: SegmentTissue }) {
  const today = useToday();
  const { selected, choices } = view;
  // Searched for in all the analyses rather than in `choices`. When there is none, the date line
  // says that this is the first analysis.
  const previous = previousAnalysis(data.analyses, selected);
  // What the segments sheet starts from. The tapped zone adds its part index, so the sheet opens
  // on the tissue, analysis and period seen here.
  const opening = { initialTissue: tissue, initialSelectedId: selected.id, initialPeriod: choice.months };
  return (
    <>
      <div className="row">
        <h3 className="client-chart__title">
          {tissue === 'lean' ? 'Безжировая масса' : 'Жировая масса'}
          <br />
          <span className="small muted">по сегментам</span>
        </h3>
        <p className="small muted" data-testid="bodycomp-body-dates">
          {formatDateRu(selected.measuredOn, 'short', today)}
          {previous ? ` / ${formatDateRu(previous.measuredOn, 'short', today)}` : ' · первый анализ'}
        </p>
      </div>
      <SegmentBodyMap
        analyses={data.analyses}
        selectedId={selected.id}
        tissue={tissue}
        onZone={(initialPartIndex) => sheets.openSegments({ ...opening, initialPartIndex })}
        onAdd={sheets.addAnalysis}
      />
      <FormField label="Дата анализа">
        <Select
          value={selected.id}
          data-testid="bodycomp-body-date"
          onChange={({ target }) => onChoose({ selectedId: target.value })}
        >
          {choices.map(({ id, measuredOn }) => (
            <option key={id} value={id}>
              {formatDateRu(measuredOn)}
            </option>
          ))}
        </Select>
      </FormField>
    </>
  );
}

/** One finger, moved mostly sideways, that did not begin on the chart or on a control. */
function useSidewaysSwipe(onSwipe: (toLeft: boolean) => void) {
  // A ref rather than state, because nothing drawn depends on it and a touch should not cause a
  // render. Null means that the current touch cannot become a swipe.
  const start = useRef<{ readonly x: number; readonly y: number } | null>(null);
  return {
    onTouchStart({ touches, target }: TouchEvent) {
      // A second finger makes the length 2, which clears the start below, so a pinch never ends as
      // a swipe.
      const touch = touches.length === 1 ? touches[0] : undefined;
      // `closest` tests the target itself and then its ancestors, so a touch on an icon inside a
      // button counts as one on the button. The chart is marked with `data-own-touches` for this
      // check.
      const taken = target instanceof Element && target.closest('[data-own-touches], button, select, input, a');
      start.current = touch && !taken ? { x: touch.clientX, y: touch.clientY } : null;
    },
    onTouchEnd({ changedTouches }: TouchEvent) {
      // A lifted finger is no longer in `touches`, so its last position has to come from
      // `changedTouches`.
      const [from, touch] = [start.current, changedTouches[0]];
      // Cleared before the early return, so that one start serves one gesture at most.
      start.current = null;
      if (!from || !touch) return;
      const sideways = touch.clientX - from.x;
      // Both limits must hold. A move of 80 px left and 40 px down passes: 80 is at least 60 and
      // more than 1.5 × 40 = 60. With 60 px down, 80 is less than 90 and the move counts as
      // scrolling.
      const isSwipe = Math.abs(sideways) >= SWIPE_PX && Math.abs(sideways) > 1.5 * Math.abs(touch.clientY - from.y);
      if (isSwipe) onSwipe(sideways < 0);
    },
    // The browser cancels a touch that it takes over, for instance to scroll. No touch end follows
    // then, so the start is dropped here.
    onTouchCancel() {
      start.current = null;
    },
  };
}
