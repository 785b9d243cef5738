import { roundTo } from '@/core/arithmetic';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportAnalysis, ExportData } from '@/model/export/exportData';
import { COVER_TITLE, EXPORT_SECTION_IDS, EXPORT_SECTIONS, type ExportSectionId } from '@/model/export/exportSections';
import {
  formatDateDots,
  formatDayMonthDots,
  formatPeriodRange,
  formatRu,
  formatSignedDelta,
  formatTrend,
  plainCount,
} from '@/model/export/exportTexts';
import type { ExportTotals } from '@/model/export/exportTotals';
import { attendanceTile, COMPOSITION_COLUMNS, seriesFirstLast, visitCountColumns, workoutsTile } from './sharedFigures';
import {
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  drawSheetHeader,
  FORMATS,
  type KpiTile,
  SHEET_PALETTE,
} from './sheetFrame';
import { column, drawChart, drawTable } from './sheetTable';

const { band, faint, rule } = SHEET_PALETTE;
const WIDTHS = [2, 16, 13, 13, 13, 13, 13, 13, 13, 13, 13, 2];
const CONTENTS_ROW = 14;
const CHART_ROWS = 17;

export function buildCoverSheet(
  data: ExportData,
  totals: ExportTotals,
  chosen: readonly ExportSectionId[],
): SheetModel {
  const sheet = new SheetModel(COVER_TITLE, band);
  for (const [at, width] of WIDTHS.entries()) sheet.width(at + 1, width);
  const stripe = [band, ...EXPORT_SECTION_IDS.flatMap((id) => Array<string>(2).fill(EXPORT_SECTIONS[id].color))];
  const names = [data.clientName, data.coachName && `тренер ${data.coachName}`].filter(Boolean).join(' · ');
  drawSheetHeader(sheet, 'Мои данные', names, stripe, 11, true);
  const made = `${formatDateDots(data.exportedAt)} ${data.exportedAt.slice(11, 16)}`;
  sheet.set(4, 3, `Период: ${formatPeriodRange(data.start, data.to)} · выгружено ${made}`, {
    fill: band,
    font: { sz: 10, color: faint },
    v: 'top',
    indent: 2,
  });

  drawSectionTitle(sheet, 8, 2, 'Главное за период');
  drawSectionTitle(sheet, CONTENTS_ROW - 1, 2, 'Что в файле', 'нажмите на раздел — откроется его лист');
  for (const [at, id] of chosen.entries()) {
    drawKpiTiles(sheet, 9, [[2 + 2 * at, 3 + 2 * at, tileOf(id, data, totals)]], EXPORT_SECTIONS[id]);
    drawContentsRow(sheet, CONTENTS_ROW + at, id, contentsOf(id, data, totals));
  }
  return drawExportFooter(sheet, data, drawCharts(sheet, CONTENTS_ROW + chosen.length + 1, data, totals, chosen));
}

function tileOf(id: ExportSectionId, data: ExportData, totals: ExportTotals): KpiTile {
  switch (id) {
    case 'finance': {
      const left = totals.active ? ` · осталось ${formatRu(totals.active.left)}` : '';
      return {
        label: 'Оплачено',
        value: totals.paid,
        fmt: FORMATS.money,
        note: plainCount(data.packs.length, 'pack') + left,
      };
    }
    case 'workouts':
      return workoutsTile(data, totals);
    case 'visits':
      return attendanceTile(totals);
    case 'health': {
      const weights = seriesFirstLast(data.analyses, ({ weight }) => weight);
      if (!weights || weights.count < 2) {
        return {
          label: 'Анализов и замеров',
          value: data.analyses.length + data.measures.length,
          note: 'состав тела и сантиметры',
        };
      }
      const { first, last } = weights;
      return {
        label: 'Вес',
        value: formatSignedDelta(roundTo(last - first, 1), 'кг'),
        note: `${formatRu(first)} → ${formatRu(last)} кг`,
      };
    }
    case 'progress': {
      const { records, strengthPercent } = data.summary;
      const note =
        strengthPercent === null
          ? plainCount(data.exercises.length, 'exercise')
          : `в среднем ${formatTrend(strengthPercent)} к весам`;
      return { label: 'Рекордов', value: records, note };
    }
  }
}

