import type { CellPlace } from '@/export/xlsx/references';
import type { CellStyle, CellValue, SheetModel } from '@/export/xlsx/sheetModel';
import { drawSectionTitle, FORMATS, SHEET_PALETTE } from './sheetFrame';
import { linesOf, textRoom, widen } from './sheetRoom';

const { headerFill, rule, zebra, white } = SHEET_PALETTE;

const [HEADING_HEIGHT, ROW_HEIGHT, LINE_HEIGHT] = [30, 19, 13];
/** Beside the text of a cell. A filter also has its button in the heading, and one on the other side keeps it centred. */
const [PADDING, FILTER_PADDING] = [3, 5];
const [LEAST_WIDTH, LONGEST_LINE, LONGEST_HEADING] = [8, 48, 16];
/** Of values that are longer than their heading. */
const VALUE_ROOM: Readonly<Record<string, number>> = { [FORMATS.date]: 10, [FORMATS.money]: 10 };

export interface TableColumn<Row> {
  readonly title: string;
  readonly value: (row: Row) => CellValue;
  /** Without one the column is text. */
  readonly fmt?: string;
  readonly h?: 'center';
  /** Replaces members of the usual style. */
  readonly style?: (row: Row) => CellStyle | false;
  /** Draws a bar of this colour behind each number, the longer the greater it is. */
  readonly bar?: string;
}

export interface Table<Row> {
  /** Of the first heading. */
  readonly at: CellPlace;
  /** Stands over the headings. */
  readonly title?: string;
  readonly hint?: string;
  readonly columns: readonly TableColumn<Row>[];
  readonly rows: readonly Row[];
  readonly filter?: boolean;
  /** Its headings are printed again on every page. One table of a sheet can have that. */
  readonly repeated?: boolean;
  /** Every second row is shaded unless this says which. */
  readonly band?: (row: Row) => boolean;
}

export const FIRST_TABLE: CellPlace = { row: 12, col: 2 };

/** Where a table starts under what ended there, with room for its title. */
export const below = ({ row }: CellPlace): CellPlace => ({ row: row + 4, col: FIRST_TABLE.col });

export function column<Row>(
  title: string,
  value: (row: Row) => CellValue,
  fmt?: string,
  h?: 'center',
): TableColumn<Row> {
  return { title, value, ...(fmt && { fmt }), ...(h && { h }) };
}

/** Makes its columns as wide as they need to be, and gives its last cell: what follows is placed after that. */
export function drawTable<Row>(sheet: SheetModel, table: Table<Row>): CellPlace {
  const { at, title, hint, columns, rows, filter, repeated } = table;
  const end = { row: at.row + rows.length, col: at.col + columns.length - 1 };
  for (const [offset, one] of columns.entries()) drawColumn(sheet, table, one, at.col + offset);
  if (title) drawSectionTitle(sheet, { row: at.row - 1, col: at.col }, title, hint);
  if (filter && rows.length > 0) sheet.filter = [at.row, at.col, end.row, end.col];
  if (repeated) sheet.repeatedRow = at.row;
  sheet.blocks.push([at.row - 1, end.row]);
  return end;
}

function drawColumn<Row>(
  sheet: SheetModel,
  { at, rows, filter, band }: Table<Row>,
  { title, value, fmt, h, style, bar }: TableColumn<Row>,
  col: number,
): void {
  const isText = fmt === undefined;
  const date = fmt === FORMATS.date;
  const ownStyles = rows.map((row) => style?.(row) || undefined);
  const texts = rows.map((row, index) => ({
    text: isText ? String(value(row) ?? '') : '',
    bold: Boolean(ownStyles[index]),
  }));
  const padding = filter ? FILTER_PADDING : PADDING;
  const heading = filter ? Math.max(...title.split(' ').map((word) => textRoom(word, true))) : textRoom(title, true);
  const content = texts.reduce(
    (most, { text, bold }) => Math.max(most, textRoom(text, bold)),
    VALUE_ROOM[fmt ?? ''] ?? 0,
  );
  widen(
    sheet,
    col,
    Math.max(LEAST_WIDTH, Math.min(heading, LONGEST_HEADING) + padding, Math.min(content, LONGEST_LINE) + PADDING),
  );

  const room = sheet.widths.get(col) ?? 0;
  const textPlace = { h: 'left', indent: 1 } as const;
  heighten(sheet, at.row, HEADING_HEIGHT, linesOf(title, room - padding, true));
  sheet.set(at.row, col, title, {
    // At the right edge it would run into the next heading, and under the button of its own filter.
    ...(isText && !h ? textPlace : { h: 'center' }),
    v: 'center',
    fill: headerFill,
    font: { b: true, sz: 10, color: white },
    wrap: true,
    bottom: ['medium', headerFill],
  });

  // Two objects serve the whole column, so the style table knows each cell's style at once.
  const plain: CellStyle = {
    ...(isText && !h ? textPlace : { h: h ?? (date ? 'center' : 'right') }),
    v: 'center',
    wrap: isText,
    fill: white,
    font: { sz: 10 },
    bottom: ['thin', rule],
    numFmt: fmt,
  };
  const shaded = { ...plain, fill: zebra };
  for (const [index, row] of rows.entries()) {
    const [place, { text, bold } = { text: '', bold: false }] = [at.row + 1 + index, texts[index]];
    const usual = (band ? band(row) : index % 2 === 1) ? shaded : plain;
    const own = ownStyles[index];
    heighten(sheet, place, ROW_HEIGHT, linesOf(text, room - PADDING, bold));
    sheet.set(place, col, value(row), own ? { ...usual, ...own } : usual, { date });
  }
  if (bar && rows.length > 0) sheet.bars.push({ col, row1: at.row + 1, row2: at.row + rows.length, color: bar });
}

/** A row that has a height already belongs to a neighbour too, and only grows for a text that would be cut. */
function heighten(sheet: SheetModel, row: number, usual: number, lines: number): void {
  sheet.height(row, Math.max(sheet.heights.get(row) ?? usual, ROW_HEIGHT + LINE_HEIGHT * (lines - 1)));
}
