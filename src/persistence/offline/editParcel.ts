import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import type { Instant } from '@/model/records/values';
import { COLLECTIONS, isCollectionName, recordAddress } from '@/persistence/changes/collections';
import type { Edit } from '@/persistence/changes/documentEdits';
import { withCountOf } from '@/persistence/changes/recount';

export interface KeptEdit extends Edit {
  /** The server has it. It is kept only because the device's copy of the document may not. */
  readonly saved?: boolean;
  /** When it was made, as a version number (milliseconds that never go back), in whichever tab. */
  readonly madeAt?: number;
}

/** The edits of one run of the application in one tab. */
export interface EditParcel {
  readonly writer: string;
  readonly seq: number;
  readonly savedAt: Instant;
  readonly edits: readonly KeptEdit[];
}

/** An edit that can't be read is left out; the others are still worth having. */
export function readParcel(value: unknown): EditParcel[] {
  if (!isRecord(value)) return [];
  const { writer, seq, savedAt, edits } = value;
  if (!isText(writer) || !isFiniteNumber(seq) || !isText(savedAt)) return [];
  return [{ writer, seq, savedAt, edits: listOf(edits).filter(isKeptEdit) }];
}

/** One edit for each record: the one that was made last. */
export function latestEdits(parcels: readonly EditParcel[]): KeptEdit[] {
  const edits = new Map<string, KeptEdit>();
  const dated = parcels
    .toSorted((a, b) => a.seq - b.seq)
    .flatMap((parcel) => parcel.edits.map((edit) => ({ ...edit, madeAt: edit.madeAt ?? parcel.seq })));
  for (const edit of dated.sort((a, b) => a.madeAt - b.madeAt)) {
    const address = recordAddress(edit.collection, edit.key);
    const earlier = edits.get(address);
    // A session held in one tab must not undo what another has typed into the card.
    const typed = edit.recount && earlier && !earlier.saved && !earlier.recount ? earlier : null;
    edits.set(
      address,
      typed?.record && edit.record
        ? { ...typed, keepsBalance: false, record: withCountOf(typed.record, edit.record) }
        : edit,
    );
  }
  return [...edits.values()];
}

function isKeptEdit(value: unknown): value is KeptEdit {
  if (!isRecord(value) || !isCollectionName(value['collection']) || !isText(value['key'])) return false;
  const { record, madeAt } = value;
  if (madeAt !== undefined && !isFiniteNumber(madeAt)) return false;
  return record === null || (isRecord(record) && COLLECTIONS[value['collection']].keyOf(record) === value['key']);
}

/** One change may bring so many to the key-value storage. More would hold up the page, and soon fill it. */
export const MAX_LISTED_EDITS = 800;
