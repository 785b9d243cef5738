// Two years of one coach's money, made by the application's rules and counted again here without any of them.
import { expect, test } from 'vitest';
import { clientAccountMoves } from '@/model/money/balance/accountMoves';
import { clientBalanceSummary } from '@/model/money/balance/balanceSummary';
import { computeContractFinance, contractOverage } from '@/model/money/balance/contractFinance';
import { applyContractEvent } from '@/model/money/contracts/applyContractEvent';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import { generateCoach } from './generateCoach';

/**
 * A fixed day, so that the history begins in the month that the first test expects.
 */
const today = '2026-03-05';
const { state } = generateCoach({ today, clients: 20, sessions: 2800, sets: 0 });
const { clients, sessions, activeContracts: contracts, contractEvents: events, payments } = state;

const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);
/**
 * Adding 0 turns -0 into 0. `Math.round` can give -0, and `toEqual` tells the two apart, so a
 * balance of nothing could otherwise fail.
 */
const kopecks = (roubles: number) => Math.round(roubles * 100) + 0;
const logOf = ({ id }: Contract) => events.filter(({ contractId }) => contractId === id);
/**
 * Judged by the log and not by the status of the contract. A cancelled package costs nothing here,
 * and what was paid on it counts as money on no package.
 */
const counted = contracts.filter((contract) => !logOf(contract).some(({ type }) => type === 'contract_cancelled'));

/**
 * An event without `delta` stands for one unit. A deduction of 2 and its reversal of 2 add up to
 * 0; events of other types take nothing.
 */
function unitsTaken({ type, delta = 1 }: ContractEvent): number {
  return type === 'session_deducted' ? delta : type === 'session_deduction_reversed' ? -delta : 0;
}

function credited({ kind, amount }: Payment): number {
  return kopecks(kind === 'refund' ? -amount : amount);
}

/** The price, and each unit taken beyond the package and what was given on it, at the price of one. */
function cost(contract: Contract): number {
  const { sessionsTotal, priceSnapshot } = contract;
  const beyond = Math.max(0, sum(logOf(contract).map(unitsTaken)) - sessionsTotal);
  // The price of one unit is rounded before it is multiplied. For 3 units at 1000 roubles one
  // costs 33333 kopecks, so 5 units taken cost 100000 + 2 × 33333 = 166666, not 166667.
  return kopecks(priceSnapshot) + Math.round(beyond * Math.round(kopecks(priceSnapshot) / sessionsTotal));
}

// Guards the tests below: they prove little about a case that the generated history no longer
// contains.
test('the history holds everything that could go wrong', () => {
  // Events of a session are named with their units, as in `session_deducted 1.5`, others by type
  // alone. The set also collects false, null and undefined, which do no harm, since only the
  // wanted names are looked up.
  const kinds = new Set([
    ...events.map(({ type, sessionId, delta = 1 }) => (sessionId ? `${type} ${delta}` : type)),
    ...events.flatMap(({ reason, completionReason }) => [reason, completionReason]),
    ...payments.map(({ kind, contractId }) => (contractId ? kind : 'advance')),
    ...contracts.map((contract) =>
      contract.pairClientId ? 'pair' : cost(contract) > kopecks(contract.priceSnapshot) && 'overage',
    ),
    ...contracts.map((contract) => contractOverage(contract, events).units % 1 > 0 && 'half a unit over'),
    ...clients.map(({ payerClientId }) => payerClientId && 'family'),
  ]);
  const wanted = [
    ...['session_deducted 1', 'session_deducted 1.5', 'session_deducted 2', 'session_deduction_reversed 1'],
    ...['session_deduction_reversed 2', 'contract_resumed', 'contract_cancelled', 'late_cancellation'],
    ...['Поправка остатка: Подарок', 'refund', 'forgiven', 'advance', 'pair', 'family', 'overage'],
    ...['half a unit over', 'contract_expiry_extended', 'expired'],
  ];
  // Compares the list of missing kinds with an empty one, so a failure names what is missing.
  expect(wanted.filter((kind) => !kinds.has(kind))).toEqual([]);
  expect(sessions[0]?.date).toMatch(/^2024-03/);
});

