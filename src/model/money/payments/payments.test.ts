/*
 * Covers the way of a payment from the client's claim to the package it ends up on: splitting a
 * sum, choosing a target, recognising money already entered, and merging decisions with a refresh.
 * Checks of the receipt file and its path close the set. The cases lean on the defaults of the
 * sample builders and name only the fields that matter.
 */
import { expect, test } from 'vitest';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { paymentTarget } from '@/model/money/balance/contractCost';
import type { Payment } from '@/model/records/payment';
import { aClaim, aContract, anEvent, aPayment, aProgramPurchase, aState } from '@/model/testing/samples';
import { allocatePayment } from './allocatePayment';
import { claimedPaymentAmount } from './claimedPayment';
import { mergePaymentClaims, mergeProgramPurchases } from './decisionMerges';
import { claimTargetContract, paymentFromClaim, paymentIdForClaim } from './paymentClaims';
import { paymentLikeClaim } from './paymentLikeClaim';
import { buildReceiptPath, claimFormErrors, validateReceiptFile } from './receiptFiles';

/**
 * The smaller debt stands first in the list, so a split that merely followed the list order would
 * fail.
 */
const inDebt = [
  aContract({ id: 'small', sessionsLeft: 0, priceSnapshot: 3000, createdAt: '2026-03-02T09:00:00Z' }),
  aContract({ id: 'large', sessionsLeft: 0, priceSnapshot: 10000 }),
];
const fresh = aContract({ id: 'fresh', createdAt: '2026-03-03T09:00:00Z' });

// In the second case 5000 is left after the large debt: 3000 closes the small one, and 2000 more
// lands there as on the newest package. In the third case `fresh` takes that 2000. A cancelled
// package gets nothing, so the money goes to the account.
test.each([
  [
    10000.1,
    inDebt,
    [
      ['large', 10000],
      ['small', 0.1],
    ],
  ],
  [
    15000,
    inDebt,
    [
      ['large', 10000],
      ['small', 5000],
    ],
  ],
  [
    15000,
    [...inDebt, fresh],
    [
      ['large', 10000],
      ['small', 3000],
      ['fresh', 2000],
    ],
  ],
  [500, [aContract({ status: 'cancelled' })], [[null, 500]]],
  [0, inDebt, []],
])('a payment of %d closes the largest debt first (case %#)', (amount, contracts, parts) => {
  // Comparing pairs in a list fixes the order of the parts as well as their amounts.
  expect(allocatePayment('c1', amount, contracts, []).map((part) => [part.contractId, part.amount])).toEqual(parts);
});

// One kopeck short of the price, or one session left, is enough to keep the claim on the package.
test.each([
  [0, 20000, null],
  [0, 19999.99, 'ac1'],
  [1, 20000, 'ac1'],
])('with %d sessions left and %d paid, a claim goes to %s', (sessionsLeft, amount, target) => {
  expect(claimTargetContract('c1', [aContract({ sessionsLeft })], [aPayment({ contractId: 'ac1', amount })])).toBe(
    target,
  );
});

// The divided payment has two rows with different ids but one kind and one `createdAt`, and so
// counts 3000 + 2000.
test.each([
  ['as it was confirmed', [{}], 5000],
  ['corrected', [{ amount: 4000 }], 4000],
  ['divided by a refund', [{ amount: 3000 }, { id: 'rest', amount: 2000 }], 5000],
  ['deleted', [], 0],
])('a confirmed claim counts what its payment does today: %s', (_, changes, counted) => {
  const claim = aClaim({ amount: 5000 });
  const payment = paymentFromClaim(claim, null, '2026-03-05T09:00:00Z');
  // An unrelated payment stands first in the list and must not be counted.
  const payments = [aPayment({ id: 'other' }), ...changes.map((fields) => ({ ...payment, ...fields }))];
  expect(claimedPaymentAmount(claim, payments)).toBe(counted);
});

