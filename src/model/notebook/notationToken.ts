import type { DropSet, PlannedSet } from '@/model/records/setPlan';

interface ReadToken {
  readonly sets: readonly PlannedSet[];
  /** The first of the sets that the token's count repeats. */
  readonly groupStart: number;
}

const MOST_EQUAL_SETS = 20;

export function isValidReps(reps: number): boolean {
  return Number.isInteger(reps) && reps >= 1 && reps <= 1000;
}

export function isValidWeight(weight: number): boolean {
  return weight > 0 && weight <= 1000;
}

/** Not a number unless it is digits, with or without a fraction. */
export function plainNumber(text: string): number {
  return /^\d+(\.\d+)?$/.test(text) ? Number(text) : Number.NaN;
}

/** One word of cleaned notation, such as "12", "3×12" or "50/60/8→40/6×2". Null when it is anything else. */
export function readNotationToken(token: string): ReadToken | null {
  const [chain = '', countText, ...excess] = token.split('×');
  const count = plainNumber(countText ?? '1');
  if (excess.length > 0 || !Number.isInteger(count) || count < 1 || count > MOST_EQUAL_SETS) return null;

  const [first = [], ...dropSegments] = chain.split('→').map((segment) => segment.split('/').map(plainNumber));
  const weights = first.slice(0, -1);
  const reps = first.at(-1) ?? Number.NaN;
  if (weights.length === 0) return dropSegments.length > 0 ? null : unweighedSets(reps, countText ? count : null);

  const drops = dropSegments.flatMap(readDropSet);
  if (!isValidReps(reps) || !weights.every(isValidWeight) || drops.length < dropSegments.length) return null;
  const groupStart = weights.length - 1;
  const sets = weights.flatMap((weight, at) =>
    at < groupStart ? { reps, weight } : repeated(count, { reps, weight, ...(drops.length > 0 && { drops }) }),
  );
  return { sets, groupStart };
}

/** "3×12" and "12×3" are the same: the smaller number counts the sets. */
function unweighedSets(number: number, count: number | null): ReadToken | null {
  const [times, reps] = count === null ? [1, number] : [Math.min(number, count), Math.max(number, count)];
  return Number.isInteger(times) && isValidReps(reps) ? { sets: repeated(times, { reps }), groupStart: 0 } : null;
}

function readDropSet([weight = 0, reps = 0, ...excess]: readonly number[]): DropSet[] {
  return excess.length === 0 && isValidWeight(weight) && isValidReps(reps) ? [{ reps, weight }] : [];
}

function repeated(times: number, set: PlannedSet): PlannedSet[] {
  return Array.from({ length: times }, () => set);
}
