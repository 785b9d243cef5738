/** What every journey does with a screen. */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Locator, Page, Response } from 'playwright-core';
import { expect } from 'vitest';

type Scope = Page | Locator;

export const tap = (scope: Scope, testId: string) => scope.getByTestId(testId).click();

export const button = (scope: Scope, name: string) => scope.getByRole('button', { name, exact: true });

/** By the tab bar or the sidebar, whichever the screen's width shows. */
export const goTo = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Разделы' }).getByRole('button', { name }).click();

/**
 * Once the history has an entry for each open layer, which on a busy machine comes a moment after the picture.
 * A tab other than the first is a layer, too.
 */
export async function goBack(page: Page, layers = 2): Promise<void> {
  await page.waitForFunction((open) => history.state?.layerDepth === open, layers);
  await page.goBack();
}

/** Once every dialog has closed: one that is still closing moves through the history, which cancels a reload. */
export async function reloadWhenClosed(page: Page): Promise<void> {
  await page.waitForFunction('!history.state?.layerDepth');
  await page.reload();
}

/** The console's signs and short numbers («−15», «2×15 кг», «Техника») are read aloud as sentences of their own. */
const SPOKEN_IN_OTHER_WORDS =
  /data-testid="wt-(tile|setup-line|technique|rest-minus|rest-plus|exercise-expand|exercise-collapse|panel-peek)"|wt-superset__handle/;

/** Until the page has the whole answer. Chromium doesn't always tell of that, so the wait for it has an end. */
export async function taken(answer: Promise<Response>): Promise<void> {
  const response = await answer;
  await Promise.race([response.finished(), new Promise((resolve) => setTimeout(resolve, 1000))]);
}

/**
 * Watches for a toast in the page itself: at a busy start it may have gone before anybody looks from outside.
 * To be called before the step that brings it; what it gives waits for the toast.
 */
export async function watchForToast(page: Page, text: RegExp): Promise<() => Promise<void>> {
  const watcher = await page.evaluateHandle((pattern) => {
    const seen = new Promise<void>((resolve) => {
      new MutationObserver(() => {
        const toasts = [...document.querySelectorAll('.toast__message')];
        if (toasts.some(({ textContent }) => pattern.test(textContent ?? ''))) resolve();
      }).observe(document.body, { childList: true, subtree: true });
    });
    return { seen };
  }, text);
  return () => watcher.evaluate(({ seen }) => seen);
}

/** Fails with every rule of axe that the page breaks, and where. */
export async function expectAccessible(page: Page): Promise<void> {
  await page.locator('#kst-splash').waitFor({ state: 'detached' });
  await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8'));
  const { violations }: Pick<AxeResults, 'violations'> = await page.evaluate(async () => {
    // Contrast is judged on the finished picture, not on a dialog that is fading in.
    const ending = document.getAnimations().filter(({ effect }) => Number(effect?.getComputedTiming().endTime) <= 1000);
    await Promise.allSettled(ending.filter(({ playState }) => playState === 'running').map(({ finished }) => finished));
    // Toasts come and go, and would be caught half transparent.
    return Reflect.get(window, 'axe').run(
      { exclude: ['.toast-stack'] },
      { resultTypes: ['violations'], rules: { 'label-content-name-mismatch': { enabled: true } } },
    );
  });
  const found = violations.flatMap(({ id, nodes }) =>
    nodes
      .filter(({ html }) => id !== 'label-content-name-mismatch' || !SPOKEN_IN_OTHER_WORDS.test(html))
      .map(({ html, failureSummary }) => `${id}: ${html.slice(0, 160)} ${failureSummary}`),
  );
  expect(found, 'what axe finds').toEqual([]);
}
