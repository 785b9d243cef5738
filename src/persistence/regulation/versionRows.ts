/*
 * Names the two tables of the rules' history and turns stored version rows into typed versions.
 * Both sides of the history read through it: the client's takes the first entry as the latest, and
 * the coach's reverses the list so that the highest version of each client wins.
 */
import { isRecord, listOf } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { LATE_CANCELLATION_RULES } from '@/model/records/regulation';
import { normalizeRegulationClauses } from '@/model/regulation/clauseCodes';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { type PolicyVersion, policySnapshot } from '@/model/regulation/policyVersions';
import { asId, asNumber, choiceIfAny, numberOrNull } from '@/persistence/rows/columns';

export const VERSIONS_TABLE = 'client_regulation_versions';
export const CONSENTS_TABLE = 'client_regulation_consents';

/** The highest version first. */
export function fromVersionRows(rows: readonly Row[]): PolicyVersion[] {
  // The map makes a new array, so sorting leaves the caller's rows in their order.
  return rows.map(fromVersionRow).sort((a, b) => b.version - a.version);
}

function fromVersionRow(row: Row): PolicyVersion {
  // A policy that is no record is read as an empty one, so each field below gets its fallback.
  const policy = isRecord(row['effective_policy']) ? row['effective_policy'] : {};
  return {
    clientId: asId('c', row['client_id']),
    version: asNumber(row['version']),
    snapshot: policySnapshot({
      cancellationWindowHours: asNumber(policy['cancellationWindowHours']),
      lateCancellationRule:
        choiceIfAny(LATE_CANCELLATION_RULES, policy['lateCancellationRule']) ??
        defaultRegulation().lateCancellationRule,
      enabledClauses: normalizeRegulationClauses(listOf(policy['enabledClauses'])),
      clientPauseMaxDays: numberOrNull(policy['clientPauseMaxDays']),
      clientPauseMaxTimesPerPackage: numberOrNull(policy['clientPauseMaxTimesPerPackage']),
      packageExpiryGraceDays: numberOrNull(policy['packageExpiryGraceDays']),
      ...(policy['ofOwnPackage'] === true && { ofOwnPackage: true }),
    }),
  };
}
