/*
 * Follows a client through today's workout on her own phone, from ticking off the plan to
 * rebuilding it and writing to her coach about it. Each test chooses her rights through the
 * switches given to `clientInGym`, opens her phone and, where two people work at once, the coach's
 * as well. Changes appear on screen before the server has answered, so the tests hold, refuse or
 * lose the answers and compare the screen with the stored rows. A route must stand before the tap
 * whose write it is to catch, and must be lifted or released before the next step that counts on
 * the server.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { toDbId } from '@/core/ids/dbIds';
import { add, read } from '../../backend/tests/support/steps';
import { confirm } from '../money/books';
import { drag, pointOf } from '../support/finger';
import { button, expectAccessible, tap } from '../support/screen';
import {
  card,
  expectText,
  expectTiles,
  finishEarly,
  LUNGE,
  openWorkout,
  PRESS,
  panelOf,
  pickExercise,
  SQUAT,
} from '../workouts/gym';
import { refreshUntil } from './clientAtHome';
import { chooseInMenu, failWrites, holdWrites, setUpClientInGym } from './clientInGym';

const PLANK = 'Планка';

const { app, clientInGym } = setUpClientInGym();

/**
 * Takes the headings in page order, joined with " | ", so the comparison checks the order of the
 * exercises as well as their presence.
 */
const expectCards = (page: Page) => expectText(page.getByTestId('wt-exercise-card').getByRole('heading'));

test("she and her coach mark one workout on two phones, each sees the other's sets, and he finishes it for both", async () => {
  // This switch lets her change and delete sets, but not add sets or exercises, so neither of
  // those buttons may appear below. The total of 5 is three sets of squats and two of leg presses.
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditSets: true });
  const phone = await openPhone();
  await tap(phone, 'client-next-session');
  await expectText(phone.getByTestId('client-coach-conduct-sub')).toBe('Сегодня, 11:00 · подходов 0 из 5');
  expect(await phone.getByTestId(/^(wt-add-set|client-coach-conduct-add)$/).count()).toBe(0);
  await expectAccessible(phone);
  // The plan says 10 repetitions at 60 kg; one tap makes it 11, which is what gets stored.
  await tap(phone, 'wt-panel-reps-plus');
  await tap(phone, 'wt-set-done');
  await expect.poll(storedSets).toEqual(['bi-squat 60 × 11']);

  const coachPhone = await open();
  await openWorkout(coachPhone, today);
  await panelOf(coachPhone, SQUAT).waitFor();
  await card(coachPhone, SQUAT).getByText('клиент').waitFor();
  await tap(phone, 'wt-panel-reps-plus');
  // The coach marks the second set while she is still adjusting it. Her panel must move on to set
  // 3 instead of offering a set that is already done.
  await tap(coachPhone, 'wt-set-done');
  await card(phone, SQUAT).getByText('тренер').waitFor();
  await expectText(phone.getByTestId('wt-panel-sub')).toBe('Подход 3 из 3');
  expect(await phone.getByTestId('wt-panel-reps').inputValue()).toBe('11');
  await app.screenshot(phone, 'client-conduct');

  await tap(phone, 'wt-set-done');
  await panelOf(coachPhone, PRESS).waitFor();
  // Deleting the third squat set reopens that exercise, so the coach's panel has to come back from
  // the leg press. Two sets stay stored, and the final total counts just those.
  await card(phone, SQUAT).getByTestId('wt-tile').last().click();
  await tap(phone, 'wt-panel-delete');
  await confirm(phone);
  await panelOf(coachPhone, SQUAT).waitFor();
  expect(await storedSets()).toHaveLength(2);
  await expectCards(phone).toBe(`${SQUAT} | ${PRESS}`);

  await finishEarly(coachPhone);
  await refreshUntil(phone.getByTestId('client-fact'));
  await expectText(phone.getByTestId('client-fact-total')).toBe('Подходов выполнено: 2');
});

