/*
 * Defines how each kind of stepper shows, reads and steps its value, and how the keypad edits the
 * text before it is read. Typed text goes through typedNumber first, then through the rounding and
 * limits of its kind. The functions keep no state, so the same text gives the same result.
 */
import { clamp } from '@/core/arithmetic';
import { formatDecimalComma } from '@/core/text/numbers';
import { positiveWeight } from '@/model/workouts/sets/normalizePlan';
import { roundWeight, stepReps, stepWeight } from '@/model/workouts/sets/planEdits';

const SECONDS_STEP = 5;
const LONGEST_SET_SEC = 3600;

export interface StepperRules<Value> {
  readonly format: (value: Value) => string;
  /** Null for a text that can't be used. */
  readonly parse: (text: string) => Value | null;
  readonly step: (value: Value, direction: -1 | 1) => Value;
  readonly inputMode: 'decimal' | 'numeric';
  readonly maxLength: number;
  /** The names of the two buttons. */
  readonly less: string;
  readonly more: string;
}

export const WEIGHT_RULES: StepperRules<number | undefined> = {
  format: (weight) => (weight === undefined ? '' : formatDecimalComma(weight)),
  parse(text) {
    const weight = typedNumber(text);
    // A negative weight is refused, but zero is accepted and means no weight.
    return weight === null || weight < 0 ? null : positiveWeight(roundWeight(weight));
  },
  step: stepWeight,
  inputMode: 'decimal',
  maxLength: 6,
  less: 'Меньше вес',
  more: 'Больше вес',
};

export const REPS_RULES: StepperRules<number> = {
  format: String,
  parse: (text) => typedCount(text, Number.POSITIVE_INFINITY),
  step: stepReps,
  inputMode: 'numeric',
  maxLength: 3,
  less: 'Меньше повторов',
  more: 'Больше повторов',
};

export const SECONDS_RULES: StepperRules<number> = {
  format: String,
  parse: (text) => typedCount(text, LONGEST_SET_SEC),
  // From 3 seconds a step down gives 1, not -2.
  step: (seconds, direction) => clamp(seconds + direction * SECONDS_STEP, 1, LONGEST_SET_SEC),
  inputMode: 'numeric',
  maxLength: 4,
  less: 'Меньше секунд',
  more: 'Больше секунд',
};

/** Digits with a comma or a point; «1e9» is no number that a person types. */
export function typedNumber(text: string): number | null {
  // Only the first comma is replaced, so «1,2,3» still holds one and fails the pattern.
  const plain = text.trim().replace(',', '.');
  return /^-?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : null;
}

function typedCount(text: string, most: number): number | null {
  const count = typedNumber(text);
  // Rounding comes before the limits: «0,4» rounds to 0 and is then raised to 1.
  return count === null ? null : clamp(Math.round(count), 1, most);
}

/** A digit, the comma or `back`. */
export type KeypadKey = string;

/** Null when the key is refused. */
export function textAfterKey(text: string, key: KeypadKey, decimal: boolean, maxLength: number): string | null {
  // Back on an empty text is refused, as there is nothing to take away.
  if (key === 'back') return text === '' ? null : text.slice(0, -1);
  if (key === ',' && (!decimal || text.includes(','))) return null;
  // A leading comma brings its own zero, and both characters count towards `maxLength`.
  const next = key === ',' && text === '' ? '0,' : text + key;
  return next.length > maxLength ? null : next;
}
