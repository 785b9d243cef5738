/*
 * Converts package contracts and their events between the app's records and table rows, and reads
 * the narrower view of a package that another client shares. On the way out, local ids become
 * database ids and absent optional values become null. On the way in, a status, event type or
 * reason outside the known lists falls back to a fixed value or is left out, so one unfamiliar
 * word does not cost the whole record. A contract and a shared package take their common terms
 * from the same reader, so both show the same balance, status and dates.
 */
import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import {
  COMPLETION_REASONS,
  CONTRACT_EVENT_TYPES,
  CONTRACT_STATUSES,
  type Contract,
  type ContractEvent,
} from '@/model/records/contract';
import {
  asId,
  asNumber,
  asText,
  choiceIfAny,
  idIfAny,
  idOrNull,
  numberIfAny,
  numberOrNull,
  textIfAny,
} from './columns';
import { asSessionType } from './serviceRows';

/**
 * The nullable numbers use `??`, so 0 carried sessions or 0 expiry days are stored as 0 and not as
 * null. `createdAt` uses `||`, because a missing time is read as empty text and has to go back as
 * null.
 */
export function toContractRow(contract: Contract, coachId: string) {
  // A contract from an old backup may lack a field, and rows that travel together must have the same columns.
  return {
    id: toDbId(contract.id),
    coach_id: coachId,
    client_id: toDbId(contract.clientId),
    service_variant_id: toDbIdOrNull(contract.serviceVariantId),
    variant_name: contract.variantName,
    sessions_total: contract.sessionsTotal,
    expiry_days: contract.expiryDays ?? null,
    session_type_snapshot: contract.sessionTypeSnapshot,
    created_at: contract.createdAt || null,
    last_event_id: toDbIdOrNull(contract.lastEventId),
    carried_sessions: contract.carriedSessions ?? null,
    sessions_left: contract.sessionsLeft,
    status: contract.status,
    activated_at: contract.activatedAt ?? null,
    expiry_date: contract.expiryDate ?? null,
    paused_at: contract.pausedAt ?? null,
    completed_at: contract.completedAt ?? null,
    cancelled_at: contract.cancelledAt ?? null,
    completion_reason: contract.completionReason ?? null,
    pair_client_id: toDbIdOrNull(contract.pairClientId),
    price_snapshot: contract.priceSnapshot,
  };
}

export function fromContractRow(row: Row): Contract {
  // The pause, completion and cancellation fields hold null when empty, whereas the last event,
  // the pair client and the carried sessions are left out. A price that can't be read becomes 0.
  return defined({
    id: asId('ac', row['id']),
    clientId: asId('c', row['client_id']),
    serviceVariantId: idOrNull('sv', row['service_variant_id']),
    ...readPackageTerms(row),
    priceSnapshot: asNumber(row['price_snapshot']),
    sessionTypeSnapshot: asSessionType(row['session_type_snapshot']),
    createdAt: asText(row['created_at']),
    pausedAt: textOrNull(row['paused_at']),
    completedAt: textOrNull(row['completed_at']),
    cancelledAt: textOrNull(row['cancelled_at']),
    completionReason: choiceIfAny(COMPLETION_REASONS, row['completion_reason']) ?? null,
    lastEventId: idIfAny('ce', row['last_event_id']),
    pairClientId: idIfAny('c', row['pair_client_id']),
    carriedSessions: numberIfAny(row['carried_sessions']),
  });
}

/** What a client may know of another's package in which he trains: nothing about money. */
export function fromPackageShareRow(row: Row): SharedPackage {
  // The fields are picked by name and the row is never spread, so a price column would not get
  // through even if the answer had one.
  return { contractId: asId('ac', row['contract_id']), ...readPackageTerms(row) };
}

/**
 * An event that has only `deletedSessionId` sends it as `session_id`; when both are set,
 * `sessionId` wins. A delta of 0 is kept apart from no delta, which goes as null.
 */
export function toContractEventRow(event: ContractEvent, coachId: string) {
  return {
    id: toDbId(event.id),
    coach_id: coachId,
    contract_id: toDbId(event.contractId),
    type: event.type,
    created_at: event.createdAt,
    session_id: toDbIdOrNull(event.sessionId ?? event.deletedSessionId),
    delta: event.delta ?? null,
    reason: event.reason ?? null,
    completion_reason: event.completionReason ?? null,
    pair_client_id: toDbIdOrNull(event.pairClientId),
  };
}

export function fromContractEventRow(row: Row): ContractEvent {
  // `removed_session_id` is looked at only when `session_id` is null or missing. An absent delta
  // stays absent and is not turned into 0, while '-1' that arrives as text is read as -1.
  return defined({
    id: asId('ce', row['id']),
    contractId: asId('ac', row['contract_id']),
    // A type that this version doesn't know reads as the one that moves no balance.
    type: choiceIfAny(CONTRACT_EVENT_TYPES, row['type']) ?? 'manual_adjustment',
    createdAt: asText(row['created_at']),
    sessionId: idIfAny('se', row['session_id'] ?? row['removed_session_id']),
    deletedSessionId: idIfAny('se', row['deleted_session_id']),
    delta: numberIfAny(row['delta']),
    reason: textIfAny(row['reason']),
    completionReason: choiceIfAny(COMPLETION_REASONS, row['completion_reason']),
    pairClientId: idIfAny('c', row['pair_client_id']),
  });
}

/**
 * Whatever is added here also reaches the client who shares the package, through
 * `fromPackageShareRow`, so money belongs in `fromContractRow`. An unknown status reads as
 * 'pending', and missing session counts read as 0. `expiryDays` keeps null apart from 0: '30'
 * gives 30 and null stays null.
 */
function readPackageTerms(row: Row): Omit<SharedPackage, 'contractId' | 'family'> {
  return {
    variantName: asText(row['variant_name']),
    sessionsTotal: asNumber(row['sessions_total']),
    sessionsLeft: asNumber(row['sessions_left']),
    status: choiceIfAny(CONTRACT_STATUSES, row['status']) ?? 'pending',
    expiryDays: numberOrNull(row['expiry_days']),
    activatedAt: textOrNull(row['activated_at']),
    expiryDate: textOrNull(row['expiry_date']),
  };
}
