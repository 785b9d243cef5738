/**
 * A deletion that has waited on this device, a phone that slept, gives way to what the coach has typed since then on
 * another. The row stays, with all that the same tap has changed around it.
 */
import { MINUTE_MS } from '@/core/dates/timeOfDay';
import { isCloudId } from '@/core/ids/dbIds';
import { listOf } from '@/core/narrow';
import { inGroupsOf } from '@/core/rest/filters';
import { requestJson } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { withFieldsOf } from '@/persistence/changes/changedFields';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { PendingRow } from './pendingRows';
import type { SaveRun } from './saveRun';
import { parentColumns } from './sendRows';
import { changeTimesOf, keyColumns } from './tableWrites';

interface Deletion {
  readonly table: CloudTable;
  readonly pending: PendingRow;
  readonly row: Row;
  readonly at: number;
}

const ALL_TABLES = Object.values<CloudTable>(TABLES);
const DELETIONS_OF_A_REQUEST = 500;

export async function settleWaitingDeletions(run: SaveRun): Promise<void> {
  const deletions = ALL_TABLES.flatMap((table) => deletionsOf(run, table));
  // What is typed within a minute of a deletion does not count as later.
  if (deletions.every(({ at }) => at >= Date.now() - MINUTE_MS)) return;
  // The order of a session's exercises has the session's own id.
  const owners = new Map(deletions.flatMap((one) => (one.table === TABLES.orders ? [] : [[one.row['id'], one]])));
  // The server itself looks at what hangs on a row.
  const roots = deletions.filter(
    (part) => !parentColumns(part.table).some((column) => wentWith(part, owners.get(part.row[column]))),
  );
  for (const group of inGroupsOf(DELETIONS_OF_A_REQUEST, roots)) {
    const asked = group.map(({ table, row, at }) => ({
      table: table.name,
      row: Object.fromEntries(Object.entries(row).filter(([column]) => keyColumns(table).includes(column))),
      at,
    }));
    const options = {
      method: 'POST',
      get body() {
        return JSON.stringify({ p_deletions: asked, p_now: Date.now() });
      },
      repeatable: true,
    } as const;
    const places = listOf(await requestJson('rpc/overtaken_deletions', run.auth.current, options));
    for (const root of group.filter((_, place) => places.includes(place))) {
      // Of a card the coach reads that it has stayed, of anything else that a later edit has.
      run.overtaken.push({ record: root.pending.record, deleted: root.table === TABLES.clients });
      takeBack(run, root, deletions);
      takeBackConsequences(run, root);
    }
  }
}

function deletionsOf(run: SaveRun, table: CloudTable): Deletion[] {
  return [...run.pending.ofTable(table).values()].flatMap((pending) => {
    const at = deletedAt(run, table, pending);
    if (at === null) return [];
    const row = table.toRow(pending.record, run.coachId, run.state);
    const isStorable = row['id'] === undefined || isCloudId(row['id']);
    return isStorable ? { table, pending, row, at } : [];
  });
}

/** When the coach has deleted the row, or has left a tombstone of it, as of a card with a history. Null: he has not. */
function deletedAt(run: SaveRun, table: CloudTable, pending: PendingRow): number | null {
  const { deleted, record, versions } = pending;
  const isTombstone = table.isStub?.(record) && [...versions].some((old) => old && !table.isStub?.(old));
  if (!deleted && !isTombstone) return null;
  const times = changeTimesOf(run, table, pending);
  return (deleted ? undefined : times['status']) ?? Object.values(times).sort().at(-1) ?? null;
}

function wentWith(part: Deletion, whole: Deletion | undefined): boolean {
  return whole !== undefined && part !== whole && part.at >= whole.at;
}

function takeBack(run: SaveRun, whole: Deletion, deletions: readonly Deletion[]): void {
  run.pending.ofTable(whole.table).delete(whole.pending.key);
  for (const part of deletions) {
    const isPart = parentColumns(part.table).some((column) => part.row[column] === whole.row['id']);
    if (isPart && wentWith(part, whole)) takeBack(run, part, deletions);
  }
}

/** The charge that a deleted session has given back, the family that a deleted card has left. */
function takeBackConsequences(run: SaveRun, { pending: { key }, at }: Deletion): void {
  for (const table of ALL_TABLES) {
    const rows = run.pending.ofTable(table);
    for (const row of rows.values()) {
      const { record, versions, deleted } = row;
      const times = changeTimesOf(run, table, row);
      const [before] = versions;
      if (deleted || !Object.values(times).includes(at)) continue;
      if (!before && Object.values(record).includes(key)) rows.delete(row.key);
      const fields = Object.keys(times).filter(
        (field) => times[field] === at && before && Reflect.get(before, field) === key,
      );
      if (before && fields.length > 0) rows.set(row.key, { ...row, record: withFieldsOf(record, before, fields) });
    }
  }
}
