/*
 * Sums up the newest analysis on a card: its date and device, three figures with their change
 * since the analysis before, and a small chart. The chart starts with the first preferred metric
 * that has at least two points, and a press on a tile switches it. The charted metric is also
 * passed to `onOpen`, so the full view can start with the same one. Without analyses the card
 * shrinks to an invitation to add one.
 */
import { useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { byClientMark } from '@/body/parts/BodyRecordRow';
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { SectionActions, SectionEmpty } from '@/body/parts/SectionActions';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatAnalysisCount } from '@/model/body/analyses';
import { analysisMetricDelta, getBodyCompositionMetric } from '@/model/body/compositionMetrics';
import { formatBodyMetricValue, formatMetricDelta, rawBodyMetricPoints, seriesCaption } from '@/model/body/metric';
import { type BodyCompositionData, type CompositionChart, compositionChart } from '@/model/body/metricOverview';
import type { BodyMetricKey } from '@/model/records/body';
import { Badge } from '@/ui/controls/Badge';
import { phrase } from '@/ui/controls/Phrase';
import type { IconName } from '@/ui/icons/iconSet';
import { SectionCard } from '@/ui/layout/SectionCard';

/**
 * The order here is the order of the tiles. `map` also passes the index and the array, so
 * getBodyCompositionMetric must not take a second parameter that these could fill by mistake.
 */
const SECTION_KPI_METRICS = ['weightKg', 'fatPercent', 'muscleMassKg'].map(getBodyCompositionMetric);
/**
 * The order of the search for the first chart, which differs from the order of the tiles.
 */
const SECTION_CHART_PREFERENCE: readonly BodyMetricKey[] = ['fatPercent', 'weightKg', 'muscleMassKg'];

interface BodyCompositionSectionProps extends BodyCompositionData {
  readonly icon?: IconName | undefined;
  /** With the metric that is charted here, if any. */
  readonly onOpen: (metric: BodyMetricKey | undefined) => void;
  readonly onAdd?: (() => void) | undefined;
}

/** The newest analysis at a glance, in the coach's card of a client. */
export function BodyCompositionSection(props: BodyCompositionSectionProps) {
  const today = useToday();
  const { analyses, icon = 'bodyFat', onOpen, onAdd } = props;
  // Null until a tile is pressed; from then on the pressed metric wins over the preference, even
  // if it has fewer than two points.
  const [pressed, setPressed] = useState<BodyMetricKey | null>(null);
  // Counts on `analyses` being ordered oldest first. With a single analysis `previous` is
  // undefined and the tiles say that it is the first.
  const latest = analyses.at(-1);
  const previous = analyses.at(-2);
  // Shared by the empty and the full card, which add their own button labels.
  const add = { testId: 'bodycomp-section-add', onClick: onAdd };
  // Stands below the hooks of this component, because React needs them called in the same order at
  // each render, with or without analyses.
  if (!latest) {
    return (
      <SectionCard icon={icon} title="Состав тела" level={4} testId="bodycomp-section">
        <SectionEmpty text="PDF из InBody, Tanita или Medass" add={{ ...add, label: 'PDF' }} testId="bodycomp-empty" />
      </SectionCard>
    );
  }

  // With fatPercent in one analysis and weightKg in three, weightKg is charted. If no metric has
  // two points the result is undefined: the chart is left out, the tiles get no click handler, and
  // `onOpen` receives undefined.
  const charted = pressed ?? SECTION_CHART_PREFERENCE.find((key) => rawBodyMetricPoints(analyses, key).length >= 2);
  // Trimmed so that a device of mere spaces does not leave a lone separator in the line.
  const device = latest.device.trim();
  // The chart is keyed by its metric, so a switch mounts it anew and its selection starts again at
  // the last point; without the key, an index picked for one metric would carry over to another.
  return (
    <SectionCard
      icon={icon}
      title="Состав тела"
      level={4}
      badge={<Badge testId="bodycomp-count">{formatAnalysisCount(analyses.length)}</Badge>}
      testId="bodycomp-section"
    >
      <div className="stack">
        <p className="small muted" data-testid="bodycomp-last">
          Последний анализ — {formatDateRu(latest.measuredOn, 'short', today)}
          {device && phrase(` · ${device}`)}
          {phrase(byClientMark(latest, 'coach', 'загрузил'))}
        </p>
        <MetricTiles columns={3} label={charted && 'Показатель графика'}>
          {SECTION_KPI_METRICS.map((metric) => {
            // Read straight from the record; undefined becomes null for the figure, while 0 stays
            // a value.
            const value = latest[metric.key];
            // Compares with the analysis directly before, even if the metric is missing there; in
            // that case no older value is searched for here.
            const delta = analysisMetricDelta(metric, previous, latest);
            return (
              <MetricTile
                key={metric.key}
                label={metric.label}
                pressed={metric.key === charted}
                data-testid={`bodycomp-kpi-${metric.key}`}
                onClick={charted && (() => setPressed(metric.key))}
              >
                <TileFigure
                  value={value === undefined ? null : formatBodyMetricValue(metric, value)}
                  unit={metric.unit}
                  note={delta ? formatMetricDelta(metric, delta) : previous ? '—' : 'первый'}
                  tone={delta?.tone}
                />
              </MetricTile>
            );
          })}
        </MetricTiles>
        {charted && <SectionChart key={charted} chart={compositionChart(props, charted)} />}
        <SectionActions
          add={{ ...add, label: 'Загрузить PDF' }}
          open={{ label: 'Открыть графики', testId: 'bodycomp-open', onClick: () => onOpen(charted) }}
        />
      </div>
    </SectionCard>
  );
}

function SectionChart({ chart }: { readonly chart: CompositionChart }) {
  const today = useToday();
  // Infinity stands for "the last point": cut down by `Math.min`, it gives index 3 for four
  // points. So the selection follows newly added points until one is picked, and a picked index
  // stays in range if the series gets shorter.
  const [selected, setSelected] = useState(Number.POSITIVE_INFINITY);
  const { metric, points } = chart;
  // The test for two points also guards the index, which would be -1 for an empty series. One
  // point and none get different notes.
  return (
    <>
      <p className="small muted" data-testid="bodycomp-spark-caption">
        {seriesCaption(metric, points, today)}
      </p>
      {points.length >= 2 ? (
        <MetricChart
          {...chart}
          selectedIndex={Math.min(selected, points.length - 1)}
          testId="bodycomp-spark"
          onSelect={setSelected}
        />
      ) : (
        <ChartNote testId="bodycomp-spark-empty">
          {points.length === 1 ? 'Одно измерение — график появится после второго' : 'В анализах не указано'}
        </ChartNote>
      )}
    </>
  );
}
