/** To so many fraction digits, halves upward; never a negative zero. */
export function roundTo(value: number, digits: number): number {
  const scale = 10 ** digits;
  return Math.round(value * scale) / scale + 0;
}

export function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value));
}

export function sumOf<T>(items: readonly T[], amountOf: (item: T) => number): number {
  let sum = 0;
  for (const item of items) sum += amountOf(item);
  return sum;
}

/** From 0 to 100, not rounded; 0 of nothing. */
export function progressPercent(part: number, total: number): number {
  return total > 0 ? clamp((part / total) * 100, 0, 100) : 0;
}
