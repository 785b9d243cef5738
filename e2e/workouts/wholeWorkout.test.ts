/*
 * Takes the coach through a complete workout on one page, by touch, and then tries the gestures of
 * the console separately. The long test is a chain: the plan made at the start decides which sets
 * are marked, and those decide the summary, the stored rows and the totals in the report. Changing
 * a weight or a set early on therefore changes the expected numbers further down. The helpers turn
 * screen positions into drags and measure what is really visible.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { drag, pointOf } from '../support/finger';
import { button, expectAccessible, goBack, tap } from '../support/screen';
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
  setUpGym,
  startLikeLastTime,
} from './gym';

const { app, gym } = setUpGym();

/**
 * Reads the headings of the cards in screen order, joined by ` | `, so that one comparison covers
 * both the names and their sequence.
 */
const names = (page: Page) => expectText(page.getByTestId('wt-exercise-card').getByRole('heading'));

/** Holds the card and moves it by so many rows. */
async function dragCard(page: Page, held: Locator, rows: number): Promise<void> {
  // Scrolling comes first, because the start point and the height below are measured on the screen
  // as it then stands.
  await held.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const from = await pointOf(held.getByRole('heading'));
  // One row is the height of the held card plus a gap of 12. A card of 100 makes a row of 112, so
  // `rows` of -1 moves it up by 112.
  const pitch = ((await held.boundingBox())?.height ?? 0) + 12;
  await drag(page, from, { x: from.x, y: from.y + rows * pitch }, () => page.locator('.wt-row--dragging').waitFor());
}

/**
 * Runs inside the page, so it may use nothing from this module. An observer reports once as soon
 * as it starts, without any scrolling; a ratio of 1 means that the whole element is visible.
 */
const shownPart = (element: Element) =>
  new Promise<number>((resolve) => {
    new IntersectionObserver(([entry]) => resolve(entry?.intersectionRatio ?? 0)).observe(element);
  });

/** The panel can be taller than the screen, which still shows the main button whole. */
async function expectMainButton(page: Page, ...sizes: readonly (readonly [number, number])[]): Promise<void> {
  // The size is remembered and put back at the end, so that the steps after the check run on the
  // usual screen.
  const usual = page.viewportSize();
  for (const [width, height] of sizes) {
    await page.setViewportSize({ width, height });
    await expect.poll(() => page.getByTestId('wt-set-done').evaluate(shownPart)).toBe(1);
  }
  if (usual) await page.setViewportSize(usual);
}

async function seen(page: Page, name: string): Promise<void> {
  await expectAccessible(page);
  await app.screenshot(page, `workout-${name}`);
}

