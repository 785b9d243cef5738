/*
 * Runs the REST functions against a fake `fetch` and compares the requests they send with the ones
 * expected. Each test gives `serve` a function that picks the answer by request and index, and
 * reads the list of sent requests afterwards. Waits pass on a fake clock, which `outcome` runs to
 * its end, so retries and timeouts take no real time. The clock, the stubbed `fetch` and the token
 * provider are shared by the whole module and are put back after each test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { deleteAllExcept, deleteUnlessReferenced } from './deleteRows';
import { inFilter } from './filters';
import { callRpc, requestJson, setAccessTokenProvider } from './restRequest';
import { selectAll } from './selectAll';
import { FetchTimeoutError } from './transport';
import { insertRows, patchByIdConfirmed, upsertRows } from './writeRows';

interface Sent {
  readonly query: string;
  readonly token: string | undefined;
  readonly body: string;
}
/**
 * A `Response` is an answer that arrives; the strings are the ways in which one doesn't, or not to
 * its end.
 */
type Answer = Response | 'network failure' | 'silence' | 'half an answer';

const session = { accessToken: 'old' };
const json = (body: unknown, status = 200, headers = {}) => Response.json(body, { status, headers });
const logInPage = (status: number) => new Response('<html>', { status, headers: { 'Content-Type': 'text/html' } });
/**
 * The Postgres codes used here are 23505 for a duplicate key and 23503 for a foreign key that
 * forbids the change.
 */
const refusal = (code: string) => json({ code, message: 'refused' }, 409);
const keys = (count: number) => Array.from({ length: count }, (_, i) => `k${i}`);
/**
 * The `?` or `&` in front keeps `id` from matching the end of `day_id`. Without such a list the
 * result is empty.
 */
const listed = (query: string, column = 'id') =>
  query.match(new RegExp(`[?&]${column}=in\\.\\(([^)]*)`))?.[1]?.split(',') ?? [];

/** Stands in for the network and gives the list into which it writes the requests. */
function serve(answer: (request: Sent, index: number) => Answer | undefined = () => undefined): Sent[] {
  const sent: Sent[] = [];
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
    const token = new Headers(init.headers).get('Authorization')?.replace('Bearer ', '');
    const request = { query: url.replace(/.*\/rest\/v1\//, ''), token, body: String(init.body) };
    // `push` gives the new length, so less one it is the index of this request. Where the test
    // names no answer, the server accepts with an empty 204.
    const result = answer(request, sent.push(request) - 1) ?? new Response(null, { status: 204 });
    // Settles only when the caller aborts, so the request ends by its own timeout or not at all.
    if (result === 'silence') return new Promise((_, reject) => init.signal?.addEventListener('abort', reject));
    if (result === 'half an answer') return Promise.resolve(halfAnAnswer(init.signal));
    // A `TypeError` is what the platform's `fetch` rejects with when it reaches no server.
    return result === 'network failure' ? Promise.reject(new TypeError('Failed to fetch')) : Promise.resolve(result);
  });
  return sent;
}

/**
 * The headers and the first bytes arrive, then the body stays open until the abort. A timeout that
 * covered only the wait for the headers would never end this one.
 */
function halfAnAnswer(signal: RequestInit['signal']): Response {
  const start = (body: ReadableStreamDefaultController) => {
    body.enqueue(new TextEncoder().encode('[{"id":'));
    signal?.addEventListener('abort', () => body.error(signal.reason));
  };
  return new Response(new ReadableStream({ start }));
}

/** Lets all waits pass and gives the result, or the error. */
async function outcome(request: Promise<unknown>): Promise<unknown> {
  // The handler is attached before the clock runs; a rejection during the waits would otherwise
  // count as unhandled.
  const settled = request.catch((error: unknown) => error);
  await vi.runAllTimersAsync();
  return settled;
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setAccessTokenProvider(null);
});

