/*
 * Drives a coach's settings in a browser page and compares what the screens show with what has
 * been kept. Price list edits are made through the forms and then read straight from the database,
 * while the look, the switches and the background picture are checked on the device itself. Saves
 * reach the database some time after the click, so storedPackages is polled until the expected
 * rows are there. Reloads in the middle of a test drop what the page held in memory, so whatever
 * appears afterwards must have come from storage.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { seedTestBackend } from '../tools/seed/seedTestBackend';
import { openAsCoach, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { confirmWith, openProfile, openSettings } from './support/settings';

const app = setUpJourneys();

/**
 * The exact heading keeps a service apart from another whose name merely contains the same words.
 * The locator searches anew at each use, so one taken early still works after the card is redrawn
 * or the page reloaded.
 */
const card = (page: Page, name: string) =>
  page.getByTestId('service-card').filter({ has: page.getByRole('heading', { name, exact: true }) });
/**
 * In JavaScript \s also matches no-break spaces, so a price grouped with them compares equal to
 * one typed here with plain spaces, and line breaks between elements become single spaces.
 */
const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();
const texts = async (locator: Locator) => (await locator.allInnerTexts()).map(oneLine);
const rootStyle = (page: Page, name: string) =>
  page.evaluate((token) => getComputedStyle(document.documentElement).getPropertyValue(token), name);
const rootAttribute = (page: Page, name: string) => page.locator('html').getAttribute(name);

async function storedPackages(coachId: string): Promise<readonly string[]> {
  // The left join keeps a service that has no package, as a line with just its name and status.
  // concat_ws skips nulls, so a package without an expiry simply ends at its price, as in "Ведение
  // active Разовое active 3000". The sort by service name and then session count makes whole lists
  // comparable.
  const rows = await app.backend.sql<{ line: string }>(
    `select concat_ws(' ', s.name, s.status, v.name, v.status, v.price, v.expiry_days) as line
     from services s left join service_variants v on v.service_id = s.id
     where s.coach_id = $1 order by s.name, v.sessions_count`,
    [coachId],
  );
  return rows.map(({ line }) => line);
}

async function fillPackage(page: Page, fields: Readonly<Record<string, string>>): Promise<void> {
  // The presence of the key decides, not its value: an empty string still switches to a limited
  // term and then clears the field. Without the key the term is left as the form has it.
  if ('expiry-days' in fields) await page.getByRole('button', { name: 'Ограничен' }).click();
  for (const [field, value] of Object.entries(fields)) await page.getByTestId(`variant-${field}`).fill(value);
  await page.getByTestId('variant-submit').click();
  // The dialog leaves the page once the form is accepted, so a refused value stops the test here.
  // Waiting also keeps the next click from meeting a dialog that is still open.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

test('a coach draws up his price list, changes it, and finds it again after a reload', async () => {
  const user = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user });
  await openProfile(page, 'profile-services-row', 'services-guide-example');
  expect(await texts(page.getByTestId('package-detail'))).toEqual([
    '10 тренировок 30 000 ₽ 10 зан. · 60 дн. · 3 000 ₽ за занятие Изменить Удалить',
  ]);

  // A name of spaces must not create a service: the same form has to stay open for the next lines.
  // The real name is typed with spaces around it and must come out trimmed, since both the exact
  // heading and the stored line expect "Ведение".
  await page.getByRole('button', { name: '+ Услуга' }).click();
  await page.getByTestId('new-service-name').fill('   ');
  await page.keyboard.press('Enter');
  await page.getByTestId('new-service-type').selectOption('online');
  await page.getByTestId('new-service-name').fill(' Ведение ');
  await page.keyboard.press('Enter');
  const service = card(page, 'Ведение');
  await service.getByText('Онлайн · 0 пакетов').waitFor();

  // The focus has gone on to the new service's «Пакет».
  await page.keyboard.press('Enter');
  await page.getByTestId('variant-name').fill('  ');
  await page.getByTestId('variant-submit').click();
  await page.getByText('Укажите название варианта').waitFor();
  // The term is chosen but its days are left empty; the stored row checked further down then
  // carries 60 days.
  await fillPackage(page, { name: 'Двадцать', sessions: '20', price: '40000', 'expiry-days': '' });
  for (const [name, sessions, price] of [
    ['Разовое', '1', '3000'],
    ['Десять', '10', '25000'],
  ] as const) {
    await service.getByTestId('package-add').click();
    await fillPackage(page, { name, sessions, price });
  }
  // The bars go by session count, though the package of twenty was made first. The discount
  // compares the price per session with that of the single one: 25 000 / 10 = 2 500 against 3 000
  // gives −17%, and 40 000 / 20 = 2 000 gives −33%.
  expect(await texts(service.getByTestId('package-bar'))).toEqual([
    'Разовое, 1 3 000 ₽',
    'Десять, −17% 10 25 000 ₽',
    expect.stringContaining('−33% 20 40 000 ₽'),
  ]);
  await app.screenshot(page, 'settings-services');

  await service.getByRole('button', { name: /^Десять/ }).click();
  await service.getByRole('button', { name: 'Изменить' }).click();
  await fillPackage(page, { price: '27000', 'expiry-days': '45' });
  await service.getByTestId('service-type-select').selectOption('group');
  await service.getByTestId('service-visibility-row').click();
  // Three new packages and the one of the example service make 4 rows. Waiting for them here means
  // the removals below concern packages that the database already holds.
  await expect.poll(() => storedPackages(user.id)).toHaveLength(4);

  await service.getByRole('button', { name: /^Разовое/ }).click();
  await service.getByTestId('variant-remove-btn').click();
  await confirmWith(page, 'Удалить', 'Пакет будет удалён.');
  await card(page, 'Персональная тренировка').getByTestId('service-remove-btn').click();
  await confirmWith(page, 'Удалить', 'Услуга и её пакеты (1) будут удалены.');
  // Without contracts a removal takes the rows away altogether, so neither the single session nor
  // the example service is left behind as archived. The changed package shows its new price and
  // its 45 days.
  await expect
    .poll(() => storedPackages(user.id))
    .toEqual(['Ведение active Десять active 27000 45', 'Ведение active Двадцать active 40000 60']);

  await page.reload();
  await openProfile(page);
  // The summary names the lowest price of those left, 27 000 out of 27 000 and 40 000.
  await page.getByText('1 услуга · от 27 000 ₽').click();
  await service.getByText('Групповая · 2 пакета').waitFor();
  await service.getByText('Видят клиенты').waitFor();
});

