/*
 * Builds poses for pulling machines: pulldowns, rows, a reverse fly and curls. Phase 0 is the
 * reached-out start and phase 1 the pulled end, so weight stacks here take the phase directly. The
 * pulldowns fit a lever between two grip points themselves, while the seated rows pass a path
 * function to a shared machine builder, which supplies the shoulders. The T-bar row works out its
 * own arc about a floor pivot, and the fly and curls are driven by an arm angle.
 */
import type { Dimensions } from '@/animation/figure/dimensions';
import { raised, tiltedUp } from '@/animation/figure/directions';
import { beam, bench, crossBar, handle, plate, post, rail, slab, stack } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import {
  along,
  direction,
  distance,
  lerp,
  remainingReach,
  shift,
  type Vec3,
  vec3,
  yz,
} from '@/animation/figure/vectors';
import {
  ARM_REACH,
  chestPad,
  leverBeams,
  leverPair,
  leverPoint,
  PLATE_RADIUS,
  platePair,
  SEAT_HEIGHT,
  seat,
  seatedFeet,
  stackAside,
} from '@/animation/rigs/machineParts';
import { armArcs, armMachine, plateLeverMachine, seatedLeverMachine } from '@/animation/rigs/machines';
import { feetAt, legChain, trunk } from '@/animation/rigs/stances';
import { onPulldownSeat } from './cablePoses';
import { rowingElbows } from './hingePoses';

export const machinePulldownPose: PoseGenerator = (phase, body) => {
  const { seated, start, end, chair } = onPulldownSeat(phase, body);
  // The far grip is measured from the start trunk and the near grip from the end trunk, not from
  // the trunk at the current phase. Both points therefore stay put during the movement, and so
  // does the axle fitted to them; using moving shoulders would make the machine drift.
  const far = shift(start.shoulders, body.sw + 18, remainingReach(ARM_REACH, 18, 8), 8);
  const { levers, hand, axle } = leverPair(far, shift(end.shoulders, body.sw + 13, 3, 10), 80, yz(0, -1), phase);
  return {
    ...seated,
    hand,
    elbowPole: mirrored(1, -1, 0.1),
    gear: [
      ...chair,
      stack(0, axle.z - 26, phase),
      post(shift(axle, 0, 0, -4)),
      crossBar(axle, body.sw + 16),
      rail(axle.z - 4, 20),
      ...leverBeams(levers),
    ],
  };
};

export const leverPulldownPose: PoseGenerator = (phase, body) => {
  const { seated, start, end, chair } = onPulldownSeat(phase, body);
  const far = shift(start.shoulders, body.sw + 16, remainingReach(ARM_REACH, 16, 12), 12);
  const { hand, axle } = leverPair(far, shift(end.shoulders, body.sw + 12, 3, 12), 64, yz(0.5, 1), phase);
  // A tail 34 beyond the axle, opposite the grip. Each beam runs from grip to tail through the
  // axle as one rigid bar, so the plates rise while the handles come down.
  const tail = (x: number) => leverPoint(axle, hand.R, -34, 0, x);
  return {
    ...seated,
    hand,
    elbowPole: mirrored(1, -1, 0.1),
    gear: [
      ...chair,
      post(shift(axle, 0, 6, 10)),
      crossBar(axle, body.sw + 16),
      rail(20, axle.z + 10),
      ...[hand.L, hand.R].map((grip) => beam(grip, tail(grip.x))),
      ...platePair(tail(body.sw + 26), body.sw + 14),
    ],
  };
};

/** From arm's length, `wider` than the shoulders and `lower`, to the point `near` the body. */
const rowPath = (body: Dimensions, wider: number, lower: number, near: Vec3) => (shoulders: Vec3) =>
  [
    shift(shoulders, body.sw + wider, -lower, remainingReach(ARM_REACH, wider, lower)),
    shift(shoulders, body.sw + near.x, near.y, near.z),
  ] as const;

/**
 * In the last vector x counts outwards from the shoulder's half width, while y and z count from
 * the shoulder itself: the pull ends 9 outside, 16 below and 6 in front.
 */
export const machineRowPose: PoseGenerator = (phase, body) =>
  seatedLeverMachine(phase, body, {
    path: rowPath(body, 4, 12, vec3(9, -16, 6)),
    hang: true,
    elbowPole: mirrored(0.3, -0.3, -1),
  });

