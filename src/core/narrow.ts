/** Checks that turn a value from outside (storage, a file, a server answer) into a typed one. */

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function isFiniteNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

export function isText(value: unknown): value is string {
  return typeof value === 'string';
}

export function textOrNull(value: unknown): string | null {
  return isText(value) ? value : null;
}

export function isOneOf<const T>(choices: readonly T[], value: unknown): value is T {
  return choices.some((choice) => choice === value);
}

/** The items of a list; anything else has none. */
export function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

/** Only own keys count: names that every object inherits never pass. */
export function isKeyOf<T extends object>(table: T, value: unknown): value is keyof T {
  return typeof value === 'string' && Object.hasOwn(table, value);
}
