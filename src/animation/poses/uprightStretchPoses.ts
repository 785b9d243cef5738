/*
 * Builds standing, kneeling and deep squat stretches from a phase and body dimensions. A stretch
 * mostly works by holding the feet or hands at fixed points while the pelvis, trunk or one limb
 * moves a short way, with a higher phase going deeper. The two hip flexor poses share a
 * half-kneeling helper that fixes the rear knee and derives the pelvis height from the thigh. Left
 * is positive x and right negative, and the one-sided poses give L and R separate values.
 */
import {
  ANKLE_HEIGHT,
  type Dimensions,
  FLOOR_GAP,
  legLength,
  SOLE_HEIGHT,
  standingPelvisHeight,
} from '@/animation/figure/dimensions';
import { cosDeg, raised, sinDeg, swung, tiltedUp } from '@/animation/figure/directions';
import { bench, handle, MAT, post, slab } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored, onBothSides } from '@/animation/figure/sides';
import {
  AXIS_X,
  AXIS_Y,
  AXIS_Z,
  along,
  atX,
  lerp,
  lerp3,
  remainingReach,
  shift,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { leaning } from '@/animation/rigs/keyframes';
import {
  chestPoint,
  FRONT_KNEE,
  holdLoad,
  planted,
  shoulderPoint,
  standing,
  trunk,
  uprightTrunk,
} from '@/animation/rigs/stances';

export const legSwingsPose: PoseGenerator = (phase, body) => {
  const { pelvis, shoulders } = uprightTrunk(body);
  // The load is zero at phase 0.25, where the angle is -3 and the leg hangs almost straight, and
  // grows with the swing to either side: about 0.33 at the back and 0.98 at the front.
  const angle = lerp(-28, 72, phase);
  const ankle = along(atX(pelvis, -body.hipW), swung(angle), legLength(body) - 3);
  return {
    pelvis,
    up: tiltedUp(lerp(-4, 6, phase)),
    load: Math.abs(phase - 0.25) * 1.3,
    ankle: { L: vec3(body.hipW, ANKLE_HEIGHT, 0), R: ankle },
    toe: { R: along(ankle, swung(angle), 4, raised(angle), 16) },
    kneePole: mirrored(0, 0, 1),
    hand: around(shoulders, body.sw + 52, -22, 6),
    elbowPole: mirrored(0.2, -1, 0),
    gear: [],
  };
};

export const deepSquatHoldPose: PoseGenerator = (phase, body) => {
  // Even phase 0 is a deep squat. The pelvis sinks from 40 to 30 while the trunk comes up from 26
  // to 16 degrees.
  const { pelvis, up, fwd, shoulders } = trunk(
    lerp3(yz(40, -10), yz(30, -14), phase),
    tiltedUp(lerp(26, 16, phase)),
    body,
  );
  return {
    pelvis,
    up,
    load: holdLoad(phase),
    ...planted(body.stance + 8, 0, 0.7),
    toe: mirrored(body.stance + 13, SOLE_HEIGHT, 17),
    hand: around(along(shoulders, fwd, 24), 3, -16),
    elbowPole: mirrored(1, -0.6, 0.4),
    gear: [],
  };
};

export const kneelingHipFlexorPose: PoseGenerator = (phase, body) => {
  const kneeling = halfKneeling(body, FLOOR_GAP, lerp(-24, -10, phase), 36);
  return {
    ...kneeling,
    up: tiltedUp(lerp(2, -5, phase)),
    load: phase,
    hand: around(kneeling.pelvis, body.hipW + 8, 10, 4),
    elbowPole: mirrored(1, 0, -0.6),
    gear: [MAT],
  };
};

export const hipFlexorStretchPose: PoseGenerator = (phase, body) => {
  const benchY = 22;
  // Only the rear shin is raised to the bench height; the front foot stays on the floor. The bench
  // runs 16 beyond the shin length behind the knee, 2 more than the toe set by halfKneeling.
  const kneeling = halfKneeling(body, benchY, lerp(-26, -12, phase), 34);
  const up = tiltedUp(lerp(2, -4, phase));
  const bar = shift(shoulderPoint(kneeling.pelvis, up, body), 0, -20, 40);
  return {
    ...kneeling,
    up,
    load: phase,
    hand: around(bar, body.sw + 2),
    elbowPole: mirrored(0.4, -1, -0.3),
    gear: [
      bench(12, benchY, KNEE_Z - body.shin - 16, KNEE_Z + 10),
      post(shift(bar, 0, 0, 6)),
      handle(bar, body.sw + 8),
    ],
  };
};

/**
 * Read inside the functions above and below, so it only has to be set before a pose is first
 * called, not before those functions are declared.
 */
const KNEE_Z = -30;

/** The left shin lies at the height `restY`, and the pelvis moves on its circle about that knee. */
function halfKneeling(body: Dimensions, restY: number, pelvisZ: number, frontFootZ: number) {
  // Knee and ankle rest on the surface by their own radii, so their centres differ in height by
  // rKnee - rShin, and the horizontal gap is what the shin has left. Taking off 0.2 keeps that leg
  // just short of full stretch. The pelvis likewise stays one thigh length from the knee: moving
  // from z -24 to -10 takes it from 6 to 20 in front, so it also sinks. With a thigh of 45, say,
  // its height over the knee falls from about 44.6 to 40.3.
  const ankleZ = KNEE_Z - remainingReach(body.shin - 0.2, body.rKnee - body.rShin);
  return {
    pelvis: yz(restY + body.rKnee + remainingReach(body.thigh, pelvisZ - KNEE_Z), pelvisZ),
    ankle: { L: vec3(body.hipW, restY + body.rShin, ankleZ), R: vec3(-body.hipW, ANKLE_HEIGHT, frontFootZ) },
    toe: { L: vec3(body.hipW, restY + 2, KNEE_Z - body.shin - 14) },
    kneePole: { L: yz(-1, 0.2), R: FRONT_KNEE },
  };
}

export const standingQuadStretchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = leaning(98, 3 * phase, 4 * phase);
  // The right toe and hand are offsets from this ankle, so the grip stays on the foot as it is
  // drawn up. The left hand is placed from an untilted trunk, which keeps it from swinging with
  // the lean.
  const held = lerp3(vec3(-12, 103, -17), vec3(-12, 108, -14), phase);
  return {
    pelvis,
    up,
    load: holdLoad(phase),
    ankle: { L: vec3(body.hipW, ANKLE_HEIGHT, 0), R: held },
    toe: { R: shift(held, 0, 13, -8) },
    kneePole: { L: AXIS_Z, R: yz(-1, 0.1) },
    hand: { L: shift(shoulderPoint(pelvis, AXIS_Y, body), body.sw + 46, -20, 8), R: shift(held, -4, -2, -6) },
    elbowPole: { L: vec3(0.3, -1, 0), R: vec3(-0.3, 0, -1) },
    gear: [],
  };
};

