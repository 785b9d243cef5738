/** Each client has a numbered history of the rules as they apply to him, and accepts every new version. */
import { defined, sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { type EffectivePolicy, policyOfClient } from './effectivePolicy';
import { policyClientOf } from './policyClient';

/** What of the rules binds the client. */
export type PolicySnapshot = Pick<
  EffectivePolicy,
  | 'cancellationWindowHours'
  | 'lateCancellationRule'
  | 'enabledClauses'
  | 'clientPauseMaxDays'
  | 'clientPauseMaxTimesPerPackage'
  | 'packageExpiryGraceDays'
> & {
  /** A ward's own rules take turns with his payer's, as his packages start and run out. */
  readonly ofOwnPackage?: true;
};

export interface PolicyVersion {
  readonly clientId: string;
  readonly version: number;
  readonly snapshot: PolicySnapshot;
}

interface PlannedVersion extends PolicyVersion {
  readonly first: boolean;
  /** He was a client before there were versions, and counts as having accepted the rules of that time. */
  readonly autoConsent: boolean;
}

export type PolicySource = Pick<AppState, 'clients' | 'regulation' | 'clientPolicyOverrides' | 'activeContracts'>;

export function policySnapshot(policy: PolicySnapshot): PolicySnapshot {
  return defined({
    cancellationWindowHours: policy.cancellationWindowHours,
    lateCancellationRule: policy.lateCancellationRule,
    enabledClauses: [...new Set(policy.enabledClauses)].sort(),
    clientPauseMaxDays: policy.clientPauseMaxDays ?? null,
    clientPauseMaxTimesPerPackage: policy.clientPauseMaxTimesPerPackage ?? null,
    packageExpiryGraceDays: policy.packageExpiryGraceDays ?? null,
    ofOwnPackage: policy.ofOwnPackage,
  });
}

/** By client id, without the deleted cards. */
export function policySnapshots({ clients, regulation, clientPolicyOverrides, activeContracts }: PolicySource) {
  return new Map(
    clients
      .filter(({ status }) => status !== 'deleted')
      .map((client): [string, PolicySnapshot] => {
        const ruledBy = policyClientOf(client, activeContracts);
        const snapshot = policySnapshot(policyOfClient(regulation, clientPolicyOverrides, ruledBy));
        const isOwn = client.payerClientId !== undefined && ruledBy === client.id;
        return [client.id, isOwn ? { ...snapshot, ofOwnPackage: true } : snapshot];
      }),
  );
}

export function planRegulationVersions(
  snapshots: ReadonlyMap<string, PolicySnapshot>,
  current: readonly PolicyVersion[],
  backfill: boolean,
): PlannedVersion[] {
  return [...snapshots].flatMap(([clientId, snapshot]) => {
    const stored = current.find((version) => version.clientId === clientId);
    if (stored && sameValue(stored.snapshot, snapshot)) return [];
    return {
      clientId,
      snapshot,
      version: (stored?.version ?? 0) + 1,
      first: !stored,
      autoConsent: !stored && backfill,
    };
  });
}

export function needsRegulationConsent(version: number | null | undefined, consented: readonly number[]): boolean {
  return version != null && !consented.includes(version);
}
