/*
 * Builds the first sheet of the workbook: a tile with the main figure of each chosen section, a
 * linked list of the sheets, and up to two charts with their figures. The layout runs downwards,
 * so the length of the list decides where the charts begin, and the figures lie below them.
 * `tileOf` and `contentsOf` supply the words and numbers, the drawing helpers place them on the
 * one shared `SheetModel`, and the frame with title, names and period is put on last.
 */
import { roundTo } from '@/core/arithmetic';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportAnalysis, ExportData } from '@/model/export/exportData';
import { COVER_TITLE, EXPORT_SECTION_IDS, EXPORT_SECTIONS, type ExportSectionId } from '@/model/export/exportSections';
import {
  formatDateDots,
  formatPeriodRange,
  formatRu,
  formatSignedDelta,
  formatTrend,
  plainCount,
  shortDates,
} from '@/model/export/exportTexts';
import type { ExportTotals } from '@/model/export/exportTotals';
import { attendanceTile, COMPOSITION_COLUMNS, seriesFirstLast, visitCountColumns, workoutsTile } from './sharedFigures';
import { CHART_HEIGHT, drawChart } from './sheetChart';
import { drawKpiTile, drawSectionTitle, FORMATS, frameSheet, type KpiTile, SHEET_PALETTE } from './sheetFrame';
import { rowAfter } from './sheetRoom';
import { column, drawTable } from './sheetTable';

const { band, rule } = SHEET_PALETTE;
/**
 * The list starts right under its title in row 13; the tiles take rows 9 to 11.
 */
const CONTENTS_ROW = 14;
/**
 * Five sections of two columns fill columns 2 to 11. `drawContentsRow` has the same span written
 * out in its merges, so a change here needs one there.
 */
const TILE_COLUMNS = 2;

export function buildCoverSheet(
  data: ExportData,
  totals: ExportTotals,
  chosen: readonly ExportSectionId[],
): SheetModel {
  const sheet = new SheetModel(COVER_TITLE, band);
  for (let col = 2; col < 2 + TILE_COLUMNS * EXPORT_SECTION_IDS.length; col++) sheet.width(col, 13);
  drawSectionTitle(sheet, { row: 8, col: 2 }, 'Главное за период');
  drawSectionTitle(sheet, { row: 13, col: 2 }, 'Что в файле', 'нажмите на раздел — откроется его лист');
  // Places go by position in `chosen`, so the tiles leave no gaps. The third section gets columns
  // 6 and 7 and row 16 of the list.
  for (const [at, id] of chosen.entries()) {
    const first = 2 + TILE_COLUMNS * at;
    drawKpiTile(sheet, [9, first, 11, first + TILE_COLUMNS - 1], tileOf(id, data, totals), EXPORT_SECTIONS[id]);
    drawContentsRow(sheet, CONTENTS_ROW + at, id, contentsOf(id, data, totals));
  }
  // Leaves one empty row after the list: five sections take rows 14 to 18, and the charts start at
  // 20.
  drawCharts(sheet, CONTENTS_ROW + chosen.length + 1, data, totals, chosen);

  // An empty client or coach name is dropped along with its separator.
  const names = [data.clientName, data.coachName && `тренер ${data.coachName}`].filter(Boolean).join(' · ');
  // One colour per column: the band colour first, then each section's colour twice. It covers all
  // the sections and not just the chosen ones, so the stripe has the same length in every file.
  const sections = EXPORT_SECTION_IDS.flatMap((id) => Array<string>(TILE_COLUMNS).fill(EXPORT_SECTIONS[id].color));
  // Characters 11 to 15 of `2024-05-07T09:05` are the time, `09:05`.
  const made = `${formatDateDots(data.exportedAt)} ${data.exportedAt.slice(11, 16)}`;
  return frameSheet(sheet, data, {
    title: 'Мои данные',
    subtitle: names,
    remark: `Период: ${formatPeriodRange(data.start, data.to)} · выгружено ${made}`,
    stripe: [band, ...sections],
    isCover: true,
  });
}

/**
 * Each case returns, so a new section id without a case fails to compile under strict checks. The
 * value may be a number, with or without a format, or a ready text.
 */
