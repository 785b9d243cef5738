/*
 * Poses for curls, triceps extensions, raises and shrugs. Each generator turns the phase into an
 * angle or a lift, works out from the trunk where the hands must be, and hangs the weights on the
 * same points. Elbows are mostly left to the solver, so a hand has to stay within the arm's reach
 * of its shoulder.
 */
import { armLength, type Dimensions } from '@/animation/figure/dimensions';
import { cosDeg, sinDeg, swung, tiltedUp } from '@/animation/figure/directions';
import { barbell, bench, dumbbell, dumbbells } from '@/animation/figure/gear';
import type { PoseGenerator } from '@/animation/figure/poseSpec';
import { around, mirrored } from '@/animation/figure/sides';
import { AXIS_X, AXIS_Y, AXIS_Z, along, atX, lerp, remainingReach, shift, vec3, yz } from '@/animation/figure/vectors';
import { onArmPad } from '@/animation/rigs/machines';
import { kneesUp, legChain, planted, standing, trunk, uprightTrunk } from '@/animation/rigs/stances';

export const hammerCurlPose: PoseGenerator = (phase, body) => ({
  ...curling(phase, body, body.sw + 3, 3, lerp(12, 140, phase)),
  gear: [dumbbells('neutral')],
});

export const barbellCurlPose: PoseGenerator = (phase, body) => {
  const curl = curling(phase, body, body.sw + 1, 4, lerp(26, 142, phase));
  // Both hands share their height and depth, so either one moved to the middle gives the bar's
  // centre.
  return { ...curl, gear: [barbell(atX(curl.hand.R, 0), 15)] };
};

/** Standing, the elbows fixed at the sides. */
function curling(load: number, body: Dimensions, elbowX: number, elbowZ: number, angle: number) {
  // The upper arm hangs straight down and only the forearm turns. At 140 degrees a forearm of 30
  // puts the hand about 23 above the elbow and 19 in front.
  const elbows = yz(uprightTrunk(body).shoulders.y - body.uarm, elbowZ);
  return {
    ...standing(body),
    load,
    hand: around(along(elbows, swung(angle), body.farm), elbowX),
    elbowPole: mirrored(0.15, -0.2, -1),
  };
}

export const concentrationCurlPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(yz(56, -8), tiltedUp(50), body);
  // The elbow stands 6 outside the shoulder, and the drop is shortened to match: an upper arm of
  // 30 leaves about 29.4.
  const elbow = shift(shoulders, -body.sw - 6, -remainingReach(body.uarm, 6), 0);
  return {
    pelvis,
    up,
    load: phase,
    ...kneesUp(body.stance + 12, 40, 0.25),
    hand: { L: vec3(body.stance + 8, 62, 38), R: along(elbow, swung(lerp(10, 140, phase)), body.farm) },
    elbowPole: { L: vec3(0.6, -0.4, -0.3), R: vec3(-0.2, -1, -0.6) },
    gear: [bench(16, 44, -30, 8), dumbbells(AXIS_X, 'R')],
  };
};

export const preacherCurlPose: PoseGenerator = (phase, body) => {
  const { pose, grip } = onArmPad(lerp(-34, 72, phase), phase, body, 45);
  // The rig's own gear has to be spread in again, because this key replaces the whole list.
  return { ...pose, gear: [...pose.gear, barbell(grip, 13)] };
};

export const overheadTricepPose: PoseGenerator = (phase, body) => {
  // The forearm goes from 8 degrees behind upright to 110, which is 20 below level behind the
  // head, so phase 1 is the lowered end.
  const grip = along(uprightTrunk(body).shoulders, tiltedUp(18), body.uarm, tiltedUp(-lerp(8, 110, phase)), body.farm);
  return {
    ...standing(body),
    load: phase,
    hand: around(grip, 4),
    elbowPole: mirrored(0.2, 1, 0.3),
    gear: [dumbbell(shift(grip, 0, -6, 0), AXIS_Y)],
  };
};

export const lateralRaisePose: PoseGenerator = (phase, body) => {
  const angle = lerp(12, 86, phase);
  // The hand moves on an arc of 59 around the shoulder: at 86 degrees it is about 58.9 out and 4.1
  // below.
  const hand = around(uprightTrunk(body).shoulders, body.sw + sinDeg(angle) * 59, -cosDeg(angle) * 59, 5);
  return { ...standing(body, 3), load: phase, hand, elbowPole: mirrored(0.2, 0.5, -1), gear: [dumbbells(AXIS_Z)] };
};

export const frontRaisePose: PoseGenerator = (phase, body) => {
  const hand = around(along(uprightTrunk(body).shoulders, swung(lerp(22, 90, phase)), 59), body.sw - 2, 0, 2);
  return { ...standing(body), load: phase, hand, elbowPole: mirrored(0.6, 0.6, 0), gear: [dumbbells(AXIS_X)] };
};

export const shrugPose: PoseGenerator = (phase, body) => {
  const shoulderLift = 8 * phase;
  // The hands rise by the same lift as the shoulders, so the arms stay almost straight instead of
  // bending.
  const hand = around(uprightTrunk(body).shoulders, body.sw + 4, shoulderLift - (armLength(body) - 0.8), 2);
  return {
    ...standing(body),
    shoulderLift,
    load: phase,
    hand,
    elbowPole: mirrored(1, 0, -0.3),
    gear: [dumbbells(AXIS_Z)],
  };
};

export const rearDeltFlyPose: PoseGenerator = (phase, body) => {
  const { pelvis, up, shoulders } = trunk(legChain(2, 8, 42, body).pelvis, tiltedUp(76), body);
  // The angle is measured from straight down, not from the trunk, so the arms hang at the start
  // although the trunk is almost level.
  const angle = lerp(8, 82, phase);
  return {
    pelvis,
    up,
    load: phase,
    ...planted(body.stance, 2, 0.2),
    hand: around(shoulders, body.sw + sinDeg(angle) * 58, -cosDeg(angle) * 58, 2),
    elbowPole: mirrored(0.3, 1, -0.3),
    gear: [dumbbells(AXIS_Z)],
  };
};
