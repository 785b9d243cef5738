/*
 * Drives the calendar in the browser through a coach's events and own workouts, and through the
 * reports that clients send of theirs. Each test stores a document for a new coach, opens the
 * calendar and works only through the screen. Results are read from the screen and, where saving
 * matters, straight from the database tables. The calendar's day is fixed at Sunday, 29 March
 * 2026, and the expected dates are counted from it. Most forms are first led into a clash or an
 * error and then corrected, so both paths are covered by one walk.
 */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aCoachWorkout, anEntry, anExecution, aProgram, aSet } from '@/model/testing/samples';
import { firstSave } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { confirmWith, openProfile } from '../support/settings';
import { block, carry, coachWith, noDialog, openCalendar, people, stored, TODAY } from './practice';

const app = setUpJourneys();

test('an event is repeated, one of the series is moved onto a session, and the rest is deleted', async () => {
  const { base, session } = people();
  // The session at 12:00 is there to be collided with twice: by the form's hour, and later by the
  // event that is dragged.
  const coach = await coachWith(app, { ...base, sessions: [session({ time: '12:00' })] });
  const page = await openCalendar(app, coach);
  // Gives a function that reads the rows afresh, each as one line of text, so it can be polled
  // until a save has arrived.
  const events = stored(app, coach, 'coach_events', `date || ' ' || time || ' ' || title`);

  await button(page, 'Добавить тренировку').click();
  await tap(page, 'cal2-add-coach-event');
  // Submitted without a title on purpose; the form has to stay open and ask for one.
  await tap(page, 'coach-event-submit');
  await page.getByText('Введите название').waitFor();
  // The spaces around the title must be gone in the stored rows below.
  await page.getByTestId('coach-event-title').fill(' Дежурство ');
  // Twelve is the hour of the session, so the form warns. Ten, chosen next, is free.
  await page.getByTestId('coach-event-time-hour').selectOption('12');
  await page.getByText(/^В это время: /).waitFor();
  await app.screenshot(page, 'event-form');
  await page.getByTestId('coach-event-time-hour').selectOption('10');
  await tap(page, 'coach-event-repeat');
  await page.getByTestId('coach-event-repeat-freq').selectOption('daily');
  await page.getByTestId('coach-event-repeat-count').fill('3');
  await expectAccessible(page);
  await tap(page, 'coach-event-submit');
  // Three daily repeats counted from the 29th, the first day included, give the 29th, 30th and
  // 31st.
  await expect.poll(events).toEqual([29, 30, 31].map((day) => `2026-03-${day} 10:00 Дежурство`));

  // Two hours down from 10:00 is 12:00, onto the session. The move is still allowed, but only
  // after a confirmation that names the clash.
  await carry(page, 'Дежурство', 2);
  await page.getByText('Перенесётся только это мероприятие серии.').waitFor();
  await confirmWith(page, 'Перенести', 'На это время уже запланирована тренировка.');
  // Today's event has been moved, so the series is deleted from the next day's one.
  await button(page, 'Следующий день').click();
  await block(page, 'Дежурство, 10:00–11:00').click();
  await tap(page, 'coach-event-delete-series');
  await tap(page, 'confirm-modal-confirm-btn');
  // Only the event that was moved by itself is left; deleting the series does not take it along.
  await expect.poll(events).toEqual([`${TODAY} 12:00 Дежурство`]);
});

test('a weekly event is held on the weekday of the date that the coach typed', async () => {
  const coach = await coachWith(app, people().base);
  const page = await openCalendar(app, coach);
  await button(page, 'Добавить тренировку').click();
  await tap(page, 'cal2-add-coach-event');
  await page.getByTestId('coach-event-title').fill('Дежурство');
  // Repeating is switched on while the date is still Sunday the 29th, and the date is changed
  // afterwards. The series has to follow the new date and not the weekday it started with.
  await tap(page, 'coach-event-repeat');
  await page.getByTestId('coach-event-repeat-count').fill('2');
  await page.getByLabel('Дата', { exact: true }).fill('2026-03-31');
  await tap(page, 'coach-event-submit');
  // The 31st is a Tuesday, and seven days later is 7 April. The frequency was left as the form
  // offers it.
  await expect.poll(stored(app, coach, 'coach_events', 'date')).toEqual(['2026-03-31', '2026-04-07']);
});

