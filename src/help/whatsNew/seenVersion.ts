import { APP_VERSION } from '@/core/config/buildSettings';
import { isRecord, textOrNull } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';

export const WHATS_NEW_SEEN_KEY = 'kestrova:whats-new:v1';

/** The last version whose notes this user was shown on this device, or that had none for him. */
export function readSeenVersion(userId: string): string | null {
  const record = readJson(createBrowserStorage(), userScopedKey(WHATS_NEW_SEEN_KEY, userId), isRecord);
  return textOrNull(record?.['seenVersion']);
}

/** When the storage refuses, the notes come up once more. */
export function markVersionSeen(userId: string): void {
  storeJson(createBrowserStorage(), userScopedKey(WHATS_NEW_SEEN_KEY, userId), { seenVersion: APP_VERSION });
}
