/** A small practice on the Sunday on which the clocks go forward, whatever day it really is. */
import type { Page } from 'playwright-core';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Session } from '@/model/records/session';
import { aClient, aContract, aSession, aState } from '@/model/testing/samples';
import type { TestUser } from '../../backend/local/testBackend';
import { storeCoach } from '../../tools/seed/storeCoach';
import { returningVisit } from '../support/coach';
import { drag, pointOf } from '../support/finger';
import type { Journeys } from '../support/journeys';
import { goTo } from '../support/screen';
import type { Visit } from '../support/visit';

export const TODAY = '2026-03-29';
const NOW = `${TODAY}T09:20:00+02:00`;

/** Анна has a package of ten sessions, Борис has none. Every call makes new ids. */
export function people() {
  const anna = aClient({ id: createId('c'), gender: 'female' });
  const boris = aClient({ id: createId('c'), name: 'Борис Орлов', initials: 'БО', color: '#0f766e', gender: 'male' });
  const contract = aContract({ id: createId('ac'), clientId: anna.id, expiryDays: 60, expiryDate: '2026-04-30' });
  return {
    anna,
    boris,
    base: { clients: [anna, boris], activeContracts: [contract] },
    session: (fields: Partial<Session>) => aSession({ id: createId('se'), clientId: anna.id, date: TODAY, ...fields }),
  };
}

export async function coachWith(
  { backend }: Journeys,
  state: Partial<AppState>,
  ownWorkouts: readonly ClientWorkout[] = [],
): Promise<TestUser> {
  const coach = await backend.signUp('coach');
  const generated = {
    state: aState(state),
    linkedClientIds: [],
    clientSide: { ownWorkouts, announcements: [], polls: [] },
  };
  await backend.transaction((tx) => storeCoach(tx, generated, coach.id, new Map()));
  return coach;
}

export async function openOnThatDay(app: Journeys, coach: TestUser, visit: Visit = {}): Promise<Page> {
  const page = await app.blankPage(returningVisit(coach, { ...visit, context: { timezoneId: 'Europe/Berlin' } }));
  await page.clock.setSystemTime(NOW);
  await page.goto('/');
  return page;
}

export async function openCalendar(app: Journeys, coach: TestUser, visit?: Visit): Promise<Page> {
  const page = await openOnThatDay(app, coach, visit);
  await goTo(page, 'Календарь');
  await page.getByTestId('cal2-grid').or(page.getByTestId('calendar-list-page')).waitFor();
  return page;
}

/** What the server holds for the coach: one text a row, made by the SQL expression. */
export function stored({ backend }: Journeys, coach: TestUser, table: string, expression: string) {
  return async () => {
    const query = `select (${expression})::text as line from ${table} where coach_id = $1 order by 1`;
    return (await backend.sql<{ line: string }>(query, [coach.id])).map(({ line }) => line);
  };
}

/** A block of the day grid, by the beginning of what a screen reader says of it. */
export const block = (page: Page, label: string) => page.locator(`[role="button"][aria-label^="${label}"]`).first();

export const slot = (page: Page, time: string) => page.locator(`.fc-timegrid-slot-lane[data-time="${time}:00"]`);

export const shownDay = (page: Page) => () => page.getByTestId('cal2-grid').getAttribute('data-date');

/** Holds the block until it lifts, and carries it so many hours down, and sideways by so many pixels. */
export async function carry(page: Page, label: string, hours: number, sideways = 0): Promise<void> {
  const from = await pointOf(block(page, label), 0.5, 0.25);
  const halfHour = (await slot(page, '12:00').boundingBox())?.height ?? 0;
  const to = { x: from.x + sideways, y: from.y + hours * 2 * halfHour };
  await drag(page, from, to, () => page.locator('.fc-event-selected').first().waitFor({ state: 'attached' }));
}

export async function noDialog(page: Page): Promise<void> {
  await page.waitForFunction(() => document.querySelector('[role="dialog"]') === null);
}
