/** Which stretches of a table come from the device, and by which requests the others are read. */
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { rowCount, type Stretch, type TableDigest } from './digests';

/** The server answers so many far within the time limit. */
const ROWS_PER_READ = 10_000;
const MONTH = /^\d{4}-\d{2}$/;
const UUID_START = /^[0-9a-f]{1,8}$/;

export interface PlanStep {
  readonly isKept: boolean;
  /** Neighbours, in ascending order. */
  readonly stretches: readonly Stretch[];
  /** Selects just these. */
  readonly filter: string;
}

/** In the order of the query's rows. Null when stretches laid end to end would not give that order. */
export function readPlan(
  query: string,
  { by, stretches }: TableDigest,
  isKept: (stretch: Stretch) => boolean,
): PlanStep[] | null {
  const [, column = 'id', direction] = /(?:^|&)order=(\w+)\.(asc|desc)/.exec(query) ?? [];
  const isCut = ({ prefix }: Stretch) => MONTH.test(prefix) || UUID_START.test(prefix);
  if (by !== null && (by !== column || !stretches.every(isCut))) return null;

  const runs: { isKept: boolean; stretches: Stretch[] }[] = [];
  for (const stretch of stretches) {
    const run = runs.at(-1);
    const kept = isKept(stretch);
    if (run?.isKept === kept && rowCount(run.stretches) < ROWS_PER_READ) run.stretches.push(stretch);
    else runs.push({ isKept: kept, stretches: [stretch] });
  }
  const steps = runs.map((run) => ({ ...run, filter: runs.length > 1 ? rangeFilter(column, run.stretches) : '' }));
  return direction === 'desc' ? steps.reverse() : steps;
}

export const isDescending = (query: string) => /(?:^|&)order=\w+\.desc/.test(query);

function rangeFilter(column: string, stretches: readonly Stretch[]): string {
  const [first, last] = [stretches[0]?.prefix ?? '', stretches.at(-1)?.prefix ?? ''];
  if (MONTH.test(first)) return `${column}=gte.${first}-01&${column}=lt.${shiftMonth(last, 1)}-01`;
  const uuid = (prefix: string, digit: string) =>
    prefix + '........-....-....-....-............'.slice(prefix.length).replaceAll('.', digit);
  return `${column}=gte.${uuid(first, '0')}&${column}=lte.${uuid(last, 'f')}`;
}
