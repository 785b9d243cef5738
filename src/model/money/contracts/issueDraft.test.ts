/*
 * Checks what a draft of a new package promises before it is issued: the price, the payment, the
 * sessions taken over and whether it may be submitted. A common fixture feeds most cases, each of
 * which replaces the parts of the books that it needs and passes a draft to `issueQuote`. The
 * first test also issues the package from the same draft, books and day, so that preview and
 * result cannot drift apart. The last one covers the preview of a balance correction.
 */
import { expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import { aPractice, held } from '@/model/testing/practice';
import {
  aBookingRequest,
  aClient,
  aContract,
  aGrant,
  anEvent,
  aPackagePurchase,
  aPayment,
  aService,
  aStamp,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { sessionsLeftAfterAdjustment } from './adjustmentPreview';
import { EMPTY_ISSUE_DRAFT, type IssueDraft, issueQuote, withIssueChoice } from './issueDraft';
import { issuedPackage } from './issuedPackage';

const TODAY = '2026-03-12';
const VARIANT = aVariant({ price: 9000 });
const [own, partners] = [held('2026-03-05', { contractId: 'ac1' }), held('2026-03-05', { clientId: 'c2' })];

/** She has a discount of 10 %, and a bonus of 500 from one shared session. */
const STATE = aPractice({
  clients: [aClient(), aClient({ id: 'c2' })],
  services: [aService()],
  serviceVariants: [VARIANT],
  activeContracts: [aContract({ sessionsLeft: 9 })],
  sessions: [own, partners],
  bookingRequests: [aBookingRequest({ status: 'confirmed', sessionId: own.id, sharedWithSessionId: partners.id })],
  rewardGrants: [aGrant({ reward: 'discount', percent: 10 })],
  regulation: { ...aState().regulation, pairBonusPercent: 25 },
});

/**
 * The fields are laid over the choice, since `withIssueChoice` clears the partner and the typed
 * payment and fills in size, price and term from the variant.
 */
const draftOf = (fields: Partial<IssueDraft>) => ({ ...withIssueChoice(EMPTY_ISSUE_DRAFT, VARIANT), ...fields });

// The discount comes first, then the bonus: 9000 less 10 % is 8100, less 500 is 7600. At a price
// of 1000 the discounted 900 loses 450 and not 500, because the bonus is capped by the discounted
// price.
it.each([
  [{}, [], 7600],
  [{ useDiscount: false }, [], 8500],
  [{ usePairBonus: false }, [], 8100],
  [{ price: '1 000' }, [], 450],
  [{}, [VARIANT.id], 8100],
])('promises the price that the block then gets: %j, excluded %j', (fields, pairBonusExcludedVariantIds, price) => {
  const state = { ...STATE, regulation: { ...STATE.regulation, pairBonusExcludedVariantIds } };
  const draft = draftOf({ ...fields, paidNow: true });
  const quote = issueQuote(draft, 'c1', state, TODAY);
  const issued = quote && issuedPackage('c1', quote.terms, draft, state, TODAY, aStamp());
  // With no amount typed, the payment follows what is left to pay. It equals the final price here
  // because nothing on the account lowers it.
  expect([quote?.price.final, quote?.payment?.amount, issued?.contract.priceSnapshot]).toEqual([price, price, price]);
});

// Of 2500.4 paid, the old package and the extra hour use 1000; 9000 less 1500.4 is 7499.6, rounded
// to 7500. In the last row 4800 is credited, which is 5300 less the package alone: the hour moves
// to the new package and its 500 is freed.
it.each<[number, string | null, number | null | undefined, boolean?]>([
  [500, null, 9000],
  [1000, null, 9000],
  [999.6, null, 9000],
  [2500.4, null, 7500],
  [2500.4, '', undefined],
  [10_000, null, null],
  [10_000, '', null],
  [10_000, '1e3', undefined],
  // More than half of 8100, though not of 9000.
  [5300, null, 3300, true],
])('with %s paid for 500 and one hour beyond, typing %j pays %s', (paid, typed, now, useDiscount = false) => {
  const old = aContract({ serviceVariantId: VARIANT.id, sessionsTotal: 1, sessionsLeft: 0, priceSnapshot: 500 });
  const sessions = ['2026-03-05', '2026-03-06'].map((date) => held(date, { contractId: old.id }));
  const state = {
    ...STATE,
    sessions,
    activeContracts: [old],
    contractEvents: sessions.map(({ id }) => anEvent({ id: `ce-${id}`, sessionId: id })),
    payments: [aPayment({ contractId: null, amount: paid })],
  };
  const draft = draftOf({ useDiscount, usePairBonus: false, paidNow: true, paidAmount: typed });
  const quote = issueQuote(draft, 'c1', state, TODAY);
  // Null means that the draft may be issued without a payment, undefined that it may not be
  // issued. An emptied amount passes only when the money on account already covers the whole
  // price.
  expect(quote?.canSubmit ? (quote.payment?.amount ?? null) : undefined).toBe(now);
});

it('does not count on money that the client has set aside for a purchase', () => {
  const state = {
    ...STATE,
    activeContracts: [],
    sessions: [],
    payments: [aPayment({ contractId: null, amount: 10_000 })],
    packagePurchases: [aPackagePurchase({ price: 8000 })],
  };
  // Of the 10 000 on account 8000 is set aside, so 2000 counts towards 9000.
  const draft = draftOf({ useDiscount: false, usePairBonus: false, paidNow: true });
  expect(issueQuote(draft, 'c1', state, TODAY)?.payment?.amount).toBe(7000);
});

// An empty price reads as 0 and gives a free block, while an empty size also reads as 0 but is
// refused. `1e3` fails although `Number` would accept it. A price of 0 with `paidNow` fails
// because there is nothing to pay. The custom rows keep the variant's size and price, so the
// missing partner alone decides.
it.each([
  [{ price: '' }, true],
  [{ sessions: '' }, false],
  [{ price: '10.5' }, false],
  [{ price: '1e3' }, false],
  [{ term: '0' }, false],
  [{ paidNow: true, price: '0' }, false],
  [{ choice: 'custom', customType: 'pair' }, false],
  [{ choice: 'custom', customType: 'pair', partnerId: 'c2' }, true],
] as const)('a draft with %j may be issued: %s', (fields, canSubmit) => {
  expect(issueQuote(draftOf(fields), 'c1', STATE, TODAY)?.canSubmit).toBe(canSubmit);
});

// An untouched size is null and shows no error, yet it counts as 0 sessions and still blocks
// submitting.
it('blames an empty size only once the coach has typed there', () => {
  const custom = withIssueChoice(EMPTY_ISSUE_DRAFT, null);
  const quotes = [custom, { ...custom, sessions: '' }].map((draft) => issueQuote(draft, 'c1', STATE, TODAY));
  expect(quotes).toMatchObject([
    { errors: { sessions: null }, canSubmit: false },
    { errors: { sessions: expect.any(String) }, canSubmit: false },
  ]);
});

it.each<[Partial<Contract>, boolean]>([
  [{ status: 'paused' }, false],
  [{ sessionsLeft: 0 }, true],
])('asks before it issues a package that she already holds, but not when it is used up: %j', (terms, unasked) => {
  const state = { ...STATE, activeContracts: [aContract({ serviceVariantId: VARIANT.id, ...terms })] };
  // Confirming lifts the block in both rows; without it, a paused package with sessions left still
  // counts as a duplicate.
  const mayIssue = (duplicateConfirmed: boolean) =>
    issueQuote(draftOf({ duplicateConfirmed }), 'c1', state, TODAY)?.canSubmit;
  expect([mayIssue(false), mayIssue(true)]).toEqual([unasked, true]);
});

it('takes over a session from beyond a cancelled package that was refunded, with what she owes for it', () => {
  const old = aContract({ serviceVariantId: VARIANT.id, status: 'cancelled', sessionsTotal: 1, priceSnapshot: 500 });
  const sessions = ['2026-03-05', '2026-03-06'].map((date) => held(date, { contractId: old.id }));
  const state = {
    ...STATE,
    sessions,
    activeContracts: [old],
    contractEvents: sessions.map(({ id }) => anEvent({ id: `ce-${id}`, sessionId: id })),
    payments: [aPayment({ kind: 'refund', contractId: old.id, amount: 100 })],
  };
  const draft = draftOf({ useDiscount: false, usePairBonus: false });
  const quote = issueQuote(draft, 'c1', state, TODAY);
  // The price would be 0 if the cancelled package no longer counted as charged, so this also pins
  // that a refund leaves its debt in place.
  expect(quote?.movedOver).toMatchObject({ units: 1, price: 500 });
});

// The quote is for `c1` in each row, while `buyer` owns the old package. A session can pass over
// with a price of 0, because the partner's debt is not hers to clear.
it.each([
  ['c1', 0, 1, 500],
  ['c2', 0, 1, 0],
  // His own money is not meant for what she buys.
  ['c2', 6000, 0, 0],
])("a couple's next package clears what %s owes for the last one, having paid %i", (buyer, amount, units, price) => {
  const partner = buyer === 'c1' ? 'c2' : 'c1';
  const old = {
    serviceVariantId: VARIANT.id,
    sessionTypeSnapshot: 'pair',
    sessionsTotal: 1,
    priceSnapshot: 500,
  } as const;
  const sessions = ['2026-03-05', '2026-03-06'].map((date) => held(date, { contractId: 'ac1' }));
  const state = {
    ...STATE,
    services: [aService({ sessionType: 'pair' })],
    sessions,
    activeContracts: [aContract({ ...old, clientId: buyer, pairClientId: partner, sessionsLeft: 0 })],
    contractEvents: sessions.map(({ id }) => anEvent({ id: `ce-${id}`, sessionId: id })),
    payments: [aPayment({ clientId: buyer, contractId: null, amount })],
  };
  const quote = issueQuote(draftOf({ partnerId: 'c2' }), 'c1', state, TODAY);
  expect(quote?.movedOver).toMatchObject({ units, price });
});

it('previews a correction that gives back no more than was charged', () => {
  const leftAfter = (change: number) =>
    sessionsLeftAfterAdjustment(aContract({ sessionsLeft: 9 }), STATE.contractEvents, change);
  // Taking 10 from 9 stops at 0. Giving 2 ends at 10 and not 11, because one charged session is
  // all there is to give back.
  expect([-10, -2, 0, 1, 2].map(leftAfter)).toEqual([0, 7, 9, 10, 10]);
});
