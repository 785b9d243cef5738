/*
 * Checks what the backend lets a coach and a client do with money: selling packages and programs,
 * claiming payments, confirming, rejecting and refunding, and showing packages that somebody else
 * pays for. The tests are registered through onBothEngines, and each makes its own coach on
 * backend(). Setup steps have to succeed, while refusals are compared as status codes or message
 * texts. Order matters within a test, since later expectations build on the purchases and
 * decisions made before them.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import type { Row } from '../local/testRequests';
import { onBothEngines } from './support/engines';
import * as make from './support/people';
import { add, call, day, insert, list, must, NOW, patch, read, refusal, statusOf } from './support/steps';

/**
 * Makes a DELETE answer with the rows it removed. Matching no row is not an error, so the empty
 * list is what proves that nothing went.
 */
const RETURNING = { prefer: 'return=representation' };

onBothEngines((backend) => {
  test('the shop shows and sells only what this client may buy, on the catalogue’s terms', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const { client_id } = client.card;
    // expiry_days is filled in although has_expiry is false; the purchase below must come out with
    // null, not 30.
    const common = await make.newPackage(coach, { has_expiry: false, expiry_days: 30 });
    // Addressed to this client by client_id, so it is on offer in spite of visible_to_clients
    // being false. The last closed variant carries the same flag without a client_id and is
    // refused.
    const personal = await make.newPackage(coach, { client_id, price: 9000 }, { visible_to_clients: false });
    const hidden = await make.newPackage(coach);
    await must(patch(coach, 'clients', client_id, { shop_hidden_variant_ids: [hidden] }));
    const buy = (variant_id: string, id = randomUUID()) =>
      statusOf(insert(client, 'package_purchases', { id, ...client.card, variant_id }));
    const closed = [
      hidden,
      await make.newPackage(coach, { price: 0 }),
      await make.newPackage(coach, { status: 'archived' }),
      await make.newPackage(coach, {}, { status: 'archived' }),
      await make.newPackage(coach, {}, { visible_to_clients: false }),
    ];
    for (const variant of closed) expect(await buy(variant)).toBe(403);
    expect(await read(client, 'service_variants?select=id&order=price')).toEqual([{ id: common }, { id: personal }]);
    expect(await read(client, 'services')).toHaveLength(2);

    const id = randomUUID();
    // The elements are awaited in turn, so the first purchase is already pending when the second
    // one is tried.
    expect([await buy(common, id), await buy(personal)]).toEqual([201, 409]);
    // buy passes no name, count or price of its own; the stored purchase has them from the
    // package.
    expect(await read(coach, 'package_purchases')).toMatchObject([
      {
        variant_name: 'Восемь',
        sessions_count: 8,
        price: 8000,
        expiry_days: null,
        session_type: 'personal',
        status: 'pending',
      },
    ]);
    // The second case switches the shop on again, so that it is the payer that empties it.
    for (const closing of [{ shop_enabled: false }, { shop_enabled: true, payer_client_id: randomUUID() }]) {
      await must(patch(coach, 'clients', client_id, closing));
      expect(await read(client, 'service_variants')).toEqual([]);
    }
    // The id is that of the stored purchase: a repeat is answered as a conflict, not with the 403
    // of a closed offer.
    expect(await buy(common, id)).toBe(409);
  });

  test('a program is sold for its own price, from money that is there but for kopecks', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const { card } = client;
    // 12 000 less the refund of 300 gives the 11 700 used below. The pending 999 and the cancelled
    // contract's 999 leave no trace in it.
    await make.newPayment(coach, card, 12_000);
    await make.newPayment(coach, card, 500, { kind: 'forgiven' });
    await make.newPayment(coach, card, 300, { kind: 'refund' });
    await make.newPayment(coach, card, 999, { status: 'pending' });
    await make.newContract(coach, card, { status: 'cancelled', price_snapshot: 999 });
    // Four sessions, one of them free: 333.33 each. 5.5 are charged, so 1.5 are beyond the package.
    const contract_id = await make.newContract(coach, card, {
      sessions_total: 4,
      carried_sessions: 1,
      price_snapshot: 1000,
    });
    const event = (session_id: string | null, delta: number | null, type = 'session_deducted') =>
      add(coach, 'contract_events', { coach_id: coach.id, contract_id, session_id, delta, type, created_at: NOW });
    // 2 and 1.5 make 3.5 of the 5.5 charged, which leaves two sessions for null and 7 together:
    // the 7 is not taken at face value.
    for (const delta of [2, 1.5, null, 7]) await event(await make.newSession(coach, card), delta);
    // One charge and two reversals come to zero; the surplus reversal does not give a session
    // back.
    const reversed = await make.newSession(coach, card);
    for (const type of ['session_deducted', 'session_deduction_reversed', 'session_deduction_reversed'])
      await event(reversed, 1, type);
    // Without a session this deduction is not among the 5.5. Counting it would cost another
    // 333.33, and the sale at 2200.5 would fail.
    await event(null, 1);
    const p_purchase = await add(client, 'package_purchases', { ...card, variant_id: await make.newPackage(coach) });
    // No contract is stored under this random id, so the 8000 is held back by the confirmed
    // purchase itself.
    await call(coach, 'confirm_package_purchase', { p_purchase, p_contract: randomUUID() });

    // What was forgiven without a debt is no money: 11 700 − 1000 − 500 (499.995, rounded as the application shows it) − 8000 for the package that is not issued yet.
    const program_id = await make.newProgramOnSale(coach, 2201);
    // The name sent here does not survive: the stored row says 'Сила'. A price may be left out; if
    // sent, it has to match the program's current one.
    const buy = (price?: number) =>
      insert(client, 'program_purchases', { id: randomUUID(), ...card, program_id, program_name: 'Даром', price });
    expect(await refusal(buy())).toBe('400 Недостаточно денег на счёте');
    // With 2200 on the account, 2201 was a whole unit too much, while 2200.5 is short by only half
    // a unit and passes.
    await must(patch(coach, 'programs', program_id, { sale_price: 2200.5 }));
    expect(await refusal(buy(1))).toBe('400 Цена изменилась');
    await must(buy());
    // A fresh id for the same program still meets PostgreSQL's unique violation, and that is
    // reported although the money is spent by now as well.
    expect((await buy()).fields['code']).toBe('23505');
    const [bought] = await read(client, 'program_purchases');
    expect(bought).toMatchObject({ program_name: 'Сила', price: 2200.5 });

    const trainAlone = () =>
      statusOf(insert(client, 'client_workouts', { id: randomUUID(), ...card, date: day(0), program_id }));
    expect(await trainAlone()).toBe(201);
    const refund = { p_purchase: bought?.['id'] };
    expect(await statusOf(client.rpc('refund_program_purchase', refund))).toBe(403);
    const refunded = await list(coach, 'refund_program_purchase', refund);
    expect(refunded).toMatchObject([{ status: 'refunded' }]);
    expect(await list(coach, 'refund_program_purchase', refund)).toEqual(refunded);
    expect(await trainAlone()).toBe(403);
    // A program given by the coach leaves the client's shop and cannot be bought on top.
    const given = await add(coach, 'client_program_assignments', { ...card, program_id });
    expect(await list(client, 'client_program_shop')).toEqual([]);
    expect(await statusOf(buy())).toBe(403);
    await must(coach.rest('DELETE', `client_program_assignments?id=eq.${given}`));
    // The refund has returned the money and the refunded purchase no longer blocks a new one, so
    // the program can be bought again, this time with the right price stated.
    await must(buy(2200.5));
  });

  test.for([
    ['payment_claims', 'payment_claim', 'p_claim'],
    ['package_purchases', 'package_purchase', 'p_purchase'],
  ] as const)('%s: a decision is the coach’s, final, and harmless to repeat', async ([table, name, argument]) => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const row =
      table === 'payment_claims' ? { amount: 500, paid_on: day(0) } : { variant_id: await make.newPackage(coach) };
    const p_contract = randomUUID();
    // Both tables have functions named by one pattern, so the same calls serve both cases.
    const confirm = (id: string, user = coach) => user.rpc(`confirm_${name}`, { [argument]: id, p_contract });
    const reject = (id: string, user = coach) => statusOf(user.rpc(`reject_${name}`, { [argument]: id }));

    const confirmed = await add(client, table, { ...client.card, ...row });
    // The client tries while the row is still undecided; the coach's confirmation afterwards shows
    // that neither attempt settled it.
    expect([await statusOf(confirm(confirmed, client)), await reject(confirmed, client)]).toEqual([403, 403]);
    const first = await must(confirm(confirmed));
    expect(first.rows).toMatchObject([{ id: confirmed, status: 'confirmed', contract_id: p_contract }]);
    expect((await confirm(confirmed)).rows).toEqual(first.rows);
    expect(await reject(confirmed)).toBe(400);

    const rejected = await add(client, table, { ...client.card, ...row });
    expect([await reject(rejected), await reject(rejected), await statusOf(confirm(rejected))]).toEqual([
      204, 204, 400,
    ]);
    expect(
      (await client.rest('DELETE', `${table}?client_id=eq.${client.card.client_id}`, undefined, RETURNING)).body,
    ).toEqual([]);
  });

  test('a confirmed purchase is rejected by whoever knows that its package has not arrived, and only until it has', async () => {
    const [coach, client] = await make.coachWithClient(backend(), { shop_enabled: true });
    const variant_id = await make.newPackage(coach);
    // Each purchase is confirmed before buy returns, so a pending first one does not stand in the
    // way of the second.
    const buy = async () => {
      const [p_purchase, p_contract] = [
        await add(client, 'package_purchases', { ...client.card, variant_id }),
        randomUUID(),
      ];
      await call(coach, 'confirm_package_purchase', { p_purchase, p_contract });
      return { p_purchase, p_contract };
    };
    const reject = (purchase: Row) => statusOf(coach.rpc('reject_package_purchase', purchase));
    const [lost, issued] = [await buy(), await buy()];
    // A contract stored under the id named at confirmation is what counts as the package having
    // arrived.
    await make.newContract(coach, client.card, { id: issued.p_contract });
    // The wrong contract id has to be tried before the right one: after the 204 the purchase is
    // rejected, and a refusal would say nothing about the id.
    expect([await reject(issued), await reject({ ...lost, p_contract: randomUUID() }), await reject(lost)]).toEqual([
      400, 400, 204,
    ]);
  });

  test('a claim is not booked on another client’s package', async () => {
    const [coach, client] = await make.coachWithClient(backend());
    const p_claim = await add(client, 'payment_claims', { ...client.card, amount: 500, paid_on: day(0) });
    // The coach has made both cards, so the 403 comes from the contract belonging to a different
    // client than the claim.
    const p_contract = await make.newContract(coach, await make.newCard(coach));
    expect(await statusOf(coach.rpc('confirm_payment_claim', { p_claim, p_contract }))).toBe(403);
  });

  test('a client sees the packages of others that he trains on, without their prices', async () => {
    const coach = await make.newCoach(backend());
    const payer = await make.newCard(coach);
    const client = await make.newClient(backend(), coach, { payer_client_id: payer.client_id });
    const sell = (fields: Row) => make.newContract(coach, payer, { price_snapshot: 7777, ...fields });
    const pair = await sell({ pair_client_id: client.card.client_id });
    // toMatchObject compares the length of arrays, so the completed package would be noticed in
    // either list below.
    await sell({ status: 'completed' });
    expect(await list(client, 'list_pair_packages')).toMatchObject([{ contract_id: pair }]);
    expect(await list(client, 'list_payer_packages')).toMatchObject([{ contract_id: pair }]);
    const single = await sell({});
    // Two uncompleted packages now exist, yet exactly one comes back, and it is the one without a
    // partner.
    const packages = await list(client, 'list_payer_packages');
    expect(packages).toMatchObject([{ contract_id: single }]);
    // toMatchObject overlooks extra properties, so the missing price needs a check of its own.
    expect(packages[0]).not.toHaveProperty('price_snapshot');
  });
});
