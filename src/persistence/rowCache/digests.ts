import { sumOf } from '@/core/arithmetic';
import { isFiniteNumber, isRecord, listOf, textOrNull } from '@/core/narrow';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import { compareText } from '@/core/text/compareText';

/** The rows of a table whose value in one column begins with `prefix`. */
export interface Stretch {
  readonly prefix: string;
  readonly count: number;
  readonly hash: number;
}

export interface TableDigest {
  /** Null: the table is one stretch. */
  readonly by: string | null;
  /** Another one when the table gets a column. */
  readonly columns: number;
  /** In the ascending order of `by`. An empty table has none. */
  readonly stretches: readonly Stretch[];
}

export type Digests = ReadonlyMap<string, TableDigest>;

/** Of the named tables as wholes, or of all tables in stretches. Never fails: without a digest a table is simply read. */
export async function askDigests(
  session: RestSession,
  wholeTables?: readonly string[],
  hearMark?: (mark: unknown) => void,
): Promise<Digests> {
  const args = { p_tables: wholeTables ?? null, p_whole: wholeTables !== undefined };
  const answer = await callRpc('read_digests', args, session).catch(() => null);
  const { document: mark, ...digests } = isRecord(answer) ? answer : {};
  hearMark?.(mark);
  const tables = Object.entries(digests);
  return new Map(tables.flatMap(([table, value]) => readDigest(value).map((digest) => [table, digest] as const)));
}

/** Equal for the same query over the same rows, however the table was cut. */
export function versionOf(query: string, columns: number, stretches: readonly Stretch[]): string {
  return `${query} ${columns} ${rowCount(stretches)} ${sumOf(stretches, ({ hash }) => hash)}`;
}

export function rowCount(stretches: readonly Stretch[]): number {
  return sumOf(stretches, ({ count }) => count);
}

function readDigest(value: unknown): TableDigest[] {
  if (!isRecord(value) || !isRecord(value['stretches']) || !isFiniteNumber(value['columns'])) return [];
  const stretches: Stretch[] = [];
  for (const [prefix, figures] of Object.entries(value['stretches'])) {
    const [count, hash] = listOf(figures);
    if (!isFiniteNumber(count) || !isFiniteNumber(hash)) return [];
    stretches.push({ prefix, count, hash });
  }
  stretches.sort((a, b) => compareText(a.prefix, b.prefix));
  return [{ by: textOrNull(value['by']), columns: value['columns'], stretches }];
}
