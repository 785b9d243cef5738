/** What a client has dismissed on this device. One phone may serve two clients, so each has his own keys. */
import { isRecord, isText } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, storeJson } from '@/core/storage/storedValues';
import type { SeenSlot } from '@/model/notices/scheduleChanges';

/**
 * These are base names, to which userScopedKey adds the client. Renaming one leaves what is
 * already stored under the old name unread.
 */
const SEEN_SCHEDULE_KEY = 'kestrova:client-seen-schedule:v1';
const BODY_COMP_REMINDER_KEY = 'kestrova:client-bodycomp-reminder:v1';
const HIDDEN_ANNOUNCEMENTS_KEY = 'kestrova:client-hidden-announcements:v1';

/** His upcoming sessions as he last acknowledged them; null before his first visit. */
export function loadSeenSchedule(clientId: string): readonly SeenSlot[] | null {
  // Checked in two stages: a value that is not a list gives null, then malformed entries are
  // dropped one by one. A list of broken entries therefore gives an empty list, not null.
  return load(SEEN_SCHEDULE_KEY, clientId, isList)?.filter(isSeenSlot) ?? null;
}

export function saveSeenSchedule(clientId: string, slots: readonly SeenSlot[]): void {
  save(SEEN_SCHEDULE_KEY, clientId, slots);
}

/** True while the reminder is on. */
export function loadBodyCompReminder(clientId: string): boolean {
  // Only a stored off that is exactly true counts, so a missing or malformed record leaves the
  // reminder on.
  return load(BODY_COMP_REMINDER_KEY, clientId, isRecord)?.['off'] !== true;
}

export function saveBodyCompReminder(clientId: string, on: boolean): void {
  save(BODY_COMP_REMINDER_KEY, clientId, { off: !on });
}

export function loadHiddenAnnouncements(clientId: string): readonly string[] {
  // Unlike the schedule above, no record and an empty list mean the same here.
  return load(HIDDEN_ANNOUNCEMENTS_KEY, clientId, isList)?.filter(isText) ?? [];
}

/**
 * Replaces the whole list, so the caller passes the ids to keep along with the new one.
 */
export function saveHiddenAnnouncements(clientId: string, ids: readonly string[]): void {
  save(HIDDEN_ANNOUNCEMENTS_KEY, clientId, ids);
}

/**
 * The guard looks at the outer shape only; callers that expect a list still have to filter its
 * elements.
 */
function load<T>(key: string, clientId: string, accepts: (value: unknown) => value is T): T | null {
  return readJson(createBrowserStorage(), userScopedKey(key, clientId), accepts);
}

function save(key: string, clientId: string, value: unknown): void {
  storeJson(createBrowserStorage(), userScopedKey(key, clientId), value);
}

/**
 * Narrows to unknown[], where a bare Array.isArray would give any[], so the compiler insists that
 * elements are checked before use.
 */
function isList(value: unknown): value is unknown[] {
  return Array.isArray(value);
}

/**
 * isRecord has to come first, because the fields can be read by key only after it. All three must
 * be text, but their format is not examined.
 */
function isSeenSlot(value: unknown): value is SeenSlot {
  return isRecord(value) && [value['id'], value['date'], value['time']].every(isText);
}
