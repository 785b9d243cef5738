/*
 * Drives the account forms in a browser as a user would: signing up, signing in, resetting a
 * password and opening the consent text. The helpers only fill fields and click, and do not wait
 * for the server's answer, so each test has to wait for the signed-in state or an error itself.
 * Refusals that a journey provokes on purpose are announced through expectErrors before they
 * happen.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { HOUR_MS, timePassesOnServer } from './saving/serverClock';
import { expectSignedIn, signOut } from './support/account';
import { setUpJourneys } from './support/journeys';

const app = setUpJourneys();
/**
 * The reset journey also takes it as the new password, so it has to differ from the one that the
 * backend's own signUp gives.
 */
const PASSWORD = 'верная лошадь';

async function signIn(page: Page, email: string, password: string): Promise<void> {
  await page.getByTestId('auth-email').fill(email);
  await page.getByTestId('auth-password').fill(password);
  await page.getByTestId('auth-submit').click();
}

async function openSignUp(role: 'coach' | 'client'): Promise<Page> {
  const page = await app.open();
  await page.getByTestId('auth-toggle-mode').click();
  await page.getByTestId(`auth-role-${role}`).click();
  return page;
}

/**
 * The confirmation and the consent come first because signIn ends with the submit. It may be
 * called again on the same page: fill replaces the old text, and check leaves a ticked box ticked.
 */
async function signUp(page: Page, email: string): Promise<void> {
  await page.getByTestId('auth-password-confirm').fill(PASSWORD);
  await page.getByTestId('auth-consent').check();
  await signIn(page, email, PASSWORD);
}

const shownError = (page: Page) => page.getByTestId('auth-error').innerText();

async function lastCodeSentTo(email: string): Promise<string> {
  // The outbox is searched from its end, so after a resend this gives the second code. Without a
  // letter to the address it gives the text "undefined", not an error.
  return String((await app.backend.outbox()).findLast(({ payload }) => payload['to'] === email)?.payload['code']);
}

test.each([
  ['coach', true],
  ['client', false],
] as const)('a %s signs up, stays in over a reload, signs out and in again', async (role, isCoach) => {
  const email = `new-${role}@example.com`;
  const page = await openSignUp(role);
  // The spaces around the address must be gone by the time it is stored, since the query below
  // looks for the bare one.
  await signUp(page, ` ${email} `);
  await expectSignedIn(page);
  expect(
    await app.backend.sql(
      'select raw_user_meta_data as metadata, id in (select id from coaches) as "isCoach" from auth.users where email = $1',
      [email],
    ),
  ).toEqual([{ metadata: { role, pd_consent: '2026-10-29' }, isCoach }]);

  await page.reload();
  await expectSignedIn(page);
  await signOut(page);
  await page.reload();
  await signIn(page, email, PASSWORD);
  await expectSignedIn(page);
});

test('a forgotten password is replaced with the code from the newest letter', async () => {
  app.expectErrors(/status of 403.*verify/, /status of 422.*user/);
  const { email, password: oldPassword } = await app.backend.signUp('coach');
  const page = await app.open();
  const submit = () => page.getByTestId('reset-submit').click();
  await page.getByTestId('auth-email').fill(email);
  await page.getByTestId('auth-forgot-password').click();
  await submit();
  await page.getByTestId('reset-code').waitFor();
  const firstCode = await lastCodeSentTo(email);
  await page.getByTestId('reset-resend').click();
  await page.getByText('Новый код запрошен').waitFor();

  // He reads his mail, and his phone drops the page meanwhile.
  await page.reload();
  // The address is not typed again: the reset has to resume at its code step after the reload.
  await page.getByTestId('reset-code').fill(firstCode);
  await submit();
  expect(await shownError(page)).toBe('Код неверный или устарел — запросите новый');
  // A space goes in after the third character, so 123456 would be typed as 123 456, and the form
  // must still accept it.
  await page.getByTestId('reset-code').fill((await lastCodeSentTo(email)).replace(/^.../, '$& '));
  await submit();

  await page.getByTestId('reset-password').fill(oldPassword);
  // The code has been accepted by now. Two hours on, the submit must still get as far as the
  // same-password answer, so a slow choice of password costs no new code.
  timePassesOnServer(2 * HOUR_MS);
  await page.clock.setSystemTime(Date.now());
  await submit();
  expect(await shownError(page)).toBe('Это ваш нынешний пароль — войдите с ним или придумайте новый');
  await page.getByTestId('reset-password').fill(PASSWORD);
  await submit();
  await expectSignedIn(page);

  await signOut(page);
  await signIn(page, email, PASSWORD);
  await expectSignedIn(page);
});

