/*
 * Turns a movement phase and a set of body dimensions into figure poses and gear for pressing,
 * dipping, fly, lateral raise and triceps machines. In the lever presses and dips, the trunk fixes
 * the shoulders, two grip points are measured from them, and leverPair turns those points and the
 * phase into hands, levers and an axle. There phase 0 has the arms pressed out and phase 1 has the
 * hands near the body, so a weight stack is driven by 1 - phase. Shared shoulder press and dip
 * geometry sits in helpers that also return the axle, to which the callers fit a stack or plates.
 */
import type { Dimensions } from '@/animation/figure/dimensions';
import { cosDeg, sinDeg, supine } from '@/animation/figure/directions';
import { beam, bench, crossBar, handle, pad, post, rail, slab } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored, SIDES } from '@/animation/figure/sides';
import { AXIS_Y, AXIS_Z, along, atX, lerp, ORIGIN, remainingReach, shift, yz } from '@/animation/figure/vectors';
import {
  ARM_REACH,
  backPadLine,
  leverBeams,
  leverPair,
  leverPoint,
  onSeat,
  platePair,
  stackAside,
  stackBehind,
} from '@/animation/rigs/machineParts';
import { armArcs, armMachine } from '@/animation/rigs/machines';
import { flared, kneesUp, trunk } from '@/animation/rigs/stances';

export const machineChestPressPose: PoseGenerator = (phase, body) => {
  const { seated, shoulders, chair } = onSeat(-6, -12, 70, body);
  const grip = (z: number) => shift(shoulders, body.sw + 8, -11, z);
  // The far grip spends the whole arm: 8 sideways and 11 down come off ARM_REACH first, and what
  // remains goes forward. Both numbers repeat the offsets inside grip, so change them together or
  // the elbows will no longer straighten at phase 0.
  const { levers, hand, axle } = leverPair(grip(remainingReach(ARM_REACH, 8, 11)), grip(24), 95, AXIS_Y, phase);
  const beamY = axle.y + 4;
  return {
    ...seated,
    load: phase,
    hand,
    elbowPole: mirrored(0.7, -0.4, -1),
    gear: [
      ...chair,
      ...stackBehind(-70, 1 - phase, 14, beamY),
      beam(yz(beamY, -90), yz(beamY, axle.z)),
      ...leverBeams(levers),
    ],
  };
};

export const leverChestPressPose: PoseGenerator = (phase, body) => {
  const { seated, shoulders, chair } = onSeat(-6, -12, 70, body);
  const far = shift(shoulders, body.sw + 8, -9, remainingReach(ARM_REACH, 8, 13));
  // The plates scale with this radius: 0.55 of it puts them 44 out from the axle towards the hand.
  const radius = 80;
  const { levers, hand, axle } = leverPair(far, shift(shoulders, body.sw + 8, -13, 24), radius, yz(1, -0.5), phase);
  const corner = yz(axle.y + 4, -50);
  return {
    ...seated,
    load: phase,
    hand,
    elbowPole: mirrored(0.7, -0.4, -1),
    gear: [
      ...chair,
      post(corner),
      beam(corner, yz(corner.y, axle.z)),
      rail(-50, 14),
      ...leverBeams(levers),
      ...platePair(leverPoint(axle, hand.R, 0.55 * radius, 16, body.sw + 24), body.sw + 8),
    ],
  };
};

export const leverLyingPressPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, top, shoulders } = trunk(yz(57, 12), supine(20), body);
  // Reach follows the reclined trunk's own fwd, not a world axis, so changing the recline turns
  // the whole press with it.
  const far = atX(along(shoulders, fwd, ARM_REACH - 1), body.sw + 10);
  const near = atX(along(top, up, -6, fwd, body.chestF + 5), body.sw + 10);
  const radius = 78;
  const { levers, hand, axle } = leverPair(far, near, radius, yz(0.35, -1), phase);
  const [padLow, padHigh] = backPadLine(pelvis, up, 44, 86);
  const corner = yz(axle.y, padHigh.z - 8);
  return {
    pelvis,
    up,
    load: phase,
    ...kneesUp(body.stance + 8, pelvis.z + 50, 0.3),
    hand,
    elbowPole: flared(along(ORIGIN, fwd, -0.5, up, -0.6), 0.6),
    gear: [
      bench(14, 44, padLow.z, pelvis.z + 18),
      slab(padLow, padHigh, 7, 14),
      post(corner),
      beam(corner, axle),
      ...leverBeams(levers),
      ...platePair(leverPoint(axle, hand.R, 0.45 * radius, 14, body.sw + 26), body.sw + 10),
    ],
  };
};

export const machineShoulderPressPose: PoseGenerator = (phase, body) => {
  const { pose, axle } = shoulderPressLever(phase, body);
  return { ...pose, gear: [...pose.gear, ...stackAside(-64, axle.z, 1 - phase)] };
};

export const leverShoulderPressPose: PoseGenerator = (phase, body) => {
  // The 35 passed to leverPoint below is half the lever length of 70 set in shoulderPressLever, so
  // the two need to change together.
  const { pose, axle } = shoulderPressLever(phase, body);
  return {
    ...pose,
    gear: [
      ...pose.gear,
      crossBar(axle, body.sw + 12),
      ...platePair(leverPoint(axle, pose.hand.R, 35, -4, body.sw + 32), body.sw + 10),
    ],
  };
};

