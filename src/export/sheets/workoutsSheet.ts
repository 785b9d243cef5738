import { countWithPlural } from '@/core/text/plural';
import type { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import type { ExportSetRow } from '@/model/export/exportSets';
import { type ExportMonth, type ExportTotals, toTonnes } from '@/model/export/exportTotals';
import { MONTH_COLUMN, workoutsTile } from './sharedFigures';
import {
  chartColumns,
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  FORMATS,
  startSectionSheet,
} from './sheetFrame';
import { column, drawChart, drawTable, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.workouts;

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

export function buildWorkoutsSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const sheet = startSectionSheet(
    SECTION,
    data,
    [2, 12, 6, 16, 40, 10, 10, 10, 12, 12, 13, 3, 9, 12, ...chartColumns(8)],
    14,
  );
  const { workoutsTotal, tonnageTotal } = totals;
  // Workouts with a former coach are not counted, so their sets must not be divided either.
  const counted = data.sets.filter(({ kind }) => kind !== 'Прежний тренер').length;
  const average = workoutsTotal > 0 ? `в среднем ${Math.round(counted / workoutsTotal)} за тренировку` : '';
  const [usual] = data.exercises;
  drawKpiTiles(
    sheet,
    7,
    [
      [2, 4, workoutsTile(data, totals)],
      [5, 5, { label: 'Подходов', value: data.sets.length, fmt: FORMATS.count, note: average }],
      [
        6,
        7,
        {
          label: 'Поднято всего',
          value: toTonnes(tonnageTotal),
          fmt: FORMATS.tonnes,
          note: 'вес × повторы по всем подходам',
        },
      ],
      [
        8,
        11,
        {
          label: 'Чаще всего',
          value: usual?.name ?? '—',
          note: usual ? `${countWithPlural(usual.times, 'раз', 'раза', 'раз')} за период` : '',
        },
      ],
    ],
    SECTION,
  );

  drawSectionTitle(sheet, 11, 2, 'Подходы', 'по строке на подход; фон меняется с каждой тренировкой');
  const last = drawTable(sheet, {
    at: { row: 12, col: 2 },
    columns: COLUMNS,
    rows: data.sets,
    filter: true,
    band: ({ workoutNo }) => workoutNo % 2 === 0,
  });

  drawSectionTitle(sheet, 11, 13, 'По месяцам');
  const columns = [MONTH_COLUMN, column<ExportMonth>('Тоннаж, т', ({ tonnage }) => tonnage, FORMATS.oneDecimal)];
  const months = { at: { row: 12, col: 13 }, columns, rows: totals.byMonth };
  const to = { row: 28, col: 23 };
  drawTable(sheet, months);
  drawChart(sheet, months, {
    kind: 'col',
    title: 'Поднято за месяц, тонн',
    from: { row: 11, col: 15 },
    to,
    numFmt: FORMATS.whole,
    labels: true,
    colors: { 1: SECTION.color },
  });
  return drawExportFooter(sheet, data, Math.max(last, to.row));
}
