/*
 * Drives the auth endpoints of a started test backend and checks statuses, error codes and what is
 * stored. One backend and one known coach are shared by the file, while tests that use up attempts
 * or end sessions take an address of their own, so that they do not disturb the others. Time is
 * moved in two ways: by setting the system clock for rate limits and access tokens, and by SQL
 * updates that age stored timestamps.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { startTestBackend, type TestBackend, type TestUser } from '../testBackend';
import type { Answer } from '../testRequests';

let backend: TestBackend;
let known: TestUser;

beforeAll(async () => {
  backend = await startTestBackend();
  known = await backend.signUp('coach', { email: 'known@example.com' });
});
// Without this, a test that moved the clock would leave the shifted time to the next one.
afterEach(() => vi.useRealTimers());
afterAll(() => backend.close());

const post = (path: string, body: unknown) => backend.anon.request('POST', `/auth/v1/${path}`, body);
const signIn = (email: string, password: string) => post('token?grant_type=password', { email, password });
const refresh = (token: unknown) => post('token?grant_type=refresh_token', { refresh_token: token });
const verify = ({ email }: TestUser, token: string) => post('verify', { type: 'recovery', email, token });
/**
 * Acts with the access token from the answer to a sign-in, refresh or verify.
 */
const holderOf = (session: Answer) => backend.withToken(String(session.fields['access_token']));
const statuses = (answers: readonly Answer[]) => answers.map(({ status }) => status);

/**
 * Takes the last outbox entry, so no other letter may be written between the request and the
 * reading.
 */
async function mailedCode({ email }: TestUser): Promise<string> {
  await post('recover', { email });
  return String((await backend.outbox()).at(-1)?.payload['code']);
}

// The blank and capitals in the first row show that addresses are normalised before they are
// compared. The last row expects 200 without an account: the recovery answer does not tell whether
// the address is registered.
test.each([
  ['signup', { email: ' Known@Example.com', password: 'long enough' }, 422, 'user_already_exists'],
  ['signup', { email: 'new@example.com', password: '1234567' }, 422, 'weak_password'],
  ['signup', { email: 'new@example', password: 'long enough' }, 400, 'email_address_invalid'],
  ['signup', { email: 'сергей@example.com', password: 'long enough' }, 400, 'validation_failed'],
  ['signup', [], 400, 'bad_json'],
  ['token?grant_type=password', { email: 'known@example.com', password: 'wrong' }, 400, 'invalid_credentials'],
  ['token?grant_type=password', { email: 'nobody@example.com', password: '' }, 400, 'invalid_credentials'],
  ['token?grant_type=refresh_token', { refresh_token: 'made up' }, 400, 'refresh_token_not_found'],
  ['verify', { type: 'recovery', email: 'known@example.com', token: '123456' }, 403, 'otp_expired'],
  ['recover', { email: 'nobody@example.com' }, 200, undefined],
])('%s with %j', async (path, body, status, code) => {
  const answer = await post(path, body);
  expect([answer.status, answer.fields['error_code']]).toEqual([status, code]);
});

test('new metadata is merged into the old', async () => {
  await known.request('PUT', '/auth/v1/user', { data: { pd_consent: '2027-01-01' } });
  // Capitals in the address still find the account, and the role from sign-up must survive beside
  // the new key.
  const { fields } = await holderOf(await signIn('KNOWN@example.com', known.password)).request('GET', '/auth/v1/user');
  expect(fields).toMatchObject({ id: known.id, user_metadata: { role: 'coach', pd_consent: '2027-01-01' } });
});

test('ten wrong passwords close the address for ten minutes, also when sent at once', async () => {
  const user = await backend.signUp('client');
  // Sent together, so that counting after the password check would let all twelve through. Ten
  // reach the check and get 400; the other two are refused by the limit.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => signIn(user.email, 'guess')));
  expect(statuses(guesses).filter((status) => status === 400)).toHaveLength(10);
  // Even the right password is refused while the address is closed.
  expect((await signIn(user.email, user.password)).status).toBe(429);
  // One second past the ten minutes.
  vi.setSystemTime(Date.now() + 601_000);
  expect((await signIn(user.email, user.password)).status).toBe(200);
});

