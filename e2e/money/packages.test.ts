/*
 * Follows packages from sale to refund, cancellation and write-off, and checks that the coach's
 * screens, the client's application and the stored rows agree on the money. A test builds its
 * books with the sample makers, opens them on 5 March 2026 and works through the client's card.
 * The helpers at the top turn sums on the screen into numbers and walk round the screens that show
 * them. Dates and sums in the tests depend on that fixed day, and steps within a test build on the
 * balance that the step before has left.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { Contract } from '@/model/records/contract';
import { aClient, aContract, aGrant, anEvent, aPayment, aService, aSession, aVariant } from '@/model/testing/samples';
import type { TestUser } from '../../backend/local/testBackend';
import { read } from '../../backend/tests/support/steps';
import { refreshUntil } from '../client-app/clientAtHome';
import { block } from '../schedule/practice';
import { closeDialogs } from '../support/clients';
import { drag, pointOf } from '../support/finger';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { openSettings } from '../support/settings';
import { finishEarly } from '../workouts/gym';
import { chooseInCockpit, confirm, expectText, openCard, openOnFifthOfMarch, openWithBooks, textOf } from './books';

const app = setUpJourneys();

const ANNA = 'Анна Смирнова';

/** The first number of a text; 0 where the screen shows none. */
async function figure(page: Page, testId: string): Promise<number> {
  // Takes digits with blanks between them and a decimal part: 'Долг 9 333,33 ₽' gives '9 333,33',
  // then 9333.33. The words and a minus before the number are dropped, so a prepayment of 2 000
  // and a debt of 2 000 read alike.
  const [number = '0'] = (await textOf(page.getByTestId(testId))).match(/\d[\d ]*([.,]\d+)?/) ?? [];
  return Number(number.replaceAll(' ', '').replace(',', '.'));
}

/** From the open card of the only client round all screens that tell her debt, and back to the card. */
async function expectEverywhere(page: Page, { debt, received }: { debt: number; received: number }): Promise<void> {
  // Asks again until the number fits, since the screens are redrawn after a save. The test id
  // serves as the message, to tell which of the places was wrong.
  const expectFigure = (testId: string, amount: number) =>
    expect.poll(() => figure(page, testId), { message: testId }).toBe(amount);
  await expectFigure('client-account-money', debt);
  await expectFigure('client-money', debt);
  await closeDialogs(page);
  // The card tells kopecks but the lists round them, so 9333.33 on the card is 9333 here and in
  // the sums below. At no debt there may be no badge at all, which figure reads as 0.
  await expectFigure('client-debt-badge', Math.round(debt));
  await goTo(page, 'Сегодня');
  // A missing tile would read as 0 and let a debt of 0 pass before the screen is drawn. The same
  // holds for the finance summary below.
  await page.getByTestId('tile-debt').waitFor();
  await expectFigure('tile-debt', Math.round(debt));
  await goTo(page, 'Финансы');
  await page.getByTestId('finance-summary').waitFor();
  await expectFigure('finance-total-debt', Math.round(debt));
  await expectFigure('finance-month-received', Math.round(received));
  // Back through the finance list, so that the caller can go on from the open card where it began.
  await page.getByTestId('finance-screen').getByRole('button', { name: ANNA }).click();
  await page.getByTestId('client-account').waitFor();
}

async function pay(page: Page, amount: string): Promise<void> {
  await page.getByTestId('payment-amount').fill(amount);
  // Pressed twice on purpose: the sums that the callers check afterwards would show a second
  // payment. The form has to be gone before the next step, or that step could meet it again.
  await page.getByTestId('payment-submit').dblclick();
  await page.getByTestId('payment-form').waitFor({ state: 'detached' });
}

async function pressOnMove(page: Page, text: RegExp, name: string): Promise<void> {
  await tap(page, 'client-account-moves-open');
  // The text picks one move by its sign and amount. It must match a single row, since the click
  // refuses two.
  await button(page.getByTestId('client-account-move').filter({ hasText: text }), name).click();
}

/** Her own application, open on «Баланс». */
async function openAsHerself(coach: TestUser, clientId: string): Promise<Page> {
  const client = await app.backend.signUp('client');
  await app.backend.sql('insert into client_accounts (user_id, coach_id, client_id) values ($1, $2, $3)', [
    client.id,
    coach.id,
    toDbId(clientId),
  ]);
  // The phone gets the same fixed day as the coach's page; on another day it could tell the same
  // package differently.
  const phone = await openOnFifthOfMarch(app, { user: client });
  await tap(phone, 'client-tab-balance');
  return phone;
}

/** That many sessions held on the package day after day, from 11 February on. */
function heldOn({ id: contractId, clientId }: Contract, count: number) {
  // The day is written without a carry into March, so at most 18 sessions fit: 11 + 17 is 28
  // February. The twelve used below end on the 22nd.
  const sessions = Array.from({ length: count }, (_, at) =>
    aSession({ id: createId('se'), clientId, contractId, date: `2026-02-${11 + at}`, status: 'done' }),
  );
  // One event for each session ties it to the package as taken from it. The two lists carry the
  // names that the books use, so a test can spread the result straight in.
  const contractEvents = sessions.map(({ id }) => anEvent({ id: createId('ce'), contractId, sessionId: id }));
  return { sessions, contractEvents };
}

