/*
 * Follows speech from the microphone to a set, once in the workout panel and once on the separate
 * voice screen, and checks what is shown when recognition or recording is not available. The sound
 * itself does not matter, because `setUpGym` gets the transcript in advance. The panel takes a
 * phrase over at once and offers to undo it, whereas the voice screen stores nothing until the
 * command is confirmed. The last test is independent of these and only switches states on a
 * preview page.
 */
import { expect, it } from 'vitest';
import { expectAccessible, goBack, goTo, tap } from '../support/screen';
import { WORKBENCH_PATH } from '../support/workbench/buildWorkbench';
import { expectText, expectTiles, SQUAT, setUpGym, speak, startLikeLastTime } from './gym';

/**
 * The phrase names an exercise, a weight and a repetition count. The panel needs just 82,5 and 8,
 * while the card on the voice screen shows the exercise as well.
 */
const { app, gym } = setUpGym({ transcript: 'Добавь приседания 82,5 на 8.' });

const WITH_MICROPHONE = { context: { permissions: ['microphone'] } };

it('a phrase in the panel sets the numbers and can be taken back; an unconnected recogniser says so', async () => {
  const { open, today } = await gym();
  const page = await open(WITH_MICROPHONE);
  await startLikeLastTime(page, today);
  await speak(page);
  await expectText(page.getByTestId('wt-voice-label')).toBe('Записал: 82,5 кг × 8');
  expect(await page.getByTestId('wt-panel-weight').inputValue()).toBe('82,5');
  await expectTiles(page, SQUAT).toContain('82,5 кг, 8 повторов, сейчас');
  await app.screenshot(page, 'workout-heard');
  // One undo takes back both numbers, so 82,5 × 8 becomes 60 × 10 again.
  await tap(page, 'wt-voice-undo');
  await expectTiles(page, SQUAT).toContain('60 кг, 10 повторов, сейчас');
  expect(await page.getByTestId('wt-panel-weight').inputValue()).toBe('60');

  app.expectErrors(/status of 404 .*api\/transcribe/);
  await page
    .context()
    .route('**/api/transcribe', (route) => route.fulfill({ status: 404, json: { error: { code: 'NOT_FOUND' } } }));
  await speak(page);
  await expectText(page.getByTestId('wt-voice-text')).toContain('Голос сейчас недоступен — внесите клавиатурой');

  // A small phone with large letters shows the whole number, and no label lies over the microphone.
  await page.setViewportSize({ width: 320, height: 640 });
  await page.evaluate(() => document.documentElement.style.setProperty('text-size-adjust', '150%'));
  await page.getByTestId('wt-panel-weight').pressSequentially('102,5');
  // Content wider than its box has a `scrollWidth` above its `clientWidth`. Collecting class names
  // instead of a count lets a failure say which element is too narrow.
  const tooWide = await page
    .locator('.wt-panel :is(.wt-stepper-value, .wt-buttons__main)')
    .evaluateAll((all) => all.flatMap((it) => (it.scrollWidth > it.clientWidth ? it.className : [])));
  expect(tooWide).toEqual([]);

  // Held sideways, a phone may have its camera over the left edge.
  await page.setViewportSize({ width: 844, height: 390 });
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-left', '47px'));
  // The inset is 47 pixels, so the leftmost button has to begin beyond it. A button without a box
  // gives `undefined` and fails as well.
  expect((await page.getByTestId('wt-panel-weight-minus').boundingBox())?.x).toBeGreaterThan(47);
});

it('a refused microphone is named, and without one there is no button and no recorder', async () => {
  const { open, today } = await gym();
  const page = await open({ path: WORKBENCH_PATH, context: { permissions: [] } });
  await startLikeLastTime(page, today);
  await tap(page, 'wt-voice-mic');
  await expectText(page.getByTestId('wt-voice-text')).toContain('Нет доступа к микрофону — разрешите его в настройках');

  // The recorder disappears while the page is running. The button is counted only after the rest
  // has shown, because `count` does not wait.
  await page.evaluate(() => Reflect.deleteProperty(window, 'MediaRecorder'));
  await tap(page, 'wt-set-done');
  await page.getByTestId('wt-rest').waitFor();
  expect(await page.getByTestId('wt-voice-mic').count()).toBe(0);
  await goBack(page, 1);
  await goTo(page, 'Голос');
  await expectText(page.getByTestId('voice-page')).toContain('Запись недоступна');
});

it('the voice screen records a command, asks for confirmation and adds the set once', async () => {
  const { open, today, storedSets } = await gym();
  const page = await open({ ...WITH_MICROPHONE, path: WORKBENCH_PATH });
  await startLikeLastTime(page, today);
  await goBack(page, 1);
  await goTo(page, 'Голос');
  await app.screenshot(page, 'voice-idle');
  await tap(page, 'voice-record-btn');
  // Accepts 00:01 to 00:59 but not 00:00, so recording is not stopped before a second has passed.
  await expectText(page.getByTestId('voice-timer')).toMatch(/00:(0[1-9]|[1-5]\d)/);
  await tap(page, 'voice-stop-btn');
  // Labels and values follow one another without a space in the text, hence `Уверенность100%`.
  await expectText(page.getByTestId('voice-command-card')).toMatch(/Упражнениеприседания.*82.5 кг.*8Уверенность100%/);
  await expectAccessible(page);
  await app.screenshot(page, 'voice-card');
  await tap(page, 'voice-confirm-btn');
  await app.screenshot(page, 'voice-done');
  await tap(page, 'voice-back-to-workout-after-btn');
  await expectText(page.getByTestId('wt-panel-sub')).toContain('Подход 2 из 3');
  // The comparison is with the whole list, so a set stored twice would fail.
  await expect.poll(storedSets).toEqual(['bi-squat 82,5 × 8']);
});

it('the preview page of recommendations shows one state at a time', async () => {
  const page = await app.open({ path: '/auto-prescription-preview', device: 'desktop' });
  await expectText(page.locator('#timer')).toBe('12:34');
  await page.getByRole('tab', { name: 'High Confidence' }).click();
  await page.getByRole('button', { name: 'Принять 82.5 кг × 10' }).waitFor();
  await page.getByText('Код Phase 1:').waitFor();
  await app.screenshot(page, 'prescription-preview');
  await page.getByRole('tab', { name: 'Low Confidence' }).click();
  // The details of the earlier state have to go, not merely be joined by those of the new one.
  await page.getByText('Код Phase 1:').waitFor({ state: 'hidden' });
  await expectText(page.getByRole('tab', { selected: true })).toBe('Low Confidence');
  await expectAccessible(page);
});
