/*
 * Keeps in the browser's storage, for each client, what the street looked like when last shown, so
 * that the next visit can be compared with it. Reading trusts no field: each is checked by itself.
 */
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';
import { STREET_PIECE_COUNT, type StreetState } from '@/model/street/streetState';

/** The street as this device last showed it to the client. */
export type StreetSeenState = Pick<StreetState, 'placed' | 'cracked' | 'frozen'>;

const KEY = 'kestrova:client-seen-street:v1';

/** Null on a first visit, and when what is stored makes no sense. */
export function loadStreetSeenState(clientId: string, storage = createBrowserStorage()): StreetSeenState | null {
  // Missing or unreadable data becomes an empty record, which then fails the check of the count.
  const { placed, cracked, frozen } = readJson(storage, userScopedKey(KEY, clientId), isRecord) ?? {};
  // Without a count there is nothing to compare with. A bad crack or frost only falls back to null
  // or false.
  if (!isIndex(placed)) return null;
  return {
    placed,
    cracked: isIndex(cracked) && cracked < STREET_PIECE_COUNT ? cracked : null,
    frozen: frozen === true,
  };
}

export function saveStreetSeenState(
  clientId: string,
  { placed, cracked, frozen }: StreetSeenState,
  storage = createBrowserStorage(),
): void {
  storeJson(storage, userScopedKey(KEY, clientId), { placed, cracked, frozen });
}

function isIndex(value: unknown): value is number {
  return isFiniteNumber(value) && Number.isInteger(value) && value >= 0;
}
