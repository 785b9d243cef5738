import { wholeMonthsBetween } from '@/core/dates/weeksAndMonths';
import { DECOY_LABELS, type MetricRule } from './metricRules';
import { datesInLine, headsComparison, holdsBirthDate } from './sheetDates';
import { blanks, NO_LETTER_AFTER, NO_LETTER_BEFORE, pattern, printedNumber, standalone } from './sheetPatterns';

export interface MetricReading {
  readonly value: number;
  readonly inPercent: boolean;
}

/** A line of dates, under which earlier measurements stand in columns. */
export interface HistoryRow {
  readonly index: number;
  readonly dates: number;
  readonly latestColumn: number;
  /** Its dates surely head columns, so that rows with more than numbers count as measurements, too. */
  readonly isTableHead: boolean;
}

interface NumberToken {
  readonly value: number;
  /** With a sign it is the change since the last time. */
  readonly isChange: boolean;
  readonly position: number;
  readonly hasPercentSign: boolean;
}

const FIGURE = String.raw`\d{1,4}(?:[.,]\d{1,3})?`;
const SIGN = '[-–−+]';
const NUMBER = `${SIGN}?${FIGURE}`;
const NUMBER_TOKENS = pattern(String.raw`(?<![\d.,])(${SIGN}?)(${FIGURE})(?![.,]?\d)(\s*%)?`, 'g');
const UNIT = String.raw`(?:%|(?:кг|kg)(?:\s*/\s*[мm]²)?|ккал|kcal|л|l)`;
const BARE_NUMBER = pattern(String.raw`^\s*(${FIGURE})\s*(${UNIT})?\s*(?:\([^)]*\))?\s*$`);
const DASH = '[-–—−~]';
const TO = String.raw`(?:${DASH}|…|\.{3})`;
const LIMIT = String.raw`${standalone('до', 'от')}\s*${FIGURE}(?![.,]?\d)`;
/** «50,0 - 65,0», «до 25» or «<10», before any other number. Not «68,4 -0,6», which is a change, nor «25,7 кг – 37,6 %». */
const NORM_FIRST = pattern(
  String.raw`^(\D*)(?:(${FIGURE})(?:\s*(${UNIT}))?(?:${TO}|\s*${TO}\s+)(${FIGURE})(?![./,-]?\d|\s*(?!\3)${UNIT})|[<>≤≥]\s*${FIGURE}(?=\s*${UNIT}?\s+\d)|${LIMIT})`,
);
/** Behind the columns of earlier measurements. */
const NORM_LAST = pattern(String.raw`\(?${FIGURE}(?:\s*${UNIT})?(?:${DASH}|\s*${DASH}\s+)${FIGURE}\D*$`);
const NORM = String.raw`(?:${FIGURE}(?:\s*${UNIT})?(?:${TO}|\s*${TO}\s+)|[<>≤≥]\s*)${FIGURE}(?![.,]?\d)|${LIMIT}`;
const ARROW = '[←-⇿▲-▽]';
/** What else stands in the rows under a head of dates: the rest of the label, brackets, norms, changes with an arrow. */
const ASIDES = pattern(
  String.raw`^[^\d(]*\p{L}|\([^()]*\)|→|(?:(?:${ARROW}\s*)?(?:${NORM})|${ARROW}(?:\s*${FIGURE})?)(?:\s*${UNIT})?`,
  'g',
);
const IN_OTHER_UNIT = printedIn('lbs?', 'pounds?', 'фунт…', 'кдж', 'kj', 'см', 'cm', String.raw`(?<!/\s*)(?:кв|sq)`);
const IN_KILOGRAMS = printedIn('кг', 'kg');
const CELL = String.raw`${NUMBER}(?:\s*${UNIT})?`;
const ROW_OF_NUMBERS = pattern(String.raw`^${CELL}(?:\s+${CELL})+\s*$`);
const UNIT_WORDS = pattern(standalone('кг', 'kg', 'л', 'l', 'ккал', 'kcal', 'кв', 'sq', 'м', 'm'), 'g');
/** The last figure of «кг/м2» is no number of the line. */
const PLAIN_SQUARE = /(?<=\/\s*[мm])2(?!\d)/gi;
const LEVEL = pattern(
  String.raw`${NO_LETTER_BEFORE}(?:уровень|level|rating)\s*[:=]?\s*(\d{1,2})(?!\d|\s*${DASH}\s*\d)`,
);
const AREA_WORD_LAST = pattern(String.raw`площадь${NO_LETTER_AFTER}\D*$`);

const HISTORY_REACH = 8;
const SHORTEST_SCALE = 5;

export function historyRowsOf(lines: readonly string[]): HistoryRow[] {
  const isBirthKnown = lines.some(holdsBirthDate);
  return lines.flatMap((line, index) => {
    const dates = datesInLine(line);
    const latest = dates.toSorted().at(-1);
    // A test and its print mostly have the same date.
    if (!latest || new Set(dates).size < 2) return [];
    const [first = '', second = '', ...others] = dates;
    // One that lies ten years before the other is the date of birth, unless the sheet has that elsewhere.
    if (!isBirthKnown && others.length === 0 && wholeMonthsBetween(first, second) >= 10 * 12) return [];
    const latestColumn = dates.lastIndexOf(latest);
    return { index, dates: dates.length, latestColumn, isTableHead: headsComparison(line, lines[index - 1]) };
  });
}

