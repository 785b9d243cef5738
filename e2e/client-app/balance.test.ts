/*
 * Runs the money side of a client's application: reported payments, purchases of packages and
 * programs, and the balance that follows from them. Each test begins with shopper and then acts on
 * the client's page, while the coach's part is done by direct requests or on a page of his own.
 * What the coach changes reaches an open page through refreshUntil, which therefore stands before
 * readings that don't wait. Lost answers and badly timed changes are made by route handlers, and
 * expectErrors names the status that such a test provokes.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newClient, newContract, newPackage, newPayment, newProgramOnSale } from '../../backend/tests/support/people';
import { add, call, canReadFile, firstId, must, NOW, patch, read } from '../../backend/tests/support/steps';
import { pictureFile } from '../exercises/pictures';
import { pressInDialog } from '../support/clients';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goTo, tap } from '../support/screen';
import { openAsClient, refreshUntil, textOf } from './clientAtHome';

const app = setUpJourneys();

/**
 * Has the name and type of a photo but only eight bytes of content, so no browser can draw it.
 */
const UNDRAWABLE = { name: 'чек.heic', mimeType: 'image/heic', buffer: Buffer.from('ftypheic') };

const balance = (page: Page) => textOf(page.getByTestId('client-balance-money'));

/**
 * The sum paid decides what the client can afford: the package made here costs 8 000 ₽, as the
 * sums in the tests show.
 */
async function shopper(paid: number) {
  const coach = await settledCoach(app.backend);
  const client = await newClient(app.backend, coach, { name: 'Мария Лебедева', shop_enabled: true });
  await newPayment(coach, client.card, paid);
  await newPackage(coach, {}, { name: 'Персональные' });
  return { coach, client };
}

