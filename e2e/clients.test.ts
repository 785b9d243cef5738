/*
 * Drives the coach's client list in a browser against a local backend: adding, editing, archiving,
 * restoring, deleting and inviting. A test begins with a coach of its own, either an empty settled
 * one or a seeded one, acts through the page and then reads the rows that reached the server. The
 * screen can run ahead of the server, so stored rows are mostly polled for, and a reload then
 * shows what survives without the page's memory. The last test adds a second person with her own
 * page, whose joining has to show on the coach's card.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { toDbId } from '@/core/ids/dbIds';
import type { TestUser } from '../backend/local/testBackend';
import { must, patch, read, storeFile } from '../backend/tests/support/steps';
import { seedTestBackend } from '../tools/seed/seedTestBackend';
import { addClient, closeDialogs, pressInDialog } from './support/clients';
import { openAsCoach, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { tap } from './support/screen';

const app = setUpJourneys();

/**
 * Reads the names on the screen at this instant without waiting for any, so callers poll it or
 * first wait for the screen.
 */
const listed = (page: Page) => page.locator('.client-row__name').allTextContents();
/**
 * Name and status are joined and sorted, so that comparisons don't depend on the order in which
 * the server returns rows. The status matters because archived and deleted cards can still have a
 * row.
 */
const storedCards = async (coach: TestUser) =>
  (await read(coach, 'clients')).map((card) => `${card['name']}: ${card['status']}`).sort();

/**
 * Waiting for the screen itself lets the next step use reads that don't wait, such as listed().
 */
async function openClients(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Клиенты' }).click();
  await page.getByTestId('clients-screen').waitFor();
}

async function reloadClients(page: Page): Promise<void> {
  await page.reload();
  await openClients(page);
}

/**
 * The name is matched as a part of the row's text, and a click on two matching rows is an error in
 * Playwright, so the name must fit a single row of the list as it is now filtered.
 */
async function openCard(page: Page, name: string): Promise<void> {
  await page.locator('.client-row', { hasText: name }).click();
  await page.getByRole('dialog', { name }).waitFor();
}

test('a coach adds two clients, makes one the payer of the other, and finds it all after a reload', async () => {
  const coach = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user: coach });
  // Stands in for the phone's contact picker. The contact has no name and a blank first number, so
  // the form must keep the name already typed and take the second number, which the end of the
  // test expects as +7 916 123-45-67.
  await page.evaluate(`navigator.contacts = { select: async () => [{ name: [], tel: ['', '8 916 123-45-67'] }] }`);
  await openClients(page);
  await page.getByText('Пока нет клиентов').waitFor();
  await addClient(page, 'Игорь Савин');
  await closeDialogs(page);

  await tap(page, 'clients-add-btn');
  // Spaces alone count as no name: the form stays open with its message and is then filled in
  // properly.
  await page.getByLabel('Имя клиента').fill('   ');
  await pressInDialog(page, 'Добавить клиента');
  await page.getByText('Укажите имя клиента').waitFor();
  // The outer spaces must go, since the stored card is compared with the exact name further down.
  await page.getByLabel('Имя клиента').fill(' Алиса Савина ');
  await tap(page, 'client-pick-contact');
  // The second click of the pair must not create another card; the exact list of two stored cards
  // below would show a third.
  await page.getByTestId('client-form').getByRole('button', { name: 'Добавить клиента' }).dblclick();

  await tap(page, 'client-edit-btn');
  await page.getByLabel('Статус').selectOption('На паузе');
  await page.getByLabel('Цель тренировок').fill('Осанка');
  await page.getByTestId('client-payer').selectOption('Игорь Савин');
  await page.getByTestId('client-guardian-view').check();
  await pressInDialog(page, 'Сохранить');
  await expect.poll(() => storedCards(coach)).toEqual(['Алиса Савина: paused', 'Игорь Савин: active']);
  await page.getByRole('button', { name: 'Напоминание' }).click();
  await page.getByText('Остаток и оплата').waitFor();
  await tap(page, 'view-add-note-btn');
  await page.getByRole('dialog', { name: 'Добавить заметку' }).locator('textarea').fill('Спросить про спину');
  await page.locator('button[type="submit"]').click();
  // An array given to toMatchObject must match in length too, so this asks for exactly one note,
  // and one that is tied to a client.
  await expect.poll(() => read(coach, 'notes')).toMatchObject([{ client_id: expect.any(String) }]);

  await reloadClients(page);
  // Both cards count as clients, but the paused one is not active: 2 and 1.
  expect(await page.getByTestId('clients-summary').innerText()).toBe('2 клиента · 1 активный');
  await openCard(page, 'Алиса Савина');
  await page.getByTestId('client-payer-name').waitFor();
  const card = await page.getByTestId('client-card').innerText();
  for (const text of ['Пауза', 'Цель: Осанка', 'Игорь Савин', 'Видит тренировки и прогресс', 'Остаток и оплата']) {
    expect(card).toContain(text);
  }
  await tap(page, 'client-detail-contact');
  expect(await page.getByTestId('client-contact-call').innerText()).toContain('+7 916 123-45-67');
});

