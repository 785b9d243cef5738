/*
 * Sends booking requests as a client, answers them as his coach, and reads the outcome back from
 * both sides of a real test backend. Most tests start from asked(), which stores one request and
 * hands out functions to confirm, withdraw and look at it, so that a test decides their order and
 * may repeat them. Faults on fetch stand for lost answers and for a rival who is quicker. The
 * common rule is that a request is decided once: a later, different answer is refused and leaves
 * the schedule as it was. The last test reads the coach's busy times as the client gets them.
 */
import { describe, expect, test } from 'vitest';
import { createId, randomUuid } from '@/core/ids/createId';
import { fromDbId, toDbId } from '@/core/ids/dbIds';
import { callRpcVoid } from '@/core/rest/restRequest';
import { insertRows, patchById } from '@/core/rest/writeRows';
import { compareText } from '@/core/text/compareText';
import { LONG_DURATIONS } from '@/model/records/session';
import { aBookingRequest, aCancelRequest, aSession } from '@/model/testing/samples';
import {
  insertBookingRequests,
  listBusySlots,
  markBookingRequestWithdrawn,
  rpcAcceptCounterOffer,
} from '@/persistence/client/myBookings';
import {
  confirmBookingRequests,
  listClientBookingRequests,
  listCoachBookingRequests,
  markBookingRequestCountered,
  markBookingRequestsDeclined,
} from '@/persistence/coach/bookingCalls';
import { createSessionsRepository } from '@/persistence/coach/tableRepositories';
import { newCard, newSession } from '../support/people';
import { AT, answerLost, authOf, disturb, neverSent, overtakenBy, setUpApplication } from './application';

const application = setUpApplication();
/**
 * Matched against the method and the URL joined by a space, which is the text that disturb()
 * tests. Other requests, a withdrawal among them, pass by.
 */
const CONFIRMATION = /^POST .*confirm_bookings/;

/**
 * For a move, the session to be moved is stored first; for a booking there is none and the
 * schedule begins empty. The stored session lasts 2 hours and has a comment, while the request
 * says 1.5 hours, so a confirmation that overwrote more than date and time would show.
 */
async function asked(kind: 'book' | 'reschedule') {
  const { coach, client, clientId } = await application.people();
  const sessions = createSessionsRepository(authOf(coach), coach.id);
  const targetSessionId =
    kind === 'book'
      ? null
      : fromDbId('se', await newSession(coach, client.card, { comment: 'был', duration_hours: 2 }));
  const request = aBookingRequest({
    id: createId('br'),
    clientId,
    kind,
    targetSessionId,
    createdAt: AT,
    durationHours: 1.5,
  });
  await insertBookingRequests([request], coach.id, client);
  // For a move, this is the coach's copy under the id of the stored session but built from the
  // sample, as if his device did not know what the row holds by now.
  const booked = aSession({ id: targetSessionId ?? createId('se'), clientId, completedExerciseIds: [] });
  return {
    coach,
    client,
    clientId,
    request,
    booked,
    before: await sessions.list(),
    sessions: sessions.list,
    // Each call sends the same session id and the same instant, so calling it again is a true
    // repetition and not a second booking.
    confirm: () => confirmBookingRequests([{ requestId: request.id, session: booked }], AT, coach.id, coach),
    withdraw: () => markBookingRequestWithdrawn(request.id, AT, client),
    status: async () => (await listCoachBookingRequests(coach.id, coach))[0]?.status,
  };
}

describe.each(['book', 'reschedule'] as const)('confirming a request to %s', (kind) => {
  test('stores the session, may be repeated, and ends the right to withdraw', async () => {
    const { confirm, withdraw, sessions, before, booked, request, client, clientId } = await asked(kind);
    await confirm();
    // The repetition must pass without an error and without a second session, as the list below
    // shows. The withdrawal that follows is a different decision and is refused.
    await confirm();
    await expect(withdraw()).rejects.toThrow('Заявка уже решена');
    // Of a session that stands already, what another device has written stays.
    const [moved] = before;
    expect(await sessions()).toEqual([moved ? { ...moved, date: booked.date, time: booked.time } : booked]);
    // A move is answered by the move itself, at the server's time.
    const resolvedAt = moved ? expect.any(String) : AT;
    expect(await listClientBookingRequests(clientId, client)).toMatchObject([
      { ...request, status: 'confirmed', resolvedAt, sessionId: booked.id },
    ]);
  });

  test.each(['before', 'during'])('leaves the schedule as it was when the client withdraws %s it', async (moment) => {
    const { confirm, withdraw, sessions, before, status } = await asked(kind);
    if (moment === 'before') await withdraw();
    else disturb(CONFIRMATION, overtakenBy(withdraw));
    await expect(confirm()).rejects.toThrow('Заявка уже решена');
    // The status must remain that of the withdrawal, and the schedule must equal the one read
    // before any answer was given.
    expect([await status(), await sessions()]).toEqual(['withdrawn', before]);
  });
});

