/**
 * The text of a piece. Neighbours in a list have the same fields and many equal values, so a record is written out only
 * when it is the first of its kind; a later one tells what differs from the last of that kind:
 * `[number of the kind, a bit for each field that differs, …their values]`. That is a third of plain JSON to read, and
 * the records that come back share their repeated values in memory.
 */
import { isRecord } from '@/core/narrow';
import { sameRecords } from '@/model/slices/regroup';

interface Kind {
  readonly fields: readonly string[];
  last: Readonly<Record<string, unknown>>;
}

/** So many bits fit into a small integer. */
const MAX_FIELDS = 30;

/** No entry may be a list itself. */
export function packRecords(entries: readonly unknown[]): string {
  const kinds: Kind[] = [];
  const packed = entries.map((entry) => {
    if (!isRecord(entry)) return entry;
    const fields = Object.keys(entry).filter((field) => entry[field] !== undefined);
    const number = fields.length > MAX_FIELDS ? -1 : kinds.findIndex((kind) => sameRecords(kind.fields, fields));
    const kind = kinds[number];
    if (!kind) {
      kinds.push({ fields, last: entry });
      return entry;
    }
    let bits = 0;
    const values: unknown[] = [];
    fields.forEach((field, at) => {
      if (entry[field] === kind.last[field]) return;
      bits |= 1 << at;
      values.push(entry[field]);
    });
    kind.last = entry;
    return [number, bits, ...values];
  });
  return JSON.stringify(packed);
}

/** Of the parsed text. Null when it is no such list. */
export function unpackRecords(packed: unknown): unknown[] | null {
  if (!Array.isArray(packed)) return null;
  const kinds: Kind[] = [];
  const entries: unknown[] = [];
  for (const entry of packed) {
    if (!Array.isArray(entry)) {
      if (isRecord(entry)) kinds.push({ fields: Object.keys(entry), last: entry });
      entries.push(entry);
      continue;
    }
    const kind = kinds[entry[0]];
    if (!kind) return null;
    const record = { ...kind.last };
    let next = 2;
    for (let bits = entry[1], at = 0; bits > 0; bits >>= 1, at++) {
      if (bits & 1) record[kind.fields[at] ?? ''] = entry[next++];
    }
    if (next !== entry.length) return null;
    kind.last = record;
    entries.push(record);
  }
  return entries;
}
