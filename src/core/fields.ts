/** The fields that may be `undefined` become optional. */
type Defined<T> = { [K in keyof T as undefined extends T[K] ? never : K]: T[K] } & {
  [K in keyof T as undefined extends T[K] ? K : never]?: Exclude<T[K], undefined>;
};

/** A change to a record: a field given as `undefined` is removed, a field not given stays. */
export type Patch<T> = { [K in keyof T]?: undefined extends T[K] ? T[K] | undefined : T[K] };

/** A record never holds `undefined`: an optional field either has a value or is absent. */
export function defined<const T extends object>(fields: T): Defined<T> {
  const result: Record<string, unknown> = {};
  for (const key in fields) {
    if (fields[key] !== undefined) result[key] = fields[key];
  }
  return result as Defined<T>;
}

/** The record with the patch applied; the very same record when the patch changes nothing. */
export function patched<T extends object>(record: T, patch: NoInfer<Patch<T>>): T {
  const fields = Object.entries(patch);
  if (fields.every(([key, value]) => Object.is(Reflect.get(record, key), value))) return record;
  const next = { ...record, ...patch };
  return (fields.some(([, value]) => value === undefined) ? defined(next) : next) as T;
}

/** Equality of two JSON values, whatever the order of their fields. Identical parts are not looked into. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Array.isArray(a) || Array.isArray(b)) {
    return Array.isArray(a) && Array.isArray(b) && a.length === b.length && a.every((item, i) => sameValue(item, b[i]));
  }
  for (const key in a) if (!sameValue(Reflect.get(a, key), Reflect.get(b, key))) return false;
  for (const key in b) if (!(key in a) && Reflect.get(b, key) !== undefined) return false;
  return true;
}
