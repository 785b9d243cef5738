/*
 * Checks what the database does with rows that arrive late, twice, out of order, from wrong clocks
 * or from several devices at once. Each test creates its own coach and cards through the helpers
 * in make, sends requests as those users, and reads the result back, mostly as a user and in
 * places directly through the backend. Many steps depend on the ones before them: a row is stored,
 * then resent, deleted or overtaken, and the final read shows which state survived. Two recurring
 * outcomes are told apart throughout, a request that succeeds but stores nothing and one that is
 * refused with a Postgres error code.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import type { Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, insert, list, must, NOW, patch, read, statusOf, upsert } from './support/steps';

onBothEngines((backend) => {
  test('two coaches each save their own row of one built-in exercise', async () => {
    // Both coaches use the same id, so the second save would clash or overwrite if the id alone
    // identified the row. The name is the coach's own id, which shows whose row each of them
    // reads.
    const id = randomUUID();
    for (const coach of [await make.newCoach(backend()), await make.newCoach(backend())]) {
      await must(upsert(coach, 'exercises', { id, coach_id: coach.id, name: coach.id }));
      expect(await read(coach, 'exercises')).toMatchObject([{ id, name: coach.id }]);
    }
  });

  test('what a stale device sends about a deleted card or session is dropped; only typed work is refused', async () => {
    const coach = await make.newCoach(backend());
    // One random id stands for the card, the session, the program and the exercise alike. Nothing
    // is stored under it, which is the state a device meets after a deletion elsewhere.
    const [id, coach_id] = [randomUUID(), coach.id];
    const card = { coach_id, client_id: id };
    const inSession = { id, coach_id, session_id: id };
    // Rows that mean nothing without their card or session. The service variant gets a real
    // service, so that the missing client is the only thing wrong with it.
    const leftovers: Record<string, Row> = {
      client_policy_overrides: card,
      client_regulation_versions: { ...card, version: 1, effective_policy: {} },
      client_regulation_consents: { ...card, version: 1, source: 'auto' },
      client_program_assignments: { id, ...card, program_id: id },
      client_exercise_setups: { ...card, exercise_id: id },
      reward_grants: { id, ...card },
      service_variants: { id, client_id: id, service_id: await add(coach, 'services', { coach_id }) },
      session_exercise_orders: inSession,
      session_exercise_overrides: inSession,
      training_reminders: inSession,
    };
    for (const [table, row] of Object.entries(leftovers)) {
      // The insert has to succeed although nothing is kept, so the device can regard the row as
      // sent.
      await must(insert(coach, table, row));
      expect(await read(coach, table), table).toEqual([]);
    }
    // A note with a null client belongs to no card at all, which differs from naming a card that
    // is gone, and it must be stored.
    await add(coach, 'notes', { coach_id, client_id: null });
    expect(await read(coach, 'notes')).toHaveLength(1);
    const typed: Record<string, Row> = {
      workout_sets: { ...inSession, exercise_id: id, set_index: 0 },
      notes: { id, ...card },
      body_composition_analyses: { id, ...card, measured_on: day(0) },
      body_measurements: { id, ...card, measured_on: day(0) },
    };
    for (const [table, row] of Object.entries(typed)) {
      // 23503 is the foreign key error. Dropping these rows silently would lose what somebody
      // typed, so the sender has to hear of it.
      expect((await upsert(coach, table, row)).fields['code'], table).toBe('23503');
    }
  });

  test('money keeps a card from being deleted, and a charge outlives its session', async () => {
    const coach = await make.newCoach(backend());
    const card = await make.newCard(coach);
    const contract_id = await make.newContract(coach, card);
    const session = await make.newSession(coach, card);
    // One charge names a real session, the other an id under which no session exists; both must be
    // accepted.
    for (const session_id of [session, randomUUID()]) {
      await add(coach, 'contract_events', {
        coach_id: coach.id,
        contract_id,
        session_id,
        type: 'session_deducted',
        created_at: NOW,
      });
    }
    // The foreign key from the money side refuses the deletion, so the card is still there for the
    // next steps.
    expect((await coach.rest('DELETE', `clients?id=eq.${card.client_id}`)).fields['code']).toBe('23503');
    await must(coach.rest('DELETE', `sessions?id=eq.${session}`));
    // Both charges remain with an empty session_id: a charge does not depend on the session it
    // names.
    expect(await read(coach, 'contract_events')).toMatchObject([{ session_id: null }, { session_id: null }]);
  });

  test('a phone whose clock is three hours fast writes nothing into the future', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const session_id = await make.newSession(coach, client.card);
    // Takes minutes relative to the phone's own present: onPhone(0) is 180 minutes ahead of the
    // server, onPhone(-40) is 140 minutes ahead.
    const onPhone = (minutes: number) => new Date(Date.now() + (180 + minutes) * 60_000).toISOString();
    const inSession = { coach_id: coach.id, session_id };

    const message = { ...client.card, session_id };
    const question = await add(client, 'workout_messages', { ...message, author: 'client', created_at: onPhone(0) });
    const created_at = new Date().toISOString();
    // The answer carries the right time and is sent after the question. Had the question kept its
    // time from the phone, it would sort three hours behind its own answer.
    const answer = await add(coach, 'workout_messages', { ...message, author: 'coach', created_at });
    const chat = await read(client, 'workout_messages?order=created_at');
    expect(chat.map(({ id }) => id)).toEqual([question, answer]);

    const wish = { ...client.card, kind: 'cancel', target_session_id: session_id, created_at: onPhone(0) };
    // Two wishes with the same time go in one request, and must also share one stored time after
    // the correction.
    await must(
      insert(
        client,
        'booking_requests',
        [wish, wish].map((row) => ({ ...row, id: randomUUID() })),
      ),
    );
    const wishes = await read(coach, 'booking_requests');
    expect(wishes[0]?.['created_at']).toBe(wishes[1]?.['created_at']);

    const mark = (set_index: number, completed_at: string) => ({
      ...{ id: randomUUID(), ...inSession, exercise_id: randomUUID(), set_index, completed_at },
    });
    // A mark of another session with a time in the past. It goes in the same request, to show that
    // the correction of the fast marks does not pull it along.
    const earlier = { ...mark(0, NOW), session_id: await make.newSession(coach, client.card) };
    const marks = [earlier, mark(1, onPhone(-40)), mark(2, onPhone(0))];
    await must(insert(coach, 'workout_sets', marks));
    const times = async () =>
      (await read(coach, 'workout_sets?order=set_index')).map((row) => Date.parse(String(row['completed_at'])));
    const stored = await times();
    const [past, first = 0, last = 0] = stored;
    // The marks sent as 140 and 180 minutes ahead are moved back together: the later one ends at
    // the present at most, and the 40 minutes between them stay. Rounding absorbs the
    // milliseconds.
    expect([past, Math.round((last - first) / 60_000)]).toEqual([Date.parse(NOW), 40]);
    for (const row of [...wishes, ...chat])
      expect(Date.parse(String(row['created_at']))).toBeLessThanOrEqual(Date.now());
    expect(last).toBeLessThanOrEqual(Date.now());

    // The same marks come again with their uncorrected times and one new column. Correcting them
    // afresh would push them later with each save, so the stored times have to stand.
    await must(
      upsert(
        coach,
        'workout_sets',
        marks.map((row) => ({ ...row, reps: 5 })),
      ),
    );
    expect(await times()).toEqual(stored);
  });

  test('a deleted program that comes back leaves alone what another coach once made under its id', async () => {
    const [coach, other] = [await make.newCoach(backend()), await make.newCoach(backend())];
    const card = await make.newCard(coach);
    // The program gets a day of its own, which is deleted with it and is what could later turn up
    // in the wrong place.
    const program_id = await add(coach, 'programs', { coach_id: coach.id });
    await add(coach, 'program_days', { program_id });
    await call(coach, 'delete_programs', { p_ids: [program_id] });
    // Since then nobody can.
    await backend().exec(`
      alter table programs disable trigger refuse_foreign_id;
      insert into programs (id, coach_id) values ('${program_id}', '${other.id}');
      alter table programs enable trigger refuse_foreign_id`);
    // Saving a session that names the deleted program is what calls for it to come back. Its id
    // now belongs to the other coach, and restoring the day by program_id alone would put it into
    // that coach's program.
    await add(coach, 'sessions', { ...card, program_id, date: day(0), time: '10:00' });
    expect(await read(other, 'program_days')).toEqual([]);
  });

  test('a balance that an older application writes alone forgets which sessions it has counted', async () => {
    const coach = await make.newCoach(backend());
    const { client_id } = await make.newCard(coach, { sessions_left: -1, sessions_held: 1 });
    // Each change builds on the one before. Both numbers together are taken as sent, an unrelated
    // column leaves sessions_held at 2, and sessions_left alone sets it to null, because the old
    // count no longer matches the new balance.
    for (const [change, sessions_held] of [
      [{ sessions_left: -2, sessions_held: 2 }, 2],
      [{ phone: '1' }, 2],
      [{ sessions_left: -3 }, null],
    ] as const) {
      await must(patch(coach, 'clients', client_id, change));
      expect(await read(coach, 'clients')).toMatchObject([{ sessions_held }]);
    }
  });

  test('a deleted card keeps no workout of the sessions that were deleted before', async () => {
    const coach = await make.newCoach(backend());
    const card = await make.newCard(coach);
    // The comment gives the session some content of its own, so there is something to be
    // forgotten.
    const session = await make.newSession(coach, card, { comment: 'колено' });
    await call(coach, 'delete_sessions', { p_sessions: [session], p_seen: [] });
    await must(patch(coach, 'clients', card.client_id, { status: 'deleted' }));
    // The entry itself stays, so the id is still known as deleted; only the kept copy of the
    // session is emptied, once the card is deleted too.
    expect(await backend().sql('select session from deleted_sessions where id = $1', [session])).toEqual([
      { session: null },
    ]);
  });

  // The last number is how much survives, 1 or 0, and serves both for the second session and for
  // the card.
  test.each([
    ["the coach's keep", 'coach', 1],
    ["the client's, which nobody is shown, do not keep", 'client', 0],
  ])('marks without an exercise that a device has not seen: %s session and card', async (_, recorded_by, left) => {
    const coach = await make.newCoach(backend());
    const card = await make.newCard(coach);
    const ids = [await make.newSession(coach, card), await make.newSession(coach, card)];
    for (const session_id of ids)
      await add(coach, 'workout_sets', {
        ...{ coach_id: coach.id, session_id, exercise_id: randomUUID(), set_index: 0, recorded_by },
      });
    // Only the second session is deleted, with nothing named as seen. A mark by the coach holds it
    // back, which leaves two sessions; a mark by the client does not, which leaves one.
    await call(coach, 'delete_sessions', { p_sessions: ids.slice(1), p_seen: [] });
    expect(await read(coach, 'sessions')).toHaveLength(1 + left);
    // Here both sessions are named in p_seen, and the coach's marks must still keep the card.
    await call(coach, 'delete_clients', { p_clients: [card.client_id], p_seen: ids });
    expect(await read(coach, 'clients')).toHaveLength(left);
  });

  test('a session that was given to another client comes back with his chat only', async () => {
    const coach = await make.newCoach(backend());
    const [before, now] = [await make.newCard(coach), await make.newCard(coach)];
    const id = await make.newSession(coach, now);
    // One session id carries messages to two cards, as happens when a session moves from one
    // client to another.
    for (const card of [before, now]) {
      await add(coach, 'workout_messages', { ...card, session_id: id, author: 'coach', created_at: NOW });
    }
    await call(coach, 'delete_sessions', { p_sessions: [id], p_seen: [] });
    // Saving a session under the deleted id brings its chat back. The message to the former client
    // must stay away, or the present one would get somebody else's conversation.
    await make.newSession(coach, now, { id });
    expect(await read(coach, 'workout_messages')).toMatchObject([{ client_id: now.client_id }]);
  });

  const HOUR = 3_600_000;
  // Times are milliseconds from the laptop's typing, and clock is how far the phone's clock is
  // off. What counts is the age by the device's own clock: typed at +2 hours with a clock at +3
  // hours means an hour ago, so the laptop's text stays. At -3 hours on a clock that is 3 hours
  // behind, the text was typed just now and wins. A difference of 40 seconds is not enough to
  // reject the later save.
  test.each<[string, { text: number; done?: number; clock?: number }, string, number[]]>([
    ['typed earlier', { text: -HOUR }, 'laptop', [0]],
    ['typed later', { text: HOUR }, 'phone', []],
    ['typed at about the same time', { text: -40_000 }, 'phone', []],
    ['typed earlier by a clock that is hours ahead', { text: 2 * HOUR, clock: 3 * HOUR }, 'laptop', [0]],
    ['typed later by a clock that is hours behind', { text: -3 * HOUR, clock: -3 * HOUR }, 'phone', []],
    ['typed earlier, and another column later', { text: -HOUR, done: 0 }, 'laptop', [0]],
  ])(
    'of two devices that change one column, the last to type wins: %s',
    async (_, { text, done, clock = 0 }, left, overtaken) => {
      const coach = await make.newCoach(backend());
      const id = await add(coach, 'notes', { coach_id: coach.id, text: 'план' });
      const now = Date.now();
      // p_now is the sending device's idea of the present; compared with the server's it reveals
      // the error of the clock. p_typed holds one list of time and column pairs for each row.
      const save = (columns: Row, p_typed: unknown[], p_now = now) =>
        call(coach, 'update_rows', { p_table: 'notes', p_rows: [{ id, ...columns }], p_typed: [p_typed], p_now });
      await save({ text: 'laptop' }, [[now, 'text']]);
      // The phone always sends done, but gives its time in the last case only.
      const times = [[now + text, 'text'], ...(done === undefined ? [] : [[now + done, 'done']])];
      const answer = await save({ text: 'phone', done: true }, times, now + clock);
      // Overtaken holds positions in p_rows, not ids: [0] is the first and only row.
      expect(answer).toEqual({ gone: [], overtaken });
      // Columns are judged one by one: done is stored even when the text of the same row came too
      // late.
      expect(await read(coach, 'notes')).toMatchObject([{ text: left, done: true }]);
      // Sending what is stored already is no conflict, however old its time is, so the device is
      // not told that it lost anything.
      expect(await save({ text: left }, [[now - HOUR, 'text']])).toEqual({ gone: [], overtaken: [] });
    },
  );

  test('of a list whose words two devices switch, each word is as it was last switched', async () => {
    const coach = await make.newCoach(backend());
    await must(insert(coach, 'trainer_regulation', { coach_id: coach.id, enabled_clauses: ['a', 'b'] }));
    const now = Date.now();
    const save = (time: number, words: Record<string, boolean>) => {
      // Each word is addressed as a column of its own, such as "enabled_clauses:a", and so has its
      // own time. Sending the whole list would let one device undo the other's words.
      const columns = Object.entries(words).map(([word, isOn]) => [`enabled_clauses:${word}`, isOn]);
      const row = { coach_id: coach.id, cancellation_window_hours: 5, ...Object.fromEntries(columns) };
      const typed = columns.map(([column]) => [time, column]);
      return call(coach, 'update_rows', { p_table: 'trainer_regulation', p_rows: [row], p_typed: [typed], p_now: now });
    };
    // From a and b this makes b and c.
    expect(await save(now, { a: false, c: true })).toEqual({ gone: [], overtaken: [] });
    // An hour older, but c is on already and d was never switched by the other device, so nothing
    // is overtaken: b, c and d.
    expect(await save(now - HOUR, { c: true, d: true })).toEqual({ gone: [], overtaken: [] });
    // Switching a on is older than switching it off above and loses, while b has no newer switch
    // and goes: c and d remain. One lost word is enough to report the row.
    expect(await save(now - HOUR, { a: true, b: false })).toEqual({ gone: [], overtaken: [0] });
    expect(await read(coach, 'trainer_regulation')).toMatchObject([{ enabled_clauses: ['c', 'd'] }]);
  });

  test('an application that sends no times replaces what stands there, and hears only of rows that are gone', async () => {
    const coach = await make.newCoach(backend());
    const id = await add(coach, 'notes', { coach_id: coach.id, text: 'план' });
    const p_rows = [
      { id: randomUUID(), text: 'нет' },
      { id, text: 'есть' },
    ];
    // Without p_typed and p_now the answer is a plain list of the positions of missing rows, not
    // an object with gone and overtaken. Such an application relies on this form, so both have to
    // stay.
    expect(await call(coach, 'update_rows', { p_table: 'notes', p_rows })).toEqual([0]);
    expect(await read(coach, 'notes')).toMatchObject([{ text: 'есть' }]);
  });

  test('the newer machine setup stays, also when the coach’s clock is ahead', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const exercise_id = randomUUID();
    const save = (setup: string, updated_at: string) =>
      must(upsert(coach, 'client_exercise_setups', { ...client.card, exercise_id, setup, updated_at }));
    // The coach's device stamps its setup two days ahead of the present.
    await save('сиденье 4', day(2));
    await call(client, 'set_my_exercise_setup', { p_exercise_id: exercise_id, p_setup: 'сиденье 5' });
    // The same row arrives again, with a time later than the client's change though it was made
    // before it. Comparing the two times alone would bring the old seat back.
    await save('сиденье 4', day(2));
    expect(await list(client, 'list_my_exercise_setups')).toMatchObject([{ setup: 'сиденье 5' }]);
    // A later time than the coach's last one marks a real new change, and this one does replace
    // the client's.
    await save('сиденье 6', day(3));
    expect(await list(client, 'list_my_exercise_setups')).toMatchObject([{ setup: 'сиденье 6' }]);
  });

  test('with leave a client edits and reorders the plan, beside the coach’s order', async () => {
    // The leave is a setting of the card, and the client's writes below are made under it.
    const [coach, client] = await make.coachWithClient(backend(), { client_edit_exercises: true });
    const session_id = await make.newSession(coach, client.card);
    const inSession = { coach_id: coach.id, session_id };
    await add(coach, 'session_exercise_orders', { ...inSession, ordered_keys: ['a', 'b'] });
    await call(client, 'set_my_client_exercise_order', { p_session_id: session_id, p_ordered_keys: ['b', 'a'] });
    await add(client, 'exercise_executions', {
      ...inSession,
      exercise_id: session_id,
      recorded_by: 'client',
      skipped_reason: 'client',
    });
    // Two separate lists: the client's order must neither replace the coach's nor show up in it.
    expect(await list(client, 'list_my_session_exercise_orders')).toEqual([{ session_id, ordered_keys: ['a', 'b'] }]);
    expect(await list(client, 'list_my_client_exercise_orders')).toEqual([{ session_id, ordered_keys: ['b', 'a'] }]);
  });

  test('long lists go in, come back whole, and are named in one address', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const session_id = await make.newSession(coach, client.card);
    // The rows differ in id and set_index only; 3000 is meant to exceed any limit on the length of
    // one request or answer.
    const sets = Array.from({ length: 3000 }, (_, set_index) => ({
      id: randomUUID(),
      coach_id: coach.id,
      session_id,
      exercise_id: session_id,
      set_index,
    }));
    await must(upsert(coach, 'workout_sets', sets));
    // A plain insert of the same rows must fail on the duplicate key, unlike the upsert before it.
    expect((await insert(coach, 'workout_sets', sets)).fields['code']).toBe('23505');
    expect(await list(client, 'list_my_workout_sets')).toHaveLength(3000);
    // A UUID has 36 characters, so the ids and the commas between them make an address of about
    // 111,000 characters, which the server has to accept.
    expect(await read(coach, `workout_sets?select=id&id=in.(${sets.map(({ id }) => id)})`)).toHaveLength(3000);
  });

  test('a page learns how often others have changed something, and not of itself or of what changes nothing', async () => {
    const coach = await make.newCoach(backend());
    const notes = [1, 2, 3].map(() => ({ id: randomUUID(), coach_id: coach.id, text: 'утро' }));
    // The header tells the pages apart, as all of them belong to one coach. The preference turns a
    // repeated POST into an upsert; without it the second round would fail on the same ids.
    const from = (page: string) => ({ 'x-client-info': page, prefer: 'resolution=merge-duplicates' });
    const others = async (page: string) =>
      (await coach.rest('POST', 'rpc/document_mark', {}, from(page))).fields['othersSaves'];
    // The first round inserts, the second changes nothing, the third changes the text. That makes
    // two saves for the phone, not three, and three rows in one request count once.
    for (const text of ['утро', 'утро', 'вечер']) {
      const rows = notes.map((note) => ({ ...note, text }));
      await must(coach.rest('POST', 'notes', rows, from('phone')));
    }
    await must(coach.rest('DELETE', `notes?id=eq.${notes[0]?.id}`, undefined, from('tablet')));
    // The phone has saved twice and the tablet once. Each page hears the total without its own
    // share: 3 - 2 = 1, 3 - 1 = 2, and the laptop, which saved nothing, 3.
    expect([await others('phone'), await others('tablet'), await others('laptop')]).toEqual([1, 2, 3]);

    // Makes the tablet's entry look old, so that the next save can clear it away.
    await backend().sql(`update page_saves set saved_at = now() - interval '2 days' where page = 'tablet'`);
    await must(coach.rest('DELETE', `notes?id=eq.${notes[1]?.id}`, undefined, from('phone')));
    // The phone now has three saves of four. If the tablet's one had vanished with its entry,
    // these numbers would fall and an open page would miss a change.
    expect([await others('phone'), await others('laptop')]).toEqual([1, 4]);
    // The old entry was folded into the one without a name, which keeps the sum while the table
    // stays short.
    expect(await read(coach, 'page_saves?select=page,saves&order=saves')).toEqual([
      { page: '', saves: 1 },
      { page: 'phone', saves: 3 },
    ]);
  });

  test('an open page learns of what a client hands over', async () => {
    const [, client] = await make.coachWithClient(backend());
    const coach = await make.newCoach(backend());
    // The client moves from the first coach to the second by an invite, so there is a past history
    // to hand over.
    await call(client, 'switch_coach', make.application(await make.newInvite(coach)));
    const others = async () =>
      (await coach.rest('POST', 'rpc/document_mark', {}, { 'x-client-info': 'phone' })).fields['othersSaves'];
    // Read after the switch, which may have been counted itself; only the differences from here on
    // matter.
    const before = Number(await others());
    await call(client, 'copy_past_history', { p_link: null, p_consent: true });
    // However many rows the copy writes, it must raise the count by exactly one.
    expect(await others()).toBe(before + 1);
    await call(client, 'set_my_exercise_setup', { p_exercise_id: randomUUID(), p_setup: 'сиденье 5' });
    expect(await others()).toBe(before + 2);
  });

  test('the journal tells who changed what from where, skips repeats, and hoards nothing personal', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { phone: '+79161234567' });
    const session = { id: randomUUID(), ...client.card, date: day(1), time: '10:00' };
    const headers = {
      prefer: 'resolution=merge-duplicates',
      'x-client-info': 'kestrova/1 (web; test; d=1)',
      'user-agent': 'phone',
    };
    // Three saves leave two entries: the insert, and the update from 10:00 to 11:00. The repeat of
    // 10:00 changes nothing and is not recorded.
    for (const time of ['10:00', '10:00', '11:00'])
      await must(coach.rest('POST', 'sessions', { ...session, time }, headers));
    await make.newBooking(client);
    const contract_id = await make.newContract(coach, client.card);
    await add(coach, 'contract_events', { coach_id: coach.id, contract_id, type: 'paused', created_at: NOW });

    // Newest entries come first, four to a page, and p_before is the id below which the next page
    // starts.
    const page = (p_before: unknown, user = coach) =>
      list(user, 'client_change_log', { p_client: client.card.client_id, p_before, p_limit: 4 });
    const newest = await page(null);
    expect(newest).toMatchObject([
      { table_name: 'contract_events' },
      { table_name: 'active_contracts' },
      { table_name: 'booking_requests', op: 'insert', actor: 'client', row_before: null },
      {
        op: 'update',
        actor: 'coach',
        row_before: { time: '10:00' },
        row_after: { time: '11:00' },
        app: headers['x-client-info'],
        user_agent: 'phone',
      },
    ]);
    // The last id of the first page is the border. The three entries that follow join on without a
    // repeat or a gap.
    const older = await page(newest[3]?.['id']);
    expect(older.map((entry) => `${entry['table_name']} ${entry['op']}`)).toEqual([
      'sessions insert',
      'clients update',
      'clients insert',
    ]);
    // An exact comparison on purpose: the card was created with a phone number, and neither that
    // nor another personal column may appear in the journal.
    expect(older[2]?.['row_after']).toEqual({ id: client.card.client_id, status: 'active', sessions_left: 0 });
    // Another coach gets an empty list, not an error, and so does the client whom the entries are
    // about.
    expect(await page(null, await make.newCoach(backend()))).toEqual([]);
    expect(await page(null, client)).toEqual([]);
  });

  test('usage counts add up the good entries, and the operator alone sees across coaches', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    // Only the first entry is good. The others are a fraction, a number sent as text, a count that
    // is too large and a key with a person's name in it; each is skipped without spoiling the good
    // one.
    const p_counts = { 'tap:save': 2, 'tap:half': 1.5, 'tap:text': '3', 'tap:many': 10_000, 'Имя клиента': 1 };
    // Today is sent twice and adds up to 2 + 2 = 4. The days nine back and two ahead are ignored,
    // so a single row remains.
    for (const p_day of [day(0), day(0), day(-9), day(2)]) await call(coach, 'usage_bump', { p_day, p_counts });
    expect(await backend().sql('select key, count from usage_counts where coach_id = $1', [coach.id])).toEqual([
      { key: 'tap:save', count: 4 },
    ]);

    const operator = await make.newCoach(backend());
    const ofCoach = { p_coach: coach.id };
    const calls = {
      admin_user_counts: {},
      admin_user_growth: {},
      admin_coaches: {},
      admin_coach_clients: ofCoach,
      admin_change_log: ofCoach,
    };
    // Before the flag is set the operator is an ordinary coach, and the same calls must be
    // refused. This also proves that the answers below come from the flag.
    for (const [name, args] of Object.entries(calls)) expect(await statusOf(operator.rpc(name, args)), name).toBe(403);
    await backend().sql('update coaches set is_admin = true where id = $1', [operator.id]);
    // All sign-ins are moved 31 days back before the client opens the card and the coach renames
    // it. The counts must still show one active coach and one active client.
    await backend().exec(`update auth.users set last_sign_in_at = now() - interval '31 days'`);
    await call(client, 'my_client_card');
    await must(patch(coach, 'clients', client.card.client_id, { name: 'Вера' }));

    expect(await call(operator, 'admin_user_counts')).toMatchObject({ coaches_active: 1, clients_active: 1 });
    expect((await list(operator, 'admin_user_growth')).at(-1)).toMatchObject({ day: day(0) });
    // The three journal rows are the insert and the update that come with a new linked card, and
    // the renaming just above.
    expect((await list(operator, 'admin_coaches'))[0]).toMatchObject({ coach_email: coach.email, log_rows: 3 });
    expect(await list(operator, 'admin_coach_clients', ofCoach)).toMatchObject([{ client_name: 'Вера' }]);
    // With a limit of one the newest entry comes back, the renaming, and it shows the client's
    // name for the operator to read.
    expect(await list(operator, 'admin_change_log', { ...ofCoach, p_limit: 1 })).toMatchObject([
      { client_name: 'Вера', op: 'update' },
    ]);
  });
});
