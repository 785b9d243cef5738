import { WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { weekdayOf } from '@/core/dates/localDate';
import type { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportVisit } from '@/model/export/exportBooks';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { countVisits, type ExportTotals } from '@/model/export/exportTotals';
import { attendanceTile, visitCountColumns } from './sharedFigures';
import {
  chartColumns,
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  FORMATS,
  startSectionSheet,
} from './sheetFrame';
import { column, drawChart, drawTable, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.visits;

const VISIT_STATUSES = {
  done: { label: 'Проведена', fill: 'E7F7EF', color: '0B7A55' },
  own: { label: 'Своя тренировка', fill: 'EAF0FF', color: '2453C9' },
  cancelled: { label: 'Отменена вовремя', fill: 'EEF1F6', color: '4B5568' },
  called_off: { label: 'Отменена', fill: 'EEF1F6', color: '4B5568' },
  late: { label: 'Поздняя отмена', fill: 'FFF3DC', color: 'A75A06' },
  no_show: { label: 'Пропуск', fill: 'FFE4E8', color: 'C2253F' },
};

const COLUMNS: readonly TableColumn<ExportVisit>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  { title: 'День', value: ({ date }) => WEEKDAY_SHORT_NAMES[weekdayOf(date)] ?? '', h: 'center' },
  { title: 'Время', value: ({ time }) => time || '—', h: 'center' },
  {
    title: 'Статус',
    value: ({ status }) => VISIT_STATUSES[status].label,
    style: ({ status }) => ({
      fill: VISIT_STATUSES[status].fill,
      font: { b: true, sz: 10, color: VISIT_STATUSES[status].color },
    }),
  },
  column('Тренировка', ({ title }) => title || '—'),
  column('Пакет №', ({ packageNo }) => packageNo, FORMATS.count, 'center'),
];

export function buildVisitsSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const sheet = startSectionSheet(
    SECTION,
    data,
    [2, 13, 8, 8, 20, 26, 11, 3, 10, 12, 10, 12, 14, ...chartColumns(7)],
    13,
  );
  const { own, cancelled, missed } = countVisits(data.visits);
  const allInTime = data.visits.every(({ status }) => status !== 'called_off');
  drawKpiTiles(
    sheet,
    7,
    [
      [2, 4, attendanceTile(totals)],
      [5, 5, { label: 'Свои тренировки', value: own, note: 'записанные в приложении' }],
      [
        6,
        6,
        allInTime
          ? { label: 'Отмены вовремя', value: cancelled, note: 'не списывались с пакета' }
          : { label: 'Отмены', value: cancelled, note: 'списания — у того, кто платит' },
      ],
      [7, 9, { label: 'Поздно и пропуски', value: missed, note: 'списаны по регламенту' }],
    ],
    SECTION,
  );

  drawSectionTitle(sheet, 11, 2, 'Все занятия', 'по дате; цвет — что случилось с занятием');
  const last = drawTable(sheet, { at: { row: 12, col: 2 }, columns: COLUMNS, rows: data.visits, filter: true });

  drawSectionTitle(sheet, 11, 9, 'По месяцам');
  const columns = visitCountColumns({
    done: 'Проведено',
    own: 'Свои',
    cancelled: 'Отменено',
    missed: 'Поздно, пропуск',
  });
  const months = { at: { row: 12, col: 9 }, columns, rows: totals.byMonth };
  const under = drawTable(sheet, months);
  const to = { row: under + 20, col: 15 };
  drawChart(sheet, months, {
    kind: 'colStacked',
    title: 'Занятия по месяцам',
    from: { row: under + 2, col: 9 },
    to,
    numFmt: FORMATS.count,
    labels: false,
    colors: { 1: '10B981', 2: '4A7DFF', 3: 'B8C2D6', 4: 'F59E0B' },
  });
  return drawExportFooter(sheet, data, Math.max(last, to.row));
}
