/*
 * Checks which sessions of client c1 count as unpaid, how they are grouped by the packages that
 * could settle them, and what charging them afterwards produces. A shared list of sessions, most
 * with a trait that decides whether they are counted, feeds the first tables, and each row varies
 * the packages around it. The grouped result is also compared with the number in the coach's
 * signal, so the two must agree on what is unpaid. Later tests build small states of their own for
 * pair slots, missed sessions and used-up packages.
 */
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { sessionWithoutPackage } from '@/model/attention/moneySignals';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { aClient, aContract, anEvent, aSession, aStamp, aState } from '@/model/testing/samples';
import {
  chargeDoneSessionsToContract,
  clientUncoveredSessions,
  uncoveredSessionsForNewPackage,
  unsettledGroups,
} from './uncoveredSessions';

/**
 * Thirty days back from here is 1 March and thirty-one is 28 February, so the two dated sessions
 * below sit on either side of the age limit.
 */
const TODAY = '2026-03-31';
/**
 * The fields are spread last, so a caller can replace even the status, as the solo, cancelled and
 * missed sessions do.
 */
const held = (id: string, fields: Partial<Session> = {}) => aSession({ id, status: 'done', ...fields });
const ids = (sessions: readonly Session[] = []) => sessions.map(({ id }) => id);
const closed = aContract({ id: 'old', status: 'completed' });
/**
 * The sessions of 28 February and 1 March fall before this expiry, while the sample date that
 * "recent" takes falls after it.
 */
const untilMarch = { expiryDate: '2026-03-03' };
const burning = { ...aState().regulation, enabledClauses: ['package_expiry_grace'] };

/**
 * The list is deliberately out of date order, since the expected results run from oldest to
 * newest. The null contractId, the notebook copy, the solo status and the existing deduction each
 * keep a session out of every result.
 */
const sessions = [
  held('recent'),
  held('thirtyDaysAgo', { date: '2026-03-01' }),
  held('february', { date: '2026-02-28' }),
  held('onClosed', { date: '2026-03-06', contractId: 'old' }),
  held('free', { contractId: null }),
  held('copied', { fromNotebook: true }),
  held('solo', { status: 'solo' }),
  held('charged', { date: '2026-03-07' }),
];
const contractEvents = [anEvent({ sessionId: 'charged', contractId: 'old' })];

// February is missing from every row because it is 31 days old. In the last row the package could
// still pay on 1 March, so only the session after its expiry is left unpaid.
test.each([
  ['no running package', [closed], ['thirtyDaysAgo', 'recent']],
  ['a paused package', [aContract({ status: 'paused' })], []],
  ["his payer's package", [aContract({ clientId: 'payer' })], []],
  ['a used-up package', [aContract({ sessionsLeft: 0 })], ['thirtyDaysAgo', 'recent']],
  ['no package sold yet', [], ['thirtyDaysAgo', 'recent']],
  ['one that had ended by the last of them, and is still open', [aContract(untilMarch)], ['recent']],
])('unpaid sessions with %s', (_, activeContracts, expected) => {
  const state = aState({ sessions, contractEvents, activeContracts, regulation: burning });
  expect(ids(clientUncoveredSessions('c1', TODAY, state, 'payer'))).toEqual(expected);
});

/**
 * Flattens each group to its package ids, its age flag and its session ids, joined with commas. An
 * empty first string means that no package can take the group. The given fields come last and
 * override the shared sessions, events and empty package list.
 */
const settled = (fields: Partial<AppState>, payerId?: string) =>
  unsettledGroups('c1', TODAY, aState({ sessions, contractEvents, activeContracts: [], ...fields }), payerId).map(
    ({ contracts, isOld, sessions: own }) => [contracts.map(({ id }) => id).join(), isOld, ids(own).join()],
  );
const inApril = '2026-04-02T09:00:00.000Z';
const ofPartner = { clientId: 'c2', time: '18:00' };

