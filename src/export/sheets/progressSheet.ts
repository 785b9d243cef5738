import { countWithPlural } from '@/core/text/plural';
import type { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import type { ExportExercise, ExportRecord } from '@/model/export/exportProgress';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatTrend } from '@/model/export/exportTexts';
import type { ExportMonth, ExportTotals } from '@/model/export/exportTotals';
import { MONTH_COLUMN } from './sharedFigures';
import {
  chartColumns,
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  FORMATS,
  type KpiTile,
  startSectionSheet,
} from './sheetFrame';
import { column, drawChart, drawTable, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.progress;
const GAIN_COLUMN = 9;

const EXERCISE_COLUMNS: readonly TableColumn<ExportExercise>[] = [
  column('Упражнение', ({ name, assist }) => (assist ? `${name} (помощь, меньше — лучше)` : name)),
  column('Первый раз', ({ first }) => first, FORMATS.date),
  column('Начальный вес', ({ firstWeight }) => firstWeight, FORMATS.twoDecimals),
  column('Рекорд, кг', ({ best }) => best, FORMATS.twoDecimals),
  {
    ...column('Повторы', ({ bestReps }) => bestReps, FORMATS.count),
    style: () => ({ font: { b: true, sz: 10, color: SECTION.dark } }),
  },
  column('Дата рекорда', ({ bestOn }) => bestOn, FORMATS.date),
  column('Прирост, кг', ({ gainKg }) => gainKg, FORMATS.gain),
  column('Прирост', ({ gainPct }) => gainPct, FORMATS.percent),
  column('Расч. максимум', ({ e1rm }) => e1rm, FORMATS.whole),
  column('Раз', ({ times }) => times, FORMATS.count),
  column('Рекордов', ({ records }) => records, FORMATS.count),
];

const RECORD_COLUMNS: readonly TableColumn<ExportRecord>[] = [
  column('Упражнение', ({ name }) => name),
  column('Дата', ({ date }) => date, FORMATS.date),
  column('Вес, кг', ({ weight }) => weight, FORMATS.twoDecimals),
  column('Повторы', ({ reps }) => reps, FORMATS.count),
];

export function buildProgressSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const { summary, exercises, records, keyLifts } = data;
  const sheet = startSectionSheet(
    SECTION,
    data,
    [2, 44, 11, 11, 10, 10, 12, 11, 12, 11, 10, 11, 3, 9, 16, 16, 16, ...chartColumns(7)],
    12,
  );
  drawKpiTiles(
    sheet,
    7,
    [
      [
        2,
        2,
        {
          label: 'Рекордов',
          value: summary.records,
          note: `за ${countWithPlural(totals.workoutsTotal, 'тренировку', 'тренировки', 'тренировок')}`,
        },
      ],
      [3, 4, strengthTile(summary)],
      [5, 6, { label: 'Недель подряд', value: summary.weekStreak, note: 'с тренировкой каждую неделю' }],
      [7, 8, { label: 'Упражнений', value: exercises.length, note: 'с графиком в «Прогрессе»' }],
    ],
    SECTION,
  );

  drawSectionTitle(sheet, 11, 2, 'По упражнениям', 'с чего начинали и где сейчас; полоса — прирост');
  let last = drawTable(sheet, { at: { row: 12, col: 2 }, columns: EXERCISE_COLUMNS, rows: exercises, filter: true });
  if (exercises.length > 0) sheet.bars.push({ col: GAIN_COLUMN, row1: 13, row2: last, color: SECTION.color });
  if (records.length > 0) {
    drawSectionTitle(
      sheet,
      last + 3,
      2,
      'Рекорды',
      'новые сверху; рекорд — больше вес или больше повторов с тем же весом',
    );
    last = drawTable(sheet, { at: { row: last + 4, col: 2 }, columns: RECORD_COLUMNS, rows: records });
  }
  if (keyLifts.names.length > 0) last = Math.max(last, drawKeyLifts(sheet, keyLifts.names, totals.byMonth));
  return drawExportFooter(sheet, data, last);
}

function strengthTile({ strengthPercent, strengthExercises }: ExportData['summary']): KpiTile {
  if (strengthPercent === null) return { label: 'Сила', value: '—', note: 'нужно 4 недели тренировок' };
  const note = `к весам в ${countWithPlural(strengthExercises, 'упражнении', 'упражнениях', 'упражнениях')}`;
  return { label: 'Сила', value: formatTrend(strengthPercent), note };
}

function drawKeyLifts(sheet: SheetModel, names: readonly string[], rows: readonly ExportMonth[]): number {
  const lifts = names.map((name, at) =>
    column<ExportMonth>(name, (month) => month.lifts[at] ?? null, FORMATS.twoDecimals),
  );
  const table = { at: { row: 12, col: 14 }, columns: [MONTH_COLUMN, ...lifts], rows };
  drawSectionTitle(sheet, 11, 14, 'Лучший вес по месяцам, кг');
  const under = drawTable(sheet, table);
  const to = { row: under + 20, col: 21 };
  drawChart(sheet, table, {
    kind: 'line',
    title: 'Как росли главные веса, кг',
    from: { row: under + 2, col: 14 },
    to,
    numFmt: FORMATS.whole,
    labels: false,
    colors: { 1: 'D4AF37', 2: '8B5CF6', 3: '4A7DFF' },
  });
  return to.row;
}
