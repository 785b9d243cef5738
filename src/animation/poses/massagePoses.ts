/*
 * Turns a phase from 0 to 1 and a set of body dimensions into a self-massage pose on a roller or a
 * small ball. In nearly every pose the tool stays put while the pelvis slides over it, and
 * whatever must travel along is computed from the pelvis or the trunk. Shared helpers build the
 * seated and the face-down support, and the poses spread their result and add legs and gear. The
 * effort follows one curve throughout: 0.6 at both ends of a pass and 1 halfway. L is on the
 * positive x side, and in the two side-lying poses x, not y, is the height above the floor.
 */
import {
  ANKLE_HEIGHT,
  type Dimensions,
  FLOOR_GAP,
  SOLE_HEIGHT,
  standingPelvisHeight,
} from '@/animation/figure/dimensions';
import { cosDeg, sinDeg, supine, tiltedUp } from '@/animation/figure/directions';
import { ball, MAT, pad, slab } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { around, mirrored, shiftBoth } from '@/animation/figure/sides';
import { placeNeckAndHead } from '@/animation/figure/skeleton';
import { AXIS_X, AXIS_Y, lerp, remainingReach, shift, type Vec3, vec3, yz } from '@/animation/figure/vectors';
import { forearmsOnFloor, kneesUp, onRightForearm, planted, trunk } from '@/animation/rigs/stances';

const ROLLER = { r: 7.5, w: 22 };
const SMALL_BALL_RADIUS = 5;

/**
 * The centre is one radius above the floor, so the roller rests on y = 0 whatever z it is given.
 */
const roller = (z: number) => pad(yz(ROLLER.r, z), ROLLER.r, ROLLER.w);
/** A roller that does not lie across the figure is shown by its end. */
const rollerEnd = (centre: Vec3) => ball(centre, ROLLER.r);

/** The pressure is greatest in the middle of a pass. */
const pressure = (phase: number) => 0.6 + 0.4 * Math.sin(Math.PI * phase);

/** Seated and leaning back on the hands. */
function proppedBehind(phase: number, body: Dimensions, y: number, z: number) {
  // The hands are placed from the top of the trunk, so they slide along with the pelvis and the
  // lean stays the same through the pass.
  const { pelvis, up, top } = trunk(yz(y, z), tiltedUp(-55), body);
  return {
    pelvis,
    up,
    load: pressure(phase),
    hand: mirrored(body.sw + 4, 8, top.z + 4),
    elbowPole: mirrored(0.3, 0, -1),
  };
}

function rollerPose(
  phase: number,
  pelvisY: number,
  pelvisZ: number,
  ankleY: number,
  rollerZ: number,
  body: Dimensions,
): PoseSpec {
  // The ankles keep 94 ahead of the pelvis, so the straight legs travel as one piece over a roller
  // that stands still. For the hamstrings the pelvis goes from -14 to 12 with the roller at 30, so
  // the contact moves from 44 to 18 in front of the hips.
  const ankle = mirrored(8, ankleY, pelvisZ + 94);
  return {
    ...proppedBehind(phase, body, pelvisY, pelvisZ),
    ankle,
    toe: shiftBoth(ankle, 14, 6),
    kneePole: mirrored(0, 1, 0),
    gear: [MAT, roller(rollerZ)],
  };
}

export const mfrCalvesPose: PoseGenerator = (phase, body) => rollerPose(phase, 28, lerp(14, -8, phase), 22, 72, body);

export const mfrHamstringsPose: PoseGenerator = (phase, body) =>
  rollerPose(phase, 30, lerp(-14, 12, phase), 14, 30, body);

/** The right ankle lies over the left knee. */
function figureFour(body: Dimensions, crossedY: number) {
  // These are fixed points, not offsets from the pelvis: the left foot stays planted and the
  // crossed ankle stays in place while the hips roll beneath them.
  return {
    ankle: { L: vec3(body.hipW, ANKLE_HEIGHT, 40), R: vec3(6, crossedY, 20) },
    toe: { R: vec3(18, crossedY + 4, 26) },
    kneePole: { L: vec3(0.1, 1, 0.4), R: vec3(-1, 0.4, 0.5) },
  };
}