const splitStance = (body: Dimensions, frontZ: number, rearZ: number) => ({
  L: vec3(body.hipW, ANKLE_HEIGHT, rearZ),
  R: vec3(-body.hipW, ANKLE_HEIGHT, frontZ),
});

/**
 * Feet and hands do not move; the stretch comes from the pelvis travelling forward and the lean
 * growing to 22 degrees. The hands' z of 64 is set 6 in front of the wall slab at 70, so shift
 * both together.
 */
export const calfWallStretchPose: PoseGenerator = (phase, body) => ({
  ...leaning(92, lerp(-2, 10, phase), lerp(12, 22, phase)),
  load: phase,
  ankle: splitStance(body, 30, -38),
  kneePole: { L: AXIS_Z, R: FRONT_KNEE },
  hand: mirrored(body.sw + 2, 140, 64),
  elbowPole: mirrored(0.6, -1, 0),
  gear: [slab(yz(230, 70), yz(0, 70), 6, 60)],
});

export const doorwayChestStretchPose: PoseGenerator = (phase, body) => {
  // The trunk moves 12 forward while the hands stay at z -8 by the posts, leaving the arms behind
  // the chest.
  const { pelvis, up, shoulders } = trunk(yz(standingPelvisHeight(body), 12 * phase), tiltedUp(2), body);
  return {
    pelvis,
    up,
    load: phase,
    ankle: splitStance(body, 22, -10),
    kneePole: mirrored(0, 0, 1),
    hand: mirrored(body.sw + 30, shoulders.y + 30, -8),
    elbowPole: mirrored(1, -0.3, 0),
    gear: onBothSides((side) => [post(vec3(side * 54, 215, -12))]),
  };
};

/**
 * The left hand reaches across to the right side and stays there. The right one slides 10 down and
 * 6 back behind the head, with its elbow pointing up.
 */
export const overheadTricepsStretchPose: PoseGenerator = (phase, body) => ({
  ...standing(body),
  load: phase,
  hand: { L: vec3(-14, 190, 2), R: lerp3(vec3(-2, 176, -6), vec3(-2, 166, -12), phase) },
  elbowPole: { L: vec3(0.5, 0.2, 1), R: vec3(-0.2, 1, 0.1) },
  gear: [],
});

export const crossBodyShoulderPose: PoseGenerator = (phase, body) => ({
  ...standing(body),
  load: phase,
  hand: { L: vec3(6 * phase, 146, 22), R: vec3(lerp(24, 36, phase), 148, 22) },
  elbowPole: { L: vec3(0.4, -1, 0.5), R: yz(0.2, 1) },
  gear: [],
});

export const standingSideBendPose: PoseGenerator = (phase, body) => {
  const stood = standing(body);
  // A unit direction tipped towards the right, the negative x side.
  const toRight = (degrees: number) => vec3(-sinDeg(degrees), cosDeg(degrees), 0);
  const bend = 22 * phase;
  // The bend is spread along the spine: at phase 1 the lower trunk tips 11 degrees, the upper
  // trunk 22 and the raised left arm 1.8 times that, 39.6, which gives one continuous curve. The
  // arm starts from a shoulder computed on the bent trunk, so it stays attached.
  const [up, upperUp] = [toRight(bend / 2), toRight(bend)];
  const shoulder = along(chestPoint(stood.pelvis, up, upperUp, body), AXIS_X, body.sw, upperUp, -2);
  return {
    ...stood,
    up,
    upperUp,
    load: phase,
    hand: { L: along(shoulder, toRight(1.8 * bend), 58, AXIS_Z, 2), R: shift(stood.pelvis, -body.hipW - 16, -2, 6) },
    elbowPole: { L: AXIS_X, R: vec3(-1, 0, -0.3) },
    gear: [],
  };
};
