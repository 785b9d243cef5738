/*
 * Hands the pending working-hours rows to `sendRows`, with a `send` that passes each batch to a
 * server procedure as days. The answer lists places within that batch, and the records there join
 * `run.overtaken`.
 */
import { listOf } from '@/core/narrow';
import { requestJson } from '@/core/rest/restRequest';
import { WHOLE } from '@/persistence/changes/changedFields';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { SaveRun } from './saveRun';
import { sendRows } from './sendRows';
import { changeTimesOf, pendingWrites } from './tableWrites';

/** Clears each weekday first, also of hours that another device has added: clients could book these. */
export async function replaceWorkingHours(run: SaveRun): Promise<void> {
  const table: CloudTable = TABLES.workingHours;
  await sendRows(run, {
    table,
    rows: pendingWrites(run, table),
    // `at` is the time kept under `WHOLE`, for the record as a whole; JSON leaves the field out
    // when there is none.
    toRow: (pending) => ({
      ...table.toRow(pending.record, run.coachId, run.state),
      at: changeTimesOf(run, table, pending)[WHOLE],
    }),
    async send(batch) {
      const options = {
        method: 'POST',
        // A getter, so that `p_now` is the clock when the body is read; a plain property would
        // freeze it for a second attempt.
        get body() {
          return JSON.stringify({ p_days: batch.map(({ row }) => row), p_now: Date.now() });
        },
        repeatable: true,
      } as const;
      const places = listOf(await requestJson('rpc/replace_working_hours', run.auth.current, options));
      // Places count from 0 within this batch: an answer of [1] marks its second row.
      run.overtaken.push(...batch.flatMap(({ pending }, place) => (places.includes(place) ? pending : [])));
    },
  });
}
