/** What the coach says to many clients at once. */
import type { RestSession } from '@/core/rest/restRequest';
import { pollTelegramText } from '@/model/announcements/polls';
import { insertAnnouncements, insertClientPolls, listCoachPolls } from '@/persistence/coach/messageCalls';
import { uploadPhotoObject } from '@/persistence/files/photoObjects';
import { fileStamp } from '@/persistence/files/storedFiles';
import type { Delivery, ServerGroups } from '@/state/dataStore';
import { sendAnnouncementToTelegram, sendClientNotices, sendFreedSlots } from './telegramNotices';

export type BroadcastGroups = Pick<ServerGroups, 'announcements' | 'polls' | 'notifyClients' | 'notifyFreedSlots'>;

/**
 * Takes the holder of the session, not the session: `auth.current` is read at the time of use, so
 * a session renewed in the meantime is picked up without building the groups again.
 */
export function createBroadcastGroups(auth: { readonly current: RestSession }, coachId: string): BroadcastGroups {
  /** The clients already have it in the application: a failure here must not make the coach send it twice. */
  async function tellBot(clientIds: readonly string[], text: string, photo?: Blob | null): Promise<Delivery> {
    const sent = sendAnnouncementToTelegram(clientIds, text, auth.current.accessToken, {}, photo);
    // A failed call counts as 0 delivered, the same as an answer that reports none.
    return { telegram: await sent.catch(() => 0) };
  }

  async function storePicture(photo: Blob): Promise<string> {
    // The coach's id comes first in the path; the stamp and the random suffix keep two pictures of
    // the same coach apart.
    const path = `${coachId}/announcement-${fileStamp()}${randomSuffix()}.jpg`;
    await uploadPhotoObject(auth, path, photo);
    return path;
  }

  return {
    // Unlike `tellBot`, these two pass a failure on to the caller.
    notifyClients: (digests) => sendClientNotices(digests, auth.current.accessToken),
    notifyFreedSlots: (slots) => sendFreedSlots(slots, auth.current.accessToken),
    announcements: {
      async send(clientIds, text, photo) {
        // The order matters: the picture is stored before the rows that name its path, so a failed
        // upload rejects before anything is inserted. The bot comes last, once the announcement is
        // in the application.
        const imagePath = photo ? await storePicture(photo) : null;
        await insertAnnouncements(coachId, clientIds, text, imagePath, auth.current);
        return tellBot(clientIds, text, photo);
      },
    },
    polls: {
      async send(clientIds, poll) {
        await insertClientPolls(coachId, clientIds, poll, auth.current);
        return tellBot(clientIds, pollTelegramText(poll.question));
      },
      list: () => listCoachPolls(coachId, auth.current),
    },
  };
}

function randomSuffix(): string {
  // Six random bytes give six characters, one each from 0-9 and a-z: byte 71 leaves 35, which is
  // 'z', and byte 36 leaves 0.
  return Array.from(crypto.getRandomValues(new Uint8Array(6)), (byte) => (byte % 36).toString(36)).join('');
}
