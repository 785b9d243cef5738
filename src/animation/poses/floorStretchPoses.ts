/*
 * Builds one frame of a floor stretch from a phase and, where limb lengths matter, the body's
 * dimensions. Pelvis and trunk are fixed first; hands, feet and gear are then derived from them or
 * pinned to floor coordinates, and the pole vectors say which way knees and elbows bend. Two poses
 * rework the all-fours pose of birdDogPose, two kneeling ones share their shins and two lying ones
 * share a raised leg. Here y is height, z runs along the body and the left side has positive x.
 */
import { ANKLE_HEIGHT, type Dimensions, legLength, PALM_HEIGHT, SOLE_HEIGHT } from '@/animation/figure/dimensions';
import { cosDeg, raised, sinDeg, supine, tiltedUp, toDegrees } from '@/animation/figure/directions';
import { beam, bench, MAT, pad, tautRope } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import { AXIS_Y, along, atX, eased, lerp, lerp3, shift, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { leaning } from '@/animation/rigs/keyframes';
import { chestPoint, FRONT_KNEE, holdLoad, kneelingHeight, lyingShinHeight, trunk } from '@/animation/rigs/stances';
import { birdDogPose } from './corePoses';

/**
 * The left hand stays planted while the right leaves the floor and ends 56 above the shoulders.
 * Twist and hand share one easing, so the arm opens together with the chest.
 */
export const worldsGreatestStretchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(44, 0), tiltedUp(lerp(70, 60, phase)), body);
  return {
    pelvis,
    up,
    twist: -55 * eased(phase),
    load: phase,
    ankle: { L: vec3(12, 17, -78), R: vec3(-12, ANKLE_HEIGHT, 48) },
    toe: { L: vec3(12, SOLE_HEIGHT, -82) },
    kneePole: { L: yz(-1, 0.2), R: FRONT_KNEE },
    hand: {
      L: vec3(8, PALM_HEIGHT, 50),
      R: lerp3(vec3(-6, PALM_HEIGHT, 50), shift(shoulders, -14, 56, -4), eased(phase)),
    },
    elbowPole: { L: vec3(0.3, 0, -1), R: vec3(-0.4, 0, -1) },
    gear: [MAT],
  };
};

/** From the hollow back of the cow to the round one of the cat. */
export const catCowPose: PoseGenerator = (phase, body) => {
  // Phase 0 of the bird dog serves as the still base. The load is a V: 0.72 at phase 0, nothing at
  // 0.45 and 0.88 at phase 1.
  const allFours = birdDogPose(0, body);
  const slope = toDegrees(Math.atan2(allFours.up.y, allFours.up.z));
  // At phase 0 the lower trunk points along slope - 10 and the upper along slope + 10, so the back
  // sags. At phase 1 they are slope + 12 and slope - 12, and it arches.
  const hump = lerp(-10, 12, phase);
  const [up, upperUp] = [raised(slope + hump), raised(slope - hump)];
  // Found again from the bent spine, because the hands take their z from here and must stay under
  // the shoulders while the back changes shape.
  const shoulders = along(chestPoint(allFours.pelvis, up, upperUp, body), upperUp, -2);
  return {
    ...allFours,
    up,
    upperUp,
    headUp: raised(lerp(40, -55, phase)),
    load: Math.abs(phase - 0.45) * 1.6,
    hand: mirrored(body.sw - 2, 8, shoulders.z),
  };
};

export const thoracicRotationPose: PoseGenerator = (phase, body) => {
  const allFours = birdDogPose(0, body);
  // The trunk direction does not depend on phase, so this is a fixed point. The right hand moves
  // from 4 below it to 10 above, while its elbow pole turns from down to up.
  const { top } = trunk(allFours.pelvis, allFours.up, body);
  return {
    ...allFours,
    twist: -55 * eased(phase),
    headUp: raised(lerp(-30, 30, phase)),
    load: phase,
    hand: { L: allFours.hand.L, R: shift(top, -6, lerp(-4, 10, phase), 12) },
    elbowPole: { L: vec3(0.3, 0, -1), R: vec3(-1, lerp(-1, 1, phase), 0) },
  };
};

export const hip9090Pose: PoseGenerator = (phase, body) => {
  // Both knees get the same pole, so they fall to the same side: towards negative x at -65,
  // straight up at 0 when phase is 0.5, towards positive x at 65. The load is 1 at either end and
  // 0 in the middle.
  const angle = lerp(-65, 65, phase);
  return {
    ...leaning(13.5, 0, -25),
    load: Math.abs(phase - 0.5) * 2,
    ankle: mirrored(26, ANKLE_HEIGHT, 36),
    kneePole: around(vec3(sinDeg(angle), cosDeg(angle), 0.2), 0),
    hand: mirrored(body.sw + 4, 8, -26),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [MAT],
  };
};