test('an old wish moves no session that has been given to somebody else', async () => {
  const { coach, booked, confirm, sessions } = await asked('reschedule');
  const { client_id } = await newCard(coach);
  await patchById('sessions', toDbId(booked.id), { client_id }, coach);
  // Read after the session has changed hands, so the last line proves that the refused
  // confirmation touched neither its owner nor its time.
  const given = await sessions();
  await expect(confirm()).rejects.toThrow('Тренировка уже у другого клиента');
  expect(await sessions()).toEqual(given);
});

test('a wish to move is granted when the coach moves the session there by hand; his late refusal says nothing', async () => {
  const { coach, client, clientId, request, booked, status, confirm } = await asked('reschedule');
  // Writes the session row directly, without naming the request, so any change of the request's
  // status comes from the server's side.
  const move = (time: string) => patchById('sessions', toDbId(booked.id), { date: request.date, time }, coach);
  // On the wished day but at another time, the move does not fulfil the wish, which stays pending.
  // Only the second move, to 10:00, does.
  await move('12:00');
  expect(await status()).toBe('pending');
  await move('10:00');
  await expect(markBookingRequestsDeclined([request.id], AT, coach)).rejects.toThrow('Заявка уже решена');
  // The confirmation agrees with what has already happened and counts as a repetition, whereas the
  // refusal above contradicts it and fails.
  await confirm();
  // The prior time is where the session stood just before the granting move, 12:00, and not where
  // it stood when the client asked.
  const granted = { status: 'confirmed', sessionId: booked.id, priorDate: request.date, priorTime: '12:00' };
  expect(await listClientBookingRequests(clientId, client)).toMatchObject([granted]);
});

test('an offer for a session that the coach has deleted since can no longer be accepted', async () => {
  const { coach, client, request, booked } = await asked('reschedule');
  await markBookingRequestCountered(request.id, '2026-03-06', '11:00', coach);
  // The offer of 11:00 is still open when its session goes. Accepting it must fail instead of
  // bringing the session back.
  await callRpcVoid('delete_sessions', { p_sessions: [toDbId(booked.id)], p_seen: [] }, coach);
  await expect(rpcAcceptCounterOffer(request.id, client)).rejects.toThrow('Заявка уже решена');
});

test('a series of requests whose answer is lost is a success, or the client would send it again', async () => {
  const { coach, client, clientId } = await application.people();
  // He may ask for every length that a session can have.
  const series = LONG_DURATIONS.map((durationHours) =>
    aBookingRequest({ id: createId('br'), clientId, durationHours }),
  );
  // The first attempt does not reach the server and must be reported as failed. The second is
  // stored and only its answer is lost, which must not surface as an error. The ids were made
  // once, above, so the count at the end would show any request stored twice.
  disturb(/^POST .*booking_requests/, neverSent, answerLost);
  await expect(insertBookingRequests(series, coach.id, client)).rejects.toThrow();
  await insertBookingRequests(series, coach.id, client);
  expect(await listCoachBookingRequests(coach.id, coach)).toHaveLength(series.length);
});

test('a series of which one request has been withdrawn is confirmed as a whole or not at all', async () => {
  const { coach, client, clientId } = await application.people();
  const series = [1, 2].map(() => aBookingRequest({ id: createId('br'), clientId }));
  await insertBookingRequests(series, coach.id, client);
  await markBookingRequestWithdrawn(series[1]?.id ?? '', AT, client);
  const bookings = series.map(({ id }) => ({ requestId: id, session: aSession({ id: createId('se'), clientId }) }));
  // The first request is still open and could be confirmed alone, yet its session must not be
  // stored either: the empty schedule shows that nothing of a refused series remains.
  await expect(confirmBookingRequests(bookings, AT, coach.id, coach)).rejects.toThrow('Заявка уже решена');
  expect(await createSessionsRepository(authOf(coach), coach.id).list()).toEqual([]);
});

test('a confirmation whose answer is lost is a success; one that never left can be repeated', async () => {
  const { confirm, status, sessions, booked } = await asked('book');
  disturb(CONFIRMATION, neverSent, answerLost);
  await expect(confirm()).rejects.toThrow();
  // Still pending, which proves that the failed attempt left no trace. The second fault then lets
  // the confirmation reach the server before the error, and confirm() has to find out that it has
  // succeeded.
  expect(await status()).toBe('pending');
  await confirm();
  expect([await status(), await sessions()]).toEqual(['confirmed', [booked]]);
});

