/** Single slices of a small document under keys of their own: what is left to go by when the snapshot is lost. */
import { isRecord } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, readText, removeStorageKey, storeText } from '@/core/storage/storedValues';
import { createEmptyAppState } from '@/model/document/emptyState';
import { isAppStateShape } from '@/model/document/storedDocument';
import type { AppState } from '@/model/records/appState';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { dropMalformedEntries } from '@/persistence/local/malformedEntries';
import { documentText, valueText } from './documentText';

export const WORKOUT_MIRROR_KEY = 'kestrova:workout-v1';

/** A mirror of several slices is an object of them; a mirror of one is that slice itself. */
const MIRRORS = {
  [WORKOUT_MIRROR_KEY]: [
    'exerciseExecutions',
    'workoutSets',
    'trainingReminders',
    'sessionExerciseOrders',
    'sessionExerciseOverrides',
  ],
  'kestrova:commercial-v1': ['services', 'serviceVariants'],
  'kestrova:attention-snooze:v1': ['attentionSnooze'],
  'kestrova:payments-v1': ['payments'],
  'kestrova:contracts-v1': ['activeContracts'],
  'kestrova:regulation:v1': ['regulation', 'clientPolicyOverrides'],
} as const satisfies Record<string, readonly (keyof AppState)[]>;

export type MirroredSlices = Pick<AppState, (typeof MIRRORS)[keyof typeof MIRRORS][number]>;

export function saveMirrors(storage: KeyValueStorage, state: MirroredSlices): void {
  for (const [key, names] of Object.entries(MIRRORS)) {
    const slices = Object.fromEntries(names.map((name) => [name, state[name]]));
    const text = names.length === 1 ? valueText(state[names[0]]) : documentText(slices);
    // An old mirror that could not be replaced would bring back what has been deleted since.
    if (readText(storage, key) !== text && !storeText(storage, key, text)) removeStorageKey(storage, key);
  }
}

export function removeMirrors(storage: KeyValueStorage): void {
  for (const key of Object.keys(MIRRORS)) removeStorageKey(storage, key);
}

/** What is missing or can't be read is empty, and the regulation the default one. */
export function readMirrors(storage: KeyValueStorage): MirroredSlices {
  const empty = createEmptyAppState();
  const found: Record<string, unknown> = { ...empty };
  for (const [key, names] of Object.entries(MIRRORS)) {
    const stored = readJson(storage, key, (value) => typeof value === 'object');
    for (const name of names) {
      const value = names.length === 1 ? stored : isRecord(stored) && stored[name];
      if (Array.isArray(empty[name]) ? Array.isArray(value) : isRecord(value)) found[name] = value;
    }
  }
  const { value: mirrored } = dropMalformedEntries(found);
  if (!isAppStateShape(mirrored)) return empty;
  return { ...empty, ...mirrored, regulation: { ...defaultRegulation(), ...mirrored.regulation } };
}