export const upperBackRowPose: PoseGenerator = (phase, body) =>
  seatedLeverMachine(phase, body, {
    path: rowPath(body, 14, 3, vec3(22, -3, 12)),
    hang: false,
    elbowPole: mirrored(1, 0.15, -0.6),
  });

export const leverRowPose: PoseGenerator = (phase, body) =>
  plateLeverMachine(phase, body, rowPath(body, 4, 24, vec3(9, -12, 6)), false);

export const leverLowRowPose: PoseGenerator = (phase, body) =>
  plateLeverMachine(phase, body, rowPath(body, 2, 22, vec3(9, -40, 10)), true);

export const tBarRowPose: PoseGenerator = (phase, body) => {
  const platformY = 14;
  // legChain works from floor level, so its pelvis is raised by the platform height, and feetAt
  // gets the same height. If the two differed, the legs would stretch or fold.
  const { pelvis, up, fwd, top, shoulders } = trunk(
    shift(legChain(0, 14, 28, body).pelvis, 0, platformY, 0),
    tiltedUp(50),
    body,
  );
  // The rest grip hangs 60 below the shoulders, and its distance to the pivot fixes the bar's
  // radius.
  const [pivot, rest] = [yz(10, -70), shift(shoulders, 0, -60, 3)];
  const y = rest.y + 30 * phase;
  // Solves the circle for z at the chosen height, keeping the grip at a constant distance from the
  // pivot. At phase 0 y equals rest.y and the result is the rest grip itself. The positive root is
  // taken, so the grip has to lie in front of the pivot, and the radius must exceed the height
  // difference.
  const grip = yz(y, pivot.z + remainingReach(distance(pivot, rest), y - pivot.y));
  // Extends the line from pivot through grip, so the plate at 36 and the bar end at 44 tilt with
  // the bar.
  const pastGrip = (far: number) => along(grip, direction(pivot, grip), far);
  const padEnd = along(top, up, 2, fwd, body.chestF - 1);
  return {
    pelvis,
    up,
    load: phase,
    ...feetAt(body.stance, 0, platformY),
    kneePole: mirrored(0.25, 0, 1),
    hand: around(grip, body.sw + 4),
    elbowPole: rowingElbows(up, 0.3),
    gear: [
      bench(24, platformY, -30, 30),
      slab(along(pelvis, up, 28, fwd, body.waistF + 1), padEnd, 8, 16),
      beam(padEnd, yz(platformY, padEnd.z + 8)),
      beam(pivot, pastGrip(44)),
      handle(grip, body.sw + 8),
      plate(pastGrip(36), PLATE_RADIUS),
    ],
  };
};

export const reverseFlyMachinePose: PoseGenerator = (phase, body) => {
  const { pelvis, up, top, shoulders } = trunk(yz(57, 0), tiltedUp(4), body);
  // The arms open from nearly straight ahead at 2 degrees to just past sideways at 92, at a fixed
  // hand distance of 61.2.
  const { hand, gear } = armArcs(lerp(2, 92, phase), shoulders, body, 61.2, -3);
  return {
    pelvis,
    up,
    load: phase,
    ...seatedFeet(pelvis, body, 40),
    hand,
    elbowPole: mirrored(0, 1, -0.2),
    gear: [seat(pelvis, SEAT_HEIGHT), ...chestPad(top, body), ...stackAside(66, shoulders.z + 30, phase), ...gear],
  };
};

export const machineCurlPose: PoseGenerator = (phase, body) => armMachine(lerp(-22, 84, phase), phase, body, 40);

export const leverCurlPose: PoseGenerator = (phase, body) => {
  const angle = lerp(-22, 84, phase);
  return armMachine(angle, phase, body, 40, (axle) => {
    // The plate horn trails the arm angle by a constant 75 degrees, so it turns rigidly with the
    // lever. It goes from -97, hanging almost straight down, to 9, nearly level, which carries the
    // plates out and up as the curl closes.
    const [axles, horns] = [around(axle, body.sw + 20), around(along(axle, raised(angle - 75), 30), body.sw + 20)];
    return [beam(axles.R, horns.R), beam(axles.L, horns.L), ...platePair(horns.L)];
  });
};
