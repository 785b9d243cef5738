import type { OrderKey } from '@/model/records/workout';
import { splitSupersetKey } from './orderKeys';

/** For each superset that still has two members among the ids: where they stand there. */
export function supersetIndexGroups(order: readonly OrderKey[], ids: readonly string[]): number[][] {
  return order
    .map((key) => splitSupersetKey(key).map((member) => ids.indexOf(member)))
    .map((indexes) => indexes.filter((index) => index >= 0))
    .filter((indexes) => indexes.length > 1);
}

/** A superset stands where its first item is met; any other item is a group of one. */
export function groupBySupersets<T>(items: readonly T[], ids: readonly string[], order: readonly OrderKey[]): T[][] {
  const supersets = supersetIndexGroups(order, ids);
  const waiting = new Map(items.entries());
  const groups: T[][] = [];
  for (const index of waiting.keys()) {
    const group: T[] = [];
    for (const member of supersets.find((indexes) => indexes.includes(index)) ?? [index]) {
      const item = waiting.get(member);
      if (item !== undefined) group.push(item);
      waiting.delete(member);
    }
    groups.push(group);
  }
  return groups;
}

/** Cuts the ids into runs without moving any: neighbours of one superset make a run. */
export function supersetRuns(order: readonly OrderKey[], ids: readonly string[]): string[][] {
  const supersets = order.map(splitSupersetKey).filter((members) => members.length > 1);
  const runs: string[][] = [];
  let previous: string[] | undefined;
  for (const id of ids) {
    const superset = supersets.find((members) => members.includes(id));
    if (superset && superset === previous) runs.at(-1)?.push(id);
    else runs.push([id]);
    previous = superset;
  }
  return runs;
}
