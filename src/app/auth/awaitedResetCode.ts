/** A phone may drop the page while its owner reads the letter with the code: whose code it is waits here. */
import { MINUTE_MS } from '@/core/dates/timeOfDay';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readJson, removeStorageKey, storeJson } from '@/core/storage/storedValues';

const KEY = 'kestrova:reset-email:v1';
const KEPT_FOR_MS = 10 * MINUTE_MS;

export function storeResetEmail(email: string): void {
  storeJson(createBrowserStorage(), KEY, { email, until: Date.now() + KEPT_FOR_MS });
}

export function readResetEmail(): string | null {
  const { email, until } = readJson(createBrowserStorage(), KEY, isRecord) ?? {};
  if (typeof email === 'string' && isFiniteNumber(until) && Date.now() < until) return email;
  clearResetEmail();
  return null;
}

export function clearResetEmail(): void {
  removeStorageKey(createBrowserStorage(), KEY);
}
