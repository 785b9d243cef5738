import { telegramShareLink } from '@/core/telegram/telegramLinks';
import { getTelegramWebApp, isTelegramMiniApp, tryTelegram } from '@/core/telegram/webApp';
import { copyText } from '@/core/text/copyText';

export type ShareOutcome = 'opened' | 'copied' | 'failed';

/** Through Telegram's own share page, else the system's share sheet, else the clipboard. */
export async function shareInviteLink(link: string, text: string): Promise<ShareOutcome> {
  if (shareThroughTelegram(link, text)) return 'opened';
  if (typeof navigator.share !== 'function') return (await copyText(link)) ? 'copied' : 'failed';
  await navigator.share({ text, url: link }).catch(() => {
    // The person has closed the sheet.
  });
  return 'opened';
}

function shareThroughTelegram(link: string, text: string): boolean {
  const app = getTelegramWebApp();
  if (!isTelegramMiniApp() || !app?.openTelegramLink) return false;
  return !!tryTelegram(() => {
    app.openTelegramLink?.(telegramShareLink(link, text));
    return true;
  });
}