// With a package, age is counted from its activation: bought on 2 April, it finds the session of 1
// March 32 days back and therefore old, though from TODAY that is just 30. A used-up package is
// offered when it is the sole one, but not beside one with sessions left. A partner's charged
// session covers the shared hour; his late cancellation does not.
test.each<[string, Partial<AppState>, [string, boolean, string][]]>([
  [
    'no package',
    {},
    [
      ['', false, 'thirtyDaysAgo,recent'],
      ['', true, 'february'],
    ],
  ],
  [
    'a paused one',
    { activeContracts: [aContract({ status: 'paused' })] },
    [
      ['', false, 'thirtyDaysAgo,recent'],
      ['', true, 'february'],
    ],
  ],
  [
    'one, and a closed one that left a session',
    { activeContracts: [closed, aContract()] },
    [['ac1', false, 'february,thirtyDaysAgo,recent,onClosed']],
  ],
  [
    'one that was bought a month later',
    { activeContracts: [aContract({ activatedAt: inApril })] },
    [
      ['ac1', false, 'recent'],
      ['ac1', true, 'february,thirtyDaysAgo'],
    ],
  ],
  [
    'two kinds, one of them used up',
    { activeContracts: [aContract(), aContract({ id: 'ac2', pairClientId: 'c2', sessionsLeft: 0 })] },
    [['ac1', false, 'february,thirtyDaysAgo,recent']],
  ],
  [
    "his own and his payer's: the coach chooses",
    { activeContracts: [aContract(), aContract({ id: 'ac2', clientId: 'payer' })] },
    [['ac1,ac2', false, 'february,thirtyDaysAgo,recent']],
  ],
  [
    "a pair's, and one hour that the partner has paid for",
    {
      activeContracts: [aContract({ pairClientId: 'c2', sessionsLeft: 0 })],
      sessions: [held('alone'), held('half', { time: '18:00' }), held('paid', { ...ofPartner, contractId: 'ac1' })],
      contractEvents: [anEvent({ sessionId: 'paid' })],
    },
    [['ac1', false, 'alone']],
  ],
  [
    "a cancelled one of a pair's, with the partner's late cancellation on it",
    {
      activeContracts: [aContract({ pairClientId: 'c2', status: 'cancelled' })],
      sessions: [
        held('half', { time: '18:00' }),
        held('late', { ...ofPartner, contractId: 'ac1', status: 'cancelled' }),
      ],
      contractEvents: [anEvent({ sessionId: 'late' })],
    },
    [['', false, 'half']],
  ],
  [
    'one that had burnt by the last session',
    { activeContracts: [aContract(untilMarch)], regulation: burning },
    [
      ['', false, 'recent'],
      ['ac1', false, 'february,thirtyDaysAgo'],
    ],
  ],
])('the coach settles all that the signal counts, the old ones apart: %s', (_, fields, expected) => {
  expect(settled(fields, 'payer')).toEqual(expected);
  const books = aState({ clients: [aClient()], sessions, contractEvents, ...fields });
  const signal = sessionWithoutPackage(aClient(), books, TODAY, new Date(TODAY));
  // Adds up the sessions of all expected groups, old ones included: two and one in the first row
  // give 3. The Russian word is cut before its ending, which changes with the number.
  expect(signal?.whyNow).toContain(`${sumOf(expected, ([, , own]) => own.split(',').length)} проведённ`);
});

// Without the partner's charge, onClosed would be in the group, as in the table above. Here the
// partner's session on the same day has a deduction from the pair's package, which counts even
// though that package is completed.
test("a session on a closed package is settled when the partner's charge paid for it", () => {
  const activeContracts = [
    closed,
    aContract(),
    aContract({ id: 'pair', clientId: 'c2', pairClientId: 'c1', status: 'completed' }),
  ];
  const paidByPartner = {
    sessions: [...sessions, held('partner', { clientId: 'c2', date: '2026-03-06' })],
    activeContracts,
    contractEvents: [...contractEvents, anEvent({ sessionId: 'partner', contractId: 'pair' })],
  };
  expect(settled(paidByPartner)).toEqual([['ac1', false, 'february,thirtyDaysAgo,recent']]);
});

