/*
 * Follows exercises and equipment photos through the coach's library and compares the page with
 * the stored rows and files. `openFromProfile` makes a coach, stores optional rows, opens one
 * section of the profile and returns readers for the database. The journeys on photos depend on
 * timing: `held` keeps a request waiting, so that the state in the middle of a save or an upload
 * can be looked at. The others check when an exercise is deleted, hidden, restored or reset.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aCoachWorkout, anExecution, anExercise } from '@/model/testing/samples';
import { toCoachWorkoutRow } from '@/persistence/rows/coachWorkoutRows';
import { toExerciseRow } from '@/persistence/rows/exerciseRows';
import type { TestUser } from '../../backend/local/testBackend';
import { newClient } from '../../backend/tests/support/people';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { button, expectAccessible, tap } from '../support/screen';
import { confirmWith, openProfile } from '../support/settings';
import { NO_PICTURE, pictureFile } from './pictures';

const app = setUpJourneys();

/**
 * One folder directly under the bucket, then anything below it, which fits the names that start
 * with the coach's id.
 */
const UPLOADS = '**/storage/v1/object/exercise-photos/*/**';

/** Keeps a request waiting until the journey lets it go. */
function held<T>() {
  // The empty function only satisfies the compiler. A promise runs its executor at once, so
  // `release` is already the real resolver when the object is returned.
  let release: (value: T) => void = () => {};
  const promise = new Promise<T>((resolve) => {
    release = resolve;
  });
  return { promise, release };
}

