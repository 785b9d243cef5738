/*
 * Turns a pose, which gives trunk directions and targets for hands and ankles, into the positions
 * of all the joints. The trunk is built first, from pelvis to waist to chest; then each side hangs
 * a leg from the pelvis and an arm from the chest, and two-bone geometry finds the knee and elbow.
 * The result is one flat record that also holds the trunk's directions, and one side can be
 * gathered from it again.
 */
import { ANKLE_HEIGHT, BODY_DIMENSIONS, type Dimensions, LOWER_TRUNK, SOLE_HEIGHT, UPPER_TRUNK } from './dimensions';
import { cosDeg, forwardOf, sinDeg } from './directions';
import type { PoseSpec } from './poseSpec';
import { SIDE_FACTOR, type Side } from './sides';
import {
  AXIS_X,
  along,
  cross,
  direction,
  distance,
  length,
  normalize,
  remainingReach,
  scale,
  shift,
  squareTo,
  type Vec3,
  vec3,
} from './vectors';

type LimbJoint = 'hip' | 'knee' | 'ankle' | 'heel' | 'toe' | 'shoulder' | 'elbow' | 'hand';
type Frame = 'up' | 'fwd' | 'upperUp' | 'upperFwd' | 'headUp' | 'headFwd';

export type Joint = 'pelvis' | 'waist' | 'chest' | 'neck' | 'head' | `${LimbJoint}${Side}`;
export type Skeleton = Readonly<Record<Joint | Frame, Vec3>>;
export type Limbs = Readonly<Record<LimbJoint, Vec3>>;

export function solveSkeleton(pose: PoseSpec, body: Dimensions = BODY_DIMENSIONS): Skeleton {
  const { pelvis, twist = 0, shoulderLift = 0 } = pose;
  const up = normalize(pose.up);
  // A part that the pose leaves out follows the one below it: the chest the pelvis, and the head
  // the chest.
  const upperUp = normalize(pose.upperUp ?? up);
  const headUp = normalize(pose.headUp ?? upperUp);
  const upperFwd = forwardOf(upperUp);
  const waist = along(pelvis, up, LOWER_TRUNK * body.torso);
  const chest = along(waist, upperUp, UPPER_TRUNK * body.torso);
  // With a twist of 30 and a half width of 20, the left shoulder lies 10 behind the chest and the
  // right one 10 in front; the hips stay square.
  const shoulderLine = along(scale(AXIS_X, cosDeg(twist)), upperFwd, -sinDeg(twist));

  const solveSide = (side: Side): Limbs => {
    const hip = shift(pelvis, SIDE_FACTOR[side] * body.hipW, 0, 0);
    // The solved ankle may stop short of the pose's target, so the foot is measured from the
    // solved one.
    const { mid: knee, end: ankle } = solveTwoBone(hip, pose.ankle[side], body.thigh, body.shin, pose.kneePole[side]);
    const toe = pose.toe?.[side];
    // Sole height is used whatever the ankle's height, so a lifted foot needs a toe of its own.
    const heel = toe ? heelOf(knee, ankle, toe) : vec3(ankle.x, SOLE_HEIGHT, ankle.z - 4);
    const shoulder = along(chest, shoulderLine, SIDE_FACTOR[side] * body.sw, upperUp, shoulderLift - 2);
    const { mid: elbow, end: hand } = solveTwoBone(
      shoulder,
      pose.hand[side],
      body.uarm,
      body.farm,
      pose.elbowPole[side],
    );
    return { hip, knee, ankle, heel, toe: toe ?? defaultToe(ankle), shoulder, elbow, hand };
  };
  const { L, R } = { L: solveSide('L'), R: solveSide('R') };

  return {
    up,
    fwd: forwardOf(up),
    upperUp,
    upperFwd,
    headUp,
    headFwd: forwardOf(headUp),
    pelvis,
    waist,
    chest,
    ...placeNeckAndHead(chest, headUp, body),
    hipL: L.hip,
    kneeL: L.knee,
    ankleL: L.ankle,
    heelL: L.heel,
    toeL: L.toe,
    shoulderL: L.shoulder,
    elbowL: L.elbow,
    handL: L.hand,
    hipR: R.hip,
    kneeR: R.knee,
    ankleR: R.ankle,
    heelR: R.heel,
    toeR: R.toe,
    shoulderR: R.shoulder,
    elbowR: R.elbow,
    handR: R.hand,
  };
}

/** A limb never straightens fully: towards a target out of reach it stops short. */
function solveTwoBone(root: Vec3, target: Vec3, first: number, second: number, pole: Vec3): { mid: Vec3; end: Vec3 } {
  // The minimum of 1 keeps the division by `reach` away from zero.
  const reach = Math.min(first + second - 0.3, Math.max(1, distance(root, target)));
  const heading = direction(root, target);
  // The law of cosines gives how far along the heading the middle joint lies: two bones of 40 and
  // a reach of 60 give 30 ahead and about 26.5 to the side.
  const ahead = (first ** 2 - second ** 2 + reach ** 2) / (2 * reach);
  const across = squareTo(heading, pole);
  // A pole in line with the limb picks no side; a limb that hangs straight down then bends towards
  // +z.
  const bend = normalize(length(across) < 1e-4 ? cross(heading, AXIS_X) : across);
  return { mid: along(root, heading, ahead, bend, remainingReach(first, ahead)), end: along(root, heading, reach) };
}

/** As far under the ankle as in a standing foot, so that a foot whose toe is on the floor can be flat. */
function heelOf(knee: Vec3, ankle: Vec3, toe: Vec3): Vec3 {
  // The shin's direction without its part along the foot, which points out through the sole.
  const away = normalize(squareTo(direction(ankle, toe), direction(knee, ankle)));
  return along(ankle, away, ANKLE_HEIGHT - SOLE_HEIGHT);
}

export function placeNeckAndHead(chest: Vec3, headUp: Vec3, body: Dimensions): { neck: Vec3; head: Vec3 } {
  const up = normalize(headUp);
  const neck = along(chest, up, 15);
  return { neck, head: along(neck, up, 0.85 * body.head, forwardOf(up), 2) };
}

/** The toe of a foot that stands flat on the floor. */
export function defaultToe(ankle: Vec3): Vec3 {
  return vec3(ankle.x, SOLE_HEIGHT, ankle.z + 18);
}

export function sideJoints(skeleton: Skeleton, side: Side): Limbs {
  const of = (joint: LimbJoint) => skeleton[`${joint}${side}`];
  return {
    hip: of('hip'),
    knee: of('knee'),
    ankle: of('ankle'),
    heel: of('heel'),
    toe: of('toe'),
    shoulder: of('shoulder'),
    elbow: of('elbow'),
    hand: of('hand'),
  };
}

/** The front of a bone: of one that hangs straight down it is +z. */
export function limbNormal(from: Vec3, to: Vec3): Vec3 {
  return normalize(cross(direction(from, to), AXIS_X));
}
