/*
 * Draws a slot for each photo angle of the form, with a button to add or replace the photo and,
 * when there is one, another to take it out. All slots share a single file chooser, so the angle
 * pressed is remembered until a file comes back and is then handed on with it. The photos
 * themselves live in the slots object from the parent, which also tells which angle is being
 * compressed.
 */
import { useRef } from 'react';
import { useObjectUrl } from '@/core/loading/useObjectUrl';
import { MEASUREMENT_PHOTO_ANGLES, type PhotoAngle } from '@/model/body/measurementPhotos';
import type { Gender } from '@/model/records/client';
import { classNames } from '@/ui/classNames';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import { measurementGuidePicture } from './guideMarks';
import { MeasurementPhoto } from './MeasurementPhoto';
import type { PhotoSlots } from './usePhotoSlots';
import './MeasurementPhotoSlots.css';

interface MeasurementPhotoSlotsProps {
  readonly slots: PhotoSlots;
  /**
   * Only selects the pose picture of the empty slots. It may be missing, and a slot without a pose
   * picture shows just the plus sign.
   */
  readonly gender: Gender | null | undefined;
}

/** The three photos of a measurement in its form. An empty slot shows the pose to take. */
export function MeasurementPhotoSlots({ slots, gender }: MeasurementPhotoSlotsProps) {
  const chooser = useRef<HTMLInputElement>(null);
  // A ref and not state, because nothing drawn depends on it and the chooser's callback must read
  // the latest value.
  const pressed = useRef<PhotoAngle>('front');
  // While one photo is being compressed, the disabled fieldset blocks the buttons of all slots, so
  // no second pick or removal starts meanwhile. Only the slot at work changes its caption.
  return (
    <fieldset className="ms-photos" disabled={slots.compressing !== null}>
      {MEASUREMENT_PHOTO_ANGLES.map(({ angle, label }) => {
        // Undefined for an empty slot, which decides the button's wording, its style and whether
        // the remove button is there.
        const photo = slots.photoOf(angle);
        const name = label.toLowerCase();
        return (
          <div key={angle} className="ms-slot" data-testid={`measure-slot-${angle}`}>
            <button
              type="button"
              className={classNames('ms-photo', !photo && 'ms-slot__empty')}
              aria-label={`${photo ? 'Заменить' : 'Добавить'} фото: ${name}`}
              data-testid={`measure-slot-pick-${angle}`}
              onClick={() => {
                // Has to be set before the chooser opens, or the file would land in the slot
                // pressed earlier.
                pressed.current = angle;
                chooser.current?.click();
              }}
            >
              <SlotPicture photo={photo} alt={`Фото ${name}`} pose={measurementGuidePicture(gender, angle)} />
              <span className="ms-photo__caption">{slots.compressing === angle ? 'Сжимаю…' : label}</span>
            </button>
            {photo && (
              <button
                type="button"
                className="ms-slot__remove"
                aria-label={`Убрать фото: ${name}`}
                data-testid={`measure-slot-remove-${angle}`}
                onClick={() => slots.remove(angle)}
              >
                <Icon name="close" size={14} />
              </button>
            )}
          </div>
        );
      })}
      <FileChooser
        ref={chooser}
        accept="image/*"
        testId="measure-photo-input"
        onPick={(file) => slots.pick(pressed.current, file)}
      />
    </fieldset>
  );
}

interface SlotPictureProps {
  /**
   * A string is the path of a stored photo, a Blob is one picked in the form, and undefined is an
   * empty slot.
   */
  readonly photo: Blob | string | undefined;
  readonly alt: string;
  readonly pose: string | undefined;
}

function SlotPicture({ photo, alt, pose }: SlotPictureProps) {
  // The hook runs for all three kinds, as it can't stand behind the returns below. Only a Blob
  // needs an object address; a path is resolved by MeasurementPhoto.
  const preview = useObjectUrl(photo instanceof Blob ? photo : null);
  if (typeof photo === 'string') return <MeasurementPhoto path={photo} alt={alt} />;
  // A Blob that has no address yet falls through to the look of an empty slot.
  if (preview) return <img className="ms-photo__img" src={preview} alt={alt} />;
  return (
    <>
      {pose && <img className="ms-photo__img ms-slot__pose" src={pose} alt="" />}
      <span className="ms-slot__plus">
        <Icon name="plus" size={20} />
      </span>
    </>
  );
}