test('a debtor is found by the filter, archived, found by the search and restored', async () => {
  const { coach } = await seedTestBackend(app.backend);
  const page = await openAsCoach(app, { user: coach, device: 'desktop' });
  await openClients(page);
  // The debtors are taken from the badges in the unfiltered list, which makes them an independent
  // measure of what the filter must show, order included.
  const debtors = await page
    .locator('.client-row:has([data-testid="client-debt-badge"]) .client-row__name')
    .allTextContents();
  // The default keeps the type a string. Without a debtor in the seed, the test stops at opening a
  // card called 'no debtor'.
  const [name = 'no debtor'] = debtors;
  await tap(page, 'clients-filter-debt');
  await expect.poll(() => listed(page)).toEqual(debtors);

  await openCard(page, name);
  await tap(page, 'archive-client-btn');
  await page.getByText('Внимание: у клиента есть активный договор').waitFor();
  await pressInDialog(page, 'Архивировать');
  // The debt filter is still on, so the list is the same as before without its first name.
  await expect.poll(() => listed(page)).toEqual(debtors.slice(1));
  // The new status has to reach the server before the reload, which would otherwise bring back the
  // old one.
  await expect.poll(() => storedCards(coach)).toContain(`${name}: archived`);

  await reloadClients(page);
  // The capitals show that the search ignores case. Before a tab is chosen it finds the archived
  // card; the query then stays while the tabs divide the results.
  await page.getByRole('searchbox').fill(name.toUpperCase());
  await expect.poll(() => listed(page)).toEqual([name]);
  await tap(page, 'clients-tab-active');
  await page.getByText('Никого не нашли').waitFor();
  await tap(page, 'clients-tab-archived');
  await openCard(page, name);
  // count() doesn't wait, which is enough here because openCard has already waited for the dialog.
  // The edit button coming back after the restore shows that its absence was due to the archive.
  expect(await page.getByTestId(/client-edit-btn|client-invite-btn|client-telegram-reminder/).count()).toBe(0);
  await tap(page, 'restore-client-btn');
  await page.getByTestId('client-edit-btn').waitFor();
  await expect.poll(() => storedCards(coach)).toContain(`${name}: active`);
});

test('a client without history goes for good; one with history leaves a stub, once the server can be reached', async () => {
  const { coach, clients } = await seedTestBackend(app.backend);
  const { name: regular = 'no regular', id = '' } = clients[0]?.card ?? {};
  await app.backend.sql(`update clients set health_notes = 'Колено' where coach_id = $1`, [coach.id]);
  const merged = randomUUID();
  // Gives the card a second id, as if another card had been merged into it. Photos kept under that
  // id have to go with the client as well.
  await must(patch(coach, 'clients', toDbId(id), { merged_ids: [merged] }));
  // Puts one photo under the card's own id and one under the merged id, so a deletion that knows
  // just the first leaves a file behind.
  async function storePhotos() {
    for (const card of [toDbId(id), merged]) {
      await must(storeFile(coach, `body-measurement-photos/${coach.id}/${card}/front.jpg`));
    }
  }
  // Object names begin with the coach's id, so this covers both folders, whichever card they
  // belong to.
  const photosAreGone = () =>
    expect
      .poll(() => app.backend.sql('select name from storage.objects where starts_with(name, $1)', [coach.id]))
      .toEqual([]);
  await storePhotos();
  const page = await openAsCoach(app, { user: coach });
  await openClients(page);
  // Taken before the trial client is added, so the final list equals this one only if both deleted
  // clients are missing from it.
  const others = (await listed(page)).filter((name) => name !== regular);
  await addClient(page, 'Яков Пробный');
  // The new card must be on the server before it is deleted, or its absence at the end would prove
  // nothing.
  await expect.poll(() => storedCards(coach)).toContain('Яков Пробный: active');
  await tap(page, 'delete-client-btn');
  await pressInDialog(page, 'Удалить');

  await openCard(page, regular);
  await tap(page, 'delete-client-btn');
  await page.getByText('Договоры и платежи останутся').waitFor();
  app.expectErrors(/ERR_FAILED/);
  // Cuts the table and the health notes function together, so neither request of a deletion gets
  // through. The question must stay open after the failure, because the same button is pressed
  // again once the line is back.
  await page.route(/rest\/v1\/(clients|rpc\/set_client_health_notes)/, (route) => route.abort());
  await pressInDialog(page, 'Удалить');
  await page.getByText('Клиент не удалён. Проверьте интернет').waitFor();
  await page.unrouteAll();
  await pressInDialog(page, 'Удалить');
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  await expect.poll(() => storedCards(coach)).toContain(`${regular}: deleted`);
  // The client without history leaves no row under any status, unlike the regular one, whose row
  // stays as deleted.
  await expect.poll(async () => (await storedCards(coach)).join()).not.toContain('Яков Пробный');
  await photosAreGone();

  // As after a deletion whose page was closed too soon.
  await storePhotos();
  // Nobody presses anything after this reload: opening the app has to finish removing the photos
  // of a client who is already deleted.
  await reloadClients(page);
  expect(await listed(page)).toEqual(others);
  await photosAreGone();
});

