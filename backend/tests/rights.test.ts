/*
 * Checks the access rights of the database from the outside, by sending real requests as different
 * users and then looking at what is stored. The first test builds one set of people and one sample
 * row per case, and lets tryAll turn the outcome of insert, read, update and delete into a short
 * string that is compared with the one the sample expects. The second calls the public procedures
 * with null arguments, as a client whose card went to somebody else and as a request without a
 * user. The last group asks the Postgres catalog for objects that break a rule, and passes when
 * the list is empty.
 */
import { expect, test } from 'vitest';
import { isText } from '@/core/narrow';
import type { TestBackend } from '../local/testBackend';
import type { Answer, Requester } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import { fillEveryTable, type Sample, sampleRows, storeRow, tableNames } from './support/everyTable';
import { coachWithClient, newClient, newCoach, takeCard } from './support/people';
import { NOW } from './support/steps';

onBothEngines((backend) => {
  test('who may do what to whose rows, in every table', { timeout: 120_000 }, async () => {
    const [coach, revokedClient] = await coachWithClient(backend());
    // The second user takes over the first one's card, so both hold the same card data and differ
    // only in whether the link still counts.
    const client = { ...(await takeCard(backend(), coach, revokedClient.card)), card: revokedClient.card };
    const otherClient = await newClient(backend(), coach, { shop_enabled: true, self_workouts: true });
    const otherCoach = await newCoach(backend());
    const people = { coach, client, otherClient, otherCoach, revokedClient, nobody: backend().anon };
    const samples = await sampleRows(backend(), coach, client);

    // A table without a sample fails here, so a new table cannot slip past the rights check
    // unnoticed.
    expect([...new Set(samples.map(({ table }) => table))].sort()).toEqual(await tableNames(backend()));
    for (const sample of samples) {
      const found: Record<string, string> = {};
      for (const [name, user] of Object.entries(people))
        found[name] = await tryAll(backend(), user, sample, user === coach);
      // A person the sample does not mention is expected to be able to do nothing, hence the empty
      // defaults.
      const { coach: byCoach = '', client: byClient = '', otherClient: byOther = '' } = sample;
      // Soft, so one run reports the wrong rights of all samples instead of stopping at the first.
      expect.soft(found, `${sample.table} ${JSON.stringify(sample.row)}`).toEqual({
        ...{ coach: byCoach, client: byClient, otherClient: byOther },
        ...{ otherCoach: '', revokedClient: '', nobody: '' },
      });
    }
  });

  test('procedures show nothing to a revoked client, and only two answer without a user', async () => {
    const [coach, revoked] = await coachWithClient(backend());
    // With rows in the tables, an empty answer further down proves that they were withheld and not
    // merely absent.
    await fillEveryTable(backend(), coach, { ...(await takeCard(backend(), coach, revoked.card)), card: revoked.card });
    const procedures = await backend().sql<{ name: string; parameters: string[] | null }>(
      `select proname as name, proargnames[1:pronargs] as parameters from pg_proc
       where pronamespace = 'public'::regnamespace and proname <> 'delete_my_account' order by 1`,
    );
    const openToAnybody: string[] = [];
    for (const { name, parameters } of procedures) {
      // The query cuts the names to pronargs, which leaves the input parameters; the names of
      // result columns would be wrong as arguments.
      const args = Object.fromEntries((parameters ?? []).map((parameter) => [parameter, null]));
      // Anything but 401 counts as open, even an error about the null arguments, because the call
      // then got as far as the procedure.
      if ((await backend().anon.rpc(name, args)).status !== 401) openToAnybody.push(name);

      const { status, body } = await revoked.rpc(name, args);
      // Reads are empty and never an error: one error would fail the whole load of the client's app.
      if (/^(list_|my_|client_)/.test(name) && !('p_client_id' in args)) expect.soft(status, name).toBe(200);
      // The accepted forms of "nothing". The check reads backwards: the body must equal one member
      // of this list.
      const nothing = [[], null, false, { enabled: false, rules: [], grants: [], off_sale: [], shared: [] }];
      if (status === 200) expect.soft(nothing, name).toContainEqual(body);
      else expect.soft([400, 403], name).toContain(status);
    }
    expect(openToAnybody).toEqual(['friend_lookup', 'lookup_invite']);
  });

  // Each query selects the offenders, so a failure prints their names. Two details matter: "is not
  // true" also catches functions whose proconfig is null, and indkey[0] is the leading column of
  // an index, so an index on (a, b) does not serve a reference on b.
  test.for([
    [
      'a table without row security',
      `select relname from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' and not relrowsecurity`,
    ],
    [
      'a view of the helpers that users may read',
      `select relname from pg_class where relnamespace = 'app'::regnamespace and has_table_privilege('authenticated', oid, 'select')`,
    ],
    [
      'a function with the caller’s search path',
      `select proname from pg_proc where prosecdef and array_to_string(proconfig, ' ') like '%search_path=%' is not true`,
    ],
    [
      'a writing helper that users may run',
      `select proname from pg_proc where pronamespace = 'app'::regnamespace and provolatile = 'v' and has_function_privilege('authenticated', oid, 'execute')`,
    ],
    [
      'a reference that no index leads with',
      `select conname from pg_constraint c where contype = 'f' and connamespace = 'public'::regnamespace
      and not exists (select from pg_index where indrelid = conrelid and indkey[0] = any (conkey))`,
    ],
  ] as const)('there is no such thing as %s', async ([, query]) => {
    expect(await backend().sql(query)).toEqual([]);
  });
});

