/*
 * Checks both voice functions through their public calls, with only `fetch` replaced, so the
 * shared request code runs for real. The first table pairs a server answer with the error it must
 * become; the second test tells a cancelled request from an expired one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { parseVoiceCommand, VOICE_PARSE_TIMEOUT_MS } from './parseVoiceCommand';
import { transcribeAudio } from './transcribeAudio';

afterEach(() => {
  // Both are global, so a stub or a fake clock left behind would leak into the next test.
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const transcribe = (audio = new Blob(['sound'])) => transcribeAudio(audio, 'audio/webm', 'token');
const parse = (signal?: AbortSignal) => parseVoiceCommand('что сегодня', 'token', signal);
const refusal = (error: object) => Response.json({ error }, { status: 502 });
const answer = (command: object) => Response.json({ command, requestId: 'r1', processingMs: 3 });

// The empty recording fails before `fetch`, so its answer is never read. The 'toString' row proves
// that a name inherited from Object.prototype does not count as a known code.
it.each([
  [transcribe, refusal({ code: 'NOT_FOUND' }), { code: 'VOICE_UNAVAILABLE', message: 'Ошибка распознавания' }],
  [transcribe, new Response('<html>', { status: 500 }), { code: 'INVALID_RESPONSE' }],
  [transcribe, Response.json({ text: 5, requestId: 'r1' }), { code: 'INVALID_RESPONSE' }],
  [() => transcribe(new Blob([])), answer({}), { code: 'EMPTY_BLOB' }],
  [
    parse,
    refusal({ code: 'COMPLETION_NETWORK_ERROR', message: 'Сбой' }),
    { code: 'COMPLETION_FAILED', message: 'Сбой' },
  ],
  [parse, refusal({ code: 'toString', requestId: 'r1' }), { code: 'SERVER_ERROR', requestId: 'r1' }],
  [parse, answer({ type: 'DELETE_EVERYTHING' }), { code: 'INVALID_RESPONSE' }],
  [parse, answer({ type: 'QUERY_TODAY', queryField: 'weather' }), { code: 'INVALID_RESPONSE' }],
])('names what went wrong (%#)', async (call, response, error) => {
  vi.stubGlobal('fetch', async () => response);
  await expect(call()).rejects.toMatchObject(error);
});

it.each<[string, (ended: Promise<never>) => unknown]>([
  ['without an answer', (ended) => ended],
  ['whose answer breaks off', (ended) => new Response(new ReadableStream({ pull: () => ended }))],
])('tells a request %s that was called off from one that took too long', async (_, answerUntil) => {
  vi.useFakeTimers();
  // Stands in for a request that ends only when its signal is aborted, either before the response
  // or while its body is being read.
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) =>
    answerUntil(new Promise((_, reject) => signal?.addEventListener('abort', reject))),
  );
  const caller = new AbortController();
  const codes = Promise.all([parse(caller.signal), parse()].map((call) => call.catch(({ code }) => code)));
  // Both calls are already waiting. Only the first was given this signal; the second runs on until
  // its time limit.
  caller.abort();
  await vi.advanceTimersByTimeAsync(VOICE_PARSE_TIMEOUT_MS);
  expect(await codes).toEqual(['ABORTED', 'TIMEOUT']);
});
