/*
 * Each generator turns a phase from 0 to 1 and the body's measurements into one complete pose,
 * with joint targets, load and gear, and keeps no state between calls. The trunk is placed first,
 * the grip is worked out from the shoulders, pelvis or head, and hands, cable and handle are then
 * built on that same result so they cannot drift apart. Positions read as x to the figure's left,
 * y up and z forward, so poses with the post at negative x pull from the right.
 */
import { armLength, type Dimensions } from '@/animation/figure/dimensions';
import { forwardOf, raised, tiltedUp } from '@/animation/figure/directions';
import { bench, cable, handle, MAT, pad, post, slab } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored, ofSide, onBothSides } from '@/animation/figure/sides';
import { placeNeckAndHead } from '@/animation/figure/skeleton';
import {
  AXIS_Y,
  add,
  along,
  atX,
  eased,
  lerp,
  lerp3,
  normalize,
  remainingReach,
  scale,
  shift,
  smoothStep,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { leaning } from '@/animation/rigs/keyframes';
import {
  chestPoint,
  holdLoad,
  kneelingHeight,
  kneesUp,
  lyingShinHeight,
  planted,
  standing,
  trunk,
  uprightTrunk,
} from '@/animation/rigs/stances';
import { barbellCurlPose } from './armPoses';

export const cableCrossoverPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(100, 0), tiltedUp(12), body);
  // Blending two directions shortens the result in the middle: halfway between these it is only
  // about 0.47 long, which would draw the hand in to about 28 units. Normalizing before scaling
  // keeps the hand 59 from the shoulder joint throughout. The x part ends negative, so each hand
  // finishes inside its own shoulder.
  const arm = scale(normalize(lerp3(vec3(0.95, 0.3, -0.12), vec3(-0.3, -0.6, 0.74), eased(phase))), 59);
  const hand = around(shoulders, body.sw + arm.x, arm.y, arm.z);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance, 0, 0.2),
    hand,
    elbowPole: mirrored(0.5, -0.8, 0.2),
    gear: onBothSides((side) => [post(vec3(side * 92, 215, -8)), cable(vec3(side * 86, 205, -8), ofSide(hand, side))]),
  };
};

/** Seated with the thighs under a pad, leaning back as the hands come down. */
export function onPulldownSeat(phase: number, body: Dimensions) {
  // Building the trunk through a function of the lean lets the two end positions be returned
  // beside the current one. At phase 0.5 the lean is -10, between the fixed ends of -6 and -14.
  const leanedAt = (lean: number) => trunk(yz(60, -4), tiltedUp(lean), body);
  const now = leanedAt(lerp(-6, -14, phase));
  return {
    seated: { pelvis: now.pelvis, up: now.up, load: phase, ...kneesUp(body.stance, 46) },
    now,
    start: leanedAt(-6),
    end: leanedAt(-14),
    chair: [bench(18, 48, -24, 20), pad(yz(66 + body.rThigh, 30), 6, 24)],
  };
}

export const latPulldownPose: PoseGenerator = (phase, body) => {
  const { seated, now, chair } = onPulldownSeat(phase, body);
  const { up, fwd, top, shoulders } = now;
  // The 24 taken off the arm's reach is the same 24 by which the hands sit outside the shoulders
  // below, so the two numbers must change together. The path ends just in front of the upper
  // chest, measured along the leaning trunk, so the bar clears the body whatever its depth.
  const bar = lerp3(
    shift(shoulders, 0, remainingReach(armLength(body) - 1, 24), 6),
    along(top, fwd, body.chestF + 6, up, 2),
    phase,
  );
  return {
    ...seated,
    hand: around(bar, body.sw + 24),
    elbowPole: mirrored(1, -1, 0.2),
    gear: [...chair, cable(yz(255, shoulders.z + 8), bar), handle(bar, 52)],
  };
};

export const seatedRowPose: PoseGenerator = (phase, body) => {
  // The trunk finishes its swing at phase 0.7, while the hands only start to leave the
  // straight-arm position at 0.2. The overlap makes the row begin with the back and end with the
  // arms.
  const { pelvis, up, fwd, shoulders } = trunk(yz(54, 0), tiltedUp(lerp(14, -6, smoothStep(0, 0.7, phase))), body);
  const grip = lerp3(
    along(shoulders, raised(-12), 59),
    along(pelvis, up, 35, fwd, body.waistF + 6),
    smoothStep(0.2, 1, phase),
  );
  return {
    pelvis,
    up,
    load: phase,
    ankle: mirrored(14, 34, 70),
    toe: mirrored(14, 48, 76),
    kneePole: mirrored(0.2, 1, 0),
    hand: around(grip, 6),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [
      bench(16, 42, -40, 46),
      slab(yz(18, 78), yz(60, 81), 6, 22),
      post(yz(40, 98)),
      cable(yz(34, 98), grip),
      handle(grip, 7),
    ],
  };
};

