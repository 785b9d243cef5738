/*
 * Shows how the weights grew: a table of exercises, a table of records under it, and to the right
 * a chart of the key lifts by month with its figures. The exercises are drawn even when there are
 * none, while records and key lifts need at least one entry. Tables come before the chart, which
 * is placed beside whatever is already there, and the frame is put round the finished sheet.
 */
import { countWithPlural } from '@/core/text/plural';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import type { ExportExercise, ExportRecord } from '@/model/export/exportProgress';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatTrend } from '@/model/export/exportTexts';
import type { ExportMonth, ExportTotals } from '@/model/export/exportTotals';
import { MONTH_COLUMN } from './sharedFigures';
import { drawChartWithFigures } from './sheetChart';
import { drawKpiTiles, FORMATS, frameSectionSheet, type KpiTile } from './sheetFrame';
import { below, column, drawTable, FIRST_TABLE, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.progress;
/**
 * Taken by the position of a lift in the list of names; from the fourth on, a lift gets the
 * section's own colour.
 */
const LIFT_COLORS = ['D4AF37', '8B5CF6', '4A7DFF'];

/**
 * For an assisted exercise the weight is the help given, so a smaller number is the better one,
 * and the name says so in the cell itself.
 */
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
  { ...column('Прирост', ({ gainPct }) => gainPct, FORMATS.percent), bar: SECTION.color },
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
  const sheet = new SheetModel(SECTION.title, SECTION.color);
  const next = below(
    drawTable(sheet, {
      at: FIRST_TABLE,
      title: 'По упражнениям',
      hint: 'с чего начинали и где сейчас; полоса — прирост',
      columns: EXERCISE_COLUMNS,
      rows: exercises,
      filter: true,
    }),
  );
  // The rows are drawn in the order they arrive. The hint promises the newest first, so the data
  // must already be sorted that way.
  if (records.length > 0) {
    drawTable(sheet, {
      at: next,
      title: 'Рекорды',
      hint: 'новые сверху; рекорд — по весу, повторам или объёму за тренировку',
      columns: RECORD_COLUMNS,
      rows: records,
    });
  }
  // `next.row` holds the figures below the exercises, whose filter would otherwise hide them along
  // with the rows it takes away.
  if (keyLifts.names.length > 0) drawKeyLifts(sheet, keyLifts.names, totals.byMonth, next.row);

  const tiles = [
    {
      label: 'Рекордов',
      value: summary.records,
      note: `за ${countWithPlural(totals.workoutsTotal, 'тренировку', 'тренировки', 'тренировок')}`,
    },
    strengthTile(summary),
    { label: 'Недель подряд', value: summary.weekStreak, note: 'с тренировкой каждую неделю' },
    { label: 'Упражнений', value: exercises.length, note: 'с графиком в «Прогрессе»' },
  ];
  drawKpiTiles(sheet, tiles, SECTION);
  return frameSectionSheet(sheet, SECTION, data);
}

function strengthTile({ strengthPercent, strengthExercises }: ExportData['summary']): KpiTile {
  // Compared with null and not tested for truth, so that a strength change of 0 is still shown as
  // a figure.
  if (strengthPercent === null) return { label: 'Сила', value: '—', note: 'нужно 4 недели тренировок' };
  const note = `к весам в ${countWithPlural(strengthExercises, 'упражнении', 'упражнениях', 'упражнениях')}`;
  return { label: 'Сила', value: formatTrend(strengthPercent), note };
}

function drawKeyLifts(
  sheet: SheetModel,
  names: readonly string[],
  rows: readonly ExportMonth[],
  leastRow: number,
): void {
  // `lifts` of a month runs parallel to `names`: the second name reads `lifts[1]`. A lift without
  // a value that month becomes null and leaves its cell empty, while a 0 would stay a 0.
  const lifts = names.map((name, at) =>
    column<ExportMonth>(name, (month) => month.lifts[at] ?? null, FORMATS.twoDecimals),
  );
  // The month has to be the first column, because the chart takes its categories from there.
  // Colours are keyed by name, so two lifts of the same name would share one colour.
  drawChartWithFigures(
    sheet,
    { title: 'Лучший вес по месяцам, кг', columns: [MONTH_COLUMN, ...lifts], rows },
    {
      kind: 'line',
      title: 'Как росли главные веса, кг',
      numFmt: FORMATS.whole,
      labels: false,
      colors: Object.fromEntries(names.map((name, at) => [name, LIFT_COLORS[at] ?? SECTION.color])),
    },
    leastRow,
  );
}
