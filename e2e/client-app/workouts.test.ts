/*
 * Browser journeys through the client's workouts: training from a program or a workout of her own,
 * looking back at held sessions, and a payer's view of his ward. Most tests take a ready coach,
 * program and history from clientInGym and open phones on it; the newcomer's test builds its data
 * from an empty account. The central concern is that marked sets survive a lost connection, a
 * closed page or a second phone, so the tests compare the tiles on the screen with the marks
 * stored in client_workouts.
 */
import { expect, test } from 'vitest';
import { toDbId } from '@/core/ids/dbIds';
import { coachWithClient, newSession, takeCard } from '../../backend/tests/support/people';
import { day, must, patch, read } from '../../backend/tests/support/steps';
import { confirm } from '../money/books';
import { button, expectAccessible, goBack, tap } from '../support/screen';
import { card, expectText, expectTiles, LUNGE, PRESS, panelOf, pickExercise, SQUAT } from '../workouts/gym';
import { openAsClient, refreshUntil } from './clientAtHome';
import { chooseInMenu, failWrites, setUpClientInGym } from './clientInGym';

const { app, clientInGym } = setUpClientInGym();

test('her own workout loses nothing when the connection is cut and the page is closed in the middle', async () => {
  app.expectErrors(/ERR_INTERNET_DISCONNECTED|Failed to fetch/);
  const { openPhone, coach } = await clientInGym({ selfWorkouts: true });
  const first = await openPhone();
  // The context is kept because it outlives the page: its local storage holds the unsent marks
  // that the next page has to find.
  const device = first.context();
  await tap(first, 'client-tab-workouts');
  await tap(first, 'client-program-card-start');
  // The five sets are three of the squat and two of the press, a split on which the later counts
  // rest.
  await expectText(first.getByTestId('own-conduct-sub')).toBe('5 марта · подходов 0 из 5');
  await expectText(first.getByTestId('own-conduct-note')).toBe('Спина прямая');
  await expectAccessible(first);
  await tap(first, 'wt-set-done');
  const stored = async () => (await read(coach, 'client_workouts'))[0];
  // Counts the done marks in the whole stored row, wherever they are nested. With no mark the
  // match is null and the result undefined, not 0.
  const doneOnServer = async () => JSON.stringify(await stored()).match(/"done":true/g)?.length;
  await expect.poll(doneOnServer).toBe(1);

  await device.setOffline(true);
  // Offline she does two more sets: the second with 11 repetitions, the third with 10 and effort
  // 3. The tiles after the restart show that each change stayed with its own set.
  await tap(first, 'wt-panel-reps-plus');
  await tap(first, 'wt-set-done');
  await tap(first, 'wt-effort-3');
  await tap(first, 'wt-set-done');
  await panelOf(first, PRESS).waitFor();
  await expectText(first.getByTestId('own-conduct-error')).toContain('Отметки ещё не дошли до тренера');
  await app.screenshot(first, 'client-own-offline');
  await button(first, 'Закрыть').click();
  // Closing with unsent marks asks first. She declines, and then the page is shut without any
  // further question.
  await tap(first, 'confirm-modal-cancel-btn');
  await first.close();

  await device.setOffline(false);
  const page = await device.newPage();
  await page.goto('/');
  // The new page greets her with an achievement, which has to be dismissed before the tabs can be
  // used.
  await tap(page, 'achievement-new-ok');
  await tap(page, 'client-tab-workouts');
  await tap(page, 'client-own-workout-row');
  await expectText(page.getByTestId('own-conduct-error')).toContain('Восстановлены отметки');
  await expectTiles(page, SQUAT).toEqual([
    'без веса, 10 повторов, сделан',
    'без веса, 11 повторов, сделан',
    'без веса, 10 повторов, сделан, на пределе',
  ]);
  // The restored marks are on the device only. The server still has the one set from before the
  // cut, and the other two go out when she presses the retry button.
  expect(await doneOnServer()).toBe(1);
  await button(page, 'Повторить').click();
  await expect.poll(doneOnServer).toBe(3);

  // Removing the press takes its two sets out of the plan, 5 − 2 = 3, so the workout ends complete
  // with 3 of 3.
  await chooseInMenu(page, PRESS, 'own-conduct-remove');
  await confirm(page);
  await tap(page, 'own-conduct-done');
  await expectText(page.getByTestId('own-conduct-records')).toContain('Сохранено · 3 из 3 подходов.');
  await expectAccessible(page);
  await app.screenshot(page, 'client-own-finished');
  await tap(page, 'own-conduct-records-done');
  expect(await stored()).toMatchObject({ completed_at: expect.any(String) });
  // Once the workout is finished, no draft may remain on the device.
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('workout-draft')))).toEqual(
    [],
  );
  await expectText(page.getByTestId('client-program-card-day')).toBe('День 2 из 2 · Выпады');
  await tap(page.getByTestId('client-workouts-past'), 'client-own-workout-row');
  await expectText(page.getByTestId('client-own-workout-view')).toContain('По программе «Сила · Ноги»');
});

