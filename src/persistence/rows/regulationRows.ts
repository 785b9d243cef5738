/*
 * Converts the coach's rules of work, and one client's exceptions to them, between records and
 * rows. The coach's reader fills the main gaps from the default regulation; the client's reader
 * leaves gaps open, since a missing field there means that the coach's rule holds. Both pass lists
 * of clauses through normalizeRegulationClauses, which drops unknown codes. Two further helpers
 * build a row that changes only the clauses, switch by switch.
 */
import { defined } from '@/core/fields';
import { isCloudId, toDbId, toDbIds } from '@/core/ids/dbIds';
import { listOf, textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import {
  BOOKING_GAP_RULES,
  type ClientPolicyOverride,
  LATE_CANCELLATION_RULES,
  type Regulation,
} from '@/model/records/regulation';
import { CLAUSE_CODES, normalizeRegulationClauses } from '@/model/regulation/clauseCodes';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { asId, asText, choiceIfAny, flagIfOn, idsIfAny, numberIfAny, numberOrNull, textIfAny } from './columns';

/**
 * The switches are sent as plain true or false, so one that is undefined in the record is stored
 * as off.
 */
export function toRegulationRow(regulation: Regulation, coachId: string) {
  // With no excluded variants the column is null. Otherwise ids that are not cloud ids are
  // filtered out before conversion, so ['sv1'] is sent as an empty list, not as null.
  const excluded = regulation.pairBonusExcludedVariantIds;
  return {
    coach_id: coachId,
    work_model: regulation.workModel,
    default_package_size: regulation.defaultPackageSize,
    cancellation_window_hours: regulation.cancellationWindowHours,
    late_cancellation_rule: regulation.lateCancellationRule,
    configured_at: regulation.configuredAt,
    wizard_dismissed: regulation.wizardDismissed,
    scope_decision: regulation.scopeDecision,
    enabled_clauses: regulation.enabledClauses,
    // A parameter that was taken away must still be sent: a column left out keeps its old value.
    client_pause_max_days: regulation.clientPauseMaxDays ?? null,
    client_pause_max_times_per_package: regulation.clientPauseMaxTimesPerPackage ?? null,
    package_expiry_grace_days: regulation.packageExpiryGraceDays ?? null,
    booking_gap_rule: regulation.bookingGapRule ?? null,
    booking_max_gap_hours: regulation.bookingMaxGapHours ?? null,
    rewards_enabled: regulation.rewardsEnabled === true,
    booking_lead_hours: regulation.bookingLeadHours ?? null,
    shared_slots: regulation.sharedSlots === true,
    booking_late_requests: regulation.bookingLateRequests === true,
    refund_at_package_price: regulation.refundAtPackagePrice === true,
    pair_bonus_percent: regulation.pairBonusPercent ?? null,
    pair_bonus_cap_percent: regulation.pairBonusCapPercent ?? null,
    pair_bonus_days: regulation.pairBonusDays ?? null,
    pair_bonus_excluded_variant_ids: excluded?.length ? toDbIds(excluded.filter(isCloudId)) : null,
  };
}

/**
 * Gaps are treated in three ways: the work model, package size, cancellation window and late rule
 * take the default; limits such as clientPauseMaxDays become null; the pair bonus numbers and
 * bookingMaxGapHours are left out. Keep a field in its group when changing it, as code that reads
 * the record can tell null from absent.
 */
export function fromRegulationRow(row: Row): Regulation {
  const usual = defaultRegulation();
  return defined({
    workModel: textIfAny(row['work_model']) ?? usual.workModel,
    defaultPackageSize: numberIfAny(row['default_package_size']) ?? usual.defaultPackageSize,
    cancellationWindowHours: numberIfAny(row['cancellation_window_hours']) ?? usual.cancellationWindowHours,
    lateCancellationRule:
      choiceIfAny(LATE_CANCELLATION_RULES, row['late_cancellation_rule']) ?? usual.lateCancellationRule,
    configuredAt: textOrNull(row['configured_at']),
    wizardDismissed: row['wizard_dismissed'] === true,
    scopeDecision: textOrNull(row['scope_decision']),
    enabledClauses: normalizeRegulationClauses(listOf(row['enabled_clauses'])),
    clientPauseMaxDays: numberOrNull(row['client_pause_max_days']),
    clientPauseMaxTimesPerPackage: numberOrNull(row['client_pause_max_times_per_package']),
    packageExpiryGraceDays: numberOrNull(row['package_expiry_grace_days']),
    bookingGapRule: choiceIfAny(BOOKING_GAP_RULES, row['booking_gap_rule']) ?? null,
    bookingMaxGapHours: numberIfAny(row['booking_max_gap_hours']),
    bookingLeadHours: numberOrNull(row['booking_lead_hours']),
    rewardsEnabled: flagIfOn(row['rewards_enabled']),
    sharedSlots: flagIfOn(row['shared_slots']),
    bookingLateRequests: flagIfOn(row['booking_late_requests']),
    refundAtPackagePrice: flagIfOn(row['refund_at_package_price']),
    pairBonusPercent: numberIfAny(row['pair_bonus_percent']),
    pairBonusCapPercent: numberIfAny(row['pair_bonus_cap_percent']),
    pairBonusDays: numberIfAny(row['pair_bonus_days']),
    pairBonusExcludedVariantIds: idsIfAny('sv', row['pair_bonus_excluded_variant_ids']),
  });
}

/**
 * What the client has no exception for is sent as null, which also clears an earlier exception. An
 * empty list of clauses passes ?? and is stored as a list, as it must be to differ from null.
 */
export function toClientPolicyOverrideRow(override: ClientPolicyOverride, coachId: string) {
  return {
    coach_id: coachId,
    client_id: toDbId(override.clientId),
    cancellation_window_hours: override.cancellationWindowHours ?? null,
    late_cancellation_rule: override.lateCancellationRule ?? null,
    reason: override.reason ?? null,
    overridden_at: override.overriddenAt || null,
    enabled_clauses: override.enabledClauses ?? null,
    client_pause_max_days: override.clientPauseMaxDays ?? null,
    client_pause_max_times_per_package: override.clientPauseMaxTimesPerPackage ?? null,
    package_expiry_grace_days: override.packageExpiryGraceDays ?? null,
  };
}

/**
 * No defaults are filled in here: a default would look like an exception made for this client and
 * hide later changes of the coach's regulation. An unknown late_cancellation_rule is likewise left
 * out.
 */
export function fromClientPolicyOverrideRow(row: Row): ClientPolicyOverride {
  // Array.isArray tells the two cases apart. ['unknown'] becomes an empty list, which still counts
  // as a list of the client's own.
  const clauses = row['enabled_clauses'];
  return defined({
    clientId: asId('c', row['client_id']),
    overriddenAt: asText(row['overridden_at']),
    cancellationWindowHours: numberIfAny(row['cancellation_window_hours']),
    lateCancellationRule: choiceIfAny(LATE_CANCELLATION_RULES, row['late_cancellation_rule']),
    reason: textIfAny(row['reason']),
    // An empty list switches every clause off; no list inherits the coach's.
    enabledClauses: Array.isArray(clauses) ? normalizeRegulationClauses(clauses) : undefined,
    clientPauseMaxDays: numberIfAny(row['client_pause_max_days']),
    clientPauseMaxTimesPerPackage: numberIfAny(row['client_pause_max_times_per_package']),
    packageExpiryGraceDays: numberIfAny(row['package_expiry_grace_days']),
  });
}

/** In a row that is there, each clause is switched like a column of its own: another device may have switched others. */
export function withClauseColumns({ enabled_clauses: codes, ...row }: ReturnType<typeof clauseList>): Row {
  // With known codes a, b and c and the list [b], the row gets enabled_clauses:a false,
  // enabled_clauses:b true and enabled_clauses:c false. An empty list is truthy and sets them all
  // to false; null takes the other branch and clears the whole column. Codes outside CLAUSE_CODES
  // are not sent.
  return codes
    ? {
        ...row,
        ...Object.fromEntries(CLAUSE_CODES.map((code) => [`enabled_clauses:${code}`, codes.includes(code)])),
      }
    : { ...row, enabled_clauses: null };
}

/**
 * Builds just the clause column, in the shape that withClauseColumns takes as its input.
 */
export function clauseList({ enabledClauses }: Pick<ClientPolicyOverride, 'enabledClauses'>) {
  return { enabled_clauses: enabledClauses ?? null };
}

/** The reason is the coach's own. */
export function fromMyPolicyOverrideRow(row: Row): ClientPolicyOverride {
  // The null comes after the spread, so it replaces any reason that the row holds.
  return fromClientPolicyOverrideRow({ ...row, reason: null });
}
