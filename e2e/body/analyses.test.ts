/*
 * Drives the body composition screens in a real page and checks both what they show and what the
 * database holds. One journey takes printed sheets through recognition, correction and saving to
 * the chart, a goal and deletion. Another feeds the form files that fail in different ways and
 * then an upload that breaks off. The last stores two hundred analyses directly and walks the
 * chart over them. Each journey gets its own client, card opener and stored-row checks from
 * measuredClient.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import { add, insert, must } from '../../backend/tests/support/steps';
import { pictureFile } from '../exercises/pictures';
import { setUpJourneys } from '../support/journeys';
import { tap } from '../support/screen';
import { expectText, measuredClient } from './measuredClient';
import { ENGLISH_SHEET, LONG_REPORT, locked, pdfFile, printed, RUSSIAN_SHEET, SCAN } from './sheets';

const app = setUpJourneys();

const field = (page: Page, key: string) => page.getByTestId(`bodycomp-field-${key}`);
/**
 * The file is set on the input itself, with no file dialog, and replaces the one before, so a
 * journey can attach several in turn.
 */
const attach = (page: Page, file: ReturnType<typeof pdfFile>) =>
  page.getByTestId('bodycomp-file-input').setInputFiles(file);

it('analyses are read from PDFs, corrected, saved, and shown against their norm and a goal', async () => {
  const { openCard, stored, storedFiles, seen } = await measuredClient(app);
  const page = await openCard();
  const requests: string[] = [];
  // Listening starts once the card is open, so the list holds what the form itself asks for.
  page.on('request', (request) => requests.push(request.url()));
  await tap(page, 'bodycomp-section-add');
  await tap(page, 'bodycomp-save');
  await expectText(page.getByTestId('bodycomp-form-error')).toBe('Впишите хотя бы один показатель');
  // Opening the form and having an empty one refused must not fetch the PDF code.
  expect(requests.filter((url) => url.includes('/assets/pdf'))).toEqual([]);

  await attach(page, pdfFile(await printed(page, RUSSIAN_SHEET)));
  await expectText(page.getByTestId('bodycomp-recog')).toBe(
    'Распознано 7 из 8 показателей · по частям тела: 6 — проверьте и сохраните',
  );
  // The eighth value, which the sheet did not give, is marked as missing and has to be typed. 70
  // is outside 1 to 30 and is refused, 7 goes through.
  await page.getByTestId('bodycomp-missing-visceralFatLevel').waitFor();
  await seen(page, 'analysis-read');
  await field(page, 'visceralFatLevel').fill('70');
  await tap(page, 'bodycomp-save');
  await page.getByText('От 1 до 30').waitFor();
  await field(page, 'visceralFatLevel').fill('7');
  await tap(page, 'bodycomp-save');
  await expectText(page.getByTestId('bodycomp-hero-value')).toBe('29,6 %');

  await tap(page, 'bodycomp-screen-add');
  await attach(page, pdfFile(await printed(page, ENGLISH_SHEET)));
  await expectText(page.getByTestId('bodycomp-recog')).toContain('8 из 8');
  // A typed value replaces the one that was read, and a decimal comma is accepted.
  await field(page, 'weightKg').fill('66,75');
  await tap(page, 'bodycomp-save');
  // The casts give plain numbers and date text to compare. closeTo with zero digits allows a
  // difference of less than 0.5, so a weight rounded to one decimal still passes. The second sheet
  // has no values by body part, and these are stored as null rather than zero.
  await stored(
    'measured_on::text, device, weight_kg::float, water_percent::float, lean_left_arm_kg::float, fat_left_arm_kg::float',
    'body_composition_analyses',
  ).toEqual([
    {
      measured_on: '2026-02-03',
      device: 'InBody 770',
      weight_kg: 68.4,
      water_percent: 51.5,
      lean_left_arm_kg: 2.36,
      fat_left_arm_kg: 1.5,
    },
    {
      measured_on: '2026-02-24',
      device: 'Tanita MC-780MA',
      weight_kg: expect.closeTo(66.75, 0),
      water_percent: 53.1,
      lean_left_arm_kg: null,
      fat_left_arm_kg: null,
    },
  ]);
  await storedFiles().toHaveLength(2);

  // The first analysis showed 29,6 %, so a change of −2,2 puts the second near 27,4 %. Points run
  // from old to new: point 0 lies above the norm and point 1 within it.
  await expectText(page.getByTestId('bodycomp-hero-delta')).toBe('▼ −2,2 с прошлого');
  expect(await page.getByTestId('bodycomp-chart-point-0').getAttribute('data-zone')).toBe('above');
  expect(await page.getByTestId('bodycomp-chart-point-1').getAttribute('data-zone')).toBe('normal');
  await tap(page, 'bodycomp-goal-add');
  // A goal outside 1 to 70 is refused and the sheet stays open, so the next value goes into the
  // same input.
  await page.getByTestId('bodycomp-goal-input').fill('-1');
  await tap(page, 'bodycomp-goal-save');
  await page.getByText('Цель — число от 1 до 70 %').waitFor();
  await seen(page, 'goal');
  await page.getByTestId('bodycomp-goal-input').fill('22,5');
  await tap(page, 'bodycomp-goal-save');
  await stored('value::float', 'body_composition_goals').toEqual([{ value: 22.5 }]);
  await page.getByTestId('bodycomp-goal-sheet').waitFor({ state: 'detached' });
  await expectText(page.getByTestId('bodycomp-chart-goal-label')).toBe('цель 22,5 %');
  await seen(page, 'composition');

  // Whole rows are read, so a change in any column would show in the comparison below.
  const goals = () => app.backend.sql('select * from body_composition_goals');
  const [goal] = await goals();
  await tap(page, 'bodycomp-chart-goal-edit');
  await tap(page, 'bodycomp-goal-save');
  // The sheet closes before the row is read again, otherwise the comparison could run ahead of the
  // save.
  await page.getByTestId('bodycomp-goal-sheet').waitFor({ state: 'detached' });
  expect(await goals(), 'saved without a change').toEqual([goal]);
  await tap(page, 'bodycomp-chart-goal-edit');
  await tap(page, 'bodycomp-goal-remove');
  await tap(page, 'confirm-modal-confirm-btn');
  await stored('value', 'body_composition_goals').toEqual([]);
  await page.getByRole('button', { name: 'Удалить анализ' }).first().click();
  await tap(page, 'confirm-modal-confirm-btn');
  // Deleting an analysis takes its file along: two were stored, one is left.
  await storedFiles().toHaveLength(1);

  await tap(page, 'bodycomp-segments-open');
  await tap(page, 'segment-tissue-fat');
  // 1,50 is the left arm's fat from the first sheet. The second had none, so the analysis that was
  // deleted is the second.
  await expectText(page.getByTestId('segment-value-left')).toBe('1,50 кг');
  await seen(page, 'segments');
});

