/*
 * Most of these generators fold a multiple of the phase back into 0 to 1, so one pass through the
 * phase holds several strides or crank turns and ends where it began. The feet come from a gait
 * helper or from the path of a pedal or stair, the trunk is set at a matching height, and the
 * frame is drawn around both. Rowing differs: it runs a single stroke from one end to the other,
 * with legs, trunk and arms on staggered timings.
 */
import { ANKLE_HEIGHT, SOLE_HEIGHT, standingPelvisHeight } from '@/animation/figure/dimensions';
import { forwardDir, raised, sinDeg, TURN, tiltedUp } from '@/animation/figure/directions';
import { beam, bench, cable, handle, nearBeam, post, rail, slab, wheel } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, bothSides, mirrored, shiftBoth } from '@/animation/figure/sides';
import {
  along,
  atX,
  direction,
  eased,
  lerp,
  lerp3,
  remainingReach,
  shift,
  smoothStep,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import {
  alternating,
  armSwing,
  bob,
  curvedTreadmillFoot,
  curveProfile,
  cycleFraction,
  gaitFeet,
  shiftFeet,
} from '@/animation/rigs/gait';
import { leaning } from '@/animation/rigs/keyframes';
import { trunk } from '@/animation/rigs/stances';

/**
 * The base is where a riding foot ends its descent, and one step up adds rise and depth together:
 * height 0 is y 44, z -8 and height 1 is y 64, z 17.
 */
const STAIR_STEP = { rise: 20, depth: 25, baseY: 44, baseZ: -8 };

const display = (a: Vec3, b: Vec3, halfWidth = 22) => slab(a, b, 4, halfWidth);

export const treadmillPose: PoseGenerator = (phase, body) => {
  // Two strides fit in one pass of the phase, so phase 0.75 gives 1.5, which folds to 0.5.
  const stride = cycleFraction(2 * phase);
  const deckY = 16;
  // The deck height goes into the pelvis here and into the feet and the slab below, so changing
  // deckY lifts runner and machine together.
  const { pelvis, up, shoulders } = trunk(
    yz(standingPelvisHeight(body) + deckY - 2 + bob(stride, 1.3), 0),
    tiltedUp(3),
    body,
  );
  return {
    pelvis,
    up,
    load: 0.6,
    ...shiftFeet(gaitFeet(stride, 44, 10, false, 0, body), deckY, 0),
    kneePole: mirrored(0.1, 0, 1),
    ...armSwing(shoulders, stride, body, 34, 14),
    gear: [
      slab(yz(deckY, -78), yz(deckY, 70), 10, 26),
      beam(yz(4, 74), yz(128, 62)),
      beam(yz(104, 38), yz(104, 66)),
      display(yz(132, 52), yz(120, 74)),
    ],
  };
};

const onBelt = (z: number) => yz(curveProfile(z), z);

/**
 * The curve is drawn as straight slabs 25 long that start 25 apart, so each begins where the last
 * one ends and the final one stops at z 66, where the upright starts. Nothing here depends on
 * phase or body, so it is built once and the same array goes into each frame; changing it in place
 * would alter them all.
 */
const CURVED_TREADMILL = [
  ...[-84, -59, -34, -9, 16, 41].map((z) => slab(onBelt(z), onBelt(z + 25), 6, 24)),
  rail(-86, 70),
  ...[-70, 50].map((z) => post(shift(onBelt(z), 0, -6, 0))),
  beam(onBelt(66), yz(118, 64)),
  beam(yz(100, 36), yz(100, 64)),
  display(yz(122, 54), yz(112, 74)),
];

export const curvedTreadmillPose: PoseGenerator = (phase, body) => {
  const stride = cycleFraction(3 * phase);
  const { pelvis, up, shoulders } = trunk(yz(standingPelvisHeight(body) + 14 + bob(stride, 3), -2), tiltedUp(9), body);
  return {
    pelvis,
    up,
    load: 0.75,
    ...alternating((side, lag) => curvedTreadmillFoot(stride + lag, side * (body.stance - 4))),
    kneePole: mirrored(0.1, 0, 1),
    ...armSwing(shoulders, stride, body, 26, 20),
    gear: CURVED_TREADMILL,
  };
};

export const ellipticalPose: PoseGenerator = (phase, body) => {
  const turn = cycleFraction(2 * phase);
  const { pelvis, up, shoulders } = trunk(yz(standingPelvisHeight(body) + 25 + bob(turn, 1.5), -22), tiltedUp(4), body);
  const [flywheel, handlePivot] = [yz(30, -70), yz(104, 58)];
  const { L, R } = bothSides((side) => {
    // The right crank is half a turn behind the left. At turn 0 the left one points forward,
    // putting its pedal at z 16, while the right pedal is at z -40.
    const crank = forwardDir(TURN * (turn + (side > 0 ? 0 : 0.5)));
    const x = side * 11;
    // The pedal follows a flat ellipse, 28 to the front and back but only 10 up and down, which
    // gives the long gliding stride.
    const pedal = vec3(x, 34 + 10 * crank.y, -12 + 28 * crank.z);
    // The minus sign sends each hand against its own foot: with the left pedal fully forward, the
    // left hand is 20 ahead of the shoulders and the right one 52.
    const hand = shift(shoulders, side * (body.sw + 10), -20, 36 - 16 * crank.z);
    // The lever's lower end is found by carrying the line from hand to pivot 58 further. A hand
    // moving forward therefore swings its lower end back, in step with its pedal.
    const armEnd = atX(along(handlePivot, direction(hand, handlePivot), 58), x);
    const underPedal = shift(pedal, 0, -3, 0);
    const linkage = [
      beam(atX(along(flywheel, crank, 12), x), underPedal),
      beam(underPedal, armEnd),
      beam(armEnd, hand),
      slab(shift(pedal, 0, 0, -16), shift(pedal, 0, 0, 16), 3, 8),
    ];
    return { pedal, hand, linkage };
  });
  const pedals = { L: L.pedal, R: R.pedal };
  return {
    pelvis,
    up,
    load: 0.6,
    ankle: shiftBoth(pedals, ANKLE_HEIGHT, -4),
    toe: shiftBoth(pedals, SOLE_HEIGHT, 14),
    kneePole: mirrored(0.15, 0, 1),
    hand: { L: L.hand, R: R.hand },
    elbowPole: mirrored(0.4, -1, -0.4),
    gear: [
      rail(-84, 78),
      beam(yz(3, 74), yz(150, 62)),
      display(yz(150, 50), yz(142, 72), 20),
      wheel(flywheel, 20),
      ...L.linkage,
      ...R.linkage,
    ],
  };
};

/** One foot rides its step down while the other climbs to the next. */
export const stairClimberPose: PoseGenerator = (phase, body) => {
  const { rise, depth, baseY, baseZ } = STAIR_STEP;
  const step = cycleFraction(2 * phase);
  const stair = (height: number) => yz(baseY + rise * height, baseZ + depth * height);
  // The arc is 0 at both ends of a step, so the lift it gives the climbing foot starts and lands
  // without a jump.
  const arc = Math.sin(Math.PI * step);
  const feet = alternating((side, lag) => {
    // Each foot rides for one half of the phase and climbs for the other. The rider goes from
    // height 1 to 0 and the climber from 0 to 1, so both swap roles exactly where the other began.
    // At phase 0.25, step is 0.5 and the rider stands at y 54, z 4.5.
    const isRiding = cycleFraction(phase + lag) < 0.5;
    const sole = atX(
      isRiding ? stair(1 - step) : shift(stair(eased(step)), 0, 14 * arc, -6 * arc),
      side * (body.stance - 4),
    );
    return { ankle: shift(sole, 0, ANKLE_HEIGHT, -4), toe: shift(sole, 0, SOLE_HEIGHT + (isRiding ? 0 : 6 * arc), 14) };
  });
  const { pelvis, up, shoulders } = trunk(
    yz(baseY + standingPelvisHeight(body) - 7 + 1.5 * Math.cos(TURN * step), -18),
    tiltedUp(8),
    body,
  );
  // Subtracting step moves the stairs down at the riding foot's pace, and after a full step each
  // stands where its lower neighbour started, so the loop shows no seam. The filter drops stairs
  // that sink too low: the lowest starts at y 24 and disappears once step passes 0.8.
  const steps = [-1, 0, 1, 2, 3].map((index) => stair(index - step)).filter(({ y }) => y >= 8);
  const railY = shoulders.y - 36;
  return {
    pelvis,
    up,
    load: 0.7,
    ...feet,
    kneePole: mirrored(0.15, 0, 1),
    hand: around(shoulders, body.sw + 10, -36, 22),
    elbowPole: mirrored(0.5, -1, -0.4),
    gear: [
      ...steps.map(({ y, z }) => bench(28, y, z - 12, z + 13)),
      rail(-60, 92),
      beam(yz(3, 92), yz(168, 70)),
      beam(yz(railY, shoulders.z - 10), yz(railY, 72)),
      display(yz(172, 58), yz(162, 80)),
    ],
  };
};

export const exerciseBikePose: PoseGenerator = (phase, body) => {
  const angle = 360 * cycleFraction(2 * phase);
  const [crank, joint, handlebar] = [yz(30, 22), yz(36, -8), yz(120, 46)];
  // Multiplying the crank length by side makes it negative for the right foot, which puts that
  // pedal half a turn away without a second angle.
  const pedals = bothSides((side) => atX(along(crank, tiltedUp(angle), side * 17), side * 11));
  // The load peaks at 0.8 when the cranks are level and falls to 0.6 when they stand upright.
  return {
    ...leaning(108, -14, 24),
    load: 0.6 + 0.2 * Math.abs(sinDeg(angle)),
    ankle: shiftBoth(pedals, 7, -6),
    toe: shiftBoth(pedals, -1, 10),
    kneePole: mirrored(0.1, 0.3, 1),
    hand: around(handlebar, body.sw + 3),
    elbowPole: mirrored(0.5, -1, -0.3),
    gear: [
      slab(yz(97, -30), yz(97, 2), 6, 12),
      beam(yz(91, -16), joint),
      beam(joint, crank),
      beam(crank, yz(112, 40)),
      rail(-44, 74),
      beam(yz(3, -30), joint),
      beam(yz(3, 64), yz(40, 62)),
      wheel(yz(42, 62), 22),
      nearBeam(pedals.R, atX(crank, -11)),
      handle(handlebar, body.sw + 8),
    ],
  };
};

/** From the catch to the finish: legs, then trunk, then arms. */
export const rowingMachinePose: PoseGenerator = (phase, body) => {
  // The three windows overlap so that each part starts before the one ahead of it has finished. At
  // phase 0.5 the legs are nearly done, the trunk is on its way and the arms have not begun.
  const [legs, swing, arms] = [smoothStep(0, 0.6, phase), smoothStep(0.3, 0.8, phase), smoothStep(0.55, 1, phase)];
  const feet = yz(40, 112);
  // The pelvis is placed backwards from the fixed feet as the leg span grows from 56 to 93. The 8
  // is the pelvis height of 48 minus the feet's 40, so moving either means changing it too.
  const { pelvis, up, fwd, shoulders } = trunk(
    yz(48, feet.z - remainingReach(lerp(56, 93, legs), 8)),
    tiltedUp(lerp(26, -16, swing)),
    body,
  );
  const grip = lerp3(along(shoulders, raised(-24), 59), along(pelvis, up, 39, fwd, body.waistF + 6), arms);
  // Taking the larger of the two loads holds the effort at 0.8 once the legs are done, until the
  // arms exceed it, instead of letting it dip between them.
  return {
    pelvis,
    up,
    load: Math.max(0.8 * legs, arms),
    ankle: around(feet, 10),
    toe: around(feet, 10, 12, 10),
    kneePole: mirrored(0, 1, 0),
    hand: around(grip, body.sw - 2),
    elbowPole: mirrored(0.3, -0.3, -1),
    gear: [
      beam(yz(28, -40), yz(28, 176)),
      post(yz(28, -36)),
      slab(yz(36, pelvis.z - 16), yz(36, pelvis.z + 14), 6, 16),
      slab(yz(26, 115), yz(60, 130), 5, 22),
      wheel(yz(50, 176), 22),
      cable(yz(56, 160), grip),
      handle(grip, body.sw + 4),
    ],
  };
};