test('she begins with the exercise that is free, goes on with it, and finishes early with the sets that she did', async () => {
  const { openPhone, coach } = await clientInGym({ selfWorkouts: true });
  const page = await openPhone();
  await tap(page, 'client-tab-workouts');
  await tap(page, 'client-program-card-start');
  await panelOf(page, SQUAT).waitFor();
  // Finishing early is offered only after at least one set has been done.
  expect(await page.getByTestId('own-conduct-finish-early').count()).toBe(0);
  await card(page, PRESS).getByTestId('wt-tile').first().click();
  await tap(page, 'wt-set-done');
  // The panel goes on to the second set of the press and does not jump back to the squat, which
  // comes first in the plan.
  await expectText(panelOf(page, PRESS).getByTestId('wt-panel-sub')).toBe('Подход 2 из 2');
  await tap(page, 'own-conduct-finish-early');
  // One of five sets is done, so four remain.
  await page.getByText('По плану осталось 4 подхода.').waitFor();
  await confirm(page);
  await expectText(page.getByTestId('own-conduct-records')).toContain('Сохранено · 1 из 5 подходов.');
  expect(await read(coach, 'client_workouts')).toMatchObject([{ completed_at: expect.any(String) }]);
});

test('two phones of hers train one workout, and every set stands once', async () => {
  app.expectErrors(/ERR_INTERNET_DISCONNECTED|Failed to fetch/);
  const { openPhone, coach } = await clientInGym({ selfWorkouts: true });
  const first = await openPhone();
  await tap(first, 'client-tab-workouts');
  await tap(first, 'client-program-card-start');
  await panelOf(first, SQUAT).waitFor();
  const second = await openPhone();
  await tap(second, 'client-tab-workouts');
  // The second phone finds the workout already begun and continues it; a second one must not be
  // created.
  await expectText(second.getByTestId('client-program-card-start')).toBe('Продолжить');
  await tap(second, 'client-program-card-start');
  await panelOf(second, SQUAT).waitFor();

  // Going offline applies to a whole browser context, so the test relies on each phone having its
  // own.
  await second.context().setOffline(true);
  await tap(first, 'wt-panel-reps-plus');
  await tap(first, 'wt-set-done');
  await chooseInMenu(first, PRESS, 'own-conduct-remove');
  await confirm(first);
  await second.context().setOffline(false);
  await tap(second, 'wt-panel-reps-minus');
  await tap(second, 'wt-set-done');

  // From the planned 10, one phone adds a repetition and the other takes one off. The 11 and the 9
  // must stand as two separate sets, neither overwriting the other.
  const sets = ['без веса, 11 повторов, сделан', 'без веса, 9 повторов, сделан', 'без веса, 10 повторов, сейчас'];
  for (const phone of [first, second]) {
    // Moves the page's clock on by five seconds and fires the timers due in that time, so that
    // each phone can catch up with the other.
    await phone.clock.runFor(5000);
    await expectTiles(phone, SQUAT).toEqual(sets);
    expect(await card(phone, PRESS).count()).toBe(0);
  }

  await tap(first, 'own-conduct-add-exercise');
  await pickExercise(first, 'bi-lunge', LUNGE);
  // This only opens the question on the second phone. The first phone then does a set of the same
  // exercise, and the question is confirmed after the mark has arrived, so the removal must come
  // to nothing.
  await chooseInMenu(second, LUNGE, 'own-conduct-remove');
  await card(first, LUNGE).getByTestId('wt-tile').first().click();
  await tap(first, 'wt-set-done');
  await expectTiles(second, LUNGE).toContainEqual(expect.stringContaining('сделан'));
  await confirm(second);
  await second.getByRole('dialog', { name: 'Убрать упражнение?' }).waitFor({ state: 'detached' });
  expect(await card(second, LUNGE).count()).toBe(1);
  // Two sets of the squat and one of the lunge.
  expect(JSON.stringify(await read(coach, 'client_workouts')).match(/"done":true/g)).toHaveLength(3);
});