test('an own workout is planned at a free hour, run, and repeated with what was done in it', async () => {
  const { base, session } = people();
  const coach = await coachWith(app, { ...base, sessions: [session({ time: '10:30' })] });
  const page = await openCalendar(app, coach);
  // Each row reads as its time, its status and the number of exercises in it, for example "09:00
  // done 1".
  const workouts = stored(
    app,
    coach,
    'coach_workouts',
    `concat_ws(' ', time, status, jsonb_array_length(content::jsonb -> 'executions'))`,
  );

  await button(page, 'Добавить тренировку').click();
  await tap(page, 'cal2-pick-personal');
  await button(page, 'Создать тренировку').click();
  // A workout begun at 10:00 would run into the session at 10:30, so the form refuses the hour
  // that it offers.
  await page.getByText(`${TODAY}, 10:00: время уже занято.`).waitFor();
  await page.getByTestId('session-time-hour').selectOption('09');
  await button(page, 'Создать тренировку').click();

  await page.getByTestId('wt-create').waitFor();
  await tap(page, 'wt-add-exercise');
  await page.getByTestId('picker-search').fill('жим');
  await page
    .getByTestId(/^picker-item-bi-/)
    .first()
    .click();
  await tap(page, 'wt-start-btn');
  await tap(page, 'wt-set-done');
  // Ending early with one set done has to be confirmed, and still counts the workout as done.
  await tap(page, 'wt-finish-early-btn');
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByTestId('coach-workout-result').waitFor();
  await app.screenshot(page, 'own-result');
  // Read once and not polled: the row has to be stored by the time the result is on the screen.
  expect(await workouts()).toEqual(['09:00 done 1']);

  await button(page, 'Повторить тренировку').click();
  await page.getByTestId('session-time-hour').selectOption('18');
  await button(page, 'Создать тренировку').click();
  // The exercise card is there without anything being picked, so the repeated workout has brought
  // its exercise along.
  await page.getByTestId('wt-create').getByTestId('wt-exercise-card').waitFor();
  // Repeating adds a planned workout and leaves the finished one as it was.
  expect(await workouts()).toEqual(['09:00 done 1', '18:00 planned 1']);

  // After a reload the list can only show what was saved.
  await page.reload();
  await openProfile(page, 'profile-own-workouts-row');
  await page.getByTestId('coach-workout-row').getByText('29 марта · 18:00').waitFor();
  await app.screenshot(page, 'own-page');
  await expectAccessible(page);

  await tap(page, 'coach-workout-row');
  await button(page, 'Изменить время и план').click();
  await page.getByTestId('session-status').selectOption('cancelled');
  await button(page, 'Сохранить').click();
  await page.getByText('Время доступно для записи клиентов.').waitFor();
  // Saving changed details must not lead on to the screen where a new workout is put together.
  expect(await page.getByTestId('wt-create').count()).toBe(0);
  await page.keyboard.press('Escape');
  await noDialog(page);
  await tap(page, 'add-coach-workout');
  // The cancelled workout was at this same hour. That a new one can be created shows that the hour
  // has been freed.
  await page.getByTestId('session-time-hour').selectOption('18');
  await button(page, 'Создать тренировку').click();
  await page.getByTestId('wt-create').waitFor();
});

test('an own workout that is repeated with another day gets its exercises, and one that is planned keeps them', async () => {
  const day = (name: string, exerciseId: string) => ({
    id: createId('d'),
    name,
    exercises: [anEntry({ id: createId('pe'), exerciseId })],
  });
  // Each day has one exercise, and a different one, so the card on the screen tells which day the
  // exercises came from.
  const days = [day('Верх тела', 'bi-bench-press'), day('Низ тела', 'bi-leg-press')] as const;
  const program = aProgram({ id: createId('p'), days });
  const id = createId('cw');
  // Done with the exercise of the first day. Repeating it with the second day must not carry that
  // exercise over.
  const own = aCoachWorkout({
    id,
    date: TODAY,
    status: 'done',
    programId: program.id,
    dayId: days[0].id,
    executions: [anExecution({ id: createId('ee'), sessionId: id, exerciseId: 'bi-bench-press' })],
    sets: [aSet({ id: createId('ws'), sessionId: id, exerciseId: 'bi-bench-press' })],
  });
  const coach = await coachWith(app, { programs: [program], coachWorkouts: [own] });
  const page = await openCalendar(app, coach);
  const hint = page.getByTestId('session-keeps-exercises');

  await block(page, 'Моя тренировка, 07:00').click();
  await button(page, 'Повторить тренировку').click();
  await page.getByTestId('session-time-hour').selectOption('10');
  await page.getByTestId('program-day-select').selectOption('Низ тела');
  // No hint here, because a repeated workout is new and takes the exercises of the day that is
  // chosen.
  expect(await hint.count()).toBe(0);
  await button(page, 'Создать тренировку').click();
  const exercises = page.getByTestId('wt-create').getByTestId('wt-exercise-card');
  await exercises.getByText('Жим ногами').waitFor();
  // One card means that the leg press has replaced the bench press and was not added to it.
  expect(await exercises.count()).toBe(1);

  await page.reload();
  await goTo(page, 'Календарь');
  await block(page, 'Моя тренировка, 10:00').click();
  await button(page, 'Изменить время и план').click();
  // This workout is already planned, so choosing another day leaves its exercises alone, and the
  // hint has to say so.
  await page.getByTestId('program-day-select').selectOption('Верх тела');
  await hint.waitFor();
  await hint.scrollIntoViewIfNeeded();
  await app.screenshot(page, 'own-keeps-exercises');
  // Back on the day that the workout already has, nothing differs any more and the hint goes away.
  await page.getByTestId('program-day-select').selectOption('Низ тела');
  await hint.waitFor({ state: 'detached' });
});

