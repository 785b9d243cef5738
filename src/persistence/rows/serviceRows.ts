/*
 * Maps services and their variants to database rows and back. A service row carries the coach's
 * id, while a variant row points to its service and may name a client. A status or session type
 * that is not among the known choices falls back to a default on reading, so one odd row does not
 * stop a load.
 */
import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import {
  SERVICE_SESSION_TYPES,
  SERVICE_STATUSES,
  type Service,
  type ServiceSessionType,
  type ServiceVariant,
} from '@/model/records/service';
import { asId, asNumber, asText, choiceIfAny, flagIfOn, idIfAny, numberOrNull } from './columns';

/**
 * visible_to_clients is always written as a real boolean: an absent visibleToClients becomes
 * false, not null. archivedAt goes out unchanged, while an empty createdAt becomes null.
 */
export function toServiceRow(service: Service, coachId: string) {
  return {
    id: toDbId(service.id),
    coach_id: coachId,
    name: service.name,
    session_type: service.sessionType,
    status: service.status,
    created_at: service.createdAt || null,
    archived_at: service.archivedAt,
    visible_to_clients: service.visibleToClients === true,
  };
}

/**
 * An unknown or missing status reads as 'active', so such a service shows up among the current
 * ones, not the archived ones.
 */
export function fromServiceRow(row: Row): Service {
  return defined({
    id: asId('svc', row['id']),
    name: asText(row['name']),
    sessionType: asSessionType(row['session_type']),
    status: choiceIfAny(SERVICE_STATUSES, row['status']) ?? 'active',
    createdAt: asText(row['created_at']),
    archivedAt: textOrNull(row['archived_at']),
    visibleToClients: flagIfOn(row['visible_to_clients']),
  });
}

/** A variant belongs to the coach through its service. */
export function toServiceVariantRow(variant: ServiceVariant) {
  return {
    id: toDbId(variant.id),
    service_id: toDbId(variant.serviceId),
    name: variant.name,
    sessions_count: variant.sessionsCount,
    has_expiry: variant.hasExpiry,
    expiry_days: variant.expiryDays,
    price: variant.price,
    status: variant.status,
    client_id: toDbIdOrNull(variant.clientId),
  };
}

/**
 * has_expiry must be the boolean true; null, 1 or the text 'true' all give false. expiryDays is
 * read independently of it, so a number can be there while hasExpiry is false.
 */
export function fromServiceVariantRow(row: Row): ServiceVariant {
  return defined({
    id: asId('sv', row['id']),
    serviceId: asId('svc', row['service_id']),
    name: asText(row['name']),
    sessionsCount: asNumber(row['sessions_count']),
    hasExpiry: row['has_expiry'] === true,
    expiryDays: numberOrNull(row['expiry_days']),
    price: asNumber(row['price']),
    status: choiceIfAny(SERVICE_STATUSES, row['status']) ?? 'active',
    clientId: idIfAny('c', row['client_id']),
  });
}

/**
 * Exported so that other readers of a session type can share the same fallback, 'personal'.
 */
export function asSessionType(value: unknown): ServiceSessionType {
  return choiceIfAny(SERVICE_SESSION_TYPES, value) ?? 'personal';
}
