import { sameValue } from '@/core/fields';
import { listOf } from '@/core/narrow';
import type { Instant } from '@/model/records/values';
import { without } from '@/model/slices/listEdits';

/** What a list with one goal per key can do, whatever the kind of goal. */
export function goalList<Goal extends { readonly updatedAt: Instant }>(
  normalize: (raw: unknown) => Goal | null,
  keyOf: (goal: Goal) => string,
) {
  /** Of two goals with one key the newer stays, in the place of the first. */
  function read(raw: unknown, onTie: 'first' | 'last' = 'first'): Goal[] {
    const newest = new Map<string, Goal>();
    for (const item of listOf(raw)) {
      const goal = normalize(item);
      if (!goal) continue;
      const held = newest.get(keyOf(goal));
      const wins = !held || goal.updatedAt > held.updatedAt || (goal.updatedAt === held.updatedAt && onTie === 'last');
      if (wins) newest.set(keyOf(goal), goal);
    }
    return [...newest.values()];
  }

  function drop(goals: readonly Goal[], key: string): readonly Goal[] {
    return without(goals, (goal) => keyOf(goal) === key);
  }

  function put(goals: readonly Goal[], raw: Goal): readonly Goal[] {
    const goal = normalize(raw);
    if (!goal || sameValue(goal, goals.at(-1))) return goals;
    return [...drop(goals, keyOf(goal)), goal];
  }

  /** The server's list replaces the current one; the same goals in another order are no change. */
  function merge(current: readonly Goal[], server: unknown): readonly Goal[] {
    const incoming = read(server);
    const held = new Map(current.map((goal) => [keyOf(goal), goal]));
    const nothingNew =
      incoming.length === current.length && incoming.every((goal) => sameValue(goal, held.get(keyOf(goal))));
    return nothingNew ? current : incoming;
  }

  return { read, drop, put, merge };
}
