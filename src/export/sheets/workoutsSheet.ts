/*
 * Builds the sheet that lists every set of the exported workouts. The table is drawn first, then
 * the chart of the monthly tonnage, then the tiles, all on one sheet that the frame completes and
 * returns. The table and the tiles read the same sets, but the average on a tile leaves some of
 * them out.
 */
import { countWithPlural } from '@/core/text/plural';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import type { ExportSetRow } from '@/model/export/exportSets';
import { type ExportMonth, type ExportTotals, toTonnes } from '@/model/export/exportTotals';
import { MONTH_COLUMN, workoutsTile } from './sharedFigures';
import { drawChartWithFigures } from './sheetChart';
import { drawKpiTiles, FORMATS, frameSectionSheet, type KpiTile } from './sheetFrame';
import { column, drawTable, FIRST_TABLE, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.workouts;

/**
 * Columns without a format are text, which is measured and wrapped. Number columns get their width
 * mostly from the longest word of the heading: 10 × 1.05 + 5 = 15.5 for the distance, so at least
 * 16.
 */
const COLUMNS: readonly TableColumn<ExportSetRow>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  column('№', ({ workoutNo }) => workoutNo, FORMATS.count, 'center'),
  column('Тип', ({ kind }) => kind),
  column('Упражнение', ({ exercise }) => exercise),
  column('Подход', ({ set }) => set, FORMATS.count, 'center'),
  column('Вес, кг', ({ weight }) => weight, FORMATS.twoDecimals),
  column('Повторы', ({ reps }) => reps, FORMATS.count),
  column('Тоннаж, кг', ({ tonnage }) => tonnage, FORMATS.count),
  column('Время, мин', ({ minutes }) => minutes, FORMATS.oneDecimal),
  column('Дистанция, км', ({ km }) => km, FORMATS.twoDecimals),
];

/**
 * The title of the tonnage is also the key of its colour in the chart below, so both have to
 * change together.
 */
const MONTH_COLUMNS = [MONTH_COLUMN, column<ExportMonth>('Тоннаж, т', ({ tonnage }) => tonnage, FORMATS.oneDecimal)];

export function buildWorkoutsSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const sheet = new SheetModel(SECTION.title, SECTION.color);
  drawTable(sheet, {
    at: FIRST_TABLE,
    title: 'Подходы',
    hint: 'по строке на подход; фон меняется с каждой тренировкой',
    columns: COLUMNS,
    rows: data.sets,
    filter: true,
    repeated: true,
    // Shading by the number of the workout keeps its sets together: three sets of workout 2 are
    // all shaded, where shading by row would alternate within it.
    band: ({ workoutNo }) => workoutNo % 2 === 0,
  });
  drawChartWithFigures(
    sheet,
    { title: 'По месяцам', columns: MONTH_COLUMNS, rows: totals.byMonth },
    {
      kind: 'col',
      title: 'Поднято за месяц, тонн',
      numFmt: FORMATS.whole,
      labels: true,
      colors: { 'Тоннаж, т': SECTION.color },
    },
  );
  drawKpiTiles(sheet, tilesOf(data, totals), SECTION);
  return frameSectionSheet(sheet, SECTION, data);
}

/**
 * The larger count divides the sets. With 1 workout in the totals but 6 sets under two numbers,
 * the average is 6 / 2 = 3; with 2 workouts of which one has no sets, the divisor is 2 as well.
 * The average is written only when the totals have a workout, so the divisor is never zero.
 */
function tilesOf(data: ExportData, totals: ExportTotals): KpiTile[] {
  const { workoutsTotal, tonnageTotal } = totals;
  // Workouts with a former coach are not counted, so their sets must not be divided either.
  const counted = data.sets.filter(({ kind }) => kind !== 'Прежний тренер');
  // An hour that was also copied from a notebook counts once, but its sets stand there twice.
  const workouts = Math.max(workoutsTotal, new Set(counted.map(({ workoutNo }) => workoutNo)).size);
  // Undefined when there are no exercises; the last tile then shows a dash and no note.
  const [usual] = data.exercises;
  return [
    workoutsTile(data, totals),
    {
      label: 'Подходов',
      value: data.sets.length,
      fmt: FORMATS.count,
      note: workoutsTotal > 0 ? `в среднем ${Math.round(counted.length / workouts)} за тренировку` : '',
    },
    {
      label: 'Поднято всего',
      value: toTonnes(tonnageTotal),
      fmt: FORMATS.tonnes,
      note: 'вес × повторы по всем подходам',
    },
    {
      label: 'Чаще всего',
      value: usual?.name ?? '—',
      note: usual ? `${countWithPlural(usual.times, 'раз', 'раза', 'раз')} за период` : '',
    },
  ];
}
