/** What the start-up checks last found out about a user, so that he passes them at once when he returns. */

import { defined, type Patch } from '@/core/fields';
import { isOneOf, isRecord, textOrNull } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';

/** A missing field means that nothing is known. */
export interface BootAnswers {
  /** The version of the consent text that he has accepted. */
  readonly pdConsent?: string;
  readonly coachRole?: true;
  readonly coachProfileFilled?: true;
  /** It is decided where his data lives: the cloud store can be used at once. */
  readonly migrationDone?: true;
  /** A copy into his empty account was begun from this device and has not come to its end. */
  readonly migrationUnfinished?: true;
  readonly coachGender?: 'male' | 'female';
  readonly coachName?: string;
  /** As it was stored; read it through `normalizeAbout`. */
  readonly coachAbout?: object;
}

export const BOOT_ANSWERS_KEY = 'kestrova:boot-answers:v1';

export function readBootAnswers(userId: string, storage = createBrowserStorage()): BootAnswers {
  const stored = readJson(storage, userScopedKey(BOOT_ANSWERS_KEY, userId), isRecord) ?? {};
  const { coachGender, coachAbout } = stored;
  const flag = (name: keyof BootAnswers) => stored[name] === true || undefined;
  return defined({
    pdConsent: textOrNull(stored['pdConsent']) ?? undefined,
    coachRole: flag('coachRole'),
    coachProfileFilled: flag('coachProfileFilled'),
    migrationDone: flag('migrationDone'),
    migrationUnfinished: flag('migrationUnfinished'),
    coachGender: isOneOf(['male', 'female'], coachGender) ? coachGender : undefined,
    coachName: textOrNull(stored['coachName']) ?? undefined,
    coachAbout: isRecord(coachAbout) ? coachAbout : undefined,
  });
}

/** A field given as `undefined` is forgotten. */
export function writeBootAnswers(userId: string, patch: Patch<BootAnswers>, storage = createBrowserStorage()): void {
  storeJson(storage, userScopedKey(BOOT_ANSWERS_KEY, userId), { ...readBootAnswers(userId, storage), ...patch });
}
