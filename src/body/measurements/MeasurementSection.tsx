/*
 * Sums up the measurements in a card: the newest value of a few girths with their changes, then
 * either the last photos taken or, if there are none, a chart of one girth. Without measurements
 * the card shrinks to a short text and the add action. The list arrives sorted, and the code
 * depends on that to find the newest records from its end. The photo block and the chart are
 * components with state of their own, while opening and adding are left to the caller.
 */
import { useState } from 'react';
import { MetricChart } from '@/body/chart/MetricChart';
import { type BodyRole, byClientMark } from '@/body/parts/BodyRecordRow';
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { SectionActions, SectionEmpty } from '@/body/parts/SectionActions';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { type MeasurementMetric, measurementMetric } from '@/model/body/measurementMetrics';
import { hasMeasurementPhotos, listMeasurementPhotoPaths } from '@/model/body/measurementPhotos';
import {
  type MetricTrend,
  metricTrend,
  pluralMeasurements,
  SECTION_MEASUREMENT_KEYS,
} from '@/model/body/measurementTrends';
import { formatBodyMetricValue, formatMetricDelta, seriesCaption } from '@/model/body/metric';
import type { BodyMeasurement } from '@/model/records/body';
import { Badge } from '@/ui/controls/Badge';
import type { IconName } from '@/ui/icons/iconSet';
import { SectionCard } from '@/ui/layout/SectionCard';
import { MeasurementPhotoStrip, MeasurementPhotoViewer, type ViewedPhoto } from './MeasurementPhoto';

interface MeasurementSectionProps {
  /** Sorted, oldest first. */
  readonly measurements: readonly BodyMeasurement[];
  readonly role: BodyRole;
  readonly icon?: IconName | undefined;
  readonly onOpen: () => void;
  /**
   * May be missing; the add action then carries an undefined handler into the empty card and the
   * actions alike.
   */
  readonly onAdd?: (() => void) | undefined;
}

/** The newest girths at a glance, with the newest photos or else a chart. */
export function MeasurementSection({ measurements, role, icon = 'scale', onOpen, onAdd }: MeasurementSectionProps) {
  const today = useToday();
  const latest = measurements.at(-1);
  // Shared by the empty and the filled card, so both use one test id. The coach's empty card only
  // replaces the label with a shorter one.
  const add = { label: 'Добавить замер', testId: 'measure-section-add', onClick: onAdd };
  // In the coach's card the section is a part of the health group.
  const level = role === 'coach' ? 4 : 2;
  // From here on there is at least one measurement. Hooks must stay above this return, which is
  // why the blocks with state are separate components.
  if (!latest) {
    return (
      <SectionCard icon={icon} title="Замеры" level={level} testId="measure-empty">
        {role === 'coach' ? (
          <SectionEmpty text="Вес и обхваты — пока нет" add={{ ...add, label: 'Добавить' }} />
        ) : (
          <SectionEmpty text="Замеров пока нет." add={add} />
        )}
      </SectionCard>
    );
  }

  // Joins each metric with the fields of its trend. The latest in here is a point of that girth,
  // not the newest measurement above, so the tiles rename it. A tile shows the change if there is
  // one, the word for a first value if there is only a point, and a dash if there is neither.
  const girths = SECTION_MEASUREMENT_KEYS.map(measurementMetric).map((metric) => ({
    metric,
    ...metricTrend(measurements, metric),
  }));
  // Counts the photos of the newest measurement alone, so the caption can lack a count while older
  // photos are still shown further down.
  const photoCount = listMeasurementPhotoPaths(latest).length;
  // The last measurement with a photo, which may be older than the newest one. Its block therefore
  // carries its own date.
  const photographed = measurements.findLast(hasMeasurementPhotos);
  // The first girth in the section's order with two points or more. If the first has one point and
  // the second has four, the second is charted; if none qualifies and there are no photos, the
  // card has neither block.
  const charted = girths.find(({ points }) => points.length >= 2);
  return (
    <SectionCard
      icon={icon}
      title="Замеры"
      level={level}
      badge={<Badge testId="measure-count">{pluralMeasurements(measurements.length)}</Badge>}
      testId="measure-section"
    >
      <div className="stack">
        <p className="small muted" data-testid="measure-last">
          Последний замер — {formatDateRu(latest.measuredOn, 'short', today)}
          {photoCount > 0 && ` · ${photoCount} фото`}
        </p>
        <MetricTiles columns={3}>
          {girths.map(({ metric, latest: point, sincePrevious }) => (
            <MetricTile key={metric.key} label={metric.label} data-testid={`measure-kpi-${metric.key}`}>
              <TileFigure
                value={point && formatBodyMetricValue(metric, point.value)}
                unit={metric.unit}
                note={sincePrevious ? formatMetricDelta(metric, sincePrevious) : point ? 'первый' : '—'}
                tone={sincePrevious?.tone}
              />
            </MetricTile>
          ))}
        </MetricTiles>
        {photographed && <NewestPhotos measurement={photographed} role={role} />}
        {!photographed && charted && <GirthChart metric={charted.metric} points={charted.points} />}
        <SectionActions add={add} open={{ label: 'Открыть замеры', testId: 'measure-open', onClick: onOpen }} />
      </div>
    </SectionCard>
  );
}

function NewestPhotos({ measurement, role }: { readonly measurement: BodyMeasurement; readonly role: BodyRole }) {
  const today = useToday();
  // Holds the pressed photo for the viewer; null keeps it closed.
  const [viewed, setViewed] = useState<ViewedPhoto | null>(null);
  return (
    <>
      <p className="small muted" data-testid="measure-section-photos-caption">
        Фото — {formatDateRu(measurement.measuredOn, 'short', today)}
        {byClientMark(measurement, role, 'добавил')}
      </p>
      <MeasurementPhotoStrip measurement={measurement} testId="measure-section-photos" onOpen={setViewed} />
      <MeasurementPhotoViewer photo={viewed} onClose={() => setViewed(null)} />
    </>
  );
}

/**
 * Expects a series that is not empty, which the caller ensures by asking for two points: with
 * none, the index worked out below would be -1.
 */
function GirthChart({
  metric,
  points,
}: {
  readonly metric: MeasurementMetric;
  readonly points: MetricTrend['points'];
}) {
  const today = useToday();
  // Infinity stands for the newest point, whatever the length of the series. With five points,
  // min(Infinity, 4) selects index 4, and after a press on index 1 it stays at 1. The same limit
  // keeps an old choice within the series if it gets shorter.
  const [selected, setSelected] = useState(Number.POSITIVE_INFINITY);
  return (
    <>
      <p className="small muted" data-testid="measure-spark-caption">
        {seriesCaption(metric, points, today)}
      </p>
      <MetricChart
        points={points}
        metric={metric}
        selectedIndex={Math.min(selected, points.length - 1)}
        testId="measure-spark"
        onSelect={setSelected}
      />
    </>
  );
}
