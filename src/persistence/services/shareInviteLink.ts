import { openInsideTelegram, telegramShareLink } from '@/core/telegram/telegramLinks';
import { copyText } from '@/core/text/copyText';

type ShareOutcome = 'opened' | 'copied' | 'failed';

/** Through Telegram's own share page, else the system's share sheet, else the clipboard. */
export async function shareInviteLink(link: string, text: string): Promise<ShareOutcome> {
  if (openInsideTelegram(telegramShareLink(link, text))) return 'opened';
  if (typeof navigator.share !== 'function') return (await copyText(link)) ? 'copied' : 'failed';
  await navigator.share({ text, url: link }).catch(() => {
    // The person has closed the sheet.
  });
  return 'opened';
}
