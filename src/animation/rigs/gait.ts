import { ANKLE_HEIGHT, BODY_DIMENSIONS, type Dimensions, SOLE_HEIGHT } from '@/animation/figure/dimensions';
import { TURN } from '@/animation/figure/directions';
import { bothSides, mirrored, shiftBoth } from '@/animation/figure/sides';
import { eased, lerp, lerp3, shift, smoothStep, type Vec3, vec3 } from '@/animation/figure/vectors';

interface Foot {
  readonly ankle: Vec3;
  readonly toe: Vec3;
}

/** The share of a walking stride for which a foot is on the ground. */
const STANCE = 0.6;

/** In [0, 1), also for a negative phase. */
export const cycleFraction = (phase: number): number => phase - Math.floor(phase);

/** A foot slides back under the body, then swings forward. With a `rise` the heel stays up. */
export function footCycle(phase: number, x: number, stride: number, lift: number, backward = false, rise = 0): Foot {
  const cycle = cycleFraction(phase);
  const swing = Math.max(0, (cycle - STANCE) / (1 - STANCE));
  const z = (backward ? -stride : stride) * (cycle < STANCE ? 0.5 - cycle / STANCE : swing - 0.5);
  const height = lift * Math.sin(Math.PI * swing);
  return { ankle: vec3(x, ANKLE_HEIGHT + rise + height, z), toe: vec3(x, SOLE_HEIGHT + height, z + 17 - 0.4 * rise) };
}

export function gaitFeet(
  phase: number,
  stride: number,
  lift: number,
  backward = false,
  rise = 0,
  body: Dimensions = BODY_DIMENSIONS,
) {
  return alternating((side, lag) => footCycle(phase + lag, side * (body.stance - 2), stride, lift, backward, rise));
}

/** Both feet, the right half a stride after the left. */
export function alternating(foot: (side: number, lag: number) => Foot) {
  const { L, R } = { L: foot(1, 0), R: foot(-1, 0.5) };
  return { ankle: { L: L.ankle, R: R.ankle }, toe: { L: L.toe, R: R.toe } };
}

export function shiftFeet({ ankle, toe }: ReturnType<typeof alternating>, y: number, z: number) {
  return { ankle: shiftBoth(ankle, y, z), toe: shiftBoth(toe, y, z) };
}

/** The pelvis rises and sinks twice in a stride. */
export const bob = (phase: number, height: number): number => height * Math.cos(2 * TURN * phase);

export function armSwing(centre: Vec3, phase: number, body: Dimensions, drop: number, swing: number) {
  const forward = swing * Math.cos(TURN * phase);
  return {
    hand: bothSides((side) => shift(centre, side * (body.sw + 3), -drop, 6 - side * forward)),
    elbowPole: mirrored(0.3, -0.4, -1),
  };
}

/** The height of a curved treadmill's belt. */
export const curveProfile = (z: number): number => 18 + 0.0042 * (z + 8) ** 2;

/** A sprint: a short stance and a high knee. */
export function curvedTreadmillFoot(phase: number, x: number): Foot {
  const cycle = cycleFraction(phase);
  const toeOnBelt = (z: number) => vec3(x, curveProfile(z) + SOLE_HEIGHT, z);
  if (cycle < 0.4) {
    const z = lerp(24, -30, cycle / 0.4);
    return { ankle: vec3(x, curveProfile(z) + 11, z - 6), toe: toeOnBelt(z + 10) };
  }
  const swing = (cycle - 0.4) / 0.6;
  const z = lerp(-30, 24, eased(swing));
  const y = curveProfile(z) + 11 + 36 * Math.sin(Math.PI * Math.min(1, 1.15 * swing)) ** 1.2;
  const toeInAir = vec3(x, Math.max(y - 7, toeOnBelt(z + 9).y), z + 9);
  return { ankle: vec3(x, y, z - 6), toe: lerp3(toeInAir, toeOnBelt(z + 10), smoothStep(0.75, 1, swing)) };
}
