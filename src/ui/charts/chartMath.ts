export interface ChartPoint {
  readonly x: number;
  readonly y: number;
}

export function chartY(value: number, max: number, top: number, bottom: number): number {
  if (max <= 0) return bottom;
  return bottom - (Math.min(Math.max(value, 0), max) / max) * (bottom - top);
}

/** The index counts from 1, as the days of a month do. */
export function chartX(index: number, count: number, left: number, right: number): number {
  return count <= 1 ? left : left + ((index - 1) / (count - 1)) * (right - left);
}

export function svgPathOf(points: readonly ChartPoint[]): string {
  const round = (value: number) => Math.round(value * 10) / 10;
  return points.map(({ x, y }, i) => `${i === 0 ? 'M' : 'L'}${round(x)} ${round(y)}`).join(' ');
}

/** A value above zero gets at least the smallest height, so that it can't be taken for none. */
export function barHeights(values: readonly number[], height: number, smallest = 0): number[] {
  const largest = Math.max(0, ...values);
  return values.map((value) => (value > 0 ? Math.max(smallest, (value / largest) * height) : 0));
}

export function tickDays(daysInMonth: number): readonly number[] {
  return [1, 8, 15, 22, daysInMonth];
}