/** Tries the four commands on the sample's row and asks the database what really happened. */
async function tryAll(backend: TestBackend, user: Requester, sample: Sample, byCoach: boolean): Promise<string> {
  const { table, row, standing } = sample;
  // The columns that find the row again: texts that are not times, plus version. Times are left
  // out because the database may store them differently from how they were sent.
  const key = Object.entries(row).filter(
    ([name, value]) => name === 'version' || (isText(value) && value !== NOW && !name.endsWith('_at')),
  );
  const where = key.map(([name], index) => `"${name}"::text = $${index + 1}`).join(' and ');
  const values = key.map(([, value]) => String(value));
  const path = `${table}?${key.map(([name, value]) => `${name}=eq.${encodeURIComponent(String(value))}`).join('&')}`;
  // xmin is the transaction that wrote the current state of the row. It changes with an update and
  // is undefined when the row is missing, so it shows the effect whatever status the user was
  // given.
  const version = async () =>
    (await backend.sql(`select xmin::text from ${table} where ${where}`, values))[0]?.['xmin'];
  const remove = async () => standing || (await backend.sql(`delete from ${table} where ${where}`, values));

  const inserted = await user.rest('POST', table, row);
  // A standing row is there already, so an allowed insert shows itself by the duplicate key error
  // 23505.
  const wasInserted = standing ? inserted.fields['code'] === '23505' : (await version()) !== undefined;
  // The other three commands need a row to act on, also when this user could not insert it.
  if (!wasInserted) await storeRow(backend, table, row);
  const stored = await version();
  expect(stored, `the sample of ${table} is stored`).toBeDefined();
  const found = await user.rest('GET', `${path}&select=${key[0]?.[0]}`);
  // Without a change of its own the sample gets its first key column set to the same value, which
  // still gives the row a new xmin.
  const updated = await user.rest('PATCH', path, sample.change?.(byCoach) ?? Object.fromEntries(key.slice(0, 1)));
  const wasUpdated = (await version()) !== stored;
  const deleted = await user.rest('DELETE', path);
  const wasDeleted = (await version()) === undefined;
  await remove();
  // The next user tries the same row.
  await backend.sql('delete from withdrawn_ids where id::text = $1', [row['id'] ?? '']);

  // The letters keep the order of the commands: "iru" means all but delete. Reads may answer 200
  // without rows and writes 204 without effect, since row security hides rows silently.
  return [
    wasInserted ? 'i' : unlessRefused(inserted, [401, 403]),
    found.rows.length > 0 ? 'r' : unlessRefused(found, [200, 401, 403]),
    wasUpdated ? 'u' : unlessRefused(updated, [204, 401, 403]),
    wasDeleted ? 'd' : unlessRefused(deleted, [204, 401, 403]),
  ].join('');
}

/** A request that failed for another reason than rights proves nothing, and must show. */
function unlessRefused(answer: Answer, refusals: readonly number[]): string {
  // An unexpected status lands in the compared string, for instance as "[500 …]", and so makes the
  // comparison fail.
  return refusals.includes(answer.status) ? '' : `[${answer.status} ${answer.text}]`;
}
