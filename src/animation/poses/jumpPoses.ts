/*
 * Animates jumps by blending a few key poses, except for the rope jump, which is computed directly
 * from the rope's angle. A key gives pelvis, trunk, feet, load and an arms function; withArms
 * turns that function into hands, and keyframes mixes the keys by phase. The small builders at the
 * top supply the standing, take-off and tucked positions. Apart from the broad jump, a cycle ends
 * in the pose it began with, so it can repeat without a jerk.
 */
import {
  ANKLE_HEIGHT,
  armLength,
  type Dimensions,
  PALM_HEIGHT,
  SOLE_HEIGHT,
  standingPelvisHeight,
} from '@/animation/figure/dimensions';
import { cosDeg, raised, swung, tiltedUp } from '@/animation/figure/directions';
import { bench } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, bothSides, mirrored } from '@/animation/figure/sides';
import { along, shift, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { keyframes, leaning, reaching, withArms, withHops } from '@/animation/rigs/keyframes';
import { feetAt, inPlank, PLANK_HIGH, PLANK_LOW } from '@/animation/rigs/stances';

/**
 * The offsets are relative to the shoulders, so the hands go along when the trunk leans or drops.
 */
const hangingArms = (body: Dimensions, z = 3) => reaching(body.sw + 4, -58, z);

const atEase = (body: Dimensions, z: number) =>
  withArms(body, { ...leaning(standingPelvisHeight(body), z), ...feetAt(14, z), arms: hangingArms(body), load: 0.2 });

/**
 * The toes stay at sole height while the ankles are at 16: heels up, with the feet still touching
 * the ground.
 */
const takingOff = (z: number) => ({ ankle: mirrored(14, 16, z), toe: mirrored(14, SOLE_HEIGHT, z + 16) });
const tucked = (ankle: Vec3, toe: Vec3) => ({
  ankle: around(ankle, 14),
  toe: around(toe, 14),
  kneePole: mirrored(0.2, 0.3, 1),
});

export const burpeePose: PoseGenerator = (phase, body) => {
  // Ignores the shoulders and returns a fixed spot. Squat and plank share it, so the palms do not
  // slide while the body moves over them.
  const onFloor = () => mirrored(body.sw - 2, PALM_HEIGHT, 44);
  const stood = atEase(body, 0);
  const squat = withArms(body, { ...leaning(42, -10, 70), ...feetAt(14, 6), arms: onFloor, load: 0.5 });
  const plank = (y: number, load: number) => withArms(body, { ...inPlank(y, body), arms: onFloor, load });
  const jump = withArms(body, {
    ...leaning(124, 0),
    ankle: mirrored(14, 31, 0),
    toe: mirrored(14, 22.2, 14),
    arms: reaching(6, armLength(body) - 3, 6),
    load: 0.9,
  });
  const pose = keyframes(phase, [
    [0, stood],
    [0.14, squat],
    [0.28, plank(PLANK_HIGH, 0.7)],
    [0.42, plank(PLANK_LOW, 1)],
    [0.54, plank(PLANK_HIGH, 0.7)],
    [0.66, squat],
    [0.8, jump],
    [1, stood],
  ]);
  // The two spans are the stretches between squat and plank, where the feet change place. They
  // repeat the key times above and must move with them.
  return withHops(pose, phase, body, [0.14, 0.28], [0.54, 0.66]);
};

/** Up with a jump, down with a step. */
export const boxJumpPose: PoseGenerator = (phase, body) => {
  // The third argument of 60 raises the feet to the top of the box, which is also 60 high and runs
  // from z 30 to 90.
  const [before, onBox, beside] = [feetAt(14, -30), feetAt(14, 58, 60), feetAt(14, 10)];
  // The ankles are 14 above the box top and still in front of its edge, so a foot passing through
  // here clears the corner.
  const inAir = { ankle: mirrored(14, 74, 12), toe: mirrored(14, 67, 24) };
  // Takes the left foot from one placing and the right from another. In the keys the right foot
  // goes through the air to the floor while the left stays on the box, then the left follows.
  const stepping = (left: typeof inAir, right: typeof inAir) => ({
    ankle: { L: left.ankle.L, R: right.ankle.R },
    toe: { L: left.toe.L, R: right.toe.R },
    load: 0.3,
  });
  const stood = atEase(body, -30);
  const pose = keyframes(phase, [
    [0, stood],
    [0.18, withArms(body, { ...leaning(78, -40, 40), ...before, arms: reaching(4, -45, -36), load: 0.6 })],
    [0.3, withArms(body, { ...leaning(108, -24, 15), ...takingOff(-30), arms: reaching(4, 30, 48), load: 1 })],
    [
      0.42,
      withArms(body, {
        ...leaning(138, 12, 20),
        ...tucked(yz(82, 20), yz(74, 34)),
        arms: reaching(4, 10, 56),
        load: 0.7,
      }),
    ],
    [0.55, withArms(body, { ...leaning(112, 36, 35), ...onBox, arms: reaching(4, -10, 55), load: 0.8 })],
    [0.7, withArms(body, { ...leaning(162, 56), ...onBox, arms: hangingArms(body), load: 0.3 })],
    [0.77, withArms(body, { ...leaning(156, 50, 6), ...stepping(onBox, inAir), arms: hangingArms(body, 6) })],
    [0.86, withArms(body, { ...leaning(100, 20, 8), ...stepping(onBox, beside), arms: hangingArms(body, 6) })],
    [0.93, withArms(body, { ...leaning(101, -6, 4), ...stepping(inAir, beside), arms: hangingArms(body, 4) })],
    [1, stood],
  ]);
  // The box does not move, so it is added once after the mixing instead of in the keys.
  return { ...pose, gear: [bench(28, 60, 30, 90)] };
};

/** The one cycle that does not close: each begins at the take-off line again. */
export const broadJumpPose: PoseGenerator = (phase, body) =>
  keyframes(phase, [
    [0, atEase(body, -80)],
    [0.2, withArms(body, { ...leaning(70, -96, 50), ...feetAt(14, -80), arms: reaching(4, -40, -40), load: 0.7 })],
    [0.32, withArms(body, { ...leaning(100, -64, 40), ...takingOff(-80), arms: reaching(4, 26, 52), load: 1 })],
    [
      0.46,
      withArms(body, {
        ...leaning(118, 0, 30),
        ...tucked(yz(52, 12), yz(46, 27)),
        arms: reaching(4, 8, 58),
        load: 0.6,
      }),
    ],
    [0.6, withArms(body, { ...leaning(60, 70, 40), ...feetAt(14, 90), arms: reaching(6, -15, 55), load: 0.9 })],
    [0.8, atEase(body, 90)],
    [1, atEase(body, 90)],
  ]);

export const skaterJumpPose: PoseGenerator = (phase, body) => {
  // Here onto is 1 for the left foot and -1 for the right. Multiplying x by it mirrors the whole
  // landing: pelvis at 30, standing foot at 38, and the free foot crossing the midline behind it
  // at 14.
  const landing = (onto: number) =>
    withArms(body, {
      pelvis: vec3(30 * onto, 74, -8),
      up: tiltedUp(34),
      load: 1,
      ankle: bothSides((side) => (side === onto ? vec3(38 * onto, ANKLE_HEIGHT, 0) : vec3(14 * onto, 26, -42))),
      toe: bothSides((side) => (side === onto ? vec3(40 * onto, SOLE_HEIGHT, 17) : vec3(12 * onto, 18, -52))),
      kneePole: mirrored(0.2, 0, 1),
      // The arm on the landing side swings back by 26 and the other forward by 28, opposite to the
      // free leg.
      arms: (shoulders) =>
        bothSides((side) => shift(shoulders, side * body.sw - 10 * onto, -44, side === onto ? -26 : 28)),
    });
  // Symmetric about the middle, so the same pose serves both directions of travel.
  const flight = withArms(body, {
    ...leaning(116, 0, 12),
    ankle: mirrored(12, 30, -6),
    toe: mirrored(12, 20, 6),
    arms: reaching(10, -54, 4),
    load: 0.6,
  });
  return keyframes(phase, [
    [0, landing(-1)],
    [0.25, flight],
    [0.5, landing(1)],
    [0.75, flight],
    [1, landing(-1)],
  ]);
};

/** The hop comes as the rope passes under the feet. */
export const jumpRopePose: PoseGenerator = (phase) => {
  // Runs from 180 through 0 to -180. At 0 the rope hangs straight down, so it passes beneath the
  // feet at phase 0.5.
  const angle = 180 - 360 * phase;
  // Clamping at 0 keeps the feet down while the rope is above the hands. The cube shortens the
  // hop: 5 at angle 0, but only about 0.6 at 60 degrees.
  const hop = 5 * Math.max(0, cosDeg(angle)) ** 3;
  // Pelvis, feet and rope centre rise by the same hop. The rope is lengthened by it too, so its
  // lowest point stays at a height of 1: 113 - 112 at the top of the hop.
  const centre = yz(108 + hop, 8);
  return {
    ...leaning(105 + hop, 0, 2),
    load: 0.6,
    ankle: mirrored(10, 12 + hop, 0),
    toe: mirrored(10, SOLE_HEIGHT + hop, 16),
    kneePole: mirrored(0, 0, 1),
    hand: around(along(centre, raised(angle), 2), 24),
    elbowPole: mirrored(0.4, 0, -1),
    gear: [{ type: 'rope', kind: 'loop', a: centre, b: along(centre, swung(angle), 107 + hop) }],
  };
};