test('a client who was added a moment ago is invited, follows the link, and his card says that he joined', async () => {
  const coach = await settledCoach(app.backend);
  const context = { permissions: ['clipboard-read', 'clipboard-write'] };
  const page = await openAsCoach(app, { user: coach, context });
  await openClients(page);
  await tap(page, 'clients-invite-link-btn');
  await pressInDialog(page, 'Создать ссылку');
  // Kept for the last line of the test, where personal codes made and revoked in between must have
  // left the general one as it was.
  const generalCode = await page.getByTestId('invite-code').innerText();
  await closeDialogs(page);

  // The card is still on its way to the server when the code is asked for.
  await page.route(/rest\/v1\/clients/, (route) => void setTimeout(() => route.continue(), 1500), { times: 1 });
  await addClient(page, 'Мария Лебедева');
  await tap(page, 'client-invite-btn');
  await pressInDialog(page, 'Создать код');
  await pressInDialog(page, 'Отозвать');
  await pressInDialog(page, 'Создать код');
  // As in another page's frame.
  await page.evaluate(() => {
    // With writeText refusing, the link has to reach the clipboard by some other way, which the
    // reads below confirm.
    navigator.clipboard.writeText = () => Promise.reject();
  });
  await tap(page, 'invite-send');
  await page.getByText('Ссылка скопирована').waitFor();
  // With its markup, a chat takes it for a piece of code.
  expect(await page.evaluate(async () => (await navigator.clipboard.read())[0]?.types)).toEqual(['text/plain']);
  const link = new URL(await page.evaluate(() => navigator.clipboard.readText()));
  // Three codes were made: the general one, the first personal one and its successor. The one
  // withdrawn with «Отозвать» is alone in having a revocation time.
  expect((await read(coach, 'coach_invites')).filter((invite) => invite['revoked_at'])).toHaveLength(1);
  // An open card would take the news of her arrival as read.
  await closeDialogs(page);

  // The start parameter becomes a path by turning its first hyphen into a slash, so 'join-a-b'
  // would give '/join/a-b'. Later hyphens belong to the rest and stay.
  const path = `/${link.searchParams.get('startapp')?.replace('-', '/')}`;
  const hers = await app.open({ user: await app.backend.signUp('client'), path });
  await hers.getByTestId('client-connect-name').fill('Маша');
  await hers.getByTestId('client-connect-gender-female').click();
  await hers.getByTestId('client-connect-consent').check();
  await tap(hers, 'client-connect-submit');
  await tap(hers, 'client-consent-accept');
  await hers.getByTestId('client-no-session').getByText('Алексей Корнев').waitFor();

  await reloadClients(page);
  // She joined the card that was waiting for her: no second card appears, and the coach's name for
  // her is not replaced by the «Маша» she typed.
  expect(await listed(page)).toEqual(['Мария Лебедева']);
  // The mark on her card is expected to mention another card, so there has to be one before hers
  // is opened.
  await addClient(page, 'Игорь Савин');
  await closeDialogs(page);
  await openCard(page, 'Мария Лебедева');
  const seen = { client_joined_at: null };
  // Igor's card never had a joining time, and opening hers clears it on the server. The mark must
  // nevertheless stay on the card that is open now and be gone when it is opened again.
  await expect.poll(() => read(coach, 'clients')).toMatchObject([seen, seen]);
  await page.getByTestId('client-joined-mark').getByText('есть ещё одна карточка').waitFor();
  await closeDialogs(page);
  await openCard(page, 'Мария Лебедева');
  await page.getByTestId('client-has-account').waitFor();
  expect(await page.getByTestId('client-joined-mark').count()).toBe(0);
  await closeDialogs(page);
  await tap(page, 'clients-invite-link-btn');
  expect(await page.getByTestId('invite-code').innerText()).toBe(generalCode);
});
