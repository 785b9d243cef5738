import { isValidLocalDate, makeLocalDate } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { anyOf, NO_LETTER_BEFORE, pattern, standalone } from './sheetPatterns';

const YEAR_FIRST_DATE = String.raw`(?<!\d)(\d{4})(?<mark>[./-])(\d{2})\k<mark>(\d{2})(?!\d)`;
/** Its separators are the same: «18.5-24.9» is a norm. */
const DAY_FIRST_DATE = String.raw`(?<!\d)(\d{1,2})(?<separator>[./-])(\d{1,2})\k<separator>(\d{4}|\d{2})(?![.,]?\d)`;
const BIRTH_LABEL = NO_LETTER_BEFORE + anyOf('рожд…', String.raw`birth\s*(?:date|day)?`, 'dob');

const YEAR_FIRST_DATES = pattern(YEAR_FIRST_DATE, 'g');
const DAY_FIRST_DATES = pattern(DAY_FIRST_DATE, 'g');
const BIRTH_DATES = pattern(String.raw`${BIRTH_LABEL}[^\p{L}\d]*(?:${YEAR_FIRST_DATE}|${DAY_FIRST_DATE})`, 'g');
const BIRTH_BELOW = pattern(String.raw`${BIRTH_LABEL}\D*$`);
const DATES_SIDE_BY_SIDE = /\d[./-]\d+\s\P{L}*\d[./-]\d/u;
const TIME_OF_DAY = /\d:\d\d/;
const DATE_WORD = pattern(standalone('дата', 'date'));
const DATE_BELOW = pattern(String.raw`${standalone('дата', 'date')}\D*$`);

/** A line with the latest of its dates. */
interface DatedLine {
  readonly index: number;
  readonly date: LocalDate;
  readonly callsItDate: boolean;
  readonly wording: string;
}

/** The first line that calls itself a date, else the first line that has any. */
export function findAnalysisDate(lines: readonly string[]): DatedLine | undefined {
  const dated = datedLines(lines);
  return dated.find(({ callsItDate }) => callsItDate) ?? dated[0];
}

/** Where a file may go on with another analysis: its line is the same but for the figures, unlike the date of a print. */
export function laterAnalysisDates(lines: readonly string[], first: DatedLine): number[] {
  return datedLines(lines)
    .filter(({ index, date, wording }) => index > first.index && date !== first.date && wording === first.wording)
    .map(({ index }) => index);
}

function datedLines(lines: readonly string[]): DatedLine[] {
  return lines.flatMap((line, index) => {
    const written = writtenDates(line).sort();
    const callsItDate = DATE_WORD.test(line);
    // The date of birth may be left empty.
    const isOfTest = callsItDate || TIME_OF_DAY.test(line);
    if (!isOfTest && BIRTH_BELOW.test(lines[index - 1] ?? '')) written.shift();
    const date = written.findLast(isOfAnalysis);
    return date ? { index, date, callsItDate, wording: line.replace(/\d+/g, '') } : [];
  });
}

export function datesInLine(line: string): LocalDate[] {
  return writtenDates(line).filter(isOfAnalysis);
}

/** Unlike «Дата анализа 03.02.2026 Напечатано 04.02.2026», or dates that the line above names one by one. */
export function headsComparison(line: string, above = ''): boolean {
  return DATES_SIDE_BY_SIDE.test(line) && !BIRTH_BELOW.test(above) && !DATE_BELOW.test(above);
}

/** One that is named, or too early for an analysis. */
export function holdsBirthDate(line: string): boolean {
  return line.search(BIRTH_DATES) >= 0 || writtenDates(line).some((date) => !isOfAnalysis(date));
}

function isOfAnalysis(date: LocalDate): boolean {
  return date >= '2000' && date < '2101';
}

/** Those written year first, then those written day first, without the dates of birth. */
function writtenDates(text: string): LocalDate[] {
  const line = text.replace(BIRTH_DATES, ' ');
  const yearFirst = Array.from(line.matchAll(YEAR_FIRST_DATES), ([, year, , month, day]) => `${year}-${month}-${day}`);
  const dayFirst = Array.from(line.matchAll(DAY_FIRST_DATES), ([, first, , second, year = '']) => {
    const isMonthFirst = Number(second) > 12 && Number(first) <= 12;
    const [day, month] = isMonthFirst ? [second, first] : [first, second];
    return makeLocalDate(Number(year.length === 2 ? `20${year}` : year), Number(month), Number(day));
  });
  return [...yearFirst, ...dayFirst].filter(isValidLocalDate);
}
