/** The key of one person's value on a device that several people may use. */
export function userScopedKey(key: string, userId?: string | null): string {
  return userId ? `${key}::v2::${userId}` : key;
}

/** The key of a value kept per screen or per item; none without a scope. */
export function scopedStorageKey(key: string, scope: string | null | undefined): string | null {
  const trimmed = scope?.trim();
  return trimmed ? `${key}::${trimmed}` : null;
}
