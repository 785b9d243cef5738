import { type Patch, patched, sameValue } from '@/core/fields';
import { withSpan } from './changedSpan';
import { NONE } from './sliceIndex';

// Edits of a slice. Each gives the very same list back when it changes nothing.

interface Identified {
  readonly id: string;
}

/** The searches start at the end: what is edited in a long slice is nearly always recent. */
function indexOfId(list: readonly Identified[], id: string): number {
  let index = list.length - 1;
  while (index >= 0 && list[index]?.id !== id) index--;
  return index;
}

/** For one look-up in a slice that is about to change; screens that look up many use `byId`. */
export function findById<T extends Identified>(list: readonly T[], id: string): T | undefined {
  return list[indexOfId(list, id)];
}

export function updateById<T extends Identified>(
  list: readonly T[],
  id: string,
  update: (record: T) => T,
): readonly T[] {
  const index = indexOfId(list, id);
  const record = list[index];
  return record === undefined ? list : replaceAt(list, index, update(record));
}

export function amendById<T extends Identified>(
  list: readonly T[],
  id: string,
  patch: NoInfer<Patch<T>>,
): readonly T[] {
  return updateById(list, id, (record) => patched(record, patch));
}

export function replaceById<T extends Identified>(list: readonly T[], record: T): readonly T[] {
  return updateById(list, record.id, () => record);
}

export function removeById<T extends Identified>(list: readonly T[], id: string): readonly T[] {
  const index = indexOfId(list, id);
  return index < 0 ? list : list.toSpliced(index, 1);
}

/** Replaces the record that matches, in its place, or appends. */
export function upsertWhere<T>(list: readonly T[], matches: (record: T) => boolean, record: T): readonly T[] {
  const index = list.findIndex(matches);
  return index < 0 ? appended(list, [record]) : replaceAt(list, index, record);
}

export function upsertById<T extends Identified>(list: readonly T[], record: T): readonly T[] {
  return upsertWhere(list, ({ id }) => id === record.id, record);
}

export function appended<T>(list: readonly T[], records: readonly T[]): readonly T[] {
  return records.length === 0 ? list : withSpan(list, list.concat(records), list.length, 0);
}

export function without<T>(list: readonly T[], matches: (record: T) => boolean): readonly T[] {
  const kept = list.filter((record) => !matches(record));
  return kept.length === list.length ? list : kept;
}

/** Replaces a record that an index has found, without reading any other. */
export function replaceRecord<T>(list: readonly T[], stored: T | undefined, record: T): readonly T[] {
  return stored === undefined ? list : replaceAt(list, list.lastIndexOf(stored), record);
}

/** `replaceRecord` for several records and `appended` at once, with one copy of the list. */
export function replacedAndAppended<T>(
  list: readonly T[],
  replacements: readonly (readonly [stored: T, record: T])[],
  added: readonly T[],
): readonly T[] {
  if (replacements.length === 0) return appended(list, added);
  const next = list.concat(added);
  const places = replacements.map(([stored, record]) => {
    const at = list.lastIndexOf(stored);
    next[at] = record;
    return at;
  });
  const start = Math.min(...places);
  const end = added.length > 0 ? list.length : Math.max(...places) + 1;
  return withSpan(list, next, start, end - start);
}

export function removeRecord<T>(list: readonly T[], stored: T | undefined): readonly T[] {
  return stored === undefined ? list : list.toSpliced(list.lastIndexOf(stored), 1);
}

/** Removes records that an index has found, without reading any other. Quickest when they come in the list's order. */
export function withoutRecords<T>(list: readonly T[], records: readonly T[] = NONE): readonly T[] {
  const places: number[] = [];
  for (const record of records) {
    const last = places.at(-1) ?? 0;
    const ahead = list.indexOf(record, last);
    const at = ahead < 0 ? list.lastIndexOf(record, last) : ahead;
    if (at >= 0) places.push(at);
  }
  if (places.length === 0) return list;

  places.sort((a, b) => a - b);
  const [first = 0, last = first] = [places[0], places.at(-1)];
  // A copy in which the kept records move up: a new list that grows would be copied several times.
  const next = list.slice();
  let end = first;
  let gone = 0;
  for (let at = first; at < list.length; at++) {
    if (places[gone] === at) gone++;
    else next[end++] = list[at] as T;
  }
  next.length = end;
  return withSpan(list, next, first, last + 1 - first);
}

export function updateEach<T>(list: readonly T[], update: (record: T) => T): readonly T[] {
  let next: T[] | undefined;
  list.forEach((record, index) => {
    const updated = update(record);
    if (updated === record) return;
    next ??= list.slice();
    next[index] = updated;
  });
  return next ?? list;
}

export function withEntry<V>(map: Readonly<Record<string, V>>, key: string, value: V): Readonly<Record<string, V>> {
  return sameValue(map[key], value) ? map : { ...map, [key]: value };
}

export function withoutKeys<V>(map: Readonly<Record<string, V>>, keys: readonly string[]): Readonly<Record<string, V>> {
  if (!keys.some((key) => Object.hasOwn(map, key))) return map;
  const rest = { ...map };
  for (const key of keys) delete rest[key];
  return rest;
}

function replaceAt<T>(list: readonly T[], index: number, record: T): readonly T[] {
  return sameValue(list[index], record) ? list : withSpan(list, list.with(index, record), index, 1);
}

/** Puts the records at the front, in place of any with their ids. */
export function putFirst<T extends Identified>(list: readonly T[], records: readonly T[]): readonly T[] {
  const ids = new Set(records.map(({ id }) => id));
  return [...records, ...list.filter(({ id }) => !ids.has(id))];
}
