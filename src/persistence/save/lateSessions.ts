import { textField } from '@/persistence/changes/documentEdits';
import { TABLES } from './cloudTables';
import type { SaveRun } from './saveRun';
import { changeTimesOf, pendingWrites, upsertPending } from './tableWrites';

/** After this time every other device would have known of a session that had been saved at once. */
const LATE_MS = 60_000;

/** An hour that was given away long before the server hears of it may have been given away again meanwhile. */
export async function upsertSessions(run: SaveRun): Promise<void> {
  const since = Date.now() - LATE_MS;
  const late = pendingWrites(run, TABLES.sessions).filter((pending) => {
    const { '': added, date = added, time = date } = changeTimesOf(run, TABLES.sessions, pending);
    return time !== undefined && time < since && textField(pending.record, 'status') === 'planned';
  });
  await upsertPending(run, TABLES.sessions);
  const sent = late.filter((pending) => !run.skipped.has(pending));
  run.overtaken.push(...sent.map(({ record }) => ({ record, deleted: false, late: true })));
}
