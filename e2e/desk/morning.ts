/*
 * Stores a small, fixed morning of one coach with two clients and hands back the records together
 * with the helpers that act on them. Rows go in before a page is opened, and those that others
 * refer to go first: clients, then packages, then the payment. The helpers share the coach and
 * Anna's user, so what they read is limited to this coach's rows or to her messages. Those that
 * return `expect.poll` check nothing until a matcher is called on them and awaited. Stored rows
 * are sorted by the first selected column unless another order is given.
 */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { aClient, aContract, aPayment, aSession, aWorkingRule } from '@/model/testing/samples';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toContractRow } from '@/persistence/rows/contractRows';
import { toPaymentRow } from '@/persistence/rows/paymentRows';
import { toAvailabilityRuleRow } from '@/persistence/rows/scheduleRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { returningVisit, settledCoach } from '../support/coach';
import type { Journeys } from '../support/journeys';
import { storeRows } from '../support/rows';
import type { Visit } from '../support/visit';

/**
 * Each run of whitespace becomes one space, line breaks and non-breaking spaces included, so «Долг
 * 20 000 ₽» can be written with plain spaces. The ends aren't trimmed: a space there would make
 * `toBe` fail.
 */
export const expectText = (locator: Locator) =>
  expect.poll(async () => (await locator.innerText()).replace(/\s+/g, ' '));

/**
 * Thursday, 5 March 2026, 10:35; the coach works on Fridays. Anna has the application, a paid package and a session at
 * 15:00. Oleg owes 20 000 ₽.
 */
export async function morning(app: Journeys) {
  const [coach, annaUser] = await Promise.all([settledCoach(app.backend), app.backend.signUp('client')]);
  const anna = aClient({ id: createId('c'), gender: 'female', joinedAt: '2026-03-01' });
  const oleg = aClient({ id: createId('c'), name: 'Олег Белов', initials: 'ОБ', joinedAt: '2026-03-01' });
  const contract = aContract({ id: createId('ac'), clientId: anna.id });
  const session = aSession({ id: createId('se'), clientId: anna.id, time: '15:00' });
  // The mappers take the coach's id as their second argument, so the records themselves needn't
  // carry it.
  const store = <T>(table: string, toRow: (record: T, coachId: string) => Row, ...records: T[]) =>
    storeRows(
      coach,
      table,
      records.map((record) => toRow(record, coach.id)),
    );

  await store('clients', toClientRow, anna, oleg);
  // Oleg's package gets no payment below, and that is where his debt comes from.
  await store('active_contracts', toContractRow, contract, aContract({ id: createId('ac'), clientId: oleg.id }));
  await store('payments', toPaymentRow, aPayment({ id: createId('pay'), clientId: anna.id, contractId: contract.id }));
  await store('sessions', toSessionRow, session);
  await store('coach_availability', toAvailabilityRuleRow, aWorkingRule({ id: createId('av'), weekday: 5 }));
  // This row ties Anna's sign-in to her card. Oleg has none, which makes him the client without
  // the application.
  await app.backend.sql('insert into client_accounts (user_id, coach_id, client_id) values ($1, $2, $3)', [
    annaUser.id,
    coach.id,
    toDbId(anna.id),
  ]);

  async function open(visit: Visit = {}): Promise<Page> {
    const page = await app.blankPage(returningVisit(coach, visit));
    // The clock is installed before the page loads, so its first scripts already see 10:35. The
    // offset is written out to keep the moment the same in any time zone of the machine.
    await page.clock.install({ time: new Date('2026-03-05T10:35:00+03:00') });
    await page.goto('/');
    await page.getByTestId('dashboard-page').waitFor();
    return page;
  }

  /** Waits until the coach's rows of a table are these. */
  const stored = (columns: string, table: string, order = '1') =>
    expect.poll(() =>
      app.backend.sql(`select ${columns} from ${table} where coach_id = $1 order by ${order}`, [coach.id]),
    );

  const linkAnnasTelegram = () =>
    app.backend.sql('insert into client_telegram (user_id, chat_id) values ($1, 1)', [annaUser.id]);
  // The messages are joined into one JSON string, so `toContain` finds a text in whichever field
  // or message it stands.
  const toldToAnna = () =>
    expect.poll(async () =>
      JSON.stringify((await app.backend.outbox()).filter(({ user_id }) => user_id === annaUser.id)),
    );

  return { coach, annaUser, anna, oleg, contract, session, store, stored, open, linkAnnasTelegram, toldToAnna };
}
