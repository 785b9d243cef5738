/** What the money journeys share: a coach's rows, and the figures as the screens show them. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Row } from '@/core/rest/selectAll';
import type { AppState } from '@/model/records/appState';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toContractEventRow, toContractRow } from '@/persistence/rows/contractRows';
import { toPaymentRow } from '@/persistence/rows/paymentRows';
import { toRewardGrantRow } from '@/persistence/rows/rewardRows';
import { toServiceRow, toServiceVariantRow } from '@/persistence/rows/serviceRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import type { TestUser } from '../../backend/local/testBackend';
import { returningVisit, settledCoach } from '../support/coach';
import type { Journeys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { goTo, tap } from '../support/screen';
import type { Visit } from '../support/visit';

/** With every kind of blank as one space. */
export const textOf = async (locator: Locator) => (await locator.allTextContents()).join(' | ').replace(/\s+/g, ' ');

/**
 * Gives back a poll, so the matcher that a caller adds is tried again until it holds or the time
 * is up. Several elements are joined with ' | ' and none gives an empty text, so one toBe also
 * checks how many there are and in what order.
 */
export const expectText = (scope: Page | Locator, testId: string) =>
  expect.poll(() => textOf(scope.getByTestId(testId)), { message: testId });

/** A new coach with these records, on Thursday 5 March 2026 at noon. */
export async function openWithBooks(app: Journeys, books: Partial<AppState>): Promise<{ page: Page; coach: TestUser }> {
  const coach = await coachWithBooks(app, books);
  return { page: await openOnFifthOfMarch(app, returningVisit(coach)), coach };
}

export async function openOnFifthOfMarch(app: Journeys, visit: Visit): Promise<Page> {
  const page = await app.blankPage(visit);
  // Set before goto, so that the application reads noon of this day from its first script on. The
  // offset is written out, which makes it the same moment wherever the tests run.
  await page.clock.setSystemTime(new Date('2026-03-05T12:00:00+03:00'));
  await page.goto('/');
  return page;
}

export async function coachWithBooks(app: Journeys, books: Partial<AppState>): Promise<TestUser> {
  const coach = await settledCoach(app.backend);
  // Records that a test leaves out become an empty list, so a journey names just what it needs.
  const store = <T>(table: string, records: readonly T[] | undefined, toRow: (record: T, coachId: string) => Row) =>
    storeRows(coach, table, records?.map((record) => toRow(record, coach.id)) ?? []);
  // One table after another: contracts carry the ids of clients, sessions those of contracts, and
  // contract events those of a contract and a session. When a row is stored, the rows it points to
  // are there already.
  await store('clients', books.clients, toClientRow);
  await store('services', books.services, toServiceRow);
  await store('service_variants', books.serviceVariants, toServiceVariantRow);
  await store('active_contracts', books.activeContracts, toContractRow);
  await store('sessions', books.sessions, toSessionRow);
  await store('contract_events', books.contractEvents, toContractEventRow);
  await store('payments', books.payments, toPaymentRow);
  await store('reward_grants', books.rewardGrants, toRewardGrantRow);
  return coach;
}

export async function openCard(page: Page, name: string): Promise<void> {
  await goTo(page, 'Клиенты');
  // The name is matched as a part of the row's text, and a click refuses two matches, so no name
  // in a test may be contained in another client's row.
  await page.locator('.client-row', { hasText: name }).click();
  await page.getByTestId('client-finance-toggle').waitFor();
}

/** Waits until the question has gone, so that the next one can't be taken for it. */
export async function confirm(page: Page): Promise<void> {
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByTestId('confirm-modal-confirm-btn').waitFor({ state: 'detached' });
}

export async function chooseInCockpit(page: Page, action: string): Promise<void> {
  // Meant for a card that shows one package. Tests that show two or more press the menu button of
  // one card themselves.
  await tap(page, 'cockpit-menu-btn');
  await tap(page, `contract-action-${action}`);
}
