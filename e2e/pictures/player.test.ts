/*
 * Watches the exercise player from outside: whether it draws at all, which shot it shows and what
 * colours reach the canvas. Drawing is measured by counting canvas calls over a few frames, so a
 * count of zero means the player has stopped itself. One test plays the animation and hides it in
 * two ways; the other two ask for reduced motion, which leaves still shots to step through or to
 * inspect pixel by pixel.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openAsCoach } from '../support/coach';
import { drag, pointOf } from '../support/finger';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, tap } from '../support/screen';
import { openProfile } from '../support/settings';
import type { Visit } from '../support/visit';

const app = setUpJourneys();

async function openExercise(name: string, visit: Visit) {
  const page = await openAsCoach(app, visit);
  await openProfile(page, 'profile-exercises-row');
  await page.getByTestId('ex-row').filter({ hasText: name }).first().click();
  const canvas = page.getByTestId('exercise-animation').locator('canvas');
  await canvas.waitFor();
  return { page, canvas };
}

const expectStep = (page: Page, label: string) =>
  expect
    .poll(() => page.getByTestId('exercise-animation').locator('[aria-current]').getAttribute('aria-label'))
    .toBe(label);

/** How many pictures the player draws during a few frames of the display. Each begins with one gradient. */
const picturesDrawn = (page: Page) =>
  page.evaluate(async () => {
    // The method is replaced on the prototype, so a context that the player created earlier is
    // counted too.
    const { prototype } = CanvasRenderingContext2D;
    const original = prototype.createLinearGradient;
    let count = 0;
    // Not an arrow function: "this" must be the context the player draws on, to be passed to the
    // real method.
    prototype.createLinearGradient = function (...ends) {
      count++;
      return original.apply(this, ends);
    };
    for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
    // Restored after each count, or repeated polls would wrap one wrapper in another.
    prototype.createLinearGradient = original;
    return count;
  });

const setHidden = (page: Page, hidden: boolean) =>
  page.evaluate((value) => {
    // The browser itself still considers the page visible and goes on delivering frames, so the
    // player must react to the event and the property. Without "configurable" the second call
    // could not change the value back.
    Object.defineProperty(document, 'hidden', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, hidden);

it('the animation plays sharply, and only while it can be seen', async () => {
  const { page, canvas } = await openExercise('Румынская тяга', {
    context: { deviceScaleFactor: 3, viewport: { width: 390, height: 440 } },
  });
  expect(await canvas.evaluate((shown: HTMLCanvasElement) => shown.width / shown.clientWidth)).toBe(3);
  await expect.poll(() => picturesDrawn(page)).toBeGreaterThan(0);
  await page.getByTestId('exercise-animation-cue').getByText('Гриф скользит вдоль ног').waitFor({ timeout: 60_000 });

  await setHidden(page, true);
  expect(await picturesDrawn(page)).toBe(0);
  await setHidden(page, false);
  expect(await picturesDrawn(page)).toBeGreaterThan(0);

  // The low viewport of 440 leaves no room for both, so bringing this block into view pushes the
  // canvas out.
  await page.getByTestId('ex-card-usage').evaluate((below) => below.scrollIntoView());
  await expect.poll(() => picturesDrawn(page)).toBe(0);
  // Announcing a visible page must not restart the drawing while the canvas is still scrolled
  // away.
  await setHidden(page, false);
  expect(await picturesDrawn(page)).toBe(0);
  await canvas.scrollIntoViewIfNeeded();
  await expect.poll(() => picturesDrawn(page)).toBeGreaterThan(0);
});

it('with less motion the shots stand still, and dots and swipes go through them', async () => {
  const { page, canvas } = await openExercise('Становая тяга сумо', {
    theme: 'soft-mint',
    context: { reducedMotion: 'reduce' },
  });
  const muscles = page.getByTestId('exercise-animation-notes').getByRole('listitem');
  await expect
    .poll(async () => (await muscles.allTextContents()).slice(0, 3))
    .toEqual(['Ягодичные', 'Квадрицепсы', 'Приводящие']);
  await expectAccessible(page);
  await expect.poll(() => picturesDrawn(page)).toBe(0);

  // Test ids count from 0 and labels from 1, so step 2 is "Шаг 3".
  await tap(page, 'exercise-animation-step-2');
  await expectStep(page, 'Шаг 3: Траектория');
  await app.screenshot(page, 'technique-animation');
  const swipe = async (right: number) => {
    const from = await pointOf(canvas);
    await drag(page, from, { x: from.x + right, y: from.y });
  };
  await swipe(80);
  await expectStep(page, 'Шаг 2: Стойка');
  expect(await canvas.getAttribute('aria-label')).toBe('Анимация техники упражнения, вид спереди');
  // Too short to count as a swipe. Had it moved on to shot 3, the next swipe would end on shot 2
  // instead of 1.
  await swipe(-30);
  await swipe(80);
  await expectStep(page, 'Шаг 1: Общий план');
  // Going back from the first shot wraps round to the last.
  await swipe(80);
  await expectStep(page, 'Шаг 4: Спина');
});

it('the stretched calf of the rear leg lights up', async () => {
  const { canvas } = await openExercise('Растяжка икры у стены', { context: { reducedMotion: 'reduce' } });
  const redPixels = await canvas.evaluate((shown: HTMLCanvasElement) => {
    const pixels = shown.getContext('2d')?.getImageData(0, 0, shown.width, shown.height).data ?? [];
    // Each pixel takes four values, red first and green next. The limit on green keeps white and
    // other light colours out: 220, 60, 60 counts, 255, 255, 255 does not.
    return [...pixels].filter((red, index) => index % 4 === 0 && red > 200 && (pixels[index + 1] ?? 0) < 120).length;
  });
  expect(redPixels).toBeGreaterThan(10);
});
