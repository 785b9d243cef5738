/*
 * Converts between an order's elements and exercise ids. One element is either a single id or a
 * superset's ids joined in sequence, so flattening keeps the order of exercises but loses the
 * grouping.
 */
import type { OrderKey } from '@/model/records/workout';

/**
 * An id containing this character would be read as two members.
 */
const SUPERSET_SEPARATOR = '+';

export function executionOrderKey(executionId: string): OrderKey {
  return `execution:${executionId}`;
}

export function splitSupersetKey(key: OrderKey): string[] {
  // `A++B` gives A and B, without an empty member between.
  return key.split(SUPERSET_SEPARATOR).filter((member) => member !== '');
}

export function joinSupersetKey(members: readonly string[]): OrderKey {
  return members.join(SUPERSET_SEPARATOR);
}

export function flattenOrderKeys(order: readonly OrderKey[]): string[] {
  return order.flatMap(splitSupersetKey);
}

/** An exercise outside every superset is its own only member. */
export function supersetMembersOf(order: readonly OrderKey[], id: string): string[] {
  return order.map(splitSupersetKey).find((members) => members.includes(id)) ?? [id];
}
