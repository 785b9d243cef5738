/*
 * Holds the finance screens against each other and against the stored payments, reading every
 * figure from the text a coach would see. The first test seeds a long history and climbs from days
 * to months to the year, so the figures gathered at one level become the expectation for the next.
 * The second opens nearly empty books, where totals and divisors are zero, and looks for broken
 * numbers before setting a monthly goal.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { createId } from '@/core/ids/createId';
import { aClient, aContract } from '@/model/testing/samples';
import { read } from '../../backend/tests/support/steps';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { returningVisit } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goTo, tap } from '../support/screen';
import { expectText, openWithBooks, textOf } from './books';

const app = setUpJourneys();

/**
 * Each key completes a "stats-tile-" test id, so a key without a tile stops the test at its tap.
 */
const METRICS = ['received', 'workouts', 'price', 'check', 'clients', 'renewals', 'load', 'attendance'];

/** The whole numbers of a text, in their order. */
const numbersIn = (text: string) =>
  (text.match(/\d+(\s\d{3})*/g) ?? []).map((digits) => Number(digits.replace(/\D/g, '')));

/**
 * A space followed by three digits continues a number, so "20 000 ₽" gives 20000, not 20 and 0.
 */
const numbersOf = async (page: Page, testId: string) => numbersIn(await textOf(page.getByTestId(testId)));

/** Workouts, money earned and money received, as the tiles show them. */
async function tileFigures(page: Page) {
  const figure = async (key: string, place: number) => {
    const lines = await page.getByTestId(`stats-tile-${key}`).innerText();
    // Lines are split first because \s also matches a line break: "12" above "500" would otherwise
    // fuse into 12500. A missing figure becomes NaN, which spoils any sum it enters, whereas 0
    // could pass for an empty period.
    return lines.split('\n').flatMap(numbersIn)[place] ?? Number.NaN;
  };
  return {
    workouts: await figure('workouts', 0),
    earned: await figure('price', 1),
    received: await figure('received', 0),
  };
}

test('over two years the days add up to the month, the months to the year, and the money to what is stored', async () => {
  const { coach } = await seedTestBackend(app.backend, { today: '2026-03-19', clients: 12, sessions: 1500, sets: 0 });
  const page = await app.blankPage(returningVisit(coach));
  // The page must share the day the data was seeded for, and must have it before the first load,
  // since every step back below is counted from March 2026.
  await page.clock.setSystemTime(new Date('2026-03-19T13:00:00+03:00'));
  await page.goto('/');
  await goTo(page, 'Финансы');
  // Refunds count as negative and forgiven debts are left out, as no money came in for them. Both
  // end dates are included, and a period without payments gives 0, not null.
  const storedSum = async (from: string, to: string) => {
    const [row] = await app.backend.sql(
      `select round(coalesce(sum(case kind when 'refund' then -amount else amount end), 0))::int as sum from payments
       where coach_id = $1 and status = 'confirmed' and kind <> 'forgiven' and paid_at::date between $2 and $3`,
      [coach.id, from, to],
    );
    return row?.['sum'];
  };

  for (let step = 0; step < 3; step++) await tap(page, 'finance-daily-prev');
  await expectText(page, 'finance-daily-month').toBe('Декабрь 2025');
  await expectAccessible(page);
  const dayLabels = await page
    .getByTestId('finance-daily-chart')
    .getByRole('button')
    .evaluateAll((bars) => bars.map((bar) => bar.ariaLabel ?? ''));
  // The first number of a label is skipped below, the second is taken as workouts and the third as
  // money earned. A label giving 5, 3 and 6000 adds 3 workouts and 6000 roubles.
  const days = dayLabels.map(numbersIn);
  const [workouts, earned = 0] = await numbersOf(page, 'finance-daily-total');
  expect(sumOf(days, ([, ofDay = 0]) => ofDay)).toBe(workouts);
  // Each day is shown to the rouble, so each may be half a rouble off.
  expect(Math.abs(sumOf(days, ([, , ofDay = 0]) => ofDay) - earned)).toBeLessThanOrEqual(days.length / 2);

  await tap(page, 'finance-view-stats');
  await page.getByTestId('stats-plan').waitFor();
  await expectAccessible(page);
  // Statistics open on the current month, not on the December left open in the daily view. Two
  // steps reach January 2026, so the loop, which steps before it reads, collects December 2025
  // first and January 2025 last.
  for (let step = 0; step < 2; step++) await tap(page, 'stats-prev');
  const months = [];
  for (let step = 0; step < 12; step++) {
    await tap(page, 'stats-prev');
    months.push(await tileFigures(page));
  }
  await expectText(page, 'stats-period-title').toBe('Январь 2025');
  expect(months[0]).toEqual({ workouts, earned, received: await storedSum('2025-12-01', '2025-12-31') });

  await tap(page, 'stats-kind-year');
  // The switch to years starts from the current year again, so a single step back gives 2025.
  await tap(page, 'stats-prev');
  const year = await tileFigures(page);
  // Without this floor, empty months would add up to an empty year and the sums below would prove
  // nothing.
  expect(year.workouts).toBeGreaterThan(300);
  expect(year.received).toBe(await storedSum('2025-01-01', '2025-12-31'));
  expect(sumOf(months, (month) => month.workouts)).toBe(year.workouts);
  // Twelve months, each rounded by up to half a rouble, may differ from the year by 6. Workouts
  // are whole and must match exactly.
  expect(Math.abs(sumOf(months, (month) => month.earned) - year.earned)).toBeLessThanOrEqual(months.length / 2);
  expect(Math.abs(sumOf(months, (month) => month.received) - year.received)).toBeLessThanOrEqual(months.length / 2);

  await tap(page, 'stats-kind-custom');
  await tap(page, 'stats-range');
  // One day past the page's today, which is enough to be refused.
  await page.getByTestId('stats-range-to').fill('2026-03-20');
  await page.getByText('За будущие дни статистики ещё нет.').waitFor();
  await tap(page, 'stats-preset-all');
  await tap(page, 'stats-range-apply');
  await expect.poll(async () => (await tileFigures(page)).received).toBe(await storedSum('2000-01-01', '2026-03-19'));

  await tap(page, 'stats-my-totals');
  await tap(page, 'totals-metric-received');
  await page.getByTestId('totals-chart').getByRole('button', { name: 'Декабрь 2025' }).click();
  // The list must hold exactly one number, so a year or a second figure in the same element would
  // fail here.
  expect(await numbersOf(page, 'totals-chart-value')).toEqual([months[0]?.received]);
  await expectAccessible(page);
  await tap(page, 'totals-back');
  await page.locator('[data-testid="stats-my-totals"]:focus').waitFor();
});

