/*
 * Checks the export from end to end: a bundle of records becomes export data, then a workbook
 * model, then bytes, which an independent reader opens again. Most expectations look for a cell's
 * content on a named sheet and not for its place, so a layout may move without breaking them.
 * Where the rule lies in the data or in the layout, a test stops earlier and looks at the export
 * data or the model itself. The helpers below are shared and keep no state between tests.
 */
import readWorkbook from 'read-excel-file/node';
import { expect, test } from 'vitest';
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { writeWorkbook } from '@/export/xlsx/writeWorkbook';
import { packageSummary } from '@/model/client-app/homeSummary';
import { buildExportData, type ExportData } from '@/model/export/exportData';
import { EXPORT_SECTION_IDS, exportSectionSummary, exportSectionsWithData } from '@/model/export/exportSections';
import type { ExportBundle } from '@/model/export/exportSource';
import { aBundle } from '@/model/testing/clientBundle';
import { aContract, anAnalysis, anExercise, aPayment, aProgramPurchase, aSession } from '@/model/testing/samples';
import { afterTrainings, type Training } from '@/model/testing/trainings';
import { emptyClientWorkout } from '@/model/workouts/client/composeClientWorkout';
import { buildWorkbookModel } from './workbookModel';

/**
 * The period ends on 2026-03-31 in every test and has no beginning unless one is given. The fields
 * come last in the bundle, so they win over the sample values.
 */
function dataOf(fields: Partial<ExportBundle>, from: string | null = null): ExportData {
  const options = { from, to: '2026-03-31', clientName: 'Анна', coachName: 'Алексей', exportedAt: '2026-03-31T00:30' };
  return buildExportData({ ...aBundle(), clientId: 'c1', ...fields }, options);
}

/** The cells of every sheet, as a reader that we did not write sees them. */
async function cellsOf(data: ExportData): Promise<Record<string, unknown[]>> {
  // Only sections with data get a sheet, so a test has to supply something for the sheet that it
  // reads; otherwise its name is missing from the result.
  const model = buildWorkbookModel(data, exportSectionsWithData(data));
  const bytes = await writeWorkbook(model, { logoPng: null, createdAt: '2026-03-30T21:30:00.000Z' });
  const sheets = await readWorkbook(Buffer.from(bytes));
  // Flattening drops the empty cells but keeps the order of reading, so a value directly follows
  // the label to its left.
  return Object.fromEntries(
    sheets.map(({ sheet, data: rows }) => [sheet, rows.flat().filter((cell) => cell !== null)]),
  );
}

function trained(...trainings: readonly Training[]): Partial<ExportBundle> {
  const { sessions, exerciseExecutions, workoutSets } = afterTrainings(...trainings);
  return { sessions, exerciseExecutions, workoutSets, exercises: [anExercise()] };
}

// The third case ends in the first half of a surrogate pair, the same half with which the emoji of
// the second case begins: alone it has to go, as part of a pair it has to stay. A cell of a
// workbook holds at most 32,767 characters, so the last text is cut there.
test.each([
  ['a formula', '=СУММ(A1:A9)', '=СУММ(A1:A9)'],
  ['markup and emoji', '+"<b>&amp; 🦵 @', '+"<b>&amp; 🦵 @'],
  ['what XML forbids', 'ко\u000bле\u0000но\ud83e\uffff', 'колено'],
  ['more than a cell holds', 'я'.repeat(40_000), 'я'.repeat(32_767)],
])('a note with %s is read back as text', async (_, healthNotes, expected) => {
  const { Здоровье: cells } = await cellsOf(dataOf({ healthNotes }));
  expect(cells).toContain(expected);
});

test('a period leaves out what lies before it, and a forgiven debt is not money paid', async () => {
  // One payment lies a day before the period and one on its first day, which shows that the first
  // day belongs to it.
  const payments = [
    aPayment({ id: 'early', amount: 1000, paidAt: '2026-02-28' }),
    aPayment({ id: 'paid', amount: 2500.5, paidAt: '2026-03-01' }),
    aPayment({ id: 'forgiven', amount: 700, paidAt: '2026-03-02', kind: 'forgiven' }),
  ];
  const { Финансы: cells = [] } = await cellsOf(dataOf({ payments }, '2026-03-01'));
  // A date without a time is midnight in UTC here, so a shift by the local time zone would fail.
  expect(cells).toContainEqual(new Date('2026-03-01'));
  expect(cells).not.toContain(1000);
  // The total stands right after its label. With the forgiven debt it would be 3200.5, with the
  // early payment 3500.5.
  expect(cells[cells.indexOf('Итого') + 1]).toBe(2500.5);
});

