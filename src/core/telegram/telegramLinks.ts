import { getTelegramWebApp, isTelegramMiniApp, tryTelegram } from './webApp';

export const TELEGRAM_BOT_LINK = 'https://t.me/kestrova_ai_bot';

export function telegramShareLink(url: string, text: string): string {
  return `https://t.me/share/url?url=${encodeURIComponent(url)}&text=${encodeURIComponent(text)}`;
}

/** Opens a page outside the application, so that what the user has typed stays where it is. */
export function openExternalLink(address: string): void {
  const url = new URL(address, location.origin).href;
  if (openThroughTelegram(url)) return;
  // With the feature "noopener" a refused window can't be told from an opened one.
  const opened = window.open(url, '_blank');
  if (opened) opened.opener = null;
  else location.assign(url);
}

/** A call, or a chat in a messenger. Inside Telegram its own links open without leaving it. */
export function openContactLink(url: string): void {
  if (url.startsWith('tel:')) location.assign(url);
  else if (!openInsideTelegram(url)) openExternalLink(url);
}

/** False when this is no Telegram link, or there is no Telegram around the page to take it. */
export function openInsideTelegram(url: string): boolean {
  const app = getTelegramWebApp();
  if (!url.startsWith('https://t.me/') || !isTelegramMiniApp() || !app?.openTelegramLink) return false;
  return !!tryTelegram(() => {
    app.openTelegramLink?.(url);
    return true;
  });
}

function openThroughTelegram(url: string): boolean {
  const app = getTelegramWebApp();
  if (!isTelegramMiniApp() || !app?.openLink) return false;
  return !!tryTelegram(() => {
    app.openLink?.(url);
    return true;
  });
}
