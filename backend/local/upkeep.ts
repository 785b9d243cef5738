import type { Queries } from './database';

const INTERVAL_MS = 10_000;

/**
 * The embedded PostgreSQL has no background workers. This does their work for the tables that have changed much:
 * without it the planner would take a table of 250 000 sets for a small one, and the log would grow until the next stop.
 */
export async function tidyDatabase(db: Queries): Promise<void> {
  const { rows } = await db.query<{ name: string }>(
    `select s.relid::regclass::text as name from pg_stat_user_tables s join pg_class c on c.oid = s.relid
     where s.n_mod_since_analyze > 200 + c.reltuples / 10`,
  );
  for (const { name } of rows) await db.query(`vacuum (analyze) ${name}`);
  if (rows.length > 0) await db.query('checkpoint');
}

/** Tidies now and then, until the function that it gives back is called. */
export function keepTidy(db: Queries): () => Promise<void> {
  let latest = Promise.resolve();
  const timer = setInterval(() => {
    latest = latest.then(() => tidyDatabase(db)).catch((error) => console.error('Tidying the database failed:', error));
  }, INTERVAL_MS).unref();
  return () => {
    clearInterval(timer);
    return latest;
  };
}
