/*
 * Takes a coach through the answers to payment claims and package purchases while taps come twice,
 * answers get lost, or somebody else answers first. Rows are put in through the backend, the coach
 * acts in a real page, and the tables are read back to see what was booked. Routes laid over the
 * procedures decide whether a request reaches the server and whether its answer comes back. A
 * route must therefore stand before the tap that it is meant for.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { buildReceiptPath, PAYMENT_RECEIPTS_BUCKET } from '@/model/money/payments/receiptFiles';
import type { PaymentClaim } from '@/model/records/payment';
import { aClaim, aService, aVariant } from '@/model/testing/samples';
import { toPaymentClaimRow } from '@/persistence/rows/paymentRows';
import { toServiceRow, toServiceVariantRow } from '@/persistence/rows/serviceRows';
import { TAP_GUARD_MS } from '@/ui/dialogs/tapGuard';
import { newCard, newClient, newPackage, newPayment, newSession } from '../../backend/tests/support/people';
import { add, must, read, storeFile } from '../../backend/tests/support/steps';
import { openAsCoach, settledCoach } from '../support/coach';
import { pointOf } from '../support/finger';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { expectAccessible, goTo, tap } from '../support/screen';
import { expectText, openCard } from './books';

const app = setUpJourneys();

const NOT_SAVED = 'Не удалось сохранить решение. Проверьте связь и попробуйте ещё раз.';

/** The server does the work once, and its answer never arrives. */
async function loseNextAnswer(page: Page, procedure: string): Promise<void> {
  // The request is let through to the server before the connection is cut, so the booking exists
  // while the page sees a failure. With times: 1 the route is gone afterwards, and the coach's
  // second try gets a real answer.
  await page.route(
    `**/rpc/${procedure}`,
    async (route) => {
      await route.fetch();
      await route.abort('connectionreset');
    },
    { times: 1 },
  );
}

/** A poll that finds the claim confirmed would finish the job before the coach can try again. */
async function keepPollsStale(page: Page): Promise<void> {
  // The real answer is fetched and just this one word changed. The quotes in the search keep it to
  // whole JSON strings, and rejected claims pass as they are.
  await page.route('**/payment_claims?*', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replaceAll('"confirmed"', '"pending"') });
  });
}

