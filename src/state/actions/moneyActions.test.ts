/*
 * Runs the money actions against a whole store and checks the books they leave: contracts,
 * payments, grants, purchases and the client's account. A test builds a state from samples, lets
 * `settledStore` start with it, calls `actions` and reads `state()` anew, since an earlier result
 * does not show later changes. Where the server matters, `group` puts mocks in place of its calls.
 * A negative account means that the client owes money.
 */
import { describe, expect, it, vi } from 'vitest';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { accountAfterCancellation } from '@/model/money/contracts/accountAfterCancellation';
import type { ContractTerms } from '@/model/money/contracts/newContract';
import { expiryNews } from '@/model/money/packages/expiredPackages';
import { PAID_EARLIER } from '@/model/money/payments/paidEarlier';
import { openPurchasesOfClient } from '@/model/money/shop/packagePurchases';
import type { Contract } from '@/model/records/contract';
import type { PackagePurchase } from '@/model/records/payment';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aContract,
  aGrant,
  anEvent,
  aPayment,
  aService,
  aSession,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { group, noConnection, pass, settledStore, withFakeClock } from '@/state/testing/runningStore';

// The expected dates count from 2026-03-02, the day on which the clock starts; `pass` moves it on.
withFakeClock();

const clients = [aClient(), aClient({ id: 'c2' })];
/**
 * The price of 905 is odd on purpose for the discount test: 10 percent off gives 814.5, which
 * shows the rounding.
 */
const terms: ContractTerms = {
  service: null,
  variant: null,
  sessions: 10,
  price: 905,
  expiryDays: null,
  sessionType: 'personal',
};

describe('setContractPrice', () => {
  it('makes a price that follows its payment, until that lies elsewhere', async () => {
    const free = aContract({ priceSnapshot: 0 });
    const { actions, state } = await settledStore(aState({ clients, activeContracts: [free] }));
    const books = () => [state().activeContracts[0]?.priceSnapshot, moneyOnAccount('c1', state())];
    actions.setContractPrice(free, 2500);
    // Setting a price on a free contract also records a payment of that amount, which is why the
    // account is even. The fallback only satisfies the type of an array element that may be
    // undefined.
    const [slip = aPayment()] = state().payments;
    actions.updatePayment({ ...slip, amount: 25_000, note: 'наличными' });
    // The price has followed the payment from 2500 to 25,000. Had it stayed, 22,500 would lie on
    // the account.
    expect(books()).toEqual([25_000, 0]);

    actions.deletePayment(slip.id);
    expect(books()).toEqual([0, 0]);
    actions.setContractPrice(free, 24_000);
    const [paid = aPayment()] = state().payments;
    // Taking the payment off the contract cuts the tie between the two. Deleting it afterwards no
    // longer sets the price to 0, so the whole 24,000 is owed.
    actions.updatePayment({ ...paid, contractId: null });
    actions.deletePayment(paid.id);
    expect(books()).toEqual([24_000, -24_000]);
  });

  it('leaves the price alone that was agreed or is owed in part, and the one that another device has entered', async () => {
    // Two payments with the same note on one contract: neither of them alone stands for the price,
    // so deleting `pay2` must not change it.
    const payments = ['pay1', 'pay2'].map((id) => aPayment({ id, contractId: 'ac1', note: PAID_EARLIER }));
    const agreed = aPayment({ id: 'pay3', contractId: 'ac2' });
    const part = aPayment({ id: 'pay4', contractId: 'ac3', note: PAID_EARLIER, amount: 15_000 });
    const activeContracts = ['ac1', 'ac2', 'ac3'].map((id) => aContract({ id }));
    const { actions, state } = await settledStore(
      aState({ clients, activeContracts, payments: [...payments, agreed, part] }),
    );
    actions.updatePayment({ ...part, amount: 18_000 });
    actions.deletePayment('pay4');
    actions.deletePayment('pay2');
    actions.updatePayment({ ...agreed, amount: 5000 });
    actions.deletePayment('pay3');
    // `toBe` compares the array itself, not its content: none of the five edits may even replace
    // the list by an equal copy.
    expect(state().activeContracts).toBe(activeContracts);
  });
});

