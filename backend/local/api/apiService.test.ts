/*
 * Calls the `/api/` functions over a started backend and checks their sample answers, their
 * refusals and their limits. One backend and one coach serve all the tests, so rows written by one
 * test are there for the next. The outbox test compares the whole outbox and relies on the earlier
 * feedback calls having been refused. Tests that need a spent allowance or a deleted account sign
 * up users of their own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestBackend, type TestBackend, type TestUser } from '../testBackend';

let backend: TestBackend;
let coach: TestUser;

beforeAll(async () => {
  backend = await startTestBackend();
  coach = await backend.signUp('coach');
});
afterAll(() => backend.close());

/**
 * `append` keeps parts of the same name side by side, which is how several `files` are sent.
 */
function form(...parts: (readonly [string, string | File])[]): FormData {
  const data = new FormData();
  for (const [name, value] of parts) data.append(name, value);
  return data;
}

/** The start of a JPEG: one segment to skip, then the frame header. */
function picture(width: number, height: number): string {
  // The frame header holds the height before the width, four hex digits each: 1111 by 777 becomes
  // `03090457`.
  const size = [height, width].map((side) => side.toString(16).padStart(4, '0')).join('');
  // The segment to skip starts at byte 2 with a length of 4, so the frame header starts at byte 8.
  // The size reader needs 17 bytes by then and finds 18.
  return `data:image/jpeg;base64,${Buffer.from(`ffd8ffe000040000ffc0001108${size}03`, 'hex').toString('base64')}`;
}

const question = (content: string) => ({ role: 'coach', messages: [{ role: 'user', content }] });
const audio = (content: string) => form(['audio', new File([content], 'voice.webm')]);
const attached = (...files: File[]) => form(['message', 'Смотрите'], ...files.map((file) => ['files', file] as const));
/**
 * The bytes are zeros, since feedback looks at a file's name, type and size but not at its
 * content.
 */
const png = (size: number) => new File([new Uint8Array(size)], 'a.png');

// `toMatchObject` lets an answer hold more than is listed. In the notebook row the matching
// exercise stands second, so taking the first of the list would fail.
test.each([
  ['assistant', question('Как перенести занятие?'), { unknown: false }],
  ['assistant', question('Что такое пакет?'), { unknown: true }],
  ['transcribe', audio('\x01\x02KESTROVA-SAMPLE:открой Анну\n\x03'), { text: 'открой Анну' }],
  [
    'parse-voice-command',
    { text: 'кто следующий' },
    { command: { queryField: 'next' }, processingMs: expect.any(Number) },
  ],
  ['body-composition-photo', { image: picture(1111, 777) }, { values: { weightKg: 72.5 } }],
  [
    'notebook-photo',
    { image: picture(1111, 777), exercises: ['Жим', 'Приседания со штангой'] },
    { workouts: [{ exercises: [{ match: 'Приседания со штангой' }] }] },
  ],
])('%s answers its sample (%#)', async (name, body, answer) => {
  expect((await coach.request('POST', `/api/${name}`, body)).body).toMatchObject(answer);
});

// Several rows sit one step past a limit: 501 characters against 500, 2001 against 2000, 11 files
// against 10, and one byte over 4 MB. The 9,000,000 bytes exceed even what is read of the body, so
// that refusal comes before the form is parsed. `picture(777, 1111)` is a readable JPEG with the
// sample's sides swapped.
test.each([
  ['assistant', 400, 'BAD_REQUEST', Buffer.from('{broken')],
  ['assistant', 400, 'BAD_REQUEST', question('я'.repeat(501))],
  ['transcribe', 404, 'NOT_FOUND', audio('real speech')],
  ['transcribe', 400, 'EMPTY_AUDIO', audio('')],
  ['parse-voice-command', 400, 'EMPTY_TEXT', { text: ' ' }],
  ['body-composition-photo', 503, 'SERVER_CONFIG_ERROR', { image: picture(777, 1111) }],
  ['body-composition-photo', 400, 'BAD_REQUEST', { image: 'data:image/png;base64,AAAA' }],
  ['feedback', 400, 'EMPTY_MESSAGE', { message: ' ' }],
  ['feedback', 400, 'MESSAGE_TOO_LONG', { message: 'я'.repeat(2001) }],
  ['feedback', 400, 'TOO_MANY_FILES', attached(...Array.from({ length: 11 }, () => png(1)))],
  ['feedback', 400, 'EMPTY_FILE', attached(png(0))],
  ['feedback', 400, 'FILE_TYPE', attached(new File(['x'], 'a.png', { type: 'text/html' }))],
  ['feedback', 413, 'FILES_TOO_LARGE', attached(png(4_194_304), png(1))],
  ['feedback', 413, 'FILES_TOO_LARGE', attached(png(9_000_000))],
  ['client-telegram', 500, 'SERVER_CONFIG_ERROR', { action: 'link', initData: '' }],
])('%s refuses with %i %s', async (name, status, code, body) => {
  const answer = await coach.request('POST', `/api/${name}`, body);
  // The message must contain a Russian letter, as it is shown to the user; the exact comparison
  // below also rules out extra fields.
  const error = { code, message: expect.stringMatching(/[а-я]/), requestId: expect.any(String) };
  expect([answer.status, answer.body]).toEqual([status, { error }]);
});

test('only a POST, only of a user who still exists, and the notebook only of a coach', async () => {
  const [client, gone] = await Promise.all([backend.signUp('client'), backend.signUp('client')]);
  // The account goes after sign-up, so its token is still at hand while the user behind it is not.
  await backend.sql('delete from auth.users where id = $1', [gone.id]);
  const answers = await Promise.all([
    coach.request('GET', '/api/assistant'),
    backend.anon.request('POST', '/api/assistant', question('Как?')),
    gone.request('POST', '/api/assistant', question('Как?')),
    client.request('POST', '/api/notebook-photo', { image: picture(1111, 777) }),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([405, 401, 401, 403]);
});

test('feedback lands in the outbox under the address of the token', async () => {
  const body = attached(png(3));
  // The form's `email` must have no effect: the payload is expected to hold the account's address.
  body.append('email', 'forged@example.com');
  await coach.request('POST', '/api/feedback', body);
  const payload = { text: 'Смотрите', email: coach.email, files: [{ name: 'a.png', size: 3 }] };
  expect(await backend.outbox()).toMatchObject([{ kind: 'feedback', payload }]);
});

test("of two requests for the day's last question one gets it", async () => {
  const user = await backend.signUp('client');
  // 99 uses of 100 are already counted, which leaves exactly one for the two requests below.
  await backend.sql(`insert into api_usage (user_id, fn, day, count) values ($1, 'assistant', app.today(), 99)`, [
    user.id,
  ]);
  const answers = await Promise.all([1, 2].map(() => user.request('POST', '/api/assistant', question('Как?'))));
  // Either request may win, so the statuses are sorted before they are compared.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 429]);
});