async function openFromProfile(row: string, seed?: (coach: TestUser) => Promise<void>) {
  const coach = await settledCoach(app.backend);
  // The rows must be stored before the page opens, so that the application finds them on its first
  // load.
  await seed?.(coach);
  const page = await openAsCoach(app, { user: coach });
  // Embedded players get an empty page, so the journeys don't depend on YouTube.
  await page.route(/youtube/, (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await openProfile(page, row);
  const stored = () => app.backend.sql('select * from exercises where coach_id = $1', [coach.id]);
  const files = async () => {
    // The names in storage begin with the coach's id and a slash, which keeps other coaches' files
    // out of the list.
    const rows = await app.backend.sql("select name from storage.objects where name like $1 || '/%'", [coach.id]);
    return rows.map(({ name }) => name);
  };
  return { page, stored, files };
}

/** Taps the drawing itself, where it says that the muscle is. */
async function tapMuscle(page: Page, view: string, muscle: string) {
  const figure = page.locator(`.muscle-figure[data-view="${view}"]`);
  const anchor = figure.locator(`[data-muscle="${muscle}"]`);
  // The anchor gives its place as fractions of the figure: 0.5 across a canvas 200 pixels wide is
  // a click at 100. A missing attribute would count as 0 and put the click on the edge, so a wrong
  // muscle may be the sign of a missing anchor.
  const [x, y] = [Number(await anchor.getAttribute('data-x')), Number(await anchor.getAttribute('data-y'))];
  const canvas = figure.locator('canvas');
  // The click position is in CSS pixels, so the shown size is read and not the canvas's `width`
  // and `height`, which are those of its drawing buffer.
  const { width, height } = await canvas.evaluate((shown) => ({
    width: shown.clientWidth,
    height: shown.clientHeight,
  }));
  await canvas.click({ position: { x: x * width, y: y * height } });
}

/**
 * Leaves the form open with its photo section unfolded, which `pickPhoto` needs for its input.
 */
async function startExercise(page: Page, name: string) {
  await button(page, 'Добавить упражнение').click();
  await page.getByTestId('ex-name').fill(name);
  await tapMuscle(page, 'back', 'lats');
  await tap(page, 'ex-extra-photo');
}

const pickPhoto = async (page: Page, width?: number, height?: number) =>
  page.getByTestId('ex-photo-input').setInputFiles(await pictureFile(page, width, height));

/**
 * Part of a name is enough, and the first match is taken, so the text has to tell the row apart
 * from those above it.
 */
const openCard = (page: Page, name: string) => page.getByTestId('ex-row').filter({ hasText: name }).first().click();

it('an own exercise with a photo and a video is made, edited and deleted, and leaves no file behind', async () => {
  const { page, stored, files } = await openFromProfile('profile-exercises-row');
  await page.getByTestId('ex-row').first().waitFor();
  await expectAccessible(page);
  await startExercise(page, 'Тяга мешка');
  // A text file must be refused with a message while the form stays usable for the real photo that
  // follows.
  await page.getByTestId('ex-photo-input').setInputFiles(NO_PICTURE);
  await page.getByText('Не удалось прочитать это изображение').waitFor();
  await pickPhoto(page, 4000, 3000);
  // `naturalWidth` is the width of the image itself and not of its place on the page, so 1200
  // shows that the picture 4000 pixels wide was really made smaller.
  await expect
    .poll(() => page.locator('img.exercise-photo').evaluate((img: HTMLImageElement) => img.naturalWidth))
    .toBe(1200);

  // A refused link opens its own section again.
  await tap(page, 'ex-extra-video');
  await page.getByTestId('ex-video-url').fill('javascript:alert(1)');
  // This second tap folds the section again, so the refused link is out of sight when the form is
  // submitted.
  await tap(page, 'ex-extra-video');
  await tap(page, 'ex-submit');
  await page.getByText('Не узнаю ссылку.').waitFor();
  await expectAccessible(page);
  // The link is typed without a scheme; the checks below expect the full https address, both when
  // it is opened and in the stored row.
  await page.getByTestId('ex-video-url').fill('youtu.be/aB3_dE6-hI9');
  await tap(page, 'ex-submit');
  await page.getByTestId('ex-card').getByTestId('exercise-video-embed').waitFor();
  await app.screenshot(page, 'exercise-card-video');
  const takenByTelegram = await page.getByTestId('exercise-video-open').evaluate((link: HTMLAnchorElement) => {
    const links: string[] = [];
    // The bridge collects the link in place of opening it. `link.click()` runs the page's handlers
    // before it returns, so the list is filled by the time it is handed back.
    window.Telegram = { WebApp: { platform: 'ios', openLink: (url) => void links.push(url) } };
    link.click();
    return links;
  });
  expect(takenByTelegram).toEqual(['https://youtu.be/aB3_dE6-hI9']);
  // The upload's name is kept for two checks: the stored row must point to it now, and the next
  // photo must have another name.
  const [first] = await files();
  await expect
    .poll(stored)
    .toMatchObject([
      { name: 'Тяга мешка', muscle_group: 'Спина', video_url: 'https://youtu.be/aB3_dE6-hI9', photo_path: first },
    ]);

  // The old photo stays for as long as the stored exercise names it.
  const saving = held<void>();
  // The update is held before it reaches the backend, so the stored row still names the old photo
  // while the new one is already uploaded.
  await page.route('**/rpc/update_rows', (route) => saving.promise.then(() => route.continue()));
  await tap(page, 'ex-edit-btn');
  await tap(page, 'ex-extra-photo');
  await pickPhoto(page);
  // Starts to listen before the tap, since a request sent earlier than the wait would be missed.
  const saveSent = page.waitForRequest('**/rpc/update_rows');
  await tap(page, 'ex-submit');
  await saveSent;
  // Old and new photo exist side by side here. Once the update is let go, the old one must
  // disappear, which leaves one file.
  expect(await files()).toHaveLength(2);
  saving.release();
  await expect.poll(files).toHaveLength(1);
  const [second] = await files();
  expect(second).not.toBe(first);
  expect(await stored()).toMatchObject([{ photo_path: second }]);

  await openCard(page, 'Тяга мешка');
  await tap(page, 'exercise-delete-btn');
  // Nothing uses this exercise, so it is really deleted, and its photo must go with the row.
  await confirmWith(page, 'Удалить', 'нигде не используется');
  await expect.poll(files).toEqual([]);
  expect(await stored()).toEqual([]);
});

it('a submit waits for its photo and stops when the upload fails; a closed form leaves no file', async () => {
  app.expectErrors(/status of 500/);
  const { page, stored, files } = await openFromProfile('profile-exercises-row');
  // The route reads this variable when an upload arrives, so each upload waits for the verdict
  // that is current at that moment.
  let verdict = held<'store' | 'refuse'>();
  await page.route(UPLOADS, async (route) =>
    (await verdict.promise) === 'store' ? route.continue() : route.fulfill({ status: 500 }),
  );
  async function submitWhileUploading() {
    // A new promise has to be in place before the photo is picked. The old one may be settled
    // already and would answer the upload at once.
    verdict = held();
    await pickPhoto(page);
    await tap(page, 'ex-submit');
    await button(page, 'Загружаем фото…').waitFor();
  }

  await startExercise(page, 'Брошенное');
  await submitWhileUploading();
  // Closing the form during an upload asks first; after the confirmation the upload is still on
  // its way and ends without a form.
  await button(page.getByRole('dialog'), 'Закрыть').click();
  await page.getByText('Данные ещё сохраняются').waitFor();
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByRole('dialog', { name: 'Новое упражнение' }).waitFor({ state: 'detached' });
  // The wait is set before the upload is released and ends with the answer to the deletion.
  // Without it the list of files could be read as empty before the photo had even arrived.
  const deleted = page.waitForResponse((response) => response.request().method() === 'DELETE');
  verdict.release('store');
  await deleted;
  expect(await files()).toEqual([]);

  await startExercise(page, 'Дождавшееся');
  await submitWhileUploading();
  verdict.release('refuse');
  await page.getByText('Не удалось загрузить фото (500)').waitFor();
  // After the refusal the form is still open with its name, so picking a photo again is enough to
  // submit it.
  await submitWhileUploading();
  verdict.release('store');
  await page.getByTestId('ex-card').getByTestId('exercise-photo-open').waitFor();
  // With one file, `join` gives its name. With two it gives both names with a comma between, which
  // matches no path, so a leftover of the failed upload would show here.
  await expect.poll(stored).toMatchObject([{ name: 'Дождавшееся', photo_path: (await files()).join() }]);
});

it('an own exercise is hidden, not deleted, when only own workouts use it, and comes back', async () => {
  const { page, stored } = await openFromProfile('profile-exercises-row', async (coach) => {
    const exercise = anExercise({ id: createId('e'), name: 'Жим бревна' });
    const id = createId('cw');
    // The execution carries the id of the coach's workout as its session, and that is the one use
    // of this exercise.
    const executions = [anExecution({ id: createId('ee'), sessionId: id, exerciseId: exercise.id })];
    await storeRows(coach, 'exercises', [toExerciseRow(exercise, coach.id)]);
    await storeRows(coach, 'coach_workouts', [toCoachWorkoutRow(aCoachWorkout({ id, executions }), coach.id)]);

    const ofClient = anExercise({ id: createId('e'), name: 'Толкание саней' });
    await storeRows(coach, 'exercises', [toExerciseRow(ofClient, coach.id)]);
    const client = await newClient(app.backend, coach, { self_workouts: true });
    const exercises = [{ id: '1', exerciseId: ofClient.id, name: '', sets: [] }];
    // Stored as the client, with the exercise named inside the workout's JSON, so its use has to
    // be found there and not in an execution of the coach.
    await storeRows(client, 'client_workouts', [{ id: randomUUID(), ...client.card, date: '2026-03-01', exercises }]);
  });
  await openCard(page, 'Толкание саней');
  await tap(page, 'exercise-delete-btn');
  await confirmWith(page, 'Скрыть', 'используется в самостоятельных тренировках клиентов');
  // The dialog has to be gone before the next row is clicked, or it could still cover the list.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await openCard(page, 'Жим бревна');
  await tap(page, 'exercise-delete-btn');
  await confirmWith(page, 'Скрыть', 'используется в тренировках (1)');
  const hidden = async () => (await stored()).filter((row) => row['hidden']).length;
  // Both exercises keep their rows and are only marked. Restoring one of them later brings the
  // count from 2 to 1.
  await expect.poll(hidden).toBe(2);

  await button(page, 'Скрытые').click();
  await openCard(page, 'Жим бревна');
  await tap(page, 'ex-restore-btn');
  await expect.poll(hidden).toBe(1);
});

it('a built-in exercise is found by its muscle, changed, hidden, brought back and reset', async () => {
  const { page, stored } = await openFromProfile('profile-exercises-row');
  await tap(page, 'ex-chip-muscle');
  await tapMuscle(page, 'front', 'chest');
  // Finds «Жим штанги лёжа» although the case, the order of the words, the «ё» and the ending all
  // differ.
  await page.getByLabel('Поиск упражнения').fill('ЛЕЖА штанг');
  // One digit means that at most nine exercises are left after the muscle and the search.
  await page.getByText(/^Найдено · \d$/).waitFor();
  await openCard(page, 'Жим штанги лёжа');
  await tap(page, 'equipment-chip');
  await page.getByTestId('equipment-info').waitFor();
  await expectAccessible(page);

  await tap(page, 'ex-edit-btn');
  await page.getByTestId('ex-name').fill('Жим штанги лёжа с паузой');
  await page.getByTestId('ex-rename-hint').waitFor();
  await tap(page, 'ex-submit');
  await page.getByTestId('ex-edited-mark').click();
  await tap(page, 'exercise-delete-btn');
  await confirmWith(page, 'Скрыть', 'Встроенное упражнение');
  // Changing and hiding a built-in exercise leaves one row for this coach, which carries the new
  // name and both marks.
  await expect.poll(stored).toMatchObject([{ name: 'Жим штанги лёжа с паузой', customized: true, hidden: true }]);

  await button(page, 'Скрытые').click();
  await openCard(page, 'с паузой');
  await tap(page, 'ex-restore-btn');
  // The button for hidden exercises goes away when none is hidden any more.
  await button(page, 'Скрытые').waitFor({ state: 'detached' });
  await openCard(page, 'с паузой');
  await tap(page, 'exercise-reset-btn');
  await confirmWith(page, 'Вернуть', 'Ваши правки');
  // The name must match exactly, because the changed name begins with the built-in one and would
  // match as well.
  await page.getByRole('dialog', { name: 'Жим штанги лёжа', exact: true }).waitFor();
  // Accepts a row that was removed as well as one whose two marks were cleared.
  await expect.poll(async () => (await stored()).filter(({ customized, hidden }) => customized || hidden)).toEqual([]);
});

it("a photo of the gym's equipment is added and taken away", async () => {
  const { page, files } = await openFromProfile('profile-equipment-row');
  await button(page, 'Гантели').click();
  await page.getByTestId('equipment-photo-input').setInputFiles(NO_PICTURE);
  await page.getByTestId('equipment-photo-error').waitFor();
  await page.getByTestId('equipment-photo-input').setInputFiles(await pictureFile(page));
  await page.getByTestId('exercise-photo-open').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'gym-equipment');
  // The array also fixes the number: the refused text file must have left nothing in storage.
  expect(await files()).toEqual([expect.stringContaining('/equipment/dumbbells-')]);

  await tap(page, 'equipment-photo-remove');
  await confirmWith(page, 'Убрать');
  await expect.poll(files).toEqual([]);
});
