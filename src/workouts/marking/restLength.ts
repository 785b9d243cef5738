/*
 * Holds the limits, the storage and the clock arithmetic of rests. A stored length passes the same
 * check on reading as on writing, so a bad entry gives the default instead of an error. Elapsed
 * time is worked out from the start timestamp and never counted up, so late timers add no drift.
 */
import { clamp } from '@/core/arithmetic';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';
import { pad2 } from '@/core/text/numbers';

const FREE_REST_KEY = 'kestrova:free-rest-sec:v1';
const DEFAULT_REST_SEC = 60;
const SHORTEST_REST_SEC = 15;
const LONGEST_REST_SEC = 600;

/** The rest after a set whose plan names none. */
export function readFreeRestSec(storage: KeyValueStorage): number {
  const seconds = Number(readText(storage, FREE_REST_KEY));
  return isRestLength(seconds) ? seconds : DEFAULT_REST_SEC;
}

export function storeFreeRestSec(storage: KeyValueStorage, seconds: number): void {
  // The default is kept as a missing key, and reading falls back to it.
  if (seconds === DEFAULT_REST_SEC) removeStorageKey(storage, FREE_REST_KEY);
  else if (isRestLength(seconds)) storeText(storage, FREE_REST_KEY, String(seconds));
}

export function adjustRestSec(seconds: number, delta: number): number {
  return clamp(seconds + delta, SHORTEST_REST_SEC, LONGEST_REST_SEC);
}

export function formatRestClock(seconds: number): string {
  // Fractions are cut and negatives become 0, so 90.7 shows as 1:30.
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${pad2(whole % 60)}`;
}

export function secondsSince(startedAt: number): number {
  // A device clock set back would otherwise give negative seconds.
  return Math.max(0, Math.floor((Date.now() - startedAt) / 1000));
}

function isRestLength(seconds: number): boolean {
  return Number.isInteger(seconds) && seconds >= SHORTEST_REST_SEC && seconds <= LONGEST_REST_SEC;
}

/** Wakes just after each whole second of the rest, so that the clock never skips one. Gives what stops it. */
export function everySecondSince(startedAt: number, onSecond: (elapsedSec: number) => void): () => void {
  // Aims at the next second's boundary: 2300 ms after the start it waits 700 ms.
  const wait = () => setTimeout(wake, 1000 - (Math.max(0, Date.now() - startedAt) % 1000));
  let timer = wait();
  function wake() {
    timer = wait();
    onSecond(secondsSince(startedAt));
  }
  // Each wake replaces `timer`, so this clears the latest one.
  return () => clearTimeout(timer);
}