test('what has contracts is only hidden', async () => {
  const { coach, state } = await seedTestBackend(app.backend);
  // Starts from a contract and works back to its package and service, so the pair is sure to have
  // been sold. With no contracts the id is undefined, nothing is found, and the check below stops
  // the test with a clear message.
  const sold = state.serviceVariants.find(({ id }) => id === state.activeContracts[0]?.serviceVariantId);
  const serviceName = state.services.find(({ id }) => id === sold?.serviceId)?.name;
  if (!sold || !serviceName) throw new Error('The seeded coach has sold nothing');
  const contracts = state.activeContracts.filter(({ serviceVariantId }) => serviceVariantId === sold.id);
  const page = await openAsCoach(app, { user: coach, device: 'desktop' });
  await openProfile(page, 'profile-services-row');
  await app.screenshot(page, 'settings-services-wide');

  const service = card(page, serviceName);
  // The start anchor and the comma after the name keep out a package whose name only begins the
  // same way.
  const bar = service.getByRole('button', { name: new RegExp(`^${sold.name}, `) });
  await bar.click();
  await service.getByTestId('variant-remove-btn').click();
  await confirmWith(page, 'Скрыть', `По пакету есть договоры (${contracts.length})`);
  expect(await bar.count()).toBe(0);
  await service.getByTestId('service-remove-btn').click();
  await confirmWith(page, 'Скрыть', 'По услуге есть договоры');

  await expect
    .poll(() => storedPackages(coach.id))
    .toContainEqual(expect.stringContaining(`${serviceName} archived ${sold.name} archived`));
  // Hiding must not delete: the number of rows still equals the number of seeded packages. This
  // count relies on each seeded service having a package, because one without would add a line of
  // its own through the left join.
  expect(await storedPackages(coach.id)).toHaveLength(state.serviceVariants.length);
  await page.reload();
  await openProfile(page, 'profile-services-row');
  await expect.poll(() => page.getByTestId('service-card').count()).toBe(state.services.length - 1);
});