describe('issueContract', () => {
  it('absorbs the gift, the discount and the old balance, and records the first payment', async () => {
    const rewardGrants = [aGrant(), aGrant({ id: 'rg2', reward: 'discount', percent: 10 })];
    const { actions, state } = await settledStore(aState({ clients, rewardGrants }));
    // The old balance is entered through an action once the store is running, not put in the
    // starting state.
    actions.updateClient(aClient({ sessionsLeft: 2 }));
    actions.issueContract('c1', terms, true, { amount: 500, method: 'card' });
    const contractId = state().activeContracts[0]?.id;
    // Of the 13 sessions 10 are bought, 2 come from the old balance and 1 from the gift. The price
    // is 905 less 10 percent, rounded up from 814.5 to 815. Both grants carry the contract's id,
    // which marks them as spent on it.
    expect(state()).toMatchObject({
      activeContracts: [{ priceSnapshot: 815, sessionsLeft: 13 }],
      rewardGrants: [{ contractId }, { contractId }],
      payments: [{ contractId, amount: 500, paidAt: '2026-03-02' }],
    });
  });

  // The cap decides here: 50 percent of 5000 allows 2500, so the package costs 2500 and a grant of
  // 2500 is recorded as spent. Without the bonus the price stays whole and no grant appears.
  it.each([
    [true, 2500, [2500]],
    [false, 5000, []],
  ])('with the pair bonus %s costs %i', async (useBonus, price, spent) => {
    const held = { status: 'done', date: '2026-03-01' } as const;
    // The bonus needs an hour that two clients shared: two sessions that were held, tied together
    // by a confirmed booking request. Only the one of `c1` is on a package, whose price gives the
    // bonus its size.
    const { actions, state } = await settledStore(
      aState({
        clients,
        regulation: { ...defaultRegulation(), pairBonusPercent: 30, pairBonusCapPercent: 50 },
        activeContracts: [aContract({ priceSnapshot: 100_000 })],
        sessions: [aSession({ ...held, contractId: 'ac1' }), aSession({ ...held, id: 'se2', clientId: 'c2' })],
        bookingRequests: [aBookingRequest({ status: 'confirmed', sessionId: 'se1', sharedWithSessionId: 'se2' })],
      }),
    );
    actions.issueContract('c1', { ...terms, price: 5000 }, true, null, useBonus);
    expect(state().activeContracts.at(-1)?.priceSnapshot).toBe(price);
    expect(state().rewardGrants.map(({ amount }) => amount)).toEqual(spent);
  });

  // Columns: the hours held beyond each old package, the money paid in all, what is left of the
  // new package, and the account after the sale. An hour costs 16,000 / 8 = 2000. With two hours
  // beyond and 18,000 paid, 2000 remain after the old package and pay one hour; the other goes
  // into the new package, which leaves 7. The account is 18,000 - 16,000 - 2000 - 16,000 =
  // -16,000.
  it.each<[string, number[], number, number, number]>([
    ['1, not paid', [1], 16_000, 7, -16_000],
    ['2, none paid', [2], 16_000, 6, -16_000],
    ['3, none paid', [3], 16_000, 5, -16_000],
    ['1, paid by itself', [1], 18_000, 8, -16_000],
    ['2, one of them paid by itself', [2], 18_000, 7, -16_000],
    ['1, not paid, and a package paid ahead', [1], 32_000, 7, 0],
    ['2, paid, and a deposit', [2], 25_000, 8, -11_000],
    ['1, not paid, after three packages with one paid hour beyond each', [1, 1, 1, 1], 70_000, 7, -16_000],
  ])('takes over the hours beyond packages of 8 that are owed: %s', async (_, beyond, paid, left, account) => {
    // Each old package gets a month of its own, from June on, and its days start at the 10th so
    // that they keep two digits. The single digit after the zero allows four packages at most, up
    // to September.
    const sessions = beyond.flatMap((hours, at) =>
      Array.from({ length: 8 + hours }, (_, day) =>
        aSession({ id: `se${at}${day}`, date: `2025-0${6 + at}-${10 + day}`, status: 'done', contractId: `old${at}` }),
      ),
    );
    // Every session has a charge on its old package, also those beyond the 8, so the packages are
    // overdrawn although `sessionsLeft` says 0. The one payment names no contract and has to be
    // spread over all of them.
    const { actions, state } = await settledStore(
      aState({
        clients,
        sessions,
        services: [aService()],
        serviceVariants: [aVariant()],
        activeContracts: beyond.map((_, at) =>
          aContract({
            ...{ id: `old${at}`, serviceVariantId: 'sv1', createdAt: `2025-0${6 + at}-01T09:00:00.000Z` },
            ...{ sessionsTotal: 8, sessionsLeft: 0, priceSnapshot: 16_000 },
          }),
        ),
        contractEvents: sessions.map(({ id, contractId }) =>
          anEvent({ id: `ce-${id}`, contractId: contractId ?? '', sessionId: id }),
        ),
        payments: [aPayment({ contractId: null, amount: paid })],
      }),
    );
    const sale = { ...terms, service: aService(), variant: aVariant(), sessions: 8, price: 16_000 };
    actions.issueContract('c1', { ...sale, contractId: 'next' });
    expect(state().activeContracts.at(-1)).toMatchObject({ id: 'next', sessionsLeft: left });
    // The hours taken over must move to the new package as well as lower its count: with 7 left,
    // exactly one session points to it.
    expect(state().sessions.filter(({ contractId }) => contractId === 'next')).toHaveLength(8 - left);
    expect(moneyOnAccount('c1', state())).toBe(account);
  });

  // Both clients have a session for the same hour, but only that of `c1` has a charge. The new
  // package of 10 counts the hour once, which leaves 9. Cancelling the charged session must not
  // give it back, because the other half was still held.
  it('takes over both halves of an hour of two: it stays paid when the charged one is cancelled', async () => {
    const held = aSession({ status: 'done', contractId: 'ac1' });
    const { actions, state } = await settledStore(
      aState({
        clients,
        sessions: [held, { ...held, id: 'se2', clientId: 'c2' }],
        services: [aService()],
        serviceVariants: [aVariant()],
        activeContracts: [
          aContract({
            serviceVariantId: 'sv1',
            sessionTypeSnapshot: 'pair',
            pairClientId: 'c2',
            sessionsTotal: 0,
            sessionsLeft: 0,
          }),
        ],
        contractEvents: [anEvent({ sessionId: held.id })],
      }),
    );
    const service = aService({ sessionType: 'pair' });
    actions.issueContract('c1', { ...terms, service, variant: aVariant(), contractId: 'ac2', pairClientId: 'c2' });
    // Names the new package, since the sale has moved the session there; the old `held` would
    // still say `ac1`.
    actions.updateSession({ ...held, contractId: 'ac2', status: 'cancelled' });
    expect(state().activeContracts.at(-1)?.sessionsLeft).toBe(9);
  });

  // The first two cases end the old package, and a session planned there is charged to the new
  // one. In the other three the old package stays active and keeps its session, even though its
  // money was paid back.
  it.each<[string, Partial<Contract>, string, string]>([
    ['a refunded package', {}, 'completed', 'next'],
    ['one on pause', { status: 'paused' }, 'completed', 'next'],
    ['but none that still has what it took over free', { sessionsTotal: 8, carriedSessions: 4 }, 'active', 'ac1'],
    ['but none for other people', { pairClientId: 'c2' }, 'active', 'ac1'],
    ['but none of another service', { serviceVariantId: 'sv2' }, 'active', 'ac1'],
  ])('ends %s, and what was planned there goes on', async (_, fields, status, chargedTo) => {
    // Three of 8 sessions are used at 1000 each. The refund of 5000 below returns exactly the 5
    // that are left, so nothing paid remains in this package.
    const old = aContract({
      serviceVariantId: 'sv1',
      sessionsTotal: 8,
      sessionsLeft: 5,
      priceSnapshot: 8000,
      ...fields,
    });
    const planned = aSession({ contractId: 'ac1' });
    const { actions, state } = await settledStore(
      aState({
        clients,
        sessions: [planned],
        services: [aService(), aService({ id: 'sr2' })],
        serviceVariants: [aVariant(), aVariant({ id: 'sv2', serviceId: 'sr2' })],
        activeContracts: [old],
        payments: [
          aPayment({ contractId: 'ac1', amount: 8000 }),
          aPayment({ id: 'back', contractId: 'ac1', amount: 5000, kind: 'refund' }),
        ],
      }),
    );
    actions.issueContract('c1', { ...terms, service: aService(), variant: aVariant(), contractId: 'next' });
    expect(state().activeContracts.map((it) => it.status)).toEqual([status, 'active']);
    // The charge falls when the session is marked as done. The update still passes the session
    // with its old `ac1`, so the result shows where the store itself sends it.
    actions.updateSession({ ...planned, status: 'done' });
    expect(state().sessions[0]?.contractId).toBe(chargedTo);
  });

  // A free package absorbs the earlier session and leaves 10 - 1 = 9. One with a price of 905
  // leaves it alone and keeps all 10.
  it.each([
    [0, 9],
    [905, 10],
  ])('at the price %i leaves %i after a session held without a package', async (price, left) => {
    const sessions = [aSession({ date: '2026-02-25', status: 'done' })];
    const { actions, state } = await settledStore(aState({ clients, sessions }));
    actions.issueContract('c1', { ...terms, price });
    expect(state().activeContracts[0]?.sessionsLeft).toBe(left);
  });
});

