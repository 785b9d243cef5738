/*
 * Steps for the dialogs and the list of clients. They find elements by role, label or test id, and
 * the ones that add a client return once its card is open.
 */
import type { Page } from 'playwright-core';

export const pressInDialog = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

export async function closeDialogs(page: Page): Promise<void> {
  const open = page.locator('[role="dialog"]');
  // Escape may close just one of several dialogs, so it is repeated, for about 5 s at most. If one
  // still stays, the wait below fails.
  for (let presses = 0; presses < 100 && (await open.count()) > 0; presses++) {
    await page.keyboard.press('Escape');
    await page.waitForTimeout(50);
  }
  await open.waitFor({ state: 'detached' });
}

/** From the list of clients. Leaves the new client's card open. */
export async function addClient(page: Page, name: string): Promise<void> {
  await page.getByTestId('clients-add-btn').click();
  await fillNewClient(page, name);
}

export async function fillNewClient(page: Page, name: string): Promise<void> {
  await page.getByLabel('Имя клиента').fill(name);
  await pressInDialog(page, 'Добавить клиента');
  await page.getByTestId('client-card').waitFor();
}
