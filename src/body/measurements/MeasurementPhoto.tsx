/*
 * Shows stored measurement photos at three scales: a single picture that loads lazily, a strip
 * with one button for each angle that has a photo, and a dialog for the full view. The strip and
 * the viewer both draw through the single picture. They don't know each other: the strip reports
 * the photo pressed, the parent keeps it in state, and the viewer opens for as long as that state
 * is not null.
 */
import { useRef } from 'react';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useIsNear } from '@/core/loading/useIsNear';
import { MEASUREMENT_PHOTO_ANGLES } from '@/model/body/measurementPhotos';
import type { BodyMeasurement } from '@/model/records/body';
import { useMeasurementPhotoUrl } from '@/persistence/files/measurementPhotoStorage';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import './MeasurementPhoto.css';

interface MeasurementPhotoProps {
  readonly path: string;
  readonly alt: string;
  readonly testId?: string | undefined;
}

/** A stored photo, which fills the box that it is put in. It is fetched when it comes near the screen. */
export function MeasurementPhoto({ path, alt, testId }: MeasurementPhotoProps) {
  const place = useRef<HTMLSpanElement>(null);
  // A hook can't be skipped, so a photo that is still far from the screen is expressed by a null
  // path. The ref must sit on the placeholder below, since that is the element whose position is
  // watched.
  const url = useMeasurementPhotoUrl(useIsNear(place) ? path : null);
  // Until there is an address, the placeholder carries the same label and test id as the image
  // that replaces it.
  if (url) return <img className="ms-photo__img" src={url} alt={alt} data-testid={testId} />;
  return (
    <span
      ref={place}
      className="ms-photo__img ms-photo__img--loading"
      role="img"
      aria-label={alt}
      data-testid={testId}
    />
  );
}

export interface ViewedPhoto {
  /**
   * The storage path, not an address that can be shown. The viewer resolves it again through
   * MeasurementPhoto.
   */
  readonly path: string;
  readonly title: string;
}

interface MeasurementPhotoStripProps {
  readonly measurement: BodyMeasurement;
  readonly onOpen: (photo: ViewedPhoto) => void;
  readonly testId?: string | undefined;
}

export function MeasurementPhotoStrip({ measurement, onOpen, testId }: MeasurementPhotoStripProps) {
  return (
    <div className="ms-photos" data-testid={testId}>
      {MEASUREMENT_PHOTO_ANGLES.map(({ angle, field, label }) => {
        // The angle table names the field of the record that holds each path. An angle without a
        // photo takes no place in the strip.
        const path = measurement[field];
        if (!path) return null;
        return (
          <button
            key={angle}
            type="button"
            className="ms-photo"
            aria-label={`Открыть фото: ${label.toLowerCase()}`}
            onClick={() => onOpen({ path, title: `${formatDateRu(measurement.measuredOn)} · ${label}` })}
          >
            <MeasurementPhoto path={path} alt={`Фото ${label.toLowerCase()}`} testId={testId && `${testId}-${angle}`} />
            <span className="ms-photo__caption">{label}</span>
          </button>
        );
      })}
    </div>
  );
}

interface MeasurementPhotoViewerProps {
  readonly photo: ViewedPhoto | null;
  readonly onClose: () => void;
}

export function MeasurementPhotoViewer({ photo, onClose }: MeasurementPhotoViewerProps) {
  // The parent clears the photo to close the dialog, so title and picture are read from the kept
  // value and not from the prop. It can still be null if no photo has been opened, hence the
  // fallbacks.
  const shown = useKeptWhileClosing(photo !== null, photo);
  return (
    <Modal open={photo !== null} title={shown?.title ?? ''} size="wide" onClose={onClose}>
      <div className="ms-photo-full">
        {shown && <MeasurementPhoto path={shown.path} alt={shown.title} testId="measure-photo-full" />}
      </div>
    </Modal>
  );
}
