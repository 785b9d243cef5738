/*
 * Checks whose account a debt falls on when one family member pays for another but the other has a
 * package of his own. The coach takes the money in one page, and the child's own application,
 * opened on the same day, must then tell the same balance.
 */
import { test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aClient, aContract } from '@/model/testing/samples';
import { refreshUntil } from '../client-app/clientAtHome';
import { closeDialogs } from '../support/clients';
import { setUpJourneys } from '../support/journeys';
import { goTo, tap } from '../support/screen';
import { expectText, openCard, openOnFifthOfMarch, openWithBooks } from './books';

const app = setUpJourneys();

test('what a child owes for a block of his own is taken on his card, though his mother pays for the rest', async () => {
  const mother = aClient({ id: createId('c'), name: 'Екатерина Кузнецова' });
  // The mother is set as payer, yet the package below is in the son's name. Hers costs 0, so any
  // sum on the screens can come from his alone.
  const son = aClient({ id: createId('c'), name: 'Артём Кузнецов', payerClientId: mother.id });
  const block = { variantName: 'Блок', sessionsTotal: 5, sessionsLeft: 5, priceSnapshot: 10_000 };
  const { page, coach } = await openWithBooks(app, {
    clients: [mother, son],
    activeContracts: [
      aContract({ id: createId('ac'), clientId: mother.id, priceSnapshot: 0 }),
      aContract({ id: createId('ac'), clientId: son.id, ...block }),
    ],
  });
  await openCard(page, son.name);
  await expectText(page, 'client-account-money').toBe('Долг 10 000 ₽');
  await tap(page, 'client-account-issue');
  await expectText(page, 'issue-payer-note').toContain('Встанет на счёт: Артём Кузнецов');
  await page.keyboard.press('Escape');
  await tap(page, 'client-account-pay');
  // More than is owed: 12 000 − 10 000 leaves 2 000 ahead, and it must stay on the son's account,
  // in the card and in the finance list.
  await page.getByTestId('payment-amount').fill('12 000');
  await tap(page, 'payment-submit');
  await expectText(page, 'client-account-money').toBe('Предоплата 2 000 ₽');
  await closeDialogs(page);
  await goTo(page, 'Финансы');
  await expectText(page, `finance-row-${son.id}`).toContain('Предоплата 2 000 ₽');

  const client = await app.backend.signUp('client');
  await app.backend.sql('insert into client_accounts (user_id, coach_id, client_id) values ($1, $2, $3)', [
    client.id,
    coach.id,
    toDbId(son.id),
  ]);
  const phone = await openOnFifthOfMarch(app, { user: client });
  await expectText(phone, 'client-sessions-left').toContain('5 из 5');
  // The phone is refreshed until the new sum has arrived; just then can the whole text be
  // compared. The labels run together in it because they are separate elements with no blank
  // between them.
  await refreshUntil(phone.getByTestId('client-money').getByText('Аванс 2 000 ₽'));
  await expectText(phone, 'client-money').toBe('ОплатаБез долгаАванс 2 000 ₽');
});
