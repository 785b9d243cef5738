/** Ids that are computed, not drawn: the same inputs give the same row on every device and at every repeat. */
import { type LocalIdPrefix, toDbId } from './dbIds';
import { withUuidHyphens } from './uuid';

export function clientExecutionId(sessionId: string, exerciseId: string): string {
  return `ee-${executionUuid(sessionId, exerciseId)}`;
}

export function clientWorkoutSetId(sessionId: string, exerciseId: string, setIndex: number): string {
  return `ws-${xorLastHexWord(executionUuid(sessionId, exerciseId), setIndex + 1)}`;
}

/** The first that is free of those which the mask, counted on, makes of the id of `owner`. */
export function nextDerivedId(
  prefix: LocalIdPrefix,
  owner: string,
  mask: number,
  known: { has(id: string): boolean },
): string {
  const id = `${prefix}-${xorLastHexWord(toDbId(owner), mask)}`;
  return known.has(id) ? nextDerivedId(prefix, owner, mask + 1, known) : id;
}

/** The result carries the marks of a version 4, variant 1 uuid. What is no hexadecimal digit counts as 0. */
export function xorUuids(a: string, b: string): string {
  const [left, right] = [a.replaceAll('-', ''), b.replaceAll('-', '')];
  const hex = Array.from({ length: 32 }, (_, at) => {
    const digit = hexDigit(left, at) ^ hexDigit(right, at);
    return (at === 12 ? 4 : at === 16 ? (digit & 3) | 8 : digit).toString(16);
  });
  return withUuidHyphens(hex.join(''));
}

export function xorLastHexWord(uuid: string, mask: number): string {
  const word = (Number.parseInt(uuid.slice(-8), 16) ^ mask) >>> 0;
  return uuid.slice(0, -8) + word.toString(16).padStart(8, '0');
}

function executionUuid(sessionId: string, exerciseId: string): string {
  return xorUuids(toDbId(sessionId), toDbId(exerciseId));
}

function hexDigit(text: string, at: number): number {
  return Number.parseInt(text.charAt(at), 16) || 0;
}
