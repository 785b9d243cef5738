/*
 * Checks how packages come into being: from catalogue terms, from a block of the coach's own, from
 * leftover sessions and from an old balance kept on the client. Creation runs on a stamp, which
 * supplies the time and the ids, so that exact results can be compared. The last two tests feed
 * hand-made state and events to the repairs made on a load, which create missing packages and link
 * sessions to the package that was charged.
 */
import { expect, test } from 'vitest';
import { aClient, aContract, anEvent, aService, aSession, aStamp, aState, aVariant } from '@/model/testing/samples';
import { attributeSessionsToDeductedContracts, legacyBalanceContracts } from './loadRepairs';
import {
  addCarriedSessions,
  type ContractTerms,
  createContractFromVariant,
  createIssuedContract,
  createRemainderContract,
} from './newContract';

/**
 * Neither service nor variant, so these terms take the branch of an own block; each case overrides
 * what it is about.
 */
const own: ContractTerms = {
  service: null,
  variant: null,
  sessions: 8,
  price: 0,
  expiryDays: null,
  sessionType: 'other',
};
const listed = { service: aService(), variant: aVariant() };
const pairs = { service: aService({ name: 'Парные', sessionType: 'pair' }), variant: aVariant() };

// With price 0 the block keeps the name of a remainder, and from price 1 it is named as the
// coach's own. A partner is dropped unless the type is 'pair', and also when he is the client
// himself, as 'c1' in the last row. A service without a variant does not count as a catalogue
// package.
test.each<[Partial<ContractTerms>, string, string, string | undefined]>([
  [{}, 'Остаток занятий', 'other', undefined],
  [{ price: 1, sessionType: 'online', pairClientId: 'c2' }, 'Свой блок', 'online', undefined],
  [{ sessionType: 'pair', pairClientId: 'c2' }, 'Остаток занятий · в паре', 'pair', 'c2'],
  [{ service: aService() }, 'Остаток занятий', 'other', undefined],
  [{ ...listed, pairClientId: 'c2' }, 'Персональные — 10 занятий', 'personal', undefined],
  [{ ...pairs, pairClientId: 'c2' }, 'Парные — 10 занятий', 'pair', 'c2'],
  [{ ...pairs, pairClientId: 'c1' }, 'Парные — 10 занятий', 'pair', undefined],
])('terms %# give a name, a type and a partner', (terms, name, type, partner) => {
  const { contract } = createIssuedContract('c1', { ...own, ...terms }, aStamp());
  expect([contract.variantName, contract.sessionTypeSnapshot, contract.pairClientId]).toEqual([name, type, partner]);
});

test('a catalogue package takes the agreed figures and the id fixed in advance', () => {
  const stamp = aStamp();
  const terms = { ...own, ...listed, price: 15000, expiryDays: 45, contractId: 'ac9' };
  // An id is drawn for the package before 'ac9' replaces it, hence 'ce-2' for the event. The
  // strict comparison also refuses a key that holds undefined, such as an empty delta.
  expect(createIssuedContract('c1', terms, stamp)).toStrictEqual({
    contract: aContract({
      id: 'ac9',
      serviceVariantId: 'sv1',
      variantName: 'Персональные — 10 занятий',
      sessionsTotal: 8,
      sessionsLeft: 8,
      priceSnapshot: 15000,
      expiryDays: 45,
    }),
    event: { id: 'ce-2', contractId: 'ac9', type: 'contract_activated', createdAt: stamp.now },
  });
});

test('a variant without expiry ignores its stale number of days; a remainder is named after its service', () => {
  expect(
    createContractFromVariant('c1', aService(), aVariant({ expiryDays: 30 }), aStamp()).contract.expiryDays,
  ).toBeNull();
  expect(createRemainderContract('c1', 3, aService(), aStamp()).contract.variantName).toBe('Персональные — остаток');
});

test('carried sessions add up', () => {
  const contract = aContract({ carriedSessions: 1 });
  // The base package has 10 sessions: 10 + 2 gives 12 in total and 12 left, and 1 + 2 carried
  // gives 3.
  expect(addCarriedSessions(contract, 2)).toMatchObject({ sessionsTotal: 12, sessionsLeft: 12, carriedSessions: 3 });
  expect(addCarriedSessions(contract, -2)).toBe(contract);
});

test('an old balance becomes a package only for a client who never had one', () => {
  const state = aState({
    clients: [
      aClient({ sessionsLeft: 5 }),
      aClient({ id: 'c2', sessionsLeft: 3 }),
      aClient({ id: 'c3', sessionsLeft: -1 }),
    ],
    activeContracts: [aContract({ status: 'cancelled' })],
  });
  const repaired = legacyBalanceContracts(state);
  // The first client has had a package, though a cancelled one, and the third has a negative
  // balance, so 'c2' alone gets one.
  expect(repaired.activeContracts.slice(1)).toMatchObject([
    { id: 'legacy-c2', variantName: 'Импортировано', sessionsLeft: 3, activatedAt: '2026-01-10T00:00:00.000Z' },
  ]);
  // The same object must come back, so a second load neither adds a package nor reports a change.
  expect(legacyBalanceContracts(repaired)).toBe(repaired);
});

// An entry is a sign and a package id: '+A' charges A and '-A' reverses that. The link is restored
// if exactly one package that still exists stands charged.
test.each([
  ['its charge was moved', ['+A', '-A', '+B'], 'B'],
  ['it stands charged on two', ['+A', '+B'], null],
  ['the other package is gone', ['+A', '+gone'], 'A'],
  ['its charge was reversed', ['+A', '-A'], null],
])('the link of a session after a load: %s', (_, log, contractId) => {
  const events = log.map((entry) =>
    anEvent({
      sessionId: 'se1',
      contractId: entry.slice(1),
      type: entry.startsWith('+') ? 'session_deducted' : 'session_deduction_reversed',
    }),
  );
  const contracts = [aContract({ id: 'A' }), aContract({ id: 'B' })];
  expect(attributeSessionsToDeductedContracts([aSession({ contractId: null })], events, contracts)).toEqual([
    aSession({ contractId }),
  ]);
});
