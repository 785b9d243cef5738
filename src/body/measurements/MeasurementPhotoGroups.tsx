/*
 * Shows the photos of each measurement under its date, a few groups at first and the rest after a
 * press on the button below them. Pressing a photo stores it in state, which opens the one viewer
 * that all strips share. With two or more measurements a further button opens the comparison,
 * which works on the full list and not only on the groups unfolded so far.
 */
import { useState } from 'react';
import { type BodyRole, byClientMark } from '@/body/parts/BodyRecordRow';
import { formatDateRu } from '@/core/dates/dateTexts';
import { listMeasurementPhotoPaths } from '@/model/body/measurementPhotos';
import { pluralMeasurements } from '@/model/body/measurementTrends';
import type { BodyMeasurement } from '@/model/records/body';
import { Button } from '@/ui/controls/Button';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { MeasurementPhotoStrip, MeasurementPhotoViewer, type ViewedPhoto } from './MeasurementPhoto';
import { MeasurementPhotoCompare } from './MeasurementPhotoCompare';

interface MeasurementPhotoGroupsProps {
  /** Oldest first. */
  readonly withPhotos: readonly BodyMeasurement[];
  readonly role: BodyRole;
  readonly clientName: string | undefined;
}

/**
 * Counts measurements, not single photos: a group may hold several angles.
 */
const GROUPS_AT_FIRST = 2;

/** The photos day by day, newest first. */
export function MeasurementPhotoGroups({ withPhotos, role, clientName }: MeasurementPhotoGroupsProps) {
  const [expanded, setExpanded] = useState(false);
  // Null means that the viewer is closed, so no separate flag is needed.
  const [viewed, setViewed] = useState<ViewedPhoto | null>(null);
  // There is no record to hand over, so true merely marks the sheet as opened. Its key goes to the
  // comparison, which picks its starting dates at mount and needs a new key to pick them afresh.
  const comparison = useRecordSheet<true>();
  // A reversed copy. The comparison below still gets the original, as it expects the oldest first.
  const newestFirst = withPhotos.toReversed();
  const shown = expanded ? newestFirst : newestFirst.slice(0, GROUPS_AT_FIRST);
  // What the button offers. Of five groups two are shown and three hidden, so it gives a count;
  // with just one hidden it names that date. Once expanded, nothing is left here and the button
  // goes away.
  const hidden = newestFirst.slice(shown.length);
  return (
    <section className="stack" data-testid="measure-photos">
      <div className="row">
        <h3 className="grow">Фото</h3>
        {withPhotos.length >= 2 && (
          <Button
            variant="secondary"
            size="sm"
            data-testid="measure-compare-open"
            onClick={() => comparison.show(true)}
          >
            Сравнить
          </Button>
        )}
      </div>
      {shown.map((measurement) => (
        <div key={measurement.id} className="stack stack--tight">
          <p className="row small">
            <span className="grow">
              {formatDateRu(measurement.measuredOn)}
              {byClientMark(measurement, role, 'добавил')}
            </span>
            <span className="muted">{listMeasurementPhotoPaths(measurement).length} фото</span>
          </p>
          <MeasurementPhotoStrip
            measurement={measurement}
            testId={`measure-photos-${measurement.id}`}
            onOpen={setViewed}
          />
        </div>
      ))}
      {hidden[0] && (
        <Button variant="ghost" size="sm" data-testid="measure-photos-more" onClick={() => setExpanded(true)}>
          Ещё фото: {hidden.length === 1 ? formatDateRu(hidden[0].measuredOn) : pluralMeasurements(hidden.length)}
        </Button>
      )}
      <MeasurementPhotoViewer photo={viewed} onClose={() => setViewed(null)} />
      <MeasurementPhotoCompare
        key={comparison.key}
        open={comparison.open}
        clientName={clientName}
        withPhotos={withPhotos}
        onClose={comparison.close}
      />
    </section>
  );
}
