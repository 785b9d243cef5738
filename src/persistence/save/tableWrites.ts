/** How the pending rows of a table are written and deleted. */
import { isRecord, listOf } from '@/core/narrow';
import { createKnownDeleteMode, syncDeleteMissing } from '@/core/rest/deleteMissing';
import { eqFilter, joinQuery, MAX_LIST_LENGTH } from '@/core/rest/filters';
import { requestJson } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { patchById } from '@/core/rest/writeRows';
import { textField } from '@/persistence/changes/documentEdits';
import { contractMutableColumns, fromContractRow } from '@/persistence/rows/contractRows';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { PendingRow } from './pendingRows';
import type { OutgoingRow, SaveRun } from './saveRun';
import { sendRows } from './sendRows';

export function upsertPending(run: SaveRun, table: CloudTable, rows = pendingWrites(run, table)): Promise<void> {
  return sendRows(run, {
    table,
    rows,
    toRow: (pending) => wholeRow(run, table, pending),
    send: async (batch) => void (await post(run, table, batch)),
  });
}

/** A card names its program and its payer, and a program names its client: the links follow in a second write. */
export function upsertClientsWithoutLinks(run: SaveRun): Promise<void> {
  const table = TABLES.clients;
  const goals = [TABLES.bodyGoals, TABLES.exerciseGoals].flatMap((goalTable) => pendingWrites(run, goalTable));
  const awaitingGoals = new Set(goals.map(({ record }) => textField(record, 'clientId')));
  return sendRows(run, {
    table,
    rows: pendingEdits(run, table),
    toRow(pending) {
      const { program_id, payer_client_id, guardian_view, ...baseRow } = wholeRow(run, table, pending);
      // An archived card takes no goals: one that a backup brings back is archived by the second write.
      const staysOpen = baseRow['status'] === 'archived' && awaitingGoals.has(pending.key);
      return staysOpen ? { ...baseRow, status: 'finished' } : baseRow;
    },
    send: async (batch) => void (await post(run, table, batch)),
    unfinished: true,
  });
}

export async function upsertClients(run: SaveRun): Promise<void> {
  await upsertPending(run, TABLES.clients, pendingEdits(run, TABLES.clients));
  await patchRecounts(run, TABLES.clients, 'sessions_left');
}

export async function upsertPayments(run: SaveRun): Promise<void> {
  await upsertPending(run, TABLES.payments, pendingEdits(run, TABLES.payments));
  await patchRecounts(run, TABLES.payments, 'contract_id');
}

/** What was sold is written once; of a contract that exists only its balance, its state and its dates change. */
export async function upsertContracts(run: SaveRun): Promise<void> {
  const table: CloudTable = TABLES.contracts;
  const toRow = ({ record }: Pick<PendingRow, 'record'>) => table.toRow(record, run.coachId, run.state);
  const mutablePart = (row: Row) => contractMutableColumns(fromContractRow(row));
  const patch = ({ row }: OutgoingRow) => patchById(table.name, String(row['id']), mutablePart(row), run.auth.current);
  const differs = ({ pending: { stored }, row }: OutgoingRow) =>
    !stored || JSON.stringify(mutablePart(toRow({ record: stored }))) !== JSON.stringify(mutablePart(row));
  const rows = pendingEdits(run, table);
  const sentBefore = new Set(rows.filter((row) => row.sent));

  await sendRows(run, {
    table,
    rows,
    toRow,
    async send(batch) {
      const fresh = batch.filter(({ pending }) => pending.stored === null);
      const answer = fresh.length > 0 ? await post(run, { ...table, insertOnly: true }, fresh, 'select=id') : [];
      const created = new Set(listOf(answer).map((row) => isRecord(row) && row['id']));
      for (const contract of batch) {
        if (!created.has(contract.row['id']) && (sentBefore.has(contract.pending) || differs(contract))) {
          await patch(contract);
        }
      }
    },
  });
  await patchRecounts(run, table, 'sessions_left');
}

function patchRecounts(run: SaveRun, table: CloudTable, column: string): Promise<void> {
  return sendRows(run, {
    table,
    rows: pendingWrites(run, table).filter((row) => row.recount),
    toRow: (pending) => wholeRow(run, table, pending),
    maxRows: 1,
    async send(batch) {
      for (const { row } of batch) {
        await patchById(table.name, String(row['id']), { [column]: row[column] }, run.auth.current);
      }
    },
  });
}

export function deletePending(run: SaveRun, table: CloudTable): Promise<void> {
  const { column = 'id', ofCoach, filter = '' } = table.deletion ?? {};
  const scope = joinQuery(ofCoach ? eqFilter('coach_id', run.coachId) : '', filter);
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table),
    toRow: ({ record }) => ({ [column]: table.toRow(record, run.coachId, run.state)[column] }),
    maxRows: MAX_LIST_LENGTH,
    send(batch) {
      const gone = createKnownDeleteMode();
      gone.remember(
        table.name,
        batch.map(({ row }) => String(row[column])),
      );
      return syncDeleteMissing(table.name, scope, [], run.auth.current, gone, column);
    },
  });
}

export function pendingWrites(run: Pick<SaveRun, 'ledger'>, table: CloudTable): PendingRow[] {
  return [...run.ledger.pending(table).values()].filter((row) => !row.deleted);
}

export function pendingDeletions(run: SaveRun, table: CloudTable): PendingRow[] {
  return [...run.ledger.pending(table).values()].filter((row) => row.deleted);
}

function pendingEdits(run: SaveRun, table: CloudTable): PendingRow[] {
  return pendingWrites(run, table).filter((row) => !row.recount);
}

function wholeRow(run: SaveRun, table: CloudTable, { record, stored, keepsBalance }: PendingRow): Row {
  const row = table.toRow(record, run.coachId, run.state);
  if (stored !== null && keepsBalance) {
    const { sessions_left, ...edited } = row;
    return edited;
  }
  return stored === null && table.firstColumns ? { ...row, ...table.firstColumns(record) } : row;
}

/** Past the REST client's own memory of sent rows: the ledger knows better, and keeps no text of them. */
function post(run: SaveRun, table: CloudTable, batch: readonly OutgoingRow[], returning = ''): Promise<unknown> {
  const query = joinQuery(table.conflict ? `on_conflict=${table.conflict}` : '', returning);
  const resolution = table.insertOnly ? 'resolution=ignore-duplicates' : 'resolution=merge-duplicates';
  return requestJson(query ? `${table.name}?${query}` : table.name, run.auth.current, {
    method: 'POST',
    headers: { Prefer: returning ? `${resolution},return=representation` : resolution },
    body: `[${batch.map(({ text }) => text).join()}]`,
  });
}
