/*
 * Lists the coach's recent announcements and lets the client hide them one at a time. The hidden
 * ids are read from homeMemory on mount, kept in state and written back at each confirmed removal.
 * Removing takes two steps: the trash button hands the id to useRecordSheet, which opens the
 * confirmation, and only confirming it calls hide. The announcements in the bundle are left
 * untouched.
 */
import { useState } from 'react';
import { loadHiddenAnnouncements, saveHiddenAnnouncements } from '@/client-app/home/homeMemory';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { useMinute } from '@/core/dates/useClock';
import { recentAnnouncements } from '@/model/announcements/announcements';
import { coachFirstName } from '@/model/chat/chatTexts';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { useExercisePhotoUrl } from '@/persistence/files/exercisePhotos';
import { IconButton } from '@/ui/controls/IconButton';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import './AnnouncementsNotice.css';

const IMAGE_TITLE = 'Картинка объявления';

/** The coach's news of the last week. Removing one hides it on this device only. */
export function AnnouncementsNotice({ data: { client, announcements, coachName } }: { readonly data: LinkedBundle }) {
  // The initializer function makes React read the storage once per mount and not on every render.
  const [hidden, setHidden] = useState(() => loadHiddenAnnouncements(client.id));
  // Holds the id that awaits confirmation, so one modal serves the whole list.
  const removal = useRecordSheet<string>();
  // The current minute decides what still counts as recent, and hidden ids are taken out after
  // that.
  const shown = recentAnnouncements(announcements, useMinute()).filter(({ id }) => !hidden.includes(id));

  // Builds the new list from the announcements in the bundle instead of appending to the old one.
  // With a and b in the bundle, b and x hidden, and a being removed, the result is a and b.
  function hide() {
    // Ids of announcements that the server no longer sends drop out, so the list stays short.
    const ids = announcements.map(({ id }) => id).filter((id) => id === removal.record || hidden.includes(id));
    // Storage and state get the same ids: state takes the announcement off the screen at once,
    // storage keeps it away on the next mount.
    saveHiddenAnnouncements(client.id, ids);
    setHidden(ids);
    removal.close();
  }

  const title = `${shown.length === 1 ? 'Объявление' : 'Объявления'} — ${coachFirstName(coachName)}`;
  // The modal stands outside the condition on shown, so hiding the last announcement removes the
  // card without unmounting the dialog along with it.
  return (
    <>
      {shown.length > 0 && (
        <NoticeCard icon="megaphone" tone="primary" title={title} testId="client-announcements">
          {shown.map(({ id, body, imagePath, createdAt }) => (
            <article key={id} className="announcement" data-testid="client-announcement">
              <div className="announcement__head">
                <span className="small muted">{formatDayMonth(toLocalDateFromIso(createdAt))}</span>
                <IconButton
                  tone="danger"
                  aria-label="Удалить объявление"
                  data-testid="client-announcement-remove"
                  onClick={() => removal.show(id)}
                >
                  <Icon name="trash" size={18} />
                </IconButton>
              </div>
              {imagePath && <AnnouncementImage path={imagePath} />}
              <p className="announcement__text">{body}</p>
            </article>
          ))}
        </NoticeCard>
      )}
      <ConfirmModal
        open={removal.open}
        variant="danger"
        title="Удалить объявление?"
        message="Объявление пропадёт с главной на этом телефоне. У тренера оно останется."
        confirmLabel="Удалить"
        onConfirm={hide}
        onCancel={removal.close}
      />
    </>
  );
}

/**
 * A component of its own because hooks may not be called inside the map callback; it also gives
 * each picture its own enlarged state.
 */
function AnnouncementImage({ path }: { readonly path: string }) {
  const url = useExercisePhotoUrl(path);
  const [enlarged, setEnlarged] = useState(false);
  // Nothing is drawn without a URL. The return has to stay below both hooks, or their number would
  // change once the URL arrives.
  if (!url) return null;
  return (
    <>
      <button
        type="button"
        aria-label="Открыть картинку объявления"
        data-testid="client-announcement-image-open"
        onClick={() => setEnlarged(true)}
      >
        <img className="announcement__preview" src={url} alt={IMAGE_TITLE} data-testid="client-announcement-image" />
      </button>
      <Modal open={enlarged} size="wide" title={IMAGE_TITLE} onClose={() => setEnlarged(false)}>
        <img className="announcement__picture" src={url} alt={IMAGE_TITLE} />
      </Modal>
    </>
  );
}
