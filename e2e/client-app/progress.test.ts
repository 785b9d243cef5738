/*
 * Browser journeys through the client's progress, body analysis and measurement screens. In each
 * test the coach's side of the data is written straight to the backend, the client acts on the
 * page, and the stored rows are then read back as the coach. A page that is already open learns of
 * such direct writes through refreshUntil, so that call stands between a backend change and the
 * check on the screen. The tests share one app, but each makes its own coach and client.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { TestUser } from '../../backend/local/testBackend';
import { type Card, coachWithClient, newSession } from '../../backend/tests/support/people';
import { add, canReadFile, day, must, NOW, patch, read } from '../../backend/tests/support/steps';
import { closeDialogs } from '../support/clients';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goBack, tap } from '../support/screen';
import { openAsClient, refreshUntil, textOf } from './clientAtHome';

const app = setUpJourneys();

/**
 * Read once when the module loads, by a path relative to the working directory, so the run must
 * start in the folder that holds public.
 */
const PHOTO = { name: 'фото.png', mimeType: 'image/png', buffer: readFileSync('public/apple-touch-icon.png') };

/** One held session for each weight, a day apart and ending yesterday. */
async function squat(coach: TestUser, card: Card, exercise_id: string, weights: readonly number[]): Promise<void> {
  // With ten weights, index 0 falls on day(-10) and index 9 on day(-1), so the array reads from
  // oldest to newest.
  for (const [index, weight] of weights.entries()) {
    const session_id = await newSession(coach, card, { status: 'done', date: day(index - weights.length) });
    const row = { coach_id: coach.id, session_id, exercise_id };
    await add(coach, 'exercise_executions', { ...row, exercise_index: 0 });
    await add(coach, 'workout_sets', { ...row, set_index: 0, reps: 10, effort: 2, weight, completed_at: NOW });
  }
}

test('a client follows a record to its exercise, sets a goal, and is told of a new achievement once', async () => {
  const [coach, client] = await coachWithClient(app.backend);
  const exercise = await add(coach, 'exercises', { coach_id: coach.id, name: 'Присед', muscle_group: 'Ноги' });
  const page = await openAsClient(app, client, 'progress');
  await page.getByTestId('progress-empty').waitFor();
  // The list of seen achievements must be stored while the history is still empty. Were the
  // sessions added earlier, they could enter that first list and would not be new after the
  // reload.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.includes('seen-achievements')));

  // Ten sessions give the workout count of 10. The eight equal weights set no record after the
  // first, and 45 and 50 each beat what came before, which makes the two records expected below.
  await squat(coach, client.card, exercise, [40, 40, 40, 40, 40, 40, 40, 40, 45, 50]);
  await refreshUntil(page.getByTestId('progress-sub').getByText('10 тренировок'));
  await expectAccessible(page);
  await tap(page, 'progress-open-regularity');
  await expectAccessible(page);
  await goBack(page);
  await tap(page, 'progress-open-records');
  expect(await textOf(page.getByTestId('progress-records-total'))).toBe('2 рекорда');
  await tap(page, 'progress-records-tab-history');
  await expectAccessible(page);
  await page.getByTestId('progress-records-line').filter({ hasText: '50 кг × 10' }).click();

  await tap(page, 'exercise-progress-goal-add');
  // Typed with a decimal comma as a Russian user would, and expected in the table as the number
  // 62.5.
  await page.getByTestId('bodycomp-goal-input').fill('62,5');
  await tap(page, 'bodycomp-goal-save');
  await page.getByTestId('exercise-progress-goal').waitFor();
  expect(await read(coach, 'exercise_goals')).toMatchObject([{ exercise_id: exercise, value: 62.5 }]);
  await tap(page, 'exercise-progress-back');
  await page.getByTestId('progress-records-history').waitFor();
  await tap(page, 'client-tab-progress');
  await tap(page, 'progress-open-achievements');
  await expectAccessible(page);

  await page.reload();
  await page.getByRole('dialog', { name: 'Новое достижение' }).getByText('Тренировки: 10').waitFor();
  // The dialog is still open here, so the count has been stored on showing it, not on closing it.
  // The key is matched by a part of its name; find returns a key and value pair, hence the index
  // 1.
  const seen = await page.evaluate(() =>
    Object.entries(localStorage).find(([key]) => key.includes('seen-achievements')),
  );
  expect(JSON.parse(seen?.[1])).toMatchObject({ workouts: 10 });
});

