/*
 * Runs the rules for bookings, busy times, slot watches, shared sessions and coach partnerships
 * against a running backend, once for each engine. The tests act as signed-in coaches and clients,
 * and mostly check what each person can then read rather than the tables underneath. Direct SQL
 * appears only where a status or an expiry has to be forced. Tests in a suite share one backend,
 * so each signs up its own people and keeps to their rows. Within a test the order of steps
 * matters, because later expectations build on earlier state.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { BOOKING_STATUSES } from '@/model/records/schedule';
import type { TestUser } from '../local/testBackend';
import type { Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, firstId, insert, list, must, patch, read, refusal, statusOf, upsert } from './support/steps';

/**
 * Both ends count: a leave from day 6 to day 30 comes back from list_busy_slots as days 6 and 7.
 */
const WEEK = { p_from: day(0), p_to: day(7) };
const OFFER = { counter_date: day(4), counter_time: '12:00' };

// Call backend() only inside a test. The callback runs while tests are being registered, before
// the beforeAll hook has started the backend, so a call at this level would return undefined.
onBothEngines((backend) => {
  test('a booking request takes only the steps of its side, and every other fails aloud', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const id = await make.newBooking(client);
    // Tries every pair of statuses and collects those not refused as already decided. An
    // unexpected answer is glued to its pair, so it breaks the comparison instead of passing as a
    // normal refusal.
    const allowed = async (user: TestUser) => {
      const steps: string[] = [];
      for (const from of BOOKING_STATUSES) {
        for (const to of BOOKING_STATUSES) {
          // Sets the starting status past all rules, since the attempt before may have changed it
          // and no user could put the request into every status.
          await backend().sql('update booking_requests set status = $1 where id = $2', [from, id]);
          const answer = await refusal(patch(user, 'booking_requests', id, { status: to }));
          if (answer !== '400 Заявка уже решена') steps.push(`${from} ${to}${answer === '204' ? '' : answer}`);
        }
      }
      return steps;
    };
    // The order follows BOOKING_STATUSES. 'countered accepted' is missing because a plain update
    // may not accept an offer; that goes through accept_counter_offer.
    expect(await allowed(client)).toEqual([
      'pending pending',
      'pending withdrawn',
      'countered withdrawn',
      'accepted accepted',
      'withdrawn withdrawn',
    ]);
    // The coach can repeat his own last step, but 'countered confirmed' is missing: after a
    // counter-offer he has to wait until the client accepts.
    expect(await allowed(coach)).toEqual([
      ...['pending countered', 'pending confirmed', 'pending declined', 'countered countered', 'countered declined'],
      ...['accepted confirmed', 'accepted declined', 'confirmed confirmed', 'declined declined'],
    ]);
  });

  test('an accepted move remembers the old time, and is confirmed for one session only', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const session_id = await make.newSession(coach, client.card);
    const id = await make.newBooking(client, {
      kind: 'reschedule',
      target_session_id: session_id,
      requested_time: '15:00',
    });
    // The request is still pending, so there is no offer yet to accept.
    expect(await statusOf(client.rpc('accept_counter_offer', { p_request: id }))).toBe(400);
    await must(patch(coach, 'booking_requests', id, { status: 'countered', ...OFFER }));
    // The second call meets a request that is already accepted, and must leave the remembered time
    // as it was.
    for (const _repeat of [1, 2]) await call(client, 'accept_counter_offer', { p_request: id });
    // The session moves to the offered time before the confirmation. The prior time expected at
    // the end is still day 3 at 10:00, so it can't simply be read from the session.
    await must(patch(coach, 'sessions', session_id, { date: day(4), time: '12:00' }));

    const confirm = (session: string) =>
      statusOf(patch(coach, 'booking_requests', id, { status: 'confirmed', session_id: session }));
    // Confirming again with the same session is harmless, while another session in its place is
    // refused on the next line.
    expect([await confirm(session_id), await confirm(session_id)]).toEqual([204, 204]);
    expect(await confirm(await make.newSession(coach, client.card))).toBe(400);
    // Deleting the session only empties the link: the request stays, and so does its prior date
    // and time.
    await must(coach.rest('DELETE', `sessions?id=eq.${session_id}`));
    expect(await read(client, 'booking_requests')).toMatchObject([
      { prior_date: day(3), prior_time: '10:00', session_id: null },
    ]);
  });

  test('busy times: planned sessions once, events in their real length, leave by the day', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const own = { coach_id: coach.id, date: day(3) };
    // Two cards share one start, and the expected list has a single 10:00 row of 1.5 hours for
    // both.
    for (const card of [client.card, await make.newCard(coach)])
      await make.newSession(coach, card, { duration_hours: 1.5 });
    const target_session_id = await make.newSession(coach, client.card, { time: '08:00' });
    // A request that is merely pending blocks nothing, so 07:00 must not show up below.
    await make.newBooking(client, { requested_time: '07:00' });
    const move = await make.newBooking(client, { kind: 'reschedule', target_session_id });
    await must(
      patch(coach, 'booking_requests', move, { status: 'countered', counter_date: day(3), counter_time: '20:00' }),
    );
    await call(client, 'accept_counter_offer', { p_request: move });
    // The hour that he has agreed to is free again.
    await must(patch(coach, 'sessions', target_session_id, { status: 'cancelled' }));
    // An event is cut into half-hour pieces: 60 minutes from 13:45 become 13:45 and 14:15, each
    // 0.5 hours. The workout at 18:00 stays whole, its 45 minutes given as 0.75.
    await add(coach, 'coach_events', { ...own, time: '13:45', duration_min: 60 });
    // An event that allows booking takes no time away, so 16:00 is absent from both lists.
    await add(coach, 'coach_events', { ...own, time: '16:00', duration_min: 60, allow_booking: true });
    // A time that can't be read as a clock time is left out, and must not make the whole list
    // fail.
    await add(coach, 'coach_events', { ...own, time: 'полдень', duration_min: 60 });
    await add(coach, 'coach_workouts', { ...own, time: '18:00', duration_min: 45, status: 'planned', content: {} });
    await add(coach, 'coach_leave_periods', { coach_id: coach.id, start_date: day(6), end_date: day(30) });

    // Object.values depends on the order of the returned keys: date, start, hours. A day of leave
    // has neither start nor length.
    expect((await list(client, 'list_busy_slots', WEEK)).map(Object.values)).toEqual([
      [day(3), '10:00', 1.5],
      [day(3), '13:45', 0.5],
      [day(3), '14:15', 0.5],
      [day(3), '18:00', 0.75],
      [day(6), null, null],
      [day(7), null, null],
    ]);
    // Only the coach's own events and workouts belong here, so the client sessions at 10:00 and
    // the days of leave are missing.
    expect((await list(client, 'list_event_slots', WEEK)).map(({ start_time }) => start_time)).toEqual([
      '13:45',
      '14:15',
      '18:00',
    ]);
    expect(await statusOf(client.rpc('list_busy_slots', { ...WEEK, p_to: day(401) }))).toBe(400);
  });

  test('a client watches 30 times at most, not counting those long past', async () => {
    const [, client] = await make.coachWithClient(backend());
    const watch = (offset: number) => ({
      id: randomUUID(),
      ...client.card,
      slot_date: day(offset),
      start_time: '10:00',
      end_time: '11:00',
    });
    // This past watch must not use up a place: with the 30 that follow there are 31 rows, and
    // still all are accepted.
    await must(insert(client, 'client_slot_watches', watch(-5)));
    // All 30 go in as one insert, for days 0 to 29, so the limit has to hold for many rows at
    // once. The next single one is refused.
    await must(
      insert(
        client,
        'client_slot_watches',
        Array.from({ length: 30 }, (_, offset) => watch(offset)),
      ),
    );
    expect(await statusOf(insert(client, 'client_slot_watches', watch(31)))).toBe(400);
  });

  // The common scene for joining: the host has a two-hour session on day 3 at 10:00, the coach
  // allows shared slots, and the asker looks for a time between 09:00 and 12:00. The window limits
  // the start of a session, both ends included.
  async function pairScene() {
    const [coach, asker] = await make.coachWithClient(backend());
    // The card carries the coach's own label, while partners are later shown 'Борис'. The label
    // must not reach another client.
    const host = await make.newClient(backend(), coach, { name: 'Должник' }, 'Борис Ким');
    await must(upsert(coach, 'trainer_regulation', { coach_id: coach.id, shared_slots: true }));
    const session = await make.newSession(coach, host.card, { duration_hours: 2 });
    const ask = (p_start = '09:00') => asker.rpc('join_request_create', { p_date: day(3), p_start, p_end: '12:00' });
    // Answers the same invite twice and returns both results, so each caller also checks that a
    // repeated answer changes nothing.
    const answer = async (p_yes: boolean) => {
      const args = { p_invite: await firstId(list(host, 'my_join_invites')), p_yes };
      return [await call(host, 'join_invite_answer', args), await call(host, 'join_invite_answer', args)];
    };
    const shown = async () => (await list(asker, 'my_join_requests')).map(({ status }) => status);
    return { coach, asker, host, session, ask, answer, shown };
  }

  test('only a lone session of a willing, linked client can be joined', async () => {
    const { coach, asker, host } = await pairScene();
    // Each of these sessions breaks one condition, at an hour of its own, so a wrongly offered
    // hour points at the rule that failed.
    const booked = async (time: string, fields: Row) =>
      make.newSession(coach, (await make.newClient(backend(), coach, fields)).card, { time });
    await booked('11:00', { join_open: false });
    await booked('12:00', { payer_client_id: host.card.client_id });
    // This card has no account behind it, so there is nobody who could be asked.
    await make.newSession(coach, await make.newCard(coach), { time: '13:00' });
    // Two clients already train at 14:00, so neither session is a lone one.
    for (const card of [host.card, asker.card]) await make.newSession(coach, card, { time: '14:00' });
    await make.newSession(coach, host.card, {
      time: '15:00',
      contract_id: await make.newContract(coach, host.card, { pair_client_id: asker.card.client_id }),
    });
    // A session only four and a half hours away is too soon to be offered. The date and time are
    // cut from the UTC text: '2026-03-05T16:30:00.000Z' gives '2026-03-05' and '16:30'.
    const soon = new Date(Date.now() + 4.5 * 3_600_000).toISOString();
    await make.newSession(coach, host.card, { date: soon.slice(0, 10), time: soon.slice(11, 16) });

    const offered = () => list(asker, 'list_joinable_slots', WEEK);
    // So far he has only the pair package, and its other client would have to come along.
    expect(await offered()).toEqual([]);
    // With a package of his own the asker is offered exactly one slot, the host's plain session at
    // 10:00.
    await make.newContract(coach, asker.card);
    expect(await offered()).toEqual([{ slot_date: day(3), start_time: '10:00' }]);
    await must(upsert(coach, 'trainer_regulation', { coach_id: coach.id, shared_slots: false }));
    expect(await offered()).toEqual([]);
  });

  test('a yes becomes a booking request, and its confirmation a shared session for both', async () => {
    const { coach, asker, host, session, ask, answer, shown } = await pairScene();
    // The host's session starts at 10:00, before this window opens.
    expect(await refusal(ask('10:30'))).toContain('нет подходящего времени');
    const p_request = (await must(ask())).body;
    expect(await refusal(ask())).toContain('уже ждём ответа');
    expect(await list(host, 'my_join_invites')).toMatchObject([{ requester_name: 'Анна', duration_hours: 2 }]);
    expect(await answer(true)).toEqual(['agreed', 'agreed']);
    expect(await shown()).toEqual(['agreed']);

    // The host's yes has created this request in the asker's name, with the start and length of
    // the host's session.
    const id = await firstId(read(asker, 'booking_requests?requested_time=eq.10:00&duration_hours=eq.2'));
    // The guest's session takes the id of the booking request, and the confirmation then links the
    // two.
    await make.newSession(coach, asker.card, { id, status: 'done' });
    await must(patch(coach, 'booking_requests', id, { status: 'confirmed', session_id: id }));
    expect(await shown()).toEqual(['confirmed']);
    expect(await statusOf(asker.rpc('join_request_withdraw', { p_request }))).toBe(400);
    // Each side sees his own session and whether the other has done his. Only the guest's is done,
    // so partner_done is false for him and true for the host.
    expect(await call(asker, 'my_rewards')).toMatchObject({
      shared: [{ session_id: id, partner_name: 'Борис', partner_done: false }],
    });
    expect(await call(host, 'my_rewards')).toMatchObject({
      shared: [{ session_id: session, partner_name: 'Анна', partner_done: true }],
    });
    // The join request outlives the asker's account. Its row says 'agreed', although he was last
    // shown 'confirmed'.
    await call(asker, 'delete_my_account');
    expect(await read(coach, 'join_requests')).toMatchObject([
      { status: 'agreed', booking_request_id: id, partner_session_id: session },
    ]);
  });

  test('two train together only while both sessions stand at one time', async () => {
    const { coach, asker, host, session, ask, answer, shown } = await pairScene();
    await must(ask());
    await answer(true);
    const move = (id: string, fields: Row) => must(patch(coach, 'sessions', id, fields));
    // A moved session doesn't end the agreement for good: once it is back at 10:00, the request
    // shows 'agreed' again.
    await move(session, { time: '17:00' });
    expect(await shown()).toEqual(['failed']);
    await move(session, { time: '10:00' });
    expect(await shown()).toEqual(['agreed']);

    const id = await firstId(read(asker, 'booking_requests'));
    await make.newSession(coach, asker.card, { id });
    await must(patch(coach, 'booking_requests', id, { status: 'confirmed', session_id: id }));
    const rewards = () => Promise.all([asker, host].map((user) => call(user, 'my_rewards')));
    // toMatchObject compares the length of arrays, so [{}] means exactly one shared session and []
    // means none.
    expect([await shown(), await rewards()]).toMatchObject([['confirmed'], [{ shared: [{}] }, { shared: [{}] }]]);
    await move(session, { date: day(4) });
    expect([await shown(), await rewards()]).toMatchObject([['failed'], [{ shared: [] }, { shared: [] }]]);
    // Once the guest's session has followed to day 4 the two stand together again, and the request
    // shows the new date.
    await move(id, { date: day(4) });
    expect(await list(asker, 'my_join_requests')).toMatchObject([{ status: 'confirmed', slot_date: day(4) }]);
    await move(id, { status: 'cancelled' });
    expect(await shown()).toEqual(['failed']);
  });

  test('the yes of a host is his own: it does not pass on with his session, nor is the guest replaced', async () => {
    const { coach, asker, host, session, ask, answer, shown } = await pairScene();
    await must(ask());
    await answer(true);
    const other = await make.newCard(coach, { name: 'Вера' });
    const give = (id: string, { client_id }: Row) => must(patch(coach, 'sessions', id, { client_id }));
    const joined = async () => (await read(coach, 'join_requests'))[0]?.['partner_session_id'];
    // The session now belongs to somebody who never agreed, so the link is emptied. Giving it back
    // to the host restores link and agreement.
    await give(session, other);
    expect([await joined(), await shown()]).toEqual([null, ['failed']]);
    await give(session, host.card);
    expect([await joined(), await shown()]).toEqual([session, ['agreed']]);

    const id = await firstId(read(asker, 'booking_requests'));
    await make.newSession(coach, asker.card, { id });
    await must(patch(coach, 'booking_requests', id, { status: 'confirmed', session_id: id }));
    // A merge is different from a handover: the host's card becomes part of the kept one, so his
    // yes goes along with it.
    await call(coach, 'merge_clients', { p_keep: other.client_id, p_merge: host.card.client_id });
    expect([await joined(), await shown()]).toEqual([session, ['confirmed']]);
    await give(id, other);
    expect(await shown()).toEqual(['failed']);
  });

  test('a request fails with a no or with a moved session, and is not made twice', async () => {
    const { coach, host, ask, answer, shown } = await pairScene();
    await must(ask());
    expect(await answer(false)).toEqual(['declined', 'declined']);
    expect(await refusal(ask())).toContain('уже просились');
    // The first session can't be asked for again after the no. This one starts at 12:00, the last
    // start in the window, and makes a second request possible.
    const later = await make.newSession(coach, host.card, { time: '12:00' });
    await must(ask());
    await must(patch(coach, 'sessions', later, { time: '17:00' }));
    // The refused request and the one whose session moved look alike to the asker: he sees
    // 'failed' and not that the host said no.
    expect(await shown()).toEqual(['failed', 'failed']);
  });

  test('nobody is asked for an archived or deleted client, nor for one who has left meanwhile', async () => {
    const { coach, asker, host, ask } = await pairScene();
    await must(ask());
    const askedOnceHeIs = async (status: string) => {
      await must(patch(coach, 'clients', asker.card.client_id, { status }));
      return (await list(host, 'my_join_invites')).length;
    };
    expect(await askedOnceHeIs('deleted')).toBe(0);
    expect(await askedOnceHeIs('active')).toBe(1);
    expect(await askedOnceHeIs('archived')).toBe(0);
    // From here on the asker belongs to another coach, so even an active card with the old one
    // brings no invite.
    await call(asker, 'switch_coach', make.application(await make.newInvite(await make.newCoach(backend()))));
    expect(await askedOnceHeIs('active')).toBe(0);
  });

  test('a withdrawal takes the booking request along and is told to the host once', async () => {
    const { coach, asker, host, ask, answer } = await pairScene();
    const p_request = (await must(ask())).body;
    await answer(true);
    // The repeat must not produce a second notice: one call to join_withdrawn_seen has to leave
    // the host's list empty.
    for (const _repeat of [1, 2]) await call(asker, 'join_request_withdraw', { p_request });
    expect(await read(coach, 'booking_requests')).toMatchObject([{ status: 'withdrawn' }]);
    await call(host, 'join_withdrawn_seen', { p_invite: await firstId(list(host, 'my_join_withdrawn')) });
    expect(await list(host, 'my_join_withdrawn')).toEqual([]);
  });

  test('partners see each other’s time as far as allowed, and keep shared events when they part', async () => {
    const [one, client] = await make.coachWithClient(backend());
    const [other, third] = [await make.newCoach(backend(), 'Ирина'), await make.newCoach(backend())];
    const invite = async (from: TestUser, to: TestUser) =>
      refusal(from.rpc('partner_invite', { p_code: await call(to, 'partner_my_code') }));
    expect(await refusal(one.rpc('partner_invite', { p_code: 'X' }))).toMatch(/code_not_found$/);
    expect(await invite(one, one)).toMatch(/own_code$/);
    await invite(third, other);
    // The other coach still has an open invitation from the third, and that blocks a new one until
    // it expires.
    expect(await invite(one, other)).toMatch(/partner_busy$/);
    const stale = await firstId(list(other, 'partner_status'));
    await backend().sql('update partner_links set expires_at = now() where id = $1', [stale]);
    expect(await refusal(other.rpc('partner_respond', { p_id: stale, p_accept: true }))).toMatch(/expired$/);
    expect(await invite(one, other)).toBe('204');

    const p_id = await firstId(list(one, 'partner_status'));
    await make.newSession(other, await make.newCard(other, { name: 'Вера' }));
    expect(await list(one, 'partner_schedule', WEEK)).toEqual([]);
    // The one who sent the invitation can't accept it himself.
    expect(await refusal(one.rpc('partner_respond', { p_id, p_accept: true }))).toMatch(/not_found$/);
    await call(other, 'partner_respond', { p_id, p_accept: true });
    const event = { coach_id: other.id, date: day(3), duration_min: 30 };
    await add(other, 'coach_events', { ...event, time: '11:00', title: 'Врач' });
    await add(other, 'coach_events', { ...event, time: '12:00', title: 'Семинар', shared_id: randomUUID() });
    await add(other, 'coach_availability', { coach_id: other.id, weekday: 1, start_time: '09:00', end_time: '24:00' });

    expect(await list(one, 'partner_hours')).toEqual([{ weekday: 1, start_time: '09:00', end_time: '24:00' }]);
    // Showing one's own names reveals nothing of the partner's: client_name stays null until the
    // other coach has switched it on too.
    await call(one, 'partner_set_show_names', { p_show: true });
    expect(await list(one, 'partner_schedule', WEEK)).toMatchObject([
      { kind: 'session', duration_min: 60, client_name: null },
      { kind: 'event', title: null, shared: false },
      { kind: 'event', title: 'Семинар', shared: true },
    ]);
    await call(other, 'partner_set_show_names', { p_show: true });
    expect((await list(one, 'partner_schedule', WEEK))[0]).toMatchObject({ client_name: 'Вера' });
    // The shared event also takes time from this coach's clients, while the partner's session and
    // private event do not.
    expect(await list(client, 'list_busy_slots', WEEK)).toMatchObject([{ start_time: '12:00' }]);

    expect(await refusal(third.rpc('partner_end', { p_id }))).toMatch(/not_found$/);
    await call(other, 'partner_end', { p_id });
    expect(await list(one, 'partner_schedule', WEEK)).toEqual([]);
    // After the parting each coach keeps the shared event as his own, without the link.
    expect(await read(one, 'coach_events')).toMatchObject([{ title: 'Семинар', shared_id: null }]);
    expect(await read(other, 'coach_events?partner_link_id=is.null')).toHaveLength(2);
  });
});
