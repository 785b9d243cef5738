/*
 * Translates the query of an address into pieces of SQL that the table statements put together.
 * Text from the address enters the SQL in three ways only: column names must be known and are
 * quoted, filter values become parameters, and limit and offset must be digits. Everything else is
 * refused with 400.
 */
import { DEEPEST_JSON } from '../http/call';
import { quoted } from './catalogue';
import { restRefusal } from './errors';

/** The query of an address as pieces of SQL over the rows named `_source`. */
export interface Selection {
  readonly columns: string;
  readonly where: string;
  /** Order, limit and offset. */
  readonly page: string;
  readonly offset: number;
  /**
   * Tells whether the page can hold fewer rows than the filter finds, in which case a total needs
   * a count of its own.
   */
  readonly isPaged: boolean;
  /** The values of the filters: $1, $2, … */
  readonly values: readonly string[];
}

const NOT_FILTERS = ['select', 'order', 'limit', 'offset', 'on_conflict'];
/**
 * A Map has no inherited members, so an operator such as `constructor` finds nothing.
 */
const COMPARISONS = new Map(Object.entries({ eq: '=', neq: '<>', gt: '>', gte: '>=', lt: '<', lte: '<=' }));
const TRUTHS = new Map(Object.entries({ null: 'is null', true: 'is true', false: 'is false' }));

export function parseSelection(query: URLSearchParams, known: readonly string[]): Selection {
  const column = (name: string) => `_source.${knownColumn(name, known)}`;
  const values: string[] = [];
  // `push` returns the new length, so the first value becomes $1 and the numbers always fit the
  // places in `values`.
  const parameter = (value: string) => `$${values.push(value)}`;
  // A repeated name stays repeated: `amount=gte.2&amount=lte.2` gives two conditions joined by
  // `and`.
  const conditions = [...query]
    .filter(([name]) => !NOT_FILTERS.includes(name))
    .map(([name, filter]) => condition(column(name), filter, parameter));
  const orderText = query.get('order');
  const order = orderText === null ? undefined : distinctItems(orderText).map((term) => orderTerm(term, column));
  const limit = wholeNumber(query, 'limit');
  const offset = wholeNumber(query, 'offset') ?? 0;
  return {
    columns: distinctItems(query.get('select') ?? '*')
      .map((name) => (name === '*' ? '_source.*' : column(name)))
      .join(', '),
    where: conditions.length > 0 ? `where ${conditions.join(' and ')}` : '',
    page: `${order ? `order by ${order.join(', ')}` : ''} limit ${limit ?? 'all'} offset ${offset}`,
    offset,
    isPaged: limit !== null || offset > 0,
    values,
  };
}

export function knownColumn(name: string, known: readonly string[]): string {
  if (!known.includes(name)) throw restRefusal(400, '42703', `column ${name} does not exist`);
  return quoted(name);
}

/** Thousands of repeated stars would keep the database planning for seconds, before any right is looked at. */
function distinctItems(list: string): string[] {
  return [...new Set(list.split(',').map((item) => item.trim()))];
}

function condition(column: string, filter: string, parameter: (value: string) => string): string {
  // `not.in.(1,3)` splits into `not.`, `in` and `(1,3)`. Text of another form leaves the operator
  // empty and ends in the refusal below.
  const [, negation, operator = '', value = ''] = /^(not\.)?([a-z]+)\.(.*)$/s.exec(filter) ?? [];
  // The column may hold JSON, and then the value is read as JSON, in quotes or not.
  if (value.split(/[[{]/).length > DEEPEST_JSON) throw unreadable('filter (too many brackets)');
  // A null in the column makes the test null, and its negation too, so `not.eq` leaves such rows
  // out just as `neq` does.
  const signed = (test: string) => (negation ? `not (${column} ${test})` : `${column} ${test}`);
  const comparison = COMPARISONS.get(operator);
  if (comparison) return signed(`${comparison} ${parameter(value)}`);
  const truth = operator === 'is' && TRUTHS.get(value);
  if (truth) return signed(truth);
  if (operator === 'in' && /^\(.*\)$/s.test(value))
    return signed(`= any (${parameter(arrayLiteral(value.slice(1, -1)))})`);
  throw unreadable(`filter (${filter.slice(0, 80)})`);
}

/** An item that holds a comma stands in double quotes, escaped just as PostgreSQL's arrays want it. */
function arrayLiteral(list: string): string {
  // `"a,b",NULL` becomes `{"a,b","NULL"}`; without the added quotes PostgreSQL would read a null
  // instead of the word. An empty list becomes `{}`, which matches no row.
  const items = [...list.matchAll(/("(?:[^"\\]|\\.)*")(?=,|$)|[^,]+/gs)].map(
    ([item, inQuotes]) => inQuotes ?? `"${item.replace(/["\\]/g, '\\$&')}"`,
  );
  return `{${items.join(',')}}`;
}

function orderTerm(term: string, column: (name: string) => string): string {
  // `done.desc.nullslast` sorts by `done desc nulls last`. Without the last part PostgreSQL
  // decides: nulls come last when ascending and first when descending.
  const [, name, direction, nulls] = /^([^.]+)(?:\.(asc|desc))?(?:\.nulls(first|last))?$/.exec(term) ?? [];
  if (!name) throw unreadable(`order (${term})`);
  const place = nulls === 'first' ? 'nulls first' : 'nulls last';
  return `${column(name)} ${direction === 'desc' ? 'desc' : 'asc'} ${nulls ? place : ''}`;
}

function wholeNumber(query: URLSearchParams, name: string): number | null {
  const text = query.get(name);
  if (text === null) return null;
  // Fifteen digits stay within the integers a JavaScript number holds exactly, so the number
  // reaches the SQL unchanged.
  if (!/^\d{1,15}$/.test(text)) throw unreadable(name);
  return Number(text);
}

function unreadable(what: string) {
  return restRefusal(400, 'PGRST100', `failed to parse ${what}`);
}
