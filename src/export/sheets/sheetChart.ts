import type { CellPlace } from '@/export/xlsx/references';
import type { ChartSpec, SheetModel } from '@/export/xlsx/sheetModel';
import { columnAfter, rowAfter } from './sheetRoom';
import { drawTable, FIRST_TABLE, type Table } from './sheetTable';

const CHART_WIDTH = 65;
export const CHART_HEIGHT = 270;
const GAP = 3;

interface TableChart<Row> extends Pick<ChartSpec, 'kind' | 'title' | 'numFmt' | 'labels'> {
  readonly at: CellPlace;
  readonly height?: number;
  /** The colour of each column that is drawn, by its title. The first column names the categories. */
  readonly colors: Readonly<Record<string, string>>;
  readonly category?: (row: Row) => string;
  readonly catFormat?: string;
}

/** Gives the first cell that is free again, both below and beside the chart. */
export function drawChart<Row>(
  sheet: SheetModel,
  { at, columns, rows }: Table<Row>,
  { at: from, height = CHART_HEIGHT, colors, category, catFormat = 'General', ...chart }: TableChart<Row>,
): CellPlace {
  const series = columns.flatMap(({ title, value }, offset) => {
    const [color, col] = [colors[title], at.col + offset];
    const values = rows.map(value).map((cell) => (typeof cell === 'number' ? cell : null));
    return color ? { name: title, color, nameCell: { row: at.row, col }, col, values } : [];
  });
  const cats = rows.map(category ?? ((row) => String(columns[0]?.value(row))));
  const to = { row: rowAfter(sheet, from.row, height), col: columnAfter(sheet, from.col, CHART_WIDTH) };
  sheet.charts.push({ ...chart, from, to, catCol: at.col, row1: at.row + 1, cats, catFormat, series });
  return to;
}

/**
 * To the right of all that is on the sheet: a chart, and under it the figures that it is drawn from, not above
 * `leastRow`. The chart comes first, so that it lies whole on the first page however long the period is.
 */
export function drawChartWithFigures<Row>(
  sheet: SheetModel,
  figures: Omit<Table<Row>, 'at'>,
  chart: Omit<TableChart<Row>, 'at'>,
  leastRow = 0,
): void {
  const at = besideAll(sheet);
  const table = { ...figures, at: { row: Math.max(rowAfter(sheet, at.row, CHART_HEIGHT) + 2, leastRow), col: at.col } };
  drawTable(sheet, table);
  drawChart(sheet, table, { ...chart, at });
}

/** To the right of all that is on the sheet, and under a row that every page repeats with whatever lies on it. */
export function besideAll(sheet: SheetModel): CellPlace {
  sheet.width(sheet.maxCol + 1, GAP);
  return { row: sheet.repeatedRow ? sheet.repeatedRow + 1 : FIRST_TABLE.row - 1, col: sheet.maxCol + 2 };
}
