interface RepRange {
  readonly min: number;
  /** Infinite for an open range. */
  readonly max: number;
}

/** Reads «8», «8-12» and «10+». */
export function parseRepRange(text: string): RepRange | null {
  const match = /^(\d+)(?:(\+)|-(\d+))?$/.exec(text.trim());
  if (!match) return null;
  const [, lower, open, upper] = match;
  const min = Number(lower);
  const max = open ? Number.POSITIVE_INFINITY : Number(upper ?? lower);
  return min > 0 && max >= min ? { min, max } : null;
}

/** The one number to plan for a range: its middle, or the start of an open one. */
export function repsToPlan(text: string): number | undefined {
  const range = parseRepRange(text);
  if (!range) return undefined;
  return Number.isFinite(range.max) ? Math.floor((range.min + range.max) / 2) : range.min;
}
