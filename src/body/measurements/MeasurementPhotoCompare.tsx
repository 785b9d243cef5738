/*
 * Puts the photos of two measurements next to each other for one angle, with a date picker over
 * each, and lists the changes of the key girths below. The state holds just the two ids and the
 * index of the angle; the records are looked up again in each render, so they follow the list
 * passed in. Both columns share the angle, so the pictures stay comparable. Dates may be picked in
 * either order: the period text gets them sorted, while the girth changes run from the left column
 * to the right.
 */
import { useState } from 'react';
import { MetricTile, MetricTiles } from '@/body/parts/MetricTile';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { measurementPeriodText } from '@/model/body/bodyPeriods';
import { KEY_MEASUREMENT_FIELDS, measurementMetric } from '@/model/body/measurementMetrics';
import { MEASUREMENT_PHOTO_ANGLES } from '@/model/body/measurementPhotos';
import { measurementComparisonRange } from '@/model/body/measurements';
import { bodyMetricDelta, formatBodyMetricDelta, formatBodyMetricValue } from '@/model/body/metric';
import type { BodyMeasurement } from '@/model/records/body';
import { groupBy } from '@/model/slices/sliceIndex';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Modal } from '@/ui/dialogs/Modal';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { MeasurementPhoto } from './MeasurementPhoto';
import './MeasurementPhotoCompare.css';

interface MeasurementPhotoCompareProps {
  readonly open: boolean;
  /**
   * When absent or empty, the line under the title leaves the name out.
   */
  readonly clientName?: string | undefined;
  /** Oldest first. */
  readonly withPhotos: readonly BodyMeasurement[];
  readonly onClose: () => void;
}

/** The photos of two days side by side, and what the tape says of the time between them. */
export function MeasurementPhotoCompare({ open, clientName, withPhotos, onClose }: MeasurementPhotoCompareProps) {
  const today = useToday();
  // Computed once, at mount. A later change of the list doesn't choose a new pair; for that the
  // component has to be mounted again under another key.
  const [range, setRange] = useState(() => measurementComparisonRange(withPhotos));
  const [slotIndex, setSlotIndex] = useState(0);
  // The index comes from the same table that builds the switch. The fallback to the first angle
  // means the slot is never undefined.
  const slot = MEASUREMENT_PHOTO_ANGLES[slotIndex] ?? MEASUREMENT_PHOTO_ANGLES[0];
  // An id that is no longer in the list, for instance after a removal, falls back to the oldest
  // measurement here and to the newest one below.
  const from = withPhotos.find(({ id }) => id === range?.fromId) ?? withPhotos[0];
  const to = withPhotos.find(({ id }) => id === range?.toId) ?? withPhotos.at(-1);
  // Happens only for an empty list, as the fallbacks find something in any other. It has to come
  // after the hooks, which must run in every render.
  if (!from || !to) return null;
  // The first four characters of the date are the year, so a date that begins with 2024 goes under
  // the heading 2024 in both pickers.
  const years = [...groupBy(withPhotos, ({ measuredOn }) => measuredOn.slice(0, 4))];
  // The left column may hold the later date. With 2024-05-01 on the left and 2024-02-01 on the
  // right, earlier becomes 2024-02-01.
  const [earlier = '', later = ''] = [from.measuredOn, to.measuredOn].sort();

  // Builds one side of the comparison. The end names both the test ids and the field of the range
  // that a choice replaces: for "to" the computed key is toId, and as it is written last it
  // overrides the current id. The other id is taken from the record on show and not from the old
  // range, so a fallback in use becomes the stored choice.
  const column = (end: 'from' | 'to', label: string, measurement: BodyMeasurement) => {
    // A day may lack this angle although it has other photos. The column then shows a text
    // instead, and its picker stays usable.
    const path = measurement[slot.field];
    return (
      <div className="stack stack--tight">
        <FormField label={label}>
          <Select
            size="sm"
            fullWidth
            value={measurement.id}
            data-testid={`measure-compare-${end}`}
            onChange={({ target }) => setRange({ fromId: from.id, toId: to.id, [`${end}Id`]: target.value })}
          >
            {years.map(([year, measured]) => (
              <optgroup key={year} label={year}>
                {measured.map(({ id, measuredOn }) => (
                  <option key={id} value={id}>
                    {formatDateRu(measuredOn, 'short', today)}
                  </option>
                ))}
              </optgroup>
            ))}
          </Select>
        </FormField>
        <div className="ms-compare__photo">
          {path ? (
            <MeasurementPhoto
              path={path}
              alt={`${label}: ${slot.label.toLowerCase()}`}
              testId={`measure-compare-photo-${end}`}
            />
          ) : (
            <span className="small muted" data-testid={`measure-compare-none-${end}`}>
              Нет фото {slot.label.toLowerCase()}
            </span>
          )}
        </div>
      </div>
    );
  };

  return (
    <Modal open={open} title="Сравнение фото" size="wide" onClose={onClose}>
      <div className="stack" data-testid="measure-compare">
        <p className="small muted">{clientName ? `${clientName} · было и стало` : 'Было и стало'}</p>
        <SegmentedControl
          label="Ракурс"
          options={MEASUREMENT_PHOTO_ANGLES.map(({ angle, label }, value) => ({
            value,
            label,
            testId: `measure-compare-angle-${angle}`,
          }))}
          value={slotIndex}
          onChange={setSlotIndex}
        />
        <p className="small muted">Тот же ракурс, две даты рядом</p>
        <div className="ms-compare__columns">
          {column('from', 'Было', from)}
          {column('to', 'Стало', to)}
        </div>
        <h3 data-testid="measure-compare-period">{measurementPeriodText(earlier, later)}</h3>
        <GirthChanges from={from} to={to} />
      </div>
    </Modal>
  );
}

/**
 * Takes the records in column order, so swapping the two dates reverses each change.
 */
function GirthChanges({ from, to }: { readonly from: BodyMeasurement; readonly to: BodyMeasurement }) {
  return (
    <MetricTiles columns={2}>
      {KEY_MEASUREMENT_FIELDS.map(measurementMetric).map((metric) => {
        // Without a delta the tile shows a dash, the neutral tone and a note that there is no
        // data.
        const delta = bodyMetricDelta(metric, from, to);
        // The zero for a missing girth only keeps the formatter supplied. These texts appear just
        // when there is a delta; values formatted as 82 and 79 then read "82 → 79".
        const values = [from, to].map((measurement) => formatBodyMetricValue(metric, measurement[metric.key] ?? 0));
        return (
          <MetricTile key={metric.key} label={metric.label} data-testid={`measure-compare-${metric.key}`}>
            <b className={`ms-compare__change ms-compare__change--${delta?.tone ?? 'neutral'}`}>
              {delta ? `${formatBodyMetricDelta(metric, delta.value)} ${metric.unit}` : '—'}
            </b>
            <span className="small muted">{delta ? values.join(' → ') : 'нет данных'}</span>
          </MetricTile>
        );
      })}
    </MetricTiles>
  );
}
