import { createTaskQueue } from '@/core/taskQueue';
import type { JournalEntry } from './editJournal';
import { type EditParcel, MAX_LISTED_EDITS } from './editParcel';
import type { ParcelShelf } from './parcelShelf';

/** Every mark writes the small parcel anew: beyond this, what it holds moves on to the large one. */
const SMALL_PARCEL_EDITS = 250;

export interface JournalVersion extends Omit<EditParcel, 'edits'> {
  readonly entries: readonly JournalEntry[];
}

/** Keeps the journal where a closing page can't lose it. */
export interface EditKeeper {
  /** The new edits are written when it returns, unless one change brought hundreds: that takes until `idle`. */
  keep(): void;
  /** Those parcels' edits are in the journal now. They are removed as soon as the journal itself is safe. */
  takeOver(parcels: readonly EditParcel[]): void;
  /** When they are too many for local storage, marks them for the large parcel in IndexedDB. */
  park(entries: readonly JournalEntry[]): void;
  /** Entries of the large parcel have been saved, so it has to be written anew. */
  outdate(): void;
  idle(): Promise<void>;
}

export function createEditKeeper(shelf: ParcelShelf, current: () => JournalVersion, makeRoom: () => void): EditKeeper {
  const inTurn = createTaskQueue();
  let takenOver: readonly EditParcel[] = [];
  let large: 'none' | 'outdated' | 'queued' | 'written' = 'none';

  function keep(): void {
    const { entries } = current();
    if (entries.length <= SMALL_PARCEL_EDITS) for (const entry of entries) entry.parked = false;
    const listed = entries.filter((entry) => !entry.parked);
    const written = putSmall(listed);
    if (written && listed.length === entries.length && listed.length <= SMALL_PARCEL_EDITS) {
      release();
      if (large !== 'none') void inTurn(() => shelf.putLarge(toParcel([])));
      large = 'none';
    } else if (large !== 'queued' && (!written || large === 'outdated' || listed.length > SMALL_PARCEL_EDITS)) {
      large = 'queued';
      void inTurn(putLarge);
    }
  }

  function putSmall(entries: readonly JournalEntry[]): boolean {
    if (shelf.put(toParcel(entries))) return true;
    makeRoom();
    return shelf.put(toParcel(entries));
  }

  async function putLarge(): Promise<void> {
    if (large !== 'queued') return;
    large = 'written';
    const open = current().entries.filter((entry) => !entry.saved);
    // The large parcel is not rewritten at each edit, so undoing one of these must be stored as an edit of its own.
    for (const entry of open) entry.original = undefined;
    if (!(await shelf.putLarge(toParcel(open)))) return;
    for (const entry of open) entry.parked = true;
    release();
    const { entries } = current();
    const listed = entries.length > SMALL_PARCEL_EDITS ? entries.filter((entry) => !entry.parked) : entries;
    // What the small parcel still says may be older than the large one.
    if (!shelf.put(toParcel(listed))) shelf.put(toParcel([]));
  }

  function release(): void {
    if (takenOver.length > 0) shelf.remove(takenOver);
    takenOver = [];
  }

  function toParcel(entries: readonly JournalEntry[]): EditParcel {
    const { writer, seq, savedAt } = current();
    const edits = entries.map(({ collection, key, record, recount, keepsBalance, saved, madeAt }) => ({
      collection,
      key,
      record,
      madeAt,
      ...(recount && { recount }),
      ...(keepsBalance && { keepsBalance }),
      ...(saved && { saved }),
    }));
    return { writer, seq, savedAt, edits };
  }

  return {
    keep,
    takeOver(parcels) {
      takenOver = [...takenOver, ...parcels];
    },
    park(entries) {
      if (entries.length <= MAX_LISTED_EDITS) return;
      for (const entry of entries) entry.parked = true;
      if (large !== 'queued') large = 'outdated';
    },
    outdate() {
      if (large === 'written') large = 'outdated';
    },
    idle: () => inTurn(async () => {}),
  };
}
