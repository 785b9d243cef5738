import { isBodyMetricInRange } from './metric';

/** What the ten segment metrics share. */
export const SEGMENT_MASS = { unit: 'кг', digits: 2, better: 'neutral', min: 0, max: 300 } as const;

export function isValidSegmentMass(value: unknown): value is number {
  return isBodyMetricInRange(SEGMENT_MASS, value);
}