test('a mark that fails is taken back and says so; without switches she ticks off the plan as it is', async () => {
  app.expectErrors(/status of (503|403)/);
  const { openPhone, storedSets, onServer } = await clientInGym();
  const page = await openPhone();
  await tap(page, 'client-next-session');
  const first = page.getByTestId('client-set-toggle').first();
  await expectText(page.getByTestId('client-plan-weight-note')).toContain('с последней тренировки');
  await expectAccessible(page);

  for (const [status, words] of [
    [503, 'проверьте связь'],
    [403, 'нет доступа'],
  ] as const) {
    // The refusal is lifted at the end of each turn. Otherwise it would still be in force for the
    // marks that follow the loop.
    const mend = await failWrites(page.context(), 'workout_sets', status);
    await first.click();
    await expectText(page.getByTestId('client-plan-error')).toContain(words);
    expect(await first.getAttribute('data-state')).toBe('none');
    await mend();
  }
  await app.screenshot(page, 'client-plan-failed');

  // Now the mark arrives, and only its answer is lost. Who then presses again, as she is told, must not take it off;
  // a set of another exercise is no answer to that message.
  await page.route(/v1\/workout_sets/, async (route) => {
    if (route.request().method() !== 'POST') return route.fallback();
    // `fetch` really delivers the write, and the page is then told that it failed. Requests other
    // than POST pass untouched.
    await route.fetch();
    await route.fulfill({ status: 503 });
  });
  // Not awaited here: the watcher has to be in place before the first click, since it waits for
  // the tile to change.
  const pressedAgain = first.evaluate(clickOnceDone);
  await first.click();
  await pressedAgain;
  await page.getByTestId('client-set-toggle').last().click();
  // Two rows are the first mark, which survived the second press, and the last tile. Had the
  // second press counted as taking the mark off, only one would remain.
  await expect.poll(storedSets).toHaveLength(2);
  await expectText(page.getByTestId('client-plan-progress')).toContain('Отмечено 2 из 5.');
  // Once three seconds have passed on the page's clock, a press on the same tile is an ordinary
  // one again and takes the mark off, leaving one row.
  await page.clock.runFor(3000);
  await first.click();
  await expect.poll(storedSets).toHaveLength(1);

  await page.getByTestId('wt-setup-line').last().click();
  await page.getByTestId('wt-setup-input').fill('спинка 3');
  await tap(page, 'wt-setup-save');
  await expectText(page.getByTestId('wt-setup-value')).toBe('спинка 3');
  expect((await onServer()).exerciseSetups).toMatchObject([{ exerciseId: 'bi-leg-press', setup: 'спинка 3' }]);
});

test('on a slow line she ticks on, also after she has left the screen, and the first failure takes back all that waits', async () => {
  app.expectErrors(/status of 503/);
  const { openPhone, storedSets } = await clientInGym();
  const page = await openPhone();
  await tap(page, 'client-next-session');
  const tiles = page.getByTestId('client-set-toggle');
  const answer = await holdWrites(page);
  // None of these writes has been answered yet, so the tiles must accept new ticks while earlier
  // ones wait. Only a tile whose own write is under way is disabled.
  for (const place of [0, 1, 2]) await tiles.nth(place).click();
  expect(await tiles.first().isDisabled()).toBe(true);
  await tap(page, 'client-plan-back');
  await tap(page, 'client-next-session');
  // The fourth tick joins three that were made before the screen was left. All four are stored
  // after the release, so leaving the screen drops none of them.
  await tiles.nth(3).click();
  answer();
  await expect.poll(storedSets).toHaveLength(4);
  await expectText(page.getByTestId('client-plan-progress')).toContain('Отмечено 4 из 5.');

  await tiles.first().click();
  await expect.poll(storedSets).toHaveLength(3);
  // This route lies over the earlier one, which is already released and lets through whatever
  // falls back to it.
  const fail = await holdWrites(page, 503);
  await tiles.first().click();
  await tiles.last().click();
  await tap(page, 'client-plan-back');
  // The failure arrives while the plan is closed, and its message must still be there when she
  // opens it again.
  fail();
  await tap(page, 'client-next-session');
  await expectText(page.getByTestId('client-plan-error')).toContain('проверьте связь');
  // Only the first write is refused, yet the last tile loses its mark too: from 3 stored sets she
  // went to 5 on screen and is back at 3.
  await expectText(page.getByTestId('client-plan-progress')).toContain('Отмечено 3 из 5.');
  expect(await storedSets()).toHaveLength(3);
});

