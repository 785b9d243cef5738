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
const NAMES_BIRTH = pattern(BIRTH_LABEL);
const DATE_WORD = pattern(standalone('дата', 'date'));

/** A line with the latest of its dates. */
interface DatedLine {
  readonly index: number;
  readonly date: LocalDate;
  readonly dates: number;
  readonly callsItDate: boolean;
}

/** The first line that calls itself a date, else the first line that has any. */
export function findAnalysisDate(lines: readonly string[]): DatedLine | undefined {
  const dated = datedLines(lines);
  return dated.find(({ callsItDate }) => callsItDate) ?? dated[0];
}

/** Where a file may go on with another analysis: its date is written in the same way. */
export function laterAnalysisDates(lines: readonly string[], first: DatedLine): number[] {
  return datedLines(lines)
    .filter(({ date, dates, callsItDate }) => date !== first.date && dates === 1 && callsItDate === first.callsItDate)
    .map(({ index }) => index)
    .filter((index) => index > first.index);
}

/** Without the dates of birth. */
function datedLines(lines: readonly string[]): DatedLine[] {
  return lines.flatMap((line, index) => {
    const dates = datesInLine(line.replace(BIRTH_DATES, ' ')).sort();
    const callsItDate = DATE_WORD.test(line);
    const above = lines[index - 1] ?? '';
    if (!callsItDate && NAMES_BIRTH.test(above) && datesInLine(above).length === 0) dates.shift();
    const date = dates.at(-1);
    return date ? { index, date, dates: dates.length, callsItDate } : [];
  });
}

/** Those written year first, then those written day first. */
export function datesInLine(line: string): LocalDate[] {
  const yearFirst = Array.from(line.matchAll(YEAR_FIRST_DATES), ([, year, , month, day]) => `${year}-${month}-${day}`);
  const dayFirst = Array.from(line.matchAll(DAY_FIRST_DATES), ([, first, , second, year = '']) => {
    const isMonthFirst = Number(second) > 12 && Number(first) <= 12;
    const [day, month] = isMonthFirst ? [second, first] : [first, second];
    return makeLocalDate(Number(year.length === 2 ? `20${year}` : year), Number(month), Number(day));
  });
  return [...yearFirst, ...dayFirst].filter((date) => isValidLocalDate(date) && date >= '2000' && date < '2101');
}