test('what was paid beyond a package and bought a program stands under no package, and the program is listed', async () => {
  // The first two payments make up the price of 20,000 exactly, so the third, of 3900, is wholly
  // beyond it.
  const paid = (id: string, paidAt: string, amount: number) => aPayment({ id, paidAt, amount, contractId: 'k1' });
  const fields = {
    contracts: [aContract({ id: 'k1', priceSnapshot: 20_000 })],
    payments: [
      paid('half', '2026-03-01', 10_000),
      paid('rest', '2026-03-02', 10_000),
      paid('more', '2026-03-03', 3900),
    ],
  };
  const packages = (data: ExportData) => data.payments.map(({ packageNo }) => packageNo);
  // Without a purchase to explain it, the surplus stays with the package.
  expect(packages(dataOf(fields))).toEqual([1, 1, 1]);
  // The purchase has the price and the day of the third payment, and that alone takes the payment
  // out of the package.
  const programPurchases = [aProgramPurchase({ programName: 'Сила', price: 3900, createdAt: '2026-03-03T12:00:00Z' })];
  const data = dataOf({ ...fields, programPurchases });
  expect(packages(data)).toEqual([1, 1, null]);
  const { Финансы: cells } = await cellsOf(data);
  expect(cells).toContain('Программа «Сила»');
});

test.each([
  ['2026-01-18', '18.01'],
  ['2025-01-18', '18.01.25'],
])('a short date of %s reads %s', async (measuredOn, expected) => {
  // The second analysis is the same in both cases and later, so the date under test is that of the
  // earlier one. The year is written only when it differs from the year of the export.
  const bodyCompositionAnalyses = [measuredOn, '2026-03-01'].map((day) =>
    anAnalysis({ id: day, measuredOn: day, weightKg: 70 }),
  );
  const { Обзор: cover, Здоровье: health } = await cellsOf(dataOf({ bodyCompositionAnalyses }));
  expect(cover).toContain(expected);
  expect(health).toContain(`на ${expected}`);
});

// The first case adds up two packages, 16 + 2 = 18, and names both; the second has one and also
// tells when it ends.
test.each([
  [[aContract({ id: 'k1', sessionsLeft: 16 }), aContract({ id: 'k2', sessionsLeft: 2 })], 18, 'в пакетах № 1, 2'],
  [[aContract({ sessionsLeft: 2, expiryDate: '2026-04-05' })], 2, 'в пакете № 1, до 05.04.2026'],
  [[], 0, 'действующего пакета нет'],
])('what is left is what the home screen says (%#)', async (contracts, left, note) => {
  const bundle = aBundle({ contracts });
  // The number is checked against the home screen's own summary of the same bundle, so the two
  // cannot drift apart unnoticed.
  expect(packageSummary(bundle, '2026-03-31').left).toBe(left);
  // The payment gives the finance sheet something to show even in the case without a contract.
  const { Финансы: cells = [] } = await cellsOf(dataOf({ ...bundle, payments: [aPayment({ paidAt: '2026-03-01' })] }));
  expect(cells).toContain(note);
  expect(cells).toContain(left);
});

test('an own workout counts once it is begun', () => {
  // The two workouts differ only in their id and in having a start, so just the second may be
  // counted.
  const planned = emptyClientWorkout('planned', 'c1', '2026-03-05');
  const clientWorkouts = [planned, { ...planned, id: 'begun', startedAt: '2026-03-05T08:00:00Z' }];
  expect(dataOf({ clientWorkouts }).workouts.own).toBe(1);
});

test('a client who has only trained alone has no attendance', async () => {
  const clientWorkouts = [{ ...emptyClientWorkout('own', 'c1', '2026-03-05'), startedAt: '2026-03-05T08:00:00Z' }];
  const { Обзор: cover } = await cellsOf(dataOf({ clientWorkouts }));
  expect(cover).toContain('—');
});

test('the strength of a past period is that of its end', () => {
  // From 50 at the beginning to 60 on 30 March is a rise of 20 percent. The 100 of 6 April comes
  // after the period and must not raise it.
  const lifted = { '2026-02-02': 50, '2026-02-09': 50, '2026-03-02': 55, '2026-03-30': 60, '2026-04-06': 100 };
  const trainings = Object.entries(lifted).map(([date, weight]) => ({ session: { date }, sets: [{ weight }] }));
  expect(dataOf(trained(...trainings)).summary.strengthPercent).toBe(20);
});

test("a former coach's sets are listed, but stay out of the average of a workout", async () => {
  // Twenty sets of the former coach stand against three others in one workout: 3 / 1 gives the
  // average of 3, whereas all of them together would give 23.
  const former = { session: { fromPastCoach: true as const }, sets: Array.from({ length: 20 }, () => ({})) };
  const { Тренировки: cells = [] } = await cellsOf(dataOf(trained(former, { sets: [{}, {}, {}] })));
  expect(cells.filter((cell) => cell === 'Прежний тренер')).toHaveLength(20);
  expect(cells).toContain('в среднем 3 за тренировку');
});

