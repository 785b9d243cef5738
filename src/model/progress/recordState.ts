import { sumOf } from '@/core/arithmetic';
import { tonnageOfSets } from '@/model/workouts/session/volume';
import {
  bestSet,
  type CompactSet,
  compactSet,
  compareSets,
  estimateOneRepMax,
  isCountableSet,
  type LoggedSet,
  type ProgressKind,
} from './compactSets';

/** A better best set, a higher estimated maximum, or more work in all. */
export type RecordType = 'weight' | 'strength' | 'volume';

/** The bests of an exercise so far. */
export interface RecordState {
  readonly set: CompactSet | null;
  readonly max: number;
  readonly volume: number;
}

export const EMPTY_RECORD_STATE: RecordState = { set: null, max: 0, volume: 0 };

/** A performance, or the sets of one that is still going on. */
interface Work {
  readonly sets: readonly CompactSet[];
  readonly paired?: boolean;
}

export function bestWeightOf({ sets }: Work): number {
  return bestSet(sets, 'weight')?.weight ?? 0;
}

export function performanceTonnage({ sets, paired }: Work): number {
  return tonnageOfSets(sets, paired);
}

export function performanceVolume(performance: Work, kind: ProgressKind): number {
  return kind === 'weight' ? performanceTonnage(performance) : sumOf(performance.sets, (set) => set.reps);
}

export function advanceRecordState(state: RecordState, performance: Work, kind: ProgressKind): RecordState {
  const best = bestSet(performance.sets, kind);
  return {
    set: best && (!state.set || compareSets(best, state.set, kind)) ? best : state.set,
    max: Math.max(state.max, kind === 'weight' ? (estimateOneRepMax(performance.sets) ?? 0) : 0),
    volume: Math.max(state.volume, performanceVolume(performance, kind)),
  };
}

function detectRecordType(performance: Work, state: RecordState, kind: ProgressKind): RecordType | null {
  return recordTypeBetween(state, advanceRecordState(state, performance, kind));
}

/** A record beats something: a first result is none, nor is an equal one. */
export function recordTypeBetween(before: RecordState, after: RecordState): RecordType | null {
  if (before.set && after.set !== before.set) return 'weight';
  if (before.max > 0 && after.max > before.max) return 'strength';
  return before.volume > 0 && after.volume > before.volume ? 'volume' : null;
}

/** The set that made the record. A record of volume is complete only with the last. */
export function recordSetOf(sets: readonly CompactSet[], type: RecordType, kind: ProgressKind): CompactSet | null {
  switch (type) {
    case 'weight':
      return bestSet(sets, kind);
    case 'strength': {
      const highest = estimateOneRepMax(sets);
      return sets.find((set) => highest !== null && estimateOneRepMax([set]) === highest) ?? null;
    }
    case 'volume':
      return sets.at(-1) ?? null;
  }
}

/** Which tile of a running workout wears the record mark, or -1. A set not done yet is a gap in the list. */
export function recordSetIndex(
  sets: readonly (LoggedSet | null | undefined)[],
  baseline: RecordState | null,
  kind: ProgressKind,
  paired = false,
): number {
  if (!baseline) return -1;
  const tiles = sets.map((set) => (set && isCountableSet(set) ? compactSet(set) : null));
  const done = tiles.filter((set) => set !== null);
  const type = detectRecordType({ sets: done, paired }, baseline, kind);
  const record = type && recordSetOf(done, type, kind);
  return record ? tiles.indexOf(record) : -1;
}