test("a client's claims and purchases are answered, and a double tap or a lost answer books once", async () => {
  // A picture in a tab of its own names no icon, so the browser looks for one.
  app.expectErrors(/ERR_CONNECTION_RESET/, /favicon\.ico$/);
  const [coach, client] = await Promise.all([settledCoach(app.backend), app.backend.signUp('client')]);
  const cardId = await add(coach, 'clients', { coach_id: coach.id, name: 'Анна Смирнова', shop_enabled: true });
  await app.backend.sql('insert into client_accounts (user_id, coach_id, client_id) values ($1, $2, $3)', [
    client.id,
    coach.id,
    cardId,
  ]);
  const service = aService({ id: createId('svc'), visibleToClients: true });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id, name: 'Месяц', price: 5000 });
  await storeRows(coach, 'services', [toServiceRow(service, coach.id)]);
  await storeRows(coach, 'service_variants', [toServiceVariantRow(variant)]);

  // The id is made ahead of the row because the receipt's path contains it. The client stores the
  // picture first, so the claim that names the path points to a file that is there.
  const claimId = createId('pcl');
  const receiptPath = buildReceiptPath(coach.id, cardId, toDbId(claimId), 'image/jpeg');
  await must(storeFile(client, `${PAYMENT_RECEIPTS_BUCKET}/${receiptPath}`));
  const claims: readonly Partial<PaymentClaim>[] = [
    { id: claimId, amount: 3000, receiptPath },
    { amount: 700 },
    { amount: 2000 },
  ];
  // The spread comes last, so the first claim keeps the id that its receipt was stored under,
  // while the other two take the fresh one. Together they ask for 3 000 + 700 + 2 000 = 5 700.
  for (const claim of claims) {
    await storeRows(client, 'payment_claims', [
      toPaymentClaimRow(aClaim({ id: createId('pcl'), clientId: `c-${cardId}`, ...claim }), coach.id),
    ]);
  }
  const buy = () =>
    add(client, 'package_purchases', { coach_id: coach.id, client_id: cardId, variant_id: toDbId(variant.id) });
  await buy();

  const page = await openAsCoach(app, { user: coach });
  // Callers anchor the amount at the start of the row, so 700 can't be found inside a larger sum,
  // and write \s for the blank between thousands, whichever kind the screen uses.
  const claimOf = (amount: RegExp) => page.getByTestId('payment-claim-row').filter({ hasText: amount });
  await goTo(page, 'Финансы');
  await expectText(page, 'finance-claims-total').toBe('3 заявки на 5 700 ₽');
  await page.getByTestId('finance-empty').waitFor();
  await expectAccessible(page);

  // The wait for the new tab is set up before the tap. The other way round, a tab that opens
  // quickly could be missed.
  const [receipt] = await Promise.all([page.waitForEvent('popup'), tap(page, 'payment-claim-receipt')]);
  await expect.poll(() => receipt.url()).toContain(receiptPath);
  await receipt.close();

  // After the first click the next claim may move up under the pointer. That 2 claims over 700 + 2
  // 000 = 2 700 remain shows that the second click answered none of them.
  await claimOf(/^3\s000/)
    .getByTestId('payment-claim-confirm')
    .dblclick({ delay: 60 });
  await expectText(page, 'finance-claims-total').toBe('2 заявки на 2 700 ₽');
  await tap(claimOf(/^700/), 'payment-claim-reject');
  await expectText(page, 'finance-claims-total').toBe('1 заявка на 2 000 ₽');

  await keepPollsStale(page);
  await openCard(page, 'Анна Смирнова');
  await expectText(page, 'package-purchase-row').toContain('Месяц · 10 занятий · 5 000 ₽');
  // The account holds the confirmed 3 000 and the package costs 5 000. The missing 2 000 is just
  // what the open claim would bring, so the card asks for that answer first.
  await expectText(page, 'package-purchase-blocked').toBe('Сначала подтвердите оплату 2 000 ₽ — пока на счёте 3 000 ₽');
  expect(await page.getByTestId('package-purchase-confirm').isDisabled()).toBe(true);

  // The first tap books the 2 000 but reports a failure, and the second sends the same decision
  // again. The account must then stand at 3 000 + 2 000 = 5 000; 7 000 would mean that the claim
  // was booked twice.
  await loseNextAnswer(page, 'confirm_payment_claim');
  await tap(page, 'payment-claim-confirm');
  await page.getByText(NOT_SAVED).waitFor();
  await tap(page, 'payment-claim-confirm');
  await expectText(page, 'client-account-money').toBe('Предоплата 5 000 ₽');

  // Here the lost answer and the double click come together. The list is compared as a whole, so a
  // second package would fail the check.
  await loseNextAnswer(page, 'confirm_package_purchase');
  await page.getByTestId('package-purchase-confirm').dblclick();
  await expectText(page, 'client-account-why').toBe('Пакеты оплачены, долга нет.');
  await expect.poll(() => read(coach, 'active_contracts')).toMatchObject([{ price_snapshot: 5000, sessions_left: 10 }]);

  // Waits for handlers still at work and takes the stale answers away, so that what follows reads
  // the claims as they are stored.
  await page.unrouteAll({ behavior: 'wait' });
  // The first package has used up the 5 000, so the second purchase is short of its full price and
  // can just be rejected.
  await buy();
  await page.reload();
  await openCard(page, 'Анна Смирнова');
  await expectText(page, 'package-purchase-blocked').toContain('не хватает 5 000 ₽');
  await tap(page, 'package-purchase-reject');
  await page.getByTestId('package-purchase-row').waitFor({ state: 'detached' });

  // Read with the client's own account, so this also shows that the decisions reach her. Sorted,
  // because the read asks for no order.
  const column = async (table: string, name: string) => (await read(client, table)).map((row) => row[name]).sort();
  expect(await column('payment_claims', 'status')).toEqual(['confirmed', 'confirmed', 'rejected']);
  expect(await column('package_purchases', 'status')).toEqual(['confirmed', 'rejected']);
  // Two payments for the two confirmed claims: none for the rejected 700, and none for the
  // repeated confirmation.
  expect(await read(coach, 'payments?order=amount')).toMatchObject([{ amount: 2000 }, { amount: 3000 }]);
});

