import { compareText } from '@/core/text/compareText';
import type { LocalDate } from '@/model/records/values';
import { memoized } from './memoized';
import { groupBy, NONE } from './sliceIndex';

/**
 * A look-up of the records dated from one day to another, both included, to be made once in a module. The slice is
 * grouped by day once per version; records of one day keep their order.
 */
export function dateRangeIndex<T>(
  dateOf: (record: T) => LocalDate,
): (slice: readonly T[], from: LocalDate, to: LocalDate) => readonly T[] {
  const sorted = memoized((slice: readonly T[]) => {
    const byDate = groupBy(slice, dateOf);
    return [...byDate].sort(([a], [b]) => compareText(a, b));
  });
  return (slice, from, to) =>
    sorted(slice).flatMap(([date, records]): readonly T[] => (date >= from && date <= to ? records : NONE));
}