function tileOf(id: ExportSectionId, data: ExportData, totals: ExportTotals): KpiTile {
  switch (id) {
    case 'finance': {
      // The remainder is mentioned only when it is known and belongs to at least one package; a
      // known 0 is still shown.
      const { value, packageNos } = data.sessionsLeft;
      const left = value !== null && packageNos.length > 0 ? ` · осталось ${formatRu(value)}` : '';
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
      // A change of weight needs two weighings. With fewer, the tile counts the analyses and
      // measurements instead.
      const weights = seriesFirstLast(data.analyses, ({ weight }) => weight);
      if (!weights || weights.count < 2) {
        return {
          label: 'Анализов и замеров',
          value: data.analyses.length + data.measures.length,
          note: 'состав тела и сантиметры',
        };
      }
      // Rounding comes after the subtraction, which can leave a binary tail: 76.4 − 80.1 is not
      // exactly −3.7.
      const { first, last } = weights;
      return {
        label: 'Вес',
        value: formatSignedDelta(roundTo(last - first, 1), 'кг'),
        note: `${formatRu(first)} → ${formatRu(last)} кг`,
      };
    }
    case 'progress': {
      // `null` means that there is no average to show, so the note gives the number of exercises;
      // 0 is a real result and is shown as a trend.
      const { records, strengthPercent } = data.summary;
      const note =
        strengthPercent === null
          ? plainCount(data.exercises.length, 'exercise')
          : `в среднем ${formatTrend(strengthPercent)} к весам с начала занятий`;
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
    // The topics of the notes are added only if there are some, so the line does not end in a
    // stray comma.
    case 'health': {
      const notes = data.notes.map(({ topic }) => topic).join(' и ');
      const counts = `${plainCount(data.analyses.length, 'analysis')} состава тела, ${plainCount(data.measures.length, 'measure')}`;
      return notes ? `${counts}, ${notes}` : counts;
    }
    case 'progress':
      return `${plainCount(data.exercises.length, 'exercise')}: начало, рекорд, прирост; ${plainCount(data.records.length, 'record')}`;
  }
}

/**
 * The section title is both the text and the link target, so it has to match the name of that
 * section's sheet. Texts go into columns 2, 4 and 10, the first cells of the three merged ranges,
 * and `paint` gives the whole row one line underneath.
 */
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

/** The charts, and under them the figures that they are drawn from. */
function drawCharts(
  sheet: SheetModel,
  top: number,
  data: ExportData,
  totals: ExportTotals,
  chosen: readonly ExportSectionId[],
): void {
  // Analyses without a weight would leave holes in the line, so they are left out of both the
  // table and the chart.
  const weighed = data.analyses.filter(({ weight }) => weight !== null);
  // Either of the two sections brings in the chart of visits, while the weight chart needs the
  // health section and at least two points to join.
  const showsVisits = chosen.includes('visits') || chosen.includes('workouts');
  const showsWeight = chosen.includes('health') && weighed.length >= 2;
  // Returns before anything is drawn, so the title of the figures never stands over an empty
  // place.
  if (!showsVisits && !showsWeight) return;

  const { workouts, progress, health, finance } = EXPORT_SECTIONS;
  // Two cursors, one for tables and one for charts. Both move right after the first pair, so the
  // second stands beside it; without the first, the second starts at column 2. The extra 2 rows
  // make room for the title directly above the tables.
  let [figures, chart] = [
    { row: rowAfter(sheet, top, CHART_HEIGHT) + 2, col: 2 },
    { row: top, col: 2 },
  ];
  drawSectionTitle(sheet, { row: figures.row - 1, col: 2 }, 'Цифры для графиков');
  if (showsVisits) {
    // The column titles given here are also the keys of `colors` below, so rename them in both
    // places.
    const columns = visitCountColumns({ done: 'С тренером', own: 'Свои', cancelled: 'Отмены', missed: 'Пропуски' });
    const table = { at: figures, columns, rows: totals.byMonth };
    // Assigns a new object instead of changing the old one: `table.at` still points to the first
    // table's place when `drawChart` reads the table.
    figures = { ...figures, col: drawTable(sheet, table).col + 2 };
    const after = drawChart(sheet, table, {
      at: chart,
      kind: 'colStacked',
      title: 'Тренировки по месяцам',
      numFmt: FORMATS.count,
      labels: false,
      colors: { 'С тренером': workouts.color, Свои: progress.color },
    });
    chart = { ...chart, col: after.col };
  }
  if (showsWeight) {
    // Labels are prepared from the whole set of weighings together with the period's end, then
    // looked up for each date.
    const dates = shortDates(weighed, data.to);
    const columns = [column<ExportAnalysis>('Анализ', ({ date }) => dates.text(date)), ...COMPOSITION_COLUMNS];
    // Uses the cursors as the visits block left them, which is why that block has to run first.
    const table = { at: figures, columns, rows: weighed };
    drawTable(sheet, table);
    drawChart(sheet, table, {
      at: chart,
      kind: 'line',
      title: 'Вес и мышцы, кг',
      numFmt: FORMATS.whole,
      labels: true,
      colors: { 'Вес, кг': health.color, 'Мышцы, кг': finance.color },
    });
  }
}