test('a newcomer finds an empty tab, then composes a workout of his own once his coach allows it', async () => {
  app.expectErrors(/status of (403|503)/);
  const [coach, client] = await coachWithClient(app.backend);
  const page = await openAsClient(app, client, 'workouts');
  await page.getByTestId('client-workouts-empty').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'client-workouts-empty');

  await newSession(coach, client.card, { date: day(2) });
  await must(patch(coach, 'clients', client.card.client_id, { self_workouts: true }));
  await refreshUntil(page.getByTestId('client-own-new'));
  await refreshUntil(page.getByTestId('client-workout-row'));
  await tap(page, 'client-workout-row');
  await page.getByTestId('client-plan-not-planned').waitFor();
  await app.screenshot(page, 'client-plan-none');
  await goBack(page);

  await tap(page, 'client-own-new');
  // The filter on the pressed state proves that today is chosen from the start. Pressing it again
  // changes nothing, so the editor may then be left without a question.
  await page.getByRole('button', { name: 'Сегодня', pressed: true }).click();
  await goBack(page);
  await tap(page, 'client-own-new');
  await tap(page, 'own-editor-add-exercise');
  await pickExercise(page, 'bi-lunge', LUNGE);
  // With an exercise added, both ways out must ask: the back step and another tab. Staying keeps
  // the exercise, which is saved afterwards.
  for (const leave of [() => goBack(page), () => tap(page, 'client-tab-today')]) {
    await leave();
    await page.getByRole('dialog', { name: 'Закрыть без сохранения?' }).waitFor();
    await button(page, 'Остаться').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  await tap(page, 'own-editor-save');
  await page.getByTestId('client-own-workout-row').waitFor();
  // Writes fail until mend is called. The failed start must leave her on the list, where the same
  // row can be tapped again.
  const mend = await failWrites(page.context(), 'client_workouts');
  await tap(page, 'client-own-workout-row');
  await page.getByText('Не удалось начать тренировку').waitFor();
  await mend();
  await tap(page, 'client-own-workout-row');
  await tap(page, 'own-conduct-add-exercise');
  await pickExercise(page, 'bi-squat', SQUAT);
  await chooseInMenu(page, SQUAT, 'own-conduct-order');
  await button(page, `Выше: ${SQUAT}`).click();
  await app.screenshot(page, 'client-own-order');
  await page.keyboard.press('Escape');
  // After the squat is moved above the lunge, it is the exercise whose panel opens.
  await panelOf(page, SQUAT).waitFor();
  await tap(page, 'own-conduct-edit');
  // Both locators must match the same element, so a card of the squat counts only if it lies
  // inside the editor.
  await card(page, SQUAT).and(page.locator('[data-testid="client-own-editor"] *')).waitFor();
  await goBack(page);

  await tap(page, 'client-own-workout-row');
  await panelOf(page, SQUAT).waitFor();
  // The permission is withdrawn while the workout is open; the next mark must bring up the reason.
  await must(patch(coach, 'clients', client.card.client_id, { self_workouts: false }));
  await tap(page, 'wt-set-done');
  await expectText(page.getByTestId('own-conduct-error')).toContain('Тренер закрыл составление тренировок');
});

test('she looks back at a held session and at her progress in an exercise, and reads her program', async () => {
  const page = await (await clientInGym()).openPhone();
  await tap(page, 'client-tab-workouts');
  await expectText(page.getByTestId('client-workouts-last')).toBe('Последняя тренировка — 3 дня назад.');
  await expectAccessible(page);
  await tap(page.getByTestId('client-workouts-past'), 'client-workout-row');
  await expectText(page.getByTestId('client-fact-total')).toBe('Подходов выполнено: 7');
  await expectAccessible(page);
  await page.getByTestId('client-fact-exercise-progress').first().click();
  await button(page, 'Назад: Тренировка').click();
  await tap(page, 'client-plan-chat-open');
  await page.getByTestId('client-chat-closed').waitFor();
  await goBack(page, 3);
  await tap(page, 'client-fact-back');

  // She may not train on her own here, so the same card offers viewing in place of starting.
  await expectText(page.getByTestId('client-program-card-start')).toBe('Смотреть');
  await tap(page, 'client-program-card-start');
  await page.getByTestId('client-program-view-only').waitFor();
  expect(await page.getByTestId('client-program-start').count()).toBe(0);
  await expectAccessible(page);
});

test('a payer follows his ward, and can change nothing', async () => {
  app.expectErrors(/status of 503/);
  // Makes the first client the ward of the second, who pays for her and may look in; the others
  // stay as they are.
  const { coach, maria, olegs } = await clientInGym({}, ({ clients }) => ({
    clients: clients.map((one, place) =>
      place === 0 ? { ...one, payerClientId: clients[1]?.id ?? '', guardianView: true } : one,
    ),
  }));
  const payer = await takeCard(app.backend, coach, { coach_id: coach.id, client_id: toDbId(olegs.clientId) });
  const page = await openAsClient(app, payer, 'profile');
  // Only the first load of the ward's sessions fails, so the retry button has something to mend
  // and then succeeds.
  await page.route(/list_ward_sessions/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  await page.getByTestId('client-wards').getByText(maria.name).click();
  await button(page.getByTestId('ward-failed'), 'Повторить').click();
  await expectText(page.getByTestId('ward-total-done')).toContain('1');
  await expectAccessible(page);

  // The session that nobody has held opens nothing.
  await tap(page, 'ward-workout-row-chevron');
  await expectText(page.getByTestId('client-fact-total')).toBe('Подходов выполнено: 7');
  // In her own view a held session leads on to progress in an exercise; the payer sees the same
  // total without such links.
  expect(await page.getByTestId(/^client-(plan-chat|fact-exercise-progress)$/).count()).toBe(0);
  await button(page, `Назад: ${maria.name}`).click();
  await tap(page, 'ward-progress');
  await page.getByTestId('client-progress').getByText(SQUAT).first().waitFor();
  await button(page, `Назад: ${maria.name}`).click();
  await tap(page, 'ward-back');
  await page.getByTestId('client-profile').waitFor();
});
