/*
 * Builds the sheet of a client's visits from the export data. One sheet passes through every step:
 * the table is drawn first, then the chart with its monthly figures, then the tiles, and the frame
 * comes last and gives back the finished sheet. The table and the tiles read the same list of
 * visits, while the chart takes its rows from the totals, which the caller has already computed.
 */
import { WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { weekdayOf } from '@/core/dates/localDate';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportVisit } from '@/model/export/exportBooks';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { countVisits, type ExportTotals } from '@/model/export/exportTotals';
import { attendanceTile, visitCountColumns } from './sharedFigures';
import { drawChartWithFigures } from './sheetChart';
import { drawKpiTiles, FORMATS, frameSectionSheet } from './sheetFrame';
import { column, drawTable, FIRST_TABLE, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.visits;

/**
 * Each status that a visit can have needs an entry, because the status column reads the label and
 * both colours without a fallback. The two plain cancellations look alike and differ only in
 * whether the label says they were in time.
 */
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
    // These members replace the usual ones, so the cell keeps its colour on shaded rows too. A
    // column with its own style is also measured as bold: the longest label has 16 letters, which
    // makes 16 × 1.05 + 3 = 19.8 and so a width of at least 20.
    style: ({ status }) => ({
      fill: VISIT_STATUSES[status].fill,
      font: { b: true, sz: 10, color: VISIT_STATUSES[status].color },
    }),
  },
  column('Тренировка', ({ title }) => title || '—'),
  column('Пакет №', ({ packageNo }) => packageNo, FORMATS.count, 'center'),
];

/**
 * The colours of the chart below are keyed by these very titles, so a title changed here has to
 * change there as well.
 */
const MONTH_COLUMNS = visitCountColumns({
  done: 'Проведено',
  own: 'Свои',
  cancelled: 'Отменено',
  missed: 'Поздно, пропуск',
});

export function buildVisitsSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const sheet = new SheetModel(SECTION.title, SECTION.color);
  drawTable(sheet, {
    at: FIRST_TABLE,
    title: 'Все занятия',
    hint: 'по дате; цвет — что случилось с занятием',
    columns: COLUMNS,
    rows: data.visits,
    filter: true,
    repeated: true,
  });
  drawChartWithFigures(
    sheet,
    { title: 'По месяцам', columns: MONTH_COLUMNS, rows: totals.byMonth },
    {
      kind: 'colStacked',
      title: 'Занятия по месяцам',
      numFmt: FORMATS.count,
      labels: false,
      colors: { Проведено: '10B981', Свои: '4A7DFF', Отменено: 'B8C2D6', 'Поздно, пропуск': 'F59E0B' },
    },
  );
  const { own, cancelled, missed } = countVisits(data.visits);
  // A single visit that was called off changes both the label and the note of the tile, while the
  // number stays the same. Without visits this is true.
  const allInTime = data.visits.every(({ status }) => status !== 'called_off');
  const tiles = [
    attendanceTile(totals),
    { label: 'Свои тренировки', value: own, note: 'записанные в приложении' },
    allInTime
      ? { label: 'Отмены вовремя', value: cancelled, note: 'не списывались с пакета' }
      : { label: 'Отмены', value: cancelled, note: 'списания — у того, кто платит' },
    { label: 'Поздно и пропуски', value: missed, note: 'списание — по регламенту' },
  ];
  drawKpiTiles(sheet, tiles, SECTION);
  return frameSectionSheet(sheet, SECTION, data);
}
