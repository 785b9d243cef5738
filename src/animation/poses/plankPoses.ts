/*
 * Computes push-ups, planks, a handstand and floor crawls from a phase and the body's dimensions.
 * Most poses begin with a trunk line and place the limbs from it, while hands and feet that bear
 * weight are given as floor points that do not follow the trunk. Later spreads override earlier
 * ones, so the order of the fields in a returned pose matters. Static holds move almost nothing
 * and vary only their load. The side-lying planks take x as the height above the floor.
 */
import {
  ANKLE_HEIGHT,
  armLength,
  type Dimensions,
  FLOOR_GAP,
  legLength,
  PALM_HEIGHT,
  SOLE_HEIGHT,
} from '@/animation/figure/dimensions';
import { cosDeg, forwardDir, sinDeg, TURN } from '@/animation/figure/directions';
import { beam, MAT, slab } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, bothSides, mirrored, type Sides, shiftBoth } from '@/animation/figure/sides';
import {
  AXIS_Z,
  along,
  atX,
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
import { alternating, bob, footCycle } from '@/animation/rigs/gait';
import { keyframes, leaning, mixDeep, reaching, withArms } from '@/animation/rigs/keyframes';
import {
  feetAt,
  forearmsOnFloor,
  holdLoad,
  inPlank,
  onRightForearm,
  PLANK_HIGH,
  PLANK_LOW,
  plankLine,
  type Trunk,
  trunk,
  trunkBelow,
} from '@/animation/rigs/stances';

/**
 * Phase 0 is the top and phase 1 the bottom, where the load is greatest.
 */
export const pushupPose: PoseGenerator = (phase, body) => ({
  ...inPlank(lerp(PLANK_HIGH, PLANK_LOW, phase), body),
  load: phase,
  hand: pushupHands(body),
  gear: [],
});

/**
 * Measured from the chest of the high plank, not of the current one, so the hands stay in place
 * while the body goes down.
 */
const pushupHands = (body: Dimensions) => mirrored(body.sw + 7, PALM_HEIGHT, plankLine(PLANK_HIGH, body).chest.z + 2);
const plankHands = (body: Dimensions) => mirrored(body.sw + 2, PALM_HEIGHT, plankLine(PLANK_HIGH, body).chest.z - 2);

/** Phase 0 is the clap. */
export const clapPushupPose: PoseGenerator = (phase, body) => {
  // Flight fades out over the first 0.3 of the phase, and only then does the descent start. At
  // phase 0 the body is 24 above the high plank; at 0.65 the flight is 0 and the descent is half
  // done.
  const flight = 1 - smoothStep(0, 0.3, phase);
  const descent = Math.max(0, (phase - 0.3) / 0.7);
  const y = lerp(PLANK_HIGH, PLANK_LOW, descent) + 24 * flight;
  const clap = around(plankLine(y, body).chest, 3, -26, -4);
  return {
    ...inPlank(y, body),
    load: Math.max(descent, flight),
    hand: mixDeep(pushupHands(body), clap, flight),
    gear: [],
  };
};

export const shoulderTapPlankPose: PoseGenerator = (phase, body) => {
  const plank = inPlank(PLANK_HIGH, body, 16);
  // The trunk is worked out again from the plank's pelvis and direction, because the tapping hand
  // needs the shoulders and the forward direction as well.
  const { fwd, shoulders } = trunk(plank.pelvis, plank.up, body);
  const { L, R } = plankHands(body);
  return {
    ...plank,
    load: holdLoad(phase),
    hand: { L, R: lerp3(R, atX(along(shoulders, fwd, 9), body.sw - 5), eased(phase)) },
    elbowPole: { L: plank.elbowPole.L, R: vec3(-0.8, -0.2, -0.6) },
    gear: [],
  };
};

/** The hips are a little above the plank's line, or the knees could not pass over the floor. */
export const mountainClimberPose: PoseGenerator = (phase, body) => {
  const feet = alternating((side, lag) => {
    // A raised cosine: 0 with the leg stretched back, 1 half a cycle later with the knee under the
    // body, and no jerk at either end. The ankle rises from 11 to 24 on the way in.
    const drawnIn = 0.5 - 0.5 * Math.cos(TURN * (phase + lag));
    return {
      ankle: atX(lerp3(yz(11, -96), yz(24, -38), drawnIn), side * 8),
      toe: atX(lerp3(yz(SOLE_HEIGHT, -92), yz(10, -41), drawnIn), side * 8),
    };
  });
  // leaning must come after inPlank, since it replaces the plank's pelvis and trunk direction with
  // the raised hips.
  return {
    ...inPlank(PLANK_HIGH, body),
    ...leaning(57, -14, 82),
    ...feet,
    kneePole: mirrored(0, -1, 0.2),
    load: 0.8,
    hand: plankHands(body),
    gear: [],
  };
};

export const plankPose: PoseGenerator = (phase, body) => {
  const feet = yz(12, -100);
  // The sine of the body's slope: the height from the ankles to the shoulders over the length
  // between them. It has to stay within -1 and 1, or Math.asin gives NaN. Legs and trunk share the
  // resulting direction, so the body is one straight line.
  const rise = (FLOOR_GAP + body.rArm + body.uarm - feet.y) / (legLength(body) + body.torso - 3);
  const slope = forwardDir(Math.asin(rise));
  const { pelvis, up, shoulders } = trunk(along(feet, slope, legLength(body) - 1), slope, body);
  return {
    pelvis,
    up,
    load: holdLoad(phase, 0.55),
    ankle: around(feet, 8),
    toe: mirrored(8, 5.5, -95),
    kneePole: mirrored(0, -1, 0),
    ...forearmsOnFloor(shoulders, body),
    gear: [MAT],
  };
};

export const sidePlankPose: PoseGenerator = (phase, body) => {
  const sideways = trunk(vec3(38, 110, 0), vec3(sinDeg(18), cosDeg(18), 0), body);
  const { pelvis } = sideways;
  // Starts from the hip, body.hipW above or below the pelvis, and finds the y at which an almost
  // straight leg ends at height x. The heights 14 and 5 lay one foot over the other.
  const straightLeg = (side: number, x: number) =>
    vec3(x, pelvis.y - remainingReach(legLength(body) - 0.5, pelvis.x + side * body.hipW - x), 0);
  return { ...inSidePlank(phase, body, sideways, { L: straightLeg(1, 14), R: straightLeg(-1, 5) }), gear: [] };
};

/** The upper leg lies on a bench, the lower one hangs under it. */
export const copenhagenPlankPose: PoseGenerator = (phase, body) => {
  // trunkBelow is given the upper end of the trunk and finds the pelvis from it, the reverse of
  // trunk.
  const sideways = trunkBelow(vec3(57, 172, 0), vec3(sinDeg(6), cosDeg(6), 0), body);
  const { pelvis, up } = sideways;
  const upper = along(shift(pelvis, body.hipW, 0, 0), up, 1 - legLength(body));
  const lower = vec3(36, pelvis.y - remainingReach(95, pelvis.x - body.hipW - 36), 0);
  // Points on the bench 6 below the upper ankle, with y running along the leg. The seat spans 40,
  // from -26 to 14, and its support goes from -14 straight down to x = 0.
  const onSeatAt = (y: number) => shift(upper, -6, y, 0);
  return {
    ...inSidePlank(phase, body, sideways, { L: upper, R: lower }),
    gear: [beam(onSeatAt(-26), onSeatAt(14)), beam(onSeatAt(-14), atX(onSeatAt(-14), 0))],
  };
};

function inSidePlank(phase: number, body: Dimensions, { pelvis, up, shoulders }: Trunk, ankle: Sides<Vec3>) {
  const propped = onRightForearm(shoulders, body);
  // The free arm points straight up, which is along x here, and stops 2 short of its full length.
  return {
    pelvis,
    up,
    load: holdLoad(phase, 0.55),
    ankle,
    toe: shiftBoth(ankle, -2, 16),
    kneePole: mirrored(0, 0, 1),
    hand: { L: shift(shoulders, body.sw + armLength(body) - 2, 0, 0), R: propped.hand },
    elbowPole: { L: AXIS_Z, R: propped.elbowPole },
  };
}

export const handstandPushupPose: PoseGenerator = (phase, body) => {
  // The trunk points downwards, so its upper end sinks from 64 to 42. The feet are offsets from
  // the pelvis and go down by the same 22, while the hands stay on the floor.
  const { pelvis, up } = trunkBelow(yz(lerp(64, 42, phase), -2), yz(-1, 0.04), body);
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(pelvis, 7, 92, 6),
    toe: around(pelvis, 7, 106, 4),
    kneePole: mirrored(0, 0, -1),
    hand: mirrored(body.sw + 8, PALM_HEIGHT, 2),
    elbowPole: mirrored(0.7, 0, -1),
    gear: [MAT, slab(yz(0, 26), yz(230, 26), 6, 60)],
  };
};