it('a file that cannot be read says why, a failed upload can be tried again, and what was typed stays', async () => {
  const { openCard, stored } = await measuredClient(app);
  const page = await openCard();
  const sheet = await printed(page, ENGLISH_SHEET);
  await tap(page, 'bodycomp-section-add');
  // Typed before any file is attached; the loop checks after each one that recognition has not
  // overwritten it.
  await field(page, 'muscleMassKg').fill('30,5');
  app.expectErrors(/body-composition-photo/, /body-composition-pdfs/);

  // Neighbouring entries expect different messages, so text left over from the previous file
  // cannot satisfy the next check. The two that end in InvalidPDFException, a sheet cut in half
  // and plain text under a PDF's name, are therefore kept apart.
  for (const [file, said] of [
    [pdfFile(await printed(page, SCAN)), /в PDF нет текста — сфотографируйте лист/],
    [pdfFile(sheet.subarray(0, sheet.length / 2)), /ошибка чтения — InvalidPDFException/],
    [pdfFile(locked(sheet)), /ошибка чтения — PasswordException/],
    [pdfFile(Buffer.from('Вес 70 кг')), /ошибка чтения — InvalidPDFException/],
    [await pictureFile(page), /Распознавание фото на этом сервере не подключено/],
    [await pictureFile(page, 1111, 777), /Распознано 4 из 8/],
    [pdfFile(await printed(page, LONG_REPORT)), /Распознано 1 из 8/],
  ] as const) {
    await attach(page, file);
    await expectText(page.getByTestId('bodycomp-recog')).toMatch(said);
    expect(await field(page, 'muscleMassKg').inputValue()).toBe('30,5');
  }

  // The upload alone is cut off; other requests still get through.
  await page.route('**/body-composition-pdfs/**', (route) => route.abort());
  await tap(page, 'bodycomp-save');
  await expectText(page.getByTestId('bodycomp-save-error')).toMatch(
    /^Не удалось сохранить анализ\. Проверьте интернет/,
  );
  await page.unrouteAll();
  await tap(page, 'bodycomp-save');
  // Exactly one row is expected, so the failed attempt has left none behind. The typed 30,5 is in
  // it, and a weight that nobody gave stays null.
  await stored('muscle_mass_kg::float, bmi::float, weight_kg', 'body_composition_analyses').toEqual([
    { muscle_mass_kg: 30.5, bmi: 22.5, weight_kg: null },
  ]);
});

