/*
 * Checks what a confirmation of two requests reports when the network fails before an answer: it
 * succeeds if the stored rows show both requests tied to their own sessions, and fails if they
 * show only one.
 */
import { expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aSession } from '@/model/testing/samples';
import { confirmBookingRequests } from './bookingCalls';

const series = [1, 2].map(() => ({
  requestId: createId('br'),
  session: aSession({ id: createId('se'), clientId: createId('c') }),
}));
const rows = series.map(({ requestId, session }) => ({
  id: toDbId(requestId),
  status: 'confirmed',
  session_id: toDbId(session.id),
}));

test.each([
  ['the whole series', rows, 'fulfilled'],
  ['one request, by another device', rows.slice(0, 1), 'rejected'],
])('no answer, and confirmed is %s', async (_, confirmed, outcome) => {
  // The confirming call breaks as a lost connection does, while the lookup that follows it still
  // gets an answer.
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.includes('/rpc/')) throw new TypeError('Failed to fetch');
    return Response.json(confirmed);
  });
  const confirming = confirmBookingRequests(series, '2026-03-01T08:00:00.000Z', 'coach', { accessToken: 'token' });
  // Settling turns a rejection into a plain status, so one assertion serves both cases.
  const [result] = await Promise.allSettled([confirming]);
  expect(result.status).toBe(outcome);
});
