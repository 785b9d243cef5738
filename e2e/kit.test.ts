/*
 * Builds the kit page into a temporary folder and tries its overlays and form fields in the
 * browser: keyboard focus, stacked dialogs, going back, the edge swipe and the time hint. The
 * tests share that one build, made before them and deleted afterwards. Focus, open dialogs and the
 * layer depth in the history state are polled, since they may settle a moment after the action
 * that changes them.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ROOT } from '../tools/packageProgram';
import { setUpJourneys } from './support/journeys';
import { button } from './support/screen';

// The developers' page is no part of the product, so it gets a build of its own.
const site = mkdtempSync(join(tmpdir(), 'kestrova-kit-'));
beforeAll(async () => {
  // No config file is read, so whatever the page needs from the build has to be set here, such as
  // resolving import aliases from the tsconfig paths.
  await build({
    root: ROOT,
    configFile: false,
    logLevel: 'error',
    resolve: { tsconfigPaths: true },
    build: { outDir: site, rolldownOptions: { input: join(ROOT, 'kit.html') } },
  });
});
afterAll(() => rmSync(site, { recursive: true, force: true }));
/**
 * The folder's path is known as soon as the module loads, so it can be handed over before the
 * build has filled it.
 */
const journeys = setUpJourneys({ site });

async function openKit(tab: string): Promise<Page> {
  const page = await journeys.open({ path: '/kit.html' });
  await page.getByTestId(`kit-tab-${tab}`).click();
  return page;
}

const expectFocus = (page: Page, name: string) =>
  expect
    .poll(() => page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent))
    .toBe(name);
/**
 * Compares the whole list in document order, so a call without titles means that no dialog is
 * open.
 */
const expectDialogs = (page: Page, ...titles: string[]) =>
  expect.poll(() => page.getByRole('dialog').evaluateAll((all) => all.map((one) => one.ariaLabel))).toEqual(titles);
/**
 * An entry without state counts as depth 0.
 */
const expectDepth = (page: Page, depth: number) =>
  expect.poll(() => page.evaluate('history.state?.layerDepth ?? 0')).toBe(depth);

test('stacked dialogs hold the keyboard and the page, and give both back', async () => {
  const page = await openKit('overlays');
  // The offset of 60 is there to be lost: the body is fixed while a dialog is open, and the last
  // line checks that the scroll position is restored.
  await page.evaluate('scrollTo(0, 60)');
  await button(page, 'Форма').click();
  await expectFocus(page, 'Тренировка');
  // Focus starts on the dialog itself, so Shift+Tab must wrap to its last button and Tab from
  // there to its first.
  await page.keyboard.press('Shift+Tab');
  await expectFocus(page, 'Сохранить');
  await page.keyboard.press('Tab');
  await expectFocus(page, 'Закрыть');

  await button(page, 'Удалить').click();
  await expectDialogs(page, 'Тренировка', 'Удалить тренировку?');
  await page.keyboard.press('Escape');
  await expectDialogs(page, 'Тренировка');
  await expectFocus(page, 'Удалить');
  // The form is still open under the closed question, so the page must stay locked until the last
  // dialog goes.
  expect(await page.evaluate('document.body.style.position')).toBe('fixed');

  await button(page, 'Удалить').click();
  await page.getByTestId('confirm-modal-confirm-btn').click();
  await expectDialogs(page);
  await expectFocus(page, 'Форма');
  await expectDepth(page, 0);
  expect(await page.evaluate('scrollY')).toBe(60);
});

test('a tap beside a form first hides the keyboard, then closes', async () => {
  const page = await openKit('overlays');
  await button(page, 'Форма').click();
  await page.getByLabel('Имя').click();
  await page.waitForTimeout(450);
  // The first tap only moves focus from the field to the dialog, and the second closes it.
  await page.touchscreen.tap(195, 10);
  await expectFocus(page, 'Тренировка');
  await page.touchscreen.tap(195, 10);
  await expectDialogs(page);
});

test('back closes one layer at a time and only then leaves the page', async () => {
  const page = await openKit('overlays');
  await button(page, 'Вглубь').click();
  await button(page, 'Шторка').click();
  // The sheet closes in the same moment in which the form opens.
  await page.getByRole('button', { name: 'Тренировку' }).click();
  await button(page, 'Удалить').click();
  // The sub-screen, the form and the question make 3. The sheet added a layer too, but gave it
  // back when the form replaced it.
  await expectDepth(page, 3);

  await page.goBack();
  await expectDialogs(page, 'Тренировка');
  await page.goBack();
  await expectDialogs(page);
  // The form was opened from a sheet that no longer exists, so focus falls back to the button that
  // opened the sheet.
  await expectFocus(page, 'Шторка');
  expect(await page.getByRole('heading', { level: 1 }).textContent()).toBe('Подэкран');
  await page.goBack();
  await page.getByRole('heading', { name: 'Окна и состояния' }).waitFor();

  // Entries left over from before a reload swallow no gesture.
  await button(page, 'Форма').click();
  await expectDepth(page, 1);
  await page.reload();
  // Browsers keep the history state over a reload, so the page has to bring the depth from 1 to 0
  // itself.
  await expectDepth(page, 0);
  await page.goBack();
  expect(page.url()).toBe('about:blank');
});

test('a swipe from the left edge leaves a sub-screen', async () => {
  const page = await openKit('overlays');
  await button(page, 'Вглубь').click();
  const swipe = async (fromX: number, right: number, down: number) => {
    const start = { identifier: 1, clientX: fromX, clientY: 300 };
    const end = { identifier: 1, clientX: fromX + right, clientY: 300 + down };
    await page.dispatchEvent('body', 'touchstart', { touches: [start] });
    await page.dispatchEvent('body', 'touchend', { changedTouches: [end] });
  };
  // The first swipe starts too far from the edge at 30 px, and the second drops 50 px over 80 px
  // and is too steep. The third, 70 px across and 20 px down from 10 px, is accepted.
  await swipe(30, 100, 0);
  await swipe(10, 80, 50);
  expect(await button(page, 'Назад: Окна').count()).toBe(1);
  await swipe(10, 70, 20);
  await button(page, 'Назад: Окна').waitFor({ state: 'detached' });
});

test('choosing an hour completes the time, and the hint follows past midnight', async () => {
  const page = await openKit('forms');
  await page.getByLabel('Начало').selectOption('23');
  // Only the hour is chosen. An end at 00:30 and 1.5 sessions fit a start at 23:00 and ninety
  // minutes, so the end has to wrap round midnight.
  expect(await page.getByTestId('kit-duration-hint').textContent()).toBe('до 00:30 · спишется 1,5 тренировки');
});