export const mfrGlutesPose: PoseGenerator = (phase, body) => ({
  ...proppedBehind(phase, body, 27, lerp(-6, 8, phase)),
  ...figureFour(body, 56),
  gear: [MAT, roller(0)],
});

/**
 * The ball's centre is at height 5, its own radius, so it lies on the floor. It sits under the
 * right hip, on the side of the crossed leg.
 */
export const mfrPiriformisBallPose: PoseGenerator = (phase, body) => ({
  ...proppedBehind(phase, body, 22, lerp(-6, 6, phase)),
  ...figureFour(body, 52),
  gear: [MAT, ball(vec3(-body.hipW - 2, 5, 2), SMALL_BALL_RADIUS)],
});

/** Face down with the elbows under the shoulders. */
function onForearms(phase: number, body: Dimensions, hips: Vec3) {
  // With the elbows on the floor, the shoulder height is the floor gap, the arm's radius and the
  // upper arm together. Subtracting the hip height gives the trunk's climb, and remainingReach
  // gives the horizontal part that belongs to it. Hips at 14 instead of 28 therefore make the
  // climb 14 greater and the trunk steeper.
  const rise = FLOOR_GAP + body.rArm + body.uarm - hips.y;
  const { pelvis, up, shoulders } = trunk(hips, yz(rise, remainingReach(body.torso - 2, rise)), body);
  return { pelvis, up, load: pressure(phase), ...forearmsOnFloor(shoulders, body) };
}

export const mfrQuadsPose: PoseGenerator = (phase, body) => {
  // Hips, ankles and toes all move by this z, while the roller stays at -28. The contact runs from
  // 24 to 48 behind the hips, down the thighs.
  const z = lerp(-4, 20, phase);
  return {
    ...onForearms(phase, body, yz(28, z)),
    ankle: mirrored(8, 18, z - 91),
    toe: mirrored(8, 10, z - 104),
    kneePole: mirrored(0, -1, 0),
    gear: [MAT, roller(-28)],
  };
};

export const mfrAdductorsPose: PoseGenerator = (phase, body) => {
  // The pass is sideways here. The hips and the left leg shift by x, but the right ankle is fixed,
  // so the right thigh moves across the roller's end.
  const x = lerp(8, -4, phase);
  return {
    ...onForearms(phase, body, vec3(x, 14, 0)),
    ankle: { L: vec3(x + 8, 8, -96), R: vec3(-52, 12, -24) },
    toe: { L: vec3(x + 8, 4, -110), R: vec3(-56, 6, -36) },
    kneePole: { L: yz(-1, 0), R: vec3(-1, 0.2, 0.6) },
    gear: [MAT, rollerEnd(vec3(-30, ROLLER.r, 10))],
  };
};

export const mfrItBandPose: PoseGenerator = (phase, body) => {
  // The figure lies along y with x as its height, and a tilt of 18 degrees lifts the shoulders
  // above the hips. The pass therefore runs along y, from 100 to 120.
  const { pelvis, up, shoulders } = trunk(vec3(38, lerp(100, 120, phase), 0), vec3(sinDeg(18), cosDeg(18), 0), body);
  // The right hip is body.hipW below the pelvis. With the ankle at height 12, remainingReach finds
  // how far along y it must lie for the leg to span 95.
  const lower = vec3(12, pelvis.y - remainingReach(95, pelvis.x - body.hipW - 12), 0);
  const crossed = vec3(9, pelvis.y - 50, 30);
  const propped = onRightForearm(shoulders, body);
  return {
    pelvis,
    up,
    load: pressure(phase),
    ankle: { L: crossed, R: lower },
    toe: { L: shift(crossed, -4, 0, 16), R: shift(lower, 0, -2, 16) },
    kneePole: mirrored(0, 0, 1),
    hand: { L: shift(pelvis, 16, 12, 14), R: propped.hand },
    elbowPole: { L: AXIS_X, R: propped.elbowPole },
    gear: [rollerEnd(vec3(ROLLER.r, 68, 0))],
  };
};

