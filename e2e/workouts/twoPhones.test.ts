/*
 * Plays one workout from several browser pages at once: those from `open` are the coach's, those
 * from `openPhone` the client's. A test acts on one page and polls another, so what it asserts has
 * travelled between the devices, and `storedSets` shows in addition what was stored. A page names
 * only the other person's marks: the coach's own set reads `сделан` on his page and `сделан,
 * тренер` on hers. The waits between taps carry meaning, because they make sure that one device
 * knows of a change before the next step builds on it.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aSet } from '@/model/testing/samples';
import { toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { chooseInMenu, setUpClientInGym } from '../client-app/clientInGym';
import { confirm } from '../money/books';
import { block } from '../schedule/practice';
import { storeRows } from '../support/rows';
import { button, goTo, tap, watchForToast } from '../support/screen';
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
  speak,
} from './gym';

const { app, clientInGym } = setUpClientInGym();

/**
 * Builds the text that a tile is compared with, so `tile('60', 'сейчас')` gives `60 кг, 10
 * повторов, сейчас`. The weight is a string because the screen writes a decimal comma, as in
 * `12,5`. The ten repetitions are fixed, so a set with another count needs its own text.
 */
const tile = (weight: string, state: string) => `${weight} кг, 10 повторов, ${state}`;
/**
 * Here the weight is that of one dumbbell, not of the pair.
 */
const lunges = (weight: string, state: string) => `две гантели по ${tile(weight, state)}`;

it('a set that is deleted and done again stands in its old place on both phones, and one that both marked goes at once', async () => {
  const { open, openPhone, coach, client, today, storedSets } = await clientInGym({ clientEditSets: true });
  const page = await open();
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  for (let set = 1; set <= 3; set++) await tap(page, 'wt-set-done');
  // `nth` counts from zero, so this deletes the second set. It runs twice: first on a set that the
  // coach alone has marked, later on a place that holds a mark from each of them.
  const deleteSecond = async () => {
    await card(page, SQUAT).getByTestId('wt-tile').nth(1).click();
    await tap(page, 'wt-panel-delete');
    await confirm(page);
  };

  // Three marks finish the squats and fold their card, so it has to be expanded before
  // `deleteSecond` can reach a tile.
  await card(page, SQUAT).getByTestId('wt-exercise-expand').click();
  await deleteSecond();
  // Her phone is opened only after the deletion, so it has to build the gap from what is stored:
  // the middle set is current although the third is already done.
  const phone = await openPhone();
  await tap(phone, 'client-next-session');
  await expectTiles(phone, SQUAT).toEqual([
    tile('60', 'сделан, тренер'),
    tile('60', 'сейчас'),
    tile('60', 'сделан, тренер'),
  ]);
  // The set is done again with one kilogram more, 60 + 1 = 61. The odd weight shows that the new
  // set took the middle place and was not put at the end.
  await card(page, SQUAT).getByTestId('wt-tile').nth(1).click();
  await tap(page, 'wt-panel-weight-plus');
  await tap(page, 'wt-set-done');
  await expectTiles(phone, SQUAT).toEqual(['60', '61', '60'].map((weight) => tile(weight, 'сделан, тренер')));

  // She marks the same set before she sees his, and then another: that one shows when the first has arrived.
  const mark = (exerciseId: string, setIndex: number) => {
    // The row goes straight to storage and not through her screen, which already shows the coach's
    // set there. `setIndex` counts from zero, and the fresh id makes this a second row for a place
    // that is already taken, not an update of his.
    const set = aSet({
      id: createId('ws'),
      sessionId: today.id,
      exerciseId,
      setIndex,
      weight: 60,
      recordedBy: 'client',
    });
    return storeRows(client, 'workout_sets', [toWorkoutSetRow(set, coach.id)]);
  };
  await mark('bi-squat', 1);
  await mark('bi-leg-press', 0);
  // An exact match waits for the bare label and passes over longer texts that merely contain the
  // word.
  await page.getByText('клиент', { exact: true }).waitFor();
  // The second squat now has two rows, his with 61 and hers with 60, and one deletion has to take
  // both. If one were left, the tile would still read as done and three squat rows would remain.
  await deleteSecond();
  // The emptied place shows the planned 60 again, not the 61 that was lifted there.
  await expectTiles(page, SQUAT).toEqual([tile('60', 'сделан'), tile('60', 'дальше'), tile('60', 'сделан')]);
  // Sorted, because the test is about which rows remain and not about their order.
  await expect
    .poll(async () => (await storedSets()).sort())
    .toEqual(['bi-leg-press 60 × 10', 'bi-squat 60 × 10', 'bi-squat 60 × 10']);
  await panelOf(page, SQUAT).waitFor();
}, 120_000);