test("a double tap that confirms a cancellation doesn't confirm the purchase that comes under the finger", async () => {
  const coach = await settledCoach(app.backend);
  const [anna, oleg] = [await newCard(coach, { name: 'Анна Смирнова' }), await newCard(coach, { name: 'Олег Белов' })];
  // Money on Oleg's account, so that his purchase isn't blocked for want of it. Otherwise a tap on
  // its button would do nothing for the wrong reason.
  await newPayment(coach, oleg, 20_000);
  await app.backend.sql(
    `insert into booking_requests (id, coach_id, client_id, kind, target_session_id, created_at)
     values (gen_random_uuid(), $1, $2, 'cancel', $3, now())`,
    [coach.id, anna.client_id, await newSession(coach, anna)],
  );
  await app.backend.sql(
    'insert into package_purchases (id, coach_id, client_id, variant_id) values (gen_random_uuid(), $1, $2, $3)',
    [coach.id, oleg.client_id, await newPackage(coach)],
  );
  const page = await openAsCoach(app, { user: coach });
  // Before the first tap: what that one has set going must stand still with the rest.
  await page.clock.install();
  await tap(page, 'attention-toggle');
  const cancellation = page.getByTestId('booking-confirm-btn');
  const purchase = page.getByTestId('package-purchase-confirm');
  // The purchase has one line more, so its button comes to lie a little lower.
  const { x, y } = await pointOf(cancellation, 0.5, 0.75);
  // However busy the machine is, the second tap comes at once.
  await page.clock.pauseAt(Date.now() + 1000);
  await page.touchscreen.tap(x, y);
  // The second tap has to wait for this: until the cancellation is gone, the purchase has not come
  // under the finger. The page's clock stands still meanwhile, so the guard can't run out.
  await cancellation.waitFor({ state: 'detached' });
  await page.touchscreen.tap(x, y);
  // The button could have taken the tap, so it was the guard that held it back and not a disabled
  // state.
  expect(await purchase.isEnabled()).toBe(true);

  // Moves the stopped clock on by the guard's own length, taken from the dialog code so that the
  // test follows a change there. After that an ordinary click on the same button counts.
  await page.clock.runFor(TAP_GUARD_MS);
  await purchase.click();
  await expect.poll(() => read(coach, 'package_purchases')).toMatchObject([{ status: 'confirmed' }]);
});

test('a purchase whose confirmation was not answered before the page was closed can be confirmed again', async () => {
  const coach = await settledCoach(app.backend);
  const client = await newClient(app.backend, coach, { name: 'Анна Смирнова', shop_enabled: true });
  await newPayment(coach, client.card, 20_000);
  await add(client, 'package_purchases', { ...client.card, variant_id: await newPackage(coach) });
  const page = await openAsCoach(app, { user: coach });
  await openCard(page, 'Анна Смирнова');
  // The request goes out but is neither answered nor cut, so the page learns of no success and no
  // failure. This differs from loseNextAnswer, where the coach is shown an error.
  await page.route('**/rpc/confirm_package_purchase', (route) => void route.fetch());
  await tap(page, 'package-purchase-confirm');
  // The page may be closed only after the server has stored the status, or the test would cover a
  // request that was broken off.
  await expect.poll(() => read(coach, 'package_purchases')).toMatchObject([{ status: 'confirmed' }]);
  await page.close();

  const again = await openAsCoach(app, { user: coach });
  await openCard(again, 'Анна Смирнова');
  await app.screenshot(again, 'money-confirmed-without-package');
  // The row is still offered although its status is confirmed already. Comparing the package's id
  // with the one in the purchase shows that the second try finishes the same purchase and doesn't
  // make another package.
  await tap(again, 'package-purchase-confirm');
  await again.getByTestId('package-purchase-row').waitFor({ state: 'detached' });
  const [purchase] = await read(coach, 'package_purchases');
  await expect.poll(() => read(coach, 'active_contracts')).toMatchObject([{ id: purchase?.['contract_id'] }]);
});

test('a failure goes with the claim that it was about, though others still wait', async () => {
  // The first error comes from the request that is cut below, the second from the server's refusal
  // of a claim that is already answered.
  app.expectErrors(/ERR_FAILED/, /status of 400/);
  const coach = await settledCoach(app.backend);
  const cardId = await add(coach, 'clients', { coach_id: coach.id, name: 'Анна Смирнова' });
  await app.backend.sql(
    `insert into payment_claims (id, coach_id, client_id, amount, paid_on)
     select gen_random_uuid(), $1, $2, amount, current_date from unnest(array[700, 2000]) amount`,
    [coach.id, cardId],
  );
  const page = await openAsCoach(app, { user: coach });
  await openCard(page, 'Анна Смирнова');
  // Cut before it reaches the server, so the claim of 700 is still open there and the failure
  // shown is a true one.
  await page.route('**/rpc/reject_payment_claim', (route) => route.abort(), { times: 1 });
  const claims = page.getByTestId('payment-claim-row');
  await tap(claims.filter({ hasText: /^700/ }), 'payment-claim-reject');
  await page.getByText(NOT_SAVED).waitFor();

  await app.backend.sql("update payment_claims set status = 'rejected', resolved_at = now() where amount = 700");
  // Stands for the coach coming back to the tab, which makes the page look at the claims again.
  // The 700 is gone by then and its message must go with it, while the 2 000 stays.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText(NOT_SAVED).waitFor({ state: 'detached' });
  expect(await claims.count()).toBe(1);

  // Now the remaining claim is answered behind the page's back. The tap on a row that is out of
  // date gets a message of its own, not the one about the connection, and the row leaves.
  await app.backend.sql("update payment_claims set status = 'rejected', resolved_at = now()");
  await tap(page, 'payment-claim-confirm');
  await page.getByText('На заявку уже ответили').waitFor();
  await claims.waitFor({ state: 'detached' });
  await app.screenshot(page, 'money-answered-elsewhere');
});