// The three sessions are taken off by hand, not held, so they cost nothing: the full 29,000 must
// return. The forecast has to be read before the cancellation, as it is worked out from the
// contract that still runs.
it('puts on the account what the question about cancelling a package has told', async () => {
  const payments = [aPayment({ contractId: 'ac1', amount: 29_000 })];
  const { actions, state } = await settledStore(
    aState({ clients, payments, activeContracts: [aContract({ priceSnapshot: 29_000 })] }),
  );
  actions.adjustContractSessions('ac1', -3, 'Ошибка списания');
  const told = state().activeContracts.map((contract) => accountAfterCancellation(contract, state()));
  actions.cancelContract('ac1');
  expect([told, moneyOnAccount('c1', state())]).toEqual([[29_000], 29_000]);
});

// The leave began before today, and only its days from 03-02 to 03-10 count, both ends included.
// These are 9, and 03-05 plus 9 days is 03-14.
it('extends a package that still runs by the days of a leave that are ahead', async () => {
  const regulation = { ...defaultRegulation(), enabledClauses: ['coach_leave_extends_expiry'] };
  const activeContracts = [aContract({ expiryDate: '2026-03-05' })];
  const { actions, state } = await settledStore(aState({ clients, regulation, activeContracts }));
  actions.addCoachLeavePeriod('2026-02-25', '2026-03-10', 'Отпуск');
  expect(state().activeContracts[0]?.expiryDate).toBe('2026-03-14');
});