test('the look and the switches stay on the device; the reset of settings spares own colours and the usage choice', async () => {
  const page = await openAsCoach(app);
  const message = page.getByTestId('appearance-error');
  await openSettings(page, 'settings-hints-row', 'settings-usage-row', 'settings-appearance-row', 'holiday-row');
  await page.getByTestId('appearance-accent').getByRole('button', { name: '#c2306f' }).click();
  await page.getByTestId('appearance-text').getByRole('button', { name: '#fde68a' }).click();
  // A colour too close to its background is refused with a message, and the root keeps the text
  // colour chosen just before it.
  await page.getByLabel('Текст: свой цвет').fill('#222222');
  await message.getByText('Этот цвет плохо читается').waitFor();
  await app.screenshot(page, 'settings-appearance-refusal');
  expect(await rootStyle(page, '--text')).toBe('#fde68a');

  // Changing the theme drops the own text colour but not the own accent. After the reload the text
  // is therefore #151a24, while the accent is still #c2306f.
  await page.getByTestId('theme-soft-mint').click();
  await message.getByText('Цвет текста сброшен').waitFor();
  await page.getByTestId('appearance-font-lora').click();
  await page.getByTestId('appearance-gradient-1').fill('#00aa88');

  await page.reload();
  await openSettings(page, 'profile-data-toggle');
  expect(await rootAttribute(page, 'data-theme')).toBe('soft-mint');
  expect(await rootStyle(page, '--accent')).toBe('#c2306f');
  expect(await rootStyle(page, '--text')).toBe('#151a24');
  expect(await rootStyle(page, '--font-heading')).toContain('Lora');
  expect(await page.getByTestId('hint-export').count()).toBe(0);
  await app.screenshot(page, 'settings-own-look');

  await page.getByTestId('settings-reset-settings-btn').click();
  // The wait for the load is set up together with the click, because the reset reloads the page
  // and the event could otherwise pass before anyone listened.
  await Promise.all([page.waitForEvent('load'), page.getByTestId('confirm-modal-confirm-btn').click()]);
  await openSettings(page);
  // Hints are back on while the usage choice stays off. The theme returns to midnight too, yet the
  // own gradient colour survives until the look has its own reset below.
  expect(await texts(page.getByTestId(/^settings-(hints|usage)-toggle$/))).toEqual(['Вкл', 'Выкл']);
  await page.getByTestId('settings-appearance-row').click();
  expect(await rootAttribute(page, 'data-theme')).toBe('midnight');
  expect(await page.getByTestId('holiday-toggle').innerText()).toBe('Вкл');
  expect(await page.getByTestId('appearance-gradient-1').inputValue()).toBe('#00aa88');
  await page.getByTestId('appearance-reset').click();
  expect(await page.locator('#coach-appearance').count()).toBe(0);
});

test('an own picture becomes the background, unless it is none or the device is full', async () => {
  const page = await openAsCoach(app);
  await openSettings(page, 'settings-appearance-row', 'appearance-bg-ocean');
  const photo = await page.screenshot();
  // The name and type claim a PNG whatever the bytes are, so the refusal of the text buffer has to
  // come from trying to open it.
  const pick = (buffer: Buffer) =>
    page.getByTestId('appearance-bg-file').setInputFiles({ name: 'photo.png', mimeType: 'image/png', buffer });

  await pick(Buffer.from('not a picture'));
  await page.getByText('Не удалось открыть картинку').waitFor();

  // Fills localStorage by halving pieces, from 8 388 608 characters down to 1 024. With room for 5
  // 000 000 the first piece fails, 4 194 304 fit, and smaller ones take up the rest until less
  // than 1 024 characters are free. A failed setItem throws and leaves the earlier value in place,
  // so filler grows only after a success.
  await page.evaluate(() => {
    let filler = '';
    for (let size = 2 ** 23; size >= 1024; size /= 2) {
      try {
        localStorage.setItem('filler', filler + 'x'.repeat(size));
        filler += 'x'.repeat(size);
      } catch {
        // A smaller piece may still fit.
      }
    }
  });
  await pick(photo);
  await page.getByText('Не хватило памяти телефона').waitFor();
  // A picture that could not be stored must leave the former background chosen.
  expect(await page.getByTestId('appearance-bg-ocean').getAttribute('aria-pressed')).toBe('true');

  await page.evaluate(() => localStorage.removeItem('filler'));
  await pick(photo);
  await page.getByTestId('appearance-bg-picture').waitFor();
  // The picture went in as PNG and is shown as JPEG, so it was encoded again on the way. It is
  // painted on the body's ::before, which is why the style is read from the pseudo-element.
  expect(await page.evaluate(() => getComputedStyle(document.body, '::before').backgroundImage)).toContain(
    'image/jpeg',
  );
});

test('a coach whose home has no block of notes reaches them from the settings', async () => {
  const page = await openAsCoach(app);
  await openProfile(page, 'profile-notes-row');
  await page.getByText('Пока нет заметок').waitFor();
});
