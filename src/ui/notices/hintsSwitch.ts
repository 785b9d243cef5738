/*
 * Keeps the switch for hints under one storage key, in the browser's storage unless the caller
 * passes another.
 */
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { isSwitchOn, storeSwitch } from '@/core/storage/storedValues';

const HINTS_STORAGE_KEY = 'kestrova:hints:v1';

export function hintsEnabled(storage = createBrowserStorage()): boolean {
  return isSwitchOn(storage, HINTS_STORAGE_KEY);
}

export function setHintsEnabled(on: boolean, storage = createBrowserStorage()): void {
  storeSwitch(storage, HINTS_STORAGE_KEY, on);
}
