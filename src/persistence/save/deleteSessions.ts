import { isCloudId, toDbId, toDbIds } from '@/core/ids/dbIds';
import { MAX_LIST_LENGTH } from '@/core/rest/filters';
import { callRpcVoid } from '@/core/rest/restRequest';
import { textField } from '@/persistence/changes/documentEdits';
import { hasLiveCard } from '@/persistence/offline/editConflicts';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { SaveRun } from './saveRun';
import { sendRows } from './sendRows';
import { pendingDeletions } from './tableWrites';

/**
 * The server keeps a session that holds work which this device has not seen, as `settleDeletions` does at a load.
 * Comes after the reversals are stored and before any part of a workout is deleted, so that such a session stays
 * whole. The sessions of a removed client go in any case, by a later step.
 */
export function deleteSessionsUnlessWorkedOn(run: SaveRun): Promise<void> {
  const table: CloudTable = TABLES.sessions;
  const seenIn = (sessionId: string) => run.ledger.droppedFrom(sessionId).map(({ key }) => key);
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table).filter(({ key, record }) => isCloudId(key) && hasLiveCard(run.state, record)),
    toRow: ({ key }) => ({ id: toDbId(key), seen: toDbIds(seenIn(key).filter(isCloudId)) }),
    maxRows: MAX_LIST_LENGTH,
    async send(batch) {
      const args = { p_sessions: batch.map(({ row }) => row['id']), p_seen: batch.flatMap(({ row }) => row['seen']) };
      await callRpcVoid('delete_sessions', args, run.auth.current);
      dropDeletionsOfParts(run, new Set(batch.map(({ pending }) => pending.key)));
    },
  });
}

/** They have gone with their session, or stay with it. */
function dropDeletionsOfParts(run: SaveRun, sessionIds: ReadonlySet<string>): void {
  for (const table of Object.values<CloudTable>(TABLES)) {
    for (const { key, record } of pendingDeletions(run, table)) {
      // The order of a session's exercises has the session's id for its key.
      if (sessionIds.has(textField(record, 'sessionId') ?? key)) run.ledger.pending(table).delete(key);
    }
  }
}