it('a whole workout by touch, from the brief to the report', async () => {
  const { open, today, storedSets, onServer } = await gym();
  const page = await open();

  await openWorkout(page, today);
  await expectText(page.getByTestId('pre-session-brief')).toMatch(/Осталось занятий8.*3 дня назад.*Долг: 5000 ₽/);
  await seen(page, 'brief');
  await tap(page, 'psb-start-btn');

  // The plan: last time's, with an easy set answered by more weight.
  await tap(page, 'wt-source-previous');
  // Last time's 12,5 plus 2,5 gives the 15 that both tiles show.
  await expectText(card(page, LUNGE).getByTestId('wt-start-hint')).toBe('↑ +2,5 кг: в прошлый раз 12,5 × 10 — легко');
  await expectTiles(page, LUNGE).toEqual(Array(2).fill('две гантели по 15 кг, 10 повторов, дальше'));
  await seen(page, 'plan');
  await tap(page, 'ml-more');
  // Three squat sets, two on the press and two of lunges make the seven.
  await expectText(page.getByTestId('ml-screen')).toContain('3 упр. · 7 подходов по плану');
  await seen(page, 'muscles');
  await button(page, 'Назад').click();

  await card(page, SQUAT).getByTestId('wt-tile').nth(1).click();
  await page.getByTestId('wt-weight-value').fill('67,5');
  await seen(page, 'set-sheet');
  // A double click is two clicks, so two rows are added and then both are removed. The set is
  // saved without a drop.
  await page.getByTestId('wt-drop-add').dblclick();
  await expect.poll(() => page.getByTestId('wt-drop-row').count()).toBe(2);
  await page.getByTestId('wt-drop-remove').dblclick();
  await expect.poll(() => page.getByTestId('wt-drop-row').count()).toBe(0);
  await tap(page, 'wt-set-save');
  // Moved by a full row, the card lands on its neighbour and the two become a superset. The move
  // by 0.6 further down instead places the treadmill above the leg curl.
  await dragCard(page, card(page, LUNGE), -1);
  await expectText(page.getByTestId('wt-superset').getByRole('heading')).toBe(`${PRESS} | ${LUNGE}`);
  await tap(page, 'wt-add-exercise');
  await pickExercise(page, 'bi-leg-curl', 'сгибание ног лёжа');
  await tap(page, 'wt-add-exercise');
  await pickExercise(page, 'bi-treadmill', 'беговая');
  await dragCard(page, card(page, 'Беговая дорожка'), -0.6);
  await names(page).toBe(`${SQUAT} | ${PRESS} | ${LUNGE} | Беговая дорожка | Сгибание ног лёжа`);
  await tap(page, 'wt-start-btn');

  // Squats: one as planned, one by the keypad, one with a drop.
  await tap(page, 'wt-effort-1');
  await tap(page, 'wt-set-done');
  await expectText(page.getByTestId('wt-live-hint')).toBe('Вес ↑62,5 кг × 8 — подход выполнен легко');
  await seen(page, 'console');
  // Moves the page's clock on instead of waiting for the rest to pass.
  await page.clock.fastForward(61_000);
  await expectText(page.getByTestId('wt-rest-time')).toBe('Можно начинать');
  await tap(page, 'wt-panel-weight');
  // `next` goes from the weight to the repetitions, so these keys enter 70 × 6.
  for (const key of ['7', '0', 'next', '6']) await tap(page, `wt-key-${key}`);
  await seen(page, 'keypad');
  await expectMainButton(page, [320, 568]);
  await tap(page, 'wt-set-done');
  // Where the phone enlarges the letters, «Предел» must not lie over it.
  const enlarge = (size: string) =>
    page.evaluate((percent) => document.documentElement.style.setProperty('text-size-adjust', percent), size);
  await enlarge('130%');
  await tap(page, 'wt-technique');
  await enlarge('');
  await tap(page, 'wt-panel-drop-add');
  await app.screenshot(page, 'workout-drop');
  await tap(page, 'wt-set-done');
  await expectText(page.getByTestId('wt-safety')).toContain(`Проверьте технику · ${SQUAT}`);
  await app.screenshot(page, 'workout-warning');
  await expectMainButton(page, [932, 370], [740, 320], [568, 320]);
  await tap(page, 'wt-safety-ok');

  // The superset goes in turns, and rests only after a round.
  for (let round = 0; round < 2; round++) {
    // The press comes first in each round. No rest may start after it, and the lunges that follow
    // close the round and bring one.
    await tap(panelOf(page, PRESS), 'wt-set-done');
    await panelOf(page, LUNGE).waitFor();
    expect(await page.getByTestId('wt-rest').count()).toBe(0);
    await app.screenshot(page, 'workout-superset');
    await tap(page, 'wt-set-done');
    await page.getByTestId('wt-rest').waitFor();
  }

  // The field takes minutes, whatever its id says: the 12 entered here is stored as `12 мин`.
  await page.getByTestId('wt-panel-cardio-durationSec').fill('12');
  await page.getByTestId('wt-panel-cardio-speedKmh').fill('6,5');
  await seen(page, 'cardio');
  await expectMainButton(page, [932, 370], [740, 320], [568, 320]);
  await tap(page, 'wt-set-done');

  await tap(card(page, 'Сгибание ног лёжа'), 'wt-exercise-replace');
  await pickExercise(page, 'bi-plank', 'планка');
  await tap(panelOf(page, 'Планка'), 'wt-measure-time');
  // One step adds five seconds to thirty, and the three sets are stored with 35.
  await tap(page, 'wt-panel-sec-plus');
  for (let set = 1; set <= 3; set++) {
    await expectText(page.getByTestId('wt-panel-sub')).toBe(`Подход ${set} из 3`);
    await tap(page, 'wt-set-done');
  }
  await page.getByTestId('wt-next-time-input').fill('Следить за коленями');
  await seen(page, 'finished');
  await finishEarly(page);

  await expectText(page.getByTestId('summary-sessions-left')).toBe('Осталось занятий: 7');
  await expectText(page.getByTestId('pws-records')).toContain(SQUAT);
  await seen(page, 'summary');
  await tap(page, 'summary-open-review-btn');
  const review = page.getByRole('dialog', { name: 'Анализ тренировки' });
  await expectText(review).toMatch(/ПрогрессВыпады с гантелями\+2.5 кг.*Требуют вниманияПриседания со штангойтехника/);
  await seen(page, 'review');
  await goBack(page);
  await tap(page, 'summary-ok-btn');

  // Stored in the order of marking, so press and lunges alternate by round. `flat` opens the two
  // repeated pairs into four rows.
  await expect
    .poll(storedSets)
    .toEqual([
      ...['60 × 10', '70 × 6', '70 × 8 ↘ 53 × 8'].map((set) => `bi-squat ${set}`),
      ...Array(2).fill(['bi-leg-press 120 × 12', 'bi-lunge 15 × 10']).flat(),
      'bi-treadmill 12 мин · 6,5 км/ч',
      ...Array(3).fill('bi-plank 35 с'),
    ]);
  // The finished workout uses up one of the eight sessions that the brief showed.
  await expect.poll(async () => (await onServer()).activeContracts[0]?.sessionsLeft).toBe(7);

  await page.reload();
  await page.getByTestId(`day-row-${today.id}`).getByRole('button', { name: /Отчёт/ }).click();
  const report = page.getByTestId('session-report');
  // Squats give 600 + 420 + 560 + 424 = 2004 with the drop included, the press 2 × 120 × 12 =
  // 2880, and the lunges 2 × 15 × 10 × 2 dumbbells = 600, together 5484. That is 464 above the
  // 5020 of the earlier workout. The sets are 3 + 4 + 1 + 3 = 11.
  await expectText(report).toMatch(/5 484 кгТоннаж↑ 464 кг11подходов↑ 4.*Следить за коленями.*отдых 1:\d\d/);
  await expectText(report.getByTestId('report-superset').getByRole('heading')).toBe(`${PRESS} | ${LUNGE}`);
  await seen(page, 'report');
  await tap(page, 'report-compare-chip');
  await expectText(page.getByTestId('report-compare-option')).toBe('2 марта · 10:00без программы5 020 кг');
  await tap(page, 'report-compare-option');
  const from = await pointOf(report.getByText('Тоннаж'));
  await drag(page, from, { x: from.x + 120, y: from.y });
  await expectText(page.getByTestId('report-position')).toBe('1 из 2');
  // A long way on a loaded machine.
}, 180_000);