test('who goes back or comes late is not asked for the code again', async () => {
  const page = await app.open();
  // Nothing of the reset may survive: the reload has to show the account form, and no entry of
  // localStorage may still hold the address.
  const comeBack = async () => {
    await page.reload();
    await page.getByTestId('auth-form').waitFor();
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('anna@example.com');
  };
  const askForCode = async () => {
    await page.getByTestId('auth-email').fill('anna@example.com');
    await page.getByTestId('auth-forgot-password').click();
    await page.getByTestId('reset-submit').click();
    await page.getByTestId('reset-code').waitFor();
  };
  await askForCode();
  await page.getByTestId('reset-back').click();
  await comeBack();

  await askForCode();
  // Only the page's clock is moved, by a sixth of an hour, so it is the page that must find the
  // pending reset too old.
  await page.clock.setSystemTime(Date.now() + HOUR_MS / 6);
  await comeBack();
});

test('a wrong password and a lost connection say so, and the next try goes through', async () => {
  app.expectErrors(/status of 400.*token/, /ERR_INTERNET_DISCONNECTED/);
  const { email, password } = await app.backend.signUp('coach');
  const page = await app.open();
  await signIn(page, email, 'not the password');
  expect(await shownError(page)).toBe('Неверный email или пароль');

  await page.context().setOffline(true);
  await signIn(page, email, password);
  // The first refusal may still be on show, so the text is polled until the new one replaces it.
  await expect.poll(() => shownError(page)).toBe('Не удалось войти. Проверьте связь и попробуйте ещё раз.');

  await page.context().setOffline(false);
  // Nothing is filled in again, so the form must have kept both fields through the failed try.
  await page.getByTestId('auth-submit').click();
  await expectSignedIn(page);
});

test('sign-up names every mistake in the form, and then an impossible and a taken address', async () => {
  app.expectErrors(/status of 4(00|22).*signup/);
  const taken = await app.backend.signUp('coach');
  const page = await openSignUp('coach');
  await signIn(page, 'no address', '1234567');
  expect(await page.getByRole('alert').allInnerTexts()).toEqual([
    'Укажите корректный email',
    'Не меньше 8 символов',
    'Пароли не совпадают',
    'Без согласия на обработку данных зарегистрироваться нельзя',
  ]);
  await signUp(page, 'сергей@example.com');
  expect(await shownError(page)).toBe('Некорректный email — проверьте, что он набран латиницей');
  await signUp(page, taken.email);
  await page.getByText('Пользователь с таким email уже зарегистрирован').waitFor();
});

test('a hosted project may find the password weak, and may ask to confirm the address', async () => {
  app.expectErrors(/status of 422.*signup/);
  const page = await openSignUp('client');
  const answerSignUp = (status: number, json: object) =>
    page.route(/auth\/v1\/signup/, (route) => route.fulfill({ status, json }));
  await answerSignUp(422, { error_code: 'weak_password', msg: 'Password is known to be weak' });
  await signUp(page, 'maria@example.com');
  expect(await shownError(page)).toBe('Пароль слишком простой — выберите другой');

  // Playwright tries the route added last first, so this answer takes over from the 422. It
  // carries an id and no session, which the form must read as an address awaiting confirmation.
  await answerSignUp(200, { id: 'new-user' });
  await page.getByTestId('auth-submit').click();
  expect(await page.getByTestId('auth-pending-screen').innerText()).toContain('на maria@example.com.');
  await page.getByTestId('auth-back-to-signin').click();
  expect(await page.getByTestId('auth-submit').innerText()).toBe('Войти');
});

test('the consent text opens beside the form, and leaves the form as it is', async () => {
  const page = await openSignUp('coach');
  await page.getByTestId('auth-email').fill('anna@example.com');
  // The wait for the popup starts before the click, or a quickly opened tab could be missed.
  const [text] = await Promise.all([page.waitForEvent('popup'), page.getByText('текста согласия').click()]);
  await text.getByRole('heading', { name: 'Согласие на обработку персональных данных' }).waitFor();
  expect(await page.getByTestId('auth-email').inputValue()).toBe('anna@example.com');
  expect(await page.getByTestId('auth-consent').isChecked()).toBe(false);
});
