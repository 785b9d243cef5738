/** What every sheet has: the dark band with the logo, tiles, section titles and the closing line. */
import type { CellPlace, CellRange } from '@/export/xlsx/references';
import type { CellStyle, CellValue, SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import type { ExportSection } from '@/model/export/exportSections';
import { formatDateDots, formatPeriodRange } from '@/model/export/exportTexts';
import { printedPages } from './printedPages';
import { columnAfter } from './sheetRoom';

export const SHEET_PALETTE = {
  band: '0B0C10',
  brand: 'B98BFF',
  headerFill: '111A2E',
  muted: '6B778C',
  faint: '8D98B4',
  rule: 'E3E8F2',
  zebra: 'F6F8FC',
  white: 'FFFFFF',
} as const;

/**
 * Sections between semicolons are for positive, negative and zero, which is how `moneyOrDash`
 * turns 0 into a dash. A `#` after the point shows a digit only if there is one: 62.25 stays whole
 * and 60 keeps one zero.
 */
export const FORMATS = {
  money: '#,##0 "₽"',
  moneyOrDash: '#,##0 "₽";−#,##0 "₽";"—"',
  count: '#,##0',
  date: 'dd.mm.yyyy',
  percent: '0%',
  oneDecimal: '0.0',
  twoDecimals: '0.0#',
  whole: '0',
  gain: '+0.0#;−0.0#;0',
  tonnes: '0.0 "т"',
} as const;

const { band, brand, muted, faint, white } = SHEET_PALETTE;
/** On the screen the band goes on past a narrow sheet. */
const LEAST_BAND_WIDTH = 22;
const MARGIN_WIDTH = 2;
const TITLE_LETTER_WIDTH = 1.4;
const TILE_WIDTH = 20;

export const HINT: CellStyle = { font: { sz: 9, color: muted } };
export const REMARK: CellStyle = { font: { i: true, sz: 9, color: muted } };

export interface KpiTile {
  readonly label: string;
  readonly value: CellValue;
  readonly fmt?: string;
  readonly note: string;
}

/** Comes last, because the band and the printed page reach as far as what stands on the sheet. */
export function frameSectionSheet(sheet: SheetModel, { title, color }: ExportSection, data: ExportData): SheetModel {
  return frameSheet(sheet, data, { title, subtitle: sheetSubtitle(data), stripe: [color], isCover: false });
}

interface Frame {
  readonly title: string;
  readonly subtitle: string;
  /** A third line. */
  readonly remark?: string;
  /** One colour a column; the last one goes on. */
  readonly stripe: readonly string[];
  readonly isCover: boolean;
}

export function frameSheet(
  sheet: SheetModel,
  { exportedAt }: ExportData,
  { title, subtitle, remark, stripe, isCover }: Frame,
): SheetModel {
  // A chart's `to` is the first free cell after it, hence the minus one. Both limits are read
  // before the closing line is written, which would itself push the last row down.
  const lastRow = Math.max(sheet.maxRow, ...sheet.charts.map(({ to }) => to.row - 1));
  const lastColumn = Math.max(sheet.maxCol, ...sheet.charts.map(({ to }) => to.col - 1));
  // Heights of rows 1 to 6: four for the band, a thin one for the stripe and one of empty space.
  // `indent` moves the title clear of the logo and has to grow with `side`.
  const { heights, dx, dy, side, sizes, indent } = isCover
    ? { heights: [10, 44, 22, 22, 4, 14], dx: 0, dy: 10, side: 112, sizes: { title: 24, subtitle: 11 }, indent: 14 }
    : { heights: [10, 34, 18, 10, 4, 14], dx: 4, dy: 3, side: 82, sizes: { title: 18, subtitle: 10 }, indent: 11 };
  for (const [at, height] of heights.entries()) sheet.height(at + 1, height);
  for (const margin of [1, lastColumn + 1]) sheet.width(margin, MARGIN_WIDTH);
  sheet.pictures.push({ at: { row: 1, col: 2 }, dx, dy, w: side, h: side });
  // Over the logo's own column, past the logo, whatever that column's width.
  sheet
    .set(2, 2, title, { font: { b: true, sz: sizes.title, color: white }, v: 'bottom', indent })
    .set(3, 2, subtitle, { font: { sz: sizes.subtitle, color: faint }, v: 'top', indent })
    .set(2, lastColumn, 'KESTROVA', { font: { b: true, sz: 12, color: brand }, h: 'right', v: 'bottom' })
    .set(3, lastColumn, 'мои данные', { font: { sz: 9, color: faint }, h: 'right', v: 'top' });
  if (remark) sheet.set(4, 2, remark, { font: { sz: 10, color: faint }, v: 'top', indent });

  // If the content ends at column 12, the right margin is 13 and the band still runs to 22. The
  // print area stops at 13, so the extra part is not printed.
  const bandWidth = Math.max(LEAST_BAND_WIDTH, lastColumn + 1);
  sheet.paint([1, 1, 4, bandWidth], { fill: band });
  for (let col = 1; col <= bandWidth; col++) {
    // With three colours, column 2 takes the second and column 10 the third. An empty list gives
    // index -1, and the band's own colour is used.
    sheet.paint([5, col, 5, col], { fill: stripe[Math.min(col, stripe.length) - 1] ?? band });
  }

  // The time is cut out of the text, «14:05» from an ISO stamp, so no time zone shifts it. Another
  // form of `exportedAt` would break the cut.
  const made = `Выгружено из Kestrova ${formatDateDots(exportedAt)} в ${exportedAt.slice(11, 16)}. Данные — те же, что в приложении.`;
  sheet.set(lastRow + 2, 2, made, REMARK);
  // Has to follow the heights and margin widths set above, because the page layout adds them up.
  sheet.print = printedPages(sheet, lastRow + 2, lastColumn + 1);
  return sheet;
}

/** One beside the other, over the columns of what stands below them. */
export function drawKpiTiles(sheet: SheetModel, tiles: readonly KpiTile[], section: ExportSection): void {
  let first = 2;
  for (const tile of tiles) {
    // A text of 20 characters asks for 1.4 × 22 = 30.8 and so gets more room than the usual 20.
    // Numbers and short texts ask for nothing extra.
    const long = isLong(tile.value) ? TITLE_LETTER_WIDTH * (String(tile.value).length + 2) : 0;
    const after = columnAfter(sheet, first, Math.max(TILE_WIDTH, long));
    // Rows 7 to 9 lie right under the six rows that `frameSheet` sizes. The tile ends one column
    // before the next one starts.
    drawKpiTile(sheet, [7, first, 9, after - 1], tile, section);
    first = after;
  }
}

export function drawKpiTile(
  sheet: SheetModel,
  [row, first, lastRow, last]: CellRange,
  { label, value, fmt, note }: KpiTile,
  { dark, tint }: ExportSection,
): void {
  sheet
    .height(row, 18)
    .height(row + 1, 30)
    .height(row + 2, 30)
    .set(row, first, label, { ...HINT, v: 'bottom', indent: 1 })
    .set(row + 1, first, value, {
      font: { b: true, sz: isLong(value) ? 14 : 20, color: dark },
      h: 'left',
      v: 'center',
      indent: 1,
      numFmt: fmt,
    })
    .set(row + 2, first, note, { font: { sz: 9 }, v: 'top', wrap: true, indent: 1 })
    .paint([row, first, lastRow, last], { fill: tint, left: ['thick', white], right: ['thick', white] });
  // Each row is merged by itself, so label, value and note keep their own cells.
  if (last > first) for (const at of [row, row + 1, row + 2]) sheet.merge([at, first, at, last]);
}

/**
 * Decides both the tile's width and its smaller font, which must change together.
 */
const isLong = (value: CellValue) => typeof value === 'string' && value.length > 12;

export function drawSectionTitle(sheet: SheetModel, { row, col }: CellPlace, title: string, hint = ''): void {
  // A height set earlier is kept, so a title placed beside another part does not resize a row that
  // part already relies on.
  sheet.height(row, sheet.heights.get(row) ?? 26).set(row, col, title, { font: { b: true, sz: 13 }, v: 'bottom' });
  // The title spills over the empty cells to its right, and a hint too close would cut it off.
  // «Платежи» has 7 letters, so the hint stays 1.4 × 8 = 11.2 away.
  if (hint)
    sheet.set(row, columnAfter(sheet, col, TITLE_LETTER_WIDTH * (title.length + 1)), hint, { ...HINT, v: 'bottom' });
}

function sheetSubtitle({ clientName, start, to }: ExportData): string {
  // An empty client name is filtered out, so no separator is left in front of the period.
  return [clientName, formatPeriodRange(start, to)].filter(Boolean).join(' · ');
}
