/** Remembers what was upserted, so that a save after a small edit sends only the rows that changed. */
import { UPSERT_KEYS_BY_TABLE } from './tableKeys';

/** Table and set of columns → key of a row → its JSON text as last sent. */
const sentRows = new Map<string, Map<string, string>>();

export interface UnsentRow {
  readonly text: string;
  /** The table and the set of columns: a partial row says nothing about the whole one. */
  readonly shape: string;
  /** Null for a row that can't be recognised again. */
  readonly key: string | null;
}

export function clearUpsertCache(): void {
  sentRows.clear();
}

/** The rows that differ from what was last sent. Until `rememberSent` they count as unknown: a request may fail late. */
export function takeUnsentRows(path: string, rows: readonly object[]): UnsentRow[] {
  const [table = '', query] = path.split('?');
  const keyColumns = new URLSearchParams(query).get('on_conflict')?.split(',') ?? UPSERT_KEYS_BY_TABLE[table] ?? ['id'];
  const shapes = new Map<string, string>();
  const unsent: UnsentRow[] = [];
  for (const row of rows) {
    const columns = Object.keys(row);
    const order = columns.join();
    const shape = shapes.get(order) ?? `${table}:${columns.sort().join()}`;
    shapes.set(order, shape);

    const text = JSON.stringify(row);
    const values = keyColumns.map((column): unknown => Reflect.get(row, column));
    const key = values.some((value) => value == null) ? null : JSON.stringify(values);
    if (key !== null) {
      const sent = sentRows.get(shape);
      if (sent?.get(key) === text) continue;
      sent?.delete(key);
    }
    unsent.push({ text, shape, key });
  }
  return unsent;
}

export function rememberSent(rows: readonly UnsentRow[]): void {
  for (const { text, shape, key } of rows) {
    if (key !== null) sentRows.set(shape, (sentRows.get(shape) ?? new Map<string, string>()).set(key, text));
  }
}
