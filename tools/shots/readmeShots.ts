/*
 * Takes the pictures in docs/screenshots: for each entry the studio opens the role's home screen,
 * the entry's own way leads on from there, and the settled page is photographed. Each entry has a
 * fresh page, but all share one backend, so what one way writes is there for those after it.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import type { NewsRole } from '@/help/whatsNew/whatsNewItem';
import { tap } from '../../e2e/support/screen';
import { ROOT } from '../packageProgram';
import { type Studio, settled } from './studio';

const FOLDER = join(ROOT, 'docs', 'screenshots');

/** Each with the way to it from the home screen. Some of the ways write, so the order matters. */
const SCREENS: readonly (readonly [role: NewsRole, name: string, open?: (page: Page) => Promise<void>])[] = [
  ['coach', 'dashboard'],
  ['coach', 'calendar', (page) => tap(page, 'coach-tab-calendar')],
  ['coach', 'client-card', openCard],
  ['coach', 'statistics', (page) => tapAll(page, 'coach-tab-finance', 'finance-view-stats')],
  ['client', 'home', clearNotices],
  ['client', 'progress', (page) => tap(page, 'client-tab-progress')],
  ['coach', 'workout', startWorkout],
];

export async function takeReadmeShots(studio: Studio): Promise<number> {
  // One after another, since running them together would lose the order of their writes.
  for (const [role, name, open] of SCREENS) {
    await studio(role, async (page) => {
      await open?.(page);
      await settled(page);
      // The .jpg ending selects the format, and quality applies only because it is JPEG.
      await page.screenshot({ path: join(FOLDER, `${role}-${name}.jpg`), quality: 70 });
    });
  }
  return SCREENS.length;
}

async function tapAll(page: Page, ...testIds: readonly string[]): Promise<void> {
  for (const testId of testIds) await tap(page, testId);
}

async function openCard(page: Page): Promise<void> {
  await tap(page, 'coach-tab-clients');
  await page
    .getByTestId(/^client-row-/)
    .first()
    .click();
}

/** They would push his next session off the screen. */
async function clearNotices(page: Page): Promise<void> {
  await page.getByTestId('client-poll-option').first().click();
  await tapAll(
    page,
    'client-poll-send',
    'client-announcement-remove',
    'confirm-modal-confirm-btn',
    'client-first-steps-hide',
  );
  // Lets the requests of the taps finish before the reload, which would cut them off.
  await settled(page);
  await page.reload();
  await page.getByTestId('client-next-session').waitFor();
}

async function startWorkout(page: Page): Promise<void> {
  await tapAll(page, 'next-session-open', 'psb-skip-btn');
  await settled(page);
  await tap(page, 'wt-start-btn');
  // Marks two sets as done, settling before each tap so that the second meets the screen the first
  // one left.
  for (let set = 0; set < 2; set++) {
    await settled(page);
    await tap(page, 'wt-set-done');
  }
}
