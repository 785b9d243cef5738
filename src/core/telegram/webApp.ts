interface TelegramInset {
  readonly top?: number;
  readonly bottom?: number;
}

export type TelegramEvent = 'safeAreaChanged' | 'contentSafeAreaChanged' | 'viewportChanged' | 'homeScreenAdded';

/** The object that Telegram's script publishes. Older Telegram clients lack any of its members. */
export interface TelegramWebApp {
  readonly initData?: string;
  readonly initDataUnsafe?: { readonly start_param?: string };
  readonly platform?: string;
  readonly safeAreaInset?: TelegramInset;
  readonly contentSafeAreaInset?: TelegramInset;
  readonly BackButton?: {
    show?(): void;
    hide?(): void;
    onClick?(handler: () => void): void;
  };
  readonly HapticFeedback?: {
    impactOccurred?(style: 'light' | 'medium' | 'heavy'): void;
    notificationOccurred?(type: 'error' | 'success' | 'warning'): void;
    selectionChanged?(): void;
  };
  ready?(): void;
  expand?(): void;
  isVersionAtLeast?(version: string): boolean;
  requestFullscreen?(): void;
  disableVerticalSwipes?(): void;
  onEvent?(event: TelegramEvent, handler: () => void): void;
  offEvent?(event: TelegramEvent, handler: () => void): void;
  openLink?(url: string): void;
  openTelegramLink?(url: string): void;
  addToHomeScreen?(): void;
  checkHomeScreenStatus?(answer: (status: string) => void): void;
  requestWriteAccess?(answer: (granted: boolean) => void): void;
}

declare global {
  interface Window {
    Telegram?: { readonly WebApp?: TelegramWebApp };
    TelegramWebviewProxy?: unknown;
    webkit?: { readonly messageHandlers?: { readonly performAction?: unknown } };
  }
}

/** Telegram's object throws at what its host doesn't support; that must never stop a screen. */
export function tryTelegram<Result>(call: () => Result): Result | undefined {
  try {
    return call();
  } catch {
    return undefined;
  }
}

export function getTelegramWebApp(): TelegramWebApp | null {
  return typeof window === 'undefined' ? null : (tryTelegram(() => window.Telegram?.WebApp) ?? null);
}

/** The object alone proves nothing: the script publishes it in any browser. */
export function isTelegramMiniApp(): boolean {
  const app = getTelegramWebApp();
  return !!app && (!!app.initData || (typeof app.platform === 'string' && app.platform !== 'unknown'));
}

export function isTelegramVersionAtLeast(app: TelegramWebApp, version: string): boolean {
  return tryTelegram(() => app.isVersionAtLeast?.(version)) === true;
}

/** The parameter of the link that opened the mini-app; invite codes travel in it. */
export function telegramStartParam(search: string): string | null {
  return (
    getTelegramWebApp()?.initDataUnsafe?.start_param || new URLSearchParams(search).get('tgWebAppStartParam') || null
  );
}
