import type { Row } from '@/core/rest/selectAll';
import { FetchTimeoutError } from '@/core/rest/transport';
import { ownerFields } from '@/persistence/changes/owners';
import { columnName } from '@/persistence/rows/columns';
import type { CloudTable } from './cloudTable';
import type { PendingRow } from './pendingRows';
import { isRowRefusal, type OutgoingRow, type SaveRun } from './saveRun';

/** Characters of one request: some 500 sets, ten seconds of the slowest mobile line that is of any use. */
export const MAX_BATCH_LENGTH = 240_000;
const MIN_BATCH_LENGTH = 15_000;
/** The server looks at each row, and refuses more than twice as many. */
const MAX_BATCH_ROWS = 1250;
/** Finding a refused row takes requests. With this many, something is wrong with them all. */
const MAX_REFUSALS_OF_A_STEP = 20;

interface Shipment {
  readonly table: CloudTable;
  readonly rows: readonly PendingRow[];
  readonly toRow: (pending: PendingRow) => Row;
  /** The rows of one batch have the same columns, unless they are `mixed`. */
  readonly send: (batch: readonly OutgoingRow[]) => Promise<void>;
  readonly mixed?: boolean;
  readonly maxRows?: number;
}

/**
 * Sends rows in batches and takes each batch off the pending rows as it arrives, so that the next save goes on where this
 * one broke off. A row that the server refuses stays pending, with all that hangs on it, and the others are sent.
 */
export async function sendRows(run: SaveRun, shipment: Shipment): Promise<void> {
  const { table, rows, toRow, send, mixed = false, maxRows = MAX_BATCH_ROWS } = shipment;
  if (rows.length === 0) return;
  const parents = parentColumns(table);
  const refusalLimit = run.refusals.length + MAX_REFUSALS_OF_A_STEP;
  const batches = new Map<string, { rows: OutgoingRow[]; length: number }>();

  // Those refused before go last and apart: they must not slow down or crowd out today's work.
  for (const group of [rows.filter((row) => !row.refused), rows.filter((row) => row.refused)]) {
    for (const pending of group) await add(pending);
    for (const batch of batches.values()) await deliver(batch.rows);
    batches.clear();
  }

  function add(pending: PendingRow): Promise<void> | undefined {
    const row = toRow(pending);
    const isOrphan = !pending.deleted && parents.some((column) => run.missingIds.has(row[column]));
    if (isOrphan || run.skipped.has(pending)) return void skip(pending, row);

    const columns = mixed ? '' : Object.keys(row).join();
    const batch = batches.get(columns) ?? { rows: [], length: 0 };
    const text = JSON.stringify(row);
    batches.set(columns, batch);
    batch.rows.push({ pending, row, text });
    batch.length += text.length;
    if (batch.length < run.line.batchLength && batch.rows.length < maxRows) return;
    batches.delete(columns);
    return deliver(batch.rows);
  }

  async function deliver(batch: readonly OutgoingRow[]): Promise<void> {
    if (run.refusals.length >= refusalLimit) {
      for (const { pending, row } of batch) skip(pending, row);
      return;
    }
    for (const { pending } of batch) pending.versions.add(pending.deleted ? null : pending.record);
    try {
      await send(batch);
    } catch (error) {
      if (error instanceof FetchTimeoutError) {
        run.line.batchLength = Math.max(MIN_BATCH_LENGTH, run.line.batchLength / 2);
      }
      if (!isRowRefusal(error)) throw error;
      const [only] = batch;
      if (only && batch.length === 1) {
        only.pending.refused = true;
        run.refusals.push({ table, record: only.pending.record, error });
        return skip(only.pending, only.row);
      }
      // The server doesn't tell which row it was.
      const half = Math.ceil(batch.length / 2);
      await deliver(batch.slice(0, half));
      return deliver(batch.slice(half));
    }
    const open = run.pending.ofTable(table);
    // One that has been replaced meanwhile has more to be written.
    for (const { pending } of batch) if (open.get(pending.key) === pending) open.delete(pending.key);
  }

  function skip(pending: PendingRow, row: Row): void {
    run.skipped.add(pending);
    if (pending.versions.has(null) && row['id'] !== undefined) run.missingIds.add(row['id']);
  }
}

/** The columns that name what the row can't be without. */
export function parentColumns({ collection, parents = [] }: CloudTable): readonly string[] {
  return [...ownerFields(collection).map(([field]) => columnName(field)), ...parents];
}
