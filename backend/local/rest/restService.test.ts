/*
 * Sends requests to a running backend and compares status, body and headers with what the REST
 * service should answer. One database serves all the tests and nothing is reset between them, so
 * the ids are shared out: rows 1 to 3 belong to `reader` and must stay as they are, while `writer`
 * works with ids from 10 upwards. The row policy keeps the two apart, which lets the same address
 * give each of them a different answer. A new test needs ids and names that are still free.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startTestBackend, type TestBackend, type TestUser } from '../testBackend';

/**
 * Each constraint exists to provoke one refusal below: the unique name, the check on `amount`, the
 * reference of `parent` and the policy on `owner`. The functions cover the different shapes of a
 * result: a single value, a table, a table of one column, a set of plain values, rows of `things`,
 * JSON and void.
 */
const FIXTURE = `
  create table things (
    id int primary key, owner uuid not null default auth.uid(), name text unique, amount numeric check (amount >= 0),
    at timestamptz, done boolean, tags jsonb, ref uuid, parent int references things);
  alter table things enable row level security;
  revoke all on things from anon;
  create policy own on things using (owner = auth.uid());
  create function add(a int, b int default 10) returns int language sql as 'select a + b';
  create function pairs(ids int[]) returns table (id int, twice int) language sql as 'select i, i * 2 from unnest(ids) i';
  create function only_ids() returns table (id int) language sql as 'select 1';
  create function numbers() returns setof int language sql as 'select generate_series(1, 2)';
  create function my_things() returns setof things language sql as 'select * from things';
  create function echo(value jsonb) returns jsonb language sql as 'select value';
  create function nothing() returns void language sql as '';
  create function client_info() returns text language sql as
    $$ select current_setting('request.headers')::json ->> 'x-client-info' $$;
  create function refuse(code text) returns void language plpgsql as
    $$ begin raise exception 'Нельзя' using errcode = code, hint = 'why'; end $$;`;
const MERGE = { prefer: 'resolution=merge-duplicates' };
const RETURN = { prefer: 'return=representation' };

let backend: TestBackend;
let reader: TestUser;
let writer: TestUser;

beforeAll(async () => {
  backend = await startTestBackend({ extraSql: FIXTURE });
  [reader, writer] = await Promise.all([backend.signUp('client'), backend.signUp('client')]);
  // No owner is sent, so the default `auth.uid()` makes these rows the reader's. The names are
  // awkward on purpose: a comma, both kinds of quotes, and the word NULL, which must not turn into
  // a null.
  await reader.rest('POST', 'things', [
    { id: 1, name: 'a,b', amount: 1.5, at: '2026-03-05T13:00:00.123456+03:00', done: true, tags: ['x'] },
    { id: 2, name: `it's "so"`, amount: 2, at: null, done: false, tags: null },
    { id: 3, name: 'NULL', amount: 3, at: null, done: null, tags: null },
  ]);
});
afterAll(() => backend.close());

