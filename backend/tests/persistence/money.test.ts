/*
 * These tests drive the client's and the coach's money calls against a test backend and then read
 * the stored rows back. `shop()` prepares a coach, a client and something to buy, and returns
 * functions that send a claim or a purchase the way a button press would. `disturb` makes chosen
 * requests fail by matching their method and path, so that a test can lose an insert, its answer
 * or the look-up that follows. What was stored is mostly judged from the coach's lists and the
 * receipt folder, not from what the sender was told.
 */
import { describe, expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { fromDbId, toDbId } from '@/core/ids/dbIds';
import { isUniqueViolation, RestRequestError } from '@/core/rest/restErrors';
import { FetchTimeoutError } from '@/core/rest/transport';
import { insertRows } from '@/core/rest/writeRows';
import { PAYMENT_RECEIPTS_BUCKET } from '@/model/money/payments/receiptFiles';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aGrant, aRewardRule } from '@/model/testing/samples';
import { isAlreadyDecided } from '@/persistence/client/decidedRows';
import {
  listMyPayments,
  listPairPackages,
  listPayerPackages,
  listProgramShop,
  loadMyRewards,
} from '@/persistence/client/myMoney';
import { createClaimSender, deletePaymentClaimRow } from '@/persistence/client/myPaymentClaims';
import {
  changedPrice,
  createPackagePurchase,
  createProgramPurchase,
  deletePackagePurchaseRow,
  isPackageChanged,
} from '@/persistence/client/myPurchases';
import {
  listClientPackagePurchases,
  listClientPaymentClaims,
  listCoachPackagePurchases,
  listCoachPaymentClaims,
  listCoachProgramPurchases,
  rpcConfirmPackagePurchase,
  rpcConfirmPaymentClaim,
  rpcRefundProgramPurchase,
  rpcRejectPackagePurchase,
  rpcRejectPaymentClaim,
} from '@/persistence/coach/moneyCalls';
import { createPaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { listStorageFolder } from '@/persistence/files/storageFolders';
import { toRegulationRow } from '@/persistence/rows/regulationRows';
import { toRewardGrantRow, toRewardRuleRow } from '@/persistence/rows/rewardRows';
import { newCard, newContract, newPackage, newPayment, newProgramOnSale } from '../support/people';
import { patch } from '../support/steps';
import { answerLost, authOf, disturb, neverSent, setUpApplication } from './application';

const application = setUpApplication();

async function shop() {
  const { coach, client, clientId } = await application.people({ shop_enabled: true });
  // The note is there for the test of `listMyPayments`, which expects the client to get an empty
  // string in its place.
  await newPayment(coach, client.card, 10000, { note: 'наличными' });
  await newProgramOnSale(coach, 1500);
  // These are the terms as the client saw them. They have to agree with what `newPackage` stores,
  // here 8 sessions for 8000 with 60 days, or else every package purchase would be refused as
  // changed.
  const terms = { sessionsCount: 8, price: 8000, hasExpiry: true, expiryDays: 60 };
  const packageItem = { ...terms, id: fromDbId('sv', await newPackage(coach, { has_expiry: true, expiry_days: 60 })) };
  // Read as the client and after the program went on sale, so the offer holds the price of 1500
  // that the purchase is later checked against.
  const [offer] = await listProgramShop(client);
  if (!offer) throw new Error('The shop is empty');

  const buyer = { auth: authOf(client), clientId, coachId: coach.id };
  // Each press comes from a sheet that was opened anew.
  const sendClaim = (claim: Parameters<ReturnType<typeof createClaimSender>>[0]) =>
    createClaimSender(buyer, createPaymentReceiptStorage(buyer.auth, coach.id))(claim);
  const receipts = () => listStorageFolder(authOf(coach), PAYMENT_RECEIPTS_BUCKET, `${coach.id}/`);
  const form = { amount: 5000, paidOn: '2026-03-01', file: new Blob(['%PDF'], { type: 'application/pdf' }) };
  // The keys are table names, so a parametrised test can pick its action with `press[table]`. Each
  // call builds a new sender, so nothing held inside the sender of a failed attempt can help the
  // next one.
  const press = {
    package_purchases: () => createPackagePurchase(buyer, packageItem)(),
    program_purchases: () => createProgramPurchase(buyer, offer)(),
    payment_claims: () => sendClaim(form),
  };
  return { coach, client, clientId, buyer, packageItem, offer, receipts, sendClaim, form, press };
}

describe.each([
  ['package_purchases', listCoachPackagePurchases],
  ['program_purchases', listCoachProgramPurchases],
  ['payment_claims', listCoachPaymentClaims],
] as const)('what a client tries again makes one row of %s', (table, list) => {
  const inserting = new RegExp(`^POST .*${table}`);
  const looking = new RegExp(`^GET .*${table}`);

  // The columns are the faults for the insert, the faults for the look-up, and how many presses
  // fail before one succeeds. With only the answer lost, the look-up finds the row within the same
  // press, so 0 fail. With the look-up lost too, the first press fails and the second succeeds.
  // With two lost look-ups, the second press fails as well, on the look-up that precedes its
  // insert, and the third succeeds.
  test.each([
    ['the answer is lost', [answerLost], [], 0],
    ['the look-up is lost too', [answerLost], [neverSent], 1],
    ['the look-up before the next attempt is lost as well', [answerLost], [neverSent, neverSent], 2],
    ['the insert never arrives', [neverSent], [], 1],
  ])('when %s', async (_, insertFaults, lookUpFaults, failures) => {
    const { coach, press, receipts } = await shop();
    // The faults are set after `shop()` has finished, so that its own requests don't use them up.
    disturb(inserting, ...insertFaults);
    disturb(looking, ...lookUpFaults);
    for (let i = 0; i < failures; i++) await expect(press[table]()).rejects.toThrow(FetchTimeoutError);
    const sent = await press[table]();
    // For arrays `toMatchObject` also compares the length, so a second row would fail here even if
    // the first had the right id.
    expect(await list(coach.id, coach)).toMatchObject([{ id: sent.id }]);
    // Of the three results only a claim has a `receiptPath`. The folder must hold that one file,
    // with no leftovers from the failed attempts.
    if ('receiptPath' in sent) expect(await receipts()).toEqual([sent.receiptPath]);
  });

  test('when the first insert arrives only during the second attempt', async () => {
    const { coach, press } = await shop();
    let delayed: () => Promise<unknown>;
    // The first handler keeps the real request and reports it as unsent. The second lets that
    // request through just before the new insert, so both reach the server, the older one first,
    // and still one row may remain, with the id that the second press returned.
    disturb(
      inserting,
      (send) => {
        delayed = send;
        return neverSent(send);
      },
      (send) => delayed().then(send),
    );
    await expect(press[table]()).rejects.toThrow();
    const sent = await press[table]();
    expect(await list(coach.id, coach)).toMatchObject([{ id: sent.id }]);
  });
});

test('a corrected claim takes the place of the one that had arrived unnoticed, unless the coach has answered that', async () => {
  const { coach, sendClaim, form, receipts } = await shop();
  // Leaves a row on the server that its sender doesn't know about: the insert arrives, its answer
  // is lost, and the look-up that would have found it isn't sent.
  const sendUnnoticed = async (amount: number) => {
    disturb(/^POST .*payment_claims/, answerLost);
    disturb(/^GET .*payment_claims/, neverSent);
    await expect(sendClaim({ ...form, amount })).rejects.toThrow(FetchTimeoutError);
  };
  // `sort()` without a comparator orders numbers as text, which is why the expected lists below
  // put 10000 before 300 and 500.
  const stored = async () => (await listCoachPaymentClaims(coach.id, coach)).map(({ amount }) => amount).sort();

  await sendUnnoticed(1000);
  const sent = await sendClaim({ ...form, amount: 10_000 });
  // The claim for 1000 is gone together with its receipt; the corrected one is all that is left.
  expect([await stored(), await receipts()]).toEqual([[10_000], [sent.receiptPath]]);

  await sendUnnoticed(500);
  const [unnoticed] = (await listCoachPaymentClaims(coach.id, coach)).filter(({ amount }) => amount === 500);
  await rpcConfirmPaymentClaim(unnoticed?.id ?? '', null, coach);
  // A confirmed claim can't be replaced, so the correction is refused once, which tells the client
  // about the decision. Sending it again adds 700 as a separate claim beside the 500.
  await expect(sendClaim({ ...form, amount: 700 })).rejects.toSatisfy(isAlreadyDecided);
  await sendClaim({ ...form, amount: 700 });
  expect(await stored()).toEqual([10_000, 500, 700]);

  await sendUnnoticed(300);
  // The 300 is in `listed`, so it counts as known to the sender, and the 400 is added beside it
  // instead of replacing it.
  await sendClaim({ ...form, amount: 400, listed: await listCoachPaymentClaims(coach.id, coach) });
  expect(await stored()).toEqual([10_000, 300, 400, 500, 700]);
});

test('the receipt of a refused claim is removed', async () => {
  const { sendClaim, form, receipts } = await shop();
  // An amount of 0 is answered with a refusal, not a timeout, so it is certain that no row will
  // need the file.
  await expect(sendClaim({ ...form, amount: 0 })).rejects.toThrow(RestRequestError);
  expect(await receipts()).toEqual([]);
});

test('a claim can be taken back until the coach decides; a confirmed one is a payment', async () => {
  const { coach, client, clientId, sendClaim, form } = await shop();
  await deletePaymentClaimRow((await sendClaim(form)).id, client);
  expect(await listClientPaymentClaims(clientId, client)).toEqual([]);

  const confirmed = await sendClaim(form);
  expect(await rpcConfirmPaymentClaim(confirmed.id, null, coach)).toMatchObject({
    clientId,
    amount: 5000,
    contractId: null,
    status: 'confirmed',
  });
  await expect(deletePaymentClaimRow(confirmed.id, client)).rejects.toThrow('Заявка уже решена');
  await rpcRejectPaymentClaim((await sendClaim(form)).id, coach);
  // The newest comes first: the rejected claim was sent after the confirmed one.
  expect((await listClientPaymentClaims(clientId, client)).map(({ status }) => status)).toEqual([
    'rejected',
    'confirmed',
  ]);
  // Two payments, the one from `shop()` and the confirmed claim; the rejected claim made none.
  expect((await listMyPayments(client)).map(({ note }) => note)).toEqual(['', '']);
});

test('a package purchase gets its terms from the server and is withdrawn, rejected or confirmed', async () => {
  const { coach, client, clientId, buyer, packageItem, press } = await shop();
  const first = await press.package_purchases();
  // `packageItem` has no name, so `variantName` can only have come from the server.
  expect(first).toMatchObject({ variantName: 'Восемь', sessionsCount: 8, price: 8000, status: 'pending' });
  await deletePackagePurchaseRow(first.id, client);
  const buy = () => createPackagePurchase(buyer, packageItem)();
  await rpcRejectPackagePurchase((await buy()).id, null, coach);
  // The caller makes the contract's id and the server must answer with the same one. The array is
  // evaluated from left to right, so the purchase exists before it is confirmed.
  const [last, contractId] = [await buy(), createId('ac')];
  expect(await rpcConfirmPackagePurchase(last.id, contractId, coach)).toMatchObject({
    status: 'confirmed',
    contractId,
  });
  await expect(deletePackagePurchaseRow(last.id, client)).rejects.toThrow('Заявка уже решена');
  expect((await listClientPackagePurchases(clientId, client)).map(({ status }) => status)).toEqual([
    'confirmed',
    'rejected',
  ]);
});

test('nothing is bought at another price than the one shown', async () => {
  const { coach, packageItem, offer, press } = await shop();
  // The prices change after `shop()` has read them, so the presses below still carry 8000 and
  // 1500. The error has to bring the new price along, including the fraction in 3000.5.
  await patch(coach, 'service_variants', toDbId(packageItem.id), { price: 9000 });
  await patch(coach, 'programs', toDbId(offer.programId), { sale_price: 3000.5 });
  await expect(press.package_purchases()).rejects.toSatisfy((error) => changedPrice(error) === 9000);
  await expect(press.program_purchases()).rejects.toSatisfy((error) => changedPrice(error) === 3000.5);
  expect(await listCoachPackagePurchases(coach.id, coach)).toEqual([]);
  expect(await listCoachProgramPurchases(coach.id, coach)).toEqual([]);
});

// Each case changes one term other than the price; the client was shown 8 sessions and an expiry
// of 60 days.
test.each([{ sessions_count: 6 }, { expiry_days: 30 }, { has_expiry: false }])(
  'a package that the coach has changed to %o is not bought as it was shown',
  async (change) => {
    const { coach, packageItem, press } = await shop();
    await patch(coach, 'service_variants', toDbId(packageItem.id), change);
    await expect(press.package_purchases()).rejects.toSatisfy(isPackageChanged);
    expect(await listCoachPackagePurchases(coach.id, coach)).toEqual([]);
  },
);

test('a program bought on another device is a unique violation, until it is refunded', async () => {
  const { coach, buyer, offer, press } = await shop();
  expect(offer).toMatchObject({ name: 'Сила', weeks: 0, days: 0, price: 1500 });
  const { id } = await press.program_purchases();
  // The first purchase was answered, so its row isn't taken for a lost attempt of this one, and
  // the violation reaches the caller. The same function is called again after the refund and then
  // succeeds.
  const again = createProgramPurchase(buyer, offer);
  await expect(again()).rejects.toSatisfy(isUniqueViolation);
  expect(await rpcRefundProgramPurchase(id, coach)).toMatchObject({ id, status: 'refunded' });
  expect(await again()).toMatchObject({ programId: offer.programId, status: 'active' });
});

test('a client reads the packages that he shares and his rewards', async () => {
  const { coach, client, clientId } = await application.people();
  const other = await newCard(coach);
  const pair = await newContract(coach, other, { pair_client_id: client.card.client_id });
  // Both contracts belong to the other client. This one has no pair client, so it is reached
  // through `payer_client_id`, while the pair contract must not show up a second time in the
  // payer's list.
  const family = await newContract(coach, other, { sessions_left: 2.5 });
  await patch(coach, 'clients', client.card.client_id, { payer_client_id: other.client_id });
  expect(await listPairPackages(client)).toMatchObject([{ contractId: `ac-${pair}`, status: 'active' }]);
  expect(await listPayerPackages(client)).toMatchObject([
    { contractId: `ac-${family}`, sessionsLeft: 2.5, family: true },
  ]);

  const rule = aRewardRule({ id: createId('rr') });
  const grant = aGrant({ id: createId('rg'), clientId, ruleId: rule.id });
  await insertRows(
    'trainer_regulation',
    [toRegulationRow({ ...defaultRegulation(), rewardsEnabled: true }, coach.id)],
    coach,
  );
  await insertRows('reward_rules', [toRewardRuleRow(rule, coach.id)], coach);
  await insertRows('reward_grants', [toRewardGrantRow(grant, coach.id)], coach);
  // The grant was stored with the rule's id, but the client is given null for it.
  expect(await loadMyRewards(clientId, client)).toMatchObject({
    enabled: true,
    rules: [{ id: rule.id }],
    grants: [{ id: grant.id, clientId, ruleId: null }],
    shared: [],
  });
});
