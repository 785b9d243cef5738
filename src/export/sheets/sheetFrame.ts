/** What every sheet has: the dark band with the logo, tiles, section titles and the closing line. */
import { type CellStyle, type CellValue, SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportData } from '@/model/export/exportData';
import type { ExportSection } from '@/model/export/exportSections';
import { formatDateDots, formatPeriodRange } from '@/model/export/exportTexts';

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

export const FORMATS = {
  money: '#,##0 "₽"',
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
const HEADER_BAND_WIDTH = 22;

export const HINT: CellStyle = { font: { sz: 9, color: muted } };
export const REMARK: CellStyle = { font: { i: true, sz: 9, color: muted } };

export interface KpiTile {
  readonly label: string;
  readonly value: CellValue;
  readonly fmt?: string;
  readonly note: string;
}

/** A section's sheet with its header. `widths` begins with the first column. */
export function startSectionSheet(
  { title, color }: ExportSection,
  data: ExportData,
  widths: readonly number[],
  rightColumn: number,
): SheetModel {
  const sheet = new SheetModel(title, color);
  for (const [at, width] of widths.entries()) sheet.width(at + 1, width);
  drawSheetHeader(sheet, title, sheetSubtitle(data), [color], rightColumn, false);
  return sheet;
}

/** Columns under the charts. */
export const chartColumns = (count: number) => Array<number>(count).fill(9);

export function drawSheetHeader(
  sheet: SheetModel,
  title: string,
  subtitle: string,
  stripe: readonly string[],
  rightColumn: number,
  isCover: boolean,
): void {
  const { heights, dx, dy, side, sizes, indent } = isCover
    ? { heights: [10, 44, 22, 22, 4, 14], dx: 0, dy: 10, side: 112, sizes: { title: 24, subtitle: 11 }, indent: 2 }
    : { heights: [10, 34, 18, 10, 4, 14], dx: 4, dy: 3, side: 82, sizes: { title: 18, subtitle: 10 }, indent: 1 };
  for (const [at, height] of heights.entries()) sheet.height(at + 1, height);
  sheet.pictures.push({ at: { row: 1, col: 2 }, dx, dy, w: side, h: side });
  sheet
    .set(2, 3, title, { font: { b: true, sz: sizes.title, color: white }, v: 'bottom', indent })
    .set(3, 3, subtitle, { font: { sz: sizes.subtitle, color: faint }, v: 'top', indent })
    .set(2, rightColumn, 'KESTROVA', { font: { b: true, sz: 12, color: brand }, h: 'right', v: 'bottom' })
    .set(3, rightColumn, 'мои данные', { font: { sz: 9, color: faint }, h: 'right', v: 'top' })
    .paint([1, 1, 4, HEADER_BAND_WIDTH], { fill: band });
  for (let col = 1; col <= HEADER_BAND_WIDTH; col++) {
    sheet.paint([5, col, 5, col], { fill: stripe[Math.min(col, stripe.length) - 1] ?? band });
  }
}

/** A tile reaches from its first to its last column. */
export function drawKpiTiles(
  sheet: SheetModel,
  row: number,
  tiles: readonly (readonly [first: number, last: number, tile: KpiTile])[],
  { dark, tint }: ExportSection,
): void {
  sheet
    .height(row, 18)
    .height(row + 1, 30)
    .height(row + 2, 30);
  for (const [first, last, { label, value, fmt, note }] of tiles) {
    const sz = typeof value === 'string' && value.length > 12 ? 14 : 20;
    sheet
      .set(row, first, label, { ...HINT, v: 'bottom', indent: 1 })
      .set(row + 1, first, value, {
        font: { b: true, sz, color: dark },
        h: 'left',
        v: 'center',
        indent: 1,
        numFmt: fmt,
      })
      .set(row + 2, first, note, { font: { sz: 9 }, v: 'top', wrap: true, indent: 1 })
      .paint([row, first, row + 2, last], { fill: tint, left: ['thick', white], right: ['thick', white] });
    if (last > first) for (const at of [row, row + 1, row + 2]) sheet.merge([at, first, at, last]);
  }
}

export function drawSectionTitle(sheet: SheetModel, row: number, col: number, title: string, hint = ''): void {
  sheet.height(row, 26).set(row, col, title, { font: { b: true, sz: 13 }, v: 'bottom' });
  if (hint) sheet.set(row, col + 2, hint, { ...HINT, v: 'bottom' });
}

/** One empty row stands between the content and this line. */
export function drawExportFooter(sheet: SheetModel, { exportedAt }: ExportData, lastUsedRow: number): SheetModel {
  const text = `Выгружено из Kestrova ${formatDateDots(exportedAt)} в ${exportedAt.slice(11, 16)}. Данные — те же, что в приложении.`;
  return sheet.set(lastUsedRow + 2, 2, text, REMARK);
}

function sheetSubtitle({ clientName, start, to }: ExportData): string {
  return [clientName, formatPeriodRange(start, to)].filter(Boolean).join(' · ');
}