test('a client tops up with a receipt, buys a package and a program, and sees what his coach sees', async () => {
  const { coach, client } = await shopper(6100.67);
  // A package that is used up, so that it moves to the past ones once the new package arrives.
  await newContract(coach, client.card, { variant_name: 'Первый', sessions_left: 0 });
  const page = await openAsClient(app, client, 'balance');
  expect(await textOf(page.getByTestId('client-balance-package'))).toContain('Первый 0 из 10 осталось');
  await tap(page, 'client-shop-topup');
  // The offer is what the package still lacks: 8 000 − 6 100,67 = 1 899,33.
  expect(await page.getByTestId('client-payment-claim-amount').inputValue()).toBe('1899,33');
  // Above zero, yet less than half a kopeck, so it must be refused as if it were nothing.
  await page.getByTestId('client-payment-claim-amount').fill('0,004');
  // The type is changed to plain text to make the file wrong too; one tap has to show both
  // messages.
  await page.getByTestId('client-payment-claim-file').setInputFiles({ ...UNDRAWABLE, mimeType: 'text/plain' });
  await tap(page, 'client-payment-claim-send');
  await page.getByText('Сумма должна быть больше нуля').waitFor();
  await page.getByText('Чек — фото или PDF').waitFor();
  await expectAccessible(page);
  await page.getByTestId('client-payment-claim-amount').fill('4000');
  // This browser can't draw a real one: a picture that it can draw stands for a phone that does.
  const photo = { ...(await pictureFile(page)), name: 'чек.heic', mimeType: 'image/heic' };
  await page.getByTestId('client-payment-claim-file').setInputFiles(photo);
  await tap(page, 'client-payment-claim-send');
  await page.getByTestId('client-shop-waits-payment').waitFor();
  const [claim] = await read(coach, 'payment_claims');
  // A picture that can be drawn is stored as JPEG, whatever its name and type were.
  expect(claim?.['receipt_path']).toMatch(/\.jpg$/);
  expect(await canReadFile(coach, `payment-receipts/${claim?.['receipt_path']}`)).toBe(true);

  // Confirming adds the 4 000 to the account, 10 100,67 in all, tied to no contract.
  await call(coach, 'confirm_payment_claim', { p_claim: claim?.['id'], p_contract: null });
  await newProgramOnSale(coach, 1500);
  await refreshUntil(page.getByTestId('client-program-buy'));
  await expectAccessible(page);
  await tap(page, 'client-shop-buy');
  // 10 100,67 − 8 000 = 2 100,67, which still covers the program for 1 500.
  expect(await textOf(page.getByTestId('client-shop-buy-sheet'))).toContain('Пакет −8 000 ₽ Останется 2 100,67 ₽');
  await tap(page, 'client-shop-buy-confirm');
  await page.getByTestId('client-shop-purchase-status').getByText('Ждёт тренера').waitFor();
  // The program is bought while the package waits for the coach, so the two purchases draw on the
  // same account one after the other.
  await tap(page, 'client-program-buy');
  await tap(page, 'client-program-buy-confirm');
  await page.getByTestId('client-program-bought').waitFor();

  const desk = await openAsCoach(app, { user: coach });
  await goTo(desk, 'Клиенты');
  await desk.getByRole('button', { name: 'Мария Лебедева' }).first().click();
  await tap(desk, 'package-purchase-confirm');
  await refreshUntil(page.getByText('Прошлые пакеты · 1'));
  expect(await textOf(page.getByTestId('client-balance-package'))).toContain('8 из 8 осталось');
  await page.getByText('Прошлые пакеты · 1').click();
  expect(await textOf(page.getByTestId('client-balance-past-packages'))).toMatch(
    /Первый Закончился проведено 10 из 10$/,
  );
  // 10 100,67 − 8 000 − 1 500 = 600,67. The coach's card must come to the same sum.
  expect(await balance(page)).toBe('Оплачено 10 100,67 ₽ Пакеты 8 000 ₽ Программы 1 500 ₽ Ваш баланс Аванс 600,67 ₽');
  expect(await textOf(desk.getByTestId('client-account-money'))).toContain('600,67 ₽');

  await tap(page, 'client-moves-open');
  const moves = page.getByTestId('client-move');
  // The coach's device tells of the package in its next save, a moment after the purchase.
  await refreshUntil(moves.nth(3));
  await expectAccessible(page);
  // The wait above is content with a fourth move; the exact count also rules out a fifth.
  expect(await moves.count()).toBe(4);
  expect(await textOf(page.getByTestId('client-moves'))).toContain('Пакет оформлен');
  expect(await textOf(page.getByTestId('client-moves'))).toContain('Программа «Сила» −1 500 ₽');
  // The program is not a personal training, so this filter must hide it.
  await page.getByLabel('Тип тренировок').selectOption('personal');
  expect(await textOf(page.getByTestId('client-moves'))).not.toContain('Программа');
});

test('the second of a pair may pay for something of her own where the shop is open', async () => {
  const { coach, client: host } = await shopper(0);
  const client = await newClient(app.backend, coach, { name: 'Яна Белова' });
  // Yana becomes the second of the host's pair, while her own shop is still closed.
  await newContract(coach, host.card, { pair_client_id: client.card.client_id, session_type_snapshot: 'pair' });
  const grant = { kind: 'points', reward: 'discount', percent: 10, points_spent: 10, granted_at: NOW };
  await add(coach, 'reward_grants', { ...client.card, ...grant });
  const page = await openAsClient(app, client, 'balance');
  await page.getByTestId('client-balance-pair-money').waitFor();
  // Read once, which is sound only because the pair's money is already on the page.
  expect(await page.getByTestId('client-payment-claim-add').count()).toBe(0);

  await must(patch(coach, 'clients', client.card.client_id, { shop_enabled: true }));
  await refreshUntil(page.getByTestId('client-shop'));
  expect(await textOf(page.getByTestId('client-shop'))).toContain('Скидку 10% применит тренер, если оформит блок сам.');
  await page.getByTestId('client-payment-claim-add').waitFor();
  await expectAccessible(page);
  await tap(page, 'client-shop-topup');
  // The whole price, not 7 200: the 10% discount is left for the coach to apply.
  expect(await page.getByTestId('client-payment-claim-amount').inputValue()).toBe('8000');
});

