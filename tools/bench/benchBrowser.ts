import type { BrowserContext } from 'playwright-core';
import type { TestBackend } from '../../backend/local/testBackend';
import { newDevice, type Visit } from '../../e2e/support/visit';
import { withBuiltSite } from '../builtSite';
import { cachedSeed } from '../seed/cachedSeed';
import type { SeededCoach } from '../seed/seedTestBackend';
import type { CoachSize } from '../seed/sizes';

export interface BenchBrowser {
  readonly backend: TestBackend;
  readonly seeded: SeededCoach;
  device(visit: Visit): Promise<BrowserContext>;
}

/** The built application on a backend with a seeded coach, and a browser, for as long as the work takes. */
export function withBenchBrowser<T>(size: CoachSize, work: (bench: BenchBrowser) => Promise<T>): Promise<T> {
  const seed = cachedSeed(size);
  return withBuiltSite({ openData: seed.openData }, async (backend, browser) =>
    work({
      backend,
      seeded: await seed.signIn(backend),
      async device(visit) {
        // The seed's today is this machine's: in another zone its sessions may be yesterday's.
        const { timeZone: timezoneId } = new Intl.DateTimeFormat().resolvedOptions();
        const device = await newDevice(browser, backend, {
          ...visit,
          context: { serviceWorkers: 'block', timezoneId },
        });
        // The loader of this command wraps named functions in a call of its own, also those that are sent to the page.
        await device.addInitScript('globalThis.__name = (named) => named');
        return device;
      },
    }),
  );
}
