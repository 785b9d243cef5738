import { memoized } from '@/model/slices/memoized';

export interface MapEntry<V> {
  readonly id: string;
  readonly value: V;
}

/** Shows a slice that is a map as a list of records. An entry keeps its identity for as long as its value does. */
export function mapEntries<V extends object>(): (map: Readonly<Record<string, V>>) => readonly MapEntry<V>[] {
  const known = new WeakMap<V, MapEntry<V>>();
  return memoized((map: Readonly<Record<string, V>>) => {
    const entries: MapEntry<V>[] = [];
    for (const id in map) {
      const value = map[id];
      if (typeof value !== 'object' || value === null) continue;
      let entry = known.get(value);
      if (entry?.id !== id) {
        entry = { id, value };
        known.set(value, entry);
      }
      entries.push(entry);
    }
    return entries;
  });
}

export function fromMapEntries<V>(entries: readonly MapEntry<V>[]): Record<string, V> {
  return Object.fromEntries(entries.map(({ id, value }) => [id, value]));
}