/** The number that belongs to the first label of the rule on this line. */
export function readMetricOnLine(
  lines: readonly string[],
  index: number,
  rule: MetricRule,
  history: readonly HistoryRow[],
): MetricReading | null {
  const line = (lines[index] ?? '').replace(DECOY_LABELS, blanks).replace(PLAIN_SQUARE, '²');
  const label = rule.label.exec(line);
  if (!label) return null;
  const cell = withoutNorm(line.slice(label.index + label[0].length));
  const below = lines.slice(index + 1, index + 3);

  if (rule.levelWord) {
    const level = firstMatch(LEVEL, [cell, ...below]);
    if (level) return { value: Number(level[1]), inPercent: false };
    // The area of visceral fat is in square centimetres and is no level.
    if (/area$/i.test(label[0]) || AREA_WORD_LAST.test(line.slice(0, label.index)) || IN_KILOGRAMS.test(cell))
      return null;
  }
  if (IN_OTHER_UNIT.test(cell)) return null;

  const tokens = numberTokens(cell);
  const nearRows = nearestFirst(history, index);
  const heads = nearRows.filter((near) => near.isTableHead && near.index < index);
  const row = cell.replace(NORM_LAST, '');
  const inPlainRow = latestInHistory(row, nearRows);
  const latest = inPlainRow ?? latestInHistory(row.replace(ASIDES, ' '), heads);
  if (latest === 'rejected') return null;
  const token = latest ?? (isScaleRun(tokens) ? undefined : tokens[0]);
  if (token?.isChange) return null;
  // Among brackets and norms the sign may belong to them: there only the label tells.
  const firstOfUnit = (inPlainRow && latest) || tokens[0];
  const saysPercentBefore = cell.slice(0, firstOfUnit?.position).includes('%');
  if (token) return { value: token.value, inPercent: token.hasPercentSign || saysPercentBefore };

  const bare = firstMatch(BARE_NUMBER, below);
  return bare && { value: printedNumber(bare[1] ?? ''), inPercent: bare[2] === '%' || saysPercentBefore };
}

/** Norms may stand before the value, or in place of one. Their unit is left: the value may have none. */
function withoutNorm(cell: string): string {
  const rest = cell.replace(NORM_FIRST, (found: string, before: string, lower = '', _unit = '', upper = '') =>
    printedNumber(lower) <= printedNumber(upper) ? before + blanks(found.slice(before.length)) : found,
  );
  return rest === cell ? cell : withoutNorm(rest);
}

/** The unit stands after the first number, or before it. */
function printedIn(...units: readonly string[]): RegExp {
  return pattern(String.raw`^\D*(?:${NUMBER}\s*)?${standalone(...units)}`);
}

function firstMatch(wanted: RegExp, texts: readonly string[]): RegExpExecArray | null {
  return texts.map((text) => wanted.exec(text)).find(Boolean) ?? null;
}

function numberTokens(line: string): NumberToken[] {
  return Array.from(line.matchAll(NUMBER_TOKENS), (match) => ({
    value: printedNumber(match[2] ?? ''),
    isChange: match[1] !== '',
    position: match.index,
    hasPercentSign: match[3] !== undefined,
  }));
}

function nearestFirst(history: readonly HistoryRow[], index: number): HistoryRow[] {
  const distance = (row: HistoryRow) => Math.abs(row.index - index);
  return history.filter((row) => distance(row) <= HISTORY_REACH).sort((a, b) => distance(a) - distance(b));
}

/** In a row of earlier measurements, the one of the latest date. A row that fits none of the dates near it is not read. */
function latestInHistory(cell: string, nearRows: readonly HistoryRow[]): NumberToken | 'rejected' | null {
  const tokens = numberTokens(cell);
  const [first] = tokens;
  if (!first || nearRows.length === 0 || !ROW_OF_NUMBERS.test(cell.slice(first.position))) return null;
  if (/\p{L}/u.test(cell.slice(0, first.position).replace(UNIT_WORDS, ''))) return null;
  const unsigned = tokens.filter(({ isChange }) => !isChange);
  // Where nothing has changed, the change has no sign.
  const measured = nearRows.some(({ dates }) => dates === unsigned.length)
    ? unsigned
    : unsigned.filter(({ value }) => value > 0);
  if (measured.length < 2) return null;
  const row = nearRows.find(({ dates }) => dates === measured.length);
  if (row) return measured[row.latestColumn] ?? null;
  return isScaleRun(tokens) ? null : 'rejected';
}

/** The printed axis of a bar graph, such as «55 70 85 100 115». */
function isScaleRun(tokens: readonly NumberToken[]): boolean {
  return (
    tokens.length >= SHORTEST_SCALE &&
    tokens.every(({ value }, index) => value > (tokens[index - 1]?.value ?? Number.NEGATIVE_INFINITY))
  );
}
