/*
 * Translates between local ids, which are a prefix, a hyphen and a uuid, and the bare uuids that
 * the backend uses as keys. Built-in exercises have ids without a uuid, so a table maps them in
 * both directions. What fits neither form passes through unchanged and without an error;
 * `isCloudId` tells whether a usable key came out.
 */
import { BUILTIN_EXERCISE_UUIDS } from './builtinExerciseUuids';
import { isUuid } from './uuid';

export const LOCAL_ID_PREFIXES = [
  'c',
  'e',
  'ex',
  'p',
  'd',
  'pe',
  'n',
  'se',
  'svc',
  'sv',
  'ac',
  'ce',
  'ee',
  'ws',
  'pay',
  'cl',
  'av',
  'br',
  'bca',
  'wm',
  'tr',
  'cw',
  'bm',
  'pcl',
  'cev',
  'rr',
  'rg',
  'fr',
  'pp',
  'cpa',
  'prp',
  'legacy-c',
  'legacy-ac',
  'legacy-sv',
] as const;

export type LocalIdPrefix = (typeof LOCAL_ID_PREFIXES)[number];

const UUID_LENGTH = 36;
const PREFIXES_WITH_HYPHEN = new Set(LOCAL_ID_PREFIXES.map((prefix) => `${prefix}-`));
const BUILTIN_ID_BY_UUID = new Map(Array.from(BUILTIN_EXERCISE_UUIDS, ([id, uuid]) => [uuid, id]));

/** The backend's key of a local id. An id that has none comes back as it is. */
export function toDbId(id: string): string {
  const tail = id.slice(-UUID_LENGTH);
  // Cutting from the end keeps a prefix with its own hyphen whole: `legacy-c-<uuid>` gives
  // `legacy-c-` and the uuid.
  if (PREFIXES_WITH_HYPHEN.has(id.slice(0, -UUID_LENGTH)) && isUuid(tail)) return tail;
  return BUILTIN_EXERCISE_UUIDS.get(id) ?? id;
}

export function toDbIdOrNull(id: string | null | undefined): string | null {
  return id == null ? null : toDbId(id);
}

export function toDbIds(ids: readonly string[]): string[] {
  return ids.map(toDbId);
}

export function fromDbId(prefix: LocalIdPrefix, dbId: string): string {
  // Only `e` consults the built-in table; under `c` the same uuid becomes `c-<uuid>`.
  const builtinId = prefix === 'e' ? BUILTIN_ID_BY_UUID.get(dbId) : undefined;
  return builtinId ?? (isUuid(dbId) ? `${prefix}-${dbId}` : dbId);
}

export function fromDbIdOrNull(prefix: LocalIdPrefix, dbId: string | null | undefined): string | null {
  return dbId == null ? null : fromDbId(prefix, dbId);
}

/** Whether the backend can store a record under this id. */
export function isCloudId(value: unknown): boolean {
  return typeof value === 'string' && isUuid(toDbId(value));
}
