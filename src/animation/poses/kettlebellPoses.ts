/*
 * Produces frames of kettlebell and dumbbell lifts and of loaded carries. A lift first settles
 * pelvis and trunk, then sets the hand from the shoulder and the bell from the hand, so the three
 * stay joined at any phase. The swing and the snatches share one hinge, the carries share one
 * walk, and some poses simply reuse another with a different hand or piece of gear. The get-up is
 * mixed from keys instead and gets its loaded hand afterwards.
 */
import {
  ANKLE_HEIGHT,
  armLength,
  type Dimensions,
  PALM_HEIGHT,
  SOLE_HEIGHT,
  standingPelvisHeight,
} from '@/animation/figure/dimensions';
import { raised, TURN, tiltedUp } from '@/animation/figure/directions';
import { dumbbells, kettlebell } from '@/animation/figure/gear';
import type { PoseGenerator, PoseSpec } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import { solveSkeleton } from '@/animation/figure/skeleton';
import {
  AXIS_X,
  AXIS_Y,
  AXIS_Z,
  along,
  atX,
  lerp,
  lerp3,
  ORIGIN,
  remainingReach,
  shift,
  smoothStep,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import { bob, gaitFeet } from '@/animation/rigs/gait';
import { kettlebellRack } from '@/animation/rigs/holds';
import { keyframes, mixDeep } from '@/animation/rigs/keyframes';
import { legChain, planted, shoulderPoint, trunk } from '@/animation/rigs/stances';

/** From the bell at chest height to the hike between the legs. */
export const kettlebellSwingPose: PoseGenerator = (phase, body) => {
  const { hinged, shoulders } = hiking(phase, body, 40, 66);
  // Angles are taken from straight ahead: -4 is nearly level, -90 straight down, and -118 reaches
  // back between the legs.
  const arms = raised(lerp(-4, -118, phase));
  // The bell lies 13 further along the same direction, so it stays in line with the arms
  // throughout the swing.
  const grip = along(shoulders, arms, armLength(body) - 1.5);
  return {
    ...hinged,
    load: phase,
    hand: around(grip, 4),
    elbowPole: mirrored(0.3, 0, -1),
    gear: [kettlebell(along(grip, arms, 13), grip)],
  };
};

/** From the lockout to the hike. The elbow gives at chest height, where the bell turns over the hand. */
export const kbSnatchPose: PoseGenerator = (phase, body) => {
  const { hinged, top, shoulders } = hiking(phase, body, 36, 60);
  // From straight up at 90, through level at 0, to 28 degrees behind straight down.
  const angle = lerp(90, -118, phase);
  // A bell curve around 35 degrees, which falls at a phase of about 0.26. It is 1 there, 0.37 at
  // 22 degrees to either side and close to 0 at the lockout, so the arm is nearly straight
  // overhead.
  const give = Math.exp(-(((angle - 35) / 22) ** 2));
  const inward = 16 * phase;
  // The hand drifts up to 16 towards the midline. That sideways part is taken out of the arm's
  // reach before the rest is laid along the angle, or the hand would end up further away than the
  // arm can stretch.
  const hand = along(
    atX(shoulders, inward - body.sw),
    raised(angle),
    remainingReach(armLength(body) - 0.6 - 22 * give, inward),
  );
  // Below 45 degrees the bell hangs in line beyond the hand; above 80 it rests behind the forearm.
  // Between the two it slides over.
  const bell = lerp3(along(hand, raised(angle), 13), shift(hand, 0, -2, -10), smoothStep(45, 80, angle));
  // The turnover counts as effort as well: at 35 degrees the load is 0.8, though the phase is only
  // about 0.26.
  return {
    ...hinged,
    load: Math.max(phase, 0.8 * give),
    hand: { L: shift(top, body.sw + 14, -44, 6), R: hand },
    elbowPole: { L: vec3(1, 0, -0.3), R: vec3(-0.8, 0.2, -0.4) },
    gear: [kettlebell(bell, hand)],
  };
};

export const dbSnatchPose: PoseGenerator = (phase, body) => ({
  ...kbSnatchPose(phase, body),
  gear: [dumbbells(AXIS_X, 'R')],
});

function hiking(phase: number, body: Dimensions, thighAngle: number, lean: number) {
  // At phase 0 shins and thighs both lean 4 degrees and the trunk is upright. The two parameters
  // set how deep the hinge goes at phase 1.
  const hips = legChain(0, lerp(4, 12, phase), lerp(4, thighAngle, phase), body).pelvis;
  const { pelvis, up, top, shoulders } = trunk(hips, tiltedUp(lean * phase), body);
  return { hinged: { pelvis, up, ...planted(body.stance + 5, 0, 0.35) }, top, shoulders };
}

/** From the lockout to the rack, then the dip. */
export const kbCleanJerkPose: PoseGenerator = (phase, body) => {
  // The dip starts at the moment the lowering ends, so the legs do not bend before the bell is
  // racked.
  const [lowering, dip] = [smoothStep(0, 0.45, phase), smoothStep(0.45, 1, phase)];
  const { pelvis, up, top, shoulders } = trunk(yz(standingPelvisHeight(body) - 13 * dip, -4 * dip), AXIS_Y, body);
  const shoulder = atX(shoulders, -body.sw);
  const overhead = shift(shoulder, 2, armLength(body) - 0.8, 2);
  // Both ends need the same shape, a hand and a bell, so that they are blended as a pair and the
  // grip holds on the way.
  const { hand, bell } = mixDeep(
    { hand: overhead, bell: shift(overhead, 0, -2, -10) },
    kettlebellRack(shoulder),
    lowering,
  );
  // The load falls from 0.5 at the lockout to 0 at phase 0.45, then climbs to 1 with the dip. The
  // elbow pole turns from sideways to straight down as the bell comes to the rack.
  return {
    pelvis,
    up,
    load: Math.max(dip, 0.5 * (1 - lowering)),
    ...planted(body.stance + 2, 0, 0.3),
    hand: { L: shift(top, body.sw + 18, -40, 8), R: hand },
    elbowPole: { L: vec3(1, 0, -0.3), R: vec3(-lerp(0.6, 0.1, lowering), -lowering, 0.2) },
    gear: [kettlebell(bell, hand)],
  };
};

export const turkishGetUpPose: PoseGenerator = (phase, body) => {
  // The right foot is flat on the floor in all three leg settings and differs only in z; the left
  // leg does the travelling.
  const feet = (ankle: Vec3, toe: Vec3, z: number, kneePole: Vec3) => ({
    ankle: { L: ankle, R: vec3(-12, ANKLE_HEIGHT, z) },
    toe: { L: toe, R: vec3(-12, SOLE_HEIGHT, z + 18) },
    kneePole: { L: kneePole, R: vec3(-0.2, 1, 0.3) },
  });
  const lying = feet(vec3(16, 8, 92), vec3(16, 22, 97), 42, yz(1, 0.3));
  const kneeling = feet(vec3(12, 8, -44), vec3(12, 5.5, -57), 48, yz(-1, 0.2));
  const stood = feet(vec3(12, ANKLE_HEIGHT, 40), vec3(12, SOLE_HEIGHT, 58), 46, yz(1, 0.3));
  const onFloor = (z: number) => vec3(body.sw + 12, PALM_HEIGHT, z);
  // The right hand is placed after the mixing: it stays over its shoulder between the keys too.
  const key = (pelvis: Vec3, up: Vec3, legs: typeof lying, freeHand: Vec3): PoseSpec => ({
    pelvis,
    up,
    load: 0.7,
    ...legs,
    hand: { L: freeHand, R: ORIGIN },
    elbowPole: { L: vec3(1, 0, -0.3), R: vec3(-0.3, 0, -1) },
    gear: [],
  });
  // From 0.3 to 0.45 the left hand keeps its place while the hips rise from 13 to 48, so the body
  // lifts over a planted arm. The left leg sweeps back under it by 0.6.
  const pose = keyframes(phase, [
    [0, key(yz(13, 0), yz(0.035, -1), lying, vec3(38, PALM_HEIGHT, -32))],
    [0.15, key(yz(13, 0), yz(0.5, -0.866), lying, onFloor(-28))],
    [0.3, key(yz(13, 0), yz(0.82, -0.57), lying, onFloor(-45))],
    [0.45, key(yz(48, 12), yz(0.3, -0.954), lying, onFloor(-45))],
    [0.6, key(yz(57, 5), yz(0.14, -0.99), kneeling, onFloor(-48))],
    [0.78, key(yz(58, 2), AXIS_Y, kneeling, vec3(body.sw + 8, 72, 6))],
    [1, key(yz(standingPelvisHeight(body), 42), AXIS_Y, stood, vec3(body.sw + 6, 100, 44))],
  ]);
  // The shoulder has to be read from the mixed pose, as it lies between the keys for most phases.
  // The hand goes straight above it, 2.2 short of a full arm.
  const hand = shift(solveSkeleton(pose, body).shoulderR, 0, armLength(body) - 2.2, 0);
  return { ...pose, hand: { L: pose.hand.L, R: hand }, gear: [kettlebell(shift(hand, 0, -2, -9), hand)] };
};

export const kbRackCarryPose: PoseGenerator = (phase, body) => {
  const { walker, top, shoulders } = walking(phase, body, 34, 9);
  const { hand, bell } = kettlebellRack(atX(shoulders, -body.sw));
  return {
    ...walker,
    load: 0.7,
    hand: { L: shift(top, body.sw + 4, -58, freeSwing(phase)), R: hand },
    elbowPole: { L: vec3(0.3, 0, -1), R: vec3(-0.1, -1, 0.2) },
    gear: [kettlebell(bell, hand)],
  };
};

export const farmersWalkPose: PoseGenerator = (phase, body) => {
  const { walker, shoulders } = walking(phase, body, 32, 8);
  return {
    ...walker,
    load: 0.75,
    hand: around(shoulders, body.sw + 5, 1 - armLength(body), 1),
    elbowPole: mirrored(1, 0, -0.3),
    gear: [dumbbells(AXIS_Z)],
  };
};

export const suitcaseCarryPose: PoseGenerator = (phase, body) => {
  const walk = farmersWalkPose(phase, body);
  // The walk returns no shoulders, so they are found again from its pelvis and trunk. The loaded
  // right hand is kept as it is.
  const freeHand = shift(shoulderPoint(walk.pelvis, walk.up, body), body.sw + 9, -56, freeSwing(phase));
  return { ...walk, load: 0.7, hand: { L: freeHand, R: walk.hand.R }, gear: [dumbbells(AXIS_Z, 'R')] };
};

/**
 * Swings around 2 and stays within -6 and 10, so the free hand goes a little further forward than
 * back.
 */
const freeSwing = (phase: number) => 2 + 8 * Math.sin(TURN * phase);

function walking(phase: number, body: Dimensions, stride: number, lift: number) {
  // Standing 1 lower than full height leaves the knees some bend; the bob is added to the pelvis,
  // so trunk, shoulders and hanging weights share it.
  const { pelvis, up, top, shoulders } = trunk(yz(standingPelvisHeight(body) - 1 + bob(phase, 1.2), 0), AXIS_Y, body);
  return {
    walker: { pelvis, up, ...gaitFeet(phase, stride, lift, false, 0, body), kneePole: mirrored(0.1, 0, 1) },
    top,
    shoulders,
  };
}
