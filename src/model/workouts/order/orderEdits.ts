import { clamp } from '@/core/arithmetic';
import type { OrderKey } from '@/model/records/workout';
import { flattenOrderKeys, joinSupersetKey, splitSupersetKey, supersetMembersOf } from './orderKeys';

/** One exercise dropped onto another: it brings its whole superset along. */
export function joinIntoSuperset(order: readonly OrderKey[], movingId: string, targetId: string): OrderKey[] {
  const moving = supersetMembersOf(order, movingId);
  if (moving.includes(targetId) || !flattenOrderKeys(order).includes(targetId)) return [...order];
  return regrouped(order, (members) => {
    if (members.includes(targetId)) return [...members, ...moving];
    return members.includes(movingId) ? [] : members;
  });
}

/** Takes the exercise out of the order altogether; the rest of its superset stays in place. */
export function removeFromSuperset(order: readonly OrderKey[], id: string): OrderKey[] {
  return regrouped(order, (members) => members.filter((member) => member !== id));
}

/** The position counts exercises, not supersets. The exercise leaves its own superset and never splits another. */
export function moveExerciseInOrder(order: readonly OrderKey[], id: string, position: number): OrderKey[] {
  const members = flattenOrderKeys(order);
  if (!members.includes(id)) return [...order];
  const target = clamp(position, 0, members.length - 1);
  const rest = removeFromSuperset(order, id);
  const before = rest.findIndex((_, index) => flattenOrderKeys(rest.slice(0, index)).length >= target);
  return rest.toSpliced(before < 0 ? rest.length : before, 0, id);
}

export function moveInList<T>(list: readonly T[], item: T, position: number): T[] {
  const index = list.indexOf(item);
  if (index < 0 || !Number.isFinite(position)) return [...list];
  const rest = list.toSpliced(index, 1);
  return rest.toSpliced(clamp(Math.trunc(position), 0, rest.length), 0, item);
}

export function renameInOrder(order: readonly OrderKey[], oldId: string, newId: string): OrderKey[] {
  return regrouped(order, (members) => members.map((member) => (member === oldId ? newId : member)));
}

/** Drops what is gone and appends what the order doesn't know yet. */
export function reconcileExerciseOrder(order: readonly OrderKey[], presentIds: readonly string[]): OrderKey[] {
  const kept = regrouped(order, (members) => members.filter((member) => presentIds.includes(member)));
  const placed = new Set(flattenOrderKeys(kept));
  return [...kept, ...presentIds.filter((id) => !placed.has(id))];
}

/** An element left without members drops out. */
function regrouped(order: readonly OrderKey[], change: (members: string[]) => string[]): OrderKey[] {
  return order.map((key) => joinSupersetKey(change(splitSupersetKey(key)))).filter((key) => key !== '');
}
