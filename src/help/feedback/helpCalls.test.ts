/*
 * Tests the calls of the help from the public functions down to the request, replacing fetch or
 * the timeout signal instead of the modules between. It covers messages stopped before sending,
 * the mapping of server refusals to codes, the difference between a timeout and a lost connection,
 * and the description of a build.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { askAssistant } from './askAssistant';
import { describeBuild } from './buildLabel';
import { type FeedbackRequest, sendFeedback } from './sendFeedback';

const MESSAGE: FeedbackRequest = { message: 'Не работает', role: 'coach' };
/**
 * Answers with a real Response, so status and body pass through the same reading code as in the
 * application.
 */
const answering = (status: number, body: unknown) => ({ fetch: async () => Response.json(body, { status }) });
const pdf = (size: number) => new File([new Uint8Array(size)], 'a.pdf');

// Undoes the spy on AbortSignal.timeout, which would otherwise abort requests in later tests.
afterEach(() => vi.restoreAllMocks());

// The empty file comes with no token and still yields EMPTY_FILE, which fixes the order: content
// is checked before sign-in. The two PDFs pass alone but make 5000000 bytes together, over the
// limit of 4194304.
test.each([
  [{ message: '  ' }, 'token', 'EMPTY_MESSAGE'],
  [{ message: 'я'.repeat(2001) }, 'token', 'MESSAGE_TOO_LONG'],
  [{ files: [pdf(0)] }, null, 'EMPTY_FILE'],
  [{ files: [pdf(3e6), pdf(2e6)] }, 'token', 'FILES_TOO_LARGE'],
  [{}, null, 'UNAUTHORIZED'],
])('a message that would be refused is not sent (%#)', async (fields, token, code) => {
  const fetch = vi.fn();
  await expect(sendFeedback({ ...MESSAGE, ...fields }, token, { fetch })).rejects.toMatchObject({ code });
  expect(fetch).not.toHaveBeenCalled();
});

// Status 413 overrides the server's code and text, delivery failures become one code, and an error
// that is no object falls back to the general code and message.
test.each([
  [
    413,
    { code: 'OTHER', message: 'x' },
    { code: 'FILES_TOO_LARGE', message: expect.stringContaining('уберите часть') },
  ],
  [
    429,
    { code: 'RATE_LIMITED', message: 'Позже', requestId: 'r' },
    { code: 'RATE_LIMITED', message: 'Позже', requestId: 'r' },
  ],
  [502, { code: 'TELEGRAM_TIMEOUT' }, { code: 'SEND_FAILED' }],
  [502, { code: 'ATTACHMENTS_SEND_FAILED' }, { code: 'ATTACHMENTS_FAILED' }],
  [500, 'no object', { code: 'SERVER_ERROR', message: 'Не удалось отправить сообщение. Попробуйте позже' }],
])('a refusal with status %i (%#)', async (status, error, failure) => {
  await expect(sendFeedback(MESSAGE, 'token', answering(status, { error }))).rejects.toMatchObject(failure);
});

test('a request that runs out of time is told from a lost connection, and files get more time', async () => {
  // An HTML page with status 200 must count as no connection, not as an accepted message.
  const startPage = new Response('<html>', { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
  for (const answer of [Promise.reject(new TypeError('Failed to fetch')), startPage]) {
    const lost = { fetch: async () => answer };
    await expect(sendFeedback(MESSAGE, 'token', lost)).rejects.toMatchObject({ code: 'NETWORK_ERROR' });
  }

  // The signal is aborted from the start, so the platform's fetch rejects at once and nothing
  // reaches the network or waits.
  const limit = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort());
  const nowhere = { baseUrl: 'http://localhost' };
  await expect(sendFeedback(MESSAGE, 'token', nowhere)).rejects.toMatchObject({ code: 'TIMEOUT' });
  await expect(sendFeedback({ ...MESSAGE, files: [pdf(1)] }, 'token', nowhere)).rejects.toMatchObject({
    code: 'TIMEOUT',
  });
  await expect(askAssistant('coach', [], 'token', nowhere)).rejects.toThrow('не ответил вовремя');
  // The limits in order of the calls: a plain message, a message with a file, a question to the
  // assistant.
  expect(limit.mock.calls.flat()).toEqual([15_000, 60_000, 20_000]);
});

test.each([
  [200, { answer: 7 }, 'Помощник не ответил. Попробуйте ещё раз'],
  [429, { error: { message: 'На сегодня всё' } }, 'На сегодня всё'],
])('the assistant gives no answer: status %i', async (status, body, message) => {
  await expect(askAssistant('client', [], 'token', answering(status, body))).rejects.toThrow(message);
});

// Moscow is three hours ahead of UTC, so 06:40 becomes 09:40; the zone is passed so that the
// result doesn't depend on the machine.
test.each([
  ['3f9a1c7', '2026-03-05T06:40:00Z', { id: '3f9a1c7', builtAtLabel: '05.03.2026, 09:40', isKnown: true }],
  ['local@box', 'never', { id: 'локальная сборка', builtAtLabel: null, isLocal: true }],
  [' ', '', { id: 'неизвестна', isKnown: false }],
])('the build of the commit "%s"', (commit, time, record) => {
  expect(describeBuild(commit, time, 'Europe/Moscow')).toMatchObject(record);
});
