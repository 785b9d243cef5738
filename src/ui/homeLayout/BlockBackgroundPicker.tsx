/*
 * Lets one block's background be picked from ready swatches, the theme's own look or a photo from
 * the device. Each way ends in `onPick`, and the choice itself is held by the parent, which hands
 * it back as `value`. Only the photo takes time, so it alone has a busy state and a failure
 * message.
 */
import { useRef, useState } from 'react';
import { photoToJpegDataUrl } from '@/core/images/downscaleImage';
import { isKeyOf } from '@/core/narrow';
import { Button } from '@/ui/controls/Button';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import { APPEARANCE_BACKGROUNDS } from '@/ui/theme/backgrounds';
import { BLOCK_BACKGROUND_SWATCHES, blockBackgroundCss } from './blockBackground';
import './HomeLayoutEditor.css';

/** The photo shares the few megabytes of the device's storage with the coach's offline copy. */
const PHOTO_LONGEST_SIDE = 900;
const PHOTO_QUALITY = 0.7;

interface BlockBackgroundPickerProps {
  readonly blockId: string;
  /**
   * Undefined stands for the theme's own background. With a photo neither a swatch nor the theme
   * option is marked, since its data URL equals none of them.
   */
  readonly value: string | undefined;
  readonly onPick: (value: string | undefined) => void;
  readonly onFailure: (message: string) => void;
}

export function BlockBackgroundPicker({ blockId, value, onPick, onFailure }: BlockBackgroundPickerProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [reading, setReading] = useState(false);

  // The picker may be closed before the photo is read; `onPick` is still called then, so the
  // parent must cope with a late answer.
  async function takePhoto(file: File) {
    setReading(true);
    // The second handler hears only a failed reading. It also settles the promise, so the await
    // goes on and the button is freed after a bad file too.
    await photoToJpegDataUrl(file, PHOTO_LONGEST_SIDE, PHOTO_QUALITY).then(onPick, () =>
      onFailure('Не удалось открыть фото. Попробуйте другое — в формате JPG или PNG.'),
    );
    setReading(false);
  }

  return (
    <div className="layout-editor__picker">
      <div className="layout-editor__swatches">
        {BLOCK_BACKGROUND_SWATCHES.map((swatch) => (
          <button
            key={swatch}
            type="button"
            className="layout-editor__swatch"
            style={{ background: blockBackgroundCss(swatch) }}
            aria-label={isKeyOf(APPEARANCE_BACKGROUNDS, swatch) ? APPEARANCE_BACKGROUNDS[swatch].label : swatch}
            aria-pressed={swatch === value}
            data-testid={`dle-swatch-${blockId}-${swatch}`}
            onClick={() => onPick(swatch)}
          />
        ))}
      </div>
      <div className="layout-editor__sources">
        <ToggleOption selected={!value} onClick={() => onPick(undefined)}>
          Как в теме
        </ToggleOption>
        <Button variant="secondary" disabled={reading} onClick={() => chooser.current?.click()}>
          <Icon name="camera" size={18} />
          {reading ? 'Загружаю…' : 'Своё фото'}
        </Button>
      </div>
      <FileChooser ref={chooser} accept="image/*" testId="dle-photo-file" onPick={takePhoto} />
    </div>
  );
}
