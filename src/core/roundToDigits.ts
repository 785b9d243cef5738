/** To so many fraction digits, halves upward, and never to a negative zero. */
export function roundToDigits(n: number, digits: number): number {
  const scale = 10 ** digits;
  return Math.round(n * scale) / scale + 0;
}