export const mfrLatsPose: PoseGenerator = (phase, body) => {
  // Ankles and hands are offsets from this trunk, so the whole figure slides by 10 over a roller
  // fixed at y = 160.
  const { pelvis, up, shoulders } = trunk(vec3(25, lerp(110, 120, phase), 0), vec3(0.3, 0.954, 0), body);
  const ankle = { L: vec3(22, pelvis.y - 86, 14), R: vec3(12, pelvis.y - 88, 8) };
  return {
    pelvis,
    up,
    load: pressure(phase),
    ankle,
    toe: shiftBoth(ankle, -2, 16),
    kneePole: mirrored(0, 0, 1),
    hand: { L: shift(pelvis, 22, 18, 8), R: shift(shoulders, -body.sw - 15, 58, 4) },
    elbowPole: mirrored(1, 0, 0),
    gear: [rollerEnd(vec3(ROLLER.r, 160, 0))],
  };
};

export const mfrThoracicPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(yz(30, 12 * phase), yz(0.02, -1), body);
  // The same head direction goes into the pose and into placeNeckAndHead. If they differed, the
  // hands would close around a place where the head is not drawn.
  const headUp = supine(20);
  return {
    pelvis,
    up,
    headUp,
    load: pressure(phase),
    ...kneesUp(12, pelvis.z + 42),
    hand: around(placeNeckAndHead(top, headUp, body).head, body.head + 2, 0, 2),
    elbowPole: mirrored(1, 0.3, 0),
    gear: [MAT, roller(-44)],
  };
};

export const mfrChestBallPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top } = trunk(vec3(lerp(-6, 6, phase), standingPelvisHeight(body), -2), tiltedUp(8), body);
  // The wall is set from the front of the chest with a gap of 6. The ball is 10 across and touches
  // the wall, so it presses 4 into the chest.
  const wallZ = top.z + body.chestF + 6;
  return {
    pelvis,
    up,
    load: pressure(phase),
    ...planted(body.stance, -14),
    hand: { L: vec3(40, top.y - 8, wallZ - 4), R: vec3(-60, top.y - 8, wallZ - 4) },
    elbowPole: mirrored(0.3, -1, 0),
    gear: [slab(yz(230, wallZ), yz(0, wallZ), 6, 70), ball(vec3(-14, top.y - 6, wallZ - 5), SMALL_BALL_RADIUS)],
  };
};

export const mfrFootBallPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(100, 2), AXIS_Y, body);
  // Subtracting this value slides the right foot backwards: its toe goes from z = 30 to 14 and its
  // ankle from 12 to -4, over a ball at z = 10. Both are raised by the ball's full height, which
  // keeps the sole level.
  const back = lerp(-6, 10, phase);
  const ballTop = 2 * SMALL_BALL_RADIUS;
  return {
    pelvis,
    up,
    load: pressure(phase),
    ankle: { L: vec3(body.hipW, ANKLE_HEIGHT, 0), R: vec3(-body.hipW, ballTop + ANKLE_HEIGHT, 6 - back) },
    toe: { R: vec3(-body.hipW, ballTop + SOLE_HEIGHT, 24 - back) },
    kneePole: mirrored(0, 0, 1),
    hand: around(shoulders, body.sw + 5, -57, 3),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [ball(vec3(-body.hipW, 5, 10), SMALL_BALL_RADIUS)],
  };
};

export const mfrTrapsBallPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top, shoulders } = trunk(yz(lerp(98, 86, phase), -6), tiltedUp(-6), body);
  // Wall and ball are both derived from the top of the trunk. As the hips sink from 98 to 86 the
  // ball goes down with them and keeps its place on the back.
  const wallZ = top.z - body.backU - 7;
  return {
    pelvis,
    up,
    load: pressure(phase),
    ...planted(body.stance, 22),
    hand: around(shoulders, body.sw + 4, -56, 4),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [slab(yz(0, wallZ), yz(230, wallZ), 6, 70), ball(vec3(-14, top.y - 8, wallZ + 5), SMALL_BALL_RADIUS)],
  };
};
