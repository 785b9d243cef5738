/*
 * Runs single events and short logs through applyContractEvent and checks the record that comes
 * back. Two tables split the cases by identity: a new record where the event applies, the very
 * same one where it does not. The tests of reversals and corrections also pass a log, because only
 * with it is a reversal held to the charges that remain.
 */
import { expect, test } from 'vitest';
import type { Contract, ContractEvent } from '@/model/records/contract';
import { aContract, anEvent, aStamp } from '@/model/testing/samples';
import { applyContractEvent } from './applyContractEvent';
import { isManualCorrection, manualCorrectionEvents } from './contractEvents';
import { contractOverageUnits, hasNetDeduction, sessionDeductedUnits } from './deductedUnits';

const REVERSED = 'session_deduction_reversed';
const charges = (count: number) => Array.from({ length: count }, (_, i) => anEvent({ sessionId: `se${i + 1}` }));
const paused = { status: 'paused', pausedAt: '2026-03-21T12:00:00Z', expiryDate: '2026-04-30' } as const;

// No log is passed here, so a reversal is held only to the package size. Activation at 23:30 UTC
// on 9 January expects 9 February, 30 days after the 10th, so the result rests on a time zone
// ahead of UTC. The long pause runs from 21 to 31 March, and its 10 days move 30 April to 10 May.
test.each<[string, Partial<Contract>, Partial<ContractEvent>, Partial<Contract>]>([
  [
    'activation counts from the local day',
    { status: 'pending', expiryDays: 30 },
    { type: 'contract_activated', createdAt: '2026-01-09T23:30:00Z' },
    { status: 'active', expiryDate: '2026-02-09' },
  ],
  ['activation without a term', {}, { type: 'contract_activated' }, { expiryDate: null }],
  [
    'a pause',
    {},
    { type: 'contract_paused', createdAt: paused.pausedAt },
    { status: 'paused', pausedAt: paused.pausedAt },
  ],
  [
    'a pause over the clock change',
    paused,
    { type: 'contract_resumed', createdAt: '2026-03-31T06:00:00Z' },
    { status: 'active', pausedAt: null, expiryDate: '2026-05-10' },
  ],
  [
    'a pause within one day',
    paused,
    { type: 'contract_resumed', createdAt: '2026-03-21T20:00:00Z' },
    { expiryDate: '2026-04-30' },
  ],
  [
    'a clock set back',
    paused,
    { type: 'contract_resumed', createdAt: '2026-03-01T20:00:00Z' },
    { expiryDate: '2026-04-30' },
  ],
  [
    'an extension',
    { expiryDate: '2026-12-25' },
    { type: 'contract_expiry_extended', delta: 14 },
    { expiryDate: '2027-01-08' },
  ],
  [
    'expiry keeps the burnt sessions',
    {},
    { type: 'contract_completed', completionReason: 'expired' },
    { status: 'completed', completionReason: 'expired', sessionsLeft: 10 },
  ],
  [
    'a new partner',
    { pairClientId: 'c2' },
    { type: 'contract_pair_member_changed', pairClientId: 'c3' },
    { pairClientId: 'c3' },
  ],
  ['a long session', {}, { delta: 1.5 }, { sessionsLeft: 8.5 }],
  ['an odd delta counts 1', {}, { delta: 3 }, { sessionsLeft: 9 }],
  ['a deduction at 0 still applies', { sessionsLeft: 0 }, {}, { sessionsLeft: 0 }],
  [
    'a reversal on a completed package',
    { status: 'completed', sessionsLeft: 3 },
    { type: REVERSED, delta: 2 },
    { sessionsLeft: 5 },
  ],
  ['a reversal stops at the size', { sessionsLeft: 9 }, { type: REVERSED, delta: 2 }, { sessionsLeft: 10 }],
])('%s', (_, before, event, after) => {
  const contract = aContract(before);
  const result = applyContractEvent(contract, anEvent(event));
  expect(result).toMatchObject(after);
  // A deduction at 0 changes no value, so matching fields alone could not tell a new record from
  // the old one.
  expect(result).not.toBe(contract);
});

test.each<[Partial<Contract>, Partial<ContractEvent>]>([
  [{ status: 'paused' }, { type: 'session_deducted' }],
  [{}, { type: 'contract_expiry_extended', delta: 14 }],
  [{ expiryDate: '2026-04-30' }, { type: 'contract_expiry_extended', delta: 0 }],
  [{ pairClientId: 'c2' }, { type: 'contract_pair_member_changed', pairClientId: 'c1' }],
  [{}, { type: 'manual_adjustment', delta: 1 }],
])('%j is the same record after %j', (fields, event) => {
  const contract = aContract(fields);
  // Identity is compared, so an equal copy would fail.
  expect(applyContractEvent(contract, anEvent(event))).toBe(contract);
});

test('reversing a session beyond the package gives nothing back; the next one does', () => {
  const contract = aContract({ sessionsLeft: 0 });
  // Eleven charges on a package of 10 make an overage of 1; the event of the other contract must
  // not raise it.
  const log = [...charges(11), anEvent({ contractId: 'other', sessionId: 'x' })];
  const eleventh = anEvent({ type: REVERSED, sessionId: 'se11' });
  expect(contractOverageUnits(contract, log)).toBe(1);
  expect(applyContractEvent(contract, eleventh, log).sessionsLeft).toBe(0);
  // After the eleventh is reversed, 10 units still stand and 10 − 10 leaves no room. Reversing
  // se10 as well leaves 9 charged, so one session comes back.
  expect(applyContractEvent(contract, { ...eleventh, sessionId: 'se10' }, [...log, eleventh]).sessionsLeft).toBe(1);
});

// Fractions are cut off: 1.5 gives one event and 0.5 none. Giving back stops at the size of 10,
// taking away stops at 0.
test.each([
  [5, [8, 9, 10, 10, 10]],
  [-9, [6, 5, 4, 3, 2, 1, 0, 0, 0]],
  [1.5, [8]],
  [0.5, []],
])('a manual correction of %d on a package with 7 of 10 left', (change, steps) => {
  let contract = aContract({ sessionsLeft: 7 });
  let log = charges(3);
  const left = manualCorrectionEvents('ac1', change, 'Подарок', aStamp()).map((event) => {
    expect(isManualCorrection(event)).toBe(true);
    contract = applyContractEvent(contract, event, log);
    // The event joins the log only after it was applied, since the log passed in must hold just
    // the events before it.
    log = [...log, event];
    return contract.sessionsLeft;
  });
  expect(left).toEqual(steps);
  // Even the −9 row, which takes away more than the 7 left, must not count as overage.
  expect(contractOverageUnits(contract, log)).toBe(0);
});

test('a standing charge is told by events, its size by units, and it is never negative', () => {
  const reversal = anEvent({ type: REVERSED, sessionId: 'se1' });
  // One reversal cancels one charge when events are counted, yet takes back only 1 of the 2 units.
  const log = [anEvent({ sessionId: 'se1', delta: 2 }), reversal];
  expect([sessionDeductedUnits(log, 'se1'), hasNetDeduction(log, 'se1')]).toEqual([1, false]);
  expect(sessionDeductedUnits([reversal], 'se1')).toBe(0);
});
