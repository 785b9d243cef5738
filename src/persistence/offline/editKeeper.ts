import { createTaskQueue } from '@/core/taskQueue';
import type { JournalEntry } from './editJournal';
import { MAX_LISTED_EDITS, type Outbox } from './outbox';
import type { OutboxStorage } from './outboxStorage';

/** Every mark writes the small outbox anew: beyond this, what it holds moves on to the large one. */
const SMALL_OUTBOX_EDITS = 250;

interface JournalVersion extends Omit<Outbox, 'edits'> {
  readonly entries: readonly JournalEntry[];
}

/** Keeps the journal where a closing page can't lose it. */
interface EditKeeper {
  /** The new edits are written when it returns, unless one change brought hundreds: that takes until `idle`. */
  keep(): void;
  /** Those outboxes' edits are in the journal now. They are removed as soon as the journal itself is safe. */
  takeOver(outboxes: readonly Outbox[]): void;
  /** When they are too many for local storage, marks them for the large outbox in IndexedDB. */
  moveToDatabase(entries: readonly JournalEntry[]): void;
  /** Entries of the large outbox have been saved, so it has to be written anew. */
  outdate(): void;
  idle(): Promise<void>;
}

export function createEditKeeper(
  storage: OutboxStorage,
  current: () => JournalVersion,
  makeRoom: () => void,
): EditKeeper {
  const inTurn = createTaskQueue();
  let takenOver: readonly Outbox[] = [];
  let large: 'none' | 'outdated' | 'queued' | 'written' = 'none';

  function keep(): void {
    const { entries } = current();
    if (entries.length <= SMALL_OUTBOX_EDITS) for (const entry of entries) entry.inDatabase = false;
    const listed = entries.filter((entry) => !entry.inDatabase);
    const written = putSmall(listed);
    if (written && listed.length === entries.length && listed.length <= SMALL_OUTBOX_EDITS) {
      release();
      if (large !== 'none') void inTurn(() => storage.putLarge(toOutbox([])));
      large = 'none';
    } else if (large !== 'queued' && (!written || large === 'outdated' || listed.length > SMALL_OUTBOX_EDITS)) {
      large = 'queued';
      void inTurn(putLarge);
    }
  }

  function putSmall(entries: readonly JournalEntry[]): boolean {
    if (storage.put(toOutbox(entries))) return true;
    makeRoom();
    return storage.put(toOutbox(entries));
  }

  async function putLarge(): Promise<void> {
    if (large !== 'queued') return;
    large = 'written';
    const open = current().entries.filter((entry) => !entry.saved);
    // The large outbox is not rewritten at each edit, so undoing one of these must be stored as an edit of its own.
    for (const entry of open) entry.original = undefined;
    if (!(await storage.putLarge(toOutbox(open)))) return;
    for (const entry of open) entry.inDatabase = true;
    release();
    const { entries } = current();
    const listed = entries.length > SMALL_OUTBOX_EDITS ? entries.filter((entry) => !entry.inDatabase) : entries;
    // What the small outbox still says may be older than the large one.
    if (!storage.put(toOutbox(listed))) storage.put(toOutbox([]));
  }

  function release(): void {
    if (takenOver.length > 0) storage.remove(takenOver);
    takenOver = [];
  }

  function toOutbox(entries: readonly JournalEntry[]): Outbox {
    const { writer, seq, savedAt, resets } = current();
    const edits = entries.map(({ collection, key, record, changed, saved }) => ({
      collection,
      key,
      record,
      changed,
      ...(saved && { saved }),
    }));
    return { writer, seq, savedAt, resets, edits };
  }

  return {
    keep,
    takeOver(outboxes) {
      takenOver = [...takenOver, ...outboxes];
    },
    moveToDatabase(entries) {
      if (entries.length <= MAX_LISTED_EDITS) return;
      for (const entry of entries) entry.inDatabase = true;
      if (large !== 'queued') large = 'outdated';
    },
    outdate() {
      if (large === 'written') large = 'outdated';
    },
    idle: () => inTurn(async () => {}),
  };
}
