import { TABLES } from './cloudTables';
import type { SaveRun } from './saveRun';
import { pendingWrites, upsertPending } from './tableWrites';

/** Another device may have used a reward too. The server keeps the first use, and only a load tells which that was. */
export async function upsertRewardGrants(run: SaveRun): Promise<void> {
  const grants = pendingWrites(run, TABLES.rewardGrants);
  await upsertPending(run, TABLES.rewardGrants, grants);
  const stored = grants.filter((pending) => !run.skipped.has(pending));
  run.overtaken.push(...stored.map(({ record }) => ({ record, deleted: false, late: true })));
}