test('an answer that is lost buys nothing twice, and a purchase can be cancelled', async () => {
  app.expectErrors(/status of 504/);
  const { coach, client } = await shopper(20000);
  const page = await openAsClient(app, client, 'balance');
  await tap(page, 'client-shop-buy');
  // The purchase is stored; its answer is lost, and so is that to the look-up.
  await page.route(/package_purchases/, (route) => route.fetch().then(() => route.fulfill({ status: 504 })));
  await tap(page, 'client-shop-buy-confirm');
  await page.getByText('Не удалось купить.').waitFor();
  // Waits for handlers still at work, so that none of them answers the second attempt.
  await page.unrouteAll({ behavior: 'wait' });
  await tap(page, 'client-shop-buy-confirm');
  await page.getByTestId('client-shop-purchase').waitFor();
  // The second attempt has to find the stored purchase instead of adding another.
  expect(await read(coach, 'package_purchases')).toHaveLength(1);

  // The coach gives the money back while the purchase waits for him.
  await newPayment(coach, client.card, 13_000, { kind: 'refund' });
  // 20 000 − 13 000 leaves 7 000, which is 1 000 short of the price.
  await refreshUntil(page.getByText('на счёте не хватает 1 000 ₽'));
  await tap(page, 'client-shop-purchase-withdraw');
  await pressInDialog(page, 'Отменить покупку');
  await page.getByTestId('client-shop-topup').waitFor();
  expect(await read(coach, 'package_purchases')).toEqual([]);
});

test('a payment that was reported on a bad line is reported once, with the sum that was typed last', async () => {
  app.expectErrors(/status of 504/);
  const { coach, client } = await shopper(100);
  const page = await openAsClient(app, client, 'balance');
  // Reads the stored claims afresh at each call, so it can be compared before and after a report.
  const sums = async () => (await read(coach, 'payment_claims')).map(({ amount }) => amount);
  const report = async (amount: string) => {
    await page.getByTestId('client-payment-claim-amount').fill(amount);
    await tap(page, 'client-payment-claim-send');
  };
  /** The claim is stored; its answer is lost, and so is that to the look-up. */
  const reportInVain = async (amount: string) => {
    await page.route(/payment_claims/, (route) => route.fetch().then(() => route.fulfill({ status: 504 })));
    await report(amount);
    await page.getByText('Не удалось отправить.').waitFor();
    await page.unrouteAll({ behavior: 'wait' });
  };

  await tap(page, 'client-payment-claim-add');
  await reportInVain('500');
  await pressInDialog(page, 'Закрыть');
  await page.getByRole('dialog').getByText('Закрыть', { exact: true }).click();
  // Leaving the tab and coming back opens the form anew, and the same 500 must still be known as
  // already reported.
  await tap(page, 'client-tab-today');
  await tap(page, 'client-tab-balance');
  await tap(page, 'client-payment-claim-add');
  await report('500');
  await page.getByTestId('client-payment-claim-amount').waitFor({ state: 'detached' });
  expect(await sums()).toEqual([500]);

  await tap(page, 'client-payment-claim-add');
  await reportInVain('1000');
  // The 1 000 is stored although its answer was lost, so this report has to replace it, not stand
  // beside it.
  await report('10000');
  await page.getByTestId('client-payment-claim-amount').waitFor({ state: 'detached' });
  // Without a comparer, sort compares numbers as strings, which puts 10 000 before 500.
  expect((await sums()).sort()).toEqual([10_000, 500]);
});