test('when a line breaks, the plan is as it was before her first unsaved change, and each panel has her numbers', async () => {
  app.expectErrors(/status of 503/);
  const { openPhone, storedSets } = await clientInGym({ clientEditSets: true, clientEditExercises: true });
  const page = await openPhone();
  await tap(page, 'client-next-session');
  // Everything up to `fail()` happens without a single answer: three marked sets, an added set and
  // a replaced exercise, each built on the one before.
  const fail = await holdWrites(page, 503);
  await tap(page, 'wt-panel-weight-plus');
  await tap(page, 'wt-set-done');
  await tap(page, 'wt-panel-reps-plus');
  await tap(page, 'wt-set-done');
  await tap(card(page, SQUAT), 'wt-add-set');
  await expectTiles(page, SQUAT).toHaveLength(4);
  await chooseInMenu(page, PRESS, 'client-coach-conduct-replace');
  await pickExercise(page, 'bi-lunge', LUNGE);
  await card(page, LUNGE).getByTestId('wt-tile').first().click();
  await tap(page, 'wt-set-done');
  await expectText(page.getByTestId('client-coach-conduct-sub')).toContain('подходов 3 из');

  fail();
  await expectText(page.getByTestId('client-plan-error')).toContain('проверьте связь');
  await expectCards(page).toBe(`${SQUAT} | ${PRESS}`);
  await expectTiles(page, SQUAT).toHaveLength(3);
  // The marks are gone but her numbers are not. She touches neither weight nor repetitions here,
  // and still 61 × 10 and 61 × 11 are stored, each with its own set.
  for (const set of [1, 2]) {
    await expectText(panelOf(page, SQUAT).getByTestId('wt-panel-sub')).toBe(`Подход ${set} из 3`);
    await tap(page, 'wt-set-done');
  }
  await expect.poll(storedSets).toEqual(['bi-squat 61 × 10', 'bi-squat 61 × 11']);

  const answer = await holdWrites(page);
  // The third squat set and both leg presses complete the plan. While they are held the closing
  // words say that they are being sent, and only after the release that the coach sees them.
  for (const _ of [1, 2, 3]) await tap(page, 'wt-set-done');
  await expectText(page.getByTestId('client-coach-conduct-finish')).toContain('отправляем тренеру…');
  await app.screenshot(page, 'client-conduct-sending');
  answer();
  await expectText(page.getByTestId('client-coach-conduct-finish')).toContain('тренер их видит.');
});

test('she rebuilds the plan, and finds it so after a reload', async () => {
  app.expectErrors(/status of 503/);
  const { open, openPhone, coach, today } = await clientInGym({ clientEditExercises: true });
  // A function, because each expectation needs a poll of its own. It counts the exercise rows that
  // the client herself has recorded.
  const expectEdits = () => expect.poll(() => read(coach, 'exercise_executions?recorded_by=eq.client'));
  const page = await openPhone();
  await tap(page, 'client-next-session');

  await chooseInMenu(page, PRESS, 'client-coach-conduct-replace');
  await page.getByTestId('picker-search').fill(LUNGE);
  // The pattern is tied to the end of the label, so it finds the button that names this exercise
  // after a colon, not the item that chooses it.
  await page.getByRole('button', { name: new RegExp(`: ${LUNGE}$`) }).click();
  await page.getByTestId('client-plan-technique').waitFor();
  await app.screenshot(page, 'client-picker-technique');
  // Escape may close only the technique: the picker beneath it has to stay open for the tap on the
  // item.
  await page.keyboard.press('Escape');
  await expectAccessible(page);
  await tap(page, 'picker-item-bi-lunge');
  await expectText(page.getByTestId('client-coach-conduct-replaced')).toBe(`вместо «${PRESS}»`);
  await expectEdits().toHaveLength(1);

  const mend = await failWrites(page.context(), 'exercise_executions');
  await tap(card(page, LUNGE), 'wt-add-set');
  await page.getByTestId('client-plan-error').waitFor();
  // The added set is taken back after the refusal, from 3 tiles to 2. The same tap after `mend`
  // then succeeds.
  await expectTiles(page, LUNGE).toHaveLength(2);
  await mend();
  await tap(card(page, LUNGE), 'wt-add-set');
  await expectTiles(page, LUNGE).toHaveLength(3);

  await chooseInMenu(page, SQUAT, 'client-coach-conduct-remove');
  await confirm(page);
  await expectCards(page).toBe(LUNGE);
  // Two rows are the replacement and the removal. The extra set brought no row of its own.
  await expectEdits().toHaveLength(2);
  await app.screenshot(page, 'client-conduct-edited');
  await tap(page, 'client-coach-conduct-add');
  await page.getByTestId('picker-search').fill(PRESS);
  // The leg press has given way to the lunge, but still belongs to this workout, so it cannot be
  // added a second time.
  expect(await page.getByTestId('picker-item-bi-leg-press').isDisabled()).toBe(true);
  await pickExercise(page, 'bi-plank', PLANK);
  await page.getByTestId('client-coach-conduct-added').waitFor();
  await expectEdits().toHaveLength(3);

  const ordered = page.waitForResponse(/set_my_client_exercise_order/);
  const from = await pointOf(card(page, LUNGE).getByRole('heading'));
  await drag(page, from, { x: from.x, y: from.y + 200 }, () => page.locator('.wt-row--dragging').waitFor());
  // The order has to be accepted before the reload, which could otherwise cut the request short.
  expect((await ordered).ok()).toBe(true);

  await page.reload();
  await tap(page, 'client-next-session');
  await expectCards(page).toBe(`${PLANK} | ${LUNGE}`);
  await expectTiles(page, LUNGE).toHaveLength(3);

  const coachPhone = await open();
  await openWorkout(coachPhone, today);
  await tap(coachPhone, 'psb-start-btn');
  // For the coach the removed exercise does not vanish; its card stays and says that the client
  // took it out.
  await expectText(card(coachPhone, SQUAT).getByTestId('wt-set-count')).toBe('убрал клиент');

  await tap(page, 'client-coach-conduct-restore');
  await card(page, SQUAT).waitFor();
  await card(page, PLANK).getByTestId('wt-tile').first().click();
  await tap(page, 'wt-measure-time');
  await tap(page, 'wt-set-done');
  // Switching the plank to time gives each set 30 seconds, and the three tiles show a set that is
  // done, the current one and one still to come.
  await expectTiles(page, PLANK).toEqual(['30 с, сделан', '30 с, сейчас', '30 с, дальше']);
});

