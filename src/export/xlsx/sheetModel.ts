/** A sheet as it is drawn, before it is written. Rows and columns count from 1; colours are six hex digits. */
import type { CellPlace, CellRange } from './references';

export type CellValue = string | number | null;
type Edge = readonly [style: 'thin' | 'medium' | 'thick', color: string];

export interface CellFont {
  readonly b?: boolean;
  readonly i?: boolean;
  readonly u?: boolean;
  readonly sz?: number;
  readonly color?: string;
}

export interface CellStyle {
  readonly fill?: string;
  readonly font?: CellFont;
  readonly h?: 'left' | 'center' | 'right';
  readonly v?: 'top' | 'center' | 'bottom';
  readonly wrap?: boolean;
  readonly indent?: number;
  readonly numFmt?: string | undefined;
  readonly left?: Edge;
  readonly right?: Edge;
  readonly top?: Edge;
  readonly bottom?: Edge;
}

export interface Cell {
  readonly v: CellValue;
  readonly s?: CellStyle | undefined;
  /** The text is a date, YYYY-MM-DD. */
  readonly date?: boolean | undefined;
  /** The name of the sheet that the cell leads to. */
  readonly link?: string;
}

/** The logo. Offsets and sizes are in pixels. */
export interface SheetPicture {
  readonly at: CellPlace;
  readonly dx: number;
  readonly dy: number;
  readonly w: number;
  readonly h: number;
}

export interface ChartSeries {
  readonly name: string;
  readonly color: string;
  readonly nameCell: CellPlace;
  readonly col: number;
  readonly values: readonly (number | null)[];
}

/** The sheet holds the same names, categories and values in the cells that the chart points at. */
export interface ChartSpec {
  readonly kind: 'col' | 'colStacked' | 'line';
  readonly title: string;
  readonly from: CellPlace;
  readonly to: CellPlace;
  readonly catCol: number;
  readonly row1: number;
  readonly cats: readonly string[];
  /** How a program that reads the categories from their cells again writes dates. To a text it does nothing. */
  readonly catFormat: string;
  readonly numFmt: string;
  readonly labels: boolean;
  readonly series: readonly ChartSeries[];
}

export interface DataBar {
  readonly col: number;
  readonly row1: number;
  readonly row2: number;
  readonly color: string;
}

/** A sheet is printed one page wide. */
export interface PrintSetup {
  readonly area: CellRange;
  readonly portrait: boolean;
  /** Made small enough to be one page long, too. */
  readonly onePage: boolean;
  /** The rows after which a new page begins. */
  readonly breaks: readonly number[];
}

export class SheetModel {
  readonly name: string;
  readonly tab: string;
  readonly cells = new Map<number, Map<number, Cell>>();
  readonly heights = new Map<number, number>();
  readonly widths = new Map<number, number>();
  readonly merges: CellRange[] = [];
  readonly pictures: SheetPicture[] = [];
  readonly charts: ChartSpec[] = [];
  readonly bars: DataBar[] = [];
  /** The first and the last row of what is better not torn between pages. */
  readonly blocks: (readonly [number, number])[] = [];
  filter: CellRange | undefined;
  print: PrintSetup | undefined;
  /** Printed at the top of every page. */
  repeatedRow: number | undefined;
  maxRow = 0;
  maxCol = 0;

  constructor(name: string, tab: string) {
    this.name = name;
    this.tab = tab;
  }

  set(row: number, col: number, v: CellValue, s?: CellStyle, extra?: Pick<Cell, 'date' | 'link'>): this {
    this.cells.set(row, (this.cells.get(row) ?? new Map<number, Cell>()).set(col, { ...extra, v, s }));
    this.maxRow = Math.max(this.maxRow, row);
    this.maxCol = Math.max(this.maxCol, col);
    return this;
  }

  /** Lays a style under what the cells have set themselves. */
  paint([row1, col1, row2, col2]: CellRange, style: CellStyle): this {
    for (let row = row1; row <= row2; row++) {
      for (let col = col1; col <= col2; col++) {
        const cell = this.cells.get(row)?.get(col);
        this.set(row, col, cell?.v ?? null, { ...style, ...cell?.s, font: { ...style.font, ...cell?.s?.font } }, cell);
      }
    }
    return this;
  }

  merge(range: CellRange): this {
    this.merges.push(range);
    return this;
  }

  /** In points. */
  height(row: number, points: number): this {
    this.heights.set(row, points);
    return this;
  }

  /** In characters. */
  width(col: number, characters: number): this {
    this.widths.set(col, characters);
    return this;
  }
}
