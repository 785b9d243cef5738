import type { Page } from 'playwright-core';
import { expect } from 'vitest';

export const pressInDialog = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

export async function closeDialogs(page: Page): Promise<void> {
  await expect.poll(() => page.keyboard.press('Escape').then(() => page.getByRole('dialog').count())).toBe(0);
}

/** From the list of clients. Leaves the new client's card open. */
export async function addClient(page: Page, name: string): Promise<void> {
  await page.getByTestId('clients-add-btn').click();
  await page.getByLabel('Имя клиента').fill(name);
  await pressInDialog(page, 'Добавить клиента');
  await page.getByTestId('client-card').waitFor();
}
