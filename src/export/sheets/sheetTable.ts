/** A table on a sheet, and a chart of its columns. */
import type { CellPlace } from '@/export/xlsx/references';
import type { CellStyle, CellValue, ChartSpec, SheetModel } from '@/export/xlsx/sheetModel';
import { FORMATS, SHEET_PALETTE } from './sheetFrame';

const { headerFill, rule, zebra, white } = SHEET_PALETTE;

export interface TableColumn<Row> {
  readonly title: string;
  readonly value: (row: Row) => CellValue;
  /** Without one the column is text. */
  readonly fmt?: string;
  readonly h?: 'center';
  /** Replaces members of the usual style. */
  readonly style?: (row: Row) => CellStyle | false;
}

export interface Table<Row> {
  /** Of the first heading. */
  readonly at: CellPlace;
  readonly columns: readonly TableColumn<Row>[];
  readonly rows: readonly Row[];
  readonly filter?: boolean;
  /** Every second row is shaded unless this says which. */
  readonly band?: (row: Row) => boolean;
}

export function column<Row>(
  title: string,
  value: (row: Row) => CellValue,
  fmt?: string,
  h?: 'center',
): TableColumn<Row> {
  return { title, value, ...(fmt && { fmt }), ...(h && { h }) };
}

/** Gives the last row that it has used. */
export function drawTable<Row>(sheet: SheetModel, { at, columns, rows, filter, band }: Table<Row>): number {
  const last = at.row + rows.length;
  sheet.height(at.row, 30);
  for (let row = at.row + 1; row <= last; row++) sheet.height(row, 19);
  for (const [offset, { title, value, fmt, h, style }] of columns.entries()) {
    const col = at.col + offset;
    const date = fmt === FORMATS.date;
    const placed = (isNumber: boolean): CellStyle => ({
      h: h ?? (isNumber ? 'right' : 'left'),
      v: 'center',
      indent: isNumber || h ? 0 : 1,
    });
    sheet.set(at.row, col, title, {
      ...placed(Boolean(fmt)),
      fill: headerFill,
      font: { b: true, sz: 10, color: white },
      wrap: true,
      bottom: ['medium', headerFill],
    });

    // Two objects serve the whole column, so the style table knows each cell's style at once.
    const plain: CellStyle = {
      ...placed(Boolean(fmt)),
      fill: white,
      font: { sz: 10 },
      bottom: ['thin', rule],
      numFmt: fmt,
    };
    const shaded = { ...plain, fill: zebra };
    for (const [index, row] of rows.entries()) {
      const usual = (band ? band(row) : index % 2 === 1) ? shaded : plain;
      const own = style?.(row);
      sheet.set(at.row + 1 + index, col, value(row), own ? { ...usual, ...own } : usual, { date });
    }
  }
  if (filter && rows.length > 0) sheet.filter = [at.row, at.col, last, at.col + columns.length - 1];
  return last;
}

interface TableChart<Row> extends Pick<ChartSpec, 'kind' | 'title' | 'from' | 'to' | 'numFmt' | 'labels'> {
  /** The colour of each column that is drawn, by its position in the table. The first column names the categories. */
  readonly colors: Readonly<Record<number, string>>;
  readonly category?: (row: Row) => string;
}

export function drawChart<Row>(
  sheet: SheetModel,
  { at, columns, rows }: Table<Row>,
  { colors, category, ...chart }: TableChart<Row>,
): void {
  const series = columns.flatMap(({ title, value }, offset) => {
    const [color, col] = [colors[offset], at.col + offset];
    const values = rows.map(value).map((cell) => (typeof cell === 'number' ? cell : null));
    return color ? { name: title, color, nameCell: { row: at.row, col }, col, values } : [];
  });
  const cats = rows.map(category ?? ((row) => String(columns[0]?.value(row))));
  sheet.charts.push({ ...chart, catCol: at.col, row1: at.row + 1, cats, series });
}
