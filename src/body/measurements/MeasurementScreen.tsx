/*
 * Puts the whole measurement view in one dialog: a headline with chart, tiles to choose the girth,
 * photos and history, plus the sheets for entering and removing. The outer component owns the
 * entry form and the removal question; the inner one owns the chosen view, period and point, and
 * exists only while there is a measurement. Records flow down from the props, and changes go back
 * through the save and remove callbacks, so the lists refresh only when the parent passes new
 * data. Leaving out a callback takes away the controls that depend on it.
 */
import { useRef, useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { PeriodChips } from '@/body/chart/PeriodChips';
import type { BodyRole } from '@/body/parts/BodyRecordRow';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { filterBodySeriesByPeriod } from '@/model/body/bodyPeriods';
import { MEASUREMENT_VIEWS, type MeasurementView } from '@/model/body/measurementMetrics';
import { hasMeasurementPhotos, type MeasurementPhotoChanges } from '@/model/body/measurementPhotos';
import type { MeasurementInput } from '@/model/body/measurements';
import { metricTrend, pluralMeasurements } from '@/model/body/measurementTrends';
import type { BodyMeasurement } from '@/model/records/body';
import type { Gender } from '@/model/records/client';
import { Button } from '@/ui/controls/Button';
import { ClauseDot } from '@/ui/controls/Phrase';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { FormFooter } from '@/ui/forms/FormFooter';
import { scrollBehavior } from '@/ui/styles/motion';
import { MeasurementEntrySheet } from './MeasurementEntrySheet';
import { MeasurementHero } from './MeasurementHero';
import { MeasurementHistory } from './MeasurementHistory';
import { MeasurementPhotoGroups } from './MeasurementPhotoGroups';
import { MeasurementTiles } from './MeasurementTiles';

interface MeasurementScreenProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly role: BodyRole;
  /** On the coach's side. */
  readonly clientName?: string | undefined;
  readonly gender?: Gender | null | undefined;
  readonly photoNote: string;
  /** Sorted, oldest first. */
  readonly measurements: readonly BodyMeasurement[];
  /** Begins with the form of a new measurement open. */
  readonly initialSheet?: boolean | undefined;
  /**
   * The second argument is the record being edited, or null for a new one. The promise decides
   * when the form closes. Without this callback the add button, the edit buttons and the form are
   * all absent.
   */
  readonly onSave?:
    | ((input: MeasurementInput, editing: BodyMeasurement | null, photos: MeasurementPhotoChanges) => Promise<void>)
    | undefined;
  /**
   * The result is not awaited. If undefined, no row offers removal.
   */
  readonly onRemove?: ((measurement: BodyMeasurement) => unknown) | undefined;
}

/** All tape measurements of a client, for either role. Give it a new `key` at each opening. */
export function MeasurementScreen(props: MeasurementScreenProps) {
  const today = useToday();
  const { role, measurements, onSave, onRemove } = props;
  // Null and undefined differ here: null opens the form without a record, which means a new
  // measurement, while undefined leaves it closed at the start.
  const entry = useRecordSheet<BodyMeasurement | null>(props.initialSheet ? null : undefined);
  const removal = useRecordSheet<BodyMeasurement>();
  // The oldest measurement, which gives the starting date in the subtitle. Undefined means an
  // empty list, and the note takes the place of the overview.
  const [first] = measurements;
  const isCoach = role === 'coach';
  return (
    <Modal open={props.open} title="Замеры" size="wide" onClose={props.onClose}>
      <div className="stack stack--loose" data-testid="measure-screen">
        <p className="small muted" data-testid="measure-sub">
          {isCoach ? props.clientName || 'Клиент' : 'Ваши замеры'}
          <ClauseDot />
          {pluralMeasurements(measurements.length)}
          {first && ` с ${formatDateRu(first.measuredOn, 'short', today)}`}
        </p>
        {first ? (
          <MeasurementOverview {...props} onEdit={onSave && entry.show} onAskToRemove={onRemove && removal.show} />
        ) : (
          <ChartNote testId="measure-screen-empty">
            Замеров пока нет.{isCoach && ' Добавьте первый — график появится здесь и у клиента в приложении.'}
          </ChartNote>
        )}
        {onSave && (
          <FormFooter>
            <Button data-testid="measure-screen-add" onClick={() => entry.show(null)}>
              + Добавить замер
            </Button>
          </FormFooter>
        )}
      </div>
      {onSave && (
        <MeasurementEntrySheet
          key={entry.key}
          open={entry.open}
          editing={entry.record}
          gender={props.gender}
          photoNote={props.photoNote}
          onSave={async (input, photos) => {
            // If saving fails, the await throws before the close below, so the form stays open
            // with what was entered and the error passes on to the sheet.
            await onSave(input, entry.record ?? null, photos);
            entry.close();
          }}
          onClose={entry.close}
        />
      )}
      <ConfirmModal
        open={removal.open}
        title="Удалить замер"
        message={`Замер от ${formatDateRu(removal.record?.measuredOn ?? '')} исчезнет из графика у вас и у ${isCoach ? 'клиента' : 'тренера'}.`}
        confirmLabel="Удалить замер"
        variant="danger"
        onCancel={removal.close}
        onConfirm={() => {
          // The question closes at once and doesn't wait for the removal. The line below relies on
          // the record still being readable after the close.
          removal.close();
          if (removal.record) onRemove?.(removal.record);
        }}
      />
    </Modal>
  );
}

