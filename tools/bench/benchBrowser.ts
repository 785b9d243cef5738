import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium } from 'playwright-core';
import { newPublishableKey } from '../../backend/local/keys';
import { startTestBackend, type TestBackend } from '../../backend/local/testBackend';
import { newDevice, type Visit } from '../../e2e/support/visit';
import { buildSiteWithWorkbench } from '../../e2e/support/workbench/buildWorkbench';
import { embeddedSettings } from '../buildSettings';
import { CHROMIUM_ARGS, requireChromium } from '../chromium';
import { cachedSeed } from '../seed/cachedSeed';
import type { SeededCoach } from '../seed/seedTestBackend';
import type { CoachSize } from '../seed/sizes';

export interface BenchBrowser {
  readonly backend: TestBackend;
  readonly seeded: SeededCoach;
  device(visit: Visit): Promise<BrowserContext>;
}

/** The built application on a backend with a seeded coach, and a browser, for as long as the work takes. */
export async function withBenchBrowser<T>(size: CoachSize, work: (bench: BenchBrowser) => Promise<T>): Promise<T> {
  const site = await mkdtemp(join(tmpdir(), 'kestrova-site-'));
  const closers: (() => Promise<void>)[] = [() => rm(site, { recursive: true, force: true })];
  try {
    const publishableKey = newPublishableKey();
    await buildSiteWithWorkbench(site, embeddedSettings(publishableKey));
    const seed = cachedSeed(size);
    const backend = await startTestBackend({ site, publishableKey, openData: seed.openData });
    closers.unshift(() => backend.close());
    const browser = await chromium.launch({ executablePath: requireChromium(), args: CHROMIUM_ARGS });
    closers.unshift(() => browser.close());
    return await work({
      backend,
      seeded: await seed.signIn(backend),
      async device(visit) {
        const device = await newDevice(browser, backend, { ...visit, context: { serviceWorkers: 'block' } });
        // The loader of this command wraps named functions in a call of its own, also those that are sent to the page.
        await device.addInitScript('globalThis.__name = (named) => named');
        return device;
      },
    });
  } finally {
    for (const close of closers) await close();
  }
}
