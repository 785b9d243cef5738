/** What only a client may write comes back after a reset, and gives the coach no way to speak for him. */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import type { Requester, Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, insert, list, must, NOW, patch, read, statusOf } from './support/steps';

const CLIENT_TABLES = [
  'workout_messages',
  'booking_requests',
  'payment_claims',
  'package_purchases',
  'program_purchases',
  'friend_requests',
] as const;
/**
 * Derived from the list, so a table added there also needs an entry in the alterations below
 * before the types agree.
 */
type ClientTable = (typeof CLIENT_TABLES)[number];

const OFFER = { counter_date: day(4), counter_time: '12:00' };

/**
 * Answers with the number of rows that came back. Rows left out are not an error, which is why the
 * tests compare counts.
 */
const restore = (user: Requester, p_table: string, ...p_rows: Row[]) =>
  call(user, 'restore_client_rows', { p_table, p_rows });

onBothEngines((backend) => {
  /** One row of each table, written by those who may. */
  async function gym() {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const { card } = client;
    // A second card of the same coach, needed to merge cards and to try rows under the wrong one.
    const other = await make.newCard(coach);
    const session_id = await make.newSession(coach, card);
    const program_id = await make.newProgramOnSale(coach, 900);
    // Has to come before the program purchase, which is paid from this money.
    await make.newPayment(coach, card, 50_000);
    await add(client, 'workout_messages', {
      ...card,
      session_id,
      author: 'client',
      body: 'Болит колено',
      created_at: NOW,
    });
    const booking = await make.newBooking(client, { duration_hours: 1 });
    await add(client, 'payment_claims', { ...card, amount: '1500.50', paid_on: day(0) });
    await add(client, 'package_purchases', { ...card, variant_id: await make.newPackage(coach) });
    const purchase = await add(client, 'program_purchases', { ...card, program_id });
    const friend = await backend().signUp('client');
    await call(friend, 'friend_request', make.application(await call(client, 'friend_code')));

    /** Gives the rows as they were. The coach's own rows are back, but for the price list and the money. */
    async function reset() {
      const file = new Map<string, readonly Row[]>();
      const own = ['clients', 'programs', 'sessions'];
      // Everything is read before the reset, since afterwards there is nothing left to copy.
      for (const table of [...own, ...CLIENT_TABLES]) file.set(table, await read(coach, table));
      await call(coach, 'reset_coach_data');
      // Cards go in before the sessions that refer to them. The client's tables stay empty,
      // because bringing them back is what each test does itself.
      for (const table of own) await must(insert(coach, table, file.get(table) ?? []));
      return (table: ClientTable): Row => file.get(table)?.[0] ?? {};
    }
    return { coach, client, friend, other, booking, purchase, reset };
  }
  type Gym = Awaited<ReturnType<typeof gym>>;

  test('erased rows come back once and unnoticed, also after a second reset', async () => {
    const { coach, client, friend, reset } = await gym();
    let erased = await reset();
    // What is kept about erased rows must not show their text, names or sums, although it is
    // enough to recognise the real rows later.
    expect(JSON.stringify(await backend().sql('select * from erased_rows'))).not.toMatch(/колено|Анна|Сила|1500\.5/);
    // Once before they are back, and once after.
    await reset();
    // The first round restores after two resets in a row, using the copy from before the first, as
    // the second found no client rows to read. The second round starts from a reset of rows that
    // had already been restored once.
    for (const round of [1, 2]) {
      const journal = await backend().sql('select id from change_log order by id');
      for (const table of CLIENT_TABLES) {
        // The same row given twice in one call counts once, and a further call adds nothing.
        expect(await restore(coach, table, erased(table), erased(table)), table).toBe(1);
        expect(await restore(coach, table, erased(table))).toBe(0);
        // The price list was not put back, so the purchase returns without its link to the
        // variant. For the other tables this is false, and spreading false adds nothing.
        const withoutTarget = table === 'package_purchases' && { variant_id: null };
        expect(await read(coach, table)).toEqual([{ ...erased(table), ...withoutTarget }]);
      }
      // Restoring writes nothing to the change log, otherwise every recovery would look like new
      // activity by the client.
      expect(await backend().sql('select id from change_log order by id')).toEqual(journal);
      if (round === 1) erased = await reset();
    }

    // The request that came back still works as a real one: accepting it gives the friend his
    // card.
    await call(coach, 'accept_friend_request', { p_id: erased('friend_requests')['id'] });
    expect(await list(friend, 'my_client_card')).toHaveLength(1);
    // The client has his card again, and what he deletes now stays deleted.
    await must(client.rest('DELETE', `payment_claims?id=eq.${erased('payment_claims')['id']}`));
    await restore(coach, 'payment_claims', erased('payment_claims'));
    expect(await read(coach, 'payment_claims')).toEqual([]);
  });

  test('a row that a merge had moved comes back on either card, and once', async () => {
    const { coach, client, other, reset } = await gym();
    // Taken before the merge, so it names the client's own card; the copy made by reset names the
    // other one. Both versions have the same id.
    const [unmerged] = await read(coach, 'payment_claims');
    await call(coach, 'merge_clients', { p_keep: other.client_id, p_merge: client.card.client_id });
    const merged = (await reset())('payment_claims');
    expect(merged).toMatchObject(other);
    // The merge had removed this card, so the reset could not bring it back. Without it the
    // unmerged version would have no card to return to.
    await must(insert(coach, 'clients', { id: client.card.client_id, coach_id: coach.id, name: 'Анна' }));

    // Three versions of one row: one with a changed amount, one from before the merge and one from
    // after it. The changed one is passed over, the next one is taken, and the last finds its
    // place filled.
    expect(await restore(coach, 'payment_claims', { ...unmerged, amount: 1 }, unmerged ?? {}, merged)).toBe(1);
    expect(await read(client, 'payment_claims')).toEqual([unmerged]);
    await must(client.rest('DELETE', `payment_claims?id=eq.${merged['id']}`));
    // After the client has deleted the row, neither version brings it back.
    expect(await restore(coach, 'payment_claims', merged, unmerged ?? {})).toBe(0);
  });

  test('what goes with a session, or with a card that has no history, comes back with it', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const session_id = await make.newSession(coach, client.card);
    await add(client, 'workout_messages', { ...client.card, session_id, author: 'client', created_at: NOW });
    await make.newBooking(client);
    await add(client, 'payment_claims', { ...client.card, amount: 1500, paid_on: day(0) });
    const tables = ['clients', 'sessions', 'workout_messages', 'booking_requests', 'payment_claims'];
    const file = await Promise.all(tables.map((table) => read(coach, table)));

    // Each of the five tables holds one row. Deleting the session takes its message along and
    // leaves 3; deleting the card takes everything.
    for (const [procedure, args, left] of [
      ['delete_sessions', { p_sessions: [session_id], p_seen: [] }, 3],
      ['delete_clients', { p_clients: [client.card.client_id], p_seen: [session_id] }, 0],
    ] as const) {
      expect(await call(coach, procedure, args)).toEqual([]);
      expect((await Promise.all(tables.map((table) => read(coach, table)))).flat()).toHaveLength(left);
      for (const [i, table] of tables.entries()) {
        // The first two tables are the coach's own and are simply inserted. After the first round
        // the card still exists, so its insert may be refused, and the answer is deliberately not
        // checked.
        if (i > 1) await restore(coach, table, ...(file[i] ?? []));
        else await insert(coach, table, file[i] ?? []);
      }
      expect(await Promise.all(tables.map((table) => read(coach, table)))).toEqual(file);
    }
  });

  test('a card that comes back after a reset has what its client had set on it', async () => {
    const { coach, client } = await gym();
    const p_client_id = client.card.client_id;
    const friend_code = await call(client, 'friend_code');
    await call(client, 'set_my_join_open', { p_client_id, p_open: false });
    await call(client, 'set_my_rebook_reminder', { p_client_id, p_enabled: true });
    await call(coach, 'reset_coach_data');
    // Names only the id, coach, name and initials. The friend code and the two settings expected
    // below can therefore come only from what was kept at the reset.
    await must(insert(coach, 'clients', { id: p_client_id, coach_id: coach.id, name: 'Анна', initials: 'А' }));
    expect(await read(coach, 'clients')).toMatchObject([{ friend_code, join_open: false, rebook_reminder: true }]);
  });

  test('a forged, altered or unreadable row is left out, and holds up no other', async () => {
    const { coach, other, reset } = await gym();
    const erased = await reset();
    // A real session of the same coach, but on another card, so the altered message refers to
    // something that exists.
    const otherSession = await make.newSession(coach, other);
    // The values are mostly ones the column could really hold, so a row has to be left out because
    // it differs from the erased one and not just because it is malformed.
    const alterations: Record<ClientTable, Row> = {
      workout_messages: { body: 'Всё отлично', session_id: otherSession, exercise_snapshot: { name: 'Жим' } },
      booking_requests: { kind: 'cancel', requested_time: '11:00', duration_hours: 2, status: 'withdrawn' },
      payment_claims: { amount: 1500, paid_on: day(1), receipt_path: '../x', status: 'other' },
      package_purchases: { price: 9000, sessions_count: 1, expiry_days: 0, variant_name: 'Один' },
      program_purchases: { price: 0, program_name: 'Масса', status: null },
      friend_requests: { name: 'Игорь', was_client: true },
    };
    for (const table of CLIENT_TABLES) {
      const changes = { id: randomUUID(), created_at: 'вчера?', ...alterations[table] };
      // A friend request belongs to no card yet, so there is none to move it to.
      const moved = table === 'friend_requests' ? [] : [{ ...erased(table), ...other }];
      // One row per changed column with everything else genuine. A column that was not compared
      // would let its row through and raise the count above 0.
      const altered = Object.entries(changes).map(([column, value]) => ({ ...erased(table), [column]: value }));
      expect(await restore(coach, table, ...moved, ...altered), table).toBe(0);
      // The genuine row comes last, behind all the altered ones, including one whose created_at is
      // no date. It must still get through alone.
      expect(await restore(coach, table, ...altered, erased(table)), table).toBe(1);
    }
  });

  test('only the coach who erased a row brings it back, and only under his own card', async () => {
    const { coach, client, reset } = await gym();
    const claim = (await reset())('payment_claims');
    const asked = (user: Requester, p_table: string) => user.rpc('restore_client_rows', { p_table, p_rows: [claim] });
    // Refused with 403 even though the claim is the client's own: restoring is for the coach. The
    // same goes below for a table that clients do not write.
    expect(await statusOf(asked(client, 'payment_claims'))).toBe(403);
    expect(await statusOf(asked(coach, 'payments'))).toBe(403);

    // Removes the card again, so that its id can be taken once the client's account is gone.
    await call(coach, 'reset_coach_data');
    const thief = await make.newCoach(backend());
    // While an account waits for the card, nobody else may take its id.
    await call(client, 'delete_my_account');
    await must(insert(thief, 'clients', { id: client.card.client_id, coach_id: thief.id, name: 'Чужая' }));
    // The other coach now has a card with this id but never erased the claim; the first coach
    // erased it but no longer has the card. Neither gets it back, whichever coach_id the row
    // names.
    for (const user of [thief, coach]) {
      expect(await restore(user, 'payment_claims', claim, { ...claim, coach_id: thief.id })).toBe(0);
    }
  });

  const withdraw = ({ client, booking }: Gym) =>
    must(patch(client, 'booking_requests', booking, { status: 'withdrawn' }));
  // A yes takes two steps in this order: the coach makes a counter-offer, then the client accepts
  // it.
  async function agree({ coach, client, booking }: Gym) {
    await must(patch(coach, 'booking_requests', booking, { status: 'countered', ...OFFER }));
    await call(client, 'accept_counter_offer', { p_request: booking });
  }
  const refund = ({ coach, purchase }: Gym) => call(coach, 'refund_program_purchase', { p_purchase: purchase });
  const decline = async ({ coach }: Gym) =>
    call(coach, 'decline_friend_request', { p_id: (await read(coach, 'friend_requests'))[0]?.['id'] });
  const wait = async () => {};

  // Each case gives what happens before the reset, what the file then claims and what must come
  // back. A yes that the client never gave returns as an open offer, and a yes to 12:00 stays at
  // 12:00 though the file says 06:00. The coach's own confirmation on top of a real yes is taken
  // from the file.
  test.for<[string, (gym: Gym) => Promise<unknown>, ClientTable, Row, Row]>([
    ['a withdrawal', withdraw, 'booking_requests', { status: 'confirmed' }, { status: 'withdrawn' }],
    ['a yes never given', wait, 'booking_requests', { status: 'accepted', ...OFFER }, { status: 'countered' }],
    ['a yes to another offer', agree, 'booking_requests', { counter_time: '06:00' }, { status: 'accepted', ...OFFER }],
    ['a yes that he has answered', agree, 'booking_requests', { status: 'confirmed' }, { status: 'confirmed' }],
    ['a refund', refund, 'program_purchases', { status: 'active' }, { status: 'refunded' }],
    ['a declined friend', decline, 'friend_requests', { status: 'pending' }, { status: 'declined' }],
  ])('the file does not overrule %s', async ([, happen, table, inFile, restored]) => {
    const scene = await gym();
    await happen(scene);
    await restore(scene.coach, table, { ...(await scene.reset())(table), ...inFile });
    expect(await read(scene.coach, table)).toMatchObject([restored]);
  });

  const CONFIRMED = { status: 'confirmed', resolved_at: NOW };

  // Each case gives the changes in an older file, what happens after it is restored, the changes
  // in a newer file and the expected row. The coach's own steps are taken over: an answer, a
  // refund, a read mark. A yes or a withdrawal is the client's to give, so the file cannot add
  // one. With another amount even the confirmation is ignored, and an answer already given is not
  // undone.
  test.for<[string, ClientTable, Row, (gym: Gym) => Promise<unknown>, Row, Row[]]>([
    ['an answer', 'payment_claims', { status: 'pending' }, wait, CONFIRMED, [CONFIRMED]],
    ['a refund', 'program_purchases', {}, wait, { status: 'refunded' }, [{ status: 'refunded' }]],
    ['a mark', 'workout_messages', {}, wait, { read_at: NOW }, [{ read_at: NOW }]],
    [
      'no other amount',
      'payment_claims',
      {},
      wait,
      { ...CONFIRMED, amount: 9 },
      [{ status: 'pending', amount: 1500.5 }],
    ],
    ['no yes to an offer', 'booking_requests', {}, wait, { status: 'accepted', ...OFFER }, [{ status: 'countered' }]],
    ['no withdrawal', 'booking_requests', {}, wait, { status: 'withdrawn' }, [{ status: 'pending' }]],
    ['no answer to what is withdrawn', 'booking_requests', {}, withdraw, CONFIRMED, [{ status: 'withdrawn' }]],
    ['no other answer than was given', 'booking_requests', CONFIRMED, wait, { status: 'pending' }, [CONFIRMED]],
  ])('a row that is back takes from a newer file %s', async ([, table, older, happen, newer, expected]) => {
    const scene = await gym();
    const erased = (await scene.reset())(table);
    expect(await restore(scene.coach, table, { ...erased, ...older })).toBe(1);
    await happen(scene);
    // The row is already there, so this call can only update it. The stored row is compared, not
    // the count.
    await restore(scene.coach, table, { ...erased, ...newer });
    expect(await read(scene.coach, table)).toMatchObject(expected);
  });

  test('no file answers what was never erased', async () => {
    const { coach } = await gym();
    const [claim] = await read(coach, 'payment_claims');
    // The claim is still in place and was never erased, so a file that calls it confirmed changes
    // nothing. The coach has to answer it in the usual way.
    expect(await restore(coach, 'payment_claims', { ...claim, ...CONFIRMED })).toBe(0);
    expect(await read(coach, 'payment_claims')).toEqual([claim]);
  });

  test('a workout of his own needs no proof, but a card of this coach, and replaces none that is there', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { self_workouts: true });
    const thief = await make.newCoach(backend());
    const workout = { id: randomUUID(), ...client.card, date: day(0), exercises: [{ name: 'Жим' }], updated_at: NOW };
    expect(await restore(thief, 'client_workouts', workout)).toBe(0);
    // This id was never stored, yet the workout is accepted, because the card belongs to this
    // coach. The second row has the same id and does not replace the first, and the third, with
    // only a date, is left out.
    expect(await restore(coach, 'client_workouts', workout, { ...workout, exercises: [] }, { date: day(1) })).toBe(1);
    expect(await read(client, 'client_workouts')).toMatchObject([workout]);
  });

  test('a friend who has gone to another coach meanwhile asks no longer', async () => {
    const { coach, friend, reset } = await gym();
    const erased = await reset();
    // Happens between the reset and the restoring: by then the friend is another coach's client,
    // so his old request must not appear again.
    await call(friend, 'redeem_invite', make.application(await make.newInvite(await make.newCoach(backend()))));
    expect(await restore(coach, 'friend_requests', erased('friend_requests'))).toBe(0);
  });
});
