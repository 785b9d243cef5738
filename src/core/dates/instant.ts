/** The present moment as ISO text. */
export function nowInstant(): string {
  return new Date().toISOString();
}

/** The present moment, or the one right after `earlier` when this device's clock is behind it. */
export function nowInstantAfter(earlier: string | undefined): string {
  return new Date(Math.max(Date.now(), Date.parse(earlier ?? '') + 1 || 0)).toISOString();
}
