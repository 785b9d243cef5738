/** How many accounts the service has, as the server tells the operator. */
import { isRecord, isText } from '@/core/narrow';
import { compareText } from '@/core/text/compareText';
import type { LocalDate } from '@/model/records/values';

export interface UserCounts {
  readonly coachesTotal: number;
  readonly coachesActive: number;
  readonly clientsTotal: number;
  readonly clientsActive: number;
}

/** The accounts that appeared on one day. */
export interface UserGrowthRow {
  readonly day: LocalDate;
  readonly coaches: number;
  readonly clients: number;
}

/**
 * Accepts the answer whole or not at all, so a caller never gets a mix of real and missing counts.
 */
export function parseUserCounts(answer: unknown): UserCounts | null {
  if (!isRecord(answer)) return null;
  const {
    coaches_total: coachesTotal,
    coaches_active: coachesActive,
    clients_total: clientsTotal,
    clients_active: clientsActive,
  } = answer;
  // A zero is a proper count, so each value goes through the check rather than a test for
  // truthiness, which would refuse a service with no clients yet.
  if (!isCount(coachesTotal) || !isCount(coachesActive) || !isCount(clientsTotal) || !isCount(clientsActive))
    return null;
  return { coachesTotal, coachesActive, clientsTotal, clientsActive };
}

/** Earliest first; one bad row spoils them all. */
export function parseUserGrowthRows(answer: unknown): readonly UserGrowthRow[] | null {
  // An empty array passes and stays an empty list, while null is kept for an answer of the wrong
  // shape. The sort works on a copy, and the running totals depend on its order.
  return Array.isArray(answer) && answer.every(isGrowthRow)
    ? answer.toSorted((a, b) => compareText(a.day, b.day))
    : null;
}

export function formatUserCounts(coaches: number, clients: number): string {
  return `тренеров ${coaches} · клиентов ${clients}`;
}

function isGrowthRow(row: unknown): row is UserGrowthRow {
  if (!isRecord(row)) return false;
  const { day, coaches, clients } = row;
  // The fixed width of year, month and day is what lets these days be sorted and compared as text.
  return isText(day) && /^\d{4}-\d{2}-\d{2}$/.test(day) && isCount(coaches) && isCount(clients);
}

function isCount(value: unknown): value is number {
  // Refuses fractions, negatives, NaN and infinities: 1.5 or -1 accounts make the whole answer
  // null.
  return typeof value === 'number' && Number.isInteger(value) && value >= 0;
}
