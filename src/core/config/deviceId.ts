import { randomUuid } from '@/core/ids/createId';
import { isUuid } from '@/core/ids/uuid';
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';

const DEVICE_ID_KEY = 'kestrova:device-id:v1';

let deviceId: string | null | undefined;

/** The same answer for the whole life of the page, also when it is "none". */
export function getDeviceId(): string | null {
  if (deviceId === undefined) deviceId = readOrCreateDeviceId(createBrowserStorage());
  return deviceId;
}

/** An id that the storage doesn't keep would name a new device on every visit: better none. */
export function readOrCreateDeviceId(storage: KeyValueStorage, makeUuid: () => string = randomUuid): string | null {
  try {
    const stored = storage.getItem(DEVICE_ID_KEY);
    if (stored !== null && isUuid(stored)) return stored;
    const made = makeUuid();
    storage.setItem(DEVICE_ID_KEY, made);
    return storage.getItem(DEVICE_ID_KEY) === made ? made : null;
  } catch {
    return null;
  }
}