test('a package is sold, overrun, paid, corrected and forgiven, and every screen tells the same debt', async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc') });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id });
  // Held without any package. They stay apart from the sale until the coach takes them off the new
  // block by hand.
  const held = ['02-26', '03-02', '03-03', '03-04'].map((day) =>
    aSession({ id: createId('se'), clientId: anna.id, date: `2026-${day}`, status: 'done' }),
  );
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [variant],
    sessions: held,
    rewardGrants: [aGrant({ id: createId('rg'), clientId: anna.id, reward: 'discount', percent: 20 })],
  });
  await openCard(page, ANNA);

  await tap(page, 'view-issue-contract-btn');
  await tap(page, `issue-variant-${variant.id}`);
  // A block can't hold half a session, so this is refused before a whole number is entered.
  await page.getByTestId('issue-sessions-input').fill('2,5');
  await page.getByText('Сколько занятий в блоке — целое число').waitFor();
  await page.getByTestId('issue-sessions-input').fill('3');
  // The discount of 20 percent takes 12 500 down to 10 000, and the field for money paid now
  // starts with that reduced price. Paying 4 000 of it leaves 6 000 owed.
  await page.getByTestId('issue-price-input').fill('12 500');
  await tap(page, 'issue-paid-now');
  expect(await page.getByTestId('issue-paid-amount').inputValue()).toBe('10000');
  await page.getByTestId('issue-paid-amount').fill('4000');
  await expectText(page, 'preview-price').toBe('12 500 ₽ 10 000 ₽');
  await expectText(page, 'preview-account-after').toBe('Останется долг 6 000 ₽');
  await expectAccessible(page);
  // Two clicks must sell one block. The debt of 6 000 shows it here, and the single stored
  // contract at the end.
  await page.getByTestId('issue-contract-btn').dblclick();
  await expectText(page, 'contract-price-line').toBe('Цена блока 10 000 ₽ не оплачено 6 000 ₽');
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });
  await expectAccessible(page);
  await expectEverywhere(page, { debt: 6000, received: 4000 });

  // Four sessions on a package of three: the last costs a third of 10 000.
  await tap(page, 'uncovered-sessions-debit');
  await confirm(page);
  await expectText(page, 'contract-overage').toMatch(/^Сверх блока 1 занятие 3 333,33 ₽/);
  // The 6 000 still owed for the block and 3 333,33 for the session beyond it.
  await expectEverywhere(page, { debt: 9333.33, received: 4000 });

  await tap(page, 'client-account-pay');
  await pay(page, '6 000');
  // The 6 000 goes to the block first, so its price reads as paid while the session beyond it is
  // still owed. Received this month: 4 000 + 6 000.
  await expectText(page, 'contract-price-line').toBe('Цена блока 10 000 ₽ оплачено');
  await expectEverywhere(page, { debt: 3333.33, received: 10_000 });

  // Raising the payment of 6 000 to 7 000 brings the debt from 3 333,33 to 2 333,33, and that rest
  // is forgiven. Received is 4 000 + 7 000 = 11 000: forgiven money closes a debt but doesn't
  // count as received.
  await pressOnMove(page, /\+6\s000/, 'Изменить');
  await pay(page, '7000');
  await tap(page, 'client-account-forgive');
  await confirm(page);
  await expectText(page, 'client-account-why').toBe('Долга нет. Прощено 2 333,33 ₽.');
  await expectEverywhere(page, { debt: 0, received: 11_000 });

  // The deleted 4 000 is owed again in full. What was forgiven stays as it was: 13 333,33 − 7 000
  // − 2 333,33 = 4 000.
  await pressOnMove(page, /\+4\s000/, 'Удалить');
  await confirm(page);
  await expectEverywhere(page, { debt: 4000, received: 7000 });

  const stored = async () => (await read(coach, 'payments')).map((row) => `${row['kind']} ${row['amount']}`).sort();
  await expect.poll(stored).toEqual(['forgiven 2333.33', 'payment 7000']);
  // The fourth session doesn't push the counter below zero: the row keeps 0, and what goes beyond
  // the block is worked out apart from it.
  expect(await read(coach, 'active_contracts')).toMatchObject([{ price_snapshot: 10_000, sessions_left: 0 }]);
}, 180_000);

