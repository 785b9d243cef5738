/** Courtesies after a client's write has succeeded: nobody waits for them, and a failure changes nothing. */
import { ClientTelegramApiError } from '@/persistence/services/telegramApi';
import {
  type JoinRequestEvent,
  notifyCoachTelegram,
  sendClientTelegramEvent,
} from '@/persistence/services/telegramNotices';

export function notifyCoach(coachId: string, accessToken: string, lines: readonly string[]): void {
  if (lines.length === 0) return;
  notifyCoachTelegram(coachId, lines, accessToken).catch((error: unknown) => {
    // Only the codes are logged: the lines hold the client's own words.
    const cause =
      error instanceof ClientTelegramApiError
        ? `${error.code} status=${error.status ?? 'network'} rid=${error.requestId ?? 'none'}`
        : 'UNKNOWN';
    console.warn(`[client-telegram] notify-coach failed code=${cause}`);
  });
}

export function notifyJoinEvent(action: JoinRequestEvent, id: string, accessToken: string): void {
  if (id) sendClientTelegramEvent(action, id, accessToken).catch(() => {});
}
