import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isRecord, isText } from '@/core/narrow';

export interface Keys {
  /** Signs access tokens and addresses of files. Never leaves the server. */
  readonly signingSecret: string;
  /** Built into the application and sent as `apikey`. */
  readonly publishableKey: string;
}

/** The keys of a data folder, made at its first use. */
export function readKeys(dataFolder: string): Keys {
  const file = join(dataFolder, 'keys.json');
  if (!existsSync(file)) {
    const keys: Keys = { signingSecret: randomBytes(32).toString('base64url'), publishableKey: newPublishableKey() };
    mkdirSync(dataFolder, { recursive: true, mode: 0o700 });
    writeFileSync(file, JSON.stringify(keys), { mode: 0o600, flag: 'wx' });
  }
  const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
  if (!isRecord(stored) || !isText(stored['signingSecret']) || !isText(stored['publishableKey'])) {
    throw new Error(`${file} is damaged. Delete it, and new keys will be made.`);
  }
  return { signingSecret: stored['signingSecret'], publishableKey: stored['publishableKey'] };
}

export function newPublishableKey(): string {
  return `local_publishable_${randomBytes(16).toString('hex')}`;
}