test('a package is paused, extended, corrected, refunded no further than it was paid, and cancelled', async () => {
  const anna = aClient({ id: createId('c') });
  // Ten sessions for 20 000, ending on 10 March. The payments below cover the price with 5 000 of
  // real money and 15 000 forgiven, so there is no debt but little to give back.
  const contract = aContract({ id: createId('ac'), clientId: anna.id, expiryDays: 9, expiryDate: '2026-03-10' });
  const paid = { clientId: anna.id, contractId: contract.id };
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    activeContracts: [contract],
    payments: [
      aPayment({ ...paid, id: createId('pay'), amount: 5000, method: 'card' }),
      aPayment({
        ...paid,
        id: createId('pay'),
        amount: 15_000,
        kind: 'forgiven',
        method: 'other',
        paidAt: '2026-03-02',
      }),
    ],
  });
  await openCard(page, ANNA);

  await chooseInCockpit(page, 'pause');
  await confirm(page);
  await expectText(page, 'contract-card').toContain('На паузе');
  await chooseInCockpit(page, 'extend');
  // A double click adds 14 days once: 10 March becomes the 24th, 19 days from the 5th. Twice would
  // give 33.
  await page.getByTestId('contract-extend-14').dblclick();
  await expectText(page, 'contract-expiry').toBe('Осталось 19 дней · срок стоит на паузе');
  await chooseInCockpit(page, 'resume');
  await confirm(page);

  await tap(page, 'contract-adjust-open');
  // None of the ten sessions is used, so there is none to put back.
  expect(await page.getByTestId('adjust-plus').isDisabled()).toBe(true);
  // Here both clicks are meant to count: 10 goes down to 8.
  await page.getByTestId('adjust-minus').dblclick();
  await tap(page, 'adjust-reason-Другое');
  await expectAccessible(page);
  await tap(page, 'adjust-save');
  await expectText(page, 'cockpit-sessions-left').toBe('8');

  await chooseInCockpit(page, 'cancel');
  // The eight sessions left are worth 16 000, but just 5 000 was paid in money, and the refund
  // stops there. The forgiven part is not paid out.
  await page.getByText('Клиенту можно вернуть 5 000 ₽.').waitFor();
  await app.screenshot(page, 'cancel-refund-first');
  await expectAccessible(page);
  await tap(page, 'contract-refund-first');
  await expectText(page, 'contract-refund-confirm').toBe('Вернуть 5 000 ₽');
  await page.getByTestId('contract-refund-confirm').dblclick();
  await page.getByTestId('contract-refund-sheet').waitFor({ state: 'detached' });
  // After the refund the question about cancelling is back. It is declined for now, so that the
  // balance can be checked while the package still runs.
  await expectText(page, 'confirm-modal-confirm-btn').toBe('Отменить договор');
  await tap(page, 'confirm-modal-cancel-btn');
  // The 5 000 that came in and went out again cancel each other, and the refund opens no new debt.
  await expectEverywhere(page, { debt: 0, received: 0 });

  await tap(page, 'client-account-moves-open');
  await page.getByTestId('account-move-period').selectOption('custom');
  await page.getByTestId('account-move-from').fill('2026-03-05');
  await expect.poll(() => page.getByTestId('client-account-move').count()).toBe(3);
  await expectAccessible(page);
  // An end before the beginning gets a message of its own, not simply an empty list.
  await page.getByTestId('account-move-to').fill('2026-03-01');
  await page.getByText('Конец периода раньше начала').waitFor();
  await page.keyboard.press('Escape');

  await tap(page, 'cockpit-menu-btn');
  // Waits until the menu is open; the count after it doesn't wait and would find no refund in a
  // closed menu either. With all the money returned, the action is no longer offered.
  await page.getByTestId('contract-action-cancel').waitFor();
  expect(await page.getByTestId('contract-action-refund').count()).toBe(0);
  await tap(page, 'contract-action-cancel');
  await confirm(page);
  await tap(page, 'contract-history-toggle');
  // The cancelled package has moved to the history, and from there the forgiven part can still be
  // removed.
  await page.getByTestId('payment-list').locator('.list-row', { hasText: 'Долг прощён' }).getByRole('button').click();
  await confirm(page);

  const stored = async () =>
    (await read(coach, 'payments')).map((it) => `${it['kind']} ${it['amount']} ${it['method']}`).sort();
  // The refund went out by card like the payment, although no method was picked. The 8 sessions
  // and the end on 24 March outlast the cancellation.
  await expect.poll(stored).toEqual(['payment 5000 card', 'refund 5000 card']);
  expect(await read(coach, 'active_contracts')).toMatchObject([
    { status: 'cancelled', sessions_left: 8, expiry_date: '2026-03-24' },
  ]);
});

test('a session that was taken off by hand is owed when it is held after all, for the coach and for the client', async () => {
  const anna = aClient({ id: createId('c') });
  // Two sessions for 4 000, so one is worth 2 000. One has been held on the block, and the session
  // of 4 March stands outside it. The name hides the imported helper within this test.
  const block = aContract({
    id: createId('ac'),
    clientId: anna.id,
    sessionsTotal: 2,
    sessionsLeft: 1,
    priceSnapshot: 4000,
  });
  const { sessions, contractEvents } = heldOn(block, 1);
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    activeContracts: [block],
    sessions: [...sessions, aSession({ id: createId('se'), clientId: anna.id, date: '2026-03-04', status: 'done' })],
    contractEvents,
    payments: [aPayment({ id: createId('pay'), clientId: anna.id, contractId: block.id, amount: 4000 })],
  });
  await openCard(page, ANNA);
  await tap(page, 'contract-adjust-open');
  await tap(page, 'adjust-minus');
  await tap(page, 'adjust-reason-Перенос из таблицы');
  await tap(page, 'adjust-save');
  await expectText(page, 'cockpit-sessions-left').toBe('0');
  // Taking the last session off by hand costs nothing in itself: the block is paid, so no line
  // about money is shown.
  expect(await page.getByTestId('client-account-money').count()).toBe(0);

  await tap(page, 'uncovered-sessions-debit');
  await confirm(page);
  // Nothing is left on the block, so the session held on 4 March goes beyond it and is owed at the
  // block's own price, 4 000 / 2.
  await expectText(page, 'contract-overage').toMatch(/^Сверх блока 1 занятие 2 000 ₽/);
  await expectText(page, 'client-account-why').toBe('Пакеты оплачены (4 000 ₽), не оплачены занятия сверх пакета.');
  await app.screenshot(page, 'corrected-card');
  await expectEverywhere(page, { debt: 2000, received: 4000 });
  await tap(page, 'client-account-moves-open');
  await page
    .getByTestId('client-account-move')
    .filter({ hasText: /сверх пакета.*−2\s000/ })
    .waitFor();
  await app.screenshot(page, 'corrected-moves');

  const phone = await openAsHerself(coach, anna.id);
  // The exact text below is compared once the debt has reached the phone. There 4 000 was paid
  // against 4 000 for packages and 2 000 beyond them, which leaves 2 000.
  await refreshUntil(phone.getByTestId('client-balance-money').getByText('К оплате 2 000 ₽'));
  await expectText(phone, 'client-balance-money').toBe(
    'Оплачено 4 000 ₽Пакеты 4 000 ₽Занятия сверх пакета 2 000 ₽Ваш балансК оплате 2 000 ₽',
  );
  await app.screenshot(phone, 'corrected-client');
});