/**
 * The ankle z of -44 must match the one in sittingBack, which puts the knees one shin length ahead
 * of it. Change one alone and the thighs no longer start where the shins end.
 */
const shinsOnFloor = (body: Dimensions) => ({
  ankle: mirrored(8, lyingShinHeight(body), -44),
  toe: mirrored(8, 4.5, -58),
});

/** The pelvis of someone on those shins whose thighs lean back by `angle`. */
const sittingBack = (angle: number, body: Dimensions) =>
  along(yz(kneelingHeight(body), body.shin - 44), tiltedUp(-angle), body.thigh);

export const childsPosePose: PoseGenerator = (phase, body) => {
  // Past 90 degrees the trunk points below level, so by phase 1 the chest has sunk lower than the
  // hips while the thighs fold further back.
  const { pelvis, up, top } = trunk(sittingBack(lerp(67, 74, phase), body), tiltedUp(lerp(88, 96, phase)), body);
  return {
    pelvis,
    up,
    load: holdLoad(phase),
    ...shinsOnFloor(body),
    kneePole: mirrored(0, -0.4, 1),
    hand: mirrored(body.sw - 2, 8, top.z + 50),
    elbowPole: mirrored(0.2, 1, 0),
    gear: [MAT],
  };
};

export const latPrayerStretchPose: PoseGenerator = (phase, body) => ({
  pelvis: sittingBack(lerp(15, 30, phase), body),
  up: tiltedUp(lerp(74, 86, phase)),
  load: phase,
  ...shinsOnFloor(body),
  kneePole: mirrored(0, -0.5, 1),
  hand: mirrored(6, 80, 70),
  elbowPole: mirrored(0.1, -1, 1),
  gear: [MAT, bench(16, 44, 54, 110)],
});

export const cobraPose: PoseGenerator = (phase, body) => {
  const rise = lerp(8, 38, phase);
  // The lean grows up the spine, which makes it a curve: at phase 1 the lower trunk is at 38, the
  // upper at 54 and the head at 68 degrees.
  const [pelvis, up, upperUp] = [yz(12, 0), raised(rise), raised(rise + 16)];
  return {
    pelvis,
    up,
    upperUp,
    headUp: raised(rise + 30),
    load: phase,
    ankle: mirrored(8, 8, -96),
    toe: mirrored(8, 4, -110),
    kneePole: mirrored(0, -1, 0),
    hand: mirrored(body.sw + 4, 8, chestPoint(pelvis, up, upperUp, body).z - 4),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [MAT],
  };
};

export const downwardDogPose: PoseGenerator = (phase, body) => {
  // The trunk direction has a negative y, so the shoulders hang below the pelvis. The toes keep
  // their height while the ankles sink from 16 to ANKLE_HEIGHT, which lowers the heels.
  const { pelvis, up, shoulders } = trunk(yz(94, lerp(-12, -18, phase)), yz(-0.62, 0.79), body);
  return {
    pelvis,
    up,
    load: holdLoad(phase),
    ankle: mirrored(8, lerp(16, ANKLE_HEIGHT, phase), -60),
    toe: mirrored(8, SOLE_HEIGHT, -44),
    kneePole: mirrored(0, 0, 1),
    hand: mirrored(body.sw + 2, 8, shoulders.z + 28),
    elbowPole: mirrored(0.3, 1, 0),
    gear: [MAT],
  };
};

export const seatedForwardFoldPose: PoseGenerator = (phase) => ({
  ...leaning(13.5, 0, lerp(22, 68, phase)),
  headUp: tiltedUp(lerp(22, 78, phase)),
  load: phase,
  ankle: mirrored(8, 8, 95),
  toe: mirrored(8, 22, 101),
  kneePole: mirrored(0, 1, 0),
  hand: mirrored(11, 13, lerp(46, 90, phase)),
  elbowPole: mirrored(0.5, 1, 0),
  gear: [MAT],
});

/** Lying on the back, the right leg raised straight with its toes drawn towards the face. */
function raisedLeg(pelvis: Vec3, angle: number, reach: number, body: Dimensions) {
  // The two directions are perpendicular. At 90 degrees the leg points straight up and its front
  // faces negative z, where the head lies, so the toes lean towards the face.
  const [leg, front] = [raised(angle), raised(angle + 90)];
  // Measures from the right hip along the leg, then out from its front; a negative second value
  // lands behind it. Callers get this function back so that strap and pad follow the leg's angle.
  const onLeg = (far: number, before = 0) => along(atX(pelvis, -body.hipW), leg, far, front, before);
  return { ankle: onLeg(reach), toe: onLeg(reach + 4, 14), kneePole: { L: AXIS_Y, R: front }, onLeg };
}