// The first leave is over and adds nothing. The second has 7 days, 03-04 to 03-10, which move the
// expiry from 03-05 to 03-12. Switching the rule off takes nothing back, and switching it on again
// must not add the 7 days a second time.
it('extends a running package once by a leave that was entered before the rule was switched on', async () => {
  const activeContracts = [aContract({ expiryDate: '2026-03-05' })];
  const { actions, state } = await settledStore(aState({ clients, activeContracts }));
  actions.addCoachLeavePeriod('2026-02-20', '2026-02-25', 'Прошлый');
  actions.addCoachLeavePeriod('2026-03-04', '2026-03-10', 'Отпуск');
  const expiryAfter = (...enabledClauses: string[]) => {
    actions.updateRegulation({ enabledClauses });
    return state().activeContracts[0]?.expiryDate;
  };
  expect(expiryAfter()).toBe('2026-03-05');
  expect(expiryAfter('coach_leave_extends_expiry')).toBe('2026-03-12');
  expect(expiryAfter()).toBe('2026-03-12');
  expect(expiryAfter('coach_leave_extends_expiry')).toBe('2026-03-12');
});

it('gives a package the days of a leave once: when it is issued before it, paused across it, or prolonged into it', async () => {
  const regulation = { ...defaultRegulation(), enabledClauses: ['coach_leave_extends_expiry'] };
  const { actions, state } = await settledStore(aState({ clients, regulation }));
  const expiry = () => state().activeContracts[0]?.expiryDate;
  actions.addCoachLeavePeriod('2026-03-05', '2026-03-10', '');
  actions.issueContract('c1', { ...terms, expiryDays: 10 });
  // Ten days from 03-02 give 03-12, and the 6 days of the leave, 03-05 to 03-10, make it 03-18.
  expect(expiry()).toBe('2026-03-18');
  actions.pauseContract(state().activeContracts[0]?.id ?? '');
  await pass(5 * 86_400_000);
  // Only the pause carries the package that far.
  actions.addCoachLeavePeriod('2026-03-20', '2026-03-21', '');
  actions.resumeContract(state().activeContracts[0]?.id ?? '');
  // The pause of 5 days and the second leave of 2 would make 03-25 out of 03-18. It is two days
  // less because 03-05 and 03-06 lie both in the pause and in the first leave, and count once.
  expect(expiry()).toBe('2026-03-23');
  actions.addCoachLeavePeriod('2026-03-28', '2026-03-29', '');
  actions.extendContractExpiry(state().activeContracts[0]?.id ?? '', 7);
  // The leave of 03-28 starts after the expiry of 03-23 and gives nothing at first. Seven more
  // days reach 03-30 and so take it in; its 2 days make 04-01.
  expect(expiry()).toBe('2026-04-01');
});

