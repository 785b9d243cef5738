/*
 * Reads the body of an `/api/` call into named fields and checks single values, so that the
 * functions can share one way of refusing. A failed check throws an `ApiError`, which the service
 * turns into the reply, and a caller can therefore go on with the returned value at once.
 * `takeDailyUse` instead reports a spent allowance by its result, and the caller chooses the
 * refusal.
 */
import { isText } from '@/core/narrow';
import type { User } from '../auth/users';
import type { Backend } from '../backend';
import { type Call, isStorable, parseJsonObject } from '../http/call';

/**
 * One call after sign-in: `user` is already resolved, and `requestId` is the id that an error
 * reply carries.
 */
export interface ApiRequest {
  readonly backend: Backend;
  readonly call: Call;
  readonly user: User;
  readonly requestId: string;
}

export type Fields = Readonly<Record<string, unknown>>;

/** Its message is shown to the user as it stands. */
export class ApiError extends Error {
  readonly status: number;
  readonly code: string;

  constructor(status: number, code: string, message: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

export function badRequest(message = 'Некорректный запрос'): ApiError {
  return new ApiError(400, 'BAD_REQUEST', message);
}

export function forbidden(): ApiError {
  return new ApiError(403, 'FORBIDDEN', 'Недостаточно прав');
}

/** The members of a JSON body or the parts of a form; the parts named `files` as a list. */
export async function readFields(call: Call, limit: number, tooLarge?: ApiError): Promise<Fields> {
  const bytes = await call.body(limit);
  if (!bytes) throw tooLarge ?? new ApiError(413, 'BODY_TOO_LARGE', 'Запрос слишком большой');
  const type = call.header('content-type');
  // Only the start of the type is compared, because a form's header goes on with its boundary.
  const fields = type.startsWith('multipart/form-data') ? await parseForm(bytes, type) : parseJsonObject(bytes);
  if (!fields) throw badRequest();
  return fields;
}

async function parseForm(bytes: Buffer, type: string): Promise<Fields | null> {
  // `Response` serves as the form parser and needs the full header, since the boundary stands in
  // it.
  const parser = new Response(new Uint8Array(bytes), { headers: { 'content-type': type } });
  const form = await parser.formData().catch(() => null);
  // A file counts by its name here, so file names pass the same storage check as texts.
  const texts = [...(form?.values() ?? [])].map((part) => (isText(part) ? part : part.name));
  if (!form || !isStorable(texts)) return null;
  // Of several parts with one name the last wins, except `files`, which is a list even when no
  // such part was sent.
  return { ...Object.fromEntries(form), files: form.getAll('files') };
}

/** Trimmed; empty for anything that is no text. */
export function trimmed(value: unknown): string {
  return isText(value) ? value.trim() : '';
}

export function requireList(value: unknown, most = Number.POSITIVE_INFINITY): readonly unknown[] {
  if (!Array.isArray(value) || value.length > most) throw badRequest();
  return value;
}

/**
 * `test` is content with a match anywhere, so `form` needs `^` and `$` to check the whole value,
 * and no `g` flag, which would make it remember a position.
 */
export function requireText(value: unknown, form: RegExp): string {
  if (!isText(value) || !form.test(value)) throw badRequest();
  return value;
}

export async function requireCoach({ backend, user }: ApiRequest): Promise<void> {
  const { rows } = await backend.db.query('select from public.coaches where id = $1', [user.id]);
  if (rows.length === 0) throw forbidden();
}

/** Counts one use for today; false when the day's uses are spent. */
export async function takeDailyUse({ backend, user }: ApiRequest, name: string, most: number): Promise<boolean> {
  // Checking and counting are one statement, so simultaneous calls cannot both take the last use.
  // With `most` at 100, a stored 99 becomes 100 and returns a row; a stored 100 is left alone and
  // returns none. The first use of a day is not compared, so `most` must be at least 1.
  const { rows } = await backend.db.query(
    `insert into public.api_usage as used (user_id, fn, day, count) values ($1, $2, app.today(), 1)
     on conflict (user_id, fn, day) do update set count = used.count + 1 where used.count < $3 returning count`,
    [user.id, name, most],
  );
  return rows.length > 0;
}
