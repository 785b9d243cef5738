import { textField } from '@/persistence/changes/documentEdits';
import { TABLES } from './cloudTables';
import type { SaveRun } from './saveRun';
import { changeTimesOf, pendingWrites, upsertPending } from './tableWrites';

/** On a sound line the server has heard of a session by then. */
const LATE_MS = 10_000;

/** An hour that was given away a while before the server hears of it may have been given away again meanwhile. */
export async function upsertSessions(run: SaveRun): Promise<void> {
  const planned = pendingWrites(run, TABLES.sessions).flatMap((pending) => {
    const { '': added, date = added, time = date } = changeTimesOf(run, TABLES.sessions, pending);
    return time !== undefined && textField(pending.record, 'status') === 'planned' ? { pending, time } : [];
  });
  await upsertPending(run, TABLES.sessions);
  // Only now: the phone may have slept between two tries of one request.
  const since = Date.now() - LATE_MS;
  const late = planned.filter(({ pending, time }) => time < since && !run.skipped.has(pending));
  run.overtaken.push(...late.map(({ pending: { record } }) => ({ record, deleted: false, late: true })));
}
