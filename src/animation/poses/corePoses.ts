/*
 * These generators build trunk exercises by fixing the part of the body that rests on something
 * and letting phase turn the rest around it. Where the spine bends, the pelvis keeps its own
 * direction and the upper trunk and head get separate ones; the chest point is then derived from
 * them to carry the arms. Pads, boards and levers are measured from the same points and axes as
 * the body, so they fit different builds. Each result depends only on phase and body.
 */
import { armLength, FLOOR_GAP, legLength, SOLE_HEIGHT } from '@/animation/figure/dimensions';
import { forwardDir, forwardOf, raised, supine, tiltedUp } from '@/animation/figure/directions';
import { beam, handle, MAT, nearBeam, pad, post, slab, wheel } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import { placeNeckAndHead } from '@/animation/figure/skeleton';
import { along, atX, eased, lerp, lerp3, remainingReach, scale, shift, vec3, yz } from '@/animation/figure/vectors';
import { leaning } from '@/animation/rigs/keyframes';
import { SEAT_HEIGHT, seat, stackBehind } from '@/animation/rigs/machineParts';
import {
  armsCrossed,
  chestPoint,
  flared,
  holdLoad,
  kneelingHeight,
  kneesUp,
  lyingShinHeight,
  trunk,
} from '@/animation/rigs/stances';

export const crunchPose: PoseGenerator = (phase, body) => {
  const [pelvis, up] = [yz(13, 0), supine(3)];
  const curl = lerp(4, 42, phase);
  // The head stays 14 degrees ahead of the upper trunk, which curls from 4 to 42 while the pelvis
  // keeps its slight tilt of 3. The low back thus stays on the mat and only the upper part rises.
  const [upperUp, headUp] = [supine(curl), supine(curl + 14)];
  const { head } = placeNeckAndHead(chestPoint(pelvis, up, upperUp, body), headUp, body);
  return {
    pelvis,
    up,
    upperUp,
    headUp,
    load: phase,
    ...kneesUp(body.stance - 3, 42),
    hand: around(along(head, forwardOf(headUp), -4), body.head + 2),
    elbowPole: mirrored(1, 0.3, 0),
    gear: [MAT],
  };
};

export const declineCrunchPose: PoseGenerator = (phase, body) => {
  // Neither the pelvis nor this direction depends on phase, which matters because the board, the
  // feet and the foot pad are all measured from them. If the lower trunk moved, the bench would
  // move with it.
  const { pelvis, up, fwd } = trunk(yz(70, 0), supine(-20), body);
  const curl = lerp(-20, 40, phase);
  const upperUp = supine(curl);
  const feet = shift(pelvis, 0, 26, body.shin + 32.5);
  // Gives a point on the board's line, 13 behind the trunk and the given distance towards the
  // head, or towards the feet when negative.
  const onBoard = (far: number) => along(pelvis, fwd, -13, up, far);
  const footPad = shift(feet, 0, body.rShin + 6, 2);
  return {
    pelvis,
    up,
    upperUp,
    headUp: supine(curl + 10),
    load: phase,
    ankle: around(feet, 7),
    toe: around(feet, 7, 12, 14),
    kneePole: mirrored(0.2, 1, 0.3),
    ...armsCrossed(chestPoint(pelvis, up, upperUp, body), upperUp, body),
    gear: [
      slab(onBoard(-40), onBoard(88), 7, 16),
      post(onBoard(-30)),
      post(onBoard(70)),
      beam(onBoard(-40), shift(footPad, 0, -2, 0)),
      pad(footPad, 5.5, 18),
    ],
  };
};

/** The left arm and the right leg move away from each other. */
export const deadBugPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(13, 0), supine(2), body);
  // Raising the ankles by almost a thigh and moving them forward by almost a shin bends hips and
  // knees to about right angles. The left leg keeps this position and also serves as the right
  // leg's starting point.
  const tabletop = around(pelvis, body.hipW, body.thigh - 2, body.shin - 4);
  const moving = lerp3(tabletop.R, shift(pelvis, -body.hipW, 14, legLength(body) - 4), phase);
  // At phase 0 both arms point straight up at length 59. The left one then tips 78 degrees towards
  // the floor behind the head, while the right one stays.
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: tabletop.L, R: moving },
    toe: { L: shift(tabletop.L, 0, 2, 15), R: shift(moving, 0, lerp(2, 5, phase), 15) },
    kneePole: mirrored(0, 1, 0.2),
    hand: { L: along(atX(shoulders, body.sw), tiltedUp(-78 * phase), 59), R: shift(shoulders, -body.sw, 59, 0) },
    elbowPole: mirrored(0.5, 0, 0.3),
    gear: [MAT],
  };
};

