/*
 * Follows one bonus for a shared hour from the coach's books to the client's phone and back. The
 * rows that make the hour shared are written straight into the database, then the client sees the
 * bonus announced and priced into her next block. The coach issues a cheaper block, which uses up
 * part of the bonus, and the phone must show the rest. Each half relies on the one before: the
 * phone is reloaded after the coach's grant has reached the server.
 */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aClient, aContract, aGrant, aSession } from '@/model/testing/samples';
import { newPackage } from '../../backend/tests/support/people';
import { must, patch, read, upsert } from '../../backend/tests/support/steps';
import { returningVisit } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, tap } from '../support/screen';
import { coachWithBooks, expectText, openCard, openOnFifthOfMarch } from './books';

const app = setUpJourneys();

test('a shared hour earns a bonus, which the client sees and the coach takes off her next block', async () => {
  const anna = aClient({ id: createId('c') });
  const oleg = aClient({ id: createId('c'), name: 'Олег Белов' });
  const contract = aContract({ id: createId('ac'), clientId: anna.id, sessionsLeft: 9 });
  const hour = { date: '2026-03-02', status: 'done' } as const;
  const hers = aSession({ ...hour, id: createId('se'), clientId: anna.id, contractId: contract.id });
  const his = aSession({ ...hour, id: createId('se'), clientId: oleg.id, contractId: null });
  const coach = await coachWithBooks(app, {
    clients: [anna, oleg],
    activeContracts: [contract],
    sessions: [hers, his],
    rewardGrants: [aGrant({ id: createId('rg'), clientId: anna.id, reward: 'discount', percent: 10 })],
  });
  await must(patch(coach, 'clients', toDbId(anna.id), { shop_enabled: true }));
  await newPackage(coach);
  const client = await app.backend.signUp('client');
  await must(upsert(coach, 'trainer_regulation', { coach_id: coach.id, pair_bonus_percent: 25, shared_slots: true }));
  // Postgres runs "linked" though nothing selects from it. The join request takes its booking id
  // from "asked", so the three rows go in together. The mapped ids fill $3 to $5 in order: her
  // card, her session, his session.
  await app.backend.sql(
    `with linked as (insert into client_accounts (user_id, coach_id, client_id) values ($1, $2, $3)),
     asked as (
       insert into booking_requests (id, coach_id, client_id, kind, requested_date, requested_time, status, created_at, session_id)
       values (gen_random_uuid(), $2, $3, 'book', '2026-03-02', '10:00', 'confirmed', '2026-03-01', $4) returning id)
     insert into join_requests (coach_id, client_id, slot_date, window_start, window_end, status, booking_request_id, partner_session_id)
     select $2, $3, '2026-03-02', '10:00', '11:00', 'agreed', id, $5 from asked`,
    [client.id, coach.id, ...[anna, hers, his].map(({ id }) => toDbId(id))],
  );

  const phone = await openOnFifthOfMarch(app, { user: client });
  await expectText(phone, 'client-pair-bonus-earned').toMatch(/^\+500 ₽.*вы и Олег.*до 31 мая/);
  await tap(phone, 'client-pair-bonus-seen');
  await phone.reload();
  // The coach's birthday is told among the same notices.
  await phone.getByText('день рождения').waitFor();
  // count() does not wait, so without the birthday notice above, a zero could just mean that the
  // notices had not been drawn yet.
  expect(await phone.getByTestId('client-pair-bonus-earned').count()).toBe(0);
  await tap(phone, 'client-tab-balance');
  // The 10% discount goes first, 20 000 to 18 000, then the bonus of 500 gives 17 500.
  await expectText(phone, 'client-pair-bonus').toContain('Следующий блок20 000 ₽17 500 ₽');
  await expectText(phone, 'client-pair-bonus').toContain('при покупке ниже цена полная');
  await expectText(phone, 'client-pair-bonus-history').toContain('вы и Олег · 25% от 2 000 ₽');
  await expectAccessible(phone);

  const page = await openOnFifthOfMarch(app, returningVisit(coach));
  await openCard(page, anna.name);
  await tap(page, 'client-account-issue');
  await tap(page, 'issue-custom-block');
  await page.getByTestId('issue-sessions-input').fill('1');
  await page.getByTestId('issue-price-input').fill('800 ₽');
  // The discount leaves 720, and the bonus covers half of that, 360, although 500 is available.
  // The remaining price happens to be 360 as well.
  await expectText(page, 'preview-price').toBe('800 ₽ 360 ₽');
  await tap(page, 'issue-contract-btn');
  await expect.poll(() => read(coach, 'reward_grants?kind=eq.pair')).toMatchObject([{ amount: 360 }]);

  await phone.reload();
  await tap(phone, 'client-tab-balance');
  await expectText(phone, 'client-pair-bonus-sum').toBe('140 ₽');
  // The discount is spent by now, so just the remaining 500 - 360 = 140 comes off: 800 - 140 =
  // 660.
  await expectText(phone, 'client-pair-bonus').toContain('Следующий блок800 ₽660 ₽');
});
