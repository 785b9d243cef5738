import type { BrowserContext, CDPSession, Page } from 'playwright-core';

export const SLOWDOWN = 4;

/** What the page has noted by its own clock: Node's is held up by the backend, which runs in the same process. */
interface Probe {
  dashboardPaintedAt?: number;
  /** For each tap: from the finger's lifting until the page had handled it. */
  readonly tapDelays: number[];
  commits: number;
}

declare global {
  var probe: Probe;
}

const EMPTY_PAGE = '<link rel="icon" href="data:,">';
const throttles = new WeakMap<Page, CDPSession>();

/** A new tab of the device, with the processor slowed and the probe in place. */
export async function slowTab(device: BrowserContext): Promise<Page> {
  const page = await device.newPage();
  page.setDefaultTimeout(180_000);
  const session = await device.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  throttles.set(page, session);
  await page.addInitScript(installProbe);
  return page;
}

export async function fullSpeed(page: Page): Promise<void> {
  await throttles.get(page)?.send('Emulation.setCPUThrottlingRate', { rate: 1 });
}

/** A tab of the application's origin in which nothing runs. */
export async function emptySlowTab(device: BrowserContext): Promise<Page> {
  const page = await slowTab(device);
  await page.route('**/empty.html', (route) => route.fulfill({ contentType: 'text/html', body: EMPTY_PAGE }), {
    times: 1,
  });
  await page.goto('/empty.html');
  return page;
}

export function installProbe(): void {
  globalThis.probe = { tapDelays: [], commits: 0 };

  const watcher = new MutationObserver(() => {
    if (!document.querySelector('[data-testid="dashboard-today"]')) return;
    watcher.disconnect();
    // The first task after a frame runs when that frame is painted.
    requestAnimationFrame(() => {
      const channel = new MessageChannel();
      channel.port1.onmessage = () => {
        probe.dashboardPaintedAt = performance.now();
      };
      channel.port2.postMessage(null);
    });
  });
  watcher.observe(document, { childList: true, subtree: true });

  window.addEventListener('click', ({ timeStamp }) => probe.tapDelays.push(performance.now() - timeStamp));
  // React tells its developer tools of every redraw.
  Reflect.set(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__', {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot: () => probe.commits++,
  });
}
