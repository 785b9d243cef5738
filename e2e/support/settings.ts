import type { Page } from 'playwright-core';

/** Goes to the settings by the navigation that the screen's width shows, and taps the rows named by their test ids. */
export async function openSettings(page: Page, ...rows: readonly string[]): Promise<void> {
  await page.getByRole('navigation', { name: 'Разделы' }).getByRole('button', { name: 'Настройки' }).click();
  for (const row of rows) await page.getByTestId(row).click();
}

/** Says yes to the open question, which must be put in these words. */
export async function confirmWith(page: Page, label: string, warning = ''): Promise<void> {
  const dialog = page.getByRole('dialog').filter({ hasText: warning });
  await dialog.getByRole('button', { name: label, exact: true }).click();
  await dialog.waitFor({ state: 'detached' });
}
