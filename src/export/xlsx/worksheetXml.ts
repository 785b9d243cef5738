/*
 * Writes one sheet as a worksheet part: its columns, rows and cells, then merges, data bars, links
 * and page setup. The sheet keeps its cells and widths in maps that remember the order of setting,
 * so they are sorted by number before they are written. Each cell asks the shared style table for
 * its format's number, and this fills the table as a side effect, so the styles can be written
 * only after every sheet.
 */
import { cellRef, dateSerial, rangeRef } from './references';
import type { Cell, DataBar, SheetModel } from './sheetModel';
import { colorElement, type StyleTable } from './styleTable';
import { countedElement, element, group, NAMESPACES, textElement, xmlEscape, xmlPart } from './xml';

/** A spreadsheet program refuses a file with a longer text in a cell. */
const CELL_TEXT_LIMIT = 32_767;

/** The order of the children is the schema's, and the strictest reader holds to it. */
export function worksheetXml(sheet: SheetModel, styles: StyleTable, hasDrawing: boolean): string {
  // One element for each column with a width of its own; `min` and `max` would allow a span, but
  // here they are equal.
  const columns = inOrder(sheet.widths).map(([col, width]) =>
    element('col', { min: col, max: col, width, customWidth: 1 }),
  );
  const merges = sheet.merges.map((range) => element('mergeCell', { ref: rangeRef(range) }));
  const links = linkElements(sheet);
  // A sheet without a print setup is landscape, one page wide and as long as it needs:
  // `fitToHeight` is then 0, which sets no limit.
  const { portrait = false, onePage = false, breaks = [] } = sheet.print ?? {};
  // A width may be set beyond the last filled column: cells up to column 3 and a width on column 5
  // give 5. The 1 keeps an empty sheet at a valid A1:A1.
  const lastColumn = Math.max(1, sheet.maxCol, ...sheet.widths.keys());
  return xmlPart(
    element(
      'worksheet',
      { xmlns: NAMESPACES.sheet, 'xmlns:r': NAMESPACES.relationships },
      group('sheetPr', colorElement(sheet.tab, 'tabColor'), element('pageSetUpPr', { fitToPage: 1 })),
      element('dimension', { ref: rangeRef([1, 1, Math.max(1, sheet.maxRow), lastColumn]) }),
      group(
        'sheetViews',
        element(
          'sheetView',
          { showGridLines: 0, workbookViewId: 0 },
          element('selection', { activeCell: 'A1', sqref: 'A1' }),
        ),
      ),
      element('sheetFormatPr', { defaultRowHeight: 15 }),
      columns.length > 0 && group('cols', columns),
      group('sheetData', rowElements(sheet, styles)),
      sheet.filter && element('autoFilter', { ref: rangeRef(sheet.filter) }),
      merges.length > 0 && countedElement('mergeCells', merges),
      sheet.bars.map(dataBarXml),
      links.length > 0 && group('hyperlinks', links),
      onePage && element('printOptions', { horizontalCentered: 1 }),
      element('pageMargins', { left: 0.4, right: 0.4, top: 0.5, bottom: 0.5, header: 0.3, footer: 0.3 }),
      element('pageSetup', {
        paperSize: 9,
        orientation: portrait ? 'portrait' : 'landscape',
        fitToWidth: 1,
        fitToHeight: Number(onePage),
      }),
      group('headerFooter', textElement('oddFooter', `&L&8Kestrova · ${sheet.name}&R&8&P / &N`)),
      breaks.length > 0 &&
        element(
          'rowBreaks',
          { count: breaks.length, manualBreakCount: breaks.length },
          breaks.map((id) => element('brk', { id, max: 16_383, man: 1 })),
        ),
      hasDrawing && element('drawing', { 'r:id': 'rId1' }),
    ),
  );
}

/** Written by hand, because two years of sets are 50 000 of these. A text is always a text, never a formula. */
function cellXml(row: number, col: number, { v, s, date }: Cell, styles: StyleTable): string {
  const style = styles.id(s);
  // Format 0 is what a cell has by default, so the attribute is left out.
  const head = `<c r="${cellRef(row, col)}"${style ? ` s="${style}"` : ''}`;
  // An empty cell is still written, because it may carry a fill or a border.
  if (v === null || v === '') return `${head}/>`;
  if (typeof v === 'number') return `${head}><v>${v}</v></c>`;
  // Numbers have returned above, so `v` is a text here. The cell holds a plain serial number, and
  // only the style's number format makes it look like a date.
  if (date) return `${head}><v>${dateSerial(v)}</v></c>`;
  return `${head} t="inlineStr"><is><t xml:space="preserve">${xmlEscape(v.slice(0, CELL_TEXT_LIMIT))}</t></is></c>`;
}

function rowElements(sheet: SheetModel, styles: StyleTable): string[] {
  const rows: string[] = [];
  // Goes by number and not through the map, so the rows come out ascending, as the format
  // requires.
  for (let row = 1; row <= sheet.maxRow; row++) {
    const [cells = new Map<number, Cell>(), ht] = [sheet.cells.get(row), sheet.heights.get(row)];
    // A row that has a height but no cells is kept, since the height would be lost otherwise.
    if (cells.size === 0 && ht === undefined) continue;
    const content = inOrder(cells).map(([col, cell]) => cellXml(row, col, cell, styles));
    rows.push(element('row', { r: row, ht, customHeight: ht !== undefined && 1 }, content));
  }
  return rows;
}

/**
 * `at` is the bar's place in the sheet's list. Priorities start at 1 and must differ between the
 * rules of a sheet.
 */
function dataBarXml({ col, row1, row2, color }: DataBar, at: number): string {
  const bar = group('dataBar', element('cfvo', { type: 'min' }), element('cfvo', { type: 'max' }), colorElement(color));
  return element(
    'conditionalFormatting',
    { sqref: rangeRef([row1, col, row2, col]) },
    element('cfRule', { type: 'dataBar', priority: at + 1 }, bar),
  );
}

/**
 * The target is a place in the same workbook, so `location` is enough and no relationship is
 * needed.
 */
function linkElements({ cells }: SheetModel): string[] {
  const links: string[] = [];
  for (const [row, ofRow] of cells) {
    for (const [col, { link, v }] of ofRow) {
      if (link)
        links.push(element('hyperlink', { ref: cellRef(row, col), location: `'${link}'!A1`, display: v ?? '' }));
    }
  }
  return links;
}

/**
 * The spread makes a new array, so sorting leaves the map as it was.
 */
const inOrder = <T>(byNumber: ReadonlyMap<number, T>) => [...byNumber].sort(([a], [b]) => a - b);
