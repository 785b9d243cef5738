/*
 * Keeps the attention preferences as one JSON record in the device's storage; what is read goes
 * through parseAttentionPrefs before a caller gets it, and saving replaces the record whole.
 */
import { isRecord } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, storeJson } from '@/core/storage/storedValues';
import { type AttentionPrefs, parseAttentionPrefs } from '@/model/attention/attentionPrefs';

/** One for the device, whoever is signed in. */
const ATTENTION_PREFS_KEY = 'kestrova:attention-prefs:v1';

export function loadAttentionPrefs(storage: KeyValueStorage): AttentionPrefs {
  return parseAttentionPrefs(readJson(storage, ATTENTION_PREFS_KEY, isRecord));
}

export function saveAttentionPrefs(storage: KeyValueStorage, prefs: AttentionPrefs): void {
  storeJson(storage, ATTENTION_PREFS_KEY, prefs);
}