test('a refund counts held sessions at the price of a single one, until nothing is left to give back', async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc') });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id });
  // One session on its own costs 5 000, against 2 000 within the block of ten. The contract names
  // a variant of the same service, which is how this price comes into the refund.
  const single = aVariant({ id: createId('sv'), serviceId: service.id, sessionsCount: 1, price: 5000 });
  const contract = aContract({
    id: createId('ac'),
    clientId: anna.id,
    serviceVariantId: variant.id,
    priceSnapshot: 20_000,
  });
  const { page } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [variant, single],
    activeContracts: [contract],
    payments: [
      aPayment({ id: createId('pay'), clientId: anna.id, contractId: contract.id, amount: 16_000 }),
      aPayment({
        id: createId('pay'),
        clientId: anna.id,
        contractId: contract.id,
        amount: 4000,
        kind: 'forgiven',
        createdAt: '2026-03-02T09:00:00Z',
      }),
    ],
  });
  await openCard(page, ANNA);

  // Takes two more sessions off and opens the refund, so each call makes the used part larger. The
  // correction must have closed before the menu is pressed.
  async function useTwoSessions(): Promise<void> {
    await tap(page, 'contract-adjust-open');
    await page.getByTestId('adjust-minus').dblclick();
    await tap(page, 'adjust-reason-Другое');
    await tap(page, 'adjust-save');
    await page.getByTestId('adjust-sessions').waitFor({ state: 'detached' });
    await chooseInCockpit(page, 'refund');
  }
  await useTwoSessions();
  await expectText(page, 'contract-refund-sheet').toMatch(/^Оплачено ?16 000 ₽Прощено ?4 000 ₽/);
  // Paid and forgiven make 20 000, and two sessions at 5 000 leave 10 000. At the block's own
  // price it would have been 16 000.
  await expectText(page, 'contract-refund-used').toBe('Проведено 2 × 5 000 ₽ (разовое) −10 000 ₽');
  await expectText(page, 'contract-refund-confirm').toBe('Вернуть 10 000 ₽');
  // Closed without paying out, so that the second round counts from the same payments.
  await button(page.getByTestId('contract-refund-sheet'), 'Отмена').click();
  await page.getByTestId('contract-refund-sheet').waitFor({ state: 'detached' });

  await useTwoSessions();
  // Four sessions at 5 000 use up the whole 20 000.
  await expectText(page, 'contract-refund-note').toContain('возвращать нечего');
  expect(await page.getByTestId('contract-refund-confirm').count()).toBe(0);
});

test('money paid ahead buys the next block, and each of the two gives back its own part', async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc') });
  const [first, second] = [20_000, 22_000].map((price) =>
    aVariant({ id: createId('sv'), serviceId: service.id, name: `За ${price / 1000}`, price }),
  );
  // An array built by map may be empty as far as the types know. This rules it out for the rest of
  // the test.
  if (!first || !second) throw new Error('two packages are needed');
  const old = aContract({
    id: createId('ac'),
    clientId: anna.id,
    serviceVariantId: first.id,
    variantName: 'Первый',
    sessionsLeft: 3,
  });
  // Both payments are tied to the first block, although it costs 20 000. The other 22 000 is money
  // ahead, and the refunds below must not hand it out with the old block.
  const paid = { clientId: anna.id, contractId: old.id };
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [first, second],
    activeContracts: [old],
    ...heldOn(old, 7),
    payments: [20_000, 22_000].map((amount) => aPayment({ ...paid, id: createId('pay'), amount })),
  });
  await openCard(page, ANNA);
  await expectText(page, 'client-account-money').toBe('Предоплата 22 000 ₽');
  await tap(page, 'client-account-issue');
  await tap(page, `issue-variant-${second.id}`);
  await expectText(page, 'preview-account-after').toBe('Останется на счёте 0 ₽');
  // The earlier 22 000 covers the new block, and the note keeps the coach from entering it as paid
  // again.
  await expectText(page, 'issue-paid-now').toContain('Без внесённых раньше 22 000 ₽');
  await tap(page, 'issue-contract-btn');
  await expectText(page, 'contract-price-line').toBe('Цена блока 22 000 ₽ оплачено | Цена блока 20 000 ₽ оплачено');

  for (const [name, amount] of [
    ['За 22', '22 000'],
    ['Первый', '6 000'],
  ] as const) {
    // Two blocks are open, so the menu is looked for within the card that carries the name.
    await tap(page.getByTestId('contract-card').filter({ hasText: name }), 'cockpit-menu-btn');
    await tap(page, 'contract-action-refund');
    // No session of the new block was held, so its whole 22 000 goes back. The first has 3 of 10
    // left, worth 6 000, whatever was paid beyond its price.
    await expectText(page, 'contract-refund-confirm').toBe(`Вернуть ${amount} ₽`);
    await tap(page, 'contract-refund-confirm');
    await page.getByTestId('contract-refund-sheet').waitFor({ state: 'detached' });
    await expectText(page, 'client-account-why').toBe('Долга нет.');
  }
  await expectText(page, 'contract-price-line').toBe(
    'Цена блока 22 000 ₽ возврат оформлен | Цена блока 20 000 ₽ возврат оформлен',
  );

  await expect.poll(() => read(coach, 'payments?kind=eq.refund')).toHaveLength(2);
  const phone = await openAsHerself(coach, anna.id);
  // 42 000 came in and 28 000 went back. The 14 000 left is the price of the seven sessions held,
  // so the client owes nothing.
  await expectText(phone, 'client-balance-money').toBe('Оплачено 14 000 ₽Пакеты 14 000 ₽Ваш балансБез долга');

  // Neither way of ending a refunded block may bring a debt back.
  for (const action of ['complete', 'cancel']) {
    await page.getByTestId('cockpit-menu-btn').first().click();
    await tap(page, `contract-action-${action}`);
    await confirm(page);
    await expectText(page, 'client-account-why').toBe('Долга нет.');
  }
});

