/*
 * Follows one record from the workout in which it is set to the places that show it: the summary,
 * the client's card and the exercise's own page, where a goal is then added. The numbers hang
 * together: an earlier workout on 2 March had 65 kg, today's has 70 kg, and the goal is 80 kg. So
 * the gains and remainders shown later depend on the keys typed at the start.
 */
import { expect, it } from 'vitest';
import { expectAccessible, goTo, tap } from '../support/screen';
import { expectText, finishEarly, SQUAT, setUpGym, startLikeLastTime } from '../workouts/gym';

const { app, gym } = setUpGym();

it('a record is celebrated after the workout, and stands in the card and on the exercise’s page, where a goal is set', async () => {
  const { open, today, onServer } = await gym();
  const page = await open();
  await startLikeLastTime(page, today);
  await tap(page, 'wt-panel-weight');
  // Types 70 as the weight, moves on to the repetitions and types 6.
  for (const key of ['7', '0', 'next', '6']) await tap(page, `wt-key-${key}`);
  await tap(page, 'wt-set-done');
  await finishEarly(page);
  // Text of neighbouring elements comes without a separator, hence "6Новый". The anchors fix the
  // beginning and the end, while ".*" lets other words stand between the count and the exercise.
  await expectText(page.getByTestId('pws-records')).toMatch(
    new RegExp(`^1 новый рекорд.*${SQUAT}★ 70 кг × 6Новый рекорд70 кг$`),
  );
  await app.screenshot(page, 'body-records');
  await tap(page, 'summary-ok-btn');

  await goTo(page, 'Клиенты');
  await page.getByRole('button', { name: 'Мария Лебедева' }).first().click();
  await expectText(page.getByTestId('client-progress-congrats')).toContain('Рекорды: 1');
  await tap(page, 'progress-lift-bi-squat');
  // 70 − 65 = +5 kg since the first workout.
  await expectText(page.getByTestId('progress-strength-caption')).toBe(`${SQUAT}, кг — с 2 мар: +5 кг`);
  await page.getByTestId('client-progress-congrats-card').scrollIntoViewIfNeeded();
  await expectAccessible(page);
  await app.screenshot(page, 'body-strength');

  await tap(page, 'progress-open-lift');
  await page.getByTestId('exercise-progress-chart-record-1').waitFor();
  await expectText(page.getByTestId('exercise-progress-row').first()).toContain('5 марта 2026 · рекорд');
  await expectText(page.getByTestId('exercise-progress-date')).toBe('Тренировка 5 марта 2026');
  await tap(page, 'exercise-progress-goal-add');
  await page.getByTestId('bodycomp-goal-input').fill('80');
  await tap(page, 'bodycomp-goal-save');
  // 80 − 70 leaves 10 kg.
  await expectText(page.getByTestId('exercise-progress-goal')).toBe('Цель 80 кг · осталось 10 кг');
  // The array must hold exactly one goal, though that goal may have more fields than these.
  expect((await onServer()).exerciseGoals).toMatchObject([{ exerciseId: 'bi-squat', metric: 'weight', value: 80 }]);
  await page.getByTestId('bodycomp-goal-sheet').waitFor({ state: 'detached' });
  await expectAccessible(page);
  await app.screenshot(page, 'body-exercise');

  // The last row is the oldest workout. Choosing it moves the tile and the date to 2 March, where
  // the weight has nothing earlier to be compared with.
  await page.getByTestId('exercise-progress-row').last().click();
  await expectText(page.getByTestId('exercise-progress-tile-weight')).toBe('Лучший вес65 кгпервая');
  await expectText(page.getByTestId('exercise-progress-date')).toBe('Тренировка 2 марта 2026');
});
