/*
 * Checks what a client sees of her street as sessions are added behind the open page. The first
 * visit stores the state in localStorage without a scene; each later reload compares it with the
 * new sessions and opens a dialog, for a new piece or for a crack. The order matters, since every
 * step starts from what the previous one left remembered.
 */
import { expect, it } from 'vitest';
import { newSession } from '../../backend/tests/support/people';
import { setUpJourneys } from '../support/journeys';
import { tap } from '../support/screen';
import { expectText, measuredClient } from './measuredClient';

const app = setUpJourneys();

it('the street shows a new piece once, and a missed session as a crack', async () => {
  const { coach, anna, openAsAnna, seen } = await measuredClient(app);
  const session = (date: string, status = 'done') => newSession(coach, anna.card, { date, status });
  await session('2026-02-25');
  await session('2026-03-02');
  const page = await openAsAnna();
  const scene = page.getByTestId('street-build-scene');
  // Gives undefined until the entry is written, which the poll sits out.
  const rememberedPieces = () =>
    expect.poll(() =>
      page.evaluate(() => Object.entries(localStorage).find(([key]) => key.includes('seen-street'))?.[1]),
    );

  // Last week had no miss, which brought two pieces more. A first visit only takes note of the street.
  await expectText(page.getByTestId('client-street-line')).toBe('Дом №1 · деталь 4 из 60');
  // Two sessions done and two extra pieces make 4. This wait also comes before the single count of
  // the scene below, which would not wait by itself.
  await rememberedPieces().toContain('"placed":4');
  expect(await scene.count()).toBe(0);
  await page.getByTestId('client-street').scrollIntoViewIfNeeded();
  await seen(page, 'street-card');

  await session('2026-03-03');
  await page.reload();
  await page.getByRole('dialog', { name: 'Новая деталь вашего дома' }).waitFor();
  expect(await page.locator('#kst-splash').count(), 'the scene waits for the splash').toBe(0);
  // Polled because the view may still be moving towards this frame.
  await expect.poll(() => scene.getAttribute('viewBox')).toBe('60 50 480 352');
  await tap(page, 'street-build-ok');

  await session('2026-03-04', 'no_show');
  // Set before the reload, so that the scene starts without motion and one reading of its frame is
  // enough.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.reload();
  await page.getByRole('dialog', { name: 'Тренировка пропущена' }).waitFor();
  expect(await scene.getAttribute('viewBox')).toBe('60 50 480 352');
  expect(await scene.locator('[data-crack]').count()).toBe(1);
  await seen(page, 'street-crack');
  await tap(page, 'street-build-ok');
  await expectText(page.getByTestId('client-street')).toContain('награда сгорела');
  await rememberedPieces().toContain('"cracked":4');
});