it('an open panel follows the plan on her phone and on his second one, but keeps what was typed, and goes on with a substitute', async () => {
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditSets: true });
  const [page, phone] = [await open(), await openPhone()];
  // Returns a polling assertion, so the caller has to await the matcher. The value is the text of
  // the input, hence `'59'` and not a number.
  const expectWeight = (device: Page) => expect.poll(() => device.getByTestId('wt-panel-weight').inputValue());
  // Lowers the plan without marking the set. The steps add up: two calls for the same set take it
  // from 60 to 59 and then to 58.
  const planOneKilogramLess = async (set: number) => {
    await card(page, SQUAT).getByTestId('wt-tile').nth(set).click();
    await tap(page, 'wt-panel-weight-minus');
    await tap(page, 'wt-panel-save-plan');
  };
  await tap(phone, 'client-next-session');
  // Her panel is put on another exercise than the one he is about to change, so that a jump to the
  // squats would be noticed.
  await card(phone, PRESS).getByTestId('wt-tile').nth(1).click();
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await planOneKilogramLess(0);
  // Waits until the new plan has reached her phone. Without this, the next check could pass simply
  // because nothing had arrived yet.
  await expectTiles(phone, SQUAT).toContainEqual(tile('59', 'дальше'));
  await expectText(panelOf(phone, PRESS).getByTestId('wt-panel-sub')).toBe('Подход 2 из 2');
  await card(phone, SQUAT).getByTestId('wt-tile').first().click();
  await expectWeight(phone).toBe('59');
  // Her panel is now open on this very set and has not been edited, so it has to go from 59 to 58
  // without a touch.
  await planOneKilogramLess(0);
  await expectWeight(phone).toBe('58');
  await tap(phone, 'wt-set-done');
  await expect.poll(storedSets).toEqual(['bi-squat 58 × 10']);

  const second = await open();
  await openWorkout(second, today);
  // The first set is done, so this page opens on the second, whose plan is still 60.
  await expectWeight(second).toBe('60');
  // From here her panel holds an entry of her own, 11 repetitions instead of 10. When the plan
  // falls to 59, the untouched panel on his second phone follows, while hers keeps 60 and stores
  // `60 × 11`.
  await tap(phone, 'wt-panel-reps-plus');
  await card(page, SQUAT).getByText('клиент').waitFor();
  await planOneKilogramLess(1);
  await expectWeight(second).toBe('59');
  // The tile follows the plan to 59 even while the open panel above it keeps 60: what was typed is
  // held in the panel alone.
  await expectTiles(phone, SQUAT).toEqual([tile('58', 'сделан'), tile('59', 'сейчас'), tile('60', 'дальше')]);
  await tap(phone, 'wt-set-done');
  await expect.poll(storedSets).toEqual(['bi-squat 58 × 10', 'bi-squat 60 × 11']);

  await card(phone, PRESS).getByTestId('wt-tile').first().click();
  await tap(phone, 'wt-set-done');
  // The replacement asks for confirmation because the exercise already has a recorded set. His
  // page must therefore know of her mark first, or the dialog that the next steps answer might not
  // come.
  await card(page, PRESS).getByText('клиент').waitFor();
  await tap(card(page, PRESS), 'wt-exercise-replace');
  await confirm(page);
  await pickExercise(page, 'bi-lunge', LUNGE);
  // She touches nothing here: the panel that stood on the replaced exercise has to move to its
  // substitute by itself.
  await panelOf(phone, LUNGE).waitFor();
}, 120_000);

