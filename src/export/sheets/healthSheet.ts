/*
 * Stacks body analyses, tape measurements and notes down the sheet, with `next` moving below each
 * part that is drawn, and ends the column with a remark. From two analyses on, two line charts go
 * to the right; they refer to the cells of the analyses table, so its description is kept in
 * `composition` for both uses. The tiles tell how four figures changed between the first and the
 * last known value. The frame comes last, since it measures all that was drawn.
 */
import { roundTo } from '@/core/arithmetic';
import type { CellPlace } from '@/export/xlsx/references';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportAnalysis, ExportData, ExportMeasure, ExportNote } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatRu, formatSignedDelta, shortDates } from '@/model/export/exportTexts';
import { COMPOSITION_COLUMNS, seriesFirstLast } from './sharedFigures';
import { besideAll, drawChart } from './sheetChart';
import { drawKpiTiles, drawSectionTitle, FORMATS, frameSectionSheet, type KpiTile, REMARK } from './sheetFrame';
import { columnAfter } from './sheetRoom';
import { below, column, drawTable, FIRST_TABLE, type Table, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.health;
/** Two of them stand on the first page, one above the other. */
const CHART_HEIGHT = 200;
const NOTE_WIDTH = 105;

const ANALYSIS_COLUMNS: readonly TableColumn<ExportAnalysis>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  ...COMPOSITION_COLUMNS,
  column('Вода, %', ({ water }) => water, FORMATS.oneDecimal),
  column('Висц. жир', ({ visceral }) => visceral, FORMATS.count),
  column('ИМТ', ({ bmi }) => bmi, FORMATS.oneDecimal),
  column('Обмен, ккал', ({ bmr }) => bmr, FORMATS.count),
  column('Прибор', ({ device }) => device),
];

const MEASURE_COLUMNS: readonly TableColumn<ExportMeasure>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  column('Грудь', ({ chest }) => chest, FORMATS.oneDecimal),
  column('Талия', ({ waist }) => waist, FORMATS.oneDecimal),
  column('Живот', ({ belly }) => belly, FORMATS.oneDecimal),
  column('Ягодицы', ({ hips }) => hips, FORMATS.oneDecimal),
  column('Рука', ({ arm }) => arm, FORMATS.oneDecimal),
  column('Бедро', ({ thigh }) => thigh, FORMATS.oneDecimal),
];

export function buildHealthSheet(data: ExportData): SheetModel {
  const { analyses, measures, notes } = data;
  const sheet = new SheetModel(SECTION.title, SECTION.color);
  let next = FIRST_TABLE;
  const composition: Table<ExportAnalysis> = {
    at: next,
    title: 'Состав тела',
    hint: 'анализы на приборе — как в «Данных тела»',
    columns: ANALYSIS_COLUMNS,
    rows: analyses,
    filter: true,
  };
  if (analyses.length > 0) next = below(drawTable(sheet, composition));
  if (measures.length > 0) {
    next = below(
      drawTable(sheet, {
        at: next,
        title: 'Замеры',
        hint: 'сантиметры, сделанные лентой',
        columns: MEASURE_COLUMNS,
        rows: measures,
      }),
    );
  }
  for (const note of notes) next = below(drawNote(sheet, next, note));
  // `next.row` is where the content of another part would begin, with its title one row above, so
  // the remark takes the place of that title. With no records at all it stands just above the
  // first table's place.
  sheet.set(next.row - 1, next.col, 'Только то, что записано в приложении, — без медицинских выводов.', REMARK);
  // A single analysis would give a line chart of one point, with no change to see.
  if (analyses.length >= 2) drawCompositionCharts(sheet, composition, data);

  const tiles = [
    seriesTile('Вес', data, analyses, ({ weight }) => weight, 'кг'),
    seriesTile('Жир', data, analyses, ({ fat }) => fat, '%', 'п.'),
    seriesTile('Мышцы', data, analyses, ({ muscle }) => muscle, 'кг'),
    seriesTile('Талия', data, measures, ({ waist }) => waist, 'см'),
  ];
  drawKpiTiles(sheet, tiles, SECTION);
  return frameSectionSheet(sheet, SECTION, data);
}

/**
 * Rows without the value are passed over, so a gap in the latest record does not blank the tile.
 * `deltaUnit` differs from `unit` for fat: going from 24 % to 21 % is a change of three points,
 * not of three percent.
 */
function seriesTile<Row extends { readonly date: string }>(
  label: string,
  { to }: ExportData,
  rows: readonly Row[],
  read: (row: Row) => number | null,
  unit: string,
  deltaUnit = unit,
): KpiTile {
  const series = seriesFirstLast(rows, read);
  if (!series) return { label, value: '—', note: 'нет записей' };
  const { first, last } = series;
  const since = shortDates([{ date: series.since }], to).text(series.since);
  // Subtracting decimals can leave a tail, as 0.3 − 0.1 gives 0.19999999999999998, so the
  // difference is rounded before it is written.
  const note = first === last ? `на ${since}` : `${formatSignedDelta(roundTo(last - first, 1), deltaUnit)} с ${since}`;
  return { label, value: `${formatRu(last)} ${unit}`, note };
}

function drawCompositionCharts(sheet: SheetModel, table: Table<ExportAnalysis>, { analyses, to }: ExportData): void {
  const dates = shortDates(analyses, to);
  const top = besideAll(sheet);
  const chart = (row: number, title: string, colors: Record<string, string>) =>
    drawChart(sheet, table, {
      at: { ...top, row },
      height: CHART_HEIGHT,
      kind: 'line',
      title,
      numFmt: FORMATS.whole,
      labels: true,
      colors,
      category: ({ date }) => dates.text(date),
      catFormat: dates.numFmt,
    });
  // The keys must equal column titles of the table, since they choose which columns are drawn. The
  // first chart gives back the free row under it, and the second begins there.
  const next = chart(top.row, 'Вес и мышцы, кг', { 'Вес, кг': SECTION.color, 'Мышцы, кг': '10B981' });
  chart(next.row, 'Жир, %', { 'Жир, %': 'F59E0B' });
}

/** Gives the last cell, as a table does. */
function drawNote(sheet: SheetModel, { row, col }: CellPlace, { title, text }: ExportNote): CellPlace {
  const last = columnAfter(sheet, col, NOTE_WIDTH) - 1;
  drawSectionTitle(sheet, { row: row - 1, col }, title);
  // The height is estimated because spreadsheet programs do not fit a row to merged cells: 250
  // characters count as three lines and get 20 + 15 × 3 = 65 points. From seven lines on, the
  // limit of 120 holds.
  sheet
    .height(row, Math.min(120, 20 + 15 * Math.ceil(text.length / NOTE_WIDTH)))
    .set(row, col, text, { font: { sz: 10 }, wrap: true, v: 'center', indent: 1, left: ['thick', SECTION.color] })
    .paint([row, col, row, last], { fill: SECTION.tint })
    .merge([row, col, row, last]);
  // Title and text form one block, which `pageBreaks` tries to keep on one page.
  sheet.blocks.push([row - 1, row]);
  return { row, col: last };
}
