/** A coach with one client, Anna, on Thursday, 5 March 2026, and the way into her card. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { newClient } from '../../backend/tests/support/people';
import { returningVisit, settledCoach } from '../support/coach';
import type { Journeys } from '../support/journeys';
import { expectAccessible, goTo } from '../support/screen';
import type { Visit } from '../support/visit';

/**
 * Playwright's allTextContents doesn't wait, so the text is polled until it fits; no match gives
 * an empty string. Several matches are joined with " | ", and each run of whitespace, no-break
 * spaces included, becomes one plain space, so expected strings are written with plain spaces.
 */
export const expectText = (locator: Locator) =>
  expect.poll(async () => (await locator.allTextContents()).join(' | ').replace(/\s+/g, ' '));

export async function measuredClient(app: Journeys) {
  const coach = await settledCoach(app.backend);
  const anna = await newClient(app.backend, coach, { name: 'Анна Орлова', gender: 'female' });

  async function openAt(visit: Visit): Promise<Page> {
    const page = await app.blankPage(visit);
    // Installed before the first navigation, so that the application's scripts see this date from
    // their first run.
    await page.clock.install({ time: new Date('2026-03-05T12:00:00+03:00') });
    await page.goto('/');
    return page;
  }

  return {
    coach,
    anna,
    // The user comes after the spread, so a visit passed in can't replace Anna.
    openAsAnna: (visit: Visit = {}) => openAt({ ...visit, user: anna }),
    async openCard(visit: Visit = {}): Promise<Page> {
      const page = await openAt(returningVisit(coach, visit));
      await goTo(page, 'Клиенты');
      await page.getByRole('button', { name: 'Анна Орлова' }).first().click();
      await page.getByTestId('bodycomp-section').waitFor();
      return page;
    },
    /** Waits until the coach's rows of a table are these. */
    stored: (columns: string, table: string) =>
      expect.poll(() => app.backend.sql(`select ${columns} from ${table} where coach_id = $1 order by 1`, [coach.id])),
    // The prefix keeps to the coach's own folder. Rows are sorted by the whole path but cut to its
    // last part, so the file names alone needn't come out in alphabetical order.
    storedFiles: () =>
      expect.poll(async () => {
        const rows = await app.backend.sql("select name from storage.objects where name like $1 || '/%' order by 1", [
          coach.id,
        ]);
        return rows.map(({ name }) => String(name).split('/').at(-1));
      }),
    async seen(page: Page, name: string): Promise<void> {
      await expectAccessible(page);
      await app.screenshot(page, `body-${name}`);
    },
  };
}