function contentsOf(id: ExportSectionId, data: ExportData, { workoutsTotal }: ExportTotals): string {
  switch (id) {
    case 'finance':
      return `${plainCount(data.payments.length, 'payment')}, ${plainCount(data.packs.length, 'pack')}, оплаты по месяцам`;
    case 'workouts':
      return `${plainCount(workoutsTotal, 'workout')}, ${plainCount(data.sets.length, 'set')} — вес и повторы`;
    case 'visits':
      return `${plainCount(data.visits.length, 'visit')}: проведённые, свои, отмены и пропуски`;
    case 'health':
      return `${plainCount(data.analyses.length, 'analysis')} состава тела, ${plainCount(data.measures.length, 'measure')}${data.notes.length > 0 ? ', травмы и цели' : ''}`;
    case 'progress':
      return `${plainCount(data.exercises.length, 'exercise')}: начало, рекорд, прирост; ${plainCount(data.records.length, 'record')}`;
  }
}

function drawContentsRow(sheet: SheetModel, row: number, id: ExportSectionId, contents: string): void {
  const { title, color, dark } = EXPORT_SECTIONS[id];
  sheet
    .height(row, 24)
    .set(row, 2, title, { font: { b: true, color: dark }, left: ['thick', color], indent: 1 }, { link: title })
    .set(row, 4, contents, { font: { sz: 10 } })
    .set(row, 10, 'Открыть лист →', { font: { u: true, sz: 10, color: '2453C9' }, h: 'right' }, { link: title })
    .paint([row, 2, row, 11], { v: 'center', bottom: ['thin', rule] })
    .merge([row, 2, row, 3])
    .merge([row, 4, row, 9])
    .merge([row, 10, row, 11]);
}

/** The charts, and under them the figures that they are drawn from. Gives the last row used. */
function drawCharts(
  sheet: SheetModel,
  top: number,
  data: ExportData,
  totals: ExportTotals,
  chosen: readonly ExportSectionId[],
): number {
  const weighed = data.analyses.filter(({ weight }) => weight !== null);
  const showsVisits = chosen.includes('visits') || chosen.includes('workouts');
  const showsWeight = chosen.includes('health') && weighed.length >= 2;
  if (!showsVisits && !showsWeight) return top;

  const headings = top + CHART_ROWS + 3;
  const frame = (first: number, last: number) => ({
    from: { row: top, col: first },
    to: { row: top + CHART_ROWS, col: last },
  });
  const { workouts, progress, health, finance } = EXPORT_SECTIONS;
  drawSectionTitle(sheet, headings - 1, 2, 'Цифры для графиков');
  if (showsVisits) {
    const columns = visitCountColumns({ done: 'С тренером', own: 'Свои', cancelled: 'Отмены', missed: 'Пропуски' });
    const table = { at: { row: headings, col: 2 }, columns, rows: totals.byMonth };
    drawTable(sheet, table);
    drawChart(sheet, table, {
      kind: 'colStacked',
      title: 'Тренировки по месяцам',
      ...frame(2, 7),
      numFmt: FORMATS.count,
      labels: false,
      colors: { 1: workouts.color, 2: progress.color },
    });
  }
  if (showsWeight) {
    const columns = [column<ExportAnalysis>('Анализ', ({ date }) => formatDayMonthDots(date)), ...COMPOSITION_COLUMNS];
    const table = { at: { row: headings, col: 8 }, columns, rows: weighed };
    drawTable(sheet, table);
    drawChart(sheet, table, {
      kind: 'line',
      title: 'Вес и мышцы, кг',
      ...frame(7, 12),
      numFmt: FORMATS.whole,
      labels: true,
      colors: { 1: health.color, 3: finance.color },
    });
  }
  return sheet.maxRow;
}