test('he adds an analysis and a measurement with a photo, and removes only what is his', async () => {
  const [coach, client] = await coachWithClient(app.backend);
  const earlier = { ...client.card, measured_on: day(-40), weight_kg: 70, fat_percent: 28, created_at: NOW };
  await add(coach, 'body_composition_analyses', earlier);
  const page = await openAsClient(app, client);
  await tap(page, 'client-bodycomp-reminder-upload');
  await page.getByTestId('bodycomp-field-weightKg').fill('68,5');
  await page.getByTestId('bodycomp-field-fatPercent').fill('26');
  await tap(page, 'bodycomp-save');
  await page.getByTestId('bodycomp-count').getByText('2 анализа').waitFor();
  // The change is counted from the coach's earlier analysis: 68.5 − 70 = −1.5.
  expect(await textOf(page.getByTestId('bodycomp-tile-weightKg'))).toMatch(/68,5 ?кг ▼ −1,5/);
  await tap(page, 'bodycomp-goal-add');
  await page.getByTestId('bodycomp-goal-input').fill('22');
  await tap(page, 'bodycomp-goal-save');
  await page.getByTestId('bodycomp-goal-add').waitFor({ state: 'detached' });
  await expectAccessible(page);
  // The filter leaves out the coach's row, and matching an array also checks its length, so
  // exactly one analysis is the client's.
  expect(await read(coach, 'body_composition_analyses?added_by=eq.client')).toMatchObject([{ weight_kg: 68.5 }]);
  expect(await read(coach, 'body_composition_goals')).toMatchObject([{ metric: 'fat_percent', value: 22 }]);

  // A Playwright click fails when its locator matches two elements, so the click on the delete
  // button also proves that there is just one.
  await tap(page, 'bodycomp-history-open');
  // Of the two rows only his own has the button.
  await page.getByRole('button', { name: 'Удалить анализ' }).click();
  await page.getByTestId('confirm-modal-confirm-btn').click();
  await page.getByTestId('bodycomp-count').getByText('1 анализ', { exact: true }).waitFor();
  await closeDialogs(page);

  await tap(page, 'measure-section-add');
  await page.getByTestId('measure-field-waistCm').fill('72');
  // The wait for the chooser has to begin before the tap, or the event could pass unheard.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), tap(page, 'measure-slot-pick-front')]);
  await chooser.setFiles(PHOTO);
  await page.getByTestId('measure-slot-remove-front').waitFor();
  await tap(page, 'measure-save');
  await page.getByTestId('measure-history').waitFor();
  // The photo's path is kept now because the row that holds it is deleted below, while the file
  // must still be looked up afterwards.
  const [stored] = await read(coach, 'body_measurements');
  const photo = `body-measurement-photos/${stored?.['photo_front_path']}`;
  expect(stored).toMatchObject({ waist_cm: 72, added_by: 'client' });
  expect(await canReadFile(coach, photo)).toBe(true);

  await page.getByTestId(/^measure-remove-/).click();
  await page.getByTestId('confirm-modal-confirm-btn').click();
  await page.getByTestId('measure-history').waitFor({ state: 'detached' });
  expect(await canReadFile(coach, photo)).toBe(false);

  await closeDialogs(page);
  await must(patch(coach, 'clients', client.card.client_id, { status: 'archived' }));
  // The absence of the add button is put as a locator that can be found: a client body without
  // that button inside.
  await refreshUntil(page.getByTestId('client-body').filter({ hasNot: page.getByTestId('bodycomp-screen-add') }));
  expect(await page.getByTestId('measure-section-add').count()).toBe(0);
});