export const inchwormPose: PoseGenerator = (phase, body) => {
  const feet = { ...feetAt(8, -100), kneePole: mirrored(0, 0, 1) };
  const onFloor = (z: number) => () => mirrored(body.sw + 2, PALM_HEIGHT, z);
  const stood = withArms(body, { ...feet, ...leaning(102, -100), arms: reaching(body.sw + 4, -54, 6), load: 0.2 });
  const folding = withArms(body, {
    ...feet,
    ...leaning(102, -104, 70),
    arms: reaching(body.sw + 2, -50, 10),
    load: 0.3,
  });
  const folded = withArms(body, {
    ...feet,
    ...leaning(101, -108, 132),
    arms: onFloor(-52),
    elbowPole: mirrored(0.3, 0, 1),
    load: 0.5,
  });
  const walking = withArms(body, { ...feet, ...leaning(84, -47, 127), arms: onFloor(0), load: 0.7 });
  // The second half repeats the keys of the first in reverse, so the hands walk back the way they
  // came. The middle key is a whole push-up pose and brings its own feet and hands; only its load
  // is replaced.
  return keyframes(phase, [
    [0, stood],
    [0.11, folding],
    [0.22, folded],
    [0.36, walking],
    [0.5, { ...pushupPose(0, body), load: 0.8 }],
    [0.64, walking],
    [0.78, folded],
    [0.89, folding],
    [1, stood],
  ]);
};

/** A hand moves with the opposite foot. */
export const bearCrawlPose: PoseGenerator = (phase, body) => {
  // The ankle's height is taken off, so 0 means contact with the floor. Feet and hands can then
  // share the step and add their own heights.
  const step = (lag: number, stride: number, lift: number) =>
    shift(footCycle(phase + lag, 0, stride, lift).ankle, 0, -ANKLE_HEIGHT, 0);
  // The extra half cycle shifts the feet against the hands, whose own steps start at 0 on the left
  // and 0.5 on the right.
  const feet = alternating((side, lag) => {
    const travel = step(lag + 0.5, 20, 6);
    return { ankle: shift(travel, side * 14, 17, -56), toe: shift(travel, side * 14, SOLE_HEIGHT, -61) };
  });
  return {
    ...leaning(60 + bob(phase, 1), -14, 84),
    load: 0.7,
    ...feet,
    kneePole: mirrored(0, -1, 0.1),
    hand: bothSides((side) => shift(step(side > 0 ? 0 : 0.5, 24, 8), side * body.sw, PALM_HEIGHT, 44)),
    elbowPole: mirrored(0.4, 0.2, -1),
    gear: [],
  };
};
