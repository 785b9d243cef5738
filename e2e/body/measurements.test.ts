/*
 * Takes one client's measurements through their whole life in the coach's card: refused input, two
 * dates with photos, the comparison, an edit and a removal. The steps build on each other, since
 * later sums and file counts follow from what was saved before. Results are checked both on the
 * screen and in the backend, where rows and photo files are polled separately, because a photo has
 * to go together with the measurement or slot that held it.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { NO_PICTURE, pictureFile } from '../exercises/pictures';
import { setUpJourneys } from '../support/journeys';
import { button, tap } from '../support/screen';
import { expectText, measuredClient } from './measuredClient';

const app = setUpJourneys();

/**
 * Without a file it draws a picture and waits for the slot's remove button, the sign that the
 * photo was taken in. A file from the caller gets no such wait, as the test passes one that must
 * be refused.
 */
async function pickPhoto(page: Page, angle: string, file?: typeof NO_PICTURE): Promise<void> {
  // The wait for the chooser begins together with the tap; begun after it, it could miss the
  // event.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), tap(page, `measure-slot-pick-${angle}`)]);
  await chooser.setFiles(file ?? (await pictureFile(page, 300, 400)));
  if (!file) await page.getByTestId(`measure-slot-remove-${angle}`).waitFor();
}

/**
 * Fits only a save that succeeds, because it waits for the sheet to go. The refused save in the
 * test taps the button directly.
 */
async function save(page: Page): Promise<void> {
  await tap(page, 'measure-save');
  await page.getByTestId('measure-sheet').waitFor({ state: 'detached' });
}

const photo = (angle: string) => expect.stringMatching(new RegExp(`^${angle}-\\w+\\.jpg$`));

it('measurements with photos on two dates are compared, and one goes with its files', async () => {
  const { openCard, stored, storedFiles, seen } = await measuredClient(app);
  const page = await openCard();
  await tap(page, 'measure-section-add');
  // Both fields are wrong at once, a date after the page's 5 March 2026 and a number with two
  // commas, so a single tap has to bring both messages.
  await page.getByTestId('measure-date').fill('2026-12-20');
  await page.getByTestId('measure-field-waistCm').fill('78,5,5');
  await tap(page, 'measure-save');
  await page.getByText('Введите число').waitFor();
  await page.getByText('Не позже').waitFor();
  await page.getByTestId('measure-date').fill('2026-01-04');
  await page.getByTestId('measure-field-waistCm').fill('78,5');
  await tap(page, 'measure-guide-open');
  await page.getByTestId('measure-guide-figure-female').waitFor();
  await seen(page, 'guide');
  await tap(page, 'measure-guide-back');
  await pickPhoto(page, 'back', NO_PICTURE);
  await expectText(page.getByTestId('measure-photo-error')).toContain('Не удалось прочитать');
  await pickPhoto(page, 'front');
  await pickPhoto(page, 'side');
  await seen(page, 'measure-form');
  await save(page);

  await tap(page, 'measure-screen-add');
  // The date is left as the form offers it, which is the page's today: the row read at the end has
  // 2026-03-05.
  await page.getByTestId('measure-field-waistCm').fill('75');
  await pickPhoto(page, 'front');
  await save(page);
  // 75 − 78,5 = −3,5.
  await expectText(page.getByTestId('measure-hero-delta')).toBe('▼ −3,5 см с прошлого');
  // January's front and side and March's front make three.
  await storedFiles().toHaveLength(3);

  await tap(page, 'measure-compare-open');
  await page.locator('img[data-testid="measure-compare-photo-to"]').waitFor();
  await expectText(page.getByTestId('measure-compare-period')).toBe('За 2 месяца — с 4 января по 5 марта');
  await expectText(page.getByTestId('measure-compare-waistCm')).toBe('Талия−3,5 см78,5 → 75,0');
  // Only January has a photo from the side, so the later half of the comparison must say that it
  // has none.
  await tap(page, 'measure-compare-angle-side');
  await expectText(page.getByTestId('measure-compare-none-to')).toBe('Нет фото сбоку');
  await seen(page, 'compare');
  await page.keyboard.press('Escape');
  await page.getByTestId('measure-compare').waitFor({ state: 'detached' });
  await seen(page, 'measurements');

  // The last button belongs to the older measurement, January's, the one that has a side photo to
  // remove.
  await button(page, 'Изменить замер').last().click();
  await tap(page, 'measure-slot-remove-side');
  await save(page);
  await storedFiles().toEqual([photo('front'), photo('front')]);

  await button(page, 'Удалить замер').last().click();
  await tap(page, 'confirm-modal-confirm-btn');
  // The casts give a plain string and a number to compare with. January's row is gone and March's
  // is untouched.
  await stored('measured_on::text, waist_cm::float', 'body_measurements').toEqual([
    { measured_on: '2026-03-05', waist_cm: 75 },
  ]);
  await storedFiles().toEqual([photo('front')]);
});