test('a set that coach and client both marked is lifted once', async () => {
  // The same weight is marked a second time by the client, and the two marks have to end up as one
  // row.
  const both = [{ weight: 50 }, { weight: 50, setIndex: 0, recordedBy: 'client' as const }];
  const { Тренировки: cells = [] } = await cellsOf(dataOf(trained({ sets: both })));
  expect(cells.filter((cell) => cell === 'С тренером')).toHaveLength(1);
});

test('a cancellation is in time only when the charges of the package are known', async () => {
  // The session names a contract that this test does not supply, so nothing tells whether the
  // visit was charged. The label then has to stay neutral, both in the table and on the tile.
  const sessions = [aSession({ status: 'cancelled', contractId: 'of the payer' })];
  const { Посещения: unknown } = await cellsOf(dataOf({ sessions }));
  expect(unknown).toContain('Отменена');
  expect(unknown).not.toContain('Отмены вовремя');
  const { Посещения: known } = await cellsOf(dataOf({ sessions: [aSession({ status: 'cancelled' })] }));
  expect(known).toContain('Отменена вовремя');
});

test('a falling trend has one sign', async () => {
  const data = dataOf(trained({ sets: [{ weight: 50 }] }));
  // The percentage is put in directly, which leaves the wording as the only thing tested.
  const { Обзор: cells } = await cellsOf({ ...data, summary: { ...data.summary, strengthPercent: -5 } });
  // The sign is a true minus and not a hyphen, and `\s` also accepts a space that does not break.
  // The anchors rule out a second sign before or after it.
  expect(cells).toContainEqual(expect.stringMatching(/^в среднем −5\s% к весам с начала занятий$/));
});

test('injuries are announced only for a client who has any', async () => {
  // A goal alone must not bring up injuries; once there is a note on health as well, the cover
  // names both.
  const bodyCompositionGoals = [{ clientId: 'c1', metric: 'bmi' as const, value: 22, updatedAt: '' }];
  const withGoal = dataOf({ bodyCompositionGoals });
  expect(exportSectionSummary('health', withGoal)).toBe('0 анализов · 0 замеров · цели');
  const { Обзор: cover } = await cellsOf(withGoal);
  expect(cover).toContain('0 анализов состава тела, 0 замеров, цели');
  const { Обзор: withBoth } = await cellsOf(dataOf({ bodyCompositionGoals, healthNotes: 'Колено' }));
  expect(withBoth).toContain('0 анализов состава тела, 0 замеров, травмы и цели');
});

test.each([1, 9, 24, 60])('after %i months no chart lies on a cell, on another chart or on two pages', (months) => {
  // One day in each month, from March 2026 backwards, so the number of months sets the length of
  // the lists and of the monthly figures.
  const dates = Array.from({ length: months }, (_, back) => `${shiftMonth('2026-03', -back)}-15`);
  const data = dataOf({
    ...trained(...dates.map((date) => ({ session: { date }, sets: [{ weight: 50 }, { weight: 60 }] }))),
    payments: dates.map((paidAt) => aPayment({ id: paidAt, paidAt })),
    bodyCompositionAnalyses: dates.map((measuredOn) => anAnalysis({ id: measuredOn, measuredOn, weightKg: 70 })),
  });
  for (const { name, cells, charts, print } of buildWorkbookModel(data, EXPORT_SECTION_IDS).sheets) {
    const taken = new Set<string>();
    // Only cells with a value count as taken; one that merely has a style may lie under a chart.
    for (const [row, ofRow] of cells) for (const [col, { v }] of ofRow) if (v !== null) taken.add(`${row}:${col}`);
    // The end of a chart is exclusive in both directions. Each chart adds its own cells to the
    // set, so the next one is checked against it too.
    for (const { from, to } of charts) {
      for (let row = from.row; row < to.row; row++) {
        for (let col = from.col; col < to.col; col++) {
          expect(taken, name).not.toContain(`${row}:${col}`);
          taken.add(`${row}:${col}`);
        }
      }
      // A break comes after its row. For a chart from row 10 to row 20, breaks after rows 10 to 18
      // would cut it, while one after row 19 falls just below it.
      expect(print?.breaks.filter((row) => row >= from.row && row < to.row - 1)).toEqual([]);
      // The printed area has to reach the last column that the chart covers.
      expect(print?.area[3], name).toBeGreaterThanOrEqual(to.col - 1);
    }
  }
});

test('a client without anything has no section to offer', () => {
  expect(exportSectionsWithData(dataOf({}))).toEqual([]);
  // All sections are asked for here although none has data, so every builder has to cope with
  // empty lists.
  expect(() => buildWorkbookModel(dataOf({}), EXPORT_SECTION_IDS)).not.toThrow();
});
