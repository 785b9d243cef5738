/*
 * Edits the background as one string: undefined for the theme's own, a key of a ready-made one, an
 * encoded gradient, or a picture as a JPEG data URL. The parent owns the value: tiles, colour
 * inputs and the file chooser report through onChange, and the active tile is found by comparing
 * strings. When a picture fails, onFailure gets a text instead.
 */
import { useRef, useState } from 'react';
import { photoToJpegDataUrl } from '@/core/images/downscaleImage';
import { Button } from '@/ui/controls/Button';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import {
  APPEARANCE_BACKGROUNDS,
  backgroundCss,
  DEFAULT_GRADIENT_STOPS,
  decodeGradientBackground,
  encodeGradientBackground,
  isPictureBackground,
} from '@/ui/theme/backgrounds';
import { AppearanceRow } from './AppearanceRow';
import './swatch.css';
import './BackgroundRow.css';

/** The picture lives in local storage, which holds a few megabytes for everything. */
const PICTURE_SIDE_PX = 1280;
const PICTURE_QUALITY = 0.72;

interface BackgroundRowProps {
  readonly value: string | undefined;
  readonly onChange: (background: string | undefined) => void;
  readonly onFailure: (message: string) => void;
}

export function BackgroundRow({ value, onChange, onFailure }: BackgroundRowProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [reading, setReading] = useState(false);
  // A value that does not decode as a gradient gives the default stops, so the gradient tile and
  // the colour inputs have colours to show whatever is chosen.
  const stops: readonly string[] = decodeGradientBackground(value) ?? DEFAULT_GRADIENT_STOPS;

  // Only the picture button is disabled during the reading. Tiles and colours still work, so
  // onChange may get the picture after a choice made later than the pick.
  async function takePicture(file: File) {
    setReading(true);
    try {
      onChange(await photoToJpegDataUrl(file, PICTURE_SIDE_PX, PICTURE_QUALITY));
    } catch {
      onFailure('Не удалось открыть картинку. Попробуйте другую — в формате JPG или PNG.');
    } finally {
      // Runs after a failure too, or the button would stay disabled.
      setReading(false);
    }
  }

  // The picture tile is drawn only while the value is a picture, so it is the active one already
  // and is disabled: a click could only report the same value again.
  const tile = (label: string, background: string | undefined, testId?: string) => (
    <button
      key={label}
      type="button"
      className="background-tile"
      aria-pressed={background === value}
      disabled={background !== undefined && isPictureBackground(background)}
      data-testid={testId}
      onClick={() => onChange(background)}
    >
      <span
        className={background === value ? 'swatch swatch--active' : 'swatch'}
        style={{ background: background ? backgroundCss(background) : 'var(--page)' }}
      />
      {label}
    </button>
  );

  // Changing one colour encodes the whole gradient anew and so also selects it. With stops a and
  // b, a new colour c at place 1 gives a and c; with() returns a copy and leaves the shared
  // default stops untouched.
  return (
    <AppearanceRow title="Фон" testId="appearance-bg">
      <div className="background-tiles">
        {tile('Тема', undefined)}
        {Object.entries(APPEARANCE_BACKGROUNDS).map(([key, { label }]) => tile(label, key, `appearance-bg-${key}`))}
        {tile('Свой перелив', encodeGradientBackground(stops), 'appearance-bg-gradient')}
        {value && isPictureBackground(value) && tile('Своя картинка', value, 'appearance-bg-picture')}
      </div>

      <div className="background-gradient">
        <span className="form-field__label">Свой перелив:</span>
        {[...stops.entries()].map(([place, color]) => (
          <label key={place} className="swatch" style={{ background: color }} title={`Цвет ${place + 1}`}>
            <input
              type="color"
              value={color}
              aria-label={`Перелив: цвет ${place + 1}`}
              data-testid={`appearance-gradient-${place}`}
              onChange={(event) => onChange(encodeGradientBackground(stops.with(place, event.target.value)))}
            />
          </label>
        ))}
      </div>

      <Button variant="secondary" disabled={reading} onClick={() => chooser.current?.click()}>
        <Icon name="camera" size={18} />
        {reading ? 'Загружаю…' : 'Своя картинка'}
      </Button>
      <FileChooser ref={chooser} accept="image/*" testId="appearance-bg-file" onPick={takePicture} />
    </AppearanceRow>
  );
}
