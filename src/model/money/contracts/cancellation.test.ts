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

test.each<[string, Partial<AppState>, number, number, number]>([
  ['untouched, it gives back everything once', { sessions: [] }, 0, 2, 3],
  ['a session taken over at its issue was held before', { contractEvents: [charge] }, 1, 2, 3],
  ['a session held since keeps the rewards', { contractEvents: [{ ...charge, createdAt: NEXT_DAY }] }, 1, 3, 0],
  ['refunded, it gives back as much when nothing was held', { payments: refund, sessions: [] }, 0, 2, 3],
  ['refunded after a session, it keeps everything', { payments: refund, contractEvents: [charge] }, 0, 0, 0],
])('a cancelled package: %s', (_, fields, released, carriedBack, freed) => {
  const cancellation = cancellationOf(contract, { ...taken, ...fields }, aStamp());
  expect([cancellation.released.length, cancellation.carriedBack, cancellation.grants.length]).toEqual([
    released,
    carriedBack,
    freed,
  ]);
  for (const grant of cancellation.grants) expect(grant.kind === 'pair' ? grant.amount : grant.appliedAt).toBeFalsy();
});
