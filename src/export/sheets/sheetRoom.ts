/** The room that things take on a sheet: widths in characters, as a column has them, and heights in points. */
import type { SheetModel } from '@/export/xlsx/sheetModel';

const PLAIN_WIDTH = 9;
const PLAIN_HEIGHT = 15;
/** A letter of size 10, bold or not. */
const LETTER_WIDTH = 0.95;
const BOLD_LETTER_WIDTH = 1.05;

export const textRoom = (text: string, bold = false) => text.length * (bold ? BOLD_LETTER_WIDTH : LETTER_WIDTH);

/** How many lines a text takes when only whole words go on the next one. */
export function linesOf(text: string, room: number, bold = false): number {
  if (textRoom(text, bold) <= room) return 1;
  let [lines, used] = [1, 0];
  for (const word of text.split(/\s+/)) {
    const width = textRoom(word, bold);
    if (used > 0 && used + width > room) [lines, used] = [lines + 1, 0];
    lines += Math.max(0, Math.ceil(width / room) - 1);
    used += width + textRoom(' ');
  }
  return lines;
}

export function widen(sheet: SheetModel, col: number, width: number): void {
  sheet.width(col, Math.max(sheet.widths.get(col) ?? 0, Math.ceil(width)));
}

/** The column that follows what begins at `col` and is at least so wide. */
export function columnAfter(sheet: SheetModel, col: number, width: number): number {
  let after = col;
  for (let left = width; left > 0; after++) {
    widen(sheet, after, sheet.widths.get(after) ?? PLAIN_WIDTH);
    left -= sheet.widths.get(after) ?? PLAIN_WIDTH;
  }
  return after;
}

/** The row that follows what begins at `row` and is at least so high. */
export function rowAfter(sheet: SheetModel, row: number, height: number): number {
  let after = row;
  for (let left = height; left > 0; after++) left -= sheet.heights.get(after) ?? PLAIN_HEIGHT;
  return after;
}

export function heightOf(sheet: SheetModel, firstRow: number, lastRow: number): number {
  let height = 0;
  for (let row = firstRow; row <= lastRow; row++) height += sheet.heights.get(row) ?? PLAIN_HEIGHT;
  return height;
}