/** From all fours the left arm and the right leg reach out. */
export const birdDogPose: PoseGenerator = (phase, body) => {
  const pelvisY = kneelingHeight(body) + body.thigh;
  // The hands rest at height 8, so this leaves the arms 1 short of their full length.
  const shouldersY = armLength(body) + 7;
  // Knees and arms fix the heights of pelvis and shoulders, so the trunk's slope is solved from
  // their difference over its length. The difference must not exceed that length, or Math.asin
  // returns NaN and spoils every position built on the trunk.
  const { pelvis, up, shoulders } = trunk(
    yz(pelvisY, 0),
    forwardDir(Math.asin((shouldersY - pelvisY) / (body.torso - 2))),
    body,
  );
  const ankle = mirrored(body.hipW, lyingShinHeight(body), 1 - body.shin);
  const toe = mirrored(body.hipW, 5.5, -body.shin - 13);
  const hand = mirrored(body.sw - 2, 8, shoulders.z);
  // The reaching foot ends 3 short of the leg's full length, and slightly above the pelvis.
  const stretched = vec3(-body.hipW, pelvisY + 2, 3 - legLength(body));
  return {
    pelvis,
    up,
    load: phase,
    ankle: { L: ankle.L, R: lerp3(ankle.R, stretched, phase) },
    toe: { L: toe.L, R: lerp3(toe.R, shift(stretched, 0, -3, -14), phase) },
    kneePole: mirrored(0, -1, 0.2),
    hand: { L: lerp3(hand.L, vec3(body.sw - 4, shouldersY + 2, shoulders.z + armLength(body) - 3), phase), R: hand.R },
    elbowPole: mirrored(0.3, 0, -1),
    gear: [MAT],
  };
};

export const abWheelPose: PoseGenerator = (phase, body) => {
  // The knees stay put and the thighs tip from 4 to 66 degrees around them, so the hips move
  // forward and down on an arc. The trunk's own angle changes by just 4 degrees, which keeps the
  // roll-out coming from hips and shoulders.
  const hips = along(yz(kneelingHeight(body), 0), tiltedUp(lerp(4, 66, phase)), body.thigh);
  const { pelvis, up, shoulders } = trunk(hips, tiltedUp(lerp(78, 74, phase)), body);
  // The wheel's height is fixed by the floor, so only its distance is solved: whatever an arm span
  // of 60 has left after the drop from the shoulders. As the shoulders sink, the wheel rolls
  // further ahead of them.
  const hub = yz(10.5, shoulders.z + remainingReach(60, shoulders.y - 10.5));
  return {
    pelvis,
    up,
    load: phase,
    ankle: mirrored(body.hipW, lyingShinHeight(body), 1 - body.shin),
    toe: mirrored(body.hipW, 5.5, -body.shin - 12),
    kneePole: mirrored(0, -1, 0.3),
    hand: around(hub, 9),
    elbowPole: mirrored(0.3, -1, 0),
    gear: [MAT, wheel(hub, 9)],
  };
};

export const russianTwistPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, top } = trunk(yz(13.5, 0), tiltedUp(-35), body);
  // Runs from one side at -1 through the centre at phase 0.5 to the other side at 1. Phase 0.25
  // gives -0.5, so a twist of -22.5 and a load of 0.5.
  const turn = lerp(-1, 1, phase);
  // The absolute value sets how far the hands have left the centre and the sign picks the side, so
  // one blend serves both. At turn 0 the sign is 0 as well, but the side target then has no
  // weight.
  const hands = lerp3(
    along(top, up, -24, fwd, 26),
    shift(pelvis, Math.sign(turn) * 16, 32 - FLOOR_GAP, 8),
    eased(Math.abs(turn)),
  );
  return {
    pelvis,
    up,
    twist: 45 * turn,
    load: Math.abs(turn),
    ankle: mirrored(9, 26, 44),
    toe: mirrored(9, 29, 58),
    kneePole: mirrored(0.2, 1, 0.3),
    hand: around(hands, 3.5),
    elbowPole: mirrored(1, -0.5, 0),
    gear: [MAT],
  };
};

export const hollowHoldPose: PoseGenerator = (phase, body) => {
  const [pelvis, up, upperUp] = [yz(13, 0), supine(4), supine(26)];
  // Ankles and toes are taken from one ray out of the pelvis at different distances, so the legs
  // stay straight while they sink from 30 to 16 degrees.
  const downLegs = (far: number) => around(along(pelvis, raised(lerp(30, 16, phase)), far), 6);
  return {
    pelvis,
    up,
    upperUp,
    load: holdLoad(phase, 0.55),
    ankle: downLegs(legLength(body) - 1),
    toe: downLegs(legLength(body) + 14),
    kneePole: mirrored(0, 1, 0),
    hand: around(along(chestPoint(pelvis, up, upperUp, body), supine(20), 59), body.sw - 6),
    elbowPole: mirrored(1, 0, 0),
    gear: [MAT],
  };
};

