/*
 * Checks the feedback sheet in a coach's profile from both ends: what the page shows, and which
 * letters lie in the backend's outbox. openFeedback returns the coach along with the page, because
 * lettersOf picks his letters by his id. Both tests cut off one request on purpose and then press
 * the same button again, so what was typed has to survive the failure.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { TestUser } from '../backend/local/testBackend';
import { openAsCoach, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';

const app = setUpJourneys();

async function openFeedback(): Promise<{ page: Page; user: TestUser }> {
  const user = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user });
  await page.getByTestId('coach-tab-profile').click();
  await page.getByTestId('profile-feedback-btn').click();
  return { page, user };
}

async function ask(page: Page, question: string): Promise<void> {
  await page.getByTestId('assistant-question').fill(question);
  await page.getByTestId('assistant-ask').click();
}

const lettersOf = async ({ id }: TestUser) =>
  (await app.backend.outbox()).filter(({ user_id }) => user_id === id).map(({ payload }) => payload);

test('the assistant answers, and a question that it cannot answer reaches the developer', async () => {
  // An aborted request makes the browser log an error, which is announced here as expected.
  app.expectErrors(/ERR_FAILED.*api\/assistant/);
  const { page, user } = await openFeedback();
  // times: 1 limits the abort to the first request; the repeated one reaches the backend.
  await page.route('**/api/assistant', (route) => route.abort(), { times: 1 });
  await ask(page, 'Как перенести тренировку?');
  await page.getByTestId('assistant-error').getByText('Нет связи с сервером').waitFor();
  // The question is not typed again: the failed attempt must have left it in the field. Only after
  // an answer is the field empty.
  await page.getByTestId('assistant-ask').click();
  await page.getByTestId('assistant-assistant').getByText('перетащите её на новое время').waitFor();
  expect(await page.getByTestId('assistant-question').inputValue()).toBe('');

  await ask(page, 'Где взять абонемент?');
  await expect.poll(() => page.getByTestId('assistant-assistant').count()).toBe(2);
  await app.screenshot(page, 'feedback-assistant');
  // The list must match in length, too, so this also proves that the first question, which was
  // answered, sent no letter.
  await expect
    .poll(() => lettersOf(user))
    .toMatchObject([{ role: 'coach', text: '[Помощник не ответил]\nВопрос: Где взять абонемент?' }]);
});

test('a message with its files outlives a closed sheet and a failed send, and arrives', async () => {
  app.expectErrors(/ERR_FAILED.*api\/feedback/);
  const { page, user } = await openFeedback();
  await ask(page, 'Как перенести тренировку?');
  await page.getByRole('button', { name: 'Не помогло — написать разработчику' }).click();
  // With the quoted answer it is over the limit, and is cut to fit.
  const message = 'Не получается.\n'.repeat(128).trim();
  await page.getByTestId('feedback-message').fill(message);
  await page.getByTestId('feedback-file-input').setInputFiles([
    { name: 'экран.png', mimeType: 'image/png', buffer: await page.screenshot() },
    { name: 'чек.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') },
    { name: 'план.txt', mimeType: 'text/plain', buffer: Buffer.from('жим') },
  ]);
  // Only the text file is refused; the two chosen with it stay, and are expected in the letter.
  await page.getByTestId('feedback-files-error').getByText('«план.txt» не подходит').waitFor();

  await page.getByRole('button', { name: 'Отмена' }).click();
  await page.getByTestId('profile-feedback-btn').click();
  await page.getByTestId('assistant-to-developer').click();
  await page.route('**/api/feedback', (route) => route.abort(), { times: 1 });
  await page.getByTestId('feedback-submit').click();
  await page.getByTestId('feedback-error').getByText('Нет связи с сервером').waitFor();
  await app.screenshot(page, 'feedback-message');
  await page.getByTestId('feedback-submit').click();
  await page.getByTestId('feedback-success').waitFor();

  const whole = `${message}\n\n[Помощник не помог]\nВопрос: Как перенести тренировку?\nОтвет: Откройте тренировку в расписании`;
  // A single letter is expected, so the aborted attempt must have left none. The picture may
  // arrive as jpg or png, and the PDF's size is 8 because its content, %PDF-1.4, is eight bytes.
  expect(await lettersOf(user)).toMatchObject([
    {
      email: user.email,
      build: expect.stringMatching(/^14\.5 · /),
      text: whole.slice(0, 2000).trim(),
      files: [{ name: expect.stringMatching(/^экран\.(jpg|png)$/) }, { name: 'чек.pdf', size: 8 }],
    },
  ]);

  await page.getByTestId('feedback-success').getByRole('button').click();
  await page.getByTestId('profile-feedback-btn').click();
  await page.getByRole('button', { name: 'Написать разработчику', exact: true }).click();
  // A draft outlives a closed sheet, but not a successful send: neither the text nor the files may
  // come back.
  expect(await page.getByTestId('feedback-message').inputValue()).toBe('');
  expect(await page.getByTestId('feedback-file').count()).toBe(0);
});
