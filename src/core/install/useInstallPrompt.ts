/*
 * Tells a screen whether to offer installation, in which way, and what a tap should start. The
 * browser's offer lives in a store shared by the page, the Telegram shortcut in state of the hook.
 * `installPromptMode` chooses between them, and a change of either renders the screen again.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { isAndroidApp } from '@/core/config/buildSettings';
import { getTelegramWebApp, isTelegramMiniApp, isTelegramVersionAtLeast, tryTelegram } from '@/core/telegram/webApp';
import { browserInstallOffer, showBrowserInstallPrompt, watchBrowserInstallOffer } from './browserInstallOffer';
import { type InstallMode, installPromptMode } from './installPromptMode';

interface InstallPromptState {
  readonly visible: boolean;
  readonly mode: InstallMode | null;
  install(): void;
}

export function useInstallPrompt(): InstallPromptState {
  const offer = useSyncExternalStore(watchBrowserInstallOffer, browserInstallOffer);
  const mode = installPromptMode({
    installed: isAndroidApp() || offer === 'installed' || runsStandalone(),
    inTelegram: isTelegramMiniApp(),
    telegramOffersShortcut: useTelegramShortcutOffer(),
    browserOffersPrompt: offer !== null,
    userAgent: navigator.userAgent,
  });
  // In `ios-hint` mode `install` does nothing: no browser offer is held then, so
  // `showBrowserInstallPrompt` returns at once.
  return {
    visible: mode !== null,
    mode,
    install: mode === 'telegram' ? addTelegramShortcut : showBrowserInstallPrompt,
  };
}

function useTelegramShortcutOffer(): boolean {
  // False until Telegram reports the status, so the shortcut is not offered before that.
  const [offered, setOffered] = useState(false);
  useEffect(() => {
    const app = getTelegramWebApp();
    if (!isTelegramMiniApp() || !app?.addToHomeScreen || !isTelegramVersionAtLeast(app, '8.0')) return;
    const onAdded = () => setOffered(false);
    tryTelegram(() => app.checkHomeScreenStatus?.((status) => setOffered(status === 'missed' || status === 'unknown')));
    tryTelegram(() => app.onEvent?.('homeScreenAdded', onAdded));
    // Needs the same function that was registered, or the listener would stay.
    return () => tryTelegram(() => app.offEvent?.('homeScreenAdded', onAdded));
  }, []);
  return offered;
}

function addTelegramShortcut(): void {
  tryTelegram(() => getTelegramWebApp()?.addToHomeScreen?.());
}

function runsStandalone(): boolean {
  // Safari on iOS tells of a home screen start through `navigator.standalone`.
  return (
    matchMedia('(display-mode: standalone)').matches || ('standalone' in navigator && navigator.standalone === true)
  );
}