// Sessions a and b are in different slots and take one unit each. The partner's session adds a
// third unit in a slot of its own and nothing in a shared one. If it is longer, the slot counts at
// the longer length: 1.5 + 1 = 2.5, which leaves 2.5 of 5.
test.each<[string, Partial<Session>, number]>([
  ['in another slot', { time: '12:00' }, 3],
  ['in the same slot', {}, 2],
  ['in the same slot and longer', { durationHours: 1.5 }, 2.5],
])("a new pair package of 5, the partner's session %s", (_, fields, units) => {
  const state = aState({
    sessions: [held('a'), held('b', { time: '18:00' }), held('c', { clientId: 'c2', ...fields })],
  });
  expect(uncoveredSessionsForNewPackage('c1', 5, 'c2', TODAY, state)).toMatchObject({ units, left: 5 - units });
});

test('a missed session that the rules charge waits for a package like a held one', () => {
  const missed = (id: string, absenceCharged: boolean) => held(id, { status: 'no_show', absenceCharged });
  const state = aState({ sessions: [missed('owed', true), missed('free', false)], activeContracts: [aContract()] });
  expect(settled(state)).toEqual([['ac1', false, 'owed']]);
  // The uncharged absence is asked for first, so the first update belonging to "owed" proves that
  // "free" was skipped rather than returned without a deduction.
  const [update, another] = chargeDoneSessionsToContract(['free', 'owed'], 'ac1', state, aStamp());
  expect(update).toMatchObject({ enrichedSession: { absenceCharged: true }, contractDeduction: { sessionId: 'owed' } });
  expect(another).toBeUndefined();
});

test('a used-up package pays for what is charged to it by hand, though one that has ended still has sessions', () => {
  const used = aContract({ serviceVariantId: 'sv1', sessionsLeft: 0 });
  const ended = aContract({ id: 'ended', serviceVariantId: 'sv1', ...untilMarch });
  const state = aState({ sessions: [held('late')], activeContracts: [used, ended], regulation: burning });
  expect(settled(state)).toEqual([['ac1', false, 'late']]);
  // The charge must stay on the package that was named, although it has no sessions left, and not
  // move to the ended one of the same variant.
  expect(chargeDoneSessionsToContract(['late'], 'ac1', state, aStamp())).toMatchObject([
    { enrichedSession: { contractId: 'ac1' }, contractDeduction: { contractId: 'ac1' } },
  ]);
});

test('charging afterwards takes a pair slot once and skips what is not to be charged', () => {
  const state = aState({
    sessions: [...sessions, held('partner', { clientId: 'c2' })],
    activeContracts: [closed, aContract({ pairClientId: 'c2' })],
  });
  // "recent" is named twice and "missing" matches no session, so the call has to cope with
  // repeated and unknown ids.
  const asked = ['recent', 'partner', 'recent', 'free', 'copied', 'solo', 'missing', 'onClosed'];
  const updates = chargeDoneSessionsToContract(asked, 'ac1', state, aStamp());
  // The partner's session is linked to the package without a deduction, because the charge for
  // "recent" earlier in the same call already pays for their slot. onClosed moves from the closed
  // package to the named one.
  expect(
    updates.map(({ enrichedSession: { id, contractId }, contractDeduction }) => [id, contractId, !!contractDeduction]),
  ).toEqual([
    ['recent', 'ac1', true],
    ['partner', 'ac1', false],
    ['onClosed', 'ac1', true],
  ]);
  // A closed package takes no charges, not even for the session that already names it.
  expect(chargeDoneSessionsToContract(asked, 'old', state, aStamp())).toEqual([]);
});
