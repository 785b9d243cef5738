/*
 * Cancels one package under different histories and checks what cancellationOf gives back. Each
 * row replaces whole lists of a shared state, then expects the number of released sessions, the
 * units carried back and the number of freed grants.
 */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aContract, aGrant, anEvent, aPayment, aSession, aStamp, aState } from '@/model/testing/samples';
import { cancellationOf } from './cancellation';

const NEXT_DAY = '2026-03-02T09:00:00.000Z';

// Two of the old balance and a gift; a discount and a pair bonus have lowered the price.
const contract = aContract({ sessionsTotal: 13, carriedSessions: 3 });
const applied = { contractId: contract.id, appliedAt: contract.createdAt };
const taken = aState({
  sessions: [aSession({ status: 'done', contractId: contract.id })],
  rewardGrants: [
    aGrant({ ...applied }),
    aGrant({ ...applied, reward: 'discount', percent: 10 }),
    aGrant({ ...applied, kind: 'pair', reward: 'bonus', amount: 400 }),
  ],
});
const refund = [aPayment({ kind: 'refund', contractId: contract.id })];
const charge = anEvent({ contractId: contract.id, sessionId: 'se1' });
/**
 * Only a charge later than the creation of the package counts as use that keeps the rewards.
 */
const later = { ...charge, createdAt: NEXT_DAY };
const missed = aSession({ status: 'no_show', contractId: contract.id });

// Untouched, 3 carried less 1 gift gives 2. A missed session charged since uses 1, but the gift
// stays spent and is not subtracted, so 3 − 1 is 2 again. Missed but taken over at issue, both
// count: 3 − 1 − 1 = 1.
test.each<[string, Partial<AppState>, number, number, number]>([
  ['untouched, it gives back everything once', { sessions: [] }, 0, 2, 3],
  ['a session taken over at its issue was held before', { contractEvents: [charge] }, 1, 2, 3],
  ['a session held since waits for another package', { contractEvents: [later] }, 1, 2, 3],
  ['a missed one since stays charged, and keeps the rewards', { sessions: [missed], contractEvents: [later] }, 0, 2, 0],
  ['a missed one that it had taken over keeps none', { sessions: [missed], contractEvents: [charge] }, 0, 1, 3],
  ['refunded, it gives back as much when nothing was held', { payments: refund, sessions: [] }, 0, 2, 3],
  ['refunded after a session, it keeps everything', { payments: refund, contractEvents: [charge] }, 0, 0, 0],
])('a cancelled package: %s', (_, fields, released, carriedBack, freed) => {
  const cancellation = cancellationOf(contract, { ...taken, ...fields }, aStamp());
  expect([cancellation.released.length, cancellation.carriedBack, cancellation.grants.length]).toEqual([
    released,
    carriedBack,
    freed,
  ]);
  // A freed pair grant has its amount set to 0, while the others lose their appliedAt.
  for (const grant of cancellation.grants) expect(grant.kind === 'pair' ? grant.amount : grant.appliedAt).toBeFalsy();
});