describe('a package that ran past its date', () => {
  const deferral = { ...defaultRegulation(), enabledClauses: ['package_expiry_grace'], packageExpiryGraceDays: 3 };
  const overdue = aContract({ expiryDate: '2026-01-10', sessionsLeft: 6 });

  it('has all days of the deferral ahead when its burning begins, or its days change', async () => {
    // One package for each case: long overdue, paused, valid until today, and one whose client has
    // an override without the clause, so that the deferral does not apply to him.
    const activeContracts = [
      overdue,
      aContract({ id: 'paused', status: 'paused', pausedAt: '2026-02-01T09:00:00Z', expiryDate: '2026-01-30' }),
      aContract({ id: 'valid', expiryDate: '2026-03-02' }),
      aContract({ id: 'c2', clientId: 'c2', expiryDate: '2026-02-20' }),
    ];
    const clientPolicyOverrides = [{ clientId: 'c2', overriddenAt: '', enabledClauses: [] }];
    const { actions, state } = await settledStore(aState({ clients, activeContracts, clientPolicyOverrides }));
    const dates = () => state().activeContracts.map(({ expiryDate }) => expiryDate?.slice(5));
    actions.updateRegulation(deferral);
    // The overdue package now counts from today, or its 3 days would have been over long ago. The
    // paused one moves to the day of its pause, and the one under an override keeps its date.
    expect(dates()).toEqual(['03-02', '02-01', '03-02', '02-20']);
    await pass(2 * 86_400_000);
    actions.updateRegulation({ cancellationWindowHours: 24 });
    // Two days later an unrelated setting changes. The date must stay, or every edit of the rules
    // would start the deferral again.
    expect(dates()[0]).toBe('03-02');
    actions.updateRegulation({ packageExpiryGraceDays: 1 });
    actions.removeClientPolicyOverride('c2');
    // A new number of days starts the deferral again from 03-04, and so does the end of the
    // override for the package of `c2`. The paused package stays where it is.
    expect(dates()).toEqual(['03-04', '02-01', '03-04', '03-04']);
  });

  it('comes back from today with what was left, and sessions held meanwhile wait for their charge', async () => {
    const sessions = [aSession({ status: 'done', contractId: 'ac1', date: '2026-02-20' })];
    const { actions, state } = await settledStore(
      aState({ clients, sessions, regulation: deferral, activeContracts: [overdue] }),
    );
    // Nobody has ended the package in this test: the store did so while it settled, as 01-10 and 3
    // days of deferral were long past.
    expect(expiryNews(state(), new Date())).toMatchObject([{ contract: { id: 'ac1', status: 'completed' } }]);
    actions.extendContractExpiry('ac1', 7);
    // The 7 days count from today, 03-02, and not from the old date, which would give 01-17 and
    // end the package at once.
    expect(state().activeContracts).toMatchObject([
      { status: 'active', completionReason: null, sessionsLeft: 6, expiryDate: '2026-03-09' },
    ]);
    // The session held on 02-20, while the package was out of date, loses its tie to it. The 6
    // sessions therefore come back untouched.
    expect(state().sessions[0]).not.toHaveProperty('contractId');
    expect(expiryNews(state(), new Date())).toEqual([]);
  });
});

