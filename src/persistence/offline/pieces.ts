/** Cuts a document into pieces in such a way that an edit changes one of them and leaves the others as they were. */
import { isRecord } from '@/core/narrow';
import type { AppState } from '@/model/records/appState';
import { changedSpan } from '@/model/slices/changedSpan';
import { orderEntries } from '@/persistence/changes/collections';
import { packRecords } from './packedRecords';

export interface Piece {
  /** Made of the text, so that equal pieces of another load or another tab are stored once. */
  readonly key: string;
  readonly records: readonly unknown[];
}

export interface CutList {
  readonly list: readonly unknown[];
  readonly pieces: readonly Piece[];
}

/** The one map that grows with the history. */
export const ORDERS = 'sessionExerciseOrders';

const MAX_RECORDS = 600;
/** A record of these holds a whole workout or program. */
const MAX_HEAVY_RECORDS = 16;
/** So many records at the end of a list are left as a piece when more are added: a mark then writes only a few. */
const SEALED_RECORDS = 24;
const HEAVY_SLICES = ['programs', 'coachWorkouts'];

/** The lists of a document by name, and all its other fields. */
export function splitDocument(state: AppState) {
  const lists = new Map<string, readonly unknown[]>();
  const rest: Record<string, unknown> = {};
  for (const [name, value] of Object.entries({ ...state, [ORDERS]: orderEntries(state[ORDERS]) })) {
    if (Array.isArray(value)) lists.set(name, value);
    else rest[name] = value;
  }
  return { lists, rest };
}

/** The pieces at the head of the last version that the change has not reached: nearly all, and they are not looked at. */
export function untouchedHead(list: readonly unknown[], previous: CutList): { pieces: number; records: number } {
  const { start } = changedSpan(previous.list, list);
  let pieces = previous.pieces.length;
  let records = previous.list.length;
  // The last piece may yet grow.
  while (pieces > 0 && (records > start || pieces === previous.pieces.length)) {
    records -= previous.pieces[--pieces]?.records.length ?? 0;
  }
  return { pieces, records };
}

/** Those after the untouched head. A piece that still stands in the list comes without a text: it is not even read. */
export function* cutIntoPieces(
  name: string,
  list: readonly unknown[],
  previous: CutList,
): Generator<{ piece: Piece; text?: string }> {
  const maxRecords = HEAVY_SLICES.includes(name) ? MAX_HEAVY_RECORDS : MAX_RECORDS;
  const span = changedSpan(previous.list, list);
  const head = untouchedHead(list, previous);
  const byFirstRecord = new Map(previous.pieces.slice(head.pieces).map((piece) => [piece.records[0], piece]));
  const isComplete = (start: number, end: number) =>
    end === list.length || end - start === maxRecords || endsPiece(list[end - 1]);
  const standsAt = (start: number, records: readonly unknown[]) =>
    start + records.length <= span.start ||
    start >= span.afterEnd ||
    records.every((record, at) => record === list[start + at]);

  for (let start = head.records, end = 0; start < list.length; start = end) {
    const old = byFirstRecord.get(list[start]);
    end = start + (old?.records.length ?? 0);
    // Only the last piece may have ended for want of records.
    const mayGrow = old === previous.pieces.at(-1) && end - start < SEALED_RECORDS && !isComplete(start, end);
    if (old && standsAt(start, old.records) && !mayGrow) {
      yield { piece: old };
      continue;
    }
    // It ends where an old piece begins, or one record less in a full piece would shift the cuts after it.
    for (end = start + 1; !isComplete(start, end) && !byFirstRecord.has(list[end]); ) end++;
    const records = list.slice(start, end);
    const text = packRecords(records);
    yield { piece: { key: pieceKey(text), records }, text };
  }
}

/** The length of the text and 64 bits mixed from it. */
export function pieceKey(text: string): string {
  let [low, high] = [0x811c9dc5, 0x41c6ce57];
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    low = Math.imul(low ^ code, 0x9e3779b1);
    low ^= low >>> 15;
    high = Math.imul(high ^ code, 0x5f356495);
    high ^= high >>> 13;
  }
  return [text.length, low >>> 0, high >>> 0].map((part) => part.toString(36)).join('.');
}

/** The cut depends on the record, not on its place: one put in or taken out moves no other cut. One id in 256. */
function endsPiece(record: unknown): boolean {
  return isRecord(record) && String(record['id']).endsWith('00');
}