test('an own workout that the server did not take is taken back', async () => {
  app.expectErrors(/ERR_FAILED/);
  const coach = await coachWith(app, {
    coachWorkouts: [aCoachWorkout({ id: createId('cw'), date: TODAY, time: '10:00' })],
  });
  const page = await openCalendar(app, coach);
  // The first save has to be over before the requests are cut, or the workout might never reach
  // the server in the first place.
  await firstSave(page);
  // Cuts both ways by which a change of the workout could be sent, and leaves all other requests
  // alone.
  await page.route(/coach_workouts|update_rows/, (route) => route.abort());

  await carry(page, 'Моя тренировка', 3);
  // Three hours down from 10:00. The form opens with the new hour, but nothing has been stored
  // yet.
  expect(await page.getByTestId('session-time-hour').inputValue()).toBe('13');
  await button(page, 'Сохранить').click();
  const status = page.getByTestId('coach-workout-form-save');
  await status.getByText('Не удалось сохранить личную тренировку.').waitFor();
  await app.screenshot(page, 'own-failed');
  await button(status, 'Отмена').click();

  // The block is found at 10:00 again, so cancelling after the failure has undone the move on the
  // screen.
  await block(page, 'Моя тренировка, 10:00').click();
  await app.screenshot(page, 'own-details');
  await button(page, 'Удалить тренировку').click();
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByText('Не удалось сохранить изменение.').waitFor();
  // The dialog stays open after the failure, so once requests pass again the same button can be
  // pressed a second time.
  await page.unrouteAll();
  await tap(page, 'confirm-modal-confirm-btn');
  await noDialog(page);
  // The table itself is read, since a closed dialog alone would not prove that the row is gone.
  expect(await stored(app, coach, 'coach_workouts', 'time')()).toEqual([]);
});

test("the coach reads the report of a client's own workout, and corrects it", async () => {
  const { anna, base } = people();
  const row = {
    id: createId('cwe'),
    exerciseId: 'bi-squat',
    name: 'Приседания',
    sets: [{ reps: 10, weight: 40, done: true }],
  };
  // A workout that was opened but not carried out: its one set is not done, and below it gets no
  // time of completion.
  const onlyOpened = { ...row, id: createId('cwe'), sets: [{ reps: 10, done: false }] };
  // From 05:00 to 05:45, which the report has to show as 45 minutes.
  const times = { startedAt: `${TODAY}T05:00:00Z`, completedAt: `${TODAY}T05:45:00Z` };
  const coach = await coachWith(app, base, [
    { id: createId('cw'), clientId: anna.id, date: TODAY, exercises: [row], ...times },
    {
      id: createId('cw'),
      clientId: anna.id,
      date: '2026-03-28',
      exercises: [onlyOpened],
      startedAt: '2026-03-28T05:00:00Z',
    },
  ]);
  const page = await openCalendar(app, coach);

  await button(page, 'Вс 29, сегодня, самостоятельная тренировка').waitFor();
  await app.screenshot(page, 'calendar-client-own');
  await expectAccessible(page);
  await tap(page, 'cal2-own-workout');
  await page.getByTestId('client-own-workout-time').getByText('45 мин').waitFor();
  await tap(page, 'client-own-report-edit');
  // A locator is looked up again at each use, so the second click takes the first exercise that
  // can be chosen at that moment, which need not be the same one.
  const firstOffered = page.locator('[data-testid^="picker-item-bi-"]:enabled').first();
  const editor = page.getByTestId('coach-own-editor');
  await editor.getByRole('button', { name: /Добавить подход/ }).click();
  await tap(editor, 'wt-exercise-menu');
  await tap(page, 'own-editor-replace-exercise');
  await firstOffered.click();
  await tap(page, 'confirm-modal-confirm-btn');
  await tap(editor, 'own-editor-add-exercise');
  await firstOffered.click();
  await app.screenshot(page, 'client-own-editor');
  await expectAccessible(page);
  // Leaving with unsaved changes asks first. Choosing to stay must keep the edits, which are saved
  // right after.
  await page.keyboard.press('Escape');
  await button(page, 'Остаться').click();
  await tap(editor, 'own-editor-save');

  await page.getByText('сделано подходов: 5 из 5').waitFor();
  // The squat was replaced, so its name must no longer stand in the report.
  expect(await page.getByTestId('client-own-workout-view').getByText('Приседания', { exact: true }).count()).toBe(0);
  await app.screenshot(page, 'client-own-report');
  // The card in the calendar has to follow the correction as well, not only the open report.
  await page.getByTestId('cal2-own-workout').getByText('Подходов 5 из 5').waitFor();
  await page.getByTestId('cal2-own-workout').getByText('Завершена').waitFor();

  await page.keyboard.press('Escape');
  await noDialog(page);
  // The day before has the workout that was only opened: its set counts as 0 of 1, and it must not
  // be called finished.
  await button(page, 'Сб 28, самостоятельная тренировка').click();
  await page.getByTestId('cal2-own-workout').getByText('Подходов 0 из 1').waitFor();
  expect(await page.getByText('Завершена').count()).toBe(0);
});
