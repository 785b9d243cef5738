/**
 * The readers of one column. `as…` always gives a value, for a field that every record has;
 * `…IfAny` gives `undefined`, for a field that may be absent; `…OrNull` is for a field that holds null.
 */
import { fromDbId, type LocalIdPrefix } from '@/core/ids/dbIds';
import { isOneOf, isRecord, isText, listOf } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';

/** The rows of a procedure's answer or of a JSON column; anything but a list has none. */
export function asRows(value: unknown): Row[] {
  return listOf(value).filter(isRecord);
}

export function asText(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

export function asTexts(value: unknown): string[] {
  return listOf(value).filter(isText);
}

export function textIfAny(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

export function textIfFilled(value: unknown): string | undefined {
  return textIfAny(value) || undefined;
}

export function asNumber(value: unknown): number {
  return numberIfAny(value) ?? 0;
}

/** A numeric column may arrive as text. */
export function numberIfAny(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

export function numberOrNull(value: unknown): number | null {
  return numberIfAny(value) ?? null;
}

/** For the flags that a record holds only as true. */
export function flagIfOn(value: unknown): true | undefined {
  return value === true || undefined;
}

export function choiceIfAny<const T>(choices: readonly T[], value: unknown): T | undefined {
  return isOneOf(choices, value) ? value : undefined;
}

export function dateIfValid(value: unknown): string | undefined {
  return isText(value) && /^\d{4}-\d{2}-\d{2}$/.test(value) ? value : undefined;
}

/** `leanRightArmKg` stands in `lean_right_arm_kg`. */
export function columnName(field: string): string {
  return field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
}

// A quarter of a million sets name twelve thousand sessions: each id is converted once, and all share its one text.
const localIds = new Map<LocalIdPrefix, Map<string, string>>();

export function asId(prefix: LocalIdPrefix, value: unknown): string {
  return idIfAny(prefix, value) ?? '';
}

export function idIfAny(prefix: LocalIdPrefix, value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  let known = localIds.get(prefix);
  if (!known) {
    known = new Map();
    localIds.set(prefix, known);
  }
  let id = known.get(value);
  if (id === undefined) {
    id = fromDbId(prefix, value);
    known.set(value, id);
  }
  return id;
}

export function idOrNull(prefix: LocalIdPrefix, value: unknown): string | null {
  return idIfAny(prefix, value) ?? null;
}

export function asIds(prefix: LocalIdPrefix, value: unknown): string[] {
  return asTexts(value).map((id) => asId(prefix, id));
}

export function idsIfAny(prefix: LocalIdPrefix, value: unknown): string[] | undefined {
  const ids = asIds(prefix, value);
  return ids.length > 0 ? ids : undefined;
}
