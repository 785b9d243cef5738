import { createHmac } from 'node:crypto';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { epochSeconds, sameSecret } from '../auth/tokens';
import { parseJson } from '../http/call';

const VALID_SECONDS = 24 * 3600;

/** The chat of the user who opened the mini-app; null when the start data is false or old. */
export function chatOfStartData(initData: string, botToken: string): number | null {
  const fields = new URLSearchParams(initData);
  const hash = fields.get('hash') ?? '';
  fields.delete('hash');
  const isFresh = epochSeconds() - Number(fields.get('auth_date')) < VALID_SECONDS;
  if (!isFresh || !sameSecret(hash, startDataHash(fields, botToken))) return null;
  const user = parseJson(fields.get('user') ?? '');
  return isRecord(user) && isFiniteNumber(user['id']) ? user['id'] : null;
}

/** Start data as Telegram would hand it to that user, for tests and journeys. */
export function signStartData(chatId: number, botToken: string, signedAt = epochSeconds()): string {
  const fields = new URLSearchParams({ auth_date: String(signedAt), user: JSON.stringify({ id: chatId }) });
  return `${fields}&hash=${startDataHash(fields, botToken)}`;
}

function startDataHash(fields: URLSearchParams, botToken: string): string {
  const lines = [...fields].map(([name, value]) => `${name}=${value}`).sort();
  const key = createHmac('sha256', 'WebAppData').update(botToken).digest();
  return createHmac('sha256', key).update(lines.join('\n')).digest('hex');
}
