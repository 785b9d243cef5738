import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';

/** One user's corner of a storage that several people may share. */
export function userStorage(storage: KeyValueStorage, userId: string | null): KeyValueStorage {
  return {
    getItem: (key) => storage.getItem(userScopedKey(key, userId)),
    setItem: (key, text) => storage.setItem(userScopedKey(key, userId), text),
    removeItem: (key) => storage.removeItem(userScopedKey(key, userId)),
  };
}