test('a block that was issued by mistake gives back what it had taken over', async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc') });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id });
  // Twelve sessions were held on this block of ten. The two beyond it cost 2 000 each, which is
  // the debt of 4 000 below.
  const old = aContract({ id: createId('ac'), clientId: anna.id, serviceVariantId: variant.id, sessionsLeft: 0 });
  const grants = [aGrant({ reward: 'gift' }), aGrant({ reward: 'discount', percent: 10 })];
  const { page } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [variant],
    activeContracts: [old],
    ...heldOn(old, 12),
    payments: [aPayment({ id: createId('pay'), clientId: anna.id, contractId: old.id })],
    rewardGrants: grants.map((grant) => ({ ...grant, id: createId('rg'), clientId: anna.id })),
  });
  await openCard(page, ANNA);
  await expectText(page, 'client-account-money').toBe('Долг 4 000 ₽');

  // Opens the form and checks that both rewards are offered, but sells nothing: the gift makes 10
  // sessions 11, and 10 percent off brings 20 000 down to 18 000.
  async function issue(): Promise<void> {
    await tap(page, 'client-account-issue');
    await tap(page, `issue-variant-${variant.id}`);
    await expectText(page, 'preview-sessions').toBe('11 занятий');
    await expectText(page, 'preview-price').toBe('20 000 ₽ 18 000 ₽');
  }
  await issue();
  await tap(page, 'issue-paid-now');
  // Counted from 11 February, the eleventh and twelfth sessions fall on the 21st and 22nd. They
  // leave the old block for the new one, and 11 − 2 = 9 remain. The debt of 4 000 goes with them.
  await expectText(page, 'preview-moved-over').toBe(
    'Перейдут проведённые сверх прежнего блока: 21 февраля, 22 февраля. Останется 9 занятий.',
  );
  await expectText(page, 'preview-account-after').toBe('Останется на счёте 0 ₽');
  // Unticked again, so the block is sold without a payment, and cancelling it later leaves no
  // money behind.
  await tap(page, 'issue-paid-now');
  await tap(page, 'issue-contract-btn');
  await expectText(page, 'cockpit-sessions-left').toBe('9 | 0');
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });

  await tap(page, 'client-account-issue');
  await tap(page, `issue-variant-${variant.id}`);
  // A second block of the same kind needs the coach's word that it is wanted. The form is then
  // closed without selling it.
  expect(await page.getByTestId('issue-contract-btn').isDisabled()).toBe(true);
  await tap(page, 'confirm-duplicate');
  expect(await page.getByTestId('issue-contract-btn').isDisabled()).toBe(false);
  await button(page.getByTestId('issue-block-form'), 'Отмена').click();
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });
  // The newer block stands first, so this opens the menu of the one issued by mistake.
  await page.getByTestId('cockpit-menu-btn').first().click();
  await tap(page, 'contract-action-cancel');
  await confirm(page);
  await expectText(page, 'uncovered-sessions').toContain('2 тренировки без списания');
  await expectText(page, 'client-account-unpaid').toContain('2 занятия');
  await tap(page, 'uncovered-sessions-debit');
  await confirm(page);
  // Once the two sessions are put back beyond the old block, the debt is what it was at the start.
  await expectText(page, 'client-account-money').toBe('Долг 4 000 ₽');
  // The form must offer the gift and the discount once more, which shows that the cancelled block
  // has given them back.
  await issue();
});

test('a cancelled package leaves its sessions to several others, and the coach says which of them pays', async () => {
  const anna = aClient({ id: createId('c'), name: ANNA });
  const [cancelled, personal, pair] = ['Сплит', 'Личные', 'В паре'].map((variantName) =>
    aContract({ id: createId('ac'), clientId: anna.id, serviceVariantId: null, priceSnapshot: 0, variantName }),
  );
  if (!cancelled || !personal || !pair) throw new Error('three packages are needed');
  const held = heldOn(cancelled, 2);
  // The dates of creation set the order of the cards: the block to be cancelled is the newest, so
  // first() finds it, and the pair block is the oldest. All cost 0, which keeps money out of this
  // test.
  const activeContracts = [
    { ...cancelled, sessionsLeft: 8, createdAt: '2026-03-02T09:00:00Z' },
    personal,
    { ...pair, createdAt: '2026-02-28T09:00:00Z' },
  ];
  const { page } = await openWithBooks(app, { clients: [anna], activeContracts, ...held });
  await openCard(page, ANNA);
  await page.getByTestId('cockpit-menu-btn').first().click();
  await tap(page, 'contract-action-cancel');
  await confirm(page);

  await closeDialogs(page);
  await goTo(page, 'Сегодня');
  await tap(page, 'attention-toggle');
  await button(page.getByTestId(`attention-card-${anna.id}`), 'Открыть клиента').click();
  await tap(page, 'uncovered-sessions-debit');
  // Takes the tick off this day, so just 11 February goes to the chosen package and 12 February
  // goes on waiting.
  await page.getByRole('checkbox', { name: '12 февраля' }).click();
  await page.getByTestId('debit-choice-package').selectOption(personal.id);
  await expectAccessible(page);
  await tap(page, 'debit-choice-submit');
  await expectText(page, 'uncovered-sessions').toContain('1 тренировка без списания: 12 февраля');
  await expectText(page, 'cockpit-sessions-left').toBe('9 | 10');

  // The same button is used for the second choice, so the first form must be gone before the next
  // one opens.
  await page.getByTestId('debit-choice-submit').waitFor({ state: 'detached' });
  await tap(page, 'uncovered-sessions-debit');
  await page.getByTestId('debit-choice-package').selectOption(pair.id);
  await tap(page, 'debit-choice-submit');
  // The two sessions of the cancelled package end up in different ones: 10 − 1 in each.
  await expectText(page, 'cockpit-sessions-left').toBe('9 | 9');
});

