/*
 * Builds refusals whose body has the same four fields, whether the service or the database
 * objects. For database errors the SQLSTATE code decides the status.
 */
import type { messages } from '@electric-sql/pglite';
import type { Caller } from '../caller';
import { Refusal } from '../http/reply';

export function restRefusal(status: number, code: string, message: string): Refusal {
  return new Refusal(status, { code, message, details: null, hint: null });
}

export function databaseRefusal(error: messages.DatabaseError, caller: Caller): Refusal {
  const code = error.code ?? 'XX000';
  const body = { code, message: error.message, details: error.detail ?? null, hint: error.hint ?? null };
  return new Refusal(statusOf(code, caller), body);
}

function statusOf(code: string, caller: Caller): number {
  // Duplicate keys and broken foreign keys must be caught before the pattern below, which would
  // make them 400.
  if (code === '23505' || code === '23503') return 409;
  if (code === '42501') return caller.role === 'anon' ? 401 : 403;
  // Bad values, broken constraints, a procedure's own refusal, a conflict target that is no key.
  if (/^(22...|23...|P0001|42P10)$/.test(code)) return 400;
  return 500;
}