test('a price that the coach changes while the sheet is open is told and not charged', async () => {
  app.expectErrors(/status of 400/);
  const { coach, client } = await shopper(20000);
  const program = await newProgramOnSale(coach, 1000);
  const page = await openAsClient(app, client, 'balance');
  await tap(page, 'client-program-buy');
  // Changed while the sheet is open and without a refresh, so the page still confirms the old 1
  // 000.
  await patch(coach, 'programs', program, { sale_price: 3000 });
  await tap(page, 'client-program-buy-confirm');
  expect(await textOf(page.getByTestId('client-program-buy-changed'))).toContain('Цена изменилась: теперь 3 000 ₽.');
  await tap(page, 'client-program-buy-back');
  // Opening the sheet again takes up the new price, and this time the client agrees to 3 000.
  await tap(page, 'client-program-buy');
  await page.getByText('Купить за 3 000 ₽').click();
  await page.getByTestId('client-program-bought').waitFor();
  expect(await read(coach, 'program_purchases')).toMatchObject([{ price: 3000 }]);
});

test('a shop that the coach closes at this moment sells nothing, and blames no money', async () => {
  app.expectErrors(/status of 403/);
  const { coach, client } = await shopper(20000);
  const page = await openAsClient(app, client, 'balance');
  await tap(page, 'client-shop-buy');
  const close = () => patch(coach, 'clients', client.card.client_id, { shop_enabled: false });
  // Closes the shop after the request has left the page and before the server gets it. It steps in
  // once, so later requests pass untouched.
  await page.route(/package_purchases/, (route) => close().then(() => route.continue()), { times: 1 });
  await tap(page, 'client-shop-buy-confirm');
  // The account holds 20 000 for a package of 8 000, so a message about missing money would be
  // false.
  await page.getByText('тренер изменил предложение или закрыл покупки').waitFor();
});

test('a claim that the coach has just confirmed is not withdrawn, and keeps its receipt', async () => {
  const { coach, client } = await shopper(100);
  const page = await openAsClient(app, client, 'balance');
  await tap(page, 'client-payment-claim-add');
  await page.getByTestId('client-payment-claim-amount').fill('1500,60');
  // The file can't be converted, so it is stored as it came, which the .heic ending below shows.
  await page.getByTestId('client-payment-claim-file').setInputFiles(UNDRAWABLE);
  await tap(page, 'client-payment-claim-send');
  await tap(page, 'client-payment-claim-withdraw');
  // The confirmation falls between the opening of the withdrawal dialog and its answer, so the
  // page acts on an outdated claim.
  await call(coach, 'confirm_payment_claim', {
    p_claim: await firstId(read(coach, 'payment_claims')),
    p_contract: null,
  });
  await pressInDialog(page, 'Отозвать');
  await page.getByText('Тренер уже ответил на заявку.').waitFor();

  await refreshUntil(page.getByTestId('client-payment-claim-status').getByText('Подтверждено'));
  // 100 + 1 500,60 = 1 600,60, shown without the last zero.
  expect(await balance(page)).toContain('Аванс 1 600,6 ₽');
  const [claim] = await read(coach, 'payment_claims');
  expect(claim?.['receipt_path']).toMatch(/\.heic$/);
  // The refused withdrawal must not have taken the file with it.
  expect(await canReadFile(coach, `payment-receipts/${claim?.['receipt_path']}`)).toBe(true);

  // The payment made from a claim carries the claim's id, which is how the corrected sum and the
  // later deletion find their way back to its row.
  await must(patch(coach, 'payments', String(claim?.['id']), { amount: 1000 }));
  await refreshUntil(page.getByTestId('client-payment-claim-row').getByText('тренер исправил на 1 000 ₽'));
  await must(coach.rest('DELETE', `payments?id=eq.${claim?.['id']}`));
  await refreshUntil(page.getByTestId('client-payment-claim-status').getByText('Удалено тренером'));

  await must(patch(coach, 'clients', client.card.client_id, { status: 'archived' }));
  await refreshUntil(page.getByTestId('client-balance-archived'));
  // The anchored pattern matches just the shop and the button for a new claim, not other ids that
  // begin alike.
  expect(await page.getByTestId(/^client-(shop|payment-claim-add)$/).count()).toBe(0);
});