it('holding, scrolling and dragging in the console, and changing what is still to come', async () => {
  const { open, today, onServer } = await gym();
  const page = await open({ theme: 'liquid-glass' });
  await startLikeLastTime(page, today);

  const weight = async () => Number(await page.getByTestId('wt-panel-weight').inputValue());
  const plus = await pointOf(page.getByTestId('wt-panel-weight-plus'));
  // Start and end are the same point, so the finger presses without moving until the weight has
  // passed 63. A single tap could not get that far from 60.
  await drag(page, plus, plus, () => expect.poll(weight).toBeGreaterThan(63));
  // The last step may show after the finger has left.
  const seenWeights: number[] = [];
  // Adds a reading on each poll and is satisfied when the last two agree. The final entry is then
  // the settled weight, which the tile is compared with below.
  const standsStill = async () => seenWeights.push(await weight()) > 1 && seenWeights.at(-1) === seenWeights.at(-2);
  await expect.poll(standsStill, { interval: 300 }).toBe(true);
  await tap(page, 'wt-set-done');
  await expectTiles(page, SQUAT).toContainEqual(
    expect.stringContaining(`${seenWeights.at(-1)} кг, 10 повторов, сделан`),
  );
  await seen(page, 'glass');

  // A finger on the list folds the panel away.
  const onList = await pointOf(card(page, SQUAT).getByRole('heading'));
  await drag(page, onList, { x: onList.x, y: onList.y + 60 });
  await expectText(page.getByTestId('wt-panel-peek')).toBe(`${SQUAT}Подход 2 из 3`);
  await dragCard(page, card(page, LUNGE), -1);
  const handle = page.getByTestId('wt-superset-handle');
  await handle.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const from = await pointOf(handle);
  // The handle moves both exercises together. Ending near the top of the screen puts the pair
  // above the squats, and the arrow key then brings it down again by one place.
  await drag(page, from, { x: from.x, y: 130 }, () => page.locator('.wt-superset--dragging').waitFor());
  await names(page).toBe(`${PRESS} | ${LUNGE} | ${SQUAT}`);
  await seen(page, 'folded');
  await handle.press('ArrowDown');
  await names(page).toBe(`${SQUAT} | ${PRESS} | ${LUNGE}`);

  await card(page, SQUAT).getByTestId('wt-tile').last().click();
  await expectText(page.getByTestId('wt-panel-sub')).toBe('План · Подход 3 из 3 · прошлый раз 65 × 8');
  // Deleting the planned third set leaves two. One is done, so the panel goes to `Подход 2 из 2`.
  await tap(page, 'wt-panel-delete-plan');
  await expectText(page.getByTestId('wt-panel-sub')).toContain('Подход 2 из 2');

  // An exercise added while another is under way is planned first.
  await tap(page, 'wt-add-exercise');
  await pickExercise(page, 'bi-plank', 'планка');
  await page.getByTestId('wt-set-done-now').waitFor();
  await seen(page, 'added');
  await tap(page, 'wt-plan-save');
  // Once the new exercise has its plan, the panel returns to the one under way.
  await panelOf(page, SQUAT).waitFor();
  await tap(card(page, 'Планка'), 'wt-exercise-remove');
  await tap(page, 'confirm-modal-confirm-btn');
  await tap(card(page, SQUAT), 'wt-prior-record');
  await page.getByRole('dialog', { name: SQUAT }).getByRole('heading', { name: SQUAT }).waitFor();

  // Counts the planned sets of each exercise on the server; an execution without a plan adds
  // nothing to the list.
  const plans = async () => (await onServer()).exerciseExecutions.flatMap(({ plan }) => plan?.sets.length ?? []);
  // The squats are down from three to two, press and lunges keep two each, and the plank that was
  // added and removed has left no entry.
  await expect.poll(plans).toEqual([2, 2, 2]);
});