it('the number that the coach writes, plans or says is the one that she is offered, whatever she has lifted before', async () => {
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditSets: true });
  const page = await open({ context: { permissions: ['microphone'] } });
  const phone = await openPhone();
  // The answer comes from the test, so whatever the microphone records, `speak` yields 70 kg for
  // 10 repetitions. The route belongs to the coach's browser context.
  await page
    .context()
    .route('**/api/transcribe', (route) =>
      route.fulfill({ json: { text: 'семьдесят на десять', requestId: 'heard' } }),
    );
  const expectWeight = (device: Page) => expect.poll(() => device.getByTestId('wt-panel-weight').inputValue());
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await tap(phone, 'client-next-session');
  // She lifts 61 where 60 was planned, which gives the later sets an offer that differs from their
  // plan.
  await tap(phone, 'wt-panel-weight-plus');
  await tap(phone, 'wt-set-done');

  // Both offer 61 for the sets that are planned with 60.
  const expectHerWeights = (second: string, third: string) =>
    expectTiles(phone, SQUAT).toEqual([tile('61', 'сделан'), tile(second, 'сейчас'), tile(third, 'дальше')]);
  await expectText(page.getByTestId('wt-panel-sub')).toContain('Подход 2 из 3');
  await expectWeight(page).toBe('61');
  // The third set is planned from the offered 61: three steps down give 58. Had the panel started
  // from the planned 60, the result would be 57. The second set keeps 61.
  await card(page, SQUAT).getByTestId('wt-tile').nth(2).click();
  await expectWeight(page).toBe('61');
  for (let step = 0; step < 3; step++) await tap(page, 'wt-panel-weight-minus');
  await tap(page, 'wt-plan-save');
  await expectHerWeights('61', '58');
  // After saving, his panel is back on the second set, so one step up makes 61 into 62 and leaves
  // the third at 58.
  await tap(page, 'wt-panel-weight-plus');
  await tap(page, 'wt-panel-save-plan');
  await expectHerWeights('62', '58');
  // A spoken number reaches her phone without a tap on a save button. Taking it back restores 62,
  // the plan saved last, and not the 61 from before it.
  await speak(page);
  await expectHerWeights('70', '58');
  await tap(page, 'wt-voice-undo');
  await expectHerWeights('62', '58');
  await expectWeight(page).toBe('62');
  // Said once more and not taken back, so that 70 is what she is offered when she marks the set.
  await speak(page);
  await expectHerWeights('70', '58');

  // What is saved needs no answer any more: his panel goes on with her.
  await tap(phone, 'wt-set-done');
  await expectText(page.getByTestId('wt-panel-sub')).toContain('Подход 3 из 3');
  await expectWeight(page).toBe('58');
  // One step down from 58, and her open panel follows to 57.
  await tap(page, 'wt-panel-weight-minus');
  await tap(page, 'wt-panel-save-plan');
  await expectWeight(phone).toBe('57');
  await tap(phone, 'wt-set-done');
  await panelOf(page, PRESS).waitFor();
  // The three rows stand for three sources: 61 she set herself, 70 he said, 57 he saved in the
  // plan.
  await expect.poll(storedSets).toEqual(['bi-squat 61 × 10', 'bi-squat 70 × 10', 'bi-squat 57 × 10']);

  // No confirmation is awaited here, unlike with an exercise that already has recorded sets.
  await tap(card(page, PRESS), 'wt-exercise-replace');
  await pickExercise(page, 'bi-lunge', LUNGE);
  await panelOf(page, LUNGE).waitFor();
  await panelOf(phone, LUNGE).waitFor();
  // He speaks into the second set while the first is still open. Her two marks then finish the
  // exercise, and his panel must show the end instead of staying with the set he spoke for.
  await card(page, LUNGE).getByTestId('wt-tile').nth(1).click();
  await speak(page);
  for (let set = 1; set <= 2; set++) await tap(phone, 'wt-set-done');
  await page.getByTestId('wt-panel-finished').waitFor();
  // The finished card is folded, so it is expanded first. A done set can still be opened from it.
  await tap(card(page, LUNGE), 'wt-exercise-expand');
  await card(page, LUNGE).getByTestId('wt-tile').nth(1).click();
  await panelOf(page, LUNGE).waitFor();
}, 120_000);

