/*
 * Lets two requests overlap on PostgreSQL and checks that they end in one consistent state.
 * Usually two functions go to backend().race, which gives the answers in argument order, and the
 * expectations count on the first one getting its way. Functions are passed instead of promises so
 * that neither request starts while the data is still being prepared. Where the overlap has to
 * fall inside a single request, a trigger from pauseAfter or an open transaction holds it there.
 */
import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { readSchemaFiles } from '../local/schemaFiles';
import type { Answer, Row } from '../local/testRequests';
import { onPostgres } from './support/engines';
import * as make from './support/people';
import { add, call, day, firstId, insert, list, must, patch, read, refusal, upsert } from './support/steps';

const statuses = (answers: readonly Answer[]) => answers.map(({ status }) => status);

onPostgres((backend) => {
  test('two people redeem one personal invite: one wins', async () => {
    const coach = await make.newCoach(backend());
    // The invite is bound to an existing card, and both users send the same code, so they compete
    // for one place.
    const args = make.application(await make.newInvite(coach, await make.newCard(coach)));
    const [first, second] = [await backend().signUp('client'), await backend().signUp('client')];
    const answers = await backend().race(
      () => first.rpc('redeem_invite', args),
      () => second.rpc('redeem_invite', args),
    );
    // The loser is refused with 400, and the card has exactly one account, that of the first.
    expect(statuses(answers)).toEqual([200, 400]);
    expect(await read(coach, 'client_accounts')).toMatchObject([{ user_id: first.id, status: 'active' }]);
  });

  test('one person redeems two general links of a coach: one card', async () => {
    const coach = await make.newCoach(backend());
    const user = await backend().signUp('client');
    // Returns a function, so both invites are already created when the race begins.
    const redeem = (code: string) => () => user.rpc('redeem_invite', make.application(code));
    const [first, second] = await backend().race(
      redeem(await make.newInvite(coach)),
      redeem(await make.newInvite(coach)),
    );
    // The second link is not refused: it answers with the same body as the first, and the coach
    // has one card, not two.
    expect(second.body).toBe(first.body);
    expect(await read(coach, 'clients')).toHaveLength(1);
  });

  // The client has paid 1500 and each program costs 1000. One purchase leaves 500; a second would
  // leave -500. The same program again is a conflict, 409, while a different one is refused with
  // 400 for lack of money.
  test.for([
    ['the same program', true, 409],
    ['two programs from money for one', false, 400],
  ] as const)('two devices buy %s: never a debt', async ([, same, status]) => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    await make.newPayment(coach, client.card, 1500);
    const buy = (program_id: string) => () =>
      insert(client, 'program_purchases', { id: randomUUID(), ...client.card, program_id });
    const program = await make.newProgramOnSale(coach, 1000);
    const answers = await backend().race(buy(program), buy(same ? program : await make.newProgramOnSale(coach, 1000)));
    expect(statuses(answers)).toEqual([201, status]);
  });

  test('a purchase that crosses the end of its twin does not get in on the buyer’s own terms', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    await make.newPayment(coach, client.card, 1000);
    const program = { ...client.card, program_id: await make.newProgramOnSale(coach, 1000) };
    const p_purchase = await add(client, 'program_purchases', program);
    // While the first purchase is being refunded, the client inserts the same program again and
    // names his own price of -5000. Whether or not that insert gets in, no row may end up with a
    // price other than the 1000 set by the coach.
    await backend().race(
      () => coach.rpc('refund_program_purchase', { p_purchase }),
      () => insert(client, 'program_purchases', { id: randomUUID(), ...program, price: -5000 }),
    );
    expect(await read(coach, 'program_purchases?price=neq.1000')).toEqual([]);

    const variant_id = await make.newPackage(coach, {}, { visible_to_clients: false });
    // The same crossing for packages: the new row reuses the id of the one being deleted, but
    // names a variant hidden from clients. It must not slip in as a repeat of a row that is just
    // disappearing, so no purchase is left at all.
    const id = await add(client, 'package_purchases', { ...client.card, variant_id: await make.newPackage(coach) });
    await backend().race(
      () => client.rest('DELETE', `package_purchases?id=eq.${id}`),
      () => insert(client, 'package_purchases', { id, ...client.card, variant_id }),
    );
    expect(await read(coach, 'package_purchases')).toEqual([]);
  });

  test.for(['confirmed', 'withdrawn'])('confirmation and withdrawal cross: %s came first and stays', async (first) => {
    const [coach, client] = await make.coachWithClient(backend());
    const id = await make.newBooking(client);
    const confirm = () => patch(coach, 'booking_requests', id, { status: 'confirmed' });
    const withdraw = () => patch(client, 'booking_requests', id, { status: 'withdrawn' });
    // The title names the winner, so that request goes first. In both orders the later one gets
    // the same refusal and the status stays as the winner set it.
    const [, late] = await (first === 'confirmed'
      ? backend().race(confirm, withdraw)
      : backend().race(withdraw, confirm));
    expect(await refusal(late)).toBe('400 Заявка уже решена');
    expect(await read(coach, 'booking_requests')).toMatchObject([{ status: first }]);
  });

  test('a claim is confirmed while it is confirmed again, or taken back: one payment', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const newClaim = () => add(client, 'payment_claims', { ...client.card, amount: 500, paid_on: day(0) });
    const confirm = (p_claim: string) => () => coach.rpc('confirm_payment_claim', { p_claim, p_contract: null });
    const [twice, takenBack] = [await newClaim(), await newClaim()];
    const [first, second] = await backend().race(confirm(twice), confirm(twice));
    // Confirming again is no error: the second call answers with the same rows as the first, so a
    // device that repeats its request sees the payment already made.
    expect(second.rows).toEqual(first.rows);

    // Asks for the deleted rows in the answer. Deleting nothing is no error in itself, so only the
    // empty list shows that the claim was already confirmed and stayed.
    const takeBack = () =>
      client.rest('DELETE', `payment_claims?id=eq.${takenBack}`, undefined, { prefer: 'return=representation' });
    expect((await backend().race(confirm(takenBack), takeBack))[1].body).toEqual([]);
    // Two claims give two payments, although three confirmations were sent.
    expect(await read(coach, 'payments')).toHaveLength(2);
  });

  test('two devices of the coach confirm one purchase: one package is issued', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const p_purchase = await add(client, 'package_purchases', {
      ...client.card,
      variant_id: await make.newPackage(coach),
    });
    // Each call proposes a new contract id, as two devices would. The second therefore cannot pass
    // as a repeat of the first and is refused.
    const confirm = () => coach.rpc('confirm_package_purchase', { p_purchase, p_contract: randomUUID() });
    expect(statuses(await backend().race(confirm, confirm))).toEqual([200, 400]);
  });

  test.for(['two hosts say yes to one asker', 'one host says yes to two askers'])('%s: one pair', async (title) => {
    const [coach, host] = await make.coachWithClient(backend());
    const [asker, third] = [await make.newClient(backend(), coach), await make.newClient(backend(), coach)];
    const twoHosts = title.startsWith('two');
    await must(upsert(coach, 'trainer_regulation', { coach_id: coach.id, shared_slots: true }));
    await make.newSession(coach, host.card);
    // The third client is a second host only in this case. In the other he has no session and asks
    // for the hour himself.
    if (twoHosts) await make.newSession(coach, third.card, { time: '11:00' });
    for (const user of twoHosts ? [asker] : [asker, third]) {
      await call(user, 'join_request_create', { p_date: day(3), p_start: '10:00', p_end: '11:00' });
    }
    // Looks up the invite before the race and returns only the answer to be raced. With two hosts
    // each list holds one invite, so 0 and -1 both find it; with one host, 0 and -1 pick the
    // invites of the two askers.
    const yes = async (user: make.Client, index: number) => {
      const p_invite = (await list(user, 'my_join_invites')).at(index)?.['id'];
      return () => user.rpc('join_invite_answer', { p_invite, p_yes: true });
    };
    const answers = await backend().race(await yes(host, 0), await yes(twoHosts ? third : host, -1));
    // The later yes is not an error but learns that the matter is closed, and only one booking
    // request exists.
    expect(answers.map(({ body }) => body)).toEqual(['agreed', 'closed']);
    expect(await read(coach, 'booking_requests')).toHaveLength(1);
  });

  test('two coaches invite each other: one invitation', async () => {
    const [one, other] = [await make.newCoach(backend()), await make.newCoach(backend())];
    const [oneCode, otherCode] = [await call(one, 'partner_my_code'), await call(other, 'partner_my_code')];
    const [, late] = await backend().race(
      () => one.rpc('partner_invite', { p_code: otherCode }),
      () => other.rpc('partner_invite', { p_code: oneCode }),
    );
    // The later invitation is refused because its sender is already part of the first one, which
    // he now sees as incoming.
    expect(await refusal(late)).toMatch(/^400 .* me_busy$/);
    expect(await list(other, 'partner_status')).toMatchObject([{ direction: 'incoming' }]);
  });

  test('a friend redeems an invite while the coach accepts his request: one card', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const friend = await backend().signUp('client');
    await call(friend, 'friend_request', make.application(await call(client, 'friend_code')));
    const p_id = await firstId(read(coach, 'friend_requests'));
    const args = make.application(await make.newInvite(coach));
    const [redeemed, accepted] = await backend().race(
      () => friend.rpc('redeem_invite', args),
      () => coach.rpc('accept_friend_request', { p_id }),
    );
    // Both ways of joining answer with the same body, so the request leads to the card that the
    // invite created. The two cards counted below are the first client's and the friend's.
    expect(accepted.body).toBe(redeemed.body);
    expect(await read(coach, 'clients')).toHaveLength(2);
  });

  // Each case gives the table that names the thing and a function that builds the naming columns.
  // In the two tables of own workouts the id sits inside JSON with an e- prefix, where no foreign
  // key can protect it.
  test.for<[string, string, (id: string) => Row]>([
    ['an exercise in a workout', 'exercise_executions', (exercise_id) => ({ exercise_id })],
    ['an exercise that another replaces', 'exercise_executions', (id) => ({ substituted_for_exercise_id: id })],
    ['an exercise in a program', 'program_day_exercises', (exercise_id) => ({ exercise_id })],
    ['an exercise in the coach’s own workout', 'coach_workouts', (id) => ({ content: { exerciseId: `e-${id}` } })],
    ['an exercise in a client’s own workout', 'client_workouts', (id) => ({ exercises: [{ exerciseId: `e-${id}` }] })],
    ['the program of a session', 'sessions', (program_id) => ({ program_id })],
  ])('%s is deleted while another device names it: it stays', async ([, table, naming]) => {
    const [coach, client] = await make.coachWithClient(backend(), { self_workouts: true });
    const { card } = client;
    const writer = table === 'client_workouts' ? client : coach;
    const coach_id = coach.id;
    const session_id = await make.newSession(coach, card);
    const newDay = async (program_id: string) => ({ day_id: await add(coach, 'program_days', { program_id }) });
    const newProgram = () => add(coach, 'programs', { coach_id });
    // Rows that are complete without naming the thing in question. naming(id) is spread over them,
    // so the same base serves both an insert and a later patch.
    const bare: Record<string, Row> = {
      exercise_executions: { coach_id, session_id, exercise_id: randomUUID() },
      program_day_exercises: await newDay(await newProgram()),
      coach_workouts: { coach_id, date: day(0), time: '08:00', content: {} },
      client_workouts: { ...card, date: day(0) },
      sessions: { ...card, date: day(1), time: '10:00' },
    };

    // Four runs per case: the row is new or already there, and the deletion or the naming comes
    // first. Each run needs a fresh id, because the one before has already been deleted or hidden.
    for (const isNew of [true, false]) {
      for (const deletedFirst of [true, false]) {
        const isProgram = table === 'sessions';
        const id = await (isProgram ? newProgram() : add(coach, 'exercises', { coach_id }));
        // Gives the program some content. Its survival is checked through this entry, so a program
        // that stayed but lost its days would fail.
        const entry = isProgram && (await add(coach, 'program_day_exercises', await newDay(id)));
        const remove = () => coach.rpc(isProgram ? 'delete_programs' : 'delete_exercises', { p_ids: [id] });
        const row = isNew ? randomUUID() : await add(writer, table, { ...bare[table] });
        const name = () =>
          isNew
            ? insert(writer, table, { id: row, ...bare[table], ...naming(id) })
            : patch(writer, table, row, naming(id));
        const answers = await (deletedFirst ? backend().race(remove, name) : backend().race(name, remove));
        // The highest status is below 300, so both requests succeeded: the deletion gives way
        // without an error.
        expect(Math.max(...statuses(answers))).toBeLessThan(300);
        // An exercise still in use is not removed but hidden, so the row must exist with hidden
        // set.
        const path = entry ? `program_day_exercises?id=eq.${entry}` : `exercises?hidden=is.true&id=eq.${id}`;
        expect(await read(coach, path), `new: ${isNew}, deleted first: ${deletedFirst}`).toHaveLength(1);
        // True only where a client's own workout names the exercise; what the coach writes does
        // not count.
        expect(await call(coach, 'clients_train_with', { p_exercise: id })).toBe(writer === client);
      }
    }
  });

  test('two programs are deleted while another device plans sessions with them, the later one first', async () => {
    const coach = await make.newCoach(backend());
    const card = await make.newCard(coach);
    const p_ids = [randomUUID(), randomUUID()].sort();
    const rows = p_ids.map((id) => ({ id, coach_id: coach.id }));
    await must(insert(coach, 'programs', rows));
    // The ids are sorted, and the sessions name them in reverse. One request reaches the later
    // program first and the other gets the ids in ascending order, which is how two requests come
    // to wait for each other in a deadlock.
    const sessions = p_ids.toReversed().map((program_id) => ({
      ...{ id: randomUUID(), ...card, program_id, date: day(1), time: '10:00' },
    }));
    // The trigger sleeps after each inserted session, so the deletion gets in between the first
    // row and the second of a single insert.
    await pauseAfter('insert', 'sessions', coach.id);
    const answers = await Promise.all([insert(coach, 'sessions', sessions), coach.rpc('delete_programs', { p_ids })]);
    expect(Math.max(...statuses(answers))).toBeLessThan(300);
    expect(await read(coach, 'programs')).toHaveLength(2);
  });

  test('a client changes coach while he asks to hear of a free hour: neither fails', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const watch = { ...client.card, start_time: '10:00', end_time: '11:00' };
    const invitation = make.application(await make.newInvite(await make.newCoach(backend())));
    // The trigger fires for each deleted row, so without a watch to delete there would be no
    // pause.
    await add(client, 'client_slot_watches', { ...watch, slot_date: day(-5) });
    await pauseAfter('delete', 'client_slot_watches', coach.id);
    const leaving = client.rpc('switch_coach', invitation);
    // Goes on only when a database session is inside pg_sleep, which means the change of coach is
    // half done. Sending the new watch earlier could miss the overlap.
    await vi.waitUntil(
      async () => (await backend().sql(`select from pg_stat_activity where wait_event = 'PgSleep'`))[0],
    );
    const asking = insert(client, 'client_slot_watches', { id: randomUUID(), ...watch, slot_date: day(1) });
    expect(statuses(await Promise.all([leaving, asking]))).toEqual([200, 201]);
  });

  test('two marks of one exercise do not wait for each other', async () => {
    const coach = await make.newCoach(backend());
    const session_id = await make.newSession(coach, await make.newCard(coach));
    const exercise_id = await add(coach, 'exercises', { coach_id: coach.id });
    const ended: string[] = [];
    const mark = (name: string) => async () => {
      const row = { id: randomUUID(), coach_id: coach.id, session_id, exercise_id };
      const answer = await must(insert(coach, 'exercise_executions', row));
      ended.push(name);
      return answer;
    };
    await backend().race(mark('first'), mark('second'));
    // The second insert ends while the first is still held open. If marking locked the shared
    // exercise or session against others, the second would have to wait and the order would be
    // reversed.
    expect(ended).toEqual(['second', 'first']);
  });

  test('a deployment that needs a table which is in use lets go of all others', async () => {
    const schema = readSchemaFiles().map(({ sql }) => sql);
    let deployment: Promise<unknown> | undefined;
    await backend().transaction(async (request) => {
      // Even this read holds a lock on the table until the transaction ends, and a schema change
      // to notes has to wait for it.
      await request.query('select from notes');
      // Kept but not awaited here: it can finish only after the surrounding transaction has ended,
      // so waiting inside would never return.
      deployment = backend().transaction((tx) => tx.query(schema.join('\n')));
      const waits = async () => (await backend().sql('select from pg_locks where not granted')).length > 0;
      await vi.waitUntil(waits, { timeout: 10_000, interval: 5 });
      // With the deployment already waiting for notes, this read gets through only if it holds no
      // lock on coaches. Otherwise each would wait for the other.
      await request.query('select from coaches');
    });
    await deployment;
  });

  /** Leaves another request time to begin between two steps of one. */
  function pauseAfter(event: string, table: string, coachId: string): Promise<void> {
    // The return value of a row trigger that runs after the event is ignored, hence null.
    // PostgreSQL fires such triggers in order of name, so zz_ puts the pause behind those with
    // earlier names. A deleted row is visible only as old and an inserted one only as new. The
    // trigger outlives the test, and the coach id keeps it from slowing down the others.
    return backend().exec(`
      create or replace function app.pause() returns trigger language plpgsql as
        'begin perform pg_sleep(0.3); return null; end';
      create trigger zz_pause after ${event} on public.${table} for each row
      when (${event === 'insert' ? 'new' : 'old'}.coach_id = '${coachId}') execute function app.pause()`);
  }
});
