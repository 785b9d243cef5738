/*
 * Turns a POST into one SQL statement that calls a function of `public`, paired with the way to
 * form its reply. Names reach the SQL text only from the catalogue and quoted, while the JSON body
 * travels as a bound value.
 */
import { isRecord } from '@/core/narrow';
import type { Call } from '../http/call';
import { jsonText } from '../http/reply';
import { type Catalogue, type Procedure, quoted } from './catalogue';
import { restRefusal } from './errors';
import { parseSelection } from './selection';
import { JSON_LIST, readJsonBody, type Statement } from './statement';

export async function procedureStatement(call: Call, name: string, catalogue: Catalogue): Promise<Statement> {
  if (call.method !== 'POST') throw restRefusal(405, 'PGRST101', 'A procedure is called with POST');
  const { text, value } = await readJsonBody(call);
  if (!isRecord(value)) throw restRefusal(400, 'PGRST102', 'The arguments must be a JSON object');
  const sent = Object.keys(value);
  // The names of the sent arguments choose between overloads; their types play no part.
  const procedure = catalogue.procedures.find((candidate) => candidate.name === name && takes(candidate, sent));
  if (!procedure) throw restRefusal(404, 'PGRST202', `Could not find the function public.${name}(${sent.join(', ')})`);

  const { columns, where, page, values } = parseSelection(call.query, procedure.columns);
  // Parameters that were not sent stay out of the call, so the database fills in their defaults.
  const given = procedure.parameters.filter((parameter) => sent.includes(parameter.name));
  const named = given.map((parameter) => `${quoted(parameter.name)} => _sent.${quoted(parameter.name)}`);
  const shape = given.map((parameter) => `${quoted(parameter.name)} ${parameter.type}`).join(', ');
  const invocation = `public.${quoted(procedure.name)}(${named.join(', ')})`;
  // The body comes after the selection's values: with two of those it is `$3`. A record needs at
  // least one column, hence `_none` when no arguments are given.
  const from = `from json_to_record($${values.length + 1}) as _sent (${shape || '_none text'})`;
  const statement = (sql: string): Statement => ({
    sql,
    values: [...values, text],
    reply: ({ body }) => (procedure.returns === 'nothing' ? { status: 204 } : jsonText(body ?? 'null')),
  });

  if (procedure.returns === 'nothing') return statement(`select ${invocation} ${from}`);
  if (procedure.returns === 'value') {
    if (where) throw restRefusal(400, 'PGRST100', 'Only a list can be filtered');
    return statement(`select to_json(${invocation})::text as body ${from}`);
  }
  // A function in `from` can use only items to its left, so `_sent` has to precede the call.
  if (procedure.columns.length === 0) return statement(`select ${JSON_LIST} ${from}, ${invocation} as _row`);
  return statement(
    `select ${JSON_LIST} from (select ${columns} ${from}, ${invocation} as _source ${where} ${page}) as _row`,
  );
}

/**
 * With `a` required and `b` optional, `{a}` and `{a, b}` fit, but `{b}` and `{a, c}` do not.
 */
function takes({ parameters }: Procedure, sent: readonly string[]): boolean {
  return (
    sent.every((name) => parameters.some((parameter) => parameter.name === name)) &&
    parameters.every((parameter) => parameter.optional || sent.includes(parameter.name))
  );
}
