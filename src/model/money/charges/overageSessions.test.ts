import { expect, test } from 'vitest';
import { MANUAL_CORRECTION_PREFIX } from '@/model/money/contracts/contractEvents';
import { durationHoursPatch } from '@/model/money/sessionUnits';
import type { Contract } from '@/model/records/contract';
import { aContract, anEvent, aPayment, aSession, aStamp, aState, aVariant } from '@/model/testing/samples';
import { moveSessionToContract, overageSessionsToMove } from './overageSessions';

/** A used-up package of 2 for 4 000, with these sessions charged on it day after day. */
function overdrawn(units: number[], paid: number) {
  return aState({
    serviceVariants: [aVariant(), aVariant({ id: 'sv2', serviceId: 'svc2' })],
    activeContracts: [aContract({ serviceVariantId: 'sv1', sessionsTotal: 2, sessionsLeft: 0, priceSnapshot: 4000 })],
    sessions: units.map((hours, i) =>
      aSession({ id: `se${i + 1}`, date: `2026-03-0${i + 1}`, ...durationHoursPatch(hours) }),
    ),
    contractEvents: units.map((delta, i) => anEvent({ sessionId: `se${i + 1}`, delta })),
    payments: [aPayment({ contractId: 'ac1', amount: paid })],
  });
}

test.each<[string, number[], number, Partial<Contract>, string[]]>([
  ['the last ones move, the oldest first', [1, 1, 1, 1], 4000, {}, ['se3', 'se4']],
  ['one that is paid ahead stays', [1, 1, 1, 1], 6000, {}, ['se4']],
  ['one that only partly lies beyond stays', [1, 2], 4000, {}, []],
  ['one that does not fit ends the run', [1, 1, 2, 1], 4000, { sessionsLeft: 1 }, []],
  ['another service takes none', [1, 1, 1], 4000, { serviceVariantId: 'sv2' }, []],
  ['a pending package takes none', [1, 1, 1], 4000, { status: 'pending' }, []],
])('sessions beyond a package: %s', (_, units, paid, fields, expected) => {
  const next = aContract({ id: 'ac2', serviceVariantId: 'sv1', ...fields });
  expect(overageSessionsToMove(next, overdrawn(units, paid)).map(({ session }) => session.id)).toEqual(expected);
});

test.each([
  ['before it was paid, moves: the money was for both', '2026-02-01T12:00:00.000Z', ['se3', 'se4']],
  ['on the day before they were held, moves', '2026-03-02T12:00:00.000Z', ['se3', 'se4']],
  ['later, stays', '2026-03-09T12:00:00.000Z', ['se4']],
])('one that looks paid ahead, beside an unpaid package sold %s', (_, createdAt, expected) => {
  const books = overdrawn([1, 1, 1, 1], 6000);
  const unpaid = aContract({ id: 'unpaid', serviceVariantId: 'sv2', priceSnapshot: 2000, createdAt });
  const moved = overageSessionsToMove(aContract({ id: 'ac2', serviceVariantId: 'sv1' }), {
    ...books,
    activeContracts: [...books.activeContracts, unpaid],
  });
  expect(moved.map(({ session }) => session.id)).toEqual(expected);
});

test('one whose debt was forgiven stays, though the package itself was paid from the account', () => {
  const books = overdrawn([1, 1, 1, 1], 0);
  const forgiven = aPayment({
    contractId: 'ac1',
    kind: 'forgiven',
    amount: 4000,
    createdAt: '2026-03-04T12:00:00.000Z',
  });
  const later = anEvent({ id: 'ce5', sessionId: 'se5', createdAt: '2026-03-05T12:00:00.000Z' });
  const moved = overageSessionsToMove(aContract({ id: 'ac2', serviceVariantId: 'sv1' }), {
    ...books,
    sessions: [...books.sessions, aSession({ id: 'se5', date: '2026-03-05' })],
    contractEvents: [...books.contractEvents, later],
    payments: [forgiven],
  });
  expect(moved.map(({ session }) => session.id)).toEqual(['se5']);
});

test.each([
  ['taken off', 'session_deducted', []],
  ['given back on', 'session_deduction_reversed', ['se3']],
] as const)('one that stood beyond before a session was %s the next block by hand', (_, type, expected) => {
  const books = overdrawn([1, 1, 1], 4000);
  const block = aContract({ id: 'own' });
  const reason = `${MANUAL_CORRECTION_PREFIX}Другое`;
  const byHand = anEvent({ id: 'hand', contractId: block.id, type, reason, createdAt: '2026-03-04T12:00:00.000Z' });
  const moved = overageSessionsToMove(aContract({ id: 'ac2', serviceVariantId: 'sv1' }), {
    ...books,
    activeContracts: [...books.activeContracts, block],
    contractEvents: [...books.contractEvents, byHand],
  });
  expect(moved.map(({ session }) => session.id)).toEqual(expected);
});

test('a move gives back what was charged and charges the present length', () => {
  const item = { session: aSession({ durationHours: 2 }), fromContractId: 'ac1' };
  expect(moveSessionToContract(item, 'ac2', [anEvent({ sessionId: 'se1', delta: 1.5 })], aStamp())).toMatchObject({
    contractReversal: { type: 'session_deduction_reversed', contractId: 'ac1', sessionId: 'se1', delta: 1.5 },
    contractDeduction: { type: 'session_deducted', contractId: 'ac2', sessionId: 'se1', delta: 2 },
  });
});
