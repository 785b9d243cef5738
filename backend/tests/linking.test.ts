/*
 * Checks how an account becomes tied to a coach's card, and what happens to access and data when
 * that tie is made, moved, merged or ended. Ways in are an invite code, a friend request and a
 * change of coach; after a change the former card is reached through a past link, from which
 * copy_past_history fills the present card. Copying therefore follows the move, and many tests
 * compare the number it returns with the rows that were entered. The last tests cover what client,
 * coach and payer may read or change. Each test makes its own coaches and clients.
 */
import { expect, test } from 'vitest';
import type { TestUser } from '../local/testBackend';
import type { Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, firstId, insert, list, must, NOW, patch, read, refusal } from './support/steps';

onBothEngines((backend) => {
  test('an invite is refused when it is closed or the applicant does not fit, and a repeat changes nothing', async () => {
    const coach = await make.newCoach(backend());
    const user = await backend().signUp('client');
    // By default the same client tries throughout. He must still be free when the first good
    // attempt comes, so a refused one may not leave him half linked.
    const redeem = (code: string, changes?: Row, who = user) =>
      who.rpc('redeem_invite', make.application(code, changes));
    // The second card exists but has the status deleted, so that an invite can point at a card
    // nobody may join any more.
    const [card, tombstone] = [await make.newCard(coach), await make.newCard(coach, { status: 'deleted' })];
    const [code, revoked] = [await make.newInvite(coach, card), await make.newInvite(coach)];
    await must(coach.rest('PATCH', `coach_invites?code=eq.${revoked}`, { revoked_at: NOW }));

    // Three codes that open nothing: one revoked, one that leads to a deleted card, and one not
    // made for any coach here. The lookup answers with an empty list, while redeeming gives an
    // error.
    for (const closed of [revoked, await make.newInvite(coach, tombstone), make.newCode()]) {
      expect(await list(backend().anon, 'lookup_invite', { p_code: closed })).toEqual([]);
      expect(await refusal(redeem(closed))).toMatch(/^400 .*недействительно/);
    }
    // From here the code is good and the fault lies with the applicant: no consent, a name of
    // blanks alone, or the account of a coach.
    expect(await refusal(redeem(code, { p_consent: false }))).toMatch(/^400 .*согласия/);
    expect(await refusal(redeem(code, { p_name: ' ' }))).toMatch(/^400 .*имени/);
    expect(await refusal(redeem(code, {}, coach))).toMatch(/^400 .*тренерская/);

    // Letter case does not matter in a code. The same person redeeming it again gets the same card
    // id instead of an error, whereas a second person is refused, since the card is taken.
    expect((await redeem(code.toLowerCase())).body).toBe(card.client_id);
    expect((await redeem(code)).body).toBe(card.client_id);
    expect(await refusal(redeem(code, {}, await backend().signUp('client')))).toMatch(/недействительно/);
    expect(await refusal(user.rpc('switch_coach', make.application(code)))).toMatch(/уже у этого тренера/);
    // Redeeming is for those without a coach. Whoever has one must go through switch_coach, which
    // in turn refuses the coach he is already with.
    expect(await refusal(redeem(await make.newInvite(await make.newCoach(backend()))))).toMatch(
      /^400 .*другим тренером/,
    );
  });

  // Each row returns the client who holds a card at the end, and the rows differ in how she came
  // by it. They are functions because backend() can be called once a test runs, not while the
  // table is being built.
  test.for<[string, (coach: TestUser, card: make.Card) => Promise<make.Client>]>([
    ['she has joined by another', async (coach, card) => ({ ...(await make.takeCard(backend(), coach, card)), card })],
    ['hers was merged into it', async (coach, card) => mergedInto(coach, card, await make.newClient(backend(), coach))],
    [
      'it was merged into hers',
      async (coach, card) => {
        // The reverse of the row above: her own card is kept and the one under test is merged
        // away, so it is put in as the card to be absorbed.
        const anna = await make.newClient(backend(), coach);
        return mergedInto(coach, anna.card, { ...anna, card });
      },
    ],
  ])('an old link to a client’s card opens it to nobody once %s', async ([, join]) => {
    const coach = await make.newCoach(backend());
    const card = await make.newCard(coach);
    // Made before she joins, so that the link is older than the event that has to close it.
    const old = await make.newInvite(coach, card);
    const anna = await join(coach, card);
    const stranger = await backend().signUp('client');
    expect(await refusal(stranger.rpc('redeem_invite', make.application(old)))).toMatch(/недействительно/);
    expect(await list(anna, 'my_client_card')).toMatchObject([{ id: anna.card.client_id }]);
    // The coach may still give it to her new account.
    await make.takeCard(backend(), coach, anna.card);
    // A card has one account at a time: when the new one takes it, the former one is left without
    // a card.
    expect(await list(anna, 'my_client_card')).toEqual([]);
  });

  test('a friend asks, is accepted once, and shows in the list of who brought him', async () => {
    const [coach, anna] = await make.coachWithClient(backend());
    const code = await call(anna, 'friend_code');
    // Ten characters from the digits and capital letters without I, L, O and U, which are easily
    // misread or misheard. Asking again gives the same code, so one already handed out stays good.
    expect(code).toMatch(/^[0-9A-HJKMNP-TV-Z]{10}$/);
    expect(await call(anna, 'friend_code')).toBe(code);
    expect(await list(backend().anon, 'friend_lookup', { p_code: code })).toEqual([
      { referrer_name: 'Анна', coach_name: 'Тренер' },
    ]);

    const friend = await backend().signUp('client');
    // Most rows hold more than one fault, and the message shows which is checked first. Anna with
    // the code X is linked and gives no consent either, yet she reads that the code is invalid.
    // After the code come the existing link or the coach's account, then consent, then the name.
    const refusals = [
      [anna, { p_code: 'X', p_consent: false }, 'недействительно'],
      [anna, { p_consent: false }, 'уже связана'],
      [coach, { p_consent: false }, 'тренерская'],
      [friend, { p_consent: false, p_name: '' }, 'согласия'],
      [friend, { p_name: '' }, 'имени'],
    ] as const;
    for (const [user, changes, fragment] of refusals) {
      expect(await refusal(user.rpc('friend_request', make.application(code, changes)))).toContain(fragment);
    }

    // Sends a request and returns its id in the shape that the coach's procedures take. Filtering
    // by pending finds the newest one, as an earlier request is no longer pending by then.
    const ask = async () => {
      await call(friend, 'friend_request', make.application(code, { p_name: 'Глеб Седов' }));
      return { p_id: await firstId(read(coach, 'friend_requests?status=eq.pending')) };
    };
    // The two calls run one after the other, and the second request takes the place of the first.
    // Accepting either of them later gives null, not an error.
    const [replaced, declined] = [await ask(), await ask()];
    await call(coach, 'decline_friend_request', declined);
    expect(await list(friend, 'my_friend_request')).toEqual([{ status: 'declined', coach_name: 'Тренер' }]);
    for (const gone of [replaced, declined]) expect(await call(coach, 'accept_friend_request', gone)).toBeNull();

    // Being declined does not bar him from asking again. Another coach gets 403 for this request,
    // and accepting it twice returns the same card.
    const request = await ask();
    expect((await (await make.newCoach(backend())).rpc('accept_friend_request', request)).status).toBe(403);
    const card = await call(coach, 'accept_friend_request', request);
    expect(await call(coach, 'accept_friend_request', request)).toBe(card);
    // The friend holds the card from the moment of acceptance, but client_joined_at stays null,
    // unlike after an invite.
    expect(await list(friend, 'my_client_card')).toMatchObject([{ id: card, client_joined_at: null }]);
    // The period of a friend's reward holds the id of the friend's card; by it the list below
    // knows that this friend has been rewarded for.
    await add(coach, 'reward_grants', { ...anna.card, kind: 'friend', period: card });
    // Anna gets the first name alone, although the request was made as Глеб Седов.
    expect((await list(anna, 'my_friends'))[0]).toMatchObject({
      name: 'Глеб',
      status: 'accepted',
      was_client: false,
      gifted: true,
    });
  });

  // The request is settled by the joining itself, without a decision from the coach. It is
  // accepted and gets the card's id if he joins the same coach, and is withdrawn without a card
  // otherwise.
  test.for([
    ['the coach whom he has asked', 'accepted'],
    ['another one', 'withdrawn'],
  ])('a friend who waits for an answer and joins %s by a code: his request is %s', async ([whom, status]) => {
    const [coach, anna] = await make.coachWithClient(backend());
    const friend = await backend().signUp('client');
    await call(friend, 'friend_request', make.application(await call(anna, 'friend_code')));
    const joined = whom === 'another one' ? await make.newCoach(backend()) : coach;
    const card = await call(friend, 'redeem_invite', make.application(await make.newInvite(joined)));
    expect(await read(coach, 'friend_requests')).toMatchObject([
      { status, client_id: status === 'accepted' ? card : null },
    ]);
  });

  test('a former client who comes back as a friend gets his old card', async () => {
    const [coach, anna] = await make.coachWithClient(backend());
    const former = await make.newClient(backend(), coach, { status: 'finished' });
    const other = await make.newCoach(backend());
    await call(former, 'switch_coach', make.application(await make.newInvite(other)));
    // An account tied to a coach cannot send a friend request. The reset at the other coach ends
    // that tie, so he is free to ask his former coach.
    await call(other, 'reset_coach_data');

    await call(former, 'friend_request', make.application(await call(anna, 'friend_code')));
    // Filtering by was_client also proves that the request itself tells the coach of a former
    // client.
    const p_id = await firstId(read(coach, 'friend_requests?was_client=eq.true'));
    expect(await call(coach, 'accept_friend_request', { p_id })).toBe(former.card.client_id);
    // The card was finished and is active again. It is his present card now, so it no longer
    // counts as past history.
    expect(await list(former, 'my_client_card')).toMatchObject([{ status: 'active' }]);
    expect(await list(former, 'list_my_past_history')).toEqual([]);
  });

  test.for(['has left it', 'has deleted her account'])(
    'a card that was taken from somebody never goes back to him, nor what is known of its client, once she %s',
    async (left) => {
      const [coach, boris] = await make.coachWithClient(backend());
      const card = await make.newCard(coach, { health_notes: 'Колено' });
      // Two accounts take the same card in turn. Anna is thus the last rightful holder, and the
      // first one must gain nothing when she goes.
      const former = await make.takeCard(backend(), coach, card);
      const anna = await make.takeCard(backend(), coach, card);
      const other = await make.newCoach(backend());
      // Gives back the raw response. For the displaced client the outcome of the call does not
      // matter, just that no notes reach him; for Anna it is wrapped in must.
      const copy = (user: TestUser) => user.rpc('copy_past_history', { p_link: null, p_consent: true });
      const notes = async (user: TestUser) => (await list(user, 'my_client_card'))[0]?.['health_notes'];
      if (left === 'has left it') await call(anna, 'switch_coach', make.application(await make.newInvite(other)));
      else await call(anna, 'delete_my_account');

      await call(former, 'friend_request', make.application(await call(boris, 'friend_code')));
      const p_id = await firstId(read(coach, 'friend_requests?status=eq.pending'));
      // He is accepted as a new client on a new card, even though the old one stands empty.
      expect(await call(coach, 'accept_friend_request', { p_id })).not.toBe(card.client_id);
      await copy(former);
      expect(await notes(former)).toBeNull();
      // A second way round: from another coach his time with the first one is past, and copying it
      // must not bring the notes along either.
      await call(former, 'switch_coach', make.application(await make.newInvite(other)));
      await copy(former);
      expect(await notes(former)).toBeNull();

      // After deletion Anna has no account left to read with. If she has merely moved, the card is
      // her history and its notes do reach her.
      if (left !== 'has left it') return;
      expect(await list(anna, 'list_my_past_history')).toMatchObject([{ client_id: card.client_id }]);
      await must(copy(anna));
      expect(await notes(anna)).toBe('Колено');
    },
  );

  test('history carried there and back is not doubled, and is nobody else’s to carry', async () => {
    const [first, anna] = await make.coachWithClient(backend(), { self_workouts: true });
    const second = await make.newCoach(backend());
    await make.newSession(first, anna.card, { date: day(-9), status: 'done' });
    await make.newSession(first, anna.card, { date: day(-8), status: 'cancelled' });
    await add(first, 'body_composition_analyses', { ...anna.card, measured_on: day(-9), created_at: NOW });
    const exerciseId = await add(first, 'exercises', { coach_id: first.id, name: 'Своя тяга' });
    // A workout of her own names its exercise inside the stored list, as e- and the id. Copying
    // has to find it there, because no session refers to it.
    const done = {
      exercises: [{ id: 'cwe-1', exerciseId: `e-${exerciseId}`, name: 'Тяга', sets: [{ reps: 9, done: true }] }],
    };
    const ownId = await add(anna, 'client_workouts', { ...anna.card, ...done, date: day(-7) });
    // No exercises and no start time: this workout stays behind when the history is copied.
    await add(anna, 'client_workouts', { ...anna.card, date: day(-6) });
    const copy = { p_link: null, p_consent: true };
    const client_id = String(await call(anna, 'switch_coach', make.application(await make.newInvite(second))));

    const stranger = await make.newClient(backend(), second);
    // The id of a link is not enough to use it: another client who passes Anna's gets 403, and
    // Anna herself gets 400 without consent.
    const p_link = await firstId(read(first, 'client_past_links'));
    expect((await stranger.rpc('copy_past_history', { ...copy, p_link })).status).toBe(403);
    expect((await anna.rpc('copy_past_history', { ...copy, p_consent: false })).status).toBe(400);
    expect(await list(anna, 'list_my_past_history')).toMatchObject([
      { client_workouts: [{ id: ownId, ...done }, { date: day(-6) }] },
    ]);
    // Five rows were entered: two sessions, an analysis and two workouts. Three are copied, and
    // the empty workout of day(-6) is among those left behind.
    expect(await call(anna, 'copy_past_history', copy)).toBe(3);
    expect(await read(second, 'client_workouts')).toMatchObject([{ client_id, ...done, date: day(-7) }]);
    expect(await read(second, 'exercises')).toMatchObject([{ id: exerciseId, hidden: true }]);

    await make.newSession(second, { coach_id: second.id, client_id }, { date: day(-1), status: 'solo' });
    await must(patch(second, 'clients', client_id, { self_workouts: true }));
    // This one has no exercises either, but it has a start time, and that is enough for it to be
    // carried back.
    await add(anna, 'client_workouts', { coach_id: second.id, client_id, date: day(-2), started_at: NOW });
    await call(anna, 'switch_coach', make.application(await make.newInvite(first, anna.card)));
    // The two are what came about at the second coach: the session of day(-1) and the workout of
    // day(-2). What had come from the first coach is not carried back to him, so each date below
    // appears once.
    expect(await call(anna, 'copy_past_history', copy)).toBe(2);
    expect((await list(anna, 'list_my_sessions')).map(({ date }) => date)).toEqual([day(-9), day(-8), day(-1)]);
    expect((await read(anna, 'client_workouts?order=date')).map(({ date }) => date)).toEqual([-7, -6, -2].map(day));
  });

  test('a card that the former coach has deleted says so, and has nothing to copy', async () => {
    const [first, anna] = await make.coachWithClient(backend());
    await call(anna, 'switch_coach', make.application(await make.newInvite(await make.newCoach(backend()))));
    expect(await list(anna, 'list_my_past_history')).toMatchObject([{ card_deleted: false }]);
    await must(patch(first, 'clients', anna.card.client_id, { status: 'deleted' }));
    // The link outlives the card. The entry stays in her list with card_deleted set, and a copy
    // that took nothing leaves history_copied_at null.
    expect(await call(anna, 'copy_past_history', { p_link: null, p_consent: true })).toBe(0);
    expect(await list(anna, 'list_my_past_history')).toMatchObject([{ card_deleted: true, history_copied_at: null }]);
  });

  test.for(['before the reset', 'after it'])(
    'a client who has changed coach %s reads his history again once a backup brings his former card back',
    async (moved) => {
      const [first, anna] = await make.coachWithClient(backend());
      // The restored card must have the id of the lost one, since by that id the account finds its
      // history again.
      const card = { id: anna.card.client_id, coach_id: first.id, name: 'Карточка' };
      const measurement = { ...anna.card, measured_on: day(-9), created_at: day(-9) };
      const invite = await make.newInvite(await make.newCoach(backend()));
      // Kept as a function because the case decides whether it runs before or after the reset. The
      // invite is made beforehand for both.
      const move = () => call(anna, 'switch_coach', make.application(invite));
      if (moved === 'before the reset') await move();
      await call(first, 'reset_coach_data');
      if (moved === 'after it') await move();
      // With the card gone there is no history to show, in whichever order the two events came.
      expect(await list(anna, 'list_my_past_history')).toEqual([]);

      await must(insert(first, 'clients', card));
      await make.newSession(first, anna.card, { date: day(-9), status: 'done' });
      await add(first, 'body_measurements', measurement);
      // An empty object matches a row of whatever content, but the length of the list still
      // counts: one session and one measurement, hence the 2 copied below.
      const history = { coach_id: first.id, card_deleted: false, sessions: [{}], body_measurements: [{}] };
      expect(await list(anna, 'list_my_past_history')).toMatchObject([history]);
      expect(await read(first, 'client_past_links')).toMatchObject([anna.card]);
      expect(await call(anna, 'copy_past_history', { p_link: null, p_consent: true })).toBe(2);
    },
  );

  test('whoever comes back to his coach on a new card has no workout twice once the two cards are one', async () => {
    const [first, anna] = await make.coachWithClient(backend());
    const second = await make.newCoach(backend());
    await make.newSession(first, anna.card, { date: day(-9), status: 'done' });
    await add(first, 'body_measurements', { ...anna.card, measured_on: day(-9), created_at: NOW });
    // The invite names no card, so every arrival opens a new one, even with a coach who still has
    // an old card of hers.
    const moveTo = async (coach: TestUser) => {
      const client_id = String(await call(anna, 'switch_coach', make.application(await make.newInvite(coach))));
      return { coach_id: coach.id, client_id };
    };
    const copy = (p_link: unknown = null) => call(anna, 'copy_past_history', { p_link, p_consent: true });
    const elsewhere = await moveTo(second);
    expect(await copy()).toBe(2);
    await make.newSession(second, elsewhere, { date: day(-1), status: 'done' });
    const again = await moveTo(first);
    // Just the session of day(-1) is new to the first coach. The older one and the measurement
    // still lie on her old card there, and naming that link outright copies nothing either.
    expect(await copy()).toBe(1);
    expect(await copy(await firstId(read(first, 'client_past_links')))).toBe(0);

    // The merge is what joins the old card to the new one. Rows that had been copied would be
    // doubled here, and the past link goes, because the card is her present one again.
    await call(first, 'merge_clients', { p_keep: anna.card.client_id, p_merge: again.client_id });
    expect((await list(anna, 'list_my_sessions')).map(({ date }) => date)).toEqual([day(-9), day(-1)]);
    expect(await read(anna, 'body_measurements')).toHaveLength(1);
    expect(await read(first, 'client_past_links')).toEqual([]);
  });

  test('whoever follows his coach into a new account has no workout twice that the restored backup has brought there', async () => {
    const [former, anna] = await make.coachWithClient(backend());
    const present = await make.newCoach(backend());
    const card = await make.newCard(present);
    // Both coaches have a session on each of the three days; the second value is its status at the
    // present coach. The days differ in whether his copy can replace the former one.
    for (const [date, now] of [
      [day(-9), 'done'],
      [day(-8), 'cancelled'],
      [day(-7), 'done'],
    ] as const) {
      const session_id = await make.newSession(former, anna.card, { date, status: 'done' });
      await make.newSession(present, card, { date, status: now });
      // Entered there by hand, without the work.
      const set = { coach_id: former.id, session_id, exercise_id: former.id, set_index: 0 };
      // The former session of day(-7) holds a set, while the one at the present coach is bare.
      if (date === day(-7)) await add(former, 'workout_sets', set);
    }
    await call(anna, 'switch_coach', make.application(await make.newInvite(present, card)));
    // Day(-9) is done on both sides and is left alone. Day(-8) is cancelled at the present coach,
    // so the done one is brought. Day(-7) is brought for the sake of its set and then stands
    // twice.
    expect(await call(anna, 'copy_past_history', { p_link: null, p_consent: true })).toBe(2);
    expect((await read(present, 'sessions?status=eq.done')).map(({ date }) => date).sort()).toEqual([
      day(-9),
      day(-8),
      day(-7),
      day(-7),
    ]);
  });

  test('a client who changes coach frees the hours that he was to come at, and his former coach reads of it', async () => {
    const [coach, anna] = await make.coachWithClient(backend());
    const boris = await make.newClient(backend(), coach);
    const planned = (date: string, time: string, card = anna.card) => make.newSession(coach, card, { date, time });
    const yesterdays = await planned(day(-1), '10:00');
    // Both are today and count as begun, one by its hour and the other by the set recorded in it
    // below, although its hour is 23:59.
    const [started, begunEarly] = [await planned(day(0), '00:00'), await planned(day(0), '23:59')];
    await add(coach, 'workout_sets', {
      coach_id: coach.id,
      session_id: begunEarly,
      exercise_id: coach.id,
      set_index: 0,
    });
    // Same day and hour on two cards, so that cancelling by time instead of by card would show.
    const [shared, own] = [await planned(day(1), '10:00', boris.card), await planned(day(1), '10:00')];

    await call(anna, 'switch_coach', make.application(await make.newInvite(await make.newCoach(backend()))));
    // Turns the rows into a map from id to status. The exact comparison covers all five sessions,
    // and one alone may have changed.
    const status = Object.fromEntries((await read(coach, 'sessions')).map((row) => [row['id'], row['status']]));
    expect(status).toEqual({
      ...Object.fromEntries([yesterdays, started, begunEarly, shared].map((id) => [id, 'planned'])),
      [own]: 'cancelled',
    });
    // A session cancelled by her leaving is not charged as an absence.
    expect(await read(coach, `sessions?id=eq.${own}`)).toMatchObject([{ absence_charged: false }]);
    const marks = () =>
      read(coach, `clients?id=eq.${anna.card.client_id}&select=client_joined_at,client_left_at,has_left`);
    expect(await marks()).toEqual([{ client_joined_at: null, client_left_at: expect.any(String), has_left: true }]);

    // Coming back by an invite to her old card sets the joining mark anew and clears both marks of
    // leaving.
    await call(anna, 'switch_coach', make.application(await make.newInvite(coach, anna.card)));
    expect(await marks()).toEqual([{ client_joined_at: expect.any(String), client_left_at: null, has_left: false }]);
  });

  test('what is known of a client’s health goes along with his history, unless the new coach knows better', async () => {
    const [first, anna] = await make.coachWithClient(backend(), { health_notes: 'Колено' });
    const second = await make.newCoach(backend());
    const notes = async () => (await list(anna, 'my_client_card'))[0]?.['health_notes'];
    // Returns the notes before and after copying, so that what the card already held can be told
    // from what was brought.
    const move = async (coach: TestUser, card?: make.Card) => {
      await call(anna, 'switch_coach', make.application(await make.newInvite(coach, card)));
      const before = await notes();
      await call(anna, 'copy_past_history', { p_link: null, p_consent: true });
      return [before, await notes()];
    };
    expect(await move(second)).toEqual([null, 'Колено']);
    // Notes that came with the client are marked as her change, just as if she had typed them
    // there.
    const [{ id: secondCard, health_notes_client_changed_at: told } = {}] = await read(second, 'clients');
    expect(told).not.toBeNull();
    await call(anna, 'set_my_health_notes', { p_text: 'Колено и спина' });
    // The old card still has the older text, and what she has written since replaces it.
    expect(await move(first, anna.card)).toEqual(['Колено', 'Колено и спина']);
    // Now the coach himself has written the notes, so his text stays although she brings her
    // history again.
    await must(patch(second, 'clients', String(secondCard), { health_notes: 'Здорова' }));
    expect(await move(second, { coach_id: second.id, client_id: String(secondCard) })).toEqual(['Здорова', 'Здорова']);

    // Somebody else has taken her card over before she hands her history to another coach.
    await make.takeCard(backend(), second, { coach_id: second.id, client_id: String(secondCard) });
    // She redeems instead of switching: the takeover has left her without a coach. The notes on
    // the lost card are no longer hers to bring.
    await call(anna, 'redeem_invite', make.application(await make.newInvite(await make.newCoach(backend()))));
    await call(anna, 'copy_past_history', { p_link: null, p_consent: true });
    expect(await notes()).toBeNull();
  });

  test('the client’s own entries win for him, and the coach’s save does not freeze them', async () => {
    const [coach, anna] = await make.coachWithClient(backend(), { gender: 'male', goal: 'секрет' });
    const id = anna.card.client_id;
    const entries = (p_phone: string) => ({ p_phone, p_gender: 'female', p_birth_date: '1990-05-01' });
    await call(anna, 'set_my_card', entries(' 111 '));
    // The coach saves the values that she entered herself. They must not become his own: after her
    // next change he reads an empty phone beside client_phone 222, and no birth date.
    await must(patch(coach, 'clients', id, { phone: '111', birth_date: '1990-05-01' }));
    await call(anna, 'set_my_card', entries('222'));
    expect(await read(coach, 'clients')).toMatchObject([
      { phone: '', client_phone: '222', birth_date: null, gender: 'male' },
    ]);
    // The same card reads differently on each side: she gets her own phone and gender, while the
    // coach keeps male. His goal for her comes back empty.
    expect(await list(anna, 'my_client_card')).toMatchObject([{ phone: '222', gender: 'female', goal: '' }]);
    expect(await list(anna, 'my_card_self')).toMatchObject([{ birth_date: '1990-05-01' }]);
    expect((await anna.rpc('set_my_card', { ...entries(''), p_gender: 'x' })).status).toBe(400);

    // The mark is set by a change, cleared by the very text that the coach read, and not set by a repeat.
    await call(anna, 'set_my_health_notes', { p_text: ' грыжа L5\n' });
    // A timestamp may contain a plus sign, which a query string would turn into a space.
    const seen = encodeURIComponent(String((await read(coach, 'clients'))[0]?.['health_notes_client_changed_at']));
    // The filter clears the mark if it is no newer than what the coach has read. A change made in
    // between would be later and keep its mark.
    await must(
      coach.rest('PATCH', `clients?health_notes_client_changed_at=lte.${seen}`, {
        health_notes_client_changed_at: null,
      }),
    );
    // The first text was stored without its outer blanks, so this one equals it and sets no mark.
    await call(anna, 'set_my_health_notes', { p_text: 'грыжа L5' });
    await call(anna, 'set_my_rebook_reminder', { p_client_id: id, p_enabled: true });
    expect(await call(anna, 'my_rebook_reminder', { p_client_id: id })).toBe(true);
    expect(await read(coach, 'clients')).toMatchObject([
      { health_notes: 'грыжа L5', health_notes_client_changed_at: null },
    ]);

    // Deleting a card wipes the health notes and the client's phone, and switches her reminder
    // off.
    await must(patch(coach, 'clients', id, { status: 'deleted' }));
    expect(await read(coach, 'clients')).toMatchObject([
      { health_notes: null, client_phone: null, rebook_reminder: false },
    ]);
  });

  test('a client learns of his coach and his terms what is meant for him', async () => {
    const [coach, anna] = await make.coachWithClient(backend(), { sessions_left: 1.5, client_edit_sets: true });
    const profile = {
      birth_year: 1985,
      birth_month: 3,
      birth_day: 8,
      contact_telegram: 'coach',
      about_motto: 'Вперёд',
    };
    await must(patch(coach, 'coaches', coach.id, profile));
    await must(
      coach.rest('POST', 'client_policy_overrides', { ...anna.card, client_pause_max_days: 7, reason: 'секрет' }),
    );
    const id = await make.newSession(coach, anna.card, { duration_hours: 2 });
    // Procedures without arguments and their exact answers. An extra field would fail the
    // comparison, so the birthday must come without the year that the profile holds.
    const answers = {
      my_coach_birthday: [{ month: 3, day: 8 }],
      my_coach_contact: [{ telegram: 'coach', phone: null }],
      my_coach_about: [{ headline: null, motto: 'Вперёд' }],
      my_sessions_left: 1.5,
      my_client_edit_sets_enabled: true,
      my_client_edit_exercises_enabled: false,
      my_self_workouts_enabled: false,
      list_my_session_durations: [{ id, duration_hours: 2 }],
    };
    for (const [name, answer] of Object.entries(answers)) expect(await call(anna, name), name).toEqual(answer);
    const override = await anna.rpc('my_policy_override');
    expect(override.rows).toMatchObject([{ client_pause_max_days: 7 }]);
    expect(override.text).not.toContain('секрет');

    // Once somebody else pays for her, his terms are listed along with her own, and they come
    // first.
    const payer = await make.newCard(coach);
    await must(coach.rest('POST', 'client_policy_overrides', { ...payer, cancellation_window_hours: 48 }));
    await must(patch(coach, 'clients', anna.card.client_id, { payer_client_id: payer.client_id }));
    const overrides = await list(anna, 'my_policy_override');
    expect(overrides.map((row) => row['client_id'])).toEqual([payer.client_id, anna.card.client_id]);
  });

  test.for([
    ['body_composition_analyses', 'delete_client_body_composition_analysis'],
    ['body_measurements', 'delete_client_body_measurement'],
  ] as const)('%s: the coach’s procedure deletes only what his own client added', async ([table, procedure]) => {
    const [coach, anna] = await make.coachWithClient(backend());
    const row = { ...anna.card, measured_on: day(0) };
    const [own, hers] = [await add(coach, table, row), await add(anna, table, { ...row, added_by: 'client' })];
    // A foreign coach gets no error, but the row stays.
    await call(await make.newCoach(backend()), procedure, { p_id: hers });
    expect(await read(anna, table)).toHaveLength(2);
    // Three calls, one deletion: the coach's own row is passed over, hers goes, and the repeat
    // finds nothing. None of them is an error.
    for (const p_id of [own, hers, hers]) await call(coach, procedure, { p_id });
    expect(await read(anna, table)).toMatchObject([{ id: own }]);
  });

  test('a payer sees the training of those wards only whom the coach has opened to him', async () => {
    const [coach, parent] = await make.coachWithClient(backend());
    const family = { payer_client_id: parent.card.client_id };
    const ward = await make.newCard(coach, { ...family, guardian_view: true, name: 'Сын' });
    // Both cards have the same payer and get the same rows, so guardian_view alone accounts for
    // the difference.
    for (const card of [ward, await make.newCard(coach, family)]) {
      const mark = { coach_id: coach.id, session_id: await make.newSession(coach, card), exercise_id: coach.id };
      await add(coach, 'exercise_executions', mark);
      await add(coach, 'workout_sets', { ...mark, set_index: 0 });
    }
    expect(await list(parent, 'list_my_wards')).toEqual([{ id: ward.client_id, name: 'Сын', gender: null }]);
    expect(await list(parent, 'list_ward_sessions')).toMatchObject([ward]);
    expect(await list(parent, 'list_ward_workout_sets')).toHaveLength(1);
    expect(await list(parent, 'list_ward_exercise_executions_v2')).toHaveLength(1);
  });

  test('a poll takes one valid answer', async () => {
    const [coach, anna] = await make.coachWithClient(backend());
    // Two options give the valid choices 0 and 1; allow_own decides whether a text may be given
    // instead.
    const poll = (allow_own: boolean) =>
      add(coach, 'client_polls', { ...anna.card, poll_id: crypto.randomUUID(), options: ['да', 'нет'], allow_own });
    const [closed, open] = [await poll(false), await poll(true)];
    const answer = (p_id: string, p_choice: number | null, p_own: string | null) =>
      anna.rpc('answer_client_poll', { p_id, p_choice, p_own });
    // In turn: past the last option, below zero, a text where none is allowed, a choice together
    // with a text, a blank text, and no answer at all.
    const invalid = [
      [closed, 2, null],
      [closed, -1, null],
      [closed, null, 'своё'],
      [open, 0, 'своё'],
      [open, null, ' '],
      [open, null, null],
    ] as const;
    for (const [id, choice, own] of invalid) expect((await answer(id, choice, own)).status).toBe(400);

    // Sending the same answer again returns the same body, so a retry does no harm, but a
    // different choice is refused once one is stored.
    const first = await must(answer(closed, 1, null));
    expect((await answer(closed, 1, null)).body).toBe(first.body);
    expect((await answer(closed, 0, null)).status).toBe(400);
    await must(answer(open, null, ' своё '));
    // False sorts before true, so the closed poll comes first. The text is stored without its
    // outer blanks.
    expect(await read(coach, 'client_polls?select=choice,own_text&order=allow_own')).toEqual([
      { choice: 1, own_text: null },
      { choice: null, own_text: 'своё' },
    ]);
  });
});

/** One who had a card of his own until the coach merged it into this one. */
async function mergedInto(coach: TestUser, { client_id }: make.Card, client: make.Client): Promise<make.Client> {
  // The second parameter is the card that stays, and the client's own card is absorbed by it.
  // Swapping them would leave the returned card pointing at the one merged away.
  await call(coach, 'merge_clients', { p_keep: client_id, p_merge: client.card.client_id });
  return { ...client, card: { coach_id: coach.id, client_id } };
}
