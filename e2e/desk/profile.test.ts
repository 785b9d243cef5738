/*
 * Checks how a coach's profile is edited and who gets the operator's tools. Edits are made on the
 * page and then compared with the `coaches` row, since the page may show a value differently from
 * how it is stored. SQL plays the part of another device or grants a right the page can't give.
 * The second journey depends on strict order: an answer is held back, let through after typing,
 * and only then is the row changed behind the page's back.
 */
import type { Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goTo, taken, tap } from '../support/screen';
import { openProfile, openSettings } from '../support/settings';
import { expectText, morning } from './morning';

const app = setUpJourneys();

/**
 * Gives the coach's single row, or undefined if there is no such id.
 */
const aboutCoach = async (id: string) =>
  (
    await app.backend.sql(
      'select display_name, birth_year, about_headline, about_motto, contact_telegram, contact_phone from coaches where id = $1',
      [id],
    )
  )[0];

const TRANSPARENT_PNG = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAAC0lEQVR42mNgAAIAAAUAAen63NgAAAAASUVORK5CYII=';

/**
 * Runs inside the page through `evaluate`, so it can use nothing from this module. Something other
 * than an image gives an empty list, which fails the comparison. Without `decode` the image might
 * be drawn before it is ready, leaving the canvas blank.
 */
async function firstPixel(image: Element): Promise<readonly number[]> {
  const context = document.createElement('canvas').getContext('2d');
  if (!(image instanceof HTMLImageElement) || !context) return [];
  await image.decode();
  context.drawImage(image, 0, 0);
  return [...context.getImageData(0, 0, 1, 1).data];
}

it('the questionnaire and the photo are changed', async () => {
  const user = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user });
  await tap(page, 'dashboard-coach');
  await tap(page, 'profile-about-btn');
  await expect.poll(() => page.getByTestId('profile-coach-name-input').inputValue()).toBe('Алексей');
  await page.getByTestId('profile-coach-lastname-input').fill('Громов');
  // The spaces at the ends and in the middle are to be dropped. `expectText` joins spaces by
  // itself, so it is the comparison with the row that proves it for the middle ones.
  await page.getByTestId('profile-coach-motto-input').fill(' Сначала   техника ');
  // Two characters after the «@» fall short of the five required, so this first save is refused.
  await page.getByTestId('profile-coach-telegram-input').fill('@ab');
  await page.getByTestId('profile-coach-phone-input').fill('8 916 123 45 67');
  await tap(page, 'profile-coach-name-save');
  await page.getByText('Ник — латиница, цифры и «_», от 5 знаков').waitFor();
  await app.screenshot(page, 'desk-profile-editor');
  // A link is accepted too; its last part, `gromov_fit`, is what gets stored.
  await page.getByTestId('profile-coach-telegram-input').fill('t.me/gromov_fit');
  await tap(page, 'profile-coach-name-save');
  await expectText(page.getByTestId('profile-hero-motto')).toBe('Сначала техника');
  // Both name fields end up in one `display_name`, and the phone is kept as digits with the
  // leading 8 turned into 7.
  expect(await aboutCoach(user.id)).toMatchObject({
    display_name: 'Алексей Громов',
    about_motto: 'Сначала техника',
    contact_telegram: 'gromov_fit',
    contact_phone: '79161234567',
  });
  await expectAccessible(page);

  await page
    .getByTestId('avatar-file-input')
    .setInputFiles({ name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from(TRANSPARENT_PNG, 'base64') });
  await tap(page, 'avatar-crop-done');
  // The values are red, green, blue and opacity. A new canvas is fully transparent, so opaque
  // white can come only from the saved photo.
  expect(await page.getByAltText('Фотография профиля').evaluate(firstPixel)).toEqual([255, 255, 255, 255]);
  await goTo(page, 'Сегодня');
  await expectText(page.getByTestId('dashboard-coach')).toContain('Алексей Громов');
  await page.getByTestId('dashboard-coach').locator('img[src^="blob:"]').waitFor();
});