test('a counter-offer waits for the client, and a declined request books nothing', async () => {
  const { coach, client, request, confirm, status, sessions } = await asked('book');
  await markBookingRequestCountered(request.id, '2026-03-06', '11:00', coach);
  // While the offer is open the coach cannot confirm over the client's head; it is the client's
  // turn.
  await expect(confirm()).rejects.toThrow();
  await rpcAcceptCounterOffer(request.id, client);
  expect(await status()).toBe('accepted');
  // An accepted offer is not final yet: the coach may still decline it, and after that a
  // confirmation is refused.
  await markBookingRequestsDeclined([request.id], AT, coach);
  await expect(confirm()).rejects.toThrow();
  expect(await sessions()).toEqual([]);
});

test.each(['cancelled', 'deleted'])('a wish to cancel is granted when the session is %s', async (how) => {
  const { coach, client, clientId } = await application.people();
  const [session, other] = [await newSession(coach, client.card), await newSession(coach, client.card)];
  const wishOf = (target: string) => ({ id: createId('br'), clientId, targetSessionId: fromDbId('se', target) });
  // Three wishes for two sessions: to cancel the first, to cancel the other, and to move the
  // first. Only the first wish matches what the coach then does, so the other two must stay
  // pending.
  const wishes = [
    aCancelRequest(wishOf(session)),
    aCancelRequest(wishOf(other)),
    aBookingRequest({ ...wishOf(session), kind: 'reschedule' }),
  ];
  await insertBookingRequests(wishes, coach.id, client);
  if (how === 'deleted') await callRpcVoid('delete_sessions', { p_sessions: [session], p_seen: [] }, coach);
  else await patchById('sessions', session, { status: 'cancelled' }, coach);
  // Looked up by id, so the check does not depend on the order in which the server lists the
  // requests.
  const answers = new Map((await listCoachBookingRequests(coach.id, coach)).map(({ id, status }) => [id, status]));
  expect(wishes.map(({ id }) => answers.get(id))).toEqual(['confirmed', 'pending', 'pending']);
});

test('a request that two clients agreed on names the session that it joins', async () => {
  const { coach, client, request } = await asked('book');
  const partnerSession = await newSession(coach, client.card);
  // The agreement is written straight into the table, with ids in the database's form. The list
  // gives the session back with the prefix se- that the app uses.
  await application.backend().sql(
    `insert into join_requests (coach_id, client_id, slot_date, window_start, window_end, status, booking_request_id, partner_session_id)
     values ($1, $2, '2026-03-05', '10:00', '11:00', 'agreed', $3, $4)`,
    [coach.id, client.card.client_id, toDbId(request.id), partnerSession],
  );
  expect(await listCoachBookingRequests(coach.id, coach)).toEqual([
    { ...request, sharedWithSessionId: `se-${partnerSession}` },
  ]);
  // The request must outlive the partner's session and stay the same in everything but the link.
  await application.backend().sql('delete from sessions where id = $1', [partnerSession]);
  expect(await listCoachBookingRequests(coach.id, coach)).toEqual([{ ...request, sharedWithSessionId: '' }]);
});

test('busy times tell sessions, events and whole days apart', async () => {
  const { coach, client } = await application.people();
  const date = '2026-03-05';
  await newSession(coach, client.card, { date, time: '10:00' });
  await newSession(coach, client.card, { date, time: '12:00', duration_hours: 1.5 });
  await insertRows(
    'coach_events',
    [{ id: randomUuid(), coach_id: coach.id, date, time: '15:00', duration_min: 50 }],
    coach,
  );
  await insertRows(
    'coach_leave_periods',
    [{ id: randomUuid(), coach_id: coach.id, start_date: date, end_date: date }],
    coach,
  );
  const slots = await listBusySlots(date, date, client);
  // Sorted here, since no order is expected of the server; the whole day has no time and comes
  // first. The strict comparison also rejects additional keys: a session of the default length has
  // no durationMin at all, one of 1.5 hours has 90, and only the coach's event is marked as such.
  expect(slots.toSorted((a, b) => compareText(a.startTime ?? '', b.startTime ?? ''))).toStrictEqual([
    { date, startTime: null },
    { date, startTime: '10:00' },
    { date, startTime: '12:00', durationMin: 90 },
    { date, startTime: '15:00', durationMin: 50, event: true },
  ]);
});