describe('reading', () => {
  // Row 1 was stored as 13:00 at +03:00, which is 10:00 at +00:00; the filter one microsecond
  // earlier must miss it. In the last case the order by `done` is 1 (true), 2 (false), 3 (null),
  // and skipping one leaves 2 and 3. Without `nullslast` a descending order would begin with row 3
  // and the answer would be 1 and 2.
  test.each([
    ['amount=gte.2&amount=lte.2', [2]],
    ['id=neq.1&order=id.desc', [3, 2]],
    ['done=eq.false', [2]],
    ['done=is.null', [3]],
    ['at=not.is.null', [1]],
    ['at=lte.2026-03-05T10:00:00.123456%2B00:00', [1]],
    ['at=lte.2026-03-05T10:00:00.123455%2B00:00', []],
    ['name=in.("a,b",NULL)', [1, 3]],
    [`name=in.(it's "so")`, [2]],
    ['id=not.in.(1,3)', [2]],
    ['id=in.()', []],
    [`name=eq.' or true --`, []],
    ['order=done.desc.nullslast,id.asc&limit=2&offset=1', [2, 3]],
  ])('%s', async (query, ids) => {
    expect((await reader.rest('GET', `things?select=id&${query}`)).body).toEqual(ids.map((id) => ({ id })));
  });

  test('numbers stay numbers and instants keep their microseconds', async () => {
    const { body } = await reader.rest('GET', 'things?id=eq.1&select=amount,at,tags');
    // A JavaScript Date holds milliseconds only, so a trip through one would lose the last three
    // digits of `.123456`.
    expect(body).toEqual([{ amount: 1.5, at: '2026-03-05T10:00:00.123456+00:00', tags: ['x'] }]);
  });

  test.each([
    ['', 200, '0-2/3'],
    ['limit=1&offset=1', 206, '1-1/3'],
    ['id=eq.9', 200, '*/0'],
  ])('counts "%s"', async (query, status, range) => {
    const answer = await reader.rest('GET', `things?${query}`, undefined, { prefer: 'count=exact' });
    expect([answer.status, answer.headers.get('content-range')]).toEqual([status, range]);
  });

  test('an address with 3000 ids is answered', async () => {
    const ids = Array.from({ length: 3000 }, () => randomUUID());
    // Only the last id of the list belongs to a row, so a list cut short on its way would find
    // nothing.
    await writer.rest('POST', 'things', { id: 50, ref: ids.at(-1) });
    // 3000 ids with their commas make about 111,000 characters, far more than the 16 KiB that Node
    // allows for headers by default.
    expect((await writer.rest('GET', `things?select=id&ref=in.(${ids})`)).body).toEqual([{ id: 50 }]);
  });

  test('callers at the same time each see their own', async () => {
    // Readers and writers alternate, so an identity that leaked from one request into the next
    // would change the number of rows: three for the reader, none for the writer.
    const callers = Array.from({ length: 40 }, (_, index) => (index % 2 ? reader : writer));
    const answers = await Promise.all(callers.map((caller) => caller.rest('GET', 'things?id=lte.3')));
    expect(answers.map(({ rows }) => rows.length)).toEqual(callers.map((caller) => (caller === reader ? 3 : 0)));
  });
});

describe('writing', () => {
  test('a merge changes only the columns sent, by the key or by the named columns', async () => {
    await writer.rest('POST', 'things', [{ id: 10, name: 'ten', amount: 1 }]);
    // The name is not sent and must survive, because the next merge finds the row by it.
    await writer.rest('POST', 'things', [{ id: 10, amount: 2 }], MERGE);
    await writer.rest('POST', 'things', [{ id: 10, amount: 99 }], { prefer: 'resolution=ignore-duplicates' });
    // Here the name decides the conflict, so the row keeps its amount and its id changes from 10
    // to 11. The amount is still 2, as the 99 before was ignored.
    const last = await writer.rest('POST', 'things?on_conflict=name', [{ id: 11, name: 'ten' }], MERGE);
    expect([last.status, last.text]).toEqual([201, '']);
    expect((await writer.rest('GET', 'things?name=eq.ten&select=id,amount')).body).toEqual([{ id: 11, amount: 2 }]);
  });

  test('updates and deletions return the rows they reached, and never reach those of another', async () => {
    await writer.rest('POST', 'things', { id: 20 });
    // Row 1 is the reader's and row 20 the writer's, so a statement of the writer over both may
    // touch only the second.
    const rows = 'things?id=in.(1,20)&select=id,done';
    // Reaching no row is not an error: the answer is the same 204 as after a real change.
    expect((await writer.rest('PATCH', 'things?id=eq.1', { done: false })).status).toBe(204);
    expect((await writer.rest('PATCH', rows, { done: true }, RETURN)).body).toEqual([{ id: 20, done: true }]);
    expect((await writer.rest('DELETE', rows, undefined, RETURN)).body).toEqual([{ id: 20, done: true }]);
    expect((await reader.rest('GET', rows)).body).toEqual([{ id: 1, done: true }]);
  });
});

// Arguments go by name, so their order does not matter and `b` falls back to 10 when it is left
// out. `only_ids` and `numbers` both yield plain integers inside PostgreSQL, yet the first must
// answer with objects, since it declares a column.
test.each([
  ['add', { a: 1 }, 11],
  ['add', { b: 2, a: 1 }, 3],
  ['add', { a: null }, null],
  ['pairs?twice=eq.4', { ids: [1, 2] }, [{ id: 2, twice: 4 }]],
  ['pairs', { ids: [] }, []],
  ['only_ids', {}, [{ id: 1 }]],
  ['numbers', {}, [1, 2]],
  ['my_things?select=id&id=eq.2', {}, [{ id: 2 }]],
  ['echo', { value: { a: [1] } }, { a: [1] }],
  ['nothing', {}, undefined],
])('procedure %s with %j', async (name, args, result) => {
  const { status, body } = await reader.rpc(name, args);
  // A result of null is a 200 with the body null; only a void procedure gives 204 without a body.
  expect([status, body]).toEqual([result === undefined ? 204 : 200, result]);
});

