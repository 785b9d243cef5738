/** The browser offers its install prompt once, soon after the page has loaded and long before a screen asks for it. */

interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>;
}

declare global {
  interface WindowEventMap {
    beforeinstallprompt: InstallPromptEvent;
  }
}

/**
 * Null until the browser makes an offer. The whole page shares this one value.
 */
let offer: InstallPromptEvent | 'installed' | null = null;
const listeners = new Set<() => void>();

/**
 * Call it before the browser fires the event: a listener added later misses it.
 */
export function keepBrowserInstallOffer(): void {
  window.addEventListener('beforeinstallprompt', (event) => {
    // Holds back the browser's own install banner, so that the kept event can open the prompt
    // later.
    event.preventDefault();
    setOffer(event);
  });
  window.addEventListener('appinstalled', () => setOffer('installed'));
}

export function browserInstallOffer(): typeof offer {
  return offer;
}

export function watchBrowserInstallOffer(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function showBrowserInstallPrompt(): void {
  if (offer === null || offer === 'installed') return;
  offer.prompt().catch((error: unknown) => console.error('[install] окно установки не открылось:', error));
}

function setOffer(next: typeof offer): void {
  // Set before the listeners run, since they read the new value through `browserInstallOffer`.
  offer = next;
  for (const listener of listeners) listener();
}
