/** What the bot is asked to send. Client ids may be local or the backend's. All fail with `ClientTelegramApiError`. */
import { blobToBase64 } from '@/core/files/blobToBase64';
import { toDbId, toDbIds } from '@/core/ids/dbIds';
import { isFiniteNumber } from '@/core/narrow';
import { inGroupsOf } from '@/core/rest/filters';
import { cutText } from '@/core/text/cutText';
import type { ClientDigest } from '@/model/notices/clientDigests';
import type { FreedSlot } from '@/model/notices/freedSlots';
import { callClientTelegramApi, type TelegramCallOptions } from './telegramApi';

const NOTICES_PER_REQUEST = 50;
const NOTICE_MAX_LINES = 20;
const NOTICE_LINE_MAX_CHARS = 300;

export type JoinRequestEvent = 'join-created' | 'join-answered' | 'join-withdrawn';

export async function sendClientNotices(
  digests: readonly ClientDigest[],
  token: string,
  options?: TelegramCallOptions,
): Promise<void> {
  const all = digests.map(({ clientId, lines }) => ({ clientId: toDbId(clientId), lines: fitted(lines) }));
  for (const notices of inGroupsOf(NOTICES_PER_REQUEST, all)) {
    await callClientTelegramApi({ action: 'notify', notices }, token, options);
  }
}

export async function sendFreedSlots(
  slots: readonly FreedSlot[],
  token: string,
  options?: TelegramCallOptions,
): Promise<void> {
  if (slots.length > 0) await callClientTelegramApi({ action: 'notify-slots', slots }, token, options);
}

/** Gives the number of delivered messages. */
export async function sendAnnouncementToTelegram(
  clientIds: readonly string[],
  text: string,
  token: string,
  options?: TelegramCallOptions,
  picture?: Blob | null,
): Promise<number> {
  const image = picture ? await blobToBase64(picture) : undefined;
  const request = { action: 'announce', clientIds: toDbIds(clientIds), text, image };
  const { sent } = await callClientTelegramApi(request, token, options);
  return isFiniteNumber(sent) ? sent : 0;
}

export async function notifyCoachTelegram(
  coachId: string,
  lines: readonly string[],
  token: string,
  options?: TelegramCallOptions,
): Promise<void> {
  await callClientTelegramApi({ action: 'notify-coach', coachId, lines: fitted(lines) }, token, options);
}

/** Into the user's own chat with the bot. */
export async function sendFilesToTelegram(
  files: readonly File[],
  initData: string,
  token: string,
  options?: TelegramCallOptions,
): Promise<void> {
  const encoded = await Promise.all(files.map(async (file) => ({ name: file.name, base64: await blobToBase64(file) })));
  await callClientTelegramApi({ action: 'send-files', initData, files: encoded }, token, options);
}

/** The id is that of the request or invitation to train together, as the backend gave it. */
export async function sendClientTelegramEvent(
  action: JoinRequestEvent,
  id: string,
  token: string,
  options?: TelegramCallOptions,
): Promise<void> {
  await callClientTelegramApi({ action, id }, token, options);
}

function cutNoticeLine(line: string): string {
  return cutText(line, NOTICE_LINE_MAX_CHARS);
}

/** The last lines stay: what was newly agreed stands below all that was cancelled. */
function fitted(lines: readonly string[]): string[] {
  const left = lines.length - NOTICE_MAX_LINES + 1;
  const shown = left > 1 ? lines.toSpliced(NOTICE_MAX_LINES / 2, left, `… и ещё ${left} — в приложении`) : lines;
  return shown.map(cutNoticeLine);
}
