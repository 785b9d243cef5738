import type { Page } from 'playwright-core';
import { goTo, tap } from './screen';

/** Goes to the coach's profile and taps the rows named by their test ids. */
export async function openProfile(page: Page, ...rows: readonly string[]): Promise<void> {
  await goTo(page, 'Профиль');
  for (const row of rows) await tap(page, row);
}

export const openSettings = (page: Page, ...rows: readonly string[]) =>
  openProfile(page, 'profile-settings-row', ...rows);

/** Says yes to the open question, which must be put in these words. */
export async function confirmWith(page: Page, label: string, warning = ''): Promise<void> {
  const dialog = page.getByRole('dialog').filter({ hasText: warning });
  await dialog.getByRole('button', { name: label, exact: true }).click();
  await dialog.waitFor({ state: 'detached' });
}
