import { addDays, isValidLocalDate, toLocalDateString } from '@/core/dates/localDate';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson } from '@/core/storage/storedValues';
import { USAGE_KEY_PATTERN } from './usageKey';

const USAGE_MAX_PER_DAY = 9999;
const KEPT_DAYS = 7;

export type UsageCounts = Readonly<Record<string, number>>;
type CountsByDay = Readonly<Record<string, UsageCounts>>;

export interface UsageBuffer {
  count(key: string): void;
  flush(): Promise<void>;
  /** A flush that is running writes nothing more. */
  clear(): void;
}

/** Buffers that the storage failed to empty: what is still there must never be sent. */
const pendingClears = new Set<string>();

/** How often things were used, by day, until the backend has heard of it. Nothing but these counts leaves the device. */
export function createUsageBuffer(
  storage: KeyValueStorage,
  storageKey: string,
  send: (day: string, counts: UsageCounts) => Promise<void>,
  isEnabled: () => boolean,
  clock = () => new Date(),
): UsageBuffer {
  let generation = 0;
  let flushing = false;

  const read = () => (pendingClears.has(storageKey) ? {} : wellFormed(readJson(storage, storageKey, isRecord) ?? {}));
  const write = (days: CountsByDay) => writeBuffer(storage, storageKey, wellFormed(days));

  function clear(): void {
    generation++;
    write({});
  }

  /** Empties the buffer when it finds counting switched off. */
  function isCounting(): boolean {
    if (isEnabled()) return true;
    clear();
    return false;
  }

  async function sendDays(): Promise<void> {
    const started = generation;
    const goesOn = () => generation === started && isCounting();
    const today = toLocalDateString(clock());
    const cutoff = addDays(today, -KEPT_DAYS);
    const recent = Object.entries(read()).filter(([day]) => day >= cutoff && day <= today);
    write(Object.fromEntries(recent));

    for (const [day, counts] of recent) {
      if (!goesOn()) return;
      try {
        await send(day, counts);
      } catch {
        // The day stays for a later flush.
        continue;
      }
      if (!goesOn()) return;
      // More may have been counted while the request was under way.
      const days = read();
      const rest = Object.entries(days[day] ?? {}).map(([key, count]) => [key, count - (counts[key] ?? 0)] as const);
      write({ ...days, [day]: Object.fromEntries(rest) });
    }
  }

  return {
    count(key) {
      if (!USAGE_KEY_PATTERN.test(key) || !isCounting()) return;
      const days = read();
      const today = toLocalDateString(clock());
      const count = Math.min(USAGE_MAX_PER_DAY, (days[today]?.[key] ?? 0) + 1);
      write({ ...days, [today]: { ...days[today], [key]: count } });
    },
    async flush() {
      if (flushing || !isCounting()) return;
      flushing = true;
      try {
        await sendDays();
      } finally {
        flushing = false;
      }
    },
    clear,
  };
}

function wellFormed(days: Readonly<Record<string, unknown>>): CountsByDay {
  const kept: Record<string, UsageCounts> = {};
  for (const [day, counts] of Object.entries(days)) {
    const counters = isValidLocalDate(day) && isRecord(counts) ? Object.entries(counts).filter(isCounter) : [];
    if (counters.length > 0) kept[day] = Object.fromEntries(counters);
  }
  return kept;
}

function isCounter(entry: [string, unknown]): entry is [string, number] {
  const [key, count] = entry;
  return (
    USAGE_KEY_PATTERN.test(key) &&
    isFiniteNumber(count) &&
    Number.isInteger(count) &&
    count >= 1 &&
    count <= USAGE_MAX_PER_DAY
  );
}

function writeBuffer(storage: KeyValueStorage, key: string, days: CountsByDay): void {
  const text = Object.keys(days).length > 0 ? JSON.stringify(days) : null;
  try {
    if (text === null) {
      pendingClears.add(key);
      storage.removeItem(key);
    } else {
      storage.setItem(key, text);
    }
    if (storage.getItem(key) === text) pendingClears.delete(key);
  } catch {
    // Lost counts are not worth troubling anybody.
  }
}