test('a year without a package is settled with one tap, which is offered as long as home tells of it', async () => {
  const anna = aClient({ id: createId('c') });
  // Every fourth day backwards from 29 January, which reaches to 7 February 2025. The latest lies
  // 35 days before the test's day, so all 90 count as old.
  const held = Array.from({ length: 90 }, (_, at) =>
    aSession({ id: createId('se'), clientId: anna.id, date: addDays('2026-01-29', -4 * at), status: 'done' }),
  );
  const service = aService({ id: createId('svc') });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id });
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [variant],
    sessions: held,
  });
  const fromHome = async () => {
    await goTo(page, 'Сегодня');
    const card = page.getByTestId(`attention-card-${anna.id}`);
    // The button opens and closes the list, so it is pressed just when the card can't be seen. A
    // press on an open list would hide it.
    if (!(await card.isVisible())) await tap(page, 'attention-toggle');
    await card.getByText('90 проведённых занятий без привязанного пакета').waitFor();
    await button(card, 'Открыть клиента').click();
  };

  await fromHome();
  await expectText(page, 'old-unpaid-without-package').toMatch(/^90 тренировок без оплаты\. Пакета нет/);
  await expectText(page, 'client-account-why').toContain('Занятия без оплаты');
  await page.getByTestId('old-unpaid-without-package').scrollIntoViewIfNeeded();
  await app.screenshot(page, 'year-unpaid');
  await expectAccessible(page);
  await tap(page, 'old-unpaid-without-package-issue');
  await tap(page, `issue-variant-${variant.id}`);
  await tap(page, 'issue-paid-now');
  await tap(page, 'issue-contract-btn');
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });

  // The new package is paid, but the 90 sessions still stand open, so the card must not say yet
  // that nothing is owed.
  await expectText(page, 'client-account-why').not.toContain('долга нет');
  await tap(page, 'old-uncovered-sessions-debit');
  // Ten of the 90 would fit into the package, and 80 would go beyond it. The coach is told so
  // before agreeing, and here declines.
  await page.getByText('Сверх пакета пройдёт 80 занятий.').waitFor();
  await app.screenshot(page, 'year-debit');
  await tap(page, 'confirm-modal-cancel-btn');
  await tap(page, 'old-uncovered-sessions-skip');
  await confirm(page);
  await expectText(page, 'client-account-why').toBe('Пакеты оплачены, долга нет.');
  // Writing off marks the sessions and leaves them in place. All 90 have the mark, and none has
  // been taken from the package.
  await expect.poll(() => read(coach, 'sessions?no_deduction=eq.true&select=id')).toHaveLength(90);
  await closeDialogs(page);
  await goTo(page, 'Сегодня');
  await expect.poll(() => page.getByText('без привязанного пакета').count()).toBe(0);
});

