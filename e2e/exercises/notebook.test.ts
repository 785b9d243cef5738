/*
 * Reads photographed notebook pages into a client's history and checks what is stored.
 * `openImport` prepares a coach with one client and a package, opens the import from the client's
 * card and returns readers for the tables. The first journey goes through refusals, corrections,
 * import and deletion with the local server's own answer; the second gives the page a made-up
 * answer to cover difficult notation. In both, saving stays blocked until the doubtful parts are
 * settled.
 */
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aClient, aContract } from '@/model/testing/samples';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toContractRow } from '@/persistence/rows/contractRows';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { expectAccessible, goTo, tap } from '../support/screen';
import { NO_PICTURE, pictureFile } from './pictures';

const app = setUpJourneys();

/** Anna has a package with ten sessions left. */
async function openImport() {
  const coach = await settledCoach(app.backend);
  const anna = aClient({ id: createId('c') });
  const contract = aContract({ id: createId('ac'), clientId: anna.id, sessionsLeft: 10 });
  await storeRows(coach, 'clients', [toClientRow(anna, coach.id)]);
  await storeRows(coach, 'active_contracts', [toContractRow(contract, coach.id)]);
  const page = await openAsCoach(app, { user: coach });
  await goTo(page, 'Клиенты');
  await page.getByRole('button', { name: anna.name }).click();
  await tap(page, 'client-notebook-import-btn');
  const rows = (table: string) => app.backend.sql(`select * from ${table} where coach_id = $1`, [coach.id]);
  const sets = async () => {
    // Makes one line for each set, such as `done Приседания со штангой 0: 60 8` for weight 60 and
    // 8 repetitions. `concat_ws` leaves out nulls, so a set without a weight reads `0: 12`. The
    // joins drop a set whose exercise has no row for this coach, so a new exercise must be stored
    // to appear.
    const found = await app.backend.sql(
      `select concat_ws(' ', s.status, x.name, w.set_index || ':', w.weight, w.reps) as line
       from sessions s join workout_sets w on w.session_id = s.id
       join exercises x on x.coach_id = s.coach_id and x.id = w.exercise_id
       where s.coach_id = $1 order by s.status, x.name, w.set_index`,
      [coach.id],
    );
    return found.map(({ line }) => line);
  };
  return { page, chooser: page.getByTestId('notebook-import-file'), rows, sets };
}

it('a notebook page is read, corrected and imported as a held session that charges no package', async () => {
  // The server answers 503 to the ordinary picture, and the browser logs that.
  app.expectErrors(/status of 503/);
  const { page, chooser, rows, sets } = await openImport();
  await chooser.setInputFiles(NO_PICTURE);
  await page.getByText('Нужна фотография страницы').waitFor();
  await chooser.setInputFiles(await pictureFile(page));
  await page.getByText('Не удалось прочитать страницу: Распознавание фото на этом сервере не подключено').waitFor();
  await app.screenshot(page, 'notebook-refused');

  // The local server reads only a picture of this size.
  await chooser.setInputFiles(await pictureFile(page, 1111, 777));
  const save = page.getByTestId('notebook-import-save');
  expect(await save.isDisabled()).toBe(true);
  const takeOtherPhoto = () => page.getByRole('button', { name: 'Другое фото' }).click();
  // Nothing is confirmed yet, so the button opens the file chooser at once. The wait stands first
  // in the list so that it is listening before the click.
  await Promise.all([page.waitForEvent('filechooser'), takeOtherPhoto()]);
  await tap(page, 'notebook-confirm-all');
  // After the confirmation there is work to lose, so the same button now asks first, and
  // cancelling keeps the page as it was read.
  await takeOtherPhoto();
  await page.getByText('Взять другое фото?').waitFor();
  await app.screenshot(page, 'notebook-other-photo');
  await tap(page, 'confirm-modal-cancel-btn');
  // A weight of 0 is invalid and blocks saving, even though everything has been confirmed.
  await page.getByLabel('Вес, подход 2').fill('0');
  await page.getByTestId('notebook-import-invalid').waitFor();
  expect(await save.isDisabled()).toBe(true);
  await expectAccessible(page);
  // A decimal comma is accepted and is stored as 62.5.
  await page.getByLabel('Вес, подход 2').fill('62,5');
  // An unchecked set is left out of the import, so two sets remain below.
  await page.getByLabel('Подход 3 понят верно').uncheck();
  await page.getByTestId('notebook-exercise-choice').selectOption('bi-squat');
  const date = page.getByTestId('notebook-workout-date');
  // The date that was read is kept, so that it can be put back after the try with a future one.
  const written = await date.inputValue();
  await date.fill('2125-03-12');
  await page.getByText('Эта дата ещё не наступила').waitFor();
  expect(await save.isDisabled()).toBe(true);
  await date.fill(written);
  await save.click();

  // Stored indexes start at 0, so the label's second set, corrected to 62,5, is the one with index
  // 1.
  await expect.poll(sets).toEqual(['done Приседания со штангой 0: 60 8', 'done Приседания со штангой 1: 62.5 8']);
  // The import names no contract and writes no contract event, so the package still has its ten
  // sessions although the workout counts as held.
  expect(await rows('sessions')).toMatchObject([{ comment: 'Ноги', from_notebook: true, contract_id: null }]);
  expect(await rows('contract_events')).toEqual([]);
  expect(await rows('active_contracts')).toMatchObject([{ sessions_left: '10' }]);

  await tap(page, 'client-history-report-btn');
  await page.getByTestId('session-report').getByText('из тетради').waitFor();
  await tap(page, 'report-delete-btn');
  await app.screenshot(page, 'notebook-workout-deletion');
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByText('Тренировок пока не было').waitFor();
  await expect.poll(() => rows('sessions')).toEqual([]);
});

it('a page with an unreadable date, a new exercise and one that is written twice is stored whole', async () => {
  const { page, chooser, sets } = await openImport();
  // The first notation gives two sets of 60 for 8 and the second adds one of 50 for 12. Both
  // belong to the same exercise, so the indexes run on as 0, 1, 2 and don't start again. The lines
  // of `sets` don't show the lighter part, 40/6.
  const press = (notation: string) => ({ name: 'жим', match: 'Жим штанги лёжа', sets: notation });
  const workouts = [
    { date: '12.03.25', title: 'Верх', exercises: [press('60/8→40/6×2 → тяжело'), press('50/12')] },
    { date: 'вторник', solo: true, exercises: [{ name: 'кувырки', sets: '12' }] },
  ];
  // The answer is given here, so the picture's size doesn't matter this time.
  await page.route('**/api/notebook-photo', (route) => route.fulfill({ json: { workouts } }));
  await chooser.setInputFiles(await pictureFile(page));
  await tap(page, 'notebook-confirm-all');
  await app.screenshot(page, 'notebook-review');
  await page.getByTestId('notebook-exercise-picture').first().click();
  await page.getByTestId('client-plan-technique').getByText('Описание упражнения').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'technique-sheet');
  await page.keyboard.press('Escape');

  // Confirming everything doesn't replace a missing date. The second workout still needs one, and
  // it is the last date field on the page.
  expect(await page.getByTestId('notebook-import-save').isDisabled()).toBe(true);
  await page.getByTestId('notebook-workout-date').last().fill('2025-03-12');
  await tap(page, 'notebook-import-save');
  await expect
    .poll(sets)
    .toEqual([
      'done Жим штанги лёжа 0: 60 8',
      'done Жим штанги лёжа 1: 60 8',
      'done Жим штанги лёжа 2: 50 12',
      'solo кувырки 0: 12',
    ]);
});
