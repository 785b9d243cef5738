/** A code that came in the start address waits here, through sign-up and sign-in, until the link is made. */
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';

export type InviteKind = 'client' | 'friend';

const KEYS: Record<InviteKind, string> = {
  client: 'kestrova:pending-invite:v1',
  friend: 'kestrova:pending-friend:v1',
};

export function storePendingInvite(code: string, kind: InviteKind = 'client', storage = createBrowserStorage()): void {
  storeText(storage, KEYS[kind], code);
}

export function readPendingInvite(kind: InviteKind = 'client', storage = createBrowserStorage()): string | null {
  return readText(storage, KEYS[kind]);
}

export function clearPendingInvite(kind: InviteKind = 'client', storage = createBrowserStorage()): void {
  removeStorageKey(storage, KEYS[kind]);
}
