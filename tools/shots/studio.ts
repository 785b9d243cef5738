import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { todayLocalDate } from '@/core/dates/localDate';
import type { NewsRole } from '@/help/whatsNew/whatsNewItem';
import { returningVisit } from '../../e2e/support/coach';
import { newDevice } from '../../e2e/support/visit';
import { withBuiltSite } from '../builtSite';
import { seedShowcase } from '../seed/showcase/seedShowcase';
import { USUAL_SIZE } from '../seed/sizes';

/** Does the work on the role's home screen, on a phone that has never seen anything else. */
export type Studio = (role: NewsRole, work: (page: Page) => Promise<void>) => Promise<void>;

/** In the middle of the working day, with sessions behind and ahead. */
const HOUR = 14;
/** Every phone loads two years of work first, which on a busy machine takes longer than a journey may wait. */
const PATIENCE_MS = 90_000;

/** The built application with the seed of `npm run seed`, for as long as the work takes. */
export function withStudio(work: (studio: Studio) => Promise<void>): Promise<void> {
  // The clock is left alone, because the server goes by it too: the phone stands in a zone where it is that hour.
  const behind = new Date().getUTCHours() - HOUR;
  const timezoneId = `Etc/GMT${behind < 0 ? '' : '+'}${behind}`;
  process.env['TZ'] = timezoneId;

  return withBuiltSite({}, async (backend, browser) => {
    const seed = { ...USUAL_SIZE, today: todayLocalDate(), time: `${HOUR}:00` };
    const { logins } = await seedShowcase(backend, join(backend.dataFolder, 'files'), seed);

    await work(async (role, onPhone) => {
      const user = logins.find((login) => login.role === role);
      if (!user) throw new Error(`The seed has no ${role} with a login.`);
      const visit = {
        user,
        storage: { 'kestrova:holiday:v1': 'off' },
        context: { timezoneId, reducedMotion: 'reduce', serviceWorkers: 'block' },
      } as const;
      const phone = await newDevice(browser, backend, role === 'coach' ? returningVisit(user, visit) : visit);
      try {
        const page = await phone.newPage();
        page.setDefaultTimeout(PATIENCE_MS);
        await page.goto('/');
        await page.getByTestId('whats-new-btn').waitFor();
        await settled(page);
        await onPhone(page);
      } finally {
        await phone.close();
      }
    });
  });
}

/** Until nothing is loading and the picture is the finished one. */
export async function settled(page: Page): Promise<void> {
  await page.locator('#kst-splash').waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(1200);
  await page.locator('.skeleton-block:visible').first().waitFor({ state: 'detached' });
}