test('by sessions: the log holds the length of every slot that was held or missed, once', () => {
  // The payer on the client's own card comes first, then the owner of a package shared with him as
  // a pair, then the client himself.
  const payerOf = (id: string) =>
    clients.find((client) => client.id === id)?.payerClientId ??
    contracts.find((it) => it.pairClientId === id)?.clientId ??
    id;
  // Sessions of one payer at the same date and time share a slot. Their lengths are not added but
  // their units are: a pair training for 1.5 hours has two sessions, yet is due 1.5 once.
  const slots = new Map<string, { due: number; taken: number }>();
  for (const { id, clientId, date, time, status, durationHours = 1 } of sessions) {
    const own = events.filter(({ sessionId }) => sessionId === id);
    // Only the last event decides on a late cancellation, so a deduction that was reversed
    // afterwards for another reason is not due.
    const isDue = status === 'done' || status === 'no_show' || own.at(-1)?.reason === 'late_cancellation';
    const key = `${payerOf(clientId)} ${date} ${time}`;
    const { due = 0, taken = 0 } = slots.get(key) ?? {};
    // Units taken from a package that belongs to anyone but the payer are left out, so the slot
    // then fails as unpaid.
    const onPayersPackages = own.filter(
      (event) => contracts.find((it) => it.id === event.contractId)?.clientId === payerOf(clientId),
    );
    slots.set(key, {
      due: Math.max(due, isDue ? durationHours : 0),
      taken: taken + sum(onPayersPackages.map(unitsTaken)),
    });
  }
  expect([...slots].filter(([, { due, taken }]) => due !== taken)).toEqual([]);
});

test('by events: each package is what its log makes of a new one', () => {
  for (const contract of contracts) {
    const log = logOf(contract);
    // The remainder stops at zero: 9.5 units taken from a package of 8 leave 0, and the 1.5 beyond
    // it show up only in the cost.
    expect(contract.sessionsLeft).toBe(Math.max(0, contract.sessionsTotal - sum(log.map(unitsTaken))));

    const closing = { completedAt: null, cancelledAt: null, completionReason: null, pausedAt: null };
    // The finished contract set back to its first day. A field that events change has to be reset
    // here, or the replay would start from its final value and could hide a missing step.
    const issued: Contract = {
      ...contract,
      ...closing,
      status: 'pending',
      sessionsLeft: contract.sessionsTotal,
      expiryDate: null,
    };
    // Each event is applied with only the events before it, as on the day it happened.
    expect(log.reduce((it, event, at) => applyContractEvent(it, event, log.slice(0, at)), issued)).toEqual(contract);
  }
});

test('by contracts, by client and by his account’s lines: the same money, to the kopeck', () => {
  const balances = clients.map(({ id, name, payerClientId }) => {
    const packages = counted.filter(({ clientId }) => clientId === id);
    const paid = payments.filter(({ clientId }) => clientId === id);
    const expected = sum(paid.map(credited)) - sum(packages.map(cost));

    // Advances, and payments tied to a package that is cancelled or not his. The sum by contracts
    // sees only payments on counted packages, so these are added to it separately.
    const onNoPackage = sum(
      paid.filter(({ contractId }) => !packages.some((it) => it.id === contractId)).map(credited),
    );
    const byContracts = packages.map((contract) => {
      const { earnedBalance, amountEarned } = computeContractFinance(contract, payments);
      return kopecks(
        earnedBalance + amountEarned - contract.priceSnapshot - (contractOverage(contract, events).money ?? 0),
      );
    });
    const summary = clientBalanceSummary(id, today, state, payerClientId);
    // A completed package no longer offers sessions, even if its log leaves some; cancelled ones
    // are already gone from `packages`.
    const running = packages.filter((contract) => !logOf(contract).some(({ type }) => type === 'contract_completed'));
    // The name stands on both sides only so that a failure shows whose money differs.
    expect({
      name,
      byContracts: onNoPackage + sum(byContracts),
      byClient: kopecks(summary.money),
      byLines: sum(clientAccountMoves(id, state).map(({ money = 0 }) => kopecks(money))),
      sessionsLeft: summary.sessions,
    }).toEqual({
      name,
      byContracts: expected,
      byClient: expected,
      byLines: expected,
      sessionsLeft: sum(running.map((it) => Math.max(0, it.sessionsTotal - sum(logOf(it).map(unitsTaken))))),
    });
    return Math.sign(expected);
  });
  // Debtors, clients with money left and clients who are even must all occur, or the equalities
  // would not cover each sign.
  expect(new Set(balances)).toEqual(new Set([-1, 0, 1]));
});
