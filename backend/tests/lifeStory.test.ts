/*
 * Plays one long story against a test backend: a client joins a coach, books, trains, pays,
 * changes coach and deletes her account. The steps share ids and database state, so each part
 * stands on the ones before it and cannot be moved freely. Writes are made as one user and read
 * back as another, with Boris as the bystander who should see next to nothing. The word секрет and
 * the status issue are planted in the coach's rows, so that later checks can search whole
 * responses for them.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, list, must, NOW, patch, read, upsert } from './support/steps';

onBothEngines((backend) => {
  test('from the invite to the deleted account, everybody sees exactly his part', async () => {
    const coach = await make.newCoach(backend(), 'Олег');
    const coach_id = coach.id;

    // Anna follows the general link, Boris a personal code.
    const code = await make.newInvite(coach);
    // The lookup runs on the anonymous connection: a visitor learns the coach's name before he has
    // an account. The invite was made without a card, hence is_personal is false.
    expect(await list(backend().anon, 'lookup_invite', { p_code: code })).toEqual([
      { coach_name: 'Олег', is_personal: false },
    ]);
    const user = await backend().signUp('client');
    // A variable, because the merge further down replaces her card while the signed-in user stays
    // the same. The procedure's result is the client_id that goes into her later rows.
    let anna: make.Client = {
      ...user,
      card: { coach_id, client_id: String(await call(user, 'redeem_invite', make.application(code))) },
    };
    const boris = await make.newClient(backend(), coach, { name: 'Борис', shop_enabled: true }, 'Борис');
    expect(await read(coach, 'clients?select=name,joined_at&client_joined_at=not.is.null&order=name')).toEqual([
      { name: 'Анна Орлова', joined_at: day(0) },
      { name: 'Борис', joined_at: day(0) },
    ]);
    // The coach has just read Анна Орлова in this very card, but she gets an empty name: the
    // procedure does not show her how he has recorded her.
    expect(await list(anna, 'my_client_card')).toMatchObject([{ id: anna.card.client_id, name: '', tags: [] }]);
    expect(await call(anna, 'my_coach_name')).toBe('Олег');

    // She asks for 10:00, is offered 12:00 and accepts: from then on the time is closed to Boris.
    const today = { p_from: day(0), p_to: day(0) };
    // This id is used again as the id of the session, so that the booking and the session that
    // comes of it are one slot.
    const session_id = await make.newBooking(anna, { requested_date: day(0) });
    await must(
      patch(coach, 'booking_requests', session_id, {
        status: 'countered',
        counter_date: day(0),
        counter_time: '12:00',
      }),
    );
    // An offer that is still unanswered holds no time, so Boris sees nothing busy yet.
    expect(await list(boris, 'list_busy_slots', today)).toEqual([]);
    await call(anna, 'accept_counter_offer', { p_request: session_id });
    const busy = [{ busy_date: day(0), start_time: '12:00', duration_hours: 1 }];
    expect(await list(boris, 'list_busy_slots', today)).toEqual(busy);
    await make.newSession(coach, anna.card, { id: session_id, date: day(0), time: '12:00', comment: 'секрет' });
    await must(patch(coach, 'booking_requests', session_id, { status: 'confirmed', session_id, resolved_at: NOW }));
    expect(await read(anna, 'booking_requests')).toMatchObject([{ status: 'confirmed', session_id }]);
    // The accepted request and the session now both stand at 12:00 under one id, and the slot must
    // still be listed once.
    expect(await list(boris, 'list_busy_slots', today)).toEqual(busy);

    // The session is held and charged.
    const contract_id = await make.newContract(coach, anna.card, { price_snapshot: 10_000 });
    const exercise_id = await add(coach, 'exercises', {
      coach_id,
      name: 'Тяга Олега',
      source: 'custom',
      photo_path: 'x.jpg',
    });
    const inSession = { coach_id, session_id, exercise_id };
    await add(coach, 'exercise_executions', { ...inSession, note: 'секрет' });
    await add(coach, 'workout_sets', {
      ...inSession,
      set_index: 0,
      weight: 42.5,
      note: 'секрет',
      technique_status: 'issue',
    });
    await add(anna, 'workout_sets', { ...inSession, set_index: 1, weight: 45, recorded_by: 'client' });
    await add(coach, 'body_measurements', {
      ...anna.card,
      measured_on: day(0),
      waist_cm: 70,
      photo_front_path: 'x.jpg',
    });
    // The charge takes three separate writes: the session is done under its contract, an event
    // records it, and sessions_left is set to 9 outright. The test subtracts nothing, so the later
    // check of 9 is about what Anna may read.
    await must(patch(coach, 'sessions', session_id, { status: 'done', contract_id }));
    await add(coach, 'contract_events', {
      coach_id,
      contract_id,
      session_id,
      type: 'session_deducted',
      created_at: NOW,
    });
    await must(patch(coach, 'active_contracts', contract_id, { sessions_left: 9 }));
    expect(await list(anna, `list_my_workout_sets?session_id=eq.${session_id}`)).toMatchObject([
      { weight: 42.5 },
      { weight: 45 },
    ]);
    expect(await read(anna, 'active_contracts')).toMatchObject([{ sessions_left: 9 }]);
    expect(await read(anna, 'contract_events')).toMatchObject([{ session_id }]);
    // The search for the id comes first because an empty answer would pass the search for secrets
    // too. The raw text is searched, so a leak shows in whatever column it sits.
    for (const procedure of ['list_my_sessions', 'list_my_exercise_executions_v2', 'list_my_workout_sets']) {
      expect((await anna.rpc(procedure)).text).toContain(session_id);
      expect((await anna.rpc(procedure)).text).not.toMatch(/секрет|issue/);
      expect(await list(boris, procedure)).toEqual([]);
    }

    // She pays ahead, and buys a package and a program from what is left.
    const claim = await add(anna, 'payment_claims', { ...anna.card, amount: 20_000, paid_on: day(0) });
    // The payment takes over the id of the claim. Its note is for the coach, and Anna's own list
    // gives it back empty.
    expect(await list(coach, 'confirm_payment_claim', { p_claim: claim, p_contract: contract_id })).toMatchObject([
      { id: claim, amount: 20_000, status: 'confirmed', method: 'transfer', contract_id, note: 'По сообщению клиента' },
    ]);
    expect(await list(anna, 'list_my_payments')).toMatchObject([{ amount: 20_000, note: '' }]);
    await must(patch(coach, 'clients', anna.card.client_id, { shop_enabled: true }));
    const purchase = await add(anna, 'package_purchases', { ...anna.card, variant_id: await make.newPackage(coach) });
    // The contract's id is chosen beforehand: the purchase is confirmed with it before the
    // contract itself is added.
    const issued = randomUUID();
    await call(coach, 'confirm_package_purchase', { p_purchase: purchase, p_contract: issued });
    await make.newContract(coach, anna.card, { id: issued, price_snapshot: 8000 });
    expect(await read(anna, 'package_purchases')).toMatchObject([
      { status: 'confirmed', price: 8000, contract_id: issued },
    ]);
    const program_id = await make.newProgramOnSale(coach, 2000);
    await add(coach, 'program_days', { program_id });
    expect(await list(anna, 'client_program_shop')).toMatchObject([{ program_id, days_count: 1, sale_price: 2000 }]);
    // A program on sale shows its number of days in the shop, but the days themselves open to her
    // with the purchase.
    expect(await read(anna, 'program_days')).toEqual([]);
    await add(anna, 'program_purchases', { ...anna.card, program_id });
    expect(await read(anna, 'program_days')).toHaveLength(1);

    // They talk.
    const question = await add(anna, 'workout_messages', {
      ...anna.card,
      session_id,
      author: 'client',
      body: 'Как я?',
      created_at: NOW,
    });
    await must(patch(coach, 'workout_messages', question, { read_at: NOW }));
    expect(await read(anna, 'workout_messages')).toMatchObject([{ body: 'Как я?', read_at: NOW }]);
    for (const table of [
      'workout_messages',
      'program_days',
      'package_purchases',
      'contract_events',
      'booking_requests',
    ]) {
      expect(await read(boris, table), table).toEqual([]);
    }
    expect(await list(boris, 'list_my_payments')).toEqual([]);

    // The coach finds that he had a card for her all along.
    const kept = await make.newCard(coach, { name: 'Аня' });
    // p_keep survives. Her account, session and both contracts must move to it, so the test's own
    // record of her card is replaced as well.
    await call(coach, 'merge_clients', { p_keep: kept.client_id, p_merge: anna.card.client_id });
    anna = { ...anna, card: kept };
    expect(await read(anna, 'client_accounts')).toMatchObject([kept]);
    expect(await list(anna, 'list_my_sessions')).toMatchObject([{ id: session_id, ...kept }]);
    expect(await read(anna, 'active_contracts')).toHaveLength(2);

    // She moves to another coach and takes her history along.
    const waiting = await make.newBooking(anna);
    const next = await make.newCoach(backend(), 'Ирина');
    const newCard = await call(anna, 'switch_coach', make.application(await make.newInvite(next)));
    // Added to the old card after she has left. The history below must list session_id alone, and
    // an array of one element does not match two.
    await make.newSession(coach, kept, { date: day(1), status: 'done' });
    expect(await read(coach, `booking_requests?id=eq.${waiting}`)).toMatchObject([{ status: 'withdrawn' }]);
    for (const table of ['exercises', 'active_contracts', 'programs', 'workout_messages'])
      expect(await read(anna, table)).toEqual([]);
    const history = await anna.rpc('list_my_past_history');
    expect(history.rows).toMatchObject([
      {
        coach_name: 'Олег',
        reason: 'switched',
        sessions: [{ id: session_id }],
        exercises: [{ name: 'Тяга Олега' }],
        workout_sets: [{}, {}],
      },
    ]);
    expect(history.text).not.toMatch(/секрет|issue|contract_id/);
    // Two rows count: the session and the body measurement. The sets, the execution and the
    // exercise come along uncounted, and a second call finds nothing left to copy.
    expect(await call(anna, 'copy_past_history', { p_link: null, p_consent: true })).toBe(2);
    expect(await call(anna, 'copy_past_history', { p_link: null, p_consent: true })).toBe(0);
    expect(await read(next, 'sessions')).toMatchObject([
      { client_id: newCard, status: 'done', from_past_coach: true, no_deduction: true, contract_id: null, comment: '' },
    ]);
    expect(await read(next, 'workout_sets?order=set_index')).toMatchObject([
      { weight: 42.5, note: null, technique_status: 'good', recorded_by: 'coach' },
      { weight: 45, recorded_by: 'client' },
    ]);
    expect(await read(next, 'exercise_executions')).toMatchObject([{ exercise_id, note: null }]);
    // The exercise arrives under the id that the copied sets and execution refer to, hidden and
    // without its photo.
    expect(await read(next, 'exercises')).toMatchObject([{ id: exercise_id, hidden: true, photo_path: null }]);
    expect(await read(next, 'body_measurements')).toMatchObject([
      { waist_cm: 70, added_by: 'client', photo_front_path: null },
    ]);
    expect(await read(next, 'payments')).toEqual([]);

    // She deletes her account: both coaches keep their cards. Then her first coach deletes his.
    await call(anna, 'delete_my_account');
    expect(await read(next, 'client_accounts')).toEqual([]);
    expect(await read(coach, 'client_past_links')).toEqual([]);
    expect(await read(coach, 'payments')).toHaveLength(1);
    await call(coach, 'delete_my_account');
    // Boris's account row outlives the coach: it loses its coach_id and becomes revoked. What was
    // copied to the next coach stays whole.
    expect(await read(boris, 'client_accounts')).toMatchObject([{ coach_id: null, status: 'revoked' }]);
    expect(await read(next, 'workout_sets')).toHaveLength(2);
    // The request still goes out under the deleted coach's sign-in, and his card must not come
    // back through it.
    expect((await upsert(coach, 'clients', { id: kept.client_id, coach_id, name: 'Аня' })).status).toBe(409);
  });
});
