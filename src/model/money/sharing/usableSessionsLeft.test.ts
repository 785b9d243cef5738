/*
 * Checks that the sessions a client has left read alike on two routes: usableBalanceLabel, which
 * takes the whole state, and clientSessionsLeft, which takes his own contracts and a list of
 * shared ones. Each row of the main table also gives the sum from paidSessionsLeft, which can
 * exceed the number shown. The other tests cover expired and refunded packages, sessions held
 * without a package, and when showsOwnBalance is true.
 */
import { describe, expect, test } from 'vitest';
import { formatSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import { aClient, aContract, aPayment, aSession, aState } from '@/model/testing/samples';
import { clientSessionsLeft, paidSessionsLeft, showsOwnBalance } from './sharedPackages';
import { usableBalanceLabel } from './usableSessionsLeft';

const TODAY = '2026-03-10';
const RULES = {
  regulation: { ...aState().regulation, enabledClauses: ['package_expiry_grace'] },
  overrides: [],
  payments: [],
} as const;
const own = (fields: Partial<Contract> = {}) => aContract({ id: 'own', sessionsLeft: 5, ...fields });
const payers = (fields: Partial<Contract> = {}) => own({ id: 'payers', clientId: 'payer', ...fields });
const partners = own({ id: 'partners', clientId: 'friend', pairClientId: 'c1', sessionsLeft: 2 });
/**
 * Kept as one object because the table's test leaves it out of the shared list by identity;
 * another call with equal fields would slip through.
 */
const ofPayersPair = payers({ id: 'pair', pairClientId: 'friend', sessionsLeft: 8 });
const used = { sessionsLeft: 0 };

describe('the coach and the client read the same number', () => {
  // The text follows one source while the last number adds them up: his own 5, the payer's 5 and
  // the partner's 2 read '5' but make 12.
  test.each<[string, Contract[], string, number]>([
    ['a second package of his own', [own(), own({ sessionsLeft: 8 })], '13', 13],
    ['his own before any other', [own(), payers(), partners], '5', 12],
    ["his payer's that has sessions left", [payers(used), payers({ sessionsLeft: 8 })], '8', 8],
    ["his payer's when his own is used up", [own(used), payers()], '5', 5],
    ["his pair partner's before his payer's", [partners, payers()], '2', 7],
    ["his payer's when the pair's is used up", [{ ...partners, ...used }, payers()], '5', 5],
    ["his payer's that is paused", [payers({ status: 'paused' })], '5', 5],
    ["his payer's that is paused, beside one for a pair", [payers({ status: 'paused' }), ofPayersPair], '5', 5],
    ['one that he shares with his own payer, paused', [payers({ status: 'paused', pairClientId: 'c1' })], '5', 5],
    ["his payer's that runs before a paused one", [payers({ status: 'paused' }), payers({ sessionsLeft: 8 })], '8', 13],
    ['packages of several kinds', [own(), own({ sessionTypeSnapshot: 'online' })], 'Несколько пакетов', 10],
    ['nothing left anywhere', [own(used), payers(used)], '0', 0],
    ['no package', [], '3', 3],
  ])('%s', (_, activeContracts, text, paid) => {
    // The 3 on the client's record counts only in the row with no package; used-up packages give 0
    // instead.
    const client = aClient({ payerClientId: 'payer', sessionsLeft: 3 });
    const clients = [client, aClient({ id: 'payer' }), aClient({ id: 'friend' })];
    const his = activeContracts.filter(({ clientId }) => clientId === 'c1');
    const shared = activeContracts
      // The server keeps a payer's pair package for that pair while he has another.
      .filter((it) => it.clientId !== 'c1' && it !== ofPayersPair)
      .map((it) => ({ ...it, contractId: it.id, ...(it.clientId === 'payer' && { family: true as const }) }));

    expect(usableBalanceLabel(client, aState({ clients, activeContracts }), TODAY).value).toBe(text);
    expect(formatSessionsLeft(clientSessionsLeft(client, his, shared).value)).toBe(text);
    expect(paidSessionsLeft({ ...RULES, client, contracts: his, pairPackages: shared }, TODAY)).toBe(paid);
  });
});

// The expiry date itself still counts: on 10 March a package ending that day gives 5, one that
// ended on the 9th gives 0.
test.each<[string, Partial<Contract>, Payment[], number]>([
  ['valid on that day', { expiryDate: TODAY }, [], 5],
  ['ended by then', { expiryDate: '2026-03-09' }, [], 0],
  ['refunded', {}, [aPayment({ contractId: 'own', kind: 'refund' })], 0],
])('he may ask for the sessions of a package that is %s', (_, fields, payments, left) => {
  // The row's payments come after the spread and so replace the empty list in RULES. The client's
  // own 3 must not step in for an ended or refunded package.
  const books = {
    ...RULES,
    client: aClient({ sessionsLeft: 3 }),
    contracts: [own(fields)],
    pairPackages: [],
    payments,
  };
  expect(paidSessionsLeft(books, TODAY)).toBe(left);
});

test('what was held without a package is unpaid, also after an earlier package', () => {
  const state = aState({
    clients: [aClient()],
    sessions: [aSession({ status: 'done' })],
    activeContracts: [own({ status: 'completed', sessionsLeft: 0 })],
  });
  expect(usableBalanceLabel(aClient(), state, TODAY)).toMatchObject({ label: 'Не оплачено', value: '1 тренировка' });
});

// Only the first row hides the account: another's package, no contract of his own and a zero sum.
// A completed contract or a debt is enough to show it.
test.each<[string, Contract[], boolean, number, boolean]>([
  ["trains on another's package", [], true, 0, false],
  ['has also bought one himself', [own({ status: 'completed' })], true, 0, true],
  ['has only paid something ahead', [], true, 500, true],
  ['owes for a program', [], true, -500, true],
  ['has nothing yet', [], false, 0, true],
])('who %s, and his account', (_, contracts, usesAnothers, money, shows) => {
  expect(showsOwnBalance('c1', contracts, usesAnothers, money)).toBe(shows);
});