test('whoever has paid reads no debt, a refunded package gives way to the next, and an hour after its end waits', async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc') });
  // These cost 1 200 a session, 9 600 and 4 800. The old block below was sold at 1 000, so a
  // refund at the wrong price would be noticed.
  const [eight, four] = [8, 4].map((sessionsCount) =>
    aVariant({
      id: createId('sv'),
      serviceId: service.id,
      name: `По ${sessionsCount}`,
      sessionsCount,
      price: 1200 * sessionsCount,
    }),
  );
  if (!eight || !four) throw new Error('two packages are needed');
  const old = aContract({
    id: createId('ac'),
    clientId: anna.id,
    serviceVariantId: eight.id,
    sessionsTotal: 8,
    sessionsLeft: 5,
    priceSnapshot: 8000,
  });
  const { sessions, contractEvents } = heldOn(old, 3);
  // A session from before the package that nobody has settled. It is no debt, but while it is open
  // the client isn't told that all is paid.
  const trial = aSession({ id: createId('se'), clientId: anna.id, date: '2026-02-10', status: 'done' });
  // Both hours of today are tied to the old block, which is refunded before they are held.
  const planned = ['10:00', '16:00'].map((time) =>
    aSession({ id: createId('se'), clientId: anna.id, contractId: old.id, date: '2026-03-05', time }),
  );
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [eight, four],
    activeContracts: [old],
    sessions: [trial, ...sessions, ...planned],
    contractEvents,
    payments: [aPayment({ id: createId('pay'), clientId: anna.id, contractId: old.id, amount: 8000 })],
  });
  const phone = await openAsHerself(coach, anna.id);
  await expectText(phone, 'client-balance-money').toContain('Без долга');
  await tap(phone, 'client-tab-today');
  await expectText(phone, 'client-money').toBe('ОплатаБез долгаЗанятия считает тренер');
  await phone.getByTestId('client-money').scrollIntoViewIfNeeded();
  await app.screenshot(phone, 'turns-client-trial');

  await openCard(page, ANNA);
  await tap(page, 'uncovered-sessions-skip');
  // With the trial session written off, the same page may say that all is paid.
  await refreshUntil(phone.getByTestId('client-money').getByText('Всё оплачено'));

  await chooseInCockpit(page, 'refund');
  // Of 8 000 for eight sessions, three held at 1 000 are kept. The service has no single session
  // on sale, so the block's own price counts.
  await expectText(page, 'contract-refund-confirm').toBe('Вернуть 5 000 ₽');
  await tap(page, 'contract-refund-confirm');
  await page.getByTestId('contract-refund-sheet').waitFor({ state: 'detached' });
  await tap(page, 'client-account-issue');
  await tap(page, `issue-variant-${four.id}`);
  await tap(page, 'issue-paid-now');
  await tap(page, 'issue-contract-btn');
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });
  // One price line is left: the refunded block still had sessions, yet it no longer stands beside
  // the new one.
  await expectText(page, 'contract-price-line').toBe('Цена блока 4 800 ₽ оплачено');
  await expectText(page, 'client-account-why').toBe('Пакеты оплачены, долга нет.');
  await app.screenshot(page, 'turns-card-next');
  await refreshUntil(phone.getByTestId('client-sessions-left').getByText('из 4'));
  // The payment is written after the package.
  await refreshUntil(phone.getByTestId('client-money').getByText('Всё оплачено'));

  const openHour = async (time: string) => {
    await closeDialogs(page);
    await goTo(page, 'Календарь');
    await block(page, `${ANNA}, ${time}`).click();
  };
  await openHour('10:00');
  await button(page, 'Редактировать').click();
  await page.getByTestId('session-status').selectOption('done');
  await button(page, 'Сохранить').click();
  await openCard(page, ANNA);
  // The 10:00 was planned on the refunded block, but when it is held it takes one of the four new
  // sessions.
  await expectText(page, 'cockpit-hero').toContain('3 из 4 занятий');
  // Ended with 3 sessions unused, so that nothing is there to cover the 16:00 when it is held.
  await chooseInCockpit(page, 'complete');
  await confirm(page);

  // Held through a workout this time. With no package running it must be kept as unpaid, and home
  // must tell of it.
  await openHour('16:00');
  await tap(page, 'cal2-start-session-btn');
  await tap(page, 'psb-skip-btn');
  await tap(page, 'wt-start-btn');
  await finishEarly(page);
  await tap(page, 'summary-ok-btn');
  await goTo(page, 'Сегодня');
  await tap(page, 'attention-toggle');
  await page.getByText('1 проведённое занятие без привязанного пакета').waitFor();
  await app.screenshot(page, 'turns-home-waits');
  await openCard(page, ANNA);
  await expectText(page, 'unpaid-without-package').toMatch(/^1 тренировка без оплаты: 5 марта\. Пакета нет/);
  await tap(page, 'unpaid-without-package-issue');
  await tap(page, `issue-variant-${eight.id}`);
  await tap(page, 'issue-contract-btn');
  await page.getByTestId('issue-block-form').waitFor({ state: 'detached' });
  // The new block doesn't take the waiting session by itself. The coach takes it off, and 8 goes
  // down to 7.
  await tap(page, 'uncovered-sessions-debit');
  await confirm(page);
  await expectText(page, 'cockpit-hero').toContain('7 из 8 занятий');
}, 180_000);

test('a double tap on «Не списывать» leaves the older sessions, which are written off after a question', async () => {
  const anna = aClient({ id: createId('c') });
  // Two sessions of the last days and two from December, which the card keeps in separate notes
  // with a button each.
  const sessions = ['2026-03-02', '2026-02-28', '2025-12-03', '2025-12-01'].map((date) =>
    aSession({ id: createId('se'), clientId: anna.id, date, status: 'done' }),
  );
  const { page } = await openWithBooks(app, { clients: [anna], sessions });
  await openCard(page, ANNA);
  // When the first note goes, the button of the older one may come under the pointer. The second
  // click must neither write those sessions off nor open the question about them.
  await page.getByTestId('unpaid-without-package-skip').dblclick({ delay: 60 });
  await page.getByTestId('unpaid-without-package').waitFor({ state: 'detached' });
  expect(await page.getByTestId('confirm-modal-confirm-btn').count()).toBe(0);

  await tap(page, 'old-unpaid-without-package-skip');
  await page.getByText('2 тренировки без оплаты: 1–3 декабря 2025.').waitFor();
  await confirm(page);
  await page.getByTestId('old-unpaid-without-package').waitFor({ state: 'detached' });
});

test('whoever has a session of his own in an hour of the pair does not take it over', async () => {
  const [anna, oleg, vera] = [
    aClient({ id: createId('c') }),
    aClient({ id: createId('c'), name: 'Олег Белов' }),
    aClient({ id: createId('c'), name: 'Вера Тихая' }),
  ];
  const contract = aContract({ id: createId('ac'), clientId: anna.id, pairClientId: oleg.id });
  const ofPair = { clientId: oleg.id, contractId: contract.id };
  // The pair's hours are on 9 and 12 March. Vera's own session on the 9th is cancelled and doesn't
  // count; hers at 10:30 on the 12th overlaps the hour that begins at 10:00.
  const sessions = [
    aSession({ ...ofPair, id: createId('se'), date: '2026-03-09' }),
    aSession({ ...ofPair, id: createId('se'), date: '2026-03-12' }),
    aSession({ id: createId('se'), clientId: vera.id, date: '2026-03-09', status: 'cancelled' }),
    aSession({ id: createId('se'), clientId: vera.id, date: '2026-03-12', time: '10:30' }),
  ];
  const { page } = await openWithBooks(app, { clients: [anna, oleg, vera], activeContracts: [contract], sessions });
  await openCard(page, ANNA);
  await chooseInCockpit(page, 'replace-pair');
  await page.getByTestId('pair-replace-select').selectOption(vera.name);
  await tap(page, 'pair-replace-confirm');
  await page.getByText('У клиента уже есть тренировка в это время: 12 марта · 10:00').waitFor();
  await expectAccessible(page);
  // The refused change has left the partner as he was.
  await expectText(page, 'contract-pair-client').toBe(oleg.name);
});

