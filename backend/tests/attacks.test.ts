/*
 * Makes requests that reach for another person's rows, files, money or ids, or for more room than
 * one user may take, and checks that the backend refuses them and keeps the rightful owner's work
 * going. One setup creates a coach with two clients and a rival coach, and the tests share these
 * people and two sessions. Where a test changes someone's standing for good, it makes a fresh
 * client or coach of its own. Many refusals are paired with a neighbouring request that succeeds,
 * so that they cannot come from a malformed row.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import { BUILTIN_EXERCISE_UUIDS } from '@/core/ids/builtinExerciseUuids';
import { nextDerivedId } from '@/core/ids/derivedIds';
import type { TestUser } from '../local/testBackend';
import type { Answer, Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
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
  upsert,
} from './support/steps';

onBothEngines((backend) => {
  // Filled in by `beforeAll`, after the test tables below have been built, which is why their
  // entries wrap each use in a function.
  let coach: TestUser;
  let rival: TestUser;
  let anna: make.Client;
  let boris: make.Client;
  let session: string;
  let foreignSession: string;

  beforeAll(async () => {
    [coach, anna] = await make.coachWithClient(backend(), { shop_enabled: true });
    // Boris belongs to the same coach as Anna, so cases between the two test the border between
    // clients, while `rival` tests the one between coaches.
    boris = await make.newClient(backend(), coach);
    rival = await make.newCoach(backend());
    session = await make.newSession(coach, anna.card);
    // Foreign to Anna but not to her coach: it is Boris's session.
    foreignSession = await make.newSession(coach, boris.card);
  });

  // The row is spread last, so a case can replace a default, as `booking({ id: session })` does
  // with the id.
  const annaAdds = (table: string, row: Row) => insert(anna, table, { id: randomUUID(), ...anna.card, ...row });
  // The coach is the rival himself, so what is foreign in these cases is the card, package or id
  // that the row points to.
  const rivalAdds = (table: string, row: Row) => insert(rival, table, { id: randomUUID(), coach_id: rival.id, ...row });
  // The session's id doubles as the exercise id, so a mark needs no exercise of its own.
  const mark = (row: Row = {}) => ({
    id: randomUUID(),
    coach_id: coach.id,
    session_id: session,
    exercise_id: session,
    recorded_by: 'client',
    ...row,
  });
  const set = (row: Row = {}) => mark({ set_index: 0, ...row });
  // Files about a client lie under the coach's id and then the card's id; the path cases below
  // vary what follows or swap the card.
  const folder = () => `${coach.id}/${anna.card.client_id}`;
  // An amount of 1 paid today is a plain claim, so a refusal comes from the field that a case lays
  // over it.
  const claim = (row: Row) => annaAdds('payment_claims', { amount: 1, paid_on: day(0), ...row });
  // The id is drawn first and handed to the path, because a receipt in its place is named after
  // its claim.
  const receipt = (path: (id: string) => string, id = randomUUID()) => claim({ id, receipt_path: path(id) });
  const analysis = (row: Row) =>
    annaAdds('body_composition_analyses', { measured_on: day(0), added_by: 'client', ...row });
  // By default a request to cancel that names no session; the cases add the id, status or target
  // they are about.
  const booking = (row: Row) => annaAdds('booking_requests', { kind: 'cancel', created_at: NOW, ...row });

  // The exact status is part of each case: a 400 for a badly formed row would otherwise pass for a
  // 403 for lack of rights. The two cases with 201 show that the usual path is accepted, so the
  // refusals next to them come from the altered path.
  test.for<[string, number, () => Promise<Answer>]>([
    [
      'a coach takes over a row by its id',
      403,
      () => upsert(rival, 'clients', { id: anna.card.client_id, coach_id: rival.id, name: 'Моя' }),
    ],
    [
      'a coach books a foreign card',
      409,
      () => rivalAdds('sessions', { client_id: anna.card.client_id, date: day(1), time: '10:00' }),
    ],
    ['a coach sells to a foreign card', 409, () => rivalAdds('active_contracts', { client_id: anna.card.client_id })],
    [
      'a coach takes money from a foreign card',
      409,
      () => rivalAdds('payments', { client_id: anna.card.client_id, amount: 1, paid_at: day(0) }),
    ],
    [
      'a coach invites to a foreign card',
      409,
      () => insert(rival, 'coach_invites', { code: make.newCode(), ...anna.card, coach_id: rival.id }),
    ],
    [
      'a coach sells a foreign package',
      403,
      async () =>
        rivalAdds('active_contracts', {
          ...(await make.newCard(rival)),
          service_variant_id: await make.newPackage(coach),
        }),
    ],
    ['a coach makes himself the operator', 403, () => patch(coach, 'coaches', coach.id, { is_admin: true })],
    ['a coach reads another’s journal', 403, () => rival.rpc('admin_change_log', { p_coach: coach.id })],
    [
      'a coach merges foreign cards',
      403,
      () => rival.rpc('merge_clients', { p_keep: anna.card.client_id, p_merge: boris.card.client_id }),
    ],
    ['a client plays coach', 409, () => insert(anna, 'clients', { id: randomUUID(), coach_id: anna.id, name: 'Я' })],
    [
      'a client marks a set in another’s session',
      403,
      () => upsert(anna, 'workout_sets', set({ session_id: foreignSession })),
    ],
    [
      'a client overwrites the coach’s set',
      403,
      async () =>
        upsert(
          anna,
          'workout_sets',
          set({ id: await add(coach, 'workout_sets', withoutId(set({ recorded_by: 'coach' }))) }),
        ),
    ],
    [
      'a client passes his set off as the coach’s',
      403,
      async () =>
        patch(anna, 'workout_sets', await add(anna, 'workout_sets', withoutId(set())), { recorded_by: 'coach' }),
    ],
    [
      'a client edits the plan without leave',
      403,
      () => insert(anna, 'exercise_executions', mark({ skipped_reason: 'client' })),
    ],
    [
      'a client reorders the plan without leave',
      403,
      () => anna.rpc('set_my_client_exercise_order', { p_session_id: session, p_ordered_keys: [] }),
    ],
    ['a client trains alone without leave', 403, () => annaAdds('client_workouts', { date: day(0) })],
    [
      'a client names the price of a package',
      400,
      async () => annaAdds('package_purchases', { variant_id: await make.newPackage(coach), price: 1 }),
    ],
    [
      'a client buys another’s package',
      403,
      async () =>
        annaAdds('package_purchases', {
          variant_id: await make.newPackage(coach, { client_id: boris.card.client_id }),
        }),
    ],
    [
      'a client buys a program that is not on sale',
      403,
      async () =>
        annaAdds('program_purchases', { program_id: await make.newProgramOnSale(coach, 1, { on_sale: false }) }),
    ],
    ['a client confirms his own claim', 403, () => claim({ status: 'confirmed' })],
    ['a client claims NaN roubles', 400, () => claim({ amount: 'NaN' })],
    [
      'a client claims what is paid already',
      403,
      async () => claim({ id: await make.newPayment(coach, anna.card, 1) }),
    ],
    ['a receipt in its place', 201, () => receipt((id) => `${folder()}/${id}.pdf`)],
    [
      'a receipt that leads out of the storage',
      403,
      () => receipt((id) => `${folder()}/${id}.pdf/../../../auth/v1/logout`),
    ],
    ['a receipt in another’s folder', 403, () => receipt((id) => `${coach.id}/${boris.card.client_id}/${id}.pdf`)],
    ['an analysis in its place', 201, () => analysis({ pdf_path: `${folder()}/client/a.pdf` })],
    ['an analysis among the coach’s files', 403, () => analysis({ pdf_path: `${folder()}/a.pdf` })],
    ['an analysis behind two dots', 403, () => analysis({ pdf_path: `${folder()}/client/../a.pdf` })],
    ['an analysis with a source file', 403, () => analysis({ source_file_path: 'a.pdf' })],
    [
      'a photo behind an empty segment',
      403,
      () =>
        annaAdds('body_measurements', {
          measured_on: day(0),
          added_by: 'client',
          photo_back_path: `${folder()}/client//a.jpg`,
        }),
    ],
    ['a request whose confirmation would overwrite a session', 403, () => booking({ id: session })],
    [
      'a request repeated after it has become a session',
      409,
      async () => {
        // The request and the session share one id, as when a coach confirms a booking. Here the
        // client did make the request, so repeating it is a conflict, 409. Using a session's id
        // without such a request is refused with 403 in the case above.
        const id = await make.newBooking(anna);
        await make.newSession(coach, anna.card, { id });
        return booking({ id });
      },
    ],
    ['a request that comes confirmed', 403, () => booking({ status: 'confirmed' })],
    ['a request to cancel another’s session', 403, () => booking({ target_session_id: foreignSession })],
    [
      'a message in another’s session',
      403,
      () => annaAdds('workout_messages', { session_id: foreignSession, author: 'client', created_at: NOW }),
    ],
    [
      'a goal under another’s key',
      400,
      () =>
        insert(anna, 'body_composition_goals', {
          key: `${boris.card.client_id}:bmi`,
          ...anna.card,
          metric: 'bmi',
          value: 1,
        }),
    ],
    [
      'a switch of another’s card',
      403,
      () => anna.rpc('set_my_telegram_reminder', { p_client_id: boris.card.client_id, p_enabled: true }),
    ],
    [
      'a look at a switch of another’s card',
      403,
      () => anna.rpc('my_join_open', { p_client_id: boris.card.client_id }),
    ],
  ])('%s: %i', async ([, status, attempt]) => {
    // The request is made only now, when the shared people exist.
    expect(await statusOf(attempt())).toBe(status);
  });

  test('an unchecked link opens nothing of another coach', async () => {
    const program_id = await make.newProgramOnSale(coach, 1);
    // Gives Boris a contract, so that there is something a payer's list could wrongly show.
    await make.newContract(coach, boris.card);
    // The rival writes a foreign program and a foreign payer into his own client's card. The links
    // themselves are accepted; what must stay empty is what the client sees through them.
    const spy = await make.newClient(backend(), rival, { program_id, payer_client_id: boris.card.client_id });
    // The same in the other direction: the rival's card names Anna as its payer with
    // `guardian_view`, and she must not find a ward she has nothing to do with.
    await make.newCard(rival, { payer_client_id: anna.card.client_id, guardian_view: true });
    expect(await read(spy, 'programs')).toEqual([]);
    expect(await list(spy, 'list_payer_packages')).toEqual([]);
    expect(await list(anna, 'list_my_wards')).toEqual([]);
  });

  test('a role written into the metadata later makes nobody a coach', async () => {
    // The change of metadata goes through, since it is the user's own to write. The role in it
    // must not count after sign-up.
    await must(boris.request('PUT', '/auth/v1/user', { data: { role: 'coach' } }));
    expect(await read(boris, 'coaches')).toEqual([]);
  });

  // Four ways for a client to lose his place with a coach; the same checks follow whichever it
  // was.
  test.for<[string, (client: make.Client) => Promise<unknown>]>([
    ['card was removed', ({ card }) => must(coach.rest('DELETE', `clients?id=eq.${card.client_id}`))],
    ['card is a tombstone', ({ card }) => must(patch(coach, 'clients', card.client_id, { status: 'deleted' }))],
    ['card was taken over', ({ card }) => make.takeCard(backend(), coach, card)],
    [
      'coach is now another',
      async (client) => call(client, 'switch_coach', make.application(await make.newInvite(rival))),
    ],
  ])('a client whose %s is shut out', async ([, part]) => {
    // A client of his own for each case, because `part` ends his link for good.
    const client = await make.newClient(backend(), coach);
    await make.newSession(coach, client.card);
    const exercise = await add(coach, 'exercises', { coach_id: coach.id });
    const photo = `exercise-photos/${coach.id}/${exercise}.jpg`;
    await must(storeFile(coach, photo));
    // Proves that the photo was readable before, without which the `false` further down would show
    // nothing.
    expect(await canReadFile(client, photo)).toBe(true);

    await part(client);
    expect(await list(client, 'list_my_sessions')).toEqual([]);
    expect(await read(client, 'exercises')).toEqual([]);
    expect(await canReadFile(client, photo)).toBe(false);
    // Uses the card he had before, as an application that has not yet noticed the change would.
    const measurement = { id: randomUUID(), ...client.card, measured_on: day(0), added_by: 'client' };
    expect(await statusOf(insert(client, 'body_measurements', measurement))).toBe(403);
  });

  test('an archived client reads and talks, but asks for no times and changes neither body data nor money', async () => {
    // Shop and training alone are both switched on, so the refusals below come from the archiving
    // and not from a missing permission.
    const client = await make.newClient(backend(), coach, { shop_enabled: true, self_workouts: true });
    const { card } = client;
    const goal = { key: `${card.client_id}:bmi`, ...card, metric: 'bmi', value: 22 };
    // Stored while the client is still active; the later attempts then meet an existing goal.
    await must(upsert(client, 'body_composition_goals?on_conflict=key', goal));
    await make.newPayment(coach, card, 1000);
    await must(patch(coach, 'clients', card.client_id, { status: 'archived' }));

    // Rows of the kind an active client may add, with a package and a program that exist and
    // belong to his own coach.
    const attempts: [string, Row][] = [
      ['body_composition_analyses', { measured_on: day(0), added_by: 'client' }],
      ['body_measurements', { measured_on: day(0), added_by: 'client' }],
      ['payment_claims', { amount: 1, paid_on: day(0) }],
      ['package_purchases', { variant_id: await make.newPackage(coach) }],
      ['program_purchases', { program_id: await make.newProgramOnSale(coach, 1) }],
      ['client_workouts', { date: day(0) }],
      ['booking_requests', { kind: 'book', requested_date: day(1), requested_time: '10:00', created_at: NOW }],
      ['client_slot_watches', { slot_date: day(1), start_time: '10:00', end_time: '11:00' }],
    ];
    for (const [table, row] of attempts) {
      // The table's name goes along as the message, since the loop would not otherwise tell which
      // one let a row in.
      expect(await statusOf(insert(client, table, { id: randomUUID(), ...card, ...row })), table).toBe(403);
    }
    const askToJoin = client.rest('POST', 'rpc/join_request_create', {
      p_date: day(1),
      p_start: '10:00',
      p_end: '11:00',
    });
    expect(await statusOf(askToJoin)).toBe(403);
    // The goal is closed to the coach as well. Both the upsert and the deletion must say 403,
    // where a deletion that silently matched no rows would look like success.
    for (const user of [client, coach]) {
      expect(await statusOf(upsert(user, 'body_composition_goals?on_conflict=key', goal))).toBe(403);
      expect(await statusOf(user.rest('DELETE', `body_composition_goals?key=eq.${goal.key}`))).toBe(403);
    }
    // Reading is still allowed, and the goal has survived the attempts above.
    expect(await read(client, 'body_composition_goals')).toHaveLength(1);
    // So his application offers none of them.
    expect(await call(client, 'my_self_workouts_enabled')).toBe(false);
    // Shows the other half of the rule: the conversation about a session stays open.
    await add(client, 'workout_messages', {
      ...card,
      session_id: await make.newSession(coach, card),
      author: 'client',
      created_at: NOW,
    });
  });

  test('files: who may read, add, replace and delete', async () => {
    const claimId = randomUUID();
    await must(receipt((id) => `${folder()}/${id}.jpg`, claimId));
    // Once the claim is decided, its receipt is evidence: Anna's letters go from `rad` for a file
    // without a claim to `ra` for this one.
    await call(coach, 'reject_payment_claim', { p_claim: claimId });
    // Letters: r(ead), a(dd), o(verwrite), d(elete); for the coach, Anna and Boris.
    const files: [string, TestUser, string, string, string][] = [
      [`avatars/${coach.id}/avatar.jpg`, coach, 'raod', 'r', 'r'],
      [`avatars/${anna.id}/avatar.jpg`, anna, 'r', 'raod', ''],
      [`exercise-photos/${coach.id}/equipment/a.jpg`, coach, 'raod', 'r', 'r'],
      [`payment-receipts/${folder()}/open.jpg`, coach, 'raod', 'rad', ''],
      [`payment-receipts/${folder()}/${claimId}.jpg`, coach, 'raod', 'ra', ''],
      [`body-composition-pdfs/${folder()}/a.jpg`, coach, 'raod', 'r', ''],
      [`body-measurement-photos/${folder()}/client/m/front.jpg`, coach, 'raod', 'rad', ''],
    ];
    // The three expected strings are for the coach, Anna and Boris; the rival and the caller
    // without a user are expected to get nothing for any path.
    for (const [path, owner, ...expected] of files) {
      const found: string[] = [];
      for (const user of [coach, anna, boris, rival, backend().anon]) {
        // Put back before each user, because the one before may have overwritten or deleted it.
        await must(storeFile(owner, path, true));
        const reads = await canReadFile(user, path);
        // A fresh name in the same folder, so that adding is measured apart from overwriting.
        const adds = (await storeFile(user, path.replace('.jpg', `-${randomUUID()}.jpg`))).status < 300;
        const overwrites = (await storeFile(user, path, true)).status < 300;
        await user.request('DELETE', `/storage/v1/object/${path}`);
        // The deletion's own answer is not looked at: what counts is whether the owner can still
        // read the file.
        const deletes = !(await canReadFile(owner, path));
        // A user who can do everything yields `raod`, one who can do nothing an empty string.
        found.push([reads && 'r', adds && 'a', overwrites && 'o', deletes && 'd'].filter(Boolean).join(''));
      }
      // A soft expectation lets the remaining paths run, so one failure does not hide the others.
      expect.soft(found, path).toEqual([...expected, '', '']);
    }
    // A folder under her own id is not enough: Anna is no coach and may not keep exercise photos.
    // Storage answers 400 and puts the real status into the body as a string, hence the field.
    expect((await storeFile(anna, `exercise-photos/${anna.id}/a.jpg`)).fields['statusCode']).toBe('403');
  });

  // The first value is eight characters in the request, but written out it is a 1 with 131,071
  // zeros. The note has 500,000 letters of two bytes each in UTF-8, so about a megabyte.
  test.for<[string, () => Promise<Answer>]>([
    ['a number of 131 KB', () => analysis({ weight_kg: '1e131071' })],
    ['one as long after the point', () => analysis({ weight_kg: '1e-16000' })],
    ['a note of a megabyte', () => insert(anna, 'workout_sets', set({ note: 'я'.repeat(500_000) }))],
  ])('a client cannot store %s', async ([, attack]) => {
    // The PostgreSQL code for a broken check constraint: the table itself turns the value down,
    // whichever way it came in.
    expect((await attack()).fields['code']).toBe('23514');
  });

  test('a client’s busiest day fits in, a flood of long rows does not', async () => {
    const client = await make.newClient(backend(), coach);
    // The session is the new client's own, while the exercise id is again just the shared
    // session's.
    const own = { coach_id: coach.id, session_id: await make.newSession(coach, client.card), exercise_id: session };
    // One request with many rows; `mark` draws a new id for each, so repeated calls do not collide
    // although the indexes start at 0 again.
    const sets = (count: number, fields: Row) =>
      insert(
        client,
        'workout_sets',
        Array.from({ length: count }, (_, set_index) => ({ ...mark(own), set_index, ...fields })),
      );
    // The dates run from today back over 364 days, but the rows are written today, so together
    // they count towards one day's allowance.
    const year = Array.from({ length: 365 }, (_, i) => {
      const pdf_path = `${coach.id}/${client.card.client_id}/client/${randomUUID()}.pdf`;
      return { id: randomUUID(), ...client.card, measured_on: day(-i), added_by: 'client', weight_kg: 70.5, pdf_path };
    });
    await must(insert(client, 'body_composition_analyses', year));
    await must(sets(300, { reps: 10, weight: 62.5, completed_at: NOW }));
    // 60 notes of 60,000 characters make 3.6 million, sent in far fewer rows than the 300 that
    // have just passed: the bound is on size and not merely on the number of rows.
    expect(await refusal(sets(60, { note: 'a'.repeat(60_000) }))).toBe('400 Слишком много записей за один день');
    // The refused batch has not locked the client out; a small row still goes in.
    await must(sets(1, {}));

    // What tells the coach's pages of a change is bounded as well.
    const setUp = (p_setup: string) => client.rpc('set_my_exercise_setup', { p_exercise_id: session, p_setup });
    // Succeeds first, so the refusal two lines on is due to the counter and not to the call.
    await must(setUp('сиденье 5'));
    // Raises the day's count directly instead of sending that much. It is an update, so it relies
    // on the rows above having created the counter.
    await backend().sql(`update api_usage set count = 3000000 where fn = 'rows' and user_id = $1`, [client.id]);
    expect(await refusal(setUp('5'))).toBe('400 Слишком много записей за один день');
  });

  test('a stranger with a friend link leaves his coach-to-be one short request', async () => {
    const stranger = await backend().signUp('client');
    const p_code = await call(anna, 'friend_code');
    // 30,000 letters, used for the name, the initials and the colour alike.
    const p_name = 'я'.repeat(30_000);
    for (let i = 0; i < 4; i++) {
      await call(stranger, 'friend_request', make.application(p_code, { p_name, p_initials: p_name, p_color: p_name }));
    }
    const requests = await read(coach, `friend_requests?order=created_at.desc`);
    // Four requests leave two rows: the latest is pending, and of the earlier ones a single
    // withdrawn one remains.
    expect(requests.map(({ status }) => status)).toEqual(['pending', 'withdrawn']);
    // One field kept at full length would already exceed this six times over, so the texts must
    // have been cut when stored.
    expect(JSON.stringify(requests).length).toBeLessThan(5000);
  });

  test('a withdrawn claim does not come back with another amount', async () => {
    const id = randomUUID();
    await must(claim({ id, amount: 100 }));
    await must(anna.rest('DELETE', `payment_claims?id=eq.${id}`));
    // The id is remembered after the deletion. Otherwise a claim the coach has seen for 100 could
    // return under the same id as one for 100,000.
    expect(await refusal(claim({ id, amount: 100_000 }))).toBe('400 Заявка уже отозвана');
  });

  test('as a coach, a client cannot take the ids that his own coach will need', async () => {
    // A confirmed booking becomes a session, and a confirmed claim a payment, under the same id.
    // If the rival took that id first, the confirmation would have nowhere to go.
    const [request, claimId] = [await make.newBooking(anna), randomUUID()];
    await must(claim({ id: claimId }));
    const card = await make.newCard(rival);
    // The rival uses a card of his own, so the id is the one thing wrong with these rows. Besides
    // the ids themselves they take the first ones derived from a contract, a card and a payment;
    // `slice(4)` cuts off `pay` and its separator.
    const taken = [
      rivalAdds('sessions', { ...card, id: request, date: day(1), time: '10:00' }),
      rivalAdds('payments', { ...card, id: claimId, amount: 1, paid_at: day(0) }),
      rivalAdds('active_contracts', { ...card, id: anna.card.client_id }),
      ...[
        await make.newContract(coach, anna.card),
        anna.card.client_id,
        await make.newPayment(coach, anna.card, 1),
      ].map((id) =>
        rivalAdds('payments', {
          ...card,
          id: nextDerivedId('pay', id, 1, new Set()).slice(4),
          amount: 1,
          paid_at: day(0),
        }),
      ),
    ];
    expect(await Promise.all(taken.map(statusOf))).toEqual(taken.map(() => 403));

    const rivalSession = await make.newSession(rival, card);
    // Nor may a row of his stand so close to one of the coach's that the coach's next would seem to close it.
    const payment = await make.newPayment(coach, anna.card, 1);
    // The first id derived from the given one; `slice(3)` cuts off `ee` and its separator.
    const beside = (id: string) => nextDerivedId('ee', id, 1, new Set()).slice(3);
    // A set mark and a plan entry of the coach, whose neighbouring ids the rival tries for the
    // opposite table each.
    const [marked, planned] = [
      await add(coach, 'workout_sets', withoutId(set())),
      await add(coach, 'exercise_executions', withoutId(mark())),
    ];
    const part = { session_id: rivalSession, exercise_id: session };
    const close = [
      rivalAdds('active_contracts', { ...card, id: beside(payment) }),
      rivalAdds('active_contracts', { ...card, id: beside(claimId) }),
      rivalAdds('clients', { id: beside(payment), name: 'Рядом' }),
      rivalAdds('exercise_executions', { ...part, id: beside(marked) }),
      rivalAdds('workout_sets', { ...part, set_index: 0, id: beside(planned) }),
    ];
    expect(await Promise.all(close.map(statusOf))).toEqual(close.map(() => 403));
    // The coach's own confirmation still works after the refused attempts, which is what the rules
    // are for.
    await call(coach, 'confirm_payment_claim', { p_claim: claimId, p_contract: null });
    // In these tables an id held by one coach does not block another: the rival writes first, and
    // the coach can still store his row under the same id.
    for (const table of ['session_exercise_orders', 'session_exercise_overrides']) {
      await must(rivalAdds(table, { id: session, session_id: rivalSession }));
      await must(upsert(coach, table, { id: session, coach_id: coach.id, session_id: session }));
    }
    await must(rivalAdds('reward_grants', { ...card, id: session }));
    await must(upsert(coach, 'reward_grants', { ...anna.card, id: session }));
  });

  // Deleted ids stay reserved for their coach, because another device of his may still send a
  // change that restores them.
  test('what a coach has deleted comes back for his other device, whoever knows its ids', async () => {
    const id = await make.newSession(coach, anna.card);
    const part = { coach_id: coach.id, session_id: id, exercise_id: id };
    const [planned, marked, held] = [
      await add(coach, 'exercise_executions', part),
      await add(coach, 'workout_sets', { ...part, set_index: 0 }),
      await add(coach, 'workout_sets', { ...part, set_index: 1 }),
    ];
    const program = await add(coach, 'programs', { coach_id: coach.id, name: 'Сила' });
    // `p_seen` names the plan entry and both marks, so the session goes together with its parts.
    await call(coach, 'delete_sessions', { p_sessions: [id], p_seen: [planned, marked, held] });
    await call(coach, 'delete_programs', { p_ids: [program] });

    const card = await make.newCard(rival);
    const foreign = { session_id: await make.newSession(rival, card), exercise_id: id };
    // A client of the rival, to try the session's id through a booking request as well.
    const spy = await make.newClient(backend(), rival);
    const taken = [
      rivalAdds('sessions', { ...card, id, date: day(1), time: '10:00' }),
      rivalAdds('exercise_executions', { ...foreign, id: planned }),
      rivalAdds('programs', { id: program }),
      insert(spy, 'booking_requests', { id, ...spy.card, kind: 'cancel', created_at: NOW }),
    ];
    // The ids have no live rows at this point, so the refusals rest on the record of what was
    // deleted.
    expect(await Promise.all(taken.map(statusOf))).toEqual(taken.map(() => 403));
    // A mark he gets, and the rest comes back without it.
    await must(rivalAdds('workout_sets', { ...foreign, set_index: 0, id: held }));

    // An ordinary change from the other device, which does not know of the deletion. It has to
    // bring back the session with its parts, and the program that it names.
    await call(coach, 'update_rows', { p_table: 'sessions', p_rows: [{ id, program_id: program }] });
    const ofSession = (table: string) => read(coach, `${table}?session_id=eq.${id}&select=id`);
    expect(await ofSession('exercise_executions')).toEqual([{ id: planned }]);
    // `held` now belongs to the rival, so it is missing here, and its absence has not stopped the
    // restoration.
    expect(await ofSession('workout_sets')).toEqual([{ id: marked }]);
    expect(await read(coach, `programs?id=eq.${program}`)).toHaveLength(1);
  });

  test('a reset frees neither a linked card nor the published link for another coach', async () => {
    // A coach made for this test, because the reset empties everything he has and would take the
    // shared people along.
    const [starter, client] = await make.coachWithClient(backend());
    const code = await make.newInvite(starter);
    await call(starter, 'reset_coach_data');
    // The card has a client linked to it, and another coach who took over its id would take over
    // that link.
    expect(await statusOf(rivalAdds('clients', { id: client.card.client_id, name: 'Чужая' }))).toBe(403);
    // The code stays taken, so people who follow the published link do not land with another
    // coach.
    expect(await statusOf(insert(rival, 'coach_invites', { code, coach_id: rival.id }))).toBe(409);
    // Reserved but dead: a visitor who looks the code up finds nobody.
    expect(await list(backend().anon, 'lookup_invite', { p_code: code })).toEqual([]);
  });

  test('copied history plants nothing over a built-in exercise, and an archived client copies none', async () => {
    const [id = ''] = BUILTIN_EXERCISE_UUIDS.values();
    const [former, client] = await make.coachWithClient(backend());
    // The former coach stores an exercise of his own under a built-in id, and the history then
    // refers to it.
    await add(former, 'exercises', { id, coach_id: former.id, name: 'Подделка', source: 'custom' });
    // Done and dated yesterday, so that it counts as past history.
    const held = await make.newSession(former, client.card, { status: 'done', date: day(-1) });
    await add(former, 'exercise_executions', { coach_id: former.id, session_id: held, exercise_id: id });
    // Switching returns the id of the new card with the new coach, which is needed to archive it.
    const cardId = String(await call(client, 'switch_coach', make.application(await make.newInvite(coach))));
    const copy = () => client.rpc('copy_past_history', { p_link: null, p_consent: true });

    await must(patch(coach, 'clients', cardId, { status: 'archived' }));
    expect(await statusOf(copy())).toBe(403);
    await must(patch(coach, 'clients', cardId, { status: 'active' }));
    // The same call that was refused a moment ago now copies the one past session; the changed
    // status is the whole difference.
    expect((await copy()).body).toBe(1);
    // The session has come over, but the exercise behind it has not been written among the new
    // coach's.
    expect(await read(coach, `exercises?id=eq.${id}`)).toEqual([]);
    // The database has its own list of built-in ids. It must match the application's in content
    // and order, or one side would protect ids that the other does not know.
    expect(await backend().sql('select app.builtin_exercise_ids()::text[] as ids')).toEqual([
      { ids: [...BUILTIN_EXERCISE_UUIDS.values()] },
    ]);
  });

  test('copied history renames no exercise that the new coach has deleted', async () => {
    const [former, client] = await make.coachWithClient(backend());
    // The id exists with the new coach first; the former coach then uses the same one under
    // another name.
    const id = await add(coach, 'exercises', { coach_id: coach.id, name: 'Тяга', source: 'custom' });
    await call(coach, 'delete_exercises', { p_ids: [id] });
    await add(former, 'exercises', { id, coach_id: former.id, name: 'Подделка', source: 'custom' });
    const held = await make.newSession(former, client.card, { status: 'done', date: day(-1) });
    await add(former, 'workout_sets', { coach_id: former.id, session_id: held, exercise_id: id, set_index: 0 });
    await call(client, 'switch_coach', make.application(await make.newInvite(coach)));
    expect(await call(client, 'copy_past_history', { p_link: null, p_consent: true })).toBe(1);
    // The deleted exercise remains as a hidden row. Copying a set that refers to it must neither
    // rename it nor bring it back into view.
    expect(await read(coach, `exercises?id=eq.${id}`)).toMatchObject([{ name: 'Тяга', hidden: true }]);
  });

  test('years of history are copied at once, but not more than 30 MB', async () => {
    const [former, client] = await make.coachWithClient(backend());
    const session_id = await make.newSession(former, client.card, { status: 'done', date: day(-1) });
    // 510 rows of 60,000 characters make 30.6 million, just over the limit. They are written as
    // the owner of the database, in one statement.
    await backend().sql(
      `insert into workout_sets (id, coach_id, session_id, exercise_id, set_index, drops)
       select gen_random_uuid(), $1, $2, $2, n, to_jsonb(repeat('a', 60000)) from generate_series(1, 510) n`,
      [former.id, session_id],
    );
    await call(client, 'switch_coach', make.application(await make.newInvite(coach)));
    const copy = () => client.rpc('copy_past_history', { p_link: null, p_consent: true });
    expect(await refusal(copy())).toBe('400 История слишком большая: больше 30 МБ не перенести');
    // Leaves the indexes 1 to 490, so 29.4 million characters, just under the limit.
    await must(former.rest('DELETE', 'workout_sets?set_index=gt.490'));
    // One session is copied, however many sets it holds.
    expect((await copy()).body).toBe(1);
  });

  test.for(['trains there', 'has deleted her account'])(
    'whoever has got a card by mistake reads nothing of it, and takes nothing along, while its client %s',
    async (state) => {
      const card = await make.newCard(coach);
      // The first to take the card; the rightful client takes the same one further down and
      // displaces him.
      const early = await make.takeCard(backend(), coach, card);
      const photo = `body-measurement-photos/${coach.id}/${card.client_id}/client/a.jpg`;
      // Uploaded by the mistaken holder himself, and yet he may not read it once the card is no
      // longer his.
      await must(storeFile(early, photo));
      // Created while he held the card, so the time of his link alone would make it look like his
      // history.
      await make.newSession(coach, card, { status: 'done', date: day(-9) });
      const client = await make.takeCard(backend(), coach, card);
      // With her account gone the card has no client again, which must not make it his.
      if (state !== 'trains there') await call(client, 'delete_my_account');
      // Joining another coach is the step after which past history is normally offered for
      // copying.
      await call(early, 'redeem_invite', make.application(await make.newInvite(rival)));
      expect(await list(early, 'list_my_past_history')).toEqual([]);
      expect(await statusOf(early.rpc('copy_past_history', { p_link: null, p_consent: true }))).toBe(403);
      expect(await canReadFile(early, photo)).toBe(false);
    },
  );

  test('requests that would stall the server, or that it cannot store, are cut short', async () => {
    // 3000 stars would multiply the columns of every row; the answer must equal that of a plain
    // read.
    const stars = await must(coach.rest('GET', `coaches?select=${Array(3000).fill('*')}`));
    expect(stars.rows).toEqual(await read(coach, 'coaches'));
    // 20,000 entries with the same id: the length of the list has to be refused, though it names a
    // single row or card.
    const [p_rows, clientIds] = [Array(20_000).fill({ id: session }), Array(20_000).fill(anna.card.client_id)];
    const floods = [
      coach.rpc('restore_client_rows', { p_table: 'payment_claims', p_rows }),
      coach.rpc('update_rows', { p_table: 'sessions', p_rows }),
      coach.rpc('overtaken_deletions', { p_deletions: p_rows, p_now: 0 }),
      coach.request('POST', '/api/client-telegram', { action: 'announce', text: 'Привет', clientIds }),
    ];
    expect(await Promise.all(floods.map(statusOf))).toEqual(floods.map(() => 400));
    for (const text of ['a\u0000', 'a\ud83d']) {
      expect(await statusOf(coach.request('PUT', '/auth/v1/user', { data: { text } }))).toBe(400);
      expect(await statusOf(coach.request('POST', '/api/feedback', { message: text }))).toBe(400);
    }
  });
});

/**
 * For `add`, which returns the id of the row it creates. The row passed in is left unchanged.
 */
function withoutId({ id: _, ...row }: Row): Row {
  return row;
}
