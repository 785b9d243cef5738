/** The two things that journeys know about the screens behind the sign-in. */
import type { Page } from 'playwright-core';

/** Every screen of a signed-in user is either the coach's shell or has the way out on it. */
export async function expectSignedIn(page: Page): Promise<void> {
  await page.getByTestId(/^(coach-shell|sign-out)$/).waitFor();
}

/** From a gate, or from a client's screen. */
export async function signOut(page: Page): Promise<void> {
  await page.getByTestId('sign-out').click();
  await page.getByTestId('auth-form').waitFor();
}
