import { roundTo } from '@/core/arithmetic';
import type { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportAnalysis, ExportData, ExportMeasure, ExportNote } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatDayMonthDots, formatRu, formatSignedDelta } from '@/model/export/exportTexts';
import { COMPOSITION_COLUMNS, seriesFirstLast } from './sharedFigures';
import {
  chartColumns,
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  FORMATS,
  type KpiTile,
  REMARK,
  startSectionSheet,
} from './sheetFrame';
import { column, drawChart, drawTable, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.health;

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
  column('Бёдра', ({ hips }) => hips, FORMATS.oneDecimal),
  column('Рука', ({ arm }) => arm, FORMATS.oneDecimal),
  column('Бедро', ({ thigh }) => thigh, FORMATS.oneDecimal),
];

export function buildHealthSheet(data: ExportData): SheetModel {
  const { analyses, measures, notes } = data;
  const sheet = startSectionSheet(SECTION, data, [2, 12, 10, 10, 11, 10, 10, 9, 12, 22, 3, ...chartColumns(9)], 10);
  drawKpiTiles(
    sheet,
    7,
    [
      [
        2,
        3,
        seriesTile(
          'Вес',
          seriesFirstLast(analyses, ({ weight }) => weight),
          'кг',
        ),
      ],
      [
        4,
        5,
        seriesTile(
          'Жир',
          seriesFirstLast(analyses, ({ fat }) => fat),
          '%',
          'п.',
        ),
      ],
      [
        6,
        7,
        seriesTile(
          'Мышцы',
          seriesFirstLast(analyses, ({ muscle }) => muscle),
          'кг',
        ),
      ],
      [
        8,
        9,
        seriesTile(
          'Талия',
          seriesFirstLast(measures, ({ waist }) => waist),
          'см',
        ),
      ],
    ],
    SECTION,
  );

  let row = analyses.length > 0 ? drawAnalyses(sheet, analyses) + 3 : 11;
  if (measures.length > 0) {
    drawSectionTitle(sheet, row, 2, 'Замеры', 'сантиметры, сделанные лентой');
    row = drawTable(sheet, { at: { row: row + 1, col: 2 }, columns: MEASURE_COLUMNS, rows: measures }) + 3;
  }
  for (const note of notes) {
    drawNote(sheet, row, note);
    row += 3;
  }
  sheet.set(row, 2, 'Только то, что записано в приложении, — без медицинских выводов.', REMARK);
  return drawExportFooter(sheet, data, row);
}

function seriesTile(
  label: string,
  series: ReturnType<typeof seriesFirstLast>,
  unit: string,
  deltaUnit = unit,
): KpiTile {
  if (!series) return { label, value: '—', note: 'нет записей' };
  const { first, last } = series;
  const since = formatDayMonthDots(series.since);
  const note = first === last ? `на ${since}` : `${formatSignedDelta(roundTo(last - first, 1), deltaUnit)} с ${since}`;
  return { label, value: `${formatRu(last)} ${unit}`, note };
}

function drawAnalyses(sheet: SheetModel, rows: readonly ExportAnalysis[]): number {
  const table = { at: { row: 12, col: 2 }, columns: ANALYSIS_COLUMNS, rows, filter: true };
  const chart = (title: string, top: number, colors: Record<number, string>) =>
    drawChart(sheet, table, {
      kind: 'line',
      title,
      from: { row: top, col: 12 },
      to: { row: top + 15, col: 19 },
      numFmt: FORMATS.whole,
      labels: true,
      colors,
      category: ({ date }) => formatDayMonthDots(date),
    });
  if (rows.length >= 2) {
    chart('Вес и мышцы, кг', 11, { 1: SECTION.color, 3: '10B981' });
    chart('Жир, %', 27, { 2: 'F59E0B' });
  }
  drawSectionTitle(sheet, 11, 2, 'Состав тела', 'анализы на приборе — как в «Данных тела»');
  return drawTable(sheet, table);
}

function drawNote(sheet: SheetModel, row: number, { title, text }: ExportNote): void {
  drawSectionTitle(sheet, row, 2, title);
  sheet
    .height(row + 1, Math.min(120, 20 + 15 * Math.ceil(text.length / 110)))
    .set(row + 1, 2, text, { font: { sz: 10 }, wrap: true, v: 'center', indent: 1, left: ['thick', SECTION.color] })
    .paint([row + 1, 2, row + 1, 10], { fill: SECTION.tint })
    .merge([row + 1, 2, row + 1, 10]);
}
