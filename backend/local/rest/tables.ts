/*
 * Builds the SQL statement for a request on a table, by its method. The query is parsed first, so
 * a faulty one is refused before a body is read. Values of filters and bodies travel as
 * parameters, while names reach the SQL only after a check against the table's columns. Inserts,
 * updates and deletions all end in `write`, which decides whether the rows come back.
 */
import { isRecord } from '@/core/narrow';
import type { Call } from '../http/call';
import { jsonText } from '../http/reply';
import { quoted, type Table } from './catalogue';
import { restRefusal } from './errors';
import { knownColumn, parseSelection, type Selection } from './selection';
import { JSON_LIST, prefers, readJsonBody, type Statement } from './statement';

export async function tableStatement(call: Call, table: Table): Promise<Statement> {
  const selection = parseSelection(call.query, table.columns);
  switch (call.method) {
    case 'GET':
      return read(call, table, selection);
    case 'POST':
      return insert(call, table, selection);
    case 'PATCH':
      return update(call, table, selection);
    case 'DELETE':
      return write(call, selection, `delete from ${nameOf(table)} as _source ${selection.where}`, selection.values);
    default:
      throw restRefusal(405, 'PGRST117', `Unsupported HTTP method: ${call.method}`);
  }
}

function read(call: Call, table: Table, { columns, where, page, offset, isPaged, values }: Selection): Statement {
  const source = `from ${nameOf(table)} as _source ${where}`;
  const counted = prefers(call, 'count=exact');
  // The outer count sees only the page, so a paged request counts the filtered rows again without
  // order and limit. An unpaged one already has them all.
  const total = counted && isPaged ? `(select count(*) ${source})` : 'count(*)';
  return {
    sql: `select ${JSON_LIST}, count(*)::int as count, ${total}::int as total
          from (select ${columns} ${source} ${page}) as _row`,
    values,
    reply({ body, count = 0, total = 0 }) {
      // With `limit=1&offset=1` over three rows, count is 1 and total 3, which gives `1-1/3` and
      // status 206. When no total was asked for, it equals the count and the status stays 200.
      const range = `${count > 0 ? `${offset}-${offset + count - 1}` : '*'}/${counted ? total : '*'}`;
      return jsonText(body ?? '[]', count < total ? 206 : 200, { 'content-range': range });
    },
  };
}

async function insert(call: Call, table: Table, selection: Selection): Promise<Statement> {
  const { text, value } = await readJsonBody(call);
  const columns = sentColumns(Array.isArray(value) ? value : [value], table);
  // Only the columns that were sent are listed, so the others get their defaults; naming them
  // would insert nulls. For `{}` the list is empty and its brackets must go too, as PostgreSQL
  // rejects an empty pair.
  const list = columns.join(', ');
  const sql = `insert into ${nameOf(table)} as _source ${list && `(${list})`}
               select ${list} from json_populate_recordset(null::${nameOf(table)}, $1)
               ${onConflict(call, table, columns)}`;
  // The body is the only parameter: filters in the address play no part in an insert. A single
  // object is wrapped, because the SQL expects a list.
  return write(call, selection, sql, [Array.isArray(value) ? text : `[${text}]`]);
}

function onConflict(call: Call, table: Table, columns: readonly string[]): string {
  const merges = prefers(call, 'resolution=merge-duplicates');
  if (!merges && !prefers(call, 'resolution=ignore-duplicates')) return '';
  const key = (call.query.get('on_conflict')?.split(',') ?? table.key).map((name) => knownColumn(name, table.columns));
  // `excluded` is the row that could not be inserted. Sending `id` and `amount` sets just these
  // two, and a stored name stays as it is.
  const changes = columns.map((column) => `${column} = excluded.${column}`).join(', ');
  return `on conflict (${key.join(', ')}) do ${merges && changes ? `update set ${changes}` : 'nothing'}`;
}

async function update(call: Call, table: Table, selection: Selection): Promise<Statement> {
  const { text, value } = await readJsonBody(call);
  const changes = sentColumns([value], table).map((column) => `${column} = _sent.${column}`);
  // An empty `set` would be a syntax error, so a body without keys runs a query that changes
  // nothing and still gets the usual reply.
  if (changes.length === 0) return { ...write(call, selection, '', []), sql: `select '[]' as body` };
  // The body goes last, because the filters already hold the numbers from $1 on: after two filters
  // it is $3.
  const values = [...selection.values, text];
  const sql = `update ${nameOf(table)} as _source set ${changes.join(', ')}
               from json_populate_record(null::${nameOf(table)}, $${values.length}) as _sent ${selection.where}`;
  return write(call, selection, sql, values);
}

/** Rows are returned only when asked for: returning them takes the right to read them. */
function write(call: Call, selection: Selection, sql: string, values: readonly string[]): Statement {
  // POST answers 201 even when a conflict made it update a row or do nothing.
  const creates = call.method === 'POST';
  if (!prefers(call, 'return=representation')) return { sql, values, reply: () => ({ status: creates ? 201 : 204 }) };
  return {
    sql: `with _row as (${sql} returning ${selection.columns}) select ${JSON_LIST} from _row`,
    values,
    reply: ({ body }) => jsonText(body ?? '[]', creates ? 201 : 200),
  };
}

function sentColumns(rows: readonly unknown[], table: Table): readonly string[] {
  if (!rows.every(isRecord)) throw restRefusal(400, 'PGRST102', 'A row must be a JSON object');
  const names = Object.keys(rows[0] ?? {});
  // The same number of keys and every name present mean equal sets, in any order. One list of
  // columns serves all rows, so a key missing from one row would be stored as null instead of its
  // default.
  const matches = (row: object) => Object.keys(row).length === names.length && names.every((name) => name in row);
  if (!rows.every(matches)) throw restRefusal(400, 'PGRST102', 'All object keys must match');
  const unknown = names.find((name) => !table.columns.includes(name));
  if (unknown !== undefined)
    throw restRefusal(400, 'PGRST204', `Could not find the '${unknown}' column of '${table.name}'`);
  return names.map(quoted);
}

/**
 * The schema is spelled out, so the search path has no say in which table is meant.
 */
function nameOf(table: Table): string {
  return `public.${quoted(table.name)}`;
}
