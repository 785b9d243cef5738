import { type Call, MEGABYTE, parseJson } from '../http/call';
import type { Reply } from '../http/reply';
import { restRefusal } from './errors';

/** A request turned into one SQL statement. */
export interface Statement {
  readonly sql: string;
  readonly values: readonly string[];
  reply(result: StatementResult): Reply;
}

/** PostgreSQL writes the JSON itself, so numbers and instants leave exactly as they are stored. */
export interface StatementResult {
  readonly body?: string | null;
  readonly count?: number;
  readonly total?: number;
}

const BODY_LIMIT = 256 * MEGABYTE;

/** The text goes to the database as it came; the value is only for looking at its keys. */
export async function readJsonBody(call: Call): Promise<{ readonly text: string; readonly value: unknown }> {
  const bytes = await call.body(BODY_LIMIT);
  if (!bytes) throw restRefusal(413, 'PGRST102', 'Request body is too large');
  const text = bytes.toString() || '{}';
  const value = parseJson(text);
  if (value === undefined) throw restRefusal(400, 'PGRST102', 'Empty or invalid json');
  return { text, value };
}

export function prefers(call: Call, preference: string): boolean {
  return call
    .header('prefer')
    .split(',')
    .some((item) => item.trim() === preference);
}

export const JSON_LIST = `coalesce(json_agg(_row), '[]')::text as body`;