test('she asks about an exercise, keeps her words through a failure and a refresh, and reads the answer', async () => {
  app.expectErrors(/status of 503/);
  const { openPhone, coach, own, today } = await clientInGym();
  const page = await openPhone();
  await tap(page, 'client-next-session');
  await button(page, `Техника: ${SQUAT}`).click();
  await expectText(page.getByTestId('client-plan-technique')).toContain('3 × 10 · 60 кг');
  await tap(page, 'client-plan-technique-ask');
  await page.getByTestId('wc-composer-input').fill('Можно полегче?');

  const mend = await failWrites(page.context(), 'workout_messages');
  await tap(page, 'wc-composer-send');
  await page.getByTestId('wc-composer-error').waitFor();
  // Lifted before she leaves the chat, so that her later attempt can succeed. The unsent words
  // must outlast both the way out and the refresh that brings in the coach's message.
  await mend();
  await tap(page, 'client-chat-back');
  await tap(page, 'client-plan-chat-open');
  const byCoach = { ...own, session_id: toDbId(today.id), author: 'coach', kind: 'text' };
  const answer = (body: string, time: string) =>
    add(coach, 'workout_messages', { ...byCoach, body, created_at: `2026-03-05T${time}:00+03:00` });
  await answer('Доброе утро!', '10:54');
  await refreshUntil(page.getByTestId('wc-feed').getByText('Доброе утро!'));
  expect(await page.getByTestId('wc-composer-input').inputValue()).toBe('Можно полегче?');
  await tap(page, 'wc-composer-send');
  // The exercise she asked about stays attached to the draft. It goes out with a snapshot holding
  // its name and the 60 kg of that moment.
  await expectText(page.getByTestId('wc-quote')).toContain(SQUAT);
  expect(await read(coach, 'workout_messages?author=eq.client')).toMatchObject([
    { body: 'Можно полегче?', exercise_snapshot: { name: SQUAT, weight: 60 } },
  ]);
  await expectAccessible(page);
  await app.screenshot(page, 'client-chat');

  await tap(page, 'client-chat-back');
  await tap(page, 'client-plan-back');
  await answer('Да, возьми 55', '10:59');
  await refreshUntil(page.getByText('Да, возьми 55'));
  await tap(page, 'client-chat-replies-open');
  await page.getByTestId('wc-unread').waitFor();
  // Opening the chat from home marks the coach's messages as read on the server too, so no row
  // without `read_at` may remain.
  await expect.poll(() => read(coach, 'workout_messages?author=eq.coach&read_at=is.null')).toEqual([]);

  // Now the message arrives, and only the answers are lost.
  await page.route(/v1\/workout_messages/, async (route) => {
    // Reads are answered with 503 as well, so the page cannot learn that its message arrived until
    // the routes are removed. The next refresh then finds it in the feed, and the error has to go
    // without a second sending.
    await route.fetch();
    await route.fulfill({ status: 503 });
  });
  await page.getByTestId('wc-composer-input').fill('Хорошо');
  await tap(page, 'wc-composer-send');
  await page.getByTestId('wc-composer-error').waitFor();
  await page.unrouteAll();
  await refreshUntil(page.getByTestId('wc-message').getByText('Хорошо'));
  await page.getByTestId('wc-composer-error').waitFor({ state: 'detached' });
  await tap(page, 'client-chat-back');
  await page.getByTestId('client-plan-chat-unread').waitFor({ state: 'detached' });
});

/** In the page itself: from outside, the click would come too late on a busy machine. */
function clickOnceDone(tile: HTMLElement | SVGElement): Promise<void> {
  // Playwright sends the source of this function into the page, so it may use only its argument
  // and what the browser provides.
  return new Promise((resolve) => {
    const watcher = new MutationObserver(() => {
      // Both conditions count: the tile must show her mark and be enabled again.
      if (!tile.matches('[data-state="client"]:enabled')) return;
      // Stops watching before the click, because the click changes the tile's attributes too and
      // would set off another one.
      watcher.disconnect();
      tile.dispatchEvent(new MouseEvent('click', { bubbles: true }));
      resolve();
    });
    watcher.observe(tile, { attributes: true });
  });
}