export const supineHamstringStrapPose: PoseGenerator = (phase, body) => {
  const pelvis = yz(13, 0);
  const { ankle, toe, kneePole, onLeg } = raisedLeg(pelvis, lerp(55, 85, phase), legLength(body) - 1, body);
  // Hands and rope both start from this point, so they have to share it. The rope's other end lies
  // 5 beyond the leg's length, past the ankle at 1 short of it.
  const grip = yz(lerp(48, 56, phase), -30);
  return {
    pelvis,
    up: supine(2),
    load: phase,
    ankle: { L: vec3(body.hipW, 8, 92), R: ankle },
    toe: { L: vec3(body.hipW, 22, 98), R: toe },
    kneePole,
    hand: around(grip, 6),
    elbowPole: mirrored(1, 0, -0.3),
    gear: [MAT, tautRope(grip, onLeg(legLength(body) + 5))],
  };
};

export const hamstringStretchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(yz(52, 0), yz(0.02, -1), body);
  const leg = legLength(body);
  const { ankle, toe, kneePole, onLeg } = raisedLeg(pelvis, lerp(50, 84, phase), leg - 0.32, body);
  // The minus sign puts the pad behind the calf, its centre 5 beyond the calf's radius.
  const calfPad = onLeg(leg - 12, -(body.rCalf + 5));
  return {
    pelvis,
    up,
    headUp: yz(0, -1),
    load: phase,
    ankle: { L: vec3(body.hipW, 42 + body.rShin, leg - 2), R: ankle },
    toe: { L: vec3(body.hipW, 56, leg + 10), R: toe },
    kneePole,
    hand: mirrored(body.sw + 6, 47, top.z + 55),
    elbowPole: mirrored(1, 0.3, 0),
    gear: [bench(16, 40, top.z - 30, leg + 6), beam(yz(40, 4), calfPad), pad(calfPad, 6, 12)],
  };
};

/**
 * The left leg reaches straight back, while the right ankle has a positive x: it crosses the
 * midline, and the right knee points outward.
 */
export const pigeonPosePose: PoseGenerator = (phase, body) => ({
  ...leaning(22, 0, lerp(45, 80, phase)),
  load: phase,
  ankle: { L: vec3(body.hipW, 8, -95), R: vec3(12, 9, 26) },
  toe: { L: vec3(body.hipW, 4, -109), R: vec3(24, 6, 22) },
  kneePole: { L: yz(-1, 0), R: vec3(-1, 0, 0.6) },
  hand: mirrored(body.sw + 2, 8, lerp(62, 110, phase)),
  elbowPole: mirrored(0.3, 1, 0),
  gear: [MAT],
});

export const butterflyStretchPose: PoseGenerator = (phase) => ({
  ...leaning(13.5, 0, lerp(15, 45, phase)),
  load: phase,
  ankle: mirrored(6, 10, 30),
  toe: mirrored(3, 6, 44),
  kneePole: mirrored(1, lerp(0.4, 0.1, phase), 0),
  hand: mirrored(8, 14, 36),
  elbowPole: mirrored(1, 0, 0),
  gear: [MAT],
});

export const frogStretchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(yz(22, lerp(-4, -20, phase)), tiltedUp(74), body);
  return {
    pelvis,
    up,
    load: phase,
    ankle: mirrored(40, 8, -44),
    toe: mirrored(44, 4, -58),
    kneePole: mirrored(1, -0.3, 0.6),
    hand: mirrored(18, 8, top.z + 28),
    elbowPole: mirrored(0.3, -1, 0),
    gear: [MAT],
  };
};

export const supineTwistPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(yz(13, 0), supine(2), body);
  // The knees tip by up to 70 degrees, from a pole of (0, 1, 0.2) to about (-0.94, 0.34, 0.2). The
  // ankles use the same eased value, so knees and feet arrive together; trunk and hands stay
  // still.
  const drop = eased(phase);
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(lerp3(yz(ANKLE_HEIGHT, 40), vec3(-24, 10, 38), drop), 6),
    kneePole: around(vec3(-sinDeg(70 * drop), cosDeg(70 * drop), 0.2), 0),
    hand: mirrored(body.sw + 56, 7, top.z + 2),
    elbowPole: mirrored(0.2, 1, 0),
    gear: [MAT],
  };
};