export const facePullPose: PoseGenerator = (phase, body) => {
  // Only the top of the trunk is needed here, since the body itself comes from standing below.
  // Both calls must get the same lean of -4, or the hands would be aimed at a differently tilted
  // figure.
  const { top } = uprightTrunk(body, -4);
  const pull = eased(phase);
  const hands = add(top, lerp3(yz(10, 56), yz(16, 6), pull));
  // The knot moves from 8 to 14 ahead of the hands while they spread from 9 to just outside the
  // shoulders, which makes the rope seem to open as it nears the face.
  const knot = shift(hands, 0, 0, lerp(8, 14, pull));
  return {
    ...standing(body, -4),
    load: phase,
    hand: around(hands, lerp(9, body.sw + 3, pull)),
    elbowPole: mirrored(1, 0.6, -0.4),
    gear: [post(yz(215, 112)), cable(yz(top.y + 12, 106), knot), handle(knot, 6, 'rope')],
  };
};

export const cableCurlPose: PoseGenerator = (phase, body) => {
  const curl = barbellCurlPose(phase, body);
  // Setting x to 0 moves the right hand's point to the midline, giving the bar's centre. This
  // relies on both hands of the curl sharing one height and depth.
  const grip = atX(curl.hand.R, 0);
  // The gear comes after the spread so that it replaces whatever gear the barbell curl supplied.
  return { ...curl, gear: [post(yz(40, 72)), cable(yz(14, 68), grip), handle(grip, body.sw + 3)] };
};

export const tricepPushdownPose: PoseGenerator = (phase, body) => {
  const { up, fwd, shoulders } = uprightTrunk(body, 8);
  // The inner call finds the elbow, one upper arm down the trunk and 4 forward, and the outer one
  // adds the forearm. Phase changes only the forearm's angle, from 40 above level to 70 below, so
  // the elbow stays pinned while the hands travel an arc.
  const grip = along(along(shoulders, up, -body.uarm, fwd, 4), raised(lerp(40, -70, phase)), body.farm);
  return {
    ...standing(body, 8),
    load: phase,
    hand: around(grip, body.sw - 4),
    elbowPole: mirrored(0.15, -0.2, -1),
    gear: [post(yz(222, 44)), cable(yz(212, 38), grip), handle(grip, body.sw - 2)],
  };
};

export const cableCrunchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = leaning(kneelingHeight(body) + body.thigh - 1, 4, lerp(28, 38, phase));
  // The bend grows up the spine: the hips tilt by 10 degrees, the upper trunk by 96 and the head
  // by 105, so the motion reads as a curl and not as a bow from the hips.
  const [upperUp, headUp] = [tiltedUp(lerp(34, 130, phase)), tiltedUp(lerp(40, 145, phase))];
  // The head has to be placed before the hands and the knot, because both are measured from it and
  // so follow the crunch down.
  const { head } = placeNeckAndHead(chestPoint(pelvis, up, upperUp, body), headUp, body);
  const knot = along(head, headUp, 4, forwardOf(headUp), 4);
  return {
    pelvis,
    up,
    upperUp,
    headUp,
    load: phase,
    ankle: mirrored(body.hipW, lyingShinHeight(body), pelvis.z - body.shin + 2),
    toe: mirrored(body.hipW, 5.5, pelvis.z - body.shin - 11),
    kneePole: mirrored(0, -1, 0.3),
    hand: around(along(head, headUp, -2, forwardOf(headUp), 1), body.head + 1),
    elbowPole: mirrored(0.4, -0.6, 0.6),
    gear: [MAT, post(yz(222, 88)), cable(yz(212, 82), knot), handle(knot, 7, 'rope')],
  };
};

export const pallofPressPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(99, 0), AXIS_Y, body);
  // The grip has no sideways offset, so the hands press straight ahead on the midline although the
  // cable comes in from the side. The press stops 4 short of the arm's length in depth.
  const grip = add(shoulders, lerp3(yz(-14, 18), yz(-8, armLength(body) - 4), eased(phase)));
  return {
    pelvis,
    up,
    load: holdLoad(phase, 0.4),
    ...planted(body.stance + 2, 0, 0.2),
    hand: around(grip, 3.5),
    elbowPole: mirrored(1, -0.6, 0),
    gear: [post(vec3(-100, 220, 0)), cable(vec3(-94, shoulders.y - 12, 0), grip), handle(grip, 4)],
  };
};

/** From high at the right to low at the left. */
export const cableWoodchopPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = leaning(98 - 14 * phase, 0, 6 * phase);
  // The grip is measured from the sinking pelvis, so both movements add up: its height goes from
  // 98 + 80 = 178 to 84 + 12 = 96.
  const grip = add(pelvis, lerp3(vec3(-38, 80, 22), vec3(22, 12, 28), eased(phase)));
  return {
    pelvis,
    up,
    twist: lerp(-35, 35, phase),
    load: phase,
    ...planted(body.stance + 6, 0, 0.3),
    hand: around(grip, 3),
    elbowPole: mirrored(0.4, -0.5, -0.2),
    gear: [post(vec3(-92, 214, 12)), cable(vec3(-86, 206, 12), grip), handle(grip, 4, 'rope')],
  };
};