it('what he types ahead stays a plan while she marks the sets before it, also in an exercise that he has just added', async () => {
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditSets: true });
  const [page, phone] = [await open(), await openPhone()];
  // The first tap opens the keypad on the weight, and the keys then enter digit by digit: `'6',
  // '7'` makes 67.
  const typeWeight = async (...keys: string[]) => {
    await tap(page, 'wt-panel-weight');
    for (const key of keys) await tap(page, `wt-key-${key}`);
  };
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await tap(phone, 'client-next-session');
  await tap(phone, 'wt-set-done');
  await card(page, SQUAT).getByTestId('wt-tile').nth(2).click();
  await typeWeight('6', '7');
  await tap(phone, 'wt-set-done');
  // Her second mark makes the third set current while he is still typing for it. The tile keeps
  // 60, because the 67 on the keypad has not been saved.
  await expectTiles(page, SQUAT).toEqual([...Array(2).fill(tile('60', 'сделан, клиент')), tile('60', 'сейчас')]);
  // The keypad has to survive the arrival of her mark: deleting the 7 and adding 8 gives 68 only
  // if the 6 is still there.
  await tap(page, 'wt-key-back');
  await tap(page, 'wt-key-8');
  await card(page, SQUAT).getByTestId('wt-tile').nth(2).click();
  // The third set is current by now, yet saving must only plan it. Her phone therefore shows 68 as
  // `сейчас` and not as done.
  await tap(page, 'wt-plan-save');
  await expectTiles(phone, SQUAT).toContain(tile('68', 'сейчас'));

  await tap(page, 'wt-add-exercise');
  await pickExercise(page, 'bi-lunge', LUNGE);
  await typeWeight('1', '4');
  await tap(phone, 'wt-set-done');
  // The expand button appears once the squats are finished on his page. Waiting for it ensures
  // that her last mark has arrived while the lunges are still unsaved.
  await card(page, SQUAT).getByTestId('wt-exercise-expand').waitFor();
  await tap(page, 'wt-plan-save');
  await expectTiles(phone, LUNGE).toContain(lunges('14', 'дальше'));
  // The last squat carries the planned 68, and there is no row for the lunges, since planning
  // stores no set.
  expect(await storedSets()).toEqual(['bi-squat 60 × 10', 'bi-squat 60 × 10', 'bi-squat 68 × 10']);
}, 120_000);

it('what she has replaced and taken out before he opens the workout stays so on both phones', async () => {
  const { open, openPhone, today } = await clientInGym({ clientEditSets: true, clientEditExercises: true });
  const phone = await openPhone();
  await tap(phone, 'client-next-session');
  // The coach has no page open yet, so he will meet her changes on loading and not as live
  // updates.
  await chooseInMenu(phone, SQUAT, 'client-coach-conduct-replace');
  await pickExercise(phone, 'bi-lunge', LUNGE);
  // The substitute takes over the three sets of the squats, and the first of them is current at
  // once.
  await expectTiles(phone, LUNGE).toEqual([lunges('12,5', 'сейчас'), ...Array(2).fill(lunges('12,5', 'дальше'))]);
  await tap(phone, 'wt-set-done');
  await chooseInMenu(phone, PRESS, 'client-coach-conduct-remove');
  await confirm(phone);

  const page = await open();
  await openWorkout(page, today);
  await expectTiles(page, LUNGE).toHaveLength(3);
  // The two changes look different to him: a removed exercise keeps its card with a note, while a
  // replaced one disappears.
  await expectText(card(page, PRESS).getByTestId('wt-set-count')).toBe('убрал клиент');
  await card(page, SQUAT).waitFor({ state: 'detached' });
  // He marks a set without the two start buttons, because the workout is already under way through
  // her.
  await tap(page, 'wt-set-done');
  await expectTiles(phone, LUNGE).toContain(lunges('12,5', 'сделан, тренер'));
  await expectText(phone.getByTestId('client-coach-conduct-replaced')).toBe(`вместо «${SQUAT}»`);
  await expectText(phone.getByTestId('client-coach-conduct-removed')).toContain(PRESS);
}, 120_000);

it('the plan that he chooses after her changes is whole on both phones', async () => {
  const { open, openPhone, today } = await clientInGym({ clientEditSets: true, clientEditExercises: true });
  const page = await open();
  const phone = await openPhone();
  await tap(phone, 'client-next-session');
  await chooseInMenu(phone, SQUAT, 'client-coach-conduct-replace');
  await pickExercise(phone, 'bi-lunge', LUNGE);
  await card(phone, LUNGE).waitFor();

  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  // Her substitute has to be on his page before he picks another plan, or there would be nothing
  // for that plan to override.
  await card(page, LUNGE).waitFor();
  await tap(page, 'wt-source-previous');
  await confirm(page);
  // The chosen plan brings back the squats and contains lunges of its own, so her substitute must
  // neither hide the first exercise nor show up as a fourth.
  for (const device of [page, phone]) {
    await expectText(device.getByTestId('wt-exercise-card').getByRole('heading')).toBe(
      `${SQUAT} | ${PRESS} | ${LUNGE}`,
    );
  }
});

