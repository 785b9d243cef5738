/*
 * Checks how a shared session earns the pair bonus, how spends and expiry use it up, and how the
 * last package's price before rewards is restored. The ledger cases start from `sharing`, which
 * builds a state where the bonus is earned, and change one thing in it. An hour of 2 500 earns 625
 * at 25 %, so the numbers expected tell which items were touched and by how much.
 */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aBookingRequest, aClient, aContract, aGrant, aSession, aState } from '@/model/testing/samples';
import { nextBlockPrice } from './nextBlockPrice';
import { coachPairBonus } from './pairBonusLedger';
import { getPairBonusSettings, pairBonusCap, pairBonusForSession, pairSpendGrant } from './pairBonusTerms';

/**
 * The cap and the lifetime are not set here, yet the cases below count on 50 % and 90 days.
 */
const regulation = { ...aState().regulation, pairBonusPercent: 25, pairBonusExcludedVariantIds: ['excluded'] };

/** The client shared these sessions of his, each with a held one of Boris; a paid hour costs him 2 500. */
function sharing(own: Partial<Session>[], contract: Partial<Contract> = {}, partner: Partial<Session> = {}): AppState {
  // Own session `own0` is paired with `his0`, `own1` with `his1` and so on, and the booking
  // request ties the two by these ids. `partner` is spread last, so a case can break the partner's
  // side alone.
  return aState({
    regulation,
    clients: [aClient(), aClient({ id: 'c2', name: 'Борис Орлов' })],
    activeContracts: [aContract({ carriedSessions: 2, ...contract })],
    sessions: own.flatMap(({ date = '2026-03-01', ...fields }, i) => [
      aSession({ id: `own${i}`, date, status: 'done', contractId: 'ac1', ...fields }),
      aSession({ id: `his${i}`, date, clientId: 'c2', status: 'done', ...partner }),
    ]),
    bookingRequests: own.map((_, i) =>
      aBookingRequest({ clientId: 'c2', status: 'confirmed', sessionId: `his${i}`, sharedWithSessionId: `own${i}` }),
    ),
  });
}

// The request is there twice and the ledger must still hold one item. 2 500 × 1.5 hours is 3 750,
// and 25 % of it is 937.5, rounded to 938.
test('a shared session earns a part of its price, once', () => {
  const state = sharing([{ durationHours: 1.5 }]);
  const bookingRequests = [...state.bookingRequests, ...state.bookingRequests];
  expect(coachPairBonus({ ...state, bookingRequests }, 'c1', '2026-03-02')).toEqual({
    items: [
      {
        sessionId: 'own0',
        date: '2026-03-01',
        partnerName: 'Борис',
        price: 3750,
        amount: 938,
        expiresOn: '2026-05-30',
        left: 938,
      },
    ],
    available: 938,
    nextExpiry: '2026-05-30',
    expired: 0,
    capPercent: 50,
  });
});

test.each([
  ['he did not come', sharing([{ status: 'no_show' }])],
  ['the partner did not come', sharing([{}], {}, { status: 'cancelled' })],
  ["the partner's session went to somebody else", sharing([{}], {}, { clientId: 'c3' })],
  ['the partner trained on another day', sharing([{}], {}, { date: '2026-03-02' })],
  ['the partner trained at another time', sharing([{}], {}, { time: '11:00' })],
  ['it was held without a package', sharing([{ contractId: null }])],
  ['on a pair package', sharing([{}], { pairClientId: 'c2' })],
  ["on his payer's package", sharing([{}], { clientId: 'payer' })],
  ['on an excluded package', sharing([{}], { serviceVariantId: 'excluded' })],
  ['on a free package', sharing([{}], { priceSnapshot: 0 })],
])('nothing is earned when %s', (_, state) => {
  // With the bonus off the ledger would be null and this would compare `undefined`, so an empty
  // list also proves that the bonus was on.
  expect(coachPairBonus(state, 'c1', '2026-03-02')?.items).toEqual([]);
});

