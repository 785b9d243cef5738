/*
 * Remembers in browser storage when the brief was last passed, one timestamp per client and
 * program.
 */
import { DAY_MS } from '@/core/dates/localDate';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readJson, storeJson } from '@/core/storage/storedValues';
import type { Session } from '@/model/records/session';

const BRIEF_SEEN_KEY = 'kestrova:psb-seen:v1';
const SEEN_FOR_MS = 7 * DAY_MS;

type Subject = Pick<Session, 'clientId' | 'programId'>;

/** The brief of a client and his program is shown once a week. */
export function isBriefSeen(subject: Subject, storage = createBrowserStorage()): boolean {
  const seenAt = readJson(storage, BRIEF_SEEN_KEY, isRecord)?.[keyOf(subject)];
  // Without a stored entry `seenAt` is undefined and the brief counts as unseen. Seen 6 days ago
  // still hides it, exactly 7 days ago no longer does.
  return isFiniteNumber(seenAt) && Date.now() - seenAt < SEEN_FOR_MS;
}

export function markBriefSeen(subject: Subject, storage = createBrowserStorage()): void {
  // The old record is spread in first, so other clients' entries survive and this one is replaced.
  storeJson(storage, BRIEF_SEEN_KEY, { ...readJson(storage, BRIEF_SEEN_KEY, isRecord), [keyOf(subject)]: Date.now() });
}

function keyOf({ clientId, programId }: Subject): string {
  // Another program gives another key, so the brief shows again: «c1:p1», then «c1:p2», or plain
  // «c1» without a program.
  return programId ? `${clientId}:${programId}` : clientId;
}