test('procedures see the headers of the request', async () => {
  const { body } = await reader.rest('POST', 'rpc/client_info', {}, { 'x-client-info': 'kestrova/14.5 (web; local)' });
  expect(body).toBe('kestrova/14.5 (web; local)');
});

describe('refusals', () => {
  // Id 30 can be used again and again because none of these inserts succeeds. Row 1 is invisible
  // to the writer, but its key still conflicts. The plain `+` in the address is read as a space,
  // which spoils the timestamp; the reading tests write `%2B` instead.
  test.each([
    ['POST', 'things', [{ id: 1 }], 409, '23505'],
    ['POST', 'things', [{ id: 30, parent: 999 }], 409, '23503'],
    ['POST', 'things', [{ id: 30, amount: -1 }], 400, '23514'],
    ['POST', 'things', [{ id: 30, owner: randomUUID() }], 403, '42501'],
    ['POST', 'things', [{ id: 30 }, { id: 31, name: 'x' }], 400, 'PGRST102'],
    ['POST', 'things', [{ 'id") select 1; --': 1 }], 400, 'PGRST204'],
    ['GET', 'things?ref=eq.c-1', undefined, 400, '22P02'],
    ['GET', 'things?at=lte.2026-03-05T10:00:00+00:00', undefined, 400, '22007'],
    ['GET', 'things?select=id,(select 1)', undefined, 400, '42703'],
    ['GET', 'things?order=id;select', undefined, 400, '42703'],
    ['GET', 'things?limit=1;select', undefined, 400, 'PGRST100'],
    ['DELETE', 'things?id=near.1', undefined, 400, 'PGRST100'],
    ['GET', 'auth.users', undefined, 404, 'PGRST205'],
    ['POST', 'rpc/set_config', {}, 404, 'PGRST202'],
    ['POST', 'rpc/add', { a: 1, c: 1 }, 404, 'PGRST202'],
    ['POST', 'rpc/refuse', { code: 'P0002' }, 500, 'P0002'],
  ])('%s %s %j', async (method, path, body, status, code) => {
    const answer = await writer.rest(method, path, body);
    expect([answer.status, answer.fields['code']]).toEqual([status, code]);
  });

  test('JSON nested without end is refused before it can bring the database down', async () => {
    // In the first body the key `value` comes three times and a JavaScript parser keeps only the
    // last, so the parsed value looks harmless while the text holds the brackets. The escaped
    // backslash before them ends its string, which a careless scan for quotes would miss. In the
    // third request the brackets are characters of a string, so they do not nest and must pass.
    const brackets = '['.repeat(20_000) + ']'.repeat(20_000);
    const answers = [
      await writer.rest('POST', 'rpc/echo', Buffer.from(`{"value": "\\\\", "value": ${brackets}, "value": 1}`)),
      await writer.rest('GET', `things?tags=in.("${brackets}")`),
      await writer.rpc('echo', { value: `"${brackets}` }),
    ];
    expect(answers.map(({ status }) => status)).toEqual([400, 400, 200]);
  });

  test("a procedure's refusal keeps its words and its hint", async () => {
    const { status, body } = await writer.rpc('refuse', { code: 'P0001' });
    expect([status, body]).toEqual([400, { code: 'P0001', message: 'Нельзя', details: null, hint: 'why' }]);
  });

  test('no user, a wrong key, a token in the name of another and an unsigned one get 401', async () => {
    // A token is header, claims and signature joined by dots. The writer's signature does not fit
    // the reader's claims, and the last token names no algorithm and leaves its signature empty.
    const [header, , signature] = writer.accessToken.split('.');
    const [, claims] = reader.accessToken.split('.');
    const answers = await Promise.all([
      backend.anon.rest('GET', 'things'),
      reader.rest('GET', 'things', undefined, { apikey: 'other' }),
      backend.withToken(`${header}.${claims}.${signature}`).rest('GET', 'things'),
      backend.withToken(`${Buffer.from('{"alg":"none"}').toString('base64url')}.${claims}.`).rest('GET', 'things'),
    ]);
    expect(answers.map(({ status }) => status)).toEqual([401, 401, 401, 401]);
  });
});
