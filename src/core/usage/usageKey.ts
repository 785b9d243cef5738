/**
 * Builds usage keys and sets the form that a key must have to be counted.
 */
export const USAGE_KEY_PATTERN = /^(screen|sheet|tap|flow):[a-z0-9][a-z0-9._-]{0,62}$/;

type UsageKind = 'screen' | 'sheet' | 'tap' | 'flow';

/** `gymEquipment` is counted as `gym-equipment`. */
export function usageKey(kind: UsageKind, name: string): string {
  // A leading capital gives «tap:-big», which the pattern refuses.
  return `${kind}:${name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}`;
}
