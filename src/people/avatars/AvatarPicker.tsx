/*
 * Puts together the steps for changing a profile photo: a click opens the file chooser, the picked
 * file opens the crop sheet, and the finished crop is saved. Removing goes through a confirmation
 * first. The stored photo, the busy flag and the error come from `useAvatarEditing`; the component
 * itself keeps only which file is being framed and whether the confirmation is open. The three
 * layouts differ in what the user clicks, not in these steps.
 */
import { type ReactNode, useRef, useState } from 'react';
import { UNREADABLE_IMAGE } from '@/core/images/downscaleImage';
import { useObjectUrl } from '@/core/loading/useObjectUrl';
import type { Gender } from '@/model/records/client';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import { AvatarRing } from '@/ui/layout/ClientAvatar';
import { Portrait } from './AvatarCell';
import { AvatarCropSheet } from './AvatarCropSheet';
import { clientIllustration, coachIllustration } from './roleIllustrations';
import { useAvatarEditing } from './useAvatarEditing';
import './AvatarPicker.css';

interface AvatarPickerProps {
  readonly userId: string;
  readonly gender?: Gender | null | undefined;
  /** `hero`: the coach's large portrait. `tap`: the photo itself is the button. `buttons`: a button stands beside it. */
  readonly layout?: 'hero' | 'tap' | 'buttons' | undefined;
  readonly centered?: boolean | undefined;
  /** The hero offers removal only when asked; the other layouts always do. */
  readonly showRemove?: boolean | undefined;
  readonly hint?: string | undefined;
  readonly aside?: ReactNode;
}

/**
 * Shown as the button's label or as the note under the photo, depending on the layout.
 */
const SAVING = 'Сохраняю…';

/** The signed-in user's own photo: choosing, framing and removing it. */
export function AvatarPicker(props: AvatarPickerProps) {
  const { userId, gender, layout = 'buttons', centered, hint, aside } = props;
  const { url, busy, error, setError, save, remove } = useAvatarEditing(userId);
  const input = useRef<HTMLInputElement>(null);
  // The file being framed. Setting it back to null is what closes the crop sheet.
  const [chosen, setChosen] = useState<File | null>(null);
  const [confirming, setConfirming] = useState(false);
  // The sheet needs an address for the local file, so it opens only when both the file and this
  // URL are there.
  const chosenUrl = useObjectUrl(chosen);

  const hero = layout === 'hero';
  // Decides the size of 112 or 72 and of the camera icon. It also centres the block, unless there
  // is `aside` content to stand next to.
  const large = hero || centered;
  const pickLabel = url ? 'Заменить фото' : 'Добавить фото';
  // Shared by the photo button and the plain button. A layout draws just one of them, so the test
  // id stays unique.
  const pick = { disabled: busy, 'data-testid': 'avatar-pick-btn', onClick: () => input.current?.click() };
  // In the `tap` layout the button is the photo and has no label to change, so the saving text
  // takes the place of the hint. An error hides this note altogether.
  const note = layout === 'tap' && busy ? SAVING : hint;
  // Built once and placed either bare or inside the ringed button. The drawing that stands in for
  // a missing photo is the coach's in the hero layout and the client's elsewhere.
  const portrait = (
    <Portrait
      photoUrl={url}
      alt="Фотография профиля"
      size={large ? 112 : 72}
      illustration={hero ? coachIllustration(gender) : clientIllustration(gender)}
      testId="avatar-cell"
    />
  );

  return (
    <div
      className={classNames('avatar-picker', large && !aside && 'avatar-picker--centered')}
      aria-busy={busy}
      data-testid="avatar-picker"
    >
      {layout === 'buttons' ? (
        portrait
      ) : (
        <button type="button" className="avatar-picker__photo" aria-label={pickLabel} {...pick}>
          <AvatarRing gender={gender} own>
            {portrait}
          </AvatarRing>
          <span className="avatar-picker__camera">
            <Icon name="camera" size={large ? 18 : 14} />
          </span>
        </button>
      )}
      <div className="avatar-picker__side">
        {aside}
        <div className="row row--wrap">
          {layout === 'buttons' && (
            <Button variant="secondary" size="sm" {...pick}>
              {busy ? SAVING : pickLabel}
            </Button>
          )}
          {url && (!hero || props.showRemove) && (
            <Button
              variant="ghost"
              size="sm"
              disabled={busy}
              className="avatar-picker__remove"
              data-testid="avatar-remove-btn"
              onClick={() => setConfirming(true)}
            >
              {layout === 'buttons' ? 'Удалить' : 'Удалить фото'}
            </Button>
          )}
        </div>
        {error && (
          <p className="error-text" role="alert">
            {error}
          </p>
        )}
        {!error && note && <p className="small muted">{note}</p>}
      </div>

      <FileChooser ref={input} accept="image/*" testId="avatar-file-input" onPick={setChosen} />
      {chosen && chosenUrl && (
        <AvatarCropSheet
          imageUrl={chosenUrl}
          onCancel={() => setChosen(null)}
          onDone={(crop) => {
            // Closes the sheet before saving starts. `chosen` still holds the file on the next
            // line, because the setter affects only later renders.
            setChosen(null);
            // The promise is deliberately not awaited: the hook's `busy` and `error` show how the
            // saving goes.
            void save(chosen, crop);
          }}
          onUnreadable={() => {
            // The sheet has to go first, so that the error text in the picker behind it can be
            // seen.
            setChosen(null);
            setError(UNREADABLE_IMAGE);
          }}
        />
      )}
      <ConfirmModal
        open={confirming}
        variant="danger"
        title="Удалить фотографию"
        message="Фотография будет удалена из хранилища. Поставить новую можно в любой момент."
        onCancel={() => setConfirming(false)}
        onConfirm={() => {
          // The dialog closes right away, and `busy` keeps the buttons disabled while the photo is
          // being removed.
          setConfirming(false);
          void remove();
        }}
      />
    </div>
  );
}
