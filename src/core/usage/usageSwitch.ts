import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { clearUsageCounts } from './usageRecorder';

const USAGE_OFF_KEY = 'kestrova:usage-off';

/** A choice that the storage did not take holds until the page closes. */
let override: boolean | null = null;

/** Off when the storage can't be read: the coach may have said no. */
export function isUsageEnabled(storage: KeyValueStorage): boolean {
  try {
    return override ?? isOnInStorage(storage);
  } catch {
    return false;
  }
}

/** False when the choice will not outlast the page. */
export function setUsageEnabled(enabled: boolean, storage: KeyValueStorage): boolean {
  override = enabled;
  if (!enabled) clearUsageCounts();
  try {
    if (enabled) storage.removeItem(USAGE_OFF_KEY);
    else storage.setItem(USAGE_OFF_KEY, '1');
    if (isOnInStorage(storage) !== enabled) return false;
  } catch {
    return false;
  }
  override = null;
  return true;
}

function isOnInStorage(storage: KeyValueStorage): boolean {
  return storage.getItem(USAGE_OFF_KEY) !== '1';
}
