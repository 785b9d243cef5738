/** What journeys know about a signed-in page. */
import type { Page } from 'playwright-core';
import { AUTH_SESSION_KEY, type AuthSession } from '@/core/auth/authSession';

/** Every screen of a signed-in user is either the coach's shell or has the way out on it. */
export async function expectSignedIn(page: Page): Promise<void> {
  await page.getByTestId(/^(coach-shell|sign-out)$/).waitFor();
}

/** From a gate, or from a client's screen. */
export async function signOut(page: Page): Promise<void> {
  await page.getByTestId('sign-out').click();
  await page.getByTestId('auth-form').waitFor();
}

export async function storedSession(page: Page): Promise<AuthSession> {
  return JSON.parse(await page.evaluate((key) => localStorage.getItem(key) ?? 'null', AUTH_SESSION_KEY));
}

/** As if the page had been closed for longer than a token lives. */
export async function expireStoredSession(page: Page): Promise<void> {
  const expired = { ...(await storedSession(page)), accessToken: 'expired', expiresAt: 1 };
  await page.evaluate(({ key, text }) => localStorage.setItem(key, text), {
    key: AUTH_SESSION_KEY,
    text: JSON.stringify(expired),
  });
}