function shoulderPressLever(phase: number, body: Dimensions) {
  const { seated, shoulders, chair } = onSeat(-4, -8, 76, body);
  const far = shift(shoulders, body.sw + 8, remainingReach(ARM_REACH, 8, 3), 3);
  const { levers, hand, axle } = leverPair(far, shift(shoulders, body.sw + 12, 6, 5), 70, yz(0, -1), phase);
  const gear = [...chair, post(shift(axle, 0, 0, -4)), ...leverBeams(levers)];
  return { pose: { ...seated, load: phase, hand, elbowPole: mirrored(1, -1, 0.1), gear }, axle };
}

export const machineDipPose: PoseGenerator = (phase, body) => {
  const { pose, axle } = dipLever(phase, body);
  return { ...pose, gear: [...stackBehind(-66, 1 - phase, axle.z), post(axle), ...pose.gear] };
};

export const leverDipPose: PoseGenerator = (phase, body) => {
  const { pose, axle } = dipLever(phase, body);
  // A negative distance lands on the other side of the axle from the hand. The plates hang there,
  // so they rise as the handles go down.
  const tail = (x: number) => leverPoint(axle, pose.hand.R, -30, 0, x);
  const tails = [pose.hand.L.x, pose.hand.R.x].map((x) => beam(atX(axle, x), tail(x)));
  return {
    ...pose,
    gear: [
      post(shift(axle, 0, 0, 4)),
      rail(-24, axle.z + 4),
      ...pose.gear,
      ...tails,
      ...platePair(tail(body.sw + 22), body.sw + 9),
    ],
  };
};

/** Phase 0 is the handles pressed down. */
function dipLever(phase: number, body: Dimensions) {
  const { seated, shoulders, chair } = onSeat(-4, -4, 74, body);
  // The reach is negated because the arms straighten downwards here, after 9 sideways and 6
  // forward are taken off.
  const far = shift(shoulders, body.sw + 9, -remainingReach(ARM_REACH, 9, 6), 6);
  const { levers, hand, axle } = leverPair(far, shift(shoulders, body.sw + 9, -36, 2), 62, AXIS_Z, phase);
  const gear = [...chair, crossBar(axle, body.sw + 9), ...leverBeams(levers), handle(hand.R, 4)];
  return { pose: { ...seated, load: phase, hand, elbowPole: mirrored(0.15, -0.3, -1), gear }, axle };
}

export const pecDeckPose: PoseGenerator = (phase, body) => {
  const { seated, shoulders, chair } = onSeat(-4, -6, 74, body);
  // The elbow pole below turns with this angle to stay square to the arms: at 80 its x and z are
  // about 0.17 and -0.98, at -14 about 0.97 and 0.24. A fixed pole would come close to the arm
  // line at one end, where the bend direction is poorly defined.
  const angle = lerp(80, -14, phase);
  const { hand, gear } = armArcs(angle, shoulders, body, 59, -8);
  return {
    ...seated,
    load: phase,
    hand,
    elbowPole: mirrored(cosDeg(angle), -0.35, -sinDeg(angle)),
    gear: [...chair, ...stackAside(-66, shoulders.z - 30, phase), ...gear],
  };
};

export const machineLateralRaisePose: PoseGenerator = (phase, body) => {
  const { seated, shoulders, chair } = onSeat(-4, -4, 66, body);
  const angle = lerp(12, 86, phase);
  const [sin, cos] = [sinDeg(angle), cosDeg(angle)];
  // Places a point in the frame of the raised arm: far runs along the arm and above is square to
  // it. With far 59 and above 0, 12 degrees gives about 12 out and 58 down, while 86 degrees gives
  // 59 out and 4 down. Hands, levers and pads share it, so they swing as one.
  const onArms = (far: number, above: number, z: number) =>
    around(shoulders, body.sw + sin * far + cos * above, sin * above - cos * far, z);
  // Corners and pads differ only in z, so each pad arm runs straight forward, resting above the
  // upper arm by its radius plus 5.
  const [axles, corners, pads] = [
    onArms(0, 0, -16),
    onArms(body.uarm - 2, body.rArm + 5, -14),
    onArms(body.uarm - 2, body.rArm + 5, 2),
  ];
  const [frame, axle] = [shift(shoulders, 0, 0, -30), shift(shoulders, 0, 0, -16)];
  return {
    ...seated,
    load: phase,
    hand: onArms(59, 0, 5),
    elbowPole: mirrored(cos, sin, -0.6),
    gear: [
      ...chair,
      ...stackAside(-66, frame.z, phase),
      post(frame),
      crossBar(axle, body.sw),
      beam(frame, axle),
      ...SIDES.flatMap((side) => [
        beam(axles[side], corners[side]),
        beam(corners[side], pads[side]),
        pad(pads[side], 5.5, 0.5),
      ]),
    ],
  };
};

export const machineTricepExtPose: PoseGenerator = (phase, body) => armMachine(lerp(80, -20, phase), phase, body, 30);