interface MeasurementOverviewProps extends Pick<MeasurementScreenProps, 'measurements' | 'role' | 'clientName'> {
  /**
   * Already undefined if the screen has no save callback, which in turn hides the edit buttons in
   * the history.
   */
  readonly onEdit: ((measurement: BodyMeasurement) => void) | undefined;
  readonly onAskToRemove: ((measurement: BodyMeasurement) => void) | undefined;
}

function MeasurementOverview({ measurements, role, clientName, onEdit, onAskToRemove }: MeasurementOverviewProps) {
  // A view holds one metric, or two when a limb is measured on both sides.
  const [view, setView] = useState(MEASUREMENT_VIEWS[0]);
  // Null stands for no limit on the period.
  const [months, setMonths] = useState<number | null>(null);
  // An id and not an index, since the same measurement has another index once the period or the
  // metric changes. The chart and the history both read and set it.
  const [selectedId, setSelectedId] = useState<string>();
  const hero = useRef<HTMLElement>(null);

  const [metric, leftMetric] = view.metrics;
  // Computed from all measurements, so the headline and its change since the first one don't
  // depend on the chosen period. Only the points for the chart are cut to it.
  const trend = metricTrend(measurements, metric);
  const left = leftMetric && metricTrend(measurements, leftMetric);
  const points = filterBodySeriesByPeriod(trend.points, months);
  // A view with one metric gets an empty second series.
  const leftPoints = filterBodySeriesByPeriod(left?.points ?? [], months);
  // Falls back to the newest point in the period if nothing is chosen, or if the chosen
  // measurement has no point there, as when it lacks this girth. Undefined only when the first
  // series is empty; the chart may still be drawn from the left side alone.
  const selected = points.find(({ analysis }) => analysis.id === selectedId) ?? points.at(-1);
  // Filtering keeps the order oldest first, which the photo groups need.
  const withPhotos = measurements.filter(hasMeasurementPhotos);

  // Drops the selection, so the newest point of the new girth is marked. The tiles stand below the
  // headline, so it is scrolled back into view; "nearest" moves the page no further than needed.
  function chooseView(chosen: MeasurementView) {
    setView(chosen);
    setSelectedId(undefined);
    hero.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }

  // Starts again at the newest point of the new period, even if the old selection would still lie
  // within it.
  function choosePeriod(chosen: number | null) {
    setMonths(chosen);
    setSelectedId(undefined);
  }

  // The chart gets the id of the view as its metric key, since one chart can draw two metrics. The
  // index is found by identity, which works because the selected point is taken from the same
  // array.
  return (
    <>
      <MeasurementHero ref={hero} view={view} trend={trend} left={left}>
        {points.length + leftPoints.length > 0 ? (
          <MetricChart
            points={points}
            second={leftPoints}
            metric={{ ...metric, key: view.id }}
            selectedIndex={selected && points.indexOf(selected)}
            testId="measure-chart"
            onSelect={(index) => setSelectedId(points[index]?.analysis.id)}
          />
        ) : (
          <ChartNote testId="measure-chart-empty">За этот период показатель не измеряли.</ChartNote>
        )}
        <PeriodChips months={months} testId="measure-period" onChange={choosePeriod} />
      </MeasurementHero>
      <MeasurementTiles measurements={measurements} chosen={view} onChoose={chooseView} />
      {withPhotos.length > 0 && <MeasurementPhotoGroups withPhotos={withPhotos} role={role} clientName={clientName} />}
      <MeasurementHistory
        measurements={measurements}
        role={role}
        selectedId={selected?.analysis.id}
        onSelect={setSelectedId}
        onEdit={onEdit}
        onRemove={onAskToRemove}
      />
    </>
  );
}