test('a request that tells the time tells that of each attempt', async () => {
  const sent = serve((_, index) => (index === 0 ? 'network failure' : undefined));
  const options = {
    method: 'POST',
    // A getter gives a new time at each read, so the second attempt shows a later one only if the
    // body is read again for it.
    get body() {
      return String(Date.now());
    },
    repeatable: true,
  } as const;
  await outcome(requestJson('rpc/save', session, options));
  const [first, second] = sent.map(({ body }) => Number(body));
  expect(second).toBeGreaterThan(first ?? Infinity);
});

test.each([
  ["a client's mark is sent again", session, 2],
  ["a coach's save is not", { ...session, page: 'p' }, 1],
])('after a device has slept through a write, %s', async (_, from, attempts) => {
  const sent = serve((_, index) => {
    if (index > 0) return;
    // Moves the clock on by an hour without firing any timers, as when a device sleeps while the
    // request is under way.
    vi.setSystemTime(Date.now() + 3_600_000);
    return 'network failure';
  });
  await outcome(upsertRows('workout_sets', [{ id: 'a' }], from));
  expect(sent).toHaveLength(attempts);
});

describe('one request', () => {
  // The columns are the title, the request, the answer to each attempt, the number of attempts,
  // the milliseconds until all is over, and the error.
  test.each([
    ['a table is asked three times', () => requestJson('notes', session), 'network failure', 3, 4000, TypeError],
    ['a procedure once', () => callRpc('buy', {}, session), 'network failure', 1, 0, TypeError],
    ['a silent server once', () => requestJson('notes', session), 'silence', 1, 15_000, FetchTimeoutError],
    [
      'so one that stops in the middle',
      () => requestJson('notes', session),
      'half an answer',
      1,
      15_000,
      FetchTimeoutError,
    ],
    [
      'a foreign page is no answer to a write',
      () => insertRows('notes', [{}], session),
      logInPage(200),
      3,
      4000,
      TypeError,
    ],
    ['nor its refusal one of ours', () => callRpc('buy', {}, session), logInPage(403), 1, 0, TypeError],
  ] as const)('%s', async (_, request, answer, attempts, elapsed, error) => {
    const sent = serve(() => answer);
    const start = Date.now();
    expect(await outcome(request())).toBeInstanceOf(error);
    // `outcome` runs every timer that is left, so a timeout not cleared after its answer would
    // show up in the elapsed time.
    expect([sent.length, Date.now() - start]).toEqual([attempts, elapsed]);
  });

  test('a duplicate is a success only for an insert whose first answer was lost', async () => {
    const lostThenDuplicate = () => serve((_, i) => (i === 0 ? 'network failure' : refusal('23505')));
    lostThenDuplicate();
    expect(await outcome(insertRows('notes', [{ id: 1 }], session))).toBeUndefined();
    // Still the same server, now past its first answer: this insert lost nothing, so its duplicate
    // is a real conflict.
    expect(await outcome(insertRows('notes', [{ id: 1 }], session))).toMatchObject({ status: 409, pgCode: '23505' });
    lostThenDuplicate();
    expect(await outcome(upsertRows('notes', [{ id: 1 }], session))).toMatchObject({ pgCode: '23505' });
  });

  // Only a token that differs from the refused one is worth a second request, and a second 401 is
  // final.
  test.each([
    ['new', ['old', 'new']],
    ['old', ['old']],
    [null, ['old']],
  ])('after a 401 and the token %s it is sent with %j', async (offered, tokens) => {
    setAccessTokenProvider(async () => offered);
    const sent = serve(() => new Response('<html>', { status: 401 }));
    await expect(requestJson('notes', session)).rejects.toMatchObject({ status: 401, message: 'Supabase REST: 401' });
    expect(sent.map(({ token }) => token)).toEqual(tokens);
  });

  // An empty list means that no row matched; a row with another id is refused too, but without
  // `noRows`.
  test.each([
    [[], true],
    [[{ id: 'other' }], false],
  ])('a patch answered with %j is not confirmed', async (rows, noRows) => {
    serve(() => json(rows));
    await expect(patchByIdConfirmed('notes', 'a', {}, session)).rejects.toMatchObject({ noRows });
  });
});

