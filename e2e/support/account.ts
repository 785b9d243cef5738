/** The two things that journeys know about the screens behind the sign-in. */
import type { Page } from 'playwright-core';

export async function expectSignedIn(page: Page): Promise<void> {
  await page.getByTestId('signed-in').waitFor();
}

export async function signOut(page: Page): Promise<void> {
  await page.getByTestId('sign-out').click();
  await page.getByTestId('auth-form').waitFor();
}
