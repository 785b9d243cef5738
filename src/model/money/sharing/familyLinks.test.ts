/*
 * Covers who may pay for whom and what that makes of packages. The first two tests feed one small
 * family to the link rules, for a single edited card and for a whole loaded list. The others pass
 * contracts, sessions and events to the package functions, which read links but never repair them.
 * The wards use the same builder, so a dropped link must take guardianView with it.
 */
import { expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import { aClient, aContract, anEvent, aSession } from '@/model/testing/samples';
import { familyPayerCandidates, normalizeFamilyLinks, sanitizeFamilyLink } from './familyLinks';
import { contractUnitsUsedByOthers, familyPayerSummary, pairPartnersOtherContracts } from './usableContracts';

const ward = (id: string, payerClientId: string) => aClient({ id, payerClientId, guardianView: true });
const deleted = aClient({ id: 'deleted', status: 'deleted' });
const family = [aClient({ id: 'mother' }), ward('son', 'mother'), aClient({ id: 'friend' }), deleted];

test('links have one level', () => {
  // Of four clients only the mother is left: the son has a payer himself, the friend can't pay for
  // himself, and the last one is deleted.
  expect(familyPayerCandidates(family, 'friend').map(({ id }) => id)).toEqual(['mother']);
  expect(sanitizeFamilyLink(family, ward('friend', 'mother'))).toEqual(ward('friend', 'mother'));
  expect(sanitizeFamilyLink(family, ward('friend', 'son'))).toStrictEqual(aClient({ id: 'friend' }));
  // The mother already pays for the son, so she gets no candidates at all, even though the friend
  // would suit anyone else.
  expect(sanitizeFamilyLink(family, ward('mother', 'friend'))).toStrictEqual(aClient({ id: 'mother' }));
});

test('a load drops every link that cannot stand, and leaves a sound list alone', () => {
  const broken = [
    ward('a', 'son'),
    ward('b', 'b'),
    ward('c', 'deleted'),
    ward('d', 'unknown'),
    aClient({ guardianView: true }),
  ];
  // The son keeps his link although 'a' wrongly points at him, because each link is judged against
  // the list as it was read.
  expect(normalizeFamilyLinks([...family, ...broken])).toStrictEqual([
    ...family,
    ...broken.map(({ id }) => aClient({ id })),
  ]);
  // Identity, not equality: an unchanged list must come back as the same array.
  expect(normalizeFamilyLinks(family)).toBe(family);
});

const mothers = { clientId: 'mother', sessionsLeft: 4 };
const friends = { clientId: 'friend', pairClientId: 'son', sessionsLeft: 1.5 };
test.each<[string, Partial<Contract>[], [string, number] | undefined]>([
  ['his own paused package comes first', [{ clientId: 'son', status: 'paused' }, mothers], undefined],
  ['pair packages come next, added up', [mothers, friends, friends], ['friend', 3]],
  ["the payer's pair package is left out", [mothers, { ...mothers, pairClientId: 'friend' }], ['mother', 4]],
  ['unless she has no other', [{ ...mothers, pairClientId: 'friend' }], ['mother', 4]],
  ['a paused one counts when no other runs', [{ ...mothers, status: 'paused' }], ['mother', 4]],
  ['a closed one pays for nobody', [{ ...mothers, status: 'completed' }], undefined],
])('who pays for a ward: %s', (_, contracts, expected) => {
  const summary = familyPayerSummary(family, contracts.map(aContract), 'son');
  // Two packages of 1.5 units give 3, while the son's own package ends the search with undefined
  // even when it is paused.
  expect(summary && [summary.payer?.id, summary.left]).toEqual(expected);
});

test("a partner may also be charged to the owner's other packages", () => {
  const other = aContract({ id: 'ac2', clientId: 'friend' });
  expect(pairPartnersOtherContracts('son', [aContract(friends), other, aContract(mothers)])).toEqual([other]);
});

test("only what stands charged for outsiders counts as the wards' use", () => {
  const sessions = ['c1', 'son', 'son', 'son'].map((clientId, i) =>
    aSession({ id: `se${i}`, clientId, contractId: 'ac1' }),
  );
  const events = [
    anEvent({ sessionId: 'se0' }),
    anEvent({ sessionId: 'se1' }),
    anEvent({ sessionId: 'se2', delta: 1.5 }),
  ];
  // The client c1 belongs to the package and is skipped. The son's se1 takes 1 and se2 takes 1.5,
  // which makes 2.5; se3 has no event and adds nothing.
  expect(contractUnitsUsedByOthers(aContract(), sessions, events)).toEqual([{ clientId: 'son', units: 2.5 }]);
});