describe('confirmPackagePurchase', () => {
  const purchase: PackagePurchase = {
    id: 'pp1',
    clientId: 'c1',
    variantId: null,
    variantName: 'Блок',
    sessionsCount: 5,
    price: 5000,
    expiryDays: null,
    sessionType: 'personal',
    status: 'pending',
    contractId: null,
    createdAt: '2026-03-01T09:00:00.000Z',
    resolvedAt: null,
  };

  /** `losing`: the server confirms, and its answer is lost. `down`: the request does not reach it. */
  async function shop(line: 'good' | 'losing' | 'down', paid = 5000) {
    // Stands for the server: `confirm` changes the purchase here and `listAll` reads it, so a
    // confirmation whose answer was lost still shows in the list. Tests change `line` to mend the
    // connection midway.
    const server = { line, purchase };
    const confirm = vi.fn(async (_: string, contractId: string) => {
      if (server.line !== 'down') server.purchase = { ...purchase, status: 'confirmed', contractId };
      if (server.line !== 'good') throw noConnection();
      return server.purchase;
    });
    const listAll = vi.fn(async () => [server.purchase]);
    const state = aState({ clients, packagePurchases: [purchase], payments: [aPayment({ amount: paid })] });
    const running = await settledStore(state, group('packagePurchases', { confirm, listAll }));
    const issued = () => running.state().activeContracts.map(({ id }) => id);
    return { ...running, server, confirm, listAll, issued };
  }

  // The partner comes from the last pair package of the buyer, whichever side of it he was on: in
  // the second case `c1` was the partner, so `c2` is chosen. An archived client or a cancelled
  // package gives none.
  it.each([
    ['the last partner', clients, { pairClientId: 'c2' }, 'c2'],
    ['a partner who paid the last time', clients, { clientId: 'c2', pairClientId: 'c1' }, 'c2'],
    [
      'nobody in place of an archived one',
      [aClient(), aClient({ id: 'c2', status: 'archived' })],
      { pairClientId: 'c2' },
      undefined,
    ],
    ['nobody where the pair never began', clients, { pairClientId: 'c2', status: 'cancelled' }, undefined],
  ] as const)('sells a package for two with %s', async (_, known, before, pairClientId) => {
    // The earlier package costs nothing, so that the whole 5000 is free to pay for the new one.
    const { actions, state } = await settledStore(
      aState({
        clients: known,
        activeContracts: [aContract({ sessionTypeSnapshot: 'pair', priceSnapshot: 0, ...before })],
        packagePurchases: [{ ...purchase, sessionType: 'pair' }],
        payments: [aPayment({ amount: 5000 })],
      }),
    );
    await actions.confirmPackagePurchase('pp1');
    expect(state().activeContracts.at(-1)?.pairClientId).toBe(pairClientId);
  });

  // 4000 on the account do not cover the price of 5000. The check has to come before the request,
  // or the server would hold a confirmed purchase without a package.
  it('never sells on credit', async () => {
    const { actions, confirm } = await shop('good', 4000);
    await expect(actions.confirmPackagePurchase('pp1')).rejects.toThrow('В долг клиент не покупает');
    expect(confirm).not.toHaveBeenCalled();
  });

  it.each(['good', 'losing'] as const)('issues one package on a %s line, also after two taps', async (line) => {
    const { actions, state, server, issued } = await shop(line);
    // Both calls start before either has an answer, as with a double tap. On the losing line the
    // package can only be issued because the store asks the server again after the error.
    await Promise.all([actions.confirmPackagePurchase('pp1'), actions.confirmPackagePurchase('pp1')]);
    expect(issued()).toEqual([server.purchase.contractId]);
    expect(state().packagePurchases[0]?.status).toBe('confirmed');
  });

  it('fails when the server has not confirmed, and tries again under the same id', async () => {
    const { actions, server, confirm, issued } = await shop('down');
    await expect(actions.confirmPackagePurchase('pp1')).rejects.toThrow('Failed to fetch');
    expect(issued()).toEqual([]);
    server.line = 'good';
    await actions.confirmPackagePurchase('pp1');
    // Two requests were made, and both carried the id of the one package issued in the end. A new
    // id for the second try could lead to two packages for one purchase.
    expect(confirm.mock.calls.map(([, contractId]) => contractId)).toEqual([...issued(), ...issued()]);
  });

  it('issues the package with the next refresh when the check was lost too', async () => {
    const { actions, server, listAll, issued } = await shop('losing');
    // Fails only the first check. With the answer and the check both lost the action has to
    // reject, as it cannot know that the server has confirmed. The first refresh then issues the
    // package, and the second must not repeat it.
    listAll.mockRejectedValueOnce(noConnection());
    await expect(actions.confirmPackagePurchase('pp1')).rejects.toThrow();
    await actions.refreshPackagePurchases();
    await actions.refreshPackagePurchases();
    expect(issued()).toEqual([server.purchase.contractId]);
  });

  it('is open to whoever has closed the page before the package was issued, under the id that the server has', async () => {
    // Confirmed on the server, but with no contract of that id in the state: the page was closed
    // in between. Such a purchase still counts as open and can be finished or rejected.
    const confirmed: PackagePurchase = { ...purchase, status: 'confirmed', contractId: 'ac9' };
    const reject = vi.fn(async () => {});
    const start = aState({
      clients,
      packagePurchases: [confirmed, { ...confirmed, id: 'pp2', contractId: 'ac8' }],
      payments: [aPayment({ amount: 5000 })],
    });
    const { actions, state } = await settledStore(
      start,
      group('packagePurchases', { confirm: async () => confirmed, reject }),
    );
    const open = () => openPurchasesOfClient(state(), 'c1').map(({ id }) => id);
    expect(open()).toEqual(['pp1', 'pp2']);
    await actions.confirmPackagePurchase('pp1');
    // The repeated call must find `ac9` in place and add no second package.
    await actions.confirmPackagePurchase('pp1');
    await actions.rejectPackagePurchase('pp2');
    expect(state().activeContracts).toMatchObject([{ id: 'ac9', priceSnapshot: 5000 }]);
    // The rejection names the contract id too, which the server already holds for this purchase.
    expect(reject).toHaveBeenCalledWith('pp2', 'ac8');
    expect(open()).toEqual([]);
  });
});

