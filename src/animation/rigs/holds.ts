import {
  ANKLE_HEIGHT,
  armLength,
  BODY_DIMENSIONS,
  type Dimensions,
  legLength,
  SOLE_HEIGHT,
} from '@/animation/figure/dimensions';
import { forwardOf, tiltedUp } from '@/animation/figure/directions';
import { barbell } from '@/animation/figure/gear';
import { around, mirrored, type Sides } from '@/animation/figure/sides';
import { along, lerp, lerp3, remainingReach, shift, type Vec3, yz } from '@/animation/figure/vectors';
import { flared, shoulderPoint, type Trunk, trunkBelow } from './stances';

/** A weight held in front of the chest. */
export function chestHoldPoint(pelvis: Vec3, up: Vec3, body: Dimensions = BODY_DIMENSIONS): Vec3 {
  return along(pelvis, up, body.torso - 15, forwardOf(up), body.chestF + 12);
}

/** Of the right shoulder. */
export function kettlebellRack(shoulder: Vec3): { hand: Vec3; bell: Vec3 } {
  const hand = shift(shoulder, 10, -4, 14);
  return { hand, bell: shift(hand, -7, -4, -3) };
}

export function holdingBar(bar: Vec3, halfGrip: number, elbowPole: Sides<Vec3>) {
  return { hand: around(bar, halfGrip), elbowPole, gear: [barbell(bar)] };
}

export function backRack(bar: Vec3, halfGrip: number) {
  return holdingBar(bar, halfGrip, mirrored(0.3, -1, -0.6));
}

/** The bar on the front of the shoulders, the elbows forward and up. */
export function frontRack(pelvis: Vec3, up: Vec3, body: Dimensions = BODY_DIMENSIONS) {
  const fwd = forwardOf(up);
  const bar = along(shoulderPoint(pelvis, up, body), up, 7, fwd, 11);
  return holdingBar(bar, body.sw + 6, flared(along(fwd, up, 0.7), 0.3));
}

/** A bar at arm's length under the shoulders, at depth `z`. */
export function hangingBarPoint(
  pelvis: Vec3,
  up: Vec3,
  halfGrip: number,
  z: number,
  body: Dimensions = BODY_DIMENSIONS,
): Vec3 {
  const shoulders = shoulderPoint(pelvis, up, body);
  return yz(shoulders.y - remainingReach(armLength(body) - 3, halfGrip - body.sw, shoulders.z - z), z);
}

/** The wide stance of the sumo lifts, from standing to the bottom. */
export function hingeBase(phase: number, body: Dimensions = BODY_DIMENSIONS) {
  return {
    pelvis: yz(lerp(99, 54, phase), lerp(2, -12, phase)),
    up: tiltedUp(52 * phase),
    ankle: mirrored(body.stance + 16, ANKLE_HEIGHT, 8),
    toe: mirrored(body.stance + 22, SOLE_HEIGHT, 25),
    kneePole: mirrored(1, 0, 0.7),
  };
}

export const pullBarHeight = (body: Dimensions): number => legLength(body) + body.torso + armLength(body) + 23;

/** Legs that hang under the pelvis, the toes pointed. */
export function danglingLegs(pelvis: Vec3, down: number, ahead: number) {
  return {
    ankle: around(pelvis, 7, -down, ahead),
    toe: around(pelvis, 7, -down - 12, ahead + 6),
    kneePole: mirrored(0, 0, 1),
  };
}

export const DIP_BAR_HEIGHT = 118;
export const HANDS_ON_DIP_BARS = mirrored(26, DIP_BAR_HEIGHT + 4, 0);

/** From straight arms down to shoulders at `bottom`. */
export function dipTrunk(phase: number, body: Dimensions, lean: number, startZ: number, bottom: Vec3): Trunk {
  const up = tiltedUp(lean);
  const shoulders = lerp3(yz(DIP_BAR_HEIGHT + armLength(body) + 1, startZ), bottom, phase);
  return trunkBelow(along(shoulders, up, 2), up, body);
}
