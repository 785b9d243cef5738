/*
 * Checks how a package's price is spread over its charged sessions, with carried sessions,
 * reversals and missing records. The cases share four held sessions on 1 to 4 March and one
 * package of 10 sessions for 8000; only the charge log and the number of carried sessions vary.
 */
import { describe, expect, it } from 'vitest';
import type { ContractEvent } from '@/model/records/contract';
import { aContract, anEvent, aSession } from '@/model/testing/samples';
import { sessionEarnings } from './sessionEarnings';

const sessions = [1, 2, 3, 4].map((day) => aSession({ id: `se${day}`, date: `2026-03-0${day}`, status: 'done' }));
const charge = (sessionId: string, more: Partial<ContractEvent> = {}) => anEvent({ sessionId, ...more });
const reversal = (sessionId: string) => charge(sessionId, { type: 'session_deduction_reversed' });

/**
 * Rows are cut down to session, amount and free flag, so the tables below show just the money.
 */
function earned(contractEvents: readonly ContractEvent[], carriedSessions: number) {
  const activeContracts = [aContract({ sessionsTotal: 10, priceSnapshot: 8000, carriedSessions })];
  return sessionEarnings({ sessions, activeContracts, contractEvents }).map((it) => [it.sessionId, it.amount, it.free]);
}

describe('sessionEarnings', () => {
  // With 2 of 10 sessions carried, a paid unit costs 8000 / 8 = 1000. The first session uses one
  // carried unit, the second takes the last one and pays for the remaining half, hence 500.
  it('gives the carried sessions to the earliest dates, whatever the order of the log', () => {
    expect(
      earned([charge('se4', { delta: 1.5 }), charge('se3'), charge('se2', { delta: 1.5 }), charge('se1')], 2),
    ).toEqual([
      ['se1', 0, true],
      ['se2', 500, false],
      ['se3', 1000, false],
      ['se4', 1500, false],
    ]);
  });

  it.each([
    ['a reversed charge', [charge('se1'), reversal('se1')], 0, []],
    ['two charges and one reversal', [charge('se1'), charge('se1'), reversal('se1')], 0, [['se1', 800, false]]],
    ['a session or a package that is gone', [charge('se9'), charge('se1', { contractId: 'ac9' })], 0, []],
    ['a package of carried sessions only', [charge('se1')], 10, [['se1', 0, true]]],
  ])('%s', (_case, events, carried, expected) => {
    expect(earned(events, carried)).toEqual(expected);
  });
});
