import { requireBackendSettings } from '@/core/config/backendSettings';
import { IS_E2E_BUILD, isAndroidApp } from '@/core/config/buildSettings';
import { installStaleBuildReloadGuard } from '@/core/config/staleBuildGuard';
import { keepBrowserInstallOffer } from '@/core/install/browserInstallOffer';
import { parseClientInviteStart, parseFriendInviteStart } from '@/core/linking/inviteCodes';
import { storePendingInvite } from '@/core/linking/pendingInvite';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import {
  initTelegramMiniApp,
  loadTelegramSdk,
  looksLikeTelegramLaunch,
  telegramLaunchSignals,
} from '@/core/telegram/launch';
import { telegramStartParam } from '@/core/telegram/webApp';
import { startBackHistory, startTelegramBack } from '@/ui/dialogs/backHistory';
import { guardTappedPlace } from '@/ui/dialogs/tapGuard';
import { applyStoredLook } from '@/ui/theme/applyStoredLook';

/** What happens once, before anything is drawn. */
export async function preparePage(): Promise<void> {
  requireBackendSettings();
  applyStoredLook();
  startBackHistory();
  guardTappedPlace();
  registerServiceWorker();
  keepBrowserInstallOffer();
  installStaleBuildReloadGuard(createBrowserStorage());
  if (looksLikeTelegramLaunch(telegramLaunchSignals())) await loadTelegramSdk({ onLateLoad: prepareTelegram });
  prepareTelegram();
  keepInviteCodes();
}

function prepareTelegram(): void {
  initTelegramMiniApp();
  startTelegramBack();
}

/** The Android wrapper carries the files itself, and a test must see the build that it has just made. */
function registerServiceWorker(): void {
  if (!import.meta.env.PROD || IS_E2E_BUILD || isAndroidApp() || !('serviceWorker' in navigator)) return;
  window.addEventListener('load', () => {
    navigator.serviceWorker.register('/sw.js').catch((error: unknown) => {
      console.error('[sw] регистрация не удалась:', error);
    });
  });
}

/** Telegram gives its start parameter again with every reload, so the address tells that its code has been kept. */
const CODE_KEPT = '&kestrova-code=kept';

function keepInviteCodes(): void {
  const { pathname, search, hash } = location;
  const startParam = hash.endsWith(CODE_KEPT) ? null : telegramStartParam(search);
  const clientCode = parseClientInviteStart(startParam, pathname);
  const friendCode = parseFriendInviteStart(startParam, pathname);
  if (clientCode) storePendingInvite(clientCode, 'client');
  if (friendCode) storePendingInvite(friendCode, 'friend');
  // Left in the address, a code that has been dealt with would come back with every reload.
  const dealtWith = startParam ? `${hash || '#'}${CODE_KEPT}` : hash;
  if (clientCode || friendCode) history.replaceState(history.state, '', `/${search}${dealtWith}`);
}
