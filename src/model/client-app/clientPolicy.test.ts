/*
 * Checks that the client's bundle and the coach's state settle on the same cancellation rules for
 * a ward whose payer has a package too. `phones` builds both sides from the same two contracts,
 * and each case puts its question to both. The two windows differ, so the hours alone show whose
 * rules were chosen.
 */
import { expect, test } from 'vitest';
import { policyClientForSession } from '@/model/money/charges/sessionPackage';
import type { Contract } from '@/model/records/contract';
import { policySnapshots } from '@/model/regulation/policyVersions';
import { aBundle } from '@/model/testing/clientBundle';
import { aClient, aContract, aSession, aState } from '@/model/testing/samples';
import { clientPolicy, sessionPolicy } from './clientPolicy';

const HIS = 6;
const PAYERS = 48;
const ward = aClient({ payerClientId: 'payer' });
const clientPolicyOverrides = [
  { clientId: 'payer', overriddenAt: '', cancellationWindowHours: PAYERS },
  { clientId: ward.id, overriddenAt: '', cancellationWindowHours: HIS },
];

/**
 * The payer's contract reaches the client's side only as a shared package and only while active,
 * whereas the coach's state holds it in any status.
 */
function phones(own: Partial<Contract>, familys: Partial<Contract>) {
  const ofPayer = aContract({ id: 'familys', clientId: 'payer', ...familys });
  const contracts = [aContract({ id: 'own', ...own })];
  const pairPackages =
    ofPayer.status === 'active' ? [{ ...ofPayer, contractId: ofPayer.id, family: true as const }] : [];
  return {
    his: aBundle({ client: ward, contracts, pairPackages, overrides: clientPolicyOverrides }),
    coachs: aState({
      clients: [ward, aClient({ id: 'payer' })],
      activeContracts: [...contracts, ofPayer],
      clientPolicyOverrides,
    }),
  };
}

test.each<[string, Partial<Contract>, number]>([
  ['with sessions left on a package of his own', {}, HIS],
  ['once that is used up', { sessionsLeft: 0 }, PAYERS],
  ['once that has ended', { status: 'completed' }, PAYERS],
])('a ward reads and accepts the rules that apply to him %s', (_, own, hours) => {
  const { his, coachs } = phones(own, {});
  expect(clientPolicy(his).cancellationWindowHours).toBe(hours);
  expect(policySnapshots(coachs).get(ward.id)?.cancellationWindowHours).toBe(hours);
});

test.each<[string, string | null | undefined, Partial<Contract>, number]>([
  ['on his own package', 'own', {}, HIS],
  ["on the family's", 'familys', {}, PAYERS],
  ['on either', undefined, {}, PAYERS],
  ['without a choice', undefined, { status: 'completed' }, HIS],
  ['held free of charge', null, { status: 'completed' }, PAYERS],
])('he may cancel a session %s as long as the coach charges nothing for it', (_, contractId, familys, hours) => {
  // `contractId` is left out rather than set, since `sessionPolicy` treats a missing choice
  // differently from null: only the missing one can fall back to the rules he trains under now.
  const { his, coachs } = phones({}, familys);
  const session = aSession(contractId === undefined ? {} : { contractId });
  expect(sessionPolicy(session, his).cancellationWindowHours).toBe(hours);
  expect(policyClientForSession(session, coachs)).toBe(hours === HIS ? ward.id : 'payer');
});
