import { getTelegramWebApp, isTelegramMiniApp } from '@/core/telegram/webApp';

/** Call it straight from the tap: a browser lets a tab open only then, long before the link has arrived. */
export async function openSignedLink(fetchLink: () => Promise<string>): Promise<void> {
  const telegram = getTelegramWebApp();
  if (isTelegramMiniApp() && telegram?.openLink) return telegram.openLink(await fetchLink());

  const tab = window.open('', '_blank');
  try {
    const link = await fetchLink();
    if (!tab) return location.assign(link);
    // The file is somebody else's upload: it gets no handle on the application's window.
    tab.opener = null;
    tab.location.href = link;
  } catch (error) {
    tab?.close();
    throw error;
  }
}
