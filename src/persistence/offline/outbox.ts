import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import { isWhole } from '@/model/document/wholeRecords';
import type { Instant } from '@/model/records/values';
import { isFollowing, WHOLE, withFieldsOf } from '@/persistence/changes/changedFields';
import { COLLECTIONS, type CollectionName, isCollectionName, recordAddress } from '@/persistence/changes/collections';
import type { ChangeTimes, Edit } from '@/persistence/changes/documentEdits';

export interface KeptEdit extends Edit {
  readonly changed: ChangeTimes;
  /** The server has it. It is kept only because the device's copy of the document may not. */
  readonly saved?: boolean;
}

/** The edits of one run of the application in one tab. */
export interface Outbox {
  readonly writer: string;
  readonly seq: number;
  readonly savedAt: Instant;
  /** How often the account had been reset when the edited document was loaded. */
  readonly resets: number;
  readonly edits: readonly KeptEdit[];
}

/** An edit that can't be read is left out; the others are still worth having. */
export function readOutbox(value: unknown): Outbox[] {
  if (!isRecord(value)) return [];
  const { writer, seq, savedAt, edits } = value;
  if (!isText(writer) || !isFiniteNumber(seq) || !isText(savedAt)) return [];
  const resets = isFiniteNumber(value['resets']) ? value['resets'] : 0;
  return [{ writer, seq, savedAt, resets, edits: listOf(edits).flatMap((edit) => readEdit(edit, seq)) }];
}

/**
 * The outboxes as they apply to a document after so many resets. Edits from before the last one are void. Those of a
 * newer document are left to their tab.
 */
export function outboxesSinceReset(outboxes: readonly Outbox[], resets: number): Outbox[] {
  return outboxes
    .filter((outbox) => outbox.resets <= resets)
    .map((outbox) => (outbox.resets < resets ? { ...outbox, edits: [] } : outbox));
}

/** One edit for each record, with every field as it was changed last. */
export function latestEdits(outboxes: readonly Outbox[]): KeptEdit[] {
  const edits = new Map<string, KeptEdit>();
  const dated = outboxes
    .toSorted((a, b) => a.seq - b.seq)
    .flatMap((outbox) => outbox.edits.map((edit) => ({ edit, at: Math.max(0, ...Object.values(edit.changed)) })));
  for (const { edit } of dated.sort((a, b) => a.at - b.at)) {
    const address = recordAddress(edit.collection, edit.key);
    const earlier = edits.get(address);
    edits.set(address, earlier?.record && edit.record ? joined(earlier, edit, edit.record) : edit);
  }
  return [...edits.values()];
}

function joined(earlier: KeptEdit, later: KeptEdit, record: object): KeptEdit {
  const timeIn = ({ changed }: KeptEdit, field: string) => changed[field] ?? changed[WHOLE] ?? 0;
  const fields = Object.keys({ ...earlier.record, ...earlier.changed, ...later.changed });
  const newer = fields.filter((field) => timeIn(earlier, field) > timeIn(later, field));
  const unsaved = [earlier, later].filter((edit) => !edit.saved);
  const times = fields.map(
    (field) => [field, Math.max(0, ...unsaved.map(({ changed }) => changed[field] ?? 0))] as const,
  );
  return {
    ...later,
    record: earlier.record ? withFieldsOf(record, earlier.record, newer) : record,
    changed: Object.fromEntries(times.filter(([, time]) => time > 0)),
    saved: unsaved.length === 0,
  };
}

function readEdit(value: unknown, seq: number): KeptEdit[] {
  if (!isRecord(value) || !isCollectionName(value['collection']) || !isText(value['key'])) return [];
  const { collection, key, record, saved } = value;
  const isFit = isRecord(record) && COLLECTIONS[collection].keyOf(record) === key && isWhole(collection, record);
  if (record !== null && !isFit) return [];
  const changed = isTimes(value['changed']) ? value['changed'] : olderTimes(value, collection, seq);
  return [{ collection, key, record, changed, saved: saved === true }];
}

/** Edits were once kept with one time for them all, and two marks for what follows from others. */
function olderTimes({ record, madeAt, ...marks }: Record<string, unknown>, collection: CollectionName, seq: number) {
  const names = Object.keys(record ?? {});
  const fields = marks['recount']
    ? names.filter((name) => isFollowing(collection, name))
    : marks['keepsBalance']
      ? names.filter((name) => !isFollowing(collection, name))
      : [WHOLE];
  return Object.fromEntries(fields.map((field) => [field, isFiniteNumber(madeAt) ? madeAt : seq]));
}

function isTimes(value: unknown): value is ChangeTimes {
  return isRecord(value) && Object.values(value).every(isFiniteNumber);
}

/** One change may bring so many to the key-value storage. More would hold up the page, and soon fill it. */
export const MAX_LISTED_EDITS = 800;
