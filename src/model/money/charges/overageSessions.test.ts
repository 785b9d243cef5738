import { expect, test } from 'vitest';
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
  ['one that only partly lies beyond stays', [1, 2], 4000, {}, []],
  ['one that does not fit ends the run', [1, 1, 2, 1], 4000, { sessionsLeft: 1 }, []],
  ['another service takes none', [1, 1, 1], 4000, { serviceVariantId: 'sv2' }, []],
  ['a pending package takes none', [1, 1, 1], 4000, { status: 'pending' }, []],
])('sessions beyond a package: %s', (_, units, paid, fields, expected) => {
  const next = aContract({ id: 'ac2', serviceVariantId: 'sv1', ...fields });
  expect(overageSessionsToMove(next, overdrawn(units, paid)).map(({ session }) => session.id)).toEqual(expected);
});

test.each<[string, number, Partial<Contract>, string[]]>([
  ['settles what it left on the old one', 4000, {}, ['se4']],
  ['without room for it settles nothing', 4000, { sessionsTotal: 1 }, ['se3', 'se4']],
  ['settles nothing once it is cancelled', 4000, { status: 'cancelled' }, ['se3', 'se4']],
  ['of another service counts as a debt', 8000, { serviceVariantId: 'sv2', priceSnapshot: 4000 }, ['se3', 'se4']],
])('a later package %s', (_, paid, fields, expected) => {
  const books = overdrawn([1, 1, 1, 1], paid);
  const createdAt = '2026-03-03T12:00:00.000Z';
  const later = aContract({ id: 'later', serviceVariantId: 'sv1', priceSnapshot: 0, createdAt, ...fields });
  const takenOver = anEvent({ id: 'ce0', contractId: later.id, sessionId: 'se0', createdAt });
  const moved = overageSessionsToMove(aContract({ id: 'ac2', serviceVariantId: 'sv1' }), {
    ...books,
    activeContracts: [...books.activeContracts, later],
    contractEvents: [...books.contractEvents, takenOver],
  });
  expect(moved.map(({ session }) => session.id)).toEqual(expected);
});

test.each([
  ['the package itself was paid from the account', 0],
  ['most of the next one is paid ahead', 14_000],
])('one whose debt was forgiven stays, though %s', (_, ahead) => {
  const books = overdrawn([1, 1, 1, 1], 0);
  const forgiven = aPayment({
    contractId: 'ac1',
    kind: 'forgiven',
    amount: 4000,
    createdAt: '2026-03-04T12:00:00.000Z',
  });
  const later = anEvent({ id: 'ce5', sessionId: 'se5', createdAt: '2026-03-05T12:00:00.000Z' });
  const paidAhead = aPayment({ contractId: null, amount: ahead, createdAt: later.createdAt });
  const moved = overageSessionsToMove(aContract({ id: 'ac2', serviceVariantId: 'sv1', priceSnapshot: 20_000 }), {
    ...books,
    sessions: [...books.sessions, aSession({ id: 'se5', date: '2026-03-05' })],
    contractEvents: [...books.contractEvents, later],
    payments: [aPayment({ contractId: null, amount: 4000 }), forgiven, paidAhead],
  });
  expect(moved.map(({ session }) => session.id)).toEqual(['se5']);
});

test('a move gives back what was charged and charges the present length', () => {
  const item = { session: aSession({ durationHours: 2 }), fromContractId: 'ac1' };
  expect(moveSessionToContract(item, 'ac2', [anEvent({ sessionId: 'se1', delta: 1.5 })], aStamp())).toMatchObject({
    contractReversal: { type: 'session_deduction_reversed', contractId: 'ac1', sessionId: 'se1', delta: 1.5 },
    contractDeduction: { type: 'session_deducted', contractId: 'ac2', sessionId: 'se1', delta: 2 },
  });
});
