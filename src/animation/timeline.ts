import type { TechniqueSpec } from './technique/techniqueSpec';

/** One repetition. */
const CYCLE_SECONDS = 3.4;
export const VIEW_ASPECT = 16 / 9;

/** A moment of the pause at the top of a repetition. */
export const PEAK_SECONDS = 0.46 * CYCLE_SECONDS;

/** Sums of durations are off in their last digit: a shot's start must not fall into the shot before. */
export const ROUNDING = 1e-9;

export function phaseAt(spec: TechniqueSpec, time: number): number {
  return spec.cyclic ? cyclePhase(time) : loadCurve(time);
}

function cyclePhase(time: number): number {
  return (time % CYCLE_SECONDS) / CYCLE_SECONDS;
}

/** Up, a pause, down, a rest. */
export function loadCurve(time: number): number {
  const share = cyclePhase(time);
  const rise = (since: number) => 0.5 - 0.5 * Math.cos(Math.PI * Math.min(1, since / 0.42));
  return share < 0.5 ? rise(share) : 1 - rise(share - 0.5);
}

/** The overview lasts two repetitions, every other shot one. */
function shotDurations(spec: TechniqueSpec): number[] {
  return spec.shots.map((_, index) => (index === 0 ? 2 : 1) * CYCLE_SECONDS);
}

export function shotStart(spec: TechniqueSpec, index: number): number {
  return shotDurations(spec)
    .slice(0, index)
    .reduce((sum, duration) => sum + duration, 0);
}

export function shotAt(spec: TechniqueSpec, time: number): { index: number; within: number; duration: number } {
  let left = time % shotStart(spec, spec.shots.length);
  for (const [index, duration] of shotDurations(spec).entries()) {
    if (duration - left > ROUNDING) return { index, within: Math.max(0, left), duration };
    left -= duration;
  }
  return { index: 0, within: 0, duration: shotStart(spec, 1) };
}
