/*
 * Checks, once for each engine that onBothEngines supplies, what becomes of cards, files and
 * logins when cards are merged, put back, reset or deleted, and when the schema files run again.
 * The tests make their own coaches and clients through the helpers, act through API calls or plain
 * SQL, then compare row counts or the rows themselves. A merge is undone by inserting a card with
 * its former id, so the merge has to come first in those tests. Counts taken with rowsNaming
 * before an operation are the yardstick after it, which makes the place of each snapshot part of
 * the test.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { readSchemaFiles } from '../local/schemaFiles';
import { onBothEngines } from './support/engines';
import { fillEveryTable, rowsNaming, storeRow } from './support/everyTable';
import * as make from './support/people';
import {
  add,
  call,
  canReadFile,
  day,
  insert,
  list,
  must,
  NOW,
  patch,
  read,
  refusal,
  statusOf,
  storeFile,
} from './support/steps';

/**
 * The direction matters: the first card stays and the second goes into it, so merging(kept, card)
 * leaves kept.
 */
const merging = (kept: make.Card, merged: make.Card) => ({ p_keep: kept.client_id, p_merge: merged.client_id });

onBothEngines((backend) => {
  // Can be called several times on one backend, as the reset test does to have independent coaches
  // side by side.
  async function fullHouse() {
    const [coach, client] = await make.coachWithClient(backend());
    await fillEveryTable(backend(), coach, client);
    return { coach, client };
  }

  test('a merge moves the rows of every table, and may be repeated', async () => {
    const { coach, client } = await fullHouse();
    const photo = `body-measurement-photos/${coach.id}/${client.card.client_id}/m/front.jpg`;
    await must(storeFile(coach, photo));
    // Counts per table for the card that is about to go. They are taken before the kept card
    // exists, so nothing of that card is in them.
    const before = await rowsNaming(backend(), client.card.client_id);
    const kept = await make.newCard(coach);
    // Both calls run before anything is counted: rows doubled or lost by the second one would show
    // in the same comparisons.
    for (const _repeat of [1, 2]) await call(coach, 'merge_clients', merging(kept, client.card));

    // Takes out the tables whose rows do not simply pass to the kept card; what remains in moved
    // has to turn up there with the same counts. change_log falls back to 0, since a table without
    // rows may have no key and undefined + 1 would be NaN.
    const {
      attention_snooze,
      client_regulation_versions,
      client_regulation_consents,
      // Nobody has left the card that he holds.
      client_past_links,
      // When something was typed on a card is its own.
      typing_times,
      change_log = 0,
      ...moved
    } = before;
    const left = [attention_snooze, client_regulation_versions, client_regulation_consents, client_past_links];
    // Proves that the tables set aside had rows at all; without it, an empty table would pass
    // unnoticed as a justified exception.
    expect([...left, typing_times]).toEqual([1, 1, 2, 1, 1]);
    // The journal has one entry more: that of the kept card's making.
    const { merged_rows: _memory, merged_cards: _earlier, ...present } = await rowsNaming(backend(), kept.client_id);
    expect(present).toEqual({ ...moved, change_log: change_log + 1 });
    // The old id may still be found in these tables and no others. toEqual compares arrays in
    // order, so the order in which rowsNaming gives its keys counts here too.
    expect(Object.keys(await rowsNaming(backend(), client.card.client_id))).toEqual([
      'change_log',
      'clients',
      'merged_cards',
      'merged_rows',
      'typing_times',
    ]);
    // The path still has the id of the merged card in it, so the right to read has to follow the
    // merge and not just the folder's name.
    expect(await canReadFile(client, photo)).toBe(true);
  });

  test('a merged card that comes back has its client again, and keeps his things from whoever has the other', async () => {
    const { coach, client } = await fullHouse();
    const { card } = client;
    const photo = `body-measurement-photos/${coach.id}/${card.client_id}/m/front.jpg`;
    await must(storeFile(coach, photo));
    // Two cards for a chain: card goes into first, then first into second. What began on card has
    // thus moved twice before it is asked back.
    const [first, second] = [await make.newCard(coach), await make.newCard(coach)];
    await call(coach, 'merge_clients', merging(first, card));
    await call(coach, 'merge_clients', merging(second, first));
    // Only id, coach and name are given: the link to the client and his things have to come from
    // what the merges remembered.
    const returning = [card, first].map(({ client_id: id }) => ({ id, coach_id: coach.id, name: 'Карточка' }));
    const thief = await make.newCoach(backend());
    // Tried before the coach's own insert, so that the refusal cannot come from an id that is
    // already taken.
    expect(await statusOf(insert(thief, 'clients', { ...returning[0], coach_id: thief.id }))).toBe(403);
    // Both cards of the chain return in a single insert, the one merged first standing first.
    await must(insert(coach, 'clients', returning));

    // toMatchObject also compares the length of an array: the client has one account row, and it
    // names his first card again, not first or second.
    expect(await read(client, 'client_accounts')).toMatchObject([card]);
    expect(await canReadFile(client, photo)).toBe(true);
    const left = Object.keys(await rowsNaming(backend(), second.client_id));
    expect(left.sort()).toEqual(['change_log', 'client_policy_overrides', 'clients', 'lent_folders']);
    // Somebody else now takes the card through which the photo had passed, and must gain no right
    // to it from that.
    const next = await make.takeCard(backend(), coach, second);
    expect(await canReadFile(next, photo)).toBe(false);
  });

  test('a child that was merged into its payer has its sessions on the family package again, but no place that went to somebody else', async () => {
    const coach = await make.newCoach(backend());
    const [payer, friend, successor] = [
      await make.newCard(coach),
      await make.newCard(coach),
      await make.newCard(coach),
    ];
    const family = { payer_client_id: payer.client_id };
    const child = await make.newCard(coach, family);
    // The session is the child's while its contract is the payer's. After the undoing this split
    // has to be there again, although for a time both belonged to one card.
    const session = await make.newSession(coach, child, { contract_id: await make.newContract(coach, payer) });
    // Here the child holds the second place on a friend's contract, which the merge passes on and
    // the coach then gives to successor.
    const shared = await make.newContract(coach, friend, { pair_client_id: child.client_id });
    await call(coach, 'merge_clients', merging(payer, child));
    // Has to happen between the merge and the return: the undoing then finds the place changed and
    // must leave it with successor.
    await must(patch(coach, 'active_contracts', shared, { pair_client_id: successor.client_id }));
    await must(insert(coach, 'clients', { id: child.client_id, coach_id: coach.id, name: 'Карточка', ...family }));

    expect(await read(coach, 'sessions')).toMatchObject([{ id: session, ...child }]);
    const packages = await read(coach, 'active_contracts');
    expect(packages.find(({ id }) => id === shared)).toMatchObject({ pair_client_id: successor.client_id });
  });

  test('files that a client has stored between a merge and its undoing are his, and nobody else’s', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const kept = await make.newCard(coach);
    await call(coach, 'merge_clients', merging(kept, client.card));
    // The folder bears the id of the kept card, because that is the client's card while he stores
    // the files. After the undoing, the id in the path and the owner differ.
    const folder = `${coach.id}/${kept.client_id}`;
    const files = [
      `body-measurement-photos/${folder}/client/m/front.jpg`,
      `payment-receipts/${folder}/${randomUUID()}.jpg`,
    ];
    for (const file of files) await must(storeFile(client, file));
    await must(insert(coach, 'clients', { id: client.card.client_id, coach_id: coach.id, name: 'Карточка' }));

    const next = await make.takeCard(backend(), coach, kept);
    const later = `body-measurement-photos/${folder}/client/m/back.jpg`;
    await must(storeFile(next, later));
    // One answer per file, in the order front, receipt, back; the last is the file of the kept
    // card's next client.
    const reading = (user: typeof next) => Promise.all([...files, later].map((file) => canReadFile(user, file)));
    // The answers to these requests are not looked at. That the deletion had no effect is seen
    // below, where the first client can still read both files.
    for (const file of files) await next.request('DELETE', `/storage/v1/object/${file}`);
    // The first row is the returned client, the second the new one. They share a folder, yet
    // neither reads what the other has stored.
    expect([await reading(client), await reading(next)]).toEqual([
      [true, true, false],
      [false, false, true],
    ]);

    // The deletions add up: at the second call the kept card is still deleted from the first.
    const abandoned = async (deleted: make.Card) => {
      await must(patch(coach, 'clients', deleted.client_id, { status: 'deleted' }));
      return call(coach, 'list_deleted_cards_with_files', { p_gone: [] });
    };
    // The kept card's folder still holds files of the returned client, whose card is in use, so it
    // is not listed yet.
    expect(await abandoned(kept)).toEqual([]);
    // With both cards deleted the folder is listed, under the id in its path, which is the kept
    // card's and not that of the files' owner.
    expect(await abandoned(client.card)).toEqual([kept.client_id]);
  });

  test('a merged card has its client again also after a reset, but not one who has left since', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const { card } = client;
    const comeBack = () => insert(coach, 'clients', { id: card.client_id, coach_id: coach.id, name: 'Карточка' });
    await call(coach, 'merge_clients', merging(await make.newCard(coach), card));
    // The reset falls between merge and return, so the memory of the merge has to outlast it;
    // otherwise the card would come back without its client.
    await call(coach, 'reset_coach_data');
    await must(comeBack());
    expect(await list(client, 'my_client_card')).toMatchObject([{ id: card.client_id }]);

    // The same card is merged a second time, into another fresh card, so comeBack can insert its
    // id once more.
    await call(coach, 'merge_clients', merging(await make.newCard(coach), card));
    const next = await make.newCoach(backend());
    // The call answers with the id of the client's card at the new coach, with which
    // my_client_card is compared below.
    const present = await call(client, 'switch_coach', make.application(await make.newInvite(next)));
    await must(comeBack());
    expect(await list(client, 'my_client_card')).toMatchObject([{ id: present }]);
    // The past link names the returned card, not the one that he was on when he left.
    expect(await read(coach, 'client_past_links')).toMatchObject([card]);
  });

  test('whoever gets his card back after a merge still trains with whom he agreed to meanwhile', async () => {
    const [coach, { card }] = await make.coachWithClient(backend());
    const [kept, guest] = [await make.newCard(coach), await make.newCard(coach)];
    await call(coach, 'merge_clients', merging(kept, card));
    // Contract and session are made on the kept card after the merge, and the contract is dated
    // accordingly, so neither is among the rows that the merge moved.
    const contract_id = await make.newContract(coach, kept, { created_at: new Date().toISOString() });
    const id = await make.newSession(coach, kept, { contract_id });
    const hours = { slot_date: day(3), window_start: '10:00', window_end: '10:00' };
    // The guest is the one who asks; partner_session_id ties his request to the session that
    // changes cards below.
    const request = { ...guest, ...hours, id: randomUUID(), status: 'agreed', partner_session_id: id };
    await storeRow(backend(), 'join_requests', request);
    const yes = { request_id: request.id, client_id: kept.client_id, session_id: id, answer: 'yes' };
    await storeRow(backend(), 'join_invites', { ...yes, slot_date: day(3), start_time: '10:00' });
    await must(insert(coach, 'clients', { id: card.client_id, coach_id: coach.id, name: 'Карточка' }));
    // Though made on the kept card, the session goes with the client to his returned card. Its id
    // stays the same, so the guest's request still points to it.
    expect(await read(coach, 'sessions')).toMatchObject([{ id, ...card }]);
    expect(await read(coach, 'join_requests')).toMatchObject([{ partner_session_id: id }]);
  });

  test('a card gives back what a merge has brought it, but not what was written on it since', async () => {
    const coach = await make.newCoach(backend());
    const told = { health_notes: 'грыжа L5', client_phone: '7' };
    const [kept, merged] = [await make.newCard(coach), await make.newCard(coach, told)];
    await call(coach, 'merge_clients', merging(kept, merged));
    // p_seen repeats the text that the merge has brought to the kept card, which had no notes of
    // its own.
    const text = { p_text: 'колено', p_seen: 'грыжа L5' };
    await call(coach, 'set_client_health_notes', { p_client: kept.client_id, ...text });
    await must(insert(coach, 'clients', { id: merged.client_id, coach_id: coach.id, name: 'Карточка', ...told }));
    // Ascending order puts null last in Postgres: the merged card with phone 7 comes first, the
    // kept one without a phone second.
    const cards = await read(coach, 'clients?order=client_phone');
    // The phone leaves the kept card because it came with the merge; the notes stay because they
    // were rewritten after it.
    expect(cards).toMatchObject([
      { id: merged.client_id, ...told },
      { id: kept.client_id, health_notes: 'колено', client_phone: null },
    ]);
  });

  test('a merge fills the gaps of the kept card, whose own things win', async () => {
    const [coach, client] = await make.coachWithClient(backend(), {
      phone: '2',
      goal: 'Б',
      sessions_left: -2.5,
      tags: ['b', 'c'],
      shop_enabled: true,
    });
    const merged = client.card;
    // Set against the merged card on purpose: goal is filled on both, sessions_left is to be
    // added, tags overlap in b, and the payer is the very card that is merged.
    const kept = await make.newCard(coach, {
      goal: 'А',
      sessions_left: -1,
      tags: ['a', 'b'],
      rebook_reminder: true,
      payer_client_id: merged.client_id,
      guardian_view: true,
    });
    // Written by the client himself, so that the time of his change is stored too; the query after
    // the merge filters on it.
    await call(client, 'set_my_health_notes', { p_text: 'грыжа L5' });
    await call(client, 'set_my_join_open', { p_client_id: merged.client_id, p_open: false });
    const referrer = await make.newCard(coach);
    // Here the merged card's id stands as the value of period on a third card's row, and has to be
    // rewritten there as well.
    await add(coach, 'reward_grants', { ...referrer, kind: 'friend', period: merged.client_id });
    const program_id = await make.newProgramOnSale(coach, 1);
    // The index serves as the value: 0 for the kept card, 1 for the merged one. A 0 in the results
    // below therefore means that the kept card's row has won.
    for (const [value, card] of [kept, merged].entries()) {
      await must(
        insert(coach, 'body_composition_goals', { key: `${card.client_id}:bmi`, ...card, metric: 'bmi', value }),
      );
      await must(insert(coach, 'client_exercise_setups', { ...card, exercise_id: program_id, setup: String(value) }));
      await add(coach, 'client_program_assignments', { ...card, program_id });
      const bought = [randomUUID(), coach.id, card.client_id];
      await backend().sql(
        'insert into program_purchases (id, coach_id, client_id, program_id) values ($1, $2, $3, $4)',
        [...bought, program_id],
      );
      await backend().sql('insert into package_purchases (id, coach_id, client_id) values ($1, $2, $3)', bought);
    }
    await call(coach, 'merge_clients', merging(kept, merged));

    // The filter makes the row vanish from the answer if the time of the client's change was lost.
    // Debts add up, -1 + -2.5 = -3.5, and tags are united without a second b. The kept card's
    // shop_enabled stays false against the merged card's true, while the client's join_open false
    // comes over. Payer and guardian view are cleared, as the card would otherwise be its own
    // payer.
    expect(
      await read(coach, `clients?id=eq.${kept.client_id}&health_notes_client_changed_at=not.is.null`),
    ).toMatchObject([
      {
        phone: '2',
        goal: 'А',
        sessions_left: -3.5,
        tags: ['a', 'b', 'c'],
        health_notes: 'грыжа L5',
        shop_enabled: false,
        rebook_reminder: true,
        join_open: false,
        payer_client_id: null,
        guardian_view: false,
      },
    ]);
    expect(await read(coach, 'reward_grants')).toMatchObject([{ period: kept.client_id }]);
    expect(await read(client, 'body_composition_goals')).toMatchObject([{ value: 0 }]);
    expect(await list(client, 'list_my_exercise_setups')).toMatchObject([{ setup: '0' }]);
    // The kept card's purchase was inserted first and stays active; the merged card's is not
    // dropped but marked as refunded.
    expect(await read(client, 'program_purchases?order=created_at')).toMatchObject([
      { status: 'active' },
      { status: 'refunded' },
    ]);
    expect(await read(client, 'package_purchases?order=created_at')).toMatchObject([
      { status: 'pending' },
      { status: 'rejected' },
    ]);
  });

  test('two people are not merged', async () => {
    const [coach, { card }] = await make.coachWithClient(backend());
    const partner = await make.newCard(coach);
    await make.newContract(coach, partner, { pair_client_id: card.client_id });
    // In turn: a partner on a shared contract, a card with a login of its own, a deleted card, and
    // the card itself. The first two must also name their reason, since a bare 400 could come from
    // something else.
    const cases = [
      [partner, /^400 .*pair_contract/],
      [(await make.newClient(backend(), coach)).card, /^400 .*both_accounts/],
      [await make.newCard(coach, { status: 'deleted' }), /^400/],
      [card, /^400/],
    ] as const;
    for (const [other, answer] of cases)
      expect(await refusal(coach.rpc('merge_clients', merging(card, other)))).toMatch(answer);
    // The card, the partner, the second client and the deleted card: four refusals have removed
    // none.
    expect(await read(coach, 'clients')).toHaveLength(4);
  });

  test('a reset leaves the login and its links; a deleted account leaves word for its clients; a neighbour notices neither', async () => {
    const [reset, deleted, neighbour] = [await fullHouse(), await fullHouse(), await fullHouse()];
    // Taken before the first reset and compared at the very end, after the deletions as well.
    const untouched = await rowsNaming(backend(), neighbour.coach.id);
    await call(reset.coach, 'reset_coach_data');
    expect(await rowsNaming(backend(), reset.coach.id)).toEqual({
      coaches: 1,
      client_accounts: 1,
      client_past_links: 1,
      partner_links: 1,
      usage_counts: 1,
      // The sample, and one for each of the six rows that only a client may write.
      erased_rows: 7,
      lent_folders: 1,
      merged_cards: 1,
      merged_rows: 1,
      // The sample, and that of the coach's own requests.
      page_saves: 2,
    });
    // The account row counted above is still there, but it leads to no card any more.
    expect(await list(reset.client, 'my_client_card')).toEqual([]);

    await call(deleted.coach, 'delete_my_account');
    const removedByHost = await fullHouse();
    // Removes the login directly in the database, past delete_my_account; both ways must end in
    // the same state.
    await backend().sql('delete from auth.users where id = $1', [removedByHost.coach.id]);
    for (const id of [removedByHost.coach.id, deleted.coach.id]) expect(await rowsNaming(backend(), id)).toEqual({});
    for (const { client } of [removedByHost, deleted]) {
      expect(await rowsNaming(backend(), client.card.client_id)).toEqual({ client_accounts: 1 });
      // The client's row outlives his coach, with the coach taken out and the status revoked, so
      // that he can still learn what happened.
      expect(await read(client, 'client_accounts')).toMatchObject([{ coach_id: null, status: 'revoked' }]);
    }
    expect(await rowsNaming(backend(), neighbour.coach.id)).toEqual(untouched);
  });

  test('a client who deletes his account leaves his card and history, and nothing that waits', async () => {
    const { coach, client } = await fullHouse();
    // The first three tables must be empty for this card afterwards and the journal gains one
    // entry; history is what has to stay, count for count.
    const { client_accounts, client_past_links, client_slot_watches, change_log, ...history } = await rowsNaming(
      backend(),
      client.card.client_id,
    );
    await call(client, 'delete_my_account');
    expect(await rowsNaming(backend(), client.card.client_id)).toEqual({
      ...history,
      change_log: Number(change_log) + 1,
    });
    // The request remains as a row, and so in the counts of history, but no longer waits for an
    // answer.
    expect(await read(coach, 'booking_requests')).toMatchObject([{ status: 'withdrawn' }]);
    expect(await read(coach, `clients?id=eq.${client.card.client_id}`)).toMatchObject([{ client_joined_at: null }]);
    // Counted by the login's id this time, not the card's.
    expect(Object.keys(await rowsNaming(backend(), client.id))).toEqual(['api_outbox', 'coach_invites']);
  });

  test('running the files again keeps every row and brings an earlier database up to date', async () => {
    const { coach, client } = await fullHouse();
    const deleted = await make.newCard(coach, { status: 'deleted' });
    // Schema and counts are both recorded before the damage below, as the state to which the files
    // must lead back.
    const present = await describeSchema();
    const rows = await rowsNaming(backend(), coach.id);
    // Makes the database differ in the ways that an earlier one could: things absent, things
    // changed, and things given up since, such as payments_given_up or the grant to anon. Running
    // the files has to add the first, restore the second and remove the last.
    await backend().exec(`
      drop table coach_month_goals;
      alter table notes drop column due_date;
      drop index sessions_by_date;
      alter table workout_messages drop constraint workout_messages_length;
      alter table booking_requests drop constraint booking_requests_kind,
        add constraint booking_requests_kind check (kind <> 'reschedule');
      comment on constraint booking_requests_kind on booking_requests is 'an earlier text';
      alter table payments add constraint payments_given_up check (amount > 0);
      comment on constraint payments_given_up on payments is 'check (amount > 0)';
      create policy given_up on payments for select to authenticated using (true);
      grant delete on contract_events to authenticated;
      drop policy sessions_select on sessions;
      drop view app.shown_sessions cascade;
      create view app.shown_sessions as select id, 'gone' as given_up, client_id from sessions;
      grant execute on function merge_clients to anon`);
    expect(await list(client, 'list_my_payments')).not.toEqual([]);
    // Without this the equality after the run would prove nothing, as the damage might not show in
    // the description.
    expect(await describeSchema()).not.toEqual(present);
    // From before a deletion took them along.
    await storeRow(backend(), 'client_workouts', { id: randomUUID(), ...deleted, date: day(0) });

    for (const file of readSchemaFiles()) await backend().exec(file.sql);
    expect(await describeSchema()).toEqual(present);
    // The dropped table came back empty; this puts a row in again so that the counts can agree
    // with those from before.
    await must(insert(coach, 'coach_month_goals', { coach_id: coach.id, month: '2026-03', updated_at: NOW }));
    expect(await rowsNaming(backend(), coach.id)).toEqual(rows);
    // A random id matches no note: the 204 shows only that due_date can be named in a request
    // again.
    expect(await statusOf(patch(coach, 'notes', randomUUID(), { due_date: day(1) }))).toBe(204);
  });

  test('the update closes to strangers what earlier versions have left open of a card', async () => {
    const coach = await make.newCoach(backend());
    const [former, anna] = [await backend().signUp('client'), await make.newClient(backend(), coach)];
    const card = await make.newCard(coach);
    // Made for the card while it was still free; the merge below then gives it to Anna.
    const old = await make.newInvite(coach, card);
    await call(coach, 'merge_clients', merging(card, anna.card));
    // Opens the old code again after the merge, to stand for a database in which it was never
    // revoked.
    await backend().sql('update coach_invites set revoked_at = null where code = $1', [old]);
    // Made after the merge, so for the card as it is now. The update has to tell it from the old
    // code, though both name the same card.
    const meant = await make.newInvite(coach, card);
    await storeRow(backend(), 'client_past_links', { user_id: former.id, ...card, reason: 'lost' });

    for (const file of readSchemaFiles()) await backend().exec(file.sql);
    expect(await list(former, 'list_my_past_history')).toEqual([]);
    const redeem = async (code: string) =>
      statusOf((await backend().signUp('client')).rpc('redeem_invite', make.application(code)));
    // A new user signs up for each code, so the second answer does not depend on what the first
    // user did.
    expect([await redeem(old), await redeem(meant)]).toEqual([400, 200]);
  });

  // Gives one line of text per fact, sorted, so that two states can be compared as lists. format
  // and concat_ws cope with nulls, such as a column without a default, where || would make the
  // whole line null. Function bodies, view definitions and comments on constraints are not
  // included, so a difference in those does not show here.
  function describeSchema() {
    return backend().sql(`
      select format('%s.%s %s %s %s', table_name, column_name, data_type, is_nullable, column_default) as fact
        from information_schema.columns where table_schema = 'public'
      union all select conname || ' ' || pg_get_constraintdef(oid) from pg_constraint where connamespace = 'public'::regnamespace
      union all select indexdef from pg_indexes where schemaname = 'public'
      union all select concat_ws(' ', policyname, qual, with_check) from pg_policies
      union all select concat_ws(' ', table_name, grantee, privilege_type) from information_schema.table_privileges where table_schema = 'public'
      union all select concat_ws(' ', routine_name, grantee) from information_schema.routine_privileges where routine_schema = 'public'
      order by 1`);
  }
});
