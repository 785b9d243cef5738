/** How a sheet is laid out on paper. */
import type { PrintSetup, SheetModel } from '@/export/xlsx/sheetModel';
import { heightOf } from './sheetRoom';

type Rows = SheetModel['blocks'][number];

/** A4 within its margins, in points. */
const [SHORT_SIDE, LONG_SIDE] = [523, 770];
/** Up to this width in points a sheet stands upright and can still be read. */
const PORTRAIT_WIDTH = 1000;
/** A sheet that is a little too long for one page is made smaller. */
const MOST_SQUEEZED = 1.25;
/** Another program's fonts and printers give a page a little less. */
const RESERVE = 0.95;

export function printedPages(sheet: SheetModel, lastRow: number, lastColumn: number): PrintSetup {
  const width = widthOf(sheet, lastColumn);
  const portrait = width <= PORTRAIT_WIDTH;
  const [across, down] = portrait ? [SHORT_SIDE, LONG_SIDE] : [LONG_SIDE, SHORT_SIDE];
  const pageHeight = RESERVE * down * Math.max(1, width / across);
  const onePage = heightOf(sheet, 1, lastRow) <= pageHeight * MOST_SQUEEZED;
  return {
    area: [1, 1, lastRow, lastColumn],
    portrait,
    onePage,
    breaks: onePage ? [] : pageBreaks(sheet, lastRow, pageHeight),
  };
}

/** In points. A character takes seven pixels, and each column five more. */
function widthOf(sheet: SheetModel, lastColumn: number): number {
  let width = 0;
  for (let col = 1; col <= lastColumn; col++) width += 0.75 * (7 * (sheet.widths.get(col) ?? 0) + 5);
  return width;
}

/** The rows after which a new page begins, so that no chart is torn, and where it costs little, no table either. */
function pageBreaks(sheet: SheetModel, lastRow: number, pageHeight: number): number[] {
  const fits = ([first, last]: Rows) => heightOf(sheet, first, last) <= pageHeight;
  const charts = sheet.charts.map(({ from, to }): Rows => [from.row, to.row - 1]).filter(fits);
  const tables = sheet.blocks.filter(fits);
  const breaks: number[] = [];
  for (let first = 1; first <= lastRow; ) {
    let end = first;
    while (end < lastRow && fits([first, end + 1])) end++;
    const startOfTorn = (blocks: readonly Rows[], at: number) =>
      blocks.filter(([from, to]) => from > first && from <= at && to > at).map(([from]) => from - 1);
    end = Math.min(end, ...startOfTorn(charts, end));
    const isGoodEnd = (at: number) =>
      startOfTorn(charts, at).length === 0 && heightOf(sheet, first, at) > pageHeight / 2;
    end = Math.min(end, ...startOfTorn(tables, end).filter(isGoodEnd));
    // One long table may go on as the program likes.
    if ([...charts, ...tables].every(([, to]) => to <= end)) break;
    breaks.push(end);
    first = end + 1;
  }
  return breaks;
}