describe('sessions', () => {
  test('an access token ends after an hour, and a refresh brings a new one', async () => {
    const user = await backend.signUp('coach');
    vi.setSystemTime(Date.now() + 3_601_000);
    expect((await user.rest('GET', 'coaches')).status).toBe(401);
    // The hour does not touch the refresh token: refreshSession looks at used_at, which is null
    // until the first use.
    expect((await holderOf(await refresh(user.refreshToken)).rest('GET', 'coaches')).rows).toHaveLength(1);
  });

  test('a refresh token serves until its successor is used, and in any case for ten seconds', async () => {
    const { refreshToken: first } = await backend.signUp('client');
    const successorOf = async (token: unknown) => (await refresh(token)).fields['refresh_token'];
    // Ages the used tokens past the ten-second reuse interval without real waiting. They all move
    // by the same amount, so their order stays, and unused tokens keep their null.
    const wait = () => backend.sql(`update auth.refresh_tokens set used_at = used_at - interval '11 seconds'`);
    const second = await successorOf(first);
    await wait();
    // The answer was lost. Asking again opens no second line of tokens.
    expect(await successorOf(first)).toBe(second);

    // This first use of second proves that the answer to first arrived. As first was used more
    // than ten seconds ago, the next refresh deletes it.
    const third = await successorOf(second);
    expect((await refresh(first)).status).toBe(400);
    // Now third is used as well, but second was used less than ten seconds ago and so still leads
    // to third.
    await refresh(third);
    // A slower tab.
    expect(await successorOf(second)).toBe(third);
    await wait();
    // Both uses are now older than ten seconds. The later use of third voids second, while third
    // still serves because its own successor has not been used.
    expect(statuses([await refresh(second), await refresh(third)])).toEqual([400, 200]);
  });

  test('signing out ends this device only', async () => {
    const user = await backend.signUp('client');
    const other = await signIn(user.email, user.password);
    expect((await user.request('POST', '/auth/v1/logout')).status).toBe(204);
    // For the signed-out device the refresh finds no session (400), and the access token, though
    // not yet expired, fails at the session lookup (403). The other device has its own session row
    // and still refreshes.
    const after = [
      refresh(user.refreshToken),
      user.request('GET', '/auth/v1/user'),
      refresh(other.fields['refresh_token']),
    ];
    expect(statuses(await Promise.all(after))).toEqual([400, 403, 200]);
  });
});

describe('recovery', () => {
  test('the code from the outbox folder opens the account once; the new password shuts out old sessions', async () => {
    const user = await backend.signUp('client');
    await post('recover', { email: user.email });
    const outbox = join(backend.dataFolder, 'outbox');
    // Relies on file names that sort by age, so that the last one is the newest letter.
    const letter = readFileSync(join(outbox, String(readdirSync(outbox).sort().at(-1))), 'utf8');
    const code = String(/Kestrova: (\d{6})/.exec(letter)?.[1]);
    const owner = holderOf(await verify(user, code));
    // Tried before the real change, while this is still the current password; the refusal leaves
    // the session open for the next request.
    const same = await owner.request('PUT', '/auth/v1/user', { password: user.password });
    expect(same.fields['error_code']).toBe('same_password');
    await owner.request('PUT', '/auth/v1/user', { password: 'a new password' });
    const after = [
      verify(user, code),
      signIn(user.email, user.password),
      refresh(user.refreshToken),
      signIn(user.email, 'a new password'),
    ];
    // The code was deleted by its use, the old password no longer matches and the old session is
    // gone; the new password alone signs in.
    expect(statuses(await Promise.all(after))).toEqual([403, 400, 400, 200]);
  });

  // Each row spoils a fresh code in its own way, after which the right code must fail. Array.from
  // splits '12345' into five guesses of one character, none of which can equal a six-digit code.
  test.each<[string, (user: TestUser) => Promise<unknown>]>([
    ['five wrong attempts', (user) => Promise.all(Array.from('12345', (guess) => verify(user, guess)))],
    ['a newer code', mailedCode],
    ['ten minutes', () => backend.sql(`update auth.recovery_codes set created_at = now() - interval '601 seconds'`)],
  ])('a code is void after %s', async (_, spoil) => {
    const user = await backend.signUp('client');
    const code = await mailedCode(user);
    await spoil(user);
    expect((await verify(user, code)).status).toBe(403);
  });

  test('an address gets three codes in ten minutes', async () => {
    // Nobody has signed up with this address, yet the fourth request is refused, because the limit
    // is taken before the user is looked up.
    const answers = await Promise.all(Array.from({ length: 4 }, () => post('recover', { email: 'often@example.com' })));
    // Sorted, since the requests run at once and the refused one may stand anywhere.
    expect(statuses(answers).sort()).toEqual([200, 200, 200, 429]);
  });
});

test('passwords, refresh tokens and codes are not stored as they are', async () => {
  const user = await backend.signUp('client');
  const code = await mailedCode(user);
  const tables = ['users', 'refresh_tokens', 'recovery_codes'].map((table) =>
    backend.sql(`select * from auth.${table}`),
  );
  const stored = JSON.stringify(await Promise.all(tables));
  // The code is sought with its JSON quotes, as six bare digits could turn up by chance inside a
  // timestamp or a hash.
  for (const secret of [user.password, user.refreshToken, `"${code}"`]) expect(stored).not.toContain(secret);
});
