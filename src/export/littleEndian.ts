/** The bytes of a whole number, the lowest first. */
export function littleEndian(value: number, size: 1 | 2 | 4): number[] {
  return Array.from({ length: size }, (_, at) => (value >>> (8 * at)) & 0xff);
}