test('a coach who has only just begun sees words where figures are missing, and sets a goal', async () => {
  const anna = aClient({ id: createId('c') });
  const { page, coach } = await openWithBooks(app, {
    clients: [anna],
    activeContracts: [aContract({ id: createId('ac'), clientId: anna.id, priceSnapshot: 0 })],
  });
  // "не число" is how Russian number formatting writes NaN. Minus zero is caught with a hyphen or
  // a true minus sign.
  const expectNoBrokenFigure = async () =>
    expect(await page.getByTestId('finance-screen').innerText()).not.toMatch(
      /NaN|undefined|Infinity|∞|не число|[-−]0\b/,
    );
  await goTo(page, 'Финансы');
  await expectText(page, 'finance-daily-clients').toBe('Тренировок не было');
  await expectNoBrokenFigure();

  await tap(page, 'finance-view-stats');
  await expectText(page, 'stats-why').toBe('Первый месяц в приложении — сравнения появятся со следующего.');
  await expectText(page, 'stats-chart').toContain('Пока нет данных');
  expect(await page.getByTestId('stats-prev').isDisabled()).toBe(true);
  // The month comes last, so the screen is back on the period for which the goal is set below.
  for (const kind of ['week', 'year', 'custom', 'month']) {
    await tap(page, `stats-kind-${kind}`);
    for (const metric of METRICS) {
      await tap(page, `stats-tile-${metric}`);
      await expectNoBrokenFigure();
    }
  }

  await tap(page, 'stats-goal-edit');
  await tap(page, 'stats-goal-save');
  await page.getByText('Укажите сумму.').waitFor();
  // The dot separates thousands here: the goal must become 120 000, not 120.
  await page.getByTestId('stats-goal-input').fill('120.000');
  await tap(page, 'stats-goal-save');
  await expectText(page, 'stats-plan-left').toBe('Осталось 120 000 ₽ за 26 дней');
  // The goal has to be on the server before the reload, or the reload could overtake its save.
  await expect.poll(() => read(coach, 'coach_month_goals')).toMatchObject([{ amount: 120_000 }]);

  await page.reload();
  await goTo(page, 'Финансы');
  await expectText(page, 'stats-plan-received').toBe('Получено 0 ₽ из 120 000 ₽');
});