it('only what the coach has typed is stored, and a late answer replaces none of it', async () => {
  app.expectErrors(/ERR_FAILED/);
  const user = await settledCoach(app.backend);
  // Writes past the page, which therefore learns nothing of the change until it reads again.
  const changeElsewhere = (fields: string) => app.backend.sql(`update coaches set ${fields} where id = $1`, [user.id]);
  await changeElsewhere("contact_telegram = 'kornev_fit', about_headline = 'Тренер', about_motto = 'Старый'");
  const page = await openAsCoach(app, { user });
  const heldBack: Route[] = [];
  // The form never learns the stored nick. Saving must leave `kornev_fit` alone and not overwrite
  // it with the empty field.
  await page.route(/select=contact_telegram/, (route) => route.abort());
  // The request is kept unanswered so that the coach can type before the answer comes.
  await page.route(/select=about_headline/, (route) => void heldBack.push(route));
  await openProfile(page, 'profile-edit-btn');
  await expect.poll(() => page.getByTestId('profile-coach-name-input').inputValue()).toBe('Алексей');
  // Typed while the read is still held: «Новый» has to outlive the stored «Старый».
  await page.getByTestId('profile-coach-motto-input').fill('Новый');
  await expect.poll(() => heldBack.length).toBeGreaterThan(0);
  // Chromium doesn't always tell that a held request has ended, so its answer is handed over here.
  await heldBack[0]?.fulfill({ response: await heldBack[0].fetch() });
  // Nothing on the page announces that the late answer has been taken in, so it gets a short pause
  // before the row changes again.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 100)));
  // From here the page holds an outdated headline, «Тренер», and knows nothing of the birth year.
  // A save that sent the whole form would put the old values back.
  await changeElsewhere("birth_year = 1980, about_headline = 'Тренер по силовой подготовке'");
  await page.getByTestId('profile-coach-lastname-input').fill('Громов');
  await tap(page, 'profile-coach-name-save');
  await page.getByText('Анкета сохранена').waitFor();
  // The page still shows the headline it had read, while the row keeps the newer one.
  await expectText(page.getByTestId('profile-hero')).toContain('Алексей Громов Тренер Новый');
  // The name and the motto come from the form, the year and the longer headline from the change
  // made elsewhere, and the nick from before the page was opened.
  expect(await aboutCoach(user.id)).toEqual({
    display_name: 'Алексей Громов',
    birth_year: 1980,
    about_headline: 'Тренер по силовой подготовке',
    about_motto: 'Новый',
    contact_telegram: 'kornev_fit',
    contact_phone: null,
  });
});

it('the operator sees his tools; another coach gets neither them nor their data', async () => {
  const { coach, open } = await morning(app);
  const page = await open();
  // The wait starts before the settings are opened, otherwise a quick response could be missed.
  const flagRead = page.waitForResponse(/select=is_admin/);
  await openSettings(page);
  await taken(flagRead);
  await page.getByTestId('settings-build-version').waitFor();
  // Counting doesn't wait for anything, so zero means something only once the flag has been read
  // and the settings are drawn.
  expect(await page.getByTestId(/^admin-/).count()).toBe(0);
  // Hiding the tools isn't enough: the same coach calls the functions directly and has to be
  // refused. The name is passed as the message to tell which call failed.
  for (const name of ['admin_user_counts', 'admin_user_growth', 'admin_coaches']) {
    expect((await coach.rpc(name)).status, name).toBe(403);
  }

  const user = await settledCoach(app.backend, 'Ольга Седова');
  // The flag is set before the page is opened, so the page finds it on its first read.
  await app.backend.sql('update coaches set is_admin = true where id = $1', [user.id]);
  const desk = await openAsCoach(app, { user, device: 'desktop', theme: 'liquid-glass' });
  await openSettings(desk, 'admin-growth-clients', 'admin-change-log-open');
  // The form of the text is checked and not the figures.
  await expectText(desk.getByTestId('admin-user-counts-total')).toMatch(/тренеров \d+ · клиентов \d+/);
  await expectText(desk.getByTestId('admin-growth-summary')).toMatch(/^Клиентов \d+ · \+\d+ за всё время$/);
  // The operator picks the first coach, so the entries below belong to someone else's clients.
  await desk.getByTestId('admin-change-log-coach').selectOption(coach.id);
  await desk.getByTestId('admin-change-log-item').filter({ hasText: 'тренер · Анна Смирнова' }).first().waitFor();
  await expectAccessible(desk);
  await app.screenshot(desk, 'desk-admin');
  await desk.getByTestId('admin-change-log-client').selectOption({ label: 'Олег Белов' });
  // `morning` stored two rows for Oleg, his card and his package, and the journal has to narrow
  // down to these.
  await expect.poll(() => desk.getByTestId('admin-change-log-item').count()).toBe(2);
});