test('sessions paid before the application become a pair block, get a price, and change their partner', async () => {
  const [anna, oleg, vera] = [ANNA, 'Олег Белов', 'Вера Тихая'].map((name) => aClient({ id: createId('c'), name }));
  if (!anna || !oleg || !vera) throw new Error('three clients are needed');
  // An hour of two is stored as two sessions, one for each client. The block must count both as
  // one.
  const together = [anna, oleg].map(({ id }) =>
    aSession({ id: createId('se'), clientId: id, date: '2026-03-02', status: 'done' }),
  );
  const { page, coach } = await openWithBooks(app, { clients: [anna, oleg, vera], sessions: together });
  await openCard(page, ANNA);

  await tap(page, 'client-account-issue');
  await tap(page, 'issue-custom-block');
  await page.getByTestId('issue-sessions-input').fill('4');
  await tap(page, 'issue-custom-type-pair');
  // A pair block can't be issued until the partner is chosen.
  expect(await page.getByTestId('issue-contract-btn').isDisabled()).toBe(true);
  await page.getByTestId('issue-pair-client-select').selectOption(oleg.name);
  // 4 less the one hour held together leaves 3.
  await expectText(page, 'preview-paid-before').toBe(
    'Спишутся проведённые без оплаты: 2 марта (пара — одно занятие). Останется 3 занятия.',
  );
  await tap(page, 'issue-contract-btn');
  await expectText(page, 'cockpit-sessions-left').toBe('3');

  await tap(page, 'contract-price-open');
  await page.getByTestId('contract-price-input').fill('12 000');
  await tap(page, 'contract-price-save');
  // The block was issued without a price, as paid before. Adding 12 000 later must not turn it
  // into a debt, though no payment has been entered.
  await expectText(page, 'contract-price-line').toBe('Цена блока 12 000 ₽ оплачено');

  await chooseInCockpit(page, 'replace-pair');
  await page.getByTestId('pair-replace-select').selectOption(vera.name);
  await tap(page, 'pair-replace-confirm');
  await expectText(page, 'contract-pair-client').toBe(vera.name);

  // «Готово» refuses what rounds to nothing, and takes no touch that has slid.
  await tap(page, 'client-account-pay');
  const done = page.getByTestId('payment-done-btn');
  // 0,004 is more than zero as typed but comes to no whole kopeck, so it is refused.
  await page.getByTestId('payment-amount').fill('0,004');
  await done.tap();
  await page.getByText('Сумма должна быть больше нуля').waitFor();
  await page.getByTestId('payment-amount').fill('900');
  const start = await pointOf(done);
  // A slide of 12 pixels isn't a tap, so the 900 isn't booked. Had it been, the balance below
  // would be 2 400,5 and not 1 500,5.
  await drag(page, start, { x: start.x + 12, y: start.y });
  await page.getByTestId('payment-amount').fill('1500,50');
  await done.tap();
  await expectText(page, 'client-account-money').toBe('Предоплата 1 500,5 ₽');

  await expect
    .poll(() => read(coach, 'active_contracts'))
    .toMatchObject([{ price_snapshot: 12_000, pair_client_id: toDbId(vera.id) }]);
});

test("a coach opens a client's shop, gives her a package of her own, and sets the pair bonus", async () => {
  const anna = aClient({ id: createId('c') });
  const service = aService({ id: createId('svc'), visibleToClients: true });
  const variant = aVariant({ id: createId('sv'), serviceId: service.id });
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    services: [service],
    serviceVariants: [variant],
  });
  await openCard(page, ANNA);

  await tap(page, 'client-shop-row');
  // A tap on an offered package takes it out of this client's shop. It is stored as an id in her
  // list of hidden packages, and the package itself stays.
  await tap(page, 'client-shop-item');
  await expectText(page, 'client-shop-item').toContain('снято');
  expect(await read(coach, 'clients')).toMatchObject([
    { shop_enabled: true, shop_hidden_variant_ids: [toDbId(variant.id)] },
  ]);

  await tap(page, 'client-shop-own-add');
  await page.getByTestId('variant-name').fill('Для Анны');
  // Sent without a price to see the refusal; the form stays open with the name that was typed.
  await tap(page, 'variant-submit');
  await page.getByText('Укажите цену — без неё клиент не сможет купить').waitFor();
  await page.getByTestId('variant-price').fill('15000');
  await tap(page, 'variant-submit');
  // Asks for packages made for this client, so the general one of the service isn't counted, and
  // an empty list after the removal means that her own is gone.
  const ownPackages = () => read(coach, `service_variants?client_id=eq.${toDbId(anna.id)}`);
  await expect.poll(ownPackages).toMatchObject([{ name: 'Для Анны', price: 15_000 }]);
  await page.getByTestId('client-shop-item').filter({ hasText: 'Своя' }).click();
  await tap(page, 'client-shop-own-remove');
  await confirm(page);
  await expect.poll(ownPackages).toEqual([]);

  await closeDialogs(page);
  await openSettings(page, 'settings-nav-rewards');
  // Pressed in this order. After the last two taps on the row the stored percent is 25 and not the
  // 10 chosen before them, while the cap of 100 and the excluded package are kept.
  for (const control of ['row', 'cap-100', `variant-${variant.id}`, 'percent-10', 'row', 'row']) {
    await tap(page, `pair-bonus-${control}`);
  }
  await expectAccessible(page);
  await expect
    .poll(() => read(coach, 'trainer_regulation'))
    .toMatchObject([
      { pair_bonus_percent: 25, pair_bonus_cap_percent: 100, pair_bonus_excluded_variant_ids: [toDbId(variant.id)] },
    ]);
});
