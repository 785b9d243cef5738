import { randomUUID } from 'node:crypto';
import type { Answer, Requester, Row } from '../../local/testRequests';

export const NOW = '2026-03-05T10:00:00+00:00';

/** A Moscow date, counted from today. */
export function day(offset: number): string {
  return new Date(Date.now() + (offset * 24 + 3) * 3_600_000).toISOString().slice(0, 10);
}

/** A step that the story needs: its failure ends the test on the spot, with the server's words. */
export async function must(request: Promise<Answer>): Promise<Answer> {
  const answer = await request;
  if (answer.status >= 300) throw new Error(`Refused with ${answer.status}: ${answer.text}`);
  return answer;
}

export async function statusOf(request: Promise<Answer>): Promise<number> {
  return (await request).status;
}

/** Status, message and hint of an answer in one line, to be matched by fragment as the app does. */
export async function refusal(request: Promise<Answer> | Answer): Promise<string> {
  const { status, fields } = await request;
  return [status, fields['message'], fields['hint']].filter(Boolean).join(' ');
}

export async function read(user: Requester, path: string): Promise<readonly Row[]> {
  return (await must(user.rest('GET', path))).rows;
}

export async function call(user: Requester, procedure: string, args?: Row): Promise<unknown> {
  return (await must(user.rpc(procedure, args))).body;
}

export async function list(user: Requester, procedure: string, args?: Row): Promise<readonly Row[]> {
  return (await must(user.rpc(procedure, args))).rows;
}

export async function firstId(rows: Promise<readonly Row[]>): Promise<string> {
  const id = (await rows)[0]?.['id'];
  if (typeof id !== 'string') throw new Error('The list is empty');
  return id;
}

export function insert(user: Requester, table: string, row: Row | readonly Row[]): Promise<Answer> {
  return user.rest('POST', table, row);
}

export function upsert(user: Requester, table: string, row: Row | readonly Row[]): Promise<Answer> {
  return user.rest('POST', table, row, { prefer: 'resolution=merge-duplicates' });
}

export function patch(user: Requester, table: string, id: string, changes: Row): Promise<Answer> {
  return user.rest('PATCH', `${table}?id=eq.${id}`, changes);
}

/** Inserts a row under a new id and gives that id. */
export async function add(user: Requester, table: string, row: Row): Promise<string> {
  const id = randomUUID();
  await must(insert(user, table, { id, ...row }));
  return id;
}

export function storeFile(user: Requester, path: string, replace = false): Promise<Answer> {
  const headers = { 'content-type': 'image/jpeg', 'x-upsert': String(replace) };
  return user.request('POST', `/storage/v1/object/${path}`, new Uint8Array([255, 216, 255]), headers);
}

export async function canReadFile(user: Requester, path: string): Promise<boolean> {
  return (await user.request('GET', `/storage/v1/object/authenticated/${path}`)).status === 200;
}
