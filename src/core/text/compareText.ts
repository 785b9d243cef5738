/** Plain text order, which for dates, times of day and instants is the order of time. Not for names. */
export function compareText(a: string, b: string): number {
  return a < b ? -1 : a > b ? 1 : 0;
}

/** By the Russian alphabet. */
export function compareNames(a: string, b: string): number {
  return a.localeCompare(b, 'ru');
}
