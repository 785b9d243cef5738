/*
 * Turns row and column numbers that count from 1 into the A1 references that cells, ranges and
 * formulas use, and dates into serial numbers.
 */
import { daysBetween } from '@/core/dates/localDate';

/** Both count from 1. */
export interface CellPlace {
  readonly row: number;
  readonly col: number;
}

/** First row, first column, last row, last column. */
export type CellRange = readonly [number, number, number, number];

/** 1 is A, 27 is AA. */
function columnLetters(col: number): string {
  // Column 52 gives floor(51 / 26) = 1, so A, then 51 % 26 = 25, so Z: AZ. Taking 1 off first is
  // needed because these digits have no zero.
  return col < 1 ? '' : columnLetters(Math.floor((col - 1) / 26)) + String.fromCharCode(65 + ((col - 1) % 26));
}

export const cellRef = (row: number, col: number) => columnLetters(col) + row;

export const rangeRef = ([row1, col1, row2, col2]: CellRange) => `${cellRef(row1, col1)}:${cellRef(row2, col2)}`;

export const sheetCellRef = (sheet: string, { row, col }: CellPlace) => `'${sheet}'!$${columnLetters(col)}$${row}`;

/**
 * The sheet's name stands before the first corner only: 'Data'!$A$1:$C$9.
 */
export function sheetRangeRef(sheet: string, [row, col, row2, col2]: CellRange): string {
  return `${sheetCellRef(sheet, { row, col })}:$${columnLetters(col2)}$${row2}`;
}

export const sheetRowRef = (sheet: string, row: number) => `'${sheet}'!$${row}:$${row}`;

/**
 * In the 1900 date system 1 January 1970 is day 25 569, and the days since then are added to it.
 */
export const dateSerial = (date: string) => 25_569 + daysBetween('1970-01-01', date);
