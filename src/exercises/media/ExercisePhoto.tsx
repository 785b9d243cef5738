/*
 * Shows a stored photo by its path. The hook turns the path into an address; until there is one, a
 * camera icon stands in the photo's place. A zoomable photo then becomes a button that opens the
 * same address in a wide dialog.
 */
import { useState } from 'react';
import { useExercisePhotoUrl } from '@/persistence/files/exercisePhotos';
import { classNames } from '@/ui/classNames';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import './ExercisePhoto.css';

interface ExercisePhotoProps {
  readonly path: string;
  /** The side of a square; without it the photo takes the whole width. */
  readonly size?: number | undefined;
  /**
   * An empty text marks the plain image as decoration; the placeholder, the button and the dialog
   * use a general name instead.
   */
  readonly alt: string;
  readonly className?: string | undefined;
  readonly zoomable?: boolean | undefined;
}

export function ExercisePhoto({ path, size, alt, className, zoomable = false }: ExercisePhotoProps) {
  const url = useExercisePhotoUrl(path);
  const [zoomed, setZoomed] = useState(false);
  // A size of 0 counts as no size, here and in the style below: the photo goes wide and gets no
  // fixed square.
  const classes = classNames('exercise-photo', !size && 'exercise-photo--wide', className);
  const style = size ? { width: size, height: size } : undefined;
  const name = alt || 'Фото упражнения';

  // The placeholder takes the same classes and style as the photo, so a sized one keeps its square
  // and the row does not shift when the image comes. It cannot be pressed, even if the photo is
  // zoomable.
  if (!url) {
    return (
      <span
        className={`${classes} exercise-photo--loading`}
        style={style}
        role="img"
        aria-label={name}
        data-testid="exercise-photo"
      >
        <Icon name="camera" size={20} />
      </span>
    );
  }
  const photo = <img className={classes} style={style} src={url} alt={alt} data-testid="exercise-photo" />;
  if (!zoomable) return photo;
  return (
    <>
      <button
        type="button"
        className={classNames('exercise-photo-open', !size && 'exercise-photo-open--wide')}
        aria-label={`Открыть фото: ${name}`}
        data-testid="exercise-photo-open"
        onClick={() => setZoomed(true)}
      >
        {photo}
      </button>
      <Modal open={zoomed} title={name} size="wide" onClose={() => setZoomed(false)}>
        <img className="exercise-photo-full" src={url} alt={name} data-testid="exercise-photo-full" />
      </Modal>
    </>
  );
}
