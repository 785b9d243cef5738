/** What the journeys of a client's application share. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { TestUser } from '../../backend/local/testBackend';
import type { Row } from '../../backend/local/testRequests';
import { add, must, upsert } from '../../backend/tests/support/steps';
import type { Journeys } from '../support/journeys';
import { tap } from '../support/screen';
import type { Visit } from '../support/visit';

/** Opens the application on the client's phone, and in it this tab. */
export async function openAsClient(app: Journeys, user: TestUser, tab = 'today', visit: Visit = {}): Promise<Page> {
  const page = await app.open({ ...visit, user });
  await tap(page, `client-tab-${tab}`);
  return page;
}

/** Coming back to the page refreshes it at once, which spares the wait for the next poll. */
export function refresh(page: Page): Promise<unknown> {
  return page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
}

/** A refresh is skipped while another one or a write is under way, so it is asked for until the news is there. */
export async function refreshUntil(news: Locator): Promise<void> {
  const arrived = () => refresh(news.page()).then(() => news.count());
  await expect.poll(arrived, { interval: 250 }).toBeGreaterThan(0);
}

/** The text as it is read, whatever its line breaks and no-break spaces. */
export async function textOf(element: Locator): Promise<string> {
  return (await element.innerText()).replace(/\s+/g, ' ').trim();
}

export function setRules(coach: TestUser, rules: Row): Promise<unknown> {
  return must(upsert(coach, 'trainer_regulation', { coach_id: coach.id, ...rules }));
}

/** Every day from 09:00 to 13:00. */
export async function workMornings(coach: TestUser): Promise<void> {
  const hours = { coach_id: coach.id, start_time: '09:00', end_time: '13:00', slot_duration_minutes: 60 };
  for (let weekday = 0; weekday < 7; weekday++) await add(coach, 'coach_availability', { ...hours, weekday });
}

/** Opens a day of the schedule, from its month or the one before. */
export async function openDay(page: Page, date: string): Promise<void> {
  await page.locator('button.cs-day').first().waitFor();
  if ((await page.getByTestId(`cs-day-${date}`).count()) === 0) await tap(page, 'cs-next-month');
  await tap(page, `cs-day-${date}`);
}
