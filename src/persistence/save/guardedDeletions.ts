import { isCloudId, toDbId, toDbIds } from '@/core/ids/dbIds';
import { isOneOf, listOf } from '@/core/narrow';
import { MAX_LIST_LENGTH } from '@/core/rest/filters';
import { callRpc } from '@/core/rest/restRequest';
import { byId } from '@/model/slices/sliceIndex';
import { textField } from '@/persistence/changes/documentEdits';
import { ownerFields } from '@/persistence/changes/owners';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { OutgoingRow, SaveRun } from './saveRun';
import { parentColumns, sendRows } from './sendRows';
import { pendingDeletions } from './tableWrites';

const HISTORY_STATUSES = ['done', 'solo', 'no_show'] as const;

/**
 * The server keeps a session that holds work which this device has not seen, as `settleDeletions` does at a load.
 * Comes after the reversals are stored and before any part of a workout is deleted, so that such a session stays
 * whole. What was planned for a card that goes too is left to the card's own step. What was held goes before the card's
 * money: a later try could not tell it from a session that another device has held.
 */
export function deleteSessionsUnlessWorkedOn(run: SaveRun): Promise<void> {
  const table: CloudTable = TABLES.sessions;
  const seenIn = (sessionId: string) => run.pending.droppedFrom(sessionId).map(({ key }) => key);
  const goesAlone = (session: object) =>
    byId(run.state.clients).has(textField(session, 'clientId') ?? '') ||
    isOneOf(HISTORY_STATUSES, textField(session, 'status'));
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table).filter(({ key, record }) => isCloudId(key) && goesAlone(record)),
    toRow: ({ key }) => ({ id: toDbId(key), seen: toDbIds(seenIn(key).filter(isCloudId)) }),
    maxRows: MAX_LIST_LENGTH,
    async send(batch) {
      const args = { p_sessions: batch.map(({ row }) => row['id']), p_seen: batch.flatMap(({ row }) => row['seen']) };
      await deleteAndHearWhatStays(run, 'delete_sessions', args, batch);
      dropDeletionsOfParts(run, new Set(batch.map(({ pending }) => pending.key)));
    },
  });
}

/** The same for a card that had no history as far as this device knows. One that a backup replaces goes in any case. */
export function deleteCardsUnlessWorkedOn(run: SaveRun): Promise<void> {
  const table: CloudTable = TABLES.clients;
  const seenUnder = (id: string): string[] =>
    run.pending
      .droppedFrom(id)
      .flatMap(({ collection, key }) => (collection === 'sessions' ? [key, ...seenUnder(key)] : key));
  const isReplaced = replacedCards(run);
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table).filter(({ key }) => isCloudId(key) && !isReplaced(key)),
    toRow: ({ key }) => ({ id: toDbId(key), seen: toDbIds(seenUnder(key).filter(isCloudId)) }),
    maxRows: MAX_LIST_LENGTH,
    async send(batch) {
      const args = { p_clients: batch.map(({ row }) => row['id']), p_seen: batch.flatMap(({ row }) => row['seen']) };
      await deleteAndHearWhatStays(run, 'delete_clients', args, batch);
      dropDeletionsOfParts(run, new Set(batch.flatMap(({ pending }) => [pending.key, ...seenUnder(pending.key)])));
    },
  });
}

/** The same for what clients have or workouts name, as far as the server knows. A program stays with all its parts. */
export function deleteUnlessNeeded(run: SaveRun, table: CloudTable): Promise<void> {
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table),
    toRow: ({ record }) => ({ id: table.toRow(record, run.coachId, run.state)['id'] }),
    maxRows: MAX_LIST_LENGTH,
    async send(batch) {
      const ids = batch.map(({ row }) => row['id']);
      await deleteAndHearWhatStays(run, `delete_${table.name}`, { p_ids: ids }, batch);
      dropDeletionsWithin(run, new Set(ids));
    },
  });
}

async function deleteAndHearWhatStays(run: SaveRun, procedure: string, args: object, batch: readonly OutgoingRow[]) {
  const staying = listOf(await callRpc(procedure, args, run.auth.current));
  run.overtaken.push(...batch.flatMap(({ pending, row }) => (staying.includes(row['id']) ? pending : [])));
}

/** A backup takes a card's packages and payments along; the coach removes only a card that has none. */
function replacedCards(run: SaveRun): (clientId: string) => boolean {
  const pending = [...pendingDeletions(run, TABLES.contracts), ...pendingDeletions(run, TABLES.payments)];
  const owners = new Set(
    pending.flatMap(({ record }) => [textField(record, 'clientId'), textField(record, 'pairClientId')]),
  );
  // An earlier try may have deleted them already.
  return (clientId) =>
    owners.has(clientId) ||
    run.pending
      .droppedFrom(clientId)
      .some(({ collection }) => collection === 'activeContracts' || collection === 'payments');
}

/** The days and exercises of these programs and days, which have gone or stay with them. */
function dropDeletionsWithin(run: SaveRun, ids: Set<unknown>): void {
  const parts: CloudTable[] = [TABLES.programDays, TABLES.programEntries];
  for (const table of parts) {
    for (const { key, record } of pendingDeletions(run, table)) {
      const row = table.toRow(record, run.coachId, run.state);
      if (!parentColumns(table).some((column) => ids.has(row[column]))) continue;
      run.pending.ofTable(table).delete(key);
      ids.add(row['id']);
    }
  }
}

/** They have gone with their session or card, or stay with it. */
function dropDeletionsOfParts(run: SaveRun, ownerIds: ReadonlySet<string>): void {
  const hasOwner = ({ collection }: CloudTable) =>
    ownerFields(collection).some(([, owner]) => owner === 'clients' || owner === 'sessions');
  for (const table of Object.values<CloudTable>(TABLES).filter(hasOwner)) {
    for (const { key, record } of pendingDeletions(run, table)) {
      // The order of a session's exercises has the session's id for its key.
      const owners = [key, textField(record, 'sessionId'), textField(record, 'clientId')];
      if (owners.some((id) => id !== undefined && ownerIds.has(id))) run.pending.ofTable(table).delete(key);
    }
  }
}