it.each([
  ['by itself', {}],
  ['in a series, which names its first package', { contractId: '1' }],
])('owes one hour after a payment for all packages before it: held before its own was sold, %s', async (_, planned) => {
  // Packages of a single hour: four of them, used up, cost 12,000, which is just what the claim
  // pays. Only the hour held today is then left to pay.
  const variant = aVariant({ sessionsCount: 1, price: 3000 });
  const ids = ['1', '2', '3', '4'];
  const single = { serviceVariantId: variant.id, sessionsTotal: 1, sessionsLeft: 0, priceSnapshot: 3000 };
  const held = aSession({ date: '2026-03-02', time: '08:00', ...planned });
  const { actions, state } = await settledStore(
    aState({
      clients,
      services: [aService()],
      serviceVariants: [variant],
      activeContracts: ids.map((id) => aContract({ ...single, id, createdAt: `2026-02-0${id}T09:00:00Z` })),
      contractEvents: ids.map((id) => anEvent({ id: `ce-${id}`, contractId: id, sessionId: `se-${id}` })),
      sessions: [held],
      paymentClaims: [aClaim({ amount: 12_000 })],
    }),
  );
  await actions.confirmPaymentClaim(aClaim().id);
  actions.updateSession({ ...held, status: 'done' });
  actions.issueContract('c1', { ...terms, service: aService(), variant, sessions: 1, price: 3000 });
  // The hour was held before its own package was sold and must go into it. Counted besides the
  // package it would make the debt 6000. In the second case the session names package 1, which is
  // used up, and the result has to be the same.
  expect(moneyOnAccount('c1', state())).toBe(-3000);
});

it('takes in the payment of a claim whose confirmation lost its answer, at the next refresh', async () => {
  const claim = aClaim();
  // Only the first call fails; the next one returns the payment.
  const confirm = vi.fn(async () => aPayment()).mockRejectedValueOnce(noConnection());
  const listAll = async () => [aClaim({ status: 'confirmed' })];
  const start = aState({ clients: [aClient()], paymentClaims: [claim] });
  const { actions, state } = await settledStore(start, group('paymentClaims', { confirm, listAll }));
  await expect(actions.confirmPaymentClaim(claim.id)).rejects.toThrow();
  await actions.refreshPaymentClaims();
  await actions.refreshPaymentClaims();
  // The list shows the claim as confirmed but carries no payment, so the first refresh calls
  // `confirm` again to get it. The second finds the payment there and makes no third call.
  expect([state().payments, confirm.mock.calls.length]).toEqual([[aPayment()], 2]);
});