// 90 days after 1 March is 30 May: the whole 625 is available on that day and counted as expired
// on the next.
test('a bonus lasts through its last day, or for ever; with the percentage at 0 there is none', () => {
  const state = sharing([{}]);
  expect(coachPairBonus(state, 'c1', '2026-05-30')).toMatchObject({ available: 625, expired: 0 });
  expect(coachPairBonus(state, 'c1', '2026-05-31')).toMatchObject({ available: 0, expired: 625, nextExpiry: null });
  const forEver = { ...state, regulation: { ...regulation, pairBonusDays: 0 } };
  expect(coachPairBonus(forEver, 'c1', '2030-01-01')).toMatchObject({ available: 625, nextExpiry: null });
  expect(
    coachPairBonus({ ...state, regulation: { ...regulation, pairBonusPercent: 0 } }, 'c1', '2026-03-02'),
  ).toBeNull();
});

test.each([
  ['a new package beside a used-up one', aClient(), [0, 8], 500],
  ['a used-up one alone', aClient(), [0], 625],
  ['two that are used up', aClient(), [0, 0], 500],
  ['a used-up one, and his payer', aClient({ payerClientId: 'c2' }), [0], 0],
])('with %s he is promised what he will get', (_, client, left, promised) => {
  // The second package is 5 000 cheaper, so the promise tells which one was chosen: 625 comes from
  // the first, 500 from the second, which is also the newest.
  const contracts = left.map((sessionsLeft, i) =>
    aContract({
      id: `ac${i}`,
      sessionsLeft,
      priceSnapshot: 25_000 - i * 5000,
      createdAt: `2026-0${i + 1}-01T09:00:00.000Z`,
    }),
  );
  expect(pairBonusForSession(client, contracts, getPairBonusSettings(regulation))).toBe(promised);
});

// Oldest first, the items are of 5 January, 1 March, 10 April and 11 April. On 10 April the first
// has been expired since 5 April and the last is not earned yet, so both keep 625. A spend of 700
// takes 625 from March and 75 from 10 April; of 5 000 only 1 250 finds something to take.
test.each([
  [700, [625, 0, 550, 625]],
  [5000, [625, 0, 0, 625]],
])('a spend of %d takes the oldest that could be used on its day', (amount, left) => {
  const state = sharing(['2026-04-11', '2026-04-10', '2026-03-01', '2026-01-05'].map((date) => ({ date })));
  // The partner's equal spend must leave this client's items alone.
  const rewardGrants = ['c1', 'c2'].map((id) => pairSpendGrant('rg1', id, 'ac2', amount, '2026-04-10T09:00:00Z'));
  expect(coachPairBonus({ ...state, rewardGrants }, 'c1', '2026-04-12')?.items.map((item) => item.left)).toEqual(left);
});

// 30 % of 905 is 271.5, and the cap rounds down to 271.
test.each([
  [4000, 3000, 50, 2000],
  [4000, 3000, 100, 3000],
  [905, 3000, 30, 271],
  [0, 3000, 50, 0],
])('on a price of %d, of %d available under a cap of %d %% go %d', (price, available, cap, applied) => {
  expect(pairBonusCap(price, available, cap)).toBe(applied);
});

// With both rewards, 22 500 + 900 is 23 400, which is 90 % of 26 000. A cancelled or a pair
// package is passed over for the one before it, at 20 000.
test.each<[string, Partial<Contract>, number]>([
  ['issued without rewards', { createdAt: '2026-03-02T09:00:00Z' }, 22_500],
  ['made cheaper by a bonus and a discount', {}, 26_000],
  ['cancelled', { status: 'cancelled' }, 20_000],
  ['shared with a partner', { pairClientId: 'c2' }, 20_000],
  ['no longer sold', { serviceVariantId: 'sv2' }, 0],
])('the next block is told to cost what the last one did before rewards: %s', (_, fields, price) => {
  const issuedAt = '2026-03-01T09:00:00.000Z';
  const contracts = [
    aContract({ createdAt: '2026-01-01T09:00:00Z' }),
    aContract({ id: 'ac2', createdAt: '2026-03-01T09:00:00+00:00', priceSnapshot: 22_500, ...fields }),
  ];
  // The same moment as the package's `createdAt`, though written differently: rewards are matched
  // by the time parsed, not by the text.
  const discount = aGrant({ reward: 'discount', percent: 10, appliedAt: issuedAt });
  const grants = [pairSpendGrant('rg2', 'c1', 'ac2', 900, issuedAt), discount];
  expect(nextBlockPrice('c1', contracts, grants, ['sv2'])).toBe(price);
});