// The 3000 differs from the claimed 5000, yet it matches: it lies on a package priced at 5000 that
// was created at the same moment as the payment.
test.each<[string, Partial<Payment>, boolean]>([
  ['the same sum', {}, true],
  ['another sum', { amount: 4000 }, false],
  ['the same sum the day before', { paidAt: '2026-02-28' }, false],
  ['a refund of that sum', { kind: 'refund' }, false],
  ["another client's payment", { clientId: 'c2' }, false],
  ['the rest of a package that costs as much', { amount: 3000, contractId: 'ac1' }, true],
  ["the claim's own payment", { id: paymentIdForClaim(aClaim().id) }, false],
])('a claim may have been entered by hand already: %s', (_, changes, found) => {
  const payment = aPayment({ amount: 5000, paidAt: '2026-03-01', ...changes });
  expect(
    !!paymentLikeClaim(aClaim({ amount: 5000, paidOn: '2026-03-01' }), [payment], [aContract({ priceSnapshot: 5000 })]),
  ).toBe(found);
});

test('new money goes past a refunded package, which would keep it from the next one', () => {
  const refunded = aContract({ sessionsLeft: 6 });
  const payments = [aPayment({ amount: 10_000 }), aPayment({ amount: 4000, kind: 'refund' })].map((payment) => ({
    ...payment,
    contractId: refunded.id,
  }));
  // `paymentTarget` chooses the place here, so the test covers that choice together with the
  // balance that follows from it.
  const paid = aPayment({ amount: 5000, contractId: paymentTarget(refunded, payments) });
  const contractEvents = Array.from({ length: 4 }, (_, at) => anEvent({ sessionId: `se${at}` }));
  const books = aState({ activeContracts: [refunded], contractEvents, payments: [...payments, paid] });
  // 10,000 less 4,000 plus 5,000 makes 11,000 received; 3,000 on the account leaves 8,000 against
  // the four sessions.
  expect(moneyOnAccount('c1', books)).toBe(3000);
});

test("a claim's payment keeps its uuid and its date", () => {
  // The second hyphen shows that only the prefix of the id is exchanged, and the receipt path
  // decides which note is written.
  const claim = aClaim({ id: 'pcl-0a-1b', paidOn: '2026-02-27', receiptPath: 'a/b/c.pdf' });
  expect(paymentFromClaim(claim, null, aPayment().createdAt)).toEqual(
    aPayment({ id: 'pay-0a-1b', amount: 5000, paidAt: '2026-02-27', method: 'transfer', note: 'По чеку клиента' }),
  );
});

test('a refresh does not undo what the coach has just decided, and drops what was withdrawn', () => {
  const claims = [aClaim({ status: 'confirmed' })];
  // `toBe` asks for the very same array, not just an equal one: a refresh that changes nothing
  // must hand back the stored list.
  expect(mergePaymentClaims(claims, [aClaim()])).toBe(claims);
  expect(mergePaymentClaims([aClaim()], [])).toEqual([]);
  const purchases = [aProgramPurchase({ status: 'refunded' })];
  expect(mergeProgramPurchases(purchases, [aProgramPurchase()])).toBe(purchases);
});

// 10485760 bytes is 10 × 1024 × 1024, which still passes; one byte more does not. The GIF is too
// large as well, so its message shows that the type is checked before the size.
test.each([
  ['application/pdf', 10485760, null],
  ['application/pdf', 0, 'Файл пустой'],
  ['image/jpeg', 10485761, 'Файл больше 10 МБ'],
  ['image/gif', 20000000, 'Чек — фото или PDF'],
])('a receipt of type %s and %d bytes', (type, size, message) => {
  expect(validateReceiptFile({ type, size })).toBe(message);
  // A null message expects null for the whole form. Otherwise only the file is at fault, since an
  // undefined amount raises no error.
  expect(claimFormErrors(undefined, { type, size })).toEqual(message && { amount: null, file: message });
});

test('a receipt is named after its claim and its type', () => {
  expect(buildReceiptPath('coach', 'client', 'claim', 'image/jpeg')).toBe('coach/client/claim.jpg');
  expect(() => buildReceiptPath('coach', 'client', 'claim', 'text/html')).toThrow('Чек — фото или PDF');
});