export const hyperextPose: PoseGenerator = (phase, body) => {
  // Legs and front are at right angles and serve as the axes of the bench: pads and plates are
  // placed by a distance along the shins and one out from them.
  const [feet, legs, front] = [yz(22, -40), raised(45), raised(-45)];
  // The pelvis hangs on the fixed feet and leg line, so only the trunk moves. It ends at 45
  // degrees, the same as the legs, which makes the finish one straight line.
  const { pelvis, up, top } = trunk(along(feet, legs, legLength(body) - 2), raised(lerp(-55, 45, phase)), body);
  const footPlate = (far: number) => along(feet, legs, -8, front, far);
  const hipPad = along(pelvis, legs, -14, front, body.rThigh + 6);
  const underPad = along(hipPad, front, 8);
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(feet, body.hipW),
    toe: around(along(feet, front, 14), body.hipW),
    kneePole: around(front, 0),
    ...armsCrossed(top, up, body),
    gear: [
      beam(yz(0, footPlate(0).z - 6), footPlate(-8)),
      beam(footPlate(-8), underPad),
      beam(underPad, yz(0, hipPad.z + 10)),
      slab(footPlate(-6), footPlate(22), 5, 22),
      pad(hipPad, 7, 22),
      pad(along(feet, legs, 9, front, -(body.rShin + 5)), 5, 20),
    ],
  };
};

export const ghdBackExtPose: PoseGenerator = (phase, body) => {
  // An angle of 170 leaves the trunk hanging almost straight down, and 90 brings it level with the
  // legs, which stretch back at pelvis height.
  const { pelvis, up, top } = trunk(yz(104, 0), tiltedUp(lerp(170, 90, phase)), body);
  const feet = shift(pelvis, 0, 0, 2 - legLength(body));
  const hipPad = shift(pelvis, 0, -(body.rThigh + 7), -10);
  const [underPad, underFeet] = [shift(hipPad, 0, -9, 0), shift(feet, 0, -22, -10)];
  return {
    pelvis,
    up,
    load: phase,
    ankle: around(feet, body.hipW),
    toe: around(feet, body.hipW, -15, -5),
    kneePole: mirrored(0, -1, 0),
    ...armsCrossed(top, up, body),
    gear: [
      pad(hipPad, 9, 22),
      pad(shift(feet, 0, body.rShin + 5, 6), 5, 18),
      slab(shift(feet, 0, -20, -12), shift(feet, 0, 4, -12), 5, 18),
      beam(underPad, underFeet),
      post(underPad),
      beam(underFeet, yz(0, feet.z - 16)),
    ],
  };
};

export const machineCrunchPose: PoseGenerator = (phase, body) => {
  const { pelvis, up } = leaning(57, 0, lerp(-4, 6, phase));
  const upperUp = tiltedUp(lerp(-4, 62, phase));
  // This point is where the trunk bends. The grip is measured from it along the upper trunk and
  // the lever axles sit beside it, so the machine's arms turn with the crunch and the handle keeps
  // its distance from the chest.
  const waist = along(pelvis, up, 27);
  const grip = along(waist, upperUp, 45, forwardOf(upperUp), 3);
  const [axles, leverEnds] = [around(waist, body.sw + 10, 0, -4), around(grip, body.sw + 10)];
  return {
    pelvis,
    up,
    upperUp,
    headUp: tiltedUp(70 * phase),
    load: phase,
    ankle: mirrored(body.stance - 2, 11, 42),
    toe: mirrored(body.stance - 2, SOLE_HEIGHT, 58),
    kneePole: mirrored(0.2, 1, 0.3),
    hand: around(grip, body.sw - 1),
    elbowPole: flared(scale(forwardOf(upperUp), 0.8), 0.5),
    gear: [
      seat(pelvis, SEAT_HEIGHT),
      pad(yz(24, 48), 5.5, 20),
      beam(yz(0, 50), yz(24, 48)),
      ...stackBehind(-62, phase, 50),
      beam(axles.L, leverEnds.L),
      nearBeam(axles.R, leverEnds.R),
      handle(grip, body.sw + 10),
    ],
  };
};

export const machineBackExtPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, fwd, top } = trunk(yz(57, 0), tiltedUp(lerp(42, 0, phase)), body);
  // The lever runs from the pelvis to this point behind the seat and then up to the back pad. Both
  // points are measured on the leaning trunk, so the lever follows it from 42 degrees forward to
  // upright.
  const corner = along(pelvis, fwd, -(body.backU + 8));
  const backPad = along(top, up, -16, fwd, -(body.backU + 6));
  return {
    pelvis,
    up,
    load: phase,
    ...kneesUp(body.stance, 50),
    ...armsCrossed(top, up, body),
    gear: [
      seat(pelvis, SEAT_HEIGHT),
      pad(yz(71, 30), 6, 22),
      beam(pelvis, corner),
      beam(corner, backPad),
      pad(backPad, 7, 22),
      ...stackBehind(-70, phase, 0),
    ],
  };
};
