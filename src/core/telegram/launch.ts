/**
 * The start page has no tag for Telegram's script: on networks that block Telegram such a tag hangs the whole start.
 * The script is asked for only when the launch looks like Telegram's, and never waited for long.
 */
import {
  getTelegramWebApp,
  isTelegramMiniApp,
  isTelegramVersionAtLeast,
  type TelegramEvent,
  type TelegramWebApp,
  tryTelegram,
} from './webApp';

const SDK_URL = 'https://telegram.org/js/telegram-web-app.js';
const SDK_TIMEOUT_MS = 3000;
const LAYOUT_EVENTS: readonly TelegramEvent[] = ['safeAreaChanged', 'contentSafeAreaChanged', 'viewportChanged'];

interface TelegramLaunchSignals {
  readonly search: string;
  readonly hash: string;
  readonly hasWebviewProxy: boolean;
  readonly hasIosProxy: boolean;
  readonly hasSdk: boolean;
}

export function telegramLaunchSignals(): TelegramLaunchSignals {
  const page = typeof window === 'undefined' ? undefined : window;
  return {
    search: page?.location.search ?? '',
    hash: page?.location.hash ?? '',
    hasWebviewProxy: !!page?.TelegramWebviewProxy,
    hasIosProxy: !!page?.webkit?.messageHandlers?.performAction,
    hasSdk: !!page?.Telegram,
  };
}

export function looksLikeTelegramLaunch(signals: TelegramLaunchSignals): boolean {
  return (
    signals.hasWebviewProxy || signals.hasIosProxy || signals.hasSdk || /tgWebApp/i.test(signals.search + signals.hash)
  );
}

/** Also where Telegram's script could not be loaded. */
export function isInsideTelegram(): boolean {
  const { search, hash } = telegramLaunchSignals();
  return isTelegramMiniApp() || /tgWebApp/i.test(search + hash);
}

interface SdkOptions {
  readonly document?: Document;
  readonly timeoutMs?: number;
  /** The script came after the start had gone on without it. */
  readonly onLateLoad?: () => void;
}

/** Completes when the script has loaded, has failed or is late; never fails. */
export function loadTelegramSdk(options: SdkOptions = {}): Promise<void> {
  const { document: page = globalThis.document, timeoutMs = SDK_TIMEOUT_MS, onLateLoad } = options;
  if (!page) return Promise.resolve();
  return new Promise((resolve) => {
    let completed = false;
    const complete = () => {
      completed = true;
      clearTimeout(timer);
      resolve();
    };
    const timer = setTimeout(complete, timeoutMs);
    try {
      const script = page.createElement('script');
      script.src = SDK_URL;
      script.async = true;
      script.onload = () => (completed ? onLateLoad?.() : complete());
      script.onerror = complete;
      page.head.append(script);
    } catch {
      complete();
    }
  });
}

/** Prepares the mini-app and keeps the layout's insets current. Gives the function that stops listening. */
export function initTelegramMiniApp(): () => void {
  const app = getTelegramWebApp();
  if (!app) {
    if (/tgWebAppFullscreen/i.test(location.search + location.hash)) reserveTopEdge();
    return () => {};
  }
  tryTelegram(() => app.ready?.());
  tryTelegram(() => app.expand?.());
  if (/^(ios|android)/.test(app.platform ?? '') && isTelegramVersionAtLeast(app, '8.0')) {
    tryTelegram(() => app.requestFullscreen?.());
  }
  // Otherwise scrolling a list down closes the application.
  if (isTelegramVersionAtLeast(app, '7.7')) tryTelegram(() => app.disableVerticalSwipes?.());
  document.documentElement.classList.add('telegram-mini-app');

  const applyInsets = () => applyTelegramSafeAreas(app);
  applyInsets();
  for (const event of LAYOUT_EVENTS) tryTelegram(() => app.onEvent?.(event, applyInsets));
  return () => {
    for (const event of LAYOUT_EVENTS) tryTelegram(() => app.offEvent?.(event, applyInsets));
  };
}

/** Where the script can't be loaded, nobody tells how much the phone's status bar and Telegram's own buttons take. */
function reserveTopEdge(): void {
  const { style } = document.documentElement;
  style.setProperty('--tg-safe-area-top', 'max(44px, env(safe-area-inset-top))');
  style.setProperty('--tg-content-safe-area-top', '46px');
}

function applyTelegramSafeAreas({ safeAreaInset, contentSafeAreaInset }: TelegramWebApp): void {
  const { style } = document.documentElement;
  for (const side of ['top', 'bottom'] as const) {
    style.setProperty(`--tg-safe-area-${side}`, `${safeAreaInset?.[side] ?? 0}px`);
    style.setProperty(`--tg-content-safe-area-${side}`, `${contentSafeAreaInset?.[side] ?? 0}px`);
  }
}
