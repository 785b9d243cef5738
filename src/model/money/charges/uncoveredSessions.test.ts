import { expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aContract, anEvent, aSession, aStamp, aState } from '@/model/testing/samples';
import {
  chargeDoneSessionsToContract,
  clientUncoveredSessions,
  uncoveredSessionsForCurrentContract,
  uncoveredSessionsForNewPackage,
} from './uncoveredSessions';

const TODAY = '2026-03-31';
const held = (id: string, fields: Partial<Session> = {}) => aSession({ id, status: 'done', ...fields });
const ids = (sessions: readonly Session[] = []) => sessions.map(({ id }) => id);
const closed = aContract({ id: 'old', status: 'completed' });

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

test.each([
  ['no running package', [closed], ['thirtyDaysAgo', 'recent']],
  ['a paused package', [aContract({ status: 'paused' })], []],
  ["his payer's package", [aContract({ clientId: 'payer' })], []],
  ['a used-up package', [aContract({ sessionsLeft: 0 })], ['thirtyDaysAgo', 'recent']],
  ['no package sold yet', [], ['thirtyDaysAgo', 'recent']],
])('unpaid sessions with %s', (_, activeContracts, expected) => {
  expect(ids(clientUncoveredSessions('c1', TODAY, { sessions, contractEvents, activeContracts }, 'payer'))).toEqual(
    expected,
  );
});

test("the present package looks 30 days before its start, and at closed packages unless the partner's charge paid", () => {
  const state = aState({ sessions, contractEvents, activeContracts: [closed, aContract()] });
  const open = ['february', 'thirtyDaysAgo', 'recent'];
  expect(ids(uncoveredSessionsForCurrentContract('c1', state)?.sessions)).toEqual([...open, 'onClosed']);

  const paidByPartner = aState({
    sessions: [...sessions, held('partner', { clientId: 'c2', date: '2026-03-06' })],
    activeContracts: [
      closed,
      aContract(),
      aContract({ id: 'pair', clientId: 'c2', pairClientId: 'c1', status: 'completed' }),
    ],
    contractEvents: [...contractEvents, anEvent({ sessionId: 'partner', contractId: 'pair' })],
  });
  expect(ids(uncoveredSessionsForCurrentContract('c1', paidByPartner)?.sessions)).toEqual(open);
});

test.each<[string, Partial<Contract>[], string[]]>([
  ['two kinds', [{}, { pairClientId: 'c2' }], ['ac1', 'ac2']],
  ["his own and his payer's", [{}, { clientId: 'payer' }], ['ac1', 'ac2']],
  ['two kinds, one of them used up', [{}, { pairClientId: 'c2', sessionsLeft: 0 }], ['ac1']],
])('of several packages the coach chooses: %s', (_, running, expected) => {
  const activeContracts = running.map((fields, at) => aContract({ id: `ac${at + 1}`, ...fields }));
  const found = uncoveredSessionsForCurrentContract('c1', aState({ sessions, activeContracts }), 'payer');
  expect(found?.contracts.map(({ id }) => id)).toEqual(expected);
  expect(ids(found?.sessions)).toContain('recent');
});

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

test('charging afterwards takes a pair slot once and skips what is not to be charged', () => {
  const state = aState({
    sessions: [...sessions, held('partner', { clientId: 'c2' })],
    activeContracts: [closed, aContract({ pairClientId: 'c2' })],
  });
  const asked = ['recent', 'partner', 'recent', 'free', 'copied', 'solo', 'missing', 'onClosed'];
  const updates = chargeDoneSessionsToContract(asked, 'ac1', state, aStamp());
  expect(
    updates.map(({ enrichedSession: { id, contractId }, contractDeduction }) => [id, contractId, !!contractDeduction]),
  ).toEqual([
    ['recent', 'ac1', true],
    ['partner', 'ac1', false],
    ['onClosed', 'ac1', true],
  ]);
  expect(chargeDoneSessionsToContract(asked, 'old', state, aStamp())).toEqual([]);
});
