/** For values that the application can live without: none of these functions fails. */
import type { KeyValueStorage } from './keyValueStorage';

export function readText(storage: KeyValueStorage, key: string): string | null {
  try {
    return storage.getItem(key);
  } catch {
    return null;
  }
}

/** False when the storage refused. */
export function storeText(storage: KeyValueStorage, key: string, text: string): boolean {
  try {
    storage.setItem(key, text);
    return true;
  } catch {
    return false;
  }
}

export function readJson<T>(storage: KeyValueStorage, key: string, accepts: (value: unknown) => value is T): T | null {
  const text = readText(storage, key);
  if (text === null) return null;
  try {
    const value: unknown = JSON.parse(text);
    return accepts(value) ? value : null;
  } catch {
    return null;
  }
}

/** False when the storage refused. */
export function storeJson(storage: KeyValueStorage, key: string, value: unknown): boolean {
  return storeText(storage, key, JSON.stringify(value));
}

export function removeStorageKey(storage: KeyValueStorage, key: string): void {
  try {
    storage.removeItem(key);
  } catch {
    // A storage that can't be reached holds nothing to remove.
  }
}

/** Leaves alone a newer value that was written while the caller was busy with this one. */
export function removeJsonIfEqual(storage: KeyValueStorage, key: string, value: unknown): void {
  if (readText(storage, key) === JSON.stringify(value)) removeStorageKey(storage, key);
}

/** A switch that is on until the person turns it off, and on when the storage can't be read. */
export function isSwitchOn(storage: KeyValueStorage, key: string): boolean {
  return readText(storage, key) !== 'false';
}

export function storeSwitch(storage: KeyValueStorage, key: string, on: boolean): void {
  if (on) removeStorageKey(storage, key);
  else storeText(storage, key, 'false');
}
