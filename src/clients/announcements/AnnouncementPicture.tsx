/*
 * Turns a picked image file into a reduced blob for an announcement and draws the controls for
 * adding, replacing and removing it. The hook holds the state and the component only displays it,
 * so whoever calls the hook can read the blob when sending. A pick goes into `chosen`, the effect
 * scales it down, and the result lands in `jpeg`, which the component shows through an object URL.
 */
import { useEffect, useRef, useState } from 'react';
import { downscaleImage } from '@/core/images/downscaleImage';
import { useObjectUrl } from '@/core/loading/useObjectUrl';
import { Button } from '@/ui/controls/Button';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import './announcements.css';

const PICTURE = { longestSide: 1200, quality: 0.82, background: '#ffffff' };

export function useAnnouncementPicture(sheetOpen: boolean) {
  const [chosen, setChosen] = useState<File | null>(null);
  const [jpeg, setJpeg] = useState<Blob | null>(null);
  const [error, setError] = useState<string | null>(null);
  // Set during render, so closing the sheet ends the preparation at once; a picture that is
  // already in `jpeg` stays for the next opening.
  if (chosen && !sheetOpen) setChosen(null);

  // Another choice, a removal or the closing of the sheet drops a picture that is still being prepared.
  useEffect(() => {
    if (!chosen) return;
    // Each run has its own flag: if file B is picked while A is still being scaled, A's late
    // result finds `false` and changes nothing.
    let wanted = true;
    // Only the error is cleared here. The earlier picture stays in `jpeg` while the new one is
    // prepared, and also when that fails.
    setError(null);
    downscaleImage(chosen, PICTURE)
      .then(
        (prepared) => wanted && setJpeg(prepared),
        (failure: unknown) =>
          wanted &&
          setError(
            (failure instanceof Error && failure.message) || 'Не удалось прочитать картинку. Попробуйте другой файл',
          ),
      )
      .then(() => wanted && setChosen(null));
    return () => {
      wanted = false;
    };
  }, [chosen]);

  function remove() {
    setChosen(null);
    setJpeg(null);
    setError(null);
  }
  // `preparing` lasts from the pick until scaling succeeds or fails, because the last step of the
  // chain resets `chosen` in both cases.
  return { jpeg, error, preparing: chosen !== null, choose: setChosen, remove };
}

interface AnnouncementPictureProps {
  readonly picture: ReturnType<typeof useAnnouncementPicture>;
  readonly disabled: boolean;
}

export function AnnouncementPicture({ picture, disabled }: AnnouncementPictureProps) {
  const input = useRef<HTMLInputElement>(null);
  const url = useObjectUrl(picture.jpeg);
  return (
    <>
      {url && (
        <img
          className="announcement-attachment"
          src={url}
          alt="Картинка объявления"
          data-testid="announcement-image-preview"
        />
      )}
      <div className="row row--wrap">
        <Button
          variant="secondary"
          size="sm"
          disabled={disabled}
          data-testid="announcement-image-pick"
          onClick={() => input.current?.click()}
        >
          <Icon name="camera" size={16} />
          {url ? 'Заменить картинку' : 'Добавить картинку'}
        </Button>
        {url && (
          <Button
            variant="ghost"
            size="sm"
            disabled={disabled}
            data-testid="announcement-image-remove"
            onClick={picture.remove}
          >
            Убрать картинку
          </Button>
        )}
      </div>
      <FileChooser ref={input} accept="image/*" testId="announcement-image-input" onPick={picture.choose} />
    </>
  );
}
