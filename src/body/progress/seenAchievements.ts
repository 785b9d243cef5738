/*
 * Keeps the achievements that a client has already been shown in the browser's storage, under a
 * key of their own for each client. Saving writes the whole set, so a caller that adds to it must
 * pass the earlier entries too.
 */
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';
import type { SeenAchievements } from '@/model/achievements/newAchievements';

const KEY = 'kestrova:client-seen-achievements:v1';

/** Null on a device that has shown the client none yet. */
export function loadSeenAchievements(clientId: string, storage = createBrowserStorage()): SeenAchievements | null {
  const stored = readJson(storage, userScopedKey(KEY, clientId), isRecord);
  if (!stored) return null;
  // Entries are checked one by one, so a value that isn't a finite number is dropped without
  // losing the rest. The result may be empty, which is not the same as null.
  return Object.fromEntries(
    Object.entries(stored).filter((entry): entry is [string, number] => isFiniteNumber(entry[1])),
  );
}

export function saveSeenAchievements(clientId: string, seen: SeenAchievements, storage = createBrowserStorage()): void {
  storeJson(storage, userScopedKey(KEY, clientId), seen);
}