it('what the coach corrects in her marks stays corrected on both phones, also when his line was gone', async () => {
  const { open, openPhone, today } = await clientInGym({ clientEditSets: true });
  const [page, phone] = [await open(), await openPhone()];
  app.expectErrors(/ERR_INTERNET_DISCONNECTED/);
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await tap(phone, 'client-next-session');
  for (let set = 1; set <= 2; set++) await tap(phone, 'wt-set-done');
  const marked = tile('60', 'сделан, клиент');
  await expectTiles(page, SQUAT).toEqual([marked, marked, tile('60', 'сейчас')]);
  // Raises an already marked set by one kilogram, 60 to 61, and saves it in place. The mark then
  // counts as the coach's.
  const correct = async (place: number) => {
    await card(page, SQUAT).getByTestId('wt-tile').nth(place).click();
    await tap(page, 'wt-panel-weight-plus');
    await tap(page, 'wt-panel-save');
  };
  await correct(0);
  // The first correction has to arrive before the line is cut, so that the second alone is made
  // offline.
  await expectTiles(phone, SQUAT).toContain(tile('61', 'сделан, тренер'));
  await page.context().setOffline(true);
  await correct(1);
  await page.context().setOffline(false);
  const corrected = tile('61', 'сделан, тренер');
  // The weight offered for the third set is left open here; only its state matters.
  await expectTiles(phone, SQUAT).toEqual([corrected, corrected, expect.stringContaining('сейчас')]);
  await expectTiles(page, SQUAT).toEqual([tile('61', 'сделан'), tile('61', 'сделан'), tile('60', 'сейчас')]);
}, 120_000);

it('an exercise that the coach counts in seconds asks the client for seconds too', async () => {
  const { open, openPhone, today } = await clientInGym({ clientEditSets: true });
  const page = await open();
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await tap(card(page, SQUAT), 'wt-exercise-replace');
  await pickExercise(page, 'bi-plank', 'планка');
  await tap(panelOf(page, 'Планка'), 'wt-measure-time');
  await tap(page, 'wt-set-done');
  // Opened after the first set, so both the measure and the thirty seconds come from storage. The
  // sets still to come must show seconds too.
  const phone = await openPhone();
  await tap(phone, 'client-next-session');
  await expectTiles(phone, 'Планка').toEqual(['30 с, сделан, тренер', '30 с, сейчас', '30 с, дальше']);
});

it('a workout that the coach has begun on one phone goes on on the other, and each set is there once', async () => {
  // The phone that is cut off may ask once more before its clock stands still.
  app.expectErrors(/ERR_INTERNET_DISCONNECTED/);
  const { open, today, storedSets, onServer } = await clientInGym();
  // Both pages are the coach's but have separate browser contexts, so one can lose its line while
  // the other works on.
  const [first, second] = [await open(), await open()];
  await openWorkout(first, today);
  await tap(first, 'psb-start-btn');
  await tap(first, 'wt-start-btn');
  await tap(first, 'wt-set-done');
  // The set must be stored before the second phone opens, which then shows it from its first load.
  await expect.poll(storedSets).toHaveLength(1);

  await openWorkout(second, today);
  await expectTiles(second, SQUAT).toEqual([tile('60', 'сделан'), tile('60', 'сейчас'), tile('60', 'дальше')]);
  await first.context().setOffline(true);
  // Its clock stands still: only the line's return can make it ask.
  await first.clock.pauseAt(await first.evaluate(() => Date.now() + 1000));
  await tap(second, 'wt-set-done');
  await expect.poll(storedSets).toHaveLength(2);
  await first.context().setOffline(false);
  await expectTiles(first, SQUAT).toEqual([tile('60', 'сделан'), tile('60', 'сделан'), tile('60', 'сейчас')]);
  await first.clock.resume();
  await finishEarly(first);
  await second.getByTestId('wt-conduct').waitFor({ state: 'detached' });
  // Two rows and not three: coming back online must not send the first set again.
  expect(await storedSets()).toEqual(['bi-squat 60 × 10', 'bi-squat 60 × 10']);
  // Filtered by session, since the store also holds other workouts. Opening on two phones must
  // leave two exercises, not a second copy of them.
  const ofToday = (await onServer()).exerciseExecutions.filter(({ sessionId }) => sessionId === today.id);
  expect(ofToday).toHaveLength(2);
}, 120_000);

