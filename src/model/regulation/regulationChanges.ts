import { isClauseEnabled } from './clauseCodes';
import { REGULATION_CLAUSES } from './clauses';
import { clauseText } from './clauseTexts';
import type { PolicySnapshot } from './policyVersions';

/** What reads differently from the rules that the client accepted last. The clauses are told by their codes. */
export interface RegulationChanges {
  /** He has accepted rules before. Otherwise all is new to him, and nothing is marked. */
  readonly hasBaseline: boolean;
  readonly cancellationWindowHours: boolean;
  readonly lateCancellationRule: boolean;
  readonly addedClauses: readonly string[];
  readonly changedClauses: readonly string[];
  readonly removedClauses: readonly string[];
}

export function diffRegulation(consented: PolicySnapshot | null, latest: PolicySnapshot): RegulationChanges {
  const before = consented ?? latest;
  const reworded = REGULATION_CLAUSES.filter((clause) => clauseText(clause, before) !== clauseText(clause, latest));
  return {
    hasBaseline: consented !== null,
    cancellationWindowHours: before.cancellationWindowHours !== latest.cancellationWindowHours,
    lateCancellationRule: before.lateCancellationRule !== latest.lateCancellationRule,
    addedClauses: latest.enabledClauses.filter((code) => !before.enabledClauses.includes(code)),
    // The numbers of a clause that is off bind nobody.
    changedClauses: reworded
      .map(({ code }) => code)
      .filter((code) => isClauseEnabled(before, code) && isClauseEnabled(latest, code)),
    removedClauses: before.enabledClauses.filter((code) => !latest.enabledClauses.includes(code)),
  };
}

export function regulationChanged(changes: RegulationChanges): boolean {
  const { cancellationWindowHours, lateCancellationRule, addedClauses, changedClauses, removedClauses } = changes;
  const clauses = addedClauses.length + changedClauses.length + removedClauses.length;
  return cancellationWindowHours || lateCancellationRule || clauses > 0;
}
