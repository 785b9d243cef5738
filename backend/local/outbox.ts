import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Backend } from './backend';

export interface Letter {
  readonly kind: 'email' | 'telegram' | 'feedback';
  readonly userId: string;
  readonly payload: { readonly text: string } & Readonly<Record<string, unknown>>;
}

/** This server sends nothing. What it would send becomes a row of `api_outbox` and a text file that a person can read. */
export async function putInOutbox(backend: Backend, { kind, userId, payload }: Letter): Promise<void> {
  const { rows } = await backend.db.query<{ id: number }>(
    'insert into public.api_outbox (kind, user_id, payload) values ($1, $2, $3) returning id',
    [kind, userId, payload],
  );
  const { text, ...particulars } = payload;
  const head = Object.entries({ date: new Date().toISOString(), ...particulars }).map(
    ([name, value]) => `${name}: ${typeof value === 'string' ? value : JSON.stringify(value)}`,
  );
  const file = join(backend.outboxFolder, `${String(rows[0]?.id).padStart(6, '0')}-${kind}.txt`);
  await writeFile(file, `${head.join('\n')}\n\n${text}\n`, { mode: 0o600 });
}