it('the coach sees what the client removes, she sees what he does all the same, and a begun exercise is not replaced unasked', async () => {
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditExercises: true });
  const [page, phone] = [await open(), await openPhone()];
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-start-btn');
  await tap(page, 'wt-set-done');
  await tap(phone, 'client-next-session');
  await card(phone, PRESS).waitFor();
  await chooseInMenu(phone, PRESS, 'client-coach-conduct-remove');
  await confirm(phone);
  await card(phone, PRESS).waitFor({ state: 'detached' });
  await expectText(card(page, PRESS).getByTestId('wt-set-count')).toBe('убрал клиент');

  // Marking a set in the exercise she removed brings it back on her phone.
  await card(page, PRESS).getByTestId('wt-tile').first().click();
  await tap(page, 'wt-set-done');
  await card(phone, PRESS).waitFor();

  await tap(card(page, PRESS), 'wt-exercise-replace');
  // Two sets are recorded by now, but the warning counts only the one that belongs to the exercise
  // being replaced.
  await page.getByText('уже записано: 1 подход').waitFor();
  await confirm(page);
  await pickExercise(page, 'bi-lunge', LUNGE);
  await card(page, PRESS).waitFor({ state: 'detached' });
  await expect.poll(storedSets).toHaveLength(2);
}, 120_000);

it('a workout that the client has just begun is back at once when the coach deletes it, and he is told why', async () => {
  const { open, openPhone, today, storedSets } = await clientInGym({ clientEditSets: true });
  const [page, phone] = [await open(), await openPhone()];
  await goTo(page, 'Календарь');
  await block(page, 'Мария Лебедева, 11:00').click();
  await tap(phone, 'client-next-session');
  await tap(phone, 'wt-set-done');
  // Her set has to be stored before he deletes, while his calendar was opened before she began.
  await expect.poll(storedSets).toHaveLength(1);

  // The watch starts before the tap, so that a message which soon disappears is not missed.
  const told = await watchForToast(
    page,
    /^Клиент уже занимается — тренировка осталась · Мария Лебедева, 5 марта 11:00$/,
  );
  await tap(page, 'cal2-delete-session-btn');
  await confirm(page);
  await told();
  await app.screenshot(page, 'calendar-session-stayed');
  await block(page, 'Мария Лебедева, 11:00').waitFor();
  // She goes on marking as if nothing had happened, which the two done tiles below confirm.
  await tap(phone, 'wt-set-done');
  await goTo(page, 'Сегодня');
  await openWorkout(page, today);
  await expectTiles(page, SQUAT).toEqual([
    tile('60', 'сделан, клиент'),
    tile('60', 'сделан, клиент'),
    tile('60', 'сейчас'),
  ]);
}, 120_000);

it('an open report follows what the client marks alone, and calls nothing of it in progress', async () => {
  // Gives the first seeded session the status `solo` and passes the others on unchanged.
  const { open, openPhone, today } = await clientInGym({}, ({ sessions }) => ({
    sessions: sessions.map((one, place) => (place === 0 ? { ...one, status: 'solo' } : one)),
  }));
  const page = await open();
  await page.getByTestId(`day-row-${today.id}`).getByRole('button', { name: 'Отчёт' }).click();
  await expectText(page.getByTestId('session-report')).toContain('Данные о тренировке не записаны.');
  const phone = await openPhone();
  await tap(phone, 'client-tab-workouts');
  await phone.getByTestId('client-workout-row').first().click();
  await phone.getByTestId('client-set-toggle').first().click();
  await expectText(page.getByTestId('session-report')).toContain('1 из 3');

  await button(page, 'Изменить').click();
  await tap(page, 'wt-set-done');
  // Her set and the one he has just added make two, so the panel stands on the third.
  await expectText(panelOf(page, SQUAT).getByTestId('wt-panel-sub')).toContain('Подход 3 из 3');
  expect(await page.getByTestId('wt-rest').or(page.getByTestId('wt-finish-early-btn')).count()).toBe(0);
});