test('an upsert of many rows goes in batches', async () => {
  const sent = serve();
  await upsertRows(
    'notes',
    keys(2500).map((id) => ({ id })),
    session,
  );
  expect(sent.map(({ body }) => JSON.parse(body).length)).toEqual([1000, 1000, 500]);
});

describe('selectAll', () => {
  test('pages in a complete order until it has the total', async () => {
    const rows = keys(5).map((id) => ({ id }));
    // The header repeats the range 0-1 on each page, so only the total of 5 tells when to stop.
    // The offsets 2 and 4 are the rows received so far.
    const sent = serve((_, i) => json(rows.slice(i * 2, i * 2 + 2), 200, { 'Content-Range': '0-1/5' }));
    expect(await selectAll('coach_month_goals', 'order=month.desc&x=eq.1', session)).toEqual(rows);
    // `coach_id` is added to the order because rows of the same month could otherwise change
    // places between two pages.
    const path = 'coach_month_goals?order=month.desc,coach_id.asc&x=eq.1';
    expect(sent.map(({ query }) => query)).toEqual([path, `${path}&offset=2`, `${path}&offset=4`]);
  });

  test('reads a long list in groups and joins their rows in order', async () => {
    const sent = serve(({ query }) => json(listed(query, 'day_id').map((id) => ({ id }))));
    // `k0` stands at both ends, and in two groups it would bring its row twice. Without the repeat
    // 250 values remain: 100, 100 and 50.
    const rows = await selectAll('entries', inFilter('day_id', [...keys(250), 'k0']), session);
    expect(rows.map((row) => row['id'])).toEqual(keys(250));
    expect(sent.map(({ query }) => listed(query, 'day_id').length)).toEqual([100, 100, 50]);
  });

  test("does not take a Wi-Fi's log-in page for an empty table", async () => {
    serve(() => new Response('<html>'));
    await expect(selectAll('notes', '', session)).rejects.toThrow();
  });
});

describe('deletions', () => {
  test('go key by key only through the group that a foreign key refused', async () => {
    // The 102 keys `k1` to `k102` make two groups. The first passes whole; the second holds
    // `k101`, is refused, and is repeated key by key, so that `k102` still goes.
    const sent = serve(({ query }) => (listed(query).includes('k101') ? refusal('23503') : undefined));
    await deleteUnlessReferenced('clients', 'coach_id=eq.1', keys(103).slice(1), session);
    expect(sent.map(({ query }) => listed(query))).toEqual([keys(101).slice(1), ['k101', 'k102'], ['k101'], ['k102']]);
  });

  test('split a long list inside the filter too', async () => {
    // The 150 days of the filter go as 100 and 50, and each request repeats the key to delete.
    const sent = serve();
    await deleteUnlessReferenced('clients', inFilter('day_id', keys(150)), ['a'], session);
    expect(sent.map(({ query }) => [listed(query, 'day_id').length, listed(query)])).toEqual([
      [100, ['a']],
      [50, ['a']],
    ]);
  });

  // With nothing kept the filter alone decides. A short list goes as "not in", with quotes around
  // the value that has a comma. 200 keys exceed the limit of 100, so the 202 stored ones are read
  // first and the two left over are deleted by name.
  test.each([
    [[], ['clients?c=eq.1']],
    [['a,b', 'c'], ['clients?c=eq.1&id=not.in.(%22a%2Cb%22,c)']],
    [keys(200), ['clients?c=eq.1&select=id&order=id.asc', 'clients?c=eq.1&id=in.(k200,k201)']],
  ])('replacing all deletes exactly what is not kept (%#)', async (kept, queries) => {
    const sent = serve(() => json(keys(202).map((id) => ({ id }))));
    await deleteAllExcept('clients', 'c=eq.1', kept, session);
    expect(sent.map(({ query }) => query)).toEqual(queries);
  });
});