it('the chart takes one point, equal values and two hundred points, by mouse and by keyboard', async () => {
  const { coach, anna, openCard, stored, seen } = await measuredClient(app);
  // One analysis a week from 2022-05-05, the last on 2026-02-19, before the client's own on
  // 2026-03-01. Fat is rounded to one decimal: week 0 gives 340 / 10 = 34, week 1 gives 341 / 10 =
  // 34.1.
  const rows = Array.from({ length: 199 }, (_, week) => ({
    id: crypto.randomUUID(),
    ...anna.card,
    measured_on: addDays('2022-05-05', 7 * week),
    fat_percent: Math.round(340 - week / 2 + 8 * Math.sin(week / 5)) / 10,
    muscle_mass_kg: 26,
  }));
  await must(insert(coach, 'body_composition_analyses', rows));
  await add(anna, 'body_composition_analyses', {
    ...anna.card,
    added_by: 'client',
    measured_on: '2026-03-01',
    fat_percent: 23,
    weight_kg: 60,
  });
  const page = await openCard({ device: 'desktop', theme: 'soft-mint' });
  await expectText(page.getByTestId('bodycomp-last')).toBe('Последний анализ — 1 мар · загрузил клиент');
  // count skips nulls, so one row of the two hundred carries the seen mark once the card has been
  // opened.
  await stored('count(coach_seen_at)::int', 'body_composition_analyses').toEqual([{ count: 1 }]);

  await tap(page, 'bodycomp-open');
  const chart = page.getByRole('group', { name: 'Жировая масса: 200 точек' }).last();
  // Bound to the locator, so each call makes a fresh assertion on the current text.
  const hero = expectText.bind(null, page.getByTestId('bodycomp-hero-value'));
  await page.getByTestId('bodycomp-chart').waitFor();
  await seen(page, 'chart-200');
  // A click by the left edge picks the oldest point. The keys go on from there: one step right is
  // week 1, and End is the client's 23.
  await chart.click({ position: { x: 2, y: 60 } });
  await hero().toBe('34,0 %');
  await chart.press('ArrowRight');
  await hero().toBe('34,1 %');
  await chart.press('End');
  await hero().toBe('23,0 %');

  // Muscle mass is 26 in all the rows that have it, so the chart has no spread of values to scale
  // by.
  await tap(page, 'bodycomp-tile-muscleMassKg');
  await tap(page, 'bodycomp-period-3');
  await hero().toBe('26,0 кг');
  await app.screenshot(page, 'body-chart-equal');
  // Weight is in the client's row alone, which leaves one point and no span of dates to place it
  // along. Its position is polled because a plain attribute read would not wait for the redraw.
  await tap(page, 'bodycomp-tile-weightKg');
  await expect.poll(() => page.getByTestId('bodycomp-chart-point-0').getAttribute('cx')).toBe('155');
  await app.screenshot(page, 'body-chart-one');
});
