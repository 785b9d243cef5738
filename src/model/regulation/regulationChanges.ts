import type { PolicySnapshot } from './policyVersions';

const COMPARED_FIELDS = [
  'cancellationWindowHours',
  'lateCancellationRule',
  'clientPauseMaxDays',
  'clientPauseMaxTimesPerPackage',
  'packageExpiryGraceDays',
] as const;

type ComparedField = (typeof COMPARED_FIELDS)[number];

/** What is different from the rules that the client accepted last. A field's flag says that its value differs. */
export interface RegulationChanges extends Readonly<Record<ComparedField, boolean>> {
  /** He has accepted rules before. Otherwise all is new to him, and nothing is marked. */
  readonly hasBaseline: boolean;
  readonly addedClauses: readonly string[];
  readonly removedClauses: readonly string[];
}

export function diffRegulation(consented: PolicySnapshot | null, latest: PolicySnapshot): RegulationChanges {
  const before = consented ?? latest;
  const differs = (field: ComparedField) => (before[field] ?? null) !== (latest[field] ?? null);
  return {
    hasBaseline: consented !== null,
    cancellationWindowHours: differs('cancellationWindowHours'),
    lateCancellationRule: differs('lateCancellationRule'),
    clientPauseMaxDays: differs('clientPauseMaxDays'),
    clientPauseMaxTimesPerPackage: differs('clientPauseMaxTimesPerPackage'),
    packageExpiryGraceDays: differs('packageExpiryGraceDays'),
    addedClauses: latest.enabledClauses.filter((code) => !before.enabledClauses.includes(code)),
    removedClauses: before.enabledClauses.filter((code) => !latest.enabledClauses.includes(code)),
  };
}

export function regulationChanged(changes: RegulationChanges): boolean {
  const clauses = changes.addedClauses.length + changes.removedClauses.length;
  return changes.hasBaseline && (clauses > 0 || COMPARED_FIELDS.some((field) => changes[field]));
}
